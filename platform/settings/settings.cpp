#include "platform/settings/settings.h"

#include "platform/error/error.h"
#include "platform/files/files.h"
#include "platform/text/text.h"

#include <QSettings>

using namespace Qt::StringLiterals;

namespace {

/// QSettings tells letter cases apart on some systems, the program never does.
QString storeKey(const QString &section, const QString &key)
{
    return section.toLower() + u'/' + key.toLower();
}

QString storedText(const QSettings &store, const QString &section, const QString &key, const QString &missing)
{
    const QVariant value = store.value(storeKey(section, key));
    if (!value.isValid())
        return missing;
    // Somebody's editor wrote a comma without quotation marks, which reads as a list.
    return value.typeId() == QMetaType::QStringList ? value.toStringList().join(u',') : value.toString();
}

}

Settings::Settings(const QString &application)
    : m_store(std::make_unique<QSettings>(workFile(application + u".ini"_s), QSettings::IniFormat))
{
}

Settings::~Settings() = default;

QString Settings::text(const QString &section, const QString &key, const QString &missing) const
{
    return storedText(*m_store, section, key, missing);
}

double Settings::number(const QString &section, const QString &key, double missing) const
{
    return leadingNumber(text(section, key, numberText(missing)).replace(u',', u'.'));
}

void Settings::setText(const QString &section, const QString &key, const QString &value)
{
    // An object that failed once says so for good, so each write has its own. All of them share the file's values.
    QSettings store(m_store->fileName(), QSettings::IniFormat);
    store.setValue(storeKey(section, key), value);
    store.sync();
    if (store.status() == QSettings::AccessError)
        throw Error::ofFile(Error::PermissionDenied, store.fileName());
}

void Settings::remove(const QString &section, const QString &key)
{
    m_store->remove(storeKey(section, key));
    m_store->sync();
}

QString secret(const QString &name)
{
    const QString section = u"Keys"_s;
    const QSettings installed(installedFile(u"Config/keys.ini"_s), QSettings::IniFormat);
    return Settings(u"Zarvello"_s).text(section, name, storedText(installed, section, name, {}));
}
