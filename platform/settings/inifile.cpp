/*
 * Holds an INI text as a list of lines, each with its bytes as written and, for headings and
 * settings, a name to find it by. Edits replace, insert or drop single lines, and content() joins
 * the written bytes again. That is how comments and spacing survive a change elsewhere.
 */
#include "platform/settings/inifile.h"

#include <algorithm>
#include <QJsonArray>
#include <QJsonDocument>
#include <QRegularExpression>

using namespace Qt::StringLiterals;

namespace {

QString unquoted(const QString &stored)
{
    if (!stored.startsWith(u'"'))
        return stored;
    // Brackets make the text the only item of a JSON array, which QJsonDocument can read. If it is
    // no valid JSON, it is returned as it stands, with its quotation marks.
    return QJsonDocument::fromJson('[' + stored.toUtf8() + ']')[0].toString(stored);
}

QString quotedIfNeeded(const QString &text)
{
    const auto isControl = [](QChar character) { return character < u' '; };
    // Blanks at the ends would be trimmed on reading, a quotation mark in front would be read as
    // JSON, and a line break would split the line.
    if (text == text.trimmed() && !text.startsWith(u'"') && std::ranges::none_of(text, isControl))
        return text;
    // The array ["a\r"] loses its brackets and leaves "a\r" in quotation marks.
    return QString::fromUtf8(QJsonDocument(QJsonArray{text}).toJson(QJsonDocument::Compact).sliced(1).chopped(1));
}

QString nameOf(const QString &section, const QString &key)
{
    // No line that was read contains a line break, so it parts section and key without doubt. The
    // heading "a\n" is no beginning of "ab\nkey".
    return section.toLower() + u'\n' + key.toLower();
}

}

IniFile::IniFile(const QByteArray &content)
{
    static const QRegularExpression heading(u"^\\[(.*?)\\]\\s*([;#].*)?$"_s);

    QString section;
    // A carriage return stays in the written bytes, so unchanged lines keep their Windows line
    // ends.
    for (const QByteArray &written : content.split('\n')) {
        const QString line = QString::fromUtf8(written).trimmed();
        const qsizetype equals = line.indexOf(u'=');
        // Headings are tested first, or "[a=b]" would be taken for a setting.
        if (const auto match = heading.match(line); match.hasMatch()) {
            section = match.captured(1).trimmed();
            m_lines.append({written, nameOf(section, {})});
        } else if (equals > 0 && !line.startsWith(u';') && !line.startsWith(u'#')) {
            m_lines.append(
                {written, nameOf(section, line.first(equals).trimmed()), unquoted(line.sliced(equals + 1).trimmed())});
        } else {
            m_lines.append({written});
        }
    }
    // This also drops the empty piece behind the last line break. content() ends each line with
    // one, so the text does not grow each time it is read and written.
    while (!m_lines.isEmpty() && m_lines.last().written.trimmed().isEmpty())
        m_lines.removeLast();
}

// Of several lines with one name the last counts.

QString IniFile::text(const QString &section, const QString &key, const QString &missing) const
{
    const QString name = nameOf(section, key);
    QString text = missing;
    for (const Line &line : m_lines)
        if (line.name == name)
            text = line.text;
    return text;
}

void IniFile::setText(const QString &section, const QString &key, const QString &text)
{
    const QString heading = nameOf(section, {});
    const Line line{(key.toLower() + u'=' + quotedIfNeeded(text)).toUtf8(), nameOf(section, key), text};
    qsizetype same = -1;
    qsizetype lastOfSection = -1; // a comment behind it may belong to the next heading
    for (qsizetype i = 0; i < m_lines.size(); ++i) {
        if (m_lines[i].name == line.name)
            same = i;
        if (m_lines[i].name.startsWith(heading))
            lastOfSection = i;
    }
    if (same >= 0) {
        // With an equal text the line stays as the user wrote it, letter case and quotation marks
        // included.
        if (m_lines[same].text != text)
            m_lines[same] = line;
    } else if (lastOfSection >= 0) {
        m_lines.insert(lastOfSection + 1, line);
    } else {
        // An empty line sets the new section apart, except at the start of an empty file.
        if (!m_lines.isEmpty())
            m_lines.emplaceBack();
        m_lines.append({(u'[' + section.toLower() + u']').toUtf8(), heading});
        m_lines.append(line);
    }
}

void IniFile::remove(const QString &section, const QString &key)
{
    // All lines of this name go, since an earlier duplicate would otherwise come to count.
    m_lines.removeIf([name = nameOf(section, key)](const Line &line) { return line.name == name; });
}

QByteArray IniFile::content() const
{
    QByteArray content;
    for (const Line &line : m_lines)
        content += line.written + '\n';
    return content;
}
