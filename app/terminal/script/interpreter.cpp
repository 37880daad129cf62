#include "app/terminal/script/interpreter.h"

#include "app/terminal/connectionsettings.h"
#include "app/terminal/script/hangwatch.h"
#include "app/terminal/script/listloops.h"
#include "app/terminal/script/promptwait.h"
#include "app/terminal/script/section.h"
#include "platform/boxes/boxes.h"
#include "platform/error/error.h"
#include "platform/text/text.h"

#include <QCoreApplication>
#include <QScopedValueRollback>

using namespace Qt::StringLiterals;

namespace {

constexpr int InventoryIdlePeriod = 720;
constexpr int MostRepeats = 5; // of an overlay, should it be disturbed each time

QString waitingText(const QString &section)
{
    if (section == u" Dial")
        return u"Waiting for Modem to connect ..."_s;
    if (section == u" LogonPWD")
        return u"Waiting for system log in to complete ..."_s;
    if (section == u" ServerLogon")
        return u"Waiting for server log in to complete ..."_s;
    if (section == u" LogoutDirect" || section == u" LogoutModem")
        return u"Waiting for Connection to close ..."_s;
    return u"Waiting for Extraction completed ..."_s;
}

Answer askAboutOverlay(const Reply &reply)
{
    const QString text = reply.overlayDenied ? u"Zarvello has detected that you do not have access to this overlay\r"
                                               "You must change UserID or modify the user privileges on the system\r"_s
                                             : u"Zarvello has detected a conflict while accessing this overlay\r"
                                               "You must ensure you are the only user accessing the system\r"_s;
    return dialogs().ask({.text = text + u"before repeating the extraction"_s,
        .icon = Icon::Exclamation,
        .buttons = Buttons::AbortRetryIgnore,
        .title = reply.overlayDenied ? u"Insufficient Overlay Access Privileges"_s : u"Overlay Access Conflict"_s});
}

/// There an empty line changes nothing. Elsewhere it is an answer, and the commands that follow come too late.
bool bearsEmptyLines(const QString &prompt)
{
    const QString text = prompt.trimmed();
    return text.isEmpty() || text == u">" || text == u"." || text == u"REQ";
}

/// One walk through the loaded script.
class Run {
public:
    Run(const Dialogue &dialogue, const QString &name)
        : m_dialogue(dialogue)
        , m_connection(dialogue.state.line)
        , m_extract(dialogue.state.extract)
        , m_script(m_connection.script)
        , m_loops(m_script, m_extract)
        , m_isExtraction(name.contains(u"EXTRACT", Qt::CaseInsensitive))
    {
    }

    /// True: the last line has been done.
    bool toEnd()
    {
        while (!isAtEnd() && !m_dialogue.sender.isCancelled()) {
            passControlLines();
            if (isAtEnd())
                break;
            runLine();
            if (std::exchange(m_connection.glbSerialWaitBroken, false))
                return false;
            m_dialogue.console.commandReached(static_cast<int>(m_line) + 1);
        }
        return isAtEnd();
    }

private:
    bool isAtEnd() const { return m_line >= m_script.size(); }
    bool isSerial() const { return !m_connection.glbUseTelnet && !m_connection.glbUseSsh; }
    bool standsAt(QStringView word) const { return m_script.value(m_line).sCommand.toUpper() == word; }

    /// Throws when there is none.
    qsizetype nextLineWith(const QString &command) const
    {
        qsizetype line = m_line;
        while (checkedItem(m_script, line).sCommand.compare(command, Qt::CaseInsensitive) != 0)
            ++line;
        return line;
    }

