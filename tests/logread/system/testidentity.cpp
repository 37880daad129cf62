/*
 * Checks how release, generic number, site IDs, dates, dongle and serial number are taken from the
 * switch's prints. There are two families of readers: one looks inside marked sections, the other,
 * with names ending in FromFile, searches a file that has no marks yet. They differ in results and
 * failure numbers, so they have separate tables. Most tests join several fields into one string,
 * so that a single column shows the whole outcome, with placeholders such as N/A included. Where a
 * reader depends on an earlier one, the test calls them in that order on the same site.
 */
#include "app/common/logcopy.h"
#include "app/logread/system/identity.h"
#include "app/logread/system/release.h"
#include "tests/support/failureof.h"
#include "tests/support/markedlog.h"

#include <QTest>

using namespace Qt::StringLiterals;

/// Release, IDs and dates of the switch.
class TestIdentity : public QObject {
    Q_OBJECT
private Q_SLOTS:
    void release_data();
    void release();
    void releaseOfUnmarkedFile_data();
    void releaseOfUnmarkedFile();
    void unreadableRelease_data();
    void unreadableRelease();
    void siteIds_data();
    void siteIds();
    void siteIdOfUnmarkedFile_data();
    void siteIdOfUnmarkedFile();
    void date_data();
    void date();
    void dongle_data();
    void dongle();
    void serialNumber_data();
    void serialNumber();
};

void TestIdentity::release_data()
{
    QTest::addColumn<QByteArray>("print");
    QTest::addColumn<QString>("found");
    // A one-digit issue is padded to two digits: release 25 and issue 5 give 25.05.
    QTest::newRow("plain") << "VERSION 2511\nRELEASE 25\nISSUE 5 +"_ba << u"25-11 25.05 25.05 common"_s;
    // Version 4121 has its own numbering: release 3 is stored as 26 so that it sorts after the
    // older ones, while the display text keeps 3.00.
    QTest::newRow("first server product") << "VERSION 4121\nRELEASE 3\nISSUE 00 +"_ba << u"41-21 26.00 3.00 common"_s;
    // The letter stands apart in the print but is joined to the issue.
    QTest::newRow("issue with a letter") << "VERSION 2511\nRELEASE 25\nISSUE 40 B +"_ba
                                         << u"25-11 25.40B 25.40B common"_s;
    QTest::newRow("long issue") << "VERSION 2511\nRELEASE 25\nISSUE 100 +"_ba << u"25-11 25.100 25.100 common"_s;
    // Issue 18.70 is special by its number alone, whereas 22.46 is special only if the ISR-59 code
    // follows, as the next two rows show.
    QTest::newRow("special issue") << "VERSION 2511\nRELEASE 18\nISSUE 70 +"_ba << u"25-11 18.70 18.70 special"_s;
    QTest::newRow("by its code") << "VERSION 2511\nRELEASE 22\nISSUE 46 + ISR-59"_ba << u"25-11 22.46 22.46 special"_s;
    QTest::newRow("without it") << "VERSION 2511\nRELEASE 22\nISSUE 46 +"_ba << u"25-11 22.46 22.46 common"_s;
    QTest::newRow("early issue") << "VERSION 2511\nRELEASE 30\nISSUE 10 +"_ba << u"25-11 30.10 30.10 common"_s;
}

void TestIdentity::release()
{
    QFETCH(QByteArray, print);
    const MarkedLog log({{"ISS", "REQ ISS\n" + print}});
    SiteIdentity site;
    // Has to run before the release is read, because the same release number means something else
    // under version 4121.
    ReadGenericNumber(log.path(), site);
    ReadSoftwareRelease(log.path(), site);
    QTEST(u"%1-%2 %3 %4 %5"_s.arg(site.glbSysGeneric, site.glbGenericSuffix, site.glbRelease, site.glbReleaseDisplay,
              site.glbSpecialIssue ? u"special"_s : u"common"_s),
        "found");
    // The two halves are stored after the same conversion as the whole, so 26 and 00 belong to
    // 26.00 and not to the displayed 3.00.
    QCOMPARE(site.glbReleaseMajor + u'.' + site.glbReleaseIssue, site.glbRelease);
}

