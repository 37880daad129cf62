/*
 * Checks where CommentLogFile puts its marker lines in a capture, and which flags, warnings or
 * failures come of prints that are absent or refused. One short notation serves as input and
 * expectation: a text is written to the fixture file without its markers, and after a successful
 * call the file must equal the same text with them. The data functions derive most rows from three
 * full captures by swapping one part for another. Each case rewrites the one file that the test
 * object holds, so no content carries over.
 */
#include "app/common/state/codes.h"
#include "app/logprep/commentlogfile.h"
#include "platform/files/files.h"
#include "tests/support/failureof.h"
#include "tests/support/fixturefile.h"

#include <QFileInfo>
#include <QRegularExpression>
#include <QTest>

using namespace Qt::StringLiterals;

namespace {

// Captures of command lines only, with the markers that they get: "/" ends a line, "[ISS]" is a marker line.

const QString start = u"LD 117/[ELNK]STAT ELNK/[MISPPORTS]LD 27/[DATE]LD 2/LD 22/[ISS]REQ: ISS/[TID]REQ TID/"
                      "[SLT]REQ SLT/[PKG]TYPE PKG/[CFN]TYPE CFN/[CEQU]CEQU/[CINV]TYPE CINV/LD 97/[SUP]TYPE SUPL/"_s;
const QString units = u"[LUVU500]TYPE 500/[LUVU2000]TYPE 2000/[ATT]TYPE ATT/[4170]TYPE 4170/[5170]TYPE 5170/"
                      "[PWR]TYPE PWR/"_s;
const QString later = u"[CDR]LD 42/[STATDCHI]LD 96/LD 20/[DTR]TYPE DTR/"_s;
const QString end = u"LD 83/[LST]REQ LST/[END]REQ END/"_s;
// Kept apart from the captures, so that a row can add markers at the end or cut the end off and
// still close with the nameless marker.
const QString lastLines = u"[]~~~ Last line ~~~/"_s;

// The captures are joined from the constants above, so those must stay defined first: objects of
// one source file are initialised in the order of their definitions.
const QString smallSwitch = start
    + u"[XPE]TYPE XPE/[IDC1]>LD 32/[IDC2]>LD 32/[IDC3]>LD 32/[CAB]>LD 32/[IDCLOOP]>LD 32/LD 117/[SIGSERVER]STAT SS/"
      "[SURV]PRT SURV/LD 81/[CNT]REQ CNT/LD 20/[LUC]REQ LUC/"_s
    + units + later + u"[MSDL]LD 48/"_s + end;

const QString largeZ1 = start
    + u"[XPE]TYPE XPE/[IDC1]LD 32/[IDCS]LD 32/[PERS]LD 32/[IDCLOOP]LD 32/LD 117/[SIGSERVER]STAT SS/"
      "[INVPRTCARDS]INV PRT CARDS/LD 81/[CNT]REQ CNT/LD 20/"_s
    + units + later + u"LD 135/[GEORED]STAT GR/[MSDL]LD 48/[FIJI]LD 39/[DONGLES]LD 143/"_s + end;

const QString largeQN = start
    + u"[IDC1]LD 32/[IDC2]LD 32/[IDCLOOP]LD 32/[IDCMGC]LD 32/LD 117/[SIGSERVER]STAT SS/LD 81/[CNT]REQ CNT/"
      "LD 20/[LUC]REQ LUC/"_s
    + units + u"LD 135/[LINKS]STAT IPL/[GEORED]STAT GR/"_s + later
    + u"LD 20/[RANCON]TYPE RAN/LD 20/[MUSCON]TYPE MUS/LD 20/[DSP]TYPE VGW/LD 20/[ACDN]TYPE DNB/LD 20/[K561X]REQ LTN/"
      "LD 20/[VDECT]TYPE DCS/LD 20/[DECT]TYPE 500/[MSDL]LD 48/[TMDI]LD 48/[DONGLES]LD 143/"_s
    + end;

// Turns the notation into the bytes of a file: "[ISS]REQ: ISS/" becomes the lines
// "***LOGEXTRACT##ISS***" and "REQ: ISS", each ended by CR LF. Slashes are replaced last because
// the two marker steps write slashes of their own. A fixture can therefore hold no literal slash.
QByteArray lines(QString text)
{
    // The pattern needs at least one character between the brackets, which leaves "[]" to the
    // second step, where it becomes the bare prefix.
    static const QRegularExpression name(u"\\[(\\w+)\\]"_s);
    return text.replace(name, u"***LOGEXTRACT##\\1***/"_s)
        .replace(u"[]"_s, u"***LOGEXTRACT##/"_s)
        .replace(u"/"_s, u"\r\n"_s)
        .toLatin1();
}

QByteArray withoutMarkers(QString text)
{
    // Unlike the pattern in lines(), this one also matches the empty "[]", so the closing marker
    // does not reach the input either.
    static const QRegularExpression marker(u"\\[\\w*\\]"_s);
    return lines(text.remove(marker));
}

/// A changed copy; the part to change must be there.
QString with(QString text, const QString &part, const QString &by)
{
    // Without this stop, a part that no longer fits the fixture would leave the text as it was and
    // the row would silently test the plain capture. All occurrences are replaced, so a part must
    // be long enough to be unique where one place is meant.
    if (!text.contains(part))
        qFatal("The fixture has no %s", qPrintable(part));
    return text.replace(part, by);
}

SiteIdentity switchOf(eSystemSize size, eSystemModel model)
{
    SiteIdentity system;
    system.glbSysSize = size;
    system.glbSysModel = model;
    return system;
}

const SiteIdentity smallZ1Site = switchOf(Small, Z1);
const SiteIdentity largeZ1Site = switchOf(Large, Z1);
const SiteIdentity largeQNSite = switchOf(Large, QN);

}

