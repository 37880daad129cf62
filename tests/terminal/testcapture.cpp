/*
 * Tests how received text gets into the log file through the Capture of an Engine, and how
 * LogRewriter turns it into plain lines, which happens to the file when the log is closed. In some
 * tests FullDisk makes writes fail at DiskSize bytes, to show what text survives and whether a run
 * counts as interrupted. Most questions are answered from expectations, which must be set before
 * the call that asks.
 */
#include "app/terminal/script/logrewriter.h"
#include "tests/support/fulldisk.h"
#include "tests/terminal/scriptedswitch.h"

#include <QDir>

using namespace Qt::StringLiterals;

namespace {

constexpr int DiskSize = 1'000'000; // leaves room for the test's own output
const QString writeError = u"Error Writing data to file\r\rERR: "_s;

}

class TestCapture : public QObject {
    Q_OBJECT

private Q_SLOTS:
    void rewriteLeavesPlainLines_data()
    {
        QTest::addColumn<QByteArray>("raw");
        QTest::addColumn<QByteArray>("clean");
        // A single return becomes a full line end, and returns in a row before a line feed count
        // as one, also with a NUL between.
        QTest::newRow("line ends") << "A\rB\r\nC\r\r\nD\r\0\nE\r\n\r\r\nF\r"_ba
                                   << "A\r\nB\r\nC\r\nD\r\nE\r\n\r\nF\r\n"_ba;
        QTest::newRow("control codes") << "\0\7\b\t\v\f\x7f\x9f\xa0\xff"_ba
                                       << "\b\t\xa0\xff"_ba;
        // The moves to column 1 of rows 5 and 6 begin new lines, even with a small h; the move
        // within row 5 leaves A and B together.
        QTest::newRow("rows") << "\33[5;1HA\33[5;20HB\33[6;1hC"_ba
                              << "\r\nAB\r\nC"_ba;
        QTest::newRow("private modes") << "\33[?25lA\33[?1;2hB"_ba
                                       << "AB"_ba;
        QTest::newRow("colour") << "\33[0;7mTYPE SUPL\r\nH"_ba
                                << "TYPE SUPL\r\nH"_ba;
        QTest::newRow("others") << "\33[2JA\33[HB\33(BC\33=D\33[12"_ba
                                << "ABCD"_ba;
        // A return breaks off an unfinished sequence and is itself kept.
        QTest::newRow("noise") << "A\33[1\r\n004 0\33\r\nB"_ba
                               << "A\r\n004 0\r\nB"_ba;
        QTest::newRow("titles") << "$ \33]0;ann@host: ~\7A\33]2;\xc3\x9c\33\\B"_ba
                                << "$ AB"_ba;
        // A title cut off by another sequence, a line end or the end of the input keeps its text;
        // only the escape and the bracket go.
        QTest::newRow("title without an end") << "A\33]0;B\33[1mC\r\nD\33]0;E\r\nF\33]0;G"_ba
                                              << "A0;BC\r\nD0;E\r\nF0;G"_ba;
        QTest::newRow("escape behind a return") << "\r\33[5;1H"_ba
                                                << "\r\n\33[5;1H"_ba;
    }

    void rewriteLeavesPlainLines()
    {
        QFETCH(QByteArray, raw);
        LogRewriter rewriter;
        QByteArray clean;
        // Byte by byte, so the rewriter must keep its state between calls. finish() gives out what
        // is still held back, such as a last return.
        for (const char byte : raw)
            clean += rewriter.rewrite(QByteArray(1, byte));
        QTEST(clean + rewriter.finish(), "clean");
    }

    void writersFilter()
    {
        Engine engine;
        QByteArray text = "A\b\n\rB\0H\x80\x7f"_ba;
        // No log is open yet, but the text is filtered in place: of 9 bytes the backspace and the
        // NUL go, and line feed and return change places.
        engine.capture.WriteReceivedTextToLog(text);
        QCOMPARE(text.size(), 7);

        engine.openLog();
        engine.capture.WriteReceivedTextToLog(text);
        QCOMPARE(text, "A\r\nBH\x80\x7f");
        // Line ends are spread over the pieces: the return behind TYPE, the single one and the
        // next line feed must make one line end.
        for (QByteArray piece : {"C\0D\0"_ba, "REQ\r\0\nTYPE\r"_ba, "\r"_ba, "\n\r\r\nTN"_ba})
            engine.capture.WriteTelnetTextToLog(piece);
        engine.capture.print_TelnetExtract("\n\1\r");
        QCOMPARE(engine.content(), "A\r\nBH\x80\177CDREQ\r\nTYPE\r\n\r\nTN\n\1\r");

        // The close must not go by this name: the file opened as site.LOG is rewritten, and the
        // name is emptied.
        engine.state.line.glbLogFileName = u"typed over"_s;
        engine.capture.CloseCaptureLog();
        QCOMPARE(engine.content(), "A\r\nBHCDREQ\r\nTYPE\r\n\r\nTN\n\r\n");
        QVERIFY(!engine.capture.isOpen() && engine.state.line.glbLogFileName.isEmpty());
    }

