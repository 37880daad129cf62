#include "app/common/state/codes.h"
#include "app/common/state/licences.h"
#include "app/logread/qn6000/portcounts.h"
#include "tests/support/facts.h"
#include "tests/support/failureof.h"
#include "tests/support/markedlog.h"

#include <functional>
#include <QTest>

using namespace Qt::StringLiterals;

class TestPortCounts : public QObject {
    Q_OBJECT
private Q_SLOTS:
    void init();
    void announcements();
    void music_data();
    void music();
    void voiceGateways();
    void toneReceivers();
    void toneReceiversOnShelves();
    void toneReceiversOfOldRelease();
    void tdmPorts();
    void conferences();
    void dectUnits_data();
    void dectUnits();
    void dectVisitors();
    void gatewayDown_data();
    void gatewayDown();
    void officeSets();
    void failures_data();
    void failures();

private:
    PartCodes m_codes = shippedPartCodes();
    LoadedSite m_site;
    QList<tGatewayShelf> &m_gateways = m_site.glbGatewayShelves;
};

/// Two gateways that are up, one that is down, and a phantom.
void TestPortCounts::init()
{
    m_site = {};
    m_site.glbSysSize = Large;
    m_site.glbSysModel = QN;
    m_site.glbReleaseMajor = u"25"_s;
    for (const QString &place : {u"0040"_s, u"0041"_s, u"0080"_s, u"0960"_s}) {
        tGatewayShelf gateway;
        gateway.sSuperloop = place.left(3);
        gateway.sShelf = place.right(1);
        gateway.lgStatus = place < u"008"_s ? eGatewayStatus::Up : eGatewayStatus::Down;
        gateway.bPhantom = place > u"09"_s;
        m_gateways.append(gateway);
    }
}

void TestPortCounts::announcements()
{
    const MarkedLog log({{"RANCON",
        "TYPE: RAN\nTN   004 0\nTN   004 0 05 00\nTYPE RAN\nCONN 004\nTN   004 0 05 01\nCONN   7\nTN   004 0 05 "
        "02\nCONN 112\nREQ PRT\n"
        "TYPE: RAN\nTN   008 0\nTN   008 0 05 00\nCONN 004\nREQ PRT\nTYPE: RAN\nTN   \nREQ"}});
    CountRanConPerGateway(log.path(), m_gateways);
    QCOMPARE(m_gateways[0].iRanCon, 123);
    QCOMPARE(m_gateways[0].aSlots[5].iRanConPorts, 123);
    QCOMPARE(m_gateways[2].iRanCon, 0);
}

void TestPortCounts::music_data()
{
    QTest::addColumn<int>("licences");
    QTest::addColumn<QList<int>>("ports"); // on card 5, on card 9, on the gateway
    QTest::newRow("more licences than ports") << 10 << QList<int>{8, 2, 10};
    QTest::newRow("fewer") << 3 << QList<int>{3, 0, 3};
    QTest::newRow("none") << 0 << QList<int>{0, 0, 0};
}

/// Three ports on one card and one on another share the licences.
void TestPortCounts::music()
{
    QFETCH(int, licences);
    const MarkedLog log({{"MUSCON",
        "TYPE: MUS\nTN   004 0\nTN   004 0 05 00\nTYPE MUS\nTN   004 0 05 01\nTYPE MUS\nTN   004 0 05 02\nTYPE MUS\n"
        "TN   004 0 09 00\nTYPE MUS\nREQ"}});
    QStringList warnings;
    CountMusConPerGateway(log.path(), licences, m_gateways, warnings);
    const tGatewayShelf &gateway = m_gateways[0];
    const QList<int> ports = {gateway.aSlots[5].iMusConPorts, gateway.aSlots[9].iMusConPorts, gateway.iMusCon};
    QTEST(ports, "ports");
    QCOMPARE(warnings.size(), licences > 0 ? 1 : 0);
}

