/*
 * Drives the window that lays out a new system the way a user would, then checks the survey
 * database it writes. Builder loads that window, and its choose method picks a system, fills in
 * the module dialog and confirms it, which normally opens the layout window. The tests click on
 * from there and read the outcome back with SQL through rows. Dialogs and layout windows are not
 * handed over by the program, so they are searched for among the visible widgets each time they
 * are needed.
 */
#include "app/manualorder/frmbuildzvi.h"
#include "app/sitesurvey/sitesurvey.h"
#include "tests/dialogs/controls.h"
#include "tests/layout/layoutwindow.h"
#include "tests/support/answers.h"
#include "tests/support/facts.h"
#include "tests/support/installeddata.h"
#include "tests/support/survey.h"

#include <QComboBox>
#include <QLabel>

using namespace Qt::StringLiterals;

class TestBlankLayout : public QObject {
    Q_OBJECT
private Q_SLOTS:
    void initTestCase();
    // Qt Test calls this after every test and every data row, even when a check has failed and
    // left the test early.
    void cleanup() { deletePending(); }
    void modules_data();
    void modules();
    void everySystemOffered();
    void tooManyModules();
    void editedSavedAndOpened();
    void movesProcessor();
    void movesCardsOfProcessor();
    void opensSurveyOfLaterFamily();

private:
    // Shared by all tests. Each Builder works on its own copy of the paths, so a change it makes
    // there does not reach the next test.
    InstalledData m_data;
};

namespace {

// Finds a window by a control that belongs to it. Hidden windows are passed over, since a closed
// one may still exist until it is deleted. Returns null when no such window is open, which the
// tests use to check that one has closed.
QWidget *windowWith(const QString &controlName)
{
    for (const QWidget *widget : QApplication::allWidgets())
        if (widget->objectName() == controlName && widget->window()->isVisible())
            return widget->window();
    return nullptr;
}

QWidget *moduleDialog()
{
    return windowWith(u"cboWallMounted"_s);
}

QWidget *layoutWindow()
{
    return windowWith(u"cmdRollBack"_s);
}

void click(const QWidget *window, const QString &button)
{
    QTest::mouseClick(control<QAbstractButton>(window, button), Qt::LeftButton);
}

// The order of the members matters: they are destroyed from the last to the first, so the slot
// goes before the program its form was loaded with. The window pointer is only borrowed from the
// slot.
struct Builder {
    explicit Builder(const DataPaths &paths)
    {
        program.paths = paths;
        program.codes = shippedPartCodes();
        program.state.glbVersion = u"8.0.0"_s;
        window = slot.load(program);
        window->show();
    }

    /// Counts that the system does not offer are left alone.
    void choose(
        const QString &generic, const QString &type, const QString &network, const QString &ipe, bool fnf = false)
    {
        // The generic comes before the type because the types on offer depend on it, as the list
        // in everySystemOffered shows.
        control<QComboBox>(window, u"cboGeneric"_s)->setCurrentText(generic);
        control<QComboBox>(window, u"cboSystemType"_s)->setCurrentText(type);
        control<QAbstractButton>(window, u"chkFNF"_s)->setChecked(fnf);
        click(window, u"cmdLayout"_s);
        for (const auto &[name, count] :
            {std::pair(u"cboNetwork"_s, network), {u"cboIPE"_s, ipe}, {u"cboWallMounted"_s, u"1"_s}}) {
            auto *box = control<QComboBox>(moduleDialog(), name);
            if (box->isEnabled())
                box->setCurrentText(count);
        }
        // If the counts are accepted the layout window follows; if not, the dialog stays open, as
        // tooManyModules expects.
        click(moduleDialog(), u"cmdOK"_s);
    }

    QString rows(const QString &sql) const
    {
        // Joins columns with a blank and rows with a comma, so two groups read as "0 5 6 QBNET100,
        // 1 7 -1 QBNET100". The path is looked up at each call and so follows a change of survey.
        return surveyRows(program.paths.glbLayoutDbPath, sql, u' ').join(u", "_s);
    }

    Answers answers;
    Program program;
    FormSlot<frmBuildZVI> slot;
    frmBuildZVI *window;
};

}

void TestBlankLayout::initTestCase()
{
    // Qt Test runs this once before the first test, so both libraries are registered before a
    // Builder loads its window.
    registerLayoutLibrary();
    registerCustomizeLayoutLibrary();
}

