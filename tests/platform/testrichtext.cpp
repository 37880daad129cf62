/*
 * Feeds small pieces of RTF, wrapped in a common header, to the reader and compares the text,
 * letter formats and paragraph formats of the resulting document. Further tests load files into a
 * box and print documents to PDF, counting pages and checking errors. The expected measures follow
 * from the units of RTF: half points for letters, twentieths of a point for tabs.
 */
#include "platform/files/files.h"
#include "platform/richtext/richtext.h"
#include "tests/platform/errorof.h"

#include <QPrinter>
#include <QTemporaryDir>
#include <QTest>
#include <QTextBlock>

using namespace Qt::StringLiterals;

namespace {

// The body stands in the outermost group, which is closed behind it. Font 0 is the default
// although it is listed second. The empty first colour is number 0, so \cf1 is the one with 255,
// 0, 10.
QByteArray rtf(const QByteArray &body)
{
    return R"({\rtf1\ansi\deff0\deftab600\margl1200{\fonttbl{\f1 \fswiss Arial;})"
           "\r\n"
           R"({\f0 Courier New;}}{\colortbl;\red255\green0\blue10;})"
           "\r\n"
        + body + "}\r\n";
}

// Gives the format of the last letter of the first match. A word that is missing gives an empty
// format.
QTextCharFormat formatOf(const QTextDocument &document, const QString &word)
{
    return document.find(word).charFormat();
}

}

class TestRichText : public QObject {
    Q_OBJECT

private Q_SLOTS:
    void text_data()
    {
        QTest::addColumn<QByteArray>("body");
        QTest::addColumn<QString>("text");
        // The first blank only ends \tab, the second is text. Digits end with the A, although it
        // could be a hexadecimal one.
        QTest::newRow("one blank belongs to a word") << R"(a\tab  b\fs20ACD)"_ba << u"a\t bACD"_s;
        QTest::newRow("line ends are nothing") << "a\r\nb\\par\r\n\\par\r\nc\td"_ba << u"ab\n\nc\td"_s;
        // Both \'80 and a raw byte are read by the Windows code page 1252.
        QTest::newRow("escapes") << R"(C:\\a \{b\} \'e9\'80)"_ba + "\xFC" << u"C:\\a {b} é€ü"_s;
        QTest::newRow("beyond the code page") << R"(\u1046?\u-24366\'3f!{\uc0\u1046 x})"_ba << u"Ж\uA0D2!Жx"_s;
        QTest::newRow("groups without text") << R"(a{\pict\picw40 0102{x}\par}{\*\note b}\odd5 c)"_ba << u"ac"_s;
        // The first brace closes the group of the header, and with it the document.
        QTest::newRow("nothing behind the end") << "a}b}"_ba << u"a"_s;
        QTest::newRow("groups left open") << "a{{b"_ba << u"ab"_s;
    }

    void text()
    {
        QFETCH(QByteArray, body);
        // The old text has to be gone after reading.
        QTextDocument document(u"old"_s);
        readRtf(rtf(body), document);
        QTEST(document.toPlainText(), "text");
    }

    void formatsOfLetters()
    {
        QTextDocument document;
        readRtf(
            rtf(R"(first \f1\fs21\b\i1\ul\strike\cf1 all {\b0\i0\ul0\strike0\cf7 inner }again \plain last)"), document);
        // The second word stands behind the inner group, whose end brings back all formats from
        // before it.
        for (const QString &word : {u"all"_s, u"again"_s}) {
            const QTextCharFormat format = formatOf(document, word);
            QCOMPARE(format.font().families(), {u"Arial"_s});
            QCOMPARE(format.fontPointSize(), 10.5);
            QVERIFY(format.font().bold() && format.fontItalic() && format.fontUnderline() && format.fontStrikeOut());
            QCOMPARE(format.foreground().color(), QColor(255, 0, 10));
        }
        for (const QString &word : {u"first"_s, u"inner"_s, u"last"_s}) {
            const QTextCharFormat format = formatOf(document, word);
            QVERIFY(!format.font().bold() && !format.fontItalic());
            QVERIFY(!format.fontUnderline() && !format.fontStrikeOut());
            // Colour 7 is not in the table and leaves the letters without a colour of their own.
            QVERIFY(!format.hasProperty(QTextFormat::ForegroundBrush));
        }
        // \plain goes back to the default font and to 12 points.
        QCOMPARE(formatOf(document, u"last"_s).font().families(), {u"Courier New"_s});
        QCOMPARE(formatOf(document, u"last"_s).fontPointSize(), 12.0);
    }

