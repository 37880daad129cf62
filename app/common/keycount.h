#pragma once

#include <algorithm>
#include <QList>
#include <QString>

/// How often a text was met.
struct tKeyCount {
    QString sKey;
    int iCount = 0;
};

/// Ascending, whatever the letter case; equal texts keep their order.
inline void SortKeyedRecords(QList<tKeyCount> &records)
{
    std::stable_sort(records.begin(), records.end(), [](const tKeyCount &one, const tKeyCount &other) {
        return one.sKey.compare(other.sKey, Qt::CaseInsensitive) < 0;
    });
}
