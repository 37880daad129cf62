/*
 * Lets the user pick a capture file, shows its text and prints what the text box holds.
 * chooseFile() fills the box and enables the print button, and printListing() takes both the text
 * and the document name from the controls without reading the file again. Errors caught on the way
 * end in a message box and leave the window open.
 */
#include "app/prefbp/frmprint.h"

#include "app/common/reportfont.h"
#include "platform/boxes/boxes.h"
#include "platform/boxes/help.h"
#include "platform/error/error.h"
#include "platform/files/files.h"
#include "platform/richtext/richtext.h"
#include "platform/text/text.h"

#include <QDir>
#include <QPrinter>

using namespace Qt::StringLiterals;

namespace {

/// A capture is a Windows-1252 text, its errors file UTF-8 behind what an older version has written.
QString textOf(const QString &path)
{
    QStringList lines;
    for (LineReader file(path); !file.atEnd();) {
        const QByteArrayView line = file.readBytes();
        // Decided line by line, as one file can hold both encodings. Plain ASCII reads the same
        // either way; a lone byte E9 between ASCII letters is not valid UTF-8 and goes through
        // fromAnsi.
        lines.append(line.isValidUtf8() ? QString::fromUtf8(line) : fromAnsi(line));
    }
    return lines.join(u'\n');
}

/// False: the user cancelled, or was told that there is no printer.
bool choosePrinter(QPrinter &printer)
{
    try {
        // An Error thrown by the dialog is taken to mean that no printer is set up.
        return dialogs().printer(printer);
    } catch (const Error &) {
        dialogs().ask({.text = u"To print, you must configure a printer first."_s, .icon = Icon::Exclamation});
        return false;
    }
}

}

frmPrint::frmPrint(const UserSettings &settings, QWidget *owner)
    : FormWindow(owner, Qt::Dialog | Qt::CustomizeWindowHint | Qt::WindowTitleHint | Qt::WindowCloseButtonHint)
    , m_settings(settings)
{
    setupUi(this);
    txtListing->setFont(fontOf(settings.glbPrinterFont));

    connect(cmdBrowse, &QPushButton::clicked, this, &frmPrint::chooseFile);
    connect(cmdPrint, &QPushButton::clicked, this, &frmPrint::printListing);
    connect(cmdClose, &QPushButton::clicked, this, [this] { unload(); });
    setDefaultButton(cmdPrint);
    setCancelButton(cmdClose);
    openHelpByF1(this, u"print"_s);
    cmdBrowse->setFocus();
}

void frmPrint::chooseFile()
{
    const QString extension = m_settings.glbLogExtension;
    // The extension replaces each %1: "log" gives "log Files (*.log)|*.log".
    const QString file = dialogs().openFile({.title = u"Print LD22 File"_s,
        .filter = u"%1 Files (*.%1)|*.%1|All files (*.*)|*.*"_s.arg(extension),
        .folder = m_settings.glbDefaultPaths[DefaultPath::LogFiles]});
    if (file.isEmpty())
        return;
    try {
        // The file is read before a control changes, so a failed read leaves the former listing,
        // its name and the button as they were.
        txtListing->setPlainText(textOf(file));
        txtFile->setText(QDir::toNativeSeparators(file));
        cmdPrint->setEnabled(true);
        cmdPrint->setFocus();
    } catch (const Error &failure) {
        dialogs().ask({.text = failure.description, .icon = Icon::Exclamation});
    }
}

void frmPrint::printListing()
{
    QPrinter printer;
    // Set before the dialog opens, so that the print job bears the name of the listing.
    printer.setDocName(txtFile->text());
    if (!choosePrinter(printer))
        return;
    try {
        // Lives as long as the try block and is gone before the handler shows its message.
        const Pointer hourglass;
        txtListing->print(&printer);
        // print() returns no result, so the printer is checked for failure afterwards.
        checkPrinted(printer);
    } catch (const Error &failure) {
        dialogs().ask({.text = u"An error has occured while creating document for printer\r"_s + failure.description,
            .icon = Icon::Critical});
    }
}
