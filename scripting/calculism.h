#pragma once

#include "platform/components/components.h"
#include "scripting/export.h"
#include "scripting/shareddata.h"

#include <QList>
#include <QString>

/// How one licence is calculated, and when.
struct clsCalculISMDetails {
    QString ISM_Name;
    QString Expression;
    QString Condition;
};

/// Calculates licences from the sets, ports and agents in the shared data. A result may be negative.
/// The texts have a blank before a number that is not: " 12", "-3".
class SCRIPTING_EXPORT clsCalculISM : public Component {
    Q_OBJECT

public:
    clsSharedData SharedData;
    QList<clsCalculISMDetails> colAllCalculISMs;

    QString calculateInternet() const;
    QString calculateVisitor() const;
    QString calculateClass() const;
    QString calculateWireless() const;
    QString calculateACD_Agent() const;
    qint32 calculateAnalog() const;
    qint32 calculateDigital() const;

    // Calculation rules of the database. They are read, but no script is made of them.
    bool getCalculISM();
    bool replaceAlias();
    QString CreateScript() const { return {}; }
};
