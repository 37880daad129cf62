/*
 * Reads RTF in two steps: Parser turns the bytes into a RichText of paragraphs, runs, fonts and
 * colours, and readRtf then writes that into the document. Formats live in a State that an opening
 * brace saves and a closing one restores, and its destination decides whether characters become
 * text, font names, colour entries or nothing. Fonts and colours are kept as numbers while parsing
 * and looked up only when the document is built. Control words without a branch here are ignored,
 * so unknown formatting does no harm to the text.
 */
#include "platform/error/error.h"
#include "platform/richtext/richtext.h"
#include "platform/text/text.h"

#include <algorithm>
#include <optional>
#include <QTextCursor>
#include <QTextDocument>

namespace {

// At 96 dots per inch, 1440 / 96. The default tab of 720 twips comes to 48 pixels.
constexpr qreal TwipsPerPixel = 15;

// The defaults are what "\plain" returns to, except for the font, which "\deff" sets. The
// comparison decides whether a character joins the last run.
struct Letters {
    int font = 0;
    // 24 half-points are 12 points.
    int halfPoints = 24;
    // An index into RichText::colours. Empty until "\cf" comes, and then looked up as -1, which
    // finds no colour.
    std::optional<int> colour = {};
    bool bold = false;
    bool italic = false;
    bool underline = false;
    bool strike = false;

    bool operator==(const Letters &) const = default;
};

struct Layout {
    Qt::Alignment alignment = Qt::AlignLeft;
    // In twips from the margin, kept in ascending order by applyToLayout.
    QList<int> tabStops = {};
};

/// Where the text of a group goes.
enum class Destination { Body, Fonts, Colours, Nowhere };

/// What ends with a group.
struct State {
    Letters letters;
    Layout layout;
    Destination destination = Destination::Body;
    int substitutes = 1; // characters behind a Unicode character that stand for it in older readers
};

struct Run {
    Letters letters;
    QString text;
};

struct Paragraph {
    QList<Run> runs;
    Layout layout;
    Letters mark; // gives an empty paragraph its height
};

struct RichText {
    // Starts with one paragraph, since add and finishParagraph call last() without asking whether
    // there is any.
    QList<Paragraph> paragraphs = {{}};
    QHash<int, QString> fonts;
    QList<QColor> colours; // invalid: the normal colour of text
    int defaultTab = 720;
};

bool isLetter(char c)
{
    return (c >= 'a' && c <= 'z') || (c >= 'A' && c <= 'Z');
}

bool isDigit(char c)
{
    return c >= '0' && c <= '9';
}

// Good for one call of parse. It keeps a reference to the bytes, which must outlive it and begin
// with a brace; readRtf checks that.
class Parser {
public:
    explicit Parser(const QByteArray &rtf)
        : m_rtf(rtf)
    {
    }

    RichText parse()
    {
        // The first brace has to be taken before m_outer is tested, since the list is empty until
        // then. The brace that closes it ends the loop, so what stands behind is ignored, and so
        // does the end of a text that was cut short.
        do {
            const char c = m_rtf[m_at++];
            if (c == '{')
                m_outer.append(m_state);
            else if (c == '}')
                closeGroup();
            else if (c == '\\')
                readControl();
            else if (c != '\r' && c != '\n')
                addByte(c);
        } while (m_at < m_rtf.size() && !m_outer.isEmpty());
        finishParagraph();
        return m_text;
    }

private:
    // Gives NUL behind the end. That is neither letter nor digit, so the loops that peek stop
    // there.
    char peek(qsizetype ahead = 0) const { return m_at + ahead < m_rtf.size() ? m_rtf[m_at + ahead] : '\0'; }

    void closeGroup()
    {
        const State outer = m_outer.takeLast();
        // The document's own formats still hold for its last paragraph.
        if (!m_outer.isEmpty())
            m_state = outer;
    }

    void readControl()
    {
        if (!isLetter(peek())) {
            readSymbol();
            return;
        }
        const qsizetype start = m_at;
        while (isLetter(peek()))
            ++m_at;
        const QByteArray word = m_rtf.mid(start, m_at - start);
        const std::optional<int> number = readNumber();
        // One blank belongs to the control word; a second one is text.
        if (peek() == ' ')
            ++m_at;
        // Words in a skipped group are still read but change nothing; its closing brace brings
        // back the outer destination.
        if (m_state.destination != Destination::Nowhere)
            apply(word, number);
    }