void TestPortCounts::voiceGateways()
{
    tGatewayShelf &gateway = m_gateways[0];
    gateway.aSlots[3].sCard = m_codes.DspExcludedCardPrefix + u'A';
    gateway.aDaughterboards = {{{u"QBDB96AA"_s, 11, 0}, {u"QBDB96AA"_s, 0, 0}}};
    const MarkedLog log({{"DSP",
        "TYPE: VGW\nTN   004 0\nTN   004 0 12 00\nTYPE VGW\nTN   004 0 03 00\nTYPE VGW\nTN   004 0 02 00\nTYPE "
        "VGW\nREQ"}});
    gateway.aSilentPorts = {12, 13}; // nothing is configured on the second one
    CountDspPerGateway(log.path(), m_codes, m_site);
    QCOMPARE(gateway.iDspAvailable, 2);
    QCOMPARE(gateway.aSlots[0].iDspPorts, 1);
    QCOMPARE(gateway.aSlots[2].iDspPorts, 1);
    QCOMPARE(gateway.aSlots[3].iDspPorts, 0);
    QCOMPARE(gateway.aDaughterboards[0].iDspCount, 1);
    QCOMPARE(gateway.aDaughterboards[1].iDspCount, 0);
    QCOMPARE(m_site.glbErrors.size(), 1);
    QVERIFY(m_site.glbErrors[0].contains(u": Daughterboard 004 0 12\r"_s));
}

/// Each card offers what its density says, less the units configured. Those of the controller don't count.
void TestPortCounts::toneReceivers()
{
    const MarkedLog log({{"DTR",
        "TYPE: DTR\nPAGE\nTN   004 0 15 00\nTYPE DTR\nCDEN 8D\nTN   004 0 02 00\nTYPE DTR\nCDEN 8D\nTN   004 0 02 01\n"
        "TYPE DTR\nCDEN 8D\nNACT\nREQ PRT\nTYPE: DTR\nPAGE\nTN   004 1 09 00\nTYPE DTR\nCDEN 4D\nSCH0099\nPAGE\n"
        "TN   008 0 01 00\nTYPE DTR\nCDEN DD\nNACT\nREQ"}});
    CountDtrPerGateway(log.path(), m_site);
    QCOMPARE(m_gateways[0].aSlots[0].iDtrPorts, 1);
    QCOMPARE(m_gateways[0].aSlots[0].iDtrCapacity, 16);
    QCOMPARE(m_gateways[0].aSlots[2].iDtrPorts, 2);
    QCOMPARE(m_gateways[0].iDtrAvailable, 6);
    QCOMPARE(m_gateways[1].iDtrAvailable, 3);
    QCOMPARE(m_gateways[2].iDtrAvailable, 0);
}

void TestPortCounts::toneReceiversOnShelves()
{
    m_site.glbSysModel = Z1;
    m_site.glbShelves.resize(4);
    tSuperloop superloop;
    superloop.iSuperloop = 12;
    superloop.sModule0 = u"N/A"_s;
    superloop.sModule1 = u"03"_s;
    m_site.glbSuperloops = {superloop};
    m_site.glbLoops = {{.sLoopType = u"TERD"_s, .sLoopNumber = u"020"_s}};
    const auto read = [this](const QByteArray &tn) {
        const MarkedLog log({{"DTR", "TYPE: DTR\nPAGE\nTN   " + tn + "\nTYPE DTR\nCDEN 8D\nNACT\nREQ"}});
        return failureOf([&] { CountDtrPerGateway(log.path(), m_site); });
    };
    QCOMPARE(read("012 1 05 00"), QString());
    QCOMPARE(m_site.glbShelves[3].aSlots[5].iDtrPortCount, 1);
    QCOMPARE(read("020 0 05 00"), QString());
    QCOMPARE(read("020 3 05 00"), QString());
    const QString failure = u"524 LD 20 - DTR count: Invalid TN configuration detected: "_s;
    QCOMPARE(read("012 0 05 00"), failure + u"012 0"_s);
    QCOMPARE(read("012 2 05 00"), failure + u"012 2"_s);

    // Without the prints of the controllers no shelf is known.
    m_site.glbShelves.clear();
    m_site.glbSuperloops.clear();
    QCOMPARE(read("012 1 05 00"), QString());
}

