#include "app/common/state/codes.h"
#include "app/refdata/predicates.h"
#include "platform/boxes/boxes.h"
#include "platform/database/database.h"
#include "platform/settings/settings.h"
#include "tests/support/facts.h"
#include "tests/support/installeddata.h"

#include <QTest>

using namespace Qt::StringLiterals;

class TestPredicates : public QObject {
    Q_OBJECT
private Q_SLOTS:
    void typesWithoutPicture_data();
    void typesWithoutPicture();
    void regionException_data();
    void regionException();
    void vocalaneServer_data();
    void vocalaneServer();
    void mailProcessor_data();
    void mailProcessor();
    void serialNumber_data();
    void serialNumber();
    void partCode_data();
    void partCode();
    void installMedia_data();
    void installMedia();
    void package418();

private:
    InstalledData m_data;
    PartCodes m_codes = shippedPartCodes();
};

void TestPredicates::typesWithoutPicture_data()
{
    QTest::addColumn<QString>("type");
    QTest::addColumn<QString>("generic");
    QTest::addColumn<bool>("expected");
    QTest::newRow("with suffix") << "Model 21"
                                 << "1522" << true;
    QTest::newRow("other generic") << "Model 21"
                                   << "152" << false;
    QTest::newRow("model by its name") << m_codes.Z1Model3Number + u"/3A"_s << "10" << true;
    QTest::newRow("other type") << "Vela 8"
                                << "15" << false;
}

void TestPredicates::typesWithoutPicture()
{
    QFETCH(QString, type);
    QFETCH(QString, generic);
    QTEST(IsType21OnGeneric10_15_20(type, generic, m_codes), "expected");
}

void TestPredicates::regionException_data()
{
    QTest::addColumn<QString>("region");
    QTest::addColumn<QString>("location");
    QTest::addColumn<int>("size");
    QTest::addColumn<QString>("release");
    QTest::addColumn<bool>("expected");
    QTest::newRow("always") << "U.K. - JW"
                            << "U.K. - JW" << int(Large) << "25.40" << true;
    QTest::newRow("between the releases") << "ASIA-PAC."
                                          << "India" << int(Small) << "24.15" << true;
    QTest::newRow("upper bound") << "ASIA-PAC."
                                 << "India" << int(Small) << "24.20" << false;
    QTest::newRow("lower bound") << "ASIA-PAC."
                                 << "India" << int(Small) << "22.00" << false;
    QTest::newRow("large") << "ASIA-PAC."
                           << "India" << int(Large) << "24.15" << false;
    QTest::newRow("other site") << "ASIA-PAC."
                                << "Australia/NewZealand" << int(Small) << "24.15" << false;
}

void TestPredicates::regionException()
{
    QFETCH(QString, region);
    QFETCH(QString, location);
    QFETCH(int, size);
    QFETCH(QString, release);
    SiteIdentity site;
    site.glbSysSize = size;
    site.glbRelease = release;
    QTEST(IsRegionException(site, {.glbLoadSite = location, .glbLoadRegion = region}), "expected");
}

void TestPredicates::vocalaneServer_data()
{
    QTest::addColumn<int>("slot");
    QTest::addColumn<QString>("release");
    QTest::addColumn<bool>("found");
    QTest::addColumn<bool>("expected");
    QTest::newRow("end of a cabinet") << 20 << "25.00" << false << true;
    QTest::newRow("last slot") << 50 << "25.00" << false << true;
    QTest::newRow("next slot free") << 23 << "25.00" << false << true;
    QTest::newRow("next slot taken") << 22 << "25.00" << false << false;
    QTest::newRow("AML device in slot 10") << 10 << "25.00" << false << false;
    QTest::newRow("one is enough") << 20 << "25.00" << true << false;
    QTest::newRow("older release") << 20 << "23.00" << false << false;
}

void TestPredicates::vocalaneServer()
{
    QFETCH(int, slot);
    QFETCH(QString, release);
    QFETCH(bool, found);
    QList<tCabinetSlot> cabinetSlots(51);
    cabinetSlots[24].sSlotKind = u"FREE"_s;
    const QList<tIoDevice> devices{{.sDevice = u"ELAN"_s}, {.sDevice = u"AML"_s, .sCard = u"10"_s}};
    QTEST(CheckElanAml(release, cabinetSlots, devices, found, slot), "expected");
}

void TestPredicates::mailProcessor_data()
{
    QTest::addColumn<int>("unusedUnits");
    QTest::addColumn<QString>("nextSlot");
    QTest::addColumn<QString>("answer");
    QTest::addColumn<QString>("mailName");
    QTest::addColumn<QString>("nextCard");
    QTest::newRow("too many unused units") << 10 << "FREE"
                                           << ""
                                           << "Not Available"
                                           << "Not Available";
    QTest::newRow("no room beside it") << 9 << "TDS"
                                       << ""
                                       << "DMAIL Enhanced Processor"
                                       << "Not Available";
    QTest::newRow("enhanced") << 9 << "FREE"
                              << "YES"
                              << "DMAIL Enhanced Processor"
                              << "Not Available";
    QTest::newRow("two slots") << 9 << "UNEQUIPPED"
                               << "NO"
                               << "Not Available"
                               << "DMAIL   ";
}

