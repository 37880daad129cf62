/*
 * Checks how core cards, call servers and fibre ring cards are read from short logs written in the
 * tests. Core lines go through readCore(), which wraps them in a CINV section; ring lines stand in
 * a FIJI section. The results land in a LoadedSite: cards in tables by group, call servers in the
 * slots of media gateways, warnings in glbErrors. Corrupt lines must end the read with a numbered
 * error text.
 */
#include "app/common/state/codes.h"
#include "app/logread/cards/coreequipment.h"
#include "tests/support/answers.h"
#include "tests/support/facts.h"
#include "tests/support/failureof.h"
#include "tests/support/installeddata.h"
#include "tests/support/markedlog.h"

#include <QTest>

using namespace Qt::StringLiterals;

class TestCoreCards : public QObject {
    Q_OBJECT
private Q_SLOTS:
    void positions();
    void unlistedCards_data();
    void unlistedCards();
    void callServers();
    void corruptEquipment_data();
    void corruptEquipment();
    void fibreRing();
    void corruptFibreRing_data();
    void corruptFibreRing();

private:
    void readCore(const QByteArray &lines, LoadedSite &site)
    {
        const MarkedLog log({{"CINV", lines}});
        ReadCoreEquipment(log.path(), m_data.paths, m_codes, site);
    }

    InstalledData m_data;
    PartCodes m_codes = shippedPartCodes();
};

void TestCoreCards::positions()
{
    // A known code brings its own description: 0 15 yields Core processor and not the printed CP
    // CARD. QBZZ/9AA99 becomes QBZZ 9AA, with a space for the slash and eight characters kept. On
    // 1 04 the first code counts, though a known one follows. The CMDU of group 0 goes to position
    // 18.
    LoadedSite site;
    readCore("TYPE CINV\n 0 15 QBCO01AA  CP CARD\n 0 09 CLOCK CONTROLLER  \n 1 03 QBZZ/9AA99\n 1 04 XXCO01AA QBCO01AA\n"
             " CMDU 0 QBCD01AA\nFan unit QBCO01AA not stored in s/w\nGROUP POSITION CARD",
        site);
    const auto text = [&site](int group, int position) {
        const tCodeText &card = site.glbCoreCards[group][position];
        return card.sCode + u'|' + card.sText;
    };
    QCOMPARE(text(0, 15), u"QBCO01AA|Core processor"_s);
    QCOMPARE(text(0, 9), u"|CLOCK CONTROLLER  "_s);
    QCOMPARE(text(1, 3), u"QBZZ 9AA|"_s);
    QCOMPARE(text(1, 4), u"XXCO01AA|"_s);
    QCOMPARE(text(0, 18), u"QBCD01AA|Core disk unit"_s);
    // Two codes stay without a description, yet one warning is expected for the whole read.
    QCOMPARE(site.glbErrors, QStringList{u"WARNING: Invalid Core/CoreNet equipment Engineering code found"_s});
}

void TestCoreCards::unlistedCards_data()
{
    QTest::addColumn<QString>("generic");
    QTest::addColumn<int>("model");
    QTest::addColumn<QString>("code");
    // The card at position 17 isn't in the print. Its code is filled in for generic 33 on QN, but
    // not for generic 34 or model Z1.
    QTest::newRow("older generic") << u"33"_s << int(QN) << m_codes.CoreSlot17EngCode;
    QTest::newRow("newer generic") << u"34"_s << int(QN) << QString();
    QTest::newRow("older family") << u"33"_s << int(Z1) << QString();
}

void TestCoreCards::unlistedCards()
{
    QFETCH(QString, generic);
    QFETCH(int, model);
    LoadedSite site;
    site.glbSysSize = Large;
    site.glbSysModel = model;
    site.glbSysGeneric = generic;
    readCore(" 0 15 QBCO01AA", site);
    QTEST(site.glbCoreCards[0][17].sCode, "code");
    QCOMPARE(site.glbCoreCards[1][17].sCode, QString()); // a group without cards
}

void TestCoreCards::callServers()
{
    Answers answers;
    // The second line names slot 2 again, which the first has taken. The third names shelf 1,
    // whose status of 2 makes its gateway count as not found.
    answers.expect(u"same location as another card (QBCS01AA-CS)"_s);
    answers.expect(u"Unable to locate Media Gateway for TOLK-CS.\rTOLK-CS will"_s);
    LoadedSite site;
    site.glbGatewayShelves = {{.sSuperloop = u"004"_s, .sShelf = u"0"_s, .lgStatus = 1},
        {.sSuperloop = u"004"_s, .sShelf = u"1"_s, .lgStatus = 2}};
    readCore(" 0 QBCS01AA 004 0 02\n 0 QBCP01AA 004 0 02\n 0 QBCS01AA 004 1 03", site);

    const tGatewaySlot &slot = site.glbGatewayShelves[0].aSlots[2];
    QCOMPARE(slot.sCard, u"QBCS01AA-CS"_s);
    QCOMPARE(slot.sDescription, u"Call server processor card"_s);
    QCOMPARE(slot.iSlotsUsed, 1);
    QCOMPARE(site.glbErrors,
        QStringList({u"WARNING: TOLK-CS (004 0 02) can not be presented in Site Survey"_s,
            u"WARNING: TOLK-CS (004 1 03) can not be presented in Site Survey"_s}));
}

