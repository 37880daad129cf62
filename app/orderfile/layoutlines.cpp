/*
 * Prints the slots of a surveyed system as fixed-width lines. The survey functions pass a callback
 * to fromSurvey, which opens the saved survey database and gives its errors a common opening text.
 * A query yields rows ordered by module and slot, a test drops the slots with nothing to print,
 * numberedLine or namedLine turns a row into a LayoutLine, and the writer for small or large
 * systems adds the tail. The order of rows matters: remote numbers, counted columns and power
 * supply lines come from comparing a slot with the one before it.
 */
#include "app/orderfile/layoutlines.h"

#include "app/common/referencedata.h"
#include "app/common/state/slottexts.h"
#include "app/orderfile/lines.h"
#include "app/orderfile/survey.h"
#include "BFLAYOUT/survey/codes.h"

#include <optional>

using namespace Qt::StringLiterals;

namespace {

// The order must match the list in fieldsOf, which pairs values with fields by position alone. The
// widths add up to 81 characters. Long texts are cut, except the tier: one of four characters
// throws and so ends the section. An empty row prints as "0".
constexpr Field layoutFields[] = {
    {.width = 3, .ifEmpty = u"0"}, // row
    {4}, // column
    {.width = 3, .tooLong = Field::Fail}, // tier
    {27}, // engineering code
    {17}, // slot
    {27}, // card
};

QString fieldsOf(const LayoutLine &line)
{
    return fixedLine(layoutFields, {line.row, line.column, line.tier, line.engCode, line.slot, line.card});
}

/// The pattern of a terminal number tells whether the slot's superloop is blocking, the last field which remote module
/// it is in. That number may have two digits.
void writeLargeSystemLine(TextWriter &stream, const LayoutLine &line, QChar blocking = u'X', int remote = 0)
{
    // Blocking 'B' in the second remote module ends the line in "0BXX X X2"; the defaults end it
    // in "0XXX X XX".
    writeLine(stream, fieldsOf(line) + u"0%1XX X X"_s.arg(blocking) + (remote > 0 ? QString::number(remote) : u"X"_s));
}

// A row of the survey is a slot with the module that it is in.

int slotNumber(const Row &slot)
{
    return required(slot, u"Slot_No"_s).toInt();
}

// The query for group modules does not select ModuleID, so its rows must not come here.
int moduleOf(const Row &slot)
{
    return slot.value(u"ModuleID"_s).toInt();
}

QString cardIn(const Row &slot)
{
    return slot.text(u"CardID"_s);
}

bool isFree(const Row &slot)
{
    return slot.isNull(u"CardID"_s) || isUnequipped(cardIn(slot));
}

// A reserved slot counts as holding no card. The modules on superloops use isFree and the covered
// text instead, so their reserved slots are not dropped by this test.
bool holdsCard(const Row &slot)
{
    return !isFree(slot) && cardIn(slot) != SlotText::Reserved;
}

LayoutLine numberedLine(const Row &slot)
{
    const LayoutLine place = {
        required(slot, u"Row"_s), required(slot, u"Col"_s), required(slot, u"Tier"_s), required(slot, u"EngCode"_s)};
    return place.asSlot(required(slot, u"Slot_No"_s), cardIn(slot));
}

/// Power supply and controller go by name, and their card texts stand as they are.
LayoutLine namedLine(const Row &slot)
{
    LayoutLine line = numberedLine(slot);
    if (const int number = slotNumber(slot); number == Survey::PowerSupplySlot || number == Survey::ControllerSlot) {
        line.slot = number == Survey::PowerSupplySlot ? u"PWR"_s : u"CT"_s;
        // Replaces the "N/A" that asSlot puts in for an empty text.
        line.card = cardIn(slot);
    }
    return line;
}

// The slots of one module come one after another, which the count of remote modules relies on.
// SlotID settles the order of rows with the same slot number.
QList<Row> dravonaSlots(Database &survey, int moduleType)
{
    return survey.query(u"SELECT Slot_No, CardID, ModuleID, Row, Col, Tier, EngCode, Type2, SEG0, SEG1, SEG2, SEG3 "
                        "FROM AllModules JOIN AllUEM ON ModuleID = Module_ID "
                        "WHERE Type1 = ? ORDER BY ModuleID, Slot_No, SlotID"_s,
        {moduleType});
}

// Condition, order and join are pasted into the SQL as they stand. The join comes before the WHERE
// clause, so a question mark in it would take the first value meant for the condition.
QList<Row> qnSlots(Database &survey, const QString &condition, const QString &order, const QVariantList &values,
    const QString &join = {})
{
    // Slots first, which find their module by its key: else all slots are searched for each module.
    return survey.query(u"SELECT Slot_No, CardID, ModuleID, Row, Col, Tier, EngCode "
                        "FROM AllUEMQN CROSS JOIN AllModulesQN ON ModuleID = Module_ID "
                        "%1 WHERE %2 ORDER BY %3, Slot_No, SlotID"_s.arg(join, condition, order),
        values);
}

// Opening the database is inside the try too, so its failure gets the same prefix. The error
// number is kept, and lines written before a failure are not taken back.
template <class Write> void fromSurvey(const OutputSource &source, Write write)
{
    try {
        Database survey = savedSurvey(source.paths.glbLayoutDbPath);
        write(survey);
    } catch (const Error &failure) {
        throw Error(failure.number, u"Error adding Core Module equipment Loops information"_s + failure.description);
    }
}

/// 'B' for a blocking superloop and 'N' for another, by their numbers.
QHash<QString, QChar> blockingMarks(Database &survey)
{
    // Rows come by falling rowid and insert replaces an earlier entry, so the row with the lowest
    // rowid is the one that remains.
    QHash<QString, QChar> marks;
    // Of two rows for one superloop the first counts.
    for (const Row &row : survey.query(u"SELECT SUPL_NO, Blocking FROM AllSLoops ORDER BY rowid DESC"_s))
        marks.insert(row.text(u"SUPL_NO"_s), row.value(u"Blocking"_s).toInt() == 1 ? u'B' : u'N');
    return marks;
}

/// What has no superloop does not block.
QChar blockingMark(const Row &slot, const QHash<QString, QChar> &marks)
{
    constexpr int SlotsPerSegment = 4;

    // Division rounds towards zero, so slot -1 would otherwise read SEG0.
    if (slotNumber(slot) < 0)
        return u'X';
    // Slot 9 gives 9 / 4 = 2 and looks up the superloop in SEG2; slots 0 to 3 share SEG0.
    return marks.value(slot.text(u"SEG%1"_s.arg(slotNumber(slot) / SlotsPerSegment)), u'N');
}

bool isInRemoteModule(const Row &slot)
{
    const int connection = slot.value(u"Type2"_s).toInt();
    return connection == eConnectedAs::Carrier || connection == eConnectedAs::Fiber;
}

// Remote modules are numbered from 1 by rising ModuleID. If modules 5 and 9 are remote and 7 is
// not, the lines of 5, 7 and 9 end in 1, X and 2.
void writeModulesOnSuperloops(TextWriter &stream, const OutputSource &source, int moduleType)
{
    fromSurvey(source, [&](Database &survey) {
        const QHash<QString, QChar> marks = blockingMarks(survey);
        int remotes = 0;
        std::optional<int> lastModule;
        for (const Row &slot : dravonaSlots(survey, moduleType)) {
            const bool isRemote = isInRemoteModule(slot);
            // Counted before the card test below, so a remote module without cards still uses up a
            // number. The empty lastModule differs from every ID, which lets the first module
            // count.
            if (isRemote && lastModule != moduleOf(slot))
                ++remotes;
            lastModule = moduleOf(slot);
            if (!isFree(slot) && cardIn(slot) != SlotText::Covered)
                writeLargeSystemLine(stream, namedLine(slot), blockingMark(slot, marks), isRemote ? remotes : 0);
        }
    });
}

/// In place of its column a line has a number that rises whenever the column changes.
void writeCountingColumns(TextWriter &stream, const QList<Row> &rows, int number, QString column)
{
    for (const Row &slot : rows) {
        // Skipped before the columns are compared, so a change to a column without cards does not
        // raise the number.
        if (!holdsCard(slot))
            continue;
        LayoutLine line = numberedLine(slot);
        // The exchange stores the new column and returns the previous one. Starting with number 1
        // and column 3, the columns 3, 3, 5 print as 01, 01, 02. A column that comes back later
        // counts as new.
        if (std::exchange(column, line.column) != line.column)
            ++number;
        line.column = withDigits(number, 2);
        writeLargeSystemLine(stream, line);
    }
}

}

