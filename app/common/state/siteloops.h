#pragma once

#include <array>
#include <QList>
#include <QString>
#include <QStringList>

// Loops of a network module, and of a group of two such modules
inline constexpr int LoopsInModule = 16;
inline constexpr int LoopsInGroup = 32;

/// Whether a loop, or its entry in the loop map, is a superloop.
inline bool isSuperloop(QStringView loopType)
{
    return loopType == u"SUPC" || loopType == u"SUPL" || loopType == u"SUPF";
}

struct tLoop {
    QString sLoopType; // "TERM", "SUPL", "MISP", "XCT" ...
    QString sLoopNumber; // as printed: three characters or a word
    QString sPart2; // the mark in front of the number: "C", "N", "P", "V", "*" or one blank
    QString sCardCode;
    QString sCardDescription;
    QString sMgLocation; // place in a media gateway, or "N/A"
    QString sMsdlCardId; // daughterboard

    // Loops that only exist in the switch's tables
    bool isPhantom() const { return sPart2 == u"C" || sPart2 == u"N" || sPart2 == u"P"; }
    bool isVirtual() const { return sPart2 == u"V"; }

    /// "TERM", "TERD" or "TERQ"
    bool isForTelephones() const { return sLoopType.startsWith(u"TER"); }
};

/// A superloop and the one or two controllers it serves.
struct tSuperloop {
    int iSuperloop = 0;
    QString sShelfKind; // "STD" or a remote kind
    QString sCardCode;
    QString sSide; // "L" or "R"
    QString sModule0; // "N/A" without a controller
    int iSegments0 = 0;
    QString sXpec0Code;
    QString sModule1;
    int iSegments1 = 0;
    QString sXpec1Code;
    int iSegments = 0; // of both
    int iFreeSlots = 0;
};

struct tShelfSlot {
    int iSlotState = 0; // slots that the card takes, 0 for none
    QString sCard; // card code, a text of SlotText, "AnalogLC" or "DigitalLC"
    QString sCardName;
    QString sUnusedPorts;
    QString sUnconfiguredUnits;
    int iPortCapacity = 0;
    int iDtrPortCount = 0;
};

/// An IPE module. Segment s holds the slots 4s to 4s+3.
struct tShelf {
    std::array<tShelfSlot, 16> aSlots;
    QString sSegSuperloop0; // superloop of the segment as printed; three blanks for none
    QString sSegSuperloop1;
    QString sSegSuperloop2;
    QString sSegSuperloop3;
    int iSegFreeSlots0 = 0;
    int iSegFreeSlots1 = 0;
    int iSegFreeSlots2 = 0;
    int iSegFreeSlots3 = 0;
    QString sModuleText;
    QString sShelfKind; // "STD" or a remote kind
    int iFreeSlots = 0;
    int iFreeAppPositions = 0;
    bool bInCalculation = false; // false where the numbering of the modules has a gap
    QString sXpecCode;
    QString sMounting; // "F" on the floor, "W" on the wall

    QString &segSuperloop(int segment)
    {
        return *std::array{&sSegSuperloop0, &sSegSuperloop1, &sSegSuperloop2, &sSegSuperloop3}.at(segment);
    }
    const QString &segSuperloop(int segment) const
    {
        return *std::array{&sSegSuperloop0, &sSegSuperloop1, &sSegSuperloop2, &sSegSuperloop3}.at(segment);
    }

    int &segFreeSlots(int segment)
    {
        return *std::array{&iSegFreeSlots0, &iSegFreeSlots1, &iSegFreeSlots2, &iSegFreeSlots3}.at(segment);
    }
};

/// Loops of one use that are spare.
struct tSpareCount {
    QString sKey;
    std::array<int, 8> aGroupCounts = {}; // by network group of 32 loops
    int iCount = 0;
};

/// Loops, superloops and IPE modules of the site.
struct SiteLoops {
    QList<tLoop> glbLoops;
    QList<int> glbPhantomEquivalents; // numbers of phantom loops; one that is listed twice counts twice
    QList<tSuperloop> glbSuperloops;
    QList<tShelf> glbShelves; // by module number
    QList<int> glbSilentControllers; // numbers of modules whose controller does not tell its code
    QStringList glbLoopMap; // use of each loop by its number: 256 entries, or none
    int glbMaxLoops = 0;
    QList<tSpareCount> glbSpareSummary; // 37 entries, or none
    int glbSpareNetworkLoops = 0;
    int glbAddableNetworkGroups = 0; // may be negative
    int glbXctCount = 0;
    int glbSpareConfCount = 0;
    int glbSpareTdsCount = 0;
    bool glbXctShortage = false; // fewer XCT cards than the guideline
    int glbEquipableIpeModules = 0;
    int glbSpareNonBlockingSlots = 0;
};
