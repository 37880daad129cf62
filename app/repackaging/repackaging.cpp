/*
 * Takes a loaded site through licences, feature repackaging and the first service level, and
 * leaves an allocation of spare capacity ready for editing. Later edits go to m_allocation and are
 * copied into choices, on which source is built for calculations and reports. An edit does not
 * recalculate the licences here: the caller does that once a box is left with a new number.
 */
#include "app/repackaging/repackaging.h"

#include "app/common/errors.h"
#include "app/refdata/licencecalculation.h"
#include "app/refdata/repackaging.h"
#include "app/repackaging/servicelevels.h"
#include "app/reports/summarylicences.h"

#include <QCoreApplication>

Repackaging::Repackaging(Program &program)
    : source(program, choices)
    , m_program(program)
{
}

bool Repackaging::open()
{
    limitTns(m_program);
    if (quantityFollowsLicences(m_program) && !calculateLicences())
        return false;
    AllocationRules rules = AllocationRules::of(m_program);
    // A provisional fill, since calcAcdAstLicences() below works from source; m_allocation is made
    // only when the bounds are known.
    Allocation(rules).fill(choices);

    repackageFeatures();
    // Has to follow the repackaging, which is handed glbErrors, and comes before the licences so
    // that the file is written even if they fail.
    WriteErrorsFile(m_program.site, m_program.load);

    if (!calculateLicences())
        return false;
    try {
        calcAcdAstLicences(source);
    } catch (const Error &) {
        // The summary report runs the same rules, and tells what is wrong with them.
    }
    rules.takeLicenceBounds(m_program);
    m_allocation = Allocation(rules);
    m_allocation.fill(choices);
    return true;
}

bool Repackaging::calculateLicences()
{
    try {
        CalculateLicences(m_program.load, m_program.site);
        return true;
    } catch (const Error &) {
        return false;
    }
}

void Repackaging::repackageFeatures()
{
    LoadedSite &site = m_program.site;
    repackageSite(m_program.load.glbTargetRelease, site, site.glbErrors);
    if (const QString notice = droppedFeaturesNotice(m_program.load.glbTargetRelease, site); !notice.isEmpty())
        dialogs().ask({.text = notice, .title = QCoreApplication::applicationName()});

    choices.lbEquivFound = site.glbLevelNames.value(site.glbEquivLevel);
    chooseLevel(0);
    // May replace glbRepackFeatures, so level 0 is worked out above from the site's own packages.
    repackageFor2540(m_program);
    choices.colOptionalDetected = optionalFeatures(m_program.paths, site);
}

void Repackaging::chooseLevel(int place)
{
    choices.lstService = desiredLevels(m_program.site).value(place);
    chooseDesiredLevel(place, m_program.site);
}

QString Repackaging::edit(Wired::Box box, const QString &typed)
{
    const QString notice = m_allocation.edit(box, typed);
    m_allocation.fill(choices);
    return notice;
}

bool Repackaging::leave(Wired::Box box)
{
    const bool changed = m_allocation.leave(box);
    m_allocation.fill(choices);
    return changed;
}
