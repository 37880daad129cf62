#include "platform/boxes/boxes.h"

#include <QPainter>
#include <QPainterPath>
#include <QPixmap>

namespace {

// All shapes are drawn on a square of 48 by 48.
constexpr qreal Side = 48;
constexpr QPointF Centre(Side / 2, Side / 2);

constexpr QColor Blue(0x2f, 0x6f, 0xb3);
constexpr QColor Amber(0xf2, 0xb1, 0x2a);
constexpr QColor Red(0xc8, 0x3a, 0x36);
constexpr QColor Dark(0x3a, 0x2d, 0x0a);

void drawDisc(QPainter &painter, const QColor &colour)
{
    painter.setPen(Qt::NoPen);
    painter.setBrush(colour);
    painter.drawEllipse(Centre, 21, 21);
}

void drawTriangle(QPainter &painter, const QColor &colour)
{
    painter.setPen(QPen(colour, 5, Qt::SolidLine, Qt::RoundCap, Qt::RoundJoin));
    painter.setBrush(colour);
    painter.drawPolygon(QPolygonF({{24, 7}, {43, 40}, {5, 40}}));
}

/// A bar and its point, as in "!" and, upside down, in "i".
void drawBarAndPoint(QPainter &painter, const QColor &colour, QLineF bar, QPointF point)
{
    painter.setPen(QPen(colour, 5, Qt::SolidLine, Qt::RoundCap));
    painter.drawLine(bar);
    painter.setPen(Qt::NoPen);
    painter.setBrush(colour);
    painter.drawEllipse(point, 3, 3);
}

void drawQuestionMark(QPainter &painter, const QColor &colour)
{
    QPainterPath hook(QPointF(17.5, 18.5));
    hook.cubicTo(17.5, 9.5, 30.5, 9.5, 30.5, 18.5);
    hook.cubicTo(30.5, 23.5, 24, 23.5, 24, 29);
    painter.setPen(QPen(colour, 4.5, Qt::SolidLine, Qt::RoundCap, Qt::RoundJoin));
    painter.setBrush(Qt::NoBrush);
    painter.drawPath(hook);
    painter.setPen(Qt::NoPen);
    painter.setBrush(colour);
    painter.drawEllipse(QPointF(24, 36), 3, 3);
}

void drawCross(QPainter &painter, const QColor &colour)
{
    painter.setPen(QPen(colour, 5, Qt::SolidLine, Qt::RoundCap));
    painter.drawLine(QLineF(16.5, 16.5, 31.5, 31.5));
    painter.drawLine(QLineF(31.5, 16.5, 16.5, 31.5));
}

}

QPixmap boxIcon(Icon icon, int size, qreal pixelRatio)
{
    QPixmap pixmap(QSize(size, size) * pixelRatio);
    pixmap.setDevicePixelRatio(pixelRatio);
    pixmap.fill(Qt::transparent);
    QPainter painter(&pixmap);
    painter.setRenderHint(QPainter::Antialiasing);
    painter.scale(size / Side, size / Side);

    switch (icon) {
    case Icon::None:
        break;
    case Icon::Information:
        drawDisc(painter, Blue);
        drawBarAndPoint(painter, Qt::white, QLineF(24, 22, 24, 34), QPointF(24, 13.5));
        break;
    case Icon::Exclamation:
        drawTriangle(painter, Amber);
        drawBarAndPoint(painter, Dark, QLineF(24, 17, 24, 28), QPointF(24, 36));
        break;
    case Icon::Critical:
        drawDisc(painter, Red);
        drawCross(painter, Qt::white);
        break;
    case Icon::Question:
        drawDisc(painter, Blue);
        drawQuestionMark(painter, Qt::white);
        break;
    }
    return pixmap;
}
