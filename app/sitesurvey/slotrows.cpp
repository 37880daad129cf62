#include "app/sitesurvey/slotrows.h"

#include "app/common/referencedata.h"
#include "app/common/state/codes.h"
#include "app/common/words.h"
#include "app/sitesurvey/frame.h"
#include "platform/text/text.h"

#include <algorithm>

using namespace Qt::StringLiterals;

namespace {

/// Says in front of each failure of some work what the work was.
template <class Work> auto describedAs(const QString &text, Work work)
{
    try {
        return work();
    } catch (const Error &failure) {
        if (failure.cause != Error::Cause::Input)
            throw;
        throw Error(failure.number, text + failure.description);
    }
}

template <class List, class Test> auto firstOf(const List &list, Test test)
{
    const auto found = std::ranges::find_if(list, test);
    return found == list.end() ? nullptr : &*found;
}

tUemSlotRow cardIn(int slot, const QString &card, int action = eActionSlot::None)
{
    return {.sSlotNo = QString::number(slot), .sCardID = trimBlanks(card), .lgActionToRun = action};
}

// A loop's slot holds the loop's type until the user has chosen a card, unless the LOG file names one.

void identify(tUemSlotRow &row, const QString &code)
{
    row.sCardID = trimBlanks(code);
    row.lgActionToRun = eActionSlot::None;
}

/// Around a CONF or TDS loop on an odd number the loop map leaves free numbers unmarked. Phantom and virtual loops are
/// in use, but have no hardware.
bool hasNoCard(const QString &use)
{
    return use.isEmpty() || use.contains(u"SPARE") || use == u"PHANTOM" || use == u"VIRTUAL";
}

const tLoop *loopRecord(const SiteLoops &site, int loop)
{
    return firstOf(site.glbLoops, [loop](const tLoop &record) {
        return beginsWithDigit(trimBlanks(record.sLoopNumber)) && leadingNumber(record.sLoopNumber) == loop;
    });
}

/// A superloop has four loops, and its card stands in the left or the right one of their two slots.
std::optional<tUemSlotRow> superloopRow(tUemSlotRow row, int loop, const SiteLoops &site)
{
    const tSuperloop *superloop =
        firstOf(site.glbSuperloops, [loop](const tSuperloop &each) { return each.iSuperloop == loop - loop % 4; });
    if (!superloop || superloop->sSide != (loop % 4 < 2 ? u"L" : u"R"))
        return {};
    if (!superloop->sCardCode.isEmpty() && !isSuperloop(superloop->sCardCode))
        identify(row, superloop->sCardCode);
    return row;
}

/// The two loops of a slot share their card, which the switch may name for the other one only.
tUemSlotRow loopRow(tUemSlotRow row, int loop, const Program &program)
{
    const tLoop *record = loopRecord(program.site, loop);
    if (!record)
        return row;

    if (!record->sCardCode.isEmpty()) {
        identify(row, record->sCardCode);
    } else if (const tLoop *partner = loopRecord(program.site, loop ^ 1)) {
        if (!partner->sCardCode.isEmpty())
            row.sCardID = trimBlanks(partner->sCardCode);
        row.sDaughterBoard = partner->sMsdlCardId;
    }
    if (!record->sMsdlCardId.isEmpty())
        row.sDaughterBoard = record->sMsdlCardId;
    return row;
}

tUemSlotRow mispRow(tUemSlotRow row, int loop, const Program &program)
{
    const tMispCard *card =
        firstOf(program.site.glbMispCards, [loop](const tMispCard &each) { return each.iLoopNo == loop; });
    if (!card) {
        row = loopRow(row, loop, program);
        row.sDaughterBoard.clear();
    } else if (!card->sCard.isEmpty() && card->sCard != u"MISP") {
        identify(row, card->sCard);
    }
    return row;
}

/// The even loop of a slot tells what card it holds, unless it has none.
int leadingLoop(int evenLoop, const SiteLoops &site)
{
    const QString &use = checkedItem(site.glbLoopMap, evenLoop);
    const bool isOnlyMarked = use.endsWith(u"MSDL") && !loopRecord(site, evenLoop); // a daughterboard marks both
    return hasNoCard(use) || isOnlyMarked ? evenLoop + 1 : evenLoop;
}

/// The card of the slot with this even loop and the next one.
std::optional<tUemSlotRow> loopPairRow(int slot, int evenLoop, const Program &program)
{
    const QStringList &map = program.site.glbLoopMap;
    const int loop = leadingLoop(evenLoop, program.site);
    if (hasNoCard(checkedItem(map, loop)))
        return {};

    const QString &type = map[loop];
    tUemSlotRow row = cardIn(slot, type, eActionSlot::ToUpdate);
    if (isSuperloop(type))
        return superloopRow(row, loop, program.site);
    if (type == u"MISP")
        return mispRow(row, loop, program);

    row = loopRow(row, loop, program);
    if (row.sCardID == program.codes.ConfTdsCardCode) // the loader has only deduced it from the loops' types
        row.lgActionToRun = eActionSlot::ToUpdate;
    return row;
}

/// The slots that take an MSDL card, the best first. The database ends each with a semicolon: "5;6;13;".
QList<int> msdlSlots(const QString &moduleType, const DataPaths &paths)
{
    const auto rows = requiredRows(
        referenceDatabase(paths.glbMainDbPath), u"MSDLSlots"_s, {u"MSDL_SLOTS"_s, {{u"ModuleID"_s, moduleType}}});
    QStringList items = rows.first().text(u"MSDLSlots"_s).split(u';');
    if (items.takeLast().size() > 1)
        throw Error(Error::InvalidArgument);
    QList<int> numbers;
    for (const QString &item : std::as_const(items))
        if (isNumeric(item))
            numbers.append(toInt16(toNumber(item)));
    return numbers;
}

void removeTaken(QList<int> &freeSlots, const QList<tUemSlotRow> &rows)
{
    for (const tUemSlotRow &row : rows)
        freeSlots.removeAll(row.sSlotNo.toInt());
}

/// The switch tells only the group of an MSDL card, so its slot is a guess.
QList<tUemSlotRow> placeMsdlCards(LoadedSite &site, int iNetModuleNo, QList<int> freeSlots)
{
    QList<tUemSlotRow> rows;
    for (tMsdlCard &card : site.glbMsdlCards) {
        if (freeSlots.isEmpty() || !lacksSlotIn(card, iNetModuleNo / 2))
            continue;
        rows.append(cardIn(freeSlots.first(), card.sCardId, eActionSlot::MSDLPlaceHolder));
        removeTaken(freeSlots, rows);
        card.bPlaced = true;
    }
    return rows;
}

QList<tUemSlotRow> networkModuleRows(Program &program, int iNetModuleNo, bool holdsProcessor)
{
    LoadedSite &site = program.site;
    const tModuleTypeCodes &types = site.glbModuleTypes;
    const bool bCoreNet =
        holdsProcessor || (types.sCoreNet != Survey::NoSuchModule && types.sNetwork == Survey::NoSuchModule);
    const int side = iNetModuleNo % 2;
    const LoopSlots loopSlots(bCoreNet);

    QList<tUemSlotRow> rows;
    if (!bCoreNet) // else it comes with the core cards
        rows.append(cardIn(Survey::PowerSupplySlot, Survey::PowerSupply));
    if (const QString &fiji = checkedItem(checkedItem(site.glbFibreRingCards, iNetModuleNo / 2), side); !fiji.isEmpty())
        rows.append(cardIn(loopSlots.fibreRing, fiji.toUpper()));
    for (int loop = 0; loop < LoopsInModule; loop += 2) {
        const int slot = loopSlots.first + loop / 2;
        if (const auto row = loopPairRow(slot, iNetModuleNo * LoopsInModule + loop, program))
            rows.append(*row);
    }

    QList<int> freeSlots = msdlSlots(bCoreNet ? types.sCoreNet : types.sNetwork, program.paths);
    removeTaken(freeSlots, rows);
    if (holdsProcessor)
        removeTaken(freeSlots, addCoreModuleLoops(site, side));
    return rows + placeMsdlCards(site, iNetModuleNo, freeSlots);
}

}

