#include "platform/boxes/boxwindow.h"

#include "platform/boxes/boxes.h"

#include <QHBoxLayout>
#include <QKeyEvent>
#include <QPushButton>

using namespace Qt::StringLiterals;

namespace {

constexpr int Margin = 18;
constexpr int ButtonWidth = 88;

}

BoxWindow::BoxWindow(const QString &title, int topic, QWidget *owner)
    : QDialog(
        owner, Qt::CustomizeWindowHint | Qt::WindowTitleHint | Qt::WindowSystemMenuHint | Qt::WindowCloseButtonHint)
    , m_content(new QVBoxLayout)
    , m_buttons(new QHBoxLayout)
    , m_topic(topic)
{
    setWindowTitle(title);

    auto *layout = new QVBoxLayout(this);
    layout->setContentsMargins(Margin, Margin, Margin, Margin);
    layout->setSpacing(Margin);
    layout->setSizeConstraint(QLayout::SetFixedSize);
    layout->addLayout(m_content);
    layout->addLayout(m_buttons);
    m_buttons->setSpacing(8);
    m_buttons->addStretch();
}

QPushButton *BoxWindow::addButton(const QString &text)
{
    auto *button = new QPushButton(text, this);
    button->setMinimumWidth(ButtonWidth);
    m_buttons->addWidget(button);
    return button;
}

void BoxWindow::addOkAndCancel()
{
    QPushButton *ok = addButton(u"OK"_s);
    ok->setDefault(true);
    connect(ok, &QPushButton::clicked, this, &QDialog::accept);
    connect(addButton(u"Cancel"_s), &QPushButton::clicked, this, &QDialog::reject);
}

void BoxWindow::keyPressEvent(QKeyEvent *event)
{
    if (event->key() == Qt::Key_F1 && m_topic != 0)
        showHelp(m_topic);
    else
        QDialog::keyPressEvent(event);
}
