/*
 * Carries a load request from its source to the window that shows the result. loadLog copies the
 * site settings into the load state, takes the request from the command line or the dialog, and
 * runs it by its type. For a file, loadFile makes a working copy, cleans it, identifies the system
 * from it and picks a route: the package grid, the repackaging window or neither. The steps share
 * program.load, where sLOGFilename names the working copy and sFileName the chosen file. Failures
 * travel as Error up to loadLog, which shows them unless the user stopped the load.
 */
#include "app/shell/loadcommand.h"

#include "app/common/errors.h"
#include "app/common/files.h"
#include "app/common/logcopy.h"
#include "app/common/state/codes.h"
#include "app/common/state/generics.h"
#include "app/logprep/cleanlogfile.h"
#include "app/logread/cards/unusedslots.h"
#include "app/logread/qn6000/gatewaytypes.h"
#include "app/logread/qn6000/ipcomponents.h"
#include "app/logread/system/release.h"
#include "app/logread/system/systemdefinition.h"
#include "app/refdata/licencescripts.h"
#include "app/shell/fbppipeline.h"
#include "app/shell/loadsteps.h"
#include "app/shell/prefbppipeline.h"
#include "platform/boxes/boxes.h"
#include "platform/files/files.h"
#include "platform/script/script.h"
#include "platform/settings/settings.h"
#include "platform/text/text.h"
#include "scripting/route.h"

#include <optional>
#include <QDir>
#include <QFile>
#include <QFileInfo>
#include <QRegularExpression>
#include <QScopeGuard>
#include <utility>

using namespace Qt::StringLiterals;

