#include "app/shell/startup.h"

#include "app/common/commandline.h"
#include "app/common/showfailure.h"
#include "app/refdata/releases.h"
#include "app/shell/datafolder.h"
#include "app/shell/frmmain.h"
#include "app/shell/systemdefaults.h"
#include "platform/files/files.h"

#include <cerrno>
#include <QLockFile>
#include <QSysInfo>
#include <sys/file.h>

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

/// Who has made the lock file. Nobody, if it was cut off before it could write.
struct LockOwner {
    qint64 process = 0;
    QString computer = QSysInfo::machineHostName();
    QString program;

    bool runsHere() const
    {
        const QFileInfo file(QFile::symLinkTarget(u"/proc/%1/exe"_s.arg(process)));
        return !program.isEmpty() && file.fileName().startsWith(program); // "Zarvello (deleted)" after an update
    }
};

LockOwner ownerOf(const QLockFile &instance)
{
    LockOwner owner;
    instance.getLockInfo(&owner.process, &owner.computer, &owner.program);
    return owner;
}

/// Some network drives know no locks. There the file only tells whose it is.
bool isLeftWithoutLocks(const QLockFile &instance)
{
    QFile file(instance.fileName());
    if (!file.open(QIODevice::ReadOnly) || (flock(file.handle(), LOCK_SH | LOCK_NB) != 0 && errno == EWOULDBLOCK))
        return false;
    const LockOwner owner = ownerOf(instance);
    return owner.computer == QSysInfo::machineHostName() && !owner.runsHere();
}

/// A file that nobody holds was left when the program was cut off, perhaps on another computer.
bool takeLock(QLockFile &instance)
{
    constexpr int Moment = 100; // another one that starts just now has its file, but may not hold it yet

    instance.setStaleLockTime(0);
    if (instance.tryLock(Moment))
        return true;
    const bool removed =
        instance.removeStaleLockFile() || (isLeftWithoutLocks(instance) && QFile::remove(instance.fileName()));
    return removed && instance.tryLock();
}

}

bool runsAlready(QLockFile &instance)
{
    if (takeLock(instance))
        return false;
    if (instance.error() != QLockFile::LockFailedError || !QFileInfo(instance.fileName()).isWritable())
        return false; // the folder cannot be written: the start tells it, or the first work that needs it

    const LockOwner owner = ownerOf(instance);
    if (owner.computer != QSysInfo::machineHostName())
        dialogs().ask({.text = u"Zarvello is open on the computer %1, which uses the same home folder.\r"
                               "Please, close it there first.\r\rIf it is not open there, delete the file\r%2"_s.arg(
                                   owner.computer, QDir::toNativeSeparators(instance.fileName())),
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
