#pragma once

#include "app/common/state/program.h"
#include "app/connections/bookmarkfile.h"
#include "app/connections/connectionfields.h"
#include "ui_frmaddress_book.h"

#include <QButtonGroup>

/// Connections under their names. OK chooses the entry that was read last: what is typed into the fields gets there
/// only by way of the file.
class frmAddress_book : public FormWindow, private Ui::frmAddress_book {
    Q_OBJECT
public:
    enum Mode {
        Browse, ///< starts with empty fields
        SaveAs ///< keeps the current connection's values, whatever name is chosen for them
    };

    frmAddress_book(Program &program, const LineChoice &current, Mode mode, QWidget *owner = nullptr);

    void opened() override;

    /// nullptr unless the window was left by OK.
    const LineChoice *chosenLine() const { return m_isAccepted ? &m_choice : nullptr; }

private:
    enum State { New, Stored, Changed };
    struct TextField {
        QLineEdit *box;
        QString tConnection::*field;
    };

    void connectControls();
    QString folder() const;
    QString file() const;
    QString name() const;
    bool isListed(const QString &text) const;
    QList<TextField> textFields() const;

    void convertOldBook();
    void selectKind(bool keepTexts);
    void showFieldsOf(int kind);
    bool Fill_cboSiteName(int kind);
    bool fill_detailsFromCbo(int kind, const QString &entryName);
    void PopulateAddressBookScreen();
    bool PABXSettingChanged() const;
    tBookmark typedEntry(const QString &entryName) const;

    void setState(State state);
    void nameChanged();
    void fieldEdited();
    void portSettingsClosed();

    bool add();
    bool isComplete();
    bool dropsPasswords() const;
    bool canBeStored(const QString &entryName);
    void rename();
    void remove();
    bool hasName();
    bool changeBook(const std::function<bool()> &change, const QString &failure);
    void selectName(const QString &entryName);
    void accept();

    Program &m_program;
    Mode m_mode;
    LineChoice m_choice;
    tConnection &m_record = m_choice.connection;
    tSerialSettings m_ownSerial; ///< without an entry
    bool m_isAccepted = false;
    bool m_hasLostPasswords = false; // the entry that was read last
    State m_state = New;
    QButtonGroup optType;
    ComponentPtr<clsPort> mPort;
};
