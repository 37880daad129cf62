#include "app/terminal/script/promptwait.h"

#include "app/terminal/connectionsettings.h"
#include "app/terminal/script/hangwatch.h"
#include "app/terminal/socketerrors.h"
#include "platform/boxes/boxes.h"
#include "platform/text/text.h"

using namespace Qt::StringLiterals;

namespace {

/// The clocks of a wait are looked at this often. Data ends a pass at once.
constexpr int PassLength = 500;
constexpr qint64 LargestPiece = 64 * 1024; // the window answers between two pieces
constexpr int MostRingBacks = 8;
constexpr QByteArrayView CarrierLost = "\nNO CARRIER\r\n";
constexpr qsizetype LastTextKept = 1024;

/// Looks for a text in what comes piece by piece, and keeps no more than it needs for that.
class Lookout {
public:
    explicit Lookout(const QByteArray &text = {})
        : m_text(text)
    {
    }

    /// Where in this piece the text ends for the first time; -1: nowhere. An empty text is never found.
    qsizetype look(const QByteArray &piece)
    {
        if (m_text.isEmpty())
            return -1;
        const QByteArray bytes = m_tail + piece;
        const qsizetype start = bytes.indexOf(m_text);
        const qsizetype end = start < 0 ? -1 : start + m_text.size() - m_tail.size();
        m_count += bytes.count(m_text);
        m_tail = bytes.right(m_text.size() - 1);
        return end;
    }

    qsizetype count() const { return m_count; }
    bool hasSeen() const { return m_count > 0; }
    void forget() { *this = Lookout(m_text); }

private:
    QByteArray m_text;
    QByteArray m_tail;
    qsizetype m_count = 0;
};

/// Looks for an overlay that is refused. The switch is then back at its ">", and the prompt of the overlay never comes.
class RefusalWatch {
public:
    void look(const QByteArray &piece)
    {
        const bool wasRefused = isRefused();
        const qsizetype end = qMax(m_denied.look(piece), m_inUse.look(piece));
        if (isRefused() && piece.indexOf('>', wasRefused ? 0 : end) >= 0)
            m_isShutOut = true;
    }

    bool isRefused() const { return m_denied.hasSeen() || m_inUse.hasSeen(); }
    bool isShutOut() const { return m_isShutOut; }

    Reply replyWith(bool isOwnPrompt) const
    {
        return {.isOwnPrompt = isOwnPrompt,
            .overlayDenied = m_denied.hasSeen(),
            .overlayInUse = m_inUse.hasSeen(),
            .isShutOut = m_isShutOut};
    }

private:
    Lookout m_denied{"OVL309"};
    Lookout m_inUse{"OVERLAY CONFLICT"};
    bool m_isShutOut = false;
};

/// What the three waits share.
class Wait {
protected:
    Wait(const Dialogue &dialogue, const Awaited &awaited)
        : m_dialogue(dialogue)
        , m_awaited(awaited)
        , m_line(dialogue.sender.line())
        , m_start(scriptClock().now())
        , m_hangWatch(awaited.command, m_start)
    {
    }

    bool isCancelled() const { return m_dialogue.sender.isCancelled(); }
    bool isPreExtraction() const { return m_dialogue.state.extract.bPreExtractCapture; }
    void sendReturn() const { m_dialogue.sender.SendToSwitch(u"\r"_s); }

    /// Empty when a whole pass has brought nothing.
    QByteArray nextPiece()
    {
        m_dialogue.sender.waitUntil([this] { return m_line.waiting() > 0; }, PassLength);
        return takePiece();
    }

    QByteArray takePiece()
    {
        QByteArray piece = m_dialogue.sender.receiveFrom(m_line, LargestPiece);
        m_isSilent = piece.isEmpty();
        return piece;
    }

    /// The history that AHST prints may tell of old refusals.
    void lookForRefusal(const QByteArray &piece)
    {
        if (m_awaited.command != u"AHST")
            m_refusal.look(piece);
    }

