#pragma once

#include <array>
#include <QString>

// The rows of a site survey, as far as the layout window shows or edits them. Null reads as 0 or the empty text.

/// Where a module stands.
struct Place {
    int Row = 0;
    int Col = 0;
    int Tier = 0;

    auto operator<=>(const Place &) const = default;
};

/// What the modules of both families have.
struct SurveyModule {
    int ModuleID = 0;
    int Module_No = 0;
    Place place;
    bool placedByUser = false;
    QString EngCode;
};

inline constexpr int SegmentCount = 4;

/// A row of AllModules.
struct ModuleZ1 : SurveyModule {
    int Type1 = 0; ///< eModuleKind
    int Type2 = 0; ///< eConnectedAs
    int Type3 = 0; ///< eMounting
    int GroupID = 0;
    std::array<QString, SegmentCount> SEG; ///< the superloop of each segment
    QString FREENAME;
};

/// A row of AllModulesQN.
struct ModuleQN : SurveyModule {
    bool hasNumber = true; ///< Module_No is not Null
    int Type = 0; ///< eModuleKindQN
    int ShelfNo = 0;
    int SuperLoop = 0;
    QString IPAddress;
    QString Description;
    bool IsSurvivable = false;
    bool DedicatedUpdatable = false;
    int IsDedicated = 0;
    int MUSCON = 0;
    int RANCON = 0;
    int ConferencePorts = 0;
    int DSPAvailable = 0;
    int TDMConfigured = 0;
};

/// A row of AllGroups.
struct NetworkGroup {
    int GroupID = 0;
    int GroupNo = 0;
    int ModuleID0 = 0;
    int ModuleID1 = 0;
    int NetType = 0; ///< eNetType
    QString EngCode;
    int HasCPU = 0; ///< eHasCPU
};

/// A row of AllUEM or AllUEMQN.
struct SurveySlot {
    int SlotID = 0;
    int Slot_No = 0;
    QString CardID;
    QString CardIDInit;
    QString UnusedPort;
    int ActionToRun = 0; ///< eActionSlot
    int MUSCONPortInit = 0; ///< later family only, as the next
    QString MGUPowerSupply2;

    bool operator==(const SurveySlot &) const = default;
};

/// Placeholder cards of a survey.
struct WiredForCounts {
    int analog = 0;
    int digital = 0;

    bool operator==(const WiredForCounts &) const = default;
};
