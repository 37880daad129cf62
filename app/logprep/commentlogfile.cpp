/*
 * Decides where the sections of a cleaned LOG file begin and writes the file anew with marker
 * lines at those places. Tables list the prints by kind of switch with the commands that lead to
 * them; Marking turns the rows into searches, runs them in one reading and gathers the markers in
 * memory. CommentLogFile then goes through the rows in order, and what one row finds missing
 * decides how later ones are treated. The file is written only after the last row has passed, and
 * the flags for the readers are set after that.
 */
#include "app/logprep/commentlogfile.h"

#include "app/common/logfile.h"
#include "app/common/state/codes.h"
#include "app/common/words.h"
#include "app/logprep/commandsearch.h"
#include "app/logprep/replacement.h"

#include <climits>
#include <map>

using namespace Qt::StringLiterals;

namespace {

/// Kinds of switches, each with prints of its own.
enum Kind { SmallSwitch = 1, LargeZ1 = 2, LargeQN = 4, EverySwitch = SmallSwitch | LargeZ1 | LargeQN };

/// Optional prints on which others depend.
enum Optional { None = 0, Elnk = 1, MispPorts = 2, GeoRed = 4 };

// The search for a row asks for the overlay as often as `load` says and then for the commands,
// each on a later line. The row for DTR looks for LD|20, another LD|20 and then TYPE|DTR.
struct Print {
    const char *section;
    const char *overlay;
    int load; // which load of the overlay, counted from the start of the file
    const char *commands; // that follow it
    int kinds;
    // When one of these is missing, a print that was not found is passed over without other form,
    // failure or empty section. One that is found gets its marker all the same, to end the section
    // before it.
    int needs; // searched only when none of these is missing
    const char *failure = nullptr; // none: the load goes on without the print
    // Joins what is missing for all rows that follow; a bit once set is not cleared when a later
    // print turns up.
    int alsoMissing = None; // with this print
    bool emptySection = false; // at the end of the file, in place of the print
};

// The place of a row is also the number of its search. A row that can set a missing bit must stand
// before the rows that need it. The same load can mean different sections: the third LD 32 is IDC3
// for SmallSwitch, IDCLOOP for LargeQN and PERS for LargeZ1.
constexpr Print prints[] = {
    {"ELNK", "LD|117", 1, "ELNK", EverySwitch, None, nullptr, Elnk | MispPorts | GeoRed},
    {"MISPPORTS", "LD|27", 1, "", SmallSwitch | LargeZ1, None, nullptr, MispPorts},
    {"MISPPORTS", "LD|27", 1, "", LargeQN, None, nullptr, MispPorts | GeoRed},
    {"DATE", "LD|2", 1, "", EverySwitch, None, "LD 2 missing"},
    {"ISS", "LD|22", 1, "REQ|ISS", EverySwitch, None, "LD 22 ; REQ ISS missing"},
    {"TID", "LD|22", 1, "REQ|TID", EverySwitch, None, "LD 22 ; REQ TID missing"},
    {"SLT", "LD|22", 1, "REQ|SLT", EverySwitch, None, "LD 22 ; REQ SLT missing"},
    {"PKG", "LD|22", 1, "TYPE|PKG", EverySwitch, None, "LD 22 ; TYPE PRT missing"},
    {"CFN", "LD|22", 1, "TYPE|CFN", EverySwitch, None, "LD 22 ; TYPE CFN missing"},
    {"CEQU", "LD|22", 1, "TYPE|CFN CEQU", EverySwitch, None, nullptr, None, true},
    {"CINV", "LD|22", 1, "TYPE|CINV", EverySwitch, None, "LD 22 ; TYPE CINV missing"},
    {"SUP", "LD|97", 1, "TYPE|SUPL", EverySwitch, None, nullptr, None, true},
    {"XPE", "LD|97", 1, "TYPE|XPE", LargeZ1 | SmallSwitch, None, nullptr, None, true},

    {"IDC1", "LD|32", 1, "", EverySwitch, None, "LD 32 missing"},
    {"IDC2", "LD|32", 2, "", LargeQN | SmallSwitch, None, "LD 32 (x2) missing"},
    {"IDCLOOP", "LD|32", 3, "", LargeQN, MispPorts, "LD 32 (x3) : Overlay not found"},
    {"IDCMGC", "LD|32", 4, "", LargeQN, MispPorts, nullptr, GeoRed},
    {"IDC3", "LD|32", 3, "", SmallSwitch, None, "LD 32 (x3) missing"},
    {"CAB", "LD|32", 4, "", SmallSwitch, None, "LD 32 (x4) missing"},
    {"IDCLOOP", "LD|32", 5, "", SmallSwitch, MispPorts, "LD 32 (x5) : Overlay not found"},
    {"IDCS", "LD|32", 2, "", LargeZ1, None, "LD 32 (x2) missing"},
    {"PERS", "LD|32", 3, "", LargeZ1, None, "LD 32 (x3) missing"},
    {"IDCLOOP", "LD|32", 4, "", LargeZ1, None, "LD 32 (x4) missing"},

    {"SIGSERVER", "LD|117", 1, "STAT|SS", EverySwitch, None, "LD 117 ; STAT SS missing"},
    {"INVPRTCARDS", "LD|117", 1, "PRT|CARDS", EverySwitch, None},
    {"CNT", "LD|81", 1, "REQ|CNT", EverySwitch, None, "LD 81 ; REQ CNT missing"},
    {"LUC", "LD|20", 1, "REQ|LUC", SmallSwitch | LargeQN, None, "LD 20 ; REQ LUC missing"},
    {"LUVU500", "LD|20", 1, "TYPE|500", EverySwitch, None, "LD 20 ; TYPE 500 missing"},
    {"LUVU2000", "LD|20", 1, "TYPE|2000", EverySwitch, None, "LD 20 ; TYPE 2000 missing"},
    {"ATT", "LD|20", 1, "TYPE|ATT", EverySwitch, None, "LD 20 ; TYPE ATT missing"},
    {"4170", "LD|20", 1, "TYPE|4170", EverySwitch, None, "LD 20 ; TYPE 4170 missing"},
    {"5170", "LD|20", 1, "TYPE|5170", EverySwitch, None, "LD 20 ; TYPE 5170 missing"},
    {"PWR", "LD|20", 1, "TYPE|PWR", EverySwitch, None, "LD 20 ; TYPE PWR missing"},
    {"LINKS", "LD|135", 1, "STAT|IPL", LargeQN, MispPorts, "LD 135 ; STAT IPL missing"},
    {"GEORED", "LD|135", 1, "STAT|GR", LargeQN, MispPorts | GeoRed, "LD 135 ; STAT GR missing"},
    {"GEORED", "LD|135", 1, "STAT|GR", LargeZ1, MispPorts, nullptr, GeoRed},
    {"CDR", "LD|42", 1, "", EverySwitch, MispPorts, nullptr, None, true},
    {"STATDCHI", "LD|96", 1, "", EverySwitch, MispPorts, "LD 96 ; Print for DCHI missing"},

    {"DTR", "LD|20", 2, "TYPE|DTR", EverySwitch, MispPorts, "LD 20 ; TYPE DTR missing"},
    {"RANCON", "LD|20", 3, "TYPE|RAN", LargeQN, MispPorts, "LD 20 ; TYPE RAN missing"},
    {"MUSCON", "LD|20", 4, "TYPE|MUS", LargeQN, MispPorts, "LD 20 ; TYPE MUS missing"},
    {"DSP", "LD|20", 5, "TYPE|VGW", LargeQN, MispPorts, "LD 20 ; TYPE VGW missing"},
    {"ACDN", "LD|20", 6, "TYPE|DNB", LargeQN, MispPorts, "LD 20 ; TYPE DNB missing"},
    {"K561X", "LD|20", 7, "REQ|LTN", LargeQN, MispPorts | GeoRed, "LD 20 ; TYPE LTN missing"},
    {"VDECT", "LD|20", 8, "TYPE|DCS", LargeQN, MispPorts | GeoRed, "LD 20 ; TYPE DCS missing"},
    {"DECT", "LD|20", 9, "TYPE|500", LargeQN, MispPorts | GeoRed, "LD 20 ; TYPE DECT 500 missing"},

    {"MSDL", "LD|48", 1, "", LargeZ1, None, "LD 48 / MISP : Overlay not found"},
    {"MSDL", "LD|48", 1, "", SmallSwitch | LargeQN, MispPorts, "LD 48 / MISP : Overlay not found"},
    {"TMDI", "LD|48", 2, "", LargeQN, GeoRed, "LD 48 / TMDI: Overlay not found"},
    {"FIJI", "LD|39", 1, "", LargeZ1, None, "LD 39 : Overlay not found"},
    {"DONGLES", "LD|143", 1, "", LargeZ1 | LargeQN, Elnk, "LD 143 missing"},
    {"SURV", "LD|117", 1, "PRT|SURV", SmallSwitch, MispPorts, "LD 117 ; Print for SURVIVABILITY missing"},
    {"LST", "LD|83", 1, "REQ|LST", EverySwitch, None, "LD 83 ; REQ LST or REQ END missing"},
    {"END", "LD|83", 1, "REQ|END", EverySwitch, None, "LD 83 ; REQ LST ; REQ END missing"},
};

/// How some prints also look. With a text it is the first of the next lines with this text that begins the section.
struct OtherForm {
    const char *section;
    const char *commands;
    // When empty, the marker goes in front of the line with the last command itself.
    const char *text;
    // The limit for the lines read behind the last command; 0 goes with an empty text, INT_MAX
    // reads to the end of the file.
    int lines;
};

constexpr OtherForm otherForms[] = {
    {"CEQU", "LD|22 TYPE|CFN", "MPED", INT_MAX},
    {"SIGSERVER", "LD|117 STAT", "SS", 5},
    {"LINKS", "LD|135", "OVL014", 3},
    {"TMDI", "LD|48", "STAT TMDI", INT_MAX}, // the load for the MSDL cards was refused
    {"SURV", "LD|117 PRT SURV", "", 0},
    {"LST", "LD|83 REQ|END", "", 0},
};

// This is the number of rows for LargeQN and has to follow the table. The other two kinds have 34
// rows each, so their last step is 34 of 42.
constexpr int ProgressSteps = 42; // sections of a switch that has all

QStringList words(const char *text)
{
    return QString::fromLatin1(text).split(u' ', Qt::SkipEmptyParts);
}

/// A cleaned file and the markers that it is to get.
class Marking {
public:
    explicit Marking(const QString &path);

