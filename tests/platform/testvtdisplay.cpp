/*
 * Drives the terminal widget VtDisplay with received bytes and checks the text it shows, the bytes
 * it sends back and its painting and scrolling. Terminal gathers whatever the widget sends, both
 * typed keys and automatic answers, in one byte array. Test bytes are written with ^ for the
 * escape character and pass through withEscapes() before they reach show().
 */
#include "platform/lines/vtdisplay.h"

#include <QRandomGenerator>
#include <QScrollBar>
#include <QTest>

using namespace Qt::StringLiterals;

namespace {

/// "^" stands for ESC.
QByteArray withEscapes(QByteArray bytes)
{
    // Every ^ is replaced, so test data cannot contain a real one.
    return bytes.replace('^', '\033');
}

class Terminal : public VtDisplay {
public:
    // The signals share one signature, so one loop connects both. Delivery is direct, and "sent"
    // is complete as soon as show() or a key click returns.
    explicit Terminal(Emulation emulation = Vt220)
    {
        setEmulation(emulation);
        for (const auto signal : {&VtDisplay::typed, &VtDisplay::answered})
            connect(this, signal, this, [this](const QByteArray &bytes) { sent += bytes; });
    }

    QByteArray sent;
};

/// Pieces of sequences in random order reach far more of the emulator than random bytes do.
QByteArray noise(QRandomGenerator &random, int pieces)
{
    const QByteArrayList parts =
        withEscapes("^[ ^[ ^[ ^[? ^ ^Y ^( ^) ^# ^] ^P ; ; : 0 1 2 3 4 5 6 7 23 24 25 38 48 69 160 "
                    "161 1049 9999 99999999999 \r \n \n \t \b \016 \017 \x9b \xe9 text")
            .split(' ');
    QByteArray bytes;
    for (int piece = 0; piece < pieces; ++piece) {
        // Of ten values, 0 to 6 pick a ready piece, 7 and 8 a byte from @ to ~, the range in which
        // control sequences end, and 9 any byte at all.
        const int kind = random.bounded(10);
        if (kind < 7)
            bytes += parts[random.bounded(parts.size())];
        else
            bytes += char(kind < 9 ? random.bounded('@', '\177') : random.bounded(256));
    }
    return bytes;
}

}

class TestVtDisplay : public QObject {
    Q_OBJECT

private Q_SLOTS:
    void shows_data();
    void shows();
    void answers_data();
    void answers();
    void keys_data();
    void keys();
    void keepsTheLastLines();
    void paintsBlueAndFollows();
    void survivesNoise();
};

