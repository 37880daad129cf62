#pragma once

#include <QByteArray>

/// Makes plain lines of a raw capture, which it takes in pieces of any size: control codes and escape sequences go,
/// a carriage return gets its line feed, and a move of the cursor to another row becomes a line break.
class LogRewriter {
public:
    QByteArray rewrite(QByteArrayView piece);

    /// What is still to be written after the last piece.
    QByteArray finish();

private:
    enum State { Text, AfterReturn, AfterEscape, InSequence, InString };

    void takeText(uchar byte, QByteArray &clean);
    void takeEscaped(uchar byte, QByteArray &clean);
    void followCursor(QByteArray &clean);
    void takeString(uchar byte, QByteArray &clean);

    State m_state = Text;
    QByteArray m_parameters; ///< the first of the sequence being read
    QByteArray m_string; ///< held back until its end shows what it is
    int m_row = 0;
};