void TestPortCounts::toneReceiversOfOldRelease()
{
    const MarkedLog log({{"DTR", "REQ PRT\nTYPE DTR\nPAGE\nTN   004 0 02 00\nTYPE DTR\nCDEN SD\nNACT\nREQ"}});
    QCOMPARE(failureOf([&] { CountDtrPerGateway(log.path(), m_site); }),
        u"524 LD 20 - TYPE DTR command not found - unable to count DTR per Media Gateway"_s);
    m_site.glbReleaseMajor = u"18"_s;
    CountDtrPerGateway(log.path(), m_site);
    QCOMPARE(m_gateways[0].aSlots[2].iDtrPorts, 1);

    // Those of a small system are on its processor.
    m_site.glbSysSize = Small;
    const MarkedLog small({{"DTR", "TYPE: DTR\nPAGE\nTN   00 01\nTYPE DTR\nCDEN SD\nNACT\nREQ"}});
    CountDtrPerGateway(small.path(), m_site);
}

void TestPortCounts::tdmPorts()
{
    const MarkedLog log({{"ACDN",
        "TYPE DNB\nTYPE ACDN\nTN   004 0 01 05 KEY 00\nTN   008 0 01 05 KEY 00\nTN   004 0 01 06 SUPY\nNACT\n"
        "TN   004 0 01 07\nTYPE ACDN\nTN   004 0 02 05"}});
    CountTdmPortsPerGateway(log.path(), m_gateways);
    QCOMPARE(m_gateways[0].iTdmConfigured, 2);
    QCOMPARE(m_gateways[0].aSlots[1].iTdmPorts, 1);
    QCOMPARE(m_gateways[2].iTdmConfigured, 1);
}

/// The list replaces what the print of superloops says, where it names a gateway.
void TestPortCounts::conferences()
{
    m_gateways[0].sVxct01 = u"2"_s;
    m_gateways[1].sVxct01 = u"1"_s;
    const MarkedLog log(
        {{"SUP", "SUPL VXCT0/1"}, {"CEQU", "MGCONF IPMG  PORTS\n *030  004 1 32\n  031\nOVLY\n  032  004 0 8"}});
    CountConferencePortsPerGateway(log.path(), m_gateways);
    QCOMPARE(m_gateways[0].iConferencePorts, 32);
    QCOMPARE(m_gateways[1].iConferencePorts, 32);
}

void TestPortCounts::dectUnits_data()
{
    QTest::addColumn<int>("licences");
    QTest::addColumn<QList<int>>("units");
    QTest::addColumn<QString>("failure");
    QTest::newRow("as licensed") << 2 << QList<int>{1, 1, 0, 0} << u""_s;
    QTest::newRow("with those of type DCS") << 3 << QList<int>{1, 1, 0, 1} << u""_s;
    QTest::newRow("not as licensed") << 4 << QList<int>{1, 1, 0, 0}
                                     << u"538 Invalid count of DECT units per Media Gateway"_s;
}

void TestPortCounts::dectUnits()
{
    QFETCH(int, licences);
    const MarkedLog log({{"DECT",
                             "TYPE: 500\nTN   004 0\nTN   004 0 07 00 VIRTUAL\nWTYP DECT\nTN   004 0 07 01 VIRTUAL\n"
                             "TN   004 1 07 00 PHANTOM\nWTYP DECT"},
        {"VDECT", "TYPE: DCS\nTN   096 0 07 00 PHANTOM\nWTYP DECT"}});
    const QString failure = failureOf([&] { CountDectUnitsPerGateway(log.path(), licences, m_gateways); });
    QTEST(failure, "failure");
    QList<int> units;
    for (const tGatewayShelf &gateway : std::as_const(m_gateways))
        units.append(gateway.iDectUnits);
    QTEST(units, "units");
}

