// Plays sessions in the repackaging window as a user does, and compares all that the program shows and writes.

#include "app/common/orderseal.h"
#include "platform/text/text.h"
#include "tests/repackaging/runningprogram.h"
#include "tests/support/expectedlines.h"
#include "tests/support/survey.h"
#include "tests/support/workbookrows.h"

#include <cstdio>
#include <numeric>
#include <QCommandLineParser>
#include <QProcess>
#include <QStringDecoder>

using namespace Qt::StringLiterals;

namespace {

void say(const QString &line)
{
    std::fputs(qUtf8Printable(line + u'\n'), stderr);
}

/// One capture with its session and what must come of it.
class Check {
public:
    /// What the program writes is kept in the second folder, unless that is empty.
    Check(const QFileInfo &log, const QString &keptFolder)
        : m_log(log.filePath())
        , m_stem(log.path() + u'/' + log.completeBaseName())
        , m_kept(keptFolder)
        , m_facts(CaptureFacts::fromFile(m_stem + u".facts.json"_s))
        , m_session(Session::fromFile(expected(u"session.json"_s)))
        , m_running(m_facts.siteLocation(), m_session.user)
    {
        // The timer also fires inside the event loop of a modal window, so a window that nobody
        // answers is closed from here while the call that opened it still waits.
        QObject::connect(&m_watch, &QTimer::timeout, &m_watch, [this] { closeStrayWindow(); });
        m_watch.start(100);
    }

    // Plays first and compares afterwards; a session that could not be played to an open window
    // yields only the problems met so far. An Error breaks off the remaining comparisons but keeps
    // what was found before it. Failures of the prepared answers come first in the list.
    QStringList problems()
    {
        try {
            if (play()) {
                compareOrder();
                compare(u"summary.txt"_s, m_running.report(0));
                compare(u"detailed.txt"_s, m_running.report(1));
                m_problems += surveyDifferences(m_running.program.paths.glbLayoutDbPath, expected(u"survey"_s));
                compareBillOfMaterials();
                keepWorkingFiles();
            }
        } catch (const Error &failure) {
            m_problems.append(u"broken off: "_s + failure.description);
        }
        return m_running.answers.failures() + m_problems;
    }

private:
    QString expected(const QString &name) const { return m_stem + u".outputs/"_s + name; }

    /// One that waits for the user and is no notice, such as the package grid of a load that takes another path.
    void closeStrayWindow()
    {
        QWidget *window = QApplication::activeModalWidget();
        // Left alone are windows that are not really put on the screen, the wait panel, and those
        // with an lbText label, which count as notices.
        if (!window || window->testAttribute(Qt::WA_DontShowOnScreen) || window->objectName() == u"panelWaitBack"
            || window->findChild<QLabel *>(u"lbText"_s))
            return;
        m_problems.append(u"unexpected window: "_s + window->objectName());
        window->close();
    }

    // Prepares the answers before loading, since questions may come up during the load itself.
    // Then it compares the controls, does the steps and compares again. The result tells whether
    // there is still a window to take reports from.
    bool play()
    {
        m_facts.prepare(m_running.answers);
        CaptureFacts{.answers = m_session.answers}.prepare(m_running.answers);
        if (!m_running.load(m_log)) {
            m_problems.append(u"the repackaging window did not open"_s);
            return false;
        }
        compareControls(u"opened"_s, m_session.opened);
        // A step that cannot be done is noted, counted from 1, and the next ones are still played,
        // so one run shows all such steps.
        for (int step = 0; step < m_session.steps.size(); ++step)
            if (!m_running.play(m_session.steps[step]))
                m_problems.append(u"step %1 cannot be done: %2"_s.arg(step + 1).arg(m_session.steps[step].control));
        compareControls(u"changed"_s, m_session.changed);
        if (QApplication::overrideCursor())
            m_problems.append(u"the pointer is still an hourglass"_s);
        if (!m_running.window())
            m_problems.append(u"the repackaging window has closed"_s);
        return m_running.window();
    }

