#include "app/connections/frmproperty.h"

#include "app/connections/extraction.h"
#include "app/refdata/showfailure.h"
#include "app/terminal/connectionsettings.h"
#include "app/terminal/frmmodemdetails.h"
#include "platform/text/text.h"

#include <QKeyEvent>
#include <QScopeGuard>

using namespace Qt::StringLiterals;
using namespace ConnType;

namespace {

bool isNetwork(int kind)
{
    return kind >= Telnet;
}

/// 0: the user has no port to choose.
int usualPort(int kind)
{
    return kind == Telnet ? 23 : kind == Ssh ? 22 : 0;
}

/// Leaves caret and selection alone where nothing changes.
void showText(QLineEdit *box, const QString &text)
{
    if (box->text() != text)
        box->setText(text);
}

/// Without a number or host a connection points nowhere else.
bool pointsElsewhere(const tConnection &wanted, const tConnection &open)
{
    const int kind = open.lgConnType;
    if (isNetwork(kind) && (wanted.lgConnType != kind || (usualPort(kind) != 0 && wanted.lgPort != open.lgPort)))
        return true;
    const QString address = trimBlanks(wanted.sPhoneOrHost);
    const QString openAddress = trimBlanks(open.sPhoneOrHost);
    return kind != Direct && wanted.lgConnType != Direct && !address.isEmpty() && !openAddress.isEmpty()
        && address.compare(openAddress, Qt::CaseInsensitive) != 0;
}

bool asksForFile(const QEvent *event)
{
    if (event->type() == QEvent::MouseButtonRelease)
        return static_cast<const QMouseEvent *>(event)->button() == Qt::LeftButton;
    if (event->type() != QEvent::KeyPress)
        return false;
    const int key = static_cast<const QKeyEvent *>(event)->key();
    return key == Qt::Key_Return || key == Qt::Key_Enter;
}

}

frmProperty::frmProperty(Program &program)
    : FormWindow(nullptr, Qt::Window | FixedWindowHints | Qt::WindowMinimizeButtonHint)
    , m_program(program)
    , m_connection(program.line.glbConnection)
{
    setupUi(this);
    layout()->setSizeConstraint(QLayout::SetFixedSize);
    m_statusLine = addStatusLine(*this);
    setDefaultButton(cmdOk);
    setCancelButton(cmdCancel);
    cbEmulation->addItems(emulationNames());
    limitPortBox(txtTelnetPort);
    retrieved_file_name->installEventFilter(this);

    for (QRadioButton *option : {optCommType_0, optCommType_1, optCommType_2, optCommType_3, optCommType_4})
        optCommType.addButton(option, static_cast<int>(optCommType.buttons().size()));
    for (QWidget *ofOneKind : QList<QWidget *>{phone_no, cmdConfigPort, txtHostName, txtTelnetPort})
        keepRoom(ofOneKind); // the options must not move under the pointer
    connectFields();
    connectCommands();
}

void frmProperty::connectFields()
{
    const std::pair<QLineEdit *, QString *> texts[] = {{txtUserID, &m_connection.sUserID},
        {txtPass, &m_connection.sPassword}, {phone_no, &m_connection.sPhoneOrHost},
        {txtHostName, &m_connection.sPhoneOrHost}};
    for (const auto &[box, field] : texts)
        connect(box, &QLineEdit::textChanged, this, [target = field](const QString &text) { *target = text; });
    connect(txtTelnetPort, &QLineEdit::textChanged, this,
        [this](const QString &text) { m_connection.lgPort = portNumberOf(text); });
    connect(
        cbEmulation, &QComboBox::currentIndexChanged, this, [this](int place) { m_connection.lgEmulation = place; });
    connect(&optCommType, &QButtonGroup::idClicked, this, &frmProperty::chooseKind);

    connect(qApp, &QApplication::focusChanged, this, [this](const QWidget *old, const QWidget *now) {
        if (now == retrieved_file_name)
            m_statusLine->setText(u"Press <enter> to select a LOG File"_s);
        else if (now && now != this && now->window() == this && now->statusTip().isEmpty() && old != txtUserID)
            m_statusLine->clear();
    });
}

void frmProperty::connectCommands()
{
    connect(cmdOk, &QPushButton::clicked, this, &frmProperty::openTerminal);
    connect(cmdCancel, &QPushButton::clicked, this, [this] { unload(); });
    connect(cmdAddBook, &QPushButton::clicked, this, [this] { browseAddressBook(this); });
    connect(cmdConfigPort, &QPushButton::clicked, this, [this] { showPortSettings(*mPort, m_program.line, true); });
    connect(mnuTerminal, &QAction::triggered, cmdOk, &QPushButton::click);
    connect(mnuSaveAs, &QAction::triggered, this, [this] { loadAddressBook(frmAddress_book::SaveAs)->showModal(); });
    connect(mnuAddressBook, &QAction::triggered, cmdAddBook, &QPushButton::click);
    connect(mnuModemCommands, &QAction::triggered, this, [this] { showModemCommands(m_program.line.glbModem, this); });
    connect(mnuExit, &QAction::triggered, cmdCancel, &QPushButton::click);
}

