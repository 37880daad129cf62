#include "app/common/state/licences.h"
#include "platform/script/script.h"
#include "scripting/shareddata.h"
#include "tests/platform/errorof.h"

#include <QTemporaryDir>
#include <QTest>

using namespace Qt::StringLiterals;

/// What rule texts and windows ask of the shared data.
class TestSharedData : public QObject {
    Q_OBJECT

private Q_SLOTS:
    void passwordStaysHidden();
    void ruleFunctions_data();
    void ruleFunctions();
    void failures();
    void licencePrint_data();
    void licencePrint();
    void defaultQuantities_data();
    void defaultQuantities();
    void wiredFor_data();
    void wiredFor();

private:
    QString logFile(const QByteArray &lines);

    QTemporaryDir m_folder;
};

void TestSharedData::passwordStaysHidden()
{
    clsSharedData data;
    data.sDatabaseName = u"rules.mdb"_s;
    QCOMPARE(member(&data, u"sdatabasename"_s).toString(), u"rules.mdb"_s);
    QCOMPARE(errorOf([&] { member(&data, u"sDatabasePass"_s); }), Error::NoSuchMember);
}

void TestSharedData::ruleFunctions_data()
{
    const clsSharedData data;
    QTest::addColumn<QString>("result");
    QTest::addColumn<QString>("expected");
    QTest::newRow("smaller, tie") << data.getMinOf(u" 7 "_s, 7) << u"7"_s;
    QTest::newRow("smaller, second") << data.getMinOf(u"9"_s, 7) << u"7"_s;
    QTest::newRow("larger keeps its blank") << data.getMaxOf(u" 9"_s, 7) << u" 9"_s;
    QTest::newRow("larger, no number") << data.getMaxOf(u"N/A"_s, 0) << u"0"_s;
    QTest::newRow("preferred") << data.getPrefered(u"N/A"_s, u"5"_s) << u"5"_s;
    QTest::newRow("preferred, other case") << data.getPrefered(u"n/a"_s, u"5"_s) << u"n/a"_s;
    QTest::newRow("next multiple") << data.getRoundUp(u"130"_s, u"16"_s) << u"144"_s;
    QTest::newRow("multiple already") << data.getRoundUp(u"128"_s, u"16"_s) << u"128"_s;
    QTest::newRow("no number is a multiple") << data.getRoundUp(u"N/A"_s, u"16"_s) << u"N/A"_s;
    QTest::newRow("sum") << data.getSum(u"2.5"_s, u"N/A"_s) << u"2.5"_s;
    QTest::newRow("zero") << data.IIFzero(u"N/A"_s, u"a"_s, u"b"_s) << u"a"_s;
    QTest::newRow("not zero") << data.IIFzero(u"0.5"_s, u"a"_s, u"b"_s) << u"b"_s;
    QTest::newRow("number stays as written") << data.Str2Int(u"2.50"_s).toString() << u"2.50"_s;
    QTest::newRow("letters") << data.Str2Int(u"12x"_s).toString() << u"0"_s;
    QTest::newRow("overwritten") << data.overwrite(u"1"_s, u"3"_s).toString() << u"3"_s;
    QTest::newRow("overwritten by blanks") << data.overwrite(u"1"_s, u"  "_s).toString() << u"1"_s;
}

void TestSharedData::ruleFunctions()
{
    QFETCH(QString, result);
    QTEST(result, "expected");
}

void TestSharedData::failures()
{
    const clsSharedData data;
    QCOMPARE(errorOf([&] { data.getRoundUp(u"130"_s, u"0"_s); }), Error::DivisionByZero);
    QCOMPARE(errorOf([&] { data.getRoundUp(u"99999999999"_s, u"8"_s); }), Error::Overflow);
}

QString TestSharedData::logFile(const QByteArray &lines)
{
    QFile file(m_folder.filePath(u"site.tmp"_s));
    if (file.open(QIODevice::WriteOnly))
        file.write(QByteArray(lines).replace('\n', "\r\n"));
    return file.fileName();
}

void TestSharedData::licencePrint_data()
{
    constexpr int Unreadable = -286;
    const QString print =
        u"ACD AGENTS  1\n>REQ  SLT\nACD AGENTS    120     LEFT 20\nH.323 ACCESS PORTS  16 LEFT 0\nBRAND   7  \n"_s;
    QTest::addColumn<QString>("log");
    QTest::addColumn<QString>("licence");
    QTest::addColumn<int>("quantity");
    QTest::newRow("row behind the request") << print << u"Acd Agents"_s << 120;
    QTest::newRow("digits in the name") << print << u"H.323 ACCESS PORTS"_s << 16;
    QTest::newRow("no such row") << print + u"REQ  END\nTNS  5 LEFT\n"_s << u"TNS"_s << -1;
    QTest::newRow("last line of the file") << "REQ SLT\nTNS  5 LEFT" << u"TNS"_s << 5;
    QTest::newRow("nothing behind the number") << print << u"BRAND"_s << Unreadable;
    QTest::newRow("too large") << "REQ SLT\nTNS 40000 LEFT\n" << u"TNS"_s << Unreadable;
    QTest::newRow("no print") << "REQ TNS\nTNS 5 LEFT\n" << u"TNS"_s << Unreadable;
    QTest::newRow("request is the last line") << "REQ SLT\n" << u"TNS"_s << Unreadable;
}

