/*
 * Works out how much room the cabinet slots of a small system leave, and settles what the slot
 * table alone can't tell. One entry point counts the slots, has askIpeApplications ask how many
 * applications are installed, and takes their slots off the spare count. The other decides whether
 * a mail card in slot 10 claims slot 9 too. Both work on the tCabinetSlot list, whose sSlotKind
 * and iNotFree must be filled in beforehand.
 */
#include "app/logread/cards/cabinetapplications.h"

#include "app/common/questions.h"
#include "app/common/state/slottexts.h"
#include "app/logread/loops/ipeapplications.h"
#include "platform/error/error.h"

#include <algorithm>

using namespace Qt::StringLiterals;

namespace {

constexpr int applicationSlots = 3;

// Both marks count: MarkSdiDchSlots sets iNotFree to 1 but leaves the kind alone, so a slot with a
// serial port may still read Free.
bool isFree(const tCabinetSlot &slot)
{
    return slot.sSlotKind == SlotText::Free && slot.iNotFree == 0;
}

/// A chassis has no slots 7 to 10 unless there is a card in one of them.
void closeChassisSlots(QList<tCabinetSlot> &cabinetSlots)
{
    // The list has an entry for slot 0, so an index equals its slot number; the end, 11, is
    // excluded.
    const auto first = cabinetSlots.begin() + 7;
    const auto end = cabinetSlots.begin() + 11;
    if (!std::all_of(first, end, [](const tCabinetSlot &slot) { return slot.iNotFree == 0; }))
        return;
    std::for_each (first, end, [](tCabinetSlot &slot) {
        slot.sSlotKind = SlotText::NoCabinet;
        slot.iNotFree = 1;
        slot.sCardName = u"Not Available"_s;
    });
}

int freeCeMuxSlots(const QList<tCabinetSlot> &cabinetSlots)
{
    int count = 0;
    for (int number = 1; number < cabinetSlots.size(); ++number) {
        const tCabinetSlot &slot = cabinetSlots[number];
        count += number % 10 != 0 && slot.bExpansionSlot
            && (isFree(slot) || slot.sSlotKind == u"DMAIL" || slot.sSlotKind == SlotText::Ipe);
    }
    return count;
}

int spareSlots(const QList<tCabinetSlot> &cabinetSlots)
{
    int spare = 0;
    // A card with iNotFree 2 gives -1, which cancels the 1 of the slot behind it if that still has
    // 0. Slot 0 is skipped.
    for (const tCabinetSlot &slot : cabinetSlots.mid(1))
        spare += 1 - slot.iNotFree;
    return spare;
}

/// Places where an application card still fits. None reaches from the main cabinet into the next.
int applicationPlaces(const QList<tCabinetSlot> &cabinetSlots)
{
    constexpr int mainCabinetSlots = 10;
    QList<bool> isOpen;
    // Index 0 of isOpen is slot 1, so the first ten entries are the main cabinet. A slot right
    // behind a card of width 2 is not open, even if its own marks say so.
    for (int number = 1; number < cabinetSlots.size(); ++number)
        isOpen.append(isFree(cabinetSlots[number]) && cabinetSlots[number - 1].iNotFree != 2);
    return countPlaces(applicationSlots, isOpen.first(mainCabinetSlots))
        + countPlaces(applicationSlots, isOpen.sliced(mainCabinetSlots));
}

}

void AskCabinetIpeApplications(LoadedSite &site)
{
    underNumber(249, [&] {
        // Has to come before the counts: it sets iNotFree to 1, which keeps the closed slots out
        // of them.
        if (site.glbChassisSystem)
            closeChassisSlots(site.glbCabinetSlots);
        site.glbFreeCeMuxSlots = freeCeMuxSlots(site.glbCabinetSlots);
        site.glbSpareIpeSlots = spareSlots(site.glbCabinetSlots);
        site.glbIpeAppsDetected = site.glbMaxAppCount + site.glbLinkCcrAppCount;
        const int installed = askIpeApplications(
            {
                .title = u"Total Vela 2 IPE Applications"_s,
                .both = u"%1 MAX and %2 LINK/CCR application exist "_s,
                .place = u"on this system, which may be installed in working cabinets."_s,
                .fewPlaces = u"on this system, of which %1 may be installed in working cabinets."_s,
                .request = u"Please confirm the number of IPE Applications that are installed in working cabinets. "_s,
            },
            applicationPlaces(site.glbCabinetSlots), site, site.glbQuestionLog);
        // With 8 spare slots and 2 applications installed, 8 - 3 * 2 = 2 remain.
        site.glbSpareIpeSlots -= applicationSlots * installed;
    });
}

void DetectMailProcessor(QList<tCabinetSlot> &cabinetSlots, int unusedUnits, QStringList &questionLog)
{
    underNumber(248, [&] {
        tCabinetSlot &mail = checkedItem(cabinetSlots, 10);
        // With 9 unused units 16 - 9 = 7 and the check goes on; with 10 or more it ends here and
        // the slots stay as they are.
        if (mail.sSlotKind != u"DMAIL" || 16 - unusedUnits <= 6)
            return;

        tCabinetSlot &next = checkedItem(cabinetSlots, 9);
        const bool isFree = next.sSlotKind == SlotText::Unequipped || next.sSlotKind == SlotText::Free
            || (next.sSlotKind == SlotText::Ipe && next.iNotFree == 0);
        const QString question = u"There is a Dravona Mail on the switch. Is it an Enhanced Processor Mail ?"_s;
        // The user is asked only when slot 9 is free. If it is taken, the mail card can't extend
        // into it and must be the enhanced one.
        if (!isFree || askAndLog(question, questionLog)) {
            mail.sCardName = u"DMAIL Enhanced Processor"_s;
        } else {
            next.sSlotKind = u"DMAIL"_s;
            next.sCardCode = SlotText::DravonaMail;
            next.sCardName = u"DravonaMail"_s;
            next.iNotFree = 1;
        }
    });
}
