/*
 * Lets the user choose what to load: an existing log file, a new system of some release, an order
 * file or the file of last time. The choice goes into m_request, whose load type also tells that
 * the user cancelled. When the window opens, the lists, tabs and the previous file are prepared;
 * after that, signals keep the controls in step. Changes of folder pass through openFolder, which
 * sets sCurrentFolder and then refreshes drive, tree and files from it. OK checks with missing
 * before accept fills the request and closes.
 */
#include "app/shell/frmloadoptions.h"

#include "app/common/showfailure.h"
#include "app/common/state/regions.h"
#include "app/refdata/releases.h"
#include "app/shell/loadcommand.h"
#include "platform/boxes/boxes.h"
#include "platform/boxes/help.h"
#include "platform/files/files.h"
#include "platform/settings/settings.h"
#include "platform/text/text.h"

#include <QDir>
#include <QKeyEvent>
#include <QStandardPaths>
#include <QStorageInfo>
#include <QStyle>

using namespace Qt::StringLiterals;

namespace {

// Group in the settings under which the name, type and new release of the last file are kept.
const QString lastFile = u"LOGFile"_s;
// Stands for no last file, both as the default when nothing is stored and as a stored value.
const QString noLastFile = u"NOT AVAILABLE"_s;

/// File systems that hold no files of the user.
bool isDrive(const QStorageInfo &volume)
{
    const QList<QByteArray> others = {"tmpfs", "devtmpfs", "squashfs", "efivarfs"};
    // A volume can be mounted on a single file, as containers do, and such a root could not be
    // listed as a folder.
    return volume.isReady() && QFileInfo(volume.rootPath()).isDir() && !others.contains(volume.fileSystemType());
}

/// A message that comes with a beep.
Answer warn(const Box &box)
{
    QApplication::beep();
    return dialogs().ask(box);
}

/// Why a folder cannot be opened; empty: it can.
QString faultOf(const QString &folder)
{
    const QFileInfo info(folder);
    // Also false for a folder that does not exist, so the reason is sorted out below.
    if (info.isReadable())
        return {};
    // Made for its description and not thrown.
    const Error failure(info.exists() ? Error::PermissionDenied : Error::FileNotFound);
    return u"%1: %2"_s.arg(QDir::toNativeSeparators(folder), failure.description);
}

/// A drive may have been taken out since the list was made. The user may put it back.
void waitForDrive(const QString &root)
{
    const Box question{.text = u"Error reading drive a:\r"
                               "Ensure there is a formatted diskette in Drive A and free from errors\r"
                               "Retry reading Drive A ?"_s,
        .icon = Icon::Question,
        .buttons = Buttons::YesNo,
        .preset = Answer::No,
        .onTop = true};
    // A new QStorageInfo is made each time round, since an existing one keeps the state it has
    // read. On No the drive may still not be ready; the caller finds that out with faultOf.
    while (!QStorageInfo(root).isReady() && warn(question) == Answer::Yes) { }
}

/// No line is marked before the user does it, be it with the first arrow key.
void fill(QListWidget &list, const QStringList &lines)
{
    list.clear();
    list.addItems(lines);
    list.setCurrentIndex({}); // else the focus marks the first line
}

/// None from a damaged release database, of which the user was told at the start.
QStringList releasesToOffer(const DataPaths &paths)
{
    // With an empty list the window still opens, and existing logs can be loaded. Errors of other
    // types pass through.
    try {
        return FillReleaseList(paths).sliced(1); // the first one is empty
    } catch (const Error &) {
        return {};
    }
}

QTreeWidgetItem *addFolder(QTreeWidgetItem *parent, const QString &name, const QString &path, const QIcon &icon)
{
    auto *folder = new QTreeWidgetItem(parent, {name});
    // The shown name is often just the last part, so the full path travels with the item for the
    // click handler to open.
    folder->setData(0, Qt::UserRole, path);
    folder->setIcon(0, icon);
    return folder;
}

}

