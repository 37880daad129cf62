/*
 * Shows one line for each kind of module, with a caption, a count and, where the user may choose,
 * a list. The constructor builds the table m_lines, and the other methods reach the controls only
 * through it. A caller clears the lines, offers those that a system takes and later reads the
 * counts back.
 */
#include "CUSTOMIZELAYOUT/frmcustomlayout.h"

#include <QIntValidator>

using namespace Qt::StringLiterals;

namespace {

constexpr int LargestCount = 99;
constexpr QRgb OfferedColour = 0xff154680;

void fill(QComboBox *list, int first, int last, int step)
{
    // The network list, for example, gets 0, 2, 4 and so on up to 16.
    for (int count = first; count <= last; count += step)
        list->addItem(QString::number(count));
    list->setValidator(new QIntValidator(0, LargestCount, list));
    list->setCompleter(nullptr); // typing 1 must not become 10
}

}

frmCustomLayout::frmCustomLayout(QWidget *owner)
    : FormWindow(owner, Qt::Dialog)
{
    setupUi(this);
    setWindowModality(Qt::ApplicationModal);

    fill(cboNetwork, 0, 16, 2);
    fill(cboCallServer, 1, 2, 1);
    for (QComboBox *list : {cboIPE, cboWallMounted, cboChassis, cboChassisExp, cboCab, cboCOTS})
        fill(list, 0, LargestCount, 1);

    const auto chosen = [](QLabel *label, const QString &caption, QComboBox *list) {
        // The count is the list's own edit field, so typed and picked numbers are read in the same
        // way as those of the plain fields. The list must be editable for that field to exist.
        return Line{label, caption, list->lineEdit(), list};
    };
    // The order must follow the values of Module, which serve as the index. A line with nullptr
    // has a count that the user cannot choose.
    m_lines = {
        {lbCORE, u"CORE - "_s, txtCore, nullptr},
        {lbCoreNet, u"CORE/NET - "_s, txtCoreNet, nullptr},
        chosen(lbNetwork, u"NETWORK - "_s, cboNetwork),
        chosen(lbIPE, u"IPE - "_s, cboIPE),
        chosen(lbWallMounted, u"Wall-Mounted - "_s, cboWallMounted),
        {lbIGS, u"IGS - "_s, txtIGS, nullptr},
        chosen(lbCallServer, u"Call Server - "_s, cboCallServer),
        chosen(lbChassis, u"Chassis - "_s, cboChassis),
        chosen(lbChassisExp, u"Chassis Expander - "_s, cboChassisExp),
        chosen(lbCabinet, u"Cabinet - "_s, cboCab),
        chosen(lbCOTS, u"COTS SS"_s, cboCOTS),
    };
    clear();

    setDefaultButton(cmdOK);
    setCancelButton(cmdCancel);
    layout()->setSizeConstraint(QLayout::SetFixedSize);
}

void frmCustomLayout::clear()
{
    for (const Line &line : m_lines)
        showLine(line, false, {}, 0);
}

void frmCustomLayout::offer(Module kind, const QString &partCode, int proposed)
{
    showLine(m_lines[kind], true, partCode, proposed);
}

void frmCustomLayout::showLine(const Line &line, bool offered, const QString &partCode, int proposed)
{
    line.label->setText(line.caption + partCode);
    // Font and palette start from those of the form, so clearing a line removes what an earlier
    // offer set.
    QFont font = this->font();
    font.setBold(offered);
    line.label->setFont(font);
    QPalette colours = palette();
    if (offered) {
        colours.setColor(QPalette::WindowText, QColor(OfferedColour));
        colours.setColor(QPalette::Disabled, QPalette::Text, QColor(OfferedColour)); // a count that the system fixes
    }
    line.label->setPalette(colours);
    line.count->setPalette(colours);

    line.count->setText(QString::number(proposed));
    if (line.list)
        line.list->setEnabled(offered);
}

bool frmCustomLayout::isOpen(Module kind) const
{
    // A line without a list is never open, even when it is offered.
    return m_lines[kind].list && m_lines[kind].list->isEnabled();
}

int frmCustomLayout::count(Module kind) const
{
    // An emptied field counts as 0.
    return m_lines[kind].count->text().toInt();
}
