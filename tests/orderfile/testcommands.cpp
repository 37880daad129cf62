/*
 * Runs the commands that save the order file, save a report and print one, with their dialogs
 * answered by the test. Desk turns each command into an outcome or an error text and owns the
 * folder to save into. WillingUser agrees to whatever it is asked, while Answers scripts the
 * questions one by one where their order or wording matters. The order is read back by unsealed,
 * which shares no code with the sealing, so that a mistake there cannot cancel itself out. Two
 * tests put an earlier file at the chosen place and expect it unchanged after each failure.
 */
#include "app/common/referencedata.h"
#include "app/orderfile/generateupload.h"
#include "app/reports/output/reportcommands.h"
#include "app/reports/reportfile.h"
#include "CHOICEDESK/clsoptionalchoices.h"
#include "platform/settings/settings.h"
#include "tests/orderfile/outputsample.h"
#include "tests/support/answers.h"
#include "tests/support/failureof.h"
#include "tests/support/fulldisk.h"

#include <QPrinterInfo>
#include <QTest>

using namespace Qt::StringLiterals;

namespace {

/// A sample with a folder to save into.
struct Desk : OutputSample {
    using OutputSample::OutputSample;

    // Lets the error through, so that a test can look at its fields; orderOutcome reduces it to a
    // number.
    void order() { save_QuorvaneReport(program, repackaging.choices, *this); }
    int orderOutcome()
    {
        return outcomeOf([this] { order(); });
    }
    int save(Report report)
    {
        return outcomeOf([=, this] { save_Report(report, source, *this); });
    }
    QString print(Report report)
    {
        return failureOf([=, this] { print_report(report, source, *this); });
    }

    // Hidden files are listed too, so that a temporary file left by a failed save shows up in a
    // comparison.
    QStringList files() const { return QDir(folder.path()).entryList(QDir::Files | QDir::Hidden); }

    QTemporaryDir folder;
    // Made from folder, which therefore has to be declared before it.
    QString file = folder.filePath(u"chosen"_s);
};

/// Agrees to everything, and saves into one folder.
struct WillingUser : Dialogs {
    // Answers the program's dialogs for as long as the object lives. The destructor takes the
    // pointer back, so that it does not outlast the object.
    explicit WillingUser(const QString &place)
        : m_place(place)
    {
        setDialogs(this);
    }
    ~WillingUser() override { setDialogs(nullptr); }

    Answer ask(const Box &box) override { return box.buttons == Buttons::YesNo ? Answer::Yes : Answer::Ok; }
    QString folder(const FileChoice &choice) override
    {
        proposed = choice;
        return m_place;
    }
    // Goes through folder(), so that the proposed title and folder are recorded for this dialog as
    // well.
    QString saveFile(const FileChoice &choice) override { return folder(choice) + u'/' + choice.name; }

    FileChoice proposed;

private:
    QString m_place;
};

/// Reads an order as the order desk does, with nothing of the program's: its text without the line of the sum, or
/// nothing when the file has not the form or the sum is wrong. The euro sign stands for the code page's upper signs.
QString unsealed(const QString &path)
{
    constexpr int Key = 157;
    QFile file(path);
    const QByteArray bytes = file.open(QIODevice::ReadOnly) ? file.readAll() : QByteArray();
    // The file has to start with the byte order mark of little-endian UTF-16, end with a line end
    // in two-byte units and have an even length.
    if (!bytes.startsWith("\xFF\xFE") || !bytes.endsWith("\r\0\n\0"_ba) || bytes.size() % 2 != 0)
        return {};
    QString text;
    // Starts behind the mark and stops before the closing line end, whose four bytes are not
    // sealed. The key applies to the low byte of each unit and the high byte is taken as it is: a
    // low byte of 216 gives 216 ^ 157 = 69, the letter E.
    for (qsizetype at = 2; at < bytes.size() - 4; at += 2)
        text += QChar((quint8(bytes[at]) ^ Key) + 256 * quint8(bytes[at + 1]));

    // The search starts before the line end of the sum and finds the one in front of it, which
    // stays with the order. For "A\r\n88\r\n" the order is "A\r\n", and its sum is 65 + 13 + 10 =
    // 88.
    const QString order = text.left(text.lastIndexOf(u"\r\n", -3) + 2);
    qint64 sum = 0;
    for (const QChar character : order)
        sum += character == u'€' ? 0x80 : character.unicode();
    return text == order + QString::number(sum) + u"\r\n"_s ? order : QString();
}

}

