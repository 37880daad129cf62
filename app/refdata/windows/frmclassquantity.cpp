#include "app/refdata/windows/frmclassquantity.h"

#include "app/common/questions.h"
#include "platform/text/text.h"

using namespace Qt::StringLiterals;

frmCLASSquantity::frmCLASSquantity(const Choice &choice, QWidget *owner)
    : FormWindow(owner, Qt::Dialog | Qt::CustomizeWindowHint | Qt::WindowTitleHint)
    , m_maximum(choice.maximum)
{
    setupUi(this);
    lbQuestion->setText(withLineBreaks(choice.question));
    showHint();

    connect(cmdOK, &QPushButton::clicked, this, &frmCLASSquantity::accept);
    connect(cmdCancel, &QPushButton::clicked, this, [this] { unload(); });
    setDefaultButton(cmdOK);
    setCancelButton(cmdCancel);
    layout()->setSizeConstraint(QLayout::SetFixedSize);
}

/// The hint stands selected in the box, so that typing replaces it.
void frmCLASSquantity::showHint()
{
    txtClass->setText(u"Your entry must be between 0 and %1"_s.arg(m_maximum));
    txtClass->setFocus();
    txtClass->selectAll();
}

void frmCLASSquantity::accept()
{
    if (isCount(txtClass->text(), m_maximum))
        hide();
    else
        showHint();
}
