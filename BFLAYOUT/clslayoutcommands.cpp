// The five commands of the layout window.

#include "BFLAYOUT/clslayout.h"

#include "app/common/state/codes.h"
#include "BFLAYOUT/rules/savechecks.h"
#include "BFLAYOUT/window/frmlayout.h"
#include "BFLAYOUT/window/modulepage.h"
#include "platform/boxes/boxes.h"

#include <QFileInfo>

using namespace Qt::StringLiterals;

namespace {

const QString SurveyFiles = u"SiteSurvey Files (*.mdb)|*.mdb|All files (*.*)|*.*"_s;
const QString OpeningFailed = u"Error opening the file: "_s;
const QString SavingFailed = u"Error Saving the file: "_s;

/// False: the user has been told why not.
bool succeeds(const QString &failure, const std::function<void()> &work)
{
    try {
        const Pointer hourglass;
        work();
        return true;
    } catch (const Error &error) {
        dialogs().ask({.text = failure + QString::number(error.number) + u'\r' + error.description,
            .icon = Icon::Exclamation,
            .title = u"Zarvello"_s});
        return false;
    }
}

QString clockText(const QDateTime &time)
{
    return (time.isValid() ? time.time() : QTime(0, 0)).toString(u"HH:mm:ss"_s);
}

QString ShowOpenSiteSurveyDialog()
{
    return dialogs().openFile({.title = u"Open Site-Survey File"_s, .filter = SurveyFiles});
}

QString ShowSaveSiteSurveyDialog(const QString &proposal)
{
    const QFileInfo file(proposal);
    return dialogs().saveFile({.title = u"Save Site-Survey File"_s,
        .filter = SurveyFiles,
        .folder = file.isAbsolute() ? file.path() : QString(),
        .name = file.isAbsolute() ? file.fileName() : proposal,
        .askToReplace = true});
}

/// The identifier comes from a file, and must not lead into another folder.
QString surveyName(QString systemId)
{
    return u"ZVSiteSurvey_"_s + systemId.replace(u'/', u'_').replace(u'\\', u'_');
}

}

void clsLayout::raiseRefreshLayoutReport()
{
    const Pointer hourglass;
    const InputBlock block(m_frmMain.get());
    Q_EMIT RefreshLayoutReport();
}

bool clsLayout::passesChecks()
{
    if (m_survey->iSystemModel() == QN)
        return CheckCoordinatesQN(*m_survey) && ConfirmMusconChange(*m_survey, MUSCON_used);
    return CheckCoordinatesZ1(*m_survey) && (!HasWiredForSlots || ConfirmWiredForChange(*m_survey));
}

/// False: nothing is saved, and the edits are still there.
bool clsLayout::m_frmMain_SaveAll()
{
    frmLayout *window = m_frmMain.get();
    window->page().validateEditors();
    if (!passesChecks() || !succeeds(SavingFailed, [this] { m_survey->save(); }))
        return false;

    SaveTime = QDateTime::currentDateTime();
    window->setChanged(false);
    succeeds(OpeningFailed, [this] { RefreshSlotsDisplay(); });
    window->setStatus(u"Last save at "_s + clockText(SaveTime));
    raiseRefreshLayoutReport();
    return true;
}

void clsLayout::m_frmMain_Rollback()
{
    frmLayout *window = m_frmMain.get();
    window->page().validateEditors();
    if (!succeeds(OpeningFailed, [this] { m_survey->undo(); }))
        return;
    window->setChanged(false);
    RefreshLayoutWindow();
    window->setStatus(u"Rollback to last save (%1)"_s.arg(clockText(SaveTime)));
}

void clsLayout::m_frmMain_ExitForm()
{
    frmLayout *window = m_frmMain.get();
    window->page().validateEditors();
    if (window->isChanged()) {
        const Answer answer = dialogs().ask({.text = u"Do you wish to save last changes"_s,
            .icon = Icon::Question,
            .buttons = Buttons::YesNoCancel,
            .title = u"Zarvello"_s});
        if (answer == Answer::No)
            m_frmMain_Rollback();
        else if (answer != Answer::Yes || !m_frmMain_SaveAll())
            return;
    }
    Q_EMIT KillLayout();
}

void clsLayout::m_frmMain_OpenNewSiteSurvey()
{
    const QString previous = m_fileName;
    if (const QString chosen = ShowOpenSiteSurveyDialog(); !chosen.isEmpty())
        setDBFileName(chosen);

    bool opened = openSurvey();
    if (!opened && m_fileName != previous) {
        setDBFileName(previous);
        opened = openSurvey();
    }
    if (!opened) {
        Hide();
        Q_EMIT KillLayout();
        return;
    }

    m_frmMain.get()->setChanged(true);
    m_frmMain.get()->setStatus({});
    if (m_fileName != previous) // the host orders from this file from now on, whether or not a save follows
        raiseRefreshLayoutReport();
}

void clsLayout::m_frmMain_SaveNewSiteSurvey()
{
    const bool isDefault =
        m_fileName.size() > DBFileNameDflt.size() && m_fileName.endsWith(DBFileNameDflt, Qt::CaseInsensitive);
    const QString chosen = ShowSaveSiteSurveyDialog(isDefault ? surveyName(m_survey->sSystemID()) : m_fileName);
    if (chosen.isEmpty() || chosen == m_fileName || !succeeds(SavingFailed, [&] { m_survey->saveAs(chosen); }))
        return;
    setDBFileName(chosen);
    RefreshLayoutWindow();
}
