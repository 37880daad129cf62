#pragma once

#include "app/common/state/outputsource.h"
#include "app/reports/rtf.h"
#include "platform/database/database.h"

#include <functional>

// What the equipment sections of the detailed report share.

QList<Row> querySurvey(const DataPaths &paths, const QString &sql, const QVariantList &values = {});

/// The slots of the modules that meet a condition, in the order of modules and slots, each with its module's columns.
/// Modules are called m, slots s.
QList<Row> slotsOfOlderFamily(const DataPaths &paths, const QString &condition, const QVariantList &values);
QList<Row> slotsOfLaterFamily(const DataPaths &paths, const QString &condition, const QVariantList &values);

/// 0 for Null.
int numberIn(const Row &row, const QString &column);

/// "004" for "4"; what is no number stays as it is.
QString zeroFilled(const QString &number, int digits);

/// The card of a cabinet's slot, or else what the slot is used for.
QString cardIn(const tCabinetSlot &slot);

/// A card's code in a field of twelve characters.
QString cardField(const Row &slot);

struct CardCount {
    QString code;
    double count = 0; // a card that takes two slots may come to a half
};

/// How many slots hold each card, by its code. Slots with the given text don't count, nor do the places of power
/// supply and controller.
QList<CardCount> countCards(const QList<Row> &cardSlots, QLatin1StringView leftOut);

/// Totals name a card by the first eight characters of its code. Those of media gateways add "-CS" and "-SS".
enum class CodeField { Short, WithServerSuffix };

void writeTotalsHead(RtfWriter &rtf, const Rtf &heading, CodeField field = CodeField::Short);

/// Code, quantity and description of each card, and the space below the table.
void writeTotals(
    RtfWriter &rtf, const OutputSource &source, const QList<CardCount> &cards, CodeField field = CodeField::Short);

/// Stands in the place of a list: "... not defined".
void writeNotDefined(RtfWriter &rtf, const QString &what);

void writeNoteOnUnlistedEquipment(RtfWriter &rtf);

/// For tables whose failure only ends their rows, not the report.
void untilFailure(const std::function<void()> &writeRows);
