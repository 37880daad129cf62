/*
 * Reads the software packages of a switch and answers questions about single ones. ReadFeatureList
 * collects their numbers in glbSystemFeatures, looking names up in the database for old releases
 * and taking the number at the end of the line for newer ones. The other functions that read a log
 * open it themselves and do not use that list. CheckPackages298And299 tells two models apart and
 * leaves doubtful cases to isVela8C, which asks the user and records the change to the packages
 * that follows from the answer.
 */
#include "app/logread/system/packages.h"

#include "app/common/logfile.h"
#include "app/common/referencedata.h"
#include "app/common/state/codes.h"
#include "app/common/words.h"
#include "app/refdata/features.h"
#include "platform/boxes/boxes.h"
#include "platform/text/text.h"

#include <QRegularExpression>

using namespace Qt::StringLiterals;

namespace {

/// The package in a line of a name and a number: "OPTF    1". Notes the numbers that other text ends with.
std::optional<int> packageIn(const QString &line, QStringList &otherNumbers)
{
    // The number needs something other than a digit before it, so a line of digits alone is no
    // package.
    static const QRegularExpression numberAtEnd(u"\\D(\\d+)$"_s);
    const QString number = numberAtEnd.match(line).captured(1);
    if (number.isEmpty())
        return {};
    constexpr int longestName = 7; // "COM DT"; without a blank it may be longer and touch its number
    const QString name = trimBlanks(line.chopped(number.size()));
    // "COM DT 12" is package 12, as its name has six characters. "SEE PAGE 12" is not: "SEE PAGE"
    // has eight and a blank, so 12 goes to the other numbers.
    if (name.size() <= longestName || !name.contains(u' '))
        return toInt16(leadingNumber(number));
    otherNumbers.append(number);
    return {};
}

// The number alone would also be found inside a longer one, 99 in 299, so the name has to be there
// too.
bool namesPackage(const QString &line, const SoftwarePackage &package)
{
    return line.contains(QString::number(package.number)) && line.contains(package.name, Qt::CaseInsensitive);
}

void showUnknownFeatures(const QStringList &mnemonics, QStringList &warnings)
{
    if (mnemonics.isEmpty())
        return;
    dialogs().ask({
        .text = u"%1 did not recognize the following features:\r\r%2"_s.arg(dialogs().title, mnemonics.join(u" ; "_s)),
        .icon = Icon::Exclamation,
        .title = u"Repackaging"_s,
        .help = 501,
        .helpButton = true,
    });
    warnAbout(warnings, u"Some Features Mnemonics were not recognized");
}

/// Whether the generic is one of those for which the Z1 - 8C is in question.
bool mayBeVela8C(const DataPaths &paths, const QString &generic)
{
    // The same word names the table and its column. The table is read whole and compared as
    // numbers, not as text.
    const QString generics = u"GENERIC_4_Z1_8"_s;
    const auto rows = requiredRows(referenceDatabase(paths.glbMainDbPath), generics, {generics, {}});
    return std::ranges::any_of(rows, [&](const Row &row) { return row.value(0).toDouble() == leadingNumber(generic); });
}

}

void ReadFeatureList(
    const QString &logFile, const DataPaths &paths, const LoadState &load, LoadedSite &site, LoadProgress &progress)
{
    // Starts the list anew with a 0 in it, so it is not empty even when the log cannot be read.
    site.glbSystemFeatures = {0};
    readLog(logFile, 209, [&](LogFile &log) {
        log.seekSection(u"PKG", u"get the list of Features");
        if (!log.find(u"OPTF", Qt::CaseSensitive))
            log.fail(u"Package 1 (OPTF) not found - unable to get the list of Features");
        // The OPTF line was used up by the search. Put back, it is read again by the loop, and
        // package 1 gets into the list.
        log.putBack();

        const bool namesOnly = leadingNumber(site.glbReleaseMajor) <= 17;
        Database database = referenceDatabase(paths.glbMainDbPath);
        constexpr int barLength = 200;
        int done = 0;
        QStringList otherNumbers;
        while (const auto printed = log.nextInSection()) {
            const QString line = trimBlanks(*printed);
            if (line.startsWith("REQ"_L1))
                break;
            // The number of lines is not known beforehand, so the bar starts again at 0 after 199.
            progress.bar(++done % barLength, barLength);

            const auto number = namesOnly ? FindPackageNumber(database, load, site.glbGenericSuffix, line)
                                          : packageIn(line, otherNumbers);
            // With names only, a line without a number is itself the unknown mnemonic. Otherwise
            // it is dropped here, since packageIn has already noted any number worth a warning.
            if (number)
                site.glbSystemFeatures.append(*number);
            else if (namesOnly)
                site.glbUnknownMnemonics.append(line);
        }
        showUnknownFeatures(site.glbUnknownMnemonics, site.glbErrors);
        if (!otherNumbers.isEmpty()) // the text itself may hold "ERROR", which ends a load
            warnAbout(site.glbErrors,
                u"The list of packages holds other text - Not taken for packages: %1"_s.arg(
                    otherNumbers.join(u", "_s)));
    });
}

