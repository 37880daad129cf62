/*
 * Tests the checks that come before output: identity, licence limits, optional features and lost
 * features. Each test runs a check on a sample, scripts the expected message boxes through Answers
 * and compares the outcome, where 0 means that the check passed. The tests of limits use
 * LimitedSample, which changes a copy of the scripts database, and several of them read the
 * resulting quantities back from the lines of build_ZVI_HEADER. Checks are often run twice in a
 * row, because what the user has confirmed is kept in the sample and must not be asked again.
 */
#include "app/common/outcome.h"
#include "app/orderfile/sections.h"
#include "app/reports/output/outputchecks.h"
#include "CHOICEDESK/clsoptionalchoices.h"
#include "platform/database/database.h"
#include "platform/settings/settings.h"
#include "tests/orderfile/outputsample.h"
#include "tests/support/answers.h"

#include <QTest>

using namespace Qt::StringLiterals;

namespace {

/// The small QN 6000 of a Canadian site, with a limit that nothing reaches for every licence.
struct LimitedSample : OutputSample {
    LimitedSample()
        : OutputSample(u"small-later"_s)
    {
        const QString copy = workFile(u"scripts.mdb"_s);
        // std::exchange points the program at the copy and hands back the old path, so the
        // original is read once and the later updates go to the copy.
        writeWholeFile(copy, readWholeFile(std::exchange(program.paths.glbScriptsDbPath, copy)));
        scripts().runScript(u"UPDATE ISM_DEFAULT SET MAX_LIMIT = '9999'"_s);
    }

    // Opens whatever the path names at the time of the call, so the constructor has to swap the
    // path before its first use.
    Database scripts() const { return Database(program.paths.glbScriptsDbPath, secret(u"DatabasePassword"_s)); }

    void limit(const QString &licence, int quantity) const
    {
        scripts().execute(u"UPDATE ISM_DEFAULT SET MAX_LIMIT = ? WHERE ISM_NAME = ?"_s, {quantity, licence});
    }

    int check()
    {
        return outcomeOf([this] { checkLicenceLimits(source, *this); });
    }
};

}

class TestChecks : public QObject {
    Q_OBJECT

private Q_SLOTS:
    void siteIdIsConfirmedOnce()
    {
        OutputSample sample(u"large-older"_s);
        const auto check = [&] { return outcomeOf([&] { checkIdentity(sample.source, sample); }); };
        Answers answers;
        // The identity of the capture passes as it stands, with no answer scripted.
        QCOMPARE(check(), 0);

        sample.site.glbSiteId = u"N/A"_s;
        // An answer of blanks counts as none: the check ends with NoIdentity and the old id stays.
        answers.expect(u"The current Site_ID is invalid or not unique.\rPlease, modify or confirm it :"_s, u"  "_s);
        QCOMPARE(check(), Outcome::NoIdentity);
        QCOMPARE(sample.site.glbSiteId, u"N/A"_s);

        // The second call has no answer scripted, so the confirmed id must pass unasked. The brace
        // is a control character in RTF and has to come through into the loaded summary as plain
        // text.
        answers.expect(u"Site_ID"_s, u"x{y"_s);
        QCOMPARE(check(), 0);
        QCOMPARE(check(), 0);
        QCOMPARE(sample.site.glbSiteId, u"x{y"_s);
        QVERIFY(sample.shownText(Report::Summary).contains(u"x{y"));
    }

    void serialNumberIsTestedEveryTime()
    {
        OutputSample sample(u"large-older"_s);
        sample.program.load.glbLoadRegion = u"CALA"_s;
        const auto check = [&] { return outcomeOf([&] { checkIdentity(sample.source, sample); }); };
        const QString digitsOnly = u"confirm it :\r\r(You must enter numeric and alphanumeric digits only)"_s;
        Answers answers;

        // The hyphen makes AB-123 fail, and the dots and the slash do the same for the first
        // answer, so the question comes again until ab1 is given.
        sample.site.glbSerialNo = u"AB-123"_s;
        answers.expect(digitsOnly, u"../abc"_s);
        answers.expect(digitsOnly, u"ab1"_s);
        QCOMPARE(check(), 0);
        QCOMPARE(sample.site.glbSerialNo, u"ab1"_s);

        // Too short, and confirmed all the same.
        answers.expect(u"The current Serial Number is invalid or non-unique.\rPlease"_s, u"é23456"_s);
        // The é is not among the accepted letters, so é23456 leads to a second question. The empty
        // answer to that one gives up.
        answers.expect(digitsOnly, QString());
        QCOMPARE(check(), Outcome::NoIdentity);
        // Giving up on the serial number must not leave the identity marked as confirmed.
        QVERIFY(!sample.mb_SiteIdConfirmed);

        sample.site.glbSerialNo = u"AB1234"_s;
        QCOMPARE(check(), 0);
        // With the site id empty, the serial number is asked for although AB1234 has just passed
        // without a question.
        sample.site.glbSiteId.clear();
        answers.expect(u"Serial Number"_s, u"AB1234"_s);
        QCOMPARE(check(), 0);
    }