class TestCommands : public QObject {
    Q_OBJECT

private Q_SLOTS:
    void orderIsSealedForTheOrderDesk()
    {
        Desk desk(u"large-older"_s);
        // The name has a letter beyond ASCII, the signs that RTF reserves, and Ж, which the
        // Western code page lacks and which therefore arrives in the order as a question mark.
        desk.program.settings.glbUser.sName = u"Zoë {€} \\ Ж"_s;
        desk.program.settings.glbDefaultPaths[DefaultPath::OrderFiles] = u"/orders"_s;
        const WillingUser user(desk.folder.path());
        desk.order();

        QCOMPARE(user.proposed.folder, u"/orders"_s);
        QCOMPARE(desk.files(), {u"large-older"_s});
        const QString path = desk.folder.filePath(u"large-older"_s);
        const QString order = unsealed(path);
        QVERIFY(order.startsWith(u"Zarvello Version\t"));
        QVERIFY(order.contains(u"\r\nUserName\tZoë {€} \\ ?\r\n"));
        QVERIFY(order.endsWith(u"\r\nEND OF EVENTSLOG:\t \r\n"));
        QCOMPARE(desk.site.glbOrderFilePath, path);
        QVERIFY(desk.shownText(Report::Summary).contains(path));
        // The empty text at the end clears the message once the order is done.
        QCOMPARE(desk.statuses, QStringList({u"Building ZVI file..."_s, {}}));
    }

    /// A slip in a licence rule does not pass for a quantity.
    void noOrderWithAnUnknownName()
    {
        Desk desk(u"large-older"_s);
        const QString copy = workFile(u"scripts.mdb"_s);
        writeWholeFile(copy, readWholeFile(std::exchange(desk.program.paths.glbScriptsDbPath, copy)));
        // The wrong rule goes into the copy, so the database that the program came with stays as
        // it was.
        referenceDatabase(copy).execute(
            u"UPDATE ISM_OUTPUT SET ZVIOutput_ref = 'CALC' WHERE ISM = 'DIGITAL TELEPHONES'"_s);
        const WillingUser user(desk.folder.path());
        QVERIFY(desk.orderOutcome() != 0);
        QCOMPARE(desk.files(), QStringList());
    }

    void americanOrderHasAFixedName()
    {
        Desk desk(u"large-older"_s);
        desk.program.load.glbLoadRegion = u"NA"_s;
        desk.site.glbSerialNo = u"ab1234"_s;
        desk.site.glbExtractDate = QDateTime({2024, 3, 5}, {0, 0});
        // The folder already ends with a slash, which must not be doubled in the path that the
        // site keeps.
        const WillingUser user(desk.folder.path() + u'/');
        // The minute may change while the order is written, so the name may carry the time before
        // the call or the time after it. At 14:30 it is AB1234_05032024_1430.ZVI, with the day
        // before the month.
        const QTime before = QTime::currentTime();
        desk.order();

        const auto nameAt = [](QTime time) { return u"AB1234_05032024_%1.ZVI"_s.arg(time.toString(u"HHmm")); };
        const QString name = desk.files().value(0);
        QVERIFY2(name == nameAt(before) || name == nameAt(QTime::currentTime()), qPrintable(name));
        QCOMPARE(user.proposed.title, u"Select a location to save "_s + name);
        QCOMPARE(desk.site.glbOrderFilePath, desk.folder.filePath(name));
        // The serial number is in capitals in the file name but stays as typed inside the order.
        QVERIFY(unsealed(desk.site.glbOrderFilePath).contains(u"\nSerial No\tab1234\r"));
    }

