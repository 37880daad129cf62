#include "app/refdata/ipcardusage.h"

#include "app/common/cabinets.h"
#include "app/common/referencedata.h"
#include "app/common/state/codes.h"
#include "app/common/state/slottexts.h"
#include "platform/boxes/boxes.h"
#include "platform/error/error.h"
#include "platform/text/text.h"

#include <algorithm>

using namespace Qt::StringLiterals;

bool TrunkCardType::matches(const QString &card) const
{
    return code.size() == 6 ? card.startsWith(code) : card == code;
}

QList<TrunkCardType> readTrunkCardTypes(const DataPaths &paths)
{
    Database database = referenceDatabase(paths.glbMainDbPath);
    QList<TrunkCardType> types;
    for (const Row &row :
        database.query(u"SELECT CARD_MNE, PORT_CAPACITY FROM UNUSED_PORT_CARDS WHERE CARD_TYPE = ? ORDER BY rowid"_s,
            {u"VQTTRUNK"_s}))
        types.append({row.text(u"CARD_MNE"_s), row.value(u"PORT_CAPACITY"_s).toInt()});
    return types;
}

namespace {

/// A card slot of the site and where the user finds it.
struct PlacedCard {
    QString *card;
    QString place;
};

/// A line of the question.
struct ListedCard {
    QString line;
    PlacedCard slot;
    bool isTrunk;
};

QString twoDigits(int number)
{
    return QString::number(number).rightJustified(2, u'0');
}

QList<PlacedCard> cabinetCards(QList<tCabinetSlot> &cabinetSlots)
{
    QList<PlacedCard> cards;
    for (int index = 0; index < cabinetSlots.size(); ++index)
        if (cabinetSlots[index].sSlotKind != SlotText::NoCabinet)
            cards.append({&cabinetSlots[index].sCardCode, cabinetPlace(index)});
    return cards;
}

/// Which of the two shelves of its superloop a module is.
QChar shelfDigit(const QList<tSuperloop> &superloops, const QString &superloop, int module)
{
    const auto isModule = [&](const QString &text) { return text != u"N/A" && leadingNumber(text) == module; };
    for (const tSuperloop &candidate : superloops) {
        if (candidate.iSuperloop != leadingNumber(superloop))
            continue;
        if (isModule(candidate.sModule0))
            return u'0';
        if (isModule(candidate.sModule1))
            return u'1';
    }
    return u'-';
}

QList<PlacedCard> shelfCards(SiteLoops &loops)
{
    QList<PlacedCard> cards;
    for (int module = 1; module < loops.glbShelves.size(); ++module) {
        tShelf &shelf = loops.glbShelves[module];
        for (int slot = 0; slot < int(shelf.aSlots.size()); ++slot) {
            const QString superloop = shelf.segSuperloop(slot / 4);
            const QChar digit = shelfDigit(loops.glbSuperloops, superloop, module);
            cards.append({&shelf.aSlots[slot].sCard, u"%1 %2 %3"_s.arg(superloop, QString(digit), twoDigits(slot))});
        }
    }
    return cards;
}

/// Trunk cards and IP-line cards. The columns stand in line in a font of fixed width.
QList<ListedCard> FillCardList(const DataPaths &paths, const PartCodes &codes, LoadedSite &site)
{
    const QList<TrunkCardType> trunkTypes = readTrunkCardTypes(paths);
    const bool isSmall = site.glbSysSize == Small;
    const QList<PlacedCard> cards = isSmall ? cabinetCards(site.glbCabinetSlots) : shelfCards(site);
    if (trunkTypes.isEmpty()) {
        site.glbErrors.append(u"No VQT Trunk Card found in the database "_s);
        if (!cards.isEmpty())
            throw Error(Error::NoSuchItem);
    }

    QList<ListedCard> listed;
    const auto add = [&](const QString &code, const PlacedCard &slot, bool isTrunk) {
        listed.append({code.leftJustified(8) + u"      "_s + slot.place, slot, isTrunk});
    };
    for (const PlacedCard &slot : cards) {
        for (const TrunkCardType &type : trunkTypes)
            if (type.matches(*slot.card))
                add(type.code, slot, true);
        if (slot.card->startsWith(codes.IpLineCardCode))
            add(slot.card->left(8), slot, false);
    }
    return listed;
}

/// The lines that the user ticked; none when there is nothing to ask.
QStringList askTrunks(const QList<ListedCard> &cards, const PartCodes &codes, const LoadedSite &site)
{
    const auto count = std::ranges::count(cards, false, &ListedCard::isTrunk);
    if (count == 0)
        return {};

    Choice choice{.window = u"frmIpCardUsage"_s,
        .question = u"Please identify the cards below that are being used as VQT ISDN Trunks."_s,
        .several = true,
        .notes =
            {u"Zarvello has detected %1 %2x card(s), which can be configured as VQT ISDN Trunks or with the IP Line "
             "application."_s.arg(QString::number(count), codes.IpLineCardCode),
                u"(The system is currently using %1 VQT ISDN Trunk licenses.)"_s.arg(
                    checkedItem(site.glbISMs, Licence::VqtIsdnTrunks)->sUsed)},
        .title = codes.IpLineCardCode + u"x Usage"_s};
    for (const ListedCard &card : cards) {
        if (card.isTrunk)
            choice.locked.append(int(choice.lines.size()));
        choice.lines.append(card.line);
    }
    return dialogs().choose(choice).value_or(QStringList());
}

void reportReplaced(const QStringList &places, const PartCodes &codes, SiteMessages &messages)
{
    if (places.isEmpty())
        return;
    for (const QString &place : places)
        messages.glbQuestionLog.append(u"%1x card in %2 has been replaced by %3 cards"_s.arg(
            codes.IpLineCardCode, place, codes.IsdnTrunkCardCode));
    messages.glbErrors.append(
        u"WARNING: The following %1x card has been replaced by %2 cards in the Site Survey:\r"_s.arg(
            codes.IpLineCardCode, codes.IsdnTrunkCardCode)
        + places.join(u'\r'));
}

}

void AskIpCardUsage(const DataPaths &paths, const PartCodes &codes, LoadedSite &site)
{
    QList<ListedCard> cards;
    try {
        cards = FillCardList(paths, codes, site);
    } catch (const Error &) {
        dialogs().ask(
            {.text = u"An error has occured while reading %1 cards on the system"_s.arg(codes.IpLineCardFamilyCode()),
                .icon = Icon::Exclamation});
    }
    QStringList ticked = askTrunks(cards, codes, site);
    QStringList places;
    for (const ListedCard &card : std::as_const(cards)) {
        if (card.isTrunk || !ticked.removeOne(card.line))
            continue;
        *card.slot.card = codes.IsdnTrunkCardCode;
        places.append(card.slot.place);
    }
    reportReplaced(places, codes, site);
}
