#include "app/connections/frmaddress_book.h"

#include "app/terminal/connectionsettings.h"
#include "platform/boxes/boxes.h"
#include "platform/boxes/help.h"
#include "platform/settings/settings.h"
#include "platform/text/text.h"

#include <algorithm>
#include <QAbstractItemView>
#include <QDir>

using namespace Qt::StringLiterals;
using namespace ConnType;

namespace {

const QString problem = u"Zarvello has encountered a problem while\r"_s;

QString emulationText(int emulation)
{
    static const QStringList names = {u"Auto"_s, u"TTY"_s, u"VT52"_s, u"VT100"_s, u"VT220-7 Bits"_s, u"VT220-8 Bits"_s,
        u"VT320-7 Bits"_s, u"VT320-8 Bits"_s};
    return names.value(emulation, names.first());
}

QString serialText(const tSerialSettings &serial)
{
    static const QStringList flows = {u"Flow: None, "_s, u"Flow: Xon/Xoff, "_s, u"Flow: Rts, "_s, u"Flow: Xon/RTS, "_s};
    return u"COM%1 : %2, %3, %4, %5\n%6Echo: %7"_s.arg(numberText(serial.iCommPort), numberText(serial.lgBauds),
        numberText(serial.iDatabits), serial.sParity, numberText(serial.dStopbit), flows.value(serial.lgHandshaking),
        serial.lgEcho == 0 ? u"on"_s : u"off"_s);
}

void tell(const QString &text, Icon icon = Icon::Information)
{
    dialogs().ask({.text = text, .icon = icon});
}

bool confirms(const QString &question)
{
    return dialogs().ask({question, Icon::Question, Buttons::YesNo}) == Answer::Yes;
}

bool acceptsFirstRloginEntry()
{
    return dialogs().ask({u"WARNING: Having Rlogin entries in the Address book implies that\r"
                          "it will no longer be possible to use it with Zarvello 6.6 and older\r\r"
                          "Do you wish to create an Rlogin entry to use with Zarvello 7.0"_s,
               Icon::Question, Buttons::OkCancel})
        == Answer::Ok;
}

}

frmAddress_book::frmAddress_book(Program &program, const LineChoice &current, Mode mode, QWidget *owner)
    : FormWindow(owner, (owner ? Qt::Dialog : Qt::Window) | FixedWindowHints)
    , m_program(program)
    , m_mode(mode)
    , m_choice(current)
    , m_ownSerial(current.serial)
{
    setupUi(this);
    for (QRadioButton *option : {optType_0, optType_1, optType_2, optType_3, optType_4})
        optType.addButton(option, static_cast<int>(optType.buttons().size()));
    cboSitesName->setCompleter(nullptr); // "Site" and "site" are two names
    limitPortBox(txtTelnetPortNo);
    setDefaultButton(cmd_ok);
    setCancelButton(cmd_cancel);
    openHelpByF1(this, u"addressbook"_s);
    SSPanel1->setStatusTip(u"Address Book stored in "_s + folder());
    addStatusLine(*this)->setText(u"Enter a customer Name, No. and System Password to add to / remove from List"_s);

    // Room for the kind with the most fields, so that the window keeps its size.
    showFieldsOf(Telnet);
    SSPanel1->setMinimumSize(SSPanel1->sizeHint());
    layout()->setSizeConstraint(QLayout::SetFixedSize);
    connectControls();
}

void frmAddress_book::connectControls()
{
    connect(&optType, &QButtonGroup::idClicked, this, [this](int kind) {
        if (kind == m_record.lgConnType)
            return;
        m_mode = Browse;
        m_record.lgPort = usualPort(kind);
        selectKind(false);
    });
    connect(cboSitesName, &QComboBox::editTextChanged, this, &frmAddress_book::nameChanged);
    connect(cboSitesName->view(), &QAbstractItemView::pressed, this, [this](const QModelIndex &entry) {
        if (entry.data() == name()) // chosen once more: back to what is stored
            nameChanged();
    });
    for (QLineEdit *box : {txtCust_Phone, txtServer_IP, txtTelnetPortNo, txtLoginID, txtPwd, txtServerUserID,
             txtServerPwd, txtCustomField1, txtCustomField2})
        connect(box, &QLineEdit::textChanged, this, &frmAddress_book::fieldEdited);

    connect(cmdConfigure, &QPushButton::clicked, this, [this] {
        if (mPort)
            showPortSettings(*mPort, m_choice);
    });
    connect(cmd_add, &QPushButton::clicked, this, &frmAddress_book::add);
    connect(cmd_Update, &QPushButton::clicked, this, &frmAddress_book::add);
    connect(cmd_Rename, &QPushButton::clicked, this, &frmAddress_book::rename);
    connect(cmd_remove, &QPushButton::clicked, this, &frmAddress_book::remove);
    connect(cmd_ok, &QPushButton::clicked, this, &frmAddress_book::accept);
    connect(cmd_cancel, &QPushButton::clicked, this, [this] { unload(); });
    connect(this, &FormWindow::unloaded, this, [this] { mPort.reset(); });
}

