/*
 * Checks ValidateLogFile and ValidateLogChecksums against good and damaged captures. At the start,
 * four sample captures are cleaned and marked once and kept in memory with the flags that the
 * marking set. Section tests change a copy of such a content, write it to the fixture file and
 * compare the outcome as one string. Checksum tests need no sample: they build a small file with
 * just the licence and count sections.
 */
#include "app/common/state/codes.h"
#include "app/logprep/cleanlogfile.h"
#include "app/logprep/commentlogfile.h"
#include "app/logprep/validatelogchecksums.h"
#include "app/logprep/validatelogfile.h"
#include "platform/files/files.h"
#include "tests/support/facts.h"
#include "tests/support/failureof.h"
#include "tests/support/fixturefile.h"

#include <QFileInfo>
#include <QMap>
#include <QTest>

using namespace Qt::StringLiterals;

namespace {

/// A cleaned and marked sample capture and what the marking found out.
struct Sample {
    QByteArray content;
    SiteIdentity system;
    SiteSections sections;
};

// The version is split into its first and last two characters: "4321" gives "43" and "21".
SiteIdentity switchOf(eSystemSize size, eSystemModel model, const QString &version, const QString &release)
{
    SiteIdentity system;
    system.glbSysSize = size;
    system.glbSysModel = model;
    system.glbSysGeneric = version.left(2);
    system.glbGenericSuffix = version.right(2);
    system.glbReleaseMajor = release;
    return system;
}

}

class TestValidation : public QObject {
    Q_OBJECT

private:
    /// Number and text of the failure, else the flags that were set and the warnings.
    QString outcome(const QString &sample) const;

    const FixtureFile m_file{{}};
    QMap<QString, Sample> m_samples;

private Q_SLOTS:
    void initTestCase();
    void sections_data();
    void sections();
    void emptySections_data();
    void emptySections();
    void checksums_data();
    void checksums();
    void missingChecksumSections();
};

QString TestValidation::outcome(const QString &sample) const
{
    // A copy, so that flags set by one case do not reach the next one that uses the same sample.
    auto sections = m_samples[sample].sections;
    QStringList warnings;
    const QString failure =
        failureOf([&] { ValidateLogFile(m_file.path(), m_samples[sample].system, sections, warnings); });
    // A failure hides flags and warnings, so a row that expects a failure says nothing about them.
    if (!failure.isEmpty())
        return failure;
    QStringList found;
    for (const auto &[flag, name] :
        {std::pair(sections.glbCequMissing, u"cequ"_s), std::pair(sections.glbSupMissing, u"sup"_s),
            std::pair(sections.glbXpeMissing, u"xpe"_s), std::pair(sections.glbSupOrXpeMissing, u"supOrXpe"_s),
            std::pair(sections.glbCinvIncomplete, u"cinv"_s), std::pair(sections.glbCntSetsMissing, u"sets"_s)})
        if (flag)
            found.append(name);
    return (found + warnings).join(u' ');
}

// The order matters: CleanLogFile and CommentLogFile both change the file in place, and the
// content is read back only after both. If a sample cannot be opened, Qt Test does not run the
// test functions.
void TestValidation::initTestCase()
{
    setFolders({}, QFileInfo(m_file.path()).path());
    m_samples = {{u"large-later"_s, {{}, switchOf(Large, QN, u"4111"_s, u"29"_s), {}}},
        {u"large-older"_s, {{}, switchOf(Large, Z1, u"2711"_s, u"25"_s), {}}},
        {u"small-later"_s, {{}, switchOf(Small, QN, u"4321"_s, u"29"_s), {}}},
        {u"small-older"_s, {{}, switchOf(Small, Z1, u"2111"_s, u"25"_s), {}}}};
    for (auto sample = m_samples.begin(); sample != m_samples.end(); ++sample) {
        QFile capture(testData(u"logs/"_s + sample.key() + u".log"_s));
        QVERIFY(capture.open(QIODevice::ReadOnly));
        m_file.write(capture.readAll());
        QStringList warnings;
        LoadProgress progress;
        CleanLogFile(m_file.path(), progress);
        CommentLogFile(m_file.path(), sample->system, sample->sections, warnings, progress);
        sample->content = m_file.content();
    }
}

