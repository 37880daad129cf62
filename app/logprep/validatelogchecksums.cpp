#include "app/logprep/validatelogchecksums.h"

#include "app/common/logfile.h"
#include "app/common/words.h"
#include "platform/text/text.h"

#include <QRegularExpression>

using namespace Qt::StringLiterals;

namespace {

const QString purpose = u"validate checksum"_s;

void warnOfSum(QStringList &warnings, const QString &name)
{
    warnAbout(warnings, u"Invalid Checksum : "_s + name + u" Checksum"_s);
}

/// "TNS   1500   LEFT 1200   USED 300": the total takes five characters, a name one or two words. False for a line that
/// is no such row.
bool testLicence(QString row, QStringList &warnings)
{
    const auto cutBehind = [&row](QStringView word) { row = trimBlanks(row.mid(row.indexOf(word) + word.size() + 1)); };

    QString name = takeWord(row);
    if (!beginsWithDigit(row))
        name += u' ' + takeWord(row);
    const QString total = row.left(5);
    if (!isNumeric(total))
        return false;
    cutBehind(u"LEFT");
    const double left = leadingNumber(row.left(5));
    cutBehind(u"USED");
    const double used = leadingNumber(row);

    // The switch counts music connections that are neither left nor used.
    if (left + used != leadingNumber(total) && !name.contains(u"MUS CON"))
        warnOfSum(warnings, name);
    return true;
}

void testLicences(LogFile &log, QStringList &warnings)
{
    constexpr int ShortestRow = 30;

    log.seekSection(u"SLT", purpose);
    log.SeekLogMarkers({u"REQ|SLT"_s});
    QString row = log.readLine();
    while (row.size() >= ShortestRow && !log.atEnd() && testLicence(row, warnings))
        row = log.readLine();
}

/// "ACD  00  CNT  0031  0005 ...": the first count is the sum of the others. False when there is nothing more to test.
bool testCounts(QString row, QStringList &warnings)
{
    static const QRegularExpression digit(u"[0-9]"_s);
    static const QRegularExpression number(u"[0-9]+"_s);

    row = trimBlanks(row.mid(row.indexOf(digit) + 3));
    if (row.contains(u' '))
        takeWord(row);
    if (!beginsWithDigit(row))
        return false;
    double rest = leadingNumber(row.left(4));
    const QString counts = trimBlanks(row.mid(5));
    for (const auto &count : number.globalMatch(counts))
        rest -= count.captured().toDouble();
    if (rest != 0)
        warnOfSum(warnings, u"CNT"_s);
    return rest == 0 && counts.isEmpty();
}

void testFirstCounts(LogFile &log, QStringList &warnings)
{
    log.seekSection(u"CNT", purpose);
    if (!log.SeekLogMarkers({u"FEAT|CUST"_s}))
        return;
    for (auto row = log.next(); row && testCounts(*row, warnings);)
        row = log.next();
}

}

void ValidateLogChecksums(const QString &logFile, QStringList &warnings)
{
    readLog(logFile, 205, [&](LogFile &log) {
        testLicences(log, warnings);
        testFirstCounts(log, warnings);
    });
}
