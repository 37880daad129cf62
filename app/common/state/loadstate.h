#pragma once

#include <QString>

/// What the user wants to load.
namespace LoadType {
enum Type { Cancelled = 0, DetailsCleared = 1, NewSystem = 2, LogFile = 3, OrderFile = 4 };
}

struct tLoadRequest {
    int lgLoadType = LoadType::Cancelled;
    QString sFileName; // the chosen file; for a new system "VEL2", "LARGE" or empty
    QString sNewRelease; // of a new system
    QString sLOGFilename; // the working copy that the readers parse
};

/// What is to be loaded, and what the user answered before the readers start.
struct LoadState {
    tLoadRequest glbLoad;
    QString glbLoadSite; // the settings' site location and region, unless the release asks for others
    QString glbLoadRegion;
    int glbFbpReference = 0; // packaging reference, 0 to 3
    int glbLogKind = 0; // 0 short listing with "BASIC", 1 other short listing, 2 full extraction
    QString glbExtractionTime; // of the extraction that is loaded; empty when the file holds no other
    QString glbTargetRelease; // "RR.II"
    bool glbGotoFbp = false; // the route leads to the repackaging window
    QString glbOperationDescription; // as the user reads it
    bool glbDsnSystem = false; // DSN software
    bool glbAbortLoad = false; // the user asked to stop

    bool isUpgrade() const { return glbOperationDescription.contains(u"Upgrade to"); }

    /// Regions that are told the licences of the switch, not the calculated ones.
    bool reportsSwitchLicences() const { return glbLoadRegion == u"JAPAN" || glbLoadRegion == u"ASIA-PAC."; }
};
