#include "app/common/state/codes.h"
#include "app/common/state/slottexts.h"
#include "app/logread/cards/portfigures.h"
#include "tests/support/failureof.h"

#include <QTest>

using namespace Qt::StringLiterals;

class TestPortFigures : public QObject {
    Q_OBJECT
private Q_SLOTS:
    void shelves();
    void cabinets();
    void cardKinds_data();
    void cardKinds();
    void wrongPlaces_data();
    void wrongPlaces();

private:
    /// Superloop 12 with the modules 2 and 3, superloop 16 with module 1 only.
    static LoadedSite largeSite();
    static void allocateAll(LoadedSite &site);
};

LoadedSite TestPortFigures::largeSite()
{
    LoadedSite site;
    site.glbSysSize = Large;
    site.glbSysModel = Z1;
    site.glbSuperloops = {{.iSuperloop = 12, .sModule0 = u"2"_s, .sModule1 = u"3"_s},
        {.iSuperloop = 16, .sModule0 = u"1"_s, .sModule1 = u"N/A"_s}};
    site.glbShelves.resize(4);
    site.glbLoopMap = QStringList(256);
    site.glbLoopMap[12] = u"SUPL"_s;
    site.glbLoopMap[16] = u"PHANTOM"_s;
    return site;
}

void TestPortFigures::allocateAll(LoadedSite &site)
{
    AllocateUnusedPorts(site);
    AllocateUnconfiguredUnits(site);
    AllocateConsoles(site);
    AllocateConsolePower(site);
}

void TestPortFigures::shelves()
{
    LoadedSite site = largeSite();
    site.glbShelves[3].aSlots[7].sCard = u"BLANK"_s;
    site.glbUnusedPortCards = {
        std::make_shared<clsLCunusedPorts>(
            clsLCunusedPorts{.LUVUSection = u"500"_s, .SlotNumber = u"012 1 07"_s, .UnusedPorts = u"5"_s}),
        std::make_shared<clsLCunusedPorts>(clsLCunusedPorts{.UnusedPorts = u"9"_s}), // not placed
        std::make_shared<clsLCunusedPorts>(clsLCunusedPorts{.SlotNumber = u"016 1 02"_s, .UnusedPorts = u"9"_s}),
    };
    site.glbTelephoneList = {{.sCardTn = u"012 1 07"_s, .iCount = 10, .sFirstSetType = u"2000"_s},
        {.sCardTn = u"016 0 02"_s, .iCount = 3, .sFirstSetType = u"2000"_s}};
    site.glbConsoles = {{.sCode = u"012 0 01"_s}, {.sCode = u"012 1 07"_s}};
    site.glbConsolePower = {u"012 1 07"_s};
    allocateAll(site);

    const tShelfSlot &slot = site.glbShelves[3].aSlots[7];
    QCOMPARE(slot.sUnusedPorts, u"5"_s);
    QCOMPARE(slot.sUnconfiguredUnits, u"12"_s);
    QCOMPARE(slot.sCard, u"AnalogLC"_s);
    QCOMPARE(site.glbShelves[2].aSlots[1].sUnconfiguredUnits, u"1"_s);
    QCOMPARE(site.glbShelves[1].aSlots[2].sUnconfiguredUnits, QString()); // telephones on a phantom loop
}

void TestPortFigures::cabinets()
{
    LoadedSite site;
    site.glbSysSize = Small;
    site.glbSysModel = QN;
    site.glbCabinetSlots.resize(51);
    site.glbUnusedPortCards = {
        std::make_shared<clsLCunusedPorts>(clsLCunusedPorts{.SlotNumber = u"12"_s, .UnusedPorts = u"5"_s})};
    site.glbTelephoneList = {{.sCardTn = u"004 1 09"_s, .iCount = 2, .sFirstSetType = u"500"_s}};
    site.glbConsoles = {{.sCode = u"004 0 00"_s}, {.sCode = u"004 0 00"_s}, {.sCode = u"099 0 00"_s}};
    allocateAll(site);
    QCOMPARE(site.glbCabinetSlots[12].sUnusedPorts, u"5"_s);
    QCOMPARE(site.glbCabinetSlots[4].sUnconfiguredUnits, u"4"_s);
}

void TestPortFigures::cardKinds_data()
{
    QTest::addColumn<QString>("setType");
    QTest::addColumn<QString>("card");
    QTest::newRow("analogue") << u"500"_s << u"AnalogLC"_s;
    QTest::newRow("message waiting") << u"tx1"_s << u"RX4_LC  "_s;
    QTest::newRow("virtual") << u"P771"_s << u"Virtual "_s;
    QTest::newRow("digital") << u"5610"_s << u"DigitalLC"_s;
}

/// What a card is that the switch does not identify.
void TestPortFigures::cardKinds()
{
    QFETCH(QString, setType);
    LoadedSite site;
    site.glbSysSize = Small;
    site.glbCabinetSlots.resize(51);
    site.glbCabinetSlots[4].sCardCode = SlotText::Blank;
    site.glbTelephoneList = {{.sCardTn = u"004 0 00"_s, .iCount = 1, .sFirstSetType = setType}};
    AllocateUnconfiguredUnits(site);
    QTEST(site.glbCabinetSlots[4].sCardCode, "card");

    site.glbCabinetSlots[4].sCardCode = SlotText::Blank;
    site.glbTelephoneList[0].bPhantomSet = true;
    AllocateUnconfiguredUnits(site);
    QCOMPARE(site.glbCabinetSlots[4].sCardCode, u"Phantom "_s);
}

void TestPortFigures::wrongPlaces_data()
{
    QTest::addColumn<QString>("tn");
    QTest::addColumn<QStringList>("failures"); // of unused ports, telephones, consoles and power units

    QTest::newRow("no such shelf") << u"012 2 07"_s
                                   << QStringList{u"287 "_s, u"291 Error reading Card number with unconfigured units"_s,
                                          u"298 "_s, u"299 "_s};
    const QString outside = u" "_s + Error(Error::NoSuchItem).description;
    QTest::newRow("no such slot") << u"012 1 16"_s
                                  << QStringList{u"287"_s + outside, u"291"_s + outside, u"298"_s + outside,
                                         u"299"_s + outside};
}

void TestPortFigures::wrongPlaces()
{
    QFETCH(QString, tn);
    LoadedSite site = largeSite();
    site.glbUnusedPortCards = {std::make_shared<clsLCunusedPorts>(clsLCunusedPorts{.SlotNumber = tn})};
    site.glbTelephoneList = {{.sCardTn = tn, .iCount = 1}};
    site.glbConsoles = {{.sCode = tn}};
    site.glbConsolePower = {tn};
    QStringList failures;
    for (const auto step : {AllocateUnusedPorts, AllocateUnconfiguredUnits, AllocateConsoles, AllocateConsolePower})
        failures.append(failureOf([&] { step(site); }));
    QTEST(failures, "failures");
}

QTEST_GUILESS_MAIN(TestPortFigures)
#include "testportfigures.moc"
