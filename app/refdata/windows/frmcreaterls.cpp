#include "app/refdata/windows/frmcreaterls.h"

#include "app/refdata/releasemaintenance.h"
#include "app/refdata/releases.h"
#include "folderbrowser/zvbrowserfolder.h"
#include "platform/boxes/boxes.h"
#include "platform/boxes/help.h"
#include "platform/error/error.h"
#include "platform/text/text.h"

#include <QDir>

using namespace Qt::StringLiterals;

namespace {

/// Steps of the import on the window's progress bar.
class BarProgress : public LoadProgress {
public:
    explicit BarProgress(QProgressBar *bar)
        : m_bar(bar)
    {
    }

    void bar(int value, int maximum) override
    {
        m_bar->setMaximum(maximum);
        m_bar->setValue(value);
        m_bar->window()->repaint();
    }

private:
    QProgressBar *m_bar;
};

}

frmCreateRls::frmCreateRls(const DataPaths &paths, bool ownPackaging, QWidget *owner)
    : FormWindow(owner, Qt::Dialog | Qt::CustomizeWindowHint | Qt::WindowTitleHint | Qt::WindowCloseButtonHint)
    , m_paths(paths)
    , m_ownPackaging(ownPackaging)
{
    setupUi(this);
    prgbCreateDB->hide();

    connect(cboFromRelease, &QComboBox::textActivated, new_rel_txt, &QLineEdit::setText);
    connect(new_rel_txt, &QLineEdit::editingFinished, this,
        [this] { new_rel_txt->setText(new_rel_txt->text().toUpper()); });
    connect(cmd_add_rel, &QPushButton::clicked, this, &frmCreateRls::createRelease);
    connect(cmd_Exit, &QPushButton::clicked, this, [this] { unload(); });
    connect(mnuExit, &QAction::triggered, cmd_Exit, &QPushButton::click);
    connect(mnuImport, &QAction::triggered, this, &frmCreateRls::importReleases);
    connect(mnuBackUp, &QAction::triggered, this, &frmCreateRls::backUpReleases);
    connect(this, &FormWindow::hint, status_line, &QLabel::setText);
    connect(qApp, &QApplication::focusChanged, this, [this](const QWidget *, const QWidget *now) {
        if (now == cmd_add_rel) // not the same text as under the pointer
            status_line->setText(u"Create a new Release"_s);
    });
    setDefaultButton(cmd_add_rel);
    setCancelButton(cmd_Exit);
    openHelpByF1(this, u"releases"_s);
    layout()->setSizeConstraint(QLayout::SetFixedSize);
}

void frmCreateRls::fillReleases()
{
    QStringList releases;
    succeeds([&] { releases = FillReleaseList(m_paths); });
    releases.sort(Qt::CaseInsensitive);
    cboFromRelease->clear();
    cboFromRelease->addItems(releases);
}

void frmCreateRls::createRelease()
{
    const QString newRelease = trimBlanks(new_rel_txt->text());
    const QString fromRelease = cboFromRelease->currentText();
    const auto refuse = [](const QString &reason) { dialogs().ask({.text = reason, .icon = Icon::Information}); };

    if (leadingNumber(newRelease.left(2)) > 23 && !m_ownPackaging) {
        refuse(u"Zarvello manages automatically packaging for Release > 23\r%1 is not created"_s.arg(newRelease));
    } else if (newRelease.isEmpty()) {
        refuse(u"You must enter a Release"_s);
    } else if (fromRelease.isEmpty()) {
        refuse(u"You must select the Release you want to create the new release from"_s);
        cboFromRelease->setFocus();
    } else if (newRelease.size() < 4 || !isReleaseNumber(newRelease)) {
        refuse(u"You must enter a valid Release"_s);
        cboFromRelease->setFocus();
    } else if (dialogs().ask({.text = u"Are you sure that this is a Velto approved releases upgrade"_s,
                   .icon = Icon::Question,
                   .buttons = Buttons::YesNo})
        == Answer::Yes) {
        succeeds([&] { copyRelease(newRelease, fromRelease); });
        fillReleases();
    }
}

void frmCreateRls::copyRelease(const QString &newRelease, const QString &fromRelease)
{
    if (isReleaseKnown(m_paths, newRelease)) {
        dialogs().ask({.text = u"This Release already exists"_s, .icon = Icon::Exclamation});
        new_rel_txt->clear();
    } else if (CreateRelease(m_paths, newRelease, fromRelease)) {
        dialogs().ask({.text = u"Release %1 created successfully based on %2 packaging"_s.arg(newRelease, fromRelease),
            .icon = Icon::Information});
    } else {
        dialogs().ask({.text = u"Release %1 can not be found in the Database"_s.arg(fromRelease),
            .title = QCoreApplication::applicationName()});
    }
}

void frmCreateRls::backUpReleases()
{
    if (mayReplaceReleases() && rebuild([this] { BackUpReleases(m_paths); }))
        status_line->setText(u"Back-up completed successfully"_s);
}

void frmCreateRls::importReleases()
{
    const QString folder = zvBrowserFolder(this).BrowseFolder(
        this, u"Select the directory containing your TXT files"_s, QCoreApplication::applicationDirPath());
    const QStringList files = folder.isEmpty() ? QStringList() : releaseFiles(folder);
    const auto import = [&] {
        BarProgress progress(prgbCreateDB);
        ImportReleaseFiles(m_paths, folder, files, progress);
    };

    if (!files.isEmpty() && !(mayReplaceReleases(files) && rebuild(import)))
        return;
    if (files.isEmpty() && !folder.isEmpty())
        dialogs().ask({.text = u"No valid TXT file was found in %1\rDatabase remains unchanged"_s.arg(
                           QDir::toNativeSeparators(folder)),
            .icon = Icon::Exclamation});
    status_line->setText(u"Done"_s);
}

/// Asks before releases go that the user has added. Those in the files stay.
bool frmCreateRls::mayReplaceReleases(const QStringList &files)
{
    QStringList added;
    if (!succeeds([&] { added = addedReleases(m_paths, files); }))
        return false;
    return added.isEmpty()
        || dialogs().ask({.text = u"These releases are not in the new Database and will be lost:\r%1\r"
                                  "Do you want to proceed"_s.arg(added.join(u", ")),
               .icon = Icon::Exclamation,
               .buttons = Buttons::YesNo,
               .preset = Answer::No})
        == Answer::Yes;
}

/// Changes the whole table while the window takes no input. False: it failed, and the table is as it was.
bool frmCreateRls::rebuild(const std::function<void()> &work)
{
    status_line->setText(u"Building new Database"_s);
    prgbCreateDB->setValue(0);
    prgbCreateDB->show();
    const bool done = succeeds([&] {
        const InputBlock block(this);
        const Pointer pointer;
        repaint();
        work();
    });
    prgbCreateDB->hide();
    status_line->clear();
    if (done)
        fillReleases();
    return done;
}

/// Shows a failure of the release database.
bool frmCreateRls::succeeds(const std::function<void()> &work)
{
    try {
        work();
        return true;
    } catch (const Error &failure) {
        const QString reason = failure.number == Error::DatabaseNotUsable
            ? u"Please, check if %1 is not Read Only"_s.arg(m_paths.glbReleaseDbPath)
            : failure.description;
        dialogs().ask({.text = u"ERROR %1\r%2"_s.arg(QString::number(failure.number), reason), .icon = Icon::Critical});
        return false;
    }
}
