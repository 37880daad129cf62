#pragma once

#include "app/common/state/sitelicences.h"

#include <array>
#include <memory>
#include <QList>
#include <QString>
#include <QStringList>

/// A cabinet of a small system.
struct tCabinet {
    bool lgPresent = false;
    bool bSurvivable = false;

    static void members(auto &self, auto &&visit)
    {
        visit("lgPresent", self.lgPresent);
        visit("bSurvivable", self.bSurvivable);
    }
};

/// A card slot of a small system.
struct tCabinetSlot {
    QString sSlotKind = QStringLiteral("NOCAB"); // "IPE", "NOSLOT", "FREE", "DMAIL" or a loop type
    int iNotFree = 1; // 0 free, 1 taken, 2 or 3 the width of the card
    bool bExpansionSlot = false; // counts toward the spare IPE slots
    QString sCardCode = QStringLiteral("Not Available"); // eight characters, or a text of SlotText
    int iPortCapacity = 0;
    QString sCardName = QStringLiteral("Not Available"); // words where there is no code: loop type, "SDI/DCH"
    QString sUnusedPorts;
    QString sUnconfiguredUnits;
    QString sSlotNumber; // in its cabinet, "0" to "10"
    QString sDaughterboardCode;

    static void members(auto &self, auto &&visit)
    {
        visit("sSlotKind", self.sSlotKind);
        visit("iNotFree", self.iNotFree);
        visit("bExpansionSlot", self.bExpansionSlot);
        visit("sCardCode", self.sCardCode);
        visit("iPortCapacity", self.iPortCapacity);
        visit("sCardName", self.sCardName);
        visit("sUnusedPorts", self.sUnusedPorts);
        visit("sUnconfiguredUnits", self.sUnconfiguredUnits);
        visit("sSlotNumber", self.sSlotNumber);
        visit("sDaughterboardCode", self.sDaughterboardCode);
    }
};

/// A line card with unused ports.
struct clsLCunusedPorts {
    QString LUVUSection = QStringLiteral("N/A"); // the print that lists it: "500" or "2000"
    QString CardType = QStringLiteral("N/A");
    int Capacity = 16;
    QString SlotNumber;
    QString UnusedPorts = QStringLiteral("0");
    QString QBCode;

    static void members(auto &self, auto &&visit)
    {
        visit("LUVUSection", self.LUVUSection);
        visit("CardType", self.CardType);
        visit("Capacity", self.Capacity);
        visit("SlotNumber", self.SlotNumber);
        visit("UnusedPorts", self.UnusedPorts);
        visit("QBCode", self.QBCode);
    }
};

/// A configured I/O device.
struct tIoDevice {
    QString sDevice; // "DCH", "TTY", "AML", "ELAN" ...
    int iDevNumber = 0;
    QString sCard; // its position; three numbers joined by blanks for a gateway card
    QString sUser;
    int lgBps = 0;
    QString sType; // "DCHI", "MSDL", "TMDI" ...
    int iDnum = 0; // card of a D-channel
    int iDchl = 0; // loop that carries it
    QString sGroup; // network group

    static void members(auto &self, auto &&visit)
    {
        visit("sDevice", self.sDevice);
        visit("iDevNumber", self.iDevNumber);
        visit("sCard", self.sCard);
        visit("sUser", self.sUser);
        visit("lgBps", self.lgBps);
        visit("sType", self.sType);
        visit("iDnum", self.iDnum);
        visit("iDchl", self.iDchl);
        visit("sGroup", self.sGroup);
    }
};

struct tMsdlPort {
    int lgUse = 0; // 0 none, 1 DCH, 2 SDI, 3 AML, 4 STA, 5 STA TTY, 6 STA ADM, 7 STA SYS
    int iNumber = 0;
    bool bOper = false;

    static void members(auto &self, auto &&visit)
    {
        visit("lgUse", self.lgUse);
        visit("iNumber", self.iNumber);
        visit("bOper", self.bOper);
    }
};

struct tMsdlCard {
    QString sGroup;
    QString sDnum; // card number, or three numbers joined by blanks
    QString sCardId;
    bool bPlaced = false; // in the site survey; each pass starts anew
    bool bOnPriLoop = false;
    std::array<tMsdlPort, 4> aPorts;

