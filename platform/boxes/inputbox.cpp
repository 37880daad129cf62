/*
 * Builds a box with a prompt above one line of text, masked on request. text() returns the line as
 * it stands, however the box was closed.
 */
#include "platform/boxes/inputbox.h"

#include "platform/text/text.h"

#include <QLabel>
#include <QLineEdit>
#include <QVBoxLayout>

using namespace Qt::StringLiterals;

InputBox::InputBox(const Input &input, const QString &title, QWidget *owner)
    : BoxWindow(title, input.help, owner)
    , m_text(new QLineEdit(input.text))
{
    auto *prompt = new QLabel;
    // Keeps a prompt with "<" in it from being read as markup.
    prompt->setTextFormat(Qt::PlainText);
    prompt->setText(withLineBreaks(input.prompt));
    prompt->setWordWrap(true);
    prompt->setBuddy(m_text);
    prompt->setFixedWidth(400);
    m_content->setSpacing(10);
    m_content->addWidget(prompt);
    m_content->addWidget(m_text);
    addOkAndCancel();

    if (input.masked) {
        m_text->setEchoMode(QLineEdit::Password);
        // A star from the first key, whatever the desktop shows instead.
        m_text->setStyleSheet(u"lineedit-password-character: 42; lineedit-password-mask-delay: 0"_s);
    }
    // With everything selected, the first key replaces the given text.
    m_text->selectAll();
    m_text->setFocus();
}

QString InputBox::text() const
{
    return m_text->text();
}
