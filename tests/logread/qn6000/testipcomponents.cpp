#include "app/common/state/codes.h"
#include "app/logread/qn6000/ipcomponents.h"
#include "tests/support/failureof.h"
#include "tests/support/markedlog.h"

#include <QTest>

using namespace Qt::StringLiterals;

namespace {

const QByteArray titles =
    "=> STAT SS\n"
    "NODE  HOSTNAME     ELANIP          LDR  SRV     APPS       PBXLINK     PBXLINK     PBXLINK   CONNECTID\n"
    "ID                                                         STATE       DATE        TIME      ID\n";
const QByteArray server =
    "277   TOLK1        10.10.2.6       NO   TOLK    LTPS       LINK UP     03/05/2024  10:16:00  0x20\n";
const QByteArray hardware =
    "TYPE: TOLK\nLOCATION: 4 0 7\nProduct Eng.Code: QBTK01AA R1\nSerial Number: SN0002\nMemory Size: 2048 MB\n"
    "Disk Size: 40 GB\n";

/// A later release says of the link and the applications below the table.
const QByteArray laterPrint =
    "=> STAT SS\n"
    "NODE  HOSTNAME     ELANIP          LDR  SRV     PBXLINK                                             NAME \n"
    "ID                                              REG/UNRE                                                 \n"
    "1000  ss1          10.0.0.11       N/A  SS      REG                                                 one  \n"
    "APPS: LTPS  GK\nCONNECTID: 7\n=> ****\n"
    "1001  ss2          10.0.0.12       N/A  SS      REG                                                 two  \n";

}

class TestIpComponents : public QObject {
    Q_OBJECT
private Q_SLOTS:
    void component();
    void laterForm();
    void withoutTable_data();
    void withoutTable();
    void outOfOrder_data();
    void outOfOrder();
    void failures_data();
    void failures();
};

void TestIpComponents::component()
{
    const QByteArray print = titles + server
        + "          \n                                                GK\nCONNECTID: 0x20\n" + hardware;
    LoadedSite site;
    ReadSignallingServers(MarkedLog({{"SIGSERVER", print}}).path(), site);
    QVERIFY(site.glbIpServersPresent.serverFound && site.glbIpServersPresent.tablePresent);
    QCOMPARE(site.glbIpComponents.size(), 1);
    const clsIPNetworkComponent &found = *site.glbIpComponents[0];
    QCOMPARE(QStringList({found.NODEID, found.HOSTNAME, found.ELANIP, found.SVR, found.CONNECTID, found.HW_Type,
                 found.HW_Location, found.HW_EngCode, found.HW_SerialNo, found.HW_Memory, found.HW_Disk}),
        QStringList({u"277"_s, u"TOLK1"_s, u"10.10.2.6"_s, u"TOLK"_s, u"0x20"_s, u"TOLK"_s, u"4 0 7"_s,
            u"QBTK01AA-SS"_s, u"SN0002"_s, u"2048"_s, u"40 GB"_s}));
    QCOMPARE(found.APPS, QStringList({u"LTPS"_s, u"GK"_s}));
    QCOMPARE(found.PBXLINK_DATE, QDateTime({2024, 5, 3}, {10, 16}));
    QVERIFY(found.PBXLINK_STATEUP && !found.LDR);
}

/// A capture keeps the roles as they are.
void TestIpComponents::laterForm()
{
    QList<std::shared_ptr<clsIPNetworkComponent>> components;
    const Capture capture(">LD 117\n" + laterPrint);
    QVERIFY(ReadSignallingServersLd117(capture.path(), false, components));
    QCOMPARE(components.size(), 1);
    QCOMPARE(components[0]->SVR, u"SS"_s);
    QCOMPARE(components[0]->HW_Type, u"HRB2700"_s);
    QCOMPARE(components[0]->APPS, QStringList({u"LTPS"_s, u"GK"_s}));
    QVERIFY(components[0]->PBXLINK_STATEUP && !components[0]->PBXLINK_DATE.isValid());
}

