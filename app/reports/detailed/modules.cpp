/*
 * Writes the equipment sections for IPE modules and for core and network modules, from the older
 * family's survey tables. IPE totals and details share one query, while core and network cards are
 * counted together and then listed by two functions into one table. The row loops rely on slots
 * arriving grouped by module, since ModuleChange compares neighbours to decide where a module's
 * label goes. An empty result for the core and network totals, or for the network details, throws
 * and ends the section.
 */
#include "app/common/state/generics.h"
#include "app/common/state/slottexts.h"
#include "app/reports/detailed/equipment.h"
#include "app/reports/detailed/sections.h"
#include "BFLAYOUT/survey/codes.h"
#include "platform/error/error.h"
#include "platform/text/text.h"

#include <algorithm>
#include <utility>

using namespace Qt::StringLiterals;

namespace {

constexpr int LastIpeSlot = 16;

/// Tells the first row of each module.
class ModuleChange {
public:
    // Stores the new module and compares it with the one before, so 3, 3, 5, 5 gives true, false,
    // true, false.
    bool to(int module) { return std::exchange(m_module, module) != module; }

private:
    int m_module = -1;
};

QList<Row> slotsOfKind(const DataPaths &paths, int kind)
{
    return slotsOfOlderFamily(paths, u"m.Type1 = ?"_s, {kind});
}

QString siteOf(const Row &module)
{
    const QString name = module.text(u"FREENAME"_s);
    switch (numberIn(module, u"Type2"_s)) {
    case eConnectedAs::Carrier:
        return u"Carrier '%1'"_s.arg(name);
    case eConnectedAs::Fiber:
        return u"Fibre '%1'"_s.arg(name);
    default:
        return trimBlanks(name) == u"UNKNOWN" ? u"Main"_s : u"Main '%1'"_s.arg(trimBlanks(name));
    }
}

void writeIpeModuleDetails(RtfWriter &rtf, const QList<Row> &cardSlots)
{
    const auto twoPlaces = [](int number) { return QString::number(number).leftJustified(2); };
    ModuleChange change;
    for (const Row &slot : cardSlots) {
        const int number = numberIn(slot, u"Slot_No"_s);
        // Comes before change.to(), so that a row skipped here doesn't use up the module's label.
        if (number < 0)
            continue;
        const int module = numberIn(slot, u"Module_No"_s);
        const QString site = change.to(module) ? siteOf(slot) : QString();
        const QString card = slot.text(u"CardID"_s);
        if (number > LastIpeSlot || card == SlotText::NoSlot)
            continue;
        // Slots 0 to 3 read SEG0, 4 to 7 read SEG1 and 8 to 11 read SEG2. The cap at 3 lets slot
        // 16 read SEG3 together with 12 to 15, as 16 / 4 alone would give 4.
        const QString superloop = slot.text(u"SEG%1"_s.arg(std::min(number / 4, 3)));
        rtf.row(
            {site, twoPlaces(module), twoPlaces(number), zeroFilled(superloop, 3), card, slot.text(u"UnusedPort"_s)});
    }
}

/// A row of a core or network module. Slot and card stand in italics where the place is a guess.
Rtf slotCells(const Row &slot, const QString &module, bool isFirst)
{
    const int number = numberIn(slot, u"Slot_No"_s);
    const int action = numberIn(slot, u"ActionToRun"_s);
    const Rtf card = Rtf::cells({number < 0 ? Rtf(u"PWR") : Rtf(number), slot.text(u"CardID"_s)});
    const bool isGuess = action == eActionSlot::ToUpdate || action == eActionSlot::MSDLPlaceHolder;
    // Turns italics off first, so that the row's leading cells stand upright even if the row
    // before ended in italics.
    return Rtf::fromCode(uR"(\i0 )"_s)
        + Rtf::cells({isFirst ? slot.text(u"EngCode"_s) : QString(), module, card.italic(isGuess)});
}

void writeCoreModuleDetails(RtfWriter &rtf, const DataPaths &paths)
{
    ModuleChange change;
    // Goes up when a module shows its first written row, so starting at -1 makes that one Core0. A
    // module whose slots are all skipped takes no number.
    int core = -1;
    for (const Row &slot : slotsOfKind(paths, eModuleKind::Core)) {
        if (numberIn(slot, u"Slot_No"_s) == Survey::ControllerSlot || isUnequipped(slot.text(u"CardID"_s)))
            continue;
        const bool isFirst = change.to(numberIn(slot, u"Module_No"_s));
        if (isFirst)
            ++core;
        rtf.line(slotCells(slot, u"Core%1"_s.arg(core), isFirst));
    }
}

/// "loop32-47" for the first module of group 1.
QString loopsOf(const Row &module)
{
    const int id = numberIn(module, u"ModuleID"_s);
    const bool isFirst = id == numberIn(module, u"ModuleID0"_s);
    if (!isFirst && id != numberIn(module, u"ModuleID1"_s))
        throw Error::own(0, u"Invalid Database entry"_s);
    // A group has two modules. For group 1 the first gives (2 * 1 + 0) * 16 = 32, and the second
    // (2 * 1 + 1) * 16 = 48, hence "loop48-63".
    const int first = (2 * numberIn(module, u"GroupID"_s) + (isFirst ? 0 : 1)) * LoopsInModule;
    return u"loop%1-%2"_s.arg(first).arg(first + LoopsInModule - 1);
}

void writeNetworkModuleDetails(RtfWriter &rtf, const DataPaths &paths)
{
    // The inner joins drop groups without modules and modules without slots, so the result can be
    // empty even if groups exist. Ordering by ModuleID is what lets ModuleChange label a module
    // just once.
    const QList<Row> cardSlots = querySurvey(paths,
        u"SELECT g.*, m.ModuleID, s.* FROM AllGroups g JOIN AllModules m ON g.GroupID = m.GroupID "
        "JOIN AllUEM s ON m.ModuleID = s.Module_ID ORDER BY m.ModuleID, s.Slot_No"_s);
    if (cardSlots.isEmpty())
        throw Error::own(0);

    ModuleChange change;
    for (const Row &slot : cardSlots) {
        if (isUnequipped(slot.text(u"CardID"_s)))
            continue;
        QList<Rtf> cells{slotCells(slot, loopsOf(slot), change.to(numberIn(slot, u"ModuleID"_s)))};
        if (const QString board = slot.text(u"DaughterBoard"_s); !board.isEmpty())
            cells.append(u'(' + board + u')');
        rtf.row(cells);
    }
}

QList<CardCount> coreAndNetworkCards(const DataPaths &paths)
{
    const QList<CardCount> cards =
        countCards(slotsOfOlderFamily(paths, u"m.Type1 IN (?, ?)"_s, {eModuleKind::Network, eModuleKind::Core}),
            SlotText::Unequipped);
    if (cards.isEmpty())
        throw Error::own(0);
    return cards;
}

}

