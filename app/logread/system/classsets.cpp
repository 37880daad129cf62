/*
 * Asks the user how many CLASS sets there are when the log cannot tell, and enters the answer in
 * the site's set counts. The question comes up only for an upgrade outside the European regions,
 * with a CLASS package, a used licence and a count that is unknown. The answer is shared out
 * between the set rows, the sets are counted anew, and the question is logged with its answer.
 */
#include "app/logread/system/classsets.h"

#include "app/common/state/codes.h"
#include "app/common/state/regions.h"
#include "app/logread/system/packages.h"
#include "app/logread/system/telephones.h"
#include "app/refdata/licencecalculation.h"
#include "platform/boxes/boxes.h"
#include "platform/error/error.h"
#include "platform/text/text.h"

using namespace Qt::StringLiterals;

namespace {

/// Small systems never print the sets of each CLASS service.
bool isCountUnknown(const LoadedSite &site)
{
    if (site.glbSysSize == Small)
        return true;
    const auto hasSets = [&](SetRow::Position row) { return toNumber(site.glbSetCounts[row].sCount10) > 0; };
    // On a large system the count is unknown if the print lacked the CLASS columns, or if both of
    // these rows have sets. Sizes other than small and large count as known.
    return site.glbSysSize == Large && (!site.glbCntClassColumns || (hasSets(SetRow::Cnua) && hasSets(SetRow::Cnaa)));
}

bool isClassLicenceUsed(const LoadedSite &site)
{
    const QString &used = checkedItem(site.glbISMs, Licence::ClassTelephones)->sUsed;
    // "N/A" counts as used, so a licence without a figure does not suppress the question.
    return leadingNumber(used) > 0 || used == u"N/A";
}

bool isQuestionNeeded(const QString &logFile, const LoadState &load, const LoadedSite &site)
{
    if (!load.isUpgrade() || isEuropeanRegion(load.glbLoadRegion))
        return false;
    const bool hasClassPackage = IsPackageInLog(logFile, Package::CNAME) || IsPackageInLog(logFile, Package::CNUMB);
    return hasClassPackage && leadingNumber(site.glbReleaseMajor) >= 23 && isClassLicenceUsed(site)
        && isCountUnknown(site);
}

/// The sets of one CLASS service are known. What remains is shared out between the two others.
void shareOut(double classSets, SiteLicences &site)
{
    // Returns a reference, as the assignments below must reach the site's rows and not a copy.
    const auto total = [&](SetRow::Position row) -> QString & { return site.glbSetCounts[row].sCount10; };
    const double known = leadingNumber(total(SetRow::Cnus));
    // Whole sets only; the other row takes the odd one. Of 25 sets with 4 known, 21 remain: Cnua
    // gets 10 and Cnaa 25 - 4 - 10 = 11.
    const int half = toInt32(classSets - known) / 2;
    total(SetRow::Cnus) = numberText(known);
    total(SetRow::Cnua) = numberText(half);
    total(SetRow::Cnaa) = numberText(classSets - known - half);
}

}

void CheckClassSetsRequired(const QString &logFile, const LoadState &load, LoadedSite &site)
{
    underNumber(305, [&] {
        if (!isQuestionNeeded(logFile, load, site))
            return;

        const auto answer = dialogs().choose({.window = u"frmCLASSquantity"_s,
            .question =
                u"Zarvello has identified that this system has analog sets configured with CLASS services (name and/or "
                "number display) but is unable to determine the exact quantity of CLASS sets configured.\r"
                "The maximum value shown below is the total number of analog devices on the system as calculated by "
                "Zarvello, including all CLASS sets configured.\r\r"
                "Please enter the number of CLASS sets configured on the system\r"
                "(all analog sets with CLASS class of service) :"_s,
            .maximum = calculateAnalogISM(load, site)});
        // Closing the dialog without an answer ends the step with an error, before any count has
        // been changed.
        if (!answer || answer->isEmpty())
            throw Error(0, u"Number of CLASS Sets must be specified"_s);

        const QString quantity = trimBlanks(answer->first());
        shareOut(toNumber(quantity), site);
        // Has to follow shareOut, so that it works on the new rows.
        countSets(site);
        site.glbQuestionLog << u"Total number of CLASS sets on the system ?"_s << u"=> "_s + quantity;
    });
}
