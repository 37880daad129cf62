/*
 * Checks that a marked log holds the sections and words expected for its kind of switch.
 * ValidateLogFile() opens the log and hands it to run(), which picks the tests by size, model and
 * generic. Each test makes a SectionTest, which goes to its section and then looks for words from
 * there on. What is indispensable ends the validation through log.fail(); some other gaps only set
 * a flag in the SiteSections, with or without a warning, and the run goes on.
 */
#include "app/logprep/validatelogfile.h"

#include "app/common/logcopy.h"
#include "app/common/logfile.h"
#include "app/common/state/codes.h"
#include "app/common/state/generics.h"
#include "app/common/words.h"
#include "platform/text/text.h"

#include <QFileInfo>

using namespace Qt::StringLiterals;

namespace {

const QString sectionEnd = SectionMark.toString();

/// The tests of one section. Each word is looked for behind the line with the one before it, up to the section's end.
class SectionTest {
public:
    // Moves the shared `log` to the section, so the tests of one section must be done before the
    // next SectionTest is made.
    SectionTest(LogFile &log, const QString &section)
        : m_log(log)
        , m_section(section)
    {
        if (!log.findSection(section))
            log.fail(u"Validation: "_s + sectionMarker(section) + u" not found"_s);
    }

    bool has(const QString &word) { return m_log.SeekLogMarkersUntil(sectionEnd, {word}); }

    /// The first of several words that stands behind this place; empty: none does. The file stays behind its line.
    QString firstOf(const QStringList &words)
    {
        // Each word is looked for from the same place, so the order of the list decides, not that
        // of the file: with "MCFN" on a line before "MTYP", asking for MTYP and MCFN still gives
        // "MTYP".
        const qint64 place = m_log.position();
        for (const auto &word : words) {
            m_log.seek(place);
            if (has(word))
                return word;
        }
        return {};
    }

    void need(const QString &word) { need(word, word); }

    // The name is what the error calls the word: "FEAT|CUST" is looked for, "FEAT CUST" is
    // reported.
    void need(const QString &word, const QString &name)
    {
        if (!has(word))
            failWithout(name);
    }

    [[noreturn]] void failWithout(const QString &name) const { failWithout(name, sectionMarker(m_section)); }

    [[noreturn]] void failWithout(const QString &name, const QString &marker) const
    {
        m_log.fail(u"Validation: "_s + name + u" in "_s + marker + u" section not found"_s);
    }

private:
    LogFile &m_log;
    const QString m_section;
};

/// The tests for one kind of switch.
class Validation {
public:
    Validation(LogFile &file, const QString &path, const SiteIdentity &site, SiteSections &flags, QStringList &messages)
        : log(file)
        , logFile(path)
        , system(site)
        , sections(flags)
        , warnings(messages)
    {
    }

    void run();

private:
    bool isSmall() const { return system.glbSysSize == Small; }
    bool endsWithin(qint64 bytes) const;

    void testRelease();
    void testIdentifiers();
    void testCommonEquipment();
    void testProcessor();
    void testSuperloops();
    void testPeripherals();
    void testCounts();
    void testTelephoneTypes();

