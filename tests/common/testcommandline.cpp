#include "app/common/commandline.h"
#include "platform/files/files.h"
#include "platform/settings/settings.h"
#include "tests/support/answers.h"

#include <QFile>
#include <QTemporaryDir>
#include <QTest>

using namespace Qt::StringLiterals;

/// Each row is a command line whose words the system has already taken apart.
class TestCommandLine : public QObject {
    Q_OBJECT

private:
    QTemporaryDir m_folder;
    QString m_log = m_folder.filePath(u"Site Logs/site 1.log"_s);

private Q_SLOTS:
    void initTestCase();
    void valid_data();
    void valid();
    void refused_data();
    void refused();
    void twoFiles();
    void longestLine();
};

void TestCommandLine::initTestCase()
{
    setFolders({}, m_folder.path());
    workFile(u"Site Logs/site 1.log"_s); // makes the folder
    QVERIFY(QFile(m_log).open(QIODevice::WriteOnly));
}

void TestCommandLine::valid_data()
{
    QTest::addColumn<QStringList>("given");
    QTest::addColumn<int>("action");
    QTest::addColumn<QString>("file");
    QTest::addColumn<QStringList>("serial"); // port, rate, data bits, parity, stop bits

    const QStringList nothing(5);
    const QStringList port = {u"2"_s, {}, {}, {}, {}};
    QTest::newRow("nothing") << QStringList() << 0 << QString() << nothing;
    QTest::newRow("file") << QStringList{u"/l"_s, m_log} << 1 << m_log << nothing;
    QTest::newRow("blanks without quotation marks")
        << (QStringList{u"/l"_s} + m_log.split(u' ')) << 1 << m_log << nothing;
    QTest::newRow("port") << QStringList{u"/x"_s, u"2"_s} << 2 << QString() << port;
    QTest::newRow("all serial settings") << u"/x 3 9600 8 N 1"_s.split(u' ') << 2 << QString()
                                         << QStringList{u"3"_s, u"9600"_s, u"8"_s, u"n"_s, u"1"_s};
    QTest::newRow("the last one decides") << QStringList{u"/x"_s, u"2"_s, u"/l"_s, m_log} << 1 << m_log << port;
    QTest::newRow("file first") << QStringList{u"/l"_s, m_log, u"/x"_s, u"2"_s} << 2 << m_log << port;
    QTest::newRow("no effect") << QStringList{u"/dvpt"_s, u"abc"_s} << 0 << QString() << nothing;
}

void TestCommandLine::valid()
{
    QFETCH(QStringList, given);
    Settings store(u"Zarvello"_s);
    const QStringList keys = {u"CommPort"_s, u"Bauds"_s, u"Databits"_s, u"Parity"_s, u"Stopbit"_s};
    for (const QString &key : keys)
        store.setText(u"Properties"_s, key, {});

    QStringList items = SplitCommandLine(given);
    QVERIFY(ValidateCommandLine(items));
    ProgramState program;
    ApplyCommandLine(items, program);

    QTEST(program.glbCmdLineAction, "action");
    QTEST(program.glbCmdLineFile, "file");
    QFETCH(QStringList, serial);
    for (int i = 0; i < keys.size(); ++i)
        QCOMPARE(Settings(u"Zarvello"_s).text(u"Properties"_s, keys[i]), serial[i]);
}

void TestCommandLine::refused_data()
{
    QTest::addColumn<QString>("fault");
    const auto row = [](const char *line, const char *fault) { QTest::newRow(line) << QString::fromLatin1(fault); };
    row("site.log", "site.log is not a valid switch");
    row("/L site.log", "/L is not a valid switch");
    row("/l", "/l must have an argument");
    row("/l /x 2", "/l must have an argument");
    row("/l /no such.log", "/no such.log does not exist");
    row("/x", "/x must have an argument");
    row("/x 3 9600 8", "/x has an incorrect number of arguments");
    row("/x COM3", "COM port must be a numeric value");
    row("/x 0", "COM port must be in the range 1-20");
    row("/x 21", "COM port must be in the range 1-20");
    row("/x 1e999", "COM port must be in the range 1-20");
    row("/x 3 14400", "Invalid Baud rate");
    row("/x 3 9600 9 n 1", "Data bit must be 5, 6, 7 or 8");
    row("/x 3 9600 8 x 1", "Invalid Parity - Parity must be n,o,e,m or s");
    row("/x 3 9600 8 n 1.0", "Invalid Stop bit - Stop bit must be 1, 1.5 or 2");
}

void TestCommandLine::refused()
{
    QFETCH(QString, fault);
    Answers answers;
    answers.expect(u"Command Line Error:\r"_s + fault + u"\r\rValid commands are: \r"_s);
    QStringList items = SplitCommandLine(QString::fromLatin1(QTest::currentDataTag()).split(u' '));
    const bool isValid = ValidateCommandLine(items);
    QVERIFY(!isValid);
}

void TestCommandLine::twoFiles()
{
    Answers answers;
    answers.expect(u"/l must have only one argument"_s);
    QStringList items{u"/l"_s, m_log, u"other.log"_s};
    QVERIFY(!ValidateCommandLine(items));
}

void TestCommandLine::longestLine()
{
    QCOMPARE(SplitCommandLine(QStringList(21, u"/dvpt"_s)).size(), 20);
}

QTEST_GUILESS_MAIN(TestCommandLine)
#include "testcommandline.moc"
