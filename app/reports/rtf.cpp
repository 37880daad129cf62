/*
 * Turns plain text into rich text code and gathers the lines of a report. Text enters through the
 * constructors of Rtf, which escape what has a meaning in the code; the styling methods wrap
 * finished code and return it through fromCode, so that nothing is escaped twice. RtfWriter sends
 * what it is given through WriteLine into one list. Its begin opens the outermost group, which
 * EndLine closes.
 */
#include "app/reports/rtf.h"

#include "platform/text/text.h"

using namespace Qt::StringLiterals;

namespace {

QString escaped(QChar character)
{
    if (character == u'\\' || character == u'{' || character == u'}')
        return u"\\"_s + character;
    if (character < u' ' && character != u'\t')
        return u" "_s;
    if (character.unicode() < 0x80)
        return character;

    // The question mark is for readers that know their code page only.
    const QByteArray byte = toAnsi(character);
    return byte == "?" ? uR"(\u%1?)"_s.arg(static_cast<qint16>(character.unicode()))
                       : uR"(\')"_s + QString::fromLatin1(byte.toHex());
}

bool standsForItself(QChar character)
{
    // The range ends at z, so that the braces, which come after it, go through escaped.
    return character >= u' ' && character <= u'z' && character != u'\\';
}

/// By RtfWriter::Format. Font 0 is the user's, 1 Arial, 2 Courier New; sizes are in half points.
constexpr QStringView formats[] = {
    uR"(\pard\ql\plain\f1\fs20)",
    uR"(\pard\qc\plain\f1\b1\fs28)",
    uR"(\pard\qc\plain\f1\b1\fs24)",
    uR"(\pard\qc\plain\f1\b1\ul\fs24)",
    uR"(\pard\ql\plain\f1\b1\ul\fs20)",
    uR"(\pard\ql\plain\f1\b1\fs20)",
    uR"(\pard\ql\plain\f0\fs20)",
    uR"(\pard\ql\plain\f0\b1\fs20)",
    uR"(\pard\ql\plain\f2\fs16)",
};

}

Rtf::Rtf(const QString &text)
{
    m_code.reserve(text.size());
    for (const QChar character : text) {
        if (standsForItself(character))
            m_code += character;
        else
            m_code += escaped(character);
    }
}

Rtf::Rtf(const char16_t *text)
    : Rtf(QString::fromUtf16(text))
{
}

Rtf::Rtf(int number)
    : m_code(QString::number(number))
{
}

Rtf Rtf::fromCode(const QString &code)
{
    Rtf piece;
    piece.m_code = code;
    return piece;
}

Rtf Rtf::cells(const QList<Rtf> &cells)
{
    QStringList codes;
    for (const Rtf &cell : cells)
        codes.append(cell.m_code);
    // The blank ends the control word and does not show.
    return fromCode(codes.join(uR"(\tab )"));
}

Rtf Rtf::labelled(const Rtf &label, const Rtf &value)
{
    return cells({label, u":", value});
}

Rtf Rtf::italic(bool on) const
{
    // Switched off, it writes \i0 in front too, which makes the text upright even where italics
    // are in force.
    return fromCode((on ? uR"(\i )"_s : uR"(\i0 )"_s) + m_code + uR"(\i0 )"_s);
}

Rtf Rtf::struckThrough() const
{
    return fromCode(uR"(\strike )"_s + m_code + uR"(\strike0 )"_s);
}

Rtf Rtf::highlighted() const
{
    return fromCode(uR"(\b\cf1 )"_s + m_code + uR"(\cf0\b0 )"_s);
}

Rtf Rtf::paragraph() const
{
    return fromCode(m_code + uR"(\par)"_s);
}

void RtfWriter::begin(const QString &bodyFont, bool hasGrid)
{
    WriteLine(uR"({\rtf1\ansi\deff0\deftab720\margl1200\margr1200{\fonttbl{\f1 \fswiss Arial;})"_s);
    // Closes the font table that the line before has opened, so the two must stay together.
    WriteLine(uR"({\f0 %1;}%2}{\colortbl\red0\green0\blue0;})"_s.arg(
        Rtf(bodyFont).code(), hasGrid ? uR"({\f2 \fswiss Courier New;})"_s : QString()));
}

void RtfWriter::picture()
{
    WriteLine(uR"(\pard\qr\plain{\pict\wmetafile8\picw4022\pich1085\picwgoal2280\pichgoal615 }\par)"_s);
}

void RtfWriter::format(Format format, const TabStops &stops)
{
    // The enum value is the index: formats must keep the order of Format. Each entry starts with
    // \pard, which drops the earlier tab stops.
    WriteLine(formats[format].toString());
    tabStops(stops);
}

void RtfWriter::tabStops(const TabStops &stops)
{
    QString stopsLine;
    // The stops 1704 and 1804 become \tx1704\tx1804 on one line.
    for (const int stop : stops)
        stopsLine += uR"(\tx)"_s + QString::number(stop);
    if (!stopsLine.isEmpty())
        WriteLine(stopsLine);
}

void RtfWriter::line(const Rtf &text)
{
    WriteLine(text.paragraph().code());
}

void RtfWriter::row(const QList<Rtf> &cells)
{
    line(Rtf::cells(cells));
}

void RtfWriter::labelled(const Rtf &label, const Rtf &value)
{
    line(Rtf::labelled(label, value));
}

void RtfWriter::heading(const Rtf &text)
{
    // This format stays in force after the blank line, so the caller sets the next one.
    format(Heading);
    line(text);
    line();
}

void RtfWriter::tableHead(const TabStops &stops, std::initializer_list<QList<Rtf>> titles, const TabStops &bodyStops)
{
    format(BoldBody, stops);
    for (const QList<Rtf> &cells : titles)
        row(cells);
    format(Body, bodyStops.isEmpty() ? stops : bodyStops);
}

void RtfWriter::rule()
{
    format(Rule);
    line(QString(28, u'_'));
    line();
}

void RtfWriter::WriteLine(const QString &code)
{
    m_lines.append(code);
}