Q_DECLARE_METATYPE(SiteIdentity)

class TestMarking : public QObject {
    Q_OBJECT

private:
    const FixtureFile m_file{{}};

private Q_SLOTS:
    // Qt Test runs this slot ahead of the test functions, so the folders are set before the first
    // call of CommentLogFile.
    void initTestCase() { setFolders({}, QFileInfo(m_file.path()).path()); }
    void marked_data();
    void marked();
    void refusedOverlays_data();
    void refusedOverlays();
    void missingPrint_data();
    void missingPrint();
    void missingForRefusal();
};

void TestMarking::marked_data()
{
    QTest::addColumn<SiteIdentity>("system");
    QTest::addColumn<QString>("text");
    QTest::addColumn<QString>("flags"); // of what is missing; with "misp" a warning, too

    QTest::newRow("small") << smallZ1Site << smallSwitch + lastLines << QString();
    QTest::newRow("large Z1") << largeZ1Site << largeZ1 + lastLines << QString();
    QTest::newRow("large QN") << largeQNSite << largeQN + lastLines << QString();

    // The prints behind them keep their markers, so that the sections before them end there.
    QTest::newRow("no ELNK print") << largeZ1Site << with(largeZ1, u"[ELNK]STAT ELNK/"_s, {}) + lastLines
                                   << u"elnk misp geo"_s;
    QTest::newRow("no port prints") << smallZ1Site << with(smallSwitch, u"[MISPPORTS]LD 27/"_s, {}) + lastLines
                                    << u"misp"_s;
    // The same removal sets only misp on the small switch; on this one it sets geo as well.
    QTest::newRow("no port prints of gateways")
        << largeQNSite << with(largeQN, u"[MISPPORTS]LD 27/"_s, {}) + lastLines << u"misp geo"_s;
    // Port prints, the last LD 32, the three prints of "later" and LD 48 are all gone, yet only
    // the port prints leave a flag. The small switch is marked without the others.
    QTest::newRow("older capture without them")
        << smallZ1Site
        << with(with(with(with(smallSwitch, u"[MISPPORTS]LD 27/"_s, {}), u"[IDCLOOP]>LD 32/"_s, {}), later, {}),
               u"[MSDL]LD 48/"_s, {})
            + lastLines
        << u"misp"_s;
    QTest::newRow("no gateway print") << largeQNSite << with(largeQN, u"[IDCMGC]LD 32/"_s, {}) + lastLines << u"geo"_s;
    // With these prints gone, their markers are still expected, one behind the other at the end of
    // the capture and ahead of the nameless marker. No flag is set for them at this stage.
    QTest::newRow("empty sections") << largeZ1Site
                                    << with(with(largeZ1, u"LD 97/[SUP]TYPE SUPL/[XPE]TYPE XPE/"_s, {}),
                                           u"[CEQU]CEQU/"_s, {})
            + u"[CEQU][SUP][XPE]"_s + lastLines
                                    << QString();

    // Prints in their other forms
    QTest::newRow("common equipment inside CFN")
        << largeZ1Site << with(largeZ1, u"[CEQU]CEQU"_s, u"MTYP 8M/[CEQU]MPED 8D/MPED 8D"_s) + lastLines << u"cfn"_s;
    // Both markers end up in front of REQ END, which leaves the LST section empty without a flag
    // or a failure.
    QTest::newRow("no telephone list") << smallZ1Site
                                       << with(smallSwitch, u"[LST]REQ LST/[END]"_s, u"[LST][END]"_s) + lastLines
                                       << QString();
    // The command word and its answer stand on different lines, with up to four lines between
    // them. The marker goes in front of the answer, "SS" or "OVL014", not in front of STAT.
    QTest::newRow("split commands") << largeQNSite
                                    << with(with(largeQN, u"[SIGSERVER]STAT SS"_s, u"STAT/1/2/3/4/[SIGSERVER]SS"_s),
                                           u"[LINKS]STAT IPL"_s, u"STAT/2/[LINKS]OVL014"_s)
            + lastLines << QString();
    // Behind the lone STAT, the first line that contains "SS" is the marker line of ISS itself,
    // since that marker is in the text by then. SIGSERVER is therefore expected in front of that
    // marker and not between it and REQ: ISS.
    QTest::newRow("an earlier marker is the first line with the text")
        << largeZ1Site
        << with(with(largeZ1, u"[SIGSERVER]STAT SS/"_s, {}), u"LD 22/[ISS]"_s, u"LD 117/STAT/LD 22/[SIGSERVER][ISS]"_s)
            + lastLines
        << QString();

    // Loads of one overlay in a row
    const auto firstLoad = [](const char *name, const QString &by) {
        QTest::newRow(name) << smallZ1Site << with(smallSwitch, u"[IDC1]>LD 32/"_s, by) + lastLines << QString();
    };
    // Of three loads in a row only the last one counts as the first IDC load, because an IDC
    // command follows it. The markers IDC2 and later must not move up to the repeated loads.
    firstLoad("loaded again", u">LD 32/OVERLAY CONFLICT/./>LD 32/[IDC1].LD 32/.IDC 4/"_s);
    firstLoad("messages behind prompts", u">LD 32/REQ DENIED/>OVL000/.TIM000 10:00/[IDC1]>LD 32/.IDC /"_s);
    firstLoad("message in asterisks", u">LD 32/**********/**** OVERLAY CONFLICT ****/[IDC1]>LD 32/.IDC 4/"_s);
    // The asterisks come at the ">" prompt after a refusal, so this load does not count and the
    // next one is IDC1.
    firstLoad("nothing to leave", u">LD 32/OVL309/>*****/[IDC1]>LD 32/.IDC 4/"_s);
    // Here the asterisks come at the "." prompt, inside the overlay. The load before them does
    // count as IDC1, although no command was given in it, and the next one is IDC2.
    QTest::newRow("left without a question")
        << smallZ1Site << with(smallSwitch, u"[IDC2]>LD 32/"_s, u".*****/[IDC2]>LD 32/.IDC 4/"_s) + lastLines
        << QString();

    // Three lines with extra text behind the number are passed over. The fourth is accepted
    // despite its prompt, lower case, colons and blanks, so the plain LD 2 behind it gets no
    // marker.
    QTest::newRow("lines that only look like commands")
        << smallZ1Site
        << with(smallSwitch, u"[DATE]LD 2/"_s, u"LD 2 0/LD 27 x/LD 22 REQ ISS 1/[DATE] > ld: 2 : /LD 2/"_s) + lastLines
        << QString();
}

