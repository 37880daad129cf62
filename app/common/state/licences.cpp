#include "app/common/state/licences.h"

#include <array>
#include <utility>

using namespace Qt::StringLiterals;

namespace {

struct FixedLicence {
    Licence::Position position;
    const char *name; // as the switch prints it
    const char *group;
    qint16 indexInSummary;
    QString PartCodes::*partCode = nullptr;
};

constexpr FixedLicence fixedLicences[] = {
    {Licence::AcdAgents, "ACD AGENTS", "Service", 9, &PartCodes::AcdAgentsPecCode},
    {Licence::AnalogueTelephones, "ANALOGUE TELEPHONES", "Service", 3, &PartCodes::AnalogueTelephonesPecCode},
    {Licence::DigitalTelephones, "DIGITAL TELEPHONES", "Service", 1, &PartCodes::DigitalTelephonesPecCode},
    {Licence::WirelessTelephones, "WIRELESS TELEPHONES", "Service", 5},
    {Licence::DectUsers, "DECT USERS", "Service", 7, &PartCodes::DectUsersPecCode},
    {Licence::RanCon, "RAN CON", "System", 13},
    {Licence::MusCon, "MUS CON", "System", 14},
    {Licence::VqtIsdnTrunks, "VQT ISDN TRUNKS", "System", 15},
    {Licence::InternetTelephones, "INTERNET TELEPHONES", "Service", 16},
    {Licence::IpUsers, "IP USERS", "Service", 17, &PartCodes::IpUsersPecCode},
    {Licence::Brand, "BRAND", "System", 18},
    {Licence::ClassTelephones, "CLASS TELEPHONES", "Service", 10, &PartCodes::ClassTelephonesPecCode},
    {Licence::Ltid, "LTID", "System", 19},
    {Licence::Tmdi, "TMDI ", "System", 12}, // the blank belongs to the name, also in the databases
    {Licence::Survivability, "SURVIVABILITY", "System", 20},
    {Licence::Ast, "AST", "System", 24},
    {Licence::Tns, "TNS", "Service", 0},
    {Licence::WirelessVisitors, "WIRELESS VISITORS", "Service", 6},
    {Licence::DectVisitorUser, "DECT VISITOR USER", "Service", 8},
    {Licence::Pca, "PCA", "System", 21},
    {Licence::IpPeerH323Trunks, "IP PEER H.323 TRUNKS", "System", 22},
    {Licence::H323AccessPorts, "H.323 ACCESS PORTS", "System", 23, &PartCodes::H323AccessPortsPecCode},
    {Licence::SipAccessPorts, "SIP ACCESS PORTS", "System", 25, &PartCodes::SipAccessPortsPecCode},
    {Licence::BasicIpUsers, "BASIC IP USERS", "Service", 26, &PartCodes::BasicIpUsersPecCode},
    {Licence::AnalogueTelephonesTotal, "ANALOGUE TELEPHONES TOTAL", "Service", 4},
    {Licence::DigitalTelephonesTotal, "DIGITAL TELEPHONES TOTAL", "Service", 2},
    {Licence::ClassTelephonesTotal, "CLASS TELEPHONES TOTAL", "Service", 11},
    {Licence::SipConvergedDesktops, "SIP CONVERGED DESKTOPS", "System", 27},
    {Licence::SipCtiTr87, "SIP CTI TR87", "System", 28},
    {Licence::TemporaryIpUsers, "TEMPORARY IP USERS", "Service", 29},
    {Licence::MobileExtensions, "MOBILE EXTENSIONS", "Service", 30, &PartCodes::MobileExtensionsPecCode},
    {Licence::TelephonyServices, "TELEPHONY SERVICES", "Service", 31, &PartCodes::TelephonyServicesPecCode},
    {Licence::ConvergedMobileUsers, "CONVERGED MOBILE USERS", "Service", 32},
    {Licence::HalvexSipLines, "HALVEX SIP LINES", "Service", 33, &PartCodes::OwnSipLinesPecCode},
    {Licence::ThirdPartySipLines, "THIRD PARTY SIP LINES", "Service", 34, &PartCodes::ThirdPartySipLinesPecCode},
    {Licence::TraditionalTelephones, "TRADITIONAL TELEPHONES", "Service", 35, &PartCodes::TraditionalTelephonesPecCode},
    {Licence::TraditionalTelephonesTotal, "TRADITIONAL TELEPHONES TOTAL", "Service", 36},
};
static_assert(std::size(fixedLicences) == Licence::Count);

/// A licence whose place is taken would be ordered, and missing from the summary.
constexpr bool eachHasItsPlaceInTheSummary()
{
    std::array<bool, Licence::Count> taken = {};
    for (const FixedLicence &licence : fixedLicences)
        if (std::exchange(taken.at(licence.indexInSummary), true))
            return false;
    return true;
}
static_assert(eachHasItsPlaceInTheSummary());

}

QList<std::shared_ptr<clsISM>> makeLicences(const PartCodes &codes)
{
    QList<std::shared_ptr<clsISM>> licences(Licence::Count);
    for (const FixedLicence &fixed : fixedLicences) {
        auto licence = std::make_shared<clsISM>();
        licence->sName = QLatin1StringView(fixed.name);
        licence->sTotal = licence->sLeft = licence->sUsed = u"N/A"_s;
        licence->sTypeInSummary = QLatin1StringView(fixed.group);
        licence->iIndexInSummary = fixed.indexInSummary;
        if (fixed.partCode)
            licence->sPecCode = codes.*fixed.partCode;
        licences[fixed.position] = licence;
    }
    return licences;
}
