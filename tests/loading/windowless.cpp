/*
 * Builds a program from shipped codes and reference data and loads one file, noting whether the
 * repackaging window would open.
 */
#include "tests/loading/windowless.h"

#include "app/refdata/releases.h"
#include "app/shell/loadcommand.h"
#include "tests/support/facts.h"

WindowlessProgram::WindowlessProgram(const QString &siteLocation)
{
    program.codes = shippedPartCodes();
    program.paths = m_data.paths;
    program.state.glbVersion = QStringLiteral("8.0.0");
    program.settings.glbSiteLocation = siteLocation;
    program.settings.glbSiteRegion = GetSiteFbpReference(program.paths, siteLocation, program.settings.glbFbpReference);
}

bool WindowlessProgram::load(const QString &file)
{
    // Reset first, since only showRepackaging() during loadLog() sets it to true.
    m_isLoaded = false;
    program.state.glbCmdLineFile = file;
    loadLog(program, *this);
    return m_isLoaded;
}
