#pragma once

#include "app/sitesurvey/frame.h"

inline constexpr ModuleKinds Z1ModuleKinds = {&tModuleTypeCodes::sCore, &tModuleTypeCodes::sCoreNet,
    &tModuleTypeCodes::sNetwork, &tModuleTypeCodes::sIpeCop, &tModuleTypeCodes::sFibWm, &tModuleTypeCodes::sFibFm,
    &tModuleTypeCodes::sCarWm, &tModuleTypeCodes::sCarFm};

/// Writes the modules of a large Dravona and numbers them and their slots. They stand four to a column in the order
/// of writing, until positionLargeModules gives them their places.
class LargeZ1Modules {
public:
    LargeZ1Modules(SurveyWriter &survey, const tModuleTypeCodes &types);

    /// With its power supply, its controller and its cards.
    void addIpeModule(int number, const tShelf &shelf);

    // Core and network modules begin with placeholders in all slots.

    void addCoreModule();
    void addNetworkModule(int group, bool bCoreNet);

    /// Puts cards in place of the placeholders of the module that was added last.
    void equip(const QList<tUemSlotRow> &cards);

    /// Its modules are the next to be added, one for each side that it has. hasCpu: eHasCPU.
    void addGroup(int group, std::array<bool, 2> hasSide, int hasCpu);

    /// Comes last: the number of columns is taken from its ID.
    void addInterGroupModule(const QString &engCode);

private:
    struct Module;

    void addModule(const Module &module);
    void addCommonEquipment(int kind, const QString &engCode, int group);
    void addSlot(int number, const QString &card, int action, const QString &unusedPorts = {});

    SurveyWriter &m_survey;
    const tModuleTypeCodes &m_types;
    int m_moduleId = -1; // of the one written last
    int m_nextSlotId = 0;
    int m_nextNumber = 100; // for those that are no IPE modules
};