// Expected texts have no blanks at the end of a row. The bytes must not rely on arriving together,
// since shows() also feeds them one at a time.
void TestVtDisplay::shows_data()
{
    QTest::addColumn<VtDisplay::Emulation>("emulation");
    QTest::addColumn<QByteArray>("received");
    QTest::addColumn<QString>("text");
    const auto row = [](const char *name, VtDisplay::Emulation emulation, const QByteArray &received,
                         const QString &text) { QTest::newRow(name) << emulation << withEscapes(received) << text; };
    // The backspace moves without erasing, so c replaces b, and the tab leads to column 9. A line
    // feed alone keeps the column, which puts f below and to the right of e.
    row("controls", VtDisplay::Vt100, "ab\bc\td\0\a\r\ne\nf  "_ba, u"ac      d\ne\n f"_s);
    row("a wide row is not broken", VtDisplay::Vt100, QByteArray(161, 'x'), QString(160, u'x') + u"\nx"_s);
    // With a 7-bit emulation 0x9b is a printable character; the 8-bit rows below use it to open a
    // sequence. The literal is split because "\x9b1" would be read as one longer hexadecimal
    // number.
    row("Windows-1252", VtDisplay::Vt220,
        "\xe9\x80\x81\x9b"
        "1",
        u"é€›1"_s);
    row("position and erase", VtDisplay::Vt100, "old^[2J^[2;3Habcd^[2D^[K^[1;7m!^[m", u"\n  ab!"_s);
    // P deletes the a, C steps over b and 2@ inserts two blanks, giving "b  cd". On row 2, M
    // removes the line with 2 so that 3 moves up, and L then inserts an empty line at the top.
    row("insert and delete", VtDisplay::Vt220, "abcd\r^[P^[C^[2@\r\n2\r\n3^[2H^[M^[H^[L", u"\nb  cd\n3"_s);
    // The region covers rows 2 and 3. A line feed on row 3 scrolls only these: 2 disappears, 3
    // moves up, and 1 and 4 stay.
    row("region", VtDisplay::Vt320, "1\r\n2\r\n3\r\n4^[2;3r^[3H\nx", u"1\n3\nx\n4"_s);
    row("line drawing", VtDisplay::Vt100, "^(0lq^(Bq", u"┌─q"_s);
    row("8-bit VT220", VtDisplay::Vt220EightBit,
        "a\x85\x9b"
        "2Cb\xe9",
        u"a\n  bé"_s);
    row("8-bit VT320", VtDisplay::Vt320EightBit,
        "a\x90title\x9c"
        "b",
        u"ab"_s);
    // Y takes row and column as characters counted from the blank: the quotation mark is 2 and #
    // is 3, so x lands on the third row behind three blanks. A then moves up for y, and H and C
    // lead to the b that z replaces.
    row("VT52", VtDisplay::Vt52, "abc^D^K^Y\"#x^Ay^H^Cz", u"az\n    y\n   x"_s);
    row("teletype", VtDisplay::Tty, "a^[2Jb\r\nc", u"a[2Jb\nc"_s);
    // Sequences without an effect must vanish whole. The last one is broken off by \030, so the b
    // behind it is shown as text.
    row("unknown sequences", VtDisplay::Vt220, "a^]0;title\a^[>1;2q^#8^[9999b^[1\030b", u"ab"_s);
    // Had the sequence been carried out, the cursor would have gone home and b would have replaced
    // a.
    row("too many parameters", VtDisplay::Vt220, "a^[" + "1;"_ba.repeated(40) + "Hb", u"ab"_s);
    row("a string ends with its line", VtDisplay::Vt220, "^Pnoise\r\n>", u"\n>"_s);
    // An unfinished string swallows 256 bytes and is then given up, so lost bytes on the line
    // cannot silence the display for good. The next row sets the same limit for a sequence.
    row("endless string", VtDisplay::Vt220, "^]" + QByteArray(256, 'x') + "more", u"more"_s);
    row("endless sequence", VtDisplay::Vt220, "^[" + QByteArray(256, '1') + "123", u"123"_s);
}

void TestVtDisplay::shows()
{
    QFETCH(VtDisplay::Emulation, emulation);
    QFETCH(QByteArray, received);
    QFETCH(QString, text);
    Terminal display(emulation);
    display.show(received);
    QCOMPARE(display.text(), text);

    // clear() must also forget cursor, scroll region and character set, or the second pass would
    // start differently. Single bytes prove that a half-read sequence survives between calls of
    // show().
    display.clear();
    for (const char byte : received)
        display.show(QByteArray(1, byte));
    QCOMPARE(display.text(), text);
    QCOMPARE(display.sent, QByteArray());
}

void TestVtDisplay::answers_data()
{
    QTest::addColumn<VtDisplay::Emulation>("emulation");
    QTest::addColumn<QByteArray>("question");
    QTest::addColumn<QByteArray>("answer");
    QTest::newRow("teletype") << VtDisplay::Tty << "^Z"_ba
                              << ""_ba;
    QTest::newRow("VT52") << VtDisplay::Vt52 << "^Z"_ba
                          << "^/Z"_ba;
    QTest::newRow("VT100") << VtDisplay::Vt100 << "^[c"_ba
                           << "^[?1;2c"_ba;
    QTest::newRow("VT220") << VtDisplay::Vt220 << "^[0c"_ba
                           << "^[?62c"_ba;
    // An 8-bit emulation opens its answer with the single byte 0x9b in place of escape and
    // bracket.
    QTest::newRow("VT320, 8 bits") << VtDisplay::Vt320EightBit << "^Z"_ba
                                   << "\x9b?63c"_ba;
    // Rows and columns are reported from 1: after the line feed and two letters the cursor is at
    // row 2, column 3.
    QTest::newRow("cursor") << VtDisplay::Vt320 << "\nab^[6n"_ba
                            << "^[2;3R"_ba;
}

void TestVtDisplay::answers()
{
    QFETCH(VtDisplay::Emulation, emulation);
    QFETCH(QByteArray, question);
    QFETCH(QByteArray, answer);
    Terminal display(emulation);
    display.show(withEscapes(question));
    QCOMPARE(display.sent, withEscapes(answer));
}