void TestMarking::marked()
{
    QFETCH(SiteIdentity, system);
    QFETCH(QString, text);
    QFETCH(QString, flags);
    m_file.write(withoutMarkers(text));

    SiteSections sections;
    QStringList warnings;
    LoadProgress progress;
    CommentLogFile(m_file.path(), system, sections, warnings, progress);
    QCOMPARE(m_file.content(), lines(text));
    // Missing port prints are the only cause of a warning in these rows, so the count follows from
    // the flag.
    QCOMPARE(warnings.size(), sections.glbMispPortsMissing ? 1 : 0);
    QCOMPARE(warnings.filter(u"Missing from report and order: "_s), warnings);

    QStringList set;
    // The names are collected in this fixed order, which the flags column must follow: "misp geo"
    // matches, "geo misp" would not.
    for (const auto &[flag, name] :
        {std::pair(sections.glbElnkMissing, u"elnk"_s), std::pair(sections.glbMispPortsMissing, u"misp"_s),
            std::pair(sections.glbGeoRedMissing, u"geo"_s), std::pair(sections.glbCequInCfn, u"cfn"_s)})
        if (flag)
            set.append(name);
    QCOMPARE(set.join(u' '), flags);
}

// Each row swaps one print of the large QN capture for a form with a refusal. The markers in the
// second column show where the sections start in spite of it.
void TestMarking::refusedOverlays_data()
{
    QTest::addColumn<QString>("print"); // of a large QN 6000
    QTest::addColumn<QString>("refused"); // the same print where the switch refused an overlay
    QTest::addColumn<QStringList>("overlays");
    const QString dongles = u"[DONGLES]LD 143/"_s;
    QTest::newRow("no right") << dongles << u"[DONGLES]>LD 143/OVL309/"_s << QStringList{u"LD 143"_s};
    // Two refusals of the same overlay give one warning, not two.
    QTest::newRow("refused again") << dongles << u"[DONGLES]>LD 143/OVL309/>LD 143/OVL429 OVERLAY CONFLICT/>/"_s
                                   << QStringList{u"LD 143"_s};
    // The marker skips the refused load and goes to the one that was granted, so there is nothing
    // to warn of.
    QTest::newRow("granted when sent again")
        << dongles << u">LD 143/OVL429 OVERLAY CONFLICT/>/[DONGLES]>LD 143/.PRT SDID/"_s << QStringList();
    QTest::newRow("not on the switch") << dongles << u"[DONGLES]>LD 143/OVL014/"_s << QStringList();
    // Commands follow each refused load, so both loads keep their places as IDC1 and IDC2, and LD
    // 32 is warned of once.
    QTest::newRow("commands all the same")
        << u"[IDC1]LD 32/[IDC2]LD 32/"_s << u"[IDC1]>LD 32/OVL309/>IDC 004/[IDC2]>LD 32/OVL309/>IDC 008/"_s
        << QStringList{u"LD 32"_s};
    QTest::newRow("told by the reader of the ports") << u"[CDR]LD 42/"_s << u"[CDR]>LD 42/OVL309/"_s << QStringList();
    // The line between the tildes is enough for a warning about LD 32, although every LD 32 in
    // this capture is plain.
    QTest::newRow("refused before the main section")
        << dongles << u"~~~~~~~~~Refused: LD 32~~~~~~~~~/[DONGLES]>LD 143/.PRT SDID/"_s << QStringList{u"LD 32"_s};
    // The second load serves both sections: MSDL starts in front of it and TMDI directly behind
    // it, at the STAT TMDI line. The earlier refusal still gives its warning.
    QTest::newRow("refused for MSDL, granted for TMDI")
        << u"[MSDL]LD 48/[TMDI]LD 48/"_s << u">LD 48/OVL309/[MSDL]>LD 48/[TMDI].STAT TMDI 008 1 01 FULL/"_s
        << QStringList{u"LD 48"_s};
}

