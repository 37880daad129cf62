#pragma once

#include "BFLAYOUT/clslayout.h"
#include "tests/dialogs/controls.h"
#include "tests/support/answers.h"
#include "tests/support/installeddata.h"

/// An open layout window, worked with the key and mouse events that a desktop sends. Controls go by their names; one
/// that is missing, or out of the user's reach, ends the test program.
class LayoutWindow {
public:
    /// Waits until the window is active.
    explicit LayoutWindow(QWidget *window = nullptr);

    template <class Control = QWidget> Control *find(const char *name) const
    {
        return control<Control>(m_window, QString::fromLatin1(name));
    }

    /// What a label, box, list, check box ("[x] caption") or grid ("slot card|...") shows; "-" while it is hidden.
    QString text(const char *name) const;
    /// Of several, separated by ", ".
    QString texts(std::initializer_list<const char *> names) const;
    /// Of the whole page.
    QStringList everything() const;
    QString status() const;
    /// The buttons that can be pressed among Undo Last, Save, Save as and Open.
    QString commands() const;
    /// nullptr: no card editor shows.
    QWidget *editor() const;

    void click(const char *name, Qt::MouseButton button = Qt::LeftButton);
    void doubleClick(const char *name);
    /// On its card, or in another column.
    void clickSlot(const char *grid, const char *slot, int column = 1);
    /// To the control that has the focus.
    void key(Qt::Key key, Qt::KeyboardModifiers modifiers = {});
    void type(const char *keys);
    /// Replaces the text of a box, and stays in it.
    void typeOver(const char *box, const char *keys);
    void enterCard(const char *grid, const char *slot, const char *card);
    /// From the list that drops down.
    void choose(const char *list, const char *entry);
    /// Counted from 1.
    void turnTo(int page);
    /// False: this is the last page.
    bool turnOn();

protected:
    void use(QWidget *window);

    QPointer<QWidget> m_window;

private:
    QPoint placeOf(const QWidget *target, std::optional<QPoint> within = {}) const;
    bool isLaterFamily() const;
};

// What LayoutWindow::commands() gives without and with unsaved edits.
inline const QString FileCommands = QStringLiteral("Save as ...|Open ...");
inline const QString EditCommands = QStringLiteral("Undo Last|Save");

/// The survey of a sample capture in a layout object whose host hides the window when asked to.
class SampleLayout : public LayoutWindow {
    InstalledData m_data;

public:
    /// "large-older". The statements change the survey first.
    explicit SampleLayout(const char *capture, const char *statements = "");
    ~SampleLayout();

    void show();

    /// Another survey in the work folder; gives its path.
    static QString makeFile(const QString &name, const char *capture, const char *statements = "");

    /// Of the file that is open, separated by "; ".
    QString saved(const char *query) const;

    Answers answers;
    ComponentPtr<clsLayout> layout{new clsLayout};
};

/// Makes the large older sample one whose processor is in network group 0: there the loops have the slots 0 to 7, the
/// fibre ring card slot 8, and behind them are the cards of the core modules.
inline constexpr auto ProcessorInGroup0 =
    "UPDATE AllGroups SET HasCPU = 0;"
    "UPDATE AllGroups SET HasCPU = 1, NetType = 2, EngCode = 'CNET' WHERE GroupID = 0;"
    "UPDATE AllUEM SET Slot_No = CASE WHEN Slot_No > 12 THEN Slot_No WHEN Slot_No > 4 THEN Slot_No - 5 "
    "WHEN Slot_No = 2 THEN 8 WHEN Slot_No < 2 THEN Slot_No + 9 ELSE Slot_No + 8 END "
    "WHERE Module_ID IN (11, 12) AND Slot_No >= 0;"
    "UPDATE AllUEM SET (CardID, CardIDInit, ActionToRun) = (SELECT CardID, CardIDInit, ActionToRun FROM AllUEM core "
    "WHERE core.Module_ID = AllUEM.Module_ID - 2 AND core.Slot_No = AllUEM.Slot_No) "
    "WHERE Module_ID IN (11, 12) AND Slot_No > 8;";
