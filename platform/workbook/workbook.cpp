#include "platform/workbook/workbook.h"

#include "platform/error/error.h"
#include "platform/files/files.h"
#include "platform/workbook/archive.h"

#include <algorithm>
#include <clocale>
#include <QFile>
#include <QXmlStreamReader>
#include <xlsxwriter.h>

using namespace Qt::StringLiterals;

namespace {

lxw_error writeCell(lxw_worksheet *sheet, lxw_row_t row, lxw_col_t column, const QVariant &value)
{
    if (value.typeId() == QMetaType::QString)
        return worksheet_write_string(sheet, row, column, qUtf8Printable(value.toString()), nullptr);
    return value.isValid() ? worksheet_write_number(sheet, row, column, value.toDouble(), nullptr) : LXW_NO_ERROR;
}

lxw_error writeSheet(lxw_workbook *workbook, const QList<QVariantList> &rows)
{
    lxw_worksheet *sheet = workbook_add_worksheet(workbook, nullptr);
    if (!sheet)
        return LXW_ERROR_MEMORY_MALLOC_FAILED;

    QList<qsizetype> widths;
    for (lxw_row_t row = 0; row < rows.size(); ++row) {
        widths.resize(std::max(widths.size(), rows[row].size()));
        for (lxw_col_t column = 0; column < rows[row].size(); ++column) {
            if (const lxw_error fault = writeCell(sheet, row, column, rows[row][column]))
                return fault;
            widths[column] = std::max(widths[column], rows[row][column].toString().size());
        }
    }
    constexpr int Margin = 4; // capitals are wider than the digits that widths are counted in
    for (lxw_col_t column = 0; column < widths.size(); ++column)
        worksheet_set_column(sheet, column, column, double(widths[column] + Margin), nullptr);
    return LXW_NO_ERROR;
}

bool isWholeXml(const QByteArray &text)
{
    QXmlStreamReader xml(text);
    while (!xml.atEnd())
        xml.readNext();
    return !xml.hasError();
}

}

void writeWorkbook(const QString &path, const QList<QVariantList> &rows)
{
    std::setlocale(LC_NUMERIC, "C"); // the library prints its numbers with the decimal sign of the locale

    FileReplacement file(path);
    lxw_workbook *workbook = workbook_new(QFile::encodeName(file.path()).constData());
    if (!workbook)
        throw Error::ofFile(Error::PermissionDenied, path);
    const lxw_error ofSheet = writeSheet(workbook, rows);
    const lxw_error ofFile = workbook_close(workbook); // only now is anything written
    if (ofFile) // the library itself names the step, not the cause
        throw Error::ofFile(Error::PermissionDenied, path, qt_error_string());
    if (ofSheet)
        throw Error::ofFile(Error::PermissionDenied, path, QString::fromUtf8(lxw_strerror(ofSheet)));
    // The library writes each part into the temporary folder first, and packs what is there, be it only the beginning.
    if (!std::ranges::all_of(archiveMembers(readWholeFile(file.path())), isWholeXml))
        throw Error::ofFile(Error::PermissionDenied, path, u"There is no room in the temporary folder"_s);
    file.commit();
}
