#include "app/terminal/script/promptwait.h"

#include "app/common/outoforder.h"
#include "app/terminal/connectionsettings.h"
#include "app/terminal/script/answerwatch.h"
#include "app/terminal/script/hangwatch.h"
#include "app/terminal/socketerrors.h"
#include "platform/boxes/boxes.h"
#include "platform/text/text.h"

#include <algorithm>

using namespace Qt::StringLiterals;

namespace {

/// The clocks of a wait are looked at this often. Data ends a pass at once.
constexpr int PassLength = 500;
/// What a switch still has to say comes within this time.
constexpr int SettlingTime = 5000;
constexpr qint64 LargestPiece = 64 * 1024; // the window answers between two pieces
constexpr int MostRingBacks = 8;
constexpr QByteArrayView CarrierLost = "\nNO CARRIER\r\n";
constexpr qsizetype LastTextKept = 1024;

/// What the three waits share.
class Wait {
protected:
    Wait(const Dialogue &dialogue, const Awaited &awaited, const AnswerWatch &answer)
        : m_dialogue(dialogue)
        , m_awaited(awaited)
        , m_line(dialogue.sender.line())
        , m_answer(answer)
        , m_lastData(scriptClock().now())
        , m_start(m_lastData)
        , m_returnsBefore(dialogue.sender.earlierReturns())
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
        if (!m_isSilent)
            m_lastData = scriptClock().now();
        return piece;
    }

    /// Of the text as it was written, where that differs.
    void search(const QByteArray &piece)
    {
        const int extraReturns = m_dialogue.sender.extraReturns() - m_returnsBefore;
        if (std::exchange(m_extraReturns, extraReturns) != extraReturns)
            m_lastLine.clear();
        m_received += piece.size();
        if (m_wakes > 0 && m_answer.promptCount() == 0)
            m_sinceWake += piece;
        m_lastLine += piece;
        m_lastLine.remove(0, m_lastLine.lastIndexOf('\n') + 1);
        m_answer.look(piece);
        m_dialogue.sender.hasEcho |= m_answer.hasEcho();
    }

    /// Nothing more belongs to the answer. A refusal may hold what looks like a prompt, as "REQ DENIED" does: its end
    /// is the ">", or silence.
    bool isAnswered(bool hasPrompt) const
    {
        const RefusalWatch &refusal = m_answer.refusal();
        if (!hasPrompt && !refusal.isShutOut())
            return hasStrayed();
        if (lacksEcho() || lacksPrompts(m_extraReturns))
            return hasSettled();
        const bool needsSilence = m_awaited.endsInSilence || (refusal.isRefused() && !refusal.isShutOut());
        return m_isSilent || !needsSilence;
    }

    Reply replyWith(bool isOwnPrompt) const
    {
        Reply reply = m_answer.refusal().replyWith(isOwnPrompt);
        reply.isUncertain = lacksEcho() || lacksPrompts(m_extraReturns - returnsUsedUp()) || hasStrayed();
        if (reply.isUncertain && !m_answer.hasEcho())
            m_dialogue.sender.hasEcho = false; // or each command would wait for one
        return reply;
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

    void watchForHang()
    {
        const HangWatch::Verdict verdict = m_hangWatch.look(scriptClock().now(), m_received);
        if (verdict == HangWatch::TryToUnlock) {
            m_dialogue.console.setPanel(Console::Status, u"Attempt to unlock extraction"_s);
            m_dialogue.sender.wakeSwitch();
            ++m_wakes;
            m_sinceWake.clear();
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
    AnswerWatch m_answer;
    qint64 m_lastData;

private:
    bool canBeWrong() const { return m_awaited.isExtraction && !m_awaited.prompt.isEmpty(); }

    /// Then the prompt belongs to something else.
    bool lacksEcho() const
    {
        return canBeWrong() && m_dialogue.sender.hasEcho && m_answer.expectsEcho() && !m_answer.hasEcho();
    }

    /// A return that has gone out behind the command brings a prompt, too, also when the rest of the print is lost.
    bool lacksPrompts(int extraReturns) const
    {
        return canBeWrong() && extraReturns > 0 && m_answer.promptCount() <= extraReturns;
    }

    /// A switch that goes on with its print when it is woken gives no prompt for that.
    int returnsUsedUp() const
    {
        QStringList lines = fromAnsi(m_sinceWake).split(u'\n');
        lines.removeLast(); // the prompt
        const bool goesOn = std::ranges::any_of(lines, [this](const QString &line) {
            const QString text = line.trimmed();
            return !text.isEmpty() && text != m_awaited.prompt.trimmed() && !isMessage(text);
        });
        return goesOn ? m_wakes : 0;
    }

    /// An extra return has answered a question of the switch, which now waits at another one.
    bool hasStrayed() const
    {
        return m_awaited.canBeAskedAgain && m_extraReturns > 0 && m_answer.promptCount() == 0
            && !m_lastLine.trimmed().isEmpty() && hasSettled();
    }

    bool hasSettled() const { return scriptClock().now() - m_lastData >= SettlingTime; }

    qint64 m_received = 0;
    int m_wakes = 0;
    QByteArray m_sinceWake; ///< up to the first prompt
    QByteArray m_lastLine; ///< so far, and only what has come since the last extra return
    int m_extraReturns = 0;
    bool m_isSilent = false;
    qint64 m_start;
    int m_returnsBefore;
    HangWatch m_hangWatch;
};

class SerialWait : Wait {
public:
    SerialWait(const Dialogue &dialogue, const Awaited &awaited, int &ringBacks)
        : Wait(dialogue, awaited, {awaited, toAnsi(awaited.otherPrompt.value_or(QString()))})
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
                watchForHang();
            }
        }
        if (!isCancelled() && hasLostCall()) // behind the prompt
            giveUp();
        return replyWith(hasOwnPrompt());
    }

private:
    bool hasOwnPrompt() const { return m_awaited.prompt.isEmpty() || m_answer.hasOwnPrompt(); }

