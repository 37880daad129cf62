/*
 * Shows a question with a list of lines and hides itself once one is selected. The window is
 * registered by name, so that a Choice can be answered through it.
 */
#include "app/prefbp/frmuserchoice.h"

#include "app/refdata/windows/choicewindows.h"

using namespace Qt::StringLiterals;

FrmUserChoice::FrmUserChoice(const Choice &choice, QWidget *owner)
    : FormWindow(owner, Qt::Dialog | Qt::CustomizeWindowHint | Qt::WindowTitleHint | Qt::WindowCloseButtonHint)
{
    setupUi(this);
    if (!choice.title.isEmpty())
        setWindowTitle(choice.title);
    lbQuestion->setText(choice.question);
    lstChoices->addItems(choice.lines);
    cmdOK->setFocus(); // in the list the first line would look chosen

    connect(cmdOK, &QPushButton::clicked, this, &FrmUserChoice::accept);
    connect(lstChoices, &QListWidget::itemDoubleClicked, this, &FrmUserChoice::accept);
    setDefaultButton(cmdOK);
    layout()->setSizeConstraint(QLayout::SetFixedSize);
}

// Insists on a selected line because answer() reads the current item without a check. The window
// is hidden rather than destroyed, so its list can still be read.
void FrmUserChoice::accept()
{
    if (lstChoices->selectedItems().isEmpty())
        dialogs().ask({.text = u"please, select an option first"_s, .icon = Icon::Exclamation});
    else
        hide();
}

void registerUserChoice()
{
    registerChoice(u"FrmUserChoice"_s, answerOf<FrmUserChoice>);
}
