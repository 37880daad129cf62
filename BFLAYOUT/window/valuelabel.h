#pragma once

#include <QLabel>

/// A value of a page that can be changed through a question.
class ValueLabel : public QLabel {
    Q_OBJECT
public:
    using QLabel::QLabel;

    enum Gesture { Click, DoubleClick };

    /// Until then it is a plain label. Enter and the space bar do what the gesture does.
    void makeEditable(Gesture gesture);

Q_SIGNALS:
    void changeWanted();

protected:
    void mousePressEvent(QMouseEvent *event) override;
    void mouseReleaseEvent(QMouseEvent *event) override;
    void mouseDoubleClickEvent(QMouseEvent *event) override;
    void keyPressEvent(QKeyEvent *event) override;
    void paintEvent(QPaintEvent *event) override;

private:
    std::optional<Gesture> m_gesture;
};
