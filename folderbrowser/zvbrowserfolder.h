#pragma once

#include "folderbrowser/export.h"

#include <QWidget>

/// The control with which a window lets its user choose a folder. It shows nothing itself.
class FOLDERBROWSER_EXPORT zvBrowserFolder : public QWidget {
    Q_OBJECT
public:
    explicit zvBrowserFolder(QWidget *parent = nullptr);

    /// The chosen folder, "" when the user cancels. The calling window takes no input meanwhile.
    QString BrowseFolder(QWidget *sForm, const QString &sTitle, const QString &sStartPath);
};
