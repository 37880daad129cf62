#pragma once

#include <QHash>
#include <QStringList>

/// Which key the passwords of an address book were stored with, as far as this user has seen it. The book has no place
/// for that. The notes stand in the user's settings, where keys may stand, too: whoever has only the book learns
/// nothing from them.
class BookmarkKeys {
public:
    BookmarkKeys(const QString &book, const QString &keyInUse);

    /// Passwords without a note pass for those of the key in use.
    bool isOfOtherKey(const QString &scrambled) const;

    /// Notes the key in use for passwords without a note, and forgets those that the book has no more.
    void note(const QStringList &allScrambled) const;

private:
    QString m_setting;
    QString m_keyInUse;
    QHash<QString, QString> m_notes; // digests of keys by those of passwords
};
