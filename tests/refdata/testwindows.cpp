#include "app/refdata/releases.h"
#include "app/refdata/windows/choicewindows.h"
#include "app/refdata/windows/frmcreaterls.h"
#include "platform/boxes/boxes.h"
#include "platform/database/database.h"

#include <QListWidget>
#include <QSignalSpy>
#include <QTemporaryDir>
#include <QTest>
#include <QTimer>

using namespace Qt::StringLiterals;

class TestWindows : public QObject {
    Q_OBJECT
private Q_SLOTS:
    void initTestCase() { registerReferenceDataWindows(); }
    void quantity_data();
    void quantity();
    void cardUsage();
    void releases();
};

namespace {

/// What a question gives when the user does something in its window.
template <class Use> std::optional<QStringList> answerOf(const Choice &choice, Use use)
{
    QTimer::singleShot(0, [use] { use(QApplication::activeModalWidget()); });
    return dialogs().choose(choice);
}

void press(const QWidget *window, const QString &button)
{
    window->findChild<QPushButton *>(button)->click();
}

}

void TestWindows::quantity_data()
{
    QTest::addColumn<QString>("entry");
    QTest::addColumn<bool>("accepted");
    QTest::newRow("maximum") << "30" << true;
    QTest::newRow("more") << "31" << false;
    QTest::newRow("negative") << "-1" << false;
    QTest::newRow("letters") << "ten" << false;
}

void TestWindows::quantity()
{
    QFETCH(QString, entry);
    QFETCH(bool, accepted);
    const auto answer = answerOf({.window = u"frmCLASSquantity"_s, .maximum = 30}, [&](const QWidget *window) {
        auto *box = window->findChild<QLineEdit *>(u"txtClass"_s);
        const QString hint = u"Your entry must be between 0 and 30"_s;
        QCOMPARE(box->selectedText(), hint);
        box->setText(entry);
        press(window, u"cmdOK"_s);
        if (!accepted) {
            QCOMPARE(box->selectedText(), hint);
            press(window, u"cmdCancel"_s);
        }
    });
    QCOMPARE(answer, accepted ? std::optional(QStringList{entry}) : std::nullopt);
}

void TestWindows::cardUsage()
{
    const Choice choice{
        .window = u"frmIpCardUsage"_s, .lines = {u"a"_s, u"b"_s, u"c"_s}, .several = true, .locked = {0}};
    const auto answer = answerOf(choice, [](const QWidget *window) {
        const auto *list = window->findChild<QListWidget *>();
        QCOMPARE(list->item(0)->checkState(), Qt::Checked);
        list->item(2)->setCheckState(Qt::Checked);
        press(window, u"cmdOK"_s);
    });
    QCOMPARE(answer, std::optional(QStringList{u"c"_s}));
}

/// Makes a release, restores the default copy, and imports a folder that has no release.
void TestWindows::releases()
{
    const QTemporaryDir folder;
    const DataPaths paths{.glbReleaseDbPath = folder.filePath(u"release.mdb"_s)};
    Database::create(paths.glbReleaseDbPath, {});
    Database(paths.glbReleaseDbPath, {})
        .runScript(u"CREATE TABLE ALL_RELEASES (RLS23_00 TEXT); INSERT INTO ALL_RELEASES VALUES ('END');"
                   "CREATE TABLE ALL_RELEASES_BK (RLS22_00 TEXT); INSERT INTO ALL_RELEASES_BK VALUES ('END');"_s);
    PreparedAnswers answers;
    setDialogs(&answers);
    FormSlot<frmCreateRls> slot;
    frmCreateRls *window = slot.load(paths, false);
    const QSignalSpy changes(window, &frmCreateRls::releasesChanged);
    const auto create = [window](const QString &release) {
        window->findChild<QLineEdit *>(u"new_rel_txt"_s)->setText(release);
        press(window, u"cmd_add_rel"_s);
    };

    answers.expect(u"> 23\r27.00 is not created"_s);
    create(u"27.00"_s);
    answers.expect(u"You must select the Release"_s);
    create(u"23.10"_s);
    window->findChild<QComboBox *>()->setCurrentText(u"23.00"_s);
    answers.expect(u"You must enter a valid Release"_s);
    create(u"2240"_s);
    answers.expect(u"Are you sure"_s, Answer::Yes);
    answers.expect(u"Release 23.10 created successfully based on 23.00 packaging"_s);
    create(u"23.10"_s);
    QCOMPARE(FillReleaseList(paths).last(), u"23.10"_s);

    window->findChild<QAction *>(u"mnuBackUp"_s)->trigger();
    QCOMPARE(FillReleaseList(paths).last(), u"22.00"_s);
    QCOMPARE(window->findChild<QComboBox *>()->count(), 2);
    QCOMPARE(changes.size(), 2);

    answers.expect(u"Select the directory containing your TXT files"_s, folder.path());
    answers.expect(u"Database remains unchanged"_s);
    window->findChild<QAction *>(u"mnuImport"_s)->trigger();

    Database(paths.glbReleaseDbPath, {}).execute(u"DROP TABLE ALL_RELEASES_BK"_s);
    answers.expect(u"ERROR -2147221104\rOperation impossible: BackUp missing"_s);
    window->findChild<QAction *>(u"mnuBackUp"_s)->trigger();

    setDialogs(nullptr);
    QCOMPARE(answers.failures(), QStringList());
    Database::release(paths.glbReleaseDbPath);
}

QTEST_MAIN(TestWindows)
#include "testwindows.moc"
