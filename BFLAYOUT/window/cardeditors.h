#pragma once

#include <QObject>

class QComboBox;
class QKeyEvent;
class QLineEdit;
class QTableWidget;
class QTableWidgetItem;

/// Whether this is a letter with Alt, which is meant for a menu or a button, but which a box would write.
bool isWithAlt(const QKeyEvent &key);

/// The text box and the list of a slot grid. At most one of them lies over a card cell and looks like it.
class CardEditors : public QObject {
    Q_OBJECT
public:
    explicit CardEditors(QTableWidget *grid);

    /// 0 for the module of the page, 1 for its expander.
    void setIndex(int index);

    // They open with all text selected, and without the focus.
    void openTextBox(const QTableWidgetItem &cell);
    void openList(const QTableWidgetItem &cell, const QStringList &choices);

    /// nullptr: none is open.
    QWidget *openEditor() const { return m_open; }

    /// Hands over what the user has changed, if anything.
    void validate();

    /// Hands over nothing.
    void hide();

Q_SIGNALS:
    void cardEntered(const QString &card);
    void status(const QString &text);

protected:
    bool eventFilter(QObject *editor, QEvent *event) override;

private:
    void open(QWidget *editor, const QTableWidgetItem &cell);
    QLineEdit *openLine() const;
    void tellLength();

    QTableWidget *m_grid;
    QLineEdit *txtCardOption;
    QComboBox *cboCardOption;
    QWidget *m_open = nullptr;
    QString m_card; ///< that the slot holds
};
