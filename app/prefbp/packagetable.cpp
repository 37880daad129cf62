#include "app/prefbp/packagetable.h"

#include "app/prefbp/packagegrid.h"
#include "platform/windows/windows.h"

#include <QHeaderView>
#include <QPainter>

PackageTable::PackageTable(QWidget *parent)
    : Grid(0, 0, parent)
{
    constexpr int ColumnWidth = 800; // twips
    constexpr int RowHeight = 300;

    setSize(GridRows, GridColumns);
    horizontalHeader()->setDefaultSectionSize(pixels(ColumnWidth));
    verticalHeader()->setDefaultSectionSize(pixels(RowHeight));
    setSelectionMode(NoSelection); // its colours would hide those of the packages
    setHorizontalScrollBarPolicy(Qt::ScrollBarAlwaysOff);
    setVerticalScrollBarPolicy(Qt::ScrollBarAlwaysOff);
    setSizePolicy(QSizePolicy::Fixed, QSizePolicy::Fixed);
}

QSize PackageTable::sizeHint() const
{
    return QSize(horizontalHeader()->length(), verticalHeader()->length()) + 2 * frameWidth() * QSize(1, 1);
}

void PackageTable::showNames(const QStringList &names)
{
    for (int package = 0; package < names.size(); ++package)
        setText(GridRowOf(package), GridColumnOf(package), names[package]);
}

void PackageTable::showPackages(const QSet<int> &packages)
{
    const QColor silver(192, 192, 192); // places without a package

    for (int package = 0; package < GridRows * GridColumns; ++package) {
        const int row = GridRowOf(package);
        const int column = GridColumnOf(package);
        if (packages.contains(package))
            setColours(row, column, Qt::black, Qt::white);
        else
            setColours(row, column, text(row, column).isEmpty() ? silver : Qt::white, Qt::black);
    }
}

/// With a frame around the current package.
void PackageTable::paintEvent(QPaintEvent *event)
{
    Grid::paintEvent(event);
    if (!currentItem())
        return;
    QPainter painter(viewport());
    painter.setPen(QPen(palette().highlight(), 3));
    painter.drawRect(visualItemRect(currentItem()).adjusted(1, 1, -2, -2));
}
