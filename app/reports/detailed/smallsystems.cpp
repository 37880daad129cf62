/*
 * Writes totals and slot tables for cabinets and for small gateways with their expanders.
 * writeCabinets works on the slot list in the site state, where a cabinet takes a fixed run of
 * entries; writeSmallGateways queries the survey once and uses the rows for both totals and
 * details. The gateway details split the rows by module and shelf, and take the survivable flag
 * from the site's cabinet list.
 */
#include "app/common/lists.h"
#include "app/common/state/slottexts.h"
#include "app/reports/detailed/equipment.h"
#include "app/reports/detailed/sections.h"
#include "BFLAYOUT/survey/codes.h"
#include "platform/error/error.h"
#include "platform/text/text.h"

#include <array>
#include <map>

using namespace Qt::StringLiterals;

namespace {

constexpr int SlotsInCabinet = 10;
const RtfWriter::TabStops SlotColumns = {2320, 3306, 4024, 6200};

bool exists(const tCabinetSlot &slot)
{
    return slot.sSlotKind != SlotText::NoCabinet && slot.sSlotKind != SlotText::NoSlot;
}

/// Slots without any text get a line only when there is no other.
QList<CardCount> countCabinetCards(const QList<tCabinetSlot> &cabinetSlots)
{
    QList<tKeyCount> counted;
    // Kept apart while counting and returned only when no card has a code. The result thus has at
    // least one entry, even if that is an empty code with a count of 0.
    CardCount withoutText;
    for (const tCabinetSlot &slot : cabinetSlots.mid(1)) {
        if (!exists(slot) || slot.sCardCode == SlotText::Covered)
            continue;
        const QString code = cardIn(slot);
        if (code.isEmpty())
            ++withoutText.count;
        else if (const auto known = std::ranges::find(counted, code, &tKeyCount::sKey); known != counted.end())
            ++known->iCount;
        else
            counted.append({code, 1});
    }
    SortKeyedRecords(counted, Qt::AscendingOrder, Qt::CaseInsensitive);

    QList<CardCount> cards;
    for (const auto &[code, count] : counted)
        cards.append({code, double(count)});
    return cards.isEmpty() ? QList{withoutText} : cards;
}

void writeCabinet(RtfWriter &rtf, int cabinet, const QList<tCabinetSlot> &cabinetSlots, const QString &cpuCode)
{
    // The first slot decides for the whole cabinet, both here and in the choice between "IP" and
    // "Exp Cab" below.
    if (cabinetSlots.first().sSlotKind == SlotText::NoCabinet)
        return;
    if (cabinet == 0)
        rtf.row({u"Main", cabinet, u"0", cpuCode.isEmpty() ? u"N/A"_s : cpuCode});
    else
        rtf.row({cabinetSlots.first().bExpansionSlot ? u"IP" : u"Exp Cab", cabinet, u"0"});

    for (const tCabinetSlot &slot : cabinetSlots) {
        const QString &board = slot.sDaughterboardCode;
        if (exists(slot))
            rtf.row({{}, cabinet, trimBlanks(slot.sSlotNumber), cardIn(slot), slot.sUnusedPorts,
                board.isEmpty() ? board : u'(' + board + u')'});
    }
}

QList<Row> gatewaySlots(const DataPaths &paths)
{
    return slotsOfLaterFamily(paths, u"m.Type IN (?, ?)"_s, {eModuleKindQN::Gateway, eModuleKindQN::Expander});
}

/// The label stands beside the first of the slots from the given one on.
void writeShelf(RtfWriter &rtf, const QList<Row> &shelf, const QString &label, int firstSlot)
{
    // If no slot reaches firstSlot, this is end(), which matches no row, and the label is not
    // written. With firstSlot 1, an expander's slot 0 stays without a label.
    const auto labelled =
        std::ranges::find_if(shelf, [&](const Row &slot) { return numberIn(slot, u"Slot_No"_s) >= firstSlot; });
    for (auto slot = shelf.begin(); slot != shelf.end(); ++slot) {
        const QString board = slot->text(u"DaughterBoard"_s);
        rtf.row({slot == labelled ? label : QString(), slot->text(u"ShelfNo"_s), slot->text(u"Slot_No"_s),
            cardField(*slot), slot->text(u"UnusedPort"_s), board.isEmpty() ? board : u" (%1)"_s.arg(board)});
    }
    rtf.line();
}

void writeSmallGatewayDetails(RtfWriter &rtf, const SiteCards &site, const QList<Row> &cardSlots)
{
    struct Shelves {
        QList<Row> own;
        QList<Row> expander;
    };
    // An ordered map, so gateways print by ascending number, while the slots of a shelf keep the
    // query's order.
    std::map<int, Shelves> gateways;
    for (const Row &slot : cardSlots) {
        Shelves &shelves = gateways[numberIn(slot, u"Module_No"_s)];
        (numberIn(slot, u"ShelfNo"_s) == 0 ? shelves.own : shelves.expander).append(slot);
    }

    for (const auto &[number, shelves] : gateways) {
        const QString name = u"'%1'"_s.arg(zeroFilled(QString::number(number), 3));
        // The number comes from the survey but indexes the site's list, so one outside that list
        // counts as not survivable instead of reading past the end.
        const bool survivable =
            number >= 0 && number < std::ssize(site.glbCabinets) && site.glbCabinets[number].bSurvivable;
        // A gateway with expander rows alone gets no table head. writeShelf still runs for an
        // empty list and adds its closing line.
        if (!shelves.own.isEmpty())
            rtf.tableHead(SlotColumns, {{u"Media Gateway", u"Module", u"Slot", u"Code", u"Unused Ports"}});
        writeShelf(rtf, shelves.own, survivable ? name + u"Survivable"_s : name, 0);
        writeShelf(rtf, shelves.expander, name + u" Expansion"_s, 1);
    }
    rtf.line();
}

}

