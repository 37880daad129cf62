#pragma once

#include "scripting/export.h"

#include <QObject>
#include <QString>
#include <QVariant>

/// A plain stored value that scripts reach by its name.
#define SCRIPT_VALUE(type, name)                                                                                       \
    Q_PROPERTY(type name MEMBER name)                                                                                  \
    type name = {};

/// What the program, the generators of this library and the scripts they generate share: the facts of the loaded
/// system, the settings of one run, the licences, and the answers of the route script.
class SCRIPTING_EXPORT clsSharedData : public QObject {
    Q_OBJECT

public:
    // The rules database. Its password stays out of the scripts' reach.
    SCRIPT_VALUE(QString, sDatabaseName)
    QString sDatabasePass;

    // The loaded system.
    SCRIPT_VALUE(double, Sys_Release) ///< 25.40 is 25.4
    SCRIPT_VALUE(qint16, Sys_Size) ///< 1 small, 2 large
    SCRIPT_VALUE(qint16, Sys_Model) ///< 1 older, 2 later family
    SCRIPT_VALUE(QString, Sys_Generic)
    SCRIPT_VALUE(QString, sSiteLocation) ///< "Canada", "US"
    SCRIPT_VALUE(QString, sRegion) ///< "NA", "CALA", "EUROPE"
    SCRIPT_VALUE(QString, FBPRelease_Ref) ///< "0" to "3": since when the site uses feature packages
    SCRIPT_VALUE(QString, LOGFilename) ///< working copy, read by the tests for default quantities

    // Its sets, ports and agents.
    SCRIPT_VALUE(qint16, i_IP_set)
    SCRIPT_VALUE(qint16, i_wireless_visitors)
    SCRIPT_VALUE(qint16, i_class_sets)
    SCRIPT_VALUE(qint16, i_DCS_wireless_set)
    SCRIPT_VALUE(qint16, i_mail_agent)
    SCRIPT_VALUE(qint16, i_pilot_agent)
    SCRIPT_VALUE(qint16, i_acd_IP_set)
    SCRIPT_VALUE(qint16, i_acd_analogue_set)
    SCRIPT_VALUE(qint16, i_acd_digital_set)
    SCRIPT_VALUE(qint16, i_analogue_set)
    SCRIPT_VALUE(qint16, i_analogue_wireless_sets)
    SCRIPT_VALUE(qint16, i_digital_voice_set)
    SCRIPT_VALUE(qint16, i_analog_phantom_port)
    SCRIPT_VALUE(qint16, i_digital_phantom_port)
    SCRIPT_VALUE(qint16, i_unconfig_Wrls)
    SCRIPT_VALUE(qint16, i_unconfig_units500)
    SCRIPT_VALUE(qint16, i_unconfig_units2000)
    SCRIPT_VALUE(qint16, i_VMailTotal)

    // The licences: the program's own objects in their fixed order. Scripts count them from 1.
    SCRIPT_VALUE(QObjectList, colSystemISMs)

    // What the user allocates in the repackaging window.
    SCRIPT_VALUE(QString, sTNalloc_Analog)
    SCRIPT_VALUE(QString, sTNalloc_Digital)
    SCRIPT_VALUE(QString, sTNalloc_CLASS)
    SCRIPT_VALUE(QString, sSLOTalloc_Analog)
    SCRIPT_VALUE(QString, sSLOTalloc_Digital)
    SCRIPT_VALUE(QString, sSLOTalloc_CLASS)
    SCRIPT_VALUE(QString, sISMalloc_ACDAGENT)
    SCRIPT_VALUE(QString, sISMalloc_AST)
    SCRIPT_VALUE(qint16, i_ACDAgentCalculatedTemp) ///< ACD agents before the allocation

    // What is written, and how.
    SCRIPT_VALUE(QString, sCurrentReport) ///< "zvi" or "Summary"
    SCRIPT_VALUE(QString, sNotAvailableValue) ///< stands for a missing value: "0" or "N/A"
    SCRIPT_VALUE(QString, rtfTabChar)
    SCRIPT_VALUE(QString, rtfEOL)
    SCRIPT_VALUE(QString, sMsgDialogTitle)

    // The answers of the route script.
    SCRIPT_VALUE(QString, s_TargetRelease)
    SCRIPT_VALUE(QString, s_operationDescription)
    SCRIPT_VALUE(bool, b_GotoFbp) ///< goes on to the repackaging window
    SCRIPT_VALUE(bool, bProceedWithLD22) ///< goes on to the package listing

    /// Whether licences were never counted and stand at their default quantities. Each call reads the licence print,
    /// whatever the release, and throws error 286 where the file has none.
    Q_INVOKABLE bool CLASSDefaulted() const;
    Q_INVOKABLE bool ISMsdefaulted() const;
    Q_INVOKABLE bool ASTDefaulted() const;

    /// The licensed quantity in the licence print of a LOG file; -1 when the print lacks the licence.
    Q_INVOKABLE static qint16 ism_extractSLTEnabledNC(const QString &vNameOfIsm, const QString &vFilename);

    // Functions of the rule texts. Quantities travel as texts; "N/A" and "" count 0.

    /// The value itself when it is a number, else "0".
    Q_INVOKABLE QVariant Str2Int(const QVariant &vString) const;
    /// The first value unless the second holds something.
    Q_INVOKABLE QVariant overwrite(const QVariant &initValue, const QVariant &vOverWrite) const;
    Q_INVOKABLE QString getMinOf(const QString &sValue1, qint32 sValue2) const;
    Q_INVOKABLE QString getMaxOf(const QString &sValue1, qint32 sValue2) const;
    /// The first value unless it is "N/A".
    Q_INVOKABLE QString getPrefered(const QString &value1, const QString &value2) const;
    /// The next whole multiple of the second value.
    Q_INVOKABLE QString getRoundUp(const QString &sValue1, const QString &sValue2) const;
    Q_INVOKABLE QString getSum(const QString &sValue1, const QString &sValue2) const;
    Q_INVOKABLE QString IIFzero(const QString &sCompare, const QString &sTruePart, const QString &sFalsePart) const;

    /// Whether the user may allocate ACD agents or AST licences that are only wired for, and how many. The number stays
    /// as it was when not.
    bool getMaxACDAgentWiredFor(qint32 &lgMaxACDAgentToAlloc) const;
    bool getMaxASTWiredFor(qint32 &lgMaxASTToAlloc) const;
};

#undef SCRIPT_VALUE
