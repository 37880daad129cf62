#pragma once

#include "app/connections/frmaddress_book.h"
#include "app/terminal/frmterminal.h"
#include "ui_frmproperty.h"

#include <QButtonGroup>

/// Connection Details: where the way to a switch is chosen and opened. The terminal works with it from Ok on; until
/// then it keeps the line that it has. The terminal and the address book take this window's place in turn; it stays
/// loaded behind them, and goes with the terminal.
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
    void showTerminal();

    LineChoice lineInUse() const;
    bool hasOpenLine() const;
    void useChoice();
    void cancel();
    bool returnToOpenLine();

    void showConnection();
    void showKind(int kind);
    void chooseKind(int kind);
    bool closeLineOfOtherKind(int kind);
    bool closeOpenLine();

    void openTerminal();
    bool openConnection();
    void setConnecting(bool on);
    void browseAddressBook(QWidget *insteadOf);
    frmAddress_book *loadAddressBook(frmAddress_book::Mode mode, QWidget *opener);

    Program &m_program;
    LineChoice m_choice;
    tConnection &m_connection = m_choice.connection;
    QButtonGroup optCommType;
    QLabel *m_statusLine;
    int m_kind = -1; ///< that the window shows
    ComponentPtr<clsPort> mPort;
    FormSlot<frmTerminal> m_terminal;
    FormSlot<frmAddress_book> m_addressBook;
};
