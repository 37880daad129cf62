#pragma once

#include "BFLAYOUT/survey/opensurvey.h"

// What the pages say about a module.

/// "#12"
QString moduleText(const ModuleZ1 &module);
/// A call server goes by its shelf; a gateway without a number by superloop and shelf: "#4 1".
QString moduleText(const ModuleQN &module);

/// "004"
QString superloopText(int superloop);
/// The superloop of a segment with three digits; empty for a segment that has none.
QString segmentText(const QString &stored);

/// The eConnectedAs that the page shows.
int connectionOf(const ModuleZ1 &module);

/// Of a network module: 0 or 1. No value: its group names other modules.
std::optional<int> sideInGroup(const ModuleZ1 &module, const NetworkGroup &group);

/// The older family's page on one module. What has no value is not shown.
struct PageTextsZ1 {
    QString type;
    QString engCode;
    std::optional<QString> group;
    std::optional<QString> moduleNo;
    std::optional<QString> connectedAs;
    std::optional<QString> model;
    std::optional<QString> location;
    std::optional<QString> superloops;
    std::optional<bool> containsCpu;
    bool cpuCanMove = false;
    bool hasSegments = false;
    std::array<std::optional<bool>, SegmentCount> blocking;
};

PageTextsZ1 describeModule(OpenSurvey &survey, const ModuleZ1 &module);

bool isCallServer(const ModuleQN &module);
/// A gateway whose cards the survey does not know.
bool isXpec(const ModuleQN &module, const QString &MGXpecEngCode);
QString typeText(const ModuleQN &module, const QString &MGXpecEngCode);
