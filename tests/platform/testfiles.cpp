/*
 * Tests the file layer on real files: where relative names lead, reading lines with one-based byte
 * positions, writing text as Windows-1252 with CR LF, and replacing whole files so that the old
 * content stays until the new is complete. Most tests prepare a file with file(), run the reader
 * or writer on it and compare the bytes with contentOf(). The folder member is shared by the
 * tests, so a file of the same name is overwritten by the next one.
 */
#include "platform/files/files.h"
#include "tests/platform/errorof.h"
#include "tests/support/failureof.h"
#include "tests/support/fulldisk.h"

#include <QFileInfo>
#include <QTemporaryDir>
#include <QTest>

using namespace Qt::StringLiterals;

class TestFiles : public QObject {
    Q_OBJECT
private Q_SLOTS:
    void folders();
    void lines_data();
    void lines();
    void linesAcrossTheBuffer_data();
    void linesAcrossTheBuffer();
    void seek();
    void fileCutWhileOpen();
    void writer();
    void writerTellsOfFailures();
    void fullDiskIsTheReason_data();
    void fullDiskIsTheReason();
    void replaceFile();
    void wholeFiles();
    void abandonedFiles();

private:
    QString file(const QByteArray &content, const QString &name = u"text.log"_s);
    QByteArray contentOf(const QString &path);

    QTemporaryDir m_folder;
};

QString TestFiles::file(const QByteArray &content, const QString &name)
{
    const QString path = m_folder.filePath(name);
    QFile file(path);
    if (!file.open(QIODevice::WriteOnly) || file.write(content) != content.size())
        qFatal("The test cannot write its file");
    return path;
}

QByteArray TestFiles::contentOf(const QString &path)
{
    QFile file(path);
    return file.open(QIODevice::ReadOnly) ? file.readAll() : "unreadable"_ba;
}

void TestFiles::folders()
{
    const QString program = QCoreApplication::applicationDirPath();
    QCOMPARE(installedFile(u"Config/capacity.15"_s), program + u"/Config/capacity.15"_s);

    setFolders(m_folder.filePath(u"installed"_s), m_folder.filePath(u"work"_s));
    QCOMPARE(installedFile(u"a"_s), m_folder.filePath(u"installed/a"_s));
    QCOMPARE(workFile(u"ZVFiles/a"_s), m_folder.filePath(u"work/ZVFiles/a"_s));
    // Asking for the path of a work file also creates the folder it lies in.
    QVERIFY(QFileInfo(m_folder.filePath(u"work/ZVFiles"_s)).isDir());
    // The folders are set for the whole process, so they are emptied again for the tests that
    // follow.
    setFolders({}, {});
}

void TestFiles::lines_data()
{
    QTest::addColumn<QByteArray>("content");
    QTest::addColumn<QStringList>("lines");
    QTest::addColumn<QList<qint64>>("positions"); // after each line
    QTest::newRow("empty file") << ""_ba << QStringList() << QList<qint64>();
    QTest::newRow("CR") << "a\rbc\r"_ba << QStringList{u"a"_s, u"bc"_s} << QList<qint64>{3, 6};
    QTest::newRow("CR LF") << "a\r\nbc\r\n"_ba << QStringList{u"a"_s, u"bc"_s} << QList<qint64>{4, 8};
    // A line feed ends a line only directly behind a return. Here the first line covers bytes 1 to
    // 5, so the next begins at 6 with a line feed that belongs to its text.
    QTest::newRow("LF is text") << "a\nb\r\n\nc"_ba << QStringList{u"a\nb"_s, u"\nc"_s} << QList<qint64>{6, 8};
    QTest::newRow("no end") << "a\r\nbc"_ba << QStringList{u"a"_s, u"bc"_s} << QList<qint64>{4, 6};
    // A lone return, then a return with line feed, then a lone return: three empty lines ending
    // before bytes 2, 4 and 5.
    QTest::newRow("empty lines") << "\r\r\n\r"_ba << QStringList{{}, {}, {}} << QList<qint64>{2, 4, 5};
    QTest::newRow("Windows-1252") << "\xE9\x80\r"_ba << QStringList{u"\u00E9\u20AC"_s} << QList<qint64>{4};
}