bool isVela8C(bool has298, bool has299, const QString &question, SiteIdentity &site)
{
    // Exactly one of the two is listed, so 299 decides without a question, and the edit fields
    // stay untouched.
    if (has298 != has299)
        return has299;

    const QString warning =
        has298 ? u"Warning : Packages 298 and 299 conflict"_s : u"Warning : Packages 298 and 299 missing"_s;
    const bool yes = dialogs().ask({
                         .text = question.arg(warning),
                         .icon = Icon::Question,
                         .buttons = Buttons::YesNo,
                         .help = 95,
                         .helpButton = true,
                     })
        == Answer::Yes;
    // Deleted is the package of the other model, added that of this one.
    site.glbFeatureEditAction = has298 ? u"D"_s : u"A"_s;
    // With both listed, yes deletes 298 and no deletes 299. With neither, yes adds 299 and no adds
    // 298.
    site.glbFeatureEditNumber = yes == has298 ? u"298"_s : u"299"_s;
    return yes;
}

void CheckPackages298And299(const QString &logFile, const DataPaths &paths, SiteIdentity &site)
{
    readLog(logFile, 507, [&](LogFile &log) {
        // Leaves glbIsVela8C as it was.
        if (!mayBeVela8C(paths, site.glbSysGeneric) || site.glbSysModel == QN)
            return;
        log.seekSection(u"PKG", u"get the list of Features");
        bool has298 = false;
        bool has299 = false;
        while (const auto line = log.nextInSection()) {
            // The blank in front keeps longer numbers such as 1298 from matching. The flags add up
            // over the whole section, as the two packages stand on different lines.
            has298 |= line->contains(" 298"_L1);
            has299 |= line->contains(" 299"_L1);
        }
        // Below release 21 the second part is not evaluated, so the answer is no and the user is
        // not asked.
        site.glbIsVela8C = leadingNumber(site.glbReleaseMajor) >= 21
            && isVela8C(has298, has299, u"%1\rIs this system an Z1 - 8C"_s, site);
    });
}

bool IsPackageInLog(const QString &logFile, const SoftwarePackage &package)
{
    return readLog(logFile, 303, [&](LogFile &log) {
        log.seekSection(u"PKG", u"seek for MNCE in list of Features");
        log.nextInSection(); // the command
        while (const auto line = log.nextInSection())
            if (namesPackage(*line, package))
                return true;
        return false;
    });
}

bool IsPackageUnrestricted(const QString &file, const SoftwarePackage &package)
{
    return readLog(file, 288, [&](LogFile &log) {
        // Moves past the command, so the loop below sees only what follows it.
        if (!log.find(u"PKG %1"_s.arg(package.number)))
            log.fail(u"Command for Feature %1 (%2) can not be found"_s.arg(package.number).arg(package.name));
        // The restriction is tested first, so a line that holds both the remark and the package
        // counts as restricted. A print that ends without either gives false too.
        while (const auto line = log.next()) {
            if (line->contains("IS RESTRICTED"_L1, Qt::CaseInsensitive))
                return false;
            if (namesPackage(*line, package))
                return true;
        }
        return false;
    });
}