    /// A refusal may hold what looks like a prompt, as "REQ DENIED" does. Its end is the ">", or silence.
    bool isAnswered(bool hasPrompt) const
    {
        return m_refusal.isShutOut() || (hasPrompt && (!m_refusal.isRefused() || m_isSilent));
    }

    /// A lone "*" steps back one prompt, and some overlays want a return behind it.
    bool wantsReturn() const { return m_awaited.command == u"*" && m_awaited.nextCommand != u"*"_s; }

    void answerSlowStar()
    {
        if (!wantsReturn() || scriptClock().now() - m_start <= 5000)
            return;
        sendReturn();
        m_start = scriptClock().now() + 400'000;
    }

    void watchForHang(qint64 received)
    {
        const HangWatch::Verdict verdict = m_hangWatch.look(scriptClock().now(), received);
        if (verdict == HangWatch::TryToUnlock) {
            m_dialogue.console.setPanel(Console::Status, u"Attempt to unlock extraction"_s);
            sendReturn();
        } else if (verdict == HangWatch::Hanging) {
            offerToCancel();
            m_hangWatch.restart(scriptClock().now());
        }
    }

    void offerToCancel() const
    {
        const Answer answer = dialogs().ask(
            {.text = u"System seems to hang for more than 3 minutes.\rDo you wish to cancel the extraction"_s,
                .icon = Icon::Question,
                .buttons = Buttons::YesNo,
                .title = u"System hanging"_s});
        if (answer == Answer::Yes)
            m_dialogue.state.line.glbCancelSend = true;
        else
            m_dialogue.console.setPanel(Console::Status, waitingStatus(m_awaited.prompt));
    }

    const Dialogue &m_dialogue;
    const Awaited &m_awaited;
    Line &m_line;
    RefusalWatch m_refusal;

private:
    bool m_isSilent = false;
    qint64 m_start;
    HangWatch m_hangWatch;
};

class SerialWait : Wait {
public:
    SerialWait(const Dialogue &dialogue, const Awaited &awaited, int &ringBacks)
        : Wait(dialogue, awaited)
        , m_ringBacks(ringBacks)
    {
    }

    Reply run()
    {
        while (!isOver() && !isCancelled()) {
            m_dialogue.sender.waitUntil([this] { return m_line.waiting() > 0 || isOver(); }, PassLength);
            QByteArray piece = takePiece();
            if (!piece.isEmpty()) {
                keep(piece);
                m_lastText = (m_lastText + piece).right(LastTextKept);
                if (!m_awaited.otherPrompt && hasCallFailed(piece)) {
                    m_dialogue.state.line.glbSerialWaitBroken = true;
                    break;
                }
                search(piece);
            }
            if (isOver() || isCancelled())
                break;
            if (piece.isEmpty() && hasDropped()) {
                giveUp();
            } else {
                answerSlowStar();
                watchForHang(m_received);
            }
        }
        if (!isCancelled() && hasLostCall()) // behind the prompt
            giveUp();
        return m_refusal.replyWith(hasOwnPrompt());
    }

private:
    bool hasOwnPrompt() const { return m_awaited.prompt.isEmpty() || m_own.hasSeen(); }

    bool isOver() const
    {
        if (!m_awaited.otherPrompt)
            return isAnswered(hasOwnPrompt()) && m_line.waiting() == 0 && m_line.unsent() == 0;
        return isAnswered(hasOwnPrompt() || m_other.hasSeen() || (m_awaited.otherPrompt->isEmpty() && m_received > 0));
    }

    /// Asked when the line is silent.
    bool hasDropped() const { return m_line.state() == Line::Closed || hasLostCall(); }

