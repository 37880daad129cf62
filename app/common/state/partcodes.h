#pragma once

#include <QString>
#include <QStringList>

/// Part codes, model names and the like that the program compares with. They are configuration.
struct PartCodes {
    /// Reads name and value of each line, and refuses a file with a missing name or a value of the wrong form.
    static PartCodes fromFile(const QString &path);

    QString PartCodePrefix; // every part code begins with it

    QString DigitalLine48CardCode; // card family and "xx"
    QString DspExcludedCardPrefix; // DSP boards that do not count as DSP ports
    QString DiscrepancyCardCode; // the switch reports it for the next
    QString GatewayCardCode;
    QString VoxanPlatformCardCode; // carries a VOXAN or a VQT trunk application
    QString SlotNineCardCode; // becomes the next in a slot whose number ends in 9
    QString SlotNineVariantCode;
    QString IpLineCardCode; // cards carry one letter more
    QString IsdnTrunkCardCode; // stands for IP-line cards used as trunks
    QString IodUcCardCode;
    QString MsdlDaughterboardCodeA;
    QString MsdlDaughterboardCodeB;
    QString PriLoopCardCodeA;
    QString PriLoopCardCodeB;
    QString Pri2LoopCardCodeA;
    QString Pri2LoopCardCodeB;
    QString ConfTdsCardCode;
    QString XnpdCardCode;
    QString CoreSlot17EngCode;
    QString SscCpuEngCode;
    QString MscCpuEngCode;

    QString MGXpecEngCode;
    QString MGExpanderEngCode;
    QString BG3510ChassisEngCode;
    QString Bg3510InvalidMgcPrefix; // controllers that this chassis does not take
    QStringList DedicatedGatewayCardCodes; // cards that make a gateway dedicated
    QString InterGroupModuleEngCode;
    QString CabinetEngCode;
    QString MainChassisEngCode;
    QString ExpansionChassisEngCode;

    QString AcdAgentsPecCode;
    QString AnalogueTelephonesPecCode;
    QString DigitalTelephonesPecCode;
    QString DectUsersPecCode;
    QString IpUsersPecCode;
    QString ClassTelephonesPecCode;
    QString H323AccessPortsPecCode;
    QString SipAccessPortsPecCode;
    QString BasicIpUsersPecCode;
    QString MobileExtensionsPecCode;
    QString TelephonyServicesPecCode;
    QString OwnSipLinesPecCode;
    QString ThirdPartySipLinesPecCode;
    QString TraditionalTelephonesPecCode;

    // Texts inside the type names of these systems only.
    QString LargestModelNumber; // Vela 8 and Z1 - 8C
    QString Z1Model7Number;
    QString Z1Model3Number;

    QString IpSetPatchList; // patches that IP sets need
    QString DsnBulletinName;
    QString DecommissionBulletinName;

    // Families: the first six characters of their cards' codes.
    QString DigitalLineCard48Code() const { return DigitalLine48CardCode.left(6); }
    QString DspBoardFamilyCode() const { return DspExcludedCardPrefix.left(6); }
    QString IpLineCardFamilyCode() const { return IpLineCardCode.left(6); }
    QString DchDaughterboardCode() const { return MsdlDaughterboardCodeA.left(6); }
};