// "mode" is received before the keys are pressed, because the host can change what the arrow keys
// send.
void TestVtDisplay::keys_data()
{
    QTest::addColumn<VtDisplay::Emulation>("emulation");
    QTest::addColumn<QByteArray>("mode");
    QTest::addColumn<QByteArray>("up");
    QTest::newRow("teletype") << VtDisplay::Tty << ""_ba
                              << ""_ba;
    QTest::newRow("VT52") << VtDisplay::Vt52 << ""_ba
                          << "^A"_ba;
    QTest::newRow("VT100") << VtDisplay::Vt100 << ""_ba
                           << "^[A"_ba;
    QTest::newRow("application keys") << VtDisplay::Vt220 << "^[?1h"_ba
                                      << "^OA"_ba;
    QTest::newRow("8 bits") << VtDisplay::Vt220EightBit << ""_ba
                            << "\233A"_ba;
}

void TestVtDisplay::keys()
{
    QFETCH(VtDisplay::Emulation, emulation);
    QFETCH(QByteArray, mode);
    QFETCH(QByteArray, up);
    Terminal display(emulation);
    display.show(withEscapes(mode));
    QTest::keyClicks(&display, u"Ld 2"_s);
    // Tab must be sent and not move the focus, and Shift alone sends nothing. Of the two keys that
    // follow, Ctrl+C sends code 3 and Alt+F nothing.
    for (const Qt::Key key : {Qt::Key_Backspace, Qt::Key_Tab, Qt::Key_Enter, Qt::Key_Shift, Qt::Key_Up})
        QTest::keyClick(&display, key);
    QTest::keyClick(&display, Qt::Key_C, Qt::ControlModifier);
    QTest::keyClick(&display, Qt::Key_F, Qt::AltModifier);
    QCOMPARE(display.sent, "Ld 2\b\t\r" + withEscapes(up) + '\003');
    // Keys are not echoed; text appears only when the other side sends it back.
    QCOMPARE(display.text(), QString());
}

void TestVtDisplay::keepsTheLastLines()
{
    QByteArray lines;
    for (int number = 1; number <= 20'000; ++number)
        lines += "\r\n\xe9" + QByteArray::number(number);
    Terminal display;
    display.show(lines);
    const QStringList kept = display.text().split(u'\n');
    QVERIFY(kept.size() > 1000 && kept.size() < 10'000);
    // The kept rows must be the newest ones without a gap. With 5000 of them the first would be
    // number 15001 and the last 20000.
    for (qsizetype place = 0; place < kept.size(); ++place)
        QCOMPARE(kept[place], u"é%1"_s.arg(20'001 - kept.size() + place));
}

void TestVtDisplay::paintsBlueAndFollows()
{
    Terminal display;
    display.show();
    QScrollBar *bar = display.verticalScrollBar();
    const QByteArray page = withEscapes("^[7m    ^[m\r\n").repeated(100);
    display.show(page);
    // Painting and scrolling may come later than show(), so the test waits for them.
    QTRY_VERIFY_WITH_TIMEOUT(bar->value() > 0, 60'000);
    QCOMPARE(bar->value(), bar->maximum());
    // The rows hold only reversed blanks, so a point near the corner shows the text colour.
    QCOMPARE(display.viewport()->grab().toImage().pixelColor(10, 10), QColor(Qt::blue));

    // Once the user has scrolled back, new output must not move the view; pressing a key returns
    // it to the end.
    bar->setValue(5);
    display.show(page);
    QTRY_VERIFY_WITH_TIMEOUT(bar->maximum() > 100, 60'000);
    QCOMPARE(bar->value(), 5);
    QTest::keyClick(&display, Qt::Key_A);
    QCOMPARE(bar->value(), bar->maximum());
}

void TestVtDisplay::survivesNoise()
{
    // A fixed seed gives the same noise on every run, so a failure can be repeated.
    QRandomGenerator random(1);
    // Counts through the emulations as numbers, which needs Tty to be the first and Vt320EightBit
    // the last of an unbroken range.
    for (int emulation = VtDisplay::Tty; emulation <= VtDisplay::Vt320EightBit; ++emulation) {
        Terminal display{VtDisplay::Emulation(emulation)};
        for (int round = 0; round < 20; ++round) {
            display.show(noise(random, 10'000));
            // Makes the widget paint, so that drawing code also meets the states the noise has
            // produced.
            display.grab();
        }
        // \030 ends whatever sequence is open. Escape c resets a VT100 or later; for the VT52, G
        // and \017 leave the graphic characters, and H and J go home and erase. After that plain
        // text must appear as sent.
        display.show(withEscapes("\030^c^G\017^H^J\r\nREQ"));
        QVERIFY(display.text().endsWith(u"REQ"));
    }
}

// A widget needs a QApplication, which the guiless variant does not create.
QTEST_MAIN(TestVtDisplay)
#include "testvtdisplay.moc"