    /// Each word is looked for once, in this order.
    void passControlLines()
    {
        if (standsAt(u"ENDCONFIRMATION"))
            ++m_line;
        if (standsAt(u"RAISECONFIRMATION")) {
            const QString question = QString(m_script[m_line].sComment).replace(u'+', u'\r');
            if (dialogs().ask({.text = question, .icon = Icon::Question, .buttons = Buttons::YesNo}) == Answer::No)
                m_line = nextLineWith(u"ENDCONFIRMATION"_s);
            ++m_line;
        }
        if (standsAt(u"INV MIDNIGHT STATUS") && toNumber(m_extract.mRelease) < 29)
            ++m_line;
        if (standsAt(u"INV GENERATE CARDS")) {
            m_sshIdlePeriod = InventoryIdlePeriod;
            ++m_line;
        }
        if (standsAt(u"INV PRT CARDS") && !m_extract.glbXInventoryNeeded)
            ++m_line;
        if (standsAt(u"ERROR_PDT_PASSWORD")) {
            dialogs().ask({.text = u"ERROR: PDT password you entered is not valid\r"
                                   "The print-out for PDT section will not be available with this extraction"_s,
                .icon = Icon::Exclamation});
            ++m_line;
        }
    }

    /// Sends a line, waits for its answer and moves to the line that comes next.
    void runLine()
    {
        if (m_line < -1) // a loop may go back to the empty line before the first, no further
            throw Error(Error::NoSuchItem);
        Awaited awaited = awaitedHere();
        const bool opensGroup = awaited.otherPrompt.has_value();
        if (awaited.command.startsWith(u"LD ", Qt::CaseInsensitive))
            beginOverlay();
        ++m_overlay.commands;
        awaited.canBeAskedAgain =
            m_isExtraction && m_overlay.repeats < MostRepeats && m_overlay.commands != m_overlay.uncertainCommand;
        if (m_isShutOut && !opensGroup)
            awaited.otherPrompt = u">"_s;
        const ListPositions before = m_loops.positions;
        awaited.sent = create_command(m_dialogue, m_line, m_loops.positions);
        if (goBackIfDisturbed())
            return;
        m_dialogue.console.setPanel(Console::Status, waitingStatus(awaited.prompt));

        if (!isMarker(m_script.value(m_line))) {
            const Reply reply = waitForPrompt(awaited);
            m_prompt = reply.isOwnPrompt ? awaited.prompt : awaited.otherPrompt.value_or(QString());
            if (goBackIfDisturbed(reply))
                return;
            if (isNewRefusal(reply) && settleRefusal(reply) == Answer::Retry) {
                m_loops.positions = before; // with the same item
                return;
            }
            // An overlay that was only in use may load the next time. Without a command between them a load takes the
            // two for one.
            const bool mayLoadLater = m_isShutOut && reply.overlayInUse;
            if (opensGroup && !m_dialogue.sender.isCancelled())
                m_line = reply.isOwnPrompt && !mayLoadLater ? nextLineWith(u"end or"_s + awaited.nextCommand->mid(2, 1))
                                                            : m_line + 1;
        }
        if (awaited.command == u"+")
            m_dialogue.sender.Pause(100);
        m_line = m_loops.lineAfter(awaited.command, m_line);
    }

    Awaited awaitedHere() const
    {
        const ScriptLine line = m_script.value(m_line);
        Awaited awaited{.command = line.sCommand, .prompt = line.sPrompt, .isExtraction = m_isExtraction};
        if (m_line + 1 < m_script.size()) {
            const ScriptLine &next = m_script[m_line + 1];
            awaited.nextCommand = next.sCommand;
            if (namesOtherPrompt(next))
                awaited.otherPrompt = next.sPrompt;
        }
        return awaited;
    }

    Reply waitForPrompt(const Awaited &awaited)
    {
        if (isSerial())
            return WaitForPromptSerial(m_dialogue, awaited, m_ringBacks);
        return m_connection.glbUseTelnet ? WaitForPromptTelnet(m_dialogue, awaited)
                                         : WaitForPromptSsh(m_dialogue, awaited, m_sshIdlePeriod);
    }

    void beginOverlay()
    {
        m_isShutOut = false;
        if (m_line != m_overlay.line) // or it is tried again
            m_overlay = {m_line, m_loops.positions, m_dialogue.capture.place(), m_extract.refusedOverlays.size()};
    }

