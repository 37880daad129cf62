/*
 * Helps the readers of IPE cards to turn the answers of the switch into cards with a code, a name,
 * a width and a number of ports. nextCardAnswer and cardTextOf take the text from the log,
 * IpeCardFinder makes a card of it with the help of the reference data and sometimes of the user,
 * and coverSlots then settles which slots the wide cards take up. warnOfUnlistedCards works on a
 * filled site and names cards that the reference data lacks. Codes are looked up in capitals,
 * mostly by their first six characters.
 */
#include "app/logread/cards/ipecards.h"

#include "app/common/questions.h"
#include "app/common/referencedata.h"
#include "app/common/state/codes.h"
#include "app/common/state/slottexts.h"
#include "app/common/words.h"
#include "app/logread/qn6000/gateways.h"
#include "app/refdata/predicates.h"
#include "platform/text/text.h"

#include <algorithm>
#include <QSet>

using namespace Qt::StringLiterals;

namespace {

QHash<QString, IpeCard> readListedCards(const DataPaths &paths)
{
    QHash<QString, IpeCard> cards;
    // Should an ID occur twice, the later row replaces the earlier one.
    for (const Row &row : referenceDatabase(paths.glbMainDbPath).query(u"SELECT * FROM IPE_CARDS"_s))
        cards.insert(row.text(u"CARD_ID"_s).toUpper(),
            {.isListed = true, .slotsUsed = row.value(u"SLOT_USED"_s).toInt(), .name = row.text(u"CARD_NAME"_s)});
    return cards;
}

/// Whether a wide card in front of it may take a slot. It may answer for the card as well, or for none behind one of
/// three slots. What is out of order there can only be that card. Those behind a 48-port card are covered already.
bool isCovered(const SlotWidth &slot, const SlotWidth &wideCard)
{
    const bool isSilent =
        slot.card == SlotText::NoCode || (wideCard.width == 3 && trimBlanks(slot.card) == trimBlanks(SlotText::Blank));
    return slot.isFree || slot.card == wideCard.card || slot.card == SlotText::Covered || isSilent;
}

}

std::optional<CardAnswer> nextCardAnswer(LogFile &log)
{
    constexpr QLatin1StringView command("IDC");
    const auto isCommand = [](const QString &line) { return line.contains(command, Qt::CaseInsensitive); };
    while (const auto line = log.nextInSection()) {
        if (!isCommand(*line))
            continue;
        const QString slot = trimBlanks(line->mid(line->indexOf(command, 0, Qt::CaseInsensitive) + command.size()));
        // The answer is the line right below the command. If the section ends there, it is empty,
        // and cardTextOf makes NoCode of it.
        const QString answer = log.nextInSection().value_or(QString());
        // The arrow marks an answer even if its text happens to contain the letters of the
        // command.
        if (!isCommand(answer) || answer.contains("=>"_L1))
            return CardAnswer{slot, answer};
        // This line is the command for the next slot. Without putting it back, that slot would be
        // skipped.
        log.putBack(); // a card may give no answer at all
        return CardAnswer{slot, {}};
    }
    return {};
}

QString cardTextOf(const QString &answer)
{
    const auto arrow = answer.indexOf("=>"_L1);
    // No arrow means that the card didn't identify itself. coverSlots treats this text as a slot
    // that is out of order.
    return arrow < 0 ? SlotText::NoCode : trimBlanks(answer.mid(arrow + 2));
}

QString partCodeBehind(const QStringList &words, QString cardText, const PartCodes &codes)
{
    for (const QString &word : words)
        cardText = ExtractPartCode(cardText, word, codes);
    return cardText;
}

QStringList cardsIn(Modules modules, const LoadedSite &site)
{
    // The choice of modules has no effect on a small system, where the slots of every cabinet that
    // is there are taken.
    const bool all = modules == Modules::All;
    QStringList cards;
    if (site.glbSysSize == Small) {
        for (const tCabinetSlot &slot : site.glbCabinetSlots)
            if (slot.sSlotKind != SlotText::NoCabinet)
                cards.append(slot.sCardCode);
    } else if (site.glbSysModel == Z1) {
        for (const tShelf &shelf : site.glbShelves.mid(1)) // there is no module 0
            if (all || shelf.bInCalculation)
                for (const tShelfSlot &slot : shelf.aSlots)
                    cards.append(slot.sCard);
    } else {
        for (const tGatewayShelf &gateway : site.glbGatewayShelves)
            if (all || isUp(gateway))
                for (const tGatewaySlot &slot : gateway.aSlots)
                    cards.append(slot.sCard);
    }
    return cards;
}

