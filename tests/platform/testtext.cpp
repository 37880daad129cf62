/*
 * Checks the functions that turn text into numbers and back, round them, tidy text and convert it
 * to and from Windows-1252. Two ways of reading numbers are set against each other: leadingNumber
 * takes what it can from the start of a text, while isNumeric and toNumber accept a text only as a
 * whole. Expected errors are caught with errorOf and compared by number; the tests share no state
 * and can run in any order.
 */
#include "platform/text/text.h"
#include "platform/text/typed.h"
#include "tests/platform/errorof.h"

#include <limits>
#include <QTest>

using namespace Qt::StringLiterals;

class TestText : public QObject {
    Q_OBJECT
private Q_SLOTS:
    void leadingNumber_data();
    void leadingNumber();
    void wholeText_data();
    void wholeText();
    void rounding_data();
    void rounding();
    void numberText_data();
    void numberText();
    void multiples();
    void blanksAndWords();
    void ansiThereAndBack();
};

// Blanks, tabs and line feeds are skipped even between digits, so "004 0 2" is 402, but a carriage
// return ends the number. A second point or a comma ends it too. An E counts only with digits
// behind it, so "12 EACH" is 12.
void TestText::leadingNumber_data()
{
    QTest::addColumn<QString>("text");
    QTest::addColumn<double>("number");
    QTest::newRow("unit behind") << "120 LEFT" << 120.0;
    QTest::newRow("blanks between digits") << "004 0 2" << 402.0;
    QTest::newRow("tab and line feed") << "\t1\n2" << 12.0;
    QTest::newRow("carriage return ends it") << "1\r2" << 1.0;
    QTest::newRow("none") << "N/A" << 0.0;
    QTest::newRow("empty") << "" << 0.0;
    QTest::newRow("sign alone") << "-" << 0.0;
    QTest::newRow("point alone") << ".E5" << 0.0;
    QTest::newRow("fraction") << "- 12.50.3" << -12.5;
    QTest::newRow("begins with the point") << "+.5x" << 0.5;
    QTest::newRow("exponent") << "2e+3" << 2000.0;
    QTest::newRow("E of a word") << "12 EACH" << 12.0;
    QTest::newRow("E at the end") << "12E-" << 12.0;
    // f is 15, so 1f is 16 + 15 = 31, and the colon ends it. In the octal row the 8 is no octal
    // digit, which leaves 17, or 8 + 7 = 15.
    QTest::newRow("hexadecimal") << "&h1f:2" << 31.0;
    QTest::newRow("octal") << "&O178" << 15.0;
    QTest::newRow("word of the maths library") << "inf" << 0.0;
    QTest::newRow("comma") << "1,5" << 1.0;
}

void TestText::leadingNumber()
{
    QFETCH(QString, text);
    // The slot has the same name as the function under test; without the :: the call would find
    // the slot.
    QTEST(::leadingNumber(text), "number");
}

void TestText::wholeText_data()
{
    QTest::addColumn<QString>("text");
    QTest::addColumn<bool>("numeric");
    QTest::addColumn<double>("number");
    QTest::newRow("blanks around") << "  12 " << true << 12.0;
    QTest::newRow("all parts") << "-1.5E2" << true << -150.0;
    QTest::newRow("point at the end") << "7." << true << 7.0;
    // Several of these have a usable start, such as "12x", "1,5" and "&H1", yet are refused
    // because something is left over or the form is not allowed. Blanks may stand around a number,
    // but a tab or carriage return may not.
    for (const auto text : {"", " ", ".", "-", "1 2", "12x", "1,5", "1.2.3", "1E", "\t1", "1\r", "nan", "&H1"})
        QTest::addRow("no number: '%s'", text) << text << false << 0.0;
}

void TestText::wholeText()
{
    QFETCH(QString, text);
    QFETCH(bool, numeric);
    // isNumeric and toNumber must agree: where the first says no, the second throws.
    QCOMPARE(isNumeric(text), numeric);
    if (numeric)
        QTEST(toNumber(text), "number");
    else
        QCOMPARE(errorOf([&] { toNumber(text); }), Error::TypeMismatch);
}

void TestText::rounding_data()
{
    QTest::addColumn<double>("value");
    QTest::addColumn<int>("whole");
    QTest::newRow("half down to even") << 2.5 << 2;
    QTest::newRow("half up to even") << 3.5 << 4;
    QTest::newRow("negative half") << -0.5 << 0;
    QTest::newRow("nearest") << -2.6 << -3;
    // Rounding comes before the range check. 32767.4 becomes 32767 and fits, and -32768.5 goes to
    // the even -32768; 32767.5 in rounding() becomes 32768 and overflows.
    QTest::newRow("largest") << 32767.4 << 32767;
    QTest::newRow("smallest") << -32768.5 << -32768;
}

