/*
 * Keeps settings in an INI file that is read anew for each access, so nothing is held in memory
 * between calls. Reading falls back to a given value. Writing goes through change, which reads the
 * file, lets an edit work on it and writes the whole of it back.
 */
#include "platform/settings/settings.h"

#include "platform/error/error.h"
#include "platform/files/files.h"
#include "platform/settings/inifile.h"
#include "platform/text/text.h"

#include <QFile>

using namespace Qt::StringLiterals;

namespace {

QString storedText(const QString &path, const QString &section, const QString &key, const QString &missing)
{
    QFile file(path);
    // A file that cannot be opened counts as one without the key, so reading a setting does not
    // throw for it.
    return file.open(QIODevice::ReadOnly) ? IniFile(file.readAll()).text(section, key, missing) : missing;
}

/// What cannot be read is not written over.
void change(const QString &path, const std::function<void(IniFile &)> &edit)
{
    QByteArray before;
    try {
        // A file that does not exist yet counts as empty, so the first setting creates it.
        before = QFile::exists(path) ? readWholeFile(path) : QByteArray();
    } catch (const Error &) {
        throw Error::ofFile(Error::PermissionDenied, path);
    }
    IniFile after(before);
    edit(after);
    // Both sides have gone through IniFile, which drops empty lines at the end. Compared with the
    // raw bytes, that alone would look like a change.
    if (after.content() != IniFile(before).content())
        writeWholeFile(path, after.content(), FileReplacement::OwnerOnly);
}

}

Settings::Settings(const QString &application)
    : m_file(workFile(application + u".ini"_s))
{
}

QString Settings::text(const QString &section, const QString &key, const QString &missing) const
{
    return storedText(m_file, section, key, missing);
}

double Settings::number(const QString &section, const QString &key, double missing) const
{
    // "12,5 mm" gives 12.5. A stored text that begins with no number gives 0, because the fallback
    // serves only for a key that is not there.
    return leadingNumber(text(section, key, numberText(missing)).replace(u',', u'.'));
}

void Settings::setText(const QString &section, const QString &key, const QString &text)
{
    setTexts({{section, key, text}});
}

void Settings::setTexts(const QList<Setting> &settings)
{
    // All settings go into one edit, so they are written together or not at all.
    change(m_file, [&](IniFile &file) {
        for (const auto &[section, key, text] : settings)
            file.setText(section, key, text);
    });
}

void Settings::remove(const QString &section, const QStringList &keys)
{
    change(m_file, [&](IniFile &file) {
        for (const QString &key : keys)
            file.remove(section, key);
    });
}

QString secret(const QString &name)
{
    const QString section = u"Keys"_s;
    // Read first, because it serves as the fallback for the user's own entry.
    const QString installed = storedText(installedFile(u"Config/keys.ini"_s), section, name, {});
    return Settings(u"Zarvello"_s).text(section, name, installed);
}
