/*
 * Checks the window in which optional features are ticked. The component holds the features, show
 * lists them in a tree with a box for each, and only the OK button carries the ticks back into
 * Desired. Each test starts with the same three features, all desired, and compares the mnemonics
 * still desired afterwards. Closings are collected through ExitingForm as numbers.
 */
#include "CHOICEDESK/clsoptionalchoices.h"
#include "tests/dialogs/controls.h"
#include "tests/platform/errorof.h"

#include <QTreeWidget>

using namespace Qt::StringLiterals;

class TestOptionalChoices : public QObject {
    Q_OBJECT
private Q_SLOTS:
    void init();
    void cleanup();
    void takesTheChoiceAtOk();
    void showsFeaturesOnce();
    void togglesRowOnce_data();
    void togglesRowOnce();
    void keepsMnemonicsApart();

private:
    // Looked up anew on each call, because the list belongs to the window and is gone when that
    // closes. Valid only after show.
    QTreeWidget *list() const { return control<QTreeWidget>(m_choices->UserInterfacehWnd(), u"lstOptions"_s); }
    void untick(int row) { list()->topLevelItem(row)->setCheckState(0, Qt::Unchecked); }
    /// The mnemonics of the features that stay.
    QString desired() const;

    ComponentPtr<clsOptionalChoices> m_choices;
    QList<int> m_exits; ///< reasons of the closings reported
};

void TestOptionalChoices::init()
{
    registerChoiceDeskLibrary();
    m_choices = createComponent<clsOptionalChoices>(u"zvChoiceDesk80.clsOptionalChoices"_s);
    // The rows appear in the order of these calls, not by number: RAN is row 0, CDR row 1 and ANI
    // row 2.
    m_choices->AddFeat(30, u"RAN"_s, true, u"Recorded announcement"_s);
    m_choices->AddFeat(4, u"CDR"_s, true);
    m_choices->AddFeat(11, u"ANI"_s, true);
    // The test object outlives the single tests, so the reasons of the previous one must go.
    m_exits.clear();
    connect(m_choices.get(), &clsOptionalChoices::ExitingForm, this,
        [this](CloseReason reason) { m_exits.append(int(reason)); });
}

void TestOptionalChoices::cleanup()
{
    m_choices.reset();
    deletePending();
}

QString TestOptionalChoices::desired() const
{
    QStringList mnemonics;
    for (const clsSwFeature &feature : m_choices->colOptionalDetected)
        if (feature.Desired)
            mnemonics.append(feature.Mnemonic);
    return mnemonics.join(u' ');
}

// Three rounds on the same component. Unticking RAN and closing changes nothing, unticking CDR and
// pressing OK removes it, and unticking the last row before closing again changes nothing.
void TestOptionalChoices::takesTheChoiceAtOk()
{
    m_choices->show();
    untick(0);
    closeByUser(m_choices->UserInterfacehWnd());
    QVERIFY(!m_choices->bCompleted);
    QCOMPARE(desired(), u"RAN CDR ANI"_s);
    // Closing before any OK is not reported. The same gesture in the last round, after an OK, adds
    // reason 0.
    QCOMPARE(m_exits, QList<int>());

    m_choices->show();
    // The tick taken away in the round before is back, since show starts from Desired.
    QCOMPARE(list()->topLevelItem(0)->checkState(0), Qt::Checked);
    untick(1);
    press(m_choices->UserInterfacehWnd(), u"OKButton"_s);
    QVERIFY(m_choices->bCompleted);
    QCOMPARE(desired(), u"RAN ANI"_s);
    QCOMPARE(m_exits, QList<int>({1}));

    m_choices->show();
    untick(2);
    closeByUser(m_choices->UserInterfacehWnd());
    QCOMPARE(desired(), u"RAN ANI"_s);
    QCOMPARE(m_exits, QList<int>({1, 0}));
}

void TestOptionalChoices::showsFeaturesOnce()
{
    m_choices->show();
    // Calling show on the open window must not add the rows a second time.
    m_choices->show();
    QCOMPARE(list()->topLevelItemCount(), 3);
    QCOMPARE(list()->topLevelItem(0)->text(0), u"30"_s);
    QCOMPARE(list()->topLevelItem(1)->text(1), u"CDR"_s);
    // CDR was added without a description, so its cell is empty.
    QCOMPARE(list()->topLevelItem(1)->text(2), QString());
    press(m_choices->UserInterfacehWnd(), u"OKButton"_s);
    QCOMPARE(desired(), u"RAN CDR ANI"_s);
}

// A click on the description has to act like one on the box itself.
void TestOptionalChoices::togglesRowOnce_data()
{
    QTest::addColumn<int>("column");
    QTest::newRow("box") << 0;
    QTest::newRow("description") << 2;
}

void TestOptionalChoices::togglesRowOnce()
{
    QFETCH(int, column);
    m_choices->show();
    const QTreeWidgetItem *row = list()->topLevelItem(1);
    QWidget *rows = list()->viewport();
    // Ten pixels from the left edge of the column, at half the height of the row. In column 0 this
    // falls on the box.
    const QPoint cell(list()->columnViewportPosition(column) + 10, list()->visualItemRect(row).center().y());
    const QPoint place = rows->mapTo(rows->window(), cell);
    const auto isTicked = [&] { return row->checkState(0) == Qt::Checked; };

    // Through the window, as a desktop sends them.
    QTest::mouseClick(rows->window()->windowHandle(), Qt::LeftButton, {}, place);
    QVERIFY(!isTicked());
    QCOMPARE(list()->currentItem(), row);
    // A double click must leave the row as it was. An odd number of toggles, such as one by the
    // box and one by a handler for the row on top of the clicks, would show as a tick.
    QTest::mouseDClick(rows->window()->windowHandle(), Qt::LeftButton, {}, place);
    QVERIFY(!isTicked());
    QTest::mouseDClick(rows->window()->windowHandle(), Qt::RightButton, {}, place);
    QVERIFY(!isTicked());
    // The space key acts on the current row, which the first click has set.
    QTest::keyClick(list(), Qt::Key_Space);
    QVERIFY(isTicked());
}

void TestOptionalChoices::keepsMnemonicsApart()
{
    // The number 5 is new, yet the feature is refused, because mnemonics are compared without
    // regard to case. RemoveFeat finds CDR by "cdr" in the same way.
    QCOMPARE(errorOf([this] { m_choices->AddFeat(5, u"cdr"_s, true); }), clsOptionalChoices::DuplicateFeature);
    QCOMPARE(errorOf([this] { m_choices->RemoveFeat(u"TAD"_s); }), Error::InvalidArgument);
    m_choices->RemoveFeat(u"cdr"_s);
    QCOMPARE(desired(), u"RAN ANI"_s);
}

QTEST_MAIN(TestOptionalChoices)
#include "testoptionalchoices.moc"