frmLoadOptions::frmLoadOptions(Program &program, QString &currentFolder, QWidget *owner)
    : FormWindow(owner, Qt::Dialog)
    , m_program(program)
    , m_request(program.load.glbLoad)
    , sCurrentFolder(currentFolder)
{
    setupUi(this);
    cmdFavorite->setIcon(style()->standardIcon(QStyle::SP_DirHomeIcon));
    cmdDesktop->setIcon(style()->standardIcon(QStyle::SP_DesktopIcon));
    setDefaultButton(cmdOK);
    setCancelButton(cmdCancel);
    openHelpByF1(this, u"load"_s);
    // The window takes its size from the layout, so controls that are hidden would make it shrink
    // if no room were kept for them.
    layout()->setSizeConstraint(QLayout::SetFixedSize);
    keepRoom(optsystem_0); // the list above stays as it is

    connect(tbsOptions, &QTabWidget::currentChanged, this, &frmLoadOptions::offerOk);
    connect(txtReleaseSel, &QLineEdit::textChanged, this, &frmLoadOptions::offerSystemTypes);
    connect(chkAgree, &QCheckBox::toggled, this, &frmLoadOptions::offerOk);

    // The activated signal comes from the user's choice alone. showDrive sets the entry from code,
    // and with currentIndexChanged that would open the drive's root again.
    connect(Drive1, &QComboBox::activated, this, &frmLoadOptions::openDrive);
    connect(cmdFavorite, &QToolButton::clicked, this, &frmLoadOptions::openDefaultFolder);
    connect(cmdDesktop, &QToolButton::clicked, this,
        [this] { openFolder(QStandardPaths::writableLocation(QStandardPaths::DesktopLocation)); });
    // The path is taken out before openFolder runs, because that clears the tree and deletes the
    // item.
    connect(Dir1, &QTreeWidget::itemActivated, this,
        [this](const QTreeWidgetItem *folder) { openFolder(folder->data(0, Qt::UserRole).toString()); });
    connect(cbFilter, &QComboBox::currentIndexChanged, this, &frmLoadOptions::showFiles);
    // The text boxes follow the lists, and missing and accept read just the boxes. A double click
    // works through cmdOK, so it does nothing while that is disabled.
    for (const auto &[list, box] : {std::pair(lstRelease, txtReleaseSel), std::pair(File1, txtFilename)}) {
        connect(list, &QListWidget::currentTextChanged, box, &QLineEdit::setText);
        connect(list, &QListWidget::itemDoubleClicked, cmdOK, &QPushButton::click);
    }

    // Enter opens the folder that is marked.
    connect(qApp, &QApplication::focusChanged, this, [this](const QWidget *old, const QWidget *now) {
        // A default button would take the Enter key away from the tree, so there is none while the
        // tree has the focus. Leaving it brings cmdOK back.
        if (old == Dir1 || now == Dir1)
            setDefaultButton(now == Dir1 ? nullptr : cmdOK);
    });

    connect(cmdLast, &QPushButton::clicked, this, &frmLoadOptions::takePrevious);
    connect(cmdOK, &QPushButton::clicked, this, &frmLoadOptions::accept);
    connect(cmdCancel, &QPushButton::clicked, this, &frmLoadOptions::cancel);
}

void frmLoadOptions::opened()
{
    m_program.state.glbReloadRequested = false;
    const QString extension = m_program.settings.glbLogExtension;
    // The first entry added becomes the current one, so the list starts with the extension from
    // the settings.
    cbFilter->addItem(u"%1 Files (*.%1)"_s.arg(extension), u"*."_s + extension);
    cbFilter->addItem(u"All Files (*.*)"_s, u"*"_s);
    cbFilter->addItem(u"Text Files (*.txt)"_s, u"*.txt"_s);
    for (const QStorageInfo &volume : QStorageInfo::mountedVolumes())
        if (isDrive(volume))
            Drive1->addItem(QDir::toNativeSeparators(volume.rootPath()), volume.rootPath());

    fill(*lstRelease, releasesToOffer(m_program.paths));
    offerTabs();
    offerPrevious();
    // Tested here so that a folder that has gone since last time leads quietly to the default one,
    // without the warning of openFolder.
    if (QFileInfo(sCurrentFolder).isReadable())
        openFolder(sCurrentFolder);
    else
        openDefaultFolder();
    File1->setFocus();
}

void frmLoadOptions::offerTabs()
{
    const QString &region = m_program.load.glbLoadRegion;
    tbsOptions->setTabEnabled(NewLd22, isEuropeanRegion(region));
    tbsOptions->setTabEnabled(NewZvi, region == u"U.K. - JW");
    tbsOptions->setCurrentIndex(Existing);
    // The empty release also clears a type of system that was chosen before.
    offerSystemTypes({});
}

