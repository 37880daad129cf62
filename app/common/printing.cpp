#include "app/common/printing.h"

#include "app/common/outcome.h"
#include "app/common/reportfont.h"
#include "platform/files/files.h"
#include "platform/richtext/richtext.h"
#include "platform/windows/windows.h"

using namespace Qt::StringLiterals;

void PrintRichText(const QTextDocument &report, QPrinter &printer, int margin, const tPrinterFont &font)
{
    constexpr int FreeBottom = 500;

    const Pointer hourglass;
    try {
        printPages(report, printer, margin, FreeBottom, fontOf(font));
    } catch (const Error &failure) {
        throw Error::own(Outcome::NotPrinted, QString::number(failure.number) + u": "_s + failure.description);
    }
}

int GetLongestLineLength(const QString &path)
{
    qsizetype longest = 0;
    for (LineReader file(path); !file.atEnd();)
        longest = std::max(longest, file.readBytes().size());
    return static_cast<int>(longest);
}

int GetMaxCharWidth(const QWidget &control)
{
    constexpr qreal TwipsPerInch = 1440;
    return qRound(QFontMetricsF(control.font()).maxWidth() * TwipsPerInch / control.logicalDpiX());
}