    bool mark(size_t print);
    bool markOtherForm(QByteArrayView section);
    void markEnd(const char *section);
    void write() const;
    QStringList refusedOverlays() const { return m_search.refusedOverlays(); }

private:
    bool markText(const OtherForm &form, qint64 from);

    const QString m_path;
    CommandSearch m_search;
    // A position can occur more than once, as when several empty sections stand at the end of the
    // file.
    std::multimap<qint64, QByteArray> m_markers; // by the position of the line that they stand in front of
};

QByteArray markerLine(const char *section)
{
    return sectionMarker(QString::fromLatin1(section)).toLatin1();
}

Marking::Marking(const QString &path)
    : m_path(path)
{
    // Searches are numbered in the order of adding: the prints first, under their own index, then
    // the other forms from std::size(prints) on. For CAB the list is LD|32 four times with no
    // command behind it.
    for (const auto &print : prints)
        m_search.add(QStringList(print.load, QString::fromLatin1(print.overlay)) + words(print.commands));
    for (const auto &form : otherForms)
        m_search.add(words(form.commands));
    m_search.run(path);
}

bool Marking::mark(size_t print)
{
    const auto line = m_search.found(print);
    if (line)
        m_markers.emplace(line.begin, markerLine(prints[print].section));
    return bool(line);
}

bool Marking::markOtherForm(QByteArrayView section)
{
    for (size_t number = 0; number < std::size(otherForms); ++number) {
        const auto &form = otherForms[number];
        const auto line = m_search.found(std::size(prints) + number);
        if (section != form.section || !line)
            continue;
        // The first row of this section whose commands were found decides, even when its text does
        // not turn up.
        if (form.lines > 0)
            return markText(form, line.next);
        m_markers.emplace(line.begin, markerLine(form.section));
        return true;
    }
    return false;
}

/// The markers noted so far count as lines of the file.
bool Marking::markText(const OtherForm &form, qint64 from)
{
    LineReader reader(m_path);
    reader.seek(from);
    // From here the markers and the lines of the file are gone through side by side, in order of
    // position.
    auto marker = m_markers.lower_bound(from);
    for (int count = 0; count < form.lines && !reader.atEnd(); ++count) {
        const qint64 position = reader.nextPosition();
        const bool atMarker = marker != m_markers.end() && marker->first == position;
        // A marker is taken without reading the line behind it, so the position stays the same for
        // the next round. With two markers at one position, the line itself is the third to be
        // counted.
        const QByteArrayView line = atMarker ? QByteArrayView(marker->second) : reader.readBytes();
        if (line.contains(form.text)) {
            // The hint puts the new marker in front of a marker that has the text. When the line
            // itself has it, the markers at this position are already passed, and the new one goes
            // behind them, next to the line.
            m_markers.emplace_hint(marker, position, markerLine(form.section));
            return true;
        }
        if (atMarker)
            ++marker;
    }
    return false;
}

/// An empty section at the end of the file.
void Marking::markEnd(const char *section)
{
    // Sections noted here follow one another with no line between them, and write sets SectionMark
    // behind them, in front of the last line.
    m_markers.emplace(m_search.lastLine().begin, markerLine(section));
}

void Marking::write() const
{
    QFile file(m_path);
    if (!file.open(QIODevice::ReadOnly | QIODevice::Unbuffered))
        throw Error::ofFile(Error::FileNotFound, m_path, file.errorString());
    Replacement marked(u"COM"_s);
    for (const auto &[position, marker] : m_markers) {
        // Positions count from 1, so position - 1 is the number of bytes in front of the line; a
        // marker at 1 has nothing to copy before it. The map yields positions in rising order,
        // which lets the file be copied piece by piece.
        marked.copy(file, position - 1);
        marked.writeLine({marker.data(), static_cast<size_t>(marker.size())});
    }
    marked.copy(file, m_search.lastLine().begin - 1);
    marked.writeLine(SectionMark.toLatin1().toStdString());
    marked.copy(file, file.size());
    marked.takePlaceOf(m_path);
}

QString refusalText(const QString &overlay)
{
    return u"The system refused %1 - Its data is missing\r"
           "    Please, extract the file again as the only user, with access to this overlay"_s.arg(overlay);
}

/// An extraction begins with LD 117 and LD 27. What a load leaves out without them.
QString dataOfFirstPrints(Kind kind)
{
    if (kind == SmallSwitch)
        return u"MISP cards, D-channel boards, SDI ports, survivability"_s;
    if (kind == LargeZ1)
        return u"MISP, DTR and SDI ports"_s;
    return u"gateway controllers and daughterboards, MISP and TMDI cards, D-channel boards, ports of the gateways, "
           "redundant call server"_s;
}

QString failureText(const Print &print, const QStringList &refusedOverlays)
{
    // Needs a print with a failure text, which markPrint checks first. The refusals are added
    // below because a refused overlay may be the reason that the print is missing.
    QString text = QString::fromLatin1(print.failure) + u": unable to comment LOG file"_s;
    if (QByteArrayView(print.section) == "SIGSERVER")
        text +=
            u"\r\rNote that LOG file extracted with Zarvello 6.2 or older\rare no longer supported on this release"_s;
    for (const QString &overlay : refusedOverlays)
        text += u"\r\r"_s + refusalText(overlay);
    return text;
}

Kind kindOf(const SiteIdentity &system)
{
    // The size decides first, so the model counts only for a switch that is not small; any model
    // but QN then falls to LargeZ1.
    if (system.glbSysSize == Small)
        return SmallSwitch;
    return system.glbSysModel == QN ? LargeQN : LargeZ1;
}

/// What the marking finds out about a file.
struct Findings {
    QStringList refusedOverlays;
    int missing = None;
    bool isCequInCfn = false;
};

void markPrint(size_t number, Marking &marking, Findings &findings)
{
    const auto &print = prints[number];
    // Nobody reads a print without those it needs, but the one before it ends there.
    if (marking.mark(number) || (print.needs & findings.missing))
        return;
    if (marking.markOtherForm(print.section)) {
        findings.isCequInCfn |= QByteArrayView(print.section) == "CEQU";
        // Two loads of LD 48 with no command between them count as one, so the second load that
        // TMDI asks for is not found. As the later load was granted, the search has not listed the
        // refusal, and it is added here.
        if (QByteArrayView(print.section) == "TMDI")
            findings.refusedOverlays.append(u"LD 48"_s);
        return;
    }

    // This leaves before Marking::write is reached, so no marker gets into the file.
    if (print.failure)
        throw Error::own(201, failureText(print, findings.refusedOverlays));
    // The empty section gives the readers a marker to find, although the print itself is not
    // there.
    if (print.emptySection)
        marking.markEnd(print.section);
    findings.missing |= print.alsoMissing;
}

void warnOfGaps(const Findings &findings, Kind kind, QStringList &warnings)
{
    for (const QString &overlay : findings.refusedOverlays)
        if (overlay != u"LD 42") // the reader of its ports warns itself
            warnAbout(warnings, refusalText(overlay));
    if (findings.missing & MispPorts)
        warnAbout(warnings,
            u"The LOG file begins too late, its first lines are damaged, or an old Zarvello has made it\r"
            "    Missing from report and order: %1"_s.arg(dataOfFirstPrints(kind)));
}

}

