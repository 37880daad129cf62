/*
 * Lays one editor at a time, a text box or an editable list, over a card cell and reports what the
 * user enters. Opening fills the editor from the cell and keeps the card in m_card, against which
 * the validators and validate() measure the text. Enter, a choice from the list and the loss of
 * focus lead to validate(), which emits cardEntered only after a change; hide() closes without it.
 * Nothing here writes to the cell, so that is left to the receiver of the signal.
 */
#include "BFLAYOUT/window/cardeditors.h"

#include "platform/text/text.h"
#include "platform/text/typed.h"

#include <QComboBox>
#include <QKeyEvent>
#include <QLineEdit>
#include <QTableWidget>
#include <QValidator>

using namespace Qt::StringLiterals;

namespace {

constexpr int TypedLength = 10;
constexpr int LongestCard = 12;

/// Keeps a card to one line, and cuts what is typed or pasted to the room that is left. A longer card that is there
/// already stays whole, and can be shortened key by key.
class CardValidator : public QValidator {
public:
    CardValidator(int limit, const QString &card, QObject *parent)
        : QValidator(parent)
        , m_limit(limit)
        , m_card(card)
    {
    }

    State validate(QString &text, int &cursor) const override
    {
        cursor = int(withoutControls(text.left(cursor)).size());
        text = withoutControls(text);
        if (fits(text)) {
            m_text = text;
            return Acceptable;
        }
        // Letters go from just before the cursor, where the new ones are. With a limit of 10,
        // pasting XYZW behind QBAL01AA makes 12 letters; W and Z are removed and QBAL01AAXY stays.
        while (cursor > 0 && !fits(text))
            text.remove(--cursor, 1);
        // Where nothing of it fits, the box takes it back, and can still undo what was before.
        return fits(text) && text != m_text ? Acceptable : Invalid;
    }

private:
    bool fits(const QString &text) const { return text.size() <= m_limit || isRestOfCard(text); }

    bool isRestOfCard(const QString &text) const
    {
        // Each letter must occur in the card behind the one found before it. For the card
        // ABCDEFGHIJKL, ABCDEFGHIJL passes with its 11 letters, but ABCDEFGHIJKX fails at X.
        qsizetype from = 0;
        return std::ranges::all_of(text, [&](QChar letter) { return (from = m_card.indexOf(letter, from) + 1) > 0; });
    }

    int m_limit;
    // Refers to the member of CardEditors, so each newly opened card counts without a new
    // validator.
    const QString &m_card;
    mutable QString m_text; ///< the last one that fitted
};

}

bool isWithAlt(const QKeyEvent &key)
{
    return key.modifiers().testFlag(Qt::AltModifier) && !key.text().isEmpty();
}

CardEditors::CardEditors(QTableWidget *grid)
    : m_grid(grid)
    , txtCardOption(new QLineEdit(grid->viewport()))
    , cboCardOption(new QComboBox(grid->viewport()))
{
    txtCardOption->setValidator(new CardValidator(TypedLength, m_card, this));
    txtCardOption->setAlignment(Qt::AlignCenter);

    // This comes first: until the list is editable it has no line edit to take the validator and
    // the alignment.
    cboCardOption->setEditable(true);
    cboCardOption->setInsertPolicy(QComboBox::NoInsert);
    cboCardOption->setCompleter(nullptr);
    cboCardOption->setValidator(new CardValidator(LongestCard, m_card, this));
    cboCardOption->lineEdit()->setAlignment(Qt::AlignCenter);
    connect(cboCardOption, &QComboBox::activated, this, &CardEditors::validate);

    for (QWidget *editor : std::initializer_list<QWidget *>{txtCardOption, cboCardOption}) {
        editor->hide();
        editor->setFocusPolicy(Qt::ClickFocus);
        editor->installEventFilter(this);
    }
    for (const QLineEdit *line : {txtCardOption, cboCardOption->lineEdit()})
        connect(line, &QLineEdit::textEdited, this, &CardEditors::tellLength); // the mouse can paste, too
}

