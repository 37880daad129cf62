/*
 * Checks the licence arithmetic of clsCalculISM without a database or scripts. Each test makes a
 * fresh object, fills counters in its SharedData and compares what the calculate methods return.
 * One test varies site, region, size and release to see when unconfigured units are counted; the
 * other gives every counter a value of its own to see which ones a formula adds or subtracts.
 */
#include "scripting/calculism.h"

#include <QTest>

using namespace Qt::StringLiterals;

/// The built-in licence formulas.
class TestFormulas : public QObject {
    Q_OBJECT

private Q_SLOTS:
    void unconfiguredUnits_data();
    void unconfiguredUnits();
    void quantities();
};

void TestFormulas::unconfiguredUnits_data()
{
    QTest::addColumn<QString>("site");
    QTest::addColumn<QString>("region");
    QTest::addColumn<int>("size");
    QTest::addColumn<double>("release");
    QTest::addColumn<bool>("countedAsTelephones");
    QTest::addColumn<bool>("countedAsWireless");
    QTest::newRow("Europe") << u"France"_s << u"EUROPE"_s << 1 << 25.4 << true << true;
    QTest::newRow("US") << u"US"_s << u"NA"_s << 2 << 22.0 << false << false;
    QTest::newRow("small Canada") << u"Canada"_s << u"NA"_s << 1 << 25.3 << false << false;
    QTest::newRow("small Canada, earlier") << u"Canada"_s << u"NA"_s << 1 << 25.2 << true << false;
    QTest::newRow("large Canada") << u"Canada"_s << u"NA"_s << 2 << 25.4 << true << true;
    QTest::newRow("CALA") << u"Brazil"_s << u"CALA"_s << 1 << 25.4 << false << false;
    QTest::newRow("CALA, earlier") << u"Brazil"_s << u"CALA"_s << 1 << 25.3 << true << true;
}

void TestFormulas::unconfiguredUnits()
{
    QFETCH(QString, site);
    QFETCH(QString, region);
    QFETCH(int, size);
    QFETCH(double, release);
    QFETCH(bool, countedAsTelephones);
    QFETCH(bool, countedAsWireless);
    clsCalculISM formulas;
    clsSharedData &data = formulas.SharedData;
    data.sSiteLocation = site;
    data.sRegion = region;
    data.Sys_Size = static_cast<qint16>(size);
    data.Sys_Release = release;
    // Three different numbers, so that a formula that took the wrong counter would show.
    data.i_unconfig_units500 = 5;
    data.i_unconfig_units2000 = 20;
    data.i_unconfig_Wrls = 7;
    QCOMPARE(formulas.calculateAnalog(), countedAsTelephones ? 5 : 0);
    QCOMPARE(formulas.calculateDigital(), countedAsTelephones ? 20 : 0);
    // This result is text with a space where a minus sign would stand, so the expected strings
    // need that space.
    QCOMPARE(formulas.calculateWireless(), countedAsWireless ? u" 7"_s : u" 0"_s);
}

void TestFormulas::quantities()
{
    clsCalculISM formulas;
    clsSharedData &data = formulas.SharedData;
    // Each counter is a different power of two, so a sum reveals its parts: 24 can only be 8 + 16.
    data.i_IP_set = 1;
    data.i_wireless_visitors = 2;
    data.i_class_sets = 4;
    data.i_analogue_wireless_sets = 8;
    data.i_DCS_wireless_set = 16;
    data.i_acd_analogue_set = 32;
    data.i_acd_digital_set = 64;
    data.i_acd_IP_set = 128;
    data.i_mail_agent = 256;
    data.i_pilot_agent = 512;
    data.i_analogue_set = 1024;
    data.i_analog_phantom_port = 2048;
    data.i_digital_voice_set = 4096;
    data.i_digital_phantom_port = 8192;
    QCOMPARE(formulas.calculateInternet(), u" 1"_s);
    QCOMPARE(formulas.calculateVisitor(), u" 2"_s);
    QCOMPARE(formulas.calculateClass(), u" 4"_s);
    QCOMPARE(formulas.calculateWireless(), u" 24"_s);
    // 32 + 64 + 128 - 256 - 512 = -544. The formulas let a result go below zero, and the expected
    // values rely on it.
    QCOMPARE(formulas.calculateACD_Agent(), u"-544"_s);
    QCOMPARE(formulas.calculateAnalog(), 1024 + 32 - 4 - 2048);
    QCOMPARE(formulas.calculateDigital(), 4096 + 64 - 8192 - 256 - 512);
}

QTEST_GUILESS_MAIN(TestFormulas)
#include "testformulas.moc"
