#include "app/shell/loadsteps.h"

#include "app/common/errors.h"

void runStep(Program &program, LoadWindows &windows, int stopNumber, const std::function<void()> &step)
{
    if (windows.aborted())
        throw Error::own(UserAbort);
    try {
        step();
    } catch (const Error &failure) {
        if (ShowProcessError(failure, program.site.glbErrors))
            return;
        throw windows.aborted() ? Error::own(UserAbort) : Error::own(stopNumber, failure.description);
    }
}
