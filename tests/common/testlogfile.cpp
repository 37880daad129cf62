/*
 * Checks LogFile, which reads a log line by line, jumps to its marked sections and searches for
 * markers. Most tests write a small log into a FixtureFile and then check both the result and the
 * line that comes next, because a search also moves the reading position. readLog wraps such work
 * and puts its number in front of the text of a failure. noteSections may be called beforehand;
 * the sections found must be the same with and without it.
 */
#include "app/common/logfile.h"
#include "tests/support/failureof.h"
#include "tests/support/fixturefile.h"

#include <QTest>

using namespace Qt::StringLiterals;

namespace {

// Two named sections follow each other, so the marker of TID also ends ISS; the bare marker ends
// TID. The lines in front and behind belong to neither.
const QByteArray marked = "stamp line\r\n"
                          "***LOGEXTRACT##ISS***\r\n"
                          ">LD 22\r\n"
                          "REQ: iss\r\n"
                          "Version 4121\r\n"
                          "***LOGEXTRACT##TID***\r\n"
                          "REQ TID\r\n"
                          "SITE ID: 4711\r\n"
                          "***LOGEXTRACT##\r\n"
                          "~~~ Last line ~~~\r\n";

}

class TestLogFile : public QObject {
    Q_OBJECT

private Q_SLOTS:
    void sections_data();
    void sections();
    void missingSection();
    void changedFile();
    void failures();
    void searches_data();
    void searches();
    void searchUntil();
    void putBack();
    void largeFile();
};

void TestLogFile::sections_data()
{
    QTest::addColumn<bool>("noted");
    QTest::newRow("searched") << false;
    QTest::newRow("noted") << true;
}

void TestLogFile::sections()
{
    QFETCH(bool, noted);
    const FixtureFile file(marked);
    if (noted)
        noteSections(file.path());

    readLog(file.path(), 1, [](LogFile &log) {
        // The marker itself becomes the current line, so the next read gives the first line of the
        // section.
        log.seekSection(u"TID", u"read it");
        QCOMPARE(log.line(), u"***LOGEXTRACT##TID***"_s);
        QCOMPARE(log.nextInSection(), u"REQ TID"_s);
        QCOMPARE(log.nextInSection(), u"SITE ID: 4711"_s);
        QVERIFY(!log.nextInSection());
        // Asking again at the end of a section must give nothing again, and not run on into the
        // lines behind the marker.
        QVERIFY(!log.nextInSection());

        // Backwards, and on past the end of the section.
        log.seekSection(u"ISS", u"read it");
        // Without a case argument the search ignores case. It is not bound to the section either:
        // SITE is found in TID, although the search began in ISS.
        QCOMPARE(log.find(u"VERSION"), u"Version 4121"_s);
        QCOMPARE(log.find(u"SITE"), u"SITE ID: 4711"_s);
        QVERIFY(!log.find(u"site", Qt::CaseSensitive));
    });
}

void TestLogFile::missingSection()
{
    const FixtureFile file(marked);
    const auto seek = [](LogFile &log) { log.seekSection(u"SLT", u"determine Aux ID"); };
    // The message is put together from the number given to readLog, the full marker and the
    // purpose given to seekSection.
    QCOMPARE(failureOf([&] { readLog(file.path(), 238, seek); }),
        u"238 ***LOGEXTRACT##SLT*** not found - unable to determine Aux ID"_s);

    // A marker without a line behind it counts as missing, with notes, too.
    const FixtureFile cut("***LOGEXTRACT##END***\r\n");
    QVERIFY(!LogFile(cut.path()).findSection(u"END"));
    noteSections(cut.path());
    QVERIFY(!LogFile(cut.path()).findSection(u"END"));
}

void TestLogFile::changedFile()
{
    const FixtureFile file(marked);
    noteSections(file.path());
    // The new first line shifts all that follows by 15 bytes. What was noted for the old content
    // must not lead the search to a wrong place.
    file.write("one line more\r\n" + marked);
    LogFile log(file.path());
    QVERIFY(log.findSection(u"TID"));
    QCOMPARE(log.readLine(), u"REQ TID"_s);
}

void TestLogFile::failures()
{
    const FixtureFile file("only line");
    // The first read takes the only line, which needs no line end; the second finds nothing left
    // and fails. The number 207 then stands in front of the error's own description.
    const auto readPastEnd = [](LogFile &log) { log.readLine(), log.readLine(); };
    QCOMPARE(
        failureOf([&] { readLog(file.path(), 207, readPastEnd); }), u"207 "_s + Error(Error::ReadPastEnd).description);
    const auto fail = [](LogFile &log) { log.fail(u"S\\W Release not found"_s); };
    QCOMPARE(failureOf([&] { readLog(file.path(), 207, fail); }), u"207 S\\W Release not found"_s);
}

