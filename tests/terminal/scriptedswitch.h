/*
 * Lets tests run the script engine without a real switch and without real waiting. Engine builds
 * state, capture, sender and dialogue around three ScriptedLines and is itself the console,
 * keeping much of what it is told for the test to compare. What is sent goes to the line's answer
 * function, whose result is queued as events on FastClock. A wait of the script then runs these
 * events and moves the time forward, so an answer arrives only while something waits.
 */
#pragma once

#include "app/terminal/connectionsettings.h"
#include "app/terminal/script/dialogue.h"
#include "app/terminal/script/interpreter.h"
#include "platform/files/files.h"
#include "tests/support/answers.h"

#include <map>
#include <QTemporaryDir>

/// A clock whose time passes only in waits, and there at once: it jumps to the next thing that is to happen.
class FastClock : public Clock {
public:
    FastClock() { setScriptClock(this); }
    ~FastClock() override { setScriptClock(nullptr); }
    Q_DISABLE_COPY_MOVE(FastClock)

    qint64 now() const override { return m_now; }

    // Runs the events due by the end in order of time and stops as soon as done() holds; the rest
    // is left for later waits. With events at 1 and 2 and a wait of 100 from 0, a condition that
    // the first event fulfils ends the wait at 1, and one that stays false ends it at 100.
    bool wait(int milliseconds, const Condition &done) override
    {
        const qint64 end = m_now + milliseconds;
        while (!done() && !m_events.empty() && m_events.begin()->first <= end) {
            // Taken out before it runs, since an event may itself add events or wait.
            const auto event = m_events.extract(m_events.begin());
            m_now = qMax(m_now, event.key());
            event.mapped()();
        }
        if (!done())
            m_now = qMax(m_now, end);
        // No real time passes here, so a script that waits in a loop would go on without end. A
        // day on this clock is the limit.
        if (m_now > 24 * 3600 * 1000)
            qFatal("A wait does not end");
        return true;
    }

    void after(qint64 milliseconds, const std::function<void()> &event)
    {
        // Events for the same time run in the order in which they were added.
        m_events.emplace(m_now + milliseconds, event);
    }

private:
    qint64 m_now = 0;
    std::multimap<qint64, std::function<void()>> m_events;
};

/// A line whose other side is a function of the test.
class ScriptedLine : public Line {
public:
    explicit ScriptedLine(FastClock &clock)
        : m_clock(clock)
    {
    }

    State state() const override { return current; }
    qint64 unsent() const override { return 0; }
    void close() override { current = Closed; }

    // The answer is worked out at once but arrives in a later wait: of "A|B", A comes after 1 ms
    // and B after 2.
    void send(const QByteArray &bytes) override
    {
        sent.append(bytes);
        sentAt.append(m_clock.now());
        // Each "|" parts two pieces, which come a millisecond apart.
        for (int delay = 1; const QByteArray &piece : answer(bytes).split('|'))
            if (!piece.isEmpty())
                say(delay++, piece);
    }

    void say(qint64 delay, const QByteArray &bytes)
    {
        // The event holds its own copy of the bytes, as it runs after this call has returned.
        m_clock.after(delay, [this, bytes] { arrived(bytes); });
    }

    State current = Closed;
    // An echo, a line feed and the prompt that run() expects by default.
    std::function<QByteArray(const QByteArray &)> answer = [](const QByteArray &bytes) { return bytes + "\n>"; };
    QByteArrayList sent;
    QList<qint64> sentAt;

private:
    FastClock &m_clock;
};

/// The script engine on a scripted line, with a console that only takes notes.
class Engine : public Console, public Lines {
    QTemporaryDir m_folder;

public:
    explicit Engine(ConnType::Kind kind = ConnType::Direct)
        : line(kind == ConnType::Ssh       ? sshLine
                : kind >= ConnType::Telnet ? telnetLine
                                           : serialLine)
    {
        setFolders(m_folder.path(), m_folder.path());
        state.line.glbConnection.lgConnType = kind;
        // A kind from Telnet on, other than Ssh, shares the telnet line, so this flag follows the
        // line and not the kind.
        state.line.glbUseTelnet = &line == &telnetLine;
        state.line.glbUseSsh = &line == &sshLine;
        line.current = Line::Open;
    }

    /// Each line is "command|prompt|comment", the prompt being ">" unless given; all end with a carriage return.
    void run(const QByteArrayList &lines, const QString &name = QStringLiteral(" Custom"))
    {
        state.line.script.clear();
        for (const QByteArray &text : lines) {
            // "A" alone gets the prompt ">", while "A||note" has an empty second field and so an
            // empty prompt.
            const QStringList fields = QString::fromLatin1(text).split(u'|');
            state.line.script.append(
                {fields[0], fields.value(1, QStringLiteral(">")), QStringLiteral("vbcr"), fields.value(2)});
        }
        process_Command(dialogue, name);
    }

    /// All that was sent, with a comma for each carriage return.
    QByteArray heard() const { return line.sent.join().replace('\r', ','); }
    bool wasInterrupted() const { return state.line.glbExtractInterrupted; }

    QString path(const char *name) const { return workFile(QString::fromLatin1(name)); }

    void openLog()
    {
        // The answer must be in place before OpenCaptureLog() asks for the file.
        answers.expect(QStringLiteral("Open Communications Log File"), path("site.LOG"));
        capture.OpenCaptureLog();
    }

    QByteArray content(const char *name = "site.LOG") const
    {
        QFile file(path(name));
        return file.open(QIODevice::ReadOnly) ? file.readAll() : "no such file";
    }

    Line &serial() override { return serialLine; }
    Line &telnet() override { return telnetLine; }
    Line &ssh() override { return sshLine; }
    QStringList receiveErrors() const override { return errors; }

    void showReceived(const QByteArray &bytes) override { display += bytes; }
    void setPanel(Panel, const QString &text) override { panelTexts.append(text); }
    // Begins the list anew, so progress tells of the latest run: the text waited for, the command
    // numbers, then "end".
    void runStarted(const QString &waitingFor, int) override { progress = {waitingFor}; }
    void commandReached(int number) override { progress.append(QString::number(number)); }
    void showBuffer(const QByteArray &) override { }
    void runEnded() override { progress.append(QStringLiteral("end")); }
    void DisableAllMenus() override { menusEnabled = false; }
    void EnableAllMenus() override { menusEnabled = true; }
    void StartTiming() override { isTiming = true; }
    void OpenLine() override { serialLine.current = Line::Open; }
    bool insertsAsciiDelay() const override { return asciiDelay; }
    bool ignoresLineFeed() const override { return false; }
    bool isClosing() const override { return false; }

    // The order matters: the lines refer to the clock, and capture, sender and dialogue to members
    // above them, which are therefore built earlier and destroyed later.
    FastClock clock;
    Answers answers;
    Program state;
    ScriptedLine serialLine{clock};
    ScriptedLine telnetLine{clock};
    ScriptedLine sshLine{clock};
    ScriptedLine &line;
    Capture capture{state.line, state.settings};
    Sender sender{state, *this, *this};
    Dialogue dialogue{state, sender, capture, *this};

    QStringList errors;
    bool asciiDelay = false;
    QByteArray display;
    QStringList panelTexts;
    QStringList progress;
    bool menusEnabled = true;
    bool isTiming = false;
};
