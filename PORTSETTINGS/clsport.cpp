/*
 * Shows the settings of a serial port in a window and hands the user's choice back by signal.
 * Initialize puts the settings into m_link, Show fills the visible groups from it, and OK runs
 * accept, which reads these groups back into m_link and emits UpdatePortSettings. Cancel only
 * closes the window. The IsVisible flags have to be set before Show and kept while the window is
 * open, because accept reads them again.
 */
#include "PORTSETTINGS/clsport.h"

#include "platform/boxes/boxes.h"
#include "platform/settings/settings.h"
#include "PORTSETTINGS/frmmain.h"

#include <QButtonGroup>

using namespace Qt::StringLiterals;

/// This library's own frmMain: others have one, too.
struct clsPort::Window : FormSlot<frmMain> { };

namespace {

/// False: there is no such entry, and nothing changes.
bool select(QComboBox *list, const QVariant &code)
{
    const int entry = list->findData(code);
    if (entry >= 0)
        list->setCurrentIndex(entry);
    return entry >= 0;
}

bool select(const QButtonGroup *options, double code)
{
    for (QAbstractButton *option : options->buttons()) {
        // The id is a whole number, so a stored 1.0 finds option 1 and 0.5 finds none.
        if (options->id(option) == code) {
            option->setChecked(true);
            return true;
        }
    }
    return false;
}

}

clsPort::clsPort()
    : m_window(std::make_unique<Window>())
{
}

clsPort::~clsPort() = default;

void clsPort::Initialize(
    int PortNo, int Bauds, int Databits, const QString &Parity, double StopBit, int Flow, int Echo, bool bForce7Bits)
{
    // Only stored here: a window that is already open shows the new values at the next Show.
    m_link = {PortNo, Bauds, Databits, Parity, StopBit, Flow, Echo};
    m_bForce7Bits = bForce7Bits;
}

void clsPort::Show()
{
    openWindow();
    frmMain *window = m_window->get();
    window->setWindowTitle(Caption);
    showGroups();

    if (IsVisiblePortNo)
        showEntry(window->cboPort, m_link.PortNo, u"Port Number"_s);
    if (IsVisibleCommonSet) {
        showEntry(window->cboSpeed, m_link.Bauds, u"Baud Rate"_s);
        showEntry(window->cboDataBits, m_link.Databits, u"Data bit"_s);
        showEntry(window->cboParity, m_link.Parity, u"Parity"_s);
        showEntry(window->cboStopBits, m_link.StopBit, u"Stop bit"_s);
    }
    if (IsVisibleFlow)
        showOption(window->optFlow, &Link::Flow, u"Flow Control"_s);
    if (IsVisibleEcho)
        showOption(window->optEcho, &Link::Echo, u"Echo"_s);
    if (IsVisibleForce7Bit)
        window->chkforceAsciiSeven->setChecked(m_bForce7Bits);

    window->show();
}

void clsPort::openWindow()
{
    // An open window keeps its connections; connecting again would run accept twice for one click.
    if (m_window->get())
        return;
    const frmMain *window = m_window->load(windowInFront());
    connect(window->cmdOk, &QPushButton::clicked, this, &clsPort::accept);
    connect(window->cmdCancel, &QPushButton::clicked, this, &clsPort::closeWindow);
    connect(window->cmdReset, &QPushButton::clicked, this, &clsPort::resetToPreferred);
    connect(window, &FormWindow::unloaded, this, &clsPort::ExitingPortSettings);
}

void clsPort::showGroups()
{
    const frmMain *window = m_window->get();
    window->fraComPort->setVisible(IsVisiblePortNo);
    window->fraCommon->setVisible(IsVisibleCommonSet);
    window->fraFlow->setVisible(IsVisibleFlow);
    window->fraEcho->setVisible(IsVisibleEcho);
    window->chkforceAsciiSeven->setVisible(IsVisibleForce7Bit);
    window->cmdReset->setVisible(IsVisibleResetButton);
}

