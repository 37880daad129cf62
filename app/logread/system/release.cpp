/*
 * Reads the switch's generic, suffix, release and issue from a log and stores them as texts in
 * SiteIdentity. ReadGenericNumber and ReadSoftwareRelease work on the marked section ISS,
 * GetGenericFromFile and GetReleaseFromFile on files without markers. In both pairs the generic
 * comes first, because continuedNumber needs the suffix that takeVersion stores. Each reader fills
 * the fields first and checks them afterwards, so a failed read can leave unusable values behind.
 */
#include "app/logread/system/release.h"

#include "app/common/logcopy.h"
#include "app/common/logfile.h"
#include "app/common/state/generics.h"
#include "app/common/words.h"
#include "platform/text/text.h"

#include <QRegularExpression>

using namespace Qt::StringLiterals;

namespace {

// The line has to hold the word: without it indexOf gives -1 and the cut starts inside the line at
// a meaningless place. An empty line gives an empty text.
QString behindWord(const QString &line, QStringView word)
{
    return trimBlanks(line.mid(line.indexOf(word, 0, Qt::CaseInsensitive) + word.size()));
}

/// Splits the "4121" of "VERSION 4121".
void takeVersion(const QString &line, SiteIdentity &site)
{
    // The whole number is stored first and then cut: "4121" gives the suffix "21" and leaves the
    // generic "41".
    site.glbSysGeneric = behindWord(line, u"VERSION");
    site.glbGenericSuffix = site.glbSysGeneric.right(2);
    site.glbSysGeneric.chop(2);
}

/// The first server product of the later family counts its releases from 1 again: its release 4 is release 27.
QString continuedNumber(const QString &release, const QString &suffix)
{
    // Only numbers below 10 are moved, so a release already printed as 27 stays 27.
    const double number = leadingNumber(release);
    return isFirstServer(suffix) && number < 10 ? numberText(number + 23) : release;
}

/// The issue at the start of a text: "40B" of "40 B +".
QString issueOf(const QString &text)
{
    const QString digits = leadingDigits(text);
    QString rest = text.mid(digits.size());
    const QString letter = takeWord(rest);
    // Only a single capital standing alone belongs to the issue: "40 ISR" gives "40".
    return letter.size() == 1 && letter[0] >= u'A' && letter[0] <= u'Z' ? digits + letter : digits;
}

// Pads "5B" to "05B". An empty issue becomes "0", which isRelease then refuses, so a missing ISSUE
// line ends as a format error.
QString withTwoDigits(const QString &issue)
{
    return leadingDigits(issue).size() < 2 ? u'0' + issue : issue;
}

// Two digits, a point, two digits and at most one more capital or digit: "25.40B" passes, "4.50"
// does not.
bool isRelease(const QString &text)
{
    static const QRegularExpression release(u"^\\d\\d\\.\\d\\d[A-Z\\d]?$"_s);
    return release.match(text).hasMatch();
}

/// Issues that were made for some customers only. Some share their number with a common one, which has no ISR code.
bool isSpecialIssue(const QString &release, const QString &issueLine)
{
    static const QHash<QString, QStringList> codes = {
        {u"18.31"_s, {}},
        {u"18.33"_s, {}},
        {u"18.37"_s, {}},
        {u"18.70"_s, {}},
        {u"18.71"_s, {}},
        {u"18.72"_s, {}},
        {u"18.74"_s, {}},
        {u"18.77"_s, {}},
        {u"22.08"_s, {u"ISR-08"_s}},
        {u"22.46"_s, {u"ISR-14"_s, u"ISR-16"_s, u"ISR-59"_s, u"ISR-60"_s, u"ISR-62"_s, u"ISR-64"_s, u"ISR-90"_s}},
        {u"25.30"_s, {u"ISR-11"_s}},
    };
    // The letter of the issue is cut off for the search: "22.08B" is looked up as "22.08".
    const auto found = codes.constFind(release.left(5));
    // An empty list means that the number alone is enough. The others need one of their codes in
    // the ISSUE line: 22.08 is special only with ISR-08.
    return found != codes.constEnd() && (found->isEmpty() || std::ranges::any_of(*found, [&](const QString &code) {
        return issueLine.contains(code);
    }));
}

/// Releases 30.05 to 30.49 are known as 30.00.
QString withoutEarlyIssues(const QString &release)
{
    const double number = leadingNumber(release.left(5));
    // Both bounds are open: 30.00 and 30.50 stay as they are. A letter goes with the number:
    // "30.12B" becomes "30.00".
    return number > 30 && number < 30.5 ? u"30.00"_s : release;
}

/// Completes a release by its issue. Without a RELEASE line the ISSUE line holds both: "25.40".
void addIssue(LogFile &log, bool releaseKnown, SiteIdentity &site)
{
    // The search for RELEASE has read on through the file without a match, so the search for ISSUE
    // must start again at the top.
    if (!releaseKnown)
        log.rewind();
    const auto line = log.find(u"ISSUE");
    if (!line)
        log.fail(u"S\\W Issue not found");
    QString text = behindWord(QString(*line).remove(u'+'), u"ISSUE");

    if (!releaseKnown) {
        if (!text.contains(u'.'))
            log.fail(u"S\\W Release not found");
        // "25.40" is taken apart at its point: "25" becomes the release and the digits behind the
        // point, "40", the issue.
        site.glbRelease = site.glbReleaseDisplay = leadingDigits(text);
        text = leadingDigits(text.mid(site.glbRelease.size() + 1));
    }
    const QString issue = issueOf(text);
    // The display keeps the issue as printed, the release gets two digits: issue 5 of release 25
    // shows as "25.5" and is stored as "25.05".
    site.glbReleaseDisplay += u'.' + issue;
    site.glbRelease = withoutEarlyIssues(site.glbRelease + u'.' + withTwoDigits(issue));
    if (!isRelease(site.glbRelease))
        log.fail(u"ERROR: S\\W Release format not recognized");
}

}

