// loading_damage SAMPLE [FIRST COUNT]: loads variants of a sample capture that are damaged at random. Each must end in
// a loaded site or in a message, leave the file and the screen as they were, and let the next good file load as ever.
// A site that loads goes on through the repackaging window, to its reports, its survey and its order file.
// A number always gives the same variant. The program says which it is at, so the last one is to blame for a crash.

#include "app/refdata/licencecalculation.h"
#include "app/repackaging/window/frmrlsfbp.h"
#include "app/shell/libraries.h"
#include "platform/error/error.h"
#include "tests/loading/windowless.h"
#include "tests/repackaging/runningprogram.h"
#include "tests/support/facts.h"
#include "tests/support/fixturefile.h"
#include "tests/support/preparedanswers.h"
#include "tests/support/survey.h"

#include <cstdio>
#include <random>

using namespace Qt::StringLiterals;

namespace {

using Random = std::mt19937;

/// From 0 to below a count.
qsizetype below(qsizetype count, Random &random)
{
    return qsizetype(random() % std::max<qsizetype>(count, 1));
}

/// Mostly a few, now and then many.
qsizetype someOf(qsizetype count, Random &random)
{
    return std::min(count, 1 + below(below(4, random) == 0 ? 300 : 4, random));
}

void garble(QByteArray &line, Random &random)
{
    static constexpr char printed[] = "0123456789 ABCDEFNTX.,-=>:*";
    for (qsizetype count = someOf(line.size(), random); count > 0; --count)
        line[below(line.size(), random)] = printed[below(std::size(printed) - 1, random)];
}

void addNoise(QByteArray &line, Random &random)
{
    QByteArray noise(someOf(1000, random), Qt::Uninitialized);
    std::ranges::generate(noise, [&] { return char(random()); });
    line.insert(below(line.size() + 1, random), noise);
}

void damage(QByteArrayList &lines, Random &random)
{
    // The long list of telephones at the end needs less than its share.
    const qsizetype start = std::min(below(lines.size(), random), below(lines.size(), random));
    const qsizetype count = someOf(lines.size() - start, random);
    const qsizetype elsewhere = below(lines.size() - count + 1, random);
    const QByteArrayList part = lines.mid(start, count);
    const auto insert = [&](qsizetype place) { lines = lines.mid(0, place) + part + lines.mid(place); };

    switch (below(8, random)) {
    case 0: // cut out
        lines.remove(start, count);
        break;
    case 1: // cut off
        if (below(4, random) == 0)
            lines.resize(start);
        break;
    case 2: // doubled
        insert(start);
        break;
    case 3: // moved
        lines.remove(start, count);
        insert(elsewhere);
        break;
    case 4: // swapped with the next line
        if (start + 1 < lines.size())
            lines.swapItemsAt(start, start + 1);
        break;
    case 5: // cut short, which also joins it with the next
        if (start < lines.size())
            lines[start].truncate(below(lines[start].size(), random));
        break;
    case 6:
        for (qsizetype line = start; line < start + count; ++line)
            garble(lines[line], random);
        break;
    case 7:
        if (start < lines.size())
            addNoise(lines[start], random);
        break;
    }
}

QByteArray damaged(const QByteArray &capture, unsigned number)
{
    Random random(number);
    QByteArrayList lines = capture.split('\n');
    for (qsizetype count = someOf(10, random); count > 0; --count)
        damage(lines, random);
    return lines.join('\n');
}

/// A user who answers anything.
class Answers : public Dialogs {
public:
    explicit Answers(unsigned number)
        : m_random(number)
    {
    }

    /// Whether the user knows why there is no site: by a message, or by an answer of their own.
    bool knowsWhy() const { return m_knowsWhy; }

    Answer ask(const Box &box) override
    {
        const bool isMessage = box.buttons == Buttons::Ok;
        const bool refuses = !isMessage && below(5, m_random) == 0;
        m_knowsWhy = isMessage || refuses;
        return isMessage ? Answer::Ok : refuses ? Answer::No : Answer::Yes;
    }

    QString input(const Input &) override { return QString::number(below(10, m_random)); }

    std::optional<QStringList> choose(const Choice &choice) override
    {
        if (choice.lines.isEmpty())
            return QStringList(QString::number(below(choice.maximum + 1, m_random)));
        return QStringList(choice.lines[below(choice.lines.size(), m_random)]);
    }

private:
    Random m_random;
    bool m_knowsWhy = false;
};

/// A user of the repackaging window who agrees to everything.
class Orderer : public SessionAnswers {
public:
    Answer ask(const Box &box) override
    {
        told.append(box.text);
        return box.buttons == Buttons::YesNo ? Answer::Yes : Answer::Ok;
    }

    QString input(const Input &) override { return u"12345678"_s; }

    QStringList told;
};

/// Fills in what the window asks for: with 1, which it turns into 0 where that is too much.
void allocate(frmRlsFBP *window)
{
    for (const Wired::Box each : Wired::boxes) {
        QLineEdit *box = window->findChild<AllocationFrames *>()->box(each);
        if (box->isVisible() && box->text().isEmpty()) {
            QTest::keyClick(box, '1');
            Q_EMIT window->lostFocus(box);
        }
    }
    press(window, u"cmdOptionalSelect"_s);
    if (QWidget *features = shownWindow(u"frmOptionalChoices"_s))
        press(features, u"OKButton"_s);
}

/// The program with all that a load may leave open.
class WatchedProgram : public WindowlessProgram {
public:
    using WindowlessProgram::WindowlessProgram;

