#include "app/common/reportfont.h"

#include "platform/boxes/boxes.h"
#include "platform/text/text.h"

#include <QPrinterInfo>

using namespace Qt::StringLiterals;

QFont fontOf(const tPrinterFont &font)
{
    return {font.sFontName, font.iFontSize, font.bFontBold ? QFont::Bold : QFont::Normal, font.bFontItalic};
}

bool ChooseReportFont(tPrinterFont &font)
{
    constexpr int Smallest = 6;
    constexpr int Largest = 14;

    if (QPrinterInfo::availablePrinterNames().isEmpty()) {
        dialogs().ask({.text = u"To select a font, you must configured a printer first.\r"
                               "Meanwhile, Zarvello will use the default font to save reports"_s,
            .icon = Icon::Exclamation});
        return false;
    }
    QFont chosen = fontOf(font);
    if (!dialogs().font(chosen, Smallest, Largest))
        return false;
    font = {.sFontName = chosen.family(),
        .bFontBold = chosen.bold(),
        .bFontItalic = chosen.italic(),
        .iFontSize = toInt16(chosen.pointSizeF())};
    return true;
}
