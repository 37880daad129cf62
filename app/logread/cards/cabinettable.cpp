/*
 * Builds and fills the slot table of a small system, in which index 10 * cabinet + position is a
 * slot and cabinet 0 is the main one. InitCabinetTable starts it afresh, and the cabinet counts
 * then open the expansion cabinets the log shows to hold cards. Loops and serial ports are placed
 * after that, since opening a cabinet resets the kind and iNotFree of its slots. What is still of
 * kind Ipe at the end is what ListIpeCabinets hands out.
 */
#include "app/logread/cards/cabinettable.h"

#include "app/common/cabinets.h"
#include "app/common/logfile.h"
#include "app/common/outoforder.h"
#include "app/common/state/codes.h"
#include "app/common/state/slottexts.h"
#include "app/logread/cards/ipecards.h"
#include "platform/text/text.h"

#include <algorithm>
#include <QMap>

using namespace Qt::StringLiterals;

namespace {

constexpr int slotCount = 51; // slot 0 and five cabinets of ten

bool contains(const QString &line, std::initializer_list<QStringView> words)
{
    return std::ranges::any_of(words, [&line](QStringView word) { return line.contains(word, Qt::CaseInsensitive); });
}

// The order matters: readCabinets keeps the greater of two states, and a new map entry starts as
// the first one, Missing.
enum class CabinetState { Missing, Disabled, Present };

/// The switch lists the cards of a cabinet in a few states: ".LIDL 1", "CARD 11 IDLE".
CabinetState readState(LogFile &log)
{
    // Judges a cabinet by the first line with text after its mark. "CARD 11 IDLE" gives Present,
    // while a line with "DSBL" gives Disabled.
    auto line = log.nextInSection();
    while (line && trimBlanks(*line).isEmpty())
        line = log.nextInSection();
    if (!line)
        return CabinetState::Missing;
    // The line may itself be the mark of the next cabinet or the end of the list, so readCabinets
    // has to see it again.
    log.putBack();
    if (contains(*line, {u"CARD"}) && !contains(*line, {u"LOOP DSBL", u"LOOP UNEQ", u"NPR506", u".L", u"****"}))
        return CabinetState::Present;
    return contains(*line, {u"DSBL", u"NOT RESPONDING"}) ? CabinetState::Disabled : CabinetState::Missing;
}

/// The expansion cabinets by their numbers, each in the best of its states. One of the words marks a line that ends
/// with the number of a cabinet.
QMap<int, CabinetState> readCabinets(LogFile &log, std::initializer_list<QStringView> marks)
{
    QMap<int, CabinetState> cabinets;
    for (auto line = log.nextInSection(); line && !contains(*line, {u"****"}); line = log.nextInSection()) {
        if (!contains(*line, marks))
            continue;
        const CabinetState state = readState(log);
        const QString number = trimBlanks(*line).right(1);
        // Only the last character of the line is the number. A cabinet that shows cards is kept
        // whatever that character is; otherwise it must be 1 to 4.
        if (state != CabinetState::Present && (number < u"1" || number > u"4")) // there can be no such cabinet
            continue;
        // The entry is made even for a missing cabinet, so that noteAnsweringCards can still raise
        // it.
        CabinetState &best = cabinets[toInt16(toNumber(number))];
        best = std::max(best, state);
    }
    // Number 0 is the main cabinet, which the callers have already counted.
    cabinets.remove(0);
    return cabinets;
}

/// A cabinet whose cards answer is there, even if the switch does not list them.
void noteAnsweringCards(LogFile &log, QMap<int, CabinetState> &cabinets)
{
    // This section is optional here: without it the states stay as the card list gave them.
    if (!log.findSection(u"IDC2"))
        return;
    while (const auto card = nextCardAnswer(log)) {
        // Slot 23 belongs to cabinet 2. Cabinets that the card list did not mention are not added.
        const auto cabinet = cabinets.find(cabinetOf(toInt32(leadingNumber(card->slot))));
        if (cabinet != cabinets.end() && card->answer.contains("=>"_L1))
            *cabinet = CabinetState::Present;
    }
}

/// The loop takes the slot whose number it has.
void placeLoop(const tLoop &loop, QList<tCabinetSlot> &cabinetSlots, QStringList &warnings)
{
    const int number = toInt32(toNumber(loop.sLoopNumber));
    tCabinetSlot &slot = checkedItem(cabinetSlots, number);
    if (slot.sSlotKind == SlotText::NoCabinet) {
        warnOfSilentCabinet(cabinetOf(number), warnings);
        return;
    }
    // The slot is no longer of kind Ipe, so ListIpeCabinets leaves it out and an IPE card
    // answering from it is an error.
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
    // The number shown is the position within the cabinet: index 23 gives 22 % 10 + 1 = 3, and
    // index 20 gives 10.
    for (int slot = 0; slot < slotCount; ++slot)
        cabinetSlots[slot].sSlotNumber = QString::number(slot == 0 ? 0 : (slot - 1) % 10 + 1);

    // There is no main cabinet in this case: the slots keep their default kind and cabinets[0] is
    // not marked present.
    if (model == QN && !gatewayModules && gatewaySystem != 1)
        return;
    openCabinet(0, model, cabinetSlots);
    // Slot 0 is marked Ipe too, so loops over real slots have to start at 1.
    cabinetSlots[0].sSlotKind = SlotText::Ipe;
    cabinetSlots[0].iNotFree = 0;
    // Slot 10 is left out, and so are positions 5 and 6 of a QN, which are NoSlot.
    for (int slot = 1; slot < 10; ++slot)
        cabinetSlots[slot].bExpansionSlot = cabinetSlots[slot].sSlotKind == SlotText::Ipe;
    cabinets[0].lgPresent = true;
}

void openCabinet(int cabinet, int model, QList<tCabinetSlot> &cabinetSlots)
{
    for (int position = 1; position <= 10; ++position) {
        const bool exists = model != QN || (position != 5 && position != 6);
        // Cabinet 4 ends at 10 * 4 + 10 = 50, the last index; cabinet 5 would begin at 51, past
        // the end.
        tCabinetSlot &slot = checkedItem(cabinetSlots, 10 * cabinet + position);
        slot.sSlotKind = exists ? SlotText::Ipe : SlotText::NoSlot;
        // A position that doesn't exist counts as taken, which keeps it out of the spare slots.
        slot.iNotFree = exists ? 0 : 1;
    }
}

void warnOfSilentCabinet(int cabinet, QStringList &warnings)
{
    warnOutOfOrder(warnings, {cabinetName(cabinet)}, u"all cards there - Check the quantities of their ports");
}

void ReadCabinetCount(const QString &logFile, LoadedSite &site)
{
    // The main cabinet is counted up front; the map holds only the others.
    site.glbCabinetCount = 1;
    readLog(logFile, 242, [&](LogFile &log) {
        log.seekSection(u"CAB", u"determine number no Cabinet");
        QMap<int, CabinetState> cabinets = readCabinets(log, {u".L", u". L"});
        noteAnsweringCards(log, cabinets);
        for (const auto [number, state] : cabinets.asKeyValueRange()) {
            tCabinet &cabinet = checkedItem(site.glbCabinets, number);
            if (state == CabinetState::Present) {
                openCabinet(number, site.glbSysModel, site.glbCabinetSlots);
                cabinet.lgPresent = true;
            }
            if (cabinet.lgPresent) // may also be known by its IP link
                ++site.glbCabinetCount;
            else if (state == CabinetState::Disabled)
                warnOfSilentCabinet(number, site.glbErrors);
        }
    });
}

void CountCabinetsLd32(const QString &captureFile, QList<tCabinetSlot> &cabinetSlots, int &cabinetCount)
{
    cabinetCount = 1;
    readLog(captureFile, 251, [&](LogFile &log) {
        // Without this marker there is nothing to count, so reading fails and does not settle for
        // one cabinet.
        if (!log.SeekLogMarkers({u"LD|32"_s}))
            log.fail(u"LD 32 missing: Unable to identify number of cabinets");
        for (const auto [number, state] : readCabinets(log, {u".L"}).asKeyValueRange())
            if (state == CabinetState::Present) {
                openCabinet(number, Z1, cabinetSlots); // the switch is asked for every slot
                ++cabinetCount;
            }
    });
}

void ReadCabinetLoops(QList<tLoop> &loops, QList<tCabinetSlot> &cabinetSlots, QStringList &warnings)
{
    underNumber(245, [&] {
        for (tLoop &loop : loops) {
            // The new name has to be set before the test below, which doesn't know "TRK". It stays
            // in the caller's list.
            if (loop.sLoopType == u"TRK")
                loop.sLoopType = u"DTI"_s;
            if (isCardOfItsOwn(loop))
                placeLoop(loop, cabinetSlots, warnings);
        }
    });
}

void MarkSdiDchSlots(const QList<tIoDevice> &devices, QList<tCabinetSlot> &cabinetSlots)
{
    constexpr int noCard = 9999;
    underNumber(246, [&] {
        for (const tIoDevice &device : devices) {
            const int card = toInt32(leadingNumber(device.sCard));
            // Neither number names a slot of the table; 9999 would fail in checkedItem.
            if (card == 0 || card == noCard)
                continue;
            tCabinetSlot &slot = checkedItem(cabinetSlots, card);
            // The kind is left as it was, so an Ipe slot is still listed for identification
            // although it no longer counts as spare.
            slot.iNotFree = 1;
            slot.sCardName = u"SDI/DCH"_s;
        }
    });
}

QStringList ListIpeCabinets(const QList<tCabinetSlot> &cabinetSlots)
{
    QStringList numbers;
    // Goes by the kind alone, whatever iNotFree says. On a QN whose main cabinet alone is open the
    // list is 1 to 4 and 7 to 10, unless loops hold some of them.
    for (int slot = 1; slot < cabinetSlots.size(); ++slot)
        if (cabinetSlots[slot].sSlotKind == SlotText::Ipe)
            numbers.append(QString::number(slot));
    return numbers;
}
