#include "app/shell/startup.h"

#include "app/common/commandline.h"
#include "app/common/showfailure.h"
#include "app/refdata/releases.h"
#include "app/shell/datafolder.h"
#include "app/shell/frmmain.h"
#include "app/shell/systemdefaults.h"
#include "platform/files/files.h"

#include <QLockFile>
#include <QSysInfo>

using namespace Qt::StringLiterals;

namespace {

/// Without part codes or sites the program is of no use.
bool readInstalledData(Program &program)
{
    try {
        program.codes = PartCodes::fromFile(installedFile(u"Config/constants.tsv"_s));
        program.paths = prepareDataFolder();
        showFailure([&] { FillReleaseList(program.paths); }); // LOG files load without it
        loadSystemDefaults(program);
        LoadVersionTable(program.paths); // tells now what is wrong with the table
        return true;
    } catch (const Error &failure) {
        dialogs().ask({.text = failure.description, .icon = Icon::Exclamation});
        return false;
    }
}

bool readDataBehindSplash(Program &program)
{
    FormSlot<frmSignOn> splash;
    splash.load(program.state.glbVersion, frmSignOn::Splash)->show();
    const Pointer hourglass;
    waitFor([] { return false; }, 0);
    return readInstalledData(program);
}

/// Asks for the system defaults until nothing is missing there.
bool completeSystemDefaults(const UserSettings &settings, frmMain &window)
{
    while (settings.glbSiteLocation.isEmpty() || settings.glbSiteRegion.isEmpty()) {
        dialogs().ask({.text = u"Please, select your Site Location First"_s});
        if (!window.askSystemDefaults())
            return false;
    }
    while (!hasEmailAddress(settings.glbUser)) {
        dialogs().ask({.text = u"Please, click <Change...> to complete \ryour personal details first"_s});
        if (!window.askSystemDefaults())
            return false;
    }
    return true;
}

}

bool runsAlready(QLockFile &instance)
{
    constexpr int Moment = 100; // another one that starts just now has its file, but may not hold it yet

    // A file that nobody holds was left when the program was cut off, perhaps on another computer.
    instance.setStaleLockTime(0);
    if (instance.tryLock(Moment) || (instance.removeStaleLockFile() && instance.tryLock()))
        return false;
    if (instance.error() != QLockFile::LockFailedError || !QFileInfo(instance.fileName()).isWritable())
        return false; // the folder cannot be written: the start tells it, or the first work that needs it

    qint64 process = 0;
    QString computer;
    QString program;
    if (instance.getLockInfo(&process, &computer, &program) && computer != QSysInfo::machineHostName())
        dialogs().ask({.text = u"Zarvello is open on the computer %1, which uses the same home folder.\r"
                               "Please, close it there first"_s.arg(computer),
            .icon = Icon::Information,
            .title = QCoreApplication::applicationName()});
    return true;
}

bool startUp(Program &program, frmMain &window, const QStringList &arguments)
{
    ProgramState &state = program.state;
    state.glbStartingUp = true;
    state.glbVersion = QCoreApplication::applicationVersion();
    state.glbMsgDialogTitle = u"Zarvello "_s + state.glbVersion;
    dialogs().title = state.glbMsgDialogTitle;
    window.setWindowTitle(state.glbMsgDialogTitle);

    if (!readDataBehindSplash(program) || !completeSystemDefaults(program.settings, window))
        return false;

    QStringList items = SplitCommandLine(arguments);
    if (ValidateCommandLine(items))
        showFailure([&] { ApplyCommandLine(items, state); });
    state.glbStartingUp = false;
    return true;
}