    /// The modem's words count only when nothing of the switch follows. What is still sent, the modem echoes.
    bool hasLostCall() const
    {
        const qsizetype place = m_lastText.lastIndexOf(CarrierLost);
        return m_awaited.isExtraction && m_dialogue.state.line.glbConnection.lgConnType == ConnType::Modem && place >= 0
            && toAnsi(m_awaited.sent).trimmed().endsWith(m_lastText.sliced(place + CarrierLost.size()).trimmed());
    }

    void giveUp() const
    {
        m_dialogue.state.line.glbCancelSend = true;
        reportDroppedConnection();
    }

    /// The prompt is searched in the text as it was written.
    void keep(QByteArray &piece) const
    {
        if (isPreExtraction()) {
            m_dialogue.capture.CaptureToPreExtraction(piece);
        } else {
            m_dialogue.console.showReceived(piece);
            m_dialogue.capture.WriteReceivedTextToLog(piece);
        }
    }

    bool hasCallFailed(const QByteArray &piece)
    {
        if (m_awaited.command.contains(u"DIALPREF", Qt::CaseInsensitive))
            for (Lookout &failure : m_dialFailures)
                if (failure.look(piece) >= 0)
                    return true;
        if (m_awaited.isExtraction) // its prints may hold any words
            return false;
        const qsizetype before = m_ringBack.count();
        if (m_ringBack.look(piece) < 0)
            return false;
        m_ringBacks += static_cast<int>(m_ringBack.count() - before);
        return m_ringBacks >= MostRingBacks;
    }

    /// What stands before the echo of the command belongs to an earlier one.
    void search(QByteArray piece)
    {
        if (const qsizetype echoEnd = m_echo.hasSeen() ? -1 : m_echo.look(piece); echoEnd >= 0) {
            piece.remove(0, echoEnd);
            m_received = 0;
            m_own.forget();
            m_other.forget();
            m_refusal = {};
        }
        m_received += piece.size();
        m_own.look(piece);
        m_other.look(piece);
        lookForRefusal(piece);
    }

    int &m_ringBacks;
    qint64 m_received = 0;
    QByteArray m_lastText;
    Lookout m_echo{toAnsi(m_awaited.command)};
    Lookout m_own{toAnsi(m_awaited.prompt)};
    Lookout m_other{toAnsi(m_awaited.otherPrompt.value_or(QString()))};
    Lookout m_ringBack{"RING BACK"};
    Lookout m_dialFailures[4] = {Lookout("NO DIALTONE"), Lookout("NO CARRIER"), Lookout("ERROR"), Lookout("BUSY")};
};

/// A network line's data is passed on in blocks: when there is more than "Max. Buffer", when the flow stops, and at
/// the end.
class NetworkWait : protected Wait {
protected:
    using Wait::Wait;

    void hold(const QByteArray &piece)
    {
        m_received += piece.size();
        m_held += piece;
        if (piece.isEmpty() || m_held.size() > m_dialogue.state.settings.glbMaxBuffer)
            passOn();
        if (m_received > m_shownCount + 75) {
            m_shownCount = m_received;
            m_dialogue.console.setPanel(Console::Settings, u"Data loading...          %1"_s.arg(m_received));
        }
    }

    void finish()
    {
        m_held += m_dialogue.sender.receiveFrom(m_line);
        passOn();
        m_dialogue.console.setPanel(Console::Status, u"Status:"_s);
        m_dialogue.console.setPanel(Console::Settings, u"Command Completed"_s);
    }

    qint64 m_received = 0;

private:
    void passOn()
    {
        QByteArray block = std::exchange(m_held, {});
        if (block.isEmpty())
            return;
        if (isPreExtraction()) {
            m_dialogue.capture.CaptureToPreExtraction(block);
        } else {
            m_dialogue.console.showReceived(block);
            m_dialogue.capture.print_TelnetExtract(block);
        }
    }

    QByteArray m_held;
    qint64 m_shownCount = 0;
};

class TelnetWait : NetworkWait {
public:
    TelnetWait(const Dialogue &dialogue, const Awaited &awaited)
        : NetworkWait(dialogue, awaited)
    {
    }