void clsPort::showEntry(QComboBox *list, const QVariant &setting, const QString &name)
{
    if (select(list, setting))
        return;
    warnAbout(name);
    // m_link keeps the value that is not offered. If the user presses OK, accept takes the first
    // entry instead and counts that as a change.
    list->setCurrentIndex(0);
}

/// A wrong flow control or echo resets both.
void clsPort::showOption(const QButtonGroup *options, int Link::*setting, const QString &name)
{
    // The member pointer names the field, so the same expression reads the wrong value here and
    // the default after the reset below: 0 for Flow, 1 for Echo.
    if (select(options, m_link.*setting))
        return;
    warnAbout(name);
    m_link.Flow = 0;
    m_link.Echo = 1;
    select(options, m_link.*setting);
}

void clsPort::warnAbout(const QString &name) const
{
    dialogs().ask({.text = u"Zarvello must use default %1\rPlease, make sure this setting is correct"_s.arg(name),
        .icon = Icon::Exclamation,
        .title = CallingApplicationName});
}

void clsPort::accept()
{
    const frmMain *window = m_window->get();
    // Starts from the known settings, so that the fields of a hidden group pass through as they
    // were.
    Link chosen = m_link;
    if (IsVisiblePortNo)
        chosen.PortNo = window->cboPort->currentData().toInt();
    if (IsVisibleCommonSet) {
        chosen.Bauds = window->cboSpeed->currentData().toInt();
        chosen.Databits = window->cboDataBits->currentData().toInt();
        chosen.Parity = window->cboParity->currentData().toString();
        chosen.StopBit = window->cboStopBits->currentData().toDouble();
    }
    if (IsVisibleFlow)
        chosen.Flow = window->optFlow->checkedId();
    if (IsVisibleEcho)
        chosen.Echo = window->optEcho->checkedId();

    // Has to come before m_link is overwritten. The flag is only raised here, so a later OK
    // without a change does not lower it.
    if (chosen != m_link)
        bChangedOccured = true;
    m_link = chosen;
    m_bForce7Bits = window->chkforceAsciiSeven->isChecked();

    // Sent at each OK, with or without a change, and before the window closes, so it comes ahead
    // of ExitingPortSettings.
    Q_EMIT UpdatePortSettings(m_link.PortNo, m_link.Bauds, m_link.Databits, m_link.Parity, m_link.StopBit, m_link.Flow,
        m_link.Echo, m_bForce7Bits);
    closeWindow();
}

/// A preferred setting that is not offered leaves its list or options as they are.
void clsPort::resetToPreferred()
{
    const Settings store(CallingApplicationName);
    const QString section = u"Properties"_s;
    // Tries two keys and then the fixed value: for the speed 'UserDfltBauds', then 'Bauds', then
    // 9600.
    const auto preferred = [&](const QString &key, double missing) {
        return store.number(section, u"UserDflt"_s + key, store.number(section, key, missing));
    };
    const QString parity = store.text(section, u"UserDfltParity"_s, store.text(section, u"Parity"_s, u"n"_s));

    // Only the window changes from here on; m_link follows at OK, so Cancel drops the reset. The
    // port number is not part of it.
    const frmMain *window = m_window->get();
    select(window->cboSpeed, preferred(u"Bauds"_s, 9600));
    select(window->cboParity, parity);
    select(window->cboDataBits, preferred(u"Databits"_s, 8));
    select(window->cboStopBits, preferred(u"Stopbit"_s, 1));
    select(window->optFlow, preferred(u"Handshaking"_s, 0));
    select(window->optEcho, preferred(u"Echo"_s, 1));
    window->chkforceAsciiSeven->setChecked(false);
}

void clsPort::closeWindow()
{
    m_window->unload();
}

QWidget *clsPort::UserInterfacehWnd() const
{
    return m_window->get();
}

void registerPortSettingsLibrary()
{
    registerComponent(u"zvPortSetting80.clsPort"_s, [] { return new clsPort; });
}
