#include "app/logread/loops/loopcards.h"

#include "app/common/logfile.h"
#include "app/common/outoforder.h"
#include "app/common/referencedata.h"
#include "app/common/state/codes.h"
#include "app/common/words.h"
#include "app/logread/cards/ipecards.h"
#include "platform/text/text.h"

#include <algorithm>
#include <QRegularExpression>

using namespace Qt::StringLiterals;

namespace {

constexpr int codeLength = 8;

/// Where the engineering code of a line has the blank or hyphen in front of it; -1: the line has none.
qsizetype codeStart(const QString &line, const PartCodes &codes)
{
    return line.indexOf(QRegularExpression(u"[ -]"_s + codes.PartCodePrefix));
}

bool isControllerHeading(const QString &line)
{
    return line.contains("VERS"_L1) && (line.contains("FPEC"_L1) || line.contains("XPEC"_L1));
}

// The section holds one answer for each loop, below its command: "IDC 4".

void seekAnswers(LogFile &log)
{
    if (!log.findSection(u"IDCLOOP"))
        log.fail(u"***LOGEXTRACT##IDCLOOP*** not found - Type of Loop not recognized");
}

/// The loop number of the next answer; none at the end of the section.
std::optional<QString> nextLoopNumber(LogFile &log)
{
    while (const auto line = log.nextInSection()) {
        const auto command = line->indexOf("IDC"_L1);
        const QString number = command < 0 ? QString() : trimBlanks(line->mid(command + 3));
        if (!number.isEmpty())
            return number;
    }
    return {};
}

/// The next line of an answer; none at its end.
std::optional<QString> nextInAnswer(LogFile &log)
{
    auto line = log.nextInSection();
    if (line && line->contains("IDC"_L1)) {
        log.putBack();
        return {};
    }
    return line;
}

class LoopCards {
public:
    LoopCards(LogFile &log, const DataPaths &paths, const PartCodes &codes, LoadedSite &site)
        : m_log(log)
        , m_codes(codes)
        , m_engCodes(referenceDatabase(paths.glbEngCodeDbPath))
        , m_site(site)
    {
    }

    void read()
    {
        while (const auto number = nextLoopNumber(m_log)) {
            tLoop &loop = findLoop(*number);
            if (isSuperloop(loop))
                setCard(loop, superloopCard(*number),
                    u"Superloop #%1\r         Card code is set to %2 in the reports"_s.arg(*number, loop.sLoopType));
            else if (loop.sLoopType == u"MISP")
                setCard(loop, mispCard(*number),
                    u"MISP Loop #%1\r         Card code is set to '%2' in the reports"_s.arg(*number, loop.sLoopType));
        }
    }

private:
    static bool isSuperloop(const tLoop &loop)
    {
        return loop.sLoopType == u"SUPL" || loop.sLoopType == u"SUPC" || loop.sLoopType == u"SUPF";
    }

    /// Only the superloops of a large Dravona have a card of their own.
    tLoop &findLoop(const QString &number)
    {
        const bool withSuperloops = m_site.isLarge(Z1);
        const auto loop = std::ranges::find_if(m_site.glbLoops, [&](const tLoop &candidate) {
            return leadingNumber(candidate.sLoopNumber) == leadingNumber(number)
                && (withSuperloops || !isSuperloop(candidate));
        });
        if (loop == m_site.glbLoops.end())
            m_log.fail(u"Loop#%1 is not a valid loop"_s.arg(number));
        return *loop;
    }

    /// No value: the switch does not identify this kind of card. An empty code could not be read.
    std::optional<QString> superloopCard(const QString &number)
    {
        bool isRefused = false;
        while (const auto line = nextInAnswer(m_log)) {
            if (line->contains("XNPD"_L1))
                return m_codes.XnpdCardCode;
            if (line->contains("SANE"_L1))
                return codeIn(nextInAnswer(m_log).value_or(QString()), number);
            if (line->contains("XMI101"_L1))
                return {};
            isRefused |= isRefusal(*line);
        }
        if (isRefused)
            return QString();
        failWithoutDetails(number);
    }

    QString mispCard(const QString &number)
    {
        while (const auto line = nextInAnswer(m_log)) {
            if (isRefusal(*line))
                return {};
            if (line->contains("CARD ID:"_L1))
                return codeIn(*line, number);
        }
        failWithoutDetails(number);
    }

    [[noreturn]] void failWithoutDetails(const QString &number) const
    {
        m_log.fail(u"Unable to read details for Loop#"_s + number);
    }

    QString codeIn(const QString &line, const QString &number) const
    {
        const auto start = codeStart(line, m_codes);
        if (start < 0 && (line.contains(u'*') || isControllerHeading(line)))
            return {};
        const QString code = line.mid(start + 1, codeLength);
        if (start < 0 || code.size() < codeLength)
            m_log.fail(u"Unable to find Engineering Code for Loop#"_s + number);
        return nameTokensOnly(code);
    }

