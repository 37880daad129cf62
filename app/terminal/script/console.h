#pragma once

#include <QByteArray>
#include <QString>

/// What scripts and lines need of the window around them.
class Console {
public:
    enum Panel { Status, Settings, Port, ConnectTime };

    virtual ~Console() = default;

    virtual void showReceived(const QByteArray &bytes) = 0;
    virtual void setPanel(Panel panel, const QString &text) = 0;

    /// A section has been loaded. The progress window only counts its commands, so there is nothing to prepare.
    void prepareProgressList() { }
    /// The progress window comes, and says what the run waits for.
    virtual void runStarted(const QString &waitingFor, int commandCount) = 0;
    /// Counted from 1; one more than there are when all are done.
    virtual void commandReached(int number) = 0;
    /// The last of what an SSH line has sent since the command.
    virtual void showBuffer(const QByteArray &text) = 0;
    virtual void runEnded() = 0;

    virtual void DisableAllMenus() = 0;
    virtual void EnableAllMenus() = 0;
    virtual void StartTiming() = 0;

    /// Opens the serial port. Throws 283 after it has told the user.
    virtual void OpenLine() = 0;

    // The extraction options.
    virtual bool insertsAsciiDelay() const = 0;
    virtual bool ignoresLineFeed() const = 0;

    /// The window will close as soon as its command is over: nothing more is waited for.
    virtual bool isClosing() const = 0;
};
