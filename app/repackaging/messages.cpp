/*
 * Chooses the texts and boxes around a command and returns them; showing them is left to the
 * caller. noticesBefore goes by command and region, whereas outcomeBox goes by the number of the
 * Error and passes uploads to uploadBox and reports to reportBox. outcomeSaveInfo adds a line for
 * outputs that could not be written. An outcome without a case of its own falls to a default that
 * reports a failure with the description of the error.
 */
#include "app/repackaging/messages.h"

#include "app/common/outcome.h"
#include "app/common/state/regions.h"

using namespace Qt::StringLiterals;

namespace {

Notice vqtNotice(const QString &licences)
{
    // The adjacent literals become one before arg is applied, so %1 is found although it stands in
    // a later piece. The callers pass the word because its capital differs between upload and
    // summary.
    return {u"VQT Trunk License"_s,
        u"WARNING:  For all system types, Zarvello will only provision VQT Trunk Licenses when the VQT trunk cards are "
        "installed in the system.  The cards do not need to be fully programmed, but must be accessible by a LD 32 "
        "IDC.\r"
        "If you proceed without VQT cards installed, then VQT Trunk software %1 will need to be purchased when these "
        "devices are installed on the system."_s.arg(licences)};
}

Notice reviewNotice()
{
    return {u"IMPORTANT"_s,
        u"WARNING:  Have the equivalent software service level and software licenses calculated by Zarvello been "
        "reviewed and agreed to with the customer? \r"
        "All values in processed ZVI files are final. Once an upgrade order is processed by Velto and the software "
        "keycode is generated, any changes to Zarvello reported values in keycodes will require the purchase of new "
        "software licenses."_s};
}

OrderFileError asOrderFileError(const Error &outcome)
{
    // The cast on a pointer gives null for an error of another type instead of throwing. Such an
    // error is wrapped with empty details, so that callers can read path and source without a
    // check.
    const auto *failure = dynamic_cast<const OrderFileError *>(&outcome);
    return failure ? *failure : OrderFileError(outcome, {}, {});
}

Box uploadBox(const Error &outcome)
{
    const QString notCreated = u"Zarvello did not create an ZVI file"_s;
    const QString unable = u"Zarvello is unable to generate the ZVI file for this System.\r"
                           "Please, contact your Zarvello support desk for assistance"_s;
    switch (outcome.ownNumber()) {
    // The text for these outcomes says only that there is no file; the description of the error is
    // not shown.
    case Outcome::NoIdentity:
    case Outcome::LimitsRefused:
    case Outcome::LostFeaturesRefused:
    case Outcome::InvalidEmail:
    case Outcome::SurveyRefused:
        return {notCreated, Icon::Exclamation};
    case Outcome::NoFileChosen:
        return {notCreated, Icon::Information};
    case Outcome::NotReplaced:
        return {u"Zarvello did not overwrite existing ZVI file"_s, Icon::Exclamation};
    case Outcome::NotWritten:
        // Given all four texts at once, arg replaces them in a single pass, so a %1 inside the
        // description stays as it is. This form takes strings only, hence the conversion of the
        // number.
        return {u"%1\r\rReference: \r    Err# %2\r    in \"%3\"\r    %4"_s.arg(unable,
                    QString::number(outcome.ownNumber()), asOrderFileError(outcome).source, outcome.description),
            Icon::Critical};
    default:
        return {unable + u"\r\r"_s + outcome.description, Icon::Critical};
    }
}

std::optional<Box> reportBox(Command command, const Error &outcome)
{
    const bool saves = command == Command::SaveSummary || command == Command::SaveDetails;
    const QString report = concernsSummary(command) ? u"Summary Report"_s : u"Details Report"_s;
    const auto failure = [&](const QString &work) {
        return Box{u"An error has occured while %1\r%2"_s.arg(work, outcome.description), Icon::Critical};
    };
    switch (outcome.ownNumber()) {
    case Outcome::NoIdentity:
    case Outcome::LimitsRefused:
    case Outcome::LostFeaturesRefused:
    case Outcome::SurveyRefused:
    case Outcome::NoFileChosen:
    case Outcome::NoPrinterChosen:
        // A refused PrintDetails reads "Zarvello did not print the details report".
        return Box{
            u"Zarvello did not %1 the %2"_s.arg(saves ? u"save"_s : u"print"_s, report.toLower()), Icon::Information};
    case Outcome::NotReplaced:
        return Box{u"Zarvello did not overwrite existing "_s + report, Icon::Exclamation};
    case Outcome::NotWritten: // the report's writer has said why
        return {};
    case Outcome::NotPrinted:
        return failure(u"creating document for printer"_s);
    default:
        // Reached by errors without a case above; the wording depends on whether the report was to
        // be saved or printed.
        return failure(saves ? u"saving "_s + report : u"sending document to printer"_s);
    }
}

}

