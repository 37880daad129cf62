/*
 * Feeds short Basic scripts to ScriptHost and checks what they leave behind. A test builds
 * QObjects, registers them under the names the script uses, adds the code and runs a procedure;
 * the script then reads and writes their properties and calls their invokable methods by name.
 * Results are read from those objects, from the prepared dialog answers and from host.failure().
 * Dialogs go through a process-wide setting, so answers are installed before the run and taken
 * away after it. Some tests skip the host and call member, setMember and callMember directly.
 */
#include "platform/files/files.h"
#include "platform/script/script.h"
#include "platform/text/text.h"
#include "tests/platform/errorof.h"
#include "tests/support/preparedanswers.h"

#include <QTemporaryDir>
#include <QTest>

using namespace Qt::StringLiterals;

namespace {

// Scripts reach these objects as items of colSystemISMs. The MEMBER properties have no setter
// code, so whatever conversion a value needs to become QString, bool, qint16 or int has to happen
// in setMember before it is stored.
class Licence : public QObject {
    Q_OBJECT
    Q_PROPERTY(QString sTotal MEMBER sTotal)
    Q_PROPERTY(QString sReported MEMBER sReported)
    Q_PROPERTY(QString sLineOutput1 MEMBER sLineOutput1)
    Q_PROPERTY(bool bAlwaysCalculate MEMBER bAlwaysCalculate)
    Q_PROPERTY(qint16 iIndexInSummary MEMBER iIndexInSummary)
    Q_PROPERTY(int lgCalculated MEMBER lgCalculated)
public:
    explicit Licence(const QString &total = {})
        : sTotal(total)
    {
    }
    QString sTotal;
    QString sReported;
    QString sLineOutput1;
    bool bAlwaysCalculate = false;
    qint16 iIndexInSummary = 0;
    int lgCalculated = 0;
};

// The object behind fromPrj, fromPrjData and data. The QVariant property "anything" keeps a result
// with the type the script gave it, and "readOnly" cannot be written because it is declared
// CONSTANT.
class SharedData : public QObject {
    Q_OBJECT
    Q_PROPERTY(double Sys_Release MEMBER Sys_Release)
    Q_PROPERTY(qint16 Sys_Model MEMBER Sys_Model)
    Q_PROPERTY(QString s_TargetRelease MEMBER s_TargetRelease)
    Q_PROPERTY(bool b_GotoFbp MEMBER b_GotoFbp)
    Q_PROPERTY(bool bProceedWithLD22 MEMBER bProceedWithLD22)
    Q_PROPERTY(QString sMsgDialogTitle MEMBER sMsgDialogTitle)
    Q_PROPERTY(QString rtfTabChar MEMBER rtfTabChar)
    Q_PROPERTY(QObjectList colSystemISMs MEMBER colSystemISMs)
    Q_PROPERTY(QVariant anything MEMBER anything)
    Q_PROPERTY(int readOnly MEMBER readings CONSTANT)
public:
    // Both arguments go through leadingNumber, so text after a number is dropped and text without
    // one counts as 0: "2 LEFT" and "N/A" give "2". The result is text again.
    Q_INVOKABLE QString getSum(const QString &a, const QString &b) const
    {
        return numberText(leadingNumber(a) + leadingNumber(b));
    }
    // An argument "by" whose text is empty leaves the first value standing: overwrite(7, "") gives
    // 7.
    Q_INVOKABLE QVariant overwrite(const QVariant &value, const QVariant &by) const
    {
        return by.toString().isEmpty() ? value : by;
    }
    // Leaves by the exception on every call, so it has no return statement. The script host
    // reports the number as ErrorBase + 286.
    Q_INVOKABLE bool CLASSDefaulted()
    {
        ++readings;
        throw Error::own(286, u"Unable to read SLT Matrix"_s);
    }

