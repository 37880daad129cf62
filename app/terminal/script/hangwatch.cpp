/*
 * Judges from byte counts sampled over time whether an answer has stalled. Calls to look drive
 * everything, as no timer runs here: it takes a sample when one is due, and isFlowTooLow compares
 * the newest with an older one. A first low flow gives TryToUnlock, the next one Hanging.
 */
#include "app/terminal/script/hangwatch.h"

#include "app/terminal/script/sender.h"
#include "platform/error/error.h"
#include "platform/text/text.h"

using namespace Qt::StringLiterals;

namespace {

constexpr qint64 SampleEvery = 10'000;
constexpr qint64 TimeToUnlock = 20'000;

bool answersAtOnce(const QString &word)
{
    return word == u"EXIT" || word.startsWith(u"TOP") || word == u"MSDLCARDS";
}

}

int idlePeriodAllowed(int missing)
{
    return toInt16(std::clamp(propertyNumber(u"IdlePeriodAllowed"_s, missing), 0.0, 32767.0));
}

qint64 clsStackFiFo::SeekAt(int position) const
{
    return position == 0 || m_values.isEmpty() ? -1 : checkedItem(m_values, position - 1);
}

HangWatch::HangWatch(const QString &command, qint64 now)
    : m_answersAtOnce(answersAtOnce(command.toUpper()))
    , m_base(now)
{
}

HangWatch::Verdict HangWatch::look(qint64 now, qint64 received)
{
    // Due times count from m_base, not from the last sample, so after a gap successive calls catch
    // up one by one.
    if (now - m_base < SampleEvery * m_samples.count())
        return Alive;
    m_samples.Push(received);
    if (!isFlowTooLow())
        return Alive;

    m_unlockAttempted = !m_unlockAttempted;
    if (!m_unlockAttempted)
        return Hanging;
    // The samples stay; only the next one comes 20 seconds later.
    m_base += TimeToUnlock;
    return TryToUnlock;
}

void HangWatch::restart(qint64 now)
{
    m_samples.Clear();
    m_base = now;
}

bool HangWatch::isFlowTooLow() const
{
    // For 90 seconds: 90 / 10 + 1 = 10 samples, the first and last 90 seconds apart.
    const double samplesNeeded = (m_answersAtOnce ? 4 : idlePeriodAllowed(90)) / 10.0 + 1;
    if (static_cast<double>(m_samples.count()) < samplesNeeded)
        return false;
    const qint64 flow = m_samples.Peek() - m_samples.SeekAt(toInt16(samplesNeeded));
    return static_cast<double>(flow) < propertyNumber(u"MinDataFlowInIdlePeriod"_s, 100);
}