    LogFile &log;
    const QString &logFile;
    const SiteIdentity &system;
    SiteSections &sections;
    QStringList &warnings;
};

/// Prints that were not found have their marker near the end of the file.
bool Validation::endsWithin(qint64 bytes) const
{
    // In a file of 50000 bytes, position 48001 leaves 50000 - 48000 = 2000 bytes, which still
    // counts as within 2000.
    return QFileInfo(logFile).size() - (log.position() - 1) <= bytes;
}

void Validation::testRelease()
{
    SectionTest iss(log, u"ISS"_s);
    iss.need(u"VERSION"_s);
    if (system.glbGenericSuffix != u"08")
        iss.need(u"RELEASE"_s);
    iss.need(u"ISSUE"_s);
}

void Validation::testIdentifiers()
{
    const QStringList siteIds{u"SITE|ID"_s, u"SYS|ID"_s, u"SECURITY|ID"_s, u"CART|ID"_s, u"LOADED"_s, u"DISK/TAPE"_s};
    if (!FindMarkersInFile(logFile, sectionMarker(u"TID"_s), sectionEnd, siteIds))
        log.fail(u"Validation: Site ID in ***LOGEXTRACT##TID*** section not found");

    SectionTest tid(log, u"TID"_s);
    // Both conditions must hold: with such a generic, major release 19 does without the ID, while
    // 18 needs one of the two words.
    const bool hasNoAuxId = isVela2(system.glbSysGeneric) && leadingNumber(system.glbReleaseMajor) >= 19;
    if (isSmall() && !hasNoAuxId && tid.firstOf({u"AUX|ID"_s, u"S/W|ID"_s}).isEmpty())
        tid.failWithout(u"AuxID"_s);
}

void Validation::testCommonEquipment()
{
    SectionTest cequ(log, u"CEQU"_s);
    // Measured right behind the search for the section, before any word moves the file on. A
    // section so near the end counts as missing, and its words are not asked for.
    if (endsWithin(2000)) {
        sections.glbCequMissing = true;
        warnAbout(warnings, u"***LOGEXTRACT##CEQU*** section not found");
    } else if (!sections.glbCequInCfn) {
        cequ.need(u"OVLY"_s);
    } else if (cequ.firstOf({u"MTYP"_s, u"MCFN"_s}).isEmpty()) {
        cequ.failWithout(u"MTYP"_s);
    }
}

void Validation::testProcessor()
{
    SectionTest cinv(log, u"CINV"_s);
    // A missing processor line only sets the flag, without a warning. Once it is there, a small
    // switch must also have "Program" and, behind that, "Primary".
    if (!cinv.has(isSmall() ? u"CPU"_s : u"CP"_s)) {
        sections.glbCinvIncomplete = true;
    } else if (isSmall()) {
        cinv.need(u"Program"_s);
        if (!cinv.has(u"Primary"_s))
            cinv.failWithout(u"Primary"_s, u"***LOGEXTRACT##CINV**"_s);
    }
}

void Validation::testSuperloops()
{
    const auto testPrint = [this](const QString &section, bool &missing) {
        // Made only to move the file to the section, from where endsWithin() measures.
        const SectionTest marker(log, section);
        if (!endsWithin(400))
            return;
        warnAbout(warnings, u"***LOGEXTRACT##"_s + section + u"** section not found (LD97)"_s);
        // Sets two flags: the one for this section, and the one that tells that either of them is
        // missing.
        sections.glbSupOrXpeMissing = missing = true;
    };
    testPrint(u"SUP"_s, sections.glbSupMissing);
    if (system.isLarge(Z1))
        testPrint(u"XPE"_s, sections.glbXpeMissing);
}

void Validation::testPeripherals()
{
    SectionTest(log, u"IDCS"_s).need(u"IDCS "_s);

    SectionTest pers(log, u"PERS"_s);
    // The numbers 0 to 15 must come in rising order, as each search goes on behind the one before.
    for (int number = 0; number < 16; ++number)
        pers.need(u"STAT PER "_s + QString::number(number), u"STAT PER "_s);

    // Which cards it names is left to its readers: all of them may be out of order.
    SectionTest(log, u"IDCLOOP"_s).need(u"IDC"_s, u"IDC "_s);
}

void Validation::testCounts()
{
    SectionTest cnt(log, u"CNT"_s);
    // The order of this list is a rule, too: each command must stand behind the one before it, and
    // all of them in front of the table that "FEAT|CUST" begins.
    QStringList commands{u"ACD"_s, u"SETS"_s, u"DTA"_s, u"DCFW"_s, u"WRLS"_s, u"VCE"_s, u"FLXA"_s, u"AGTA"_s, u"VMA"_s,
        u"CNUA"_s, u"CNUS"_s};
    if (system.isLarge(QN) && !sections.glbGeoRedMissing)
        commands.append(u"VOLA"_s);
    for (const auto &command : commands)
        cnt.need(command, command + u" command"_s);

    cnt.need(u"FEAT|CUST"_s, u"FEAT CUST"_s);
    const qint64 table = log.position();
    if (!cnt.has(u"SETS"_s)) {
        sections.glbCntSetsMissing = true;
        // A row of SETS may be missing, which is only flagged. "VCE" must then be looked for from
        // the head of the table, wherever the failed search has left the file.
        log.seek(table);
    }
    cnt.need(u"VCE"_s, u"VCE count"_s);
    cnt.need(u"NACT"_s);
}

void Validation::testTelephoneTypes()
{
    SectionTest types(log, u"K561X"_s);
    for (const auto &type : {u"5611"_s, u"5612"_s})
        if (!types.has(u"TYPE|"_s + type))
            types.failWithout(u"LTN "_s + type, sectionMarker(u"561X"_s));
}

void Validation::run()
{
    SectionTest(log, u"DATE"_s).need(u"TTAD"_s);
    testRelease();
    testIdentifiers();
    testCommonEquipment();
    testProcessor();
    if (system.glbSysSize == Large)
        testSuperloops();
    if (isSmall())
        SectionTest(log, u"IDC3"_s).need(u"IDC|4"_s, u"IDC 4"_s);
    if (system.isLarge(Z1))
        testPeripherals();
    // No word is asked for: the constructor alone fails if the section is missing. The same goes
    // for DONGLES and LST below.
    if (system.glbSysModel == QN)
        SectionTest(log, u"SIGSERVER"_s);
    testCounts();
    SectionTest(log, u"LUVU500"_s).need(u"TN"_s);
    SectionTest(log, u"LUVU2000"_s).need(u"TN"_s);
    if (system.glbSysSize == Large && !sections.glbElnkMissing)
        SectionTest(log, u"DONGLES"_s);
    if (system.isLarge(QN) && !sections.glbGeoRedMissing)
        testTelephoneTypes();
    SectionTest(log, u"LST"_s);
}

}

// The flags glbCequInCfn, glbElnkMissing and glbGeoRedMissing are read here but not set, so the
// caller must have settled them before. Flags for gaps are only ever raised, not cleared.
void ValidateLogFile(const QString &logFile, const SiteIdentity &system, SiteSections &sections, QStringList &warnings)
{
    readLog(logFile, 202, [&](LogFile &log) { Validation(log, logFile, system, sections, warnings).run(); });
}
