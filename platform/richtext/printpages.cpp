#include "platform/error/error.h"
#include "platform/richtext/richtext.h"

#include <memory>
#include <QAbstractTextDocumentLayout>
#include <QLibrary>
#include <QPainter>
#include <QPrinter>
#include <QTextBlock>

using namespace Qt::StringLiterals;

namespace {

constexpr qreal TwipsPerInch = 1440;

/// A copy broken into pages for the printer; the document on the screen keeps its own lines.
std::unique_ptr<QTextDocument> inPages(const QTextDocument &document, QPrinter &printer, const QSizeF &pageSize)
{
    std::unique_ptr<QTextDocument> pages(document.clone());
    // The empty paragraph behind the last line could get a page of its own.
    if (pages->lastBlock().text().isEmpty())
        QTextCursor(pages->lastBlock()).deletePreviousChar();
    pages->documentLayout()->setPaintDevice(&printer);
    pages->setUseDesignMetrics(true);
    pages->setDocumentMargin(0);
    pages->setPageSize(pageSize);
    return pages;
}

void drawPage(QPainter &painter, const QTextDocument &pages, int page, const QRectF &body)
{
    QAbstractTextDocumentLayout::PaintContext context;
    context.clip = QRectF(QPointF(0, page * body.height()), body.size());
    context.palette.setColor(QPalette::Text, Qt::black);
    painter.save();
    painter.translate(body.topLeft() - context.clip.topLeft());
    painter.setClipRect(context.clip);
    pages.documentLayout()->draw(&painter, context);
    painter.restore();
}

[[noreturn]] void cancel(QPrinter &printer)
{
    printer.abort();
    throw Error(Error::PrinterError);
}

}

int printPages(const QTextDocument &document, QPrinter &printer, int margin, int freeBottom, const QFont &lastPageFont)
{
    printer.setFullPage(true); // margins count from the edge of the paper
    const qreal dotsPerTwip = printer.resolution() / TwipsPerInch;
    const qreal edge = margin * dotsPerTwip;
    const QRectF body =
        printer.paperRect(QPrinter::DevicePixel).adjusted(edge, edge, -edge, -edge - freeBottom * dotsPerTwip);

    QPainter painter;
    if (!body.isValid() || !painter.begin(&printer))
        cancel(printer);
    const auto pages = inPages(document, printer, body.size());
    const int count = pages->pageCount();
    for (int page = 0; page < count; ++page) {
        if (page > 0 && !printer.newPage())
            cancel(printer);
        drawPage(painter, *pages, page, body);
    }
    painter.setFont(lastPageFont);
    painter.drawText(QRectF(body.left(), 0, body.width(), edge), Qt::AlignRight | Qt::AlignVCenter,
        u"Page %1(last Page)"_s.arg(count));
    if (!painter.end())
        cancel(printer);
    checkPrinted(printer);
    return count;
}

void checkPrinted(const QPrinter &printer)
{
    if (printer.printerState() == QPrinter::Error)
        throw Error(Error::PrinterError);
    if (printer.outputFormat() != QPrinter::NativeFormat || !printer.outputFileName().isEmpty())
        return; // printed into a file

    // Qt gives the document to CUPS and drops the answer. CUPS keeps it for the thread that asked.
    constexpr int LastSuccess = 0xFF; // some jobs succeed with remarks
    const QString cups = u"cups"_s;
    const auto lastError = reinterpret_cast<int (*)()>(QLibrary::resolve(cups, 2, "cupsLastError"));
    const auto lastText = reinterpret_cast<const char *(*)()>(QLibrary::resolve(cups, 2, "cupsLastErrorString"));
    if (lastError && lastText && (lastError() < 0 || lastError() > LastSuccess))
        throw Error(Error::PrinterError, QString::fromUtf8(lastText()));
}
