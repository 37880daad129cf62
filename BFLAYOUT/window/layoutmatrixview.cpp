/*
 * Turns the text of a matrix, laid out there with bars, into a scrolling picture. setRtf() cuts
 * each line at its bars into pieces that keep their line number and the positions of both bars,
 * and the rest is computed from these. areaOf() scales a piece to pixels, paintEvent() chooses by
 * its line how to draw it, and scrollToMark() brings the first bold piece into view. Pixel sizes
 * depend on the widget's font and are worked out at each use.
 */
#include "BFLAYOUT/window/layoutmatrixview.h"

#include "BFLAYOUT/survey/codes.h"
#include "BFLAYOUT/window/look.h"
#include "platform/richtext/richtext.h"

#include <QCoreApplication>
#include <QPainter>
#include <QScrollBar>
#include <QTextBlock>
#include <QTextCursor>
#include <QTextDocument>
#include <QWheelEvent>

using namespace Qt::StringLiterals;

namespace {

// The lines of the text below those of the tiers.
enum { PlinthLine = Survey::TiersInColumn, ColumnLine, RowLine, LineCount };

constexpr int CharactersInColumn = 13;
constexpr int ColumnsInView = 5;
constexpr qreal Corner = 3;
constexpr QColor Steel(0x4a, 0x5a, 0x6e);

QColor faceColour(const QString &label)
{
    if (label.startsWith(u"CORE"))
        return {0xfb, 0xe3, 0xb0};
    if (label.startsWith(u"NET"))
        return {0xcd, 0xe8, 0xd2};
    if (label.startsWith(u"IPE"))
        return {0xcf, 0xe1, 0xf6};
    return {0xe0, 0xdc, 0xee};
}

void drawFreeTier(QPainter &painter, const QRectF &face)
{
    painter.setPen(QPen(Look::Rule, 1, Qt::DashLine));
    painter.drawRoundedRect(face, Corner, Corner);
}

/// A face plate with a row of cards below its name.
void drawModule(QPainter &painter, const QRectF &face, const QString &label, const QColor &mark)
{
    const QColor colour = faceColour(label);
    QLinearGradient shade(face.topLeft(), face.bottomLeft());
    shade.setColorAt(0, colour.lighter(106));
    shade.setColorAt(1, colour);
    painter.setBrush(shade);
    painter.setPen(mark.isValid() ? QPen(mark, 2) : QPen(colour.darker(150), 1));
    painter.drawRoundedRect(face, Corner, Corner);

    constexpr int Cards = 16;
    // On a face 100 high the cards take 64 to 96, and the name is centred in what is left above
    // them.
    const QRectF cage = face.adjusted(6, face.height() * 0.64, -4, -4);
    const qreal pitch = cage.width() / Cards;
    for (int card = 0; card < Cards; ++card)
        painter.fillRect(
            QRectF(cage.left() + card * pitch, cage.top(), pitch * 0.6, cage.height()), colour.darker(122));

    QFont font = painter.font();
    font.setBold(mark.isValid());
    painter.setFont(font);
    painter.setPen(mark.isValid() ? mark : Steel.darker(170));
    painter.drawText(QRectF(face.topLeft(), QPointF(face.right(), cage.top())), Qt::AlignCenter, label);
}

/// The name of the row in a bracket that spans its columns, in the middle of what is in view of them.
void drawRowName(QPainter &painter, const QRectF &area, const QRectF &view, const QString &name)
{
    // The view is widened by a full name on both sides, so what is seen of a wide enough row never
    // gets narrower than its name. With halfName 30, a view from 0 to 400 and a row from 380 to
    // 1000, seen is 380 to 460 and the name is centred on 420: it slides out of view instead of
    // running over the row to the left.
    const qreal halfName = painter.fontMetrics().horizontalAdvance(name) / 2.0 + 8;
    const QRectF seen = area.intersected(view.adjusted(-2 * halfName, 0, 2 * halfName, 0));
    const QPointF middle = seen.center();
    painter.setPen(Look::Rule.darker(125));
    for (const auto &[end, towardsName] : {std::pair(area.left(), -halfName), std::pair(area.right(), halfName)})
        painter.drawPolyline(QPolygonF({{end, middle.y() - 5}, {end, middle.y()}, middle + QPointF(towardsName, 0)}));
    painter.setPen(Look::Caption);
    painter.drawText(seen, Qt::AlignCenter | Qt::TextDontClip, name);
}

}

LayoutMatrixView::LayoutMatrixView(QWidget *parent)
    : QAbstractScrollArea(parent)
{
    setFrameShape(NoFrame);
    setFocusPolicy(Qt::NoFocus);
    setVerticalScrollBarPolicy(Qt::ScrollBarAlwaysOff);
    QFont smaller = font();
    // QFontInfo gives a size in points even for a font that was set in pixels, where QFont itself
    // would give -1.
    smaller.setPointSizeF(QFontInfo(smaller).pointSizeF() * 0.9);
    setFont(smaller);
}