    // No number and 0 must stay apart: "\b" turns bold on and "\b0" turns it off. A minus counts
    // only before a digit.
    std::optional<int> readNumber()
    {
        const qsizetype start = m_at;
        if (peek() == '-' && isDigit(peek(1)))
            ++m_at;
        while (isDigit(peek()))
            ++m_at;
        return m_at > start ? std::optional(m_rtf.mid(start, m_at - start).toInt()) : std::nullopt;
    }

    void readSymbol()
    {
        const char symbol = peek();
        ++m_at;
        if (symbol == '\\' || symbol == '{' || symbol == '}') {
            addByte(symbol);
        } else if (symbol == '*') {
            // What follows "\*" may be skipped by a reader that does not know it. Here it is
            // skipped always, until the group ends.
            m_state.destination = Destination::Nowhere;
        } else if (symbol == '\'') {
            // Through addByte, so that the whole "\'80" counts as one character when it stands in
            // for a Unicode one.
            for (const char byte : QByteArray::fromHex(m_rtf.mid(m_at, 2)))
                addByte(byte);
            m_at += 2;
        }
    }

    void apply(const QByteArray &word, std::optional<int> number)
    {
        // A missing number becomes 0 for the words that need a value. For switches such as "\b"
        // the comparison below uses the optional itself, which differs from 0 when it is empty.
        const int value = number.value_or(0);
        if (word == "par")
            newParagraph();
        else if (word == "tab")
            add(u'\t');
        else if (word == "u")
            addUnicode(value);
        else if (word == "uc")
            m_state.substitutes = value;
        else if (!applyToLetters(word, value, number != 0) && !applyToLayout(word, value))
            applyToDocument(word, value);
    }

    bool applyToLetters(const QByteArray &word, int value, bool on)
    {
        Letters &letters = m_state.letters;
        if (word == "plain")
            letters = {.font = m_defaultFont};
        else if (word == "f")
            letters.font = value;
        else if (word == "fs" && value > 0)
            letters.halfPoints = value;
        else if (word == "cf")
            letters.colour = value;
        else if (word == "b")
            letters.bold = on;
        else if (word == "i")
            letters.italic = on;
        else if (word == "ul")
            letters.underline = on;
        else if (word == "strike")
            letters.strike = on;
        else
            return false;
        return true;
    }

    bool applyToLayout(const QByteArray &word, int value)
    {
        // A new tab stop goes behind the smaller and equal ones: 2000 lands between 1000 and 3000.
        Layout &layout = m_state.layout;
        if (word == "pard")
            layout = {};
        else if (word == "ql")
            layout.alignment = Qt::AlignLeft;
        else if (word == "qc")
            layout.alignment = Qt::AlignHCenter;
        else if (word == "qr")
            layout.alignment = Qt::AlignRight;
        else if (word == "tx")
            layout.tabStops.insert(std::ranges::upper_bound(std::as_const(layout.tabStops), value), value);
        else
            return false;
        return true;
    }

    void applyToDocument(const QByteArray &word, int value)
    {
        // QColor takes shares from 0 to 255 and turns invalid for others.
        const int share = std::clamp(value, 0, 255);
        if (word == "fonttbl")
            m_state.destination = Destination::Fonts;
        else if (word == "colortbl")
            m_state.destination = Destination::Colours;
        else if (word == "pict")
            m_state.destination = Destination::Nowhere;
        else if (word == "deff")
            m_state.letters.font = m_defaultFont = value;
        else if (word == "deftab" && value > 0)
            m_text.defaultTab = value;
        else if (word == "red")
            m_colour.setRgb(share, m_colour.green(), m_colour.blue());
        else if (word == "green")
            m_colour.setRgb(m_colour.red(), share, m_colour.blue());
        else if (word == "blue")
            m_colour.setRgb(m_colour.red(), m_colour.green(), share);
    }

    void addUnicode(int code)
    {
        // Codes above 32767 are usually written as negative numbers; the cast wraps them, so -3913
        // becomes 61623.
        add(QChar(static_cast<char16_t>(code)));
        m_toSkip = m_state.substitutes;
    }

