/*
 * Compares lines with a file of expected ones, in which <*> stands for any text. Lists that agree
 * throughout are done at once. Otherwise a table of the longest agreement between the remaining
 * lines guides a walk through both lists, so that one inserted or missing line does not make all
 * later lines differ.
 */
#include "tests/support/expectedlines.h"

#include "platform/files/files.h"

#include <QFileInfo>
#include <QRegularExpression>

using namespace Qt::StringLiterals;

namespace {

QString quoted(QString line)
{
    return u'"' + line.replace(u'\t', u"\\t"_s).replace(u'\r', u"\\r"_s) + u'"';
}

}

bool isAsExpected(const QString &expected, const QString &found, bool hasCells)
{
    static const QString anyText = u"<*>"_s;
    const qsizetype fixed = expected.indexOf(anyText);
    if (fixed < 0)
        return expected == found;
    // The literal text before the first <*> is compared first, so a regular expression is built
    // only for lines that agree that far.
    if (!found.startsWith(QStringView(expected).first(fixed)))
        return false;
    // Escaping changes <*> too, so its escaped form is what must be replaced. With cells, a<*>c
    // matches abc but not a, tab, c.
    const QString pattern = QRegularExpression::escape(expected).replace(
        QRegularExpression::escape(anyText), hasCells ? u"[^\t\n]*"_s : u"[^\n]*"_s);
    return QRegularExpression(QRegularExpression::anchoredPattern(pattern)).match(found).hasMatch();
}

QStringList lineDifferences(const QString &expectedFile, const QStringList &found)
{
    QStringList expected = QString::fromUtf8(readWholeFile(expectedFile)).split(u'\n');
    if (expected.last().isEmpty()) // each line ends in a line feed
        expected.removeLast();
    const auto matches = [hasCells = expectedFile.endsWith(u".tsv")](const QString &wanted, const QString &line) {
        return isAsExpected(wanted, line, hasCells);
    };
    if (std::ranges::equal(expected, found, matches))
        return {};

    // How many lines can agree from each two places on: one line too many then is one difference.
    QList<QList<int>> agreeing(expected.size() + 1, QList<int>(found.size() + 1));
    // Runs backwards because each entry needs those for the following lines. The additional last
    // row and column stay 0: nothing agrees after the end of a list.
    for (qsizetype e = expected.size() - 1; e >= 0; --e)
        for (qsizetype f = found.size() - 1; f >= 0; --f)
            agreeing[e][f] = matches(expected[e], found[f]) ? agreeing[e + 1][f + 1] + 1
                                                            : std::max(agreeing[e + 1][f], agreeing[e][f + 1]);

    QStringList differences;
    for (qsizetype e = 0, f = 0; e < expected.size() || f < found.size();) {
        const QString place = u"%1:%2: "_s.arg(QFileInfo(expectedFile).fileName()).arg(e + 1);
        const bool bothGoOn = e < expected.size() && f < found.size();
        // Lines are paired as replaced if skipping both loses no agreement: with a, b, c expected
        // and a, x, c found, b and x form one difference. With a, b expected and only b found,
        // skipping both would lose the match of b, so a is reported as missing. Once one list has
        // ended, the rest of the other is missing or not expected.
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
