#include "platform/settings/inifile.h"

#include <algorithm>
#include <QJsonArray>
#include <QJsonDocument>

using namespace Qt::StringLiterals;

namespace {

QString unquoted(const QString &stored)
{
    if (!stored.startsWith(u'"'))
        return stored;
    return QJsonDocument::fromJson('[' + stored.toUtf8() + ']')[0].toString(stored);
}

QString quotedIfNeeded(const QString &text)
{
    const auto isControl = [](QChar character) { return character < u' '; };
    if (text == text.trimmed() && !text.startsWith(u'"') && std::ranges::none_of(text, isControl))
        return text;
    return QString::fromUtf8(QJsonDocument(QJsonArray{text}).toJson(QJsonDocument::Compact).sliced(1).chopped(1));
}

}

IniSections readIni(const QByteArray &content)
{
    IniSections sections;
    QString section;
    for (const QString &whole : QString::fromUtf8(content).split(u'\n')) {
        const QString line = whole.trimmed();
        const qsizetype equals = line.indexOf(u'=');
        if (line.startsWith(u'[') && line.endsWith(u']'))
            section = line.sliced(1).chopped(1).trimmed().toLower();
        else if (equals > 0 && !line.startsWith(u';'))
            sections[section][line.first(equals).trimmed().toLower()] = unquoted(line.sliced(equals + 1).trimmed());
    }
    return sections;
}

QByteArray iniContent(const IniSections &sections)
{
    QStringList lines;
    for (const auto &[section, texts] : sections.asKeyValueRange()) {
        lines.append(u'[' + section + u']');
        for (const auto &[key, text] : texts.asKeyValueRange())
            lines.append(key + u'=' + quotedIfNeeded(text));
        lines.append(QString());
    }
    return lines.join(u'\n').toUtf8();
}