LayoutLine LayoutLine::asPowerSupply() const
{
    return asSlot(u"PWR"_s, Survey::PowerSupply);
}

// This line's own slot and card are ignored; the four parts of its place are carried over.
LayoutLine LayoutLine::asSlot(const QString &number, const QString &cardText) const
{
    return {row, column, tier, engCode, number, cardText.isEmpty() ? u"N/A"_s : cardText};
}

void writeSmallSystemLine(TextWriter &stream, const LayoutLine &line)
{
    writeLine(stream, fieldsOf(line) + u"xx x x"_s);
}

void writeLayoutCoreModules(TextWriter &stream, const OutputSource &source)
{
    fromSurvey(source, [&](Database &survey) {
        for (const Row &slot : dravonaSlots(survey, eModuleKind::Core))
            if (holdsCard(slot))
                writeLargeSystemLine(stream, namedLine(slot));
    });
}

void writeLayoutGroupModules(TextWriter &stream, const OutputSource &source)
{
    fromSurvey(source, [&](Database &survey) {
        const QList<Row> rows =
            survey.query(u"SELECT Slot_No, CardID, Row, Col, Tier, AllGroups.EngCode AS EngCode "
                         "FROM AllGroups JOIN AllModules USING (GroupID) JOIN AllUEM ON ModuleID = Module_ID "
                         "ORDER BY ModuleID, Slot_No, SlotID"_s);
        for (const Row &slot : rows) {
            if (!holdsCard(slot))
                continue;
            // namedLine would print "PWR" for whatever card sits in the power supply slot, and
            // "CT" for the controller slot, so it is used just for a power supply card in its own
            // slot. The rest keep their numbers.
            const bool isPower = slotNumber(slot) == Survey::PowerSupplySlot && cardIn(slot) == Survey::PowerSupply;
            writeLargeSystemLine(stream, isPower ? namedLine(slot) : numberedLine(slot));
        }
    });
}