void TestPredicates::mailProcessor()
{
    QFETCH(int, unusedUnits);
    QFETCH(QString, nextSlot);
    QFETCH(QString, answer);
    PreparedAnswers answers;
    setDialogs(&answers);
    if (!answer.isEmpty())
        answers.expect(u"Is it an Enhanced Processor Mail ?"_s, answer == u"YES" ? Answer::Yes : Answer::No);

    QList<tCabinetSlot> cabinetSlots(51);
    cabinetSlots[10].sSlotKind = u"DMAIL"_s;
    cabinetSlots[9].sSlotKind = nextSlot;
    QStringList questionLog;
    DetectMailProcessor(cabinetSlots, unusedUnits, questionLog);
    setDialogs(nullptr);

    QTEST(cabinetSlots[10].sCardName, "mailName");
    QTEST(cabinetSlots[9].sCardCode, "nextCard");
    QCOMPARE(questionLog.value(1), answer.isEmpty() ? QString() : u"=> "_s + answer);
    QCOMPARE(answers.failures(), QStringList());
}

void TestPredicates::serialNumber_data()
{
    QTest::addColumn<int>("size");
    QTest::addColumn<QString>("release");
    QTest::addColumn<QString>("expected");
    QTest::newRow("small") << int(Small) << "25.00"
                           << "004711";
    QTest::newRow("small, older release") << int(Small) << "21.00"
                                          << "12345678";
    QTest::newRow("large") << int(Large) << "25.00"
                           << "12345678";
}

void TestPredicates::serialNumber()
{
    QFETCH(int, size);
    QFETCH(QString, release);
    SiteIdentity site;
    site.glbSysSize = size;
    site.glbRelease = release;
    site.glbAuxId = u"4711"_s;
    site.glbSiteId = u"12345678"_s;
    PadCodeForRelease(site);
    QTEST(site.glbSerialNo, "expected");
}

void TestPredicates::partCode_data()
{
    QTest::addColumn<QString>("text");
    QTest::addColumn<QString>("word");
    QTest::addColumn<QString>("expected");
    QTest::newRow("behind the word") << "XDLC QB1234AB"
                                     << "XDLC"
                                     << "QB1234AB";
    QTest::newRow("incomplete") << "XDLC QB12"
                                << "XDLC"
                                << "XDLC QB12";
    QTest::newRow("other word") << "LC QB1234AB"
                                << "XDLC"
                                << "LC QB1234AB";
    QTest::newRow("any word") << "LC QB1234AB"
                              << ""
                              << "QB1234AB";
    QTest::newRow("word alone") << "XDLC"
                                << "XDLC"
                                << "XDLC";
}

void TestPredicates::partCode()
{
    QFETCH(QString, text);
    QFETCH(QString, word);
    QTEST(ExtractPartCode(text, word, m_codes), "expected");
}

void TestPredicates::installMedia_data()
{
    QTest::addColumn<int>("size");
    QTest::addColumn<QString>("generic");
    QTest::addColumn<QString>("major");
    QTest::addColumn<QString>("card");
    QTest::addColumn<QString>("expected");
    const QString reader = m_codes.IodUcCardCode + u"AA"_s;
    QTest::newRow("small") << int(Small) << "3621"
                           << "24" << reader << "N/A";
    QTest::newRow("newer generic") << int(Large) << "3621"
                                   << "22" << reader << "Flash Card";
    QTest::newRow("release 22") << int(Large) << "1021"
                                << "22" << reader << "Floppy Disk";
    QTest::newRow("release 24") << int(Large) << "1021"
                                << "24"
                                << "QBDL16AA"
                                << "CD ROM";
    QTest::newRow("release 23 with the card") << int(Large) << "1021"
                                              << "23" << reader << "CD ROM";
    QTest::newRow("release 23 without") << int(Large) << "1021"
                                        << "23"
                                        << "QBDL16AA"
                                        << "indeterminate";
    QTest::newRow("no site survey") << int(Large) << "1021"
                                    << "23"
                                    << ""
                                    << "indeterminate";
}

void TestPredicates::installMedia()
{
    QFETCH(int, size);
    QFETCH(QString, generic);
    QFETCH(QString, major);
    QFETCH(QString, card);
    const QTemporaryDir folder;
    const QString survey = folder.filePath(u"survey.mdb"_s);
    if (!card.isEmpty()) {
        const QString password = secret(u"SurveyPassword"_s);
        Database::create(survey, password);
        Database database(survey, password);
        database.runScript(u"CREATE TABLE AllModules (ModuleID INTEGER, Type1 INTEGER); INSERT INTO AllModules VALUES "
                           "(1, 1); CREATE TABLE AllUEM (Module_ID INTEGER, CardID TEXT);"_s);
        database.execute(u"INSERT INTO AllUEM VALUES (1, ?)"_s, {card});
    }

    SiteIdentity site;
    site.glbSysSize = size;
    site.glbSysGeneric = generic;
    site.glbReleaseMajor = major;
    QTEST(GetInstallMediaKind(site, {.glbLayoutDbPath = survey}, m_codes), "expected");
    Database::release(survey);
}

void TestPredicates::package418()
{
    SiteIdentity site;
    site.glbSysSize = Large;
    site.glbSysModel = QN;
    const auto left = [&site](const QString &major) {
        site.glbReleaseMajor = major;
        QList<int> features{418, 7};
        RemovePackage418(site, features);
        return features;
    };
    QCOMPARE(left(u"29"_s), (QList{418, 7}));
    QCOMPARE(left(u"28"_s), QList{7});
    site.glbSysSize = Small;
    QCOMPARE(left(u"29"_s), QList{7});
}

QTEST_MAIN(TestPredicates)
#include "testpredicates.moc"