    void formatsOfParagraphs()
    {
        QTextDocument document;
        readRtf(rtf(R"(\qc\tx3000\tx1500 a\par b\par\pard\fs16\par c\qr\par\ql d)"), document);
        const auto format = [&](int block) { return document.findBlockByNumber(block).blockFormat(); };
        // 1500 twentieths are 75 points, or 100 pixels at 96 to the inch, and 3000 make 200. The
        // tabs come out sorted though the body names the larger first.
        const QList<QTextOption::Tab> tabs = {{100, QTextOption::LeftTab}, {200, QTextOption::LeftTab}};
        // A new paragraph keeps the format of the one before, until \pard clears it.
        for (const int block : {0, 1}) {
            QCOMPARE(format(block).alignment(), Qt::AlignHCenter);
            QCOMPARE(format(block).tabPositions(), tabs);
        }
        QVERIFY(format(2).tabPositions().isEmpty());
        // An empty paragraph has no letters, so its size of 16 half points is kept with the block.
        QCOMPARE(document.findBlockByNumber(2).charFormat().fontPointSize(), 8.0);
        // The alignment stands behind the text but before \par, and still holds for the whole
        // paragraph.
        QCOMPARE(format(3).alignment(), Qt::AlignRight);
        QCOMPARE(format(4).alignment(), Qt::AlignLeft);
        // From \deftab600 in the header: 30 points are 40 pixels.
        QCOMPARE(document.defaultTextOption().tabStopDistance(), 40.0);
    }

    void boxKeepsItsTextWhenAFileIsNoRichText()
    {
        const QString path = m_folder.filePath(u"report"_s);
        RichTextBox box;
        QCOMPARE(errorOf([&] { box.loadFile(path); }), Error::FileNotFound);
        writeWholeFile(path, rtf("shown"));
        box.loadFile(path);
        writeWholeFile(path, "plain");
        // The file is rejected before the box gives up what it shows.
        QCOMPARE(errorOf([&] { box.loadFile(path); }), Error::NotRichText);
        QCOMPARE(box.toPlainText(), u"shown"_s);
    }

    void lastParagraphMarkMakesNoPage()
    {
        // Lines of 250 points: two fit on a page.
        for (const auto &[lines, pages] : {std::pair(1, 1), {2, 1}, {3, 2}, {6, 3}}) {
            QTextDocument document;
            readRtf(rtf("\\fs500 " + "x\\par "_ba.repeated(lines)), document);
            QPrinter printer(QPrinter::HighResolution);
            printer.setOutputFileName(m_folder.filePath(u"report.pdf"_s));
            printer.setPageSize(QPageSize(QPageSize::A4));
            QCOMPARE(printPages(document, printer, 1000, 500), pages);
            // The line end keeps the list of pages, "/Type /Pages", out of the count.
            QCOMPARE(readWholeFile(printer.outputFileName()).count("/Type /Page\n"), pages);
            // The last \par leaves an empty paragraph. Two lines make three blocks but have to
            // stay on one page.
            QCOMPARE(document.blockCount(), lines + 1);
        }
    }

    void printerThatCannotStartFails()
    {
        QPrinter printer;
        // The folder does not exist, so the output file cannot be created.
        printer.setOutputFileName(m_folder.filePath(u"missing/report.pdf"_s));
        QCOMPARE(errorOf([&] { printPages(QTextDocument(u"a"_s), printer, 1000, 500); }), Error::PrinterError);
    }

private:
    QTemporaryDir m_folder;
};

QTEST_MAIN(TestRichText)
#include "testrichtext.moc"
