#include "app/orderfile/generateupload.h"

#include "app/common/files.h"
#include "app/common/orderseal.h"
#include "app/orderfile/orderfile.h"
#include "app/refdata/predicates.h"
#include "app/reports/output/outputchecks.h"
#include "app/reports/reportupdates.h"
#include "platform/files/files.h"
#include "platform/windows/windows.h"

#include <optional>
#include <QDir>
#include <QScopeGuard>

using namespace Qt::StringLiterals;

namespace {

/// Corrections hold until the program ends; the system defaults keep theirs.
void confirmContactDetails(clsUser &user, const OutputSource &source, OutputWindow &window)
{
    const QString question =
        u"Please confirm that  your contact details are correct.\r\r"
        "User: %1\rCompany: %2\rEmail: %3"_s.arg(user.sName, user.sCompanyName, user.sEmailAddress);
    if (dialogs().ask({.text = question, .icon = Icon::Question, .buttons = Buttons::YesNo}) == Answer::Yes)
        return;

    clsUser corrected = user;
    if (!corrected.UpdateDetails()) {
        dialogs().ask({.text = u"Zarvello requires you enter a valid email address"_s,
            .icon = Icon::Critical,
            .title = QCoreApplication::applicationName()});
        throw Error::own(Outcome::InvalidEmail);
    }
    user = corrected;
    if (updateSummaryEmailAddress(source))
        window.loadReport(Report::Summary);
}

/// The serial number, the day of the extraction and the time of the order: "AB12345_05032024_1407.ZVI"
QString fixedFileName(const SiteIdentity &site)
{
    return u"%1_%2_%3.zvi"_s
        .arg(trimBlanks(site.glbSerialNo), site.glbExtractDate.toString(u"ddMMyyyy"),
            QTime::currentTime().toString(u"HHmm"))
        .toUpper();
}

QString askForPath(const OutputSource &source, OutputWindow &window)
{
    const QString usualFolder = source.settings.glbDefaultPaths[DefaultPath::OrderFiles];
    if (!isKnownBySerialNo(source.load))
        return askWhereToSave({.title = u"KQ Report"_s,
            .filter = u"ZVI Files (*.zvi)|*.zvi|All files (*.*)|*.*"_s,
            .folder = usualFolder,
            .name = GetFileBaseName(source.load.glbLoad.sFileName)});

    const QString name = fixedFileName(source.site);
    const QString folder = window.browseFolder(u"Select a location to save "_s + name, usualFolder);
    if (folder.isEmpty())
        throw Error::own(Outcome::NoFileChosen);
    return QDir::toNativeSeparators(QDir(folder).filePath(name));
}

/// The file gets its name only when it is whole and sealed.
void writeOrderFile(const QString &path, const OutputSource &source, OutputWindow &window)
{
    const Pointer hourglass;
    window.showStatus(u"Building ZVI file..."_s);
    const auto clearStatus = qScopeGuard([&] { window.showStatus({}); });

    std::optional<FileReplacement> file;
    try {
        file.emplace(path);
        file->write([&](const QString &unfinished) { createQuorvaneReport(unfinished, source); });
    } catch (const Error &failure) {
        throw OrderFileError(asOutcome(Outcome::NotWritten, failure), u"createQuorvaneReport"_s, path);
    }
    file->write(sealOrderFile);
    file->commit();
}

/// The order is saved whether or not the summary can be told; its next rebuild names the file anyway.
void nameInSummary(const OutputSource &source, OutputWindow &window)
{
    try {
        if (updateSummaryZviFileName(source))
            window.loadReport(Report::Summary);
    } catch (const Error &failure) {
        qWarning("updateSummaryZviFileName: %s", failure.what());
    }
}

void checkLimitsForOrder(const OutputSource &source, OutputWindow &window)
{
    try {
        checkLicenceLimits(source, window);
    } catch (const Error &failure) {
        if (failure.ownNumber() == Outcome::NotWritten)
            throw OrderFileError(failure, u"save_QuorvaneReport"_s, {});
        throw;
    }
}

}

void save_QuorvaneReport(Program &all, const RepackChoices &choices, OutputWindow &window)
{
    const OutputSource source(all, choices);
    withOutcome(Outcome::OrderFailed, [&] {
        checkWiredFor(window);
        checkIdentity(source, window);
        checkLimitsForOrder(source, window);
        checkLostFeatures(window);
        if (isKnownBySerialNo(source.load))
            confirmContactDetails(all.settings.glbUser, source, window);
        checkOptionalFeatures(window);
        all.site.glbOriginalSerialNo = all.site.glbSerialNo;
        all.site.glbOriginalSiteId = all.site.glbSiteId;

        const QString path = askForPath(source, window);
        checkReplacing(path);
        writeOrderFile(path, source, window);
        all.site.glbOrderFilePath = path;
        nameInSummary(source, window);
    });
}