    void addByte(char byte)
    {
        // The count goes down in every destination, before add decides whether the character is
        // wanted.
        if (m_toSkip > 0)
            --m_toSkip;
        else
            add(byte & 0x80 ? fromAnsi({&byte, 1}).front() : QChar::fromLatin1(byte));
    }

    void add(QChar character)
    {
        if (m_state.destination == Destination::Body) {
            // A run grows while the letters stay equal, so "a\b b" makes two runs.
            QList<Run> &runs = m_text.paragraphs.last().runs;
            if (runs.isEmpty() || runs.last().letters != m_state.letters)
                runs.append({m_state.letters, {}});
            runs.last().text.append(character);
        } else if (m_state.destination == Destination::Fonts && character != u';') {
            // Inside the font table "\f" chooses the entry, and its name arrives here one
            // character at a time.
            m_text.fonts[m_state.letters.font].append(character);
        } else if (m_state.destination == Destination::Colours && character == u';') {
            // Each semicolon ends an entry. In "\colortbl;\red255;" the first is empty and stays
            // invalid, so "\cf0" means the normal colour and "\cf1" red. The exchange keeps the
            // shares of one entry out of the next.
            m_text.colours.append(std::exchange(m_colour, {}));
        }
    }

    /// A paragraph has the layout that holds at its end.
    void finishParagraph()
    {
        m_text.paragraphs.last().layout = m_state.layout;
        m_text.paragraphs.last().mark = m_state.letters;
    }

    void newParagraph()
    {
        finishParagraph();
        m_text.paragraphs.emplaceBack();
    }

    const QByteArray &m_rtf;
    qsizetype m_at = 0;
    State m_state;
    QList<State> m_outer;
    RichText m_text;
    int m_defaultFont = 0;
    int m_toSkip = 0;
    QColor m_colour;
};

QTextCharFormat charFormat(const Letters &letters, const RichText &text)
{
    QTextCharFormat format;
    // A number that is missing from the font table gives an empty name, and the document's own
    // font stays.
    if (const QString family = text.fonts.value(letters.font).trimmed(); !family.isEmpty())
        format.setFontFamilies({family});
    format.setFontPointSize(letters.halfPoints / 2.0);
    // Hinted letters are a whole number of pixels wide, and would outgrow columns that fit on paper.
    format.setFontHintingPreference(QFont::PreferVerticalHinting);
    format.setFontWeight(letters.bold ? QFont::Bold : QFont::Normal);
    format.setFontItalic(letters.italic);
    format.setFontUnderline(letters.underline);
    format.setFontStrikeOut(letters.strike);
    if (const QColor colour = text.colours.value(letters.colour.value_or(-1)); colour.isValid())
        format.setForeground(colour);
    return format;
}

QTextBlockFormat blockFormat(const Layout &layout)
{
    QList<QTextOption::Tab> tabs;
    for (const int twips : layout.tabStops)
        tabs.append({twips / TwipsPerPixel, QTextOption::LeftTab});
    QTextBlockFormat format;
    format.setAlignment(layout.alignment);
    format.setTabPositions(tabs);
    return format;
}

}

void readRtf(const QByteArray &rtf, QTextDocument &document)
{
    // Checked before the document is cleared, so that a refused file leaves it as it was.
    if (!rtf.startsWith("{\\rtf"))
        throw Error(Error::NotRichText);
    const RichText text = Parser(rtf).parse();

    document.clear();
    QTextOption option = document.defaultTextOption();
    option.setTabStopDistance(text.defaultTab / TwipsPerPixel);
    document.setDefaultTextOption(option);

    QTextCursor cursor(&document);
    // Joins all insertions into one change, so that the layout is not redone for each.
    cursor.beginEditBlock();
    for (const Paragraph &paragraph : text.paragraphs) {
        // A cleared document still has one empty block, which the first paragraph takes over.
        // Inserting a block for it too would leave an empty line on top.
        if (&paragraph == &text.paragraphs.first()) {
            cursor.setBlockFormat(blockFormat(paragraph.layout));
            cursor.setBlockCharFormat(charFormat(paragraph.mark, text));
        } else {
            cursor.insertBlock(blockFormat(paragraph.layout), charFormat(paragraph.mark, text));
        }
        for (const Run &run : paragraph.runs)
            cursor.insertText(run.text, charFormat(run.letters, text));
    }
    cursor.endEditBlock();
}
