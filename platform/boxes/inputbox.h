#pragma once

#include "platform/boxes/boxes.h"
#include "platform/boxes/boxwindow.h"

class QLineEdit;

/// Asks for one line of text.
class InputBox : public BoxWindow {
public:
    InputBox(const Input &input, const QString &title, QWidget *owner);

    QString text() const;

private:
    QLineEdit *m_text;
};
