#pragma once

#include <optional>
#include <QString>
#include <QStringList>

// Rules by which readers take a line apart. Words to look for match in any letter case, blanks are the only separators
// unless said otherwise, and what is not there is an empty text.

/// Whether a word begins at one of the first positions (1 to 4) of the trimmed line, so also behind a prompt.
bool beginsNear(const QString &line, QStringView word, int lastPosition = 4);

/// What follows the first such word and the one character behind it, trimmed: "SITE ID: 4711" gives "4711" for "ID".
QString textBehind(const QString &line, QStringView word);

/// The last word of a text, back to a blank or colon. Empty when the text ends with one of them.
QString lastWord(const QString &text);

/// Cuts the first word off a text and gives it; the rest is trimmed.
QString takeWord(QString &text);
QStringView takeWord(QStringView &text);

/// The digits a text begins with.
QString leadingDigits(QStringView text);

bool beginsWithDigit(const QString &text);

/// Characters from a column on, counted from 1, as many as there are.
QString columns(const QString &line, int from, int count);

/// A letter A to Z in either case, or a digit.
bool StartsWithLetterOrIsNumber(QChar character);

/// Letters A to Z and digits only, at least one: what site, security and auxiliary IDs are made of.
bool isIdentifier(const QString &text);

/// Whether a character may stand in a card name: letter A to Z, digit, hyphen or blank.
bool IsNameToken(QChar character);

/// Every character that may not stand in a card name replaced by a blank.
QString nameTokensOnly(QString text);

/// What stands in a line of a table under a column title of its header line, trimmed. No value: no such column. A title
/// counts only with a blank behind it, so not at the very end of the header.
std::optional<QString> GetWordAfterKeyword(const QString &header, const QString &line, const QString &title);

/// The trimmed text behind "label:" in the first line that begins with it, in any letter case. No value: no such line.
std::optional<QString> FindValueAfterLabel(
    const QStringList &lines, const QString &label, const QString &separator = QStringLiteral(":"));

/// Adds "WARNING: " + text to the load's warnings.
void warnAbout(QStringList &warnings, QStringView text);