void frmProperty::opened()
{
    LoadPropertySettings(m_program.line);
    mPort = createPortSettings(m_program.line);
    showConnection();
}

frmTerminal &frmProperty::terminal()
{
    if (m_terminal.get())
        return *m_terminal.get();

    frmTerminal *window = m_terminal.load(m_program);
    connect(window, &FormWindow::unloaded, this, [this] { unload(); });
    connect(window, &frmTerminal::propertiesRequested, this, [this] {
        rememberLine();
        comeForward();
    });
    connect(window, &frmTerminal::addressBookRequested, this, [this, window] {
        rememberLine();
        browseAddressBook(window);
    });
    connect(
        window, &frmTerminal::dataExtractionRequested, this, [this, window] { runDataExtraction(m_program, *window); });
    connect(
        window, &frmTerminal::ld22ExtractionRequested, this, [this, window] { runLd22Extraction(m_program, *window); });
    connect(window, &frmTerminal::shortcutRequested, this,
        [this, window](frmTerminal::Shortcut shortcut) { runTestShortcut(m_program, *window, shortcut); });
    connect(&window->capture(), &Capture::logChanged, this,
        [this] { retrieved_file_name->setText(m_program.line.glbLogFileName); });
    return *window;
}

void frmProperty::comeForward()
{
    show();
    activateIfOpen(this);
    showConnection();
}

bool frmProperty::event(QEvent *event)
{
    if (event->type() == QEvent::WindowActivate && m_connection.lgConnType == m_kind)
        showConnection();
    return FormWindow::event(event);
}

bool frmProperty::eventFilter(QObject *watched, QEvent *event)
{
    if (watched != retrieved_file_name || !asksForFile(event))
        return FormWindow::eventFilter(watched, event);
    terminal().capture().openAnotherLog();
    return true;
}

void frmProperty::rememberLine()
{
    m_lineInUse = m_connection;
    m_portInUse = m_program.line.glbSerial.iCommPort;
}

/// Others change the connection while this window is hidden: the address book, and the scripts that ask for a log-in.
void frmProperty::showConnection()
{
    if (m_connection.lgConnType != m_kind && !selectKind(m_connection.lgConnType))
        m_connection = m_lineInUse;
    const tConnection connection = m_connection;
    m_connection.lgPort = connection.lgPort != 0 ? connection.lgPort : usualPort(m_kind);
    showText(txtTelnetPort, QString::number(m_connection.lgPort));
    showText(txtUserID, connection.sUserID);
    showText(txtPass, connection.sPassword);
    if (m_kind != Direct)
        showText(m_kind == Modem ? phone_no : txtHostName, connection.sPhoneOrHost);
    const bool isListed = connection.lgEmulation >= 0 && connection.lgEmulation < cbEmulation->count();
    m_connection.lgEmulation = isListed ? connection.lgEmulation : 0;
    cbEmulation->setCurrentIndex(m_connection.lgEmulation);
}

/// The user's choice starts with the usual port and emulation, and with the number or host that now shows.
void frmProperty::chooseKind(int kind)
{
    if (kind == m_kind || !selectKind(kind))
        return;
    cbEmulation->setCurrentIndex(0);
    if (usualPort(kind) != 0)
        txtTelnetPort->setText(QString::number(usualPort(kind)));
    if (kind != Direct)
        m_connection.sPhoneOrHost = (kind == Modem ? phone_no : txtHostName)->text();
}

/// False: the user keeps the open line, and with it its kind.
bool frmProperty::selectKind(int kind)
{
    const bool isAccepted = closeLineOfOtherKind(kind);
    if (isAccepted)
        m_kind = kind;
    m_connection.lgConnType = m_kind;
    m_program.line.glbUseTelnet = m_kind == Telnet || m_kind == Rlogin;
    m_program.line.glbUseSsh = m_kind == Ssh;

    optCommType.button(m_kind)->setChecked(true);
    phone_no->setVisible(m_kind == Modem);
    cmdConfigPort->setVisible(!isNetwork(m_kind));
    txtHostName->setVisible(isNetwork(m_kind));
    lbTelnetPort->setVisible(usualPort(m_kind) != 0);
    txtTelnetPort->setVisible(usualPort(m_kind) != 0);
    return isAccepted;
}