bool concernsSummary(Command command)
{
    // Upload gives false too, so false means the details report only once uploads are ruled out,
    // as outcomeBox does before it calls reportBox.
    return command == Command::SaveSummary || command == Command::PrintSummary;
}

Notice acdAgentsNotice()
{
    return {u"ACD Agents Wired For Allocation"_s,
        u"WARNING:  the total number of ACD Agents on a system impacts the price when \r"
        "upgrading to a higher software service level. \r\r"
        "Please ensure that you have entered an accurate value as there will be no way\r"
        "to change this value without additional time and cost after the upgrade order is\r"
        "processed."_s};
}

QList<Notice> noticesBefore(Command command, const LoadState &load)
{
    // These regions get no warning before any command, so this test precedes those for the
    // command.
    const QString &region = load.glbLoadRegion;
    if (region == u"ASIA-PAC." || isEuropeanRegion(region))
        return {};
    if (command == Command::Upload)
        return {vqtNotice(u"licenses"_s), reviewNotice()};
    if (command == Command::SaveSummary)
        return {vqtNotice(u"Licenses"_s)};
    // Saving the details and printing either report end here, without a warning.
    return {};
}

Box wiredForMissingBox()
{
    return {u"Please, Enter all the required Wired For values first"_s, Icon::Information};
}

Box otherSurveyBox(const QStringList &differences, const QString &work)
{
    // join puts its separator only between the differences, so the first dash is part of the text
    // before them. arg applies to the last literal alone, which leaves a percent sign in a
    // difference untouched.
    return {u"WARNING :     The Site Survey does not fit the loaded System.\r\r - "_s + differences.join(u"\r - ")
            + u"\r\rDo you want to %1 with this Site Survey?"_s.arg(work),
        Icon::Exclamation, Buttons::OkCancel};
}

std::optional<Box> outcomeBox(Command command, const Error &outcome)
{
    // This outcome and the next are dealt with before the command is looked at. Further down, both
    // would reach a default and be reported as failures.
    if (outcome.ownNumber() == Outcome::WiredForMissing)
        return wiredForMissingBox();
    if (outcome.ownNumber() == Outcome::FeaturesNotChosen)
        return {};
    return command == Command::Upload ? uploadBox(outcome) : reportBox(command, outcome);
}

QString outcomeSaveInfo(Command command, const Error &outcome)
{
    if (outcome.ownNumber() != Outcome::NotWritten)
        return {};
    const QString prevented = u"An error has prevented Zarvello from "_s;
    switch (command) {
    case Command::Upload:
        // For an Error that is no OrderFileError the path is empty, and the sentence ends after
        // the colon.
        return prevented + u"saving the following ZVI file: "_s + asOrderFileError(outcome).path;
    case Command::SaveSummary:
        return prevented + u"saving the Summary Report"_s;
    case Command::SaveDetails:
        return prevented + u"saving the details report"_s;
    // Both print commands share this text.
    default:
        return prevented + u"printing the report"_s;
    }
}