void TestMarking::refusedOverlays()
{
    QFETCH(QString, print);
    QFETCH(QString, refused);
    QFETCH(QStringList, overlays);
    const QString text = with(largeQN, print, refused) + lastLines;
    m_file.write(withoutMarkers(text));
    SiteSections sections;
    QStringList warnings;
    LoadProgress progress;
    CommentLogFile(m_file.path(), largeQNSite, sections, warnings, progress);
    QCOMPARE(m_file.content(), lines(text));
    QCOMPARE(warnings.size(), overlays.size());
    // Looking at the first warning is enough because no row lists more than one overlay.
    for (const QString &overlay : overlays)
        QVERIFY(warnings.first().startsWith(u"WARNING: The system refused %1 - "_s.arg(overlay)));
}

void TestMarking::missingPrint_data()
{
    QTest::addColumn<QString>("print");
    QTest::addColumn<QString>("description");
    QTest::newRow("overlay") << u"[DATE]LD 2/"_s << u"LD 2 missing: unable to comment LOG file"_s;
    QTest::newRow("command") << u"[PKG]TYPE PKG/"_s << u"LD 22 ; TYPE PRT missing: unable to comment LOG file"_s;
    // The capture has four loads of LD 32. Removing the last one leaves three, and the message
    // names the number that is needed.
    QTest::newRow("one of several loads")
        << u"[IDCLOOP]LD 32/"_s << u"LD 32 (x4) missing: unable to comment LOG file"_s;
    QTest::newRow("cut off") << end << u"LD 83 ; REQ LST or REQ END missing: unable to comment LOG file"_s;
    QTest::newRow("older capture")
        << u"[SIGSERVER]STAT SS/"_s
        << u"LD 117 ; STAT SS missing: unable to comment LOG file\r\rNote that LOG file extracted with Zarvello 6.2 "
           "or older\rare no longer supported on this release"_s;
}

