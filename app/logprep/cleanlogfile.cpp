/*
 * Rewrites a log file by pulling its lines through a chain of sources into a Replacement, which
 * takes the place of the original as the last step. An error on the way therefore comes before the
 * original is exchanged. CleanLogFile runs the full chain and narrows the result to one
 * extraction, while the other two functions apply a single rule each.
 */
#include "app/logprep/cleanlogfile.h"

#include "app/logprep/cleaningrules.h"
#include "app/logprep/extractionsearch.h"
#include "app/logprep/lineforms.h"
#include "app/logprep/messages.h"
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

/// Of a capture with extractions only the last whole one is written. Gives its time if there are others.
QString writeExtraction(LineSource &cleaned, Replacement &file)
{
    ExtractionSearch extractions;
    std::string line;
    while (cleaned.next(line)) {
        // The sizes before and after writing are the line's limits in the new file. Which
        // extraction is the last whole one is known only at the end, so everything is written
        // first and then cut down.
        const qint64 begin = file.size();
        file.writeLine(line);
        extractions.readLine(line, begin, file.size());
    }

    const auto *last = extractions.lastWhole();
    // Without a whole extraction the capture is kept entire, but its first stamp, if there is one,
    // must still pass the version test.
    const std::string &stamp = last ? last->stamp : extractions.firstStamp();
    if (!stamp.empty())
        testVersion(stamp);
    if (!last)
        return {};
    if (last->begin > 0 || last->end < file.size())
        file.keepOnly(last->begin, last->end);
    return extractions.foundSeveral() ? last->time() : QString();
}

QString writeCleaned(const QString &path, LoadProgress &progress)
{
    CaptureLines capture(path, progress);
    // Messages interrupt notices and page headers, too, so these are whole only now.
    WithoutMessages wholeLines(capture);
    WithoutPatchNotices withoutNotices(wholeLines);
    // Empty lines left by cut notices go here too. This has to come before the joining, or a blank
    // line or page header could stand between the two lines of a unit.
    LinesKept printLines(withoutNotices, [](std::string &line) {
        if (isBlank(line) || isPageHeader(line) || isIdleDisplay(line))
            return false;
        cutNames(line);
        lengthenAsterisks(line);
        return true;
    });
    WithJoinedUnits cleaned(printLines);

    Replacement file(u"CLE"_s);
    const QString time = writeExtraction(cleaned, file);
    // Tested before the end line is written, since after that the file is never empty.
    if (file.size() == 0)
        throw Error(Error::ReadPastEnd);
    file.writeLine(EndLine);
    file.takePlaceOf(path);
    return time;
}

}

QString CleanLogFile(const QString &path, LoadProgress &progress)
{
    progress.status(u"Cleaning LOG file"_s);
    try {
        return writeCleaned(path, progress);
    } catch (const Error &failure) {
        // An abort by the user keeps its number, so that callers can tell it from a failure.
        throw failure.ownNumber() == UserAbort ? failure : failure.under(200);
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
        // Without a notice the copy is not used and the original stays as it is.
        if (withoutNotices.anyFound())
            file.takePlaceOf(path);
        return withoutNotices.anyFound();
    } catch (const Error &failure) {
        throw Error::own(
            295, u"An error occured while removing Patch information from the LOG file\r"_s + failure.description);
    }
}
