/*
 * Checks the window for the settings of a serial port. Settings go in through Initialize, are
 * edited in the window and come back as arguments of UpdatePortSettings when OK is pressed. Tests
 * write them as one line of eight values in the order port, rate, data bits, parity, stop bits,
 * flow control, echo and seven-bit flag. Message boxes are answered by m_answers, and cleanup
 * fails a test for which it has recorded failures.
 */
#include "platform/files/files.h"
#include "platform/settings/settings.h"
#include "PORTSETTINGS/clsport.h"
#include "tests/dialogs/controls.h"
#include "tests/support/preparedanswers.h"

#include <QComboBox>
#include <QSignalSpy>
#include <QTemporaryDir>
#include <QTimer>

using namespace Qt::StringLiterals;

class TestPort : public QObject {
    Q_OBJECT
private Q_SLOTS:
    void init();
    void cleanup();
    void warnsAboutSettingsNotOffered_data();
    void warnsAboutSettingsNotOffered();
    void reportsOnlyWhatIsShown();
    void tellsWhetherSettingsChanged();
    void tellsHowItWasClosed();
    void resetsToPreferredSettings();
    void keepsSelectionForUnknownPreferredSettings();
    void hostMayLetGoInTheEvent();
    void takesInputAboveModalHost();

private:
    /// The settings of the window after it was opened and confirmed: "3 9600 8 n 1.5 1 0 1".
    QString confirmed();
    void initialize(const QString &settings);

    ComponentPtr<clsPort> m_port;
    PreparedAnswers m_answers;
    std::unique_ptr<QTemporaryDir> m_folder;
};

void TestPort::init()
{
    m_folder = std::make_unique<QTemporaryDir>();
    setFolders(m_folder->path(), m_folder->path());
    // Clears the answers and failures of the previous test. The object itself stays in place,
    // since setDialogs keeps being given its address.
    m_answers = {};
    setDialogs(&m_answers);

    registerPortSettingsLibrary();
    m_port = createComponent<clsPort>(u"zvPortSetting80.clsPort"_s);
    m_port->CallingApplicationName = u"Zarvello"_s;
    // Shows each part of the window. A test that wants a part hidden changes the flag before it
    // calls Show.
    m_port->IsVisiblePortNo = m_port->IsVisibleCommonSet = m_port->IsVisibleFlow = m_port->IsVisibleEcho =
        m_port->IsVisibleForce7Bit = m_port->IsVisibleResetButton = true;
}

void TestPort::cleanup()
{
    // Component and windows go while the answers are still installed, so a box raised on the way
    // is still answered there. The failures are compared last, to include it.
    m_port.reset();
    deletePending();
    setDialogs(nullptr);
    QCOMPARE(m_answers.failures(), QStringList());
}

// Needs all eight values, as they are taken by index without a check. The last one is true only
// for "1".
void TestPort::initialize(const QString &settings)
{
    const QStringList s = settings.split(u' ');
    m_port->Initialize(
        s[0].toInt(), s[1].toInt(), s[2].toInt(), s[3], s[4].toDouble(), s[5].toInt(), s[6].toInt(), s[7] == u"1");
}

QString TestPort::confirmed()
{
    QSignalSpy updated(m_port.get(), &clsPort::UpdatePortSettings);
    press(m_port->UserInterfacehWnd(), u"cmdOk"_s);
    QStringList settings;
    // The arguments of the first signal; without a signal the list is empty and so is the result.
    // Flags are turned into 1 or 0, as toString would give "true" or "false".
    for (const QVariant &value : updated.value(0))
        settings.append(value.typeId() == QMetaType::Bool ? QString::number(value.toBool()) : value.toString());
    return settings.join(u' ');
}