// A print that cannot be done without ends the marking with failure 201. The file must then be
// byte for byte as it was, with none of the markers found before the failure.
void TestMarking::missingPrint()
{
    QFETCH(QString, print);
    QFETCH(QString, description);
    const QByteArray capture = withoutMarkers(with(largeZ1, print, {}) + lastLines);
    m_file.write(capture);
    SiteSections sections;
    QStringList warnings;
    LoadProgress progress;
    QCOMPARE(failureOf([&] { CommentLogFile(m_file.path(), largeZ1Site, sections, warnings, progress); }),
        u"201 "_s + description);
    QCOMPARE(m_file.content(), capture);
}

/// Without the links of LD 135 a QN 6000 is taken for a Dravona, which has LD 39.
void TestMarking::missingForRefusal()
{
    // LD 135 is answered with OVL309 and LD 39 is taken out. The failure names LD 39, and the
    // refusal of LD 135 must follow it in the same message, because that is what the user can act
    // on.
    const QString capture = with(with(largeZ1, u"[GEORED]STAT GR/"_s, u"OVL309/"_s), u"[FIJI]LD 39/"_s, {});
    m_file.write(withoutMarkers(capture + lastLines));
    SiteSections sections;
    QStringList warnings;
    LoadProgress progress;
    const QString failure =
        failureOf([&] { CommentLogFile(m_file.path(), largeZ1Site, sections, warnings, progress); });
    QVERIFY(failure.startsWith(
        u"201 LD 39 : Overlay not found: unable to comment LOG file\r\rThe system refused LD 135 - "_s));
}

QTEST_GUILESS_MAIN(TestMarking)
#include "testmarking.moc"
