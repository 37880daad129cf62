/*
 * Names the application, takes the lock file in the work folder and, unless another instance runs,
 * opens the main window and enters the event loop. The lock object lives until main returns.
 */
#include "app/shell/frmmain.h"
#include "app/shell/libraries.h"
#include "app/shell/startup.h"
#include "platform/files/files.h"

#include <QIcon>
#include <QLockFile>

using namespace Qt::StringLiterals;

int main(int argc, char **argv)
{
    Application application(argc, argv);
    Application::setApplicationName(u"Zarvello"_s);
    Application::setApplicationVersion(QStringLiteral(ZARVELLO_VERSION));
    Application::setWindowIcon(QIcon(u":/shell/images/zarvello.png"_s));
    Application::setQuitOnLastWindowClosed(false); // the main window hides while others work in its place

    QLockFile instance(workFile(u"Zarvello.lock"_s));
    if (runsAlready(instance))
        return 0;

    registerLibraries();
    Program program;
    // Declared after program, so the window is destroyed before the state it was given.
    FormSlot<frmMain> window;
    if (!window.load(program))
        return 0;
    window.get()->show();
    return Application::exec();
}
