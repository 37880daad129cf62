/*
 * Shows one module page with the file commands and counters around it, and passes the user's
 * wishes on as signals. The clicks go straight to signals, and the owner answers through setPage,
 * setChanged and the offer methods. Whether there are changes is not stored apart: the enabled
 * state of the Save button is the record of it.
 */
#include "BFLAYOUT/window/frmlayout.h"
#include "ui_frmlayout.h"

#include "BFLAYOUT/window/look.h"
#include "BFLAYOUT/window/modulepage.h"
#include "platform/boxes/boxes.h"

#include <QCloseEvent>
#include <QShortcut>

using namespace Qt::StringLiterals;

namespace {

constexpr int HelpTopic = 600;

void showCounter(QLabel *toFitLabel, QLabel *setLabel, int toFit, int set)
{
    toFitLabel->setText(u"%1 slots to fit"_s.arg(toFit));
    // Too many is as bad as too few: 3 to fit and 5 set does not get the good colour.
    setTextColour(toFitLabel, set == toFit ? Look::Good : Look::Bad);
    setLabel->setText(u"%1 already set"_s.arg(set));
}

}

frmLayout::frmLayout()
    : FormWindow(nullptr, Qt::Dialog | Qt::CustomizeWindowHint | Qt::WindowTitleHint | Qt::WindowCloseButtonHint)
    , ui(std::make_unique<Ui::frmLayout>())
{
    ui->setupUi(this);
    letControlsScroll(*this);
    applyLook(this);
    // Keeps the column of commands as wide as the counters, so that it does not jump when they are
    // hidden or shown.
    ui->commands->addStrut(ui->fraWF->sizeHint().width());
    ui->fraWF->hide();
    ui->cmdOwnSurvey->hide();
    setChanged(false);
    setCancelButton(ui->cmdExit);

    connect(ui->cmdRollBack, &QPushButton::clicked, this, &frmLayout::Rollback);
    connect(ui->cmdSaveAll, &QPushButton::clicked, this, &frmLayout::SaveAll);
    connect(ui->cmdExit, &QPushButton::clicked, this, &frmLayout::ExitForm);
    connect(ui->cmdSaveAs, &QPushButton::clicked, this, &frmLayout::SaveNewSiteSurvey);
    connect(ui->cmdLoadNew, &QPushButton::clicked, this, &frmLayout::OpenNewSiteSurvey);
    connect(ui->cmdOwnSurvey, &QPushButton::clicked, this, &frmLayout::OpenOwnSiteSurvey);
    connect(new QShortcut(QKeySequence::HelpContents, this), &QShortcut::activated, [] { showHelp(HelpTopic); });
}

// Defined here, where the types behind both unique_ptrs are complete. The members go before the
// base class, so the page has left its parent by the time that deletes its children.
frmLayout::~frmLayout() = default;

void frmLayout::setPage(std::unique_ptr<ModulePage> page)
{
    // Deletes the page before, which also takes it out of the layout.
    m_page = std::move(page);
    ui->pagePlace->addWidget(m_page.get());
    m_page->show();
    connect(m_page.get(), &ModulePage::edited, this, [this] { setChanged(true); });
    connect(m_page.get(), &ModulePage::status, this, &frmLayout::setStatus);

    // A new page has not hidden anything yet.
    ui->centralwidget->layout()->activate();
    centralWidget()->updateGeometry();
    // The hint is taken after the layout has been activated, and becomes both the limit and the
    // present size.
    setMaximumSize(sizeHint());
    resize(maximumSize());
    if (isVisible())
        placeOnScreen(*this, {pos(), size()});
}

void frmLayout::setChanged(bool changed)
{
    // A button that is disabled with the focus would pass it on to Exit or to the lists of the page.
    const auto *pressed = qobject_cast<QPushButton *>(focusWidget());
    // Has to run before the buttons change, since isChanged() reads one of them. In the
    // constructor there is no page yet.
    if (m_page && pressed && !m_page->isAncestorOf(pressed) && changed != isChanged())
        m_page->focusPageButton();
    ui->cmdRollBack->setEnabled(changed);
    ui->cmdSaveAll->setEnabled(changed);
    ui->cmdSaveAs->setEnabled(!changed);
    ui->cmdLoadNew->setEnabled(!changed);
    ui->cmdOwnSurvey->setEnabled(!changed);
}

// Call this after setChanged, which sets the same button. With true, isChanged() also answers
// true, while Save as and Open stay as they were.
void frmLayout::offerSave(bool needed)
{
    ui->cmdSaveAll->setEnabled(needed);
}

void frmLayout::offerOwnSurvey(bool needed)
{
    // Only the visibility; whether the button can be pressed is up to setChanged.
    ui->cmdOwnSurvey->setVisible(needed);
}

bool frmLayout::isChanged() const
{
    return ui->cmdSaveAll->isEnabled();
}

void frmLayout::setStatus(const QString &text)
{
    ui->stbInformation->showMessage(text);
}

void frmLayout::showWiredFor(const std::optional<WiredFor> &counts)
{
    ui->fraWF->setVisible(counts.has_value());
    if (!counts)
        return;
    showCounter(ui->lbWFAnalogIni, ui->lbWFAnalog, counts->toFit.analog, counts->set.analog);
    showCounter(ui->lbWFDigitalIni, ui->lbWFDigital, counts->toFit.digital, counts->set.digital);
}

void frmLayout::closeEvent(QCloseEvent *event)
{
    // A close() from the program is not spontaneous and goes through, as does the end of the
    // session. The user's own closing is turned into ExitForm.
    if (!event->spontaneous() || qApp->isSavingSession())
        return FormWindow::closeEvent(event);
    event->ignore();
    Q_EMIT ExitForm();
}
