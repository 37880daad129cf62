/*
 * Derives lists of cards and D-channels from the loops, devices and MSDL cards of a site. The
 * three Collect functions filter their input and return numbers in its order. BuildDchTable()
 * replaces the site's table of D-channel cards: first the DCHI devices grouped by card, then an
 * entry for each MSDL card that has the daughterboard and a number.
 */
#include "app/refdata/cardlists.h"

#include "app/common/state/codes.h"
#include "platform/error/error.h"
#include "platform/text/text.h"

#include <algorithm>

using namespace Qt::StringLiterals;

QStringList CollectCardSlots(const QList<tLoop> &loops, int model, int size)
{
    // Superloops count just on a large Z1; elsewhere MISP loops alone qualify.
    const bool withSuperloops = model == Z1 && size == Large;
    const auto hasCard = [withSuperloops](const tLoop &loop) {
        return loop.sLoopType == u"MISP" || (withSuperloops && isSuperloop(loop.sLoopType));
    };
    QStringList numbers;
    for (const tLoop &loop : loops)
        if (hasCard(loop) && trimBlanks(loop.sPart2).isEmpty())
            numbers.append(loop.sLoopNumber);
    return numbers;
}

QStringList CollectMispCards(const QList<tLoop> &loops)
{
    QStringList numbers;
    for (const tLoop &loop : loops)
        if (loop.sLoopType == u"MISP")
            numbers.append(loop.sLoopNumber);
    return numbers;
}

QStringList CollectDchNumbers(const QList<tIoDevice> &devices)
{
    QStringList numbers;
    // Narrower than dchiCards(), which takes the DPNSS, primary and backup kinds as well.
    for (const tIoDevice &device : devices)
        if (device.sDevice == u"DCH" && device.sType == u"DCHI")
            numbers.append(QString::number(device.iDnum));
    return numbers;
}

namespace {

void addChannel(tDChannelCard &card, int number)
{
    ++card.iCount;
    card.asTexts.append(QString::number(number));
}

// Devices with the same iDchl share one card, in the order in which the cards first appear.
// Devices 1 and 2 on iDchl 8 make one card "8" with the texts "1" and "2".
QList<tDChannelCard> dchiCards(const QList<tIoDevice> &devices)
{
    const QStringList channelKinds{u"DCH"_s, u"DPNSS DCH"_s, u"PRIM DCH"_s, u"BKUP DCH"_s};
    QList<tDChannelCard> cards;
    for (const tIoDevice &device : devices) {
        if (device.sType != u"DCHI" || !channelKinds.contains(device.sDevice))
            continue;
        const QString number = QString::number(device.iDchl);
        auto card = std::ranges::find(cards, number, &tDChannelCard::sCard);
        // Inserting can move the list's storage, so the iterator is taken anew from insert().
        if (card == cards.end())
            card = cards.insert(card, {.sCard = number});
        addChannel(*card, device.iDnum);
    }
    return cards;
}

/// The device of an MSDL card. Each kind of system names it in its own way.
bool isDeviceOf(const tMsdlCard &card, const tIoDevice &device, const SiteIdentity &site)
{
    if (device.sType != u"MSDL")
        return false;
    // Small systems compare just the leading numbers of the two card texts; a size that is neither
    // small nor large matches nothing.
    if (site.glbSysSize == Small)
        return leadingNumber(device.sCard) == leadingNumber(card.sDnum);
    if (site.glbSysSize != Large)
        return false;
    if (site.glbSysModel == QN)
        return device.sCard == card.sDnum;
    // On a large Z1 the group must agree as well, and a device with group "N/A" counts as being in
    // group 0.
    return site.glbSysModel == Z1 && device.iDnum == leadingNumber(card.sDnum)
        && (device.sGroup == card.sGroup || (device.sGroup == u"N/A" && leadingNumber(card.sGroup) == 0));
}

}

void BuildDchTable(const SiteIdentity &site, const PartCodes &codes, SiteCards &cards)
{
    // Starts the table afresh, so a second call does not double the entries.
    cards.glbDChannelCards = dchiCards(cards.glbIoDevices);
    for (const tMsdlCard &msdl : cards.glbMsdlCards) {
        if (!msdl.sCardId.contains(codes.DchDaughterboardCode()))
            continue;
        const auto device = std::ranges::find_if(
            cards.glbIoDevices, [&](const tIoDevice &candidate) { return isDeviceOf(msdl, candidate, site); });
        // Comes before the check for an empty number, so a card without a device fails even when
        // its sDnum is empty.
        if (device == cards.glbIoDevices.end())
            throw Error::own(315, u"DCH card No not store in ADAN section: "_s + msdl.sDnum);
        if (msdl.sDnum.isEmpty())
            continue;

        // The card is named after the iDchl of its device, not its own sDnum, and is not merged
        // with a DCHI card of the same number. Without a port in operation it is still appended,
        // with no texts.
        tDChannelCard card{.sCard = QString::number(device->iDchl)};
        for (const tMsdlPort &port : msdl.aPorts)
            if (port.bOper)
                addChannel(card, port.iNumber);
        cards.glbDChannelCards.append(card);
    }
}
