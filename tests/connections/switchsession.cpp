/*
 * Drives the program's connection windows and terminal as a user would, against a simulated switch
 * that records each command it hears. The constructor prepares the program's settings and opens
 * the connection details; after that fillIn, chooseLog, logOn and run follow in that order, since
 * each needs the window or line that the one before has left. Controls are found by object name,
 * and boxes get their replies from the prepared answers. Success is judged by what the switch has
 * heard since a count taken beforehand.
 */
#include "tests/connections/switchsession.h"

#include "DYNASCRIPT/clsdynascript.h"
#include "platform/files/files.h"
#include "platform/lines/vtdisplay.h"
#include "platform/text/text.h"

#include <QAction>
#include <QKeyEvent>
#include <QLineEdit>

using namespace Qt::StringLiterals;

namespace {

constexpr int Patience = 60'000;

// Throws instead of giving nullptr, so callers can use the reference unchecked, and a closed
// window or a renamed control ends the step with its name in the message.
template <class Control> Control &part(const QWidget *window, const QString &name)
{
    auto *found = window ? window->findChild<Control *>(name) : nullptr;
    if (!found)
        throw Error(Error::ObjectNotSet, u"No open window has "_s + name);
    return *found;
}

}

Answer SessionAnswers::ask(const Box &box)
{
    // These replies use up no prepared answer, and a notice must match the whole text of its box.
    // What none of the three rules covers goes on to the prepared answers.
    if (notices.contains(box.text))
        return Answer::Ok;
    if (ignoresDeniedOverlays && box.title == u"Insufficient Overlay Access Privileges")
        return Answer::Ignore;
    return box.text.startsWith(u"You changed the position") ? Answer::No : PreparedAnswers::ask(box);
}

SwitchSession::SwitchSession(const TestSwitch::Setup &setup, const QString &siteLocation)
    : m_windowless(siteLocation)
    , pbx(setup)
    , m_carrier(setup.carrier)
{
    registerPortSettingsLibrary();
    registerDynaScriptLibrary();
    program.load.glbLoadRegion = program.settings.glbSiteRegion;
    program.paths.glbBookmarkIniPath = installedFile(u"Config/ZVBookmark61Ini.CFG"_s);
    program.settings.glbDefaultPaths.fill(QDir::cleanPath(workFile({})));
    if (m_carrier == TestSwitch::Ssh)
        pbx.makeKnown();
    openDetails();
}

SwitchSession::~SwitchSession()
{
    // The body of a destructor runs before the members go, so windows that wait for deleteLater
    // are deleted while the program, the answers and the switch still exist.
    QCoreApplication::sendPostedEvents(nullptr, QEvent::DeferredDelete);
}

void SwitchSession::openDetails()
{
    if (pbx.start() == u"server") { // these have no box: they come from the address book
        program.line.glbConnection.sServerUserID = pbx.serverUser();
        program.line.glbConnection.sServerPassword = pbx.serverPassword();
    }
    m_details.load(program)->show();
}

void SwitchSession::fillIn()
{
    const auto type = [this](
                          const QString &box, const QString &text) { part<QLineEdit>(details(), box).setText(text); };
    // The number of the carrier picks the button, as with Telnet, which is 2 and clicks
    // optCommType_2. The enumerators must keep the order of the buttons.
    part<QRadioButton>(details(), u"optCommType_%1"_s.arg(m_carrier)).click();
    type(u"txtUserID"_s, pbx.user());
    type(u"txtPass"_s, pbx.password());
    if (m_carrier == TestSwitch::Modem)
        type(u"phone_no"_s, u"5551234"_s);
    // Relies on the network lines standing behind the serial ones in the enumeration. Rlogin gets
    // a host but no port.
    if (m_carrier >= TestSwitch::Telnet)
        type(u"txtHostName"_s, TestSwitch::host());
    if (m_carrier == TestSwitch::Telnet || m_carrier == TestSwitch::Ssh)
        type(u"txtTelnetPort"_s, QString::number(pbx.port()));
}

void SwitchSession::chooseLog(const QString &file)
{
    // sendEvent delivers the key before it returns, so the answer must be ready by then.
    answers.expect(u"Open Communications Log File"_s, file);
    QKeyEvent enter(QEvent::KeyPress, Qt::Key_Return, {});
    QCoreApplication::sendEvent(&part<QLineEdit>(details(), u"retrieved_file_name"_s), &enter);
}

bool SwitchSession::logOn()
{
    // Counted before OK is pressed, so that passServer also counts what is sent while the line
    // opens.
    const qsizetype before = pbx.heard().size();
    part<QPushButton>(details(), u"cmdOk"_s).click();
    if (!terminal() || !terminal()->isVisible())
        return false;
    if (m_carrier == TestSwitch::Modem)
        run(u"mnuDialtomodem"_s);
    // A server that was not passed ends it here, without dialling. A switch that starts idle needs
    // no log-in.
    return passServer(before) && (pbx.start() == u"idle" || run(u"mnuDial"_s).contains(pbx.password()));
}

/// Where the terminal has no command for it, the user types.
bool SwitchSession::passServer(qsizetype heardBefore)
{
    const auto type = [this](const QString &text) {
        Q_EMIT part<VtDisplay>(terminal(), u"vtterm"_s).typed(toAnsi(text + u'\r'));
    };
    // Waits for a total since heardBefore, so commands that arrived before the call count too.
    const auto hears = [&](int commands) {
        return waitFor([&] { return pbx.heard().size() >= heardBefore + commands; }, Patience);
    };
    if (pbx.start() == u"shell") {
        if (m_carrier == TestSwitch::Ssh) // the terminal leaves it by itself, with a command and an empty line
            return hears(2);
        type(u"qnlogin"_s);
        return hears(1);
    }
    if (pbx.start() != u"server")
        return true;
    if (m_carrier >= TestSwitch::Telnet)
        return run(u"mnuserverlogon"_s).contains(pbx.serverPassword());
    // On the serial lines the three entries are typed without waiting in between; then all three
    // must be heard.
    for (const QString &line : {pbx.serverUser(), pbx.serverPassword(), u"qnlogin"_s})
        type(line);
    return hears(3);
}

QStringList SwitchSession::run(const QString &menuItem)
{
    const qsizetype before = pbx.heard().size();
    // Commands from earlier runs are cut off below, so an empty list means that this item sent
    // nothing.
    part<QAction>(terminal(), menuItem).trigger();
    return pbx.heard().mid(before);
}

void SwitchSession::expectCompletion()
{
    const bool offersToCloseLog = program.load.glbLoadRegion == u"U.K. - JW";
    answers.expect(u"Extraction completed successfully"_s, offersToCloseLog ? Answer::Yes : Answer::Ok);
}

QStringList commandsIn(const QString &file)
{
    // "A\nB\n" splits into A, B and an empty piece, which is dropped. An empty file still gives
    // one empty piece, so last() is valid and the result is an empty list.
    QStringList commands = QString::fromUtf8(readWholeFile(file)).split(u'\n');
    if (commands.last().isEmpty())
        commands.removeLast();
    return commands;
}
