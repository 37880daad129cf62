#pragma once

#include "platform/export.h"

#include <QByteArray>
#include <QObject>

/// The screen that the other side is told of. Prints of a switch have rows of more than 94 characters.
inline constexpr int TerminalColumns = 160;
inline constexpr int TerminalRows = 24;

/// One link to a switch, whatever carries it. Nothing blocks and there is no thread: a line works while events run.
/// A handler of its signals may wait, show a box, close the line or open it again; it must not delete it.
class PLATFORM_EXPORT Line : public QObject {
    Q_OBJECT
public:
    enum State { Closed = 0, Opening = 1, Open = 2 };
    Q_ENUM(State)

    using QObject::QObject;

    virtual State state() const = 0;

    /// Dropped unless the line is open.
    virtual void send(const QByteArray &bytes) = 0;
    virtual qint64 unsent() const = 0;

    /// At once, also while it opens. What was received can still be taken, until the line is opened again.
    virtual void close() = 0;

    /// Bytes received and not yet taken.
    qint64 waiting() const;
    QByteArray receive(qint64 most = -1);

Q_SIGNALS:
    void received();
    void stateChanged(Line::State state);
    /// A failure that ends the line finds it closed already, and stateChanged follows.
    void failed(int code, const QString &text);

protected:
    /// Each kind of line hands in its data here.
    void arrived(const QByteArray &bytes);

private:
    QByteArray m_received;
};