    Reply run()
    {
        Lookout own(toAnsi(m_awaited.prompt));
        Lookout other(m_awaited.otherPrompt ? SetBytesArray(*m_awaited.otherPrompt) : QByteArray());
        const auto hasOwnPrompt = [&] { return m_awaited.prompt.isEmpty() || own.hasSeen(); };
        for (;;) {
            const QByteArray piece = nextPiece();
            own.look(piece);
            other.look(piece);
            lookForRefusal(piece);
            hold(piece);
            if (isAnswered(hasOwnPrompt() || other.hasSeen()) || isCancelled())
                break;
            answerSlowStar();
            watchForHang(m_received);
        }
        finish();
        return m_refusal.replyWith(hasOwnPrompt());
    }
};

class SshWait : NetworkWait {
public:
    SshWait(const Dialogue &dialogue, const Awaited &awaited)
        : NetworkWait(dialogue, awaited)
    {
    }

    Reply run(int idlePeriod)
    {
        qint64 lastData = scriptClock().now();
        letSettle();

        Lookout own(toAnsi(m_awaited.prompt).toUpper());
        Lookout other(toAnsi(m_awaited.otherPrompt.value_or(QString())).toUpper());
        const auto hasOwnPrompt = [&] { return m_awaited.prompt.isEmpty() ? m_received > 0 : own.hasSeen(); };
        while (!isAnswered(hasOwnPrompt() || other.hasSeen()) && !isCancelled()) {
            const QByteArray piece = nextPiece();
            const QByteArray capitals = piece.toUpper();
            own.look(capitals);
            other.look(capitals);
            lookForRefusal(piece);
            if (own.hasSeen() && answersShell())
                m_dialogue.sender.bLoginSent = true;
            hold(piece);
            if (!piece.isEmpty()) {
                showInBuffer(piece);
                lastData = scriptClock().now();
            } else if (!isCancelled() && scriptClock().now() - lastData > idlePeriod * 1000) {
                offerToCancel();
                lastData = scriptClock().now();
            }
        }
        finish();
        return m_refusal.replyWith(hasOwnPrompt());
    }

private:
    void letSettle()
    {
        m_dialogue.sender.PauseSSHIgnoreData(500);
        if (wantsReturn() && m_awaited.nextCommand)
            sendReturn();
        else
            answerSlowStar();
        if (m_awaited.command == u"*" && m_awaited.prompt == u">")
            m_dialogue.sender.PauseSSHIgnoreData(500);
    }

    /// The script waits for the shell in front of the switch, and its next command passes it.
    bool answersShell() const
    {
        const QString prompt = m_awaited.prompt.trimmed();
        return m_awaited.nextCommand && !prompt.isEmpty() && u"$%#"_s.contains(prompt.back());
    }

    void showInBuffer(const QByteArray &piece)
    {
        m_buffer = (m_buffer + piece).right(LargestPiece);
        m_dialogue.console.showBuffer(m_buffer);
    }

    QByteArray m_buffer;
};

}

Reply WaitForPromptSerial(const Dialogue &dialogue, const Awaited &awaited, int &ringBacks)
{
    return SerialWait(dialogue, awaited, ringBacks).run();
}

Reply WaitForPromptTelnet(const Dialogue &dialogue, const Awaited &awaited)
{
    return TelnetWait(dialogue, awaited).run();
}

Reply WaitForPromptSsh(const Dialogue &dialogue, const Awaited &awaited, int idlePeriod)
{
    return SshWait(dialogue, awaited).run(idlePeriod);
}

QByteArray SetBytesArray(const QString &text)
{
    return text.isEmpty() ? "\r" : toAnsi(text);
}

QString waitingStatus(const QString &prompt)
{
    return u"Status: Waiting for "_s + QString(prompt).remove(u'\n');
}
