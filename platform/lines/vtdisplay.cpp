/*
 * Shows a terminal and turns key presses into bytes for the host. show sends received bytes
 * through the translator into the screen and starts a timer; when it runs out, refresh adjusts the
 * scroll bars and has the viewport repainted, and paintEvent draws the cells in view. The screen's
 * output holds both the replies to the host and the sequences of special keys, so show and
 * keyPressEvent each empty it at once, to emit them as answered or typed.
 */
#include "platform/lines/vtdisplay.h"

#include "platform/lines/vtscreen.h"
#include "platform/lines/vttranslator.h"
#include "platform/text/text.h"

#include <QKeyEvent>
#include <QPainter>
#include <QScrollBar>
#include <QTimer>

using namespace Qt::StringLiterals;

namespace {

constexpr int PaintAfter = 25; // milliseconds
constexpr int Margin = 3;
constexpr Qt::GlobalColor Ink = Qt::blue;
constexpr Qt::GlobalColor Paper = Qt::white;

/// Keys whose sequence depends on the emulation and on modes that the host sets.
VTermKey emulatedKey(int key)
{
    if (key >= Qt::Key_F1 && key <= Qt::Key_F12)
        return VTermKey(VTERM_KEY_FUNCTION(key - Qt::Key_F1 + 1));
    static const QHash<int, VTermKey> keys = {{Qt::Key_Up, VTERM_KEY_UP}, {Qt::Key_Down, VTERM_KEY_DOWN},
        {Qt::Key_Left, VTERM_KEY_LEFT}, {Qt::Key_Right, VTERM_KEY_RIGHT}, {Qt::Key_Home, VTERM_KEY_HOME},
        {Qt::Key_End, VTERM_KEY_END}, {Qt::Key_Insert, VTERM_KEY_INS}};
    return keys.value(key, VTERM_KEY_NONE);
}

QByteArray charactersOf(const QKeyEvent &event)
{
    static const QHash<int, QByteArray> codes = {{Qt::Key_Return, "\r"}, {Qt::Key_Enter, "\r"},
        {Qt::Key_Backspace, "\b"}, {Qt::Key_Tab, "\t"}, {Qt::Key_Escape, "\033"}, {Qt::Key_Delete, "\177"}};
    // Only Alt alone is kept back: Ctrl and Alt together still give their text.
    if (event.modifiers() == Qt::AltModifier) // the window's menus
        return {};
    // For Ctrl+C the key is 0x43, and less 0x40 that gives 3. Ctrl+@ gives a single NUL, which is
    // not an empty array and so is still sent.
    if (event.modifiers() == Qt::ControlModifier && event.key() >= Qt::Key_At && event.key() <= Qt::Key_Underscore)
        return QByteArray(1, char(event.key() - Qt::Key_At));
    return codes.value(event.key(), toAnsi(event.text()));
}

void paintCell(QPainter &painter, const QRect &area, VtScreen::Cell cell)
{
    const bool reverse = cell.style & VtScreen::Reverse;
    if (reverse)
        painter.fillRect(area, Ink);
    QFont font = painter.font();
    // The painter keeps its font from cell to cell, so it is set only where the weight changes.
    if (font.bold() != bool(cell.style & VtScreen::Bold)) {
        font.setBold(!font.bold());
        painter.setFont(font);
    }
    painter.setPen(reverse ? Paper : Ink);
    painter.drawText(area.left(), area.top() + painter.fontMetrics().ascent(), QString(QChar(cell.character)));
    if (cell.style & VtScreen::Underline)
        painter.drawLine(area.bottomLeft(), area.bottomRight());
}

}

struct VtDisplay::Data {
    VtTranslator translator{Vt220};
    std::unique_ptr<VtScreen> screen = std::make_unique<VtScreen>();
    QTimer refresh;
};

VtDisplay::VtDisplay(QWidget *parent)
    : QAbstractScrollArea(parent)
    , d(std::make_unique<Data>())
{
    QFont fixed(u"monospace"_s);
    fixed.setStyleHint(QFont::TypeWriter);
    fixed.setPointSizeF(10.5);
    setFont(fixed);
    setVerticalScrollBarPolicy(Qt::ScrollBarAlwaysOn);
    // Qt then does not clear the viewport before painting; paintEvent has to fill all of it.
    viewport()->setAttribute(Qt::WA_OpaquePaintEvent);

    d->refresh.setSingleShot(true);
    d->refresh.setInterval(PaintAfter);
    connect(&d->refresh, &QTimer::timeout, this, &VtDisplay::refresh);
}

VtDisplay::~VtDisplay() = default;

void VtDisplay::setEmulation(Emulation emulation)
{
    d->translator = VtTranslator(emulation);
}

VtDisplay::Emulation VtDisplay::emulation() const
{
    return d->translator.emulation();
}

QString VtDisplay::terminalName(Emulation emulation)
{
    // In the order of Emulation, whose value is the index: Vt220EightBit is 4 and gives "vt220".
    static const QStringList names = {u"dumb"_s, u"vt52"_s, u"vt100"_s, u"vt220"_s, u"vt220"_s, u"vt320"_s, u"vt320"_s};
    return names.value(emulation);
}

