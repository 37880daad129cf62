/*
 * Finds out from the log which cabinets are survivable and what part the call server plays in a
 * geo-redundant pair. For the cabinets, moduleIn turns a line of the answer into a number and a
 * yes or no, and noteModule enters it in the site's table. For the pair, the packages decide
 * whether the print is looked at, readRole checks them against what the switch reports, and the
 * result decides what the user is told. Both readers put their results into the site and their
 * warnings into glbErrors.
 */
#include "app/logread/qn6000/survivability.h"

#include "app/common/logfile.h"
#include "app/common/outoforder.h"
#include "app/common/state/codes.h"
#include "app/common/words.h"
#include "app/logread/cards/cabinettable.h"
#include "app/logread/system/packages.h"
#include "platform/boxes/boxes.h"
#include "platform/text/text.h"

#include <algorithm>
#include <functional>

using namespace Qt::StringLiterals;

namespace {

/// A cabinet that the call server knows.
struct Module {
    // Still text, as it may turn out not to be a number; noteModule checks it.
    QString number;
    bool isSurvivable = false;
};

/// The one in "MEDIA GATEWAY/EXPANSION CABINET 1 : YES" or "EXPANSION CAB2 : NO". None on other lines.
std::optional<Module> moduleIn(const QString &line)
{
    // Both forms are in capitals, so the caller has to convert the line first, and trim it for the
    // tests at either end.
    constexpr QLatin1StringView gateway("MEDIA GATEWAY/EXPANSION CABINET");
    constexpr QLatin1StringView cabinet("EXPANSION CAB");
    const bool isSurvivable = line.endsWith("YES"_L1);
    if (!isSurvivable && !line.endsWith("NO"_L1))
        return {};
    if (line.startsWith(gateway)) {
        QString rest = line.mid(gateway.size());
        return Module{takeWord(rest), isSurvivable};
    }
    // The short form has one digit right behind the text: "EXPANSION CAB2 : NO" gives "2". Lines
    // longer than 31 characters, the length of the other title, are not taken for it.
    if (line.startsWith(cabinet) && line.size() <= gateway.size())
        return Module{line.mid(cabinet.size(), 1), isSurvivable};
    return {};
}

/// Also a survivable cabinet that does not answer is listed. The others need not be there.
void noteModule(const Module &module, const LogFile &log, LoadedSite &site)
{
    // With -1, text that is no number takes the same way as a number beyond the table: it fails if
    // the cabinet is survivable and is ignored otherwise.
    const double number = isNumeric(module.number) ? toNumber(module.number) : -1;
    if (number >= 0 && number < double(site.glbCabinets.size())) {
        tCabinet &cabinet = site.glbCabinets[int(number)];
        // Once set, the mark stays: a later NO for the same cabinet does not take it back.
        cabinet.bSurvivable |= module.isSurvivable;
        if (module.isSurvivable && !cabinet.lgPresent)
            warnOfSilentCabinet(int(number), site.glbErrors);
    } else if (module.isSurvivable) {
        log.fail(u"Invalid Cabinet/MediaGateway number found in ***LOGEXTRACT##SURV*** section: "_s + module.number);
    }
}

// These numbers go into glbGeoRedundancy as they are, so changing one changes what the site holds.
enum GeoRedundancy {
    None = 0,
    Primary = 1,
    PrimaryWithoutStatus = 2,
    SecondaryActive = 3,
    SecondaryInactive = 4,
    OutOfLicences = 5,
};

// The message needs no decision, and its answer is not used. The warning added afterwards keeps
// the advice in the site's list.
void tellOfPrimary(QStringList &warnings)
{
    dialogs().ask({
        .text = u"WARNING: It has been detected that this system has Geo-Redundant Call Servers.\r"
                "Zarvello is unable to specifically identify the processor type or locate them \r"
                "in the system layout. \r"
                "For an accurate system representation, it is necessary to manually add them to \r"
                "the system layout using the \"Advanced Site Survey\"  function.\r"
                "(Please note if the servers were TOLKV then there is no requirement to add them \r"
                "to the Advanced Site Survey as they do not consume Media Gateway slot space.)"_s,
        .icon = Icon::Exclamation,
        .title = u"Geo-Redundant TOLK equipment"_s,
    });
    warnAbout(
        warnings, u"If exists, Geo-redundant Call Server TOLK card(s) should be added manually to the Site Survey");
}

/// The state of a secondary call server, which stands at the end of its status line.
int secondaryState(const QString &status)
{
    if (status.endsWith("OUTOFLICENSES"_L1))
        return OutOfLicences;
    // The "CS " belongs to the test, as "INACTIVE" ends with "ACTIVE", too. An ending that fits
    // none of the three gives None, which the caller reports as unknown.
    if (status.endsWith("SECONDARY CS ACTIVE"_L1))
        return SecondaryActive;
    return status.endsWith("SECONDARY CS INACTIVE"_L1) ? SecondaryInactive : None;
}

/// The role that the switch reports. It must agree with the packages of the site.
int readRole(LogFile &log, bool isPrimary, bool isSecondary)
{
    bool statusFollows = false;
    while (const auto line = log.nextInSection()) {
        const QString text = trimBlanks(*line).toUpper();
        // With this message the packages alone decide. A site that has both counts as primary.
        if (text.contains("CCED0026"_L1))
            return isPrimary ? PrimaryWithoutStatus : SecondaryInactive;
        if (text == u"PRIMARY CALL SERVER") {
            // A report that contradicts the packages is a failure, not a warning. The same goes
            // for the secondary below.
            if (!isPrimary)
                log.fail(u"Geo Redundancy: S\\w feature 405 (GRSEC) equipped and "
                         "LD 135/STAT GR reports Primary CS information");
            return Primary;
        }
        if (text == u"SECONDARY CALL SERVER") {
            if (!isSecondary)
                log.fail(u"Geo Redundancy: S\\w feature 404 (GRPRIM) equipped and "
                         "LD 135/STAT GR reports Secondary CS information");
            // The title does not tell the state, so reading goes on to the status line. A status
            // line without this title before it is ignored.
            statusFollows = true;
        }
        // Searches the line as printed, since the words are in mixed case and the text has been
        // turned into capitals.
        if (statusFollows && line->contains("Geographic Redundancy status"_L1))
            return secondaryState(text);
    }
    return None;
}

}

