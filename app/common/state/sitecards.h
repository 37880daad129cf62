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
};

/// A line card with unused ports.
struct clsLCunusedPorts {
    QString LUVUSection = QStringLiteral("N/A"); // the print that lists it: "500" or "2000"
    QString CardType = QStringLiteral("N/A");
    int Capacity = 16;
    QString SlotNumber;
    QString UnusedPorts = QStringLiteral("0");
    QString QBCode;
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
};

struct tMsdlPort {
    int lgUse = 0; // 0 none, 1 DCH, 2 SDI, 3 AML, 4 STA, 5 STA TTY, 6 STA ADM, 7 STA SYS
    int iNumber = 0;
    bool bOper = false;
};

struct tMsdlCard {
    QString sGroup;
    QString sDnum; // card number, or three numbers joined by blanks
    QString sCardId;
    bool bPlaced = false; // in the site survey; each pass starts anew
    bool bOnPriLoop = false;
    std::array<tMsdlPort, 4> aPorts;
};

struct tTmdiPort {
    int lgPortType = 0; // 0 none, 1 DCH, 2 DITI, 3 SRA
    int iPortNumber = 0;
    bool bOperational = false;
};

struct tTmdiCard {
    QString sCardTn; // three numbers joined by blanks
    QString sCardId;
    std::array<tTmdiPort, 4> aPorts;
};

/// An SDI port.
struct tSdiCard {
    QString sText; // "SDI", "ESDI", "TTY" ...
    int iPortNumber = 0;
    bool bEnabled = false;
};

/// A card with D-channels.
struct tDChannelCard {
    QString sCard;
    int iCount = 0;
    QStringList asTexts; // numbers of the D-channels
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
};
