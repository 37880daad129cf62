#pragma once

#include <QList>
#include <QString>

/// A stack of numbers: in spite of its name, the last in is the first out. Positions count from 1, the newest.
class clsStackFiFo {
public:
    void Clear() { m_values.clear(); }
    qint64 count() const { return m_values.size(); }
    void Push(qint64 value) { m_values.prepend(value); }
    /// -1 when empty.
    qint64 Pop() { return m_values.isEmpty() ? -1 : m_values.takeFirst(); }
    /// 0 when empty.
    qint64 Peek() const { return m_values.value(0); }
    /// -1 when empty and for position 0; NoSuchItem beyond the last.
    qint64 SeekAt(int position) const;

private:
    QList<qint64> m_values;
};

/// Tells when a switch has sent too little for too long while the answer to one command is awaited. It takes a sample
/// every ten seconds. Times are those of the script clock.
class HangWatch {
public:
    enum Verdict { Alive, TryToUnlock, Hanging };

    HangWatch(const QString &command, qint64 now);

    /// `received`: bytes since the command.
    Verdict look(qint64 now, qint64 received);
    void restart(qint64 now);

private:
    bool isFlowTooLow() const;

    bool m_answersAtOnce;
    qint64 m_base;
    bool m_unlockAttempted = false;
    clsStackFiFo m_samples;
};

/// Seconds that a switch may stay silent.
int idlePeriodAllowed(int missing);
