#pragma once

#include <array>
#include <memory>
#include <QDateTime>
#include <QList>
#include <QString>
#include <QStringList>

/// A daughterboard of a gateway's controller.
struct tGatewayDaughterboard {
    QString sCard;
    int iPort = 0; // 0, 11, 12 or 13
    int iDspCount = 0;
};

struct tGatewaySlot {
    int iSlotsUsed = 0; // 0 free, 1 taken, 2 takes the next slot too
    QString sCard; // card code, a text of SlotText, or empty
    QString sDaughterboard;
    QString sDescription;
    QString sUnusedPorts;
    int iPortCapacity = 0;
    QString sSlotNo;
    int iDspPorts = 0;
    int iMusConPorts = 0;
    int iRanConPorts = 0;
    int iTdmPorts = 0;
    int iDtrPorts = 0; // configured
    int iDtrCapacity = 0;
    int iDectUnits = 0;
    int iDectVisitors = 0;
    QString sPowerSupply1; // of the whole gateway, kept in slot 21
    QString sPowerSupply2;
};

/// A superloop shelf or media gateway.
struct tGatewayShelf {
    QString sSuperloop; // as printed
    QString sShelf; // "0" or "1"
    QString sSuperloopColumn2; // "----" keeps the gateway out of lists and checks
    QString sModuleNo;
    QString sIpAddress; // 15 dashes when it has none
    int lgStatus = 0; // 0 blank, 1 up, 2 down
    QString sVxctNo;
    QString sVxct01;
    QString sZoneNo;
    QString sZone01;
    bool bHasExpansion = false;
    int iRanCon = 0; // connections for recorded announcements
    int iMusCon = 0; // and for music
    int iDspAvailable = 0;
    int iTdmConfigured = 0;
    int iConferencePorts = 0;
    int iDtrAvailable = 0; // capacity less configured ports
    int iDectUnits = 0;
    int iDectVisitors = 0;
    std::array<tGatewaySlot, 24> aSlots; // slot 0 is the controller
    bool bPhantom = false;
    bool bVirtual = false;
    int lgGatewayType = 0; // 0 not set, 1 SSC, 2 MGC, 3 MGX, 4 BG3510 chassis, 5 MGS
    std::array<tGatewayDaughterboard, 2> aDaughterboards;
    QList<int> aSilentPorts; // of the controller: without a daughterboard, or with one that is out of order
};

/// A signalling server, media card or the like on the site's network.
struct clsIPNetworkComponent {
    QString SVR; // role of a server
    QString CONNECTID;
    QString HW_Type;
    QString HW_Location;
    QString HW_EngCode;
    QString HW_SerialNo;
    QString HW_Memory;
    QString HW_Disk;
    bool PBXLINK_STATEUP = false;
    QDateTime PBXLINK_DATE;
    QStringList APPS;
    bool LDR = false; // leader of its node
    QString ELANIP;
    QString HOSTNAME;
    QString NODEID;
};

struct tIpServersPresent {
    bool serverFound = false; // a component has the role of a server
    bool tablePresent = false; // the print has its table of components
};

/// Address of one side of the call server.
struct tElnkLine {
    QString sIpAddress;
};

struct tMispCard {
    int iLoopNo = 0; // 0 for no card
    QString sCard;
    std::array<bool, 4> aPortInUse = {}; // ports 1 to 4
};

/// Media gateways and network components of a QN 6000.
struct SiteGateways {
    // In pairs: shelf 0 of a superloop, then its shelf 1. Some are phantom, virtual or down.
    QList<tGatewayShelf> glbGatewayShelves;
    QList<std::shared_ptr<clsIPNetworkComponent>> glbIpComponents;
    tIpServersPresent glbIpServersPresent;
    bool glbSigServerMissing = false;
    std::array<tElnkLine, 2> glbElnkLines;
    QList<tMispCard> glbMispCards;
    QStringList glbInventoryLines;
    int glbSets5611 = 0; // virtual-office sets by type
    int glbSets5612 = 0;
    int glbGeoRedundancy = 0; // 0 none, 1 to 5 the role of the system
};
