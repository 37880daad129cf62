#include "app/shell/loadsteps.h"

#include "app/common/errors.h"
#include "app/common/words.h"

using namespace Qt::StringLiterals;

namespace {

/// A label breaks lines at blanks only, so a path gets one after every 40 characters. It shows three lines.
QString pathInPieces(const QString &path)
{
    constexpr int pieceLength = 40;
    constexpr int longest = 3 * pieceLength;
    const QString shown = path.right(longest);
    QStringList pieces;
    for (qsizetype start = 0; start < shown.size(); start += pieceLength)
        pieces.append(shown.mid(start, pieceLength));
    return (path.size() > longest ? u"..."_s : QString()) + pieces.join(u' ');
}

}

EscapeStops stopLoadOnEscape(LoadState &load)
{
    return EscapeStops([&load] {
        load.glbAbortLoad = true; // the number changes on the way through the readers
        throw Error::own(UserAbort);
    });
}

void runStep(Program &program, LoadWindows &windows, int stopNumber, const std::function<void()> &step)
{
    if (windows.aborted())
        throw Error::own(UserAbort);
    try {
        const EscapeStops escape = stopLoadOnEscape(program.load);
        step();
    } catch (const Error &failure) {
        if (program.load.glbAbortLoad)
            throw Error::own(UserAbort);
        if (failure.cause != Error::Cause::Input)
            throw; // the end of the load tells what it is
        if (ShowProcessError(failure, program.site.glbErrors))
            return;
        throw windows.aborted() ? Error::own(UserAbort) : Error::own(stopNumber, failure.description);
    }
}

void showWaitPanel(const Program &program, LoadWindows &windows, const QString &work)
{
    windows.showWaitPanel(work, pathInPieces(program.load.glbLoad.sFileName));
}

void warnOfOtherExtractions(Program &program)
{
    if (!program.load.glbExtractionTime.isEmpty())
        warnAbout(program.site.glbErrors,
            u"The LOG file holds several extractions - The one of %1 is loaded"_s.arg(program.load.glbExtractionTime));
}
