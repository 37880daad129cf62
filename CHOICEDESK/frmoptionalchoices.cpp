#include "CHOICEDESK/frmoptionalchoices.h"

using namespace Qt::StringLiterals;

frmOptionalChoices::frmOptionalChoices(QWidget *owner, const QList<clsSwFeature> &features)
    : FormWindow(owner, Qt::Dialog | Qt::CustomizeWindowHint | Qt::WindowTitleHint | Qt::WindowCloseButtonHint)
{
    setupUi(this);
    setWindowTitle(u" "_s); // an empty title would show the program's name
    for (const clsSwFeature &feature : features) {
        auto *row =
            new QTreeWidgetItem(lstOptions, {QString::number(feature.Number), feature.Mnemonic, feature.Description});
        row->setCheckState(0, feature.Desired ? Qt::Checked : Qt::Unchecked);
    }
    lstOptions->resizeColumnToContents(0);
    lstOptions->resizeColumnToContents(1);

    connect(lstOptions, &QTreeWidget::itemPressed, this,
        [this](const QTreeWidgetItem *row) { m_stateSeen = row->checkState(0); });
    connect(lstOptions, &QTreeWidget::itemClicked, this, &frmOptionalChoices::toggleUnlessDone);

    setDefaultButton(OKButton);
    layout()->setSizeConstraint(QLayout::SetFixedSize);
}

/// A click anywhere in a row toggles its box. One on the box itself has already done so.
void frmOptionalChoices::toggleUnlessDone(QTreeWidgetItem *row)
{
    if (row->checkState(0) == m_stateSeen)
        row->setCheckState(0, m_stateSeen == Qt::Checked ? Qt::Unchecked : Qt::Checked);
    m_stateSeen = row->checkState(0);
}
