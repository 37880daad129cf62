#include "app/connections/extraction.h"

#include "app/common/files.h"
#include "app/common/state/codes.h"
#include "app/connections/extractionsteps.h"
#include "app/connections/frmreview.h"
#include "app/connections/stamplines.h"
#include "platform/error/error.h"
#include "platform/files/files.h"
#include "platform/settings/settings.h"
#include "platform/text/text.h"

#include <QScopeGuard>

using namespace Qt::StringLiterals;

namespace {

/// A short capture that precedes the main section.
struct PreExtraction {
    QStringView filePrefix;
    QStringView name; ///< as the user reads it
    bool (*read)(SwitchUnderExtraction &pbx);
    bool isAlwaysOffered = false; ///< for editing
};

constexpr PreExtraction identity = {u"PE1", u"Pre-extraction 1", identifySwitch};
constexpr PreExtraction equipment = {u"PE2", u"Pre-extraction 2", listEquipment};
constexpr PreExtraction services = {u"PE3", u"Sub-Pre-extraction 3", listServices};
constexpr PreExtraction equipmentForTest = {u"PE2", u"Pre-extraction 2", listCommonEquipment, true};

bool offersPreExtractions()
{
    return toNumber(Settings(u"Zarvello"_s).text(u"Environment"_s, u"ViewPreExtraction"_s, u"0"_s)) == 1;
}

/// An extraction runs without a LOG file, too. False: the user wants one, and there is none.
bool offerLogFile(Capture &log)
{
    const Box question{u"Do you want to save data in a file"_s, Icon::Question, Buttons::YesNo};
    if (log.isOpen() || dialogs().ask(question) != Answer::Yes)
        return true;
    log.openAnotherLog();
    return log.isOpen();
}

/// Holds the terminal for one extraction.
class Extraction {
public:
    Extraction(Program &program, frmTerminal &terminal);
    ~Extraction();
    Q_DISABLE_COPY_MOVE(Extraction)

    /// Captures a section in a temporary file and reads that. False: the extraction ends here.
    bool preExtract(const PreExtraction &look, const QString &section);

    /// Runs a section into the LOG file.
    void extract(const QString &section);
    void extractBetweenStamps(const QString &section);

    SwitchUnderExtraction pbx;

private:
    bool captureInto(const QString &file, const QString &section);
    void offerForEditing(const PreExtraction &look);
    void reportInterruption();

    Program &m_program;
    frmTerminal &m_terminal;
};

Extraction::Extraction(Program &program, frmTerminal &terminal)
    : pbx{program.paths, program.state.glbVersion, program.extract, program.site.glbErrors}
    , m_program(program)
    , m_terminal(terminal)
{
    terminal.DisableAllMenus();
    terminal.setCursor(Qt::BusyCursor);
    terminal.lines().forgetReceiveErrors();
    program.extract.disturbedOverlays.clear();
}

Extraction::~Extraction()
{
    m_terminal.unsetCursor();
    m_terminal.EnableAllMenus();
}

bool Extraction::preExtract(const PreExtraction &look, const QString &section)
{
    pbx.capture = GetTempFileInDir(look.filePrefix.toString());
    const auto removal = qScopeGuard([file = pbx.capture] { QFile::remove(file); });

    if (!captureInto(pbx.capture, section)) {
        reportInterruption();
        return false;
    }
    m_terminal.setProgressText(u"Reading System information ..."_s);
    offerForEditing(look);
    return look.read(pbx);
}

/// False: interrupted.
bool Extraction::captureInto(const QString &file, const QString &section)
{
    QFile &capture = m_program.line.glbTempFileNo;
    capture.setFileName(file);
    if (file.isEmpty() || !capture.open(QIODevice::WriteOnly | QIODevice::Unbuffered))
        throw Error::ofFile(Error::PermissionDenied, workFile({}));
    const auto end = qScopeGuard([&] {
        capture.close();
        m_terminal.setPreExtraction(false);
    });
    m_terminal.setPreExtraction(true);
    return m_terminal.runSection(section);
}

void Extraction::offerForEditing(const PreExtraction &look)
{
    const Box question{.text = u"Do you wish to edit %1 ?"_s.arg(look.name),
        .buttons = Buttons::YesNo,
        .title = QCoreApplication::applicationName()};
    if ((look.isAlwaysOffered || offersPreExtractions()) && dialogs().ask(question) == Answer::Yes)
        reviewFile(pbx.capture, &m_terminal);
}

void Extraction::extract(const QString &section)
{
    if (!m_terminal.runSection(section))
        reportInterruption();
}

void Extraction::extractBetweenStamps(const QString &section)
{
    Capture &log = m_terminal.capture();
    ExtractionData &data = m_program.extract;
    const int lossesBefore = log.losses();
    data.glbExtractStart = QDateTime::currentDateTime();
    log.print_TelnetExtract(
        toAnsi(headerStamps(pbx.programVersion, data.glbExtractStart, m_program.settings.glbSiteLocation)
            + refusalStamps(data.refusedOverlays)));

    // Without its header the file would be of no use.
    if (log.losses() > lossesBefore || !m_terminal.runSection(section)) {
        data.glbExtractSeconds = static_cast<int>(data.glbExtractStart.secsTo(QDateTime::currentDateTime()));
        reportInterruption();
    }

    log.print_TelnetExtract(toAnsi(trailerStamps(
        pbx.programVersion, QDateTime::currentDateTime(), data.glbExtractSeconds, m_program.line.glbSerial.lgBauds)));
}

void Extraction::reportInterruption()
{
    m_program.line.glbExtractInterrupted = false;
    m_terminal.drainToDisplay();
    dialogs().ask({.text = u"Extraction interrupted. Please make sure to come back to\r '>' prompt and try again"_s,
        .icon = Icon::Information});
}

}

void runDataExtraction(Program &program, frmTerminal &terminal)
{
    if (!offerLogFile(terminal.capture()))
        return;
    Extraction run(program, terminal);
    program.extract = {};
    program.site.glbErrors.clear();

    const auto steps = [&] {
        if (!run.preExtract(identity, IdentitySection.toString())
            || !run.preExtract(equipment, equipmentSection(run.pbx.size)))
            return;
        const QString third = servicesSection(program.extract);
        if (third.isEmpty() || run.preExtract(services, third))
            run.extractBetweenStamps(mainSection(program.extract));
    };
    runExtractionStep(steps, program.site.glbErrors);
}

void runLd22Extraction(Program &program, frmTerminal &terminal)
{
    if (offerLogFile(terminal.capture()))
        Extraction(program, terminal).extract(u" LD22Extraction"_s);
}

void runTestShortcut(Program &program, frmTerminal &terminal, frmTerminal::Shortcut shortcut)
{
    // In the order of the shortcuts. A small QN 6000 is read as a large system here.
    static const struct {
        int size;
        QString mainSection;
    } tests[] = {
        {Large, u" RunFBPRlsExtractionLarge"_s},
        {Small, u" RunFBPRlsExtractionVEL2"_s},
        {Large, u" RunFBPRlsExtractionQNLarge"_s},
        {Large, u" RunFBPRlsExtractionQNSmall"_s},
    };
    const auto &test = tests[shortcut];

    if (!offerLogFile(terminal.capture()))
        return;
    Extraction run(program, terminal);
    run.pbx.size = test.size;
    const auto steps = [&] {
        if (run.preExtract(equipmentForTest, equipmentSection(test.size)))
            run.extract(test.mainSection);
    };
    runExtractionStep(steps, program.site.glbErrors);
    terminal.capture().closeWithoutRewrite();
}
