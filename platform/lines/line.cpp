/*
 * Collects arriving bytes in order until receive() takes them from the front.
 */
#include "platform/lines/line.h"

qint64 Line::waiting() const
{
    return m_received.size();
}

QByteArray Line::receive(qint64 most)
{
    // A negative count takes everything and leaves the buffer empty.
    if (most < 0 || most >= m_received.size())
        return std::exchange(m_received, {});
    const QByteArray taken = m_received.first(most);
    m_received.remove(0, most);
    return taken;
}

void Line::arrived(const QByteArray &bytes)
{
    if (bytes.isEmpty())
        return;
    m_received += bytes;
    Q_EMIT received();
}