    /// True: since the last call something has gone out that is no command of the script: text, or a return that has
    /// answered a question. A load would take the switch's complaint about such a text for a refused overlay.
    bool noteDisturbance()
    {
        const int returns = m_dialogue.sender.extraReturns();
        const int letters = m_dialogue.sender.extraLetters();
        const bool hasAnswered = std::exchange(m_returns, returns) != returns && !bearsEmptyLines(m_prompt);
        const bool hasText = std::exchange(m_letters, letters) != letters;
        return m_isExtraction && (hasAnswered || hasText);
    }

    /// True: the run goes on where the overlay begins.
    bool goBackIfDisturbed(const Reply &reply = {})
    {
        if (noteDisturbance())
            return repeatOverlay();
        if (!reply.isUncertain)
            return false;
        if (std::exchange(m_overlay.uncertainCommand, m_overlay.commands) == m_overlay.commands)
            m_overlay.repeats = MostRepeats; // the switch always answers it so
        return repeatOverlay();
    }

    /// For one whose answers were disturbed. What the capture has of it is dropped, or a load would count its prints
    /// twice. False: that would be once too often, and the user will be told.
    bool repeatOverlay()
    {
        if (m_dialogue.sender.isCancelled())
            return false;
        QStringList &disturbed = m_dialogue.state.extract.disturbedOverlays;
        const QString &overlay = m_script[m_overlay.line].sCommand;
        if (m_overlay.repeats == MostRepeats) {
            if (!disturbed.contains(overlay))
                disturbed.append(overlay);
            return false;
        }
        ++m_overlay.repeats;
        m_overlay.commands = 0;

        const QString leave = u"****"_s;
        m_dialogue.sender.SendToSwitch(leave + u'\r');
        waitForPrompt(
            {.command = leave, .prompt = u"\n>"_s, .sent = leave, .isExtraction = true, .endsInSilence = true});
        if (!m_dialogue.sender.isCancelled() && !m_dialogue.capture.cutBack(m_overlay.place))
            disturbed.append(overlay);
        m_line = m_overlay.line;
        m_loops.positions = m_overlay.positions;
        m_dialogue.state.extract.refusedOverlays.resize(m_overlay.refusals);
        m_prompt.clear();
        return true;
    }

    /// The user is asked once for each overlay that he goes on without.
    bool isNewRefusal(const Reply &reply) const
    {
        return (reply.overlayDenied || reply.overlayInUse) && !m_isShutOut && !m_dialogue.sender.isCancelled();
    }

    /// Does what the user decides, but for the retry.
    Answer settleRefusal(const Reply &reply)
    {
        const Answer answer = askAboutOverlay(reply);
        if (answer == Answer::Abort)
            m_connection.glbCancelSend = true;
        m_isShutOut = reply.isShutOut && answer == Answer::Ignore;
        if (m_extract.bPreExtractCapture && answer == Answer::Ignore)
            m_dialogue.state.extract.refusedOverlays.append(m_script[m_line].sCommand);
        return answer;
    }

