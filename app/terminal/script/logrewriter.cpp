#include "app/terminal/script/logrewriter.h"

namespace {

constexpr char Bell = 7;
constexpr char Escape = 27;
constexpr QByteArrayView StringOpeners = "]PX^_";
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
            if (byte == '\r' || byte == '\0') // "CR CR LF" and "CR NUL LF" are one line end
                continue;
            // Whatever else follows a carriage return is kept as it is.
            if (byte != '\n')
                clean += '\n';
            clean += character;
            m_state = Text;
        } else if (m_state == InString) {
            takeString(byte, clean);
        } else {
            takeEscaped(byte, clean);
        }
    }
    return clean;
}

QByteArray LogRewriter::finish()
{
    if (m_state == AfterReturn)
        return "\n";
    m_state = Text;
    return rewrite(std::exchange(m_string, {}));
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
        if (byte == '[')
            m_state = InSequence;
        else if (StringOpeners.contains(static_cast<char>(byte)))
            m_state = InString;
        else if (byte >= '0')
            m_state = Text;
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

/// A window title is ESC ] text and BEL, or ESC \ in place of the BEL. What does not end so within its line is text of
/// the switch.
void LogRewriter::takeString(uchar byte, QByteArray &clean)
{
    const bool behindEscape = m_string.endsWith(Escape);
    if (byte == Bell || (behindEscape && byte == '\\')) {
        m_string.clear();
        m_state = Text;
    } else if (behindEscape || (byte < ' ' && byte != Escape)) {
        m_state = Text;
        clean += rewrite(std::exchange(m_string, {}) + static_cast<char>(byte));
    } else {
        m_string += static_cast<char>(byte);
    }
}
