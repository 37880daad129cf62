/*
 * Guards the way out of the program: each check returns when the output may go on and throws an
 * Outcome when it must stop. The identity is settled first, as either serial number or site ID.
 * The licence check then tries reductions on the live licences, asks, and either keeps and logs
 * them or puts the old quantities back. When the allocation changes later,
 * withdrawNeedlessReductions undoes those reductions that are no longer needed. The answers are
 * remembered in the two flags of the OutputWindow and in the question log of the site.
 */
#include "app/reports/output/outputchecks.h"

#include "app/common/outcome.h"
#include "app/common/siteid.h"
#include "app/common/words.h"
#include "app/refdata/licencecalculation.h"
#include "app/refdata/predicates.h"
#include "CHOICEDESK/clsoptionalchoices.h"
#include "platform/boxes/orderline.h"

#include <QDir>
#include <QScopeGuard>

using namespace Qt::StringLiterals;

namespace {

// The site ID and the serial number go through the same test, with the size and load region of the
// site.
bool isValid(const QString &identifier, const OutputSource &source)
{
    return IsValidSiteId(identifier, source.site.glbSysSize, source.load.glbLoadRegion, source.site);
}

/// The answer stands as typed, in one line.
void askIdentifier(QString &identifier, const QString &title, const QString &prompt, OutputWindow &window)
{
    const QString answer = askOrderLine({.prompt = prompt, .title = title, .text = identifier});
    // An answer of nothing but blanks stops the output and leaves the old identifier in place.
    if (trimBlanks(answer).isEmpty())
        throw Error::own(Outcome::NoIdentity);
    // The identifier refers to the field of the site itself. It must be stored before the window
    // is told, since the window then shows the new value.
    identifier = answer;
    window.plSystemIDTextChange();
    window.mb_SiteIdConfirmed = true;
}

/// Once confirmed, it is not tested again.
void checkSiteId(const OutputSource &source, OutputWindow &window)
{
    // The source is const, but its site is held by reference, so an answer changes the loaded site
    // for everyone who uses it.
    QString &siteId = source.site.glbSiteId;
    if (!window.mb_SiteIdConfirmed && (siteId.isEmpty() || !isValid(siteId, source)))
        askIdentifier(siteId, u"Site ID"_s,
            u"The current Site_ID is invalid or not unique.\rPlease, modify or confirm it :"_s, window);
}

/// Tested before every output. It names the order file, so nothing but letters and digits will do.
void checkSerialNo(const OutputSource &source, OutputWindow &window)
{
    const QString prompt = u"The current Serial Number is invalid or non-unique.\rPlease, modify or confirm it :"_s;
    QString &serialNo = source.site.glbSerialNo;

    // Takes back the earlier confirmation, so that a serial number confirmed for one output is
    // tested again at the next.
    window.mb_SiteIdConfirmed = false;
    if (source.site.glbSiteId.isEmpty() || !isValid(serialNo, source))
        askIdentifier(serialNo, u"Serial No"_s, prompt, window);
    // The user may confirm a number that isValid refuses, but not one with other characters. The
    // loop ends with a usable number or, on a blank answer, with the exception from askIdentifier.
    while (!isIdentifier(serialNo)) {
        window.mb_SiteIdConfirmed = false;
        askIdentifier(
            serialNo, u"Serial No"_s, prompt + u"\r\r(You must enter numeric and alphanumeric digits only)"_s, window);
    }
}

/// Licences that were renamed. The summary shows one name of a pair, the order holds both.
constexpr std::pair<Licence::Position, Licence::Position> twinLicences[] = {
    {Licence::WirelessTelephones, Licence::DectUsers},
    {Licence::WirelessVisitors, Licence::DectVisitorUser},
    {Licence::InternetTelephones, Licence::IpUsers},
    {Licence::IpPeerH323Trunks, Licence::H323AccessPorts},
};

QStringList namesOfLicence(const QString &name, const SiteLicences &site)
{
    // The names are looked up by position in the licences of the site. Either name of a pair gives
    // both, and a name without a twin comes back alone.
    for (const auto &[older, later] : twinLicences) {
        const QStringList pair = {checkedItem(site.glbISMs, older)->sName, checkedItem(site.glbISMs, later)->sName};
        if (pair.contains(name))
            return pair;
    }
    return {name};
}

void reduce(const LicenceExcess &excess, SiteLicences &site)
{
    // Both twins get the same limit. If just the one named in the excess were reduced, the order
    // would hold two different values for one licence.
    const QStringList names = namesOfLicence(excess.name, site);
    for (const auto &licence : std::as_const(site.glbISMs)) {
        if (names.contains(licence->sName)) {
            licence->sOverWrite = QString::number(excess.limit);
            licence->bAlwaysCalculate = true;
        }
    }
}

/// Gives what puts all quantities back to where they are now.
auto restoringQuantities(const SiteLicences &site)
{
    // The shared pointers keep the licences alive for as long as the returned function exists.
    // sReported is kept as well, although reduce() does not set it, because the licence output is
    // rebuilt between reduction and restoring.
    QList<std::tuple<std::shared_ptr<clsISM>, QString, QString, bool>> kept;
    for (const auto &licence : site.glbISMs)
        kept.emplaceBack(licence, licence->sReported, licence->sOverWrite, licence->bAlwaysCalculate);
    return [kept] {
        for (const auto &[licence, sReported, sOverWrite, bAlwaysCalculate] : kept) {
            licence->sReported = sReported;
            licence->sOverWrite = sOverWrite;
            licence->bAlwaysCalculate = bAlwaysCalculate;
        }
    };
}

/// The licence of the same name together with what is wired for. It follows a reduction of that licence.
bool isTotal(const QString &name)
{
    // The blank belongs to the ending: "X TOTAL" is a total, while "SUBTOTAL" is not.
    return name.endsWith(u" TOTAL");
}

/// A total that keeps its limit once its licence does is left as it is.
QList<LicenceExcess> reduceToLimits(const OutputSource &source)
{
    const auto findExcesses = [&] { return CheckIsmLimits(source.load, source.paths, source.site); };
    QList<LicenceExcess> excesses = findExcesses();
    const auto reduceAll = [&](bool totals) {
        for (const LicenceExcess &excess : std::as_const(excesses))
            if (isTotal(excess.name) == totals)
                reduce(excess, source.site);
    };
    if (excesses.isEmpty())
        return {};

    // Plain licences go first because their totals follow them. Say a licence of 120 has the limit
    // 100, and its total of 130 includes 10 wired for and has the limit 110. After the reduction
    // and the rebuild the total is 100 + 10 = 110, which is within its limit, so it needs no
    // reduction of its own.
    reduceAll(false);
    BuildLicenceOutput(source.load, source.paths, source.choices, source.site);
    const QList<LicenceExcess> left = findExcesses();
    // Only totals are dropped here. Plain licences are missing from the second list just because
    // they have been reduced, and the caller must still report them. The entries kept are those of
    // the first search, so they show the quantities from before the reduction.
    excesses.removeIf([&](const LicenceExcess &excess) {
        return isTotal(excess.name) && std::ranges::count(left, excess.name, &LicenceExcess::name) == 0;
    });
    // reduceAll refers to the list itself and so sees just the totals that are left in it.
    reduceAll(true);
    return excesses;
}

constexpr QLatin1StringView ReduceQuestion("Reduce License value to License limit ?");
// reductionText writes these words and unlogReduction searches for them. A separate wording in
// either place would leave old answers in the log.
constexpr QLatin1StringView IsReduced(" is reduced to License limit = ");

QString reductionText(const LicenceExcess &excess)
{
    // A licence X of 120 with the limit 100 gives "X is reduced to License limit = 100 (was equal
    // to 120)". Warning and log share this text.
    return excess.name + IsReduced + u"%1 (was equal to %2)"_s.arg(excess.limit).arg(excess.reported);
}

/// Takes a licence's answer out of the log, and the question with its last answer.
void unlogReduction(const QString &name, QStringList &questionLog)
{
    // The fixed words behind the name are part of the comparison, so taking out "X" does not take
    // out "X TOTAL" too.
    questionLog.removeIf([&](const QString &entry) { return entry.startsWith(u"=> "_s + name + IsReduced); });
    // The question goes with its last answer, whichever licence that belonged to.
    if (questionLog.filter(IsReduced).isEmpty())
        questionLog.removeAll(ReduceQuestion);
}

/// The question stands in the log once, behind those of the load, with one answer for each licence that is reduced.
void logReduction(const LicenceExcess &excess, QStringList &questionLog)
{
    // An earlier answer for the same licence goes first, so a second reduction replaces it. If it
    // was the only one, the question is removed as well and then added again at the end.
    unlogReduction(excess.name, questionLog);
    if (!questionLog.contains(ReduceQuestion))
        questionLog.append(ReduceQuestion);
    questionLog.append(u"=> "_s + reductionText(excess));
}

bool acceptsWarning(const QString &text)
{
    return dialogs().ask({.text = text, .icon = Icon::Exclamation, .buttons = Buttons::OkCancel}) == Answer::Ok;
}

}