void TestIdentity::releaseOfUnmarkedFile_data()
{
    QTest::addColumn<QByteArray>("print");
    QTest::addColumn<int>("kind");
    QTest::addColumn<QString>("found");
    const int full = LogKind::FullExtraction;
    QTest::newRow("plain") << "VERSION 2511\nRELEASE 25\nISSUE 40 +"_ba << full << u"25.40 25.40"_s;
    QTest::newRow("first server product") << "VERSION 4121\nRELEASE 4\nISSUE 50 +"_ba << full << u"27.50 4.50"_s;
    // Differs from the marked reader: issue 10 of release 30 is stored here as 30.00, and only the
    // display text keeps 30.10.
    QTest::newRow("early issue") << "VERSION 2511\nRELEASE 30\nISSUE 10 +"_ba << full << u"30.00 30.10"_s;
    // The issue line may hold the release too, and it may stand above the version; no RELEASE line
    // is needed then.
    QTest::newRow("release on the issue line") << "ISSUE 25.15 +\nVERSION 2511"_ba << full << u"25.15 25.15"_s;
    // A package list may lack the issue, which leaves the bare release without a point. Other
    // kinds of log fail in that case, as "release alone" in the next table shows.
    QTest::newRow("package list") << "VERSION 2511\nRELEASE 17"_ba << int(LogKind::PackageList) << u"17 17"_s;
}

void TestIdentity::releaseOfUnmarkedFile()
{
    QFETCH(QByteArray, print);
    QFETCH(int, kind);
    const MarkedLog log({{"", print}});
    SiteIdentity site;
    GetGenericFromFile(log.path(), site);
    GetReleaseFromFile(log.path(), kind, site);
    QTEST(u"%1 %2"_s.arg(site.glbRelease, site.glbReleaseDisplay), "found");
}

using Reader = void (*)(const QString &, SiteIdentity &);

void TestIdentity::unreadableRelease_data()
{
    QTest::addColumn<Reader>("read");
    QTest::addColumn<QByteArray>("print");
    QTest::addColumn<QString>("failure");
    // Binds the kind so that the three-parameter reader fits the common Reader type. A lambda
    // without captures converts to a plain function pointer.
    const Reader fromFile = [](const QString &file, SiteIdentity &site) { GetReleaseFromFile(file, 2, site); };
    const QString release = u"207 ERROR: S\\W Release format not recognized"_s;
    const QString generic = u"208 ERROR: Generic Number format not recognized"_s;

    // The text of these rows carries its own section mark, or none, so a missing section can be
    // tested as well.
    QTest::newRow("no release section") << Reader(ReadSoftwareRelease) << ""_ba
                                        << u"207 ***LOGEXTRACT##ISS*** not found - unable to get S\\W Release"_s;
    QTest::newRow("cut issue") << Reader(ReadSoftwareRelease) << "***LOGEXTRACT##ISS***\nRELEASE 25\nISSUE"_ba
                               << release;
    QTest::newRow("no issue") << Reader(ReadSoftwareRelease) << "***LOGEXTRACT##ISS***\nRELEASE 25"_ba << release;
    QTest::newRow("low generic") << Reader(ReadGenericNumber) << "***LOGEXTRACT##ISS***\nVERSION 0921"_ba << generic;
    QTest::newRow("cut generic") << Reader(ReadGenericNumber) << "***LOGEXTRACT##ISS***\nVERSION"_ba << generic;
    QTest::newRow("no version") << Reader(GetGenericFromFile) << "RELEASE 25"_ba << u"262 System VERSION not found"_s;
    QTest::newRow("short version") << Reader(GetGenericFromFile) << "VERSION 21"_ba
                                   << u"262 Generic Number not recognized"_s;
    // A number without a point is only an issue and cannot supply the release, unlike "ISSUE
    // 25.15" in the table above.
    QTest::newRow("issue alone") << fromFile << "ISSUE 25 +"_ba << u"258 S\\W Release not found"_s;
    QTest::newRow("release alone") << fromFile << "RELEASE 25"_ba << u"258 S\\W Issue not found"_s;
}

void TestIdentity::unreadableRelease()
{
    QFETCH(Reader, read);
    QFETCH(QByteArray, print);
    const FixtureFile log(print.replace('\n', "\r\n") + "\r\n");
    SiteIdentity site;
    QTEST(failureOf([&] { read(log.path(), site); }), "failure");
}

