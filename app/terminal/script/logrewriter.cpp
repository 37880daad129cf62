#include "app/terminal/script/logrewriter.h"

namespace {

constexpr uchar Escape = 27;
constexpr qsizetype LongestParameters = 16;

bool isKept(uchar byte)
{
    return byte == '\b' || byte == '\t' || byte == '\n' || (byte >= ' ' && byte <= '~') || byte >= 160;
}

}

QByteArray LogRewriter::rewrite(QByteArrayView piece)
{
    QByteArray clean;
    clean.reserve(piece.size());
    for (const char character : piece) {
        const auto byte = static_cast<uchar>(character);
        if (m_state == Text) {
            takeText(byte, clean);
        } else if (m_state == AfterReturn) {
            // Whatever follows a carriage return is kept as it is.
            if (byte != '\n')
                clean += '\n';
            clean += character;
            m_state = Text;
        } else {
            takeEscaped(byte, clean);
        }
    }
    return clean;
}

QByteArray LogRewriter::finish() const
{
    return m_state == AfterReturn ? "\n" : "";
}

void LogRewriter::takeText(uchar byte, QByteArray &clean)
{
    m_state = byte == '\r' ? AfterReturn : byte == Escape ? AfterEscape : Text;
    if (byte == '\r' || isKept(byte))
        clean += static_cast<char>(byte);
}

/// A sequence is ESC [, parameters and a final letter; or ESC, perhaps some signs, and one more character.
void LogRewriter::takeEscaped(uchar byte, QByteArray &clean)
{
    if (byte < ' ' || byte > '~') { // noise on the line, not a sequence: it must not swallow the lines behind it
        takeText(byte, clean);
    } else if (m_state == AfterEscape) {
        m_parameters.clear();
        m_state = byte == '[' ? InSequence : byte < '0' ? AfterEscape : Text;
    } else if (byte >= '@') {
        if (byte == 'H' || byte == 'h')
            followCursor(clean);
        m_state = Text;
    } else if (m_parameters.size() < LongestParameters) {
        m_parameters += static_cast<char>(byte);
    }
}

void LogRewriter::followCursor(QByteArray &clean)
{
    const qsizetype semicolon = m_parameters.indexOf(';');
    bool hasRow = false;
    const int row = m_parameters.left(qMax(semicolon, 0)).toInt(&hasRow);
    if (hasRow && std::exchange(m_row, row) != row)
        clean += "\r\n";
}
