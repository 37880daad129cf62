/*
 * Keeps one layout object for the site survey, and the numbers of wired-for cards that the survey
 * shall hold. Building sets the survey's path and notes the site's identifiers; the object is made
 * on first use, and its events change the path, move processors or go on as signals. Cards are
 * placed through the object, but counts and comparisons read the saved file, which may be another
 * one once the user has opened it. A placing that fails is remembered until a later one succeeds.
 */
#include "app/repackaging/window/surveyhost.h"

#include "app/common/referencedata.h"
#include "app/repackaging/allocation.h"
#include "app/sitesurvey/sitesurvey.h"
#include "platform/boxes/boxes.h"
#include "platform/text/text.h"
#include "platform/windows/windows.h"

#include <QEvent>
#include <QFileInfo>

using namespace Qt::StringLiterals;

SurveyHost::SurveyHost(Program &program)
    : m_program(program)
{
}

/// Its window may have failed to open.
SurveyHost::~SurveyHost()
{
    release();
}

bool SurveyHost::build()
{
    const Pointer hourglass;
    // Set before building, since the path may still lead to a survey that the user opened in the
    // bay-face window.
    m_program.paths.glbLayoutDbPath = defaultSurveyPath();
    m_identifiers = {m_program.site.glbSiteId, m_program.site.glbSerialNo};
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
    // The connections are made along with the object. Made on each call, they would answer one
    // event several times.
    if (!mLayout) {
        mLayout = createComponent<clsLayout>(LayoutClassId);
        clsLayout *made = mLayout.get();
        // A closed layout is only hidden, so the object and its connections serve the next time
        // too.
        connect(made, &clsLayout::KillLayout, made, &clsLayout::Hide);
        connect(made, &clsLayout::RefreshLayoutReport, this, &SurveyHost::changed);
        // From here on, counts and differences are read from the file that the user has opened,
        // and release() lets go of that one.
        connect(made, &clsLayout::SiteSurveyDBNameChange, this,
            [this, made] { m_program.paths.glbLayoutDbPath = made->DBFileName(); });
        connect(made, &clsLayout::SwitchCPU, this,
            [this](int chosenA, int chosenB, int targetA, int targetB, int netChosenA, int netChosenB, int netTargetA,
                int netTargetB, clsLayout *objLayout) {
                const ProcessorMove move{
                    {chosenA, chosenB}, {targetA, targetB}, {netChosenA, netChosenB}, {netTargetA, netTargetB}};
                if (objLayout->ShowsOwnSurvey())
                    moveProcessor(m_program, *objLayout, move);
                else
                    clearMovedModules(*objLayout, move); // its cards may be older than those of the loaded site
            });
    }
    // Done on each call, since the path, the licences and the allocated cards may have changed
    // since the last one.
    pointAtSurvey(*mLayout, m_program.paths);
    mLayout->MUSCON_used = toInt32(leadingNumber(checkedItem(m_program.site.glbISMs, Licence::MusCon)->sUsed));
    mLayout->HasWiredForSlots = hasWiredForSlots(m_program);
    mLayout->WiredForSlots = {m_cards.analogue, m_cards.digital};
    mLayout->MGXpecEngCode = m_program.codes.MGXpecEngCode;
    mLayout->MGExpanderEngCode = m_program.codes.MGExpanderEngCode;
    return *mLayout;
}

void SurveyHost::show()
{
    try {
        const Pointer hourglass;
        clsLayout &survey = layout();
        if (activateIfOpen(survey.UserInterfacehWnd()))
            return;
        survey.Show();
        // The window is there only after Show(). Qt keeps a filter object once for each watched
        // object, so showing the window again does not double the signal.
        survey.UserInterfacehWnd()->installEventFilter(this);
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
    // Stored before layout() is called, because that hands these numbers to the object.
    m_cards = {analogueSlots, digitalSlots};
    // Stays set if a step below throws, so that placeMissingCards() tries again with the same
    // numbers.
    m_cardsMissing = true;
    if (cardsInSurvey() != m_cards)
        placeWiredForCards(layout(), m_cards.analogue, m_cards.digital);
    else
        layout().RefreshSlotsDisplay(); // the window tells how many there shall be
    m_cardsMissing = false;
}

void SurveyHost::placeMissingCards()
{
    // With nothing missing there is no signal either, so reports are not made to follow a survey
    // that has not changed.
    if (!m_cardsMissing)
        return;
    placeCards(m_cards.analogue, m_cards.digital);
    Q_EMIT changed();
}

WiredForCards SurveyHost::cardsInSurvey() const
{
    Database survey = savedSurvey(m_program.paths.glbLayoutDbPath);
    const auto slotsWith = [&](const QString &card) {
        // A count gives one row even when no card matches, so taking the first is sound.
        return survey.query(u"SELECT count(*) FROM AllUEM WHERE CardID = ?"_s, {card}).first().value(0).toInt();
    };
    return {slotsWith(SlotText::WiredForAnalogue), slotsWith(SlotText::WiredForDigital)};
}

bool SurveyHost::lacksCards() const
{
    try {
        return cardsInSurvey() != m_cards;
    } catch (const Error &) {
        return true;
    }
}

QStringList SurveyHost::differences() const
{
    const LoadedSite &site = m_program.site;
    const QString &file = m_program.paths.glbLayoutDbPath;
    if (!hasWindow() || !QFileInfo::exists(file))
        return {};
    Database survey = savedSurvey(file);
    const QList<Row> profile =
        survey.query(u"SELECT SystemID FROM SystemProfile WHERE SystemModel = ? AND SystemSize = ? ORDER BY rowid"_s,
            {site.glbSysModel, site.glbSysSize});
    if (profile.isEmpty()) // no order takes a survey of another kind of system
        return {};

    QStringList sentences;
    if (mLayout && mLayout->HasUnsavedEdits())
        sentences.append(u"Its last changes are not saved, and would be missing"_s);
    const QString systemId = profile.first().text(u"SystemID"_s);
    if (!isOfSite(systemId))
        sentences.append(u"It is of the system %1"_s.arg(systemId));

    // With 2 and 0 in the file but 3 and 1 allocated, the sentence names all four numbers in that
    // order. Sites without wired-for slots get no such sentence, whatever the file holds.
    if (const WiredForCards cards = cardsInSurvey(); hasWiredForSlots(m_program) && cards != m_cards)
        sentences.append(u"It has %1 slots wired for analogue and %2 for digital users, where %3 and %4 are allocated"_s
                             .arg(cards.analogue)
                             .arg(cards.digital)
                             .arg(m_cards.analogue)
                             .arg(m_cards.digital));
    return sentences;
}

bool SurveyHost::isOfSite(const QString &systemId) const
{
    const LoadedSite &site = m_program.site;
    // The identifiers noted at building count as well as the present ones, so a survey remains the
    // site's own after the ID has been edited.
    return (m_identifiers + QStringList{site.glbSiteId, site.glbSerialNo}).contains(systemId);
}

bool SurveyHost::eventFilter(QObject *watched, QEvent *event)
{
    // The event is only observed: the base class returns false, and the window still receives it.
    if (event->type() == QEvent::WindowActivate)
        Q_EMIT entered();
    return QObject::eventFilter(watched, event);
}

void SurveyHost::release()
{
    // The object goes first, so that it no longer uses the file when that is let go.
    mLayout.reset();
    clsLayout::letGo(m_program.paths.glbLayoutDbPath);
}