    static void members(auto &self, auto &&visit)
    {
        visit("sGroup", self.sGroup);
        visit("sDnum", self.sDnum);
        visit("sCardId", self.sCardId);
        visit("bPlaced", self.bPlaced);
        visit("bOnPriLoop", self.bOnPriLoop);
        visit("aPorts", self.aPorts);
    }
};

struct tTmdiPort {
    int lgPortType = 0; // 0 none, 1 DCH, 2 DITI, 3 SRA
    int iPortNumber = 0;
    bool bOperational = false;

    static void members(auto &self, auto &&visit)
    {
        visit("lgPortType", self.lgPortType);
        visit("iPortNumber", self.iPortNumber);
        visit("bOperational", self.bOperational);
    }
};

struct tTmdiCard {
    QString sCardTn; // three numbers joined by blanks
    QString sCardId;
    std::array<tTmdiPort, 4> aPorts;

    static void members(auto &self, auto &&visit)
    {
        visit("sCardTn", self.sCardTn);
        visit("sCardId", self.sCardId);
        visit("aPorts", self.aPorts);
    }
};

/// An SDI port.
struct tSdiCard {
    QString sText; // "SDI", "ESDI", "TTY" ...
    int iPortNumber = 0;
    bool bEnabled = false;

    static void members(auto &self, auto &&visit)
    {
        visit("sText", self.sText);
        visit("iPortNumber", self.iPortNumber);
        visit("bEnabled", self.bEnabled);
    }
};

/// A card with D-channels.
struct tDChannelCard {
    QString sCard;
    int iCount = 0;
    QStringList asTexts; // numbers of the D-channels

    static void members(auto &self, auto &&visit)
    {
        visit("sCard", self.sCard);
        visit("iCount", self.iCount);
        visit("asTexts", self.asTexts);
    }
};

/// Cards and card slots of the site.
struct SiteCards {
    // Small systems. Cabinet c owns the slots 10c+1 to 10c+10.
    std::array<tCabinet, 5> glbCabinets;
    QList<tCabinetSlot> glbCabinetSlots; // by slot number, 0 to 50
    int glbCabinetCount = 0;

    QList<std::shared_ptr<clsLCunusedPorts>> glbUnusedPortCards;
    QStringList glbUnusedCardSlots;
    QList<tIoDevice> glbIoDevices;
    int glbMaxAppCount = 0;
    int glbLinkCcrAppCount = 0;
    QList<tMsdlCard> glbMsdlCards;
    QList<tTmdiCard> glbTmdiCards;
    QList<tSdiCard> glbSdiCards;
    QList<tDChannelCard> glbDChannelCards;

    std::array<std::array<tCodeText, 19>, 2> glbCoreCards; // [side][position]; position 18 is the CMDU
    std::array<std::array<QString, 2>, 9> glbFibreRingCards; // [group][site]

    int glbFreeCeMuxSlots = 0;
    int glbSpareIpeSlots = 0;
    int glbIpeAppsDetected = 0; // among the I/O devices
    int glbIpeAppsInstalled = 0; // as the user says

    /// Lets all MSDL cards be placed anew.
    void forgetMsdlPlaces()
    {
        for (tMsdlCard &card : glbMsdlCards)
            card.bPlaced = false;
    }

    static void members(auto &self, auto &&visit)
    {
        visit("glbCabinets", self.glbCabinets);
        visit("glbCabinetSlots", self.glbCabinetSlots);
        visit("glbCabinetCount", self.glbCabinetCount);
        visit("glbUnusedPortCards", self.glbUnusedPortCards);
        visit("glbUnusedCardSlots", self.glbUnusedCardSlots);
        visit("glbIoDevices", self.glbIoDevices);
        visit("glbMaxAppCount", self.glbMaxAppCount);
        visit("glbLinkCcrAppCount", self.glbLinkCcrAppCount);
        visit("glbMsdlCards", self.glbMsdlCards);
        visit("glbTmdiCards", self.glbTmdiCards);
        visit("glbSdiCards", self.glbSdiCards);
        visit("glbDChannelCards", self.glbDChannelCards);
        visit("glbCoreCards", self.glbCoreCards);
        visit("glbFibreRingCards", self.glbFibreRingCards);
        visit("glbFreeCeMuxSlots", self.glbFreeCeMuxSlots);
        visit("glbSpareIpeSlots", self.glbSpareIpeSlots);
        visit("glbIpeAppsDetected", self.glbIpeAppsDetected);
        visit("glbIpeAppsInstalled", self.glbIpeAppsInstalled);
    }
};