void writeLayoutIpeModules(TextWriter &stream, const OutputSource &source)
{
    writeModulesOnSuperloops(stream, source, eModuleKind::Ipe);
}

void writeLayoutIgsModules(TextWriter &stream, const OutputSource &source)
{
    writeModulesOnSuperloops(stream, source, eModuleKind::InterGroup);
}

void writeLayoutCallServersQN(TextWriter &stream, const OutputSource &source)
{
    fromSurvey(source, [&](Database &survey) {
        const QList<Row> rows = qnSlots(survey, u"Type = ?"_s, u"ModuleID"_s, {eModuleKindQN::CallServer});
        // Column 0 prints as 00. If the first card is in another column, the numbers start at 01.
        writeCountingColumns(stream, rows, 0, u"0"_s);
    });
}

void writeLayoutGatewaysQN(TextWriter &stream, const OutputSource &source)
{
    fromSurvey(source, [&](Database &survey) {
        // An expander that the user has added has the highest ID, but belongs in the column of its gateway.
        const QString gatewayOfExpander =
            u"LEFT JOIN (SELECT min(ModuleID) AS GatewayID, Col AS GatewayCol, SuperLoop AS GatewayLoop, "
            "ShelfNo AS GatewayShelf FROM AllModulesQN WHERE Type = %1 GROUP BY Col, SuperLoop, ShelfNo) "
            "ON Type = %2 AND GatewayCol = Col AND GatewayLoop = SuperLoop AND GatewayShelf = ShelfNo"_s
                .arg(eModuleKindQN::Gateway)
                .arg(eModuleKindQN::Expander);
        // With gateways 3 and 4 and an expander 9 beside gateway 3, the sort keys (3, 3), (3, 9),
        // (4, 4) put the expander second. The subquery has one row for each place, which keeps the
        // join from doubling an expander's slots. Where no gateway matches, GatewayID is null and
        // the module's own ID counts.
        const QList<Row> rows =
            qnSlots(survey, u"Type IN (?, ?, ?) AND EngCode <> ?"_s, u"coalesce(GatewayID, ModuleID), ModuleID"_s,
                {eModuleKindQN::Gateway, eModuleKindQN::Expander, eModuleKindQN::Cabinet, source.codes.MGXpecEngCode},
                gatewayOfExpander);
        // first() needs a row. Its column gets number 01 even if that slot holds no card.
        if (!rows.isEmpty())
            writeCountingColumns(stream, rows, 1, required(rows.first(), u"Col"_s));
    });
}

void writeLayoutSmallQN(TextWriter &stream, const OutputSource &source)
{
    fromSurvey(source, [&](Database &survey) {
        std::optional<int> lastModule;
        for (const Row &slot : qnSlots(survey, u"Type IN (?, ?)"_s, u"Module_No, ShelfNo"_s,
                 {eModuleKindQN::Gateway, eModuleKindQN::Expander})) {
            if (!holdsCard(slot))
                continue;
            // The order system expects a power supply first, and in place of each module's controller.
            const bool isController = lastModule != moduleOf(slot) && slotNumber(slot) == 0;
            // A first module with cards in slots 0 and 1 prints PWR, 1. If its slot 0 holds none,
            // slot 1 comes first and also prints PWR, 1. A later module without a card in slot 0
            // gets no PWR line.
            if (isController || !lastModule)
                writeSmallSystemLine(stream, numberedLine(slot).asPowerSupply());
            if (!isController)
                writeSmallSystemLine(stream, numberedLine(slot));
            lastModule = moduleOf(slot);
        }
    });
}
