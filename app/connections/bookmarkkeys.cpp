#include "app/connections/bookmarkkeys.h"

#include "platform/settings/settings.h"

#include <QCryptographicHash>

using namespace Qt::StringLiterals;

namespace {

constexpr int DigestSize = 16;
const QString noteSection = u"Bookmark"_s;

QString digestOf(const QString &text)
{
    const QByteArray hash = QCryptographicHash::hash(text.toUtf8(), QCryptographicHash::Sha256);
    return QString::fromLatin1(hash.toHex().first(DigestSize));
}

}

BookmarkKeys::BookmarkKeys(const QString &book, const QString &keyInUse)
    : m_setting(u"Keys"_s + digestOf(book))
    , m_keyInUse(keyInUse)
{
    for (const QString &note : Settings(u"Zarvello"_s).text(noteSection, m_setting).split(u' ', Qt::SkipEmptyParts))
        m_notes.insert(note.left(DigestSize), note.mid(DigestSize));
}

bool BookmarkKeys::isOfOtherKey(const QString &scrambled) const
{
    const QString passwords = digestOf(scrambled);
    const QString key = digestOf(passwords + m_keyInUse);
    return m_notes.value(passwords, key) != key;
}

void BookmarkKeys::note(const QStringList &allScrambled) const
{
    QStringList notes;
    for (const QString &scrambled : allScrambled) {
        const QString passwords = digestOf(scrambled);
        notes.append(passwords + m_notes.value(passwords, digestOf(passwords + m_keyInUse)));
    }
    Settings(u"Zarvello"_s).setText(noteSection, m_setting, notes.join(u' '));
}
