// The commands of the layout window.

#include "BFLAYOUT/clslayout.h"

#include "app/common/state/codes.h"
#include "BFLAYOUT/rules/savechecks.h"
#include "BFLAYOUT/survey/opensurvey.h"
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

bool isSameFile(const QString &one, const QString &other)
{
    return QFileInfo(one) == QFileInfo(other);
}

QString kindOf(const OpenSurvey &survey)
{
    return u"%1 %2"_s.arg(survey.iSystemSize() == Large ? u"large"_s : u"small"_s,
        survey.iSystemModel() == QN ? u"QN 6000"_s : u"Dravona"_s);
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
    return CheckCoordinatesZ1(*m_survey) && (!HasWiredForSlots || ConfirmWiredForChange(*m_survey, WiredForSlots));
}

/// Writes the host's file.
void clsLayout::saveSurvey()
{
    std::shared_ptr<OpenSurvey> own;
    if (!m_shown.isHosts)
        own = m_saved.isHosts ? std::make_shared<OpenSurvey>(m_fileName, DBPassword) : m_ownSurvey;
    m_survey->save();
    m_ownSurvey = own;
    m_saved = m_shown;
}

/// False: the user has been told why not.
bool clsLayout::saveUserFile(const QString &file)
{
    if (!succeeds(SavingFailed, [&] { m_survey->copyTo(file); }))
        return false;
    m_saved.userFile = file;
    m_saved.isBehind = false;
    m_shown = m_saved;
    return true;
}

/// False: not all is saved. The edits are still there, or the user's file lacks them.
bool clsLayout::m_frmMain_SaveAll()
{
    frmLayout *window = m_frmMain.get();
    window->page().validateEditors();
    if (!passesChecks() || !succeeds(SavingFailed, [this] { saveSurvey(); }))
        return false;

    const bool isWhole = !m_saved.canBeSaved() || saveUserFile(m_saved.userFile);
    SaveTime = QDateTime::currentDateTime();
    showCommands();
    succeeds(OpeningFailed, [this] { RefreshSlotsDisplay(); });
    window->setStatus(isWhole ? u"Last save at "_s + clockText(SaveTime) : QString());
    raiseRefreshLayoutReport();
    return isWhole;
}

void clsLayout::m_frmMain_Rollback()
{
    frmLayout *window = m_frmMain.get();
    window->page().validateEditors();
    const bool wasReplaced = m_survey->isReplaced();
    if (!succeeds(OpeningFailed, [this] { m_survey->undo(); }))
        return;
    m_shown = m_saved;
    if (wasReplaced)
        showPage();
    else
        RefreshLayoutWindow();
    showCommands();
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
        if (answer == Answer::No) {
            if (!m_survey->isReplaced())
                m_saved.isBehind = false; // that is how the user wants the file
            m_frmMain_Rollback();
        } else if (answer != Answer::Yes || !m_frmMain_SaveAll()) {
            return;
        }
    }
    Q_EMIT KillLayout();
}

/// The window alone knows of the other survey until it is saved.
void clsLayout::showInstead(OpenSurvey &other, const Origin &origin)
{
    if (!succeeds(OpeningFailed, [&] { m_survey->replaceBy(other); }))
        return;
    m_shown = origin;
    showPage();
    m_frmMain.get()->setChanged(true);
    m_frmMain.get()->setStatus({});
}

void clsLayout::m_frmMain_OpenNewSiteSurvey()
{
    const QString chosen = ShowOpenSiteSurveyDialog();
    if (chosen.isEmpty() || isSameFile(chosen, m_fileName))
        return;
    if (const auto opened = openSurvey(chosen); opened && mayTakePlace(*opened))
        showInstead(*opened, {.userFile = chosen, .isHosts = false});
    Database::release(chosen); // the disk that it is on may be removed now
}

/// False: the user has been told why not. No report or order can be made with a survey of another kind of system; of
/// one that is made from scratch there are none.
bool clsLayout::mayTakePlace(const OpenSurvey &opened) const
{
    const QString kind = kindOf(opened);
    const QString ownKind = kindOf(*m_survey);
    if (bEditAll || kind == ownKind)
        return true;
    dialogs().ask({.text = u"This is the Site Survey of a %1.\rThe loaded system is a %2."_s.arg(kind, ownKind),
        .icon = Icon::Exclamation,
        .title = u"Zarvello"_s});
    return false;
}

void clsLayout::m_frmMain_OpenOwnSiteSurvey()
{
    showInstead(*m_ownSurvey, {});
}

void clsLayout::m_frmMain_SaveNewSiteSurvey()
{
    const QString &known = m_shown.userFile.isEmpty() ? m_fileName : m_shown.userFile;
    const bool isDefault = known.size() > DBFileNameDflt.size() && known.endsWith(DBFileNameDflt, Qt::CaseInsensitive);
    const QString chosen = ShowSaveSiteSurveyDialog(isDefault ? surveyName(m_survey->sSystemID()) : known);
    if (chosen.isEmpty() || isSameFile(chosen, m_fileName) || !saveUserFile(chosen))
        return;
    RefreshLayoutWindow();
    showCommands();
}
