/*
 * Determines the processor and memory of a switch and checks that its daughter board can be
 * identified. Both readers begin with the database entry for the generic and then add figures from
 * the log to glbCpuConfig: the MTYP line for older processors, the inventory for other small
 * systems, the common equipment print for other large ones. Missing memory data gives a warning,
 * and the load goes on. ResolveDaughterBoard judges the program store and flash left in that
 * record, so it must run after the reader.
 */
#include "app/logread/system/processor.h"

#include "app/common/logfile.h"
#include "app/common/referencedata.h"
#include "app/common/state/codes.h"
#include "app/common/state/generics.h"
#include "app/common/words.h"
#include "platform/text/text.h"

#include <numeric>
#include <QRegularExpression>

using namespace Qt::StringLiterals;

namespace {

void readProcessorOfGeneric(const DataPaths &paths, SiteIdentity &site)
{
    // The first two characters of the generic are the key: "2111" is looked up as "21".
    const auto rows = requiredRows(referenceDatabase(paths.glbMainDbPath), u"CPU, PART_NUM"_s,
        {u"GENERIC"_s, {{u"VERSION"_s, site.glbSysGeneric.left(2)}}});
    site.glbCpuConfig.sCpu = rows[0].text(u"CPU"_s);
    site.glbCpuConfig.sCpuCode = rows[0].text(u"PART_NUM"_s);
    // Provisional: a large system's reader withdraws it when the memory cannot be read from the
    // log.
    site.glbCpuConfig.bCpuKnown = true;
}

/// Older processors: "MTYP 4M" is 4 M-words, "MTYP 512K" are 512 K-words. False when the switch prints no such line.
bool readMemoryType(LogFile &log, tCpuConfig &cpu)
{
    log.seekSection(u"CFN", u"read Memory data");
    QString line = trimBlanks(log.find(u"MTYP").value_or(QString()));
    if (line.isEmpty())
        return false;
    // The unit has to be read before the line is cut. "MTYP 512K" ends in K, hence K-words;
    // without its first word it is "512K", whose leading digits give 512.
    cpu.sMemoryUnit = line.endsWith(u'M', Qt::CaseInsensitive) ? u"M-words"_s : u"K-words"_s;
    takeWord(line);
    cpu.iDram = toInt16(leadingNumber(leadingDigits(line)));
    return true;
}

/// Cuts a line behind its next number and gives that.
int takeNumber(QString &line)
{
    // The "$" matches where no digit is left; the line is then emptied, whereas without a match
    // capturedEnd would be -1. "32 MB 16" gives 32 and leaves " MB 16" for the next call.
    static const QRegularExpression digits(u"\\d+|$"_s);
    const auto number = digits.match(line);
    line.remove(0, number.capturedEnd());
    return toInt16(leadingNumber(number.captured()));
}

/// A value of the processor's inventory, with a warning unless it is one of those expected.
int takeExpected(QString &line, QStringView name, const QList<int> &expected, QStringList &warnings)
{
    // An unexpected value is reported but still returned and stored.
    const int value = takeNumber(line);
    if (!expected.contains(value))
        warnAbout(warnings, u"Unexpected %1 value detected : %2"_s.arg(name).arg(value));
    return value;
}

/// Several values may share a line; each then has the next number.
void readInventoryLine(const QString &line, const PartCodes &codes, tCpuConfig &cpu, QStringList &warnings)
{
    // The words are looked for in the whole line, the numbers taken from the rest, which gets
    // shorter with each. So the tests must stand in the order in which a line prints its values.
    QString rest = line;
    if (line.contains("CPU"_L1)) {
        // Takes the code out of the rest as well, or its digits would be read as the first value.
        takeWord(rest);
        const QString code = takeWord(rest);
        if (code == codes.SscCpuEngCode || code == codes.MscCpuEngCode)
            cpu.sCpuCode = code;
        else
            warnAbout(warnings, u"Unexpected Engineering Code (PEC) code detected for Vela2C : "_s + code);
    }
    if (line.contains("Program"_L1))
        cpu.iProgramStore = takeExpected(rest, u"Program Store", {24, 32, 48, 64}, warnings);
    if (line.contains("Primary"_L1))
        cpu.iPrimaryFlash = takeExpected(rest, u"Primary Flash", {8, 16}, warnings);
    if (line.contains("DRAM"_L1))
        cpu.iDram = takeNumber(rest);
    // Taken from the end of the whole line, as text, and independent of the numbers already cut
    // off.
    if (line.contains("Flash Boot"_L1))
        cpu.sFlashBoot = trimBlanks(line).right(2);
}

/// The numbers of a line; none when it holds anything else.
QList<int> numbersOf(const QString &line)
{
    QList<int> numbers;
    for (const QString &word : line.split(u' ', Qt::SkipEmptyParts)) {
        // One word such as "4M" discards the whole list, so that the callers, which check its
        // length, reject the line.
        if (leadingDigits(word) != word)
            return {};
        numbers.append(toInt16(leadingNumber(word)));
    }
    return numbers;
}

/// The MCFN line of the common equipment print. Its form depends on the processor: one value, six that add up, or ten
/// on the next line, the last two being the flash memory and the total. False when it has another form.
bool readMemoryConfiguration(LogFile &log, tCpuConfig &cpu)
{
    const QString behindName = textBehind(log.line(), u"MCFN");
    if (cpu.sCpu == u"TOLK" || cpu.sCpu == u"TOLKI" || cpu.sCpu == u"TOLKV") {
        const QString value = leadingDigits(behindName);
        cpu.iDram = toInt16(leadingNumber(value));
        return !value.isEmpty();
    }
    if (cpu.sCpu == u"68030") {
        cpu.aMemoryValues = numbersOf(behindName);
        // The sum is stored before the length is checked; on false the caller clears it again.
        cpu.iDram = toInt16(std::accumulate(cpu.aMemoryValues.begin(), cpu.aMemoryValues.end(), 0));
        return cpu.aMemoryValues.size() == 6;
    }
    // The values stand on the line after MCFN, so the log moves on by one here.
    const QList<int> numbers = numbersOf(log.readLine());
    if (numbers.size() != 10)
        return false;
    cpu.aMemoryValues = numbers.first(8);
    cpu.iPrimaryFlash = numbers[8];
    // The total includes the flash memory: with 32 for flash and 96 in total, 64 remain for DRAM.
    cpu.iDram = numbers[9] - numbers[8];
    return true;
}

// Also removes what a rejected line has left behind. The name and code of the processor stay, but
// it no longer counts as known.
void clearMemory(tCpuConfig &cpu)
{
    cpu.aMemoryValues = {};
    cpu.iDram = cpu.iPrimaryFlash = 0;
    cpu.bCpuKnown = false;
}

}

