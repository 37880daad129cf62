/*
 * Keeps a map with one text for each loop number, telling what occupies that number, and derives
 * the spare capacity from it. ReadNetworkGroups sizes the map and marks the numbers of missing
 * units, for which it needs the configured loops. BuildLoopMap then enters those loops,
 * CountSpareLoops fills the gaps pair by pair, and MarkSpareSlots joins free pairs into free
 * superloops. SummariseSpareCapacity counts the finished map. Each step reads the texts left by
 * the one before, so the order must be kept.
 */
#include "app/logread/loops/loopmap.h"

#include "app/common/logfile.h"
#include "app/common/outoforder.h"
#include "app/common/referencedata.h"
#include "app/logread/system/systemtype.h"
#include "platform/text/text.h"

#include <algorithm>

using namespace Qt::StringLiterals;

namespace {

constexpr int unitCount = 16;

constexpr auto NoShelf = "NOSHELF"_L1; // the number belongs to a unit that is not there

// Units

/// Reads on to the line that tells the state of a unit. The next command means that it has none.
bool isInService(LogFile &log)
{
    constexpr QLatin1StringView states[] = {"NPR"_L1, "UNEQ"_L1, "DSBL"_L1, "ENBL"_L1};
    while (const auto line = log.nextInSection()) {
        if (line->contains("STAT PER"_L1)) {
            // ReadNetworkGroups searches for this command next and must still find it.
            log.putBack();
            break;
        }
        if (std::ranges::none_of(states, [&line](QLatin1StringView state) { return line->contains(state); }))
            continue;
        const QString state = line->toUpper();
        // A disabled unit counts as present if it answers: "DSBL" with "RESPONDING" is in service,
        // with "NOT RESPONDING" it is not. "NPR" or "UNEQ" alone means it is not.
        return state.contains("ENBL"_L1)
            || (state.contains("DSBL"_L1) && state.contains("RESPONDING"_L1) && !state.contains("NOT"_L1));
    }
    return false;
}

/// Whether loops with cards are configured on a unit. Then it is there, even if it does not respond.
bool hasLoops(int unit, const QList<tLoop> &loops)
{
    return std::ranges::any_of(loops, [unit](const tLoop &loop) {
        // Unit 2 covers the numbers from 2 * LoopsInModule up to, but not including, 3 *
        // LoopsInModule. Phantom and virtual loops have no card there and prove nothing.
        const double first = unit * LoopsInModule;
        const double number = leadingNumber(loop.sLoopNumber);
        return !loop.isPhantom() && !loop.isVirtual() && number >= first && number < first + LoopsInModule;
    });
}

// Configured loops

/// What a loop type makes of the loop's own number and of those behind it.
struct MapRule {
    QLatin1StringView loopType;
    QLatin1StringView key;
    int numbers = 1;
    QLatin1StringView nextKey = {}; // of the number behind them, which only a loop of the same kind can take
};

// The keys must match those in takesSecondLoop and summaryKeys, or the loops drop out of the spare
// search or the summary. TERM, TERD and TERQ share one key, as do TRK and LINK.
constexpr MapRule mapRules[] = {
    {"TERM"_L1, "ENET"_L1},
    {"TERD"_L1, "ENET"_L1},
    {"TERQ"_L1, "ENET"_L1},
    {"REMO"_L1, "REM"_L1},
    {"REMD"_L1, "REM"_L1},
    {"REMQ"_L1, "REM"_L1},
    {"SUPL"_L1, "SUPL"_L1, 4},
    {"SUPC"_L1, "SUPC"_L1, 4},
    {"SUPF"_L1, "SUPF"_L1, 4},
    {"MISP"_L1, "MISP"_L1, 2},
    {"PRI2"_L1, "PRI2"_L1},
    {"DTI2"_L1, "DTI2"_L1},
    {"DDCS"_L1, "DDCS"_L1},
    {"XCT"_L1, "XCT"_L1, 2},
    {"CONF"_L1, "CONF"_L1, 1, "SPARECONF"_L1},
    {"TDS"_L1, "TDS"_L1, 1, "SPARETDS"_L1},
    {"TRK"_L1, "DTI"_L1},
    {"LINK"_L1, "DTI"_L1},
    {"PRI"_L1, "PRI"_L1},
    {"JDMI"_L1, "JDMI"_L1},
    {"PR30"_L1, "PR30"_L1},
    {"D2LI"_L1, "D2LI"_L1, 4},
    {"PCM"_L1, "PCM"_L1},
};

// Overwrites what the numbers held before, including a NOSHELF mark.
void enter(QStringList &loopMap, int first, int numbers, const QString &key)
{
    for (int number = first; number < first + numbers; ++number)
        checkedItem(loopMap, number) = key;
}

void enterLoop(QStringList &loopMap, int number, const tLoop &loop)
{
    if (number >= loopMap.size())
        throw Error::own(229, u"Loop number configured out of the range 0-%1"_s.arg(loopMap.size() - 1));

    // CONF and TDS loops with a star are part of an XCT card.
    const auto rule = std::ranges::find(mapRules, loop.sLoopType, &MapRule::loopType);
    // Loop types without a rule leave the map as it is.
    if (rule == std::end(mapRules) || (!rule->nextKey.isEmpty() && loop.sPart2 == u'*'))
        return;
    // A SUPL loop 8 takes the numbers 8 to 11, an XCT loop 8 takes 8 and 9.
    enter(loopMap, number, rule->numbers, rule->key);
    if (rule->nextKey.isEmpty())
        return;
    // The number behind an odd one belongs to the next slot, which may hold a card or lie in a missing unit.
    if (QString &next = checkedItem(loopMap, number + 1); number % 2 == 0 || next.isEmpty())
        next = rule->nextKey;
}

// Numbers beyond the map are ignored here, whereas enterLoop fails on them.
void enterPhantomLoop(QStringList &loopMap, int number, const tLoop &loop)
{
    if (number >= loopMap.size())
        return;
    // Must be read before enter() replaces the mark. The first number decides for all four of a
    // superloop.
    const bool missing = checkedItem(loopMap, number) == NoShelf;
    if (loop.sLoopType == u"SUPL") {
        enter(loopMap, number, 4,
            missing ? (loop.isVirtual() ? u"NOSHELF*V"_s : u"NOSHELF*P"_s)
                    : (loop.isVirtual() ? u"VIRTUAL"_s : u"PHANTOM"_s));
    } else if (loop.isForTelephones()) {
        enter(loopMap, number, 1, missing ? u"NOSHELF*P"_s : u"PHANTOM"_s);
    } else {
        throw Error::own(229, u"PHANTOM detected on %1 Loop"_s.arg(loop.sLoopType));
    }
}

// Spare loops

/// Cards of these loops have room for a second one, on the other number of the pair.
bool takesSecondLoop(const QString &key)
{
    // A key missing here leaves the other number of its pair empty. PHANTOM is included, so a
    // single phantom loop can yield SPAREPHANTOM.
    constexpr QLatin1StringView keys[] = {"ENET"_L1, "PRI2"_L1, "DTI2"_L1, "DDCS"_L1, "REM"_L1, "DTI"_L1, "PRI"_L1,
        "JDMI"_L1, "PHANTOM"_L1, "PR30"_L1, "PCM"_L1};
    return std::ranges::find(keys, key) != std::end(keys);
}

constexpr QLatin1StringView summaryKeys[] = {"ENET"_L1, "REM"_L1, "SUPL"_L1, "SUPC"_L1, "SUPF"_L1, "DDCS"_L1, "XCT"_L1,
    "TDS"_L1, "CONF"_L1, "DTI"_L1, "PRI"_L1, "PRI2"_L1, "DTI2"_L1, "MISP"_L1, "JDMI"_L1, "PR30"_L1, "PCM"_L1, "D2LI"_L1,
    "SPAREENET"_L1, "SPAREPRI2"_L1, "SPAREDTI2"_L1, "SPAREDDCS"_L1, "SPAREREM"_L1, "SPAREDTI"_L1, "SPAREPRI"_L1,
    "SPAREJDMI"_L1, "SPARETDS"_L1, "SPARECONF"_L1, "SPAREPR30"_L1, "SPAREPCM"_L1, "SPARESLOT"_L1, "SPARESLOOP"_L1,
    "SPAREPHANTOM"_L1, "PHANTOM"_L1, "NOSHELF"_L1, "NOSHELF*D"_L1, "NOSHELF*P"_L1};

// The result has an entry for each summary key, even with a count of 0. Texts outside the list,
// such as VIRTUAL, are not counted.
QList<tSpareCount> countUses(const QStringList &loopMap)
{
    QList<tSpareCount> summary;
    for (const QLatin1StringView key : summaryKeys)
        summary.append({.sKey = key});
    for (qsizetype number = 0; number < loopMap.size(); ++number) {
        const auto use = std::ranges::find(summary, loopMap[number], &tSpareCount::sKey);
        if (use == summary.end())
            continue;
        ++checkedItem(use->aGroupCounts, number / LoopsInGroup);
        ++use->iCount;
    }
    return summary;
}

// Adds up by the beginning of the key: "NOSHELF" also takes in "NOSHELF*P", and an empty beginning
// takes in every key.
int loopsWith(const QList<tSpareCount> &summary, QLatin1StringView keyBegin)
{
    int loops = 0;
    for (const tSpareCount &use : summary)
        if (use.sKey.startsWith(keyBegin))
            loops += use.iCount;
    return loops;
}

/// Only the two largest models can grow by whole network groups.
std::optional<int> addableGroups(const PartCodes &codes, const SiteIdentity &site, int missingLoops)
{
    const bool isLargest = site.glbSysType.contains(codes.LargestModelNumber);
    if (!isLargest && !site.glbSysType.contains(codes.Z1Model7Number))
        return {};
    const int reserved = isLargest && site.glbPkg365Present ? 0 : 3;
    // Numbers equal to five missing groups give 2 addable groups, or 5 for the largest model with
    // package 365.
    return toInt16(double(missingLoops) / LoopsInGroup - reserved);
}

}

