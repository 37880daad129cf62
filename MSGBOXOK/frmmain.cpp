#include "MSGBOXOK/frmmain.h"

#include "MSGBOXOK/clsmsgboxok.h"

#include <QStyle>

using namespace Qt::StringLiterals;

namespace {

QIcon systemIcon(const QStyle *style, int number)
{
    switch (number) {
    case msgboxokIconCritical:
        return style->standardIcon(QStyle::SP_MessageBoxCritical);
    case msgboxokIconQuestion:
        return style->standardIcon(QStyle::SP_MessageBoxQuestion);
    case msgboxokIconExclamation:
        return style->standardIcon(QStyle::SP_MessageBoxWarning);
    case msgboxokIconInformation:
        return style->standardIcon(QStyle::SP_MessageBoxInformation);
    default:
        return {};
    }
}

}

frmMain::frmMain(QWidget *owner)
    : FormWindow(owner, Qt::Dialog | Qt::CustomizeWindowHint | Qt::WindowTitleHint | Qt::WindowStaysOnTopHint)
{
    setupUi(this);
    setWindowModality(Qt::ApplicationModal);
    setDefaultButton(cmdOK);
    layout()->setSizeConstraint(QLayout::SetFixedSize);
}

void frmMain::showMessage(const QString &text, const QColor &colour, int iconNumber)
{
    QPalette palette = lbText->palette();
    palette.setColor(QPalette::WindowText, colour);
    lbText->setPalette(palette);
    lbText->setText(QString(text).replace(u"\r\n"_s, u"\n"_s).replace(u'\r', u'\n'));

    const int iconSize = style()->pixelMetric(QStyle::PM_MessageBoxIconSize);
    icon->setPixmap(systemIcon(style(), iconNumber).pixmap(iconSize));
    lbText->setMinimumHeight(qMax(iconSize, lbText->heightForWidth(lbText->maximumWidth())));
}
