#pragma once

#include "app/common/state/program.h"

class clsLayout;

// The builders make the file at glbLayoutDbPath anew and fill it from the loaded site. They throw nothing.
// False: the build has failed and the user has been told; the detailed report can then be neither printed nor saved.
// After a failure no survey stays under that path, neither a part of this site's nor an earlier one. Where the file can
// be neither deleted nor emptied, the path is cleared.

/// Runs the builder for the site's family and size.
bool createSiteSurvey(Program &program);

/// Also gives the modules their places.
/// iCpuGroup: the group that holds the processor where there are no core modules. The two counts: how many free IPE
/// slots get a placeholder right away.
bool createLayoutDBLargeZ1(Program &program, int iCpuGroup = 0, int iWiredForAnalog = 0, int iWiredForDigital = 0);

bool createLayoutDBLargeQN(Program &program);
bool createLayoutDBSmallQN(Program &program);

/// Little depends on this survey, which has no modules: a failure passes without a word.
void createLayoutDBSmallZ1(Program &program);

/// Gives a layout object the file at glbLayoutDbPath, the default name and the password.
void pointAtSurvey(clsLayout &objLayout, const DataPaths &paths);

/// The place of the survey of the open order. No file that the user has named is worked on itself.
QString defaultSurveyPath();

/// Gives each module of a large Dravona its row, column and tier. A failure ends this without a word; the modules not
/// yet placed stay where the builder has put them.
void positionLargeModules(clsLayout &objLayout, const DataPaths &paths);

/// Spreads the placeholders anew over the free IPE slots, the analogue ones first, and redraws an open layout window.
/// Tells the user when some find no slot. Throws when the survey cannot be read or written.
void placeWiredForCards(clsLayout &objLayout, int iAnalogSlots, int iDigitalSlots);

/// Reserves all slots of a module but those for loops, which are emptied. bTarget: the module gets the processor.
void switchCpuSlots(int iModuleID, clsLayout &objLayout, bool bTarget);

/// The numbers of clsLayout::SwitchCPU, in their order.
struct ProcessorMove {
    std::array<int, 2> chosenModules; ///< IDs, in the group that gives up the processor
    std::array<int, 2> targetModules;
    std::array<int, 2> chosenNetModules;
    std::array<int, 2> targetNetModules;
};

/// Answers SwitchCPU for a survey that was not made from the loaded site: switchCpuSlots for the four modules.
void clearMovedModules(clsLayout &objLayout, const ProcessorMove &move);

/// Answers SwitchCPU for one that was: clears the four modules and puts their cards into the slots they now have.
/// Throws.
void moveProcessor(Program &program, clsLayout &objLayout, const ProcessorMove &move);
