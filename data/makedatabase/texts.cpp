#include "data/makedatabase/texts.h"

#include "platform/settings/settings.h"

using namespace Qt::StringLiterals;

namespace {

struct Key {
    QString name;
    int least = 0;
    int most = 0; ///< 0: a password
};

const Key keys[] = {
    {u"databasepassword"_s},
    {u"surveypassword"_s},
    {u"adminpassword"_s},
    {u"accesscode"_s},
    {u"pdtpassword"_s},
    {u"orderfilekey"_s, 1, 255},
    {u"addressbookkey"_s, 128, 159},
    {u"siteshift"_s, 1, 18},
};

QString faultOf(const Key &key, const QString &value)
{
    if (value.isEmpty())
        return u"%1 is missing"_s.arg(key.name);
    const int number = value.toInt();
    if (key.most == 0 || (number >= key.least && number <= key.most))
        return {};
    return u"%1 must be a number from %2 to %3"_s.arg(key.name).arg(key.least).arg(key.most);
}

}

QStringList brokenKeys(const SourceFile &file)
{
    QStringList faults;
    for (const Key &key : keys)
        if (const QString fault = faultOf(key, secret(key.name)); !fault.isEmpty())
            faults.append(file.shown + u": "_s + fault);
    return faults;
}

QStringList brokenScriptLines(const SourceFile &file)
{
    QStringList shortLines;
    bool inSection = false;
    const QList<QByteArray> lines = textOf(file).split('\n');
    for (qsizetype i = 0; i < lines.size(); ++i) {
        if (lines[i].trimmed().isEmpty() || lines[i].startsWith('\''))
            continue;
        if (inSection && !lines[i].contains("{end}") && lines[i].count('\t') < 3)
            shortLines.append(u"%1:%2: the line has fewer than three TABs"_s.arg(file.shown).arg(i + 1));
        inSection = !lines[i].contains("{end}"); // any other line outside is a heading
    }
    QStringList faults;
    addFaults(faults, shortLines);
    return faults;
}