void TestIdentity::siteIds_data()
{
    QTest::addColumn<int>("size");
    QTest::addColumn<QByteArray>("print");
    QTest::addColumn<QString>("ids");
    QTest::addColumn<int>("warnings");
    QTest::newRow("small") << 1 << "SYS ID: 4711\nAUX ID: 12\nLOADED FROM DISK"_ba << u"4711 12 N/A"_s << 0;
    // The LOADED FROM line counts only if no better ID is printed. In the rows before and after
    // this one it says DISK and is ignored, whether it stands first or last.
    QTest::newRow("small, only loaded") << 1 << "LOADED FROM 4711\nS/W ID 12"_ba << u"4711 12 N/A"_s << 0;
    QTest::newRow("small, loaded first") << 1 << "LOADED FROM DISK\nSYS ID: 4711\nAUX ID: 12"_ba << u"4711 12 N/A"_s
                                         << 0;
    // The two numbers are joined with the CART ID in front, so 47 and 11 give 4711 against the
    // order of the lines.
    QTest::newRow("small, two lines") << 1 << "SYS ID: 11\nCART ID: 47\nAUX ID: 12"_ba << u"4711 12 N/A"_s << 0;
    // On a large system the first ID line wins and the 12 is dropped. The missing AUX ID causes no
    // warning here.
    QTest::newRow("large, first line") << 2 << "SITE ID: 4711\nSYS ID: 12\nSECURITY ID: 99"_ba << u"4711 N/A 99"_s << 0;
    // A hyphen makes both IDs unusable, and each of them adds its own warning.
    QTest::newRow("hyphens") << 1 << "SYS ID: 47-11\nAUX ID: 1-2"_ba << u"N/A N/A N/A"_s << 2;
    // One warning and not two, as a large system is not expected to have an AUX ID.
    QTest::newRow("nothing") << 2 << ""_ba << u"N/A N/A N/A"_s << 1;
}

void TestIdentity::siteIds()
{
    QFETCH(int, size);
    QFETCH(QByteArray, print);
    const MarkedLog log({{"TID", print}});
    SiteIdentity site;
    site.glbSysSize = size;
    site.glbSysGeneric = u"21"_s;
    QStringList warnings;
    ReadSiteId(log.path(), site, warnings);
    // Takes no list of warnings: a missing security ID just leaves N/A.
    ReadSecurityId(log.path(), site);
    ReadAuxId(log.path(), site, warnings);
    QTEST(u"%1 %2 %3"_s.arg(site.glbSiteId, site.glbAuxId, site.glbSecurityId), "ids");
    QTEST(int(warnings.size()), "warnings");
}

void TestIdentity::siteIdOfUnmarkedFile_data()
{
    QTest::addColumn<int>("size");
    QTest::addColumn<QByteArray>("print");
    QTest::addColumn<QString>("siteId");
    // "Site Location" starts like an ID line but must not be mistaken for one.
    QTest::newRow("small") << 1 << "Site Location: France\nSYS ID: 4711"_ba << u"4711"_s;
    QTest::newRow("small, cartridge") << 1 << "CART ID NO: 4711"_ba << u"4711"_s;
    QTest::newRow("small, only loaded") << 1 << "LOADED FROM D-1"_ba << u"D-1"_s;
    QTest::newRow("large") << 2 << "OPTF\nDISK/TAPE ID: 4711"_ba << u"4711"_s;
    // A hyphen is refused in a SYS ID, although the LOADED FROM value D-1 two rows above is
    // accepted with one.
    QTest::newRow("hyphen") << 1 << "SYS ID: AB12-3"_ba << u"261 Incorrect Site ID Format"_s;
    QTest::newRow("large, cut") << 2 << "SYS ID:\nLOADED FROM DISK"_ba << u"261 Incorrect Site ID Format"_s;
    QTest::newRow("small, none") << 1 << "OPTF"_ba << u"261 Site ID not found"_s;
    // With no ID at all a large system reports a wrong format, where a small one says that the ID
    // was not found.
    QTest::newRow("large, none") << 2 << "OPTF"_ba << u"261 Incorrect Site ID Format"_s;
}

void TestIdentity::siteIdOfUnmarkedFile()
{
    QFETCH(int, size);
    QFETCH(QByteArray, print);
    // No line end is added after the last line, so the ID has to be found in a line that the end
    // of the file closes.
    const FixtureFile log(print.replace('\n', "\r\n"));
    SiteIdentity site;
    site.glbSysSize = size;
    const QString failure = failureOf([&] { GetSiteIdFromFile(log.path(), site); });
    // The column holds either the ID or the failure text, whichever the row should produce.
    QTEST(failure.isEmpty() ? site.glbSiteId : failure, "siteId");
}

void TestIdentity::date_data()
{
    QTest::addColumn<QByteArray>("stamp");
    QTest::addColumn<QByteArray>("print");
    QTest::addColumn<QDateTime>("date");
    // The stamp ends in day, month, year and time without separators: 16042004102233 is 16 April
    // 2004, 10:22:33. Its day differs from that of the print, so the result shows which source was
    // used.
    const QByteArray stamp = "~~~~~~~~~Zarvello v8.0 Ref: 16042004102233";
    const QDateTime printed({2004, 4, 5}, {10, 22, 33});
    QTest::newRow("below the command") << stamp << ">LD 2\n.TTAD\nMON 05 04 2004 10 22 33\n.****"_ba << printed;
    QTest::newRow("behind it") << stamp << ">LD 2\n.TTAD 05 04 2004 10 22 33"_ba << printed;
    QTest::newRow("only the stamp") << stamp << "LD 2\nTTAD\nOVL010"_ba << QDateTime({2004, 4, 16}, {10, 22, 33});
    // The additional digit makes the stamp unreadable, which leaves no source for the date.
    QTest::newRow("neither") << stamp + '0' << "LD 2"_ba << QDateTime();
}