void CardEditors::setIndex(int index)
{
    txtCardOption->setObjectName(u"txtCardOption_%1"_s.arg(index));
    cboCardOption->setObjectName(u"cboCardOption_%1"_s.arg(index));
}

void CardEditors::openTextBox(const QTableWidgetItem &cell)
{
    open(txtCardOption, cell);
}

void CardEditors::openList(const QTableWidgetItem &cell, const QStringList &choices)
{
    cboCardOption->clear();
    cboCardOption->addItems(choices);
    // A card that is not among the choices gives -1; open() then writes its text into the line.
    // Filling the list emits no activated, which only the user causes.
    cboCardOption->setCurrentIndex(int(choices.indexOf(cell.text())));
    open(cboCardOption, cell);
}

void CardEditors::open(QWidget *editor, const QTableWidgetItem &cell)
{
    hide();
    m_open = editor;
    // Must be set before setText, as the validator lets a text beyond the limit through only by
    // comparing it with m_card.
    m_card = withoutControls(cell.text());
    openLine()->setText(m_card);
    openLine()->selectAll();

    QPalette colours = m_grid->palette();
    colours.setBrush(QPalette::Base, cell.background());
    colours.setBrush(QPalette::Text, cell.foreground());
    editor->setPalette(colours);
    // The rectangle is in coordinates of the viewport, which is the parent of both editors.
    editor->setGeometry(m_grid->visualItemRect(&cell));
    editor->show();
}

QLineEdit *CardEditors::openLine() const
{
    return m_open == txtCardOption ? txtCardOption : cboCardOption->lineEdit();
}

void CardEditors::validate()
{
    // An untouched text returns before the trimming, so merely opening a card with blanks around
    // it changes nothing.
    if (!m_open || openLine()->text() == m_card)
        return;
    // Stored before the signal, so that the loss of focus that follows Enter finds no further
    // change.
    m_card = trimBlanks(openLine()->text());
    if (openLine()->text() != m_card)
        openLine()->setText(m_card);
    // Sends a copy, because a receiver that opens another cell changes m_card during the call.
    Q_EMIT cardEntered(QString(m_card));
}

void CardEditors::hide()
{
    // m_open is cleared before the focus moves: the event filter then disregards the FocusOut, and
    // nothing is handed over.
    QWidget *editor = std::exchange(m_open, nullptr);
    if (!editor)
        return;
    // Hiding an editor that has the focus would let Qt pass it to some other widget than the grid.
    if (editor->hasFocus())
        m_grid->setFocus();
    editor->hide();
}

void CardEditors::tellLength()
{
    const qsizetype length = openLine()->text().size();
    // The text box brings the message at exactly 10 letters, the list from 11 on. Other lengths
    // send an empty text.
    const bool atLimit = m_open == txtCardOption ? length == TypedLength : length > TypedLength;
    Q_EMIT status(atLimit ? u"Card ID can not exceed 10 digits"_s : QString());
}

bool CardEditors::eventFilter(QObject *editor, QEvent *event)
{
    if (editor != m_open)
        return false;
    switch (event->type()) {
    case QEvent::KeyPress: {
        const auto &key = *static_cast<QKeyEvent *>(event);
        if (key.key() == Qt::Key_Return || key.key() == Qt::Key_Enter) {
            validate();
            m_grid->setFocus();
            return true;
        }
        // Ignored but filtered, the key skips the box and goes on to its parents.
        event->setAccepted(!isWithAlt(key));
        return isWithAlt(key);
    }
    case QEvent::KeyRelease:
        // Also covers a key that the validator refused, after which no textEdited need come.
        tellLength();
        return false;
    case QEvent::FocusOut:
        // Opening the drop-down list or a context menu takes the focus only for a while and does
        // not end the entry.
        if (static_cast<QFocusEvent *>(event)->reason() != Qt::PopupFocusReason)
            validate();
        return false;
    case QEvent::Wheel: // would change the card under a passing pointer
        event->ignore();
        return true;
    default:
        return false;
    }
}
