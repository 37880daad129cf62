#include "app/common/words.h"
#include "platform/text/text.h"

#include <algorithm>
#include <functional>

using namespace Qt::StringLiterals;

bool beginsNear(const QString &line, QStringView word, int lastPosition)
{
    const auto start = trimBlanks(line).indexOf(word, 0, Qt::CaseInsensitive);
    return start >= 0 && start < lastPosition;
}

QString textBehind(const QString &line, QStringView word)
{
    const auto start = line.indexOf(word, 0, Qt::CaseInsensitive);
    return start < 0 ? QString() : trimBlanks(line.mid(start + word.size() + 1));
}

QString lastWord(const QString &text)
{
    return text.mid(std::max(text.lastIndexOf(u' '), text.lastIndexOf(u':')) + 1);
}

QString takeWord(QString &text)
{
    QStringView rest = text;
    const QString word = takeWord(rest).toString();
    text = rest.toString();
    return word;
}

QStringView takeWord(QStringView &text)
{
    text = trimBlanks(text);
    const auto end = std::find(text.begin(), text.end(), u' ') - text.begin();
    const QStringView word = text.first(end);
    text = trimBlanks(text.sliced(end));
    return word;
}

QString leadingDigits(QStringView text)
{
    return text.first(std::find_if_not(text.begin(), text.end(), isDigit) - text.begin()).toString();
}

bool beginsWithDigit(const QString &text)
{
    return !text.isEmpty() && isDigit(text.front());
}

QString columns(const QString &line, int from, int count)
{
    return line.mid(from - 1, count);
}

bool StartsWithLetterOrIsNumber(QChar character)
{
    const QChar letter = character.toUpper();
    return isDigit(character) || (letter >= u'A' && letter <= u'Z');
}

bool isIdentifier(const QString &text)
{
    return !text.isEmpty() && std::all_of(text.begin(), text.end(), StartsWithLetterOrIsNumber);
}

bool IsNameToken(QChar character)
{
    return StartsWithLetterOrIsNumber(character) || character == u'-' || character == u' ';
}

QString nameTokensOnly(QString text)
{
    std::replace_if(text.begin(), text.end(), std::not_fn(IsNameToken), QChar(u' '));
    return text;
}

std::optional<QString> GetWordAfterKeyword(const QString &header, const QString &line, const QString &title)
{
    // A blank in front makes the first title like all others, and keeps the positions of the line.
    const qsizetype start = QString(u' ' + header).indexOf(u' ' + title + u' ');
    if (start < 0)
        return {};
    qsizetype next = header.indexOf(u' ', start);
    while (next < header.size() && header[next] == u' ')
        ++next;
    return trimBlanks(line.mid(start, next - start));
}

std::optional<QString> FindValueAfterLabel(const QStringList &lines, const QString &label, const QString &separator)
{
    for (QString line : lines)
        if (line.remove(u'\t').startsWith(label + separator, Qt::CaseInsensitive))
            return trimBlanks(line.mid(line.indexOf(separator) + separator.size()));
    return {};
}

void warnAbout(QStringList &warnings, QStringView text)
{
    warnings.append(u"WARNING: "_s + text.toString());
}