void TestCoreCards::corruptEquipment_data()
{
    QTest::addColumn<QByteArray>("line");
    QTest::addColumn<QString>("failure");
    QTest::newRow("group") << QByteArray(" 2 15 QBCO01AA") << u"310 Invalid group number found"_s;
    QTest::newRow("position of a card") << QByteArray(" 0 19 QBCO01AA") << u"310 Invalid card position found"_s;
    QTest::newRow("position of a text") << QByteArray(" 0 X CLOCK") << u"310 Invalid card position found"_s;
    // A position of -1 is reported as a NoSuchItem error and not with the position text, so the
    // expected words are taken from Error itself.
    QTest::newRow("negative position") << QByteArray(" 0 -1 QBCO01AA")
                                       << u"310 "_s + Error(Error::NoSuchItem).description;
    QTest::newRow("disk unit") << QByteArray(" CMDU 0 X QBCO01AA")
                               << u"310 Incorrect Core/CoreNet equipment Engineering code found"_s;
}

void TestCoreCards::corruptEquipment()
{
    QFETCH(QByteArray, line);
    LoadedSite site;
    QTEST(failureOf([&] { readCore(line, site); }), "failure");
}

void TestCoreCards::fibreRing()
{
    // What follows the dash of a card ID is dropped. UNEQ and ISR003 leave an empty place without
    // a warning, while ISR012 on 2 0 brings one. The entry for 1 0 comes after isr080 and is
    // expected to stay empty.
    const MarkedLog log({{"FIJI",
        "LD 39\n.IDC FIJI 0 0\nCARDID: QBFR01AA-000123\n.IDC FIJI 0 1\nFIJI UNEQ\n.IDC FIJI 7 1\nISR003\n"
        ".IDC FIJI 2 0\nISR012\n"
        ".IDC FIJI 7 0\nCARDID: QBFR02\nisr080\n.IDC FIJI 1 0\nCARDID: QBFR01AA"}});
    LoadedSite site;
    // A value from before must be gone after the read, as the expected table is empty at 8 1.
    site.glbFibreRingCards[8][1] = u"earlier load"_s;
    ReadFibreRingCards(log.path(), site);
    std::array<std::array<QString, 2>, 9> cards;
    cards[0][0] = u"QBFR01AA"_s;
    cards[7][0] = u"QBFR02"_s;
    QCOMPARE(site.glbFibreRingCards, cards);
    QCOMPARE(site.glbErrors,
        QStringList{u"WARNING: Out of order: FIJI Card 2 0\r    Missing from report and order: card"_s});

    const MarkedLog withoutRing({{"FIJI", "LD 39\n.IDC FIJI 0 0\nISR080\n.IDC FIJI 0 1\nISR080"}});
    ReadFibreRingCards(withoutRing.path(), site);
    // Warnings add up over reads, so a size of still 1 means that ISR080 on both sites brought
    // none.
    QCOMPARE(site.glbErrors.size(), 1);
}

void TestCoreCards::corruptFibreRing_data()
{
    QTest::addColumn<QByteArray>("lines");
    QTest::addColumn<QString>("failure");
    const QString noId = u"Unable to read FIJI Card ID for Group 1, Site 0"_s;
    QTest::newRow("group") << QByteArray("IDC FIJI 8 0\nFIJI UNEQ") << u"Invalid command line"_s;
    // Five characters are too few for an ID, while the six of QBFR02 pass in fibreRing().
    QTest::newRow("short ID") << QByteArray("IDC FIJI 1 0\nCARDID: QBFR0") << noId;
}

void TestCoreCards::corruptFibreRing()
{
    QFETCH(QByteArray, lines);
    QFETCH(QString, failure);
    const MarkedLog log({{"FIJI", lines}});
    LoadedSite site;
    QCOMPARE(failureOf([&] { ReadFibreRingCards(log.path(), site); }),
        QString(u"311 ***LOGEXTRACT##FIJI*** - "_s + failure));
}

QTEST_GUILESS_MAIN(TestCoreCards)
#include "testcorecards.moc"