    void contactDetailsAreCorrectedAsAWhole()
    {
        Desk desk(u"small-later"_s);
        desk.program.load.glbOperationDescription = u"Expansion"_s;
        const clsUser &user = desk.program.settings.glbUser;
        Answers answers;
        // Scripts one round of corrections. The question quotes Test User in both rounds, so the
        // second also shows that the first, failed one changed nothing.
        const auto correct = [&](const QStringList &addresses) {
            answers.expect(u"Please confirm that  your contact details are correct.\r\rUser: Test User\r"
                           "Company: Example Telecom\rEmail: test.user@example.com"_s,
                Answer::No);
            answers.expect(u"your Name"_s, u"Ann"_s);
            answers.expect(u"Company"_s, u"Firm"_s);
            for (const QString &address : addresses)
                answers.expect(u"Email"_s, address);
        };
        // After six bad addresses the command gives up, and the name and company typed before them
        // are dropped too: the details are taken over together or not at all.
        correct(QStringList(6, u"nobody"_s));
        answers.expect(u"Zarvello requires you enter a valid email address"_s);
        QCOMPARE(desk.orderOutcome(), Outcome::InvalidEmail);
        QCOMPARE(user.sName, u"Test User"_s);

        correct({u"ann@example.org"_s});
        // Choosing no file comes after the correction and does not undo it. The new details are
        // already in the settings and the summary, while no order path is set.
        answers.expect(u"Select a location"_s, QString());
        QCOMPARE(desk.orderOutcome(), Outcome::NoFileChosen);
        QCOMPARE(user.sName, u"Ann"_s);
        QVERIFY(desk.shownText(Report::Summary).contains(u"ann@example.org"));
        QCOMPARE(desk.site.glbOrderFilePath, QString());
    }

    void eachCommandHasItsOrderOfChecks()
    {
        Desk desk(u"small-later"_s);
        clsOptionalChoices features;
        desk.features = &features;
        desk.lost = u"200"_s;
        desk.site.glbSiteId.clear();
        Answers answers;
        // Several things are wrong at once here, and the empty box has to be reported first,
        // before any question.
        desk.hasEmptyBox = true;
        QCOMPARE(desk.print(Report::Summary), u"2001 "_s);
        QCOMPARE(desk.save(Report::Summary), Outcome::WiredForMissing);
        QCOMPARE(desk.orderOutcome(), Outcome::WiredForMissing);
        desk.hasEmptyBox = false;

        // The site id is empty, so each of the following commands asks for the serial number
        // again. Printing goes from there to the optional features, with no question about limits.
        answers.expect(u"Serial Number"_s, u"12345678"_s);
        answers.expect(u"optional s\\w"_s);
        QCOMPARE(desk.print(Report::Summary), u"2014 "_s);

        answers.expect(u"Serial Number"_s, u"12345678"_s);
        // Saving a report looks at the limits right after the identity.
        answers.expect(u"License limit"_s, Answer::Cancel);
        QCOMPARE(desk.save(Report::Detailed), Outcome::LimitsRefused);

        answers.expect(u"Serial Number"_s, u"12345678"_s);
        answers.expect(u"License limit"_s);
        // The order has the longest way: limits, lost features and contact details, and the
        // optional features last.
        answers.expect(u"Lost Features"_s);
        answers.expect(u"contact details"_s, Answer::Yes);
        answers.expect(u"optional s\\w"_s);
        QCOMPARE(desk.orderOutcome(), Outcome::FeaturesNotChosen);

        // Taken back so that saving a report would ask about the lost features if it checked them.
        // The limits raise no question, because the reductions agreed to for the order are still
        // in force.
        desk.mb_LostFeaturesConfirmed = false;
        answers.expect(u"Serial Number"_s, u"12345678"_s);
        answers.expect(u"optional s\\w"_s);
        QCOMPARE(desk.save(Report::Summary), Outcome::FeaturesNotChosen);
        features.closeWindow();
    }

