#pragma once

#include "app/connections/frmaddress_book.h"
#include "app/terminal/frmterminal.h"
#include "ui_frmproperty.h"

#include <QButtonGroup>

/// Connection Details: where the way to a switch is chosen and opened. Each box writes into the current connection as
/// it changes. The terminal and the address book take this window's place in turn; it stays loaded behind them, and
/// goes with the terminal.
class frmProperty : public FormWindow, private Ui::frmProperty {
    Q_OBJECT
public:
    explicit frmProperty(Program &program);

    void opened() override;

    /// nullptr until it is first needed.
    frmTerminal *loadedTerminal() const { return m_terminal.get(); }

protected:
    bool event(QEvent *event) override;
    bool eventFilter(QObject *watched, QEvent *event) override;
    bool queryUnload(CloseReason reason) override;

private:
    void connectFields();
    void connectCommands();
    frmTerminal &terminal();
    void comeForward();

    void showConnection();
    void rememberLine();
    void chooseKind(int kind);
    bool selectKind(int kind);
    bool closeLineOfOtherKind(int kind);
    bool closeLineToOtherSwitch();
    bool closeOpenLine();

    void openTerminal();
    bool openConnection();
    void setConnecting(bool on);
    void browseAddressBook(QWidget *insteadOf);
    frmAddress_book *loadAddressBook(frmAddress_book::Mode mode);

    Program &m_program;
    tConnection &m_connection;
    QButtonGroup optCommType;
    QLabel *m_statusLine;
    int m_kind = -1; ///< that the window shows
    tConnection m_lineInUse; ///< as the terminal had it when it was left
    int m_portInUse = 0; ///< of a serial line
    ComponentPtr<clsPort> mPort;
    FormSlot<frmTerminal> m_terminal;
    FormSlot<frmAddress_book> m_addressBook;
};
