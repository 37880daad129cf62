#include "app/logread/system/licencelist.h"

#include "app/common/logfile.h"
#include "app/common/state/licences.h"
#include "app/common/words.h"
#include "app/refdata/predicates.h"
#include "platform/text/text.h"

using namespace Qt::StringLiterals;

namespace {

struct LicenceRow {
    clsISM *licence = nullptr;
    QString quantities; // "120    LEFT 20    USED 100"
};

/// The licence of a row, of several with the longest name: "CLASS TELEPHONES TOTAL", not "CLASS TELEPHONES". The name
/// may go on: "DECT VISITOR USERS" is DECT VISITOR USER.
LicenceRow licenceOf(const QString &row, const QList<std::shared_ptr<clsISM>> &licences)
{
    const auto behind = [&row](qsizetype position) {
        const auto blank = row.indexOf(u' ', position);
        return blank < 0 ? QString() : trimBlanks(row.mid(blank));
    };
    if (const auto agents = row.indexOf("AGNT"_L1, 0, Qt::CaseInsensitive); agents >= 0) // an older name
        return {licences[Licence::AcdAgents].get(), behind(agents + 4)};

    LicenceRow found;
    qsizetype longest = 0;
    for (const auto &licence : licences) {
        const auto length = trimBlanks(licence->sName).size();
        if (length > longest && row.startsWith(licence->sName)) {
            longest = length;
            found = {licence.get(), behind(length)};
        }
    }
    return found;
}

/// "120    LEFT 20    USED 100"
void readQuantities(LogFile &log, QString text, clsISM &licence)
{
    const QString total = takeWord(text);
    takeWord(text);
    const QString left = takeWord(text);
    if (!isNumeric(text)) // not every row has the word USED
        takeWord(text);
    if (!isNumeric(total) || text.isEmpty())
        log.fail(u"LD 22 SLT Matrix corrupted");
    licence.sTotal = total;
    licence.sLeft = left;
    licence.sUsed = text;
}

/// Some licences have an older and a newer name. Both get the figures, those of the older one when both have some.
void joinRenamed(const QList<std::shared_ptr<clsISM>> &licences)
{
    constexpr std::pair<Licence::Position, Licence::Position> renamed[] = {
        {Licence::WirelessTelephones, Licence::DectUsers},
        {Licence::WirelessVisitors, Licence::DectVisitorUser},
        {Licence::IpPeerH323Trunks, Licence::H323AccessPorts},
        {Licence::InternetTelephones, Licence::IpUsers},
    };
    const auto copy = [](const clsISM &from, clsISM &to) {
        to.sTotal = from.sTotal;
        to.sLeft = from.sLeft;
        to.sUsed = from.sUsed;
    };
    for (const auto &[older, newer] : renamed)
        if (leadingNumber(licences[older]->sTotal) != 0)
            copy(*licences[older], *licences[newer]);
        else if (leadingNumber(licences[newer]->sTotal) != 0)
            copy(*licences[newer], *licences[older]);
}

/// In some regions the licences of the switch are reported, so the user has to know which ones it did not print.
void warnAboutMissing(const LoadState &load, LoadedSite &site)
{
    constexpr std::pair<Licence::Position, const char *> reported[] = {
        {Licence::AnalogueTelephones, "Analogue telephones"},
        {Licence::DigitalTelephones, "Digital telephones"},
        {Licence::WirelessTelephones, "Wireless telephones"},
        {Licence::ClassTelephones, "Class telephones"},
        {Licence::AcdAgents, "ACD Agents users"},
    };
    const double release = site.releaseNumber();
    const auto missing = [&site](Licence::Position position) { return site.glbISMs[position]->sTotal == u"N/A"; };

    if (release > 24.2 && load.reportsSwitchLicences() && load.glbGotoFbp)
        for (const auto &[position, name] : reported)
            if (missing(position) && (position != Licence::ClassTelephones || release >= 25))
                warnAbout(site.glbErrors,
                    u"License for %1 not found; Calculated value is used instead"_s.arg(QLatin1StringView(name)));
    if (missing(Licence::Tns) && IsRegionException(site, load))
        warnAbout(site.glbErrors, u"License for TNs not found");
}

}

void ReadLicenseLimits(const QString &logFile, const PartCodes &codes, const LoadState &load, LoadedSite &site)
{
    readLog(logFile, 214, [&](LogFile &log) {
        log.seekSection(u"SLT", u"get Licenses limit");
        site.glbISMs = makeLicences(codes);
        while (const auto line = log.nextInSection())
            if (const LicenceRow row = licenceOf(trimBlanks(*line), site.glbISMs); row.licence)
                readQuantities(log, row.quantities, *row.licence);
        joinRenamed(site.glbISMs);
        warnAboutMissing(load, site);
    });
}