bool hasNetworkModule(const SiteLoops &site, int iNetModuleNo)
{
    const int firstLoop = iNetModuleNo * LoopsInModule;
    return firstLoop < site.glbLoopMap.size() && !site.glbLoopMap[firstLoop].contains(u"NOSHELF");
}

bool lacksSlotIn(const tMsdlCard &card, int group)
{
    return !card.bOnPriLoop && !card.bPlaced && leadingNumber(card.sGroup) == group;
}

QList<tUemSlotRow> addCoreModuleLoops(const LoadedSite &site, int iCoreModule)
{
    return describedAs(u"Error adding Core Module equipment Loops information"_s, [&] {
        const tModuleTypeCodes &types = site.glbModuleTypes;
        if (types.sCore == Survey::NoSuchModule && types.sCoreNet == Survey::NoSuchModule)
            throw Error::own(1, u"No CORE Module Type defined for this configuration"_s);

        QList<tUemSlotRow> rows = {cardIn(Survey::PowerSupplySlot, Survey::PowerSupply)};
        const auto &cards = checkedItem(site.glbCoreCards, iCoreModule);
        for (int position = 0; position < std::ssize(cards); ++position)
            if (!cards[position].sCode.isEmpty())
                rows.append(cardIn(position, cards[position].sCode));
        return rows;
    });
}

QList<tUemSlotRow> addNetworkModuleLoops(Program &program, int iNetModuleNo, bool bCoreNet)
{
    return describedAs(u"Error adding Network Loops information"_s,
        [&] { return networkModuleRows(program, iNetModuleNo, bCoreNet); });
}

void addUEMRecord(const QList<tUemSlotRow> &aRows, int iModuleID, clsLayout &objLayout)
{
    for (const tUemSlotRow &row : QList(aRows.rbegin(), aRows.rend())) {
        const QStringList rest = recordItems({{"UnusedPort", QString()}, {"SUPL", QString()},
            {"DaughterBoard", row.sDaughterBoard.left(CardTextWidth)}});
        updateSlots(objLayout, cardItems(row.sCardID, row.lgActionToRun) + rest,
            u"Module_ID = %1 AND Slot_No = %2"_s.arg(iModuleID).arg(row.sSlotNo.toInt()));
    }
}

QStringList cardItems(const QString &card, int action)
{
    const QString text = card.left(CardTextWidth);
    return recordItems({{"CardID", text}, {"ActionToRun", action}, {"CardIDInit", text}});
}

void updateSlots(clsLayout &objLayout, const QStringList &items, const QString &condition)
{
    if (!objLayout.UpdateRecord(objLayout.DBFileName(), u"AllUEM"_s, items, condition))
        throw Error::ofFile(Error::DatabaseNotUsable, objLayout.DBFileName(), u"the slots cannot be changed"_s);
}
