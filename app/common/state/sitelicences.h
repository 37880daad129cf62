#pragma once

#include <array>
#include <memory>
#include <QList>
#include <QObject>
#include <QString>
#include <QStringList>

/// One licence of the switch. Scripts read and write its members by name.
class clsISM : public QObject {
    Q_OBJECT
    Q_PROPERTY(QString sName MEMBER sName)
    Q_PROPERTY(QString sTotal MEMBER sTotal)
    Q_PROPERTY(QString sUsed MEMBER sUsed)
    Q_PROPERTY(QString sLeft MEMBER sLeft)
    Q_PROPERTY(QString sReported MEMBER sReported)
    Q_PROPERTY(QString sOverWrite MEMBER sOverWrite)
    Q_PROPERTY(QString sLineOutput1 MEMBER sLineOutput1)
    Q_PROPERTY(QString sLineOutput2 MEMBER sLineOutput2)
    Q_PROPERTY(QString sPecCode MEMBER sPecCode)
    Q_PROPERTY(QString sTypeInSummary MEMBER sTypeInSummary)
    Q_PROPERTY(qint16 iIndexInSummary MEMBER iIndexInSummary)
    Q_PROPERTY(bool bAlwaysCalculate MEMBER bAlwaysCalculate)
    Q_PROPERTY(bool bVisibleInSummary MEMBER bVisibleInSummary)
    Q_PROPERTY(int lgCalculated MEMBER lgCalculated)
    Q_PROPERTY(int lgDefault MEMBER lgDefault)

public:
    QString sName;
    QString sTotal; // as printed, like the next two; "N/A" when the switch lists none
    QString sUsed;
    QString sLeft;
    QString sReported; // the quantity that reports and order file print
    QString sOverWrite; // a quantity that replaces it
    QString sLineOutput1; // lines of the summary report
    QString sLineOutput2;
    QString sPecCode;
    QString sTypeInSummary; // "Service" or "System"
    qint16 iIndexInSummary = 0; // 1 to 36; 0 stands apart
    bool bAlwaysCalculate = true; // the value script runs each time
    bool bVisibleInSummary = false;
    int lgCalculated = 0;
    int lgDefault = 0;
};

/// Places of the licences in glbISMs. Scripts and databases count on them.
namespace Licence {
enum Position {
    AcdAgents,
    AnalogueTelephones,
    DigitalTelephones,
    WirelessTelephones,
    DectUsers,
    RanCon,
    MusCon,
    VqtIsdnTrunks,
    InternetTelephones,
    IpUsers,
    Brand,
    ClassTelephones,
    Ltid,
    Tmdi,
    Survivability,
    Ast,
    Tns,
    WirelessVisitors,
    DectVisitorUser,
    Pca,
    IpPeerH323Trunks,
    H323AccessPorts,
    SipAccessPorts,
    BasicIpUsers,
    AnalogueTelephonesTotal,
    DigitalTelephonesTotal,
    ClassTelephonesTotal,
    SipConvergedDesktops,
    SipCtiTr87,
    TemporaryIpUsers,
    MobileExtensions,
    TelephonyServices,
    ConvergedMobileUsers,
    HalvexSipLines,
    ThirdPartySipLines,
    TraditionalTelephones,
    TraditionalTelephonesTotal,
    Count
};
}

/// One row of the CNT print: sets of one feature by set type. Counts are decimal texts.
struct tSetCount {
    QString sColumn; // name of the feature
    QString sCount1; // RX4 or TX1
    QString sCount2; // 500
    QString sCount3; // 2500
    QString sCount4; // 3000
    QString sCount5; // 4020
    QString sCount6; // 2000
    QString sCount7; // 5610
    QString sCount8; // DCS
    QString sCount9; // ISET
    QString sCount10; // TOTAL
    QString sCount11;
    QString sCount12;
    QString sCount13;
    QString sTotal; // UEXT, not TOTAL
};

/// Places of the rows in glbSetCounts.
namespace SetRow {
enum Position { Acd, Sets, Dta, Vce, Agta, Wrls, Vma, Mma, Flxa, Dcfw, Cnua, Cnus, Cnaa, Vsit, Mwa, Vola, Uext, Count };
}

/// A card with telephones.
struct tTelephone {
    QString sCardTn; // "LLL S CC": loop, shelf, card
    int iCount = 0;
    QString sFirstSetType; // four characters
    bool bPhantomSet = false; // its whole type is one of "5610V" to "5619V"
};

/// An attendant console: its TN and "ATT", "4170" or "5170". A core card: its engineering code and description.
struct tCodeText {
    QString sCode;
    QString sText;
};

/// Licences of the site and the sets that use them.
struct SiteLicences {
    QList<std::shared_ptr<clsISM>> glbISMs; // by Licence::Position: never sorted or shortened
    std::array<tSetCount, SetRow::Count> glbSetCounts; // by SetRow::Position
    int glbCntFormat = 0; // customers in the CNT print
    bool glbCntClassColumns = false; // it has a CNAA row

    int glbDigitalVoiceSets = 0; // without the ACD sets
    int glbAcdDigitalSets = 0;
    int glbMailAgents = 0;
    int glbPilotAgents = 0; // messaging ports
    int glbAnalogueSets = 0; // neither ACD nor wireless
    int glbAcdAnalogueSets = 0;
    int glbAnalogueWirelessSets = 0;
    int glbClassSets = 0;
    int glbWirelessVisitors = 0;
    int glbAcdIpSets = 0;
    int glbIpSets = 0;
    int glbDcsWirelessSets = 0;
    int glbAnalogPhantomPorts = 0;
    int glbDigitalPhantomPorts = 0;
    QList<tTelephone> glbTelephoneList;
    QList<tCodeText> glbConsoles;
    QStringList glbConsolePower; // TNs of console power units

    int glbUnconfigUnits500 = 0;
    int glbUnconfigUnits2000 = 0;
    int glbUnconfigWireless = 0;
    int glbUnusedUnits2000Exp = 0; // of the card in slot 10
    int glbVqtTrunkPorts = 0;

    // Calculated licences. Some carry a leading blank: take the numeric value.
    QString glbCalcDigital;
    QString glbCalcAnalog;
    QString glbCalcAcdAgent;
    QString glbCalcWireless;
    QString glbCalcClass;
    QString glbCalcVisitor;
    QString glbCalcInternet;
};
