#pragma once

#include "app/common/state/codes.h"
#include "app/sitesurvey/frame.h"

/// A module of a QN 6000. Without a gateway its figures are 0.
struct QnModule {
    int col = 0;
    int tier = 0;
    double number = 0;
    QString engCode;
    int type = 0; ///< eModuleKindQN
    double shelf = 0;
    QString ipAddress;
    const tGatewayShelf *gateway = nullptr;
};

/// One of its slots. Without a slot of a gateway its figures are 0.
struct QnSlot {
    QString number;
    QString card;
    int action = eActionSlot::None;
    QString unusedPorts;
    QString daughterboard;
    const tGatewaySlot *ofGateway = nullptr;
};

/// Writes the modules of a QN 6000 and numbers them and their slots.
class QnModules {
public:
    QnModules(SurveyWriter &survey, const Program &program);

    void addModule(const QnModule &module);

    /// To the module that was added last.
    void addSlot(const QnSlot &slot);

private:
    SurveyWriter &m_survey;
    const Program &m_program;
    int m_moduleId = 0;
    int m_slotId = 0;
};

/// The slots of a gateway from this one on are those of its expander, where it has one.
inline constexpr int FirstExpanderSlot = 7;
