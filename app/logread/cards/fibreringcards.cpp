#include "app/logread/cards/coreequipment.h"

#include "app/common/logfile.h"
#include "app/common/words.h"
#include "platform/text/text.h"

#include <QRegularExpression>

using namespace Qt::StringLiterals;

namespace {

/// The first eight characters of the ID that the switch answers with. Empty when there is no card, or when it does not
/// tell its ID.
QString cardId(LogFile &log, const QString &group, const QString &site, QStringList &warnings)
{
    while (const auto line = log.nextInSection()) {
        if (line->contains("FIJI UNEQ"_L1) || line->contains("ISR003"_L1))
            return {};
        if (line->contains("IDC"_L1) || line->contains("****"_L1)) {
            log.putBack();
            warnAbout(warnings, u"Card ID for FIJI Card in Group %1, Site %2 can not be read"_s.arg(group, site));
            return {};
        }
        if (!line->contains("CARDID"_L1))
            continue;
        const QString id = trimBlanks(line->section(u':', 1));
        if (id.size() < 6)
            break;
        return id.left(8);
    }
    log.fail(u"***LOGEXTRACT##FIJI*** - Unable to read FIJI Card ID for Group %1, Site %2"_s.arg(group, site));
}

}

void ReadFibreRingCards(const QString &logFile, LoadedSite &site)
{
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
            if (!match.hasMatch())
                return;
            const QString group = match.captured(1);
            if (match.captured(2) != u' ' || group.toInt() > 7)
                log.fail(u"***LOGEXTRACT##FIJI*** - Invalid command line");
            const QString id = cardId(log, group, match.captured(3), site.glbErrors);
            if (!id.isEmpty())
                site.glbFibreRingCards[group.toInt()][match.captured(3).toInt()] = id;
        }
    });
}