    void openingAndClosingAsk()
    {
        Engine engine;
        const QString title = u"Open Communications Log File"_s;
        writeWholeFile(engine.path("old.LOG"), "old");
        engine.answers.expect(title, engine.path("old.LOG"));
        // After No the name is asked for again, which openLog() answers with site.LOG.
        engine.answers.expect(u"old.LOG already exists.\rDo you want to replace it?"_s, Answer::No);
        engine.openLog();
        QCOMPARE(engine.content("old.LOG"), "old");

        engine.answers.expect(
            u"File already opened\rDo you want to close %1 first"_s.arg(engine.path("site.LOG")), Answer::No);
        engine.capture.openAnotherLog();
        engine.answers.expect(u"File already opened"_s, Answer::Yes);
        engine.answers.expect(u"File is empty"_s);
        engine.answers.expect(title, engine.path("old.LOG"));
        engine.answers.expect(u"already exists"_s, Answer::Yes);
        engine.capture.openAnotherLog();
        QCOMPARE(engine.content("old.LOG"), "");

        engine.capture.closeWithoutRewrite();
        // A path below a plain file, so that opening it fails.
        engine.answers.expect(title, engine.path("old.LOG") + u"/inside"_s);
        engine.answers.expect(u"Error opening the file: "_s);
        engine.capture.OpenCaptureLog();
        engine.answers.expect(u"Can not close LOG file. File is already close"_s);
        engine.capture.CloseCaptureLog();
    }

    void failedRewriteKeepsTheCapture()
    {
        Engine engine;
        engine.openLog();
        // Exactly DiskSize bytes. With a line feed behind each return the rewritten text would
        // need 1,500,000 and cannot fit.
        const QByteArray raw = "A\r"_ba.repeated(DiskSize / 2);
        engine.capture.print_TelnetExtract(raw);
        const FullDisk disk(DiskSize);
        engine.answers.expect(u"Error:61\r"_s);
        engine.capture.CloseCaptureLog();
        QVERIFY(engine.content() == raw);
        // Hidden files count too, so a leftover of the failed rewrite would show.
        QCOMPARE(QDir(workFile({})).entryList(QDir::Files | QDir::Hidden), QStringList{u"site.LOG"_s});
    }

    void retryWritesTheRest()
    {
        struct MakingRoom : Dialogs {
            Answer ask(const Box &) override
            {
                disk.reset();
                return Answer::Retry;
            }
            std::optional<FullDisk> disk{DiskSize};
        } user;
        Engine engine;
        engine.openLog();
        setDialogs(&user);
        // Only one of the last three letters fits at first. After the retry the file must show
        // neither a gap nor a repetition.
        const QByteArray text = QByteArray(DiskSize - 1, 'x') + "ABC";
        engine.capture.print_TelnetExtract(text);
        QVERIFY(!user.disk && engine.content() == text);
        QCOMPARE(engine.capture.losses(), 0);
    }

    void runThatLosesTextIsNotCompleted_data()
    {
        QTest::addColumn<bool>("aborts");
        QTest::addColumn<QByteArray>("heard");
        QTest::newRow("abort") << true << "A,"_ba;
        QTest::newRow("ignore") << false << "A,B,"_ba;
    }

    void runThatLosesTextIsNotCompleted()
    {
        QFETCH(bool, aborts);
        Engine engine(ConnType::Telnet);
        engine.openLog();
        // Fills the log up to the limit, so the answer to the first command already fails.
        engine.capture.print_TelnetExtract(QByteArray(DiskSize, 'x'));
        const FullDisk disk(DiskSize);
        engine.answers.expect(writeError, aborts ? Answer::Abort : Answer::Ignore);
        // After Abort the log is closed and B is not sent. After Ignore the run goes on, and the
        // answer to B fails as well.
        if (aborts)
            engine.answers.expect(u"Zarvello will now close the LOG file"_s);
        else
            engine.answers.expect(writeError, Answer::Ignore);
        engine.run({"A", "B"}, u" LD22Extraction"_s);
        QTEST(engine.heard(), "heard");
        QVERIFY(engine.wasInterrupted());
        QCOMPARE(engine.capture.isOpen(), !aborts);
        QCOMPARE(engine.content().size(), DiskSize);
    }

    void preExtractionHasItsOwnFile()
    {
        Engine engine;
        engine.openLog();
        engine.state.extract.bPreExtractCapture = true;
        QFile &file = engine.state.line.glbTempFileNo;
        file.setFileName(engine.path("PE1.tmp"));
        QVERIFY(file.open(QIODevice::WriteOnly));
        // The first backspace has nothing to take back, the second takes back the B, the NUL goes,
        // and two returns with a line feed make one line end.
        engine.line.answer = [](const QByteArray &) { return "\bAB\bC\0\r\r\n>"_ba; };
        engine.run({"X"});
        QCOMPARE(engine.content("PE1.tmp"), "AC\r\n>");
        QCOMPARE(engine.content() + engine.display, "");

        engine.capture.clearPreExtractionText();
        for (QByteArray text : {QByteArray(16000, 'x'), "y"_ba, "z"_ba})
            engine.capture.CaptureToPreExtraction(text);
        // Of the 16,002 bytes given, 4,096 have been cut off.
        QCOMPARE(engine.capture.preExtractionText().size(), 11906);

        // Brings the file beyond the limit, so the answer to Y cannot be written and Z is not
        // sent. The X heard below is from the first run.
        file.write(QByteArray(DiskSize, 'x'));
        const FullDisk disk(DiskSize);
        engine.answers.expect(u"Zarvello must stop the extraction"_s);
        engine.answers.expect(u"Error sending commands"_s);
        engine.run({"Y", "Z"});
        QCOMPARE(engine.heard(), "X,Y,");
        QVERIFY(engine.wasInterrupted());
    }
};

QTEST_MAIN(TestCapture)
#include "testcapture.moc"