    bool isOver() const
    {
        if (!m_awaited.otherPrompt)
            return isAnswered(hasOwnPrompt()) && m_line.waiting() == 0 && m_line.unsent() == 0;
        return isAnswered(
            hasOwnPrompt() || m_answer.hasOtherPrompt() || (m_awaited.otherPrompt->isEmpty() && m_answer.hasText()));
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

    int &m_ringBacks;
    QByteArray m_lastText;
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
        m_loaded += piece.size();
        m_held += piece;
        if (piece.isEmpty() || m_held.size() > m_dialogue.state.settings.glbMaxBuffer)
            passOn();
        if (m_loaded > m_shownCount + 75) {
            m_shownCount = m_loaded;
            m_dialogue.console.setPanel(Console::Settings, u"Data loading...          %1"_s.arg(m_loaded));
        }
    }

    void finish()
    {
        m_held += m_dialogue.sender.receiveFrom(m_line);
        passOn();
        m_dialogue.console.setPanel(Console::Status, u"Status:"_s);
        m_dialogue.console.setPanel(Console::Settings, u"Command Completed"_s);
    }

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
    qint64 m_loaded = 0;
    qint64 m_shownCount = 0;
};

class TelnetWait : NetworkWait {
public:
    TelnetWait(const Dialogue &dialogue, const Awaited &awaited)
        : NetworkWait(
            dialogue, awaited, {awaited, awaited.otherPrompt ? SetBytesArray(*awaited.otherPrompt) : QByteArray()})
    {
    }

    Reply run()
    {
        const auto hasOwnPrompt = [this] { return m_awaited.prompt.isEmpty() || m_answer.hasOwnPrompt(); };
        for (;;) {
            const QByteArray piece = nextPiece();
            search(piece);
            hold(piece);
            if (isAnswered(hasOwnPrompt() || m_answer.hasOtherPrompt()) || isCancelled())
                break;
            answerSlowStar();
            watchForHang();
        }
        finish();
        return replyWith(hasOwnPrompt());
    }
};

class SshWait : NetworkWait {
public:
    SshWait(const Dialogue &dialogue, const Awaited &awaited)
        : NetworkWait(
            dialogue, awaited, {awaited, toAnsi(awaited.otherPrompt.value_or(QString())), AnswerWatch::InAnyCase})
    {
    }

    Reply run(int idlePeriod)
    {
        letSettle();

        const auto hasOwnPrompt = [this] {
            return m_awaited.prompt.isEmpty() ? m_answer.hasText() : m_answer.hasOwnPrompt();
        };
        while (!isAnswered(hasOwnPrompt() || m_answer.hasOtherPrompt()) && !isCancelled()) {
            const QByteArray piece = nextPiece();
            search(piece);
            if (m_answer.hasOwnPrompt() && answersShell())
                m_dialogue.sender.bLoginSent = true;
            hold(piece);
            if (!piece.isEmpty()) {
                showInBuffer(piece);
            } else if (!isCancelled() && scriptClock().now() - m_lastData > idlePeriod * 1000) {
                offerToCancel();
                m_lastData = scriptClock().now();
            }
        }
        finish();
        return replyWith(hasOwnPrompt());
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
