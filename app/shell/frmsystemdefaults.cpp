#include "app/shell/frmsystemdefaults.h"

#include "app/common/files.h"
#include "app/common/questions.h"
#include "app/common/reportfont.h"
#include "app/refdata/releases.h"
#include "folderbrowser/zvbrowserfolder.h"
#include "platform/boxes/boxes.h"
#include "platform/boxes/help.h"
#include "platform/settings/settings.h"
#include "platform/text/text.h"
#include "platform/text/typed.h"
#include "PORTSETTINGS/clsport.h"

#include <cmath>

using namespace Qt::StringLiterals;

namespace {

const QString ownPackagingSite = u"U.K. - JW"_s;

QString preferredSerialText(const tSerialSettings &serial)
{
    const QStringList flows = {u"None"_s, u"Xon/Xoff"_s, u"Rts"_s, u"Xon/RTS"_s};
    QStringList lines = {u"%1, %2, %3, %4"_s.arg(
        numberText(serial.lgBauds), numberText(serial.iDatabits), serial.sParity, numberText(serial.dStopbit))};
    if (serial.lgHandshaking >= 0 && serial.lgHandshaking < flows.size())
        lines.append(u"Flow: "_s + flows[serial.lgHandshaking]);
    lines.append(serial.lgEcho == 0 ? u"Echo: on"_s : u"Echo: off"_s);
    return lines.join(u'\n');
}

QString askPassword(const QString &prompt)
{
    return PasswordInputBox(prompt, u"Access PassWord"_s);
}

/// The component may have lost its registration. Fails when that cannot be repaired.
ComponentPtr<clsPort> portAfterRepair()
{
    const QString component = u"zvPortSetting80.clsPort"_s;
    try {
        return createComponent<clsPort>(component);
    } catch (const Error &) {
        dialogs().ask({.text = u"Zarvello has detected a problem with the registration\r"
                               "of the scrrun.dll file installed on your computer.\r\r"
                               "Zarvello will now attempt to fix it."_s,
            .icon = Icon::Exclamation});
    }
    try {
        registerPortSettingsLibrary();
        return createComponent<clsPort>(component);
    } catch (const Error &) {
        throw Error(Error::CannotCreateObject,
            u"Zarvello was unable to fix the registration issue\r"
            "caused by scrrun.dll file installed on your computer.\r\r"
            "Please contact your local Velto support for assistance"_s);
    }
}

}

void loadPathGridfromArray(QTableWidget &grid, const std::array<QString, DefaultPath::Count> &folders)
{
    constexpr int Length = 38;
    const QStringList kinds = {
        u"LOG Files"_s, u"ZVI Files"_s, u"Summary report"_s, u"Detailed report"_s, u"Address Book"_s};
    grid.setRowCount(DefaultPath::Count + 1); // the last one stays empty
    for (int row = 0; row < DefaultPath::Count; ++row) {
        grid.setItem(row, 0, new QTableWidgetItem(kinds[row]));
        auto *folder = new QTableWidgetItem(ShortenPathForDisplay(folders[row], Length));
        folder->setToolTip(folders[row]);
        grid.setItem(row, 1, folder);
    }
}

frmSystemDefaults::frmSystemDefaults(Program &program, bool &adminAccepted, QWidget *owner)
    : FormWindow(owner,
        Qt::Window | Qt::CustomizeWindowHint | Qt::WindowTitleHint | Qt::WindowSystemMenuHint
            | Qt::WindowCloseButtonHint)
    , m_program(program)
    , m_adminAccepted(adminAccepted)
{
    setupUi(this);
    grdPath->setColumnWidth(0, grdPath->minimumWidth() * 3 / 10);
    setDefaultButton(cmd_ok);
    setCancelButton(cmd_cancel);
    openHelpByF1(this, u"defaults"_s);
    layout()->setSizeConstraint(QLayout::SetFixedSize);

    // A site whose row in the reference data cannot be used is reported when it is chosen.
    connect(cbCountry, &QComboBox::activated, this, [this] {
        int reference = 0;
        GetSiteFbpReference(m_program.paths, cbCountry->currentText(), reference);
    });
    connect(cmdUserModif, &QPushButton::clicked, this, &frmSystemDefaults::changeUser);
    connect(grdPath, &QTableWidget::currentCellChanged, this, [this] { cmdPathModif->setEnabled(true); });
    connect(grdPath, &QTableWidget::cellClicked, this,
        [this](int row) { cmdPathModif->setEnabled(row < DefaultPath::Count); });
    connect(grdPath, &QTableWidget::cellDoubleClicked, cmdPathModif, &QPushButton::click);
    connect(cmdPathModif, &QPushButton::clicked, this, &frmSystemDefaults::changeFolder);
    connect(cmd_FontChange, &QPushButton::clicked, this, &frmSystemDefaults::changeFont);
    connect(cmd_DefaultFont, &QPushButton::clicked, this, &frmSystemDefaults::resetFont);
    connect(cmdChangePortSetting, &QPushButton::clicked, this, &frmSystemDefaults::changePort);
    connect(txtMaxBufferSearch, &QLineEdit::textEdited, this, &frmSystemDefaults::guardMaxBuffer);
    connect(this, &FormWindow::lostFocus, this, &frmSystemDefaults::finishEditing);
    connect(qApp, &QApplication::focusChanged, this, [this](const QWidget *old, const QWidget *now) {
        if (old == grdPath || now == grdPath)
            setDefaultButton(now == grdPath ? cmdPathModif : cmd_ok);
    });
    connect(cmd_ok, &QPushButton::clicked, this, &frmSystemDefaults::accept);
    connect(cmd_cancel, &QPushButton::clicked, this, [this] { unload(); });
    connect(this, &FormWindow::unloaded, this, [this] { m_port.reset(); });
}

