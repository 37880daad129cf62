/*
 * Builds the LAYOUT section of the order file, with the empty sections that precede it for large
 * systems. The builders hand a callback to writeSmallLayout or writeLargeLayout; both end in
 * writeLayout, which runs it if the site has a hardware configuration and otherwise shows a
 * message. Three builders take their lines from the saved survey. The Vela 2 builder walks the
 * site's table of cabinet slots instead, with one supply of wired-for cards for all cabinets.
 */
#include "app/common/referencedata.h"
#include "app/common/state/slottexts.h"
#include "app/orderfile/layoutlines.h"
#include "app/orderfile/lines.h"
#include "app/orderfile/sections.h"
#include "app/refdata/predicates.h"
#include "app/reports/sitefacts.h"
#include "app/sitesurvey/wiredfor.h"
#include "platform/boxes/boxes.h"
#include "platform/error/error.h"

#include <optional>

using namespace Qt::StringLiterals;

namespace {

// Both markers of the section are written in either case, so without hardware it is present but
// empty.
template <class Lines>
void writeLayout(TextWriter &stream, const OutputSource &source, const QString &ifNoHardware, Lines lines)
{
    writeSection(stream, u"LAYOUT"_s, [&] {
        if (hasHardwareConfiguration(source))
            lines();
        else
            dialogs().ask(
                {.text = u"Hardware configuration is not available\r"_s + ifNoHardware, .icon = Icon::Exclamation});
    });
}

template <class Lines> void writeSmallLayout(TextWriter &stream, const OutputSource &source, Lines lines)
{
    writeLayout(stream, source, u"Site-Survey section will be empty"_s, lines);
}

/// Since this version of the program a data extraction prints the hardware.
template <class Lines>
void writeLargeLayout(TextWriter &stream, const OutputSource &source, QStringView sinceVersion, Lines lines)
{
    // The empty function leaves just the two markers of each section.
    for (const QString &name : {u"REMOTES"_s, u"MSDL CONFIG"_s, u"LOOP ASSIGNMENT"_s})
        writeSection(stream, name, [] {});
    writeLayout(stream, source,
        u"Site-Survey section in ZVI file will be empty\r\r"
        "Please ensure the LOG file was created with Zarvello %1 or greater"_s.arg(sinceVersion),
        lines);
}

// The rows found are not used: the call is made for its check of this version and system type. It
// comes before the first slot line, and is reached only where there is hardware.
void requireKnownStructure(const OutputSource &source)
{
    const LoadedSite &site = source.site;
    requiredRows(referenceDatabase(source.paths.glbMainDbPath), u"CORE"_s,
        {u"PABX_STRUCTURE"_s, {{u"VERSION"_s, site.glbSysGeneric}, {u"SYSTEM"_s, site.glbSysType}}});
}

// The Vela 2 line has no modules in the survey: its layout comes from the table of cabinet slots.

constexpr int SlotsPerCabinet = 10;

/// None where the user allocates terminal numbers and not slots.
WiredForCards wiredForCards(const OutputSource &source)
{
    if (allocatesTns(source.site, source.load, source.codes))
        return {};
    return {toInt16(leadingNumber(source.choices.txtAnalogueAllocated)),
        toInt16(leadingNumber(source.choices.txtDigitalAllocated))};
}

/// A free slot takes the next wired-for card. No value: the slot gets no line.
std::optional<QString> cardText(const tCabinetSlot &slot, WiredForCards &wiredFor)
{
    if (slot.sSlotKind == SlotText::NoCabinet)
        return {};
    if (slot.sSlotKind == u"MISP" || slot.sSlotKind == SlotText::Ipe)
        return trimBlanks(slot.sCardCode);
    // Any other kind that is not free is printed as the kind itself, without the card code.
    if (slot.sSlotKind != SlotText::Free)
        return trimBlanks(slot.sSlotKind);

    // Only free slots get this far. A slot marked 1 keeps its own card name; otherwise take() uses
    // up a wired-for card. The calls must therefore follow the order of the table, and the returns
    // above leave the supply as it was.
    const QString name = trimBlanks(slot.sCardName);
    if (slot.iNotFree == 1)
        return name;
    if (!wiredFor.isEmpty())
        return wiredFor.take();
    return name == SlotText::Unequipped ? std::nullopt : std::optional(name);
}

/// The ten slots of a chassis system lie in two chassis, one above the other.
LayoutLine placeOf(int cabinet, int position, const OutputSource &source)
{
    // The row stays empty in all cases and prints as "0"; the column is the cabinet's index from
    // 0. In a chassis system positions 1 to 6 are in tier 0, and 7 to 10 in tier 1.
    constexpr int SlotsInMainChassis = 6;
    const QString column = QString::number(cabinet);
    if (!source.site.glbChassisSystem)
        return {.column = column, .tier = u"0"_s, .engCode = source.codes.CabinetEngCode};
    if (position <= SlotsInMainChassis)
        return {.column = column, .tier = u"0"_s, .engCode = source.codes.MainChassisEngCode};
    return {.column = column, .tier = u"1"_s, .engCode = source.codes.ExpansionChassisEngCode};
}

void writeCabinets(TextWriter &stream, const OutputSource &source)
{
    const QList<tCabinetSlot> &table = source.site.glbCabinetSlots;
    WiredForCards wiredFor = wiredForCards(source);
    // Entry 0 of the table is passed over. Entry 10 gives cabinet 9 / 10 = 0 and position 10;
    // entry 11 gives cabinet 1 and position 1.
    for (int entry = 1; entry < table.size(); ++entry) {
        const int cabinet = (entry - 1) / SlotsPerCabinet;
        const int position = entry - cabinet * SlotsPerCabinet;
        const tCabinetSlot &slot = table[entry];
        // The first slot of a cabinet decides for all ten. Its index is never above entry, so it
        // lies within the table. Slots skipped here take no wired-for card.
        if (table[cabinet * SlotsPerCabinet + 1].sSlotKind == SlotText::NoCabinet
            || slot.sCardCode == SlotText::Covered)
            continue;

        const LayoutLine place = placeOf(cabinet, position, source);
        // The first slot brings two lines ahead of its own. Only cabinet 0 names the processor;
        // for the others the empty text becomes "N/A".
        if (position == 1) {
            const QString processor = cabinet == 0 ? trimBlanks(source.site.glbCpuConfig.sCpuCode) : QString();
            writeSmallSystemLine(stream, place.asPowerSupply());
            writeSmallSystemLine(stream, place.asSlot(u"0"_s, processor));
        }
        if (const std::optional<QString> card = cardText(slot, wiredFor))
            writeSmallSystemLine(stream, place.asSlot(slot.sSlotNumber, *card));
    }
}

}

void build_ZVI_LAYOUT_VEL2(TextWriter &stream, const OutputSource &source)
{
    writeSmallLayout(stream, source, [&] { writeCabinets(stream, source); });
}

void build_ZVI_LAYOUT_QN6000S(TextWriter &stream, const OutputSource &source)
{
    writeSmallLayout(stream, source, [&] { writeLayoutSmallQN(stream, source); });
}

void build_ZVI_LAYOUT_LARGE(TextWriter &stream, const OutputSource &source)
{
    writeLargeLayout(stream, source, u"6.2", [&] {
        requireKnownStructure(source);
        writeLayoutCoreModules(stream, source);
        writeLayoutGroupModules(stream, source);
        writeLayoutIpeModules(stream, source);
        writeLayoutIgsModules(stream, source);
    });
}

void build_ZVI_LAYOUT_QN6000E(TextWriter &stream, const OutputSource &source)
{
    // No structure check comes first here. Each of the two functions opens the survey for itself
    // and keeps its own column count.
    writeLargeLayout(stream, source, u"6.3", [&] {
        writeLayoutCallServersQN(stream, source);
        writeLayoutGatewaysQN(stream, source);
    });
}