void TestFiles::lines()
{
    QFETCH(QByteArray, content);
    LineReader reader(file(content));
    QCOMPARE(reader.size(), content.size());
    QCOMPARE(reader.nextPosition(), 1);

    QStringList lines;
    QList<qint64> positions;
    while (!reader.atEnd()) {
        lines += reader.readLine();
        positions += reader.nextPosition();
    }
    QTEST(lines, "lines");
    QTEST(positions, "positions");
    // Reading on at the end is an error, not an empty line, so callers have to ask atEnd first.
    QCOMPARE(errorOf([&] { reader.readLine(); }), Error::ReadPastEnd);
}

void TestFiles::linesAcrossTheBuffer_data()
{
    QTest::addColumn<int>("length");
    // The edge of the reader's buffer behind the line feed, behind the return, behind the line, within the line twice.
    constexpr int Buffer = 256 * 1024;
    // With 262143 letters, the return is the last byte of the buffer and the line feed the first
    // of the next. The reader has to look beyond the edge, or it would take the line feed for the
    // start of the next line.
    for (const int length : {Buffer - 2, Buffer - 1, Buffer, 2 * Buffer + 1})
        QTest::addRow("%d", length) << length;
}

void TestFiles::linesAcrossTheBuffer()
{
    QFETCH(int, length);
    const QByteArray longLine(length, 'x');
    LineReader reader(file(longLine + "\r\nshort\r" + longLine + "\r\n"));
    QCOMPARE(reader.readBytes(), longLine);
    // Positions count from 1, so behind the letters and two end bytes comes length + 3.
    QCOMPARE(reader.nextPosition(), length + 3);
    QCOMPARE(reader.readBytes(), "short");
    QCOMPARE(reader.readBytes(), longLine);
    QVERIFY(reader.atEnd());
}