void CommentLogFile(const QString &logFile, const SiteIdentity &system, SiteSections &sections, QStringList &warnings,
    LoadProgress &progress)
{
    underNumber(201, [&] {
        const Kind kind = kindOf(system);
        Marking marking(logFile);
        Findings findings{.refusedOverlays = marking.refusedOverlays()};
        int step = 0;
        for (size_t number = 0; number < std::size(prints); ++number) {
            // Kinds are bits: a row for SmallSwitch | LargeZ1 has 3, which shares a bit with
            // LargeZ1 (2) but none with LargeQN (4). Rows passed over do not count as steps.
            if (!(prints[number].kinds & kind))
                continue;
            progress.bar(step++, ProgressSteps);
            markPrint(number, marking, findings);
        }
        marking.write();
        progress.bar(step, ProgressSteps);

        warnOfGaps(findings, kind, warnings);
        // A true from before stays here, while the three flags below are set anew for this file.
        sections.glbCequInCfn |= findings.isCequInCfn;
        sections.glbElnkMissing = findings.missing & Elnk;
        sections.glbMispPortsMissing = findings.missing & MispPorts;
        sections.glbGeoRedMissing = findings.missing & GeoRed;
        // Comes after write, since the file has its markers only from then on.
        noteSections(logFile);
    });
}
