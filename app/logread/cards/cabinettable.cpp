#include "app/logread/cards/cabinettable.h"

#include "app/common/logfile.h"
#include "app/common/state/codes.h"
#include "app/common/state/slottexts.h"
#include "platform/text/text.h"

#include <algorithm>

using namespace Qt::StringLiterals;

namespace {

constexpr int slotCount = 51; // slot 0 and five cabinets of ten

bool contains(const QString &line, std::initializer_list<QStringView> words)
{
    return std::ranges::any_of(words, [&line](QStringView word) { return line.contains(word, Qt::CaseInsensitive); });
}

/// The switch lists the cards of a cabinet in a few states: ".LIDL 1", "CARD 11 IDLE". Without a card behind it the
/// cabinet is not there.
bool hasCards(LogFile &log)
{
    auto line = log.nextInSection();
    while (line && trimBlanks(*line).isEmpty())
        line = log.nextInSection();
    if (!line)
        return false;
    log.putBack();
    return contains(*line, {u"CARD"}) && !contains(*line, {u"LOOP DSBL", u"LOOP UNEQ", u"NPR506", u".L", u"****"});
}

/// Numbers of the expansion cabinets, each once. One of the words marks the line of a cabinet, which ends with its
/// number.
QList<int> readCabinets(LogFile &log, std::initializer_list<QStringView> marks)
{
    QList<int> cabinets;
    for (auto line = log.nextInSection(); line && !contains(*line, {u"****"}); line = log.nextInSection()) {
        if (!contains(*line, marks) || !hasCards(log))
            continue;
        const int cabinet = toInt16(toNumber(trimBlanks(*line).right(1)));
        if (cabinet > 0 && !cabinets.contains(cabinet))
            cabinets.append(cabinet);
    }
    return cabinets;
}

/// The loop takes the slot whose number it has.
void placeLoop(const tLoop &loop, QList<tCabinetSlot> &cabinetSlots)
{
    tCabinetSlot &slot = checkedItem(cabinetSlots, toInt32(toNumber(loop.sLoopNumber)));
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
        const QList<int> cabinets = readCabinets(log, {u".L", u". L"});
        for (const int cabinet : cabinets) {
            openCabinet(cabinet, site.glbSysModel, site.glbCabinetSlots);
            site.glbCabinets.at(cabinet).lgPresent = true;
        }
        site.glbCabinetCount = 1 + static_cast<int>(cabinets.size());
    });
}

void CountCabinetsLd32(const QString &captureFile, QList<tCabinetSlot> &cabinetSlots, int &cabinetCount)
{
    cabinetCount = 1;
    readLog(captureFile, 251, [&](LogFile &log) {
        if (!log.SeekLogMarkers({u"LD|32"_s}))
            log.fail(u"LD 32 missing: Unable to identify number of cabinets");
        const QList<int> cabinets = readCabinets(log, {u".L"});
        for (const int cabinet : cabinets)
            openCabinet(cabinet, Z1, cabinetSlots); // the switch is asked for every slot
        cabinetCount += static_cast<int>(cabinets.size());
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
