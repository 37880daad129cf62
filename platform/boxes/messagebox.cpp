/*
 * Lays out a text, an icon and the answer buttons, and ends the dialog with the chosen answer as
 * its result. answersOf() sets which buttons appear and in what order; answerOnEscape() derives
 * from them whether the box can be closed without a button, and reject() keeps to that. A text
 * higher than half the screen scrolls, with its last paragraph held in view below if that is short
 * enough.
 */
#include "platform/boxes/messagebox.h"

#include "platform/text/text.h"

#include <QHBoxLayout>
#include <QLabel>
#include <QPixmap>
#include <QPushButton>
#include <QScreen>
#include <QScrollArea>
#include <QScrollBar>

using namespace Qt::StringLiterals;

namespace {

constexpr int IconSize = 40;
constexpr int NarrowestText = 240;
constexpr int WidestText = 660;

/// A label as wide as its lines, within limits. Its text can be marked and copied.
std::unique_ptr<QLabel> textLabel(const QString &text)
{
    auto label = std::make_unique<QLabel>();
    label->setTextFormat(Qt::PlainText);
    label->setTextInteractionFlags(Qt::TextSelectableByMouse);
    label->setAlignment(Qt::AlignLeft | Qt::AlignTop);
    label->setText(text);
    // Measured before word wrap is on, while the hint is still the width of the longest line. A
    // line of 100 pixels gives a label of 240, one of 900 gives 660 and wraps.
    const int width = qBound(NarrowestText, label->sizeHint().width(), WidestText);
    label->setWordWrap(true);
    label->setFixedSize(width, label->heightForWidth(width));
    return label;
}

QScrollArea *scrolling(const QString &text, int height)
{
    auto *area = new QScrollArea;
    QLabel *label = textLabel(text).release();
    label->setMargin(6);
    // The margin is added outside the text: a label of 660 becomes 672, so the lines break where
    // they did before. The height is then measured again.
    label->setFixedWidth(label->width() + 2 * label->margin());
    label->setFixedHeight(label->heightForWidth(label->width()));
    area->setWidget(label);
    area->setBackgroundRole(QPalette::Base);
    area->setHorizontalScrollBarPolicy(Qt::ScrollBarAlwaysOff);
    // The horizontal bar is off, so the width must leave room for the vertical bar and the frame,
    // or the text would be cut.
    area->setFixedSize(label->width() + area->verticalScrollBar()->sizeHint().width() + 2 * area->frameWidth(), height);
    return area;
}

QString buttonText(Answer answer)
{
    switch (answer) {
    case Answer::Cancel:
        return u"Cancel"_s;
    case Answer::Abort:
        return u"&Abort"_s;
    case Answer::Retry:
        return u"&Retry"_s;
    case Answer::Ignore:
        return u"&Ignore"_s;
    case Answer::Yes:
        return u"&Yes"_s;
    case Answer::No:
        return u"&No"_s;
    default:
        return u"OK"_s;
    }
}

}

QList<Answer> answersOf(Buttons buttons)
{
    switch (buttons) {
    case Buttons::OkCancel:
        return {Answer::Ok, Answer::Cancel};
    case Buttons::AbortRetryIgnore:
        return {Answer::Abort, Answer::Retry, Answer::Ignore};
    case Buttons::YesNoCancel:
        return {Answer::Yes, Answer::No, Answer::Cancel};
    case Buttons::YesNo:
        return {Answer::Yes, Answer::No};
    default:
        return {Answer::Ok};
    }
}

std::optional<Answer> answerOnEscape(Buttons buttons)
{
    const QList<Answer> answers = answersOf(buttons);
    // The order decides: Yes, No and Cancel give Cancel, Yes and No give No. Abort, Retry and
    // Ignore contain none of the three and give nothing.
    for (const Answer answer : {Answer::Cancel, Answer::No, Answer::Ok})
        if (answers.contains(answer))
            return answer;
    return std::nullopt;
}

MessageBox::MessageBox(const Box &box, const QString &title, QWidget *owner)
    : BoxWindow(title, box.help, owner)
    , m_closesOnEscape(answerOnEscape(box.buttons).has_value())
{
    setWindowFlag(Qt::WindowCloseButtonHint, m_closesOnEscape);
    setWindowFlag(Qt::WindowStaysOnTopHint, box.onTop);
    addText(box);
    addAnswers(box);
}

void MessageBox::addText(const Box &box)
{
    auto *row = new QHBoxLayout;
    row->setSpacing(16);
    m_content->addLayout(row);
    if (box.icon != Icon::None) {
        auto *icon = new QLabel;
        icon->setPixmap(boxIcon(box.icon, IconSize, devicePixelRatioF()));
        row->addWidget(icon, 0, Qt::AlignTop);
    }

    QString text = withLineBreaks(box.text);
    // Line breaks at the end would add height, and two of them would make the last paragraph
    // empty.
    while (text.endsWith(u'\n'))
        text.chop(1);
    auto *column = new QVBoxLayout;
    column->setSpacing(12);
    row->addLayout(column);
    row->addStretch();

    const int highest = screen()->availableGeometry().height() / 2;
    // A label that is too high is never released to the layout, so its unique_ptr deletes it.
    if (auto whole = textLabel(text); whole->height() <= highest) {
        column->addWidget(whole.release(), 1, Qt::AlignVCenter);
        return;
    }
    // Most long texts end with what they ask or say about their lines. This stays in view; other ends are lines, too.
    const qsizetype gap = text.lastIndexOf(u"\n\n"_s);
    auto question = textLabel(text.mid(gap + 2));
    // On a screen 1000 pixels high the limit is 500, and a last paragraph of up to 250 stays below
    // the scrolling part. Without a gap the label made above is dropped.
    if (gap < 0 || question->height() > highest / 2) {
        column->addWidget(scrolling(text, highest));
        return;
    }
    column->addWidget(scrolling(text.left(gap).trimmed(), highest));
    column->addWidget(question.release());
}

void MessageBox::addAnswers(const Box &box)
{
    const QList<Answer> answers = answersOf(box.buttons);
    // A preset that is not among the buttons gives way to the first one: No in a box with OK and
    // Cancel presets OK.
    const Answer preset = answers.contains(box.preset) ? box.preset : answers.constFirst();
    for (const Answer answer : answers) {
        QPushButton *button = addButton(buttonText(answer));
        // done() does not pass through reject(), so the buttons work even where Esc does not.
        connect(button, &QPushButton::clicked, this, [this, answer] { done(static_cast<int>(answer)); });
        if (answer == preset) {
            button->setDefault(true);
            button->setFocus();
        }
    }
    if (box.helpButton) {
        QPushButton *help = addButton(u"Help"_s);
        // Keeps Help from becoming the default button when it gets the focus.
        help->setAutoDefault(false);
        connect(help, &QPushButton::clicked, this, [topic = box.help] { showHelp(topic); });
    }
}

void MessageBox::reject()
{
    // QDialog sends both Esc and the close button here, so doing nothing keeps the box open.
    if (m_closesOnEscape)
        QDialog::reject();
}
