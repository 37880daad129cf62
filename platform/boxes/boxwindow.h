#pragma once

#include <QDialog>

class QHBoxLayout;
class QPushButton;
class QVBoxLayout;

/// What the small boxes have in common: their frame with a row of buttons, and F1 for their topic.
class BoxWindow : public QDialog {
public:
    BoxWindow(const QString &title, int topic, QWidget *owner);

protected:
    /// The buttons stand at the right, in the order in which they are added.
    QPushButton *addButton(const QString &text);
    void addOkAndCancel();

    void keyPressEvent(QKeyEvent *event) override;

    QVBoxLayout *m_content;

private:
    QHBoxLayout *m_buttons;
    int m_topic;
};
