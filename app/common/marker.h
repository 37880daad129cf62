#pragma once

#include <QByteArray>
#include <QString>

/// A line without the blanks and colons at its end.
QByteArrayView withoutFillers(QByteArrayView line);

/// One item of a search: a plain text in capitals, or "A|B" for both on one line. The line's letter case doesn't count.
struct Marker {
    explicit Marker(const QString &text);

    /// Where the marker begins in the line, A further left than B; -1: nowhere.
    qsizetype start(QByteArrayView line) const;

    bool inAnyOrder(QByteArrayView line) const;

    /// Whether nothing but blanks follows, for "A|B" also colons, and nothing else stands between the two.
    bool endsLine(QByteArrayView line) const;

    QByteArray first;
    QByteArray second;
};
