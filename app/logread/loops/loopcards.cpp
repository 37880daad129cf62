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

struct LoopAnswer {
    QString number;
    QStringList lines;
};

void seekAnswers(LogFile &log)
{
    if (!log.findSection(u"IDCLOOP"))
        log.fail(u"***LOGEXTRACT##IDCLOOP*** not found - Type of Loop not recognized");
}

/// None at the end of the section. Commands without a loop are passed over.
std::optional<LoopAnswer> nextAnswer(LogFile &log)
{
    LoopAnswer answer;
    while (const auto line = log.nextInSection()) {
        const auto command = line->indexOf("IDC"_L1);
        if (command < 0) {
            answer.lines.append(*line);
            continue;
        }
        if (!answer.number.isEmpty()) {
            log.putBack();
            break;
        }
        answer = {trimBlanks(line->mid(command + 3)), {}};
    }
    return answer.number.isEmpty() ? std::nullopt : std::optional(answer);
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
        while (const auto answer = nextAnswer(m_log)) {
            tLoop &loop = findLoop(answer->number);
            if (isSuperloop(loop.sLoopType))
                setCard(loop, superloopCard(*answer, loop),
                    u"Superloop #%1\r         Card code is set to %2 in the reports"_s.arg(
                        answer->number, loop.sLoopType));
            else if (loop.sLoopType == u"MISP")
                setCard(loop, mispCard(*answer, loop),
                    u"MISP Loop #%1\r         Card code is set to '%2' in the reports"_s.arg(
                        answer->number, loop.sLoopType));
        }
    }

