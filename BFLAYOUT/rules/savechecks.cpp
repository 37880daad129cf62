/*
 * Decides whether the edited survey may be saved, and tells the user what stands in the way. The
 * coordinate checks reduce the modules of either family to their common part and share one
 * routine, which refuses duplicate places outright but lets the user accept gaps in a stack. The
 * two count checks compare a total from the working copy with two permitted values and refuse the
 * save if it matches neither.
 */
#include "BFLAYOUT/rules/savechecks.h"

#include "app/common/state/codes.h"
#include "BFLAYOUT/survey/codes.h"
#include "platform/boxes/boxes.h"

using namespace Qt::StringLiterals;

namespace {

using Modules = QList<SurveyModule>;

/// What stands behind the two modules on either side of a gap. The families break their lines differently.
struct GapTexts {
    QString oneTier;
    QString moreTiers;
};

QString lineOf(const SurveyModule &module)
{
    const Place &place = module.place;
    return u"Module#%1\t Row=%2 Col=%3 Tier=%4"_s.arg(module.Module_No).arg(place.Row).arg(place.Col).arg(place.Tier);
}

QString duplicates(const Modules &modules)
{
    QString lines;
    for (const SurveyModule &module : modules)
        if (std::ranges::count(modules, module.place, &SurveyModule::place) > 1)
            lines += u'\r' + lineOf(module);
    return lines;
}

QString stackingWarnings(Modules modules, const GapTexts &gap)
{
    // Each module is compared only with the one before it, so those of one column must stand
    // together with rising tiers. The list is passed by value because it is sorted here.
    std::ranges::sort(modules, {}, &SurveyModule::place);
    QString entries;
    const SurveyModule *previous = nullptr;
    for (const SurveyModule &module : std::as_const(modules)) {
        const Place &place = module.place;
        const bool stacked = previous && previous->place.Row == place.Row && previous->place.Col == place.Col;
        // Tiers 0 and 3 in one column leave 3 - 0 - 1 = 2 free tiers. The lowest module of a
        // column is measured from the floor: at tier 1 it has 1 free tier below it. Two modules in
        // one place would give -1, but checkCoordinates() has turned those away before.
        const int freeTiers = stacked ? place.Tier - previous->place.Tier - 1 : place.Tier;
        if (freeTiers > 0) {
            entries += u"\r\r"_s + lineOf(module) + u'\r';
            entries += stacked ? lineOf(*previous) + (freeTiers == 1 ? gap.oneTier : gap.moreTiers)
                               : u"can not be stacked unless a module not represented by Zarvello exist at Tier = 0"_s;
        }
        previous = &module;
    }
    return entries;
}

// Duplicates are looked for first and end the check, so the question about gaps is asked only of
// modules with distinct places.
bool checkCoordinates(const Modules &modules, const GapTexts &gap)
{
    if (const QString lines = duplicates(modules); !lines.isEmpty()) {
        dialogs().ask({.text = u"Coordinates can not be duplicated, please change values \r"
                               "accordingly before saving changes\r"_s
                + lines,
            .icon = Icon::Exclamation,
            .title = u"Invalid Coordinates"_s});
        return false;
    }

    const QString entries = stackingWarnings(modules, gap);
    const Box warning{.text = u"Please review the following information and \rconfirm to save changes\r"_s + entries,
        .icon = Icon::Exclamation,
        .buttons = Buttons::OkCancel,
        .title = u"Warning"_s};
    return entries.isEmpty() || dialogs().ask(warning) == Answer::Ok;
}

}

bool CheckCoordinatesZ1(OpenSurvey &survey)
{
    const QList<ModuleZ1> modules = survey.rsAllModules();
    return checkCoordinates(Modules(modules.begin(), modules.end()),
        {u"\r\rcan not be stacked unless a module not represented\rby Zarvello exists between these positions"_s,
            u"\r\rcan not be stacked unless modules not represented\rby Zarvello exist between these positions"_s});
}

bool CheckCoordinatesQN(OpenSurvey &survey)
{
    // The core of a small system shares its place with the first cabinet, and the page offers no way to move it.
    QList<ModuleQN> modules = survey.allModulesQN();
    // If the core stayed in the list, duplicates() would report it together with the cabinet and
    // the save would be refused.
    modules.removeIf([](const ModuleQN &module) { return module.Type == eModuleKindQN::SmallCore; });
    return checkCoordinates(Modules(modules.begin(), modules.end()),
        {u"\rcan not be stacked unless a module not represented by Zarvello exists between these positions"_s,
            u"\rcan not be stacked unless modules not represented by Zarvello exist between these positions"_s});
}

bool ConfirmWiredForChange(OpenSurvey &survey, const WiredForCounts &allocated)
{
    // Both numbers must agree with the same pair. With 4 and 2 allocated and 3 and 2 loaded, a
    // survey with 3 and 2 passes, but one with 4 and 1 does not.
    if (const WiredForCounts now = survey.wiredFor(); now == allocated || now == survey.wiredForAsLoaded())
        return true;
    const QString text = u"You changed the number of Wired For Analog and Wired For Digital Slots\r"
                         "Please ensure you have \r"
                         "    - %1 Wired For Analog slots and \r"
                         "    - %2 Wired For Digital slots\r\r"
                         "(Wired For values are set in the Result Screen)"_s;
    dialogs().ask({.text = text.arg(allocated.analog).arg(allocated.digital),
        .icon = Icon::Information,
        .title = u"Wired For Slots Change"_s});
    return false;
}

bool ConfirmMusconChange(OpenSurvey &survey, int MUSCON_used)
{
    if (survey.iSystemSize() != Large) // the cabinets of a small system hold no such count
        return true;

    // A gateway that is down has told nothing of its connections: then the survey never had all that are in use.
    const int toFit = survey.musicConnectionsAsLoaded();
    // Either total will do. With 12 loaded and 10 in use, 10 and 12 pass, while 11 is refused and
    // the user is asked for 12.
    if (const int total = survey.musicConnections(); total == toFit || total == MUSCON_used)
        return true;
    dialogs().ask({.text = u"You changed the number of Music connections per Media Gateways\r"
                           "Please ensure the total number of Music connection on the system = %1"_s.arg(toFit),
        .icon = Icon::Information,
        .title = u"Music Connections Change"_s});
    return false;
}