void frmAddress_book::opened()
{
    try {
        mPort = createPortSettings(m_choice, false);
        connect(mPort.get(), &clsPort::UpdatePortSettings, this, [this] {
            if (m_state == New)
                m_ownSerial = m_choice.serial;
        });
        connect(mPort.get(), &clsPort::ExitingPortSettings, this, &frmAddress_book::portSettingsClosed);
        convertOldBook();
    } catch (const Error &failure) {
        tell(failure.description, Icon::Exclamation);
    }
    optType.button(m_record.lgConnType)->setChecked(true);
    selectKind(m_mode == SaveAs);
}

QString frmAddress_book::folder() const
{
    return m_program.settings.glbDefaultPaths[DefaultPath::AddressBook];
}

QString frmAddress_book::file() const
{
    return QDir(folder()).filePath(BookmarkFileName.toString());
}

QString frmAddress_book::name() const
{
    return cboSitesName->currentText();
}

bool frmAddress_book::isListed(const QString &text) const
{
    return cboSitesName->findText(text) >= 0;
}

/// Those that the record's kind has.
QList<frmAddress_book::TextField> frmAddress_book::textFields() const
{
    const int kind = m_record.lgConnType;
    QList<TextField> texts = {{kind >= Telnet ? txtServer_IP : txtCust_Phone, &tConnection::sPhoneOrHost},
        {txtLoginID, &tConnection::sUserID}, {txtPwd, &tConnection::sPassword},
        {txtCustomField1, &tConnection::sCustom1}, {txtCustomField2, &tConnection::sCustom2}};
    if (kind == Telnet)
        texts << TextField{txtServerUserID, &tConnection::sServerUserID}
              << TextField{txtServerPwd, &tConnection::sServerPassword};
    return texts;
}

/// Once for each user.
void frmAddress_book::convertOldBook()
{
    Settings store(u"Zarvello"_s);
    const QString section = u"Bookmark"_s;
    const QString key = u"ConvertfromZV60"_s;
    const bool isDone = store.text(section, key).compare(u"True", Qt::CaseInsensitive) == 0;
    const QString &oldFile = m_program.paths.glbBookmarkPath;
    if (!isDone && QFile::exists(oldFile) && ConvertOldBookmarkFile(oldFile, file()))
        store.setText(section, key, u"True"_s);
}

void frmAddress_book::selectKind(bool keepTexts)
{
    const int kind = optType.checkedId();
    showFieldsOf(kind);
    if (!keepTexts) {
        ClearConnectionRecord(m_record);
        m_choice.serial = m_ownSerial;
    }
    m_record.lgConnType = kind;
    Fill_cboSiteName(kind);
    PopulateAddressBookScreen();
    cboSitesName->setFocus();
}

void frmAddress_book::showFieldsOf(int kind)
{
    const std::pair<QList<QWidget *>, bool> groups[] = {
        {{lbcust_phone, txtCust_Phone}, kind == Modem},
        {{lblPortModem, lbPortModem, cmdConfigure}, kind < Telnet},
        {{lbServer_ip, txtServer_IP}, kind >= Telnet},
        {{lblPortTelnet, txtTelnetPortNo}, usualPort(kind) != 0},
        {{lbServer_user, txtServerUserID, lbServer_pw, txtServerPwd}, kind == Telnet},
    };
    for (const auto &[controls, isShown] : groups)
        for (QWidget *control : controls)
            control->setVisible(isShown);
}

