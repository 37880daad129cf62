/*
 * Writes the network sections from counts and a loop map already loaded with the site. groupsInUse
 * first finds the groups that have loops, and that one list sets both the columns of the summary
 * and the groups shown in the details. The summary adds up counts by kind, telling kinds apart by
 * parts of their keys, while the details walk the loop map loop by loop.
 */
#include "app/reports/detailed/sections.h"
#include "platform/error/error.h"

#include <algorithm>

using namespace Qt::StringLiterals;

namespace {

// Each kind's aGroupCounts is indexed from 0 to 7, so it needs that many entries. The summary's
// nine tab stops allow for as many groups and the total.
constexpr int Groups = 8;

bool isSpare(const tSpareCount &kind)
{
    return kind.sKey.contains(u"SPARE");
}

bool hasShelf(const tSpareCount &kind)
{
    return !kind.sKey.contains(u"NOSHELF");
}

bool hasOwnLine(const tSpareCount &kind, bool specialIssue)
{
    // These three kinds depend on the special issue flag alone; the tests below are not reached
    // for them.
    if (kind.sKey == u"PCM" || kind.sKey == u"PR30" || kind.sKey == u"D2LI")
        return specialIssue;
    return !isSpare(kind) && hasShelf(kind) && !kind.sKey.contains(u"PHANTOM");
}

int loopsIn(int group, const QList<tSpareCount> &kinds, bool (*counts)(const tSpareCount &))
{
    int loops = 0;
    for (const tSpareCount &kind : kinds)
        if (counts(kind))
            loops += kind.aGroupCounts[group];
    return loops;
}

QList<int> groupsInUse(const QList<tSpareCount> &kinds)
{
    QList<int> groups;
    for (int group = 0; group < Groups; ++group)
        if (loopsIn(group, kinds, hasShelf) != 0)
            groups.append(group);
    return groups;
}

void writeNetworksSummary(RtfWriter &rtf, const LoadedSite &site, const QList<int> &groups)
{
    // Titles, kinds and spare loops all pass through here, which keeps their columns in step: with
    // groups 0 and 2 in use, a row is label, group 0, group 2, total.
    const auto perGroup = [&](const Rtf &label, const auto &cellOf, const Rtf &total) {
        QList<Rtf> cells{label};
        for (const int group : groups)
            cells.append(cellOf(group));
        return cells << total;
    };
    const auto title = [](int group) { return u"Grp%1"_s.arg(group); };
    const auto spare = [&](int group) { return loopsIn(group, site.glbSpareSummary, isSpare); };

    rtf.heading(u"Networks Summary");
    rtf.tableHead({852, 1562, 2272, 2982, 3692, 4402, 5112, 5822, 6532}, {perGroup({}, title, u"Total")});
    for (const tSpareCount &kind : site.glbSpareSummary) {
        const auto loops = [&](int group) { return kind.aGroupCounts[group]; };
        if (hasOwnLine(kind, site.glbSpecialIssue))
            rtf.row(perGroup(kind.sKey, loops, kind.iCount));
    }
    // Summed over the groups shown, so the total agrees with the cells beside it.
    int allSpare = 0;
    for (const int group : groups)
        allSpare += spare(group);
    rtf.row(perGroup(u"SPARE", spare, allSpare));
    rtf.line();
}

/// A superloop takes four loops. Its card stands in the slot of the left or of the right two.
bool holdsSuperloopCard(int loop, const QList<tSuperloop> &superloops)
{
    // Loop 6 gives 6 % 4 = 2, so "R", and 6 - 2 = 4 as its superloop. Loop 5 belongs to the same
    // superloop, but on side "L".
    const QStringView side = loop % 4 < 2 ? u"L" : u"R";
    return std::ranges::any_of(superloops, [&](const tSuperloop &superloop) {
        return superloop.iSuperloop == loop - loop % 4 && superloop.sSide == side;
    });
}

Rtf loopCells(const SiteLoops &site, int loop)
{
    const QString &kind = checkedItem(site.glbLoopMap, loop);
    const bool starred = isSuperloop(kind) && holdsSuperloopCard(loop, site.glbSuperloops);
    return Rtf::cells({loop / LoopsInGroup, loop, starred ? kind + u'*' : kind});
}

void writeLoopsHead(RtfWriter &rtf, bool twoGroups)
{
    const Rtf titles = Rtf::cells({u"Group", u"Loop", u"Code"});
    if (twoGroups)
        rtf.tableHead({900, 1704, 4000, 4900, 5704}, {{titles, titles}});
    else
        rtf.tableHead({900, 1704}, {QList{titles}});
}

/// Two groups side by side, or the last one alone.
void writeGroups(RtfWriter &rtf, const SiteLoops &site, const QList<int> &pair)
{
    const bool twoGroups = pair.size() == 2;
    writeLoopsHead(rtf, twoGroups);
    for (int i = 0; i < LoopsInGroup; ++i)
        rtf.row({loopCells(site, pair.first() * LoopsInGroup + i),
            twoGroups ? loopCells(site, pair.last() * LoopsInGroup + i) : Rtf()});
    rtf.line();
}

void writeNetworksDetails(RtfWriter &rtf, const SiteLoops &site, const QList<int> &groups)
{
    rtf.heading(u"Networks Details");
    if (groups.size() == 1) {
        writeLoopsHead(rtf, false);
        for (int loop = 0; loop < site.glbMaxLoops; ++loop)
            rtf.line(loopCells(site, loop));
    } else {
        // Groups 0, 1 and 3 go out as 0 with 1, then 3 alone. With no group in use the loop
        // doesn't run, and just the heading and the note on the star remain.
        for (qsizetype first = 0; first < groups.size(); first += 2)
            writeGroups(rtf, site, groups.mid(first, 2));
    }
    rtf.line();
    rtf.format(RtfWriter::Body);
    rtf.line(u"* indicates position of superloop");
    rtf.line();
}

}

void writeNetworks(RtfWriter &rtf, const LoadedSite &site)
{
    const QList<int> groups = groupsInUse(site.glbSpareSummary);
    writeNetworksSummary(rtf, site, groups);
    writeNetworksDetails(rtf, site, groups);
}
