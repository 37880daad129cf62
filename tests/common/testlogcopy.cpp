/*
 * Checks the helpers that tell kinds of log apart, look for markers in a section, insert a line
 * and judge single bytes. Each file test writes exact bytes into a FixtureFile and hands its path
 * over, so line ends and bytes outside ASCII reach the code as they stand. Insertion is checked by
 * reading that fixture back.
 */
#include "app/common/logcopy.h"
#include "tests/platform/errorof.h"
#include "tests/support/fixturefile.h"

#include <QTest>

using namespace Qt::StringLiterals;

class TestLogCopy : public QObject {
    Q_OBJECT

private Q_SLOTS:
    void kind_data();
    void kind();
    void emptyFile();
    void alternatives();
    void insertLine_data();
    void insertLine();
    void printableBytes();
};

void TestLogCopy::kind_data()
{
    QTest::addColumn<QByteArray>("content");
    QTest::addColumn<int>("kind");
    const QByteArray list = "  \r\n BASIC 0\r\n";
    // The filler makes up the total: 14 bytes of text and 5486 of filler are exactly 5500, the
    // largest size still taken for a package list. One byte more changes the kind.
    QTest::newRow("package list") << list + QByteArray(5500 - list.size(), 'x') << int(LogKind::PackageList);
    QTest::newRow("one byte more") << list + QByteArray(5501 - list.size(), 'x') << int(LogKind::FullExtraction);
    QTest::newRow("small letters") << QByteArray("Basic\r\nBASIC") << int(LogKind::ShortListing);
}

void TestLogCopy::kind()
{
    QFETCH(QByteArray, content);
    QTEST(int(ClassifyLoadedFile(FixtureFile(content).path())), "kind");
}

void TestLogCopy::emptyFile()
{
    const FixtureFile file({});
    QCOMPARE(errorOf([&] { ClassifyLoadedFile(file.path()); }), ErrorBase + 20);
}

void TestLogCopy::alternatives()
{
    const FixtureFile file("ID SITE\r***LOGEXTRACT##TID***\rID OF SITE\r***LOGEXTRACT##\rLOADED\rend\r");
    // A list holds alternatives, of which one is enough, and the words joined by a bar may stand
    // in either order: SITE|ID fits "ID OF SITE". LOADED is not found because it stands behind the
    // marker that ends the section.
    const auto isInTid = [&](const QStringList &markers) {
        return FindMarkersInFile(file.path(), u"***LOGEXTRACT##TID***"_s, u"***LOGEXTRACT"_s, markers);
    };
    QVERIFY(isInTid({u"SYS|ID"_s, u"SITE|ID"_s}));
    QVERIFY(!isInTid({u"SYS|ID"_s, u"LOADED"_s}));
}

void TestLogCopy::insertLine_data()
{
    QTest::addColumn<int>("position");
    QTest::addColumn<QByteArray>("result");
    // Positions count from 1: byte 9 is the CR that ends the second line, so the new line goes in
    // front of that line. Position 99 falls back to the last line.
    QTest::newRow("in front of the line found") << 9 << QByteArray("one\r\nnew\r\ntw\xF6\r\nsix\r\n");
    QTest::newRow("first line") << 1 << QByteArray("new\r\none\r\ntw\xF6\r\nsix\r\n");
    QTest::newRow("beyond the end") << 99 << QByteArray("one\r\ntw\xF6\r\nnew\r\nsix\r\n");
    QTest::newRow("no position") << 0 << QByteArray();
}

void TestLogCopy::insertLine()
{
    QFETCH(int, position);
    QFETCH(QByteArray, result);
    const QByteArray before = "one\r\ntw\xF6\rsix";
    const FixtureFile file(before);
    // An empty result in the table stands for a refusal, which must leave the file untouched.
    // After an insertion all line ends are CR LF, whatever they were before.
    QCOMPARE(InsertLineInFile(file.path(), position, u"new"_s), !result.isEmpty());
    QCOMPARE(file.content(), result.isEmpty() ? before : result);

    file.write({});
    // An empty file counts as done even for position 0, and gets no line.
    QVERIFY(InsertLineInFile(file.path(), position, u"new"_s));
    QVERIFY(file.content().isEmpty());
}

void TestLogCopy::printableBytes()
{
    for (const int code : {8, 9, 10, 13, 32, 127})
        QVERIFY2(IsPrintableChar(static_cast<char>(code)), qPrintable(QString::number(code)));
    for (const int code : {0, 7, 11, 12, 14, 31, 128, 255})
        QVERIFY2(!IsPrintableChar(static_cast<char>(code)), qPrintable(QString::number(code)));
}

QTEST_GUILESS_MAIN(TestLogCopy)
#include "testlogcopy.moc"
