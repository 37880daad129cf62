#include "app/logread/cards/cabinettable.h"

#include "app/common/logfile.h"
#include "app/common/state/codes.h"
#include "app/common/state/slottexts.h"
#include "app/common/words.h"
#include "platform/text/text.h"

#include <algorithm>

using namespace Qt::StringLiterals;

namespace {

constexpr int slotCount = 51; // slot 0 and five cabinets of ten

bool contains(const QString &line, std::initializer_list<QStringView> words)
{
    return std::ranges::any_of(words, [&line](QStringView word) { return line.contains(word, Qt::CaseInsensitive); });
}

enum class CabinetState { Missing, Disabled, Present };

/// The switch lists the cards of a cabinet in a few states: ".LIDL 1", "CARD 11 IDLE". Without a card behind it the
/// cabinet is not there, or disabled.
CabinetState readState(LogFile &log)
{
    auto line = log.nextInSection();
    while (line && trimBlanks(*line).isEmpty())
        line = log.nextInSection();
    if (!line)
        return CabinetState::Missing;
    log.putBack();
    if (contains(*line, {u"LOOP DSBL"}))
        return CabinetState::Disabled;
    const bool hasCards = contains(*line, {u"CARD"}) && !contains(*line, {u"LOOP UNEQ", u"NPR506", u".L", u"****"});
    return hasCards ? CabinetState::Present : CabinetState::Missing;
}

/// Numbers of the expansion cabinets, each once.
struct ExpansionCabinets {
    QList<int> present;
    QList<int> disabled;
};

/// One of the words marks the line of a cabinet, which ends with its number.
ExpansionCabinets readCabinets(LogFile &log, std::initializer_list<QStringView> marks)
{
    ExpansionCabinets cabinets;
    for (auto line = log.nextInSection(); line && !contains(*line, {u"****"}); line = log.nextInSection()) {
        const CabinetState state = contains(*line, marks) ? readState(log) : CabinetState::Missing;
        if (state == CabinetState::Missing)
            continue;
        const int cabinet = toInt16(toNumber(trimBlanks(*line).right(1)));
        QList<int> &found = state == CabinetState::Present ? cabinets.present : cabinets.disabled;
        if (cabinet > 0 && !found.contains(cabinet))
            found.append(cabinet);
    }
    return cabinets;
}

/// Its cards are not known, but its loops are still configured.
void markDisabled(int cabinet, QList<tCabinetSlot> &cabinetSlots)
{
    for (int position = 1; position <= 10; ++position)
        checkedItem(cabinetSlots, 10 * cabinet + position).bDisabled = true;
}

/// The loop takes the slot whose number it has.
void placeLoop(const tLoop &loop, QList<tCabinetSlot> &cabinetSlots)
{
    tCabinetSlot &slot = checkedItem(cabinetSlots, toInt32(toNumber(loop.sLoopNumber)));
    if (slot.sSlotKind == SlotText::NoCabinet && slot.bDisabled)
        return;
    if (slot.sSlotKind == SlotText::NoCabinet)
        throw Error::own(245, u"Unrecognized Loop configuration detected"_s);
    slot.sSlotKind = loop.sLoopType;
    slot.sCardName = loop.sLoopType;
    slot.iNotFree = 1;
}

bool isCardOfItsOwn(const tLoop &loop)
{
    static const QStringList trunks = {u"PRI2"_s, u"DDCS"_s, u"DTI2"_s, u"MISP"_s, u"PRI"_s, u"JDMI"_s, u"DTI"_s};
    static const QStringList services = {u"TDS"_s, u"XCT"_s}; // number 0: on the processor card
    return trunks.contains(loop.sLoopType)
        || (services.contains(loop.sLoopType) && leadingNumber(loop.sLoopNumber) != 0);
}

}