    // Qt Test runs this first and then the test once for each row. A row pairs the name that the
    // user sees with the second name under which the same licence goes into the order.
    void licenceIsReducedUnderBothNames_data()
    {
        QTest::addColumn<QString>("shown");
        QTest::addColumn<QString>("twin");
        QTest::newRow("DECT") << u"DECT USERS"_s << u"WIRELESS TELEPHONES"_s;
        QTest::newRow("visitors") << u"DECT VISITOR USER"_s << u"WIRELESS VISITORS"_s;
        QTest::newRow("IP") << u"IP USERS"_s << u"INTERNET TELEPHONES"_s;
        QTest::newRow("H.323") << u"H.323 ACCESS PORTS"_s << u"IP PEER H.323 TRUNKS"_s;
    }

    void licenceIsReducedUnderBothNames()
    {
        QFETCH(QString, shown);
        QFETCH(QString, twin);
        LimitedSample sample;
        sample.limit(shown, 47);
        sample.limit(twin, 47);
        // The rules that come with the program show the visitors as a second line of their users.
        sample.site.glbISMs[Licence::DectVisitorUser]->bVisibleInSummary = true;
        Answers answers;
        answers.expect(u"\r\r - %1 is reduced to License limit = 47 (was equal to 50)"_s.arg(shown));
        QCOMPARE(sample.check(), 0);
        // The question names the licence once, under the shown name, although the header below
        // carries 47 for both names.
        QVERIFY(!answers.shown.value(0).text.contains(twin));

        const QStringList header = linesOf(build_ZVI_HEADER, sample.source);
        QVERIFY(header.contains(shown + u"\t47"_s));
        QVERIFY(header.contains(twin + u"\t47"_s));
    }

    void reductionsAreLoggedUnderOneQuestion()
    {
        LimitedSample sample;
        const QStringList ofLoad = sample.site.glbQuestionLog;
        sample.limit(u"RAN CON"_s, 41);
        sample.limit(u"MUS CON"_s, 42);
        Answers answers;
        // Both reductions stand in one question, and refusing it has to leave nothing behind: the
        // log is as it was after loading and RAN CON has no overwriting quantity.
        answers.expect(u"limit = 41 (was equal to 50)\r - MUS CON is reduced"_s, Answer::Cancel);
        QCOMPARE(sample.check(), Outcome::LimitsRefused);
        QCOMPARE(sample.site.glbQuestionLog, ofLoad);
        QCOMPARE(sample.site.glbISMs[Licence::RanCon]->sOverWrite, QString());

        answers.expect(u"RAN CON"_s);
        // Once agreed to, 41 and 42 are in force, so the second check finds nothing above its
        // limit and has nothing to ask.
        QCOMPARE(sample.check(), 0);
        QCOMPARE(sample.check(), 0);
        QVERIFY(sample.shownText(Report::Summary).contains(u"=> RAN CON is reduced"));

        sample.limit(u"MUS CON"_s, 40);
        answers.expect(u"MUS CON"_s);
        QCOMPARE(sample.check(), 0);
        // The heading is added once for both rounds. MUS CON keeps one line, for its latest step
        // from 42 to 40, in place of the earlier one from 50 to 42.
        const QStringList added = {u"Reduce License value to License limit ?"_s,
            u"=> RAN CON is reduced to License limit = 41 (was equal to 50)"_s,
            u"=> MUS CON is reduced to License limit = 40 (was equal to 42)"_s};
        QCOMPARE(sample.site.glbQuestionLog, ofLoad + added);
    }

    /// 43 digital telephones, and 10 wired for.
    void totalFollowsItsReducedLicence()
    {
        LimitedSample sample;
        const auto ordered = [&] {
            return linesOf(build_ZVI_HEADER, sample.source).filter(u"DIGITAL TELEPHONES"_s).join(u'|');
        };
        sample.limit(u"DIGITAL TELEPHONES"_s, 30);
        sample.limit(u"DIGITAL TELEPHONES TOTAL"_s, 50);
        Answers answers;
        // The refused first pass must leave 43 and 43 + 10 = 53 for the second to find. The total
        // of 53 is above its limit of 50, yet the question must not name it, because the reduced
        // licence brings it down to 30 + 10 = 40.
        for (const Answer answer : {Answer::Cancel, Answer::Ok}) {
            QCOMPARE(ordered(), u"DIGITAL TELEPHONES\t43|DIGITAL TELEPHONES TOTAL\t53"_s);
            answers.expect(u"\r\r - DIGITAL TELEPHONES is reduced to License limit = 30 (was equal to 43)"_s, answer);
            QCOMPARE(sample.check(), answer == Answer::Ok ? 0 : Outcome::LimitsRefused);
            QVERIFY(!answers.shown.last().text.contains(u"TOTAL"));
        }
        QCOMPARE(ordered(), u"DIGITAL TELEPHONES\t30|DIGITAL TELEPHONES TOTAL\t40"_s);

        // Now the total itself is too high, 40 against 35, and is reduced on its own while the
        // licence stays at 30.
        sample.limit(u"DIGITAL TELEPHONES TOTAL"_s, 35);
        answers.expect(u"\r\r - DIGITAL TELEPHONES TOTAL is reduced to License limit = 35 (was equal to 40)"_s);
        QCOMPARE(sample.check(), 0);
        QCOMPARE(ordered(), u"DIGITAL TELEPHONES\t30|DIGITAL TELEPHONES TOTAL\t35"_s);

        // With 4 wired for, the total is 30 + 4 = 34. That is within 35, so its reduction is
        // withdrawn, while the one of the licence is still needed.
        sample.repackaging.choices.plDigitalAllocatedTotal = u"4"_s;
        withdrawNeedlessReductions(sample.source);
        QCOMPARE(ordered(), u"DIGITAL TELEPHONES\t30|DIGITAL TELEPHONES TOTAL\t34"_s);
    }