    void earlierOrderOutlivesEveryFailure()
    {
        Desk desk(u"large-older"_s);
        writeWholeFile(desk.file, "earlier");
        Answers answers;
        const auto outcome = [&](Answer toReplacing) {
            answers.expect(u"KQ Report"_s, desk.file);
            answers.expect(desk.file + u" already exists.\rDo you want to replace it?"_s, toReplacing);
            return desk.orderOutcome();
        };
        QCOMPARE(outcome(Answer::No), Outcome::NotReplaced);

        // The plain text has some 20,000 bytes, the sealed file twice as many.
        for (const auto &[room, expected] : {std::pair(10'000, Outcome::NotWritten), {30'000, Outcome::OrderFailed}}) {
            // With 10,000 bytes the plain text does not fit, which gives NotWritten. With 30,000
            // it does, but the sealed file of about 40,000 does not, which gives OrderFailed.
            const FullDisk disk(room);
            QCOMPARE(outcome(Answer::Yes), expected);
        }

        Settings(u"Zarvello"_s).setText(u"Keys"_s, u"OrderFileKey"_s, u"0"_s);
        QCOMPARE(outcome(Answer::Yes), Outcome::OrderFailed);

        // A licence without a rule stops the writing of the plain text. The outcome differs from
        // the one just above although the key is unchanged, so this failure comes before the
        // sealing.
        desk.site.glbISMs[Licence::Ast]->sName = u"WITHOUT RULES"_s;
        QCOMPARE(outcome(Answer::Yes), Outcome::NotWritten);

        // After all these failures the folder holds the earlier file alone, the status text is
        // cleared and the wait cursor is gone.
        QCOMPARE(desk.files(), {u"chosen"_s});
        QCOMPARE(readWholeFile(desk.file), "earlier"_ba);
        QCOMPARE(desk.site.glbOrderFilePath, QString());
        QCOMPARE(desk.statuses.last(), QString());
        QVERIFY(!QGuiApplication::overrideCursor());
    }

    void failureNamesRoutineAndFile()
    {
        Desk desk(u"large-older"_s);
        const auto failureIn = [&](const QString &folder) {
            // Lives inside the lambda, so each call has its own place to save into.
            const WillingUser user(folder);
            try {
                desk.order();
            } catch (const OrderFileError &failure) {
                return QStringList{failure.source, failure.path, failure.description};
            }
            return QStringList();
        };
        // Nothing has been written under this name yet, so the place to save into does not exist.
        QCOMPARE(failureIn(desk.file).value(2).left(4), u"70: "_s);

        const QString order = desk.folder.filePath(u"large-older"_s);
        // One size fails in the plain text and the other in the sealed file, and the message has
        // to name the order file in both cases, not a file used on the way.
        for (const int room : {10'000, 30'000}) {
            const WillingUser user(desk.folder.path());
            const FullDisk disk(room);
            QVERIFY(failureOf([&] { desk.order(); }).endsWith(u" 61: %1: File too large"_s.arg(order)));
        }

        desk.site.glbSysType = u"unknown"_s;
        // The description keeps the number, the routine and the text of the inner error, while the
        // source names the routine that was writing the order.
        QCOMPARE(failureIn(desk.folder.path()),
            QStringList({u"createQuorvaneReport"_s, order,
                u"-2147219497: Error in build_ZVI_HEADER\r\rThe reference data does not fit this system.\r\r"
                "Table SYSTEM_DEF has no name for the order system for unknown\rSite: France"_s}));
        QCOMPARE(desk.files(), QStringList());
    }

