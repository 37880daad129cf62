/*
 * Gives the lines of the order file their form. Text passes through controlsAsBlanks on its way to
 * the stream, so that a tab inside a key or value cannot pass for the separator; writeLine and
 * ScriptLines get this from writeKey. fixedLine writes nothing itself: it joins the fields that
 * filled has brought to their exact widths.
 */
#include "app/orderfile/lines.h"

#include "platform/error/error.h"
#include "platform/files/files.h"
#include "platform/text/text.h"

using namespace Qt::StringLiterals;

namespace {

QString filled(const Field &field, QString value)
{
    if (value.isEmpty())
        value = field.ifEmpty.toString();
    // The added blank counts towards the width: "1234" behind a blank needs a width of 5.
    if (field.place == Field::LeftBehindBlank)
        value.prepend(u' ');
    else if (field.place == Field::RightBeforeBlank && (value.size() != field.width || field.tooLong != Field::Fail))
        value.append(u' '); // rather no blank than no order

    if (value.size() > field.width) {
        if (field.tooLong == Field::Fail)
            throw Error(Error::InvalidArgument, u"\"%1\" is too long for its field"_s.arg(trimBlanks(value)));
        // LeaveBlank empties the value, and the padding below then fills the whole field.
        value.truncate(field.tooLong == Field::Cut ? field.width : 0);
    }
    const bool isLeft = field.place == Field::Left || field.place == Field::LeftBehindBlank;
    return isLeft ? value.leftJustified(field.width) : value.rightJustified(field.width);
}

bool isControl(QChar character)
{
    // U+2028 and U+2029 are not in the control category, hence the two further tests.
    const QChar::Category category = character.category();
    return category == QChar::Other_Control || category == QChar::Separator_Line
        || category == QChar::Separator_Paragraph;
}

/// One blank for each, so that columns keep their places.
QString controlsAsBlanks(QString text, QStringView kept = {})
{
    for (QChar &character : text)
        if (isControl(character) && !kept.contains(character))
            character = u' ';
    return text;
}

}

void writeKey(TextWriter &stream, QStringView key, const QString &value)
{
    // Cleaned before joining, or the separating tab would become a blank too.
    stream.WriteLine(controlsAsBlanks(key.toString()) + u'\t' + controlsAsBlanks(value));
}

void writeKey(TextWriter &stream, QStringView key, double value)
{
    writeKey(stream, key, numberText(value));
}

void writeLine(TextWriter &stream, const QString &text)
{
    writeKey(stream, text, u" "_s);
}

void writeEvent(TextWriter &stream, const QString &text)
{
    stream.WriteLine(controlsAsBlanks(text, u"\r") + u"\t "_s);
}

ScriptLines::ScriptLines(TextWriter &stream)
    : m_stream(stream)
{
}

void ScriptLines::WriteLine(const QString &line)
{
    // Later tabs go into the value and become blanks there. A line without a tab is a key with an
    // empty value.
    writeKey(m_stream, line.section(u'\t', 0, 0), line.section(u'\t', 1));
}

QString fixedLine(std::span<const Field> fields, const QStringList &values)
{
    QString line;
    for (qsizetype place = 0; const Field &field : fields)
        line += filled(field, checkedItem(values, place++));
    return line;
}

QString withDigits(int number, int digits)
{
    // With two digits 7 gives "07", while 123 stays whole.
    return QString::asprintf("%.*d", digits, number);
}
