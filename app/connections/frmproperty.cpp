/*
 * Keeps an edited copy of the connection, m_choice, apart from the program's line that the
 * terminal works with. The boxes write into the copy as they change, and showConnection brings the
 * copy back into the boxes. OK compares the copy with the open line, asks before that is closed,
 * hands the copy over by useChoice and lets the terminal connect. Going back to an open line
 * replaces the copy with the line in use. The kind in the copy may differ from m_kind, the one on
 * show, until showConnection has settled it.
 */
#include "app/connections/frmproperty.h"

#include "app/common/showfailure.h"
#include "app/connections/extraction.h"
#include "app/terminal/connectionsettings.h"
#include "app/terminal/frmmodemdetails.h"
#include "platform/boxes/help.h"
#include "platform/text/text.h"

#include <QKeyEvent>
#include <QScopeGuard>

using namespace Qt::StringLiterals;
using namespace ConnType;

namespace {

// Depends on the order of the kinds: Telnet and those numbered after it go over the network, those
// before it use the serial port.
bool isNetwork(int kind)
{
    return kind >= Telnet;
}

/// Leaves caret and selection alone where nothing changes.
void showText(QLineEdit *box, const QString &text)
{
    if (box->text() != text)
        box->setText(text);
}

/// Without a number or host a connection points nowhere else.
bool pointsElsewhere(const LineChoice &wanted, const LineChoice &open)
{
    const int kind = open.connection.lgConnType;
    const int wantedKind = wanted.connection.lgConnType;
    const QString address = trimBlanks(wanted.connection.sPhoneOrHost);
    const QString openAddress = trimBlanks(open.connection.sPhoneOrHost);
    // Only two given addresses can differ, and blanks around them and case do not count: " PBX1 "
    // and "pbx1" are the same host.
    const bool isOtherAddress = wantedKind != Direct && !address.isEmpty() && !openAddress.isEmpty()
        && address.compare(openAddress, Qt::CaseInsensitive) != 0;
    // Direct and Modem share the serial port, so a change between these two alone does not lead
    // elsewhere; another port does.
    if (!isNetwork(kind))
        return isOtherAddress || wanted.serial.iCommPort != open.serial.iCommPort;
    return isOtherAddress || wantedKind != kind
        || (usualPort(kind) != 0 && wanted.connection.lgPort != open.connection.lgPort);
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
{
    setupUi(this);
    layout()->setSizeConstraint(QLayout::SetFixedSize);
    m_statusLine = addStatusLine(*this);
    setDefaultButton(cmdOk);
    setCancelButton(cmdCancel);
    openHelpByF1(this, u"connections"_s);
    cbEmulation->addItems(emulationNames());
    limitPortBox(txtTelnetPort);
    retrieved_file_name->installEventFilter(this);

    // The size is read before the button is added, so the ids run from 0 to 4. They must equal the
    // connection kinds, because showKind looks the button up by kind and chooseKind gets the id as
    // a kind.
    for (QRadioButton *option : {optCommType_0, optCommType_1, optCommType_2, optCommType_3, optCommType_4})
        optCommType.addButton(option, static_cast<int>(optCommType.buttons().size()));
    for (QWidget *ofOneKind : QList<QWidget *>{phone_no, cmdConfigPort, txtHostName, txtTelnetPort})
        keepRoom(ofOneKind); // the options must not move under the pointer
    connectFields();
    connectCommands();
}

void frmProperty::connectFields()
{
    // The targets lie inside m_choice, which is assigned to but never replaced, so the pointers
    // stay valid. Both phone_no and txtHostName write to sPhoneOrHost: whichever changed last
    // wins, even if it is hidden.
    const std::pair<QLineEdit *, QString *> texts[] = {{txtUserID, &m_connection.sUserID},
        {txtPass, &m_connection.sPassword}, {phone_no, &m_connection.sPhoneOrHost},
        {txtHostName, &m_connection.sPhoneOrHost}};
    for (const auto &[box, field] : texts)
        connect(box, &QLineEdit::textChanged, this, [target = field](const QString &text) { *target = text; });
    connect(txtTelnetPort, &QLineEdit::textChanged, this,
        [this](const QString &text) { m_connection.lgPort = portNumberOf(text); });
    connect(
        cbEmulation, &QComboBox::currentIndexChanged, this, [this](int place) { m_connection.lgEmulation = place; });
    // idClicked comes from clicks only, not from setChecked, so showKind can set an option without
    // starting chooseKind again.
    connect(&optCommType, &QButtonGroup::idClicked, this, &frmProperty::chooseKind);

    // The hint stays when the focus leaves the application, when it comes from txtUserID, and when
    // the new control has a status tip of its own.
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
    connect(cmdCancel, &QPushButton::clicked, this, &frmProperty::cancel);
    connect(cmdAddBook, &QPushButton::clicked, this, [this] { browseAddressBook(this); });
    connect(cmdConfigPort, &QPushButton::clicked, this, [this] { showPortSettings(*mPort, m_choice); });
    // The menu goes through the button, so it does nothing while the button is disabled.
    connect(mnuTerminal, &QAction::triggered, cmdOk, &QPushButton::click);
    connect(
        mnuSaveAs, &QAction::triggered, this, [this] { loadAddressBook(frmAddress_book::SaveAs, this)->showModal(); });
    connect(mnuAddressBook, &QAction::triggered, cmdAddBook, &QPushButton::click);
    connect(mnuModemCommands, &QAction::triggered, this, [this] { showModemCommands(m_program.line.glbModem, this); });
    connect(mnuExit, &QAction::triggered, this, [this] { unload(); });
}

void frmProperty::opened()
{
    // The order matters: the settings must be in the program's line before it is copied, and the
    // port settings are made from that copy.
    LoadPropertySettings(m_program.line);
    m_choice = lineInUse();
    mPort = createPortSettings(m_choice, true);
    showConnection();
}

// Loads the terminal on the first call and connects its signals just that once. Code that must not
// bring one into being asks m_terminal.get() first, as hasOpenLine and closeLineOfOtherKind do.
frmTerminal &frmProperty::terminal()
{
    if (m_terminal.get())
        return *m_terminal.get();

    frmTerminal *window = m_terminal.load(m_program);
    connect(window, &FormWindow::unloaded, this, [this] { unload(); });
    connect(window, &frmTerminal::propertiesRequested, this, [this] {
        m_choice = lineInUse();
        comeForward();
    });
    // The terminal is passed as the opener, so leaving the book without a choice leads back to it
    // while its line is open.
    connect(window, &frmTerminal::addressBookRequested, this, [this, window] {
        m_choice = lineInUse();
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
    // With differing kinds showConnection may put up a question, and closing that can activate
    // this window again. Such a change is left to the explicit call in comeForward.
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

void frmProperty::showTerminal()
{
    mPort->closeWindow(); // what is confirmed there now would be for no line
    terminal().show();
    hide();
    activateIfOpen(&terminal());
}

/// The scripts have added to it what they had to ask for.
LineChoice frmProperty::lineInUse() const
{
    const ConnectionState &line = m_program.line;
    return {line.glbConnection, line.glbSerial, line.glbForce7Bits};
}

bool frmProperty::hasOpenLine() const
{
    if (!m_terminal.get())
        return false;
    Transports &lines = m_terminal.get()->lines();
    // SSH counts as soon as it is not Closed, the other two only once they are Open.
    return lines.serial().state() == Line::Open || lines.telnet().state() == Line::Open
        || lines.ssh().state() != Line::Closed;
}

/// From here on the terminal works with what this window shows.
void frmProperty::useChoice()
{
    ConnectionState &line = m_program.line;
    line.glbConnection = m_connection;
    line.glbSerial = m_choice.serial;
    line.glbForce7Bits = m_choice.force7Bits;
    // Rlogin runs over the telnet transport. For the serial kinds both flags are false. The flags
    // come from m_kind, so showConnection or showKind must have brought it into line with the
    // copy.
    line.glbUseTelnet = m_kind == Telnet || m_kind == Rlogin;
    line.glbUseSsh = m_kind == Ssh;
}

void frmProperty::cancel()
{
    // Only setConnecting disables cmdOk, so its state tells whether an attempt is running. Cancel
    // then unloads the window instead of going back to a line.
    const bool isConnecting = !cmdOk->isEnabled();
    if (isConnecting || !returnToOpenLine())
        unload();
}

/// False: there is none.
bool frmProperty::returnToOpenLine()
{
    if (!hasOpenLine())
        return false;
    m_choice = lineInUse();
    showTerminal();
    return true;
}

void frmProperty::showConnection()
{
    // The copy may just have been replaced by one of another kind. If the user keeps the open
    // line, the new choice is dropped for the line in use.
    if (m_connection.lgConnType != m_kind && !closeLineOfOtherKind(m_connection.lgConnType))
        m_choice = lineInUse();
    showKind(m_connection.lgConnType);
    // Filling the boxes sets off the handlers that write into m_connection, so the values are read
    // from a copy.
    const tConnection connection = m_connection;
    // The field is set by itself because showText sends no signal when the box already has this
    // text; a port of 0 would then stay in the record.
    m_connection.lgPort = connection.lgPort != 0 ? connection.lgPort : usualPort(m_kind);
    showText(txtTelnetPort, QString::number(m_connection.lgPort));
    showText(txtUserID, connection.sUserID);
    showText(txtPass, connection.sPassword);
    if (m_kind != Direct)
        showText(m_kind == Modem ? phone_no : txtHostName, connection.sPhoneOrHost);
    // A stored emulation outside the list falls back to the first one. The field is set before the
    // box for the same reason as the port.
    const bool isListed = connection.lgEmulation >= 0 && connection.lgEmulation < cbEmulation->count();
    m_connection.lgEmulation = isListed ? connection.lgEmulation : 0;
    cbEmulation->setCurrentIndex(m_connection.lgEmulation);
}

/// The user's choice starts with the usual port and emulation, and with the number or host that now shows.
void frmProperty::chooseKind(int kind)
{
    if (kind == m_kind)
        return;
    // The click has already moved the option, so a refusal must set the old one again.
    if (!closeLineOfOtherKind(kind))
        return showKind(m_kind);
    showKind(kind);
    cbEmulation->setCurrentIndex(0);
    if (usualPort(kind) != 0)
        txtTelnetPort->setText(QString::number(usualPort(kind)));
    // Each box keeps its text while hidden, and changing the kind does not alter it, so no handler
    // runs. Going from Modem with "555" to Telnet with "pbx" in the host box must put "pbx" into
    // the record here.
    if (kind != Direct)
        m_connection.sPhoneOrHost = (kind == Modem ? phone_no : txtHostName)->text();
}

// The one place that sets m_kind, together with the record's kind. The kind must be an id of
// optCommType, or there is no button to check.
void frmProperty::showKind(int kind)
{
    m_connection.lgConnType = m_kind = kind;
    optCommType.button(kind)->setChecked(true);
    phone_no->setVisible(kind == Modem);
    cmdConfigPort->setVisible(!isNetwork(kind));
    txtHostName->setVisible(isNetwork(kind));
    lbTelnetPort->setVisible(usualPort(kind) != 0);
    txtTelnetPort->setVisible(usualPort(kind) != 0);
}

/// False: the user keeps the open line.
bool frmProperty::closeLineOfOtherKind(int kind)
{
    if (!m_terminal.get())
        return true;
    Transports &lines = terminal().lines();
    // A serial line survives a change between Direct and Modem, a telnet one between Telnet and
    // Rlogin. The latter is still asked about on OK, where pointsElsewhere compares the kinds.
    const bool leavesPort = lines.serial().state() == Line::Open && isNetwork(kind);
    const bool leavesLink = (lines.telnet().state() == Line::Open && kind != Telnet && kind != Rlogin)
        || (lines.ssh().state() != Line::Closed && kind != Ssh);
    return (!leavesPort && !leavesLink) || closeOpenLine();
}

bool frmProperty::closeOpenLine()
{
    const Box question{u"You have already a connection opened\rAre you sure you want to close it for a new one"_s,
        Icon::Exclamation, Buttons::OkCancel};
    // A refusal returns before anything is closed, so callers can go on with the old line.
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
    // Both must be taken before useChoice overwrites the program's line and before closeOpenLine
    // ends the connection.
    const LineChoice inUse = lineInUse();
    const bool hasLine = hasOpenLine();
    const bool leadsElsewhere = hasLine && pointsElsewhere(m_choice, inUse);
    // Example: a modem line to "555" is open and the user takes Direct on the same port. Nothing
    // leads elsewhere, so "555" is kept in the record, and a later "777" is seen as another
    // number.
    QString &address = m_connection.sPhoneOrHost;
    // An open line keeps its number or host, or any later one would pass for it.
    if (m_kind == Direct || trimBlanks(address).isEmpty())
        address = hasLine && !leadsElsewhere ? inUse.connection.sPhoneOrHost : QString();
    // Only network kinds need an address; a modem connection may go on without a number.
    if (isNetwork(m_kind) && trimBlanks(address).isEmpty()) {
        dialogs().ask({.text = u"Please, enter the HostName"_s, .icon = Icon::Exclamation});
        txtHostName->setFocus();
        return;
    }
    if (leadsElsewhere && !closeOpenLine()) {
        m_choice = inUse;
        return showConnection();
    }

    useChoice();
    // Cancel works during the attempt and unloads this window, so neither it nor the terminal need
    // exist afterwards. The pointer is tested first, since m_terminal is a member.
    const QPointer<frmProperty> self(this);
    const bool isOpen = openConnection();
    if (!self || !m_terminal.get())
        return;
    if (isOpen) {
        showTerminal();
    } else if (isNetwork(m_kind)) {
        txtHostName->setFocus();
    } else if (hasLine) {
        // A failed serial attempt brings back the values of the line that was open before; a
        // failed network attempt keeps what was typed, for correction.
        m_choice = inUse;
        showConnection();
    }
}

bool frmProperty::openConnection()
{
    // Text and focus are noted before setConnecting moves the focus, and are put back on every way
    // out, errors included. The controls come first, as a disabled one takes no focus, and the
    // text last, as a change of focus may clear it.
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
    // Disabling a parent disables its children, so cmdCancel has to be a direct child of the
    // central widget to stay usable.
    for (QWidget *control : centralWidget()->findChildren<QWidget *>(Qt::FindDirectChildrenOnly))
        control->setEnabled(!on || control == cmdCancel);
}

void frmProperty::browseAddressBook(QWidget *insteadOf)
{
    if (!IsAddressBookAvailable(m_program.settings.glbDefaultPaths[DefaultPath::AddressBook]))
        return;
    loadAddressBook(frmAddress_book::Browse, insteadOf)->show();
    insteadOf->hide();
}

frmAddress_book *frmProperty::loadAddressBook(frmAddress_book::Mode mode, QWidget *opener)
{
    frmAddress_book *window =
        m_addressBook.load(m_program, m_choice, mode, mode == frmAddress_book::SaveAs ? this : nullptr);
    // The choice belongs to the address book, so it is copied while that window still exists. A
    // chosen entry leads to this window, not straight to the terminal, as it is opened only by OK.
    connect(window, &FormWindow::unloaded, this, [this, window, opener] {
        if (const LineChoice *chosen = window->chosenLine()) {
            m_choice = *chosen;
        } else if (opener != this && returnToOpenLine()) {
            return;
        }
        comeForward();
    });
    return window;
}

bool frmProperty::queryUnload(CloseReason reason)
{
    // The terminal may refuse to close, and then nothing here has changed yet.
    if (!m_terminal.unload(reason))
        return false;
    // Brings the serial settings on show into the program's line, from which they are saved. It
    // also fills the connection record, so clearing that must come after it.
    useChoice();
    showFailure([&] { saveSerialSettings(m_program.line.glbSerial); });
    ClearConnectionRecord(m_program.line.glbConnection);
    mPort.reset();
    return true;
}