    double Sys_Release = 0;
    qint16 Sys_Model = 0;
    QString s_TargetRelease;
    bool b_GotoFbp = false;
    bool bProceedWithLD22 = false;
    QString sMsgDialogTitle = u"Zarvello 8.0.0"_s;
    QString rtfTabChar = u"\t"_s;
    QObjectList colSystemISMs;
    QVariant anything;
    int readings = 0;
};

// Puts a carriage return before every line feed, so the text passed in must use bare line feeds;
// an existing \r\n would become \r\r\n.
QString windowsLines(const char16_t *text)
{
    return QString::fromUtf16(text).replace(u'\n', u"\r\n"_s);
}

// Model 2 sets its target without a question. Model 1 below release 25.3 asks one or two
// questions, and a second No sets bProceedWithLD22 instead of a target. The rest ends in a message
// box. The spelling varies (fromPrj and fromprj, "End If" and "End if"), so the script runs only
// if names and keywords ignore letter case. MsgBox appears both as a function with a result and as
// a plain statement.
const auto RouteScript = windowsLines(uR"(Sub ScriptRoutes()
Dim ret
If fromPrj.Sys_Model = 2 Then
				fromPrj.s_TargetRelease = "05.00"
				fromPrj.b_GotoFbp = True
				fromPrj.bProceedWithLD22 = False

ElseIf fromPrj.Sys_Model = 1 And fromPrj.Sys_Release < 25.3 Then
           ret = MsgBox("Upgrade release " & fromPrj.Sys_Release & " to 25.40?", vbYesNo + vbQuestion, fromprj.sMsgDialogTitle)
           If ret = vbYes then
				fromPrj.s_TargetRelease = "25.40"
				fromPrj.b_GotoFbp = True
				fromPrj.bProceedWithLD22 = False

           Else
               ret = MsgBox("Expand the system?", vbYesNo + vbQuestion, fromprj.sMsgDialogTitle)
               If ret = vbYes then
					fromPrj.s_TargetRelease = "25.00"
					fromPrj.b_GotoFbp = True
					fromPrj.bProceedWithLD22 = False

               Else
					fromPrj.bProceedWithLD22 = True

                End If
           End if
Else
	MsgBox "Upgrade route not supported"
End if
End Sub
)");

/// A procedure "Test" with these lines, the first of them on line 2.
QString procedure(const QString &lines)
{
    return u"Sub Test()\r\n"_s + lines + u"\r\nEnd Sub\r\n"_s;
}

// A syntax error leaves addCode and a runtime error leaves run; both pass through to the caller.
// The procedure is declared as "Test" and started as "test", so its name is found without regard
// to letter case.
void runLines(ScriptHost &host, const QString &lines)
{
    host.addCode(procedure(lines));
    host.run(u"test"_s);
}

}

// Qt Test calls a slot ending in _data first, to fill the table for the slot of the same name, and
// then runs that slot once per row.
class TestScript : public QObject {
    Q_OBJECT
private Q_SLOTS:
    void route_data();
    void route();
    void licence_data();
    void licence();
    void expressions_data();
    void expressions();
    void conversions_data();
    void conversions();
    void members();
    void failures_data();
    void failures();
    void bothSidesAreEvaluated();
    void messageBoxes();
    void depth();
};

// The answers stand in the order in which the script asks for them, so a row must list exactly as
// many as its route shows dialogs.
void TestScript::route_data()
{
    QTest::addColumn<int>("model");
    QTest::addColumn<double>("release");
    QTest::addColumn<QList<Answer>>("answers");
    QTest::addColumn<QString>("target");
    QTest::addColumn<bool>("packageListing");
    QTest::newRow("no question") << 2 << 4.5 << QList<Answer>{} << "05.00" << false;
    QTest::newRow("yes") << 1 << 23.1 << QList{Answer::Yes} << "25.40" << false;
    QTest::newRow("second question") << 1 << 23.1 << QList{Answer::No, Answer::Yes} << "25.00" << false;
    QTest::newRow("package listing") << 1 << 23.1 << QList{Answer::No, Answer::No} << "" << true;
    // 25.3 is not below 25.3, so the script falls through to its Else branch, whose message box
    // takes the single Ok.
    QTest::newRow("no route") << 1 << 25.3 << QList{Answer::Ok} << "" << false;
}