void writeCabinets(RtfWriter &rtf, const OutputSource &source)
{
    const QList<tCabinetSlot> &cabinetSlots = source.site.glbCabinetSlots;
    writeTotalsHead(rtf, u"Peripheral Equipment Totals");
    writeTotals(rtf, source, countCabinetCards(cabinetSlots));

    rtf.heading(u"Peripheral Equipment Details");
    rtf.tableHead(SlotColumns, {{u"Site/Connection", u"Cab#", u"Slot", u"Code", u"Unused Ports"}});
    // Entry 0 is left out, so cabinet 0 takes entries 1 to 10 and cabinet 1 takes 11 to 20, where
    // 11 / 10 = 1 gives its number. The last run may be shorter, but has at least one entry, which
    // writeCabinet needs for first().
    for (int first = 1; first < cabinetSlots.size(); first += SlotsInCabinet)
        writeCabinet(
            rtf, first / SlotsInCabinet, cabinetSlots.mid(first, SlotsInCabinet), source.site.glbCpuConfig.sCpuCode);
    rtf.line();
    rtf.line(u"- Note that remote cabinets cannot be distinguished from cabinets in the same location as the main "
             "switch.");
    rtf.line(u"- Z1 - 2C Expansion Cabinet and Z1 - 2C Mini Expansion Chassis (with or without an Z1 - 2C Mini Chassis "
             "Expander) are always represented with 10 slots available on an expansion of an Z1 - 2C.");
}

void writeSmallGateways(RtfWriter &rtf, const OutputSource &source)
{
    const QList<Row> cardSlots = gatewaySlots(source.paths);
    const QList<CardCount> cards = countCards(cardSlots, SlotText::Covered);
    // Checked before anything is written, so that a failure leaves no heading without its table.
    if (cards.isEmpty())
        throw Error::own(0);
    writeTotalsHead(rtf, u"Peripheral Equipment Totals");
    writeTotals(rtf, source, cards);

    rtf.heading(u"Peripheral Equipment Details");
    writeSmallGatewayDetails(rtf, source.site, cardSlots);
    writeNoteOnUnlistedEquipment(rtf);
}
