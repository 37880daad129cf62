/*
 * Turns a label into a control that asks for a change by mouse or keyboard. Until makeEditable
 * sets m_gesture, the empty optional equals neither gesture, so no event emits changeWanted and no
 * line is drawn.
 */
#include "BFLAYOUT/window/valuelabel.h"

#include "BFLAYOUT/window/look.h"

#include <QKeyEvent>
#include <QMouseEvent>
#include <QPainter>

void ValueLabel::makeEditable(Gesture gesture)
{
    m_gesture = gesture;
    setCursor(Qt::WhatsThisCursor);
    setFocusPolicy(Qt::StrongFocus);
}

void ValueLabel::mousePressEvent(QMouseEvent *event)
{
    event->accept(); // or the release goes to the frame
}

void ValueLabel::mouseReleaseEvent(QMouseEvent *event)
{
    // A left click counts only when it ends on the label, so the user can still drag away to call
    // it off.
    if (m_gesture == Click && event->button() == Qt::LeftButton && rect().contains(event->position().toPoint()))
        Q_EMIT changeWanted();
}

void ValueLabel::mouseDoubleClickEvent(QMouseEvent *event)
{
    if (m_gesture == DoubleClick && event->button() == Qt::LeftButton)
        Q_EMIT changeWanted();
}

void ValueLabel::keyPressEvent(QKeyEvent *event)
{
    const int key = event->key();
    if (m_gesture && (key == Qt::Key_Return || key == Qt::Key_Enter || key == Qt::Key_Space))
        Q_EMIT changeWanted();
    else
        QLabel::keyPressEvent(event);
}

/// A line below shows where to click, also when the value is empty.
void ValueLabel::paintEvent(QPaintEvent *event)
{
    QLabel::paintEvent(event);
    if (!m_gesture)
        return;
    QPainter painter(this);
    // The line is solid with the focus and dotted without it.
    painter.setPen(QPen(Look::Caption, 1, hasFocus() ? Qt::SolidLine : Qt::DotLine));
    painter.drawLine(rect().bottomLeft(), rect().bottomRight());
}