void TestScript::route()
{
    QFETCH(int, model);
    QFETCH(double, release);
    QFETCH(QList<Answer>, answers);
    SharedData data;
    data.Sys_Model = static_cast<qint16>(model);
    data.Sys_Release = release;
    PreparedAnswers user;
    for (const Answer answer : answers)
        user.expect({}, answer);
    // Must come before the run, because the script's MsgBox calls are answered from here.
    setDialogs(&user);

    ScriptHost host;
    host.addObject(u"fromPrj"_s, &data);
    host.addCode(RouteScript);
    host.run(u"ScriptRoutes"_s);
    // The answers are a local object, so the pointer is withdrawn before the function ends. It
    // happens ahead of the checks because a failing QCOMPARE returns at once.
    setDialogs(nullptr);

    QCOMPARE(user.failures(), QStringList());
    QTEST(data.s_TargetRelease, "target");
    QTEST(data.bProceedWithLD22, "packageListing");
    // The script sets this flag in exactly those branches that set a target; the other two leave
    // both untouched.
    QCOMPARE(data.b_GotoFbp, !data.s_TargetRelease.isEmpty());
    // value(0) yields a default Answer for the empty list of the first row, where an index would
    // be out of range. The release appears as "23.1", the form in which & turns a number into
    // text.
    if (answers.value(0) == Answer::Yes) {
        QCOMPARE(user.shown.constFirst().text, u"Upgrade release 23.1 to 25.40?"_s);
        QCOMPARE(user.shown.constFirst().title, data.sMsgDialogTitle);
        QCOMPARE(user.shown.constFirst().buttons, Buttons::YesNo);
        QCOMPARE(user.shown.constFirst().icon, Icon::Question);
    }
}

// The lines of a row are placed inside an ElseIf branch by licence(). In "summary" the first line
// starts with an apostrophe and is a comment, so "never" is not stored; getSum("120", 5) then
// supplies the 125 of the summary line.
void TestScript::licence_data()
{
    QTest::addColumn<QString>("lines");
    QTest::addColumn<QString>("reported");
    QTest::addColumn<QString>("summaryLine");
    QTest::addColumn<QByteArray>("orderFile");
    QTest::newRow("summary")
        << "'      fromPrjData.colSystemISMs(2).sLineOutput1= \"never\"\r\n"
           "      fromPrjData.colSystemISMs(2).sLineOutput1 =\"ACD Agents\" & fromPrjData.rtfTabChar & \":\" & "
           "fromPrjData.rtfTabChar & fromPrjData.getSum(fromPrjData.colSystemISMs(2).sTotal, 5) & vbTab & \"\"\r\n"
           "      fromPrjData.colSystemISMs(2).sReported = fromPrjData.colSystemISMs(2).sTotal\r\n"
           "      fromPrjData.colSystemISMs(2).bAlwaysCalculate = True"
        << "120"
        << "ACD Agents\t:\t125\t" << QByteArray();
    // In WriteLine ("a") & "b" the parentheses belong to the first operand and not to the call, so
    // one line "ab" is written rather than "a".
    QTest::newRow("order file") << "      fromPrjTs.WriteLine (\"ACD AGENTS\" & fromPrjData.rtfTabChar  & 7)\r\n"
                                   "      fromPrjTs.WriteLine (\"a\") & \"b\"\r\n"
                                   "      fromPrjData.colSystemISMs(2).sReported = fromPrjData.overwrite(7, \"\")"
                                << "7"
                                << "" << QByteArray("ACD AGENTS\t7\r\nab\r\n");
    QTest::newRow("value") << "      fromPrjData.colSystemISMs(2).sReported = \"-\""
                           << "-"
                           << "" << QByteArray();
}

void TestScript::licence()
{
    QFETCH(QString, lines);
    Licence other;
    Licence agents(u"120"_s);
    SharedData data;
    // Script items count from 1, so colSystemISMs(2) is agents.
    data.colSystemISMs = {&other, &agents};
    const QTemporaryDir folder;
    TextWriter order(folder.filePath(u"order"_s));

    ScriptHost host;
    host.addObject(u"fromPrjData"_s, &data);
    host.addObject(u"fromPrjTs"_s, &order);
    // The total is "120" and not "N/A", so the ElseIf branch with the row's lines runs. The Else
    // branch must stay untouched: no dialog answers are installed in this test.
    runLines(host,
        u"Dim i, j\r\nTitle = \"title of the programm\"\r\n"
        "If fromPrjData.colSystemISMs(2).sTotal = \"N/A\" Then\r\nElseIf True Then\r\n"_s
            + lines + u"\r\nElse\r\n\tMsgBox \"Error printing License\"\r\nEnd if"_s);
    // Closed before the file is read back below, so that the comparison sees the finished file.
    order.close();

    QTEST(agents.sReported, "reported");
    QTEST(agents.sLineOutput1, "summaryLine");
    // The first item must stay as it was; a count from 0 would have written here.
    QCOMPARE(other.sReported, QString());
    QFile written(folder.filePath(u"order"_s));
    QVERIFY(written.open(QIODevice::ReadOnly));
    QTEST(written.readAll(), "orderFile");
}

