/*
 * Walks through captured switch output with one reader per fact. Each reader opens its capture
 * through readLog under its own error number, seeks the command or heading it needs and goes on
 * line by line from there. A missing heading is a failure for some readers and a plain "no" for
 * others. The ACD reader has the longest path, because one print can hold several answers and the
 * helpers must tell the end of an answer from the end of the print.
 */
#include "app/logread/loops/extractionlists.h"

#include "app/common/logfile.h"
#include "platform/text/text.h"

#include <QRegularExpression>

using namespace Qt::StringLiterals;

namespace {

constexpr QStringView corruptedMatrix = u"CNT Matrix Corrupted.";

// REQ with a star or with END closes the print. REQ with PRT only starts another answer, which
// endsAnswer covers.
bool endsPrint(const QString &line)
{
    return line.contains("REQ"_L1) && (line.contains(u'*') || line.contains("END"_L1));
}

/// A print may have several answers, each after a command of its own.
bool endsAnswer(const QString &line)
{
    return endsPrint(line) || (line.contains("REQ"_L1) && line.contains("PRT"_L1));
}

/// The number at a prompt: 5000 for "ACDN 5000".
std::optional<int> numberAt(QLatin1StringView prompt, const QString &line)
{
    const QString text = trimBlanks(line);
    const QString number = text.mid(prompt.size());
    // A line with other text behind the prompt gives no value, so callers pass over it instead of
    // failing.
    return text.startsWith(prompt) && isNumeric(number) ? std::optional(toInt32(toNumber(number))) : std::nullopt;
}

/// Behind the command that loads an overlay: whether the switch is back at its own prompt before the overlay asks.
bool isOverlayRefused(LogFile &log)
{
    while (const auto line = log.next()) {
        if (trimBlanks(*line).startsWith(u'>'))
            return true;
        if (line->contains("REQ"_L1) || line->contains("TYPE"_L1)) {
            // The search for TYPE ACD comes next and must still see this line.
            log.putBack();
            break;
        }
    }
    return false;
}

// Reads on from the customer's own line. If the answer, the customer's block or the log ends
// before an ACDN line, the read fails, so a customer is never listed without a number.
int acdNumberOf(int customer, LogFile &log)
{
    while (const auto line = log.next()) {
        if (const auto number = numberAt("ACDN"_L1, *line))
            return *number;
        if (endsAnswer(*line) || (line->contains("TYPE"_L1) && line->contains("ACD"_L1)))
            break;
    }
    log.fail(u"LD 23 / ACDN - ACDN port missing for CustNo=%1"_s.arg(customer));
}

}

void ReadCntSetsForScript(const QString &captureFile, QList<tCustomerSetCount> &customers)
{
    // Earlier entries are dropped here, while ReadAcdnListForScript adds to its list.
    customers.clear();
    readLog(captureFile, 289, [&](LogFile &log) {
        if (!log.SeekLogMarkers({u"FEAT|CUST"_s}))
            log.fail(u"FEAT CUST not found - CNT Matrix Corrupted.");
        // Where nothing follows the count, the line was cut off.
        static const QRegularExpression row(u"SETS *(\\d+).*?CNT *(\\d+) ."_s);
        while (const auto line = log.next()) {
            if (!line->contains("SETS"_L1))
                continue;
            const auto numbers = row.match(*line);
            if (!numbers.hasMatch())
                log.fail(corruptedMatrix);
            // "SETS 3" followed by "CNT 120" and more text becomes customer 3 with 120 sets.
            customers.append({toInt16(toNumber(numbers.captured(1))), toInt16(toNumber(numbers.captured(2)))});
        }
    });
}

bool ReadCntWirelessForScript(const QString &captureFile)
{
    return readLog(captureFile, 541, [](LogFile &log) {
        // Without the heading there are no wireless sets, whereas ReadCntSetsForScript fails in
        // that case.
        if (!log.SeekLogMarkers({u"FEAT|CUST"_s}))
            return false;
        while (const auto line = log.next()) {
            const auto row = line->indexOf("WRLS"_L1);
            if (row < 0)
                continue;
            // " 0 CNT 5" gives the words 0, CNT and 5. value() also copes with a missing word, so
            // the check below can run on a short line.
            const QStringList words = line->mid(row + 4).split(u' ', Qt::SkipEmptyParts); // customer, "CNT", sets
            if (!isNumeric(words.value(0).left(1)) || !isNumeric(words.value(2)))
                log.fail(corruptedMatrix);
            if (toNumber(words[2]) > 0)
                return true;
        }
        return false;
    });
}

void ReadAcdnListForScript(const QString &captureFile, QList<tAcdnEntry> &numbers)
{
    readLog(captureFile, 520, [&](LogFile &log) {
        if (!log.SeekLogMarkers({u"LD|23"_s}))
            log.fail(u"LD 23 not found - unable to read ACDN list");
        // A refusal leaves the list as it was.
        if (isOverlayRefused(log))
            return;
        if (!log.SeekLogMarkers({u"TYPE|ACD"_s}))
            log.fail(u"LD 23 / ACD command not found - unable to read ACDN list");
        log.next();
        // Each pass handles one answer. The line that ended it is still the current one, so REQ
        // END stops here and REQ PRT leads on to the next ACDN prompt.
        while (!endsPrint(log.line()) && !log.atEnd()) {
            if (!log.SeekLogMarkers({u"ACDN"_s}))
                log.fail(u"LD 23 / ACDN prompt not found - unable to read ACDN list");
            // acdNumberOf moves the same log forward, so the loop goes on behind the ACDN line of
            // that customer.
            for (auto line = log.next(); line && !endsAnswer(*line); line = log.next())
                if (const auto customer = numberAt("CUST"_L1, *line))
                    numbers.append({toInt16(*customer), acdNumberOf(*customer, log)});
        }
    });
}

bool ReadInventoryRequirement(const QString &captureFile, const QString &release)
{
    if (!IsReleaseAbove28(release))
        return false;
    return readLog(captureFile, 546, [](LogFile &log) {
        if (!log.SeekLogMarkers({u"LD|117"_s}))
            log.fail(u"LD 117 not found - unable to check requirement for card inventory generation");
        // The status may be the last line.
        if (!log.SeekLogMarkers({u"MIDNIGHT|STATUS"_s}) && log.line().isEmpty())
            log.fail(u"LD 117 / midnight status not found - "
                     "unable to check requirement for card inventory generation");
        // Must be taken before the loop, which may run the log to its end. If nothing follows the
        // status, the result is false.
        const bool hasStatus = !log.atEnd();
        while (const auto line = log.next())
            if (line->contains("Generate inventory file for CARD"_L1)
                || line->contains("Generate inventory file for ALL"_L1))
                return false;
        return hasStatus;
    });
}

bool IsReleaseAbove28(const QString &release)
{
    // 28 gives false and 29 gives true. A release that is not numeric gives false.
    return underNumber(546, [&] { return isNumeric(release) && toInt16(toNumber(release)) > 28; });
}