void writeIpeModules(RtfWriter &rtf, const OutputSource &source)
{
    const QList<Row> cardSlots = slotsOfKind(source.paths, eModuleKind::Ipe);
    writeTotalsHead(rtf, u"Peripheral Equipment Totals");
    writeTotals(rtf, source, countCards(cardSlots, SlotText::Covered));

    rtf.heading(u"Peripheral Equipment Details");
    rtf.tableHead(
        {2560, 3560, 4200, 5060, 6660}, {{u"Site", u"Module#", u"Slot", u"S'Loop", u"Code", u"Unused Ports"}});
    writeIpeModuleDetails(rtf, cardSlots);
    writeNoteOnUnlistedEquipment(rtf);
}

void writeCoreAndNetworkModules(RtfWriter &rtf, const OutputSource &source)
{
    writeTotalsHead(rtf, u"CORE/NET Equipment Totals");
    if (listsEquipment(source.site.glbSysGeneric))
        writeTotals(rtf, source, coreAndNetworkCards(source.paths));
    else
        writeNotDefined(rtf, u"CORE/NET equipment list"_s);

    rtf.heading(u"CORE/NET Equipment Details");
    // Core and network rows both go under this head. The rows have a fourth tab stop that the
    // titles lack, for the daughterboards of network modules.
    rtf.tableHead({2120, 3656, 4524}, {{u"Site", u"Module#", u"Slot", u"Code"}}, {2120, 3656, 4524, 6024});
    if (!listsEquipment(source.site.glbSysGeneric)) {
        writeNotDefined(rtf, u"CORE/NET equipment details"_s);
        return;
    }
    writeCoreModuleDetails(rtf, source.paths);
    writeNetworkModuleDetails(rtf, source.paths);
    rtf.line();
    rtf.line(u"Note that equipment " + Rtf(u"in italic").italic() + u" may be misplaced.");
    rtf.line(u"Please refer to the User Guide for details on limitations.");
    rtf.line();
}