void ReadSurvivableModules(const QString &logFile, LoadedSite &site)
{
    readLog(logFile, 518, [&](LogFile &log) {
        log.seekSection(u"SURV", u"identify Survivable modules");
        if (!log.SeekLogMarkers({u"PRT|SURV"_s})) {
            // Before release 25.3 a log without the command is accepted and leaves the cabinets as
            // they are.
            if (leadingNumber(site.glbRelease.left(5)) < 25.3)
                return;
            log.fail(u"PRT SURV command in ***LOGEXTRACT##SURV*** not found - unable to identify Survivable modules");
        }
        // Tells an empty answer from one that says NO throughout. It matters on a QN system where
        // a cabinet other than the first is present.
        bool isAnswered = false;
        while (const auto line = log.nextInSection())
            if (const auto module = moduleIn(trimBlanks(*line).toUpper())) {
                noteModule(*module, log, site);
                isAnswered = true;
            }
        // Only the reports on the later family tell it.
        const bool isExpected = site.glbSysModel == QN
            && std::any_of(site.glbCabinets.begin() + 1, site.glbCabinets.end(), std::mem_fn(&tCabinet::lgPresent));
        if (isExpected && !isAnswered)
            warnOfUnknown(site.glbErrors, u"LD 117 / PRT SURV"_s, u"which Media Gateways are survivable");
    });
}

void ReadGeoRedundancy(const QString &logFile, LoadedSite &site)
{
    // Set first, so that a site without the packages, or a failure on the way, leaves a defined
    // value.
    site.glbGeoRedundancy = None;
    readLog(logFile, 543, [&](LogFile &log) {
        const bool isPrimary = IsPackageInLog(logFile, Package::GRPRIM);
        const bool isSecondary = IsPackageInLog(logFile, Package::GRSEC);
        if (!isPrimary && !isSecondary) // then the print may be missing
            return;
        log.seekSection(u"GEORED", u"analyse Geo-Redundancy feature");
        site.glbGeoRedundancy = readRole(log, isPrimary, isSecondary);
        // The other roles raise no message. None is worth a warning here, because a package says
        // that there should be a role.
        if (site.glbGeoRedundancy == Primary)
            tellOfPrimary(site.glbErrors);
        else if (site.glbGeoRedundancy == None)
            warnOfUnknown(site.glbErrors, u"LD 135 / STAT GR"_s, u"whether there is a second call server");
    });
}
