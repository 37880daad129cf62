#include "platform/settings/settings.h"

#include "platform/error/error.h"
#include "platform/files/files.h"
#include "platform/settings/inifile.h"
#include "platform/text/text.h"

#include <QFile>

using namespace Qt::StringLiterals;

namespace {

/// A file that cannot be read holds nothing.
IniSections sectionsOf(const QString &path)
{
    QFile file(path);
    return file.open(QIODevice::ReadOnly) ? readIni(file.readAll()) : IniSections();
}

QString storedText(const QString &path, const QString &section, const QString &key, const QString &missing)
{
    return sectionsOf(path).value(section.toLower()).value(key.toLower(), missing);
}

/// What cannot be read is not written over.
void change(const QString &path, const std::function<void(IniSections &)> &edit)
{
    IniSections before;
    try {
        before = QFile::exists(path) ? readIni(readWholeFile(path)) : IniSections();
    } catch (const Error &) {
        throw Error::ofFile(Error::PermissionDenied, path);
    }
    IniSections after = before;
    edit(after);
    if (after != before)
        writeWholeFile(path, iniContent(after), FileReplacement::OwnerOnly);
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
    return leadingNumber(text(section, key, numberText(missing)).replace(u',', u'.'));
}

void Settings::setText(const QString &section, const QString &key, const QString &value)
{
    change(m_file, [&](IniSections &sections) { sections[section.toLower()][key.toLower()] = value; });
}

void Settings::remove(const QString &section, const QString &key)
{
    change(m_file, [&](IniSections &sections) {
        if (const auto texts = sections.find(section.toLower()); texts != sections.end())
            texts->remove(key.toLower());
    });
}

QString secret(const QString &name)
{
    const QString section = u"Keys"_s;
    const QString installed = storedText(installedFile(u"Config/keys.ini"_s), section, name, {});
    return Settings(u"Zarvello"_s).text(section, name, installed);
}