void TestFiles::seek()
{
    // These 900000 bytes exceed the reader's buffer, so the jumps below lead to places that are
    // not loaded at that moment.
    const QByteArray filling = QByteArray("filling\r\n").repeated(100'000);
    LineReader reader(file("first\r\nsecond\r\n" + filling + "last"));
    reader.readLine();
    reader.seek(1);
    QCOMPARE(reader.readLine(), u"first"_s);
    // The last four bytes start at size - 3, because the first byte is 1.
    reader.seek(reader.size() - 3);
    QCOMPARE(reader.readLine(), u"last"_s);
    QVERIFY(reader.atEnd());
    reader.seek(8);
    QCOMPARE(reader.nextPosition(), 8);
    QCOMPARE(reader.readLine(), u"second"_s);
    // One past the last byte is a valid position and means the end; 0 lies before the first byte
    // and is refused.
    reader.seek(reader.size() + 1);
    QVERIFY(reader.atEnd());
    QCOMPARE(errorOf([&] { reader.seek(0); }), Error::InvalidArgument);
}

void TestFiles::fileCutWhileOpen()
{
    const QString path = file("first\r\nsecond\r\n");
    LineReader reader(path);
    // The reader has already opened the file at its full length. When the bytes turn out to be
    // gone, it must report that and not return an empty line.
    QVERIFY(QFile::resize(path, 0));
    QCOMPARE(errorOf([&] { reader.readLine(); }), Error::ReadPastEnd);
    QCOMPARE(errorOf([&] { LineReader missing(m_folder.filePath(u"missing"_s)); }), Error::FileNotFound);
}

void TestFiles::writer()
{
    const QString path = file("old content");
    TextWriter first(path);
    first.WriteLine(u"\u00E9\u20AC"_s);
    first.WriteLine();
    first.close();
    TextWriter second(path, TextWriter::Append);
    second.WriteLine(u"more"_s);
    second.close();
    QCOMPARE(contentOf(path), "\xE9\x80\r\n\r\nmore\r\n"_ba);
}

void TestFiles::writerTellsOfFailures()
{
    // When the folder is absent, writing reports PermissionDenied, unlike reading, which reports
    // FileNotFound.
    QCOMPARE(errorOf([&] { TextWriter writer(m_folder.filePath(u"missing/a"_s)); }), Error::PermissionDenied);

    const QString fullDisk = u"/dev/full"_s;
    if (!QFileInfo::exists(fullDisk))
        QSKIP("This system has no device that is always full");
    for (const int size : {1, 100'000}) { // written at the end, and on the way
        TextWriter writer(fullDisk);
        writer.WriteLine(QString(size, u'x'));
        // WriteLine stays silent even if the disk refuses data on the way; the failure is kept and
        // thrown by close. A caller that leaves out close would not learn of it.
        QCOMPARE(errorOf([&] { writer.close(); }), Error::DiskFull);
    }
}

/// The disk takes a part first.
void TestFiles::fullDiskIsTheReason_data()
{
    QTest::addColumn<int>("size");
    QTest::newRow("at once") << 1'000;
    QTest::newRow("piece by piece") << 100'000;
}

void TestFiles::fullDiskIsTheReason()
{
    QFETCH(int, size);
    const FullDisk disk(size / 2);
    const QString path = m_folder.filePath(u"report"_s);
    const QString failure = path + u": "_s + qt_error_string(EFBIG);
    // The message must end with the path and the system's own reason, even though half of the data
    // was accepted before the failure.
    QVERIFY(failureOf([&] { writeWholeFile(path, QByteArray(size, 'x')); }).endsWith(failure));
    TextWriter writer(path);
    // Eight letters plus CR LF make 10 bytes, so the loop writes exactly size bytes.
    for (int written = 0; written < size; written += 10)
        writer.WriteLine(u"12345678"_s);
    QVERIFY(failureOf([&] { writer.close(); }).endsWith(failure));
}

// Inside this class the plain name means the test method, so the calls to the function under test
// need the leading colons.
void TestFiles::replaceFile()
{
    const QString target = file("old", u"target"_s);
    const QString with = file("new", u"with"_s);
    ::replaceFile(target, with);
    QCOMPARE(contentOf(target), "new"_ba);
    QVERIFY(!QFileInfo::exists(with));
    // The first call moved the source away, so a second finds nothing to move. It has to fail
    // before it touches the target.
    QCOMPARE(errorOf([&] { ::replaceFile(target, with); }), Error::FileNotFound);
    QCOMPARE(contentOf(target), "new"_ba);
}

void TestFiles::wholeFiles()
{
    // A folder of its own, because the test later lists everything in it.
    const QTemporaryDir folder;
    const QString target = folder.filePath(u"report"_s);
    const QString link = folder.filePath(u"link"_s);
    writeWholeFile(target, "old");
    QVERIFY(QFile::setPermissions(target, QFile::ReadOwner | QFile::WriteOwner | QFile::ReadGroup));
    QVERIFY(QFile::link(target, link));
    const auto rights = QFile::permissions(target);

    // The temporary lives until the end of the statement, long enough to be written to. It is then
    // destroyed without commit, so the target keeps its old content.
    writeWholeFile(FileReplacement(target).path(), "never committed");
    QCOMPARE(readWholeFile(target), "old"_ba);
    // Writing through the link has to reach the file behind it, and that file keeps its rights
    // although its content is replaced.
    writeWholeFile(link, "new");
    QCOMPARE(readWholeFile(target), "new"_ba);
    QCOMPARE(QFile::permissions(target), rights);
    writeWholeFile(target, "secret", FileReplacement::OwnerOnly);
    QVERIFY(!QFile::permissions(target).testFlag(QFile::ReadGroup));
    // Hidden entries are listed as well, so a forgotten intermediate file would show up here.
    QCOMPARE(QDir(folder.path()).entryList(QDir::Files | QDir::Hidden), QStringList({u"link"_s, u"report"_s}));

    QCOMPARE(errorOf([&] { writeWholeFile(folder.filePath(u"no folder/report"_s), "x"); }), Error::PermissionDenied);
    QCOMPARE(errorOf([&] { writeWholeFile(folder.path(), "x"); }), Error::PermissionDenied);
}

void TestFiles::abandonedFiles()
{
    const QTemporaryDir folder;
    const QString target = folder.filePath(u"report"_s);
    const QString foreign = folder.filePath(u".report.new"_s);
    const FileReplacement abandoned(target);
    const FileReplacement inUse(target);
    // Both files are made a day old, while the one in use stays fresh. Age alone therefore cannot
    // explain why the foreign file is spared; its name has to count as well.
    for (const QString &path : {abandoned.path(), foreign}) {
        QFile file(path);
        QVERIFY(file.open(QIODevice::WriteOnly));
        QVERIFY(file.setFileTime(QDateTime::currentDateTime().addDays(-1), QFile::FileModificationTime));
    }

    // Writing the target also clears away old leftovers of earlier replacements of the same
    // target.
    writeWholeFile(target, "new");
    QVERIFY(!QFile::exists(abandoned.path()));
    QVERIFY(QFile::exists(inUse.path()));
    QVERIFY(QFile::exists(foreign));
}

QTEST_GUILESS_MAIN(TestFiles)
#include "testfiles.moc"
