/*
 * Checks the measuring, printing and rounding behind the reports. PrintService stands in for the
 * print server: it counts jobs and can refuse them, so the test sees both the message and whether
 * a job got through. The remaining checks compare plain results or errors.
 */
#include "app/common/printing.h"
#include "app/common/rounding.h"
#include "tests/platform/errorof.h"
#include "tests/support/failureof.h"
#include "tests/support/fixturefile.h"
#include "tests/support/printservice.h"

#include <QPrinter>
#include <QTest>
#include <QTextDocument>
#include <QWidget>

using namespace Qt::StringLiterals;

class TestPrinting : public QObject {
    Q_OBJECT

private Q_SLOTS:
    void longestLine()
    {
        // A lone LF does not end a line, so c, LF, d and the byte E9 make one line of 4
        // characters.
        QCOMPARE(GetLongestLineLength(FixtureFile("ab\r\nc\nd\xE9\rfgh").path()), 4);
        QCOMPARE(GetLongestLineLength(FixtureFile("").path()), 0);
        QCOMPARE(errorOf([] { GetLongestLineLength(u"/no/such/file"_s); }), Error::FileNotFound);
    }

    void widestCharacterIsMeasuredInTwips()
    {
        // Fixed-pitch letters are about 0.6 of their size wide, and a point has 20 twips.
        QWidget control;
        control.setFont(QFont(u"DejaVu Sans Mono"_s, 20));
        // 20 points are 400 twips, and 0.6 of that is 240; the limits leave room for differences
        // in the font.
        QVERIFY(GetMaxCharWidth(control) > 200 && GetMaxCharWidth(control) < 300);
    }

    void refusedJobIsAFailure()
    {
        PrintService service;
        QPrinter printer;
        printer.setPrinterName(u"Office"_s);
        // The printer is captured by reference, so the output file set below takes effect in the
        // same lambda.
        const auto print = [&] { PrintRichText(QTextDocument(u"report"_s), printer, 1000, {}); };
        QCOMPARE(failureOf(print), QString());
        QCOMPARE(service.printed, 1);

        service.refusesJobs = true;
        QCOMPARE(failureOf(print), u"2008 482: server-error-not-accepting-jobs"_s);
        QCOMPARE(service.printed, 1);

        // The refusal is no matter of those who print into a file.
        const QTemporaryDir folder;
        printer.setOutputFileName(folder.filePath(u"report.pdf"_s));
        QCOMPARE(failureOf(print), QString());
    }

    void rounding()
    {
        // The second argument is a step, not a number of decimals: values go up to its next
        // multiple, and exact multiples stay.
        for (const auto &[value, rounded] : {std::pair(0.0, 0.0), {0.25, 1}, {2.5, 3}, {4, 4}, {4.0001, 5}})
            QCOMPARE(RoundToDecimals(value, 1), rounded);
        // 17 lies between 16 and 24, so step 8 gives 24, or 16 when the last argument is false.
        QCOMPARE(RoundToDecimals(u" 17"_s, 8), 24.0);
        QCOMPARE(RoundToDecimals(17, 8, false), 16.0);
        QCOMPARE(RoundToDecimals(u"17 abc"_s, 1), 0.0);
        // 32767 is the largest signed 16-bit number.
        QCOMPARE(errorOf([] { RoundToDecimals(32768, 1); }), Error::Overflow);
    }
};

QTEST_MAIN(TestPrinting)
#include "testprinting.moc"
