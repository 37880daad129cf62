#include "folderbrowser/zvbrowserfolder.h"

#include "platform/boxes/boxes.h"
#include "platform/windows/windows.h"

zvBrowserFolder::zvBrowserFolder(QWidget *parent)
    : QWidget(parent)
{
    hide();
}

QString zvBrowserFolder::BrowseFolder(QWidget *sForm, const QString &sTitle, const QString &sStartPath)
{
    const InputBlock block(sForm);
    return dialogs().folder({.title = sTitle, .folder = sStartPath});
}
