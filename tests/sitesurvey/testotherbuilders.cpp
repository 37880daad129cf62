/*
 * Builds surveys for small and large systems, older and later, and compares the stored rows:
 * system profile, network equipment, licences, cabinets and gateways. The tests write their input
 * straight into the site, with addCabinet and addGateway for the bulky parts, then run a whole
 * build and query the result. Some inputs are awkward on purpose, such as long texts, repeated
 * names and half-filled locations, to show what is trimmed, cut, replaced by 0 or refused.
 */
#include "BFLAYOUT/survey/codes.h"
#include "tests/sitesurvey/madeupsite.h"

using namespace Qt::StringLiterals;

namespace {

// Slots are numbered from 1 and kept under 10 * cabinet + number, so the eighth word for cabinet 3
// is slot 38. A tenth word would run into the next cabinet's range.
void addCabinet(LoadedSite &site, int cabinet, const QString &kinds)
{
    for (int number = 1; const QString &kind : kinds.split(u' ')) {
        site.glbCabinetSlots[10 * cabinet + number] = {
            .sSlotKind = kind, .sCardName = u"UNEQUIPPED"_s, .sSlotNumber = QString::number(number)};
        ++number;
    }
}

/// With cards in the slots 0 and 7 only.
tGatewayShelf &addGateway(LoadedSite &site, int type)
{
    // The reference is good only until the next gateway is added, which may move the list, so
    // callers use it at once.
    tGatewayShelf &gateway = site.glbGatewayShelves.emplace_back(
        tGatewayShelf{.lgStatus = eGatewayStatus::Up, .bHasExpansion = true, .lgGatewayType = type});
    // Has to come before the two cards, which it would otherwise overwrite.
    gateway.aSlots.fill({.sCard = u"NOSLOT"_s});
    gateway.aSlots[0] = {.sCard = u"A-CARD-OF-LONG-NAME"_s, .sSlotNo = u"0"_s};
    gateway.aSlots[7] = {.sCard = u"FREE"_s, .sSlotNo = u"7"_s};
    return gateway;
}

}

class TestOtherBuilders : public QObject {
    Q_OBJECT
private Q_SLOTS:
    void systemId_data();
    void systemId();
    void networkEquipment_data();
    void networkEquipment();
    void textsAreStoredWhole();
    void refusedRowsAreNamed();
    void smallOlderWithoutHardware();
    void cabinets();
    void callServersAndGateways();
};

void TestOtherBuilders::systemId_data()
{
    QTest::addColumn<QString>("profile");
    QTest::newRow("NA") << "SERIAL-NUMBER|8|0|123";
    QTest::newRow("CALA") << "SERIAL-NUMBER|8|0|123";
    // Here the site's ID replaces the serial number. Its leading zero shows that the column keeps
    // text.
    QTest::newRow("EUROPE") << "0123|8|0|123";
}

void TestOtherBuilders::systemId()
{
    MadeUpSite made(MadeUpSite::SmallOlder);
    // The name of the data row doubles as the region.
    made.program.load.glbLoadRegion = QLatin1StringView(QTest::currentDataTag());
    made.site.glbSerialNo = u"SERIAL-NUMBER"_s;
    made.site.glbSiteId = u"0123"_s;
    QVERIFY(made.build());
    QTEST(made.rows("SELECT SystemID, DB_version1, DB_version2, DB_version3 FROM SystemProfile"), "profile");
}

void TestOtherBuilders::networkEquipment_data()
{
    QTest::addColumn<MadeUpSite::System>("system");
    QTest::addColumn<bool>("hasServer");
    QTest::addColumn<QString>("row");
    // The first gap is the server's role on older systems and the hardware type on later ones. The
    // second takes the flags of the applications.
    const QString row = u"0|1|3|0|7| |%1|1|10.0.0.1|1024|0|%2|host"_s;
    QTest::newRow("large older") << MadeUpSite::WithCoreModules << true << row.arg(u"ROLE", u"YXXXYXXYX");
    QTest::newRow("small older") << MadeUpSite::SmallOlder << true << row.arg(u"ROLE", u"YXXXYXXYX");
    // Older systems list equipment only if an IP server was found, while the later ones below do
    // so without one.
    QTest::newRow("older without a server") << MadeUpSite::SmallOlder << false << "";
    QTest::newRow("large later") << MadeUpSite::LargeLater << false << row.arg(u"TYPE", u"YXXXYXXYX");
    QTest::newRow("small later") << MadeUpSite::SmallLater << false << row.arg(u"TYPE", u"XXXXXXXXX");
}

