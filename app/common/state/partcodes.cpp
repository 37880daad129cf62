#include "app/common/state/partcodes.h"

#include "platform/error/error.h"

#include <QFile>
#include <QHash>
#include <QRegularExpression>

using namespace Qt::StringLiterals;

namespace {

struct Rule {
    const char *name;
    QString PartCodes::*member;
    const char *form; // the whole value matches it
};

constexpr Rule codeRules[] = {
    {"DigitalLine48CardCode", &PartCodes::DigitalLine48CardCode, "\\S{6}xx"},
    {"DspExcludedCardPrefix", &PartCodes::DspExcludedCardPrefix, "\\S{6}B"},
    {"DiscrepancyCardCode", &PartCodes::DiscrepancyCardCode, "\\S{8}"},
    {"GatewayCardCode", &PartCodes::GatewayCardCode, "\\S{8}"},
    {"VoxanPlatformCardCode", &PartCodes::VoxanPlatformCardCode, "\\S{6}"},
    {"SlotNineCardCode", &PartCodes::SlotNineCardCode, "\\S{6}"},
    {"SlotNineVariantCode", &PartCodes::SlotNineVariantCode, "\\S{6}"},
    {"IpLineCardCode", &PartCodes::IpLineCardCode, "\\S{7}"},
    {"IsdnTrunkCardCode", &PartCodes::IsdnTrunkCardCode, "\\S{8}"},
    {"IodUcCardCode", &PartCodes::IodUcCardCode, "\\S{1,8}"},
    {"MsdlDaughterboardCodeA", &PartCodes::MsdlDaughterboardCodeA, "\\S{8}"},
    {"MsdlDaughterboardCodeB", &PartCodes::MsdlDaughterboardCodeB, "\\S{8}"},
    {"PriLoopCardCodeA", &PartCodes::PriLoopCardCodeA, "\\S{6}  "},
    {"PriLoopCardCodeB", &PartCodes::PriLoopCardCodeB, "\\S{6}  "},
    {"Pri2LoopCardCodeA", &PartCodes::Pri2LoopCardCodeA, "\\S{6}  "},
    {"Pri2LoopCardCodeB", &PartCodes::Pri2LoopCardCodeB, "\\S{6}  "},
    {"ConfTdsCardCode", &PartCodes::ConfTdsCardCode, "\\S{6}"},
    {"XnpdCardCode", &PartCodes::XnpdCardCode, "\\S{8}"},
    {"CoreSlot17EngCode", &PartCodes::CoreSlot17EngCode, "\\S{8}"},
    {"SscCpuEngCode", &PartCodes::SscCpuEngCode, "\\S{8}"},
    {"MscCpuEngCode", &PartCodes::MscCpuEngCode, "\\S{8}"},
    {"MGXpecEngCode", &PartCodes::MGXpecEngCode, "\\S{6}"},
    {"MGExpanderEngCode", &PartCodes::MGExpanderEngCode, "\\S{1,8}"},
    {"BG3510ChassisEngCode", &PartCodes::BG3510ChassisEngCode, "\\S{1,8}"},
    {"Bg3510InvalidMgcPrefix", &PartCodes::Bg3510InvalidMgcPrefix, "\\S{5}"},
    {"InterGroupModuleEngCode", &PartCodes::InterGroupModuleEngCode, "\\S{1,8}"},
    {"CabinetEngCode", &PartCodes::CabinetEngCode, ".{1,27}"},
    {"MainChassisEngCode", &PartCodes::MainChassisEngCode, ".{1,27}"},
    {"ExpansionChassisEngCode", &PartCodes::ExpansionChassisEngCode, ".{1,27}"},
    {"AcdAgentsPecCode", &PartCodes::AcdAgentsPecCode, "\\S{8}"},
    {"AnalogueTelephonesPecCode", &PartCodes::AnalogueTelephonesPecCode, "\\S{8}"},
    {"DigitalTelephonesPecCode", &PartCodes::DigitalTelephonesPecCode, "\\S{8}"},
    {"DectUsersPecCode", &PartCodes::DectUsersPecCode, "\\S{8}"},
    {"IpUsersPecCode", &PartCodes::IpUsersPecCode, "\\S{8}"},
    {"ClassTelephonesPecCode", &PartCodes::ClassTelephonesPecCode, "\\S{8}"},
    {"H323AccessPortsPecCode", &PartCodes::H323AccessPortsPecCode, "\\S{8}"},
    {"SipAccessPortsPecCode", &PartCodes::SipAccessPortsPecCode, "\\S{8}"},
    {"BasicIpUsersPecCode", &PartCodes::BasicIpUsersPecCode, "\\S{8}"},
    {"MobileExtensionsPecCode", &PartCodes::MobileExtensionsPecCode, "\\S{8}"},
    {"TelephonyServicesPecCode", &PartCodes::TelephonyServicesPecCode, "\\S{8}"},
    {"OwnSipLinesPecCode", &PartCodes::OwnSipLinesPecCode, "\\S{8}"},
    {"ThirdPartySipLinesPecCode", &PartCodes::ThirdPartySipLinesPecCode, "\\S{8}"},
    {"TraditionalTelephonesPecCode", &PartCodes::TraditionalTelephonesPecCode, "\\S{8}"},
};

constexpr Rule textRules[] = {
    {"PartCodePrefix", &PartCodes::PartCodePrefix, "[A-Z]{2}"},
    {"LargestModelNumber", &PartCodes::LargestModelNumber, ".+"},
    {"Z1Model7Number", &PartCodes::Z1Model7Number, ".+"},
    {"Z1Model3Number", &PartCodes::Z1Model3Number, ".+"},
    {"IpSetPatchList", &PartCodes::IpSetPatchList, "\\w+/\\w+ and \\w+"},
    {"DsnBulletinName", &PartCodes::DsnBulletinName, ".+"},
    {"DecommissionBulletinName", &PartCodes::DecommissionBulletinName, ".+"},
};

/// Families that the file names as well. They must be those of the cards.
struct Family {
    const char *name;
    QString (PartCodes::*code)() const;
};

constexpr Family families[] = {
    {"DspBoardFamilyCode", &PartCodes::DspBoardFamilyCode},
    {"IpLineCardFamilyCode", &PartCodes::IpLineCardFamilyCode},
    {"DchDaughterboardCode", &PartCodes::DchDaughterboardCode},
};

using Values = QHash<QString, QString>;

/// Values by name. They stand as they are: some end in blanks.
Values readValues(const QString &path)
{
    QFile file(path);
    if (!file.open(QIODevice::ReadOnly | QIODevice::Text))
        throw Error::ofFile(Error::FileNotFound, path, file.errorString());

    Values values;
    for (const QString &line : QString::fromUtf8(file.readAll()).split(u'\n')) {
        const QStringList columns = line.split(u'\t');
        values.insert(columns.value(0), columns.value(1));
    }
    return values;
}

void demand(bool valid, const char *name)
{
    if (!valid)
        throw Error(Error::InvalidArgument,
            u"constants.tsv: %1 is missing or has the wrong form"_s.arg(QLatin1StringView(name)));
}

QString valueOf(const Values &values, const char *name, const char *form)
{
    const QString value = values.value(QLatin1StringView(name));
    const QRegularExpression pattern(QRegularExpression::anchoredPattern(QLatin1StringView(form)));
    demand(pattern.match(value).hasMatch(), name);
    return value;
}

}