void TestText::rounding()
{
    QFETCH(double, value);
    QTEST(toInt16(value), "whole");
    QTEST(toInt32(value), "whole");

    QCOMPARE(errorOf([] { toInt16(32767.5); }), Error::Overflow);
    // NaN compares false with both limits, so a check written as "too small or too large" would
    // let it through.
    QCOMPARE(errorOf([] { toInt16(std::numeric_limits<double>::quiet_NaN()); }), Error::Overflow);
    QCOMPARE(toInt32(2147483647), 2147483647);
    QCOMPARE(errorOf([] { toInt32(2147483648.0); }), Error::Overflow);
    // The text is a valid number beyond the range of double; it must raise an error and not become
    // infinity.
    QCOMPARE(errorOf([] { ::leadingNumber(u"1E999"_s); }), Error::Overflow);
}

void TestText::numberText_data()
{
    QTest::addColumn<double>("value");
    QTest::addColumn<QString>("text");
    QTest::newRow("whole") << 7.0 << "7";
    QTest::newRow("large") << 1234567.0 << "1234567";
    QTest::newRow("fraction") << 25.4 << "25.4";
    QTest::newRow("negative") << -3.0 << "-3";
    QTest::newRow("negative zero") << -0.0 << "0";
    // In binary the difference is slightly more than 4.1; 15 significant digits drop that
    // remainder. 1e15 needs 16 digits and therefore appears with an exponent.
    QTest::newRow("hides the binary remainder") << 27.1 - 23 << "4.1";
    QTest::newRow("more than 15 digits") << 1e15 << "1E+15";
}

void TestText::numberText()
{
    QFETCH(double, value);
    QTEST(::numberText(value), "text");
}

void TestText::multiples()
{
    QCOMPARE(RoundUpToMultiple(u"13"_s, u"8"_s), u"16"_s);
    // 33.4 goes up to 40, but 32.2 below comes back unchanged, as if its nearest whole number 32,
    // a multiple of 8, had been tested. Text without a number is also returned as it is, while a
    // multiple without a number counts as 0 and raises the error.
    QCOMPARE(RoundUpToMultiple(u"33.4"_s, u"8"_s), u"40"_s);
    QCOMPARE(RoundUpToMultiple(u"32.2"_s, u"8"_s), u"32.2"_s);
    QCOMPARE(RoundUpToMultiple(u"N/A"_s, u"8"_s), u"N/A"_s);
    QCOMPARE(errorOf([] { RoundUpToMultiple(u"1"_s, u"x"_s); }), Error::DivisionByZero);
}

void TestText::blanksAndWords()
{
    QCOMPARE(trimBlanks(u"  a b\t "_s), u"a b\t"_s);
    QCOMPARE(trimBlanks(u"  "_s), QString());
    // The break between the words becomes one blank, and a control next to a blank adds no second
    // one.
    QCOMPARE(withoutControls(u"\t Ann\r\n\tTester \r\n"_s), u" Ann Tester "_s);
    QCOMPARE(replaceAll(u"a--b-"_s, u"-"_s, u"+"_s), u"a++b+"_s);
    // An empty search text changes nothing, whereas QString::replace would insert the new text
    // around the characters.
    QCOMPARE(replaceAll(u"ab"_s, QString(), u"-"_s), u"ab"_s);
}

void TestText::ansiThereAndBack()
{
    QByteArray all;
    for (int code = 0; code < 256; ++code)
        all += static_cast<char>(code);
    const QString text = fromAnsi(all);
    QCOMPARE(text.size(), 256);
    // Code 0x80 is the euro sign. 0x81 has no character in Windows-1252 and keeps its own number,
    // so that all 256 codes survive the way there and back.
    QCOMPARE(text.mid(0x80, 2), u"\u20AC\u0081"_s);
    QCOMPARE(text[0xE9], u'\u00E9');
    QCOMPARE(toAnsi(text), all);
    // U+0080 has no code, because 0x80 already stands for the euro sign; like the Chinese
    // character it becomes a question mark.
    QCOMPARE(toAnsi(u"a\u0080\u4E00z"_s), "a??z"_ba);

    QCOMPARE(faultInOrder(u"Ren\u00E9e \u20AC?"_s), QString());
    // A character that cannot be stored is named once however often it occurs, and a surrogate
    // pair counts as one character. A real question mark, as in the line above, is no fault.
    QCOMPARE(faultInOrder(u"\u0141ukasz \u0141\U0001F600"_s), u"The order file cannot hold \u0141, \U0001F600"_s);
}

QTEST_GUILESS_MAIN(TestText)
#include "testtext.moc"
