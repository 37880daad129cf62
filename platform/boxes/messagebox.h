#pragma once

#include "platform/boxes/boxes.h"
#include "platform/boxes/boxwindow.h"

/// The buttons of a box, in their order.
PLATFORM_EXPORT QList<Answer> answersOf(Buttons buttons);

/// What Esc and the window's close button answer: Cancel, No or the only OK; nothing where all answers weigh the same.
std::optional<Answer> answerOnEscape(Buttons buttons);

/// A text with an icon and up to three answers; exec() returns the answer, or Rejected for Esc and the close button.
/// Long texts scroll.
class MessageBox : public BoxWindow {
public:
    MessageBox(const Box &box, const QString &title, QWidget *owner);

    void reject() override;

private:
    void addText(const Box &box);
    void addAnswers(const Box &box);

    bool m_closesOnEscape;
};
