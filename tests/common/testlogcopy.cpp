#include "app/common/logcopy.h"
#include "tests/platform/errorof.h"

#include <QFile>
#include <QTemporaryDir>
#include <QTest>

using namespace Qt::StringLiterals;

class TestLogCopy : public QObject {
    Q_OBJECT

private:
    QString write(const QByteArray &content)
    {
        const QString path = m_folder.filePath(u"site.tmp"_s);
        QFile file(path);
        if (!file.open(QIODevice::WriteOnly) || file.write(content) != content.size())
            qFatal("The fixture cannot be written");
        return path;
    }

    QByteArray content()
    {
        QFile file(m_folder.filePath(u"site.tmp"_s));
        return file.open(QIODevice::ReadOnly) ? file.readAll() : QByteArray();
    }

    QTemporaryDir m_folder;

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
    QTest::newRow("package list") << list + QByteArray(5500 - list.size(), 'x') << int(LogKind::PackageList);
    QTest::newRow("one byte more") << list + QByteArray(5501 - list.size(), 'x') << int(LogKind::FullExtraction);
    QTest::newRow("small letters") << QByteArray("Basic\r\nBASIC") << int(LogKind::ShortListing);
}

void TestLogCopy::kind()
{
    QFETCH(QByteArray, content);
    QTEST(int(ClassifyLoadedFile(write(content))), "kind");
}

void TestLogCopy::emptyFile()
{
    const QString path = write({});
    QCOMPARE(errorOf([&] { ClassifyLoadedFile(path); }), ErrorBase + 20);
}

void TestLogCopy::alternatives()
{
    const QString path = write("ID SITE\r***LOGEXTRACT##TID***\rID OF SITE\r***LOGEXTRACT##\rLOADED\rend\r");
    const auto isInTid = [&](const QStringList &markers) {
        return FindMarkersInFile(path, u"***LOGEXTRACT##TID***"_s, u"***LOGEXTRACT"_s, markers);
    };
    QVERIFY(isInTid({u"SYS|ID"_s, u"SITE|ID"_s}));
    QVERIFY(!isInTid({u"SYS|ID"_s, u"LOADED"_s}));
}

void TestLogCopy::insertLine_data()
{
    QTest::addColumn<int>("position");
    QTest::addColumn<QByteArray>("result");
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
    const QString path = write(before);
    QCOMPARE(InsertLineInFile(path, position, u"new"_s), !result.isEmpty());
    QCOMPARE(content(), result.isEmpty() ? before : result);

    write({});
    QVERIFY(InsertLineInFile(path, position, u"new"_s));
    QVERIFY(content().isEmpty());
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
