#include "app/common/state/licences.h"
#include "platform/database/database.h"
#include "scripting/calculism.h"
#include "scripting/ismoutput.h"
#include "scripting/ismoutputcalcul.h"
#include "scripting/route.h"
#include "scripting/scripting.h"

#include <QTemporaryDir>
#include <QTest>

using namespace Qt::StringLiterals;

namespace {

const QString Password = u"pass"_s;

/// Tables of a few rules, for the exact texts that are made of them.
constexpr char16_t Rules[] = uR"~(
CREATE TABLE UPG_ROUTES (Priority, Condition, Question, Target1, GoToFBP1, Operation1, Target2, GoToFBP2, Operation2);
INSERT INTO UPG_ROUTES VALUES
  (10, 'subcondition stay', 'Expand the system on release 25.00?', '25.00', 'True', 'Expansion on 25.00', 'LD22', NULL, NULL),
  (70, '@MODEL = 1', 'Upgrade the system to release 25.40?', '25.40', 'True', 'Upgrade to 25.40', 'subcondition stay', NULL, NULL),
  (80, '@MODEL = 1 And @RLS < 24', 'Upgrade the system to release 25.40?', '25.40', 'True', 'Upgrade to 25.40', 'LD22', NULL, NULL),
  (90, '@MODEL = 2', NULL, '05.00', 'True', 'Upgrade to 05.00', NULL, NULL, NULL);
CREATE TABLE ALIAS_UPGRADE_ROUTES ([COLUMN], OLD_WORD, NEW_WORD);
INSERT INTO ALIAS_UPGRADE_ROUTES VALUES
  ('Condition', '@MODEL', 'fromPrj.Sys_Model'),
  ('Condition', '@RLS', 'fromPrj.Sys_Release');

CREATE TABLE ISM_OUTPUT (ISM, Priority, Condition, ZVIOutput_text, ZVIOutput_ref, SummaryOutput_text1, SummaryOutput_ref1,
  SummaryOutput_text2, SummaryOutput_ref2, VisibleInSummary, Comment, PlainCalculation);
INSERT INTO ISM_OUTPUT VALUES
  ('ACD AGENTS', 10, 'True', 'ACD AGENTS', 'fromPrjData.getSum(@TOTAL, fromPrjData.sISMalloc_ACDAGENT)', 'ACD Agents',
   'fromPrjData.getSum(@TOTAL, fromPrjData.sISMalloc_ACDAGENT)', 'of which allocated', 'fromPrjData.sISMalloc_ACDAGENT', 1, NULL, '@TOTAL'),
  ('ACD AGENTS', 20, '@LEFT = "N/A"', 'ACD AGENTS', 'fromPrjData.sISMalloc_ACDAGENT', 'ACD Agents',
   'fromPrjData.sISMalloc_ACDAGENT', NULL, NULL, 1, 'limit not read', NULL),
  ('H.323 ACCESS PORTS', 10, 'True', NULL, NULL, 'Ports', ' @TOTAL & SLTIndexForDECTVisitors ', 'Visitors', 'SLTIndexForDECTVisitors', 0, ' ', NULL);
CREATE TABLE ALIAS_OUTPUT_ISM ([COLUMN], OLD_WORD, NEW_WORD);
INSERT INTO ALIAS_OUTPUT_ISM VALUES
  ('Condition', '@LEFT', 'fromPrjData.colSystemISMs(currentSLTIndex).sLeft'),
  ('ZVIOutput_ref', '@TOTAL', 'fromPrjData.colSystemISMs(currentSLTIndex).sTotal'),
  ('SummaryOutput_ref1', '@TOTAL', 'fromPrjData.colSystemISMs(currentSLTIndex).sTotal');

CREATE TABLE CALCUL_ISM (Condition, ISM_NAME, EXPRESSION, Priority);
INSERT INTO CALCUL_ISM VALUES ('True', 'WIRELESS VISITORS', '@VIS + @VIS', 2), (NULL, 'INTERNET TELEPHONES', '@IP', 1);
CREATE TABLE ALIAS_CALCULS_ISM ([COLUMN], OLD_WORD, NEW_WORD);
INSERT INTO ALIAS_CALCULS_ISM VALUES ('EXPRESSION', '@VIS', 'fromPrjData.i_wireless_visitors');
)~";

