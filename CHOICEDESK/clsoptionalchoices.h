#pragma once

#include "app/common/state/repackchoices.h"
#include "CHOICEDESK/export.h"
#include "platform/components/components.h"
#include "platform/windows/windows.h"

class frmOptionalChoices;
class QTreeWidget;

/// Lets the user drop optional software features that were found on a switch. The window opens without blocking its
/// caller.
class CHOICEDESK_EXPORT clsOptionalChoices : public Component {
    Q_OBJECT
public:
    clsOptionalChoices();
    ~clsOptionalChoices() override;

    /// A mnemonic occurs once, in whatever letter case: another one throws DuplicateFeature.
    void AddFeat(int Number, const QString &Mnemonic, bool Desired, const QString &Description = {});
    /// Throws InvalidArgument for a mnemonic that is not in the list.
    void RemoveFeat(const QString &Mnemonic);

    /// Takes the ticks of the rows over into the features at their places.
    void updateCollection(const QTreeWidget &listView);

    void show();
    void closeWindow() override;

    /// nullptr: no window is open.
    QWidget *UserInterfacehWnd() const;

    static constexpr qint32 DuplicateFeature = 457;

    QList<clsSwFeature> colOptionalDetected; ///< in the order added; `Desired` as at the last OK
    bool bCompleted = false; ///< OK was pressed once; stays true

Q_SIGNALS:
    /// The window closed, and the choice is completed: by this closing (Code) or an earlier one.
    void ExitingForm(CloseReason UnloadMode);

private:
    qsizetype find(const QString &mnemonic) const;
    void accept();

    FormSlot<frmOptionalChoices> m_window;
};

/// Makes the class known as "zvChoiceDesk80.clsOptionalChoices".
CHOICEDESK_EXPORT void registerChoiceDeskLibrary();
