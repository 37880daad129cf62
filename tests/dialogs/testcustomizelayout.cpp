#include "CUSTOMIZELAYOUT/clscustomizelayout.h"
#include "platform/boxes/boxes.h"
#include "platform/database/database.h"
#include "platform/files/files.h"
#include "platform/settings/settings.h"
#include "tests/dialogs/controls.h"
#include "tests/platform/errorof.h"

#include <QComboBox>
#include <QLabel>
#include <QLineEdit>
#include <QSignalSpy>
#include <QTemporaryDir>

using namespace Qt::StringLiterals;

class TestCustomizeLayout : public QObject {
    Q_OBJECT
private Q_SLOTS:
    void initTestCase();
    void init();
    void cleanup();
    void offersWhatTheSystemTakes_data();
    void offersWhatTheSystemTakes();
    void refusesUnknownSystems_data();
    void refusesUnknownSystems();
    void checksTheCounts_data();
    void checksTheCounts();
    void keepsCountsWhenCancelled();

private:
    void open(const QString &generic, const QString &systemType, int model);
    void enter(const QString &box, const QString &count)
    {
        control<QComboBox>(m_layout->UserInterfacehWnd(), box)->setEditText(count);
    }

    QTemporaryDir m_folder;
    ComponentPtr<clsCustomizeLayout> m_layout;
    PreparedAnswers m_answers;
};

void TestCustomizeLayout::initTestCase()
{
    setFolders(m_folder.path(), m_folder.path());
    Settings(u"Zarvello"_s).setText(u"Keys"_s, u"DatabasePassword"_s, u"secret"_s);
    Database::create(m_folder.filePath(u"main.mdb"_s), u"secret"_s);
    Database database(m_folder.filePath(u"main.mdb"_s), u"secret"_s);
    database.runScript(uR"(
        CREATE TABLE PABX_STRUCTURE (VERSION TEXT NOT NULL COLLATE NOCASE, SYSTEM TEXT NOT NULL COLLATE NOCASE,
            CORE TEXT, CORENET TEXT, NETWORK TEXT, IPECOP TEXT, CAR_WM TEXT,
            MG_EXPSION TEXT, MG_EXPDER TEXT, MG_CABINET TEXT);
        CREATE TABLE GENERIC (VERSION INTEGER NOT NULL, MAXLOOPS TEXT);
        CREATE TABLE GENERIC_4_Z1_8 (GENERIC_4_Z1_8 INTEGER NOT NULL);
        INSERT INTO GENERIC VALUES (11, 'X'), (13, '16');
        INSERT INTO GENERIC_4_Z1_8 VALUES (27);
        INSERT INTO PABX_STRUCTURE VALUES
            ('27', 'Z1 - 8', 'COR', 'X', 'NET', 'IPE', 'WM', 'X', 'X', 'X'),
            ('11', 'Z1 - 5', 'COR', 'CNT', NULL, 'X', 'X', 'X', 'X', 'X'),
            ('13', 'Z1 - 5', 'X', 'CNT', 'x', '', 'X', 'X', 'X', 'X'),
            ('28', 'QN 6000E', 'CS', 'X', 'X', 'X', 'X', 'MG', 'EXP', 'CAB'),
            ('14', 'Vela 2', 'X', 'CNT', 'X', 'X', 'X', 'X', 'X', 'X');
    )"_s);
}

void TestCustomizeLayout::init()
{
    m_answers = {};
    setDialogs(&m_answers);
    registerCustomizeLayoutLibrary();
    m_layout = createComponent<clsCustomizeLayout>(u"zvCustomizeLayout80.clsCustomizeLayout"_s);
    m_layout->sDBName = m_folder.filePath(u"main.mdb"_s);
    m_layout->sSystemRelease = u"3"_s;
}

void TestCustomizeLayout::cleanup()
{
    m_layout.reset();
    deletePending();
    setDialogs(nullptr);
    QCOMPARE(m_answers.failures(), QStringList());
}

void TestCustomizeLayout::open(const QString &generic, const QString &systemType, int model)
{
    m_layout->sGeneric = generic;
    m_layout->sSystemType = systemType;
    m_layout->veSystemModel = model;
    m_layout->Show();
}

void TestCustomizeLayout::offersWhatTheSystemTakes_data()
{
    QTest::addColumn<QString>("generic");
    QTest::addColumn<QString>("systemType");
    QTest::addColumn<int>("model");
    QTest::addColumn<QString>("release");
    QTest::addColumn<bool>("isFNF");
    QTest::addColumn<QString>("offered"); // captions in bold
    QTest::addColumn<QString>("open"); // boxes that the user can change
    QTest::addColumn<QString>("fixed"); // core, core/network and IGS modules

    QTest::newRow("core and network") << "2711"
                                      << "Z1 - 8" << int(Z1) << "25.4" << false
                                      << "CORE - COR|NETWORK - NET|IPE - IPE|Wall-Mounted - WM|IGS - "
                                      << "cboNetwork cboIPE cboWallMounted"
                                      << "2 0 1";
    QTest::newRow("with FNF") << "2711"
                              << "Z1 - 8" << int(Z1) << "25.4" << true
                              << "CORE - COR|NETWORK - NET|IPE - IPE|Wall-Mounted - WM|IGS - "
                              << "cboNetwork cboIPE cboWallMounted"
                              << "2 0 0";
    QTest::newRow("core without network") << "1121"
                                          << "Z1 - 5" << int(Z1) << "3" << false << "CORE/NET - CNT"
                                          << ""
                                          << "0 2 0";
    QTest::newRow("16 loops, odd codes") << "1321"
                                         << "Z1 - 5" << int(Z1) << "3" << false << "CORE/NET - CNT|NETWORK - x|IPE - "
                                         << "cboNetwork cboIPE"
                                         << "0 1 0";
    const QString gateways = u"Call Server - CS|Chassis - MG|Chassis Expander - EXP|Cabinet - CAB"_s;
    const QString gatewayBoxes = u"cboCallServer cboChassis cboChassisExp cboCab"_s;
    QTest::newRow("later family") << "2811"
                                  << "QN 6000E" << int(QN) << "3" << false << gateways + u"|COTS SS"_s
                                  << gatewayBoxes + u" cboCOTS"_s << "0 0 0";
    QTest::newRow("before COTS") << "2811"
                                 << "QN 6000E" << int(QN) << "2.5" << false << gateways << gatewayBoxes << "0 0 0";
    QTest::newRow("after COTS") << "2811"
                                << "QN 6000E" << int(QN) << "15" << false << gateways << gatewayBoxes << "0 0 0";
}

