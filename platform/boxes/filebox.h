#pragma once

#include "platform/boxes/boxes.h"

#include <QFileDialog>

/// Asks for a file or a folder. The name of a new file gets the extension of the chosen kind of files.
class FileBox : public QFileDialog {
public:
    FileBox(const FileChoice &choice, AcceptMode accept, FileMode mode, QWidget *owner);

    QString path() const;

protected:
    void accept() override;

private:
    void setKinds(const QString &filter);
    QString typedPath() const;
    QString withExtension(const QString &path) const;

    QStringList m_extensions; ///< ".zvi" by the place of the filter; empty for all files
    bool m_askToReplace;
    QString m_newFile;
};