void frmLoadOptions::offerPrevious()
{
    const Settings store(u"Zarvello"_s);
    const QString file = store.text(lastFile, u"LastFileName"_s, noLastFile);
    cmdLast->setEnabled(file != noLastFile);
    if (file == noLastFile)
        return;
    // The request is filled before the user has clicked anything, which is why cancel has to empty
    // it again.
    m_request.sFileName = file;
    m_request.lgLoadType = toInt32(store.number(lastFile, u"LastFileType"_s, LoadType::OrderFile));
}

/// Releases with service levels know two types of system; one site has its own packages for them.
void frmLoadOptions::offerSystemTypes(const QString &release)
{
    // The first two characters decide: 24.25 gives 24 and offers the types, 23.55 gives 23 and
    // does not.
    const bool offered = leadingNumber(release.left(2)) > 23 && !m_program.settings.glbUkJwSite;
    lbSystem->setVisible(offered);
    for (QRadioButton *type : {optsystem_0, optsystem_1}) {
        type->setVisible(offered);
        // Going from one release to another keeps the choice. If the types are hidden it stays
        // ticked, but missing and accept then ignore it.
        if (!release.isEmpty())
            continue;
        type->setAutoExclusive(false); // else the last one chosen stays
        type->setChecked(false);
        type->setAutoExclusive(true);
    }
}

void frmLoadOptions::offerOk()
{
    // On the other tabs OK stays enabled, and missing tells what is lacking when it is clicked.
    cmdOK->setEnabled(tbsOptions->currentIndex() != NewZvi || chkAgree->isChecked());
}

void frmLoadOptions::openDrive(int entry)
{
    const QString root = Drive1->itemData(entry).toString();
    waitForDrive(root);
    // Looked up after the wait, as the user may have put the drive back or given up.
    const QString fault = faultOf(root);
    if (!fault.isEmpty())
        warn({.text = fault + u"\rThe Current Path will be selected!"_s, .icon = Icon::Exclamation});
    openFolder(fault.isEmpty() ? root : documentsFolder());
}

/// A folder that cannot be opened leaves the lists as they are.
void frmLoadOptions::openFolder(const QString &folder)
{
    // Checked before sCurrentFolder changes, so that the folder and the lists keep matching.
    if (const QString fault = faultOf(folder); !fault.isEmpty()) {
        warn({.text = fault, .icon = Icon::Exclamation});
        return;
    }
    // showFolders climbs up from this path, so it has to be absolute.
    sCurrentFolder = QDir(folder).absolutePath();
    showDrive();
    showFolders();
    showFiles();
}

void frmLoadOptions::openDefaultFolder()
{
    // A reference into the settings: the replacement is stored there, and the message does not
    // come again for the same lost folder.
    QString &folder = m_program.settings.glbDefaultPaths[DefaultPath::LogFiles];
    if (!QDir(folder).exists()) {
        const QString replacement = documentsFolder();
        warn({.text =
                  u"Your favorite directory for LOG files\r(%1) is no longer available.\r%2 will be used instead"_s.arg(
                      folder, replacement),
            .icon = Icon::Information});
        folder = replacement;
    }
    openFolder(folder);
}

/// The drive is the innermost volume that holds the folder.
void frmLoadOptions::showDrive()
{
    const QString root = QStorageInfo(sCurrentFolder).rootPath();
    // A volume that isDrive left out is not found; the index is then -1 and the box shows no
    // drive.
    Drive1->setCurrentIndex(Drive1->findData(root));
}

/// Shows the way down to the current folder, and the folders in it.
void frmLoadOptions::showFolders()
{
    const QIcon open = style()->standardIcon(QStyle::SP_DirOpenIcon);
    const QIcon closed = style()->standardIcon(QStyle::SP_DirClosedIcon);

    QStringList way;
    // At the root cdUp fails and leaves the path as it is, which ends the loop. From /home/data
    // the way becomes /, /home, /home/data.
    for (QDir folder(sCurrentFolder); way.isEmpty() || way.constFirst() != folder.path(); folder.cdUp())
        way.prepend(folder.path());

    Dir1->clear();
    QTreeWidgetItem *current = Dir1->invisibleRootItem();
    for (const QString &path : way) {
        // The root has no name of its own, so its path is shown instead.
        const QString name = QDir(path).dirName();
        current = addFolder(current, name.isEmpty() ? QDir::toNativeSeparators(path) : name, path, open);
    }
    const QDir folder(sCurrentFolder);
    for (const QString &name : folder.entryList(QDir::Dirs | QDir::NoDotAndDotDot, QDir::Name | QDir::IgnoreCase))
        addFolder(current, name, folder.filePath(name), closed);
    Dir1->expandAll();
    Dir1->setCurrentItem(current);
}