void checkWiredFor(const OutputWindow &window)
{
    if (window.wiredForBoxIsEmpty())
        throw Error::own(Outcome::WiredForMissing);
}

void checkIdentity(const OutputSource &source, OutputWindow &window)
{
    if (isKnownBySerialNo(source.load))
        checkSerialNo(source, window);
    else
        checkSiteId(source, window);
}

void checkLicenceLimits(const OutputSource &source, OutputWindow &window)
{
    if (!source.load.isUpgrade() || !isKnownBySerialNo(source.load))
        return;
    // Set up before the first reduction. Every way out ahead of dismiss() puts the quantities
    // back: no excess, a refusal, or an exception from the licence rules.
    auto restore = qScopeGuard(restoringQuantities(source.site));
    const QList<LicenceExcess> excesses = reduceToLimits(source);
    if (excesses.isEmpty())
        return;

    QString warning = u"WARNING :     Some License values exceed the limits of the target release.\r"_s;
    for (const LicenceExcess &excess : excesses)
        warning += u"\r - "_s + reductionText(excess);
    if (!acceptsWarning(warning))
        throw Error::own(Outcome::LimitsRefused);

    // From here on the reductions stay, even if writing the summary fails below. The log is
    // written only now, so a refusal leaves no trace in it.
    restore.dismiss();
    for (const LicenceExcess &excess : excesses)
        logReduction(excess, source.site.glbQuestionLog);

    // The summary on file still has the old quantities. It is written again before the window
    // loads it.
    if (!window.writeReport(Report::Summary, workingFile(Report::Summary)))
        throw Error::own(Outcome::NotWritten, u"Error in createSummaryReport"_s);
    window.loadReport(Report::Summary);
}

