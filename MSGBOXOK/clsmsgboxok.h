#pragma once

#include "MSGBOXOK/export.h"
#include "platform/components/components.h"
#include "platform/windows/windows.h"

/// The icons that the message window shows.
enum eMsgBoxStyle {
    msgboxokIconCritical = 32513,
    msgboxokIconQuestion = 32514,
    msgboxokIconExclamation = 32515,
    msgboxokIconInformation = 32516
};

/// A message above all other windows that does not block its caller. The caller waits until the user has read it:
///
///     message->Show();
///     waitFor([&] { return message->bAcknowledged || !message->UserInterfacehWnd(); });
class MSGBOXOK_EXPORT clsMsgBoxOK : public Component {
    Q_OBJECT
public:
    clsMsgBoxOK();
    ~clsMsgBoxOK() override;

    void Show();
    void closeWindow() override;

    /// nullptr: no window is open.
    QWidget *UserInterfacehWnd() const;

    QString sCaption;
    QString sText; ///< CR, LF and CR LF are each one line break
    int eIcon = 0; ///< an eMsgBoxStyle; any other number shows none
    int iFontColor = 0; ///< red in the low byte, then green and blue
    bool bAcknowledged = false; ///< OK was pressed, and the window is closed

Q_SIGNALS:
    void ExitingForm(CloseReason UnloadMode);

private:
    struct Window;
    std::unique_ptr<Window> m_window;
};

/// Makes the class known as "zvMsgBoxOK80.clsMsgBoxOK".
MSGBOXOK_EXPORT void registerMsgBoxOKLibrary();