void TestOtherBuilders::networkEquipment()
{
    QFETCH(MadeUpSite::System, system);
    QFETCH(bool, hasServer);
    MadeUpSite made(system);
    made.site.glbIpServersPresent.serverFound = hasServer;
    // Blanks around texts are dropped. Of the location, 3 and 7 are stored, 4A becomes 0 as it is
    // no number, and 9 is left out. Likewise 1024MB gives 1024 and N/A 40 gives 0.
    made.addComponent() = {.SVR = u" ROLE"_s,
        .HW_Type = u"TYPE "_s,
        .HW_Location = u"  3   4A 7 9"_s,
        .HW_EngCode = u"   "_s,
        .HW_Memory = u"1024MB"_s,
        .HW_Disk = u"N/A 40"_s,
        .PBXLINK_STATEUP = true,
        .APPS = {u"VGW"_s, u"vtrk"_s, u"GK"_s, u"LTPS"_s},
        .ELANIP = u"10.0.0.1 "_s,
        .HOSTNAME = u" host"_s};
    QVERIFY(made.build());
    QTEST(made.rows("SELECT * FROM NtwkEquipment"), "row");
}

void TestOtherBuilders::textsAreStoredWhole()
{
    // Quotes, placeholders, a semicolon, a comment mark and a backslash would each disturb a
    // statement or a list put together from text, and 5000 letters beyond ASCII test the length.
    const QString text = u"\"a\",'b') {%1} ?; DROP TABLE Licenses; --\\"_s + QString(5000, u'é') + u'"';
    MadeUpSite made(MadeUpSite::WithCoreModules);
    made.site.glbSiteId = made.addShelf().sModuleText = made.addComponent().HOSTNAME = text;
    made.site.glbISMs[0]->sUsed = text;
    made.site.glbIpServersPresent.serverFound = true;
    QVERIFY(made.build());

    // The tables are joined without a condition, so a single line comes back only if each of them
    // contributes exactly one row.
    QCOMPARE(made.rows("SELECT SystemID, FREENAME, Hostname, USED FROM SystemProfile, AllModules, NtwkEquipment, "
                       "Licenses WHERE ModuleID = 0 AND NAME = 'ACD AGENTS'"),
        QStringList(4, text).join(u'|'));
    QCOMPARE(made.site.glbErrors, QStringList());
}

void TestOtherBuilders::refusedRowsAreNamed()
{
    MadeUpSite made(MadeUpSite::LargeLater);
    // The two keys differ only in case, and the survey keeps the first without noting an error.
    // The semicolons inside the values must not end a statement.
    made.changeReferenceData("DROP TABLE CROSSREF_MNE_ENGCODE;"
                             "CREATE TABLE CROSSREF_MNE_ENGCODE (ZV_MNE, IPE_shelf, Eng_Code);"
                             "INSERT INTO CROSSREF_MNE_ENGCODE VALUES ('TDS', 0, 'A;'), ('tds', 1, 'B;')");
    // The second licence of the same name is refused, but the build goes on, one row short, and
    // glbErrors names what is lacking.
    made.site.glbISMs[1]->sName = made.site.glbISMs[0]->sName;
    made.answers.expect(u"lacks this row of Licenses"_s);
    QVERIFY(made.build());

    QCOMPARE(made.rows("SELECT * FROM CROSSREF_MNE_ENGCODE"), u"TDS|0|A;");
    QCOMPARE(made.rows("SELECT count(*) FROM Licenses"), QString::number(Licence::Count - 1));
    QCOMPARE(made.site.glbErrors.size(), 1);
    QVERIFY(made.site.glbErrors[0].contains(u"Licenses: NAME,\"ACD AGENTS\""));
}

