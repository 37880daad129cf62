#pragma once

#include <QList>
#include <QString>

/// An optional software feature of the site.
struct clsSwFeature {
    int Number = 0;
    QString Mnemonic;
    QString Description;
    bool Desired = false;
};

/// What reports and order file need to know of the repackaging window, in the names of its controls.
/// Numbers are texts as shown: take their numeric value.
struct RepackChoices {
    QString plAnalogueAllocatedTotal;
    QString plDigitalAllocatedTotal;
    QString plCLASSAllocatedTotal;
    QString txtSplitForAnalog; // added to the total, like the next
    QString txtSplitForCLASS;
    QString txtAcdAgentAllocated; // wired for
    QString txtASTAllocated;
    QString txtAnalogueAllocated;
    QString txtDigitalAllocated;
    QString txtCLASSAllocated;
    bool bCLASSBoxVisible = false; // one of the two CLASS boxes
    bool mb_IsWiredForACDAgentVisible = false;
    bool mb_IsWiredForASTVisible = false;
    QString lbEquivFound; // equivalent service level
    QString lstService; // desired service level
    QList<clsSwFeature> colOptionalDetected;
    bool chkViewRawData = false; // append the SLT and CNT tables
    int ResultType = -1; // of the history check
};
