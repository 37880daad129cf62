/*
 * Gives the sections of the detailed report their common means: queries that join modules and
 * slots of the saved survey, fixed-width card fields, and tables of card totals. Rows from a query
 * are counted by card code, and the counts are then written with descriptions from the reference
 * database. The head and the body of such a table must be given the same code field, because it
 * sets both the column stops and the width of the code. Sections can wrap their reading in
 * untilFailure() to keep what was written before an error.
 */
#include "app/reports/detailed/equipment.h"

#include "app/common/referencedata.h"
#include "app/common/state/slottexts.h"
#include "app/common/words.h"
#include "platform/error/error.h"
#include "platform/text/text.h"

#include <algorithm>
#include <map>
#include <optional>

using namespace Qt::StringLiterals;

namespace {

/// Columns of one name, such as DECT, are the slot's.
const QString SlotQuery =
    u"SELECT s.*, m.* FROM %1 m JOIN %2 s ON m.ModuleID = s.Module_ID WHERE %3 ORDER BY m.ModuleID, s.Slot_No"_s;

QString codeInField(const QString &code, CodeField field)
{
    // A code of 10 characters is cut to 8, but one that ends in -CS or -SS keeps all 10 and gets
    // one blank if the field allows for the suffix.
    const bool isServer = field == CodeField::WithServerSuffix && (code.endsWith(u"-CS") || code.endsWith(u"-SS"));
    return code.leftJustified(isServer ? 11 : 8, u' ', true);
}

/// The blanks that fill the field count.
std::optional<QString> description(Database &engCodes, const QString &field)
{
    // A field with any other character is not looked up at all, and counts as having no
    // description.
    if (!std::ranges::all_of(field, IsNameToken))
        return {};
    // Compares as many leading characters as the field has, whatever the letter case. If several
    // codes begin alike, the earliest row wins.
    const QList<Row> found = engCodes.query(u"SELECT DESCRIPTION FROM IPE_CARD_DESCRIPTION "
                                            "WHERE substr(ENG_CODE, 1, ?) = ? COLLATE NOCASE ORDER BY rowid LIMIT 1"_s,
        {field.size(), field});
    return found.isEmpty() ? std::nullopt : std::optional(found.first().text(u"DESCRIPTION"_s));
}

/// The switch lists the slots of IPE applications as unequipped, though they are not spare. The survey cannot tell how
/// many they are: its user frees slots and fills others.
qsizetype slotsOfApplications(const LoadedSite &site)
{
    qsizetype unequipped = std::ranges::count(site.glbCabinetSlots, SlotText::Unequipped, cardIn);
    for (const tShelf &shelf : site.glbShelves)
        if (shelf.bInCalculation)
            unequipped += std::ranges::count(shelf.aSlots, SlotText::Unequipped, &tShelfSlot::sCard);
    for (const tGatewayShelf &gateway : site.glbGatewayShelves)
        if (gateway.lgStatus == eGatewayStatus::Up)
            unequipped += std::ranges::count(gateway.aSlots, SlotText::Free, &tGatewaySlot::sCard);
    // With 6 slots listed as unequipped and 4 of them spare, 2 belong to applications. The result
    // can be zero or less, in which case writeTotals() adds no remark.
    return unequipped - site.glbSpareIpeSlots;
}

}

QList<Row> querySurvey(const DataPaths &paths, const QString &sql, const QVariantList &values)
{
    return savedSurvey(paths.glbLayoutDbPath).query(sql, values);
}

QList<Row> slotsOfOlderFamily(const DataPaths &paths, const QString &condition, const QVariantList &values)
{
    // The condition becomes part of the SQL text, and the values are bound to its question marks
    // in order. It can name the columns of the module as m and those of the slot as s.
    return querySurvey(paths, SlotQuery.arg(u"AllModules", u"AllUEM", condition), values);
}