// Without the hardware section neither licences nor equipment are stored, even though a server was
// found. The reference table is copied all the same.
void TestOtherBuilders::smallOlderWithoutHardware()
{
    MadeUpSite made(MadeUpSite::SmallOlder);
    made.site.glbCequMissing = true;
    made.site.glbIpServersPresent.serverFound = true;
    made.addComponent();
    QVERIFY(made.build());

    QCOMPARE(made.rows("SELECT NAME FROM Licenses UNION SELECT EQUIPT_ID FROM NtwkEquipment"), u"");
    QCOMPARE(made.rows("SELECT count(*) > 0 FROM CROSSREF_MNE_ENGCODE"), u"1");
    QCOMPARE(made.site.glbModuleTypes.sCarFm, Survey::NoSuchModule);
}

void TestOtherBuilders::cabinets()
{
    MadeUpSite made(MadeUpSite::SmallLaterWithCore);
    made.site.glbCpuConfig.sCpuCode = u"A-CARD-OF-LONG-NAME"_s;
    addCabinet(made.site, 0, u"NOSLOT IPE PRI2"_s); // a chassis without expander
    addCabinet(made.site, 1, u"NOCAB IPE"_s);
    // Slot 8 belongs to the expander, so this cabinet yields two modules, 3 on tier 0 and 4 on
    // tier 1. Cabinet 1 begins with NOCAB and yields none.
    addCabinet(made.site, 3, u"FREE NOSLOT NOSLOT NOSLOT NOSLOT NOSLOT NOCAB MISP"_s);
    made.site.glbCabinetSlots[38].sCardCode = u"QBMP01AA"_s;
    QVERIFY(made.build());

    QCOMPARE(made.rows("SELECT ModuleID, Col, Tier, Module_No, EngCode, Type, ShelfNo, IPAddress FROM AllModulesQN"),
        u"1|0|0|99|QBCS0200|5|0|, 2|0|0|0|QBMG0200|6|0|0, 3|3|0|3|QBMG0200|6|0|3, 4|3|1|3|QBMG0210|7|1|3");
    // An IPE slot without a card reads Not Available, PRI2 is deduced from the kind and gets
    // action 2, and the MISP slot shows its card code. One call of arg fills both %1.
    QCOMPARE(made.rows("SELECT Module_ID, Slot_No, CardID, ActionToRun FROM AllUEMQN"),
        u"1|0|A-CARD-OF-LO|1, 2|0|%1|1, 2|2|Not Available|1, 2|3|PRI2|2, 3|0|%1|1, 3|1|UNEQUIPPED|1, 4|8|QBMP01AA|1"_s
            .arg(made.program.codes.SscCpuEngCode));
}

void TestOtherBuilders::callServersAndGateways()
{
    MadeUpSite made(MadeUpSite::LargeLater);
    made.site.glbCoreCards[0][14].sCode = made.site.glbCoreCards[1][16].sCode = u"CPU"_s;
    // A gateway that is down gets no module but keeps its column, so the next one stands in column
    // 2.
    addGateway(made.site, eGatewayType::MGC).lgStatus = eGatewayStatus::Down;
    addGateway(made.site, eGatewayType::SSC);
    addGateway(made.site, eGatewayType::MGC);
    addGateway(made.site, eGatewayType::MGS).bHasExpansion = false;
    QVERIFY(made.build());

    QCOMPARE(made.rows("SELECT ModuleID, Col, Tier, Module_No, EngCode, Type FROM AllModulesQN"),
        u"1|0|1|99|QBCS0100|4, 2|2|0|0|QBMC0100|8, 3|3|0|0|QBMG0100|6, 4|3|1|0|QBMG0110|7, 5|4|0|0||6");
    // The SSC keeps the slots 0 and 7 in one module despite its expansion flag, while the MGC puts
    // slot 7 into a module of its own, 4.
    QCOMPARE(made.rows("SELECT Module_ID, Slot_No, CardID FROM AllUEMQN WHERE Module_ID < 5"),
        u"1|0|UNEQUIPPED, 1|1|CPU, 1|2|UNEQUIPPED, 2|0|A-CARD-OF-LO, 2|7|UNEQUIPPED, 3|0|A-CARD-OF-LO, 4|7|UNEQUIPPED");
}

QTEST_GUILESS_MAIN(TestOtherBuilders)
#include "testotherbuilders.moc"
