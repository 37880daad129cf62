#include "app/logread/qn6000/gatewaytable.h"

#include "app/common/logfile.h"
#include "app/common/state/codes.h"
#include "app/common/state/slottexts.h"
#include "app/common/words.h"
#include "app/logread/qn6000/gateways.h"
#include "platform/text/text.h"

using namespace Qt::StringLiterals;

namespace {

/// What differs between the print of a capture and that of a marked file.
struct Source {
    QStringView end; // in the line behind the print
    bool isMarked;
    QStringView noHeader; // the failure
};

/// The print has its columns in one of several layouts.
struct Layout {
    bool hasVxct = false;
    bool hasShelfColumn = false; // in place of the module number

    qsizetype shortestRow() const { return hasVxct ? 61 : 52; }

    /// The zone's number, its mark and the IP address have the same distances in all layouts.
    int zoneColumn(const QString &row) const
    {
        if (hasVxct)
            return 48;
        return hasShelfColumn && trimBlanks(columns(row, 33, 3)).size() == 1 ? 38 : 40;
    }
};

/// The titles stand on one of the first lines: in a capture on the very first, in a marked file behind the request.
Layout readLayout(LogFile &log)
{
    constexpr int headerLines = 7;
    Layout layout;
    for (int i = 0; i < headerLines; ++i) {
        const QString line = log.readLine();
        layout.hasVxct |= line.contains("VXCT0/1"_L1);
        layout.hasShelfColumn |= line.contains("SHLF"_L1);
    }
    return layout;
}

/// Slots 11 to 20 exist on no gateway. The marked file tells of every card, so 5 and 6 are missing until one shows up.
bool isMissingSlot(int slot, bool isMarked)
{
    return (slot >= 11 && slot <= 20) || (isMarked && (slot == 5 || slot == 6));
}

void prepareSlots(tGatewayShelf &gateway, bool isMarked)
{
    const int count = isUp(gateway) ? 24 : 23;
    for (int number = 0; number < count; ++number) {
        tGatewaySlot &slot = gateway.aSlots[number];
        slot.sSlotNo = QString::number(number);
        slot.sUnusedPorts = u"N/A"_s;
        if (!isUp(gateway)) {
            slot.sCard = SlotText::NoCabinet;
            slot.iSlotsUsed = 1;
        } else if (isMissingSlot(number, isMarked)) {
            slot.sCard = SlotText::NoSlot;
            slot.iSlotsUsed = isMarked ? 1 : 0;
        }
    }
}

/// The row of a superloop's second shelf leaves out what the first has told.
void readSuperloop(const QString &row, const QList<tGatewayShelf> &before, tGatewayShelf &gateway)
{
    gateway.sSuperloop = columns(row, 2, 3);
    gateway.sSuperloopColumn2 = columns(row, 7, 4);
    gateway.sShelf = u"0"_s;
    if (before.isEmpty() || !trimBlanks(gateway.sSuperloop).isEmpty())
        return;
    gateway.sSuperloop = before.last().sSuperloop;
    gateway.sSuperloopColumn2 = before.last().sSuperloopColumn2;
    gateway.sShelf = u"1"_s;
}

void addRow(const QString &row, const Layout &layout, bool isMarked, QList<tGatewayShelf> &gateways)
{
    tGatewayShelf gateway;
    readSuperloop(row, gateways, gateway);
    if (!layout.hasShelfColumn)
        gateway.sModuleNo = columns(row, 33, 3);
    if (layout.hasVxct) {
        gateway.sVxctNo = columns(row, 39, 3);
        gateway.sVxct01 = columns(row, 43, 1);
    }
    const int zone = layout.zoneColumn(row);
    gateway.sZoneNo = columns(row, zone, 3);
    gateway.sZone01 = columns(row, zone + 4, 1);
    gateway.sIpAddress = columns(row, zone + 9, 15);

    gateway.lgStatus = gateway.sIpAddress == u"---------------" ? eGatewayStatus::Down : eGatewayStatus::Up;
    gateway.bHasExpansion = isMarked;
    gateway.bPhantom = row.contains("PHANTOM"_L1);
    gateway.bVirtual = !gateway.bPhantom && row.contains("VIRTUAL"_L1);
    prepareSlots(gateway, isMarked);
    gateways.append(gateway);

    // These superloops have one row for both shelves.
    if (gateway.bPhantom || gateway.bVirtual) {
        gateway.sShelf = u"1"_s;
        gateways.append(gateway);
    }
}

/// Reads the print from the line behind the present one.
void readSuperloops(LogFile &log, const Source &source, QList<tGatewayShelf> &gateways)
{
    const qint64 start = log.position();
    if (!log.SeekLogMarkers({u"ZONE"_s}))
        log.fail(source.noHeader);
    log.seek(start);
    const Layout layout = readLayout(log);

    log.seek(start);
    QString line = log.readLine();
    while (!line.contains(source.end) && !log.atEnd()) {
        line = log.readLine();
        if (isNumeric(trimBlanks(line).left(3)) && line.size() >= layout.shortestRow())
            addRow(line, layout, source.isMarked, gateways);
    }
}

}

void ReadSuperloopsLd97(const QString &captureFile, QList<tGatewayShelf> &gateways)
{
    gateways.clear();
    readLog(captureFile, 226, [&](LogFile &log) {
        if (!log.SeekLogMarkers({u"LD 97"_s}))
            log.fail(u"LD 97 not found - unable to read Superloop Information");
        if (!log.SeekLogMarkers({u"SUPL"_s}))
            log.fail(u"LD 97-SUPL not found - unable to read Superloop Information");
        readSuperloops(
            log, {u"REQ", false, u"LD 97-SUPL header not found - unable to read Superloop Information"}, gateways);
    });
}

void ReadSuperloopShelves(const QString &logFile, QList<tGatewayShelf> &gateways)
{
    gateways.clear();
    readLog(logFile, 226, [&](LogFile &log) {
        log.seekSection(u"SUP", u"read Superloop Information");
        readSuperloops(log,
            {SectionMark, true, u"***LOGEXTRACT##SUP*** - Header not found - unable to read Superloop Information"},
            gateways);
    });
}