// The rows fix operator order and typing. + binds tighter than &, so 1 + 2 & 3 * 2 is "3" & "6".
// Not is looser than a comparison, and And goes before Or: True Or True And False would be False
// if read from left to right. Two texts compare by character, so "10" < "9", while a text and a
// number compare as numbers. An empty value equals both "" and 0.
void TestScript::expressions_data()
{
    QTest::addColumn<QVariant>("value");
    // The expression doubles as the row's name, and expressions() reads it back from there.
    const auto row = [](const char *expression, const QVariant &value) { QTest::newRow(expression) << value; };
    row("2 + 3 * 4 - 10 / 4", 11.5);
    row("-2 * -(1 + .5)", 3.0);
    row("10 - 2 - 3", 5.0);
    row("1 + 2 & 3 * 2", u"36"_s);
    // The sum is not exactly 0.3 in binary; the conversion to text hides the remainder.
    row("0.1 + 0.2 & \"\"", u"0.3"_s);
    row("\"say \"\"hi\"\"\" & vbTab", u"say \"hi\"\t"_s);
    row("\"Rls \" + \"2\"", u"Rls 2"_s);
    row("\"1\" + 2", 3.0);
    row("vbYesNo + vbQuestion", 36.0);
    row("NOT 1 = 2 and 2 >= 2", true);
    row("True Or True And False", true);
    row("not (1 < 2 Or False)", false);
    row("\"10\" = 10.0", true);
    row("\"10\" < \"9\"", true);
    row("\"a\" = \"A\"", false);
    row("\"a\" <> \"A\"", true);
    row("data.anything = \"\" And data.anything = 0", true);
    row("data.anything & 1", u"1"_s);
    // The inner call gives "1", because "N/A" counts as 0, and the outer one adds the 2 of "2
    // LEFT".
    row("data.getSum(\"2 LEFT\", data.getSum(1, \"N/A\"))", u"3"_s);
}

void TestScript::expressions()
{
    SharedData data;
    ScriptHost host;
    host.addObject(u"data"_s, &data);
    // Stored as x and read as X, so variable names must ignore case. The second line carries the
    // result out of the script into a property that C++ can read.
    runLines(host, u"x = "_s + QString::fromLatin1(QTest::currentDataTag()) + u"\r\ndata.anything = X"_s);
    QTEST(data.anything, "value");
}

// "stored" is what the property holds afterwards. For the rows with an error it equals the initial
// value, since a refused conversion must leave the property alone.
void TestScript::conversions_data()
{
    QTest::addColumn<QString>("name");
    QTest::addColumn<QVariant>("value");
    QTest::addColumn<QVariant>("stored");
    QTest::addColumn<int>("error");
    const auto row = [](const char *title, const char *name, const QVariant &value, const QVariant &stored,
                         int error = 0) {
        QTest::newRow(title) << QString::fromLatin1(name) << value << stored << error;
    };
    // Halves go to the even neighbour: 2.5 becomes 2, and " 3.5 " in the next row becomes 4.
    row("half to even", "iIndexInSummary", 2.5, 2);
    row("text to whole number", "IINDEXINSUMMARY", u" 3.5 "_s, 4);
    row("above 16 bits", "iIndexInSummary", 70000, 0, Error::Overflow);
    row("32 bits", "lgCalculated", 70000, 70000);
    row("above 32 bits", "lgCalculated", 3e9, 0, Error::Overflow);
    row("no number", "lgCalculated", u"12x"_s, 0, Error::TypeMismatch);
    // True is -1 as a number, while in the other direction any nonzero number, such as 5 below, is
    // True.
    row("flag to number", "lgCalculated", true, -1);
    row("text to flag", "bAlwaysCalculate", u"TRUE"_s, true);
    row("number to flag", "bAlwaysCalculate", 5, true);
    row("no flag", "bAlwaysCalculate", u"no"_s, false, Error::TypeMismatch);
    row("number to text", "sReported", 25.4, u"25.4"_s);
    row("flag to text", "sReported", false, u"False"_s);
    row("nothing to text", "sReported", QVariant(), u""_s);
    row("list to text", "sReported", QVariantList(), u""_s, Error::TypeMismatch);
}