void TestIpComponents::withoutTable_data()
{
    QTest::addColumn<QByteArray>("capture");
    QTest::addColumn<bool>("hasGateways");
    QTest::addColumn<bool>("found");
    QTest::newRow("no titles, gateways") << QByteArray("LD 117\nSTAT SS\nOVL003\n>\n") << true << true;
    QTest::newRow("no titles, no gateways") << QByteArray("LD 117\nSTAT SS\nOVL003\n>\n") << false << false;
    for (const char *refusal : {"OVL003", "OVL014", "OVL309"})
        QTest::newRow(refusal) << QByteArray("LD 117\n") + refusal + "\n>\n" << true << false;
}

void TestIpComponents::withoutTable()
{
    QFETCH(QByteArray, capture);
    QFETCH(bool, hasGateways);
    QFETCH(bool, found);
    QList<std::shared_ptr<clsIPNetworkComponent>> components(1);
    QCOMPARE(ReadSignallingServersLd117(Capture(capture).path(), hasGateways, components), found);
    QVERIFY(components.isEmpty());
}

void TestIpComponents::outOfOrder_data()
{
    QTest::addColumn<int>("model");
    QTest::addColumn<QByteArray>("answer");
    QTest::addColumn<bool>("isTold");
    QTest::newRow("refused") << int(Z1) << QByteArray("NPR0044\n") << true;
    QTest::newRow("without the overlay") << int(QN) << QByteArray("OVL003\n") << false;
    QTest::newRow("other text") << int(QN) << QByteArray("NO SERVERS\n") << false;
    QTest::newRow("silent, with media gateways") << int(QN) << QByteArray() << true;
    QTest::newRow("silent, without") << int(Z1) << QByteArray() << false;
}

/// Not every switch has signalling servers.
void TestIpComponents::outOfOrder()
{
    QFETCH(QByteArray, answer);
    QFETCH(int, model);
    LoadedSite site;
    site.glbSysModel = model;
    const MarkedLog log({{"SIGSERVER", "=> STAT SS\n" + answer + "=> ****"}});
    ReadSignallingServers(log.path(), site);
    QVERIFY(!site.glbIpServersPresent.tablePresent);
    QTEST(site.glbErrors.join(u'\n').contains(u"Out of order: LD 117 / STAT SS\r"), "isTold");
}

void TestIpComponents::failures_data()
{
    QTest::addColumn<QByteArray>("print");
    QTest::addColumn<QString>("failure");
    const auto changed = [](QByteArray text, const char *before, const char *after) {
        return text.replace(before, after);
    };
    const QByteArray connection = "CONNECTID: 0x20\n";
    QTest::newRow("refused too late") << QByteArray("=> STAT\nOVL309\n")
                                      << "LD 117-STAT SS command not found - unable to read IP Network equipment "
                                         "Information";
    QTest::newRow("second title") << titles.left(titles.indexOf("ID   "))
                                  << u"LD 117 header not found - unable to read IP Network equipment Information"_s;
    QTest::newRow("leader") << titles + changed(server, "NO ", "no ") + connection
                            << u"Invalid LDR information in 'STAT SS' print"_s;
    QTest::newRow("date") << titles + changed(server, "03/05", "AB/05") + connection
                          << u"Invalid Date information in 'STAT SS' print"_s;
    QTest::newRow("connection") << titles + server
                                << u"LD 117-STAT SS data not found - unable to read CONNECTID data"_s;
    QTest::newRow("hardware") << titles + server + connection + changed(hardware, "Serial Number", "Serial")
                              << u"Invalid Serial Number information in 'STAT SS' print"_s;
}

void TestIpComponents::failures()
{
    QFETCH(QByteArray, print);
    QFETCH(QString, failure);
    LoadedSite site;
    const MarkedLog log({{"SIGSERVER", print}});
    QCOMPARE(failureOf([&] { ReadSignallingServers(log.path(), site); }), u"504 "_s + failure);
}

QTEST_GUILESS_MAIN(TestIpComponents)
#include "testipcomponents.moc"