    void setCard(tLoop &loop, const std::optional<QString> &code, const QString &warning)
    {
        if (!code)
            return;
        if (code->isEmpty())
            warnAbout(m_site.glbErrors, u"Invalid Engineering code found for "_s + warning);
        loop.sCardCode = code->isEmpty() ? loop.sLoopType : *code;
        loop.sCardDescription = findCardDescription(m_engCodes, loop.sCardCode).value_or(loop.sCardDescription);
    }

    LogFile &m_log;
    const PartCodes &m_codes;
    Database m_engCodes;
    LoadedSite &m_site;
};

/// An XCT card carries a TDS loop of the same number and a CONF loop of the next.
void setXctCards(QList<tLoop> &loops, const QString &code)
{
    const auto has = [&loops](QLatin1StringView type, double number) {
        return std::ranges::any_of(loops,
            [&](const tLoop &loop) { return loop.sLoopType == type && leadingNumber(loop.sLoopNumber) == number; });
    };
    for (tLoop &loop : loops) {
        const double number = leadingNumber(loop.sLoopNumber);
        if (loop.sLoopType == u"XCT" && has("TDS"_L1, number) && has("CONF"_L1, number + 1))
            loop.sCardCode = code;
    }
}

/// What the switch says of a controller in front of its code.
enum class Heading {
    Missing,
    Found,
    NotIdentified, // no code for this controller
    NoneIdentified, // nor for the other
};

Heading findHeading(LogFile &log, int shelf)
{
    while (const auto line = nextInAnswer(log)) {
        if (line->contains("XMI101"_L1))
            return Heading::NoneIdentified;
        if (isRefusal(*line)) // in place of the heading; the next one is that of the other controller
            return Heading::NotIdentified;
        if (isControllerHeading(*line) || (shelf == 0 && line->contains("VERS"_L1) && line->contains("XNPD"_L1)))
            return Heading::Found;
    }
    return Heading::Missing;
}

/// The code below the heading; empty when the switch cannot tell it.
QString controllerCode(LogFile &log, const PartCodes &codes, int shelf, const QString &number)
{
    std::optional<QString> line;
    do {
        line = nextInAnswer(log);
        if (!line)
            log.fail(u"Unable to read XPEC%1 details for SuperLoop#%2"_s.arg(shelf).arg(number));
    } while (!line->contains("SANE"_L1));

    while ((line = nextInAnswer(log))) {
        if (const auto start = codeStart(*line, codes); start >= 0) {
            const QString code = line->mid(start + 1, codeLength);
            if (code.size() < codeLength)
                log.fail((shelf == 0 ? u"Unable to Engineering Code for Loop#"_s
                                     : u"Unable to find Engineering code for Loop#"_s)
                    + number);
            return code;
        }
        if (line->contains(u'*') && !line->contains("**"_L1))
            break;
    }
    return {};
}

/// The number is that of the superloop as the command names it.
void readControllers(
    LogFile &log, const PartCodes &codes, const QString &number, tSuperloop &superloop, QStringList &warnings)
{
    const QString modules[] = {superloop.sModule0, superloop.sModule1};
    QString *const found[] = {&superloop.sXpec0Code, &superloop.sXpec1Code};
    bool refused = false; // perhaps once for both
    for (const int shelf : {0, 1}) {
        if (leadingNumber(modules[shelf]) <= 0)
            continue;
        const Heading heading = findHeading(log, shelf);
        if (heading == Heading::NoneIdentified)
            return;
        if (heading == Heading::Missing && !refused)
            log.fail(u"Unable to find XPEC%1 for Superloop#%2"_s.arg(shelf).arg(number));
        refused = heading == Heading::NotIdentified;
        if (heading != Heading::Found)
            continue;
        *found[shelf] = controllerCode(log, codes, shelf, number);
        if (found[shelf]->isEmpty()) {
            warnAbout(warnings,
                u"Invalid XPEC Engineering code found : Sloop %1, Shelf %2"_s.arg(superloop.iSuperloop).arg(shelf));
            *found[shelf] = u"*"_s.leftJustified(codeLength);
        }
    }
}

}

void ReadLoopCardCodes(const QString &logFile, const DataPaths &paths, const PartCodes &codes, LoadedSite &site)
{
    readLog(logFile, 306, [&](LogFile &log) {
        seekAnswers(log);
        LoopCards(log, paths, codes, site).read();
        setXctCards(site.glbLoops, codes.ConfTdsCardCode);
    });
}

void ReadSuperloopXpecCodes(
    const QString &logFile, const PartCodes &codes, QList<tSuperloop> &superloops, QStringList &warnings)
{
    readLog(logFile, 307, [&](LogFile &log) {
        seekAnswers(log);
        while (const auto number = nextLoopNumber(log)) {
            const auto superloop = std::ranges::find(superloops, leadingNumber(*number), &tSuperloop::iSuperloop);
            if (superloop != superloops.end())
                readControllers(log, codes, *number, *superloop, warnings);
        }
    });
}
