#include "app/common/errors.h"
#include "tests/support/answers.h"

#include <optional>
#include <QFile>
#include <QTemporaryDir>
#include <QTest>

using namespace Qt::StringLiterals;

namespace {

SiteMessages messagesWith(const QStringList &lines)
{
    SiteMessages messages;
    messages.glbErrors = lines;
    return messages;
}

}

class TestErrors : public QObject {
    Q_OBJECT

private:
    /// Lines of the errors file, each header only as its last part.
    QStringList written() const
    {
        QFile file(m_folder.filePath(u"Site.2024.err"_s));
        if (!file.open(QIODevice::ReadOnly))
            return {};
        QStringList lines = QString::fromUtf8(file.readAll()).split(u"\r\n"_s, Qt::SkipEmptyParts);
        for (QString &line : lines)
            line = line.section(u'\t', -1);
        return lines;
    }

    QTemporaryDir m_folder;
    LoadState m_load;
    ProgramState m_program;
    std::optional<Answers> m_answers;

private Q_SLOTS:
    void init();
    void cleanup() { m_answers.reset(); }
    void processErrors_data();
    void processErrors();
    void telephoneListHelp();
    void noLines();
    void warningsTwice();
    void declined();
    void criticalLine();
    void errorsFileOfPackageLoad();
    void errorsFileCannotBeWritten();
};

void TestErrors::init()
{
    m_load = {};
    m_load.glbLoad.sFileName = m_folder.filePath(u"Site.2024.log"_s);
    m_load.glbOperationDescription = u"Upgrade to 25.40"_s;
    m_program.glbVersion = u"8.0.0"_s;
    m_program.glbMsgDialogTitle = u"Zarvello 8.0.0"_s;
    QFile::remove(m_folder.filePath(u"Site.2024.err"_s));
    m_answers.emplace();
}

void TestErrors::processErrors_data()
{
    QTest::addColumn<int>("number");
    QTest::addColumn<QString>("description");
    QTest::addColumn<QString>("text"); // empty: no box
    QTest::addColumn<bool>("goesOn");

    const QString stopped = u"Process stoped - Please, ensure the shape of the LOG file is correct"_s;
    QTest::newRow("abort") << ErrorBase + 1 << u"x"_s << QString() << false;
    QTest::newRow("any reader") << ErrorBase + 230 << u"No CAB"_s << u"Error #230\rNo CAB"_s << false;
    QTest::newRow("no text") << ErrorBase + 230 << QString() << u"Error #230\rFatal Error - Process will stop"_s
                             << false;
    QTest::newRow("site ID") << ErrorBase + 261 << u"x"_s << u"Error #261\rx"_s << true;
    QTest::newRow("licences") << ErrorBase + 265 << u"x"_s << u"Error #265\rx"_s << true;
    QTest::newRow("licences, newer list") << ErrorBase + 266 << u"x"_s << u"Error #266\rx"_s << true;
    QTest::newRow("errors file") << ErrorBase + 273 << u"x"_s << stopped << false;
    QTest::newRow("whole load") << ErrorBase + 300 << u"x"_s << stopped << false;
    QTest::newRow("site list") << ErrorBase + 276 << u"x"_s << u"Unable to access the database."_s << false;
    QTest::newRow("platform") << 91 << u"x"_s << u"Error #2147221595\rx"_s << false;
}

void TestErrors::processErrors()
{
    QFETCH(int, number);
    QFETCH(QString, description);
    QFETCH(QString, text);
    if (!text.isEmpty())
        m_answers->expect(text);
    QStringList lines;
    QTEST(ShowProcessError(Error(number, description), lines), "goesOn");
    QCOMPARE(lines, text.isEmpty() ? QStringList() : QStringList(u"ERROR: "_s + description));
    if (!text.isEmpty())
        QCOMPARE(m_answers->shown.constFirst().text, text);
}

void TestErrors::telephoneListHelp()
{
    m_answers->expect(u"Error #223"_s);
    m_answers->expect(u"Error #223"_s);
    QStringList lines;
    ShowProcessError(Error::own(223, u"x"_s, 36), lines);
    ShowProcessError(Error::own(223, u"x"_s), lines);
    QVERIFY(m_answers->shown[0].helpButton && m_answers->shown[0].help == 36);
    QVERIFY(!m_answers->shown[1].helpButton);
}