constexpr char16_t RouteScript[] = uR"~(Sub ScriptRoutes()
Dim ret
If fromPrj.Sys_Model = 2 Then
				fromPrj.s_TargetRelease = "05.00"
				fromPrj.b_GotoFbp = True
				fromPrj.s_operationDescription = "Upgrade to 05.00"
				fromPrj.bProceedWithLD22 = False

ElseIf fromPrj.Sys_Model = 1 And fromPrj.Sys_Release < 24 Then
           ret = MsgBox("Upgrade the system to release 25.40?", vbYesNo + vbQuestion, fromprj.sMsgDialogTitle)
           If ret = vbYes then
				fromPrj.s_TargetRelease = "25.40"
				fromPrj.b_GotoFbp = True
				fromPrj.s_operationDescription = "Upgrade to 25.40"
				fromPrj.bProceedWithLD22 = False

           Else
				fromPrj.bProceedWithLD22 = True

           End If
ElseIf fromPrj.Sys_Model = 1 Then
           ret = MsgBox("Upgrade the system to release 25.40?", vbYesNo + vbQuestion, fromprj.sMsgDialogTitle)
           If ret = vbYes then
				fromPrj.s_TargetRelease = "25.40"
				fromPrj.b_GotoFbp = True
				fromPrj.s_operationDescription = "Upgrade to 25.40"
				fromPrj.bProceedWithLD22 = False

           Else
               ret = MsgBox("Expand the system on release 25.00?", vbYesNo + vbQuestion, fromprj.sMsgDialogTitle)
               If ret = vbYes then
					fromPrj.s_TargetRelease = "25.00"
					fromPrj.b_GotoFbp = True
					fromPrj.s_operationDescription = "Expansion on 25.00"
					fromPrj.bProceedWithLD22 = False

               Else
					fromPrj.bProceedWithLD22 = True

                End If
           End if
Else
	MsgBox "Upgrade route not supported"
End if
End Sub
)~";

constexpr char16_t SummaryScript[] = uR"~(Sub ScriptSummary_ACDAGENTS()
Dim i, j
Dim vOut
Title = "title of the programm"
If fromPrjData.colSystemISMs(1).sLeft = "N/A" Then
      fromPrjData.colSystemISMs(1).sLineOutput1 ="ACD Agents" & fromPrjData.rtfTabChar & ":" & fromPrjData.rtfTabChar & fromPrjData.sISMalloc_ACDAGENT & vbTab & "(limit not read)" & fromPrjData.rtfEOL
      fromPrjData.colSystemISMs(1).sReported = fromPrjData.sISMalloc_ACDAGENT
      fromPrjData.colSystemISMs(1).bVisibleInSummary = True
      fromPrjData.colSystemISMs(1).bAlwaysCalculate = True
ElseIf True Then
      fromPrjData.colSystemISMs(1).sLineOutput1 ="ACD Agents" & fromPrjData.rtfTabChar & ":" & fromPrjData.rtfTabChar & fromPrjData.getSum(fromPrjData.colSystemISMs(1).sTotal, fromPrjData.sISMalloc_ACDAGENT) & vbTab & "" & fromPrjData.rtfEOL
      fromPrjData.colSystemISMs(1).sReported = fromPrjData.getSum(fromPrjData.colSystemISMs(1).sTotal, fromPrjData.sISMalloc_ACDAGENT)
      fromPrjData.colSystemISMs(1).bVisibleInSummary = True
      fromPrjData.colSystemISMs(1).bAlwaysCalculate = True
      fromPrjData.colSystemISMs(1).sLineOutput2 = "of which allocated" & fromPrjData.rtfTabChar & ":" & fromPrjData.rtfTabChar & fromPrjData.sISMalloc_ACDAGENT & vbTab & "" & fromPrjData.rtfEOL
