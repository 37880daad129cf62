/*
 * Turns the switch's print of its common equipment into a list of loops, and derives the loop
 * numbers that phantom loops stand for. Both readers find the start of the print and hand the log
 * to EquipmentPrint. There a type word sets the type and the listing, and the lines below are read
 * by that state until a line does not go on with the list. ResolvePhantomLoops works on the loops
 * kept in the site, so these must be filled first.
 */
#include "app/logread/loops/commonequipment.h"

#include "app/common/logfile.h"
#include "app/common/referencedata.h"
#include "app/common/state/codes.h"
#include "app/common/words.h"
#include "platform/text/text.h"

#include <algorithm>

using namespace Qt::StringLiterals;

namespace {

/// How the loops of a type are printed.
enum class Listing {
    // Also the state between lists, in which lines that begin with a number are passed over.
    None,
    Numbers, // behind the type and on the lines below it: "SUPL 004 008 N096"
    FirstNumber, // one on each line, with details: "PRI  020 24 ESF"
    FirstNumberAndCard, // the details end with the card in its media gateway: "PRI  020 24 ESF 004 0 02"
    Cards, // one on each line below the type, with its card: "032  004 0 04"
    Gateways, // the same with its gateway: "064  004 0"
};

struct LoopType {
    QLatin1StringView name;
    Listing listing = Listing::Numbers;
    QLatin1StringView gatewayColumn = {}; // a heading that has it announces the other listing
    Listing gatewayListing = Listing::None;
};

// The first word of a line must equal a name in full, so PRI and PRI2 stay apart and the order of
// the rows does not matter.
constexpr LoopType loopTypes[] = {
    {"XCT"_L1},
    {"TERM"_L1},
    {"TERD"_L1},
    {"TERQ"_L1},
    {"SUPL"_L1},
    {"SUPC"_L1},
    {"SUPF"_L1},
    {"CONF"_L1},
    {"REMO"_L1},
    {"REMQ"_L1},
    {"REMD"_L1},
    {"PR30"_L1},
    {"PCM"_L1},
    {"D2LI"_L1},
    {"TDS"_L1},
    {"JDMI"_L1},
    {"PRI2"_L1, Listing::Numbers, "MG_CARD"_L1, Listing::Cards},
    {"DTI2"_L1, Listing::Numbers, "MG_CARD"_L1, Listing::Cards},
    {"MISP"_L1, Listing::Numbers, "MG_CARD"_L1, Listing::Cards},
    {"DDCS"_L1, Listing::Numbers, "MG_CARD"_L1, Listing::Cards},
    {"MGTDS"_L1, Listing::Numbers, "IPMG "_L1, Listing::Gateways},
    {"MGCONF"_L1, Listing::Numbers, "IPMG "_L1, Listing::Gateways},
    {"TRK"_L1, Listing::FirstNumber, "MG_CARD"_L1, Listing::FirstNumberAndCard},
    {"PRI"_L1, Listing::FirstNumber, "MG_CARD"_L1, Listing::FirstNumberAndCard},
    {"LINK"_L1, Listing::FirstNumber, "MG_CARD"_L1, Listing::FirstNumberAndCard},
};

/// A list goes on with a number, perhaps behind its mark: "012", "N096", "N 096".
bool continuesList(const QString &line)
{
    // D2LI has a digit in second place too, and would otherwise pass for a mark with its number.
    return beginsWithDigit(line)
        || (!line.contains("D2LI"_L1) && (beginsWithDigit(line.mid(1)) || line.mid(1, 1) == u' '));
}

/// The card that a line ends with, as three numbers.
QString cardAtEnd(const QString &line)
{
    // "PRI  020 24 ESF 004 0 02" gives "004 0 02". A line with fewer than three words, or with
    // other text among the last three, gives an empty card.
    const QStringList words = line.split(u' ', Qt::SkipEmptyParts);
    const QStringList card = words.mid(std::max(qsizetype(0), words.size() - 3));
    return card.size() == 3 && std::all_of(card.begin(), card.end(), isNumeric) ? card.join(u' ') : QString();
}

// Keeps the type and the listing from line to line, because a line of numbers does not name its
// type. It holds references to the log and the list, so both must outlive it.
class EquipmentPrint {
public:
    EquipmentPrint(LogFile &log, QList<tLoop> &loops)
        : m_log(log)
        , m_loops(loops)
    {
    }

    /// The line with the word that ends the print may still list loops.
    void read()
    {
        while (const auto line = m_log.next()) {
            readLine(trimBlanks(*line));
            if (line->contains("MTYP"_L1) || line->contains("OVLY"_L1))
                break;
        }
    }

private:
    void readLine(const QString &line)
    {
        QString rest = line;
        const QString word = takeWord(rest);
        const auto type = std::ranges::find(loopTypes, word, &LoopType::name);
        if (type != std::end(loopTypes)) {
            // Lines with details have one heading for all their types.
            const QString &heading = type->listing == Listing::FirstNumber ? m_detailsHeading : line;
            // PRI2 looks for MG_CARD on its own line and then changes to Cards. PRI looks in the
            // last DLOP heading and then changes to FirstNumberAndCard; before such a heading it
            // stays with FirstNumber.
            const bool inGateways = !type->gatewayColumn.isEmpty() && heading.contains(type->gatewayColumn);
            m_type = word;
            m_listing = inGateways ? type->gatewayListing : type->listing;
            // In the listings by card or gateway the loops begin on the next line, so the rest of
            // this one is not read.
            if (listsNumbers())
                readNumbers(rest, true);
        } else if (!continuesList(line)) {
            // The list is over. Without this, numbers further down would be added as loops of the
            // old type.
            m_listing = Listing::None;
        } else if (listsNumbers()) {
            readNumbers(line, false);
        } else if (m_listing != Listing::None) {
            readPlace(line);
        }
        if (line.startsWith("DLOP"_L1) && line.contains("NUM "_L1))
            m_detailsHeading = line;
    }

