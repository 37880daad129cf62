#include "CUSTOMIZELAYOUT/clscustomizelayout.h"
#include "platform/database/database.h"
#include "platform/files/files.h"
#include "platform/settings/settings.h"
#include "tests/dialogs/controls.h"
#include "tests/platform/errorof.h"
#include "tests/support/preparedanswers.h"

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
    void refusesUnknownSystems();
    void checksTheCounts_data();
    void checksTheCounts();
    void keepsCountsWhenCancelled();

private:
    void open(const QString &generic, const QString &systemType);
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

void TestCustomizeLayout::open(const QString &generic, const QString &systemType)
{
    m_layout->sGeneric = generic;
    m_layout->sSystemType = systemType;
    m_layout->veSystemModel = systemType.startsWith(u"QN") ? QN : Z1;
    m_layout->Show();
}

void TestCustomizeLayout::offersWhatTheSystemTakes_data()
{
    QTest::addColumn<QString>("system"); // generic, type, release
    QTest::addColumn<bool>("isFNF");
    QTest::addColumn<QString>("offered"); // captions in bold
    QTest::addColumn<QString>("open"); // boxes that the user can change
    QTest::addColumn<QString>("fixed"); // core, core/network and IGS modules

    const auto row = [](const char *name, const char *system, bool isFNF, const QString &offered, const QString &open,
                         const char *fixed) { QTest::newRow(name) << system << isFNF << offered << open << fixed; };

    const QString modules = u"CORE - COR|NETWORK - NET|IPE - IPE|Wall-Mounted - WM|IGS - "_s;
    const QString moduleBoxes = u"cboNetwork cboIPE cboWallMounted"_s;
    row("core and network", "2711|Z1 - 8|25.4", false, modules, moduleBoxes, "2 0 1");
    row("with FNF", "2711|Z1 - 8|25.4", true, modules, moduleBoxes, "2 0 0");
    row("core without network", "1121|Z1 - 5|3", false, u"CORE/NET - CNT"_s, {}, "0 2 0");
    row("16 loops, codes x and none", "1321|Z1 - 5|3", false, u"CORE/NET - CNT|NETWORK - x|IPE - "_s,
        u"cboNetwork cboIPE"_s, "0 1 0");

    const QString gateways = u"Call Server - CS|Chassis - MG|Chassis Expander - EXP|Cabinet - CAB"_s;
    const QString gatewayBoxes = u"cboCallServer cboChassis cboChassisExp cboCab"_s;
    row("later family", "2811|QN 6000E|3", false, gateways + u"|COTS SS"_s, gatewayBoxes + u" cboCOTS"_s, "0 0 0");
    row("before COTS", "2811|QN 6000E|2.5", false, gateways, gatewayBoxes, "0 0 0");
    row("after COTS", "2811|QN 6000E|15", false, gateways, gatewayBoxes, "0 0 0");
}

void TestCustomizeLayout::offersWhatTheSystemTakes()
{
    QFETCH(QString, system);
    QFETCH(bool, isFNF);

    open(u"2811"_s, u"QN 6000E"_s); // whose offers must not stay
    const QStringList parts = system.split(u'|');
    m_layout->sSystemRelease = parts[2];
    m_layout->bIsFNF = isFNF;
    open(parts[0], parts[1]);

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

void TestCustomizeLayout::refusesUnknownSystems()
{
    const auto errorFor = [this](const QString &generic, const QString &systemType) {
        return errorOf([&] { open(generic, systemType); });
    };
    const qint32 unknown = Error::own(1).number;
    QCOMPARE(errorFor(u"2711"_s, u"Z1 - 5"_s), unknown);
    QCOMPARE(errorFor(u"1411"_s, u"Vela 2"_s), unknown); // its generic has no loop limit
    QCOMPARE(errorFor(u"N/A"_s, u"Z1 - 5"_s), unknown);
    QCOMPARE(errorFor(u"2711"_s, u"' OR 'a' = 'a"_s), unknown);
    QVERIFY(!m_layout->UserInterfacehWnd());
}

void TestCustomizeLayout::checksTheCounts_data()
{
    QTest::addColumn<QString>("chassis");
    QTest::addColumn<QString>("expanders");
    QTest::addColumn<QString>("cabinets");
    QTest::addColumn<QString>("message");

    const auto row = [](const char *name, const QStringList &counts, const char *message) {
        QTest::newRow(name) << counts[0] << counts[1] << counts[2] << message;
    };
    row("no gateway", {u"0"_s, {}, u"0"_s}, "At least 1 Media Gateway must be selected");
    row("too many expanders", {u"2"_s, u"3"_s, u"0"_s},
        "Number of chassis expanders can not be greater than the number of chassis");
    row("as many expanders", {u"2"_s, u"2"_s, u"0"_s}, "");
    row("cabinet alone", {{}, u"0"_s, u"1"_s}, "");
}

void TestCustomizeLayout::checksTheCounts()
{
    QFETCH(QString, chassis);
    QFETCH(QString, expanders);
    QFETCH(QString, cabinets);
    QFETCH(QString, message);

    open(u"2811"_s, u"QN 6000E"_s);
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
    open(u"2711"_s, u"Z1 - 8"_s);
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
