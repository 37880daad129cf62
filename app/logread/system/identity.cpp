/*
 * Finds out who the switch is and when it was read, by cutting IDs, dates and dongle data out of
 * log lines into the site's record. The readers open the log through readLog with an error number
 * of their own, and except for GetSiteIdFromFile they go to a marked section first. ReadSiteId
 * needs glbSysSize. ReadAuxId also needs glbSysGeneric and, for small systems other than a Vela2C,
 * the site ID already stored. PadCodeForRelease comes last, as it builds the serial number from
 * one of the two IDs.
 */
#include "app/logread/system/identity.h"

#include "app/common/logfile.h"
#include "app/common/outoforder.h"
#include "app/common/state/codes.h"
#include "app/common/state/generics.h"
#include "app/common/words.h"
#include "platform/text/text.h"

#include <QRegularExpression>

using namespace Qt::StringLiterals;

namespace {

// Ignores case, whereas the dongle helpers further down compare their labels exactly.
bool contains(const QString &line, QStringView word)
{
    return line.contains(word, Qt::CaseInsensitive);
}

/// The word behind "ID" of each line that begins with one of the words. Several are joined, the last one first.
QString idOf(const QStringList &lines, std::initializer_list<QStringView> words)
{
    // Starts empty, so no matching line gives an empty ID. Since each find is put in front, two
    // lines ending in 1234 and 5678 give 56781234, without a separator.
    QString id;
    for (const QString &line : lines)
        if (contains(line, u"ID") && std::ranges::any_of(words, [&](auto word) { return beginsNear(line, word); }))
            id.prepend(lastWord(textBehind(line, u"ID")));
    return id;
}

/// "LOADED FROM 12345678"
bool isLoadedLine(const QString &line)
{
    return beginsNear(line, u"LOADED", 5);
}

// Only a SYS line must also hold "ID"; the other three words are enough alone.
bool isLargeSiteLine(const QString &line)
{
    return (beginsNear(line, u"SYS") && contains(line, u"ID")) || beginsNear(line, u"SITE")
        || beginsNear(line, u"DISK/TAPE") || beginsNear(line, u"LOADED");
}

/// The ID at the end of the first line that a rule accepts.
template <class Rule> QString idAtEnd(const QStringList &lines, Rule isSiteLine)
{
    // Only the first accepted line counts, whatever its last word looks like. The end has to be
    // ruled out before the iterator is read.
    const auto line = std::ranges::find_if(lines, isSiteLine);
    return line == lines.end() ? QString() : lastWord(*line);
}

/// The lines of the section with the IDs, trimmed.
QStringList idLines(LogFile &log, QStringView purpose)
{
    // The section is read to its end and kept as a list, so that a caller can search it twice, as
    // ReadSiteId does for its fallback to the LOADED line.
    log.seekSection(u"TID", purpose);
    QStringList lines;
    while (const auto line = log.nextInSection())
        lines.append(trimBlanks(*line));
    return lines;
}

/// The site ID of a small system in a line of an unmarked file; empty when the line has none.
QString smallSiteId(const QString &line)
{
    // The order of these cases matters: a line with "ID" and "SITE" is settled here, even if it
    // also holds "CART".
    if (contains(line, u"ID") && (contains(line, u"SECURITY") || contains(line, u"SITE") || contains(line, u"SYS"))) {
        const QString id = textBehind(line, u"ID");
        // Cuts up to the first blank, so ": 12345678" becomes "12345678". Without a blank indexOf
        // gives -1, and mid(0) keeps the whole text.
        return trimBlanks(id.mid(id.indexOf(u' ') + 1));
    }
    // The ID is what follows the last colon. A line without a colon gives nothing, and the search
    // goes on with the next line.
    if (contains(line, u"ID") && contains(line, u"CART"))
        return line.contains(u':') ? trimBlanks(line.section(u':', -1)) : QString();
    if (contains(line, u"SITE") && !line.contains("Location"_L1)) // the stamp of the capture names the location
        return textBehind(line, u"SITE");
    return isLoadedLine(line) ? lastWord(trimBlanks(line)) : QString();
}

QString findSmallSiteId(LogFile &log)
{
    // The search stops on the line that gave the ID and reads no further; GetSiteIdFromFile relies
    // on this when it looks at log.line() afterwards.
    while (const auto line = log.next())
        if (const QString id = smallSiteId(*line); !id.isEmpty())
            return id;
    log.fail(u"Site ID not found");
}

/// Here the first line with an ID decides, even if it is cut off.
QString findLargeSiteId(LogFile &log)
{
    while (const auto line = log.next())
        if (isLargeSiteLine(*line))
            return lastWord(trimBlanks(*line));
    return {};
}

/// The switch's answer to TTAD, on the line of the command or below it: "MON 15 03 2004 10 22 33".
QDateTime systemTime(LogFile &log)
{
    // Reads the section to its end, so of several TTAD lines the last one decides.
    QString answer;
    while (const auto line = log.nextInSection()) {
        if (!contains(*line, u"TTAD"))
            continue;
        answer = textBehind(*line, u"TTAD");
        if (answer.size() < 6) // nothing, or the next prompt
            answer = log.nextInSection().value_or(QString());
    }
    // Drops the weekday: "MON 15 03 2004 10 22 33" leaves "15 03 2004 10 22 33", and simplified()
    // makes the gaps single blanks, as the format wants. Without a digit the capture is empty and
    // the date invalid, which sends ReadSystemDate to its next source.
    static const QRegularExpression date(u"^\\D*(\\d.*)$"_s);
    return QDateTime::fromString(date.match(answer).captured(1).simplified(), u"d M yyyy h m s"_s);
}

/// The time in the stamp that the data extraction writes at the head of a capture: "... Ref: 15032004102233".
QDateTime ReadLogHeaderDate(LogFile &log)
{
    // The search for the time has already read on through the log, while the stamp stands at its
    // head.
    log.rewind();
    const QString stamp = log.find(u"~~~~~~~~~ZARVELLO").value_or(QString());
    return QDateTime::fromString(textBehind(stamp, u"REF:"), u"ddMMyyyyhhmmss"_s);
}

/// What stands behind the label of a dongle line; of an ID the last word.
bool takeLabelled(const QString &line, QStringView label, QString &value)
{
    // The value changes only when the label is found, so a default set by the caller survives all
    // other lines.
    const auto start = line.indexOf(label);
    if (start >= 0)
        value = lastWord(trimBlanks(line.mid(start + label.size())));
    return start >= 0;
}

/// "Date and Time of Manufacture : 15/03/2004 - 10:22:33"
bool takeManufacture(const QString &line, QDateTime &value)
{
    if (!line.contains("Date and Time of Manufacture"_L1))
        return false;
    // Blanks and dashes between date and time stay outside the captures. "15/03/2004 - 10:22:33"
    // is joined to "15/03/200410:22:33", which is why the format below has no separator either.
    static const QRegularExpression date(u"(\\d\\d/\\d\\d/\\d{4})[ -]+(\\d\\d:\\d\\d:\\d\\d) *$"_s);
    const auto found = date.match(line);
    value = QDateTime::fromString(found.captured(1) + found.captured(2), u"dd/MM/yyyyhh:mm:ss"_s);
    // True even if the date could not be parsed: the line is recognized by its label, and the
    // value is then an invalid date.
    return true;
}

}