void TestValidation::sections_data()
{
    QTest::addColumn<QString>("sample");
    QTest::addColumn<QByteArray>("part"); // of the marked file, each time it occurs
    QTest::addColumn<QByteArray>("by");
    QTest::addColumn<QString>("expected");

    // Replacing "LD" by itself changes nothing, so these rows show that each sample passes without
    // flags or warnings.
    for (const auto &sample : {u"large-later"_s, u"large-older"_s, u"small-later"_s, u"small-older"_s})
        QTest::addRow("%s", qPrintable(sample)) << sample << QByteArray("LD") << QByteArray("LD") << QString();

    const auto fails = [](const char *name, const QString &sample, const QByteArray &part, const QByteArray &by,
                           const QString &missing) {
        QTest::newRow(name) << sample << part << by << u"202 Validation: "_s + missing + u" not found"_s;
    };
    fails("marker", u"large-older"_s, "##DONGLES***", "##x***", u"***LOGEXTRACT##DONGLES***"_s);
    fails("word", u"small-older"_s, "TTAD", "", u"TTAD in ***LOGEXTRACT##DATE*** section"_s);
    // The word is still in the file, but a marker line now stands in front of it. A search that
    // ran past the end of its section would find it and miss the failure.
    fails("word in the next section only", u"small-older"_s, "\r\nISSUE", "\r\n***LOGEXTRACT##x***\r\nISSUE",
        u"ISSUE in ***LOGEXTRACT##ISS*** section"_s);
    // Only the line break in front of the word is taken away. The word is still in the section,
    // but it no longer counts once it shares a line with the one before it.
    fails("two words on one line", u"small-older"_s, "\r\nRELEASE", " RELEASE",
        u"RELEASE in ***LOGEXTRACT##ISS*** section"_s);
    fails("no TID marker", u"small-older"_s, "##TID***", "##x***", u"Site ID in ***LOGEXTRACT##TID*** section"_s);
    fails("auxiliary ID", u"small-older"_s, "AUX ID", "", u"AuxID in ***LOGEXTRACT##TID*** section"_s);
    fails("flash", u"small-older"_s, "Primary", "", u"Primary in ***LOGEXTRACT##CINV** section"_s);
    // The message ends in "STAT PER " without the number, so it does not tell which of the lines
    // is gone.
    fails("one of sixteen", u"large-older"_s, "STAT PER 7", "", u"STAT PER  in ***LOGEXTRACT##PERS*** section"_s);
    fails("command", u"large-later"_s, "VOLA", "", u"VOLA command in ***LOGEXTRACT##CNT*** section"_s);
    fails("telephone type", u"large-later"_s, "5612", "", u"LTN 5612 in ***LOGEXTRACT##561X*** section"_s);

    // Either "AUX ID" or "S/W ID" satisfies the check that fails in the auxiliary ID row above.
    QTest::newRow("other auxiliary ID") << u"small-older"_s << QByteArray("AUX ID") << QByteArray("S/W ID")
                                        << QString();
    QTest::newRow("network cards out of order")
        << u"large-older"_s << QByteArray("XNET") << QByteArray("NPR327") << QString();
    // This row and the next remove only the word at the line start. They set a flag and give
    // neither a failure nor a warning.
    QTest::newRow("no processor line") << u"small-older"_s << QByteArray("\r\nCPU") << QByteArray("\r\n") << u"cinv"_s;
    QTest::newRow("no row of sets") << u"small-older"_s << QByteArray("\r\nSETS") << QByteArray("\r\n") << u"sets"_s;
}

void TestValidation::sections()
{
    QFETCH(QString, sample);
    QFETCH(QByteArray, part);
    QFETCH(QByteArray, by);
    QByteArray content = m_samples[sample].content;
    // Stops a row whose part is no longer in the sample, which would otherwise test the unchanged
    // file.
    QVERIFY(content.contains(part));
    m_file.write(content.replace(part, by));
    QTEST(outcome(sample), "expected");
}

// The rows stand on both sides of the size up to which a section counts as missing. With 2000
// bytes CEQU gives a flag and a warning; with 2001 it is checked like a full section and fails for
// want of OVLY. For XPE the step is from 400 to 401, and there the larger section passes without a
// word being looked for.
void TestValidation::emptySections_data()
{
    QTest::addColumn<QString>("sample");
    QTest::addColumn<QByteArray>("section");
    QTest::addColumn<int>("size"); // from its marker to the end of the file
    QTest::addColumn<QString>("expected");
    QTest::newRow("CEQU") << u"small-older"_s << QByteArray("CEQU") << 2000
                          << u"cequ WARNING: ***LOGEXTRACT##CEQU*** section not found"_s;
    QTest::newRow("CEQU, one byte more") << u"small-older"_s << QByteArray("CEQU") << 2001
                                         << u"202 Validation: OVLY in ***LOGEXTRACT##CEQU*** section not found"_s;
    QTest::newRow("SUP") << u"large-later"_s << QByteArray("SUP") << 400
                         << u"sup supOrXpe WARNING: ***LOGEXTRACT##SUP** section not found (LD97)"_s;
    QTest::newRow("XPE") << u"large-older"_s << QByteArray("XPE") << 400
                         << u"xpe supOrXpe WARNING: ***LOGEXTRACT##XPE** section not found (LD97)"_s;
    QTest::newRow("XPE, one byte more") << u"large-older"_s << QByteArray("XPE") << 401 << QString();
}

