#pragma once

#include <QString>

/// Engineering codes of the module kinds; "X" where the system has none.
struct tModuleTypeCodes {
    QString sCore;
    QString sCoreNet;
    QString sNetwork;
    QString sIpeCop; // standard IPE module
    QString sFibWm; // remote IPE modules: fibre or carrier, on the wall or on the floor
    QString sFibFm;
    QString sCarWm;
    QString sCarFm;
    QString sMgExpsion; // modules of media gateways
    QString sMgExpder;
    QString sMgCabinet;
};

/// A card slot on its way into the site survey.
struct tUemSlotRow {
    QString sSlotNo; // "-2" is the power supply
    QString sCardID;
    QString sDaughterBoard;
    int lgActionToRun = 0; // eActionSlot
};

/// Where the load's results went.
struct SiteOutputs {
    QString glbOrderFilePath;
    QString glbReportFilePath;
    QString glbOriginalSiteId; // the two that the order file's header names
    QString glbOriginalSerialNo;
    tModuleTypeCodes glbModuleTypes;
};