void TestLogFile::searches_data()
{
    QTest::addColumn<bool>("exact");
    QTest::addColumn<QStringList>("markers");
    QTest::addColumn<QByteArray>("lines");
    QTest::addColumn<QString>("next"); // empty: not found

    // The first line would fit the second marker, but comes too early, since markers are taken in
    // their order. ">ld 22" fits LD|22 in spite of its small letters, and "REQ : ISS" then fits
    // the other.
    QTest::newRow("in order") << false << QStringList{u"LD|22"_s, u"REQ|ISS"_s}
                              << QByteArray("REQ ISS\r>ld 22\rREQ : ISS\rrelease\r") << u"release"_s;
    // LD uses up the line, so REQ would need a later one, and there is none.
    QTest::newRow("one line serves one marker")
        << false << QStringList{u"LD"_s, u"REQ"_s} << QByteArray("LD 22 REQ ISS\rend\r") << QString();
    // One ISS does stand behind REQ, but the one in front of it already spoils the match.
    QTest::newRow("B before A") << false << QStringList{u"REQ|ISS"_s} << QByteArray("ISS REQ ISS\rend\r") << QString();
    // Case is ignored on the side of the file only: LD finds "ld", but a marker in small letters
    // does not even find itself.
    QTest::newRow("small letters in the marker")
        << false << QStringList{u"ld"_s} << QByteArray("ld\rend\r") << QString();
    // A match on the last line counts as not found, as no line is left to read behind it.
    QTest::newRow("on the last line") << false << QStringList{u"LD"_s} << QByteArray("REQ\rLD\r\n") << QString();
    // "LD", the line feed and "REQ" form one line, so the next one read is "ISS".
    QTest::newRow("a lone line feed ends no line")
        << false << QStringList{u"LD"_s} << QByteArray("LD\nREQ\rISS\r") << u"ISS"_s;

    // LD 22 and LD 27 begin like LD 2, but an exact search wants the whole number. The prompt in
    // front and the blank behind do no harm.
    QTest::newRow("exact pair") << true << QStringList{u"LD|2"_s} << QByteArray("LD 22\rLD 27\r>LD 2 \rdate\r")
                                << u"date"_s;
    // The 1 behind ISS rules out the first line; a colon behind REQ does not matter.
    QTest::newRow("exact with colon") << true << QStringList{u"REQ|ISS"_s} << QByteArray("REQ ISS 1\rREQ: ISS\rx\r")
                                      << u"x"_s;
    QTest::newRow("exact word") << true << QStringList{u"ELNK"_s} << QByteArray("ELNK up\r> ELNK \rx\r") << u"x"_s;
}

void TestLogFile::searches()
{
    QFETCH(bool, exact);
    QFETCH(QStringList, markers);
    QFETCH(QByteArray, lines);
    QFETCH(QString, next);
    const FixtureFile file(lines);
    LogFile log(file.path());
    // The line read next shows that a successful search stops directly behind the line of its last
    // marker.
    QCOMPARE(exact ? log.SeekLogMarkersExact(markers) : log.SeekLogMarkers(markers), !next.isEmpty());
    if (!next.isEmpty())
        QCOMPARE(log.readLine(), next);
}

void TestLogFile::searchUntil()
{
    const FixtureFile file("LD 117\r22 ld\rOVL003 >\rOVL003\rend\r");
    // Here, other than in SeekLogMarkers, small letters in the marker and the reverse order of the
    // words are accepted. A new LogFile for each search starts again at the top.
    QVERIFY(LogFile(file.path()).SeekLogMarkersUntil(u">"_s, {u"ld|22"_s}));
    // The first OVL003 shares its line with the stop text, which wins. The second stands behind
    // that line and is no longer reached.
    QVERIFY(!LogFile(file.path()).SeekLogMarkersUntil(u">"_s, {u"OVL003"_s}));
    QVERIFY(!LogFile(file.path()).SeekLogMarkersUntil(u">"_s, {u"OVL003"_s, u"OVL003"_s}));

    // A marker more than 100 characters into the line still has to be found.
    const FixtureFile longLine(QByteArray(100, '-') + " TN\rend\r");
    QVERIFY(LogFile(longLine.path()).SeekLogMarkersUntil(u">"_s, {u"TN"_s}));
}

void TestLogFile::putBack()
{
    const FixtureFile file("TN 1\rTN 2");
    LogFile log(file.path());
    log.readLine();
    QCOMPARE(log.readLine(), u"TN 2"_s);
    QVERIFY(log.atEnd());
    // Reading the last line brings the end; putting it back takes the end away until the line has
    // been read again.
    log.putBack();
    QVERIFY(!log.atEnd());
    QCOMPARE(log.next(), u"TN 2"_s);
    QVERIFY(!log.next());
}

/// The file is read in pieces of 256 KB: no matter where one ends, the line is found whole.
void TestLogFile::largeFile()
{
    for (int inFront = 256 * 1024 - 12; inFront < 256 * 1024 + 3; ++inFront) {
        // The filler is inFront bytes long: 6 letters, inFront - 8 blanks and 2 for the line end.
        // With inFront from 262132 to 262146, the edge at 262144 falls in turn into the last line,
        // the line end, the text searched for and the line end of the filler.
        const QByteArray filler = "TN 004" + QByteArray(inFront - 8, ' ') + "\r\n";
        const FixtureFile file(filler + "REQ iss\r\nlast");
        LogFile log(file.path());
        QCOMPARE(log.find(u"ISS"), u"REQ iss"_s);
        QCOMPARE(log.next(), u"last"_s);
    }
}

QTEST_GUILESS_MAIN(TestLogFile)
#include "testlogfile.moc"