void ReadNetworkGroups(const QString &logFile, LoadedSite &site)
{
    // Starts from a full set of units; each missing one takes its loops off again below.
    site.glbMaxLoops = unitCount * LoopsInModule;
    site.glbLoopMap = QStringList(site.glbMaxLoops);
    readLog(logFile, 280, [&](LogFile &log) {
        log.seekSection(u"PERS", u"establish Networks groups configuration");
        for (int unit = 0; unit < unitCount; ++unit) {
            const QString command = u"STAT PER %1"_s.arg(unit);
            if (!log.SeekLogMarkers({command}))
                log.fail(command + " not found - unable to establish Network group configuration"_L1);
            if (isInService(log))
                continue;
            if (hasLoops(unit, site.glbLoops)) {
                warnOfUnknown(site.glbErrors, u"Network unit (PER) #%1"_s.arg(unit),
                    u"whether the loops configured there still have their cards");
                // The unit keeps its numbers in the map and in glbMaxLoops.
                continue;
            }
            enter(site.glbLoopMap, unit * LoopsInModule, LoopsInModule, NoShelf);
            site.glbMaxLoops -= LoopsInModule;
        }
    });
}

void ReadMaxLoops(const DataPaths &paths, SiteIdentity &site, int &maxLoops)
{
    underNumber(228, [&] {
        const int generic = toInt16(toNumber(site.glbSysGeneric));
        const auto rows = requiredRows(
            referenceDatabase(paths.glbMainDbPath), u"MAXLOOPS"_s, {u"GENERIC"_s, {{u"VERSION"_s, generic}}});
        // An "X" in the table leaves maxLoops at the value the caller passed in.
        if (const QString limit = rows[0].text(u"MAXLOOPS"_s); limit != u'X')
            maxLoops = toInt16(toNumber(limit));
        // Comes after the limit is settled, since for generic 11 the limit tells the model. With
        // any other limit askSystemType decides.
        if (generic == 11)
            site.glbSysType = maxLoops == LoopsInModule ? u"Z1 - 5"_s : askSystemType(generic);
    });
}

