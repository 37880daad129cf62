#include "app/shell/systemdefaults.h"

#include "app/common/referencedata.h"
#include "app/refdata/releases.h"
#include "platform/boxes/boxes.h"
#include "platform/error/error.h"
#include "platform/files/files.h"
#include "platform/settings/settings.h"
#include "platform/text/text.h"

#include <algorithm>
#include <array>
#include <cmath>
#include <limits>
#include <QDir>

using namespace Qt::StringLiterals;

namespace {

const QString application = u"Zarvello"_s;
const QString environment = u"Environment"_s;
const QString properties = u"Properties"_s;
const QString printer = u"Printer"_s;
const QString upgradeScreen = u"UpgScreen"_s;

const QString PlaceholderAddress = u"name@example.com"_s;

/// A folder in the store, and how the user knows it.
struct FolderSetting {
    QString key;
    QString olderKey;
    QString name;
};

/// By DefaultPath::Position.
const std::array<FolderSetting, DefaultPath::Count> folderSettings = {{
    {u"PathLOG61"_s, u"PathLOG"_s, u"Your favorite directory for LOG files"_s},
    {u"PathZVI61"_s, u"PathZVI"_s, u"Your favorite directory for ZVI files"_s},
    {u"PathSummary61"_s, u"PathSummary"_s, u"Your favorite directory for Summary Reports"_s},
    {u"PathDetails61"_s, u"PathDetails"_s, u"Your favorite directory for Detailed Reports"_s},
    {u"PathAddressBook"_s, {}, u"Path to your Address Book "_s},
}};

QString addressBookFolder()
{
    return QDir(workFile(u"ZVFiles"_s)).absolutePath();
}

/// A folder may be written with "//" or "..", as the desktop's own settings do.
QString storedFolder(const Settings &store, const FolderSetting &folder)
{
    if (folder.olderKey.isEmpty())
        return QDir::cleanPath(store.text(environment, folder.key, addressBookFolder()));
    const QString common = store.text(environment, u"DfltDir"_s, documentsFolder());
    return QDir::cleanPath(store.text(environment, folder.key, store.text(environment, folder.olderKey, common)));
}

bool isAvailable(const QString &folder)
{
    return QDir::isAbsolutePath(folder) && QDir(folder).exists();
}

/// A number that nobody could have chosen counts as missing.
int wholeNumber(const Settings &store, const QString &section, const QString &key, int missing)
{
    const double value = store.number(section, key, missing);
    return std::abs(value) <= std::numeric_limits<qint16>::max() ? toInt16(value) : missing;
}

bool flag(const Settings &store, const QString &section, const QString &key)
{
    const QString value = store.text(section, key);
    return value.compare(u"True"_s, Qt::CaseInsensitive) == 0 || leadingNumber(value) != 0;
}

QString flagText(bool value)
{
    return value ? u"True"_s : u"False"_s;
}

/// Preferred settings that nobody has chosen yet are those of the last connection.
tSerialSettings preferredSerial(const Settings &store)
{
    const auto preferred = [&](const QString &key, int missing) {
        return wholeNumber(store, properties, u"UserDflt"_s + key, wholeNumber(store, properties, key, missing));
    };
    return {.lgBauds = preferred(u"Bauds"_s, 9600),
        .iDatabits = preferred(u"Databits"_s, 8),
        .sParity = store.text(properties, u"UserDfltParity"_s, store.text(properties, u"Parity"_s, u"n"_s)),
        .dStopbit = store.number(properties, u"UserDfltStopbit"_s, store.number(properties, u"Stopbit"_s, 1)),
        .lgHandshaking = preferred(u"Handshaking"_s, 0),
        .lgEcho = preferred(u"Echo"_s, 1)};
}

void loadUserSettings(const Settings &store, UserSettings &settings)
{
    settings.glbUser = {.sName = store.text(environment, u"UserName"_s, u"FirstName LastName"_s),
        .sCompanyName = store.text(environment, u"UserCompany"_s, u"MyCompany"_s),
        .sEmailAddress = store.text(environment, u"UserEmailAddress"_s, PlaceholderAddress)};
    settings.glbLogExtension = store.text(environment, u"DfltExt"_s, u"LOG"_s);
    settings.glbMaxBuffer = wholeNumber(store, environment, u"MaxBuffer"_s, 1000);

    const tPrinterFont byDefault;
    settings.glbPrinterFont = {.sFontName = store.text(printer, u"FontName"_s, byDefault.sFontName),
        .bFontBold = flag(store, printer, u"FontBold"_s),
        .bFontItalic = flag(store, printer, u"FontItalic"_s),
        .iFontSize = wholeNumber(store, printer, u"FontSize"_s, byDefault.iFontSize)};
}

/// Gives those that are replaced. A share or a stick may be out of reach today only, so their settings stay.
QSet<int> loadFolders(const Settings &store, std::array<QString, DefaultPath::Count> &folders)
{
    QSet<int> missing;
    QStringList news;
    for (int i = 0; i < DefaultPath::Count; ++i) {
        const FolderSetting &setting = folderSettings[i];
        const QString stored = storedFolder(store, setting);
        const QString replacement = setting.olderKey.isEmpty() ? addressBookFolder() : documentsFolder();
        const bool isMissing = !isAvailable(stored) && stored != replacement;
        const QString before = std::exchange(folders[i], isMissing ? replacement : stored);
        if (!isMissing)
            continue;
        missing.insert(i);
        if (before != replacement)
            news.append(
                u"%1\r(%2) is no longer available.\r%3 will be used instead"_s.arg(setting.name, stored, replacement));
    }
    if (!news.isEmpty())
        dialogs().ask({.text = news.join(u"\r\r"), .icon = Icon::Information});
    return missing;
}

/// Every character's code goes up by this much. Within the range of a byte it comes round again.
QString shifted(const QString &text, int shift)
{
    QByteArray codes = toAnsi(text);
    for (char &code : codes)
        code = char(uchar(code) + shift);
    return fromAnsi(codes);
}

int siteShift()
{
    return toInt32(leadingNumber(secret(u"SiteShift"_s)));
}

}

