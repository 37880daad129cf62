/*
 * Checks the small text helpers used on lines of a log: finding words and values, cutting columns,
 * judging characters and reading tables by their header. They work on plain strings and mostly
 * answer with an empty or missing value when nothing fits. The tests therefore pair each match
 * with near misses.
 */
#include "app/common/words.h"
#include "platform/text/text.h"

#include <QTest>

using namespace Qt::StringLiterals;

class TestWords : public QObject {
    Q_OBJECT

private Q_SLOTS:
    void identifierLine_data();
    void identifierLine();
    void parts();
    void characters();
    void tableColumns();
    void labels();
};

void TestWords::identifierLine_data()
{
    QTest::addColumn<QString>("line");
    QTest::addColumn<bool>("site");
    QTest::addColumn<QString>("behindId");
    QTest::addColumn<QString>("last");
    QTest::newRow("colon") << u"SITE ID: 4711"_s << true << u"4711"_s << u"4711"_s;
    // A colon divides words like a blank, so the value is found without a space behind it.
    QTest::newRow("behind a prompt") << u"  > site id:AB12"_s << true << u"AB12"_s << u"AB12"_s;
    // SITE stands behind four characters here as in the row above, but a word in front of it is
    // not accepted as a prompt is. textBehind() does not care about the place.
    QTest::newRow("too far right") << u"THE SITE ID 4711"_s << false << u"4711"_s << u"4711"_s;
    QTest::newRow("nothing behind") << u"SITE ID:"_s << true << QString() << QString();
    QTest::newRow("one word") << u"LOADED"_s << false << QString() << u"LOADED"_s;
    QTest::newRow("empty") << QString() << false << QString() << QString();
}

void TestWords::identifierLine()
{
    QFETCH(QString, line);
    QTEST(beginsNear(line, u"SITE"), "site");
    QTEST(textBehind(line, u"ID"), "behindId");
    QTEST(lastWord(line), "last");
}

void TestWords::parts()
{
    QString rest = u"  DCH  12   X "_s;
    QCOMPARE(takeWord(rest), u"DCH"_s);
    // takeWord() shortens the variable itself and trims both ends of what remains; blanks between
    // the remaining words stay.
    QCOMPARE(rest, u"12   X"_s);
    QCOMPARE(takeWord(rest), u"12"_s);
    QCOMPARE(takeWord(rest), u"X"_s);
    QCOMPARE(takeWord(rest), QString());

    QCOMPARE(leadingDigits(u"40B"_s), u"40"_s);
    QCOMPARE(columns(u"TN 004"_s, 4, 3), u"004"_s);
    // Columns count from 1. Column 6 is the last, so one character is left of the three asked for,
    // and from column 7 on there is nothing.
    QCOMPARE(columns(u"TN 004"_s, 6, 3), u"4"_s);
    QCOMPARE(columns(u"TN 004"_s, 7, 3), QString());
}

void TestWords::characters()
{
    QVERIFY(isIdentifier(u"Ab12"_s));
    // Letters outside ASCII do not count, and an empty text is no identifier.
    for (const auto &text : {u""_s, u"AB-3"_s, u"A 3"_s, u"Ä3"_s})
        QVERIFY(!isIdentifier(text));
    // Each character not allowed becomes one blank, so the length stays at 11.
    QCOMPARE(nameTokensOnly(u"NT-8 D/41*é"_s), u"NT-8 D 41  "_s);

    QStringList warnings;
    warnAbout(warnings, u"Aux ID not recognized");
    QCOMPARE(warnings, QStringList{u"WARNING: Aux ID not recognized"_s});
}

void TestWords::tableColumns()
{
    const QString header = u"NODE   XHOSTNAME   HOSTNAME    APPS "_s;
    const QString line = u"1004   long name   call-serv 1 SS TPS and more"_s;
    QCOMPARE(GetWordAfterKeyword(header, line, u"NODE"_s), u"1004"_s);
    // The search must pass over XHOSTNAME and take the column of the whole word. The value may
    // contain blanks, as it is cut by the position of the columns.
    QCOMPARE(GetWordAfterKeyword(header, line, u"HOSTNAME"_s), u"call-serv 1"_s);
    // The last column ends with the header: APPS and its blank are 5 characters wide, and so is
    // "SS TP".
    QCOMPARE(GetWordAfterKeyword(header, line, u"APPS"_s), u"SS TP"_s);
    QVERIFY(!GetWordAfterKeyword(header, line, u"NAME"_s));
    // Without the blank behind it, the last keyword is not recognized, so a header must not be
    // trimmed beforehand.
    QVERIFY(!GetWordAfterKeyword(trimBlanks(header), line, u"APPS"_s));
}

void TestWords::labels()
{
    const QStringList lines = {u"Serial Number : 1"_s, u"serial\t number:  12:3  "_s, u"Serial Number: 4"_s};
    // The blank in front of the colon rules out the first line. In the second, case and the kind
    // of white space do not matter, and the value keeps its own colon.
    QCOMPARE(FindValueAfterLabel(lines, u"Serial Number"_s), u"12:3"_s);
    QVERIFY(!FindValueAfterLabel(lines, u"Number"_s));
    // Another separator replaces the colon, so the first line no longer fits.
    QCOMPARE(FindValueAfterLabel({u"Zone: 1"_s, u"Zone => 2:3"_s}, u"Zone"_s, u" =>"_s), u"2:3"_s);
}

QTEST_GUILESS_MAIN(TestWords)
#include "testwords.moc"