frmSystemDefaults::~frmSystemDefaults() = default;

void frmSystemDefaults::opened()
{
    makePort();
    m_defaults = loadSystemDefaults(m_program);
    m_user = m_program.settings.glbUser;
    cbCountry->addItems(Get_SiteList(m_program.paths));
    showDefaults();
}

void frmSystemDefaults::showDefaults()
{
    const UserSettings &settings = m_program.settings;
    selectSite(settings.glbSiteLocation);
    showUser();
    loadPathGridfromArray(*grdPath, settings.glbDefaultPaths);
    grdPath->selectRow(0);
    outputext->setText(settings.glbLogExtension);
    txtPrintFont->setText(settings.glbPrinterFont.sFontName);
    txtMaxBufferSearch->setText(numberText(settings.glbMaxBuffer));
    chkPassiveFTP->setChecked(m_defaults.passiveFtp);
    chkMaximizedUpgScreen->setChecked(m_defaults.maximizedUpgScreen);
    chkSLTCNTtableInReport->setChecked(m_defaults.sltCntTableInReport);
    showPreferredSerial();
    fraPreferedComSettings->setVisible(!m_program.state.glbStartingUp);
}

void frmSystemDefaults::showUser()
{
    txtUserDetails->setText(m_user.sName + u'\n' + m_user.sCompanyName + u'\n' + m_user.sEmailAddress);
}

void frmSystemDefaults::showPreferredSerial()
{
    lbPreferedComSettingsValues->setText(preferredSerialText(m_defaults.mPreferredSerial));
}

void frmSystemDefaults::selectSite(const QString &site)
{
    cbCountry->setCurrentIndex(site.isEmpty() ? -1 : cbCountry->findText(trimBlanks(site), Qt::MatchFixedString));
}

void frmSystemDefaults::changeUser()
{
    if (m_user.UpdateDetails()) {
        showUser();
        return;
    }
    dialogs().ask({.text = u"Zarvello requires you enter a valid email address\rZarvello will now exit"_s,
        .icon = Icon::Critical,
        .title = QCoreApplication::applicationName()});
    Q_EMIT programEnds();
}

void frmSystemDefaults::changeFolder()
{
    const int row = grdPath->currentRow();
    if (row < 0 || row >= DefaultPath::Count) {
        dialogs().ask(
            {.text = u"impossible to select this type of Reports"_s, .title = QCoreApplication::applicationName()});
        return;
    }
    const QString folder = row == DefaultPath::AddressBook ? askAddressBookFolder() : askFolder(row);
    if (folder.isEmpty())
        return;
    m_program.settings.glbDefaultPaths[row] = folder;
    m_defaults.missingFolders.remove(row);
    loadPathGridfromArray(*grdPath, m_program.settings.glbDefaultPaths);
}

QString frmSystemDefaults::askFolder(int row)
{
    const QStringList titles = {u"Select the directory to save/retrieve the LOG files"_s,
        u"Select the directory to save ZVI files"_s, u"Select the directory to save Summary reports"_s,
        u"Select the directory to save Detailed Reports"_s};
    return zvBrowserFolder(this).BrowseFolder(this, titles[row], m_program.settings.glbDefaultPaths[row]);
}

QString frmSystemDefaults::askAddressBookFolder()
{
    dialogs().ask({.text = u"Zarvello installs the address book in ($Program Files)\\ZVFiles directory by default.\r"
                           "You can choose a folder on your Network to share this resource - In this case, ensure the\r"
                           "network drive you will select is always accessible and your drive mapping doesn't vary."_s,
        .icon = Icon::Information});
    const QString file = dialogs().openFile({.title = u"Select your Address Book file"_s,
        .filter = u"Address Book Files|ZVBookmark61.CFG"_s,
        .folder = m_program.settings.glbDefaultPaths[DefaultPath::AddressBook]});
    return GetParentFolder(file).chopped(file.isEmpty() ? 0 : 1);
}