void BuildLoopMap(SiteLoops &loops)
{
    underNumber(229, [&] {
        for (const tLoop &loop : std::as_const(loops.glbLoops)) {
            // An even CONF or TDS loop overwrites the number behind it, so loop 11 keeps its key
            // only if it is entered after loop 10.
            const int number = toInt16(toNumber(loop.sLoopNumber));
            (loop.isPhantom() || loop.isVirtual() ? enterPhantomLoop : enterLoop)(loops.glbLoopMap, number, loop);
        }
    });
}

// Works on pairs of an even number and the next odd one. With ENET on 6 and nothing on 7, number 7
// becomes SPAREENET; if both are empty, both become SPARESLOT. Beside a key that takes no second
// loop, the gap stays empty.
void CountSpareLoops(QStringList &loopMap)
{
    for (qsizetype number = 0; number + 1 < loopMap.size(); number += 2) {
        QString &even = loopMap[number];
        QString &odd = loopMap[number + 1];
        if (even.isEmpty() && odd.isEmpty())
            even = odd = u"SPARESLOT"_s;
        else if (odd.isEmpty() && takesSecondLoop(even))
            odd = u"SPARE"_s + even;
        else if (even.isEmpty() && takesSecondLoop(odd))
            even = u"SPARE"_s + odd;
    }
}

// Testing the even numbers is enough, as CountSpareLoops sets both of a free pair. Only the first
// of the four is renamed: with 8 to 11 free, 8 becomes SPARESLOOP and the others stay SPARESLOT.
// Thus SPARESLOOP counts superloops, while the sum of all SPARE keys still counts numbers.
void MarkSpareSlots(QStringList &loopMap)
{
    for (qsizetype number = 0; number + 3 < loopMap.size(); number += 4)
        if (loopMap[number] == u"SPARESLOT" && loopMap[number + 2] == u"SPARESLOT")
            loopMap[number] = u"SPARESLOOP"_s;
}

void SummariseSpareCapacity(const PartCodes &codes, LoadedSite &site)
{
    underNumber(283, [&] {
        const QList<tSpareCount> summary = countUses(site.glbLoopMap);
        const int missingLoops = loopsWith(summary, NoShelf);
        // Zero means that no limit is known yet. It is then taken from the counted uses, less
        // those in missing units.
        if (site.glbMaxLoops == 0)
            site.glbMaxLoops = loopsWith(summary, {}) - missingLoops;
        // Other models keep the value they had.
        if (const auto groups = addableGroups(codes, site, missingLoops))
            site.glbAddableNetworkGroups = *groups;
        // Added to the present value, so a second run on the same site would count these loops
        // twice. The figures below are replaced instead.
        site.glbSpareNetworkLoops += loopsWith(summary, "SPARE"_L1);
        site.glbXctCount = toInt16(loopsWith(summary, "XCT"_L1) / 2.0); // a card takes two numbers
        site.glbSpareTdsCount = loopsWith(summary, "SPARETDS"_L1);
        site.glbSpareConfCount = loopsWith(summary, "SPARECONF"_L1);
        site.glbSpareSummary = summary;
    });
}
