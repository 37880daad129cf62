/*
 * Turns the module and superloop data of a site into counts of free slots, and asks the user for
 * what the prints leave open. The steps share one LoadedSite and depend on their order: superloops
 * first hand their kind to the modules, then free slots pass from module to segment to superloop,
 * and the totals of superloops and applications come last. Many totals are added to rather than
 * set, so the site must arrive with them at their starting values.
 */
#include "app/logread/loops/remoteshelves.h"

#include "app/common/questions.h"
#include "app/common/state/slottexts.h"
#include "app/common/words.h"
#include "app/logread/loops/ipeapplications.h"
#include "platform/boxes/boxes.h"
#include "platform/error/error.h"
#include "platform/text/text.h"

#include <algorithm>
#include <span>

using namespace Qt::StringLiterals;

namespace {

constexpr int segmentSlots = 4;
constexpr int applicationSlots = 4;
constexpr int wallCabinetSlots = 10;
constexpr int loopsOfXctCard = 16;

bool isFree(const tShelfSlot &slot)
{
    return slot.sCard == SlotText::Unequipped;
}

// Slots are added by their state, so a wide card with state 2 counts as two. A NoSlot entry with
// state 1 counts as used, while an unequipped slot adds nothing.
int usedSlots(std::span<const tShelfSlot> slots)
{
    int used = 0;
    for (const tShelfSlot &slot : slots)
        if (!isFree(slot))
            used += slot.iSlotState;
    return used;
}

/// A spare CONF loop and a spare TDS loop are one more XCT card.
void checkXctCards(LoadedSite &site)
{
    // With 3 spare CONF and 5 spare TDS loops, 3 pairs become 3 more cards and the 2 left over
    // become spare network loops.
    const auto [pairs, more] = std::minmax(site.glbSpareConfCount, site.glbSpareTdsCount);
    site.glbXctCount += pairs;
    site.glbSpareNetworkLoops += more - pairs;
    // The cards added above count here, too. A limit of 64 loops needs 4 cards: with 3, only 48
    // are covered and the shortage is reported.
    if (site.glbMaxLoops <= site.glbXctCount * loopsOfXctCard)
        return;
    site.glbXctShortage = true;
    warnAbout(site.glbErrors, u"Number of XCT cards does not meet recommended guidelines");
    dialogs().ask({
        .text = u"Please, note that the number of XCT cards in the system does not meet \rrecommended guidelines.\r"
                "The number of spare loops specified will decrease by 2 for each additional \rXCT card fitted"_s,
        .icon = Icon::Information,
        .title = u"XCT Shortage"_s,
    });
}

/// The module that a superloop names, if any.
tShelf *moduleOf(SiteLoops &loops, const QString &module)
{
    return module == u"N/A" ? nullptr : &checkedItem(loops.glbShelves, toInt16(toNumber(module)));
}

void setShelfKinds(SiteLoops &loops)
{
    // Standard superloops are passed over because modules start out as standard. A module shared
    // with a superloop of another kind thus keeps that kind, whatever the order of the two.
    for (const tSuperloop &superloop : std::as_const(loops.glbSuperloops))
        if (superloop.sShelfKind != u"STD")
            for (const QString &module : {superloop.sModule0, superloop.sModule1})
                if (tShelf *shelf = moduleOf(loops, module))
                    shelf->sShelfKind = superloop.sShelfKind;
}

bool isOnWall(int number, const tShelf &shelf, QStringList &questionLog)
{
    const QString question =
        u"Is remote shelf #%1 on superloop %2, indicated by text '%3', a single wall mounted cabinet (Vela 2 type)\r\r"
        "The answer will impact how the remote site is represented on the detailed report\r"
        "and the number of unequipped slots calculated when upgrading."_s.arg(
            QString::number(number), shelf.sSegSuperloop0, trimBlanks(shelf.sModuleText));
    return askAndLog(question, questionLog, {.title = u"Wall Mounted Cabinet"_s, .preset = Answer::No});
}

/// Only a remote module with nothing in its upper slots may be a wall cabinet, which doesn't have them.
void countFreeSlots(int number, tShelf &shelf, QStringList &questionLog)
{
    // Taken before the upper slots are marked below, since those marks would count as used.
    const int used = usedSlots(shelf.aSlots);
    const auto upperSlots = std::span(shelf.aSlots).subspan(wallCabinetSlots);
    shelf.iFreeSlots = int(shelf.aSlots.size()) - used;
    // The question stands last, so the user is asked only when the two other tests leave a wall
    // cabinet possible.
    if (shelf.sShelfKind == u"STD" || !std::ranges::all_of(upperSlots, isFree) || !isOnWall(number, shelf, questionLog))
        return;
    // With 3 slots used, a cabinet has 10 - 3 = 7 free, where a full module of 16 would have 13.
    shelf.iFreeSlots = wallCabinetSlots - used;
    shelf.sMounting = u"W"_s;
    // State 1 makes the segment count that follows see these slots as used: the segment of slots 8
    // to 11 keeps at most 2 free, the last one none.
    for (tShelfSlot &slot : upperSlots) {
        slot.sCard = SlotText::NoSlot;
        slot.iSlotState = 1;
    }
}

/// A wide card at the end of a segment takes slots of the next.
void countSegmentSlots(tShelf &shelf)
{
    int carried = 0;
    for (int segment = 0; segment < 4; ++segment) {
        // Three single cards and a wide one in the last slot make 5 used: this segment has 0 free
        // and 1 is carried, so the next starts with 1 of its 4 slots gone.
        const int used = carried + usedSlots(std::span(shelf.aSlots).subspan(segment * segmentSlots, segmentSlots));
        shelf.segFreeSlots(segment) = std::max(0, segmentSlots - used);
        carried = std::max(0, used - segmentSlots);
    }
}

// Gives a superloop the free slots of just those segments that it serves, so a module on two
// superloops is divided between them. The module's segments must have been counted before.
void addToSuperloops(int number, tShelf &shelf, QList<tSuperloop> &superloops)
{
    for (tSuperloop &superloop : superloops)
        for (const QString &module : {superloop.sModule0, superloop.sModule1}) {
            if (leadingNumber(module) != number)
                continue;
            for (int segment = 0; segment < 4; ++segment)
                if (leadingNumber(shelf.segSuperloop(segment)) == superloop.iSuperloop)
                    superloop.iFreeSlots += shelf.segFreeSlots(segment);
        }
}

/// Places where an application card still fits.
int applicationPlaces(const tShelf &shelf)
{
    QList<bool> isOpen;
    bool isCovered = false; // by a wide card in front
    for (const tShelfSlot &slot : shelf.aSlots) {
        // The slot behind a wide card may still read as unequipped, so being free isn't enough.
        // Each slot is judged by the card before it, which is why the flag changes only
        // afterwards.
        isOpen.append(isFree(slot) && !isCovered);
        isCovered = slot.iSlotState == 2;
    }
    return countPlaces(applicationSlots, isOpen);
}

void countModules(LoadedSite &site)
{
    for (int number = 0; number < site.glbShelves.size(); ++number) {
        tShelf &shelf = site.glbShelves[number];
        if (!shelf.bInCalculation)
            continue;
        // These three calls build on each other: the first marks slots that a wall cabinet lacks,
        // the second counts by segment, the third passes those counts on.
        countFreeSlots(number, shelf, site.glbQuestionLog);
        countSegmentSlots(shelf);
        addToSuperloops(number, shelf, site.glbSuperloops);
        if (shelf.sShelfKind == u"STD")
            shelf.iFreeAppPositions = applicationPlaces(shelf);
        site.glbSpareIpeSlots += shelf.iFreeSlots;
    }
}

void countSuperloops(SiteLoops &loops)
{
    for (const tSuperloop &superloop : std::as_const(loops.glbSuperloops)) {
        if (superloop.sShelfKind != u"STD")
            continue;
        // A superloop with 1 or 2 segments gives its free slots to the non-blocking ones, one with
        // 3 or 4 counts as an equipable module. One with more, such as two modules of 4 segments
        // each, counts for neither.
        if (superloop.iSegments < 3)
            loops.glbSpareNonBlockingSlots += superloop.iFreeSlots;
        else if (superloop.iSegments <= 4)
            ++loops.glbEquipableIpeModules;
    }
}

void askApplications(LoadedSite &site)
{
    site.glbIpeAppsDetected = site.glbMaxAppCount + site.glbLinkCcrAppCount;
    int places = 0;
    for (const tShelf &shelf : std::as_const(site.glbShelves))
        places += shelf.iFreeAppPositions;
    site.glbIpeAppsInstalled = askIpeApplications(
        {
            .title = u"Total IPE Applications"_s,
            .both = u"%1 MAX and %2 LINK/CCR applications exist "_s,
            .place = u"on this system which may be installed in working IPE shelves."_s,
            .fewPlaces = u"on this system of which %1 may be installed in working IPE shelves."_s,
            .request = u"Please enter the number of IPE Applications installed in the system."_s,
        },
        places, site, site.glbQuestionLog);
    // Each application takes 4 slots, so 2 of them lower the spare slots by 8. The total must be
    // complete by now, hence the call after countModules.
    site.glbSpareIpeSlots -= applicationSlots * site.glbIpeAppsInstalled;
}

}

void AskRemoteShelvesAndApplications(LoadedSite &site)
{
    underNumber(236, [&] {
        checkXctCards(site);
        setShelfKinds(site);
        countModules(site);
        countSuperloops(site);
        askApplications(site);
    });
}