bool frmProperty::closeLineOfOtherKind(int kind)
{
    if (!m_terminal.get())
        return true;
    Transports &lines = terminal().lines();
    const bool leavesPort = lines.serial().state() == Line::Open && isNetwork(kind);
    const bool leavesLink = (lines.telnet().state() == Line::Open && kind != Telnet && kind != Rlogin)
        || (lines.ssh().state() != Line::Closed && kind != Ssh);
    return (!leavesPort && !leavesLink) || closeOpenLine();
}

/// False: the user keeps the open line, and with it its connection.
bool frmProperty::closeLineToOtherSwitch()
{
    if (!m_terminal.get())
        return true;
    Transports &lines = terminal().lines();
    int &port = m_program.line.glbSerial.iCommPort;
    const bool hasPort = lines.serial().state() == Line::Open;
    const bool isOpen = hasPort || lines.telnet().state() == Line::Open || lines.ssh().state() != Line::Closed;
    const bool leadsElsewhere = pointsElsewhere(m_connection, m_lineInUse) || (hasPort && port != m_portInUse);
    if (isOpen && !leadsElsewhere && isNetwork(m_kind)) // with the box emptied, any later host would pass for this one
        m_connection.sPhoneOrHost = m_lineInUse.sPhoneOrHost;
    if (!isOpen || !leadsElsewhere || closeOpenLine())
        return true;
    m_connection = m_lineInUse;
    port = m_portInUse;
    showConnection();
    return false;
}

bool frmProperty::closeOpenLine()
{
    const Box question{u"You have already a connection opened\rAre you sure you want to close it for a new one"_s,
        Icon::Exclamation, Buttons::OkCancel};
    if (dialogs().ask(question) != Answer::Ok)
        return false;
    Transports &lines = terminal().lines();
    if (lines.serial().state() == Line::Open) {
        lines.CloseLine();
        terminal().clearDisplay();
    }
    lines.closeLinks();
    return true;
}

void frmProperty::openTerminal()
{
    showConnection(); // an empty port box stands for the usual port
    if (!closeLineToOtherSwitch())
        return;
    const bool isLinked = m_terminal.get()
        && (terminal().lines().telnet().state() != Line::Closed || terminal().lines().ssh().state() != Line::Closed);
    if (isNetwork(m_kind) && !isLinked && trimBlanks(m_connection.sPhoneOrHost).isEmpty()) {
        dialogs().ask({.text = u"Please, enter the HostName"_s, .icon = Icon::Exclamation});
        txtHostName->setFocus();
        return;
    }

    const QPointer<frmProperty> self(this);
    const bool isOpen = openConnection();
    if (!self || !m_terminal.get())
        return;
    if (isOpen) {
        terminal().show();
        hide();
        activateIfOpen(&terminal());
    } else if (isNetwork(m_kind)) {
        txtHostName->setFocus();
    }
}

bool frmProperty::openConnection()
{
    const auto restore =
        qScopeGuard([self = QPointer(this), text = m_statusLine->text(), focus = QPointer(focusWidget())] {
            if (!self)
                return;
            self->setConnecting(false);
            if (focus)
                focus->setFocus();
            self->m_statusLine->setText(text);
        });
    setConnecting(true);
    if (m_program.line.glbUseTelnet)
        m_statusLine->setText(u"Please, Wait for connection established (Time Out after 20 sec.)"_s);
    const Pointer hourglass;
    try {
        return terminal().openConnection();
    } catch (const Error &failure) {
        dialogs().ask({.text = u"An error has occured. Number: %1, description: %2"_s.arg(
                           QString::number(failure.number), failure.description),
            .icon = Icon::Critical});
        return false;
    }
}

/// Meanwhile the user can only give up.
void frmProperty::setConnecting(bool on)
{
    setFocus(); // or Cancel would have it, and take the next Enter
    mnuFile->setEnabled(!on);
    for (QWidget *control : centralWidget()->findChildren<QWidget *>(Qt::FindDirectChildrenOnly))
        control->setEnabled(!on || control == cmdCancel);
}

void frmProperty::browseAddressBook(QWidget *insteadOf)
{
    if (!IsAddressBookAvailable(m_program.settings.glbDefaultPaths[DefaultPath::AddressBook]))
        return;
    loadAddressBook(frmAddress_book::Browse)->show();
    insteadOf->hide();
}

frmAddress_book *frmProperty::loadAddressBook(frmAddress_book::Mode mode)
{
    frmAddress_book *window = m_addressBook.load(m_program, mode, mode == frmAddress_book::SaveAs ? this : nullptr);
    connect(window, &FormWindow::unloaded, this, &frmProperty::comeForward);
    return window;
}

bool frmProperty::queryUnload(CloseReason reason)
{
    if (!m_terminal.unload(reason))
        return false;
    showFailure([&] { saveSerialSettings(m_program.line.glbSerial); });
    ClearConnectionRecord(m_connection);
    mPort.reset();
    return true;
}
