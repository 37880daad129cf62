#include "app/terminal/frmcancelsend.h"

#include "platform/boxes/boxes.h"
#include "platform/error/error.h"
#include "platform/text/text.h"
#include "ui_frmcancelsend.h"

#include <QFontDatabase>
#include <QShortcut>

using namespace Qt::StringLiterals;

namespace {

constexpr int ProgressHelp = 47;
const QString progressPlacement = u"CancelSend"_s;

}

// As the terminal's dialog it stays above the terminal, yet not above the questions that a run asks.
frmCancelSend::frmCancelSend(QWidget *terminal)
    : FormWindow(terminal, Qt::Dialog | Qt::CustomizeWindowHint | Qt::WindowTitleHint)
    , ui(std::make_unique<Ui::frmCancelSend>())
{
    ui->setupUi(this);
    setAttribute(Qt::WA_ShowWithoutActivating);
    layout()->setSizeConstraint(QLayout::SetFixedSize);
    ui->lbLD117Generate->hide();
    ui->plBuffer->hide();
    ui->txtBuffer->setFont(QFontDatabase::systemFont(QFontDatabase::FixedFont));

    m_bufferRefresh.setSingleShot(true);
    m_bufferRefresh.setInterval(100);
    connect(&m_bufferRefresh, &QTimer::timeout, this, &frmCancelSend::refreshBuffer);

    const auto help = [] { showHelp(ProgressHelp); };
    connect(ui->cmdSendCR, &QPushButton::clicked, this, &frmCancelSend::returnRequested);
    connect(ui->Command1, &QPushButton::clicked, this, &frmCancelSend::cancelRequested);
    connect(ui->cmdHelp, &QPushButton::clicked, this, help);
    new QShortcut(QKeySequence::HelpContents, this, this, help);
    new QShortcut(Qt::CTRL | Qt::Key_B, this, this, [this] { toggleBuffer(); });
    setDefaultButton(ui->cmdSendCR);
    ui->cmdSendCR->setFocus();
}

frmCancelSend::~frmCancelSend() = default;

void frmCancelSend::opened()
{
    adjustSize();
    mDfltCancelSendPos = RestoreWindowPosition(*this, progressPlacement);
}

bool frmCancelSend::queryUnload(CloseReason reason)
{
    if (reason != CloseReason::Code)
        return false;
    try {
        SaveWindowPosition(*this, progressPlacement, false);
    } catch (const Error &) {
        // It opens in the middle of the screen again, which is not worth a message.
    }
    return true;
}

void frmCancelSend::setWaitingText(const QString &text)
{
    ui->Label1->setText(text);
}

void frmCancelSend::startCount(int commandCount)
{
    ui->Progress->setRange(0, commandCount + 1);
    showCommandNumber(0);
}

void frmCancelSend::showCommandNumber(int number)
{
    ui->Label2->clear();
    ui->Progress->setValue(number);
    ui->lbTaskNo->setText(u"Command sent #%1 / %2"_s.arg(number).arg(ui->Progress->maximum() - 1));
}

void frmCancelSend::showTrouble(const QString &text)
{
    if (isVisible())
        ui->Label2->setText(text);
}

void frmCancelSend::showBuffer(const QByteArray &text)
{
    m_buffer = text;
    if (ui->plBuffer->isVisible() && !m_bufferRefresh.isActive())
        m_bufferRefresh.start();
}

void frmCancelSend::takeDefaultPlace()
{
    ui->plBuffer->hide(); // the size follows from what is shown
    ApplyWindowPosition(*this, mDfltCancelSendPos);
}

void frmCancelSend::refreshBuffer()
{
    ui->txtBuffer->setPlainText(fromAnsi(m_buffer));
    ui->txtBuffer->moveCursor(QTextCursor::End);
}

void frmCancelSend::toggleBuffer()
{
    ui->plBuffer->setVisible(ui->plBuffer->isHidden());
    refreshBuffer();
}

void frmCancelSend::mouseDoubleClickEvent(QMouseEvent *)
{
    toggleBuffer();
}