void frmLoadOptions::showFiles()
{
    // A name from the previous folder must not remain, since accept would join it to the new one.
    txtFilename->clear();
    fill(*File1,
        QDir(sCurrentFolder)
            .entryList({cbFilter->currentData().toString()}, QDir::Files, QDir::Name | QDir::IgnoreCase));
}

/// What the user still has to do; empty: nothing.
QString frmLoadOptions::missing() const
{
    switch (tbsOptions->currentIndex()) {
    case NewLd22:
        if (txtReleaseSel->text().isEmpty())
            return u"Please, select a Release"_s;
        // Asks isHidden and not isVisible, which would also be false when a parent is not shown.
        if (!lbSystem->isHidden() && !optsystem_0->isChecked() && !optsystem_1->isChecked())
            return u"Please, select a Type of System"_s;
        return {};
    case NewZvi:
        return chkAgree->isChecked() ? QString() : u"Please, Read and agree upon the usage of this functionality "_s;
    default:
        return txtFilename->text().isEmpty() ? u"Please, select a Filename"_s : QString();
    }
}

void frmLoadOptions::accept()
{
    if (const QString message = missing(); !message.isEmpty()) {
        dialogs().ask({.text = message, .title = QCoreApplication::applicationName()});
        return;
    }

    switch (tbsOptions->currentIndex()) {
    case NewLd22:
        m_request.lgLoadType = LoadType::NewSystem;
        // For a new system this field carries the type instead of a file: empty if no types are
        // offered, else one of two words. missing has made sure that one button is ticked, so the
        // second needs no test.
        m_request.sFileName = lbSystem->isHidden() ? QString() : optsystem_0->isChecked() ? u"VEL2"_s : u"LARGE"_s;
        m_request.sNewRelease = txtReleaseSel->text();
        break;
    case NewZvi:
        m_request.lgLoadType = LoadType::OrderFile;
        break;
    default:
        // An absolute path in the box is used as it stands; other names are taken from the current
        // folder.
        showFailure([&] { requestLogFile(QDir(sCurrentFolder).filePath(txtFilename->text()), m_request); });
    }
    unload();
}

void frmLoadOptions::takePrevious()
{
    // Reads the settings again, so the request holds the last file whatever was put into it
    // meanwhile.
    offerPrevious();
    m_request.sNewRelease = Settings(u"Zarvello"_s).text(lastFile, u"LastFileNewRelease"_s);
    // If the file has gone, the window stays open for another choice.
    if (QFileInfo::exists(m_request.sFileName)) {
        unload();
        return;
    }
    dialogs().ask({.text = m_request.sFileName + u" can not be found\rPlease, select another LOG file"_s,
        .icon = Icon::Information});
}

void frmLoadOptions::cancel()
{
    // The name and release are cleared too, because offerPrevious and takePrevious may have filled
    // them with the last file.
    m_request.lgLoadType = LoadType::Cancelled;
    m_request.sFileName.clear();
    m_request.sNewRelease.clear();
    unload();
}

/// Enter ticks the box, it does not confirm.
void frmLoadOptions::keyPressEvent(QKeyEvent *event)
{
    // Covers the main Enter key and the one on the keypad. The click runs offerOk through the
    // toggled signal.
    if (focusWidget() == chkAgree && (event->key() == Qt::Key_Return || event->key() == Qt::Key_Enter))
        chkAgree->click();
    else
        FormWindow::keyPressEvent(event);
}

bool frmLoadOptions::queryUnload(CloseReason reason)
{
    // Closing the window in another way than from code counts as cancelling, so the last file that
    // offerPrevious entered is not mistaken for a choice.
    if (reason != CloseReason::Code)
        m_request.lgLoadType = LoadType::Cancelled;
    return true;
}