void LayoutMatrixView::setRtf(const QByteArray &rtf)
{
    QTextDocument document;
    readRtf(rtf, document);
    m_plainText = document.toPlainText();
    setAccessibleDescription(m_plainText);

    m_pieces.clear();
    QTextCursor cursor(&document);
    for (QTextBlock block = document.begin(); block.isValid(); block = block.next()) {
        const QString line = block.text();
        // A line is expected to begin with a bar: the search starts at its second character. Each
        // closing bar opens the next piece, and text after the last bar is dropped. "|AB||CD|"
        // gives AB from 0 to 3 and CD from 4 to 7.
        for (int first = 0, last; (last = int(line.indexOf(u'|', first + 1))) > 0; first = last) {
            if (last == first + 1) // the aisle between two rows
                continue;
            // charFormat() tells of the character before the cursor, hence the 1. For bars at 0
            // and 13 that is character 6, so one in the middle decides for the whole piece.
            cursor.setPosition(block.position() + (first + last) / 2 + 1);
            const QTextCharFormat format = cursor.charFormat();
            m_pieces.append(
                {block.blockNumber(), first, last, line.sliced(first + 1, last - first - 1).remove(u'~').trimmed(),
                    format.font().bold() ? format.foreground().color() : QColor()});
        }
    }
    scrollToMark();
    viewport()->update();
}

QSize LayoutMatrixView::sizeHint() const
{
    return {qCeil(ColumnsInView * CharactersInColumn * characterWidth()),
        lineTop(LineCount) + horizontalScrollBar()->sizeHint().height()};
}

void LayoutMatrixView::paintEvent(QPaintEvent *)
{
    QPainter painter(viewport());
    painter.setRenderHint(QPainter::Antialiasing);
    // Narrow contents are centred, wide ones follow the scroll bar: 400 in a view of 600 start at
    // 100, 1000 scrolled by 300 start at -300.
    const int left = qMax(0, (viewport()->width() - contentWidth()) / 2) - horizontalScrollBar()->value();
    const int top = qMax(0, (viewport()->height() - lineTop(LineCount)) / 2);
    for (const Piece &piece : std::as_const(m_pieces)) {
        const QRectF area = areaOf(piece).translated(left, top).adjusted(3.5, 1.5, -3.5, -0.5);
        if (!area.intersects(viewport()->rect()))
            continue;
        // drawModule() leaves its gradient and perhaps a bold font in the painter, and
        // drawFreeTier() sets no brush: without the reset a free tier would be filled like the
        // module before it.
        painter.setFont(font());
        painter.setBrush(Qt::NoBrush);
        if (piece.line == RowLine) {
            drawRowName(painter, area, viewport()->rect(), piece.text);
        } else if (piece.line == ColumnLine) {
            painter.setPen(Steel);
            painter.drawText(area, Qt::AlignCenter, piece.text);
        } else if (piece.line == PlinthLine) {
            painter.setPen(Steel);
            painter.setBrush(Steel);
            painter.drawRoundedRect(area, 1.5, 1.5);
        } else if (piece.text.isEmpty()) {
            drawFreeTier(painter, area);
        } else {
            drawModule(painter, area, piece.text, piece.mark);
        }
    }
}

void LayoutMatrixView::resizeEvent(QResizeEvent *)
{
    horizontalScrollBar()->setValue(0); // a narrower view may have scrolled further than this one needs
    scrollToMark();
}

/// There is only one way to go.
void LayoutMatrixView::wheelEvent(QWheelEvent *event)
{
    QCoreApplication::sendEvent(horizontalScrollBar(), event);
}

/// A column is as wide as its longest label needs.
qreal LayoutMatrixView::characterWidth() const
{
    QFont bold = font();
    bold.setBold(true);
    return (QFontMetrics(bold).horizontalAdvance(u"CORENET 0,0"_s) + 18.0) / CharactersInColumn;
}

int LayoutMatrixView::lineHeight(int line) const
{
    const int text = fontMetrics().height();
    return line < PlinthLine ? text * 5 / 2 + 4 : line == PlinthLine ? text / 2 + 2 : text + 6;
}

int LayoutMatrixView::lineTop(int line) const
{
    return line == 0 ? 0 : lineTop(line - 1) + lineHeight(line - 1);
}

int LayoutMatrixView::contentWidth() const
{
    // Counts on the last line with pieces to reach as far right as any line above it.
    return m_pieces.isEmpty() ? 0 : qRound(m_pieces.last().last * characterWidth());
}

QRectF LayoutMatrixView::areaOf(const Piece &piece) const
{
    const qreal unit = characterWidth();
    return QRect(qRound(piece.first * unit), lineTop(piece.line), qRound((piece.last - piece.first) * unit),
        lineHeight(piece.line));
}

void LayoutMatrixView::scrollToMark()
{
    QScrollBar *bar = horizontalScrollBar();
    const int width = viewport()->width();
    bar->setRange(0, qMax(0, contentWidth() - width));
    bar->setPageStep(width);
    bar->setSingleStep(qRound(CharactersInColumn * characterWidth()));

    const auto marked = std::ranges::find_if(m_pieces, [](const Piece &piece) { return piece.mark.isValid(); });
    if (marked == m_pieces.end())
        return;
    const QRect area = areaOf(*marked).toRect();
    // Moves no further than needed. In a view 500 wide, a module from 600 to 699 takes the bar
    // from 0 to 200, from 900 to 600, and leaves it at 300. The left edge wins when the module is
    // wider than the view.
    bar->setValue(qMin(area.left(), qMax(bar->value(), area.right() + 1 - width)));
}