bool askVocalaneInTwoSlots(int slot, const QString &cabinet, QStringList &questionLog, const QString &boxTitle)
{
    const QString question =
        u"Is there a Vocalane configured on slots %1 and %2 of %3 ?"_s.arg(slot).arg(slot + 1).arg(cabinet);
    const QString consequence =
        u"\r\rA 'No' response indicates that slot %1 is occupied by an unidentified pack and that slot %2 is "
        "unequipped.\rIn this case slot %2 will be included in the spare IPE slot count and can be allocated as "
        "'wired for' "_s.arg(slot)
            .arg(slot + 1);
    // The box explains what a "No" leads to, while the question goes to the log without that
    // explanation.
    return askAndLog(question, questionLog, {.text = question + consequence, .title = boxTitle});
}

// Goes from left to right, because a wide card settles the slots behind it before they get their
// turn. The members of SlotWidth are references, so the changes reach the caller's slots although
// the items are const.
void coverSlots(std::span<const SlotWidth> slots, const std::function<QString(int index)> &place, QStringList &errors)
{
    const int count = int(slots.size());
    for (int i = 0; i < count; ++i) {
        const SlotWidth &card = slots[i];
        // Cuts the width at the end of the row: in the last slot a triple card gets width 1 and is
        // then passed over. It also keeps the subspan below in range.
        card.width = std::min(card.width, count - i);
        if (card.width < 2)
            continue;
        const auto behind = slots.subspan(i + 1, card.width - 1);
        if (std::ranges::all_of(behind, [&card](const SlotWidth &next) { return isCovered(next, card); })) {
            for (const SlotWidth &next : behind) {
                next.card = SlotText::Covered;
                // A dual card may answer in both of its slots with the same code. Width 0 keeps
                // the second answer from being taken for another wide card when the loop gets
                // there.
                next.width = 0;
            }
        } else if (i > 0 && slots[i - 1].card == SlotText::NoCode) {
            card.width = 1; // it begins in the slot that is out of order
        } else {
            const bool isDual = card.width == 2;
            errors.append(u"ERROR: Unrecognized configuration: %1 Width card on %2 must be followed by %3"_s.arg(
                isDual ? u"Dual"_s : u"Triple"_s, place(i), isDual ? u"1 FREE slot"_s : u"two FREE slots"_s));
        }
    }
}

PortCards readPortCards(const DataPaths &paths)
{
    PortCards cards;
    for (const Row &row : referenceDatabase(paths.glbMainDbPath).query(u"SELECT * FROM UNUSED_PORT_CARDS"_s))
        cards.insert(
            row.text(u"CARD_MNE"_s).toUpper(), {row.text(u"CARD_TYPE"_s), row.value(u"PORT_CAPACITY"_s).toInt()});
    return cards;
}

std::optional<PortCard> findPortCard(const PortCards &cards, const QString &code)
{
    // "QBDC01AA" is looked up as "QBDC01", so cards that differ only behind the sixth character
    // share one entry.
    const auto found = cards.constFind(code.left(6).toUpper());
    return found == cards.constEnd() ? std::nullopt : std::optional(*found);
}

std::optional<QString> findCardDescription(Database &engCodes, const QString &code)
{
    // Compares eight characters, regardless of case, so a code of six finds nothing where the
    // table has eight. Of several rows the first one stored is used, which keeps the result the
    // same from call to call.
    const auto rows = engCodes.query(u"SELECT DESCRIPTION FROM IPE_CARD_DESCRIPTION "
                                     "WHERE substr(ENG_CODE, 1, 8) = ? COLLATE NOCASE ORDER BY rowid LIMIT 1"_s,
        {code.left(8)});
    return rows.isEmpty() ? std::nullopt : std::optional(rows[0].text(u"DESCRIPTION"_s));
}

void warnOfUnlistedCards(const DataPaths &paths, const PartCodes &codes, LoadedSite &site)
{
    // Kept in a variable because both ends of the range must come from the same list.
    const QStringList withWidth = readListedCards(paths).keys();
    QSet<QString> listed(withWidth.begin(), withWidth.end());
    // A card counts as listed if either table knows its first six characters.
    for (const Row &row :
        referenceDatabase(paths.glbEngCodeDbPath).query(u"SELECT ENG_CODE FROM IPE_CARD_DESCRIPTION"_s))
        listed.insert(row.text(u"ENG_CODE"_s).left(6).toUpper());

    QStringList cards = cardsIn(Modules::All, site);
    for (const auto &card : std::as_const(site.glbUnusedPortCards)) // some stand in no other print
        cards.append(card->QBCode);
    // Removes equal texts wherever they stand, not only in the first slot.
    for (const tGatewayShelf &gateway : std::as_const(site.glbGatewayShelves))
        cards.removeAll(gateway.aSlots[0].sCard); // its controller

    QStringList unlisted;
    for (const QString &text : std::as_const(cards)) {
        const QString card = trimBlanks(text);
        // Leaves out repeats and shorter forms: once "QBXX01AA" is named, neither it nor "QBXX01"
        // is added again. A longer code that comes after a shorter one is still added.
        const bool isNamed = std::ranges::any_of(unlisted, [&](const QString &code) { return code.startsWith(card); });
        if (card.startsWith(codes.PartCodePrefix) && !listed.contains(card.left(6).toUpper()) && !isNamed)
            unlisted.append(card);
    }
    if (!unlisted.isEmpty())
        warnAbout(site.glbErrors,
            u"The reference data does not fit this system - It lacks these cards: %1\r"
            "    Their ports and slots may be counted wrong"_s.arg(unlisted.join(u", ")));
}