namespace {

// Number of the error for a listing that routeOfListing turns down, distinct from the 270 with
// which the steps of LoadNonFbpRelease end.
constexpr int LoadRefused = 271;

/// Which way a load goes on.
enum class Route { None, PackageGrid, Repackaging };

void takeRequest(Program &program, LoadWindows &windows)
{
    // The exchange empties the stored name, so a file of the command line is loaded once and the
    // next command opens the dialog.
    const QString file = std::exchange(program.state.glbCmdLineFile, {});
    if (file.isEmpty() || file == u"DfltFilename")
        windows.chooseFile();
    else
        requestLogFile(file, program.load.glbLoad);
}

/// Copies the chosen file to the work folder, where everything from earlier loads goes. The chosen file itself may lie
/// there, too.
QString makeWorkingCopy(const QString &chosen)
{
    const QFileInfo original(chosen);
    deleteTemporaryFiles(chosen);

    const QString name = GetFileBaseName(chosen);
    QString copy = workFile(name + u".tmp"_s);
    // Choosing site.tmp in the work folder would make source and copy the same file. The copy is
    // then called "site copy.tmp", so the chosen file is not overwritten.
    if (QFileInfo(copy) == original)
        copy = workFile(name + u" copy.tmp"_s);
    const QByteArray capture = readWholeFile(chosen);
    QFile file(copy);
    if (!file.open(QIODevice::WriteOnly, QFile::ReadOwner | QFile::WriteOwner))
        throw Error::ofFile(Error::PermissionDenied, copy, file.errorString());
    writeAll(file, capture);
    return copy;
}

/// The first server product of the later family is supported from its release 3 on, which counts as 26.
bool isSupported(const Program &program, const SiteIdentity &system)
{
    // Systems other than the first server pass whatever their release. For the first server a
    // leading number of 25 is refused and 26 passes.
    if (!isFirstServer(system.glbGenericSuffix) || leadingNumber(system.glbRelease) >= 26)
        return true;
    dialogs().ask({
        .text = u"Zarvello %1 doesn't support QNE6000.\rZarvello has detected Software X%2 on Release %3.\r"
                "- Zarvello will now abord loading Process -"_s.arg(
                    program.state.glbVersion, system.glbGenericSuffix, system.glbReleaseDisplay),
        .icon = Icon::Critical,
    });
    return false;
}

/// A system of the later family has both signalling servers and media gateways.
int modelOf(const QString &logFile, int systemSize)
{
    QStringList unusedCardSlots;
    ReadUnusedCardSlotsLd20(logFile, systemSize, unusedCardSlots);
    const bool hasGateways = DetectGatewayPresence(logFile, systemSize, unusedCardSlots);
    QList<std::shared_ptr<clsIPNetworkComponent>> components;
    // Gateways without signalling servers give Z1, and so do servers without gateways. The
    // components read here are dropped on return; only the yes or no counts.
    return ReadSignallingServersLd117(logFile, hasGateways, components) && hasGateways ? QN : Z1;
}

/// What the working copy tells before it is marked: release, generic, size and model. No value: the program does not
/// support the system.
std::optional<SiteIdentity> identifySystem(Program &program)
{
    LoadState &load = program.load;
    // While this lives, Esc at a question of the readers below sets glbAbortLoad and throws out of
    // the function.
    const EscapeStops escape = stopLoadOnEscape(load);
    const QString &logFile = load.glbLoad.sLOGFilename;
    load.glbLogKind = ClassifyLoadedFile(logFile);

    SiteIdentity system;
    GetGenericFromFile(logFile, system);
    GetReleaseFromFile(logFile, load.glbLogKind, system);
    if (!isSupported(program, system))
        return {};
    // The load state outlasts a single load, so a value from an earlier file must not remain.
    load.glbDsnSystem = false;
    ReadSystemDefinition(logFile, LogState::Cleaned, program.paths, system, load);
    // Comes after the system definition, because modelOf hands the size to the readers of slots
    // and gateways.
    system.glbSysModel = modelOf(logFile, system.glbSysSize);
    return system;
}

/// A short listing holds the packages only. That is enough for releases from before the site used service levels.
Route routeOfListing(const LoadState &load, const SiteIdentity &system)
{
    const double release = leadingNumber(system.glbReleaseMajor);
    // Release 24 is refused with reference 0 but goes to the grid with reference 1, where 25 is
    // the first one refused. With another reference value a short listing is refused whatever its
    // release.
    if ((load.glbFbpReference == 0 && release < 24) || (load.glbFbpReference == 1 && release < 25))
        return Route::PackageGrid;
    const QString advice = load.glbFbpReference == 0 ? u"by selecting the 'Data Extraction' from the 'Call' menu"_s
                                                     : u"with appropriate choice"_s;
    throw Error::own(
        LoadRefused, u"File does not contains enough information\rPlease, extract the file again "_s + advice);
}

// Path and password are set before the first read of the database. Missing routes and an
// unreadable alias table both end the load with an error that names the table.
void readRoutes(const Program &program, clsRoute &route)
{
    route.SharedData.sDatabaseName = program.paths.glbScriptsDbPath;
    route.SharedData.sDatabasePass = secret(u"DatabasePassword"_s);
    if (!route.getRoutes())
        throw Error::ofTable(u"UPG_ROUTES"_s, u"has no routes"_s);
    if (!route.replaceAlias())
        throw Error::ofTable(u"ALIAS_UPGRADE_ROUTES"_s, u"cannot be read"_s);
}

// Sets what the script can read about the system. The same object becomes fromPrj in
// runRouteScript, so this has to happen before the script runs.
void shareSystem(const Program &program, const SiteIdentity &system, clsSharedData &data)
{
    shareSite(system, program.load, data);
    data.FBPRelease_Ref = QString::number(program.load.glbFbpReference);
    data.Sys_Generic = system.glbSysGeneric;
    data.LOGFilename = program.load.glbLoad.sLOGFilename;
    data.sMsgDialogTitle = program.state.glbMsgDialogTitle;
}

/// Asks the user for the upgrade route, as the rules database has it. False: the script failed, which has been told.
bool runRouteScript(const QString &script, clsSharedData &data, LoadState &load)
{
    ScriptHost host;
    try {
        const EscapeStops escape = stopLoadOnEscape(load);
        // The script writes its answers into this object as well, and askRoute reads them there
        // afterwards.
        host.addObject(u"fromPrj"_s, &data);
        host.addCode(script);
        host.run(u"ScriptRoutes"_s);
        return true;
    } catch (const Error &) {
        // The error thrown by Esc may arrive here as an ordinary script error, so the flag
        // decides, not the number. UserAbort is thrown anew to let loadLog end silently.
        if (load.glbAbortLoad)
            throw Error::own(UserAbort);
        const ScriptHost::Failure &failure = host.failure();
        dialogs().ask({
            .text = u"Error while Runing the Upgrade Routes script:\rError %1 : %2 at Line #%3\r"
                    "Zarvello is unable to generate a summary report for this System.\r"
                    "Please, contact your Zarvello support desk for assistance"_s.arg(
                        QString::number(failure.number), failure.description, QString::number(failure.line)),
            .icon = Icon::Critical,
        });
        // Throwing here would bring a second message box from loadLog.
        return false;
    }
}

/// Settles what becomes of a system with a full extraction.
Route askRoute(Program &program, const SiteIdentity &system)
{
    clsRoute route;
    readRoutes(program, route);
    const QString script = route.CreateScript();
    if (script.isEmpty())
        throw Error::ofTable(u"UPG_ROUTES"_s, u"lacks a second question"_s);

    clsSharedData &data = route.SharedData;
    shareSystem(program, system, data);
    if (!runRouteScript(script, data, program.load))
        return Route::None;
    program.load.glbTargetRelease = data.s_TargetRelease;
    program.load.glbGotoFbp = data.b_GotoFbp;
    program.load.glbOperationDescription = data.s_operationDescription;
    // This answer comes before the target release: the package grid is taken even if the script
    // has set one.
    if (data.bProceedWithLD22)
        return Route::PackageGrid;
    return data.s_TargetRelease.isEmpty() ? Route::None : Route::Repackaging; // no route: the script has said so
}

void loadFile(Program &program, LoadWindows &windows)
{
    LoadState &load = program.load;
    // From here on the readers work on the copy. The name of the chosen file stays in sFileName,
    // which the wait panel shows.
    load.glbLoad.sLOGFilename = makeWorkingCopy(load.glbLoad.sFileName);
    load.glbOperationDescription.clear();
    // A short listing does not reach askRoute, so without this it would keep the answer given for
    // an earlier file.
    load.glbGotoFbp = false;

    showWaitPanel(program, windows, u"Zarvello Ver."_s + program.state.glbVersion);
    load.glbExtractionTime = CleanLogFile(load.glbLoad.sLOGFilename, windows);
    // The panel goes before the system is identified, since that step and the route script may
    // have something to ask or tell.
    windows.hideWaitPanel();

    const auto system = identifySystem(program);
    // isSupported has already told the user why, so the load ends without an error.
    if (!system)
        return;
    const Route route =
        load.glbLogKind == LogKind::FullExtraction ? askRoute(program, *system) : routeOfListing(load, *system);
    if (route == Route::PackageGrid) {
        LoadNonFbpRelease(program, system->glbSysSize, windows);
    } else if (route == Route::Repackaging) {
        showWaitPanel(program, windows,
            u"Zarvello %1 is loading an %2"_s.arg(program.state.glbVersion, load.glbOperationDescription));
        const bool loaded = LoadFbpRelease(program, *system, windows);
        // If LoadFbpRelease throws, this line is skipped and the guard in loadLog hides the panel.
        windows.hideWaitPanel();
        if (loaded)
            windows.showRepackaging();
    }
}

/// The user knows nothing of the temporary files, but can make room in their folder.
QString withoutTemporaryFile(const QString &obstacle)
{
    const QString folder = QDir::cleanPath(workFile({}));
    static const QRegularExpression file(u"^/[^/]*\\.tmp(?=: )"_s);
    // With the work folder /home/me/work, "/home/me/work/site.tmp: no space" becomes
    // "/home/me/work: no space". Only a .tmp name directly in the folder and followed by a colon
    // and a blank is cut out; other texts come back unchanged.
    return obstacle.startsWith(folder) ? folder + obstacle.sliced(folder.size()).remove(file) : obstacle;
}

/// Only what the file holds can be corrected there.
QString failureText(const Error &failure, const LoadState &load)
{
    const QString unable = u"Unable to LOAD the .LOG file"_s;
    if (const QString obstacle = obstacleOf(failure, load); !obstacle.isEmpty())
        return unable + u"\r\r"_s + withoutTemporaryFile(obstacle);
    return unable
        + u" - non standard format found.\rError #%1 - %2\r\r.log file must be corrected to proceed"_s.arg(
            QString::number(failure.ownNumber()), failure.description);
}

void runRequest(Program &program, LoadWindows &windows)
{
    const int type = program.load.glbLoad.lgLoadType;
    if (type == LoadType::Cancelled)
        return;
    // A cancelled dialog has returned by now, so the details of the loaded system stay on the
    // screen. For the type DetailsCleared this call is all there is to do.
    windows.clearDetails();
    if (type == LoadType::NewSystem)
        LoadNonFbpRelease(program, UnknownSize, windows);
    else if (type == LoadType::OrderFile)
        windows.showOrderFileBuilder();
    else if (type != LoadType::DetailsCleared)
        loadFile(program, windows);
}

}