Else
	MsgBox "Error printing License: Some Licenses may be missing in report"
End if
End Sub
)~";

constexpr char16_t HiddenSummaryScript[] = uR"~(Sub ScriptSummary_H323ACCESSPORTS()
Dim i, j
Dim vOut
Title = "title of the programm"
If True Then
'      fromPrjData.colSystemISMs(22).sLineOutput1= "Ports" & fromPrjData.rtfTabChar & ":" & fromPrjData.rtfTabChar & fromPrjData.colSystemISMs(22).sTotal & 19 & vbTab & "" & fromPrjData.rtfEOL
      fromPrjData.colSystemISMs(22).bAlwaysCalculate = False
'      fromPrjData.colSystemISMs(22).sLineOutput2 = "Visitors" & fromPrjData.rtfTabChar & ":" & fromPrjData.rtfTabChar & SLTIndexForDECTVisitors & vbTab & "" & fromPrjData.rtfEOL
Else
	MsgBox "Error printing License: Some Licenses may be missing in report"
End if
End Sub
)~";

constexpr char16_t PlainScript[] = uR"~(Sub ScriptforACDASTACDAGENTS()
Dim i, j
Dim vOut
Title = "title of the programm"
If fromPrjData.colSystemISMs(1).sLeft = "N/A" Then
      fromPrjData.colSystemISMs(1).sReported = "-"
ElseIf True Then
      fromPrjData.colSystemISMs(1).sReported = fromPrjData.colSystemISMs(1).sTotal
Else
	MsgBox "Error printing License: Some Licenses may be missing in report"
End if
End Sub
)~";

constexpr char16_t OrderScript[] = uR"~(Sub ScriptZVI_ACDAGENTS()
Dim i, j
Dim vOut
Title = "title of the programm"
If fromPrjData.colSystemISMs(1).sLeft = "N/A" Then
      fromPrjTs.WriteLine ("ACD AGENTS" & fromPrjData.rtfTabChar  & fromPrjData.sISMalloc_ACDAGENT)
      fromPrjData.colSystemISMs(1).sReported = fromPrjData.sISMalloc_ACDAGENT
ElseIf True Then
      fromPrjTs.WriteLine ("ACD AGENTS" & fromPrjData.rtfTabChar  & fromPrjData.getSum(fromPrjData.colSystemISMs(1).sTotal, fromPrjData.sISMalloc_ACDAGENT))
      fromPrjData.colSystemISMs(1).sReported = fromPrjData.getSum(fromPrjData.colSystemISMs(1).sTotal, fromPrjData.sISMalloc_ACDAGENT)
Else
	MsgBox "Error printing License"
End if
End Sub
)~";

constexpr char16_t ValueScript[] = uR"~(Sub ScriptZVI_ACDAGENTS()
Dim i, j
Dim vOut
Title = "title of the programm"
If fromPrjData.colSystemISMs(1).sLeft = "N/A" Then
      fromPrjData.colSystemISMs(1).sReported = fromPrjData.sISMalloc_ACDAGENT
ElseIf True Then
      fromPrjData.colSystemISMs(1).sReported = fromPrjData.getSum(fromPrjData.colSystemISMs(1).sTotal, fromPrjData.sISMalloc_ACDAGENT)
Else
	MsgBox "Error calculating License"
End if
End Sub
)~";

QString asGenerated(const char16_t *script)
{
    return QString::fromUtf16(script).replace(u'\n', u"\r\n"_s);
}

}

/// The texts of the generated procedures, to the character.
class TestScripts : public QObject {
    Q_OBJECT

private Q_SLOTS:
    void initTestCase();
    void identifiers();
    void routes();
    void routesThatCannotBeMade();
    void licence();
    void licenceThatIsUnknown();
    void calculationRules();

private:
    template <class Generator> void prepare(Generator &generator)
    {
        generator.SharedData.sDatabaseName = m_file;
        generator.SharedData.sDatabasePass = Password;
        for (const auto &licence : m_licences)
            generator.SharedData.colSystemISMs.append(licence.get());
    }

