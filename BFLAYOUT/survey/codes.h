#pragma once

#include <QLatin1StringView>

// What the numbers and fixed texts in the tables of a site survey stand for.

/// AllModules.Type1
namespace eModuleKind {
enum { Network = 1, Core = 2, Ipe = 3, InterGroup = 9 };
}

/// AllModules.Type2 of an IPE module
namespace eConnectedAs {
enum { Copper = 1, Carrier = 2, Fiber = 3 };
}

/// AllModules.Type3 of an IPE module
namespace eMounting {
enum { Standard = 1, Floor = 2, Wall = 3 };
}

/// AllGroups.NetType
namespace eNetType {
enum { CoreNet = 2, Network = 3 };
}

/// AllGroups.HasCPU
namespace eHasCPU {
enum { InCoreModules = -1, No = 0, Yes = 1 };
}

/// AllModulesQN.Type
namespace eModuleKindQN {
enum { CallServer = 4, SmallCore = 5, Gateway = 6, Expander = 7, Cabinet = 8 };
}

/// The slots of a module of a network group. Behind them it has the cards of the processor, if that is there.
struct LoopSlots {
    explicit constexpr LoopSlots(bool bCoreNet)
        : first(bCoreNet ? 0 : 5)
        , fibreRing(bCoreNet ? 8 : 2)
    {
    }

    constexpr bool contains(int slot) const { return slot >= first && slot <= last; }

    int first;
    int last = first + 7;
    int fibreRing;
};

namespace Survey {
inline constexpr int PowerSupplySlot = -2;
inline constexpr int ControllerSlot = -1;
inline constexpr int NoModule = -1; // ModuleID0 or ModuleID1 of a group with one module
inline constexpr int NotApplicable = 99; // a group, superloop or state that a module does not have
inline constexpr int TiersInColumn = 4; // of the older family

inline constexpr QLatin1StringView PowerSupply("Power Supply");
inline constexpr QLatin1StringView NoSuchModule("X"); // the engineering code of a kind that the system lacks
inline constexpr QLatin1StringView DefaultFileName("ZVLayout80.mdb");

/// NtwkEquipment.APPS has nine places, and "Y" in those of the applications that run.
inline constexpr struct {
    int place;
    QLatin1StringView name;
} Applications[] = {
    {0, QLatin1StringView("GK")},
    {3, QLatin1StringView("VTRK")},
    {4, QLatin1StringView("LTPS")},
    {7, QLatin1StringView("VGW")},
};
}
