/*
 * Gathers the new content of a file in a scratch file and swaps it in at the end. Written text and
 * copied parts share one buffer, which flush() moves to the scratch file, and keepOnly() can cut
 * that down in place. Until takePlaceOf() has closed the scratch file, the destructor removes it.
 */
#include "app/logprep/replacement.h"

#include "app/common/files.h"
#include "platform/error/error.h"
#include "platform/files/files.h"

#include <algorithm>

namespace {

constexpr size_t BufferSize = 256 * 1024;

}

Replacement::Replacement(const QString &prefix)
    : m_file(GetTempFileInDir(prefix))
{
    if (!m_file.open(QIODevice::WriteOnly | QIODevice::Unbuffered))
        throw Error::ofFile(Error::PermissionDenied, workFile({}));
    m_buffer.reserve(BufferSize);
}

Replacement::~Replacement()
{
    if (m_file.isOpen())
        m_file.remove();
}

void Replacement::write(std::string_view bytes)
{
    if (m_buffer.size() + bytes.size() > BufferSize)
        flush();
    m_buffer += bytes;
}

void Replacement::writeLine(std::string_view line)
{
    write(line);
    write("\r\n");
}

void Replacement::copy(QFile &file, qint64 end)
{
    while (file.pos() < end) {
        if (m_buffer.size() == BufferSize)
            flush();
        const size_t used = m_buffer.size();
        const qint64 wanted = std::min<qint64>(BufferSize - used, end - file.pos());
        m_buffer.resize(used + wanted);
        const qint64 count = file.read(m_buffer.data() + used, wanted);
        if (count <= 0)
            throw Error(Error::ReadPastEnd);
        m_buffer.resize(used + count);
    }
}

qint64 Replacement::size() const
{
    // Bytes still in the buffer count, too, so the result is the offset at which the next write
    // lands.
    return m_file.pos() + qint64(m_buffer.size());
}

void Replacement::keepOnly(qint64 begin, qint64 end)
{
    // `written` sees only what has reached the file, and the buffer must be empty before seek(0).
    // keepOnly(100, 1100) moves bytes 100 to 1099 to the front and cuts the file to 1000.
    flush();
    QFile written(m_file.fileName());
    if (!written.open(QIODevice::ReadOnly | QIODevice::Unbuffered) || !written.seek(begin) || !m_file.seek(0))
        throw Error::ofFile(Error::PermissionDenied, written.fileName(), written.errorString());
    copy(written, end); // reads each part before it is written over
    flush();
    if (!m_file.resize(m_file.pos()))
        throw Error::ofFile(Error::PermissionDenied, m_file.fileName(), m_file.errorString());
}

void Replacement::takePlaceOf(const QString &path)
{
    flush();
    m_file.close();
    replaceFile(path, m_file.fileName());
}

void Replacement::flush()
{
    writeAll(m_file, m_buffer);
    m_buffer.clear();
}
