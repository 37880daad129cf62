#pragma once

#include "app/common/state/usersettings.h"

class QPrinter;
class QTextDocument;
class QWidget;

/// Prints a report page by page inside a margin of so many twips. The last page says so, in the font given. A failure
/// cancels the job and throws Outcome::NotPrinted.
void PrintRichText(const QTextDocument &report, QPrinter &printer, int margin, const tPrinterFont &font);

/// The characters in the longest line of a text file. Throws FileNotFound.
int GetLongestLineLength(const QString &path);

/// The width in twips of the widest character in a control's font.
int GetMaxCharWidth(const QWidget &control);