SystemDefaults loadSystemDefaults(Program &program)
{
    const Settings store(application);
    loadUserSettings(store, program.settings);

    const SystemDefaults defaults{.missingFolders = loadFolders(store, program.settings.glbDefaultPaths),
        .mStoredSite = UnscrambleSiteValue(store.text(environment, u"Site61"_s, store.text(environment, u"Site"_s))),
        .mPreferredSerial = preferredSerial(store),
        .passiveFtp = flag(store, environment, u"PassiveFTP"_s),
        .maximizedUpgScreen = flag(store, upgradeScreen, u"Maximized"_s),
        .sltCntTableInReport = flag(store, upgradeScreen, u"PrintSLTCNT"_s)};

    const QStringList sites = Get_SiteList(program.paths);
    const auto site =
        std::find_if(sites.begin(), sites.end(), [stored = trimBlanks(defaults.mStoredSite)](const QString &name) {
            return name.compare(stored, Qt::CaseInsensitive) == 0;
        });
    putSiteIntoForce(program, site == sites.end() ? QString() : *site);
    return defaults;
}

void storeSystemDefaults(const UserSettings &settings, const SystemDefaults &defaults)
{
    const tSerialSettings &serial = defaults.mPreferredSerial;
    const tPrinterFont &font = settings.glbPrinterFont;
    QList<Setting> stored = {
        {environment, u"DfltExt"_s, settings.glbLogExtension},
        {environment, u"Site61"_s, ScrambleSiteValue(settings.glbSiteLocation)},
        {environment, u"MaxBuffer"_s, numberText(settings.glbMaxBuffer)},
        {environment, u"UserName"_s, settings.glbUser.sName},
        {environment, u"UserCompany"_s, settings.glbUser.sCompanyName},
        {environment, u"UserEmailAddress"_s, settings.glbUser.sEmailAddress},
        {printer, u"FontName"_s, font.sFontName},
        {printer, u"FontSize"_s, numberText(font.iFontSize)},
        {printer, u"FontBold"_s, flagText(font.bFontBold)},
        {printer, u"FontItalic"_s, flagText(font.bFontItalic)},
        {properties, u"UserDfltBauds"_s, numberText(serial.lgBauds)},
        {properties, u"UserDfltParity"_s, serial.sParity},
        {properties, u"UserDfltDatabits"_s, numberText(serial.iDatabits)},
        {properties, u"UserDfltStopbit"_s, numberText(serial.dStopbit)},
        {properties, u"UserDfltHandshaking"_s, numberText(serial.lgHandshaking)},
        {properties, u"UserDfltEcho"_s, numberText(serial.lgEcho)},
        {environment, u"PassiveFTP"_s, numberText(defaults.passiveFtp)},
        {upgradeScreen, u"Maximized"_s, defaults.maximizedUpgScreen ? u"2"_s : u"0"_s}, // the state of a window
        {upgradeScreen, u"PrintSLTCNT"_s, numberText(defaults.sltCntTableInReport)},
    };
    for (int i = 0; i < DefaultPath::Count; ++i)
        if (!defaults.missingFolders.contains(i))
            stored.append({environment, folderSettings[i].key, settings.glbDefaultPaths[i]});

    try {
        Settings(application).setTexts(stored);
    } catch (const Error &failure) {
        dialogs().ask({.text = failure.description, .icon = Icon::Exclamation});
    }
}

void putSiteIntoForce(Program &program, const QString &site)
{
    UserSettings &settings = program.settings;
    settings.glbSiteLocation = trimBlanks(site);
    settings.glbSiteRegion = GetSiteFbpReference(program.paths, settings.glbSiteLocation, settings.glbFbpReference);
    settings.glbUkJwSite = settings.glbSiteLocation == u"U.K. - JW";
    program.load.glbLoadSite = settings.glbSiteLocation;
    program.load.glbLoadRegion = settings.glbSiteRegion;
}

QStringList Get_SiteList(const DataPaths &paths)
{
    constexpr int NoSites = 276;
    return underNumber(NoSites, [&] {
        Database database = referenceDatabase(paths.glbMainDbPath);
        QStringList sites;
        for (const Row &row : database.query(u"SELECT DISTINCT SITE FROM PKG_OPTION_EXCEPTION ORDER BY SITE"_s))
            sites.append(row.text(u"SITE"_s));
        for (const QString &software : {u"DSN-NA"_s, u"DSN-INTER"_s}) // not places
            sites.removeAll(software);
        if (sites.isEmpty())
            throw Error(0, u"Reading data in D\\B"_s);
        return sites;
    });
}

bool hasEmailAddress(const clsUser &user)
{
    return !user.sEmailAddress.isEmpty() && user.sEmailAddress != PlaceholderAddress;
}

QString ScrambleSiteValue(const QString &site)
{
    return shifted(site, -siteShift());
}

QString UnscrambleSiteValue(const QString &value)
{
    return shifted(value, siteShift());
}