/// False: the file was missing or damaged, and the user has been told.
bool frmAddress_book::Fill_cboSiteName(int kind)
{
    const QSignalBlocker quiet(cboSitesName);
    cboSitesName->clear();
    cboSitesName->clearEditText();
    setState(New);
    try {
        cboSitesName->addItems(bookmarkNames(file(), kind));
        cboSitesName->setCurrentIndex(-1);
        noteBookmarkKeys(file());
        return true;
    } catch (const Error &) {
        RecoverBookmarkFile(file(), m_program.paths.glbBookmarkIniPath);
        return false;
    }
}

bool frmAddress_book::fill_detailsFromCbo(int kind, const QString &entryName)
{
    m_hasLostPasswords = false;
    try {
        const tBookmark entry = readBookmark(file(), kind, entryName);
        m_record = entry.connection;
        if (kind < Telnet)
            m_choice.serial = entry.serial;
        m_hasLostPasswords = entry.hasLostPasswords;
        return true;
    } catch (const Error &failure) {
        tell(failure.description, Icon::Critical);
        return false;
    }
}

void frmAddress_book::PopulateAddressBookScreen()
{
    for (const auto &[box, field] : textFields())
        box->setText(m_record.*field);
    txtTelnetPortNo->setText(QString::number(m_record.lgPort));
    lbEmulation->setText(emulationText(m_record.lgEmulation));
    lbPortModem->setText(serialText(m_choice.serial));
}

bool frmAddress_book::PABXSettingChanged() const
{
    const auto differs = [this](const TextField &text) { return text.box->text() != m_record.*text.field; };
    return std::ranges::any_of(textFields(), differs)
        || (usualPort(m_record.lgConnType) != 0 && txtTelnetPortNo->text() != QString::number(m_record.lgPort));
}

tBookmark frmAddress_book::typedEntry(const QString &entryName) const
{
    tBookmark entry{entryName, m_record, m_choice.serial};
    for (const auto &[box, field] : textFields())
        entry.connection.*field = box->text();
    entry.connection.lgPort = portNumberOf(txtTelnetPortNo->text());
    return entry;
}

void frmAddress_book::setState(State state)
{
    m_state = state;
    const QPushButton *shown = state == New ? cmd_add : state == Changed ? cmd_Update : cmd_remove;
    for (QPushButton *button : {cmd_add, cmd_Update, cmd_remove})
        button->setVisible(button == shown);
    cmd_Rename->setEnabled(state != New && m_mode == Browse);
}

void frmAddress_book::nameChanged()
{
    if (m_mode == SaveAs)
        return fieldEdited();
    const bool isStored = isListed(name());
    if (isStored && fill_detailsFromCbo(m_record.lgConnType, name()))
        PopulateAddressBookScreen();
    setState(isStored ? Stored : New);
    if (isStored && m_hasLostPasswords)
        tell(u"The key of the address book has changed since \"%1\" was stored,\r"
             "and its passwords can no longer be read.\r\rPlease, enter them again and press Update"_s.arg(name()),
            Icon::Exclamation);
}

void frmAddress_book::fieldEdited()
{
    const bool isChanged = m_mode == SaveAs || PABXSettingChanged();
    setState(!isListed(trimBlanks(name())) ? New : isChanged ? Changed : Stored);
}

void frmAddress_book::portSettingsClosed()
{
    if (!mPort->bChangedOccured || m_record.lgConnType >= Telnet)
        return;
    if (m_state != New)
        setState(Changed);
    lbPortModem->setText(serialText(m_choice.serial));
}

/// Also updates an entry, which then moves to the end of the file. False: nothing was stored.
bool frmAddress_book::add()
{
    const QString added = name();
    if (!isComplete() || !canBeStored(added))
        return false;
    const bool replaces = isListed(trimBlanks(added));
    const QString loss = dropsPasswords() ? u" without its passwords"_s : QString();
    if (replaces && !confirms(u"Do you want to replace the existing Bookmark"_s + loss))
        return false;

    const auto append = [&] {
        if (m_record.lgConnType == Rlogin && !BookmarkFileHasRloginEntry(file()) && !acceptsFirstRloginEntry())
            return false;
        AppendBookmarkEntry(file(), typedEntry(added), replaces ? QStringList{added} : QStringList());
        return true;
    };
    if (!changeBook(append, u"updating Bookmark."_s))
        return false;
    m_mode = Browse;
    selectName(added);
    tell(u"Entry Added"_s);
    return true;
}