void TestPort::warnsAboutSettingsNotOffered_data()
{
    QTest::addColumn<QString>("settings");
    QTest::addColumn<QString>("warning");
    QTest::addColumn<QString>("chosen");
    QTest::addColumn<bool>("changed");

    // An empty warning means that no box may appear. The last column is the expected
    // bChangedOccured after OK.
    const auto row = [](const char *name, const char *settings, const char *warning, const char *chosen, bool changed) {
        QTest::newRow(name) << settings << warning << chosen << changed;
    };
    row("all offered", "3 9600 8 n 1.5 1 0 1", "", "3 9600 8 n 1.5 1 0 1", false);
    row("port", "21 9600 8 n 1 0 1 0", "Port Number", "1 9600 8 n 1 0 1 0", true);
    // A rate that is not in the list gives way to 300, not to the usual 9600.
    row("rate", "1 38400 8 n 1 0 1 0", "Baud Rate", "1 300 8 n 1 0 1 0", true);
    row("data bits", "1 9600 9 n 1 0 1 0", "Data bit", "1 9600 5 n 1 0 1 0", true);
    // Parity letters are matched by case: N is unknown, although n is offered, and e is taken
    // instead.
    row("capital parity", "1 9600 8 N 1 0 1 0", "Parity", "1 9600 8 e 1 0 1 0", true);
    row("stop bits", "1 9600 8 n 3 0 1 0", "Stop bit", "1 9600 8 n 1 0 1 0", true);
    // Unknown flow control also turns echo from 0 to 1, and bChangedOccured stays false here. In
    // the next row it is the other way round: unknown echo becomes 1 and flow control keeps its 2.
    row("flow control resets echo", "1 9600 8 n 1 4 0 0", "Flow Control", "1 9600 8 n 1 0 1 0", false);
    row("echo leaves flow control", "1 9600 8 n 1 2 2 0", "Echo", "1 9600 8 n 1 2 1 0", true);
}

void TestPort::warnsAboutSettingsNotOffered()
{
    QFETCH(QString, settings);
    QFETCH(QString, warning);
    QFETCH(QString, chosen);
    QFETCH(bool, changed);

    // Prepared before Initialize, so the answer is ready whichever of the two calls raises the
    // box.
    if (!warning.isEmpty())
        m_answers.expect(u"Zarvello must use default %1\rPlease"_s.arg(warning));
    initialize(settings);
    m_port->Show();
    QCOMPARE(confirmed(), chosen);
    QCOMPARE(m_port->bChangedOccured, changed);
}

// Port 21 and flow control 7 are not offered, but as their parts are hidden they come back as
// given and without a warning. The hidden seven-bit flag is different: it goes in as 1 and is
// reported as 0.
void TestPort::reportsOnlyWhatIsShown()
{
    m_port->IsVisiblePortNo = m_port->IsVisibleForce7Bit = m_port->IsVisibleFlow = false;
    initialize(u"21 9600 8 n 1 7 0 1"_s);
    m_port->Show();
    QCOMPARE(confirmed(), u"21 9600 8 n 1 7 0 0"_s);
}

void TestPort::tellsWhetherSettingsChanged()
{
    initialize(u"3 9600 8 n 1 0 1 0"_s);
    m_port->Show();
    // The seven-bit flag alone is reported to the host but does not count as a change.
    press(m_port->UserInterfacehWnd(), u"chkforceAsciiSeven"_s);
    QCOMPARE(confirmed(), u"3 9600 8 n 1 0 1 1"_s);
    QVERIFY(!m_port->bChangedOccured);

    m_port->Show();
    // The window is opened again without Initialize and continues with the confirmed settings, so
    // the flag is still 1 at the end of the line.
    control<QComboBox>(m_port->UserInterfacehWnd(), u"cboParity"_s)->setCurrentText(u"Odd"_s);
    press(m_port->UserInterfacehWnd(), u"optEcho_0"_s);
    QCOMPARE(confirmed(), u"3 9600 8 o 1 0 0 1"_s);
    QVERIFY(m_port->bChangedOccured);

    // Cancel leaves the mark of the last OK as it was.
    m_port->Show();
    press(m_port->UserInterfacehWnd(), u"cmdCancel"_s);
    QVERIFY(m_port->bChangedOccured);
}

void TestPort::tellsHowItWasClosed()
{
    QStringList events;
    connect(m_port.get(), &clsPort::UpdatePortSettings, this, [&] { events.append(u"update"_s); });
    connect(m_port.get(), &clsPort::ExitingPortSettings, this,
        [&](CloseReason reason) { events.append(QString::number(int(reason))); });
    initialize(u"1 9600 8 n 1 0 1 0"_s);

    m_port->Show();
    press(m_port->UserInterfacehWnd(), u"cmdOk"_s);
    m_port->Show();
    press(m_port->UserInterfacehWnd(), u"cmdCancel"_s);
    m_port->Show();
    closeByUser(m_port->UserInterfacehWnd());

    // OK gives the update first and then reason 1, Cancel gives reason 1 without an update, and
    // closing by the user gives 0.
    QCOMPARE(events, QStringList({u"update"_s, u"1"_s, u"1"_s, u"0"_s}));
    QVERIFY(!m_port->UserInterfacehWnd());
}

