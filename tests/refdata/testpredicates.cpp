/*
 * Checks five decisions about a switch against tables of cases: two on its model and region, one
 * on a free place in a cabinet, one on finding a part code in a text and one on the kind of
 * install medium. Qt Test runs a slot ending in _data first, and then the slot of the same name
 * once for each row. That slot fetches the columns by name, builds the arguments and lets QTEST
 * compare the result with the column "expected". A column name must therefore be the same in both
 * slots.
 */
#include "app/common/state/codes.h"
#include "app/refdata/predicates.h"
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
    void partCode_data();
    void partCode();
    void installMedia_data();
    void installMedia();

private:
    // Members are constructed in the order they stand here, so this one exists before
    // shippedPartCodes() is called for m_codes.
    InstalledData m_data;
    PartCodes m_codes = shippedPartCodes();
};

void TestPredicates::typesWithoutPicture_data()
{
    QTest::addColumn<QString>("type");
    QTest::addColumn<QString>("generic");
    QTest::addColumn<bool>("expected");
    // A generic that merely begins with 15 is not enough: "1522" is accepted, "152" in the next
    // row is not.
    QTest::newRow("with suffix") << u"Model 21"_s << u"1522"_s << true;
    QTest::newRow("other generic") << u"Model 21"_s << u"152"_s << false;
    // The part number from the codes followed by "/3A" must count just as the text "Model 21"
    // does, here with the bare generic "10".
    QTest::newRow("model by its name") << m_codes.Z1Model3Number + u"/3A"_s << u"10"_s << true;
    QTest::newRow("other type") << u"Vela 8"_s << u"15"_s << false;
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
    QTest::newRow("always") << u"U.K. - JW"_s << u"U.K. - JW"_s << int(Large) << u"25.40"_s << true;
    // The rows below change one value of this one at a time. Both bounds are exclusive: 24.15 is
    // accepted, 24.20 and 22.00 are not. The row above is accepted although its size and its
    // release would both fail here.
    QTest::newRow("between the releases") << u"ASIA-PAC."_s << u"India"_s << int(Small) << u"24.15"_s << true;
    QTest::newRow("upper bound") << u"ASIA-PAC."_s << u"India"_s << int(Small) << u"24.20"_s << false;
    QTest::newRow("lower bound") << u"ASIA-PAC."_s << u"India"_s << int(Small) << u"22.00"_s << false;
    QTest::newRow("large") << u"ASIA-PAC."_s << u"India"_s << int(Large) << u"24.15"_s << false;
    QTest::newRow("other site") << u"ASIA-PAC."_s << u"Australia/NewZealand"_s << int(Small) << u"24.15"_s << false;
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
    // Slots 20 and 50 are accepted although no free slot follows them. Slot 23 is accepted because
    // slot 24 is free, and slot 22 refused because slot 23 is not.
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
    // 51 entries give the indexes 0 to 50, so nothing follows slot 50 in the list.
    QList<tCabinetSlot> cabinetSlots(51);
    cabinetSlots[24].sSlotKind = u"FREE"_s;
    const QList<tIoDevice> devices{{.sDevice = u"ELAN"_s}, {.sDevice = u"AML"_s, .sCard = u"10"_s}};
    QTEST(CheckElanAml(release, cabinetSlots, devices, found, slot), "expected");
}

void TestPredicates::partCode_data()
{
    QTest::addColumn<QString>("text");
    QTest::addColumn<QString>("word");
    QTest::addColumn<QString>("expected");
    QTest::newRow("behind the word") << u"XDLC QB1234AB"_s << u"XDLC"_s << u"QB1234AB"_s;
    // A code that is too short gives back the whole text with its word, not an empty string or the
    // rest.
    QTest::newRow("incomplete") << u"XDLC QB12"_s << u"XDLC"_s << u"XDLC QB12"_s;
    QTest::newRow("other word") << u"LC QB1234AB"_s << u"XDLC"_s << u"LC QB1234AB"_s;
    QTest::newRow("any word") << u"LC QB1234AB"_s << u""_s << u"QB1234AB"_s;
    QTest::newRow("word alone") << u"XDLC"_s << u"XDLC"_s << u"XDLC"_s;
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
    QTest::newRow("small") << int(Small) << u"3621"_s << u"24"_s << reader << u"N/A"_s;
    QTest::newRow("newer generic") << int(Large) << u"3621"_s << u"22"_s << reader << u"Flash Card"_s;
    // For this generic the release decides first: 22 gives the floppy disk even with the reader,
    // 24 the CD without it. With 23 the card in the survey decides.
    QTest::newRow("release 22") << int(Large) << u"1021"_s << u"22"_s << reader << u"Floppy Disk"_s;
    QTest::newRow("release 24") << int(Large) << u"1021"_s << u"24"_s << u"QBDL16AA"_s << u"CD ROM"_s;
    QTest::newRow("release 23 with the card") << int(Large) << u"1021"_s << u"23"_s << reader << u"CD ROM"_s;
    QTest::newRow("release 23 without") << int(Large) << u"1021"_s << u"23"_s << u"QBDL16AA"_s << u"indeterminate"_s;
    QTest::newRow("no site survey") << int(Large) << u"1021"_s << u"23"_s << u""_s << u"indeterminate"_s;
}

void TestPredicates::installMedia()
{
    QFETCH(int, size);
    QFETCH(QString, generic);
    QFETCH(QString, major);
    QFETCH(QString, card);
    const QTemporaryDir folder;
    const QString survey = folder.filePath(u"survey.mdb"_s);
    // Without a card no database is made, and the path below names a file that does not exist.
    if (!card.isEmpty()) {
        const QString password = secret(u"SurveyPassword"_s);
        Database::create(survey, password);
        Database database(survey, password);
        database.runScript(u"CREATE TABLE AllModules (ModuleID INTEGER, Type1 INTEGER); INSERT INTO AllModules VALUES "
                           "(1, 1); CREATE TABLE AllUEM (Module_ID INTEGER, CardID TEXT);"_s);
        // The row belongs to module 1 of the script above, through Module_ID and ModuleID.
        database.execute(u"INSERT INTO AllUEM VALUES (1, ?)"_s, {card});
    }

    SiteIdentity site;
    site.glbSysSize = size;
    site.glbSysGeneric = generic;
    site.glbReleaseMajor = major;
    QTEST(GetInstallMediaKind(site, {.glbLayoutDbPath = survey}, m_codes), "expected");
    // Has to come before the end of the function, where QTemporaryDir deletes the folder with the
    // survey in it.
    Database::release(survey);
}

QTEST_MAIN(TestPredicates)
#include "testpredicates.moc"
