/*
 * Lets the user edit a file and returns when that is done: the configured program comes first, and
 * if there is none or it does not start, a modal window reads the file, shows it as text and
 * writes it back.
 */
#include "app/connections/frmreview.h"

#include "app/common/files.h"
#include "platform/files/files.h"
#include "platform/settings/settings.h"
#include "platform/text/text.h"

#include <QFontDatabase>

using namespace Qt::StringLiterals;

namespace {

/// False: there is none, or it does not start.
bool runEditor(const QString &file, QWidget *owner)
{
    const QString editor = Settings(u"Zarvello"_s).text(u"Environment"_s, u"Editor"_s);
    if (editor.isEmpty())
        return false;
    const InputBlock block(owner);
    return RunAndWait(editor, {file});
}

}

frmReview::frmReview(const QString &file, QWidget *owner)
    : FormWindow(owner, Qt::Dialog)
    , m_file(file)
{
    setupUi(this);
    setWindowTitle(windowTitle() + u" - "_s + GetFileBaseName(file, true));
    txtCapture->setFont(QFontDatabase::systemFont(QFontDatabase::FixedFont));
    txtCapture->setPlainText(withLineBreaks(fromAnsi(readWholeFile(file))));
    setCancelButton(cmdCancel);
    connect(cmdSave, &QPushButton::clicked, this, &frmReview::save);
    connect(cmdCancel, &QPushButton::clicked, this, [this] { unload(); });
}

void frmReview::save()
{
    // An unmodified text is not written, so the file keeps its bytes. The text box ends its lines
    // with a single \n, which becomes \r\n again here.
    if (txtCapture->document()->isModified())
        writeWholeFile(m_file, toAnsi(txtCapture->toPlainText().replace(u'\n', u"\r\n"_s)));
    unload();
}

void reviewFile(const QString &file, QWidget *owner)
{
    if (runEditor(file, owner))
        return;
    FormSlot<frmReview> form;
    form.load(file, owner)->showModal();
}