    /// The same with what the repackaging window does first.
    bool loadForRepackaging(const QString &file)
    {
        const bool isLoaded = load(file);
        if (isLoaded)
            CalculateLicences(program.load, program.site);
        return isLoaded;
    }

    bool isPanelOpen() const { return m_isPanelOpen; }
    bool wasGridShown() const { return m_wasGridShown; }

    void clearDetails() override { m_wasGridShown = false; }
    void showWaitPanel(const QString &, const QString &) override { m_isPanelOpen = true; }
    void hideWaitPanel() override { m_isPanelOpen = false; }
    void showPackageGrid() override { m_wasGridShown = true; }

private:
    bool m_isPanelOpen = false;
    bool m_wasGridShown = false;
};

class DamageTest {
public:
    explicit DamageTest(const QString &sample);

    /// What went wrong with a variant.
    QStringList run(unsigned number);

    int orders() const { return m_orders; }

private:
    QStringList loadDamaged(const QByteArray &capture, unsigned number);
    QStringList repackage();
    QStringList loadSample();

    const QString m_sample;
    const CaptureFacts m_facts;
    QByteArray m_capture;
    WatchedProgram m_program;
    int m_orders = 0;
};

DamageTest::DamageTest(const QString &sample)
    : m_sample(testData(u"logs/%1.log"_s.arg(sample)))
    , m_facts(CaptureFacts::of(sample))
    , m_program(m_facts.siteLocation())
{
    QFile file(m_sample);
    if (!file.open(QIODevice::ReadOnly))
        qFatal("There is no such sample");
    m_capture = file.readAll();
    m_program.program.settings.glbUser = Session::of(sample).user;
    useQuickSurveyPassword();
}

QStringList DamageTest::loadDamaged(const QByteArray &capture, unsigned number)
{
    const FixtureFile file(capture);
    Answers answers(number);
    setDialogs(&answers);
    const bool isLoaded = m_program.load(file.path());
    QStringList problems = isLoaded ? repackage() : QStringList();
    setDialogs(nullptr);

    if (!isLoaded && !m_program.wasGridShown() && !answers.knowsWhy())
        problems.append(u"the load ended without a word"_s);
    if (m_program.isPanelOpen())
        problems.append(u"the wait panel stays open"_s);
    if (file.content() != capture)
        problems.append(u"the file has changed"_s);
    return problems;
}

/// Each command that the window offers must end in its file or in a message, and none in an error that nobody handles.
QStringList DamageTest::repackage()
{
    Orderer user;
    setDialogs(&user);
    QStringList problems;
    FormSlot<frmRlsFBP> slot;
    try {
        frmRlsFBP *window = slot.load(m_program.program);
        if (!window)
            return user.told.isEmpty() ? QStringList(u"the window closed without a word"_s) : QStringList();
        window->show();
        allocate(window);
        for (const char *name : {"mnuSave", "mnuSaveDetails", "mnuSiteSurvey", "mnuBOM", "mnuGenerateUpload"}) {
            auto *command = control<QAction>(window, QString::fromLatin1(name));
            if (!command->isEnabled() || !command->isVisible())
                continue;
            const qsizetype before = user.told.size();
            command->trigger();
            if (user.told.size() == before
                && !(command->objectName() == u"mnuSiteSurvey" && shownWindow(u"frmLayout"_s)))
                problems.append(u"%1 ended without a word"_s.arg(command->objectName()));
        }
    } catch (const Error &failure) {
        problems.append(u"an error got out of the window: "_s + failure.description);
    }
    slot.unload();
    deletePending();

    const bool hasOrder = !QDir(user.saved.path()).entryList({u"*.zvi"_s}).isEmpty();
    if (hasOrder != user.told.contains(u"ZVI file saved"))
        problems.append(u"the user is told wrong about the order file"_s);
    if (QApplication::overrideCursor())
        problems.append(u"the pointer is still an hourglass"_s);
    m_orders += hasOrder;
    return problems;
}

QStringList DamageTest::loadSample()
{
    const FixtureFile file(m_capture);
    PreparedAnswers answers;
    m_facts.prepare(answers);
    setDialogs(&answers);
    bool isLoaded = false;
    try {
        isLoaded = m_program.loadForRepackaging(file.path());
    } catch (const Error &) { // an unexpected question
    }
    setDialogs(nullptr);
    if (!isLoaded || !answers.failures().isEmpty())
        return QStringList(u"the sample does not load any more"_s) + answers.failures();
    const Program &program = m_program.program;
    return differences(m_facts.facts, LoadResult{program.site, program.load, program.settings}.facts());
}

QStringList DamageTest::run(unsigned number)
{
    return loadDamaged(damaged(m_capture, number), number) + loadSample();
}

}

int main(int count, char **arguments)
{
    if (qEnvironmentVariableIsEmpty("QT_QPA_PLATFORM"))
        qputenv("QT_QPA_PLATFORM", "offscreen");
    const Application application(count, arguments);
    registerLibraries();
    const QStringList given = application.arguments();
    const unsigned first = given.value(2, u"0"_s).toUInt();
    const unsigned variants = given.value(3, u"30"_s).toUInt();

    DamageTest test(given.value(1));
    bool isGood = true;
    for (unsigned number = first; number < first + variants; ++number) {
        std::printf("%u\n", number);
        std::fflush(stdout);
        const QStringList problems = test.run(number);
        for (const QString &problem : problems)
            std::printf("  %s\n", qUtf8Printable(problem));
        isGood &= problems.isEmpty();
    }
    std::printf("%d of %u came as far as an order file\n", test.orders(), variants);
    return isGood && (test.orders() > 0 || given.size() > 2) ? 0 : 1;
}
