/*
 * Tests clsLayout on survey databases in a work folder: creating them, inserting and updating
 * records, and comparing them with a sample folder. Apart from fileNameChange, the tests build an
 * EmptySurvey, whose constructor creates the database, and then change it through its layout. Most
 * read the table AllUEM back with slotRows, so they check what the table holds as well as what a
 * call returns or throws.
 */
#include "BFLAYOUT/clslayout.h"
#include "platform/database/database.h"
#include "platform/settings/settings.h"
#include "tests/platform/errorof.h"
#include "tests/support/answers.h"
#include "tests/support/failureof.h"
#include "tests/support/installeddata.h"
#include "tests/support/survey.h"

#include <QSignalSpy>

using namespace Qt::StringLiterals;

namespace {

// The order of the members matters: data sets the folders in its constructor before file and
// layout are made, and its temporary folder is removed after layout is gone.
struct EmptySurvey {
    EmptySurvey()
    {
        layout.setDBFileName(file);
        layout.DBPassword = secret(u"SurveyPassword"_s);
        layout.CreateDB();
    }

    // Gives the table as one text, with | between columns, a comma between rows and \N for null:
    // 1|\N|\N, 2|A|\N.
    QString slotRows() const { return surveyRows(file, u"SELECT SlotID, CardID, SUPL FROM AllUEM"_s).join(u", "); }

    InstalledData data;
    QString file = workFile(u"survey.mdb"_s);
    clsLayout layout;
};

const QString Slots = u"AllUEM"_s;

}

class TestRecords : public QObject {
    Q_OBJECT
private Q_SLOTS:
    void fileNameChange();
    void creation();
    void fileInUse();
    void insertion_data();
    void insertion();
    void update();
    void unusableFile();
    void comparisonWithFolder();
};

void TestRecords::fileNameChange()
{
    clsLayout layout;
    const QSignalSpy changes(&layout, &clsLayout::SiteSurveyDBNameChange);
    for (const QString &name : {u"a.mdb"_s, u"a.mdb"_s, u"A.mdb"_s})
        layout.setDBFileName(name);
    // The first name and the one that differs only in case count as changes; the repeated a.mdb
    // does not.
    QCOMPARE(changes.size(), 2);
}

void TestRecords::creation()
{
    QCOMPARE(failureOf([] { clsLayout().CreateDB(); }), u"0 Database filename not set");

    EmptySurvey survey;
    QVERIFY(survey.layout.InsertRecord(survey.file, Slots, {u"SlotID,1"_s}));
    // Creating the database again replaces the existing one, so the row just inserted must be
    // gone.
    survey.layout.CreateDB();
    QCOMPARE(survey.slotRows(), u"");
    QCOMPARE(errorOf([&] { Database(survey.file, {}); }), Error::DatabaseNotUsable);
}

void TestRecords::fileInUse()
{
    /// Closes the file at the second request.
    struct User : Answers {
        Answer ask(const Box &box) override
        {
            // The base class adds the box to shown only afterwards, so shown is still empty at the
            // first request and the transaction ends at the second.
            if (!shown.isEmpty())
                inUse.reset();
            return Answers::ask(box);
        }
        std::optional<Transaction> inUse;
    };
    EmptySurvey survey;
    QVERIFY(survey.layout.InsertRecord(survey.file, Slots, {u"SlotID,1"_s}));
    Database database(survey.file, survey.layout.DBPassword);
    User user;
    user.inUse.emplace(database);
    user.expect(u"Please close %1 first, then click <OK>"_s.arg(survey.file));
    user.expect(u"Please close"_s);

    survey.layout.CreateDB();
    QCOMPARE(survey.slotRows(), u"");
}

