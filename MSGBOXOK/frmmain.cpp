/*
 * Builds the message window and fits text, colour and icon anew at each showMessage, so that an
 * open window can take another message.
 */
#include "MSGBOXOK/frmmain.h"

#include "MSGBOXOK/clsmsgboxok.h"
#include "platform/boxes/boxes.h"
#include "platform/text/text.h"

namespace {

constexpr int IconSize = 40;

Icon iconOf(int number)
{
    switch (number) {
    case msgboxokIconCritical:
        return Icon::Critical;
    case msgboxokIconQuestion:
        return Icon::Question;
    case msgboxokIconExclamation:
        return Icon::Exclamation;
    case msgboxokIconInformation:
        return Icon::Information;
    default:
        return Icon::None;
    }
}

}

frmMain::frmMain(QWidget *owner)
    : FormWindow(owner, Qt::Dialog | Qt::CustomizeWindowHint | Qt::WindowTitleHint | Qt::WindowStaysOnTopHint)
{
    setupUi(this);
    setWindowModality(Qt::ApplicationModal);
    setDefaultButton(cmdOK);
    // The window follows its contents when a new message changes them, and the user cannot resize
    // it.
    layout()->setSizeConstraint(QLayout::SetFixedSize);
}

void frmMain::showMessage(const QString &text, const QColor &colour, int iconNumber)
{
    QPalette palette = lbText->palette();
    palette.setColor(QPalette::WindowText, colour);
    lbText->setPalette(palette);
    lbText->setText(withLineBreaks(text));

    const Icon kind = iconOf(iconNumber);
    icon->setPixmap(kind == Icon::None ? QPixmap() : boxIcon(kind, IconSize, devicePixelRatioF()));
    // The height that the text needs at its greatest width, but at least that of the icon: a text
    // 16 high still gets 40.
    lbText->setMinimumHeight(qMax(IconSize, lbText->heightForWidth(lbText->maximumWidth())));
}
