#pragma once

#include "platform/export.h"

#include <memory>
#include <QAbstractScrollArea>

/// The screen of a terminal and the lines that have scrolled off it. Text is blue. However much is shown, it is
/// painted once, a moment later.
class PLATFORM_EXPORT VtDisplay : public QAbstractScrollArea {
    Q_OBJECT
public:
    enum Emulation { Tty, Vt52, Vt100, Vt220, Vt220EightBit, Vt320, Vt320EightBit };
    Q_ENUM(Emulation)

    explicit VtDisplay(QWidget *parent = nullptr);
    ~VtDisplay() override;

    /// Vt220 unless set.
    void setEmulation(Emulation emulation);
    Emulation emulation() const;

    /// What a host calls this terminal: "dumb", "vt52", "vt100", "vt220", "vt320".
    static QString terminalName(Emulation emulation);

    using QAbstractScrollArea::show;
    /// Windows-1252 text and control codes, in pieces of any size.
    void show(const QByteArray &received);

    /// The kept lines and the screen, separated by LF, without blanks at their ends.
    QString text() const;
    void clear();

    /// Brings the last line into view. The view follows new text unless the user has scrolled back.
    void scrollToEnd();

    QSize sizeHint() const override;

Q_SIGNALS:
    /// Nothing is echoed here.
    void typed(const QByteArray &keys);
    /// The host has asked something of its terminal.
    void answered(const QByteArray &answers);

protected:
    bool event(QEvent *event) override;
    void keyPressEvent(QKeyEvent *event) override;
    void paintEvent(QPaintEvent *event) override;
    void resizeEvent(QResizeEvent *event) override;

private:
    void refresh();
    QSize cellSize() const;

    struct Data;
    std::unique_ptr<Data> d;
};