    void reductionNeverRaisesAQuantity()
    {
        LimitedSample sample;
        const QStringList ofLoad = sample.site.glbQuestionLog;
        // Sets the wired-for agents, withdraws what is no longer needed and reads the number
        // behind the tab. The tab in the filter keeps out names that go on after these words.
        const auto agentsWith = [&](const QString &wiredFor) {
            sample.repackaging.choices.txtAcdAgentAllocated = wiredFor;
            withdrawNeedlessReductions(sample.source);
            return linesOf(build_ZVI_HEADER, sample.source)
                .filter(u"ACD AGENTS\t"_s)
                .value(0)
                .section(u'\t', 1)
                .toInt();
        };
        const int inUse = agentsWith(u"0"_s);
        QCOMPARE(agentsWith(u"9"_s), inUse + 9);
        // Nine are wired for at this point, so the quantity of inUse + 9 is reduced by five.
        sample.limit(u"ACD AGENTS"_s, inUse + 4);
        Answers answers;
        answers.expect(u"ACD AGENTS is reduced"_s);
        QCOMPARE(sample.check(), 0);

        // inUse + 5 is still above the limit, so the reduced quantity holds and the log keeps its
        // heading and one line.
        QCOMPARE(agentsWith(u"5"_s), inUse + 4);
        QCOMPARE(sample.site.glbQuestionLog.size(), ofLoad.size() + 2);
        // inUse + 1 is below the limit. The reduction goes, as it would raise the quantity, and
        // the heading leaves the log with the last line under it.
        QCOMPARE(agentsWith(u"1"_s), inUse + 1);
        QCOMPARE(sample.site.glbQuestionLog, ofLoad);
    }

    void limitsHoldForAmericanUpgradesOnly()
    {
        LimitedSample sample;
        // Without rows a lookup ends in an error, so an outcome of 0 further down shows that the
        // limits were not looked up.
        sample.scripts().runScript(u"DELETE FROM ISM_DEFAULT"_s);
        Answers answers;
        answers.expect(u"Table ISM_DEFAULT has no row with"_s);
        QCOMPARE(sample.check(), Outcome::LimitsRefused);

        sample.program.load.glbLoadRegion = u"EUROPE"_s;
        QCOMPARE(sample.check(), 0);
        // Back to an American region, so that it is the operation that makes the difference this
        // time.
        sample.program.load.glbLoadRegion = u"CALA"_s;
        sample.program.load.glbOperationDescription = u"Expansion"_s;
        QCOMPARE(sample.check(), 0);
    }

    void optionalFeaturesMustBeChosenAndClosed()
    {
        OutputSample sample(u"small-older"_s);
        clsOptionalChoices features;
        sample.features = &features;
        const auto check = [&] { return outcomeOf([&] { checkOptionalFeatures(sample); }); };
        Answers answers;
        answers.expect(u"You must select the optional s\\w feature first"_s);
        QCOMPARE(check(), Outcome::FeaturesNotChosen);
        const QWidget *window = features.UserInterfacehWnd();
        QVERIFY(window);

        // Completed choices do not pass while the window is open, and the second refusal has to
        // keep the same window instead of making another.
        features.bCompleted = true;
        answers.expect(u"You must select"_s);
        QCOMPARE(check(), Outcome::FeaturesNotChosen);
        QCOMPARE(features.UserInterfacehWnd(), window);

        features.closeWindow();
        QCOMPARE(check(), 0);
    }

    void lostFeaturesAreAcceptedOnce()
    {
        OutputSample sample(u"small-older"_s);
        const auto check = [&] { return outcomeOf([&] { checkLostFeatures(sample); }); };
        Answers answers;
        // A blank counts as no lost features, so nothing is asked.
        sample.lost = u" "_s;
        QCOMPARE(check(), 0);

        sample.lost = u"200 - 201"_s;
        answers.expect(u"will not require the 'Lost Features'\r\rWhen features"_s, Answer::Cancel);
        QCOMPARE(check(), Outcome::LostFeaturesRefused);
        // A refusal is not remembered and the question comes again. The acceptance is, so the last
        // check passes with no answer scripted.
        answers.expect(u"'Lost Features'"_s);
        QCOMPARE(check(), 0);
        QCOMPARE(check(), 0);
    }
};

// The macro supplies main(), which runs the private slots as tests. The moc file is included below
// because the class is declared in a source file.
QTEST_MAIN(TestChecks)
#include "testchecks.moc"