    QTemporaryDir m_folder;
    QString m_file = m_folder.filePath(u"rules.mdb"_s);
    QList<std::shared_ptr<clsISM>> m_licences = makeLicences({});
};

void TestScripts::initTestCase()
{
    Database::create(m_file, Password);
    Database(m_file, Password).runScript(QString::fromUtf16(Rules));
}

void TestScripts::identifiers()
{
    registerScriptingLibrary();
    createComponent<clsRoute>(u"ZVScripting80.clsRoute"_s);
    createComponent<clsCalculISM>(u"ZVScripting80.clsCalculISM"_s);
    createComponent<clsISMOutputCalcul>(u"ZVScripting80.clsISMOutputCalcul"_s);
    createComponent<clsISMOutput>(u"ZVScripting80.clsISMOutput"_s);
    QCoreApplication::sendPostedEvents(nullptr, QEvent::DeferredDelete);
}

void TestScripts::routes()
{
    clsRoute route;
    prepare(route);
    QVERIFY(route.getRoutes());
    QVERIFY(route.replaceAlias());
    QCOMPARE(route.CreateScript(), asGenerated(RouteScript));
}

void TestScripts::routesThatCannotBeMade()
{
    clsRoute route;
    prepare(route);
    route.SharedData.sDatabasePass = u"wrong"_s;
    QVERIFY(!route.getRoutes());

    route.colAllRoutes = {{.Condition = u"True"_s, .Target1 = u"25.40"_s, .Target2 = u"subcondition A"_s},
        {.Condition = u"Subcondition A"_s, .Target1 = u"25.00"_s}};
    QCOMPARE(route.CreateScript(), u""_s);
}

void TestScripts::licence()
{
    clsISMOutput output;
    prepare(output);
    QVERIFY(output.getISMOutput(u"ACD AGENTS"_s));
    QVERIFY(output.replaceAlias());
    QCOMPARE(output.CreateScriptSummary(1), asGenerated(SummaryScript));
    QCOMPARE(output.CreateScriptforACDAST(1), asGenerated(PlainScript));
    QCOMPARE(output.CreateScriptZVI(1), asGenerated(OrderScript));

    QVERIFY(output.getISMOutput(u"H.323 ACCESS PORTS"_s));
    QVERIFY(output.replaceAlias());
    QCOMPARE(output.CreateScriptSummary(22), asGenerated(HiddenSummaryScript));

    clsISMOutputCalcul value;
    prepare(value);
    QVERIFY(value.getISMOutputCalcul(u"ACD AGENTS"_s));
    QVERIFY(value.replaceAlias());
    QCOMPARE(value.CreateScriptZVI(1), asGenerated(ValueScript));
}

void TestScripts::licenceThatIsUnknown()
{
    clsISMOutput output;
    prepare(output);
    QVERIFY(output.getISMOutput(u"ACD AGENTS"_s));
    QVERIFY(!output.getISMOutput(u"ACD \" AGENTS"_s));
    QVERIFY(!output.replaceAlias());
    QCOMPARE(output.CreateScriptZVI(1), u""_s);

    QVERIFY(output.getISMOutput(u"ACD AGENTS"_s));
    output.SharedData.colSystemISMs.removeFirst();
    QVERIFY(!output.replaceAlias());
}

void TestScripts::calculationRules()
{
    clsCalculISM formulas;
    prepare(formulas);
    QVERIFY(formulas.getCalculISM());
    QVERIFY(formulas.replaceAlias());
    QCOMPARE(formulas.colAllCalculISMs.first().Expression, u"@IP"_s);
    QCOMPARE(formulas.colAllCalculISMs.last().Expression,
        u"fromPrjData.i_wireless_visitors + fromPrjData.i_wireless_visitors"_s);
}

QTEST_GUILESS_MAIN(TestScripts)
#include "testscripts.moc"
