#pragma once

#include "app/common/state/datapaths.h"
#include "app/common/state/extractiondata.h"
#include "platform/boxes/boxes.h"

// What a data extraction makes of the short captures that precede its main section. Nothing here knows the line.

/// A step throws it to end the extraction with this box.
struct Refusal {
    Box box;
};

/// What the steps of one extraction work on.
struct SwitchUnderExtraction {
    const DataPaths &paths;
    QString programVersion;
    ExtractionData &extract;
    QStringList &glbErrors;

    QString capture = {}; ///< the pre-extraction that is being read
    int size = 0;
    bool hasGateways = false;
    bool hasServers = false;
    bool hasWirelessSets = false;
};

/// Runs a step and shows why it failed, if it does. False: the extraction ends here.
bool runExtractionStep(const std::function<void()> &step, QStringList &glbErrors);

// Each of these cleans the capture and reads it step by step. False: the user has been told why the extraction ends.

/// First capture: generic, release and customers. Finds the size, and refuses software that is not supported.
bool identifySwitch(SwitchUnderExtraction &pbx);

/// Second capture: family and kind of system, and the lists of that kind.
bool listEquipment(SwitchUnderExtraction &pbx);

/// The same capture for the Test menu: only the lists that need no kind of system.
bool listCommonEquipment(SwitchUnderExtraction &pbx);

/// Third capture, of a large QN 6000: ACD numbers, serial ports and the card inventory.
bool listServices(SwitchUnderExtraction &pbx);

// Sections of the script file. Those for a size or kind that has none are a Refusal.

inline constexpr QStringView IdentitySection = u" RunPreSysExtract";
QString equipmentSection(int size);
/// Empty: this kind of system has no third capture.
QString servicesSection(const ExtractionData &extract);
QString mainSection(const ExtractionData &extract);

/// The IPE shelves of a large Dravona that are not disabled. Where the capture does not tell, the user is told so, and
/// the switch is asked about an empty shelf number and shelf 0.
void ReadIpeShelvesForScript(const QString &captureFile, QStringList &shelves);
