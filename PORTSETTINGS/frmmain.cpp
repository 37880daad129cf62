/*
 * Fills the window once, in its constructor: the generated form has to be set up first, because
 * the option groups, the lists and the layout rules all work on its widgets. Each list entry gets
 * its code as data and each option its place as id.
 */
#include "PORTSETTINGS/frmmain.h"

#include "platform/text/text.h"

#include <QButtonGroup>

using namespace Qt::StringLiterals;

namespace {

QButtonGroup *numbered(const QList<QRadioButton *> &options, QObject *parent)
{
    // The id is the size of the group before the option joins it, so the order of the list given
    // here decides the codes: optFlow_2 gets id 2.
    auto *group = new QButtonGroup(parent);
    for (QRadioButton *option : options)
        group->addButton(option, group->buttons().size());
    return group;
}

}

frmMain::frmMain(QWidget *owner)
    : FormWindow(owner, Qt::Dialog)
{
    setupUi(this);
    optFlow = numbered({optFlow_0, optFlow_1, optFlow_2, optFlow_3}, this);
    optEcho = numbered({optEcho_0, optEcho_1}, this);

    for (int port = 1; port <= 20; ++port)
        cboPort->addItem(u"Direct to Com%1"_s.arg(port), port);
    for (int rate : {300, 600, 1200, 2400, 4800, 9600, 19200})
        cboSpeed->addItem(numberText(rate), rate);
    for (int bits : {5, 6, 7, 8})
        cboDataBits->addItem(numberText(bits), bits);
    // The code is the first letter in lower case, "Even" giving "e", so no two names may begin
    // alike.
    for (const QString &parity : {u"Even"_s, u"Odd"_s, u"None"_s, u"Mark"_s, u"Space"_s})
        cboParity->addItem(parity, parity.first(1).toLower());
    for (double bits : {1.0, 1.5, 2.0})
        cboStopBits->addItem(numberText(bits), bits);

    // Two groups, one column of labels.
    lbSpeed->setMinimumWidth(lbPort->sizeHint().width());

    // What is hidden leaves its place empty.
    for (QWidget *group :
        std::initializer_list<QWidget *>{fraComPort, fraCommon, fraFlow, fraEcho, chkforceAsciiSeven, cmdReset})
        keepRoom(group);

    setDefaultButton(cmdReset);
    setCancelButton(cmdCancel);
    layout()->setSizeConstraint(QLayout::SetFixedSize);
}
