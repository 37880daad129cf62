/*
 * Checks the state that loading a capture fills: its facts, its reset, the part codes and the
 * details of the user. A fact is a pair of path and value; fill() writes facts into a LoadResult,
 * facts() reads them out, and differences() names what does not agree. The part codes are tested
 * through changed copies of the shipped table, so the original stays as it is. Answers plays the
 * user in the dialogs and has to know each question in advance.
 */
#include "app/common/state/licences.h"
#include "app/common/state/resetloaderdata.h"
#include "tests/support/answers.h"
#include "tests/support/facts.h"
#include "tests/support/failureof.h"

#include <QTemporaryFile>
#include <QTest>

using namespace Qt::StringLiterals;

class TestState : public QObject {
    Q_OBJECT
private Q_SLOTS:
    void captureFacts_data();
    void captureFacts();
    void differencesAreNamed();
    void factsOfNewCapture();
    void resetKeepsAnswers();
    void partCodes();
    void partCodeForms_data();
    void partCodeForms();
    void email_data();
    void email();
    void userDetails();
};

void TestState::captureFacts_data()
{
    QTest::addColumn<QString>("capture");
    // Each name is also part of the path of a facts file below logs, so a new row needs such a
    // file.
    for (const char *capture : {"large-later", "large-older", "small-later", "small-older"})
        QTest::newRow(capture) << QString::fromLatin1(capture);
}

/// Every path of the files leads to a member, whatever type it has, and comes back as the file writes it.
void TestState::captureFacts()
{
    QFETCH(QString, capture);
    const CaptureFacts expected = CaptureFacts::of(capture);
    // Guards against a file that was read as empty or in part, with which the comparisons below
    // would say little.
    QVERIFY(expected.facts.size() > 1000);

    LoadResult result;
    // The empty result must differ first; otherwise agreement after fill() would prove nothing.
    QVERIFY(!differences(expected.facts, result.facts()).isEmpty());
    result.fill(expected.facts);
    QCOMPARE(differences(expected.facts, result.facts()), QStringList());

    QFile file(testData(u"logs/%1.facts.json"_s.arg(capture)));
    QVERIFY(file.open(QIODevice::ReadOnly));
    // The text made from the parsed facts has to occur in the file byte for byte, so order and
    // layout count as well.
    QVERIFY(file.readAll().contains(factsText(expected.facts)));
}

void TestState::differencesAreNamed()
{
    LoadResult result;
    result.site.glbLoops = {{.sLoopType = u"TERM"_s}};
    result.site.glbISMs = makeLicences(shippedPartCodes());
    // One loop is there where two are expected, so the second has no fact at all. The index in the
    // summary is the one expectation that is met, and it is missing from the list below.
    const QList<Fact> expected = {{u"glbLoops.size()"_s, 2}, {u"glbLoops[0].sLoopType"_s, u"TERD"_s},
        {u"glbLoops[1].sLoopType"_s, u""_s}, {u"glbISMs[1].sTotal"_s, u"12"_s}, {u"glbISMs[1].iIndexInSummary"_s, 3},
        {u"glbXctShortage"_s, true}};

    // A missing path gives "found nothing", which keeps it apart from an empty text that was
    // found.
    const QStringList all = {u"glbLoops.size(): found 1, expected 2"_s,
        u"glbLoops[0].sLoopType: found \"TERM\", expected \"TERD\""_s,
        u"glbLoops[1].sLoopType: found nothing, expected \"\""_s,
        u"glbISMs[1].sTotal: found \"N/A\", expected \"12\""_s, u"glbXctShortage: found false, expected true"_s};
    QCOMPARE(differences(expected, result.facts()), all);
    // A name picks all facts below it, the size of the list included.
    QCOMPARE(differences(expected, result.facts(), {u"glbLoops"_s}), all.first(3));
    // A path without an index covers the elements of the list. "glbLoop" picks nothing, as names
    // have to match whole and not just at their beginning.
    QCOMPARE(differences(expected, result.facts(), {u"glbISMs.sTotal"_s, u"glbLoop"_s}), all.sliced(3, 1));
}