    bool listsNumbers() const
    {
        return m_listing == Listing::Numbers || m_listing == Listing::FirstNumber
            || m_listing == Listing::FirstNumberAndCard;
    }

    // Takes the numbers off the front one by one, each with its mark if it has one. "004 008 N096"
    // gives 004 and 008 with a blank as mark, and 096 with the mark "N".
    void readNumbers(QString text, bool behindType)
    {
        for (text = trimBlanks(text); !text.isEmpty(); text = trimBlanks(text)) {
            QString mark = u" "_s;
            if (!beginsWithDigit(text) && text.size() > 1) {
                mark = text.left(1);
                text = trimBlanks(text.mid(1));
            }
            const QString number = text.left(3);
            if (isNumeric(number)) {
                // The card is looked for in the whole line of the log, and its place stays empty
                // if the line does not end with one.
                m_loops.append({
                    .sLoopType = m_type,
                    .sLoopNumber = number,
                    .sPart2 = mark,
                    .sMgLocation = m_listing == Listing::FirstNumberAndCard ? cardAtEnd(m_log.line()) : u"N/A"_s,
                });
                // The rest of such a line is details: in "PRI  020 24 ESF" only 020 is a loop.
                if (m_listing != Listing::Numbers)
                    return;
                text.remove(0, 3);
            } else if (m_type == u"D2LI") {
                // Other text behind D2LI is skipped in pieces instead of failing. Each pass
                // shortens the text, so the loop comes to an end.
                text.remove(0, 2);
            } else if (behindType && (text.size() <= 1 || isUnusedTrunk(number))) {
                // Behind the type, a single character left over or an unused trunk ends the line
                // quietly. On the lines below, the same text is a failure.
                return;
            } else {
                m_log.fail(u"Non-numeric loop number found in CEQU section (Loop type = %1)"_s.arg(m_type));
            }
        }
    }

    bool isUnusedTrunk(const QString &number) const
    {
        return number == u"0/-" && (m_type == u"PRI" || m_type == u"TRK");
    }

    // "032  004 0 04" gives loop 032 at "004 0 04", and "064  004 0" gives loop 064 at "004 0".
    // The line has passed continuesList, so there is a first word.
    void readPlace(const QString &line)
    {
        const QStringList words = line.split(u' ', Qt::SkipEmptyParts);
        const int placeWords = m_listing == Listing::Cards ? 3 : 2;
        m_loops.append({
            .sLoopType = m_type,
            .sLoopNumber = words.first(),
            .sMgLocation = words.mid(1, placeWords).join(u' '),
        });
    }

    LogFile &m_log;
    QList<tLoop> &m_loops;
    QString m_type;
    Listing m_listing = Listing::None;
    QString m_detailsHeading;
};

/// Small systems have other numbers for the loops of a phantom superloop.
QList<int> equivalentLoops(const DataPaths &paths, const QString &superloop)
{
    QList<int> loops;
    for (const Row &row :
        requiredRows(referenceDatabase(paths.glbMainDbPath), u"EQUIV"_s, {u"PHANTOM_REF"_s, {{u"SUPL"_s, superloop}}}))
        loops.append(row.value(0).toInt());
    return loops;
}

}

void ReadCommonEquipment(const QString &logFile, QList<tLoop> &loops)
{
    loops.clear();
    readLog(logFile, 221, [&](LogFile &log) {
        log.seekSection(u"CEQU", u"read Common Equipment data");
        EquipmentPrint(log, loops).read();
    });
}

void ReadCommonEquipmentLd22(const QString &captureFile, QList<tLoop> &loops)
{
    loops.clear();
    readLog(captureFile, 250, [&](LogFile &log) {
        if (!log.SeekLogMarkers({u"LD 22"_s}))
            log.fail(u"LD 22 not found - unable to read Common Equipment data");
        if (!log.SeekLogMarkers({u"CEQU"_s})) {
            // The search for CEQU has moved through the log, so the second attempt, with MPED in
            // its place, must begin at the top again.
            log.rewind();
            if (!log.SeekLogMarkers({u"LD 22"_s, u"MPED"_s}))
                log.fail(u"CEQU not found - unable to read Common Equipment data");
        }
        EquipmentPrint(log, loops).read();
    });
}

void ResolvePhantomLoops(const DataPaths &paths, LoadedSite &site)
{
    underNumber(222, [&] {
        for (const tLoop &loop : std::as_const(site.glbLoops)) {
            if (!loop.isPhantom())
                continue;
            // On a system that is not large, a phantom SUPL loop is replaced by the loops from the
            // EQUIV table, perhaps several. Otherwise it counts with its own number, "096" as 96,
            // and so do phantom loops of other types if they are for telephones. The results are
            // added to what the list already holds.
            if (loop.sLoopType == u"SUPL" && site.glbSysSize != Large)
                site.glbPhantomEquivalents += equivalentLoops(paths, loop.sLoopNumber);
            else if (loop.sLoopType == u"SUPL" || loop.isForTelephones())
                site.glbPhantomEquivalents.append(toInt16(leadingNumber(loop.sLoopNumber)));
        }
    });
}
