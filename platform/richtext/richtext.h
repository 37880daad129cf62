#pragma once

#include "platform/export.h"

#include <QFont>
#include <QTextEdit>

class QPrinter;

/// Puts the text of an RTF file in place of a document's own. It knows what the program's reports use: fonts, sizes,
/// bold, italic, underline, strike, colours, alignment and tab stops. Throws NotRichText, and the document stays.
PLATFORM_EXPORT void readRtf(const QByteArray &rtf, QTextDocument &document);

/// Shows rich text, read only.
class PLATFORM_EXPORT RichTextBox : public QTextEdit {
    Q_OBJECT
public:
    explicit RichTextBox(QWidget *parent = nullptr);

    /// Throws FileNotFound and NotRichText; the box then keeps its text.
    void loadFile(const QString &path);
};

/// Prints a document and gives the number of its pages. The margin lies on all four sides, with some more room left
/// free at the bottom, both in twips. The last page says in its top margin that it is the last. A failure cancels the
/// job and throws.
PLATFORM_EXPORT int printPages(
    const QTextDocument &document, QPrinter &printer, int margin, int freeBottom, const QFont &lastPageFont = {});

/// Throws PrinterError when the print service did not take what was printed last, with the reason that it gives.
PLATFORM_EXPORT void checkPrinted(const QPrinter &printer);
