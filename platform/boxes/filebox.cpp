#include "platform/boxes/filebox.h"

#include "platform/files/files.h"

#include <QComboBox>
#include <QHeaderView>
#include <QLineEdit>
#include <QListView>
#include <QRegularExpression>
#include <QScreen>
#include <QStyle>
#include <QTreeView>

using namespace Qt::StringLiterals;

FileBox::FileBox(const FileChoice &choice, AcceptMode accept, FileMode mode, QWidget *owner)
    : QFileDialog(owner, choice.title)
    , m_askToReplace(choice.askToReplace)
{
    // The desktop's own dialogs may tell "*.log" from "*.LOG".
    setOption(DontUseNativeDialog);
    setOption(HideNameFilterDetails);
    setOption(ShowDirsOnly, mode == Directory);
    setAcceptMode(accept);
    setFileMode(mode);
    const int titleBar = style()->pixelMetric(QStyle::PM_TitleBarHeight);
    resize(QSize(820, 520).boundedTo(screen()->availableSize() - QSize(0, titleBar)));
    if (auto *files = findChild<QTreeView *>())
        files->header()->setStretchLastSection(true);

    if (!choice.filter.isEmpty())
        setKinds(choice.filter);
    if (QFileInfo(choice.folder).isDir())
        setDirectory(QDir::cleanPath(choice.folder));
    else if (!choice.folder.isEmpty() || directory() == QDir::current()) // a removed disk, or where the program started
        setDirectory(documentsFolder());
    if (!choice.name.isEmpty())
        selectFile(choice.name);
}

/// "BOM Files (*.xls)|*.xls" with the patterns behind the description, where the file dialog looks for them.
void FileBox::setKinds(const QString &filter)
{
    static const QRegularExpression extension(u"^\\*(\\.\\w+)"_s);
    const QStringList parts = filter.split(u'|');
    QStringList filters;
    for (qsizetype i = 0; i + 1 < parts.size(); i += 2) {
        QStringList patterns = parts[i + 1].split(u';', Qt::SkipEmptyParts);
        patterns.replaceInStrings(u"*.*"_s, u"*"_s); // also files without a point in their name
        filters.append(u"%1 (%2)"_s.arg(parts[i], patterns.join(u' ')));
        m_extensions.append(extension.match(parts[i + 1]).captured(1));
    }
    setNameFilters(filters);
}

QString FileBox::path() const
{
    return m_newFile.isEmpty() ? selectedFiles().value(0) : m_newFile;
}

/// The file dialog takes what stands between double quotes for a name of its own, and selects a folder that has it. One
/// that the user has selected comes before the typed name.
QString FileBox::typedPath() const
{
    const QString typed = findChild<QLineEdit *>(u"fileNameEdit"_s)->text();
    const QString selected = selectedFiles().value(0);
    const QItemSelectionModel &list = *findChild<QListView *>(u"listView"_s)->selectionModel();
    const bool folderComesFirst = list.isSelected(list.currentIndex()) && QFileInfo(selected).isDir();
    return typed.contains(u'"') && !folderComesFirst ? directory().absoluteFilePath(typed) : selected;
}

/// Any name with a point is whole where all files are shown.
QString FileBox::withExtension(const QString &path) const
{
    const QString chosen = m_extensions.value(findChild<QComboBox *>(u"fileTypeCombo"_s)->currentIndex());
    const auto endsPath = [&](const QString &extension) {
        return !extension.isEmpty() && path.endsWith(extension, Qt::CaseInsensitive);
    };
    const bool isWhole =
        chosen.isEmpty() ? QFileInfo(path).fileName().contains(u'.') : std::ranges::any_of(m_extensions, endsPath);
    return isWhole ? path : path + (chosen.isEmpty() ? m_extensions.value(0) : chosen);
}

void FileBox::accept()
{
    const QString path = acceptMode() == AcceptSave ? typedPath() : QString();
    if (path.isEmpty() || QFileInfo(path).isDir()) {
        QFileDialog::accept(); // it opens a folder
        return;
    }
    const QString file = withExtension(path);
    if (m_askToReplace && !mayWriteOver(file))
        return;
    m_newFile = file;
    QDialog::accept();
}