    const Dialogue &m_dialogue;
    ConnectionState &m_connection;
    const ExtractionData &m_extract;
    const QList<ScriptLine> &m_script;
    ListLoops m_loops;
    /// The user goes on without an overlay. Its commands are sent all the same, since a load counts by them, but the
    /// switch answers each with its ">".
    bool m_isShutOut = false;
    const bool m_isExtraction;
    qsizetype m_line = 0;
    struct {
        qsizetype line;
        ListPositions positions;
        qint64 place; ///< in the capture
        qsizetype refusals; ///< of those before it
        int repeats = 0;
        int commands = 0; ///< so far, its own being the first
        int uncertainCommand = 0; ///< the last of them with an uncertain answer
    } m_overlay = {0, {}, m_dialogue.capture.place(), m_extract.refusedOverlays.size()}; ///< where it began
    QString m_prompt; ///< at which the switch waits
    int m_returns = m_dialogue.sender.extraReturns();
    int m_letters = m_dialogue.sender.extraLetters();
    int m_ringBacks = 0;
    int m_sshIdlePeriod = idlePeriodAllowed(180);
};

void reportFailure(const Error &failure)
{
    dialogs().ask({.text = u"Error sending commands\r%1: %2\rHelp Context: %3\rHelp File: \rLast Dll Error: 0\r"
                           "Source: %4"_s.arg(QString::number(failure.number), failure.description,
                               QString::number(failure.helpContext), QCoreApplication::applicationName()),
        .icon = Icon::Exclamation});
}

/// What follows the last prompt is no part of the capture. A line that never falls silent is left to the window.
void showLateText(const Dialogue &dialogue)
{
    Line &line = dialogue.sender.line();
    for (int round = 0; round < 10 && line.state() != Line::Closed && line.waiting() > 0; ++round) {
        dialogue.console.showReceived(dialogue.sender.receiveFrom(line));
        dialogue.sender.Pause(100);
    }
}

/// What speaks against the data, a line for each reason.
QStringList doubtsAbout(const Dialogue &dialogue)
{
    QStringList doubts = dialogue.sender.receiveErrors();
    for (const QString &overlay : std::as_const(dialogue.state.extract.disturbedOverlays))
        doubts.append(u"%1: the answers of the switch were disturbed"_s.arg(overlay));
    return doubts;
}

void announceCompletion(const Dialogue &dialogue)
{
    ExtractionData &extract = dialogue.state.extract;
    extract.glbExtractSeconds = static_cast<int>(extract.glbExtractStart.secsTo(QDateTime::currentDateTime()));
    dialogue.console.setPanel(Console::Status, u"Status: Extraction Completed"_s);

    Box box{
        .text = u"Extraction completed successfully\rYou must now Logout of the system"_s, .icon = Icon::Information};
    if (const QStringList doubts = doubtsAbout(dialogue); !doubts.isEmpty())
        box = {.text = u"Extraction completed, but its data may be incomplete or wrong. Please repeat it\r\r"_s
                + doubts.join(u'\r') + u"\r\rYou must now Logout of the system"_s,
            .icon = Icon::Exclamation};
    if (dialogue.state.load.glbLoadRegion == u"U.K. - JW")
        box = {.text = box.text + u"\r\rDo you want to close the LOG file first"_s,
            .icon = Icon::Question,
            .buttons = Buttons::YesNo};
    extract.bCloseLogRequested = dialogs().ask(box) == Answer::Yes;
}

}

void process_Command(const Dialogue &dialogue, const QString &strScript)
{
    ConnectionState &connection = dialogue.state.line;
    connection.glbCancelSend = false;
    connection.glbExtractInterrupted = false;
    const QScopedValueRollback running(dialogue.state.extract.bScriptRunning, true);
    const int earlierLosses = dialogue.capture.losses();

    dialogue.console.runStarted(waitingText(strScript), static_cast<int>(connection.script.size()));
    bool isComplete = false;
    std::optional<Error> failure;
    try {
        isComplete = Run(dialogue, strScript).toEnd();
    } catch (const Error &error) {
        failure = error;
    }
    connection.glbExtractInterrupted =
        failure || dialogue.sender.isCancelled() || dialogue.capture.losses() != earlierLosses;
    dialogue.console.runEnded();

    if (failure) {
        dialogue.console.EnableAllMenus();
        reportFailure(*failure);
    }
    if (connection.glbUseTelnet)
        showLateText(dialogue);
    if (isComplete && !connection.glbExtractInterrupted && strScript.contains(u"EXTRACTION", Qt::CaseInsensitive))
        announceCompletion(dialogue);
    connection.glbCancelSend = true;
}

bool runScriptSection(const Dialogue &dialogue, const QString &name)
{
    ConnectionState &connection = dialogue.state.line;
    if (read_CommandPrompt(name, dialogue.console.ignoresLineFeed(), connection.script)) {
        dialogue.console.prepareProgressList();
        process_Command(dialogue, name);
    } else {
        dialogue.console.EnableAllMenus();
        connection.glbExtractInterrupted = true;
    }
    return !connection.glbExtractInterrupted;
}