    void compareControls(const QString &moment, const QMap<QString, QString> &texts)
    {
        // A control that is not to be seen is a problem of its own, told apart from one that shows
        // another text.
        for (const auto &[name, text] : texts.asKeyValueRange())
            if (const std::optional<QString> shown = m_running.text(name); !shown || !isAsExpected(text, *shown))
                m_problems.append(u"%1, %2: %3, expected \"%4\""_s.arg(
                    moment, name, shown ? u"found \"%1\""_s.arg(*shown) : u"not to be seen"_s, text));
    }

    void compare(const QString &name, const QStringList &found)
    {
        // What was found is kept even when it agrees, so the kept folder does not depend on the
        // outcome.
        m_problems += lineDifferences(expected(name), found);
        keep(name, (found.join(u'\n') + u'\n').toUtf8());
    }

    /// Empty: there is none, or more than one.
    QString savedFile(const QString &pattern)
    {
        const QStringList files = m_running.savedFiles(pattern);
        if (files.size() != 1)
            m_problems.append(u"%1 files %2 were saved"_s.arg(files.size()).arg(pattern));
        return files.size() == 1 ? files.first() : QString();
    }

    /// Reads it as the order desk does: UTF-16 with a mark in front and a line end behind, the byte sum last.
    void compareOrder()
    {
        // A capture that lacks the hardware gives no order.
        if (!m_running.find(u"cmdGenUpLoad"_s)->isEnabled() && !QFile::exists(expected(u"order.txt"_s)))
            return;
        const QString path = savedFile(u"*.zvi"_s);
        if (path.isEmpty())
            return;
        const QString lineEnd = u"\r\n"_s;
        // The decoder drops the mark in front, so the text starts with the first sealed character.
        const QString sealed = QStringDecoder(QStringDecoder::Utf16LE)(readWholeFile(path));
        const auto key = char16_t(leadingNumber(secret(u"OrderFileKey"_s)));
        // The last line end lies outside the sealed part and is cut off before XorText. The text
        // inside ends with a line end of its own, so the split must give an empty last piece.
        QStringList lines = XorText(sealed.left(sealed.size() - lineEnd.size()), key).split(lineEnd);
        if (lines.size() < 2 || !lines.takeLast().isEmpty()) {
            m_problems.append(u"the order file is not sealed"_s);
            return;
        }
        const QString sum = lines.takeLast();
        // The sum covers the ANSI bytes of the lines before it, each with its line end. An order
        // of the single line "A" gives 65 + 13 + 10 = 88. Bytes are added as uchar, so those above
        // 127 count as positive.
        const QByteArray bytes = toAnsi(lines.join(lineEnd) + lineEnd);
        if (sum != QString::number(std::accumulate(bytes.begin(), bytes.end(), 0, [](int all, uchar byte) {
                return all + byte;
            })))
            m_problems.append(u"the order file has the wrong byte sum "_s + sum);
        compare(u"order.txt"_s, lines);
    }

    void compareBillOfMaterials()
    {
        constexpr int Headings = 4;
        // Must be prepared before the command, because the notice appears while the command is
        // still running.
        m_running.answers.expect(u"KVT BOM has been Saved"_s);
        m_running.chooseMenuItem(u"mnuBOM"_s);
        const QString path = savedFile(u"*.xlsx"_s);
        if (path.isEmpty())
            return;
        QStringList lines;
        // The heading rows are skipped, so a change in them is not noticed here; cells are
        // compared as text, joined by tabs.
        for (const QVariantList &row : workbookRows(path).mid(Headings))
            lines.append(QVariant(row).toStringList().join(u'\t'));
        compare(u"bom.tsv"_s, lines);
        keep(u"bom.xlsx"_s, readWholeFile(path));
    }

    void keepWorkingFiles() const
    {
        // Files that the session did not produce are passed over without a problem.
        for (const QString &path : {workFile(u"zvtmpsummary.rtf"_s), workFile(u"zvtmpdetailed.rtf"_s),
                 m_running.program.paths.glbLayoutDbPath})
            if (QFile::exists(path))
                keep(QFileInfo(path).fileName(), readWholeFile(path));
    }

    void keep(const QString &name, const QByteArray &bytes) const
    {
        if (m_kept.isEmpty())
            return;
        const QDir folder(u"%1/%2.outputs"_s.arg(m_kept, QFileInfo(m_stem).fileName()));
        folder.mkpath(u"."_s);
        writeWholeFile(folder.filePath(name), bytes);
    }

