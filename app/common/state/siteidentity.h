#pragma once

#include "app/common/state/codes.h"
#include "platform/text/text.h"

#include <QDateTime>
#include <QList>
#include <QString>
#include <QStringList>

/// Processor and memory.
struct tCpuConfig {
    QString sCpu;
    QString sCpuCode;
    int iDram = 0;
    int iPrimaryFlash = 0;
    int iProgramStore = 0;
    QString sMemoryUnit; // "M-Bytes", "M-words", "K-words"
    QList<int> aMemoryValues; // of a large system: six or eight, or none
    bool bCpuKnown = false; // the memory configuration was found
    QString sFlashBoot; // the last two characters of the flash-boot line
};

/// Dongle of a large Dravona; "Not Available" where it was not read.
struct tDongle {
    QString sDongleId1;
    QString sDongleId2;
    QDateTime dtManufactured;
};

/// Which system the site has.
struct SiteIdentity {
    int glbSysSize = 0; // eSystemSize
    int glbSysModel = 0; // eSystemModel
    int glbSmallSystemKind = 0; // 0 older; with gateway modules 1 cabinet, 2 chassis, 3 later family

    // VERSION 2511 is generic "25" with the suffix "11".
    QString glbSysGeneric;
    QString glbGenericSuffix;
    QString glbRelease; // "RR.II"; its first five characters compare as a number
    QString glbReleaseMajor; // "RR"
    QString glbReleaseIssue; // "II", perhaps with one capital letter
    QString glbReleaseDisplay; // as the switch names it
    bool glbSpecialIssue = false;
    QString glbSysType;
    QString glbGenericCpu;

    // Packages that decide about more than themselves.
    bool glbPkg365Present = false;
    bool glbSuppPackage = false; // 131
    bool glbCallerIdPackages = false; // 332 or 333
    bool glbIsVela8C = false; // the system is a Z1 - 8C
    QString glbFeatureEditAction; // "A" adds a package, "D" deletes one; everything else does nothing
    QString glbFeatureEditNumber;
    QStringList glbUnknownMnemonics;

    bool glbGatewayModules = false;
    int glbGatewaySystem = -1; // -1 not determined, 0 no, 1 media-gateway system
    bool glbChassisSystem = false; // small system with the chassis CPU

    QString glbSiteId; // or "N/A"
    QString glbAuxId;
    QString glbSecurityId;
    QString glbSerialNo; // the site's identity in the regions "NA" and "CALA"
    QDateTime glbExtractDate;
    tCpuConfig glbCpuConfig;
    tDongle glbDongle;

    bool isLarge(eSystemModel model) const { return glbSysSize == Large && glbSysModel == model; }

    /// To compare releases by: 25.4 for "25.40"
    double releaseNumber() const { return leadingNumber(glbRelease.left(5)); }
};