void TestBlankLayout::modules_data()
{
    QTest::addColumn<QString>("generic");
    QTest::addColumn<QString>("type");
    QTest::addColumn<bool>("fnf");
    QTest::addColumn<QString>("modules"); // those with a code of their own
    QTest::addColumn<QString>("groups");
    const QString ipe = u"QBIPE100 2, QBCRW100 1"_s;
    const QString cores = ipe + u", QBCOR100 2"_s;
    QTest::newRow("core modules") << u"27"_s << u"Z1 - 8C"_s << false
                                  << cores + u", %1 1"_s.arg(shippedPartCodes().InterGroupModuleEngCode)
                                  << u"0 5 6 QBNET100, 1 7 -1 QBNET100"_s;
    QTest::newRow("fibre ring") << u"27"_s << u"Z1 - 8C"_s << true << cores << u"0 5 6 QBNET100, 1 7 -1 QBNET100"_s;
    // Three network modules fill one group and half of another, and -1 marks the empty place. Here
    // the processor has group 0 with modules 3 and 4 to itself, so the network modules 5, 6 and 7
    // move on to groups 1 and 2.
    QTest::newRow("processor in a group")
        << u"25"_s << u"Z1 - 6"_s << false << ipe << u"0 3 4 QBCNT100, 1 5 6 QBNET100, 2 7 -1 QBNET100"_s;
}

void TestBlankLayout::modules()
{
    QFETCH(QString, generic);
    QFETCH(QString, type);
    QFETCH(bool, fnf);
    Builder builder(m_data.paths);
    builder.choose(generic, type, u"3"_s, u"2"_s, fnf);
    QTEST(
        builder.rows(u"SELECT EngCode, count(*) FROM AllModules WHERE EngCode <> '' GROUP BY 1 ORDER BY min(rowid)"_s),
        "modules");
    QTEST(builder.rows(u"SELECT GroupNo, ModuleID0, ModuleID1, EngCode FROM AllGroups"_s), "groups");
}

void TestBlankLayout::everySystemOffered()
{
    const auto systems = largeZ1Systems(m_data.paths);
    QVERIFY(systems.contains(std::pair(u"11"_s, QStringList{u"Z1 - 5"_s, u"Z1 - 6"_s, u"RX-4 GV"_s})));
    QVERIFY(systems.contains(std::pair(u"35"_s, QStringList{u"Z1 - 8"_s, u"Z1 - 8C"_s})));
    Builder builder(m_data.paths);
    for (const auto &[generic, types] : systems) {
        // Only the last type of each generic is built.
        builder.choose(generic, types.last(), u"4"_s, u"5"_s);
        QVERIFY2(layoutWindow(), qPrintable(generic));
        QCOMPARE(
            builder.rows(u"SELECT Row, Col, Tier FROM AllModules GROUP BY 1, 2, 3 HAVING count(*) > 1"_s), QString());
        // The layout has to be closed before the next round, or layoutWindow could find the old
        // one.
        click(layoutWindow(), u"cmdExit"_s);
    }
}

void TestBlankLayout::tooManyModules()
{
    Builder builder(m_data.paths);
    builder.answers.expect(u"more than 8 network groups"_s);
    // 16 network modules make 16 / 2 = 8 groups, and the group of the processor is the ninth, one
    // over the limit.
    builder.choose(u"25"_s, u"Z1 - 6"_s, u"16"_s, u"1"_s);
    QVERIFY(moduleDialog() && !layoutWindow());
    click(moduleDialog(), u"cmdCancel"_s);
    QVERIFY(!moduleDialog() && !layoutWindow());
}

void TestBlankLayout::editedSavedAndOpened()
{
    const QTemporaryDir folder;
    const QString file = folder.filePath(u"north.mdb"_s);
    // Looks the label up anew at each use, because the layout window is closed and opened again
    // during the test.
    const auto location = [] { return control<QLabel>(layoutWindow(), u"lbLocationtxt"_s); };
    Builder builder(m_data.paths);
    builder.choose(u"27"_s, u"Z1 - 8"_s, u"2"_s, u"1"_s);
    // The main window refuses to close while a layout is open; the last line shows that it agrees
    // once the layout is gone.
    QVERIFY(!builder.window->unload());
    QCOMPARE(location()->text(), u"UNKNOWN"_s);
    builder.answers.expect(u"Enter Location Name"_s, u"Basement"_s);
    QTest::mouseClick(location(), Qt::LeftButton);
    click(layoutWindow(), u"cmdSaveAll"_s);
    builder.answers.expect({}, file);
    click(layoutWindow(), u"cmdSaveAs"_s);
    click(layoutWindow(), u"cmdExit"_s);

    builder.choose(u"25"_s, u"Z1 - 6"_s, u"0"_s, u"0"_s);
    builder.answers.expect({}, file);
    click(layoutWindow(), u"cmdLoadNew"_s);
    QCOMPARE(location()->text(), u"Basement"_s);
    // Loading a survey already counts as a change, so leaving asks about saving although nothing
    // was edited.
    builder.answers.expect(u"Do you wish to save last changes"_s, Answer::Yes);
    click(layoutWindow(), u"cmdExit"_s);
    // The loaded file does not become the working survey: the path is still the default one, and
    // the answer Yes has saved the location there.
    QCOMPARE(builder.program.paths.glbLayoutDbPath, defaultSurveyPath());
    QCOMPARE(builder.rows(u"SELECT Module_No FROM AllModules WHERE FREENAME = 'Basement'"_s), u"1"_s);
    QVERIFY(builder.window->unload());
}

