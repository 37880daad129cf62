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

struct tCustomerSetCount {
    int iCustomer = 0;
    int iSetCount = 0;
};

struct tUnconfiguredUnit {
    QString sPart; // "500" or "2000"
    QString sCard;
};

struct tAcdnEntry {
    int iCustomer = 0;
    int lgAcdn = 0;
};

/// Small and large switches of the older and the later family.
enum SystemKind { SmallOlder = 1, LargeOlder, SmallLater, LargeLater };

/// What the first look at a switch found. Scripts repeat their lines for each item of these lists.
struct ExtractionData {
    int glbXSystemKind = 0; // a SystemKind, 0 for none identified
    bool glbXMsmnUnrestricted = false; // package 370
    bool glbXInventoryNeeded = false; // release above 28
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
    QStringList disturbedOverlays; // whose prints may lack something: "LD 32"
};
