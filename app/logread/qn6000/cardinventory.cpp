/*
 * Takes the card inventory and the call server's addresses from the log, and puts the utility
 * cards found in the inventory into the gateways. The inventory stays a list of plain lines that
 * are split anew for each lookup. AssignGatewayProcessorCards therefore needs both the gateways
 * and the inventory lines in the site before it runs.
 */
#include "app/logread/qn6000/cardinventory.h"

#include "app/common/logfile.h"
#include "app/common/outoforder.h"
#include "app/common/words.h"
#include "app/logread/qn6000/gateways.h"
#include "platform/text/text.h"

#include <algorithm>
#include <QRegularExpression>

using namespace Qt::StringLiterals;

void ReadInventoryCards(const QString &logFile, QStringList &inventory)
{
    ReadSectionLines(logFile, u"INVPRTCARDS", inventory);
}

void ReadSectionLines(const QString &logFile, QStringView section, QStringList &lines)
{
    lines.clear();
    readLog(logFile, 545, [&](LogFile &log) {
        // A missing section is no failure: the list just stays empty.
        if (!log.findSection(section))
            return;
        while (const auto line = log.nextInSection())
            lines.append(trimBlanks(*line));
    });
}

QString FindInventoryCard(const QStringList &inventory, const tGatewayShelf &gateway, QStringView kind)
{
    QString code;
    for (const QString &line : inventory) {
        const QStringList fields = line.split(u','); // "MGU, 020 0, QBGU01AA 000001"
        // The example has three fields, and the first word of the third, QBGU01AA, is the code.
        // Lines with fewer fields, such as a refusal, are passed over.
        if (!line.startsWith(kind) || fields.size() < 3)
            continue;
        const CardTn tn(fields[1]);
        QString card = fields[2];
        // The numbers are compared by value, so "020" matches "20". Without the numeric tests, two
        // texts that hold no number could pass as equal.
        if (isNumeric(tn.superloop) && isNumeric(tn.shelf)
            && leadingNumber(tn.superloop) == leadingNumber(gateway.sSuperloop)
            && leadingNumber(tn.shelf) == leadingNumber(gateway.sShelf))
            code = takeWord(card);
    }
    return code;
}

void AssignGatewayProcessorCards(LoadedSite &site)
{
    const auto isCard = [](const QString &line) { return line.contains(u','); };
    // An inventory without cards is accepted in silence. The warning needs a refusal as well,
    // which shows that the command was asked but not answered.
    if (std::ranges::none_of(site.glbInventoryLines, isCard) && std::ranges::any_of(site.glbInventoryLines, isRefusal))
        warnOfUnknown(site.glbErrors, u"LD 117 / INV PRT CARDS"_s,
            u"which Media Gateways are BG3510, and their utility cards and power supplies");
    for (tGatewayShelf &gateway : site.glbGatewayShelves) {
        const auto find = [&](QStringView kind) { return FindInventoryCard(site.glbInventoryLines, gateway, kind); };
        // The power supplies are looked up only for a gateway with such a card; others keep their
        // slot 21 as it is.
        const QString processor = find(u"MGU");
        if (processor.isEmpty())
            continue;
        tGatewaySlot &slot = gateway.aSlots[21];
        slot.sCard = processor;
        slot.sPowerSupply1 = find(u"MPS1").left(8);
        slot.sPowerSupply2 = find(u"MPS2").left(8);
    }
}

void ReadCallServerIpAddress(const QString &logFile, std::array<tElnkLine, 2> &links, QStringList &warnings)
{
    links = {};
    readLog(logFile, 523, [&](LogFile &log) {
        // ACTIVE ELNK   : "CS_PRIMARY" "10.10.1.1"
        static const QRegularExpression secondQuoted(u"^[^\"]*\"++[^\"]*\"++[^\"]*\"++([^\"]*)"_s);
        log.seekSection(u"ELNK", u"read Call Server IP Address");
        std::size_t side = 0;
        bool isEnabled = false; // "ELNK ENABLED": an older release shows no addresses
        while (const auto line = log.nextInSection()) {
            isEnabled |= line->contains("ENABLED"_L1);
            if (!line->contains("ACTIVE"_L1, Qt::CaseInsensitive)) // or INACTIVE
                continue;
            // Takes the second quoted text of the line; with fewer quotes the address is empty.
            // The first such line fills side 0 and every later one side 1, so a third would
            // replace the second.
            links[side].sIpAddress = secondQuoted.match(*line).captured(1);
            side = 1;
        }
        // No link line at all leads to a warning, unless the print showed the link as enabled.
        if (side == 0 && !isEnabled)
            warnOfUnknown(warnings, u"LD 117 / STAT ELNK"_s, u"the IP addresses of the call server");
    });
}
