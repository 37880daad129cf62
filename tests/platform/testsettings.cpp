/*
 * Checks a store of texts that Settings keeps in an ini file in the work folder, and secret(),
 * which looks up keys there and in an installed file. The folders are process-wide, so init()
 * points them at a new temporary directory before a test runs and cleanup() resets them. Tests
 * either write through Settings and read back, or put raw bytes in place with write() and look at
 * how they are read or preserved.
 */
#include "platform/files/files.h"
#include "platform/settings/settings.h"
#include "platform/text/text.h"
#include "tests/platform/errorof.h"
#include "tests/support/fulldisk.h"

#include <QDir>
#include <QFile>
#include <QTemporaryDir>
#include <QTest>

using namespace Qt::StringLiterals;

class TestSettings : public QObject {
    Q_OBJECT
private Q_SLOTS:
    void init();
    void cleanup();
    void textsComeBack_data();
    void textsComeBack();
    void letterCaseAndSections();
    void numbers_data();
    void numbers();
    void handwrittenFile();
    void twoObjectsSeeEachOther();
    void storeThatCannotBeWritten();
    void allOrNone();
    void secrets();

private:
    void write(const QString &path, const QByteArray &content);

    // Owns the directory of the current test; giving it a new one deletes the old one with its
    // files.
    std::unique_ptr<QTemporaryDir> m_folder;
};

// Names the file too: Settings(Program) works on Zarvello.ini in the work folder.
const QString Program = u"Zarvello"_s;

// Qt Test calls this before every test function and again for every data row, so no row sees a
// file left by another. The paths must be set before workFile() or Settings is used.
void TestSettings::init()
{
    m_folder = std::make_unique<QTemporaryDir>();
    setFolders(m_folder->filePath(u"installed"_s), m_folder->filePath(u"work"_s));
}

// Runs after a failed test as well, so the process-wide folders do not go on pointing into a
// temporary directory.
void TestSettings::cleanup()
{
    setFolders({}, {});
}

// Creates the parent folders first, because init() only names them. A check that fails here marks
// the test as failed but returns just to the caller, which carries on.
void TestSettings::write(const QString &path, const QByteArray &content)
{
    QDir().mkpath(QFileInfo(path).path());
    QFile file(path);
    QVERIFY(file.open(QIODevice::WriteOnly));
    QCOMPARE(file.write(content), content.size());
}

void TestSettings::textsComeBack_data()
{
    QTest::addColumn<QString>("text");
    QByteArray codes;
    QByteArray beforeDigits;
    for (int code = 0; code < 256; ++code) {
        codes += static_cast<char>(code);
        // Puts a digit behind every code. If a code were written as an escape with digits, the 1
        // could be taken for part of it when read back.
        beforeDigits += codes.last(1) + '1';
    }
    QTest::newRow("all codes") << fromAnsi(codes);
    QTest::newRow("all codes before a digit") << fromAnsi(beforeDigits);
    QTest::newRow("empty") << "";
    QTest::newRow("list of two") << "a, b";
    QTest::newRow("blanks around") << "  a ";
    QTest::newRow("quotation marks") << "\"a\"";
    QTest::newRow("signs of the file") << "[a]=b;\\n";
}

void TestSettings::textsComeBack()
{
    QFETCH(QString, text);
    Settings(Program).setText(u"Environment"_s, u"Site61"_s, text);

    // The file under another name: nothing that this process remembers can answer for it.
    QVERIFY(QFile::rename(workFile(u"Zarvello.ini"_s), workFile(u"Fresh.ini"_s)));
    QCOMPARE(Settings(u"Fresh"_s).text(u"Environment"_s, u"Site61"_s, u"missing"_s), text);

    // Nobody but the owner may read or write the file.
    const QFile::Permissions others = QFile::ReadGroup | QFile::WriteGroup | QFile::ReadOther | QFile::WriteOther;
    QCOMPARE(QFile::permissions(workFile(u"Fresh.ini"_s)) & others, QFile::Permissions()); // it may hold keys
}

void TestSettings::letterCaseAndSections()
{
    Settings settings(Program);
    settings.setText(u"LOGFile"_s, u"LastFileName"_s, u"a.log"_s);
    QCOMPARE(settings.text(u"LogFile"_s, u"LastFilename"_s), u"a.log"_s);

    settings.setText(u"Properties"_s, u"Init"_s, u"plain"_s);
    // A backslash is part of the section's name. The nested section has its own Init, and
    // Properties\Modem, which was not written, does not inherit one.
    settings.setText(u"Properties\\Modem\\V90"_s, u"Init"_s, u"nested"_s);
    QCOMPARE(settings.text(u"Properties\\Modem\\V90"_s, u"Init"_s), u"nested"_s);
    QCOMPARE(settings.text(u"Properties\\Modem"_s, u"Init"_s, u"missing"_s), u"missing"_s);

    // Section and key differ from the earlier ones in case only, so this replaces "plain" and adds
    // no second entry.
    settings.setText(u"PROPERTIES"_s, u"INIT"_s, u"other"_s);
    QCOMPARE(settings.text(u"Properties"_s, u"Init"_s), u"other"_s);
    QCOMPARE(settings.text(u"Properties\\Modem\\V90"_s, u"Init"_s), u"nested"_s);
}

