#include "scripting/ruletables.h"

#include "platform/text/text.h"
#include "scripting/shareddata.h"

using namespace Qt::StringLiterals;

QList<Row> readRules(const clsSharedData &data, const QString &sql, const QVariantList &values)
{
    const QList<Row> rows = Database(data.sDatabaseName, data.sDatabasePass).query(sql, values);
    if (rows.isEmpty())
        throw Error(Error::NoSuchItem);
    return rows;
}

QList<AliasWord> readAliases(const clsSharedData &data, const QString &table, const QString &column)
{
    const QString sql = u"SELECT OLD_WORD, NEW_WORD FROM "_s + table + u" WHERE [COLUMN] = ? ORDER BY rowid"_s;
    QList<AliasWord> aliases;
    for (const Row &row : Database(data.sDatabaseName, data.sDatabasePass).query(sql, {column})) {
        if (row.isNull(u"OLD_WORD"_s) || row.isNull(u"NEW_WORD"_s))
            throw Error(Error::TypeMismatch);
        aliases.append({row.text(u"OLD_WORD"_s), row.text(u"NEW_WORD"_s)});
    }
    return aliases;
}

QString replaced(QString text, const QList<AliasWord> &replacements)
{
    for (const auto &[word, by] : replacements)
        text = replaceAll(text, word, by);
    return text;
}

QString conditionLine(bool first, const QString &condition)
{
    return (first ? u"If "_s : u"ElseIf "_s) + condition + u" Then"_s;
}

QString procedureText(const QString &name, const QStringList &body, const QString &message)
{
    const QStringList lines = QStringList{u"Sub "_s + name + u"()"_s} + body
        + QStringList{u"Else"_s, u"\tMsgBox \""_s + message + u'"', u"End if"_s, u"End Sub"_s};
    return lines.join(u"\r\n"_s) + u"\r\n"_s;
}