void frmSystemDefaults::changeFont()
{
    if (ChooseReportFont(m_program.settings.glbPrinterFont))
        txtPrintFont->setText(m_program.settings.glbPrinterFont.sFontName);
}

void frmSystemDefaults::resetFont()
{
    m_program.settings.glbPrinterFont = {};
    txtPrintFont->setText(m_program.settings.glbPrinterFont.sFontName);
}

void frmSystemDefaults::makePort()
{
    m_port = portAfterRepair();
    connect(m_port.get(), &clsPort::UpdatePortSettings, this,
        [this](int, int bauds, int databits, const QString &parity, double stopbit, int flow, int echo) {
            m_defaults.mPreferredSerial = {.lgBauds = bauds,
                .iDatabits = databits,
                .sParity = parity,
                .dStopbit = stopbit,
                .lgHandshaking = flow,
                .lgEcho = echo};
            showPreferredSerial();
        });
}

void frmSystemDefaults::changePort()
{
    if (activateIfOpen(m_port->UserInterfacehWnd()))
        return;
    const tSerialSettings &serial = m_defaults.mPreferredSerial;
    m_port->Initialize(serial.iCommPort, serial.lgBauds, serial.iDatabits, serial.sParity, serial.dStopbit,
        serial.lgHandshaking, serial.lgEcho, m_program.line.glbForce7Bits);
    m_port->Caption = u"Preferred communication settings"_s;
    m_port->CallingApplicationName = QCoreApplication::applicationName();
    m_port->IsVisibleCommonSet = m_port->IsVisibleEcho = m_port->IsVisibleFlow = true;
    m_port->Show();
}

/// Only an administrator may change the buffer. Anybody else gets the value in force back.
void frmSystemDefaults::guardMaxBuffer()
{
    if (m_adminAccepted)
        return;
    const QString password = secret(u"AdminPassword"_s);
    const QString answer = askPassword(u"Admin. Password required:"_s);
    m_adminAccepted = !password.isEmpty() && answer.compare(password, Qt::CaseInsensitive) == 0;
    if (!m_adminAccepted)
        txtMaxBufferSearch->setText(numberText(m_program.settings.glbMaxBuffer));
}

bool frmSystemDefaults::checkMaxBuffer()
{
    constexpr int Largest = 32676;
    const QString text = trimBlanks(txtMaxBufferSearch->text());
    QString fault;
    if (!isNumeric(text))
        fault = u"Buffer Max. must be numeric"_s;
    else if (std::abs(typedNumber(text)) > Largest)
        fault = u"Buffer Max. can not exceed 32 kBytes"_s;
    if (fault.isEmpty())
        return true;
    dialogs().ask({.text = fault, .icon = Icon::Exclamation});
    txtMaxBufferSearch->setText(numberText(m_program.settings.glbMaxBuffer));
    return false;
}

void frmSystemDefaults::finishEditing(const QWidget *control)
{
    if (control == outputext)
        outputext->setText(outputext->text().toUpper());
    else if (control == txtMaxBufferSearch)
        checkMaxBuffer();
}

/// One site has packages of its own, and only its staff may choose it.
bool frmSystemDefaults::mayChooseSite()
{
    if (cbCountry->currentText() != ownPackagingSite || m_defaults.mStoredSite == ownPackagingSite)
        return true;
    const QString code = secret(u"AccessCode"_s);
    return !code.isEmpty() && askPassword(u"Enter Admin. Password:"_s) == code;
}

void frmSystemDefaults::accept()
{
    if (!mayChooseSite()) {
        selectSite(m_defaults.mStoredSite);
        return;
    }
    if (!checkMaxBuffer()) // Enter leaves the focus where it is
        return;

    UserSettings &settings = m_program.settings;
    settings.glbLogExtension = outputext->text().toUpper();
    settings.glbMaxBuffer = toInt16(toNumber(txtMaxBufferSearch->text()));
    settings.glbUser = m_user;
    m_defaults.passiveFtp = chkPassiveFTP->isChecked();
    m_defaults.maximizedUpgScreen = chkMaximizedUpgScreen->isChecked();
    m_defaults.sltCntTableInReport = chkSLTCNTtableInReport->isChecked();
    putSiteIntoForce(m_program, cbCountry->currentText());
    storeSystemDefaults(settings, m_defaults);
    Q_EMIT stored();
    unload();
}