void TestScript::conversions()
{
    QFETCH(QString, name);
    QFETCH(QVariant, value);
    QFETCH(int, error);
    Licence licence;
    // errorOf gives the number of the error thrown, or 0 if the call returns normally.
    QCOMPARE(errorOf([&] { setMember(&licence, name, value); }), error);
    QTEST(member(&licence, name), "stored");
}

void TestScript::members()
{
    Licence licence;
    SharedData data;
    data.colSystemISMs = {&licence};
    // Arguments on a list property pick an item, counted from 1, instead of calling a method.
    QCOMPARE(callMember(&data, u"colsystemisms"_s, {1}).value<QObject *>(), &licence);
    QCOMPARE(callMember(&data, u"GETSUM"_s, {1, u"2"_s}), QVariant(u"3"_s));

    const auto callError = [&](const QString &name, const QVariantList &arguments) {
        return errorOf([&] { callMember(&data, name, arguments); });
    };
    // With one item in the list, 0 and 2 are the nearest indices outside it on either side.
    QCOMPARE(callError(u"colSystemISMs"_s, {0}), int(Error::NoSuchItem));
    QCOMPARE(callError(u"colSystemISMs"_s, {2}), int(Error::NoSuchItem));
    QCOMPARE(callError(u"getSum"_s, {1}), int(Error::WrongArgumentCount));
    QCOMPARE(callError(u"getTotal"_s, {1}), int(Error::NoSuchMember));
    // deleteLater is a slot of QObject itself. It must stay out of a script's reach, or a script
    // could destroy the objects it was given.
    QCOMPARE(callError(u"deleteLater"_s, {}), int(Error::NoSuchMember));
    QCOMPARE(errorOf([&] { setMember(&data, u"readOnly"_s, 1); }), int(Error::NoSuchMember));
    QCOMPARE(errorOf([&] { member(nullptr, u"readOnly"_s); }), int(Error::ObjectNotSet));
}

void TestScript::failures_data()
{
    QTest::addColumn<int>("number");
    QTest::addColumn<int>("line");
    const auto row = [](const char *lines, int number, int line) { QTest::newRow(lines) << number << line; };
    row("ElseIf True Then\r\nEnd If", Error::SyntaxError, 2);
    // An If with its statement on the same line is refused; only the block form is accepted.
    row("x = 1\r\nIf x = 1 Then x = 2", Error::SyntaxError, 3);
    row("If True Then\r\nx = 1", Error::SyntaxError, 4);
    row("x = 1 ' \"\r\ny = \"a", Error::SyntaxError, 3);
    row("x = \r\ny = 1", Error::SyntaxError, 2);
    row("x = 1 +\ry = 1", Error::SyntaxError, 2);
    row("Set x = CreateObject(\"any\")", Error::SyntaxError, 2);
    row("x = CreateObject(\"any\")", Error::SyntaxError, 2);
    row("data.b_GotoFbp = ", Error::SyntaxError, 2);
    row("x = 1\r\n\r\ndata.absent = 1", Error::NoSuchMember, 4);
    row("x = 1\r\nx = x & unknown", Error::NoSuchMember, 3);
    // Dim alone gives x no value; reading it before an assignment fails just as an unknown name
    // does.
    row("Dim x\r\nIf x = 0 Then\r\nEnd If", Error::NoSuchMember, 3);
    row("x = 1 / 0", Error::DivisionByZero, 2);
    // Two texts that both look like numbers are refused with +, while "Rls " + "2" is joined and
    // "1" + 2 is added.
    row("x = \"100\" + \"20\"", Error::TypeMismatch, 2);
    row("x = True Or \"N/A\"", Error::TypeMismatch, 2);
    row("If False Then\r\nElseIf \"N/A\" < 5 Then\r\nEnd If", Error::TypeMismatch, 3);
    row("If True Then\r\nx = 1\r\nx.y = 2\r\nEnd If", Error::ObjectRequired, 4);
    row("data.Sys_Model = 70000", Error::Overflow, 2);
    row("x = data.colSystemISMs(1).sTotal", Error::NoSuchItem, 2);
    row("MsgBox \"a\", 5", Error::InvalidArgument, 2);
}

