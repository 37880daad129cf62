/*
 * Reads which FIJI card answers for each group and site in the FIJI section. ReadFibreRingCards
 * looks for the commands and cardId reads the answer below each. The two share the position in the
 * log: cardId puts back a line that belongs to the caller, so that no command is lost.
 */
#include "app/logread/cards/coreequipment.h"

#include "app/common/logfile.h"
#include "app/common/outoforder.h"
#include "platform/text/text.h"

#include <optional>
#include <QRegularExpression>

using namespace Qt::StringLiterals;

namespace {

/// The first eight characters of the ID that the switch answers with. Empty when there is no card. No value: it is out
/// of order.
std::optional<QString> cardId(LogFile &log, const QString &failure)
{
    while (const auto line = log.nextInSection()) {
        if (line->contains("FIJI UNEQ"_L1) || line->contains("ISR003"_L1))
            return QString();
        const bool hasNoRing = line->contains("ISR080"_L1);
        if (hasNoRing || line->contains("IDC"_L1)) {
            // The caller needs this line again: IDC is its next command, and ISR080 ends its
            // reading.
            log.putBack();
            return hasNoRing ? std::optional(QString()) : std::nullopt;
        }
        if (!line->contains("CARDID"_L1))
            continue;
        const QString id = trimBlanks(line->section(u':', 1));
        if (id.size() < 6)
            log.fail(failure);
        return id.left(8);
    }
    // The section ended before an answer came, which counts as out of order too.
    return {};
}

}

void ReadFibreRingCards(const QString &logFile, LoadedSite &site)
{
    // Cleared before the log is opened, so that cards of an earlier reading don't outlive a
    // failure.
    site.glbFibreRingCards = {};
    readLog(logFile, 311, [&](LogFile &log) {
        log.seekSection(u"FIJI", u"identify FIJI Cards");
        // ".IDC FIJI 0 1" asks for group 0, site 1.
        static const QRegularExpression command(u"IDC.+([0-9])(.)([01])$"_s, QRegularExpression::CaseInsensitiveOption);
        while (const auto line = log.nextInSection()) {
            if (line->contains("ISR080"_L1, Qt::CaseInsensitive))
                return;
            if (!line->contains("IDC"_L1, Qt::CaseInsensitive))
                continue;
            const auto match = command.match(trimBlanks(*line));
            // An IDC line of another form ends the reading without a failure.
            if (!match.hasMatch())
                return;
            const QString group = match.captured(1);
            const QString place = u"Group %1, Site %2"_s.arg(group, match.captured(3));
            // The group becomes an index below, so "IDC FIJI 8 0" has to fail here. The pattern
            // itself limits the site to 0 or 1.
            if (match.captured(2) != u' ' || group.toInt() > 7)
                log.fail(u"***LOGEXTRACT##FIJI*** - Invalid command line");
            const auto id = cardId(log, u"***LOGEXTRACT##FIJI*** - Unable to read FIJI Card ID for "_s + place);
            if (!id)
                warnOutOfOrder(site.glbErrors, {u"FIJI Card %1 %2"_s.arg(group, match.captured(3))}, u"card");
            else if (!id->isEmpty())
                site.glbFibreRingCards[group.toInt()][match.captured(3).toInt()] = *id;
        }
    });
}