void TestErrors::noLines()
{
    SiteMessages messages;
    messages.glbLoadWarnings = true;
    QCOMPARE(ReportLogValidationErrors(messages, m_load, m_program), Answer::Yes);
    QVERIFY(!messages.glbLoadWarnings);
    WriteErrorsFile(messages, m_load);
    QVERIFY(messages.glbErrFileName.isEmpty() && written().isEmpty());
}

void TestErrors::warningsTwice()
{
    m_answers->expect(u"- WARNING: one\r\rErrors have been detected"_s, Answer::Yes);
    m_answers->expect(u"- WARNING: two\r"_s, Answer::Yes);
    SiteMessages messages;
    for (const auto &line : {u"WARNING: one"_s, u"WARNING: two\rit’s"_s}) {
        messages.glbErrors = {line};
        QCOMPARE(ReportLogValidationErrors(messages, m_load, m_program), Answer::Yes);
        QVERIFY(messages.glbLoadWarnings && messages.glbErrors.isEmpty());
    }
    QCOMPARE(m_answers->shown.constFirst().preset, Answer::No);
    QVERIFY(m_answers->shown.constFirst().helpButton && m_answers->shown.constFirst().help == 100);
    QCOMPARE(written(), QStringList({u"*** Upgrade to 25.40 ***"_s, u"WARNING: one"_s, u"WARNING: two"_s, u"it’s"_s}));
}

void TestErrors::declined()
{
    m_answers->expect(u"Do you want to proceed"_s, Answer::No);
    SiteMessages messages = messagesWith({u"WARNING: one"_s});
    QCOMPARE(ReportLogValidationErrors(messages, m_load, m_program), Answer::No);
    QVERIFY(messages.glbErrors.isEmpty());
}

void TestErrors::criticalLine()
{
    m_answers->expect(u"Zarvello 8.0.0 can not load the .log File"_s);
    SiteMessages messages = messagesWith({u"WARNING: parity error on loop 4"_s, u"WARNING: one"_s});
    QCOMPARE(ReportLogValidationErrors(messages, m_load, m_program), Answer::Cancel);
    QVERIFY(messages.glbLoadErrorsState && !messages.glbLoadWarnings && messages.glbErrors.isEmpty());
    QCOMPARE(m_answers->shown.constFirst().title, u"Zarvello 8.0.0 - Errors Summary"_s);
}

void TestErrors::errorsFileOfPackageLoad()
{
    m_answers->expect(u"Some software features were not recognized -\r"_s);
    const QStringList lines = {
        u"WARNING: Feature not recognized 12"_s, u"WARNING: Feature not recognized 13"_s, u"license limits error"_s};
    SiteMessages messages = messagesWith(lines);
    WriteErrorsFile(messages, m_load);
    QCOMPARE(messages.glbErrors, lines);
    QCOMPARE(written(), QStringList(u"*** Upgrade to 25.40 ***"_s) + lines);
}

/// The warnings are shown all the same, and the load goes on.
void TestErrors::errorsFileCannotBeWritten()
{
    const QString file = m_folder.filePath(u"gone/Site"_s);
    m_load.glbLoad.sFileName = file + u".log"_s;
    const QString fault = u"\rThe Errors file could not be written - %1.err: No such file or directory\r"_s.arg(file);

    SiteMessages messages = messagesWith({u"WARNING: one"_s});
    m_answers->expect(u"- WARNING: one\r"_s + fault + u"\rErrors have been detected"_s, Answer::Yes);
    QCOMPARE(ReportLogValidationErrors(messages, m_load, m_program), Answer::Yes);

    messages.glbErrors = {u"WARNING: Feature not recognized 12"_s, u"WARNING: two"_s};
    m_answers->expect(u"- WARNING: Feature not recognized 12\r- WARNING: two\r"_s + fault);
    WriteErrorsFile(messages, m_load);

    messages.glbErrors = {u"ERROR: three"_s};
    m_answers->expect(u"can not load the .log File\r"_s + fault);
    QCOMPARE(ReportLogValidationErrors(messages, m_load, m_program), Answer::Cancel);
}

QTEST_GUILESS_MAIN(TestErrors)
#include "testerrors.moc"
