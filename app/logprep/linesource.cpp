#include "app/logprep/linesource.h"

#include "app/common/logcopy.h"
#include "platform/error/error.h"
#include "platform/text/text.h"

#include <algorithm>

namespace {

constexpr qint64 BlockSize = 128 * 1024;
constexpr int ReportEvery = 50; // milliseconds

/// Codes 32 to 127, which most of a capture is made of.
bool isPlain(char byte)
{
    return static_cast<signed char>(byte) >= ' ';
}

/// Whether a text has letters beyond ASCII that take several bytes. Prints are read by columns, so each must be one.
bool isUtf8(QByteArrayView text)
{
    const auto isBeyondAscii = [](char byte) { return static_cast<uchar>(byte) > 127; };
    return std::ranges::any_of(text, isBeyondAscii) && text.isValidUtf8();
}

/// Whether a blank line stands behind each line, or nearly. An editor has taken "CR CR LF" for two line ends.
bool isDoubleSpaced(QByteArrayView text)
{
    const auto blankLines = text.count("\n\r\n") + text.count("\n\n");
    return blankLines * 20 > text.count('\n') * 9;
}

}

FileLines::FileLines(const QString &path)
    : m_reader(path)
{
}

bool FileLines::next(std::string &line)
{
    if (m_reader.atEnd())
        return false;
    const auto bytes = m_reader.readBytes();
    line.assign(bytes.data(), bytes.size());
    return true;
}

CaptureLines::CaptureLines(const QString &path, LoadProgress &progress)
    : m_file(path)
    , m_progress(progress)
    , m_block(BlockSize)
{
    if (!m_file.open(QIODevice::ReadOnly | QIODevice::Unbuffered))
        throw Error::ofFile(Error::FileNotFound, path, m_file.errorString());
    if (uchar *bytes = m_file.map(0, m_file.size())) {
        const QByteArrayView text(bytes, m_file.size());
        if (isUtf8(text))
            m_decoder.emplace(QStringDecoder::Utf8);
        m_isDoubleSpaced = isDoubleSpaced(text);
        m_file.unmap(bytes);
    }
}

bool CaptureLines::readOn()
{
    if (m_nextReport.hasExpired()) {
        constexpr int Unit = 1024; // the bar counts in int
        m_progress.bar(m_file.pos() / Unit, m_file.size() / Unit + 1);
        if (m_progress.aborted())
            throw Error::own(UserAbort);
        m_nextReport.setRemainingTime(ReportEvery);
    }

    const qint64 count = m_file.read(m_block.data(), BlockSize);
    if (count < 0)
        throw Error::ofFile(Error::PermissionDenied, m_file.fileName(), m_file.errorString());
    m_next = m_block.data();
    m_end = m_next + count;
    if (m_decoder && count > 0) {
        m_decoded = toAnsi(m_decoder->decode(QByteArrayView(m_next, count)));
        m_next = m_decoded.constData();
        m_end = m_next + m_decoded.size();
        return !m_decoded.isEmpty() || readOn();
    }
    return count > 0;
}

/// Goes to the next line and tells how many have ended. "CR CR LF" and "CR NUL LF" end one: where there are line feeds,
/// only they count.
int CaptureLines::takeLineEnds()
{
    int returns = 0;
    int feeds = 0;
    for (; m_next != m_end || readOn(); ++m_next) {
        const char byte = *m_next & 0x7F;
        if (byte == '\r')
            ++returns;
        else if (byte == '\n')
            ++feeds;
        else if (IsPrintableChar(byte))
            break;
    }
    const int ends = feeds > 0 ? feeds : returns;
    return m_isDoubleSpaced ? (ends + 1) / 2 : ends;
}

bool CaptureLines::next(std::string &line)
{
    line.clear();
    if (m_blankLines > 0) {
        --m_blankLines;
        return true;
    }
    while (m_next != m_end || readOn()) {
        const char *plainEnd = std::find_if_not(m_next, m_end, isPlain);
        if (plainEnd != m_next) {
            line.append(m_next, plainEnd);
            m_next = plainEnd;
            continue;
        }

        const char byte = *m_next & 0x7F;
        if (byte == '\r' || byte == '\n') {
            m_blankLines = takeLineEnds() - 1;
            return true;
        }
        ++m_next;
        if (byte == '\t')
            line += "   ";
        else if (IsPrintableChar(byte))
            line += byte;
    }
    return !line.empty();
}
