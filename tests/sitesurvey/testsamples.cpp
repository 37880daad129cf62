/*
 * Creates a site survey from each opened sample and compares it with the stored survey of the same
 * name. The name of the data row selects both the sample and the expected survey. The creation
 * must ask nothing and add no warning to those that opening the sample left behind.
 */
#include "app/sitesurvey/sitesurvey.h"
#include "BFLAYOUT/clslayout.h"
#include "platform/text/text.h"
#include "tests/repackaging/openedsample.h"
#include "tests/support/answers.h"
#include "tests/support/survey.h"

class TestSamples : public QObject {
    Q_OBJECT
private Q_SLOTS:
    void initTestCase() { registerLayoutLibrary(); }
    // No event loop runs between the samples, so objects given to deleteLater would otherwise pile
    // up until the end.
    void cleanup() { QCoreApplication::sendPostedEvents(nullptr, QEvent::DeferredDelete); }

    void survey_data()
    {
        QTest::addColumn<bool>("placesWiredForCards");
        QTest::newRow("large-older") << true;
        QTest::newRow("small-older") << false;
        QTest::newRow("large-later") << false;
        QTest::newRow("small-later") << false;
    }

    void survey()
    {
        QFETCH(bool, placesWiredForCards);
        const QString name = QString::fromLatin1(QTest::currentDataTag());
        OpenedSample sample(name);
        Program &program = sample.program;
        // Copied before the survey is created, to be compared with the list afterwards.
        const QStringList warnings = program.site.glbErrors;
        const Answers none;
        QVERIFY(createSiteSurvey(program));

        // For such a sample the stored survey also contains the wired-for cards, so they are
        // placed here with the numbers at the start of the two texts chosen in the repackaging.
        if (placesWiredForCards) {
            sample.session.playWithoutWindow(sample.repackaging);
            const RepackChoices &choices = sample.repackaging.choices;
            clsLayout layout;
            pointAtSurvey(layout, program.paths);
            placeWiredForCards(layout, toInt16(leadingNumber(choices.txtAnalogueAllocated)),
                toInt16(leadingNumber(choices.txtDigitalAllocated)));
        }

        const QStringList differences = surveyDifferences(program.paths.glbLayoutDbPath, sampleSurvey(name));
        QVERIFY2(differences.isEmpty(), qPrintable(differences.join(u'\n')));
        QCOMPARE(program.site.glbErrors, warnings);
    }
};

QTEST_GUILESS_MAIN(TestSamples)
#include "testsamples.moc"