void TestRecords::insertion_data()
{
    QTest::addColumn<QString>("item");
    QTest::addColumn<QString>("row"); // none: refused

    // Only the first comma separates column and value, and only the outer quotes are dropped: the
    // stored text is a,"b".
    QTest::newRow("commas and quotes") << R"(CardID,"a,"b"")"
                                       << R"(2|a,"b"|\N)";
    QTest::newRow("name of a column") << R"(CardID,"SUPL")"
                                      << R"(2|SUPL|\N)";
    QTest::newRow("digits stay a text") << R"(SUPL,"004")"
                                        << R"(2|\N|004)";
    QTest::newRow("number") << "SUPL,4"
                            << R"(2|\N|4)";
    QTest::newRow("empty item") << ""
                                << R"(2|\N|\N)";
    QTest::newRow("text without quotes") << "CardID,SUPL"
                                         << "";
    QTest::newRow("expression") << "CardID,(SELECT 1)"
                                << "";
    QTest::newRow("unknown column") << "Colour,1"
                                    << "";
    QTest::newRow("no name") << "SUPL] ,1"
                             << "";
}

void TestRecords::insertion()
{
    QFETCH(QString, item);
    QFETCH(QString, row);
    EmptySurvey survey;
    // The good item SlotID,2 comes after the tested one, so a refused item must keep the whole
    // record out of the table.
    QCOMPARE(survey.layout.InsertRecord(survey.file, Slots, {item, u"SlotID,2"_s}), !row.isEmpty());
    QCOMPARE(survey.slotRows(), row);
}

void TestRecords::update()
{
    EmptySurvey survey;
    clsLayout &layout = survey.layout;
    for (const int id : {1, 2})
        QVERIFY(layout.InsertRecord(survey.file, Slots, recordItems({{"SlotID", id}})));
    QVERIFY(!layout.InsertRecord(survey.file, Slots, {u"SlotID,1"_s, u"SUPL,8"_s}));

    // For an update an empty item ends the list: SUPL,4 behind it is not written, and slot 2 ends
    // as 2|A|\N. An insert skips an empty item instead.
    QVERIFY(layout.UpdateRecord(survey.file, Slots, {u"CardID,\"A\""_s, {}, u"SUPL,4"_s}, u"SlotID = 2"_s));
    // Without a condition the update is refused and does not reach every row.
    QVERIFY(!layout.UpdateRecord(survey.file, Slots, {u"SUPL,4"_s}, {}));
    QVERIFY(!layout.UpdateRecord(survey.file, Slots, {u"SUPL,4"_s}, u"1; DELETE FROM AllUEM"_s));
    // An item without a comma throws, while the refusals above return false.
    QCOMPARE(errorOf([&] { layout.UpdateRecord(survey.file, Slots, {u"SUPL"_s}, u"1"_s); }), Error::InvalidArgument);
    QCOMPARE(survey.slotRows(), uR"(1|\N|\N, 2|A|\N)");
}

void TestRecords::unusableFile()
{
    EmptySurvey survey;
    const Answers none;
    QVERIFY(QFile::remove(survey.file));
    QCOMPARE(
        errorOf([&] { survey.layout.InsertRecord(survey.file, Slots, {u"SlotID,1"_s}); }), Error::DatabaseNotUsable);
}

/// Many tests rely on these two.
void TestRecords::comparisonWithFolder()
{
    EmptySurvey survey;
    const QString folder = sampleSurvey(u"small-later"_s);
    makeSurvey(survey.file, folder);
    QCOMPARE(surveyDifferences(survey.file, folder), QStringList());

    // One row too many and one changed value must count as two differences, which shows that the
    // comparison does notice changes.
    QVERIFY(survey.layout.InsertRecord(survey.file, Slots, {u"SlotID,1"_s}));
    QVERIFY(survey.layout.UpdateRecord(survey.file, u"AllModulesQN"_s, {u"DECT,\"\""_s}, u"ModuleID = 1"_s));
    QCOMPARE(surveyDifferences(survey.file, folder).size(), 2);
}

QTEST_GUILESS_MAIN(TestRecords)
#include "testrecords.moc"