void TestSharedData::licencePrint()
{
    QFETCH(QString, log);
    QFETCH(QString, licence);
    int quantity = 0;
    try {
        quantity = clsSharedData::ism_extractSLTEnabledNC(licence, logFile(log.toLatin1()));
    } catch (const Error &error) {
        QCOMPARE(error.description, u"Unable to read SLT Matrix"_s);
        quantity = -error.ownNumber();
    }
    QTEST(quantity, "quantity");
}

void TestSharedData::defaultQuantities_data()
{
    QTest::addColumn<int>("size");
    QTest::addColumn<double>("release");
    QTest::addColumn<int>("wireless");
    QTest::addColumn<int>("others");
    QTest::addColumn<QString>("expected");
    QTest::newRow("small") << 1 << 25.4 << 1024 << 2500 << u"CLASS ISMs"_s;
    QTest::newRow("large") << 2 << 25.4 << 32767 << 32767 << u"CLASS ISMs"_s;
    QTest::newRow("quantities of the other size") << 2 << 25.4 << 1024 << 2500 << u""_s;
    QTest::newRow("another release") << 1 << 25.3 << 2500 << 2500 << u"ISMs"_s;
    QTest::newRow("wireless counted") << 1 << 25.4 << 8 << 2500 << u"CLASS"_s;
    QTest::newRow("unknown size") << 0 << 25.3 << 1024 << 2500 << u""_s;
    QTest::newRow("AST") << 2 << 25.3 << 1024 << 5000 << u"AST"_s;
}

void TestSharedData::defaultQuantities()
{
    QFETCH(int, size);
    QFETCH(double, release);
    QFETCH(int, wireless);
    QFETCH(int, others);
    QByteArray print = "REQ SLT\nWIRELESS TELEPHONES " + QByteArray::number(wireless) + " LEFT\n";
    for (const QByteArray licence :
        {"ACD AGENTS", "ANALOGUE TELEPHONES", "CLASS TELEPHONES", "DIGITAL TELEPHONES", "AST"})
        print += licence + ' ' + QByteArray::number(others) + " LEFT\n";

    clsSharedData data;
    data.LOGFilename = logFile(print);
    data.sSiteLocation = u"Australia/NewZealand"_s;
    data.Sys_Size = static_cast<qint16>(size);
    data.Sys_Release = release;
    QStringList defaulted;
    if (data.ASTDefaulted())
        defaulted += u"AST"_s;
    if (data.CLASSDefaulted())
        defaulted += u"CLASS"_s;
    if (data.ISMsdefaulted())
        defaulted += u"ISMs"_s;
    QTEST(defaulted.join(u' '), "expected");

    data.LOGFilename = logFile("no licence print\n");
    QCOMPARE(errorOf([&] { data.CLASSDefaulted(); }), ErrorBase + 286);
}

void TestSharedData::wiredFor_data()
{
    constexpr int NotOffered = -1;
    QTest::addColumn<int>("size");
    QTest::addColumn<QString>("region");
    QTest::addColumn<QString>("site");
    QTest::addColumn<double>("release");
    QTest::addColumn<QString>("left");
    QTest::addColumn<int>("agents");
    QTest::addColumn<int>("ast");
    QTest::newRow("small NA") << 1 << u"NA"_s << u"US"_s << 25.4 << u"20"_s << 20 << 20;
    QTest::newRow("limit unknown") << 1 << u"NA"_s << u"US"_s << 25.4 << u"N/A"_s << 100 << 0;
    QTest::newRow("early release") << 1 << u"CALA"_s << u"Brazil"_s << 16.0 << u"20"_s << 100 << NotOffered;
    QTest::newRow("large NA") << 2 << u"NA"_s << u"US"_s << 25.4 << u"20"_s << NotOffered << NotOffered;
    QTest::newRow("large Canada") << 2 << u"NA"_s << u"Canada"_s << 25.4 << u"20"_s << 100 << NotOffered;
    QTest::newRow("large CALA") << 2 << u"CALA"_s << u"Brazil"_s << 25.4 << u"20"_s << 20 << 20;
    QTest::newRow("small Europe") << 1 << u"EUROPE"_s << u"France"_s << 25.4 << u"20"_s << NotOffered << NotOffered;
}

void TestSharedData::wiredFor()
{
    QFETCH(int, size);
    QFETCH(QString, region);
    QFETCH(QString, site);
    QFETCH(double, release);
    QFETCH(QString, left);
    clsSharedData data;
    data.Sys_Size = static_cast<qint16>(size);
    data.sRegion = region;
    data.sSiteLocation = site;
    data.Sys_Release = release;
    data.b_GotoFbp = true;
    const auto licences = makeLicences({});
    for (const auto &licence : licences) {
        licence->sLeft = left;
        licence->sReported = u"5"_s;
        data.colSystemISMs.append(licence.get());
    }

    int agents = -1;
    int ast = -1;
    const bool agentsOffered = data.getMaxACDAgentWiredFor(agents);
    const bool astOffered = data.getMaxASTWiredFor(ast);
    QCOMPARE(agentsOffered, agents >= 0);
    QCOMPARE(astOffered, ast >= 0);
    QTEST(agents, "agents");
    QTEST(ast, "ast");

    licences.first()->sReported = u"0"_s;
    QVERIFY(!data.getMaxACDAgentWiredFor(agents));
}

QTEST_GUILESS_MAIN(TestSharedData)
#include "testshareddata.moc"