void TestState::factsOfNewCapture()
{
    LoadResult result;
    result.site.glbLoops = {{.sLoopType = u"TERM"_s}, {.sLoopType = u"XCT"_s}};
    result.site.glbFeatureMnemonics = {u"A"_s, u"B"_s, u"C\r"_s};
    // The sample chooses the facts and their order, while the values come from the result. As it
    // names the size of glbLoops, all loops found are written, the second one too; of
    // glbFeatureMnemonics only the named element appears.
    const QList<Fact> sample = {{u"glbFeatureMnemonics[2]"_s, u""_s}, {u"glbSysSize"_s, 1}, {u"glbLoops.size()"_s, 1},
        {u"glbLoops[0].sLoopType"_s, u""_s}};
    QCOMPARE(factsText(factsLike(sample, result.facts())),
        " \"facts\": {\n"
        "  \"glbFeatureMnemonics[2]\": \"C\\r\",\n"
        "  \"glbSysSize\": 0,\n"
        "  \"glbLoops.size()\": 2,\n"
        "  \"glbLoops[0].sLoopType\": \"TERM\",\n"
        "  \"glbLoops[1].sLoopType\": \"XCT\"\n"
        " }"_ba);
}

/// A second load starts from the state of the first, but knows what the user answered before it.
void TestState::resetKeepsAnswers()
{
    LoadResult result;
    result.fill(CaptureFacts::of(u"large-older"_s).facts);
    // Without a target release in the capture, the check that it is kept would pass for nothing.
    const QString target = result.load.glbTargetRelease;
    QVERIFY(!target.isEmpty());
    ProgramState program;
    // This and the texts below differ from their values after a reset, so that the reset has
    // something to undo.
    program.glbSaveState = SaveState::SummaryFailed;
    ConnectionState line;
    line.glbLogFileName = line.glbTelnetErrText = u"kept?"_s;
    PreFbpState preFbp;
    preFbp.glbLd22FileName = preFbp.glbLd22SystemType = u"kept?"_s;

    resetLoaderData(result.site, program, line, preFbp);

    // The site must equal a new LoadedSite in all its facts. The two members checked next start
    // with values other than zero and an empty list.
    QCOMPARE(differences(factsOf(LoadedSite()), factsOf(result.site)), QStringList());
    QCOMPARE(result.site.glbGatewaySystem, -1);
    QCOMPARE(result.site.glbSystemFeatures, QList<int>{0});
    // The target release lives in result.load, which is not among the arguments of the reset.
    QCOMPARE(result.load.glbTargetRelease, target);
    QCOMPARE(program.glbSaveState, SaveState::NoneFailed);
    // Joined together, the three texts are empty only if each of them is.
    QCOMPARE(line.glbLogFileName + preFbp.glbLd22FileName + preFbp.glbLd22SystemType, QString());
    // Passing the connection does not clear all of it: the error text stays.
    QCOMPARE(line.glbTelnetErrText, u"kept?"_s);
}

void TestState::partCodes()
{
    const PartCodes codes = shippedPartCodes();
    QCOMPARE(codes.PriLoopCardCodeA.size(), 8); // its blanks belong to it
    QCOMPARE(codes.DedicatedGatewayCardCodes.size(), 14);
    // The short code names the family, the long one a card of it: the first six characters must
    // agree.
    QCOMPARE(codes.DchDaughterboardCode(), codes.MsdlDaughterboardCodeB.first(6));

    const auto licences = makeLicences(codes);
    // The list is indexed by Licence, so it needs exactly one entry for each value below Count.
    QCOMPARE(licences.size(), int(Licence::Count));
    // The blank behind TMDI belongs to the name and must not be trimmed.
    QCOMPARE(licences[Licence::Tmdi]->sName, u"TMDI "_s);
    QCOMPARE(licences[Licence::Ast]->sName, u"AST"_s);
    QCOMPARE(licences[Licence::HalvexSipLines]->sPecCode, codes.OwnSipLinesPecCode);
}