void InitCabinetTable(int model, int gatewaySystem, bool gatewayModules, std::array<tCabinet, 5> &cabinets,
    QList<tCabinetSlot> &cabinetSlots)
{
    cabinetSlots = QList<tCabinetSlot>(slotCount);
    for (int slot = 0; slot < slotCount; ++slot)
        cabinetSlots[slot].sSlotNumber = QString::number(slot == 0 ? 0 : (slot - 1) % 10 + 1);

    if (model == QN && !gatewayModules && gatewaySystem != 1)
        return;
    openCabinet(0, model, cabinetSlots);
    cabinetSlots[0].sSlotKind = SlotText::Ipe;
    cabinetSlots[0].iNotFree = 0;
    for (int slot = 1; slot < 10; ++slot)
        cabinetSlots[slot].bExpansionSlot = cabinetSlots[slot].sSlotKind == SlotText::Ipe;
    cabinets[0].lgPresent = true;
}

void openCabinet(int cabinet, int model, QList<tCabinetSlot> &cabinetSlots)
{
    for (int position = 1; position <= 10; ++position) {
        const bool exists = model != QN || (position != 5 && position != 6);
        tCabinetSlot &slot = checkedItem(cabinetSlots, 10 * cabinet + position);
        slot.sSlotKind = exists ? SlotText::Ipe : SlotText::NoSlot;
        slot.iNotFree = exists ? 0 : 1;
    }
}

void ReadCabinetCount(const QString &logFile, LoadedSite &site)
{
    site.glbCabinetCount = 0;
    readLog(logFile, 242, [&](LogFile &log) {
        log.seekSection(u"CAB", u"determine number no Cabinet");
        const ExpansionCabinets cabinets = readCabinets(log, {u".L", u". L"});
        for (const int cabinet : cabinets.present) {
            openCabinet(cabinet, site.glbSysModel, site.glbCabinetSlots);
            site.glbCabinets.at(cabinet).lgPresent = true;
        }
        for (const int cabinet : cabinets.disabled) {
            markDisabled(cabinet, site.glbCabinetSlots);
            warnAbout(site.glbErrors,
                u"Expansion Cabinet #%1 is disabled\r"
                "    Its cards will be excluded from the system report"_s.arg(cabinet));
        }
        site.glbCabinetCount = 1 + static_cast<int>(cabinets.present.size());
    });
}

void CountCabinetsLd32(const QString &captureFile, QList<tCabinetSlot> &cabinetSlots, int &cabinetCount)
{
    cabinetCount = 1;
    readLog(captureFile, 251, [&](LogFile &log) {
        if (!log.SeekLogMarkers({u"LD|32"_s}))
            log.fail(u"LD 32 missing: Unable to identify number of cabinets");
        const ExpansionCabinets cabinets = readCabinets(log, {u".L"});
        for (const int cabinet : cabinets.present)
            openCabinet(cabinet, Z1, cabinetSlots); // the switch is asked for every slot
        for (const int cabinet : cabinets.disabled)
            markDisabled(cabinet, cabinetSlots);
        cabinetCount += static_cast<int>(cabinets.present.size());
    });
}

void ReadCabinetLoops(QList<tLoop> &loops, QList<tCabinetSlot> &cabinetSlots)
{
    underNumber(245, [&] {
        for (tLoop &loop : loops) {
            if (loop.sLoopType == u"TRK")
                loop.sLoopType = u"DTI"_s;
            if (isCardOfItsOwn(loop))
                placeLoop(loop, cabinetSlots);
        }
    });
}

void MarkSdiDchSlots(const QList<tIoDevice> &devices, QList<tCabinetSlot> &cabinetSlots)
{
    constexpr int noCard = 9999;
    underNumber(246, [&] {
        for (const tIoDevice &device : devices) {
            const int card = toInt32(leadingNumber(device.sCard));
            if (card == 0 || card == noCard)
                continue;
            tCabinetSlot &slot = checkedItem(cabinetSlots, card);
            slot.iNotFree = 1;
            slot.sCardName = u"SDI/DCH"_s;
        }
    });
}

QStringList ListIpeCabinets(const QList<tCabinetSlot> &cabinetSlots)
{
    QStringList numbers;
    for (int slot = 1; slot < cabinetSlots.size(); ++slot)
        if (cabinetSlots[slot].sSlotKind == SlotText::Ipe)
            numbers.append(QString::number(slot));
    return numbers;
}
