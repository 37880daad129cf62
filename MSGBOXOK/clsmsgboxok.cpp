/*
 * Opens a message window at the first Show and, while it stays open, only refreshes its caption,
 * text, colour and icon at further ones.
 */
#include "MSGBOXOK/clsmsgboxok.h"

#include "MSGBOXOK/frmmain.h"

using namespace Qt::StringLiterals;

/// This library's own frmMain: others have one, too.
struct clsMsgBoxOK::Window : FormSlot<frmMain> { };

clsMsgBoxOK::clsMsgBoxOK()
    : m_window(std::make_unique<Window>())
{
}

clsMsgBoxOK::~clsMsgBoxOK() = default;

void clsMsgBoxOK::Show()
{
    if (!m_window->get()) {
        const frmMain *window = m_window->load(windowInFront());
        connect(window->cmdOK, &QPushButton::clicked, this, [this] {
            // Closed before the flag is set, so a caller that waits for the flag finds no window
            // any more.
            closeWindow();
            bAcknowledged = true;
        });
        connect(window, &FormWindow::unloaded, this, &clsMsgBoxOK::ExitingForm);
    }

    frmMain *window = m_window->get();
    window->setWindowTitle(sCaption);
    // A colour of 33023 is 0x80ff: red 255, green 128, blue 0.
    window->showMessage(sText, QColor(iFontColor & 0xff, iFontColor >> 8 & 0xff, iFontColor >> 16 & 0xff), eIcon);
    window->show();
}

void clsMsgBoxOK::closeWindow()
{
    m_window->unload();
}

QWidget *clsMsgBoxOK::UserInterfacehWnd() const
{
    return m_window->get();
}

void registerMsgBoxOKLibrary()
{
    registerComponent(u"zvMsgBoxOK80.clsMsgBoxOK"_s, [] { return new clsMsgBoxOK; });
}
