#pragma once

#include <QList>
#include <QString>

/// An optional software feature of the site.
struct clsSwFeature {
    int Number = 0;
    QString Mnemonic;
    QString Description;
    bool Desired = false;

    static void members(auto &self, auto &&visit)
    {
        visit("Number", self.Number);
        visit("Mnemonic", self.Mnemonic);
        visit("Description", self.Description);
        visit("Desired", self.Desired);
    }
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

    static void members(auto &self, auto &&visit)
    {
        visit("plAnalogueAllocatedTotal", self.plAnalogueAllocatedTotal);
        visit("plDigitalAllocatedTotal", self.plDigitalAllocatedTotal);
        visit("plCLASSAllocatedTotal", self.plCLASSAllocatedTotal);
        visit("txtSplitForAnalog", self.txtSplitForAnalog);
        visit("txtSplitForCLASS", self.txtSplitForCLASS);
        visit("txtAcdAgentAllocated", self.txtAcdAgentAllocated);
        visit("txtASTAllocated", self.txtASTAllocated);
        visit("txtAnalogueAllocated", self.txtAnalogueAllocated);
        visit("txtDigitalAllocated", self.txtDigitalAllocated);
        visit("txtCLASSAllocated", self.txtCLASSAllocated);
        visit("bCLASSBoxVisible", self.bCLASSBoxVisible);
        visit("mb_IsWiredForACDAgentVisible", self.mb_IsWiredForACDAgentVisible);
        visit("mb_IsWiredForASTVisible", self.mb_IsWiredForASTVisible);
        visit("lbEquivFound", self.lbEquivFound);
        visit("lstService", self.lstService);
        visit("colOptionalDetected", self.colOptionalDetected);
        visit("chkViewRawData", self.chkViewRawData);
        visit("ResultType", self.ResultType);
    }
};
