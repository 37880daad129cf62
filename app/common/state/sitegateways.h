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

    static void members(auto &self, auto &&visit)
    {
        visit("sCard", self.sCard);
        visit("iPort", self.iPort);
        visit("iDspCount", self.iDspCount);
    }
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

    static void members(auto &self, auto &&visit)
    {
        visit("iSlotsUsed", self.iSlotsUsed);
        visit("sCard", self.sCard);
        visit("sDaughterboard", self.sDaughterboard);
        visit("sDescription", self.sDescription);
        visit("sUnusedPorts", self.sUnusedPorts);
        visit("iPortCapacity", self.iPortCapacity);
        visit("sSlotNo", self.sSlotNo);
        visit("iDspPorts", self.iDspPorts);
        visit("iMusConPorts", self.iMusConPorts);
        visit("iRanConPorts", self.iRanConPorts);
        visit("iTdmPorts", self.iTdmPorts);
        visit("iDtrPorts", self.iDtrPorts);
        visit("iDtrCapacity", self.iDtrCapacity);
        visit("iDectUnits", self.iDectUnits);
        visit("iDectVisitors", self.iDectVisitors);
        visit("sPowerSupply1", self.sPowerSupply1);
        visit("sPowerSupply2", self.sPowerSupply2);
    }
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

    static void members(auto &self, auto &&visit)
    {
        visit("sSuperloop", self.sSuperloop);
        visit("sShelf", self.sShelf);
        visit("sSuperloopColumn2", self.sSuperloopColumn2);
        visit("sModuleNo", self.sModuleNo);
        visit("sIpAddress", self.sIpAddress);
        visit("lgStatus", self.lgStatus);
        visit("sVxctNo", self.sVxctNo);
        visit("sVxct01", self.sVxct01);
        visit("sZoneNo", self.sZoneNo);
        visit("sZone01", self.sZone01);
        visit("bHasExpansion", self.bHasExpansion);
        visit("iRanCon", self.iRanCon);
        visit("iMusCon", self.iMusCon);
        visit("iDspAvailable", self.iDspAvailable);
        visit("iTdmConfigured", self.iTdmConfigured);
        visit("iConferencePorts", self.iConferencePorts);
        visit("iDtrAvailable", self.iDtrAvailable);
        visit("iDectUnits", self.iDectUnits);
        visit("iDectVisitors", self.iDectVisitors);
        visit("aSlots", self.aSlots);
        visit("bPhantom", self.bPhantom);
        visit("bVirtual", self.bVirtual);
        visit("lgGatewayType", self.lgGatewayType);
        visit("aDaughterboards", self.aDaughterboards);
    }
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

    static void members(auto &self, auto &&visit)
    {
        visit("SVR", self.SVR);
        visit("CONNECTID", self.CONNECTID);
        visit("HW_Type", self.HW_Type);
        visit("HW_Location", self.HW_Location);
        visit("HW_EngCode", self.HW_EngCode);
        visit("HW_SerialNo", self.HW_SerialNo);
        visit("HW_Memory", self.HW_Memory);
        visit("HW_Disk", self.HW_Disk);
        visit("PBXLINK_STATEUP", self.PBXLINK_STATEUP);
        visit("PBXLINK_DATE", self.PBXLINK_DATE);
        visit("APPS", self.APPS);
        visit("LDR", self.LDR);
        visit("ELANIP", self.ELANIP);
        visit("HOSTNAME", self.HOSTNAME);
        visit("NODEID", self.NODEID);
    }
};

struct tIpServersPresent {
    bool serverFound = false; // a component has the role of a server
    bool tablePresent = false; // the print has its table of components

    static void members(auto &self, auto &&visit)
    {
        visit("serverFound", self.serverFound);
        visit("tablePresent", self.tablePresent);
    }
};

/// Address of one side of the call server.
struct tElnkLine {
    QString sIpAddress;

    static void members(auto &self, auto &&visit) { visit("sIpAddress", self.sIpAddress); }
};

struct tMispCard {
    int iLoopNo = 0; // 0 for no card
    QString sCard;
    std::array<bool, 4> aPortInUse = {}; // ports 1 to 4

    static void members(auto &self, auto &&visit)
    {
        visit("iLoopNo", self.iLoopNo);
        visit("sCard", self.sCard);
        visit("aPortInUse", self.aPortInUse);
    }
};

/// Media gateways and network components of a QN 6000.
struct SiteGateways {
    QList<tGatewayShelf> glbGatewayShelves; // in pairs: shelf 0 of a superloop, then its shelf 1
    QList<std::shared_ptr<clsIPNetworkComponent>> glbIpComponents;
    tIpServersPresent glbIpServersPresent;
    bool glbSigServerMissing = false;
    std::array<tElnkLine, 2> glbElnkLines;
    QList<tMispCard> glbMispCards;
    QStringList glbInventoryLines;
    int glbSets5611 = 0; // virtual-office sets by type
    int glbSets5612 = 0;
    int glbGeoRedundancy = 0; // 0 none, 1 to 5 the role of the system

    static void members(auto &self, auto &&visit)
    {
        visit("glbGatewayShelves", self.glbGatewayShelves);
        visit("glbIpComponents", self.glbIpComponents);
        visit("glbIpServersPresent", self.glbIpServersPresent);
        visit("glbSigServerMissing", self.glbSigServerMissing);
        visit("glbElnkLines", self.glbElnkLines);
        visit("glbMispCards", self.glbMispCards);
        visit("glbInventoryLines", self.glbInventoryLines);
        visit("glbSets5611", self.glbSets5611);
        visit("glbSets5612", self.glbSets5612);
        visit("glbGeoRedundancy", self.glbGeoRedundancy);
    }
};
