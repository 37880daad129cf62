#include "app/common/logfile.h"
#include "app/common/state/generics.h"
#include "app/common/words.h"
#include "app/logread/system/telephones.h"
#include "platform/text/text.h"

#include <functional>
#include <QHash>
#include <QRegularExpression>
#include <QStringBuilder>
#include <QStringMatcher>

using namespace Qt::StringLiterals;

namespace {

struct Telephone {
    QString card; // "004 0 03"
    int loop = 0;
    double unit = 0;
    QStringView type; // of the line, which must outlive this
};

[[noreturn]] void failAtUnknownLine()
{
    constexpr int helpOnTelephoneList = 36;
    throw Error::own(223, u"Unrecognized data in List of telephones equipped\rPlease, check Sets List in LD 83"_s,
        helpOnTelephoneList);
}

/// The next word, a number printed in so many columns: TNs are read by position, so a short one keeps its blanks.
QStringView takeNumber(QStringView &line, int columns)
{
    const QStringView number = line.left(columns);
    if (!isNumeric(number))
        failAtUnknownLine();
    takeWord(line);
    return number;
}

/// Designator, date, one word more, and the TN with the type of the set:
/// "MKT01   15 MAR 2004 0    004 0 03 00  500 MAIN KEY 00", "NO DES  NO DATE     0    004 0 03 01  500 MAIN KEY 00"
Telephone parseTelephone(QStringView line)
{
    if (line.size() < 50 || line.size() > 62)
        failAtUnknownLine();

    static const QStringMatcher noDate(u"NO DATE"_s, Qt::CaseInsensitive);
    const bool dated = noDate.indexIn(line) < 0;
    takeWord(line);
    if (line.startsWith("DES "_L1, Qt::CaseInsensitive))
        takeWord(line);
    const auto dayLength = leadingDigits(line).size();
    if (dated && dayLength > 0 && line.sliced(dayLength).startsWith(u' '))
        takeWord(line);
    for (int word = 0; word < 3; ++word)
        takeWord(line);

    Telephone telephone;
    const QStringView loop = takeNumber(line, 3);
    const QStringView shelf = takeNumber(line, 1);
    const QStringView card = takeNumber(line, 2);
    telephone.loop = toInt16(toNumber(loop));
    telephone.card = loop % u' ' % shelf % u' ' % card;
    telephone.unit = leadingNumber(takeWord(line).toString());
    telephone.type = takeWord(line);
    return telephone;
}

/// Only phantom and virtual loops call for the list.
bool isListNeeded(const LoadedSite &site)
{
    const auto hasSets = [](const tLoop &loop) {
        return (loop.isPhantom() || loop.isVirtual()) && (loop.isForTelephones() || loop.sLoopType == u"SUPL");
    };
    return std::ranges::any_of(site.glbLoops, hasSets) && leadingNumber(site.glbReleaseMajor) >= 19
        && !isFirstServer(site.glbGenericSuffix);
}

/// Hands out the telephones one by one: a long list is never kept.
void readTelephones(LogFile &log, const std::function<void(const Telephone &)> &take)
{
    const QStringView purpose = u"identify List of telephones equipped";
    log.seekSection(u"LST", purpose);
    if (!log.find(u"PAGE"))
        log.fail(u"***LOGEXTRACT##LST*** not found - unable to "_s + purpose.toString());

    static const QStringMatcher end(u"NACT"_s);
    static const QStringMatcher customer(u"CUST"_s);
    while (const auto line = log.next()) {
        if (end.indexIn(*line) >= 0)
            break;
        const bool heading =
            customer.indexIn(*line) >= 0 && (line->contains("DATA NOT UPDATED SINCE"_L1) || line->contains("ACT"_L1));
        if (heading)
            continue;
        const Telephone telephone = parseTelephone(trimBlanks(QStringView(*line)));
        if (telephone.unit <= 15)
            take(telephone);
    }
}

/// Adds telephones to the cards of a list.
class CardCount {
public:
    explicit CardCount(QList<tTelephone> &cards)
        : m_cards(cards)
    {
    }

    void add(const Telephone &telephone)
    {
        const auto place = m_places.constFind(telephone.card);
        if (place != m_places.constEnd()) {
            ++m_cards[*place].iCount;
            return;
        }
        m_places.insert(telephone.card, m_cards.size());
        static const QRegularExpression phantomType(u"^561[0-9][Vv]$"_s);
        m_cards.append({telephone.card, 1, telephone.type.left(4).toString(), telephone.type.contains(phantomType)});
    }

private:
    QList<tTelephone> &m_cards;
    QHash<QString, qsizetype> m_places;
};

/// Cards of the consoles or power units in a section: "004 0 03" of "TN 004 0 03 05". The last word is the unit, so
/// that a line such as "EXTN 5000" names no card.
QStringList readConsoleTns(LogFile &log, QStringView section, QStringView purpose)
{
    log.seekSection(section, purpose);
    QStringList tns;
    while (const auto line = log.nextInSection()) {
        if (line->size() <= 5 || !line->contains("TN"_L1, Qt::CaseInsensitive))
            continue;
        QStringList words = line->split(u' ', Qt::SkipEmptyParts);
        words.removeLast();
        tns.append(words.mid(1, 3).join(u' '));
    }
    return tns;
}

}

void ReadTelephoneList(const QString &logFile, LoadedSite &site)
{
    if (!isListNeeded(site))
        return;
    readLog(logFile, 223, [&](LogFile &log) {
        CardCount cards(site.glbTelephoneList);
        readTelephones(log, [&](const Telephone &telephone) {
            const auto phantoms = static_cast<int>(site.glbPhantomEquivalents.count(telephone.loop));
            if (phantoms == 0)
                cards.add(telephone);
            else if (telephone.type.startsWith("500"_L1))
                site.glbAnalogPhantomPorts += phantoms;
            else
                site.glbDigitalPhantomPorts += phantoms;
        });
    });
}

void ReadAttendantConsoles(const QString &logFile, SiteLicences &site)
{
    site.glbConsoles.clear();
    readLog(logFile, 220, [&](LogFile &log) {
        constexpr std::pair<QStringView, QStringView> sections[] = {
            {u"ATT", u"identify Attendant Consoles"},
            {u"4170", u"identify K4170 Consoles"},
            {u"5170", u"identify K5170 Consoles"},
        };
        for (const auto &[section, purpose] : sections)
            for (const QString &tn : readConsoleTns(log, section, purpose))
                site.glbConsoles.append({tn, section.toString()});
    });
}

void ReadConsolePowerData(const QString &logFile, SiteLicences &site)
{
    site.glbConsolePower.clear();
    readLog(logFile, 297,
        [&](LogFile &log) { site.glbConsolePower = readConsoleTns(log, u"PWR", u"identify Power data block"); });
}
