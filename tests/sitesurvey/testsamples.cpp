#include "app/sitesurvey/sitesurvey.h"
#include "BFLAYOUT/clslayout.h"
#include "tests/loading/windowless.h"
#include "tests/support/answers.h"
#include "tests/support/facts.h"
#include "tests/support/survey.h"

using namespace Qt::StringLiterals;

class TestSamples : public QObject {
    Q_OBJECT
private Q_SLOTS:
    void initTestCase() { registerLayoutLibrary(); }
    void cleanup() { QCoreApplication::sendPostedEvents(nullptr, QEvent::DeferredDelete); }

    void survey_data()
    {
        QTest::addColumn<QList<int>>("wiredFor"); // analogue and digital slots, where the session places any
        QTest::newRow("large-older") << QList{2, 3};
        QTest::newRow("small-older") << QList<int>();
        QTest::newRow("large-later") << QList<int>();
        QTest::newRow("small-later") << QList<int>();
    }

    void survey()
    {
        QFETCH(QList<int>, wiredFor);
        const QString sample = QString::fromLatin1(QTest::currentDataTag());
        const CaptureFacts facts = CaptureFacts::of(sample);
        WindowlessProgram loaded(facts.siteLocation());
        Answers answers;
        facts.prepare(answers);
        QVERIFY(loaded.load(testData(u"logs/%1.log"_s.arg(sample))));

        Program &program = loaded.program;
        program.paths.glbLayoutDbPath = defaultSurveyPath();
        QVERIFY(createSiteSurvey(program));
        if (!wiredFor.isEmpty()) {
            clsLayout layout;
            pointAtSurvey(layout, program.paths);
            placeWiredForCards(layout, wiredFor[0], wiredFor[1]);
        }

        const QStringList differences = surveyDifferences(program.paths.glbLayoutDbPath, sampleSurvey(sample));
        QVERIFY2(differences.isEmpty(), qPrintable(differences.join(u'\n')));
        QCOMPARE(program.site.glbErrors, QStringList());
    }
};

QTEST_GUILESS_MAIN(TestSamples)
#include "testsamples.moc"