QList<Row> slotsOfLaterFamily(const DataPaths &paths, const QString &condition, const QVariantList &values)
{
    return querySurvey(paths, SlotQuery.arg(u"AllModulesQN", u"AllUEMQN", condition), values);
}

int numberIn(const Row &row, const QString &column)
{
    // Null and text that is no number both read as 0. Where that matters, the caller must test for
    // null first.
    return row.value(column).toInt();
}

QString zeroFilled(const QString &number, int digits)
{
    // 7 with three digits becomes 007. A longer number is not cut, and text that is no number
    // comes back unchanged.
    return isNumeric(number) ? u"%1"_s.arg(toInt32(toNumber(number)), digits, 10, QChar(u'0')) : number;
}

QString cardIn(const tCabinetSlot &slot)
{
    // Without a card code, the kind of slot stands in for it, except that a free slot gives its
    // card name.
    if (slot.sCardCode != u"Not Available")
        return slot.sCardCode;
    return slot.sSlotKind == SlotText::Free ? slot.sCardName : slot.sSlotKind;
}

QString cardField(const Row &slot)
{
    return trimBlanks(slot.text(u"CardID"_s)).leftJustified(12, u' ', true);
}

QList<CardCount> countCards(const QList<Row> &cardSlots, QLatin1StringView leftOut)
{
    // The key is in lower case, so codes that differ only in case share one entry, which shows the
    // spelling met first. The map also sorts the result by that key.
    std::map<QString, CardCount> byCode; // whatever the letter case
    for (const Row &slot : cardSlots) {
        const QString code = slot.text(u"CardID"_s);
        // Negative slot numbers and slots without a card code are not counted.
        if (numberIn(slot, u"Slot_No"_s) >= 0 && !slot.isNull(u"CardID"_s)
            && code.compare(leftOut, Qt::CaseInsensitive) != 0)
            ++byCode.try_emplace(code.toLower(), CardCount{code}).first->second.count;
    }

    QList<CardCount> cards;
    for (const auto &[key, card] : byCode)
        cards.append(card);
    return cards;
}

void writeTotalsHead(RtfWriter &rtf, const Rtf &heading, CodeField field)
{
    rtf.heading(heading);
    rtf.tableHead(
        field == CodeField::Short ? QList{1220, 1872} : QList{1520, 2172}, {{u"Code", u"Qty.", u"Description"}});
}

void writeTotals(RtfWriter &rtf, const OutputSource &source, const QList<CardCount> &cards, CodeField field)
{
    Database engCodes = referenceDatabase(source.paths.glbEngCodeDbPath);
    // Worked out once for the whole table, since it depends on the site and not on the card.
    const qsizetype occupied = slotsOfApplications(source.site);
    for (const auto &[code, count] : cards) {
        const QString shownCode = codeInField(code, field);
        QList<Rtf> cells{shownCode, numberText(count).rightJustified(3)};
        // A description from the database comes first; the remark on applications appears only for
        // unequipped slots that have none. Other codes without a description get a row of two
        // cells.
        if (const auto text = description(engCodes, shownCode))
            cells.append(*text);
        else if (isUnequipped(code) && occupied > 0)
            cells.append(QString::number(occupied) + u" of the unequipped slots are occupied by IPE Application(s)"_s);
        rtf.row(cells);
    }
    rtf.line();
    rtf.line();
}

void writeNotDefined(RtfWriter &rtf, const QString &what)
{
    rtf.line();
    rtf.line(what + u" not defined"_s);
    rtf.line();
}

void writeNoteOnUnlistedEquipment(RtfWriter &rtf)
{
    rtf.line();
    rtf.line(u"Note that the Peripheral equipment does not identify any AEM and ");
    rtf.line(u"associated Applications, nor any EPE equipment, which may exist.");
    rtf.line();
}

void untilFailure(const std::function<void()> &writeRows)
{
    try {
        // Rows written before the error stay in the report. Exceptions of other types pass through
        // to the caller.
        writeRows();
    } catch (const Error &) {
        return;
    }
}
