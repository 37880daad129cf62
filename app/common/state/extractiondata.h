#pragma once

#include "app/common/state/sitecards.h"
#include "app/common/state/sitegateways.h"
#include "app/common/state/siteloops.h"

#include <array>
#include <memory>
#include <QDateTime>
#include <QList>
#include <QString>
#include <QStringList>

struct tInventoryNeeded {
    bool askedByStatus = false;
    bool releaseAbove28 = false;

    static void members(auto &self, auto &&visit)
    {
        visit("askedByStatus", self.askedByStatus);
        visit("releaseAbove28", self.releaseAbove28);
    }
};

struct tCustomerSetCount {
    int iCustomer = 0;
    int iSetCount = 0;

    static void members(auto &self, auto &&visit)
    {
        visit("iCustomer", self.iCustomer);
        visit("iSetCount", self.iSetCount);
    }
};

struct tUnconfiguredUnit {
    QString sPart; // "500" or "2000"
    QString sCard;

    static void members(auto &self, auto &&visit)
    {
        visit("sPart", self.sPart);
        visit("sCard", self.sCard);
    }
};

struct tAcdnEntry {
    int iCustomer = 0;
    int lgAcdn = 0;

    static void members(auto &self, auto &&visit)
    {
        visit("iCustomer", self.iCustomer);
        visit("lgAcdn", self.lgAcdn);
    }
};

/// What the first look at a switch found. Scripts repeat their lines for each item of these lists.
struct ExtractionData {
    int glbXSystemKind = 0; // 0 not identified, 1 small older, 2 large older, 3 small later, 4 large later family
    bool glbXMsmnUnrestricted = false; // package 370
    tInventoryNeeded glbXInventoryNeeded;
    int glbXCabinetCount = 0;
    QDateTime glbExtractStart; // of the main section
    int glbExtractSeconds = 0; // that it took
    QList<tCustomerSetCount> glbXCntSets;
    QList<tUnconfiguredUnit> glbXUnconfiguredUnits;
    QList<tLoop> glbXLoops;
    QStringList glbXSuperloopCards;
    QStringList glbXMispCards;
    QStringList glbXUnusedCardSlots;
    QList<std::shared_ptr<clsIPNetworkComponent>> glbXIpComponents;
    QList<tIoDevice> glbXIoDevices;
    QStringList glbXDchNumbers;
    QStringList glbXMsdlDevices;
    QStringList glbXTmdiDevices;
    QList<tCabinetSlot> glbXCabinetSlots; // by slot number
    std::array<tCabinet, 5> glbXCabinets;
    QStringList glbXIpeCabinets; // numbers of the slots of kind "IPE"
    QStringList glbXIpeShelves;
    QList<tGatewayShelf> glbXGatewayShelves;
    QStringList glbXIdcForIpe; // slots still to identify
    QStringList glbXTnForMg;
    QStringList glbXTnForDect; // the one item "abord" when not wanted, also in the next
    QStringList glbXTnForVDect;
    QStringList glbXTnForDspDb; // five items for each gateway
    QList<tAcdnEntry> glbXAcdnList;
    QList<tSdiCard> glbXSdiPorts;

    QString mRelease; // of the connected switch, like the next two
    QString mGeneric;
    QString mSoftwareX;
    int mModel = 0; // 0 not identified, 1 older family, 2 later family
    bool mSetLoopsFound = false; // phantom or virtual loops for sets
    bool bPreExtractCapture = false; // received text goes to the temporary file
    bool bCloseLogRequested = false; // once the run is over
    bool bScriptRunning = false;
    QStringList refusedOverlays; // without which the user went on before the main section: "LD 32"

    static void members(auto &self, auto &&visit)
    {
        visit("glbXSystemKind", self.glbXSystemKind);
        visit("glbXMsmnUnrestricted", self.glbXMsmnUnrestricted);
        visit("glbXInventoryNeeded", self.glbXInventoryNeeded);
        visit("glbXCabinetCount", self.glbXCabinetCount);
        visit("glbExtractStart", self.glbExtractStart);
        visit("glbExtractSeconds", self.glbExtractSeconds);
        visit("glbXCntSets", self.glbXCntSets);
        visit("glbXUnconfiguredUnits", self.glbXUnconfiguredUnits);
        visit("glbXLoops", self.glbXLoops);
        visit("glbXSuperloopCards", self.glbXSuperloopCards);
        visit("glbXMispCards", self.glbXMispCards);
        visit("glbXUnusedCardSlots", self.glbXUnusedCardSlots);
        visit("glbXIpComponents", self.glbXIpComponents);
        visit("glbXIoDevices", self.glbXIoDevices);
        visit("glbXDchNumbers", self.glbXDchNumbers);
        visit("glbXMsdlDevices", self.glbXMsdlDevices);
        visit("glbXTmdiDevices", self.glbXTmdiDevices);
        visit("glbXCabinetSlots", self.glbXCabinetSlots);
        visit("glbXCabinets", self.glbXCabinets);
        visit("glbXIpeCabinets", self.glbXIpeCabinets);
        visit("glbXIpeShelves", self.glbXIpeShelves);
        visit("glbXGatewayShelves", self.glbXGatewayShelves);
        visit("glbXIdcForIpe", self.glbXIdcForIpe);
        visit("glbXTnForMg", self.glbXTnForMg);
        visit("glbXTnForDect", self.glbXTnForDect);
        visit("glbXTnForVDect", self.glbXTnForVDect);
        visit("glbXTnForDspDb", self.glbXTnForDspDb);
        visit("glbXAcdnList", self.glbXAcdnList);
        visit("glbXSdiPorts", self.glbXSdiPorts);
        visit("mRelease", self.mRelease);
        visit("mGeneric", self.mGeneric);
        visit("mSoftwareX", self.mSoftwareX);
        visit("mModel", self.mModel);
        visit("mSetLoopsFound", self.mSetLoopsFound);
        visit("bPreExtractCapture", self.bPreExtractCapture);
        visit("bCloseLogRequested", self.bCloseLogRequested);
        visit("bScriptRunning", self.bScriptRunning);
    }
};