bool frmAddress_book::isComplete()
{
    const auto missing = [](QWidget *box, const QString &text) {
        tell(text, Icon::Exclamation);
        box->setFocus();
        return false;
    };
    if (name().isEmpty())
        return missing(cboSitesName, u"There is no customer name entered\r- Enter a valid name and retry"_s);
    if (m_record.lgConnType == Modem && txtCust_Phone->text().isEmpty())
        return missing(txtCust_Phone,
            u"The value entered for the\rSystem Phone Number is invalid.\r\rEnter a valid Phone Number and retry"_s);
    if (m_record.lgConnType >= Telnet && txtServer_IP->text().isEmpty())
        return missing(txtServer_IP,
            u"The value entered for the\rServer Name is not valid.\r\rEnter a valid Server Name and retry"_s);
    return true;
}

/// The file still has them, and with their key they could be read again.
bool frmAddress_book::dropsPasswords() const
{
    return m_hasLostPasswords && txtPwd->text().isEmpty() && txtServerPwd->text().isEmpty()
        && txtCustomField2->text().isEmpty();
}

bool frmAddress_book::canBeStored(const QString &entryName)
{
    const QString fault = faultOfBookmark(typedEntry(entryName));
    if (!fault.isEmpty())
        tell(fault, Icon::Exclamation);
    return fault.isEmpty();
}

void frmAddress_book::rename()
{
    if (!hasName())
        return;
    const QString oldName = name();
    const QString newName = dialogs().input(
        {.prompt = u"Enter new name for the connection"_s, .title = u"Renaming a connection"_s, .text = oldName});
    const bool isTaken = trimBlanks(newName) != trimBlanks(oldName) && isListed(trimBlanks(newName));
    if (trimBlanks(newName).isEmpty() || newName == oldName
        || (dropsPasswords() && !confirms(u"Do you want to rename \"%1\" without its passwords"_s.arg(oldName)))
        || (isTaken
            && !confirms(u'"' + newName
                + u"\" already exists in your address book\rDo you want to replace the existing entry"_s))) {
        tell(u"No change made to the address book"_s);
        return;
    }

    const auto replace = [&] {
        AppendBookmarkEntry(file(), typedEntry(newName), {newName, oldName});
        return true;
    };
    if (canBeStored(newName) && changeBook(replace, u"renaming the current entry.\r"_s))
        selectName(newName);
}

void frmAddress_book::remove()
{
    const Box question{u"Zarvello will remove \" "_s + name() + u" \" "_s, Icon::Information, Buttons::OkCancel};
    if (!hasName() || dialogs().ask(question) != Answer::Ok)
        return;
    const auto removal = [this] {
        removeFromBookmarkFile(file(), name(), m_record.lgConnType);
        return true;
    };
    changeBook(removal, u"trying to remove this item from the list.\r\rCheck to ensure Customer details are valid."_s);
}

bool frmAddress_book::hasName()
{
    const bool isThere = !trimBlanks(name()).isEmpty();
    if (!isThere)
        tell(u"Select a Connection Name first"_s);
    return isThere;
}

/// Lists the names anew, unless the change says that it did nothing. False also when it failed.
bool frmAddress_book::changeBook(const std::function<bool()> &change, const QString &failure)
{
    bool isWritten = false;
    try {
        if (!change())
            return false;
        isWritten = true;
    } catch (const Error &) {
        // The file is as it was, and the fields keep what the user has typed.
    }
    if (isWritten && Fill_cboSiteName(m_record.lgConnType))
        return true;
    tell(problem + failure, Icon::Exclamation);
    return false;
}

/// That reads the entry.
void frmAddress_book::selectName(const QString &entryName)
{
    cboSitesName->setCurrentIndex(cboSitesName->findText(trimBlanks(entryName)));
}

void frmAddress_book::accept()
{
    const QString question = m_state == New ? u"Do you want to save "_s : u"Do you want to update "_s;
    if (m_state != Stored && !name().isEmpty() && confirms(question + u" \" "_s + name() + u" \"  before exiting ? "_s)
        && !add())
        return; // what was typed can still be put right
    m_isAccepted = true;
    unload();
}
