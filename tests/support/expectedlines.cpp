#include "tests/support/expectedlines.h"

#include "platform/files/files.h"

#include <QFileInfo>
#include <QRegularExpression>

using namespace Qt::StringLiterals;

namespace {

bool matches(const QString &expected, const QString &found)
{
    const QString anyText = u"<*>"_s;
    if (!expected.contains(anyText))
        return expected == found;
    const QString pattern =
        QRegularExpression::escape(expected).replace(QRegularExpression::escape(anyText), u"[^\n]*"_s);
    return QRegularExpression(QRegularExpression::anchoredPattern(pattern)).match(found).hasMatch();
}

QString quoted(QString line)
{
    return u'"' + line.replace(u'\t', u"\\t"_s).replace(u'\r', u"\\r"_s) + u'"';
}

}

QStringList lineDifferences(const QString &expectedFile, const QStringList &found)
{
    QStringList expected = QString::fromUtf8(readWholeFile(expectedFile)).split(u'\n');
    expected.removeLast(); // each line ends in a line feed

    // How many lines can agree from each two places on: one line too many then is one difference.
    QList<QList<int>> agreeing(expected.size() + 1, QList<int>(found.size() + 1));
    for (qsizetype e = expected.size() - 1; e >= 0; --e)
        for (qsizetype f = found.size() - 1; f >= 0; --f)
            agreeing[e][f] = matches(expected[e], found[f]) ? agreeing[e + 1][f + 1] + 1
                                                            : std::max(agreeing[e + 1][f], agreeing[e][f + 1]);

    QStringList differences;
    for (qsizetype e = 0, f = 0; e < expected.size() || f < found.size();) {
        const QString place = u"%1:%2: "_s.arg(QFileInfo(expectedFile).fileName()).arg(e + 1);
        const bool bothGoOn = e < expected.size() && f < found.size();
        if (bothGoOn && matches(expected[e], found[f]))
            ++e, ++f;
        else if (bothGoOn && agreeing[e + 1][f + 1] == agreeing[e][f])
            differences.append(place + u"found %1, expected %2"_s.arg(quoted(found[f++]), quoted(expected[e++])));
        else if (bothGoOn ? agreeing[e + 1][f] >= agreeing[e][f + 1] : e < expected.size())
            differences.append(place + u"missing "_s + quoted(expected[e++]));
        else
            differences.append(place + u"not expected "_s + quoted(found[f++]));
    }
    return differences;
}
