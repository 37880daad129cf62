/*
 * Reads the licences in use and the cards from a saved site survey and writes them below the
 * headings into a workbook that the user names. The survey is read before the user is asked for a
 * file, so one that fails to open ends the command without that question. An Error from any of
 * these steps ends in the same box, while a cancelled choice ends without one.
 */
#include "app/repackaging/billofmaterials.h"

#include "app/common/files.h"
#include "app/common/referencedata.h"
#include "platform/boxes/boxes.h"
#include "platform/database/database.h"
#include "platform/error/error.h"
#include "platform/workbook/workbook.h"

#include <QCoreApplication>
#include <QFileInfo>
#include <QRegularExpression>

using namespace Qt::StringLiterals;

namespace {

/// Four rows: those who read the workbook expect its items from row 5 on.
QList<QVariantList> headings(const OutputSource &source)
{
    return {
        {u"KVT BOM Report"_s},
        {GetFileBaseName(source.load.glbLoad.sFileName), source.site.glbSysType},
        {},
        {u"Part code"_s, u"Quantity"_s},
    };
}

/// Empty: the user has thought better of it.
QString askForFile(const OutputSource &source)
{
    const QString path = dialogs().saveFile({
        .title = u"KVT BOM Report"_s,
        .filter = u"BOM Files (*.xlsx)|*.xlsx|All files (*.*)|*.*"_s,
        .folder = source.settings.glbDefaultPaths[DefaultPath::OrderFiles],
        .name = GetFileBaseName(source.load.glbLoad.sFileName),
    });
    if (path.isEmpty())
        return {};
    // A relative path would depend on the current folder of the process.
    if (!QFileInfo(path).isAbsolute())
        throw Error::ofFile(Error::InvalidArgument, path, u"The path is not complete"_s);
    // Declining to overwrite gives the same empty path as cancelling the dialog.
    return mayWriteOver(path) ? path : QString();
}

}

QList<QVariantList> billOfMaterials(const QString &surveyFile, const PartCodes &codes)
{
    static const QRegularExpression wildcard(uR"(([%_\\]))"_s);
    // The prefix is to match literally in LIKE, so its wildcards get a backslash: A_B becomes A\_B
    // and does not find AXB.
    const QString prefix = QString(codes.PartCodePrefix).replace(wildcard, uR"(\\1)"_s);

    Database survey = savedSurvey(surveyFile);
    // "N/A" is excluded by name because, as text, it is greater than '0' too.
    const QList<Row> licences = survey.query(uR"(SELECT PECCODE, USED FROM Licenses WHERE PECCODE LIKE ? ESCAPE '\'
        AND USED > '0' AND USED <> 'N/A' ORDER BY rowid)"_s,
        {prefix + u'%'});
    // The underscores demand exactly six characters after the prefix. Three rows with the same
    // CardID make one item with quantity 3.
    const QList<Row> cards = survey.query(uR"(SELECT CardID, count(*) FROM AllUEM WHERE CardID LIKE ? ESCAPE '\'
        GROUP BY CardID ORDER BY CardID)"_s,
        {prefix + u"______"_s});

    QList<QVariantList> items;
    for (const Row &row : licences + cards)
        items.append(row.values());
    return items;
}

void ExportBomReport(const OutputSource &source)
{
    try {
        const QList<QVariantList> rows = headings(source) + billOfMaterials(source.paths.glbLayoutDbPath, source.codes);
        const QString path = askForFile(source);
        if (path.isEmpty())
            return;
        writeWorkbook(path, rows);
    } catch (const Error &failure) {
        dialogs().ask(
            {.text = u"Zarvello is unable to save the KVT BOM\r"_s + failure.description, .icon = Icon::Critical});
        return;
    }
    dialogs().ask({.text = u"KVT BOM has been Saved"_s, .title = QCoreApplication::applicationName()});
}
