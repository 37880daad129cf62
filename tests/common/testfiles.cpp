#include "app/common/files.h"
#include "platform/files/files.h"

#include <QDir>
#include <QFileInfo>
#include <QTemporaryDir>
#include <QTest>

using namespace Qt::StringLiterals;

class TestFiles : public QObject {
    Q_OBJECT

private Q_SLOTS:
    void pathParts_data();
    void pathParts();
    void temporaryFiles();
    void shortenedFolder();
    void otherPrograms();
};

void TestFiles::pathParts_data()
{
    QTest::addColumn<QString>("path");
    QTest::addColumn<QString>("folder");
    QTest::addColumn<QString>("name");
    QTest::addColumn<QString>("baseName");
    QTest::newRow("two points") << u"C:/a/x.y.log"_s << u"C:/a/"_s << u"x.y.log"_s << u"x.y"_s;
    QTest::newRow("point in the folder") << u"C:\\v7.2\\Site 7"_s << u"C:\\v7.2\\"_s << u"Site 7"_s << u"Site 7"_s;
    QTest::newRow("only an extension") << u"/a/.log"_s << u"/a/"_s << u".log"_s << QString();
}

void TestFiles::pathParts()
{
    QFETCH(QString, path);
    QTEST(GetParentFolder(path), "folder");
    QTEST(GetFileBaseName(path, true), "name");
    QTEST(GetFileBaseName(path), "baseName");
}

void TestFiles::temporaryFiles()
{
    const QTemporaryDir work;
    setFolders({}, work.path());
    const QFileInfo one(GetTempFileInDir(u"SUM"_s));
    const QFileInfo other(GetTempFileInDir(u"SUM"_s));
    const QFileInfo plain(GetTempFileInDir({}));
    setFolders({}, {});
    QVERIFY(one != other);
    QVERIFY(one.exists() && one.size() == 0 && one.path() == work.path());
    QVERIFY(one.fileName().startsWith(u"SUM") && one.suffix() == u"tmp");
    QVERIFY(plain.fileName().startsWith(u"vbn"));
}

void TestFiles::shortenedFolder()
{
    const QTemporaryDir root;
    const QString folder = root.filePath(u"switches of the north/summary reports 2024"_s);
    QVERIFY(QDir().mkpath(folder));

    const QString shown = ShortenPathForDisplay(folder, 38);
    const QString separator = QDir::separator();
    QVERIFY2(shown.endsWith(separator + u"..."_s + separator + u"summary reports 2024"_s), qPrintable(shown));
    QCOMPARE(ShortenPathForDisplay(folder + u'/', 38), shown);
    QCOMPARE(ShortenPathForDisplay(folder + u" no more"_s, 38), QString());

    const QString fits = u'/' + QString(43, u'x');
    QCOMPARE(ShortenPathForDisplay(fits, 38), fits);
}

void TestFiles::otherPrograms()
{
    const QTemporaryDir folder;
    const QString last = folder.filePath(u"written last"_s);
    QVERIFY(RunAndWait(u"sh"_s, {u"-c"_s, u"sleep 0.2; touch \"$0\""_s, last}));
    QVERIFY(QFile::exists(last));
    QVERIFY(!RunAndWait(u"/no such editor"_s, {}));
}

QTEST_GUILESS_MAIN(TestFiles)
#include "testfiles.moc"