void TestIdentity::date()
{
    QFETCH(QByteArray, stamp);
    QFETCH(QByteArray, print);
    QFETCH(QDateTime, date);
    const MarkedLog log({{"ELNK", stamp}, {"DATE", print}});
    SiteIdentity site;
    QStringList warnings;
    // With no readable date the reader falls back on the current time and warns once. The exact
    // value cannot be known, so the test only asks that it is not earlier than this moment.
    const auto before = QDateTime::currentDateTime();
    ReadSystemDate(log.path(), site, warnings);
    if (date.isValid())
        QCOMPARE(site.glbExtractDate, date);
    else
        QVERIFY(site.glbExtractDate >= before);
    QCOMPARE(warnings.size(), date.isValid() ? 0 : 1);
}

void TestIdentity::dongle_data()
{
    QTest::addColumn<QString>("release");
    QTest::addColumn<bool>("elnkMissing");
    QTest::addColumn<QByteArray>("print");
    QTest::addColumn<QString>("found");
    const QString none = u"Not Available/Not Available/"_s;
    // An ID line with nothing behind the colon gives an empty ID, while a line that is absent
    // altogether gives "Not Available".
    QTest::newRow("complete") << u"25"_s << false
                              << "XY SDID - 1 : 12AB34CD\nXY SDID - 2 :\n"
                                 "Date and Time of Manufacture : 15/03/2004 - 10:22:33"_ba
                              << u"12AB34CD//2004-03-15T10:22:33"_s;
    // Day 35 makes the date invalid, and an invalid date prints as empty text, so nothing follows
    // the last slash.
    QTest::newRow("no such date") << u"25"_s << false << "Date and Time of Manufacture : 35/03/2004 - 10:22:33"_ba
                                  << none;
    QTest::newRow("overlay missing") << u"25"_s << false << "OVL014"_ba << none + u" on the System"_s;
    // The ID is in the print but is not read, since the capture is marked as lacking the ELNK
    // part. At release 22, in the next row, the same input causes no warning.
    QTest::newRow("older capture") << u"25"_s << true << "XY SDID - 1 : 12AB34CD"_ba << none + u" in the LOG file"_s;
    QTest::newRow("older release") << u"22"_s << true << "XY SDID - 1 : 12AB34CD"_ba << none;
}

void TestIdentity::dongle()
{
    QFETCH(QString, release);
    QFETCH(bool, elnkMissing);
    QFETCH(QByteArray, print);
    const MarkedLog log({{"DONGLES", print}});
    LoadedSite site;
    site.glbReleaseMajor = release;
    site.glbElnkMissing = elnkMissing;
    ReadDongleDetails(log.path(), {.PartCodePrefix = u"XY"_s}, site);
    const tDongle &dongle = site.glbDongle;
    // Keeps only what follows "not available" in the warnings, which tells the reasons apart.
    // Without such a warning the result is empty and adds nothing to the comparison.
    const QString warning = site.glbErrors.join(u' ').section(u"not available"_s, 1);
    QTEST(
        u"%1/%2/%3"_s.arg(dongle.sDongleId1, dongle.sDongleId2, dongle.dtManufactured.toString(Qt::ISODate)) + warning,
        "found");
}

void TestIdentity::serialNumber_data()
{
    QTest::addColumn<int>("size");
    QTest::addColumn<QString>("release");
    QTest::addColumn<QString>("expected");
    // From release 22 a small system takes the AUX ID, padded with zeros to six digits: 4711
    // becomes 004711. At 21.00, and on large systems, the site ID is used as it is.
    QTest::newRow("small") << int(Small) << u"22.00"_s << u"004711"_s;
    QTest::newRow("small, older release") << int(Small) << u"21.00"_s << u"12345678"_s;
    QTest::newRow("large") << int(Large) << u"25.00"_s << u"12345678"_s;
}

void TestIdentity::serialNumber()
{
    QFETCH(int, size);
    QFETCH(QString, release);
    SiteIdentity site;
    site.glbSysSize = size;
    site.glbRelease = release;
    site.glbAuxId = u"4711"_s;
    site.glbSiteId = u"12345678"_s;
    PadCodeForRelease(site);
    QTEST(site.glbSerialNo, "expected");
}

QTEST_GUILESS_MAIN(TestIdentity)
#include "testidentity.moc"
