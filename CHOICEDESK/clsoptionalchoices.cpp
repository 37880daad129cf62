/*
 * Keeps a list of features and lets the user tick them in a window. The window gets the list when
 * it opens; accept writes the ticks back and closes it, and a completed choice is reported through
 * ExitingForm.
 */
#include "CHOICEDESK/clsoptionalchoices.h"

#include "CHOICEDESK/frmoptionalchoices.h"

using namespace Qt::StringLiterals;

clsOptionalChoices::clsOptionalChoices() = default;
clsOptionalChoices::~clsOptionalChoices() = default;

void clsOptionalChoices::AddFeat(int Number, const QString &Mnemonic, bool Desired, const QString &Description)
{
    // "abc" and "ABC" count as the same feature.
    if (find(Mnemonic) >= 0)
        throw Error(DuplicateFeature, u"The feature %1 is already in the list"_s.arg(Mnemonic));
    colOptionalDetected.append({Number, Mnemonic, Description, Desired});
}

void clsOptionalChoices::RemoveFeat(const QString &Mnemonic)
{
    const qsizetype place = find(Mnemonic);
    if (place < 0)
        throw Error(Error::InvalidArgument);
    colOptionalDetected.removeAt(place);
}

qsizetype clsOptionalChoices::find(const QString &mnemonic) const
{
    for (qsizetype i = 0; i < colOptionalDetected.size(); ++i)
        if (colOptionalDetected[i].Mnemonic.compare(mnemonic, Qt::CaseInsensitive) == 0)
            return i;
    return -1;
}

void clsOptionalChoices::show()
{
    // An open window is not loaded again, so features added in the meantime do not appear in it.
    if (activateIfOpen(m_window.get()))
        return;
    frmOptionalChoices *window = m_window.load(windowInFront(), colOptionalDetected);
    connect(window->OKButton, &QPushButton::clicked, this, &clsOptionalChoices::accept);
    connect(window, &FormWindow::unloaded, this, [this](CloseReason reason) {
        if (bCompleted)
            Q_EMIT ExitingForm(reason);
    });
    window->show();
}

void clsOptionalChoices::updateCollection(const QTreeWidget &listView)
{
    // The host may have changed the list since the window opened.
    const qsizetype rows = qMin<qsizetype>(listView.topLevelItemCount(), colOptionalDetected.size());
    for (int row = 0; row < rows; ++row)
        colOptionalDetected[row].Desired = listView.topLevelItem(row)->checkState(0) == Qt::Checked;
}

void clsOptionalChoices::accept()
{
    // The ticks are read while the window still exists, and bCompleted is set before closing,
    // because the handler of unloaded tests it to decide whether to emit ExitingForm.
    updateCollection(*m_window.get()->lstOptions);
    bCompleted = true;
    closeWindow();
}

void clsOptionalChoices::closeWindow()
{
    m_window.unload();
}

QWidget *clsOptionalChoices::UserInterfacehWnd() const
{
    return m_window.get();
}

void registerChoiceDeskLibrary()
{
    registerComponent(u"zvChoiceDesk80.clsOptionalChoices"_s, [] { return new clsOptionalChoices; });
}