// Point and comma both work as the decimal sign, quoted or not. The default of 0.25 is for a
// missing key only: "none" is present without a number and gives 0.
void TestSettings::numbers_data()
{
    QTest::addColumn<QByteArray>("line");
    QTest::addColumn<double>("number");
    QTest::newRow("point") << "stopbit=1.5"_ba << 1.5;
    QTest::newRow("comma") << "stopbit=\"1,5\""_ba << 1.5;
    QTest::newRow("comma written by hand") << "stopbit=1,5"_ba << 1.5;
    QTest::newRow("unit behind") << "stopbit=2 bits"_ba << 2.0;
    QTest::newRow("no number") << "stopbit=none"_ba << 0.0;
    QTest::newRow("missing") << "other=1"_ba << 0.25;
}

void TestSettings::numbers()
{
    QFETCH(QByteArray, line);
    write(workFile(u"Zarvello.ini"_s), "[properties]\n" + line + "\n");
    QTEST(Settings(Program).number(u"Properties"_s, u"Stopbit"_s, 0.25), "number");
}

void TestSettings::handwrittenFile()
{
    const QString path = workFile(u"Zarvello.ini"_s);
    // Mixes both kinds of line end, a byte that is not valid UTF-8, a comment behind a section and
    // a last line without a line end. Lines that are not changed must come back byte for byte.
    write(path,
        "; Ann's\r\n"
        "[Properties]\n"
        "Bauds = 9600\n"
        "# device1=/dev/ttyUSB0\n"
        "\n"
        "; \xE9: the order desk's key\n"
        "[keys] ; mine\n"
        "OrderFileKey=5\n"
        "databasepassword=a;b ; [c]");
    QCOMPARE(secret(u"OrderFileKey"_s), u"5"_s);
    // A semicolon behind a value belongs to the value, although it starts a comment behind a
    // section name.
    QCOMPARE(secret(u"DatabasePassword"_s), u"a;b ; [c]"_s);

    Settings settings(Program);
    // The value is the same as before, so the line keeps its spelling "Bauds = 9600". A changed
    // key, as below, is written anew in lower case without blanks.
    settings.setText(u"Properties"_s, u"Bauds"_s, u"9600"_s);
    // A new key goes behind the last entry of its section, ahead of the comments that follow it. A
    // new section goes to the end of the file after an empty line.
    settings.setText(u"Properties"_s, u"Parity"_s, u"n"_s);
    settings.setText(u"Keys"_s, u"OrderFileKey"_s, u"6"_s);
    settings.setText(u"Printer"_s, u"FontSize"_s, u"8"_s);
    // AccessCode does not exist, and removing it must pass without an error.
    settings.remove(u"Keys"_s, {u"DatabasePassword"_s, u"AccessCode"_s});
    QCOMPARE(readWholeFile(path),
        "; Ann's\r\n"
        "[Properties]\n"
        "Bauds = 9600\n"
        "parity=n\n"
        "# device1=/dev/ttyUSB0\n"
        "\n"
        "; \xE9: the order desk's key\n"
        "[keys] ; mine\n"
        "orderfilekey=6\n"
        "\n"
        "[printer]\n"
        "fontsize=8\n");
}

// Both objects are open at the same time, so neither may answer from a copy it read before the
// other's change.
void TestSettings::twoObjectsSeeEachOther()
{
    Settings first(Program);
    Settings second(Program);
    first.setText(u"Printer"_s, u"FontName"_s, u"Courier"_s);
    QCOMPARE(second.text(u"Printer"_s, u"FontName"_s), u"Courier"_s);
    second.setText(u"Printer"_s, u"FontName"_s, u"Arial"_s);
    QCOMPARE(first.text(u"Printer"_s, u"FontName"_s), u"Arial"_s);
}

void TestSettings::storeThatCannotBeWritten()
{
    const QString blocked = workFile(u"Zarvello.ini"_s);
    // A directory with the file's name makes writing impossible. Once it is gone the same object
    // must work again, so the failed attempt may leave nothing behind that blocks it.
    QVERIFY(QDir().mkpath(blocked));
    Settings settings(Program);
    const auto write = [&] { settings.setText(u"Printer"_s, u"FontName"_s, u"Courier"_s); };
    QCOMPARE(errorOf(write), Error::PermissionDenied);

    QVERIFY(QDir().rmdir(blocked));
    QCOMPARE(errorOf(write), 0);
}

/// The disk has room for some of them only.
void TestSettings::allOrNone()
{
    Settings settings(Program);
    settings.setText(u"Printer"_s, u"FontName"_s, u"Courier"_s);
    const FullDisk disk(100);
    // The short FontName comes first and the 100 letters of Note second. Saving entry by entry
    // could leave Arial in the file, but the old Courier must survive.
    const auto write = [&] {
        settings.setTexts({{u"Printer"_s, u"FontName"_s, u"Arial"_s}, {u"Printer"_s, u"Note"_s, QString(100, u'x')}});
    };
    QCOMPARE(errorOf(write), Error::DiskFull);
    QCOMPARE(settings.text(u"Printer"_s, u"FontName"_s), u"Courier"_s);
}

// The work folder's file goes before the installed one, and this is decided per key: after "own"
// is stored, SiteShift still comes from the installed file. A key found in neither gives an empty
// text.
void TestSettings::secrets()
{
    QCOMPARE(secret(u"DatabasePassword"_s), QString());
    write(installedFile(u"Config/keys.ini"_s), "[keys]\ndatabasepassword=shipped\nsiteshift=7\n");
    QCOMPARE(secret(u"DatabasePassword"_s), u"shipped"_s);
    Settings(Program).setText(u"Keys"_s, u"DatabasePassword"_s, u"own"_s);
    QCOMPARE(secret(u"DatabasePassword"_s), u"own"_s);
    QCOMPARE(secret(u"SiteShift"_s), u"7"_s);
}

QTEST_GUILESS_MAIN(TestSettings)
#include "testsettings.moc"