void TestPort::resetsToPreferredSettings()
{
    initialize(u"3 300 5 e 2 3 0 1"_s);
    m_port->Show();
    QTest::keyClick(m_port->UserInterfacehWnd(), Qt::Key_Return); // Enter resets, it does not confirm
    QVERIFY(m_port->UserInterfacehWnd());
    // With nothing stored, the reset gives 9600 8 n 1 with no flow control and echo on. The port
    // is not part of it and stays 3.
    QCOMPARE(confirmed(), u"3 9600 8 n 1 0 1 0"_s);

    Settings store(u"Zarvello"_s);
    // Preferred settings are kept as text under the name of the calling application. The stop bits
    // have a decimal comma here and must still be read as 1.5.
    const QList<std::pair<QString, QString>> preferred = {{u"UserDfltBauds"_s, u"1200"_s},
        {u"UserDfltParity"_s, u"m"_s}, {u"UserDfltDatabits"_s, u"7"_s}, {u"UserDfltStopbit"_s, u"1,5"_s},
        {u"UserDfltHandshaking"_s, u"2"_s}, {u"UserDfltEcho"_s, u"0"_s}};
    for (const auto &[key, value] : preferred)
        store.setText(u"Properties"_s, key, value);
    m_port->Show();
    press(m_port->UserInterfacehWnd(), u"cmdReset"_s);
    QCOMPARE(confirmed(), u"3 1200 7 m 1.5 2 0 0"_s);
}

void TestPort::keepsSelectionForUnknownPreferredSettings()
{
    Settings store(u"Zarvello"_s);
    // 77 fits none of the lists, so each control keeps its selection and the settings come back as
    // they went in.
    for (const QString &key : {u"Bauds"_s, u"Parity"_s, u"Databits"_s, u"Stopbit"_s, u"Handshaking"_s, u"Echo"_s})
        store.setText(u"Properties"_s, u"UserDflt"_s + key, u"77"_s);
    initialize(u"3 300 5 e 2 3 0 0"_s);
    m_port->Show();
    press(m_port->UserInterfacehWnd(), u"cmdReset"_s);
    QCOMPARE(confirmed(), u"3 300 5 e 2 3 0 0"_s);
}

void TestPort::hostMayLetGoInTheEvent()
{
    initialize(u"1 9600 8 n 1 0 1 0"_s);
    m_port->Show();
    const QPointer<QWidget> window = m_port->UserInterfacehWnd();
    // The host destroys the component while its signal is still being delivered, so the code
    // behind the signal must not touch the component any more. The pointer to the window turns
    // null by itself when the window is deleted, which may happen as late as deletePending.
    connect(m_port.get(), &clsPort::UpdatePortSettings, this, [&] { m_port.reset(); });
    press(window, u"cmdOk"_s);
    deletePending();
    QVERIFY(!window);
}

void TestPort::takesInputAboveModalHost()
{
    initialize(u"1 9600 8 n 1 0 1 0"_s);
    FormWindow host;
    bool closed = false;
    // Runs within the event loop of showModal, when the host already blocks other windows. The
    // click goes through the window system's window, so it would be dropped if the port window
    // were blocked too.
    QTimer::singleShot(0, this, [&] {
        m_port->Show();
        QWidget *window = m_port->UserInterfacehWnd();
        const auto *cancel = control<QAbstractButton>(window, u"cmdCancel"_s);
        QTest::mouseClick(window->windowHandle(), Qt::LeftButton, {}, cancel->mapTo(window, cancel->rect().center()));
        closed = !m_port->UserInterfacehWnd();
        // Ends showModal even if the click had no effect, so the test then fails on closed instead
        // of hanging.
        host.hide();
    });
    host.showModal();
    QVERIFY(closed);
}

QTEST_MAIN(TestPort)
#include "testport.moc"