/// A visitor's telephone stands on a phantom gateway and counts where its wireless card is.
void TestPortCounts::dectVisitors()
{
    const QByteArray visitor = "TN   096 0 01 00 PHANTOM\nWTYP DECT\nDMC  004 0 07\nVSIT YES\n";
    const MarkedLog log({{"VDECT",
        "TYPE: DCS\n" + visitor + "TN   096 0 01 01 PHANTOM\nWTYP DECT\nVSIT YES\n"
            + "TN   096 0 01 02 PHANTOM\nWTYP DECT\nDMC  004 0 07\nVSIT NO"}});
    CountDectVisitorsPerGateway(log.path(), 1, m_gateways);
    QCOMPARE(m_gateways[0].iDectVisitors, 1);
    QCOMPARE(m_gateways[0].aSlots[7].iDectVisitors, 1);
    QCOMPARE(failureOf([&] { CountDectVisitorsPerGateway(log.path(), 1, m_gateways); }),
        u"539 Invalid count of DECT Visitors per Media Gateway"_s);
}

void TestPortCounts::gatewayDown_data()
{
    QTest::addColumn<QByteArray>("units");
    QTest::newRow("asked for") << "TN   008 0 07 00 VIRTUAL\nWTYP DECT\nTN   008 0 07 01 VIRTUAL\nWTYP DECT"_ba;
    QTest::newRow("not asked for") << "TN   "_ba;
}

/// It bars no site, but the survey lacks what is on it.
void TestPortCounts::gatewayDown()
{
    QFETCH(QByteArray, units);
    const MarkedLog log({{"MUSCON",
                             "TYPE: MUS\nTN   004 0\nTN   004 0 05 00\nTYPE MUS\nREQ\n"
                             "TYPE: MUS\nTN   008 0\nTN   008 0 05 00\nTYPE MUS\nREQ"},
        {"DECT", "TYPE: 500\nTN   004 0 07 00 VIRTUAL\nWTYP DECT\n" + units},
        {"VDECT", "TYPE: DCS\nTN   096 0 01 00 PHANTOM\nWTYP DECT\nDMC  008 0 07\nVSIT YES"}});
    m_gateways[2].sIpAddress = u"10.10.8.10"_s;
    m_site.glbISMs = makeLicences(m_codes);
    m_site.glbISMs[Licence::MusCon]->sUsed = u"10"_s;
    m_site.glbISMs[Licence::DectUsers]->sUsed = u"3"_s;
    m_site.glbISMs[Licence::DectVisitorUser]->sUsed = u"1"_s;
    QStringList otherWarnings;
    CountMusConPerGateway(log.path(), 10, m_gateways, otherWarnings);
    CountDectUnitsPerGateway(log.path(), 3, m_gateways);
    CountDectVisitorsPerGateway(log.path(), 1, m_gateways);
    WarnOfUncountedPorts(m_site);
    QCOMPARE(m_site.glbErrors,
        QStringList(u"WARNING: The Site Survey lacks 5 music connections, 2 DECT units, 1 DECT visitors\r"
                    "    Their Media Gateways are down, or the LOG file does not name them"_s));

    // More than the licences is no gateway's fault.
    QCOMPARE(failureOf([&] { CountDectUnitsPerGateway(log.path(), 0, m_gateways); }),
        u"538 Invalid count of DECT units per Media Gateway"_s);
}

void TestPortCounts::officeSets()
{
    const MarkedLog log({{"K561X",
        "REQ LTN\nTYPE 5611\n096 0 00 01 TYPE 5611\n096 0 00 02 TYPE 5611 5612\n096 0 00 03 TYPE 5612\nREQ LTN\n"
        "TYPE 5612\n096 0 00 03 TYPE 5612\nREQ ****\n096 0 00 04 TYPE 5612"}});
    ReadVirtualOfficeSets(log.path(), m_site);
    QCOMPARE(m_site.glbSets5611, 2);
    QCOMPARE(m_site.glbSets5612, 1);
}

