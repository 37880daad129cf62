#pragma once

#include "app/common/windowposition.h"
#include "platform/windows/windows.h"

#include <memory>
#include <QTimer>

namespace Ui {
class frmCancelSend;
}

/// Stays in front of the terminal while a script runs: shows how far it is, and lets the user stop it.
class frmCancelSend : public FormWindow {
    Q_OBJECT
public:
    explicit frmCancelSend(QWidget *terminal);
    ~frmCancelSend() override;

    void opened() override;

    void setWaitingText(const QString &text);
    void startCount(int commandCount);
    void showCommandNumber(int number);
    /// It stays until the next command.
    void showTrouble(const QString &text);
    /// Seen when the user has unfolded the window.
    void showBuffer(const QByteArray &text);
    /// Folded, in the middle of the screen.
    void takeDefaultPlace();

Q_SIGNALS:
    void returnRequested();
    void cancelRequested();

protected:
    bool queryUnload(CloseReason reason) override;
    void mouseDoubleClickEvent(QMouseEvent *event) override;

private:
    void toggleBuffer();
    void refreshBuffer();

    std::unique_ptr<Ui::frmCancelSend> ui;
    clsWindowPosition mDfltCancelSendPos;
    QByteArray m_buffer;
    QTimer m_bufferRefresh;
};