void ReadSiteId(const QString &logFile, SiteIdentity &site, QStringList &warnings)
{
    readLog(logFile, 213, [&](LogFile &log) {
        const QStringList lines = idLines(log, u"get Site ID");
        if (site.glbSysSize == Small) {
            site.glbSiteId = idOf(lines, {u"SYS", u"SITE", u"SECURITY", u"CART"});
            // The LOADED line is a second choice, used only when no line with "ID" gave anything.
            if (site.glbSiteId.isEmpty())
                site.glbSiteId = idAtEnd(lines, isLoadedLine);
        } else {
            site.glbSiteId = idAtEnd(lines, isLargeSiteLine);
        }
        // The rejected text is overwritten, so that ReadAuxId, which may copy the site ID, passes
        // on "N/A" and not a fragment.
        if (!isIdentifier(site.glbSiteId)) {
            site.glbSiteId = u"N/A"_s;
            warnAbout(warnings, u"Site ID format not recognized");
        }
    });
}

// Searches the same section as ReadSiteId, but for the SECURITY lines alone, and replaces an
// unusable ID without a warning.
void ReadSecurityId(const QString &logFile, SiteIdentity &site)
{
    readLog(logFile, 528, [&](LogFile &log) {
        const QString id = idOf(idLines(log, u"get Site ID"), {u"SECURITY"});
        site.glbSecurityId = isIdentifier(id) ? id : u"N/A"_s;
    });
}

