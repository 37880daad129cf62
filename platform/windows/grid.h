#pragma once

#include "platform/export.h"

#include <QTableWidget>

/// A grid whose rows and columns count from 0, fixed ones included.
class PLATFORM_EXPORT Grid : public QTableWidget {
    Q_OBJECT
public:
    Grid(int fixedRows, int fixedColumns, QWidget *parent = nullptr);

    /// New cells are empty; fixed ones are grey and out of reach.
    void setSize(int rows, int columns);

    /// Also of hidden columns.
    QString text(int row, int column) const;
    void setText(int row, int column, const QString &text);
    void setColours(int row, int column, const QColor &background, const QColor &text);

Q_SIGNALS:
    /// Another cell became the current one, by the user or by code.
    void enterCell(int row, int column);

private:
    int m_fixedRows;
    int m_fixedColumns;
};
