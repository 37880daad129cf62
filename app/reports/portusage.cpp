/*
 * Counts free or configured ports on the cards of a loaded site and gives them as text for the
 * report or the order file. Each function first asks whether the LOG file had the prints it needs
 * and otherwise returns the stand-by text of notAvailable. The three counts of available ports
 * gather in a PortsOnCards, which also formats them; the two configured counts are plain numbers
 * in both forms. The site is only read.
 */
#include "app/reports/portusage.h"

#include <algorithm>

using namespace Qt::StringLiterals;

namespace {

constexpr int PortsOfDtrCard = 8;

struct PortsOnCards {
    qsizetype ports = 0;
    int cards = 0;

    void addCard(qsizetype portsOfCard)
    {
        // A card without free ports still counts as a card: cards with 3 and 0 free ports give "3
        // (2 card(s))", or "3" for the header.
        ports += portsOfCard;
        ++cards;
    }

    QString text(PortsForm form) const
    {
        return form == PortsForm::Header ? QString::number(ports) : u"%1  (%2 card(s))"_s.arg(ports).arg(cards);
    }
};

QString notAvailable(PortsForm form)
{
    // The header form stays a number even when nothing is known.
    return form == PortsForm::Header ? u"0"_s : u"N/A"_s;
}

/// A large Dravona tells of its D-channels without the port prints, too.
bool knowsDChannels(const LoadedSite &site)
{
    return !site.glbMispPortsMissing || site.isLarge(Z1);
}

/// A card shows only by its configured ports.
PortsOnCards dtrPortsOfShelves(const QList<tShelf> &shelves)
{
    // The slot holds the configured ports, so the free ones are the rest of 8: with 3 configured,
    // 5 are available. Slots with 0 are passed over, as are shelves outside the calculation.
    PortsOnCards available;
    for (const tShelf &shelf : shelves)
        for (const tShelfSlot &slot : shelf.aSlots)
            if (shelf.bInCalculation && slot.iDtrPortCount > 0)
                available.addCard(PortsOfDtrCard - slot.iDtrPortCount);
    return available;
}

PortsOnCards dtrPortsOfGateways(const QList<tGatewayShelf> &gateways)
{
    PortsOnCards available;
    // The gateway already gives its number of free ports, so nothing is subtracted. Gateways that
    // are not up add nothing.
    for (const tGatewayShelf &gateway : gateways)
        if (gateway.lgStatus == eGatewayStatus::Up)
            available.ports += gateway.iDtrAvailable;
    return available;
}

}

QString GetMsdlAvailablePortsText(const LoadedSite &site, const PartCodes &codes, PortsForm form)
{
    if (!knowsDChannels(site) || site.glbSysSize == Small)
        return notAvailable(form);
    // A port is free when bOper is false: one operating port out of four leaves 3. Entries without
    // a card ID and D-channel daughterboards are left out.
    PortsOnCards available;
    for (const tMsdlCard &card : site.glbMsdlCards)
        if (!card.sCardId.isEmpty() && !card.sCardId.contains(codes.DchDaughterboardCode()))
            available.addCard(std::ranges::count(card.aPorts, false, &tMsdlPort::bOper));
    return available.text(form);
}

QString GetDtrAvailablePortsText(const LoadedSite &site, PortsForm form)
{
    if (site.glbMispPortsMissing)
        return notAvailable(form);
    if (site.isLarge(Z1))
        return dtrPortsOfShelves(site.glbShelves).text(form);
    // A site that is neither kind of large system gets an empty count, so zero and not "N/A".
    return (site.isLarge(QN) ? dtrPortsOfGateways(site.glbGatewayShelves) : PortsOnCards()).text(form);
}

QString GetMispAvailablePortsText(const LoadedSite &site, PortsForm form)
{
    if (site.glbMispPortsMissing)
        return notAvailable(form);
    PortsOnCards available;
    // Loop number 0 marks an entry that is not counted, neither its ports nor its card.
    for (const tMispCard &card : site.glbMispCards)
        if (card.iLoopNo != 0)
            available.addCard(std::ranges::count(card.aPortInUse, false));
    return available.text(form);
}

QString GetSdiConfiguredPortsText(const LoadedSite &site, PortsForm form)
{
    if (site.glbMispPortsMissing)
        return notAvailable(form);
    qsizetype configured = 0;
    // Each SDI or ESDI port is matched by number with the list of devices. A port without a device
    // adds nothing, and devices of type MSDL do not count.
    for (const tSdiCard &port : site.glbSdiCards)
        if (port.sText == u"SDI" || port.sText == u"ESDI")
            configured += std::ranges::count_if(site.glbIoDevices, [&](const tIoDevice &device) {
                return device.iDevNumber == port.iPortNumber && device.sType != u"MSDL";
            });
    return QString::number(configured);
}

QString GetDchiConfiguredPortsText(const LoadedSite &site, PortsForm form)
{
    if (!knowsDChannels(site))
        return notAvailable(form);
    int configured = 0;
    for (const tDChannelCard &card : site.glbDChannelCards)
        configured += card.iCount;
    return QString::number(configured);
}