void requestLogFile(const QString &file, tLoadRequest &request)
{
    request.lgLoadType = LoadType::LogFile;
    request.sFileName = QFileInfo(file).absoluteFilePath(); // the next start may be in another folder
    // Only a request for a new system needs a release of its own; one left from an earlier request
    // is dropped.
    request.sNewRelease.clear();

    const QString lastFile = u"LOGFile"_s;
    Settings(u"Zarvello"_s)
        .setTexts({
            {lastFile, u"LastFileName"_s, request.sFileName},
            {lastFile, u"LastFileType"_s, u"3"_s},
            {lastFile, u"LastFileNewRelease"_s, {}},
        });
}

void loadLog(Program &program, LoadWindows &windows)
{
    // Runs on every way out, so neither the panel nor a stop by Esc is carried into the next load.
    // It stands outside the try block, which lets the handler below still see glbAbortLoad.
    const auto atEnd = qScopeGuard([&] {
        windows.hideWaitPanel();
        program.load.glbAbortLoad = false;
    });
    // The load works with its own copies of these settings, so they are taken before the request
    // runs: routeOfListing and shareSystem read the reference from program.load.
    program.load.glbLoadSite = program.settings.glbSiteLocation;
    program.load.glbLoadRegion = program.settings.glbSiteRegion;
    program.load.glbFbpReference = program.settings.glbFbpReference;

    try {
        takeRequest(program, windows);
        runRequest(program, windows);
    } catch (const Error &failure) {
        if (!program.load.glbAbortLoad && failure.ownNumber() != UserAbort)
            dialogs().ask({.text = failureText(failure, program.load), .icon = Icon::Critical});
    }
}