void ReadGenericNumber(const QString &logFile, SiteIdentity &site)
{
    readLog(logFile, 208, [&](LogFile &log) {
        log.seekSection(u"ISS", u"get Generic Number");
        takeVersion(log.find(u"VERSION").value_or(QString()), site);
        if (!isNumeric(site.glbSysGeneric) || leadingNumber(site.glbSysGeneric.left(2)) < 10)
            log.fail(u"ERROR: Generic Number format not recognized");
    });
}

void ReadSoftwareRelease(const QString &logFile, SiteIdentity &site)
{
    readLog(logFile, 207, [&](LogFile &log) {
        log.seekSection(u"ISS", u"get S\\W Release");
        const auto releaseLine = log.find(u"RELEASE ", Qt::CaseSensitive);
        if (!releaseLine)
            throw Error(Error::ReadPastEnd);
        const QString printed = behindWord(*releaseLine, u"RELEASE ");
        const QString issueLine = log.find(u"ISSUE").value_or(QString()).remove(u'+');

        site.glbReleaseIssue = withTwoDigits(issueOf(behindWord(issueLine, u"ISSUE")));
        site.glbReleaseDisplay = printed + u'.' + site.glbReleaseIssue;
        // Display and release part here: for the first server product release 4 with issue 50 is
        // displayed as "4.50" but stored as "27.50".
        site.glbReleaseMajor = continuedNumber(printed, site.glbGenericSuffix);
        site.glbRelease = site.glbReleaseMajor + u'.' + site.glbReleaseIssue;
        if (!isRelease(site.glbRelease))
            log.fail(u"ERROR: S\\W Release format not recognized");
        // The codes stand in the ISSUE line only, not in the release, so the line is kept until
        // here.
        site.glbSpecialIssue = isSpecialIssue(site.glbRelease, issueLine);
    });
}

void GetGenericFromFile(const QString &file, SiteIdentity &site)
{
    readLog(file, 262, [&](LogFile &log) {
        const auto line = log.find(u"VERSION");
        if (!line)
            log.fail(u"System VERSION not found");
        takeVersion(*line, site);
        if (!isNumeric(site.glbSysGeneric))
            log.fail(u"Generic Number not recognized");
    });
}

void GetReleaseFromFile(const QString &file, int logKind, SiteIdentity &site)
{
    readLog(file, 258, [&](LogFile &log) {
        const auto line = log.find(u"RELEASE ", Qt::CaseSensitive);
        site.glbReleaseDisplay = line ? behindWord(*line, u"RELEASE ") : QString();
        // Without a RELEASE line this value doesn't count: addIssue replaces it, and a package
        // list fails.
        site.glbRelease = continuedNumber(site.glbReleaseDisplay, site.glbGenericSuffix);
        if (logKind != LogKind::PackageList)
            addIssue(log, line.has_value(), site);
        else if (!line)
            log.fail(u"S\\W Release not found");
        // Must follow addIssue, which may set the release anew: "27.50" gives "27".
        site.glbReleaseMajor = site.glbRelease.left(2);
    });
}
