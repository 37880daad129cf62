#include "CHOICEDESK/frmoptionalchoices.h"

#include <QShortcut>

using namespace Qt::StringLiterals;

frmOptionalChoices::frmOptionalChoices(QWidget *owner, const QList<clsSwFeature> &features)
    : FormWindow(owner, Qt::Dialog | Qt::CustomizeWindowHint | Qt::WindowTitleHint | Qt::WindowCloseButtonHint)
{
    setupUi(this);
    setWindowTitle(u" "_s); // an empty title would show the program's name
    for (const clsSwFeature &feature : features) {
        auto *row =
            new QTreeWidgetItem(lstOptions, {QString::number(feature.Number), feature.Mnemonic, feature.Description});
        row->setFlags(Qt::ItemIsEnabled | Qt::ItemIsSelectable); // the list would toggle without selecting the row
        row->setCheckState(0, feature.Desired ? Qt::Checked : Qt::Unchecked);
    }
    lstOptions->resizeColumnToContents(0);
    lstOptions->resizeColumnToContents(1);

    connect(lstOptions, &QTreeWidget::itemClicked, this, &frmOptionalChoices::toggle);
    connect(lstOptions, &QTreeWidget::itemDoubleClicked, this, [this](QTreeWidgetItem *row) {
        if (QApplication::mouseButtons() == Qt::LeftButton) // the second of two quick clicks
            toggle(row);
    });
    const auto toggleCurrent = [this] {
        if (QTreeWidgetItem *row = lstOptions->currentItem())
            toggle(row);
    };
    new QShortcut(Qt::Key_Space, lstOptions, toggleCurrent, Qt::WidgetShortcut);

    setDefaultButton(OKButton);
    layout()->setSizeConstraint(QLayout::SetFixedSize);
}

/// A click anywhere in a row toggles its box.
void frmOptionalChoices::toggle(QTreeWidgetItem *row)
{
    row->setCheckState(0, row->checkState(0) == Qt::Checked ? Qt::Unchecked : Qt::Checked);
}