void TestValidation::emptySections()
{
    QFETCH(QString, sample);
    QFETCH(QByteArray, section);
    QFETCH(int, size);
    const QByteArray marker = "***LOGEXTRACT##" + section + "***\r\n";
    QByteArray content = m_samples[sample].content;
    QVERIFY(content.contains(marker));
    // The marker is moved to the end and followed by filler only, so the size of the section is
    // exact. The lines it used to head stay in the file and now belong to the section before them.
    m_file.write(content.replace(marker, "") + marker + QByteArray(size, 'x'));
    QTEST(outcome(sample), "expected");
}

// A licence row is right when total less LEFT equals USED: 120 - 20 = 100 holds, 1500 - 1200 = 300
// is not 301. A count row is right when the first number is the sum of the other two: 5 + 26 = 31
// holds, 5 + 25 = 30 does not.
void TestValidation::checksums_data()
{
    QTest::addColumn<QByteArray>("licences");
    QTest::addColumn<QByteArray>("counts");
    QTest::addColumn<QStringList>("names"); // of the wrong sums

    const QByteArray right = "ACD AGENTS      120    LEFT 20     USED 100\r\n";
    const QByteArray wrong = "TNS             1500   LEFT 1200   USED 301\r\n";
    const QByteArray balanced = "ACD  00  CNT  0031  0005  0026\r\n";
    const QByteArray unbalanced = "SETS 00  CNT  0031  0005  0025\r\n";
    const QStringList tns{u"TNS"_s};
    const QStringList cnt{u"CNT"_s};

    QTest::newRow("right") << right << balanced << QStringList();
    // The test goes on after a wrong row and after a right one, and the warnings come in the order
    // of the rows.
    QTest::newRow("all licences are tested") << right + wrong + right + "ACD AGENTS      120    LEFT 20     USED 10\r\n"
                                             << balanced << QStringList{u"TNS"_s, u"ACD AGENTS"_s};
    // 16 - 10 is 6 and not 2, yet MUS CON gives no warning; the wrong TNS row behind it does, so
    // the row is skipped and does not end the list.
    QTest::newRow("music") << "MUS CON         16     LEFT 10     USED 2\r\n" + wrong << balanced << tns;
    // In this row and the next the first line is wrong as well, but it ends the list untested, and
    // the TNS row behind it is not reached.
    QTest::newRow("a short line ends the licences")
        << "TNS 1500  LEFT 1200  USED 301\r\n" + wrong << balanced << QStringList();
    QTest::newRow("so does a name of three words")
        << "OWN SIP LINES   16     LEFT 10     USED 2\r\n" + wrong << balanced << QStringList();
    QTest::newRow("only the first counts are tested") << right << balanced + unbalanced << QStringList();
    QTest::newRow("and warned of once") << right << unbalanced + unbalanced << cnt;
    QTest::newRow("a total that is too small") << right << "ACD  00  CNT  0030  0005  0026\r\n"_ba << cnt;
    // A row with 0000 and no further numbers does not use up the one test of the counts, so the
    // next row is tested and warned of.
    QTest::newRow("a zero alone is passed over") << right << "ACD  00  CNT  0000\r\n" + unbalanced << cnt;
    QTest::newRow("no counts") << right << QByteArray("NACT 00\r\n") + unbalanced << QStringList();
}

void TestValidation::checksums()
{
    QFETCH(QByteArray, licences);
    QFETCH(QByteArray, counts);
    QFETCH(QStringList, names);
    // The empty line behind the licences and the marker behind the counts close the two sections.
    m_file.write("***LOGEXTRACT##SLT***\r\nREQ: SLT\r\n" + licences
        + "\r\n***LOGEXTRACT##CNT***\r\nFEAT CUST  TOTAL\r\n" + counts + "***LOGEXTRACT##\r\n~~~\r\n");
    QStringList warnings;
    ValidateLogChecksums(m_file.path(), warnings);
    for (auto &name : names)
        name = u"WARNING: Invalid Checksum : "_s + name + u" Checksum"_s;
    QCOMPARE(warnings, names);
}

// With only the count section in the file, the absent licence section is a failure and not a
// warning.
void TestValidation::missingChecksumSections()
{
    m_file.write("***LOGEXTRACT##CNT***\r\nFEAT CUST\r\n");
    QStringList warnings;
    QCOMPARE(failureOf([&] { ValidateLogChecksums(m_file.path(), warnings); }),
        u"205 ***LOGEXTRACT##SLT*** not found - unable to validate checksum"_s);
}

QTEST_GUILESS_MAIN(TestValidation)
#include "testvalidation.moc"