    void savedReportIsFreshAndShown()
    {
        Desk desk(u"large-older"_s);
        // Changed after the sample wrote its reports, so the new address can appear only if saving
        // writes the summary again.
        desk.program.settings.glbUser.sEmailAddress = u"new@example.org"_s;
        // The third path is proposed for the summary and the fourth for the detailed report.
        desk.program.settings.glbDefaultPaths = {{{}, {}, u"/summaries"_s, u"/details"_s}};
        const WillingUser user(desk.folder.path());

        QCOMPARE(desk.save(Report::Summary), 0);
        QCOMPARE(user.proposed.title, desk.program.load.glbOperationDescription + u" Report"_s);
        QCOMPARE(user.proposed.folder, u"/summaries"_s);
        QCOMPARE(readWholeFile(desk.site.glbReportFilePath), readWholeFile(workingFile(Report::Summary)));
        QVERIFY(desk.shownText(Report::Summary).contains(u"new@example.org"));

        QCOMPARE(desk.save(Report::Detailed), 0);
        QCOMPARE(user.proposed.folder, u"/details"_s);
        QVERIFY(readWholeFile(desk.site.glbReportFilePath).contains("Detailed Report"));
        QCOMPARE(desk.files(), QStringList({u"repdet_large-older"_s, u"repsum_large-older"_s}));
    }

    void earlierReportOutlivesEveryFailure()
    {
        Desk desk(u"large-older"_s);
        writeWholeFile(desk.file, "earlier");
        Answers answers;
        answers.expect(u"Details Report"_s, desk.file);
        answers.expect(u"already exists"_s, Answer::No);
        QCOMPARE(desk.save(Report::Detailed), Outcome::NotReplaced);

        answers.expect(u"Details Report"_s, QString());
        // Neither a refused replacement nor a cancelled dialog may set the path of the report.
        QCOMPARE(desk.save(Report::Detailed), Outcome::NoFileChosen);
        QCOMPARE(desk.site.glbReportFilePath, QString());

        answers.expect(u"Details Report"_s, desk.file);
        answers.expect(u"already exists"_s, Answer::Yes);
        answers.expect(u"An error has occured"_s);
        // Too little room for the report, so the failure comes after the user has agreed to the
        // replacing, when the earlier content is most at risk.
        const FullDisk disk(4000);
        QCOMPARE(desk.save(Report::Detailed), Outcome::NotWritten);
        QCOMPARE(desk.files(), {u"chosen"_s});
        QCOMPARE(readWholeFile(desk.file), "earlier"_ba);
    }

    void workingFileThatCannotBeReplacedFailsTheSaving()
    {
        Desk desk(u"small-older"_s);
        const WillingUser user(desk.folder.path());
        // A folder under the name of the working file keeps the report from being written there.
        QVERIFY(QFile::remove(workingFile(Report::Detailed)) && QDir().mkdir(workingFile(Report::Detailed)));
        QCOMPARE(desk.save(Report::Detailed), Outcome::SavingFailed);
    }

    void printing()
    {
        Desk desk(u"large-older"_s);
        {
            Answers answers;
            answers.expect(u"Print"_s, Answer::Cancel);
            QCOMPARE(desk.print(Report::Detailed), u"2012 "_s);

            // The folder "missing" is not made, so printing cannot start, and the wait cursor has
            // to be taken back all the same.
            answers.expect(u"Print"_s, desk.folder.filePath(u"missing/report.pdf"_s));
            QCOMPARE(desk.print(Report::Detailed), u"2008 482: Printer error"_s);
            QVERIFY(!QGuiApplication::overrideCursor());

            // Prints into a PDF file and counts its page entries. A failed print counts as 0,
            // which the comparison below does not accept.
            const auto pages = [&](Report report) {
                answers.expect(u"Print"_s, desk.file);
                return desk.print(report).isEmpty() ? readWholeFile(desk.file).count("/Type /Page\n") : 0;
            };
            const auto summaryPages = pages(Report::Summary);
            QVERIFY(summaryPages > 0 && pages(Report::Detailed) > summaryPages);
        }
        // Whether a printer is installed depends on the machine, so this case is tested just where
        // there is none.
        if (QPrinterInfo::availablePrinterNames().isEmpty())
            QCOMPARE(desk.print(Report::Summary), u"2010 482: No printer is installed"_s);
    }
};

QTEST_MAIN(TestCommands)
#include "testcommands.moc"