namespace {

void withdrawReductions(const OutputSource &source, bool ofTotals)
{
    // The rules give an accepted limit whatever is allocated, so the limits are set aside to see what is wanted.
    QHash<clsISM *, QString> limits;
    // Takes up only reductions in force: the flag is set and a limit is present. The exchange
    // empties sOverWrite while the hash keeps the limit.
    for (const auto &licence : std::as_const(source.site.glbISMs))
        if (licence->bAlwaysCalculate && !licence->sOverWrite.isEmpty() && isTotal(licence->sName) == ofTotals)
            limits.insert(licence.get(), std::exchange(licence->sOverWrite, {}));
    if (limits.isEmpty())
        return;
    // Runs on return and on an exception. It refers to the hash, so a limit cleared below is
    // written back as empty and the others return unchanged.
    const auto putBack = qScopeGuard([&] {
        for (const auto [licence, limit] : limits.asKeyValueRange())
            licence->sOverWrite = limit;
    });

    // With the limits out of the way, sReported becomes the quantity that the allocation asks for.
    BuildLicenceOutput(source.load, source.paths, source.choices, source.site);
    for (const auto [licence, limit] : limits.asKeyValueRange()) {
        // With a limit of 100, a wanted 95 or 100 ends the reduction, while 120 keeps it. The
        // limit is a reference into the hash, so clearing it here is what putBack later writes.
        if (leadingNumber(licence->sReported) <= leadingNumber(limit)) {
            limit.clear();
            unlogReduction(licence->sName, source.site.glbQuestionLog);
        }
    }
}

}

void withdrawNeedlessReductions(const OutputSource &source)
{
    // Totals come second, so that they are calculated with the licences as the first pass has left
    // them.
    withdrawReductions(source, false);
    withdrawReductions(source, true);
}

void checkOptionalFeatures(OutputWindow &window)
{
    clsOptionalChoices *const features = window.optionalChoices();
    // Passes when the feature button is not available, or when the choice is completed and its
    // window closed. A completed choice whose window is still open does not pass.
    if (!features || (features->bCompleted && !features->UserInterfacehWnd()))
        return;
    dialogs().ask({.text = u"You must select the optional s\\w feature first"_s, .icon = Icon::Exclamation});
    features->show(); // one that is open comes to the front
    // Showing the window does not wait for the choice. The output ends here, and the user has to
    // start it again.
    throw Error::own(Outcome::FeaturesNotChosen);
}

void checkLostFeatures(OutputWindow &window)
{
    if (window.mb_LostFeaturesConfirmed || window.lostFeatures().trimmed().isEmpty())
        return;
    if (!acceptsWarning(u"WARNING :     Ensure that your customer will not require the 'Lost Features'\r"
                        "\r"
                        "When features are being removed from a system:\r"
                        "    - Perform a data backup prior to the Upgrade\r"
                        "    - Any programming associated with the features MUST be removed\r"
                        "      prior to the upgrade in order to prevent potential data conversion\r"
                        "      problems during the upgrade.\r"
                        "    - In cases where you have difficulties removing features please contact\r"
                        "      your technical support group"_s))
        throw Error::own(Outcome::LostFeaturesRefused);
    // Set only after OK, so a refused warning comes up again at the next output.
    window.mb_LostFeaturesConfirmed = true;
}

void checkReplacing(const QString &path)
{
    if (!mayWriteOver(path))
        throw Error::own(Outcome::NotReplaced);
}

QString askWhereToSave(const FileChoice &choice)
{
    const QString path = dialogs().saveFile(choice);
    // An empty path is not absolute either, so it ends here as well.
    if (!QDir::isAbsolutePath(path))
        throw Error::own(Outcome::NoFileChosen);
    return path;
}