private:
    /// Only the superloops of a large Dravona have a card of their own.
    tLoop &findLoop(const QString &number)
    {
        const bool withSuperloops = m_site.isLarge(Z1);
        const auto loop = std::ranges::find_if(m_site.glbLoops, [&](const tLoop &candidate) {
            return leadingNumber(candidate.sLoopNumber) == leadingNumber(number)
                && (withSuperloops || !isSuperloop(candidate.sLoopType));
        });
        if (loop == m_site.glbLoops.end())
            m_log.fail(u"Loop#%1 is not a valid loop"_s.arg(number));
        return *loop;
    }

    /// No value: the switch does not identify this kind of card. An empty code could not be read.
    std::optional<QString> superloopCard(const LoopAnswer &answer, const tLoop &loop)
    {
        const QStringList &lines = answer.lines;
        for (qsizetype i = 0; i < lines.size() && !isControllerHeading(lines[i]); ++i) {
            if (lines[i].contains("XNPD"_L1))
                return m_codes.XnpdCardCode;
            if (lines[i].contains("SANE"_L1))
                return codeIn(lines.value(i + 1), answer.number);
            if (lines[i].contains("XMI101"_L1))
                return {};
        }
        return typeOfSilent(loop, u"Superloop #"_s + answer.number);
    }

    QString mispCard(const LoopAnswer &answer, const tLoop &loop)
    {
        for (const QString &line : answer.lines)
            if (line.contains("CARD ID:"_L1))
                return codeIn(line, answer.number);
        return typeOfSilent(loop, u"MISP Loop #"_s + answer.number);
    }

    /// A card that is out of order goes by the type of its loop.
    QString typeOfSilent(const tLoop &loop, const QString &name)
    {
        warnOutOfOrder(m_site.glbErrors, {name}, u"card codes");
        return loop.sLoopType;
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

bool contains(const QStringList &lines, QLatin1StringView word)
{
    return std::ranges::any_of(lines, [word](const QString &line) { return line.contains(word); });
}

/// What an answer says of each controller, behind what it says of the superloop's own card. A refusal stands in front
/// of a controller's heading, or in its place if there are fewer headings than controllers.
QList<QStringList> controllersIn(const QStringList &answer, const tSuperloop &superloop, const PartCodes &codes)
{
    const bool hasFirst = leadingNumber(superloop.sModule0) > 0;
    const bool hasSecond = leadingNumber(superloop.sModule1) > 0;
    const auto isHeading = [hasFirst](const QString &line) {
        // An XNPD card is the first controller, too.
        return isControllerHeading(line) || (hasFirst && line.contains("VERS"_L1) && line.contains("XNPD"_L1));
    };
    const auto surplus = std::ranges::count_if(answer, isHeading) - int(hasFirst) - int(hasSecond);

    QList<QStringList> controllers;
    bool isBehindCard = false;
    for (const QString &line : answer) {
        const QStringList last = controllers.value(controllers.size() - 1);
        const bool isBelowHeading = !last.isEmpty() && isHeading(last.last()); // "DSBL" there is a state
        const bool isRefused = isBehindCard && !isBelowHeading && codeStart(line, codes) < 0 && isRefusal(line);
        // The next heading is for this controller if only a refusal stands there yet, or the same heading.
        const bool awaitsHeading =
            !last.isEmpty() && (std::ranges::none_of(last, isHeading) ? surplus >= 0 : isBelowHeading && surplus > 0);
        if (!awaitsHeading && (isHeading(line) || isRefused))
            controllers.emplaceBack();
        if (!controllers.isEmpty())
            controllers.last().append(line);
        isBehindCard |= line.contains("SANE"_L1);
    }
    return controllers;
}

/// Empty for a controller that is out of order.
QString controllerCode(const LogFile &log, const PartCodes &codes, const QStringList &lines, const QString &failure)
{
    if (contains(lines, "NPR327"_L1) || contains(lines, "XMI101"_L1)) // the switch does not tell the code
        return {};
    for (const QString &line : lines) {
        const auto start = codeStart(line, codes);
        if (start < 0)
            continue;
        const QString code = line.mid(start + 1, codeLength);
        if (code.size() < codeLength)
            log.fail(failure);
        return code;
    }
    return contains(lines, "SANE"_L1) ? u"*"_s.leftJustified(codeLength) : QString();
}

void readControllers(
    const LogFile &log, const PartCodes &codes, const LoopAnswer &answer, tSuperloop &superloop, LoadedSite &site)
{
    if (!contains(answer.lines, "SANE"_L1)) // the superloop's own card is out of order, too
        return;
    const QList<QStringList> controllers = controllersIn(answer.lines, superloop, codes);
    const bool isIdentified = !contains(answer.lines, "XMI101"_L1);
    const QString modules[] = {superloop.sModule0, superloop.sModule1};
    QString *const found[] = {&superloop.sXpec0Code, &superloop.sXpec1Code};
    const QString failures[] = {
        u"Unable to Engineering Code for Loop#"_s, u"Unable to find Engineering code for Loop#"_s};
    int next = 0;
    for (const int shelf : {0, 1}) {
        const double module = leadingNumber(modules[shelf]);
        if (module <= 0)
            continue;
        *found[shelf] = controllerCode(log, codes, controllers.value(next++), failures[shelf] + answer.number);
        if (found[shelf]->isEmpty() && isIdentified)
            site.glbSilentControllers.append(toInt32(module));
        if (found[shelf]->startsWith(u'*'))
            warnAbout(site.glbErrors,
                u"Invalid XPEC Engineering code found : Sloop %1, Shelf %2"_s.arg(superloop.iSuperloop).arg(shelf));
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

void ReadSuperloopXpecCodes(const QString &logFile, const PartCodes &codes, LoadedSite &site)
{
    readLog(logFile, 307, [&](LogFile &log) {
        seekAnswers(log);
        while (const auto answer = nextAnswer(log)) {
            const auto superloop =
                std::ranges::find(site.glbSuperloops, leadingNumber(answer->number), &tSuperloop::iSuperloop);
            if (superloop != site.glbSuperloops.end())
                readControllers(log, codes, *answer, *superloop, site);
        }
    });
}