void ReadSmallSystemMemory(const QString &logFile, const DataPaths &paths, const PartCodes &codes, LoadedSite &site)
{
    readLog(logFile, 239, [&](LogFile &log) {
        tCpuConfig &cpu = site.glbCpuConfig;
        readProcessorOfGeneric(paths, site);
        if (isVela2(site.glbSysGeneric)) {
            cpu.sCpu = leadingNumber(site.glbReleaseMajor) <= 18 ? u"Vela 2 CPU"_s : u"Vela 2E CPU"_s;
            // The result is not used: without an MTYP line the processor still counts as known,
            // from the database.
            readMemoryType(log, cpu);
            return;
        }

        cpu.sMemoryUnit = u"M-Bytes"_s;
        // Only the memory is given up here; the processor found through the generic stays valid.
        if (site.glbCinvIncomplete) {
            warnAbout(site.glbErrors, u"Memory Configuration is not available");
            return;
        }
        log.seekSection(u"CINV", u"read Memory data");
        while (const auto line = log.nextInSection())
            readInventoryLine(*line, codes, cpu, site.glbErrors);
    });
}

void ReadLargeSystemMemory(const QString &logFile, const DataPaths &paths, LoadedSite &site)
{
    readLog(logFile, 237, [&](LogFile &log) {
        tCpuConfig &cpu = site.glbCpuConfig;
        readProcessorOfGeneric(paths, site);
        // The database has no processor for this generic, so whether it is known depends on the
        // MTYP line alone.
        if (cpu.sCpu == u"N/A") {
            cpu.bCpuKnown = readMemoryType(log, cpu);
            return;
        }

        cpu.sMemoryUnit = u"M-Bytes"_s;
        if (site.glbCequMissing) {
            warnAbout(site.glbErrors, u"Memory Configuration is not available - Flash and DRAM are not available");
            clearMemory(cpu);
            return;
        }
        log.seekSection(u"CEQU", u"read Memory data");
        // The seek must come first, as readMemoryConfiguration begins at the line where it
        // stopped.
        if (log.SeekLogMarkersUntil(u"OVLY"_s, {u"MCFN"_s}) && !readMemoryConfiguration(log, cpu)) {
            warnAbout(site.glbErrors, u"Memory Configuration corrupted - Flash and DRAM capacity are not available");
            clearMemory(cpu);
        }
    });
}

void ResolveDaughterBoard(LoadedSite &site)
{
    using Memory = std::pair<int, int>; // program store and primary flash
    // A program store of 32 goes with a flash of 8 or 16, one of 64 only with 16.
    static const QList<Memory> known = {{24, 8}, {32, 8}, {32, 16}, {48, 16}, {64, 16}};
    const double release = leadingNumber(site.glbReleaseMajor);
    const bool withoutBoard = isVela2(site.glbSysGeneric) && site.glbSysSize == Small;
    // The pair matters only for releases below 22 and for those from above 22 to below 24, and not
    // for a small Vela 2.
    if (withoutBoard || release == 22 || release >= 24
        || known.contains(Memory(site.glbCpuConfig.iProgramStore, site.glbCpuConfig.iPrimaryFlash)))
        return;

    // With a complete inventory an unknown pair ends the load. With an incomplete one the values
    // may simply not have been read, so a warning is enough.
    if (!site.glbCinvIncomplete)
        throw Error::own(240, u"Unrecognized Memory configuration - Unable to identify Daughter Board"_s);
    warnAbout(site.glbErrors, u"Daughter board can not be determined");
}