void TestScript::failures()
{
    QFETCH(int, number);
    SharedData data;
    ScriptHost host;
    host.addObject(u"data"_s, &data);
    const auto code = procedure(QString::fromLatin1(QTest::currentDataTag()));

    const int parseError = errorOf([&] { host.addCode(code); });
    // A syntax error has to show up in addCode, before a single line has run, and other errors
    // must not show up there as syntax errors.
    QCOMPARE(parseError == Error::SyntaxError, number == Error::SyntaxError);
    if (!parseError)
        QCOMPARE(errorOf([&] { host.run(u"Test"_s); }), number);

    QCOMPARE(host.failure().number, number);
    QTEST(host.failure().line, "line");
    QVERIFY(!host.failure().description.isEmpty());
    // Adding code that parses clears the failure left by the earlier run.
    host.addCode({});
    QCOMPARE(host.failure().number, 0);
}

void TestScript::bothSidesAreEvaluated()
{
    SharedData data;
    ScriptHost host;
    host.addObject(u"fromPrj"_s, &data);
    const auto lines = u"fromPrj.s_TargetRelease = \"25.40\"\r\nIf False And fromPrj.CLASSDefaulted Then\r\nEnd If"_s;
    QCOMPARE(errorOf([&] { runLines(host, lines); }), ErrorBase + 286);
    QCOMPARE(host.failure().description, u"Unable to read SLT Matrix"_s);
    QCOMPARE(host.failure().line, 3);
    QCOMPARE(data.s_TargetRelease, u"25.40"_s);
}

void TestScript::messageBoxes()
{
    PreparedAnswers user;
    user.expect(u"plain"_s);
    user.expect(u"in brackets"_s, Answer::Cancel);
    setDialogs(&user);
    SharedData data;
    ScriptHost host;
    host.addObject(u"data"_s, &data);
    // The first form is a statement without a title, so the application's name is used. The second
    // returns its answer: 48 asks for the exclamation icon and 1 for the buttons OK and Cancel.
    runLines(host, u"MsgBox \"plain\"\r\ndata.anything = MsgBox (\"in brackets\", 48 + 1, \"title\")"_s);
    setDialogs(nullptr);

    QCOMPARE(user.shown.value(0).title, QCoreApplication::applicationName());
    QCOMPARE(user.shown.value(1).title, u"title"_s);
    QCOMPARE(user.shown.value(1).icon, Icon::Exclamation);
    QCOMPARE(user.shown.value(1).buttons, Buttons::OkCancel);
    QCOMPARE(data.anything, QVariant(int(Answer::Cancel)));
}

void TestScript::depth()
{
    ScriptHost host;
    const auto syntaxError = [&](const QString &lines) { return errorOf([&] { host.addCode(procedure(lines)); }); };
    // Nesting this deep must end in a syntax error and not exhaust the stack of a parser that
    // calls itself for each level. A sum of 10000 terms and 10000 statements in a row must still
    // run, so a limit may count depth but not length.
    constexpr int Many = 10000;
    QCOMPARE(syntaxError(u"x = "_s + u"("_s.repeated(Many)), int(Error::SyntaxError));
    QCOMPARE(syntaxError(u"x = "_s + u"Not "_s.repeated(Many)), int(Error::SyntaxError));
    QCOMPARE(syntaxError(u"If 1 Then\r\n"_s.repeated(Many)), int(Error::SyntaxError));

    // Long is not deep.
    runLines(host, u"x = 0"_s + u" + 1"_s.repeated(Many) + u"\r\n"_s + u"x = x + 1\r\n"_s.repeated(Many));
    QCOMPARE(host.failure().number, 0);
}

// No windows are needed, since dialogs are answered by PreparedAnswers. The moc output is included
// below because the Q_OBJECT classes are defined in this source file.
QTEST_GUILESS_MAIN(TestScript)
#include "testscript.moc"