void ReadAuxId(const QString &logFile, SiteIdentity &site, QStringList &warnings)
{
    // Set before anything else, so that large systems, a rejected ID and a failed read all end
    // with a defined value.
    site.glbAuxId = u"N/A"_s;
    if (site.glbSysSize == Large)
        return;
    // Only a Vela2C has its auxiliary ID read from the log. The others get a copy, so ReadSiteId
    // must have run before.
    if (!isVela2C(site.glbSysGeneric)) {
        site.glbAuxId = site.glbSiteId;
        return;
    }

    readLog(logFile, 238, [&](LogFile &log) {
        const QString id = idOf(idLines(log, u"determine Aux ID"), {u"AUX", u"S/W"});
        if (isIdentifier(id))
            site.glbAuxId = id;
        else
            warnAbout(warnings, u"Aux ID not recognized");
    });
}

void PadCodeForRelease(SiteIdentity &site)
{
    // Release "21" is below 22 and takes the site ID, "22" on a small system the auxiliary one.
    // Zeros are added on the left, "1234" becoming "001234"; a longer ID is not cut.
    const bool usesSiteId = site.glbSysSize == Large || leadingNumber(site.glbRelease.left(2)) < 22;
    site.glbSerialNo = (usesSiteId ? site.glbSiteId : site.glbAuxId).rightJustified(6, u'0');
}

void GetSiteIdFromFile(const QString &file, SiteIdentity &site)
{
    readLog(file, 261, [&](LogFile &log) {
        // The search for a small system can fail before it returns; without this the ID of an
        // earlier read would remain.
        site.glbSiteId.clear();
        site.glbSiteId = site.glbSysSize == Small ? findSmallSiteId(log) : findLargeSiteId(log);
        // The text of a small system's LOADED line is accepted in any form, so the format check is
        // skipped for it.
        const bool anyName = site.glbSysSize == Small && isLoadedLine(log.line());
        if (!anyName && !isIdentifier(site.glbSiteId))
            log.fail(u"Incorrect Site ID Format");
    });
}

void ReadSystemDate(const QString &logFile, SiteIdentity &site, QStringList &warnings)
{
    readLog(logFile, 206, [&](LogFile &log) {
        log.seekSection(u"DATE", u"determine System Date");
        // Leaves the log at the LD 2 command, from where systemTime reads on.
        if (!log.SeekLogMarkersExact({u"LD|2"_s}))
            log.fail(u"Error reading 'LD 2' command");

        site.glbExtractDate = systemTime(log);
        if (!site.glbExtractDate.isValid())
            site.glbExtractDate = ReadLogHeaderDate(log);
        if (!site.glbExtractDate.isValid()) {
            warnAbout(warnings, u"System Date is not recognized - Current date will be used instead");
            site.glbExtractDate = QDateTime::currentDateTime();
        }
    });
}

void ReadDongleDetails(const QString &logFile, const PartCodes &codes, LoadedSite &site)
{
    tDongle &dongle = site.glbDongle;
    // Reset before the early returns, so that a site without dongle data does not keep the values
    // of an earlier read.
    dongle = {u"Not Available"_s, u"Not Available"_s, {}};
    if (leadingNumber(site.glbReleaseMajor) <= 22)
        return;
    if (site.glbElnkMissing) {
        warnAbout(site.glbErrors, u"Dongle ID information is not available in the LOG file");
        return;
    }

    readLog(logFile, 313, [&](LogFile &log) {
        log.seekSection(u"DONGLES", u"read Dongle details");
        const QString label = codes.PartCodePrefix + u" SDID - "_s;
        while (const auto line = log.nextInSection()) {
            // The chain stops at the first helper that knows the line, so a line fills one field
            // at most. Only a line that none of them knows is tested for a refusal.
            const bool known = takeLabelled(*line, label + u'1', dongle.sDongleId1)
                || takeLabelled(*line, label + u'2', dongle.sDongleId2)
                || takeManufacture(*line, dongle.dtManufactured);
            if (!known && isRefusal(*line))
                warnAbout(site.glbErrors, u"Dongle ID information is not available on the System");
        }
    });
}
