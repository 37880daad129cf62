#include "app/logprep/cleanlogfile.h"

#include "app/logprep/cleaningrules.h"
#include "app/logprep/replacement.h"
#include "platform/error/error.h"

using namespace Qt::StringLiterals;

namespace {

constexpr auto EndLine = "~~~~~~~~~~~~~~~~~~~ Last line of the extraction ~~~~~~~~~~~~~~~~~~~";

void writeLines(LineSource &source, Replacement &file)
{
    std::string line;
    while (source.next(line))
        file.writeLine(line);
}

void writeCleaned(const QString &path, LoadProgress &progress)
{
    CaptureLines capture(path, progress);
    LinesKept withoutPages(capture, [testVersion = VersionTest()](std::string &line) mutable {
        testVersion(line);
        return !isPageHeader(line);
    });
    WithoutPatchNotices withoutNotices(withoutPages);
    WithoutMaintenanceMessages wholeLines(withoutNotices);
    LinesKept printLines(wholeLines, [](std::string &line) {
        cutSoftwareError(line);
        lengthenAsterisks(line);
        return !isBlank(line) && !isIdleDisplay(line);
    });
    WithJoinedUnits cleaned(printLines);

    Replacement file(u"CLE"_s);
    writeLines(cleaned, file);
    if (file.isEmpty())
        throw Error(Error::ReadPastEnd);
    file.writeLine(EndLine);
    file.takePlaceOf(path);
}

}

void CleanLogFile(const QString &path, LoadProgress &progress)
{
    progress.status(u"Cleaning LOG file"_s);
    try {
        writeCleaned(path, progress);
    } catch (const Error &failure) {
        throw failure.ownNumber() == UserAbort ? failure : Error::own(200, failure.description);
    }
}

void RemovePageHeaders(const QString &path)
{
    underNumber(200, [&] {
        FileLines capture(path);
        if (capture.isEmpty())
            throw Error(Error::ReadPastEnd);
        LinesKept withoutPages(capture, [](std::string &line) { return !isPageHeader(line) && !isBlank(line); });
        Replacement file(u"CLP"_s);
        writeLines(withoutPages, file);
        file.takePlaceOf(path);
    });
}

bool RemovePatchInformation(const QString &path)
{
    try {
        FileLines lines(path);
        WithoutPatchNotices withoutNotices(lines);
        Replacement file(u"CLP"_s);
        writeLines(withoutNotices, file);
        if (withoutNotices.anyFound())
            file.takePlaceOf(path);
        return withoutNotices.anyFound();
    } catch (const Error &failure) {
        throw Error::own(
            295, u"An error occured while removing Patch information from the LOG file\r"_s + failure.description);
    }
}
