#pragma once

#include <QObject>
#include <QStringList>
#include <span>

class TextWriter;

// The kinds of line in an order file. The order system reads them by key, or by position. Much of their text comes from
// outside, so each control character in it becomes a blank: it could end the line, or begin a false one.

/// Key, tab, value.
void writeKey(TextWriter &stream, QStringView key, const QString &value);
void writeKey(TextWriter &stream, QStringView key, double value);

/// A marker, or a line of a section without keys: it ends in a tab and a blank.
void writeLine(TextWriter &stream, const QString &text);

/// A question of the load or its answer, which keeps its carriage returns.
void writeEvent(TextWriter &stream, const QString &text);

/// Takes the lines of the licence scripts: key, tab, value.
class ScriptLines : public QObject {
    Q_OBJECT

public:
    explicit ScriptLines(TextWriter &stream);

    Q_INVOKABLE void WriteLine(const QString &line);

private:
    TextWriter &m_stream;
};

/// "NAME:", the lines that a function writes, "END OF NAME:".
template <class Lines> void writeSection(TextWriter &stream, const QString &name, Lines lines)
{
    writeLine(stream, name + u':');
    lines();
    writeLine(stream, QStringLiteral("END OF %1:").arg(name));
}

/// A field of a fixed-width line.
struct Field {
    enum Place { Left, LeftBehindBlank, Right, RightBeforeBlank };
    enum TooLong { Cut, LeaveBlank, Fail };

    int width;
    Place place = Left;
    TooLong tooLong = Cut;
    QStringView ifEmpty = {};
};

/// One value in each field, filled up with blanks.
QString fixedLine(std::span<const Field> fields, const QStringList &values);

/// A number with zeros in front up to so many digits.
QString withDigits(int number, int digits);