IpeCardFinder::IpeCardFinder(const DataPaths &paths, const PartCodes &codes, QStringList &questionLog)
    : m_portCards(readPortCards(paths))
    , m_listedCards(readListedCards(paths))
    , m_codes(codes)
    , m_questionLog(questionLog)
{
}

// The order of the steps matters. The ports are looked up with the code that the switch gave,
// before settleCode may put another in its place. Name and width come afterwards and so belong to
// the code that goes on.
IpeCard IpeCardFinder::find(const QString &cardText, const CardPlace &place, const QStringList &words)
{
    const bool isVocalane = cardText.contains("***UUU"_L1);
    const QString code = isVocalane ? SlotText::Vocalane : partCodeBehind(words, cardText, m_codes);

    IpeCard card;
    // Brings the code to exactly eight characters, cut or filled up with blanks. The look-ups
    // therefore run it through nameTokensOnly first.
    card.code = code.left(8).leftJustified(8);
    // Cards of type VQTTRUNK are in the table too, but get no port capacity from here.
    if (const auto ports = findPortCard(m_portCards, nameTokensOnly(card.code)); ports && ports->type != u"VQTTRUNK")
        card.portCapacity = ports->capacity;
    card.code = settleCode(card.code, place);
    describe(card, place.isOnShelf);
    return card;
}

/// The code under which a card goes on.
QString IpeCardFinder::settleCode(const QString &code, const CardPlace &place)
{
    const QString &gateway = m_codes.GatewayCardCode;
    const QString plainCode = nameTokensOnly(code);
    if (plainCode == m_codes.DiscrepancyCardCode) {
        dialogs().ask({
            .text = u"Zarvello has detected a known hardware discrepancy with \ran unrecognized card (%1) in %2.\r"
                    "A Media Gateway card, %3, will be substituted."_s.arg(plainCode, place.text, gateway),
            .icon = Icon::Information,
            .title = place.boxTitle,
        });
        // There is nothing to choose, but the substitution is logged like a question that was
        // answered with OK.
        m_questionLog << u"Media Gateway card, %1, substituted for %2 in %3."_s.arg(gateway, plainCode, place.text)
                      << u"=> OK"_s;
        return gateway;
    }

    const QString &platform = m_codes.VoxanPlatformCardCode;
    // Compared by its beginning, so further characters behind the platform code don't matter.
    if (!plainCode.startsWith(platform))
        return code;
    const Box question = {
        .text = u"Media Gateway card %1 in %2\rcan support either a VOXAN or VQT ISDN Trunk application.\r\r"
                "Is this card a platform for VOXAN application ?"_s.arg(platform, place.text),
        .title = place.boxTitle.isEmpty() ? u"Media Gateway Card"_s : place.boxTitle,
    };
    const bool isVoxan = askAndLog(
        u"Is Media Gateway card %1 in %2 a VOXAN CARD ?"_s.arg(platform, place.text), m_questionLog, question);
    // A "No" means the trunk application, and the card goes on as a media gateway card.
    return isVoxan ? code : gateway;
}

void IpeCardFinder::describe(IpeCard &card, bool isOnShelf)
{
    const QString code = nameTokensOnly(card.code);
    // Of the DSP board family, only codes that end in AA right behind the sixth character go on to
    // the look-up.
    const bool isDaughterboard = code.startsWith(m_codes.DspBoardFamilyCode()) && code.mid(6) != u"AA";
    // Such a card keeps the initial values of these fields, as if the table didn't have it. The
    // 48-port card is looked up only when it stands on a shelf.
    if (isDaughterboard || (code.startsWith(m_codes.DigitalLineCard48Code()) && !isOnShelf))
        return;
    // An unknown code gives a default card, so isListed tells the two cases apart. The fields are
    // copied one by one because the code and the port capacity found before must stay.
    const IpeCard listed = m_listedCards.value(code.left(6).toUpper());
    card.isListed = listed.isListed;
    card.slotsUsed = listed.slotsUsed;
    card.name = listed.name;
}