void TestCustomizeLayout::offersWhatTheSystemTakes()
{
    QFETCH(QString, generic);
    QFETCH(QString, systemType);
    QFETCH(int, model);
    QFETCH(QString, release);
    QFETCH(bool, isFNF);

    open(u"2811"_s, u"QN 6000E"_s, QN); // whose offers must not stay
    m_layout->sSystemRelease = release;
    m_layout->bIsFNF = isFNF;
    open(generic, systemType, model);

    const QWidget *window = m_layout->UserInterfacehWnd();
    QStringList offered;
    for (const QLabel *label : window->findChildren<QLabel *>())
        if (label->font().bold())
            offered.append(label->text());
    QTEST(offered.join(u'|'), "offered");

    QStringList openBoxes;
    for (const QComboBox *box : window->findChildren<QComboBox *>()) {
        QCOMPARE(box->currentText(), u"0"_s);
        if (box->isEnabled())
            openBoxes.append(box->objectName());
    }
    QTEST(openBoxes.join(u' '), "open");

    QStringList fixed;
    for (const QString &box : {u"txtCore"_s, u"txtCoreNet"_s, u"txtIGS"_s})
        fixed.append(control<QLineEdit>(window, box)->text());
    QTEST(fixed.join(u' '), "fixed");
    QCOMPARE(control<QComboBox>(window, u"cboNetwork"_s)->count(), 9);
}

void TestCustomizeLayout::refusesUnknownSystems_data()
{
    QTest::addColumn<QString>("generic");
    QTest::addColumn<QString>("systemType");
    QTest::newRow("type of another generic") << "2711"
                                             << "Z1 - 5";
    QTest::newRow("generic without loops") << "1411"
                                           << "Vela 2";
    QTest::newRow("no generic") << "N/A"
                                << "Z1 - 5";
    QTest::newRow("typed condition") << "2711"
                                     << "' OR 'a' = 'a";
}

void TestCustomizeLayout::refusesUnknownSystems()
{
    QFETCH(QString, generic);
    QFETCH(QString, systemType);
    QCOMPARE(errorOf([&] { open(generic, systemType, Z1); }), Error::own(1).number);
    QVERIFY(!m_layout->UserInterfacehWnd());
}

void TestCustomizeLayout::checksTheCounts_data()
{
    QTest::addColumn<QString>("chassis");
    QTest::addColumn<QString>("expanders");
    QTest::addColumn<QString>("cabinets");
    QTest::addColumn<QString>("message");
    QTest::newRow("no gateway") << "0"
                                << ""
                                << "0"
                                << "At least 1 Media Gateway must be selected";
    QTest::newRow("too many expanders") << "2"
                                        << "3"
                                        << "0"
                                        << "Number of chassis expanders can not be greater than the number of chassis";
    QTest::newRow("as many expanders") << "2"
                                       << "2"
                                       << "0"
                                       << "";
    QTest::newRow("cabinet alone") << ""
                                   << "0"
                                   << "1"
                                   << "";
}

void TestCustomizeLayout::checksTheCounts()
{
    QFETCH(QString, chassis);
    QFETCH(QString, expanders);
    QFETCH(QString, cabinets);
    QFETCH(QString, message);

    open(u"2811"_s, u"QN 6000E"_s, QN);
    QSignalSpy killed(m_layout.get(), &clsCustomizeLayout::KillCustomLayout);
    enter(u"cboChassis"_s, chassis);
    enter(u"cboChassisExp"_s, expanders);
    enter(u"cboCab"_s, cabinets);
    if (!message.isEmpty())
        m_answers.expect(message);
    QTest::keyClick(control<QComboBox>(m_layout->UserInterfacehWnd(), u"cboCab"_s)->lineEdit(), Qt::Key_Return);

    QVERIFY(m_layout->UserInterfacehWnd()->isVisible());
    QCOMPARE(killed.size(), message.isEmpty() ? 1 : 0);
    if (!killed.isEmpty())
        QCOMPARE(killed[0][0].toBool(), false);
    QCOMPARE(m_layout->iModuleMGExpansion, chassis.toInt());
    QCOMPARE(m_layout->iModuleMGCabinet, cabinets.toInt());
}

void TestCustomizeLayout::keepsCountsWhenCancelled()
{
    QSignalSpy killed(m_layout.get(), &clsCustomizeLayout::KillCustomLayout);
    open(u"2711"_s, u"Z1 - 8"_s, Z1);
    enter(u"cboIPE"_s, u"7"_s);
    closeByUser(m_layout->UserInterfacehWnd());

    QVERIFY(!m_layout->UserInterfacehWnd());
    QCOMPARE(killed.size(), 1);
    QCOMPARE(killed[0][0].toBool(), true);
    QCOMPARE(m_layout->iModulesCore, 2);
    QCOMPARE(m_layout->iModuleIPE, 7);
}

QTEST_MAIN(TestCustomizeLayout)
#include "testcustomizelayout.moc"