    // The order of these members matters: m_running is built from the facts and the session, and
    // both are read from paths that start with m_stem. m_watch comes last and is destroyed first,
    // so it cannot fire into members that are already gone.
    QString m_log;
    QString m_stem;
    QString m_kept;
    CaptureFacts m_facts;
    Session m_session;
    RunningProgram m_running;
    QStringList m_problems;
    QTimer m_watch;
};

QFileInfoList capturesWithOutputs(const QString &folderOrSample)
{
    // Whatever is not an existing folder is taken for a sample name: "abc" looks for abc.log among
    // the sample logs. A log without its NAME.outputs folder beside it is dropped.
    const bool isSample = !QFileInfo(folderOrSample).isDir();
    const QDir folder(isSample ? testData(u"logs"_s) : folderOrSample);
    QFileInfoList logs =
        folder.entryInfoList({isSample ? folderOrSample + u".log"_s : u"*.log"_s}, QDir::Files, QDir::Name);
    logs.removeIf([&](const QFileInfo &log) { return !folder.exists(log.completeBaseName() + u".outputs"_s); });
    return logs;
}

bool report(const QFileInfo &log, const QStringList &problems)
{
    say(u"%1: %2"_s.arg(log.fileName(), problems.isEmpty() ? u"as expected"_s : u"different"_s));
    for (const QString &problem : problems)
        say(u"  "_s + problem);
    return problems.isEmpty();
}

/// In a process of its own, a session that crashes or waits for a user keeps no other from being played.
bool agreesInOwnProcess(const QFileInfo &log, const QString &keptFolder)
{
    // In milliseconds, so three minutes.
    constexpr int LongestSession = 180'000;
    QProcess session;
    // The child reports its own differences, and they appear in this process's output without
    // being copied.
    session.setProcessChannelMode(QProcess::ForwardedChannels);
    // The folder is passed even when it is empty, which Check takes as keeping nothing.
    session.start(
        QCoreApplication::applicationFilePath(), {u"--capture"_s, log.absoluteFilePath(), u"--keep"_s, keptFolder});
    const bool hasEnded = session.waitForFinished(LongestSession);
    if (hasEnded && session.exitStatus() == QProcess::NormalExit)
        return session.exitCode() == 0;
    // Does nothing to a process that has crashed already; one that hangs is ended and waited for
    // before the next capture starts.
    session.kill();
    session.waitForFinished();
    return report(log, {hasEnded ? u"the program crashed"_s : u"the session did not come to an end"_s});
}

}

int main(int count, char **arguments)
{
    // Must come before the Application is built, which picks its platform then. A platform that
    // the caller has set is respected, so a session can be watched on a real screen.
    if (qEnvironmentVariableIsEmpty("QT_QPA_PLATFORM"))
        qputenv("QT_QPA_PLATFORM", "offscreen");
    const Application application(count, arguments);
    QCommandLineParser options;
    options.setApplicationDescription(
        u"Plays the session of each NAME.log of a folder and compares it with NAME.outputs."_s);
    options.addHelpOption();
    options.addOption({u"keep"_s, u"Keeps what the program wrote in this folder."_s, u"folder"_s});
    options.addOption({u"capture"_s, u"Plays only this capture's session, in this process."_s, u"file"_s});
    options.addPositionalArgument(u"folder"_s, u"Or the name of one sample. Default: all samples."_s, u"[folder]"_s);
    options.process(application);

    const QString keptFolder = options.value(u"keep"_s);
    if (options.isSet(u"capture"_s)) {
        const QFileInfo log(options.value(u"capture"_s));
        return report(log, Check(log, keptFolder).problems()) ? 0 : 1;
    }

    const QString folder = options.positionalArguments().value(0, testData(u"logs"_s));
    const QFileInfoList logs = capturesWithOutputs(folder);
    if (logs.isEmpty())
        say(u"No capture with outputs in "_s + folder);
    // Finding no capture counts as failure, or a mistyped folder would pass as success.
    bool allAgree = !logs.isEmpty();
    // The operator &= does not stop at the first false, so the captures after a failure are played
    // too.
    for (const QFileInfo &log : logs)
        allAgree &= agreesInOwnProcess(log, keptFolder);
    return allAgree ? 0 : 1;
}
