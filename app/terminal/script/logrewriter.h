#pragma once

#include <QByteArray>

/// Makes plain lines of a raw capture, which it takes in pieces of any size: control codes and escape sequences go,
/// a carriage return gets its line feed, and a move of the cursor to another row becomes a line break.
class LogRewriter {
public:
    QByteArray rewrite(QByteArrayView piece);

    /// What is still to be written after the last piece.
    QByteArray finish() const;

private:
    enum State { Text, AfterReturn, AfterEscape, InSequence };

    void takeText(uchar byte, QByteArray &clean);
    void takeEscaped(uchar byte, QByteArray &clean);
    void followCursor(QByteArray &clean);

    State m_state = Text;
    QByteArray m_parameters; ///< the first of the sequence being read
    int m_row = 0;
};