PartCodes PartCodes::fromFile(const QString &path)
{
    const Values values = readValues(path);
    PartCodes codes;
    for (const Rule &rule : textRules)
        codes.*rule.member = valueOf(values, rule.name, rule.form);

    // Card texts that hold "PRI" or "DTI" mean trunk loops, so no code may look like one.
    const auto isPartCode = [&codes](const QString &code) {
        return code.startsWith(codes.PartCodePrefix) && !code.contains("PRI"_L1) && !code.contains("DTI"_L1);
    };
    for (const Rule &rule : codeRules) {
        codes.*rule.member = valueOf(values, rule.name, rule.form);
        demand(isPartCode(codes.*rule.member), rule.name);
    }

    constexpr auto dedicated = "DedicatedGatewayCardCodes";
    codes.DedicatedGatewayCardCodes = valueOf(values, dedicated, "(\\S{6};){13}\\S{6}").split(u';');
    for (const QString &code : std::as_const(codes.DedicatedGatewayCardCodes))
        demand(isPartCode(code), dedicated);

    for (const Family &family : families)
        demand(values.value(QLatin1StringView(family.name)) == (codes.*family.code)(), family.name);
    demand(codes.MsdlDaughterboardCodeB.startsWith(codes.DchDaughterboardCode()), "MsdlDaughterboardCodeB");
    return codes;
}
