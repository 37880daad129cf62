#include "app/repackaging/window/surveyhost.h"

#include "app/repackaging/allocation.h"
#include "app/sitesurvey/sitesurvey.h"
#include "platform/boxes/boxes.h"
#include "platform/text/text.h"
#include "platform/windows/windows.h"

using namespace Qt::StringLiterals;

SurveyHost::SurveyHost(Program &program)
    : m_program(program)
{
}

bool SurveyHost::build()
{
    const Pointer hourglass;
    m_program.paths.glbLayoutDbPath = defaultSurveyPath();
    return createSiteSurvey(m_program);
}

bool SurveyHost::hasWindow() const
{
    return m_program.site.glbSysModel == QN || m_program.site.isLarge(Z1);
}

bool SurveyHost::isOpen() const
{
    return mLayout && mLayout->UserInterfacehWnd();
}

/// Made when it is first needed, and told of the site each time.
clsLayout &SurveyHost::layout()
{
    if (!mLayout) {
        mLayout = createComponent<clsLayout>(LayoutClassId);
        clsLayout *made = mLayout.get();
        connect(made, &clsLayout::KillLayout, made, &clsLayout::Hide);
        connect(made, &clsLayout::RefreshLayoutReport, this, &SurveyHost::changed);
        connect(made, &clsLayout::SiteSurveyDBNameChange, this,
            [this, made] { m_program.paths.glbLayoutDbPath = made->DBFileName(); });
        connect(made, &clsLayout::SwitchCPU, this,
            [this](int chosenA, int chosenB, int targetA, int targetB, int netChosenA, int netChosenB, int netTargetA,
                int netTargetB, clsLayout *objLayout) {
                moveProcessor(m_program, *objLayout,
                    {{chosenA, chosenB}, {targetA, targetB}, {netChosenA, netChosenB}, {netTargetA, netTargetB}});
            });
    }
    pointAtSurvey(*mLayout, m_program.paths);
    mLayout->MUSCON_used = toInt32(leadingNumber(checkedItem(m_program.site.glbISMs, Licence::MusCon)->sUsed));
    mLayout->HasWiredForSlots = hasWiredForSlots(m_program);
    mLayout->MGXpecEngCode = m_program.codes.MGXpecEngCode;
    mLayout->MGExpanderEngCode = m_program.codes.MGExpanderEngCode;
    return *mLayout;
}

void SurveyHost::show()
{
    try {
        const Pointer hourglass;
        clsLayout &survey = layout();
        if (!activateIfOpen(survey.UserInterfacehWnd()))
            survey.Show();
    } catch (const Error &failure) {
        dialogs().ask({
            .text = u"Error building Layout:\r%1 = %2\r%3\r"
                    "Zarvello can not create a layout for this system, Please contact your local Zarvello Support "
                    "Prime"_s.arg(LayoutClassId, QString::number(failure.number), failure.description),
            .icon = Icon::Critical,
        });
    }
}

void SurveyHost::placeCards(int analogueSlots, int digitalSlots)
{
    m_unplaced = {analogueSlots, digitalSlots};
    placeMissingCards();
}

void SurveyHost::placeMissingCards()
{
    if (m_unplaced)
        placeWiredForCards(layout(), m_unplaced->first, m_unplaced->second);
    m_unplaced.reset();
}

void SurveyHost::release()
{
    mLayout.reset();
}
