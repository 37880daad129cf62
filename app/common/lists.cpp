/*
 * Sorts lists in place by exchanging neighbours, and only when they are strictly out of order,
 * which is what keeps equal texts in their order. The time grows with the square of the length.
 */
#include "app/common/lists.h"

#include "platform/text/text.h"

void SortKeyedRecords(QList<tKeyCount> &records, Qt::SortOrder order, Qt::CaseSensitivity letterCase)
{
    InsertionSortRecords(records, 0, records.size() - 1, order, letterCase);
}

void InsertionSortRecords(
    QList<tKeyCount> &records, qsizetype first, qsizetype last, Qt::SortOrder order, Qt::CaseSensitivity letterCase)
{
    const auto belongsInFront = [&](qsizetype place) {
        const int difference =
            checkedItem(records, place).sKey.compare(checkedItem(records, place - 1).sKey, letterCase);
        return order == Qt::AscendingOrder ? difference < 0 : difference > 0;
    };
    // The records in front of next are already sorted. An empty list gives last = -1, so nothing
    // is touched.
    for (qsizetype next = first + 1; next <= last; ++next)
        for (qsizetype place = next; place > first && belongsInFront(place); --place)
            records.swapItemsAt(place, place - 1);
}

void BubbleSortStrings(QStringList &texts, bool numeric)
{
    for (bool exchanged = true; exchanged;) {
        exchanged = false;
        for (qsizetype i = 0; i + 1 < texts.size(); ++i) {
            // The text at place 0 is only ever on the left, so toNumber never reads it.
            if (numeric ? toNumber(texts[i + 1]) < leadingNumber(texts[i]) : texts[i + 1] < texts[i]) {
                texts.swapItemsAt(i, i + 1);
                exchanged = true;
            }
        }
    }
}
