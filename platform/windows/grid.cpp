/*
 * Shows a table without headers or in-place editing, whose leading rows and columns are fixed.
 * setSize gives each new cell an item, and the text and colour methods work on those items.
 * Without an item, writing does nothing and reading gives an empty text.
 */
#include "platform/windows/grid.h"

#include <QHeaderView>

Grid::Grid(int fixedRows, int fixedColumns, QWidget *parent)
    : QTableWidget(parent)
    , m_fixedRows(fixedRows)
    , m_fixedColumns(fixedColumns)
{
    horizontalHeader()->hide();
    verticalHeader()->hide();
    horizontalHeader()->setMinimumSectionSize(1);
    verticalHeader()->setMinimumSectionSize(1);
    verticalHeader()->setDefaultSectionSize(fontMetrics().height() + 8);
    setEditTriggers(NoEditTriggers);
    setSelectionMode(SingleSelection);
    connect(this, &QTableWidget::currentCellChanged, this, [this](int row, int column) {
        // Fixed cells can still become current through code, and -1 stands for no current cell;
        // neither is announced.
        if (row >= m_fixedRows && column >= m_fixedColumns)
            Q_EMIT enterCell(row, column);
    });
}

void Grid::setSize(int rows, int columns)
{
    const int oldRows = rowCount();
    const int oldColumns = columnCount();
    setRowCount(rows);
    setColumnCount(columns);
    for (int row = 0; row < rows; ++row) {
        // Old rows need items only in added columns, and keep their other cells: from 2 by 3 to 3
        // by 4, rows 0 and 1 get column 3, row 2 gets columns 0 to 3.
        for (int column = row < oldRows ? oldColumns : 0; column < columns; ++column) {
            auto *cell = new QTableWidgetItem;
            if (row < m_fixedRows || column < m_fixedColumns) {
                cell->setFlags(Qt::NoItemFlags);
                cell->setBackground(palette().window());
                cell->setForeground(palette().windowText());
            }
            setItem(row, column, cell);
        }
    }
}

QString Grid::text(int row, int column) const
{
    const QTableWidgetItem *cell = item(row, column);
    return cell ? cell->text() : QString();
}

void Grid::setText(int row, int column, const QString &text)
{
    if (QTableWidgetItem *cell = item(row, column))
        cell->setText(text);
}

void Grid::setColours(int row, int column, const QColor &background, const QColor &text)
{
    if (QTableWidgetItem *cell = item(row, column)) {
        cell->setBackground(background);
        cell->setForeground(text);
    }
}