void TestState::partCodeForms_data()
{
    QTest::addColumn<QByteArray>("name");
    QTest::addColumn<QByteArray>("value");
    QTest::newRow("too long") << "MGXpecEngCode"_ba
                              << "QBMX01AA"_ba;
    QTest::newRow("another prefix") << "MGXpecEngCode"_ba
                                    << "XXMX01"_ba;
    // The code has 8 characters with its blanks, so these 6 are refused.
    QTest::newRow("blanks lost") << "PriLoopCardCodeA"_ba
                                 << "QBPA01"_ba;
    QTest::newRow("looks like a trunk loop") << "IodUcCardCode"_ba
                                             << "QBPRI1"_ba;
    QTest::newRow("one of a list") << "DedicatedGatewayCardCodes"_ba
                                   << "QBTR01;QBTR02"_ba;
    // Changing this code, or the one in the next row, breaks the agreement that partCodes()
    // checks.
    QTest::newRow("not the family of its cards") << "DchDaughterboardCode"_ba
                                                 << "QBDC02"_ba;
    QTest::newRow("daughterboard of another family") << "MsdlDaughterboardCodeB"_ba
                                                     << "QBDC02AA"_ba;
    // The line stays in the table with an empty value; it is not removed.
    QTest::newRow("missing") << "IpSetPatchList"_ba << QByteArray();
}

void TestState::partCodeForms()
{
    QFETCH(QByteArray, name);
    QFETCH(QByteArray, value);
    QFile shipped(testData(u"../../data/constants.tsv"_s));
    QVERIFY(shipped.open(QIODevice::ReadOnly));
    QByteArrayList lines = shipped.readAll().split('\n');
    for (QByteArray &line : lines)
        if (line.startsWith(name + '\t'))
            line = name + '\t' + value + "\tform";

    QTemporaryFile changed;
    QVERIFY(changed.open());
    changed.write(lines.join('\n'));
    // Closing writes out the buffer, so that fromFile() sees all the text when it opens the file
    // by name. The file itself lasts until the object is destroyed.
    changed.close();
    const QString failure = failureOf([&] { PartCodes::fromFile(changed.fileName()); });
    // The message has to name the constant, so that someone who edits the table finds the line.
    QVERIFY2(failure.contains(QString::fromLatin1(name)), qPrintable(failure));
}

void TestState::email_data()
{
    QTest::addColumn<bool>("valid");
    // The check is loose on purpose of these rows: a blank and a doubled @ still pass.
    for (const char *address : {"a@b.co", "a b@@x.com", "a@b.info"})
        QTest::newRow(address) << true;
    // Refused are a missing @, no dot behind it, a single letter at the end, and nothing in front
    // of the @ or between it and the dot. In "a.b@c" the dot stands on the wrong side.
    for (const char *address : {"", "ab.com", "a@bcom", "a@b.c", "@b.com", "a@.com", "a.b@c"})
        QTest::newRow(address) << false;
}

void TestState::email()
{
    clsUser user;
    // The name of the row is the address itself, so the table needs no column for it.
    user.sEmailAddress = QString::fromLatin1(QTest::currentDataTag());
    QTEST(user.IsEmailValid(), "valid");
}

void TestState::userDetails()
{
    Answers answers;
    clsUser user;
    user.sName = u"Ann"_s;

    // Cancelling does not end the questions; it empties the name, and "Ann" is lost.
    answers.expect(u"Enter your Name"_s, QString()); // cancelled
    // The line break inside becomes a blank, and the one at the end is dropped.
    answers.expect(u"Enter your Company Name"_s, u"Example\r\nTelecom\r\n"_s); // pasted
    answers.expect(u"Enter your Email Address"_s, u"ann"_s);
    answers.expect(u"You must enter a valid email address"_s, u"ann@example.com"_s);
    QVERIFY(user.UpdateDetails());
    QCOMPARE(user.sName, QString());
    QCOMPARE(user.sCompanyName, u"Example Telecom"_s);
    QCOMPARE(user.sEmailAddress, u"ann@example.com"_s);

    answers.expect(u"Enter your Name"_s, u"\u0141ucja"_s);
    // The question comes again and names the character that does not fit.
    answers.expect(u"Enter your Name\r\rThe order file cannot hold \u0141"_s, u"Lucja"_s);
    answers.expect(u"Enter your Company Name"_s, u"Zarvello"_s);
    // After six invalid addresses UpdateDetails gives up and returns false. The name entered
    // before that has already been taken over.
    for (int attempt = 0; attempt < 6; ++attempt)
        answers.expect(u"Enter your Email Address"_s, u"ann"_s);
    QVERIFY(!user.UpdateDetails());
    QCOMPARE(user.sName, u"Lucja"_s);
}

QTEST_MAIN(TestState)
#include "teststate.moc"