void VtDisplay::show(const QByteArray &received)
{
    const VtTranslator::Output output = d->translator.translate(received);
    d->screen->write(output.forEmulator);
    // A running timer is not started anew, or a steady stream of text would put off painting for
    // as long as it lasts.
    if (!d->refresh.isActive())
        d->refresh.start();
    const QByteArray answers = output.answers + d->translator.toHost(d->screen->takeOutput());
    if (!answers.isEmpty())
        Q_EMIT answered(answers);
}

QString VtDisplay::text() const
{
    QStringList lines;
    for (int number = 0, count = d->screen->lineCount(); number < count; ++number)
        lines += VtScreen::textOf(d->screen->line(number));
    return lines.join(u'\n');
}

void VtDisplay::clear()
{
    d->translator = VtTranslator(emulation());
    d->screen = std::make_unique<VtScreen>();
    refresh();
}

void VtDisplay::scrollToEnd()
{
    verticalScrollBar()->setValue(verticalScrollBar()->maximum());
}

QSize VtDisplay::cellSize() const
{
    // At least 1, as refresh and paintEvent divide by it.
    return {qMax(1, fontMetrics().horizontalAdvance(u'M')), qMax(1, fontMetrics().height())};
}

QSize VtDisplay::sizeHint() const
{
    const int around = 2 * (Margin + frameWidth());
    return {
        80 * cellSize().width() + around + verticalScrollBar()->sizeHint().width(), 24 * cellSize().height() + around};
}

/// The scroll bars count lines and columns.
void VtDisplay::refresh()
{
    const int rows = qMax(1, (viewport()->height() - Margin) / cellSize().height());
    const int columns = qMax(1, (viewport()->width() - Margin) / cellSize().width());

    QScrollBar *bar = verticalScrollBar();
    // Read before the maximum changes, since that can alter both the value and the comparison.
    const bool follows = bar->value() == bar->maximum();
    // Lines dropped at the front lower the number of all others: with the bar at 500 and 20 lines
    // gone, the same text is at 480. Below 0 the bar stops at 0.
    const int sameText = bar->value() - d->screen->takeDropped();
    bar->setPageStep(rows);
    bar->setMaximum(qMax(0, d->screen->lineCount() - rows));
    bar->setValue(follows ? bar->maximum() : sameText);

    horizontalScrollBar()->setPageStep(columns);
    horizontalScrollBar()->setMaximum(qMax(0, d->screen->widestLine() - columns));
    viewport()->update();
}

bool VtDisplay::event(QEvent *event)
{
    // Tab goes to the host, not to the next control.
    if (event->type() == QEvent::KeyPress && static_cast<QKeyEvent *>(event)->key() == Qt::Key_Tab) {
        keyPressEvent(static_cast<QKeyEvent *>(event));
        // Handled here, the key does not reach the base class, which would move the focus.
        return true;
    }
    // The colour of the cursor shows whether the display has the focus.
    if (event->type() == QEvent::FocusIn || event->type() == QEvent::FocusOut)
        viewport()->update();
    return QAbstractScrollArea::event(event);
}

void VtDisplay::keyPressEvent(QKeyEvent *event)
{
    QByteArray keys = charactersOf(*event);
    if (const VTermKey key = emulatedKey(event->key()); key != VTERM_KEY_NONE) {
        // The emulator writes the key's sequence into the screen's output, from where it is
        // fetched at once.
        d->screen->press(key);
        keys = d->translator.toHost(d->screen->takeOutput());
    }
    if (keys.isEmpty())
        return QAbstractScrollArea::keyPressEvent(event); // Page Up and Page Down scroll
    // Back at the end, the view follows new text again, so the host's reply is seen.
    scrollToEnd();
    Q_EMIT typed(keys);
}

void VtDisplay::paintEvent(QPaintEvent *)
{
    QPainter painter(viewport());
    painter.fillRect(viewport()->rect(), Paper);
    painter.setFont(font());

    const QSize cell = cellSize();
    const QPoint first(horizontalScrollBar()->value(), verticalScrollBar()->value());
    const auto areaOf = [&](QPoint place) {
        place -= first;
        return QRect(QPoint(Margin + place.x() * cell.width(), Margin + place.y() * cell.height()), cell);
    };

    // One more than fits, for the line that the lower edge cuts off.
    const int endLine = qMin(d->screen->lineCount(), first.y() + viewport()->height() / cell.height() + 1);
    for (int line = first.y(); line < endLine; ++line) {
        const VtScreen::Row &row = d->screen->line(line);
        // Rows are stored without the blanks at their end, so a row may be shorter than the view
        // is wide; the paper already shows there.
        const int endColumn = qMin(int(row.size()), first.x() + viewport()->width() / cell.width() + 1);
        for (int column = first.x(); column < endColumn; ++column)
            if (row[column] != VtScreen::Cell())
                paintCell(painter, areaOf({column, line}), row[column]);
    }

    if (d->screen->isCursorVisible()) {
        const QRect area = areaOf(d->screen->cursor());
        // The bottom two pixel rows of the cell, drawn after the text so as to lie over it: a
        // height of 17 moves the top down by 15.
        painter.fillRect(area.adjusted(0, area.height() - 2, 0, 0), hasFocus() ? Ink : Qt::gray);
    }
}

void VtDisplay::resizeEvent(QResizeEvent *)
{
    refresh();
}