void TestPortCounts::failures_data()
{
    using Read = std::function<void(const QString &, QList<tGatewayShelf> &)>;
    QTest::addColumn<Read>("read");
    QTest::addColumn<QByteArray>("section");
    QTest::addColumn<QByteArray>("lines");
    QTest::addColumn<QString>("failure");

    const Read announcements = CountRanConPerGateway;
    const QByteArray ran = "TYPE: RAN\nTN   004 0\n";
    QTest::newRow("no command")
        << announcements << QByteArray("RANCON") << QByteArray("TN   004 0")
        << u"514 LD 20 - TYPE RAN command not found - unable to count RAN CON per Media Gateway"_s;
    QTest::newRow("unknown gateway") << announcements << QByteArray("RANCON") << QByteArray("TYPE: RAN\nTN   012 0")
                                     << u"514 LD 20 - RAN calculation: Unrecognized TN configuration detected: 012 0"_s;
    QTest::newRow("no card") << announcements << QByteArray("RANCON") << ran + "CONN 004"
                             << u"514 No Card information identified for RAN CON port on Mediagateway 004 0"_s;
    QTest::newRow("card") << announcements << QByteArray("RANCON") << ran + "TN   004 0 X5 00\nCONN 004"
                          << u"514 Invalid Card information for RAN CON port on Mediagateway 004 0"_s;
    QTest::newRow("card outside the gateway") << announcements << QByteArray("RANCON")
                                              << ran + "TN   004 0 24 00\nCONN 004" << u"514 Subscript out of range"_s;
    QTest::newRow("connections") << announcements << QByteArray("RANCON") << ran + "TN   004 0 05 00\nCONN"
                                 << u"514 Invalid number of connection for RAN CON port on Mediagateway 004 0"_s;

    const Read music = [](const QString &log, QList<tGatewayShelf> &gateways) {
        QStringList warnings;
        CountMusConPerGateway(log, 1, gateways, warnings);
    };
    QTest::newRow("music card") << music << QByteArray("MUSCON")
                                << QByteArray("TYPE: MUS\nTN   004 0\nTN   004 0 X5\nTYPE MUS")
                                << u"515 Invalid Card information for for MUS CON port on Mediagateway 004 0"_s;

    const Read tdm = CountTdmPortsPerGateway;
    QTest::newRow("TDM gateway")
        << tdm << QByteArray("ACDN") << QByteArray("TYPE ACDN\nTN   012 0 01 05")
        << u"517 TDM port count (LD 20 - DNB): Unrecognized TN configuration detected: 012 0"_s;

    const Read visitors = [](const QString &log, QList<tGatewayShelf> &gateways) {
        CountDectVisitorsPerGateway(log, 0, gateways);
    };
    const QString dect = u"539 DECT Visitors calculation (LD 20 - DCS): Unrecognized TN configuration detected: \r"_s;
    QTest::newRow("no phantom") << visitors << QByteArray("VDECT") << QByteArray("TYPE DCS\nTN   004 0 01 00 PHANTOM")
                                << dect + u"004 0 is not a valid Phantom TN"_s;
    QTest::newRow("wireless card") << visitors << QByteArray("VDECT")
                                   << QByteArray("TYPE DCS\nTN   096 0 01 00 PHANTOM\nDMC  012 0 07")
                                   << dect + u"012 0 is not a valid TN"_s;

    const Read conferences = CountConferencePortsPerGateway;
    const QString list = u" - unable to read Conference Ports Information in CEQU print"_s;
    QTest::newRow("no conferences") << conferences << QByteArray("CEQU") << QByteArray("OVLY")
                                    << u"522 CONF Information not found"_s + list;
    QTest::newRow("conference loop") << conferences << QByteArray("CEQU") << QByteArray("MGCONF IPMG PORTS\n     XX")
                                     << u"522 Invalid Loop number found in CONF Information"_s + list;
    QTest::newRow("conference ports") << conferences << QByteArray("CEQU")
                                      << QByteArray("MGCONF IPMG PORTS\n  030  004 0")
                                      << u"522 Invalid number of Ports found in CONF Information"_s + list;
}

void TestPortCounts::failures()
{
    using Read = std::function<void(const QString &, QList<tGatewayShelf> &)>;
    QFETCH(Read, read);
    QFETCH(QByteArray, section);
    QFETCH(QByteArray, lines);
    QFETCH(QString, failure);
    const MarkedLog log({{"SUP", "SUPL"}, {section, lines}});
    QCOMPARE(failureOf([&] { read(log.path(), m_gateways); }), failure);
}

QTEST_GUILESS_MAIN(TestPortCounts)
#include "testportcounts.moc"