void TestBlankLayout::movesProcessor()
{
    Builder builder(m_data.paths);
    builder.choose(u"25"_s, u"Z1 - 6"_s, u"2"_s, u"0"_s);
    LayoutWindow user(layoutWindow());
    user.turnTo(4); // behind the wall cabinet and the two modules of group 0
    user.enterCard("grdSlots", "8", "QBZZ99AA");
    user.click("chkCPU");
    user.click("cmdSaveAll");
    // The position on screen counts from 1 and the module number from 0, so the fourth module is
    // number 3. The card in slot 8 has to survive the move of the processor.
    QCOMPARE(builder.rows(u"SELECT Module_ID, Slot_No FROM AllUEM WHERE CardID = 'QBZZ99AA'"_s), u"3 8"_s);
    QCOMPARE(builder.rows(u"SELECT count(*) FROM AllModules WHERE ModuleID NOT IN "
                          "(SELECT Module_ID FROM AllUEM WHERE CardID = 'Power Supply')"_s),
        u"0"_s);
    // Group 1 now has the processor and unequipped slots 0 to 7, while group 0 has given it up and
    // shows 5 to 12.
    QCOMPARE(builder.rows(u"SELECT GroupID, HasCPU, min(Slot_No), max(Slot_No) FROM AllGroups JOIN AllUEM "
                          "ON Module_ID IN (ModuleID0, ModuleID1) WHERE CardID = 'UNEQUIPPED' GROUP BY 1"_s),
        u"0 0 5 12, 1 1 0 7"_s);
}

/// Here the program knows no cards but those of the survey.
void TestBlankLayout::movesCardsOfProcessor()
{
    Builder builder(m_data.paths);
    builder.choose(u"25"_s, u"Z1 - 6"_s, u"0"_s, u"0"_s);
    builder.answers.expect({}, SampleLayout::makeFile(u"kept.mdb"_s, "large-older", ProcessorInGroup0));
    LayoutWindow user(layoutWindow());
    user.click("cmdLoadNew");
    // Saving before the first count means that both counts are taken from a saved survey, and only
    // the move lies between them.
    user.click("cmdSaveAll");
    const auto cards = [&] {
        return builder.rows(u"SELECT CardID, count(*) FROM AllUEM WHERE CardID <> 'RESERVED' GROUP BY CardID"_s);
    };
    const QString before = cards();
    user.turnTo(12);
    user.click("chkCPU");
    user.click("cmdSaveAll");
    QCOMPARE(cards(), before);
    QCOMPARE(builder.rows(u"SELECT Module_ID, Slot_No FROM AllUEM WHERE CardID = 'QBCO01AA' AND Module_ID > 10"_s),
        u"13 15, 14 15"_s);
}

void TestBlankLayout::opensSurveyOfLaterFamily()
{
    Builder builder(m_data.paths);
    builder.choose(u"25"_s, u"Z1 - 6"_s, u"0"_s, u"0"_s);
    // The rows of Type 7 are deleted before the file is opened, so the code shown after the click
    // cannot come from such a row of the sample.
    builder.answers.expect(
        {}, SampleLayout::makeFile(u"later.mdb"_s, "small-later", "DELETE FROM AllModulesQN WHERE Type = 7"));
    LayoutWindow user(layoutWindow());
    user.click("cmdLoadNew");
    user.turnTo(2);
    user.click("chkExpderExist");
    QCOMPARE(user.text("lbEngCodetxtQN_1"), builder.program.codes.MGExpanderEngCode);
}

QTEST_MAIN(TestBlankLayout)
#include "testblanklayout.moc"
