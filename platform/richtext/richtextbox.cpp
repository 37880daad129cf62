/*
 * Fills a read-only box with a whole RTF file and then shows it from the top.
 */
#include "platform/files/files.h"
#include "platform/richtext/richtext.h"

RichTextBox::RichTextBox(QWidget *parent)
    : QTextEdit(parent)
{
    setReadOnly(true);
    setUndoRedoEnabled(false);
    setTabChangesFocus(true);
}

void RichTextBox::loadFile(const QString &path)
{
    readRtf(readWholeFile(path), *document());
    moveCursor(QTextCursor::Start);
}
