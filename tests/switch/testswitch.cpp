/*
 * Starts the switch program as a child process, turns a Setup into its arguments and reads back
 * what it reports on its standard output. The constructor waits until the program has named its
 * port or device, then enters an rlogin port or a serial device in the settings, so a test can
 * connect as soon as the object exists. Later questions go through reported(), which gathers new
 * output and picks out the lines that begin with a given word.
 */
#include "tests/switch/testswitch.h"

#include "platform/files/files.h"
#include "platform/settings/settings.h"

#include <csignal>
#include <QFile>
#include <sys/prctl.h>

using namespace Qt::StringLiterals;

namespace {

// In milliseconds, and for each wait for output, not for the start as a whole.
constexpr int StartLimit = 60'000;

QStringList argumentsOf(const TestSwitch::Setup &setup)
{
    // Indexed by Carrier, so the order must be that of the enum: Telnet is 2 and gives "telnet".
    const QString lines[] = {u"modem"_s, u"direct"_s, u"telnet"_s, u"rlogin"_s, u"ssh"_s};
    QStringList arguments = {setup.name, lines[setup.carrier], u"--pace=%1"_s.arg(setup.bytesPerSecond),
        u"--occurrence=%1"_s.arg(setup.occurrence)};
    const std::pair<QString, QString> texts[] = {{u"--start="_s, setup.start}, {u"--hang-at="_s, setup.hangAt},
        {u"--lose-at="_s, setup.loseAt}, {u"--repeat-at="_s, setup.repeatAt}, {u"--drop-at="_s, setup.dropAt},
        {u"--conflict-at="_s, setup.conflictAt}, {u"--deny="_s, setup.deny}, {u"--dial-result="_s, setup.dialResult}};
    for (const auto &[option, text] : texts)
        if (!text.isEmpty())
            arguments += option + text;
    for (const QString &question : setup.sshQuestions)
        arguments += u"--ask="_s + question;
    if (setup.speaksOldSsh)
        arguments += u"--old-ssh"_s;
    if (setup.wakes)
        arguments += u"--wake"_s;
    if (setup.resets)
        arguments += u"--reset"_s;
    return arguments;
}

}

TestSwitch::TestSwitch(const Setup &setup)
{
    m_process.setProcessChannelMode(QProcess::ForwardedErrorChannel);
    m_process.setChildProcessModifier([] { prctl(PR_SET_PDEATHSIG, SIGKILL); }); // also when the test crashes
    m_process.start(QString::fromUtf8(SWITCH_PROGRAM), argumentsOf(setup));
    const bool serial = setup.carrier == Modem || setup.carrier == Direct;
    // The port or device counts as known once its line has come in full. The settings below need
    // it.
    while (reported(serial ? "device" : "port").isEmpty())
        if (!m_process.waitForReadyRead(StartLimit))
            qFatal("The switch %s did not start: %s", qPrintable(setup.name), qPrintable(m_process.errorString()));

    if (setup.carrier == Rlogin)
        Settings(u"Zarvello"_s).setText(u"Properties"_s, u"RloginPort"_s, QString::number(port()));
    if (serial)
        Settings(u"Zarvello"_s).setText(u"Properties"_s, u"Device1"_s, device());
}

TestSwitch::~TestSwitch()
{
    m_process.kill();
    m_process.waitForFinished();
}

int TestSwitch::port() const
{
    return reported("port").value(0).toInt();
}

QString TestSwitch::device() const
{
    return reported("device").value(0);
}

QString TestSwitch::user() const
{
    // The report gives name and password in one line, parted by the first space: "abc d e" is the
    // user "abc" with the password "d e".
    return reported("system-login").value(0).section(u' ', 0, 0);
}

QString TestSwitch::password() const
{
    return reported("system-login").value(0).section(u' ', 1);
}

QString TestSwitch::serverUser() const
{
    return reported("server-login").value(0).section(u' ', 0, 0);
}

QString TestSwitch::serverPassword() const
{
    return reported("server-login").value(0).section(u' ', 1);
}

void TestSwitch::makeKnown() const
{
    QFile hosts(workFile(u"known_hosts"_s));
    if (!hosts.open(QIODevice::Append))
        qFatal("Cannot write the known hosts");
    hosts.write(u"[%1]:%2 %3\n"_s.arg(host()).arg(port()).arg(reported("hostkey").value(0)).toLatin1());
}

QStringList TestSwitch::reported(const char *word) const
{
    // No event loop need run: these calls fetch what the process has written so far, without
    // waiting for more.
    while (m_process.waitForReadyRead(0)) { }
    m_report += m_process.readAllStandardOutput();

    // m_report keeps the whole output, so each call gives the texts from the start again. The
    // space keeps a word from matching a longer one.
    const QByteArray beginning = word + " "_ba;
    QByteArrayList lines = m_report.split('\n');
    lines.removeLast(); // not complete yet
    QStringList texts;
    for (const QByteArray &line : std::as_const(lines))
        if (line.startsWith(beginning))
            texts += QString::fromLatin1(line.sliced(beginning.size()));
    return texts;
}
