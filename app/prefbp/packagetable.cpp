/*
 * Draws the packages of a release as a grid of fixed cells, with marked packages in reversed
 * colours and a frame around the current one. showNames() must run before showPackages(), which
 * reads the cell texts to tell unused places from packages. setRoom() gives the space there is,
 * and sizeHint() turns it into a size that shows whole cells.
 */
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
    setSizePolicy(QSizePolicy::Fixed, QSizePolicy::Fixed);
}

void PackageTable::setRoom(const QSize &room)
{
    m_room = room;
    // Makes the layout ask for sizeHint() again; the size policy is fixed, so the hint decides the
    // size.
    updateGeometry();
}

QSize PackageTable::sizeHint() const
{
    const QSize frame = 2 * frameWidth() * QSize(1, 1);
    const QSize all(horizontalHeader()->length(), verticalHeader()->length());
    const QSize room = m_room - frame;

    const int bar = style()->pixelMetric(QStyle::PM_ScrollBarExtent, nullptr, this);
    // A vertical bar takes width and can thereby call for a horizontal one. With cells of 53 by
    // 20, the grid is 848 by 500. In a room of 860 by 410 with bars of 16, the rows do not fit,
    // and 848 exceeds the 844 left, so both bars appear.
    const int right = all.height() > room.height() ? bar : 0;
    const int bottom = all.width() > room.width() - right ? bar : 0;
    const QSize shown = (room - QSize(right, bottom)).boundedTo(all);
    // Cuts off the part of a cell at the edge: 844 by 394 shrinks to 795 by 380, which is 15
    // columns and 19 rows.
    const QSize cut(shown.width() % horizontalHeader()->defaultSectionSize(),
        shown.height() % verticalHeader()->defaultSectionSize());
    return shown - cut + QSize(right, bottom) + frame;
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
    // The cells are painted first, or they would cover the frame.
    Grid::paintEvent(event);
    if (!currentItem())
        return;
    QPainter painter(viewport());
    painter.setPen(QPen(palette().highlight(), 3));
    // The pen is 3 pixels wide and reaches one pixel to either side of its line, so the rectangle
    // is drawn inwards to stay within the cell.
    painter.drawRect(visualItemRect(currentItem()).adjusted(1, 1, -2, -2));
}
