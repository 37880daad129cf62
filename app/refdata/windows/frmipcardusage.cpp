/*
 * Fills a checklist from a Choice and reads the ticks back from the list widget, the one place
 * that holds them. OK merely hides the window, so that answer can still be asked for afterwards.
 */
#include "app/refdata/windows/frmipcardusage.h"

#include <QFontDatabase>

frmIpCardUsage::frmIpCardUsage(const Choice &choice, QWidget *owner)
    : FormWindow(owner, Qt::Dialog | Qt::CustomizeWindowHint | Qt::WindowTitleHint)
{
    setupUi(this);
    setWindowTitle(choice.title);
    lbInformation->setText(choice.notes.value(0));
    lbQuestion->setText(choice.question);
    lbInformation2->setText(choice.notes.value(1));

    lstCardsToDisplay->setFont(QFontDatabase::systemFont(QFontDatabase::FixedFont)); // the lines have columns
    for (int line = 0; line < choice.lines.size(); ++line) {
        auto *item = new QListWidgetItem(choice.lines[line], lstCardsToDisplay);
        const bool isLocked = choice.locked.contains(line);
        // Without flags a locked line is greyed out, and the user can neither select nor untick
        // it.
        item->setFlags(isLocked ? Qt::ItemFlags(Qt::NoItemFlags)
                                : Qt::ItemIsEnabled | Qt::ItemIsSelectable | Qt::ItemIsUserCheckable);
        item->setCheckState(isLocked ? Qt::Checked : Qt::Unchecked);
    }
    lstCardsToDisplay->setCurrentRow(0);
    lstCardsToDisplay->setFocus();

    connect(cmdOK, &QPushButton::clicked, this, &QWidget::hide);
    setDefaultButton(cmdOK);
}

QStringList frmIpCardUsage::answer() const
{
    QStringList ticked;
    for (int line = 0; line < lstCardsToDisplay->count(); ++line) {
        const QListWidgetItem *item = lstCardsToDisplay->item(line);
        // Locked lines are ticked as well but not checkable, which keeps them out: of three ticked
        // lines with one locked, two are returned.
        if (item->flags().testFlag(Qt::ItemIsUserCheckable) && item->checkState() == Qt::Checked)
            ticked.append(item->text());
    }
    return ticked;
}
