#pragma once

#include "platform/error/error.h"

#include <QStringList>

struct tCabinetSlot;
struct tShelf;

// Sorting and shortening of lists. In all sorts equal texts keep their order.

/// How often a text was met.
struct tKeyCount {
    QString sKey;
    int iCount = 0;
};

void SortKeyedRecords(QList<tKeyCount> &records, Qt::SortOrder order, Qt::CaseSensitivity letterCase);

/// The same for the records from one place to another, both included. Fails with NoSuchItem outside the list.
void InsertionSortRecords(
    QList<tKeyCount> &records, qsizetype first, qsizetype last, Qt::SortOrder order, Qt::CaseSensitivity letterCase);

/// Ascending, by the characters of the texts or by the numbers they hold. Among numbers a text that is none fails with
/// TypeMismatch, unless it is the first.
void BubbleSortStrings(QStringList &texts, bool numeric);

/// Fails with NoSuchItem outside the list.
template <class Item> void RemoveArrayItem(QList<Item> &items, qsizetype place)
{
    if (place < 0 || place >= items.size())
        throw Error(Error::NoSuchItem, QStringLiteral("Subscript out of Range"));
    items.removeAt(place);
}

/// Takes the card tables of a site, its size and two of its counts, and leaves all of them as they are.
inline void GuardedNoOp(const QList<tShelf> &, const QList<tCabinetSlot> &, int, int, int) { }
