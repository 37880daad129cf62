/*
 * Tests the address book window, and the functions that read, write and convert its file, by
 * pressing controls and comparing the file byte for byte. A test builds a Book with the file's
 * first content, opens the window for one kind of line, and prepares the expected boxes before the
 * click that raises them. Afterwards it compares the file, the buttons on offer or the connection
 * handed back, and finally the failures, which must be empty. The sample records are shared by the
 * tests, which derive variants of them by replacing bytes.
 */
#include "app/connections/frmaddress_book.h"
#include "app/terminal/connectionsettings.h"
#include "platform/text/text.h"
#include "tests/shell/newuser.h"

#include <QTest>
#include <unistd.h>

using namespace Qt::StringLiterals;
using namespace ConnType;

// Qt Test runs the private slots in the order of their declaration. One whose name ends in _data
// fills the table for the slot of the same name, which then runs once for each row.
class TestAddressBook : public QObject {
    Q_OBJECT
private Q_SLOTS:
    void recordOfEachKind_data();
    void recordOfEachKind();
    void namesAndLookUp();
    void saveAsKeepsTheConnection();
    void updateRenameRemove();
    void refusals_data();
    void refusals();
    void everyStorableCharacter();
    void withoutKey();
    void otherKey();
    void firstRloginEntry();
    void leaving_data();
    void leaving();
    void refusedWhileLeaving();
    void serialSettings();
    void serialSettingsOnlyLookedAt();
    void recovery_data();
    void recovery();
    void oddFileKeepsItsLines();
    void readOnlyFile();
    void conversion_data();
    void conversion();
    void availability();
};

namespace {

// "abc" is scrambled to these bytes.
const QByteArray header = "\"ZV Bookmark 6.1\"\r\n";
// The first number is the kind of line: 0 modem, 1 direct, 2 telnet, 3 rlogin, 4 SSH. Address,
// name, user and scrambled password follow. A serial entry goes on with the port and its settings,
// here COM3 at 1200.
const QByteArray paris = "0,\"5551234\",\"Paris\",\"2000\",\"\xF4\xF7\xF6\",0,3,1200,7,\"e\",2,0,1,\"\",\"\"\r\n";
// A network entry has the port and the server's user and password where a serial one has its
// settings. Both passwords are "abc".
const QByteArray rome =
    "2,\"10.1.2.3\",\"Rome\",\"2000\",\"\xF4\xF7\xF6\",4,2323,\"srv\",\"\xF4\xF7\xF6\",\"\",\"\"\r\n";
const QByteArray oslo = "3,\"10.1.2.4\",\"Oslo\",\"2000\",\"\xF4\xF7\xF6\",0,\"\",\"\",\"\",\"\",\"\"\r\n";

// Works on its own copy and replaces all occurrences, so the text to replace must occur just where
// it is meant. For rome, the scrambled "abc" stands for both passwords at once.
QByteArray with(QByteArray record, const char *before, const char *after)
{
    return record.replace(before, after);
}

bool isPrivate(const QString &file)
{
    // Looks at reading only; the permissions to write are not compared.
    return !(QFile::permissions(file) & (QFile::ReadGroup | QFile::ReadOther));
}

struct Book : NewUser {
    explicit Book(const QByteArray &content = header)
    {
        program.settings.glbDefaultPaths[DefaultPath::AddressBook] = home();
        program.paths.glbBookmarkPath = workFile(u"ZVBookmark.CFG"_s);
        program.paths.glbBookmarkIniPath = installedFile(u"Config/ZVBookmark61Ini.CFG"_s);
        current.serial = {1, 9600, 8, u"n"_s, 1.5, 0, 1};
        // A null array means no file at all, while an empty one that is not null writes an empty
        // file. The recovery tests need both.
        if (!content.isNull())
            writeWholeFile(file(), content);
    }

    void open(int kind, frmAddress_book::Mode mode = frmAddress_book::Browse)
    {
        current.connection.lgConnType = kind;
        const auto *form = window.load(program, current, mode);
        // The choice has to be fetched while the form still exists. After Cancel there is none,
        // and current stays as it was.
        QObject::connect(form, &FormWindow::unloaded, form, [this, form] {
            if (const LineChoice *chosen = form->chosenLine())
                current = *chosen;
        });
        window.get()->show();
    }

    QString file() const { return home() + u"/ZVBookmark61.CFG"_s; }
    QByteArray content() const { return readWholeFile(file()); }
    QComboBox *name() const { return control<QComboBox>(window.get(), u"cboSitesName"_s); }
    QLineEdit *box(const char *box) const { return control<QLineEdit>(window.get(), QString::fromLatin1(box)); }
    void click(const char *button) const { press(window.get(), QString::fromLatin1(button)); }

    QStringList names() const
    {
        QStringList listed;
        for (int place = 0; place < name()->count(); ++place)
            listed.append(name()->itemText(place));
        return listed;
    }

    /// The buttons for the entry that can be pressed.
    QString offer() const
    {
        // The order of this list is the order of the words in the result, and mid(4) cuts off
        // "cmd_". With Update and Rename enabled the result is "Update Rename".
        QStringList buttons;
        for (const QString &button : {u"cmd_add"_s, u"cmd_Update"_s, u"cmd_remove"_s, u"cmd_Rename"_s})
            if (const auto *found = control<QPushButton>(window.get(), button);
                found->isVisible() && found->isEnabled())
                buttons.append(button.mid(4));
        return buttons.join(u' ');
    }

    // Goes into the window when it opens, and is replaced by the chosen line when the window
    // unloads.
    LineChoice current;
    FormSlot<frmAddress_book> window;
};

}

void TestAddressBook::recordOfEachKind_data()
{
    QTest::addColumn<int>("kind");
    QTest::addColumn<QByteArray>("record");
    // The name has a comma, which must not end the field, and an umlaut, which takes a single byte
    // in the file.
    const QByteArray entry = "\"Z\xFCrich, HQ\",\"2000\",\"\xF4\xF7\xF6\",3,";
    const QByteArray custom = ",\"one\",\"\xF4\"\r\n";
    // The 0 and 1 at the end of current.serial are written as 1,0 here. As they differ, a mix-up
    // of the two would show.
    const QByteArray serial = "1,9600,8,\"n\",1.5,1,0";
    QTest::newRow("modem") << int{Modem} << "0,\"where\"," + entry + serial + custom;
    // A direct line has no address, so the "where" of the connection is not stored.
    QTest::newRow("direct") << int{Direct} << "1,\"\"," + entry + serial + custom;
    QTest::newRow("telnet") << int{Telnet} << "2,\"where\"," + entry + "23,\"srv\",\"\xF7\"" + custom;
    // Rlogin stores neither a port nor the server's log-in. SSH keeps the port but leaves the
    // log-in empty as well.
    QTest::newRow("rlogin") << int{Rlogin} << "3,\"where\"," + entry + "\"\",\"\",\"\"" + custom;
    QTest::newRow("SSH") << int{Ssh} << "4,\"where\"," + entry + "23,\"\",\"\"" + custom;
}

void TestAddressBook::recordOfEachKind()
{
    QFETCH(int, kind);
    QFETCH(QByteArray, record);
    Book book(header + oslo);
    // Fills the fields for all kinds of line at once, so that each record also shows what its kind
    // leaves out.
    book.current.connection = {u"srv"_s, u"b"_s, u"2000"_s, u"abc"_s, u"where"_s, 3, 0, 0, u"one"_s, u"a"_s};
    book.open(kind, frmAddress_book::SaveAs);
    QCOMPARE(book.offer(), u"add"_s);
    book.name()->setEditText(u"Zürich, HQ"_s);
    // The letter must not reach the file: telnet and SSH store 23.
    book.box("txtTelnetPortNo")->setText(u"23a"_s);
    book.answers.expect(u"Entry Added"_s);
    book.click("cmd_add");

    QCOMPARE(book.content(), header + oslo + record);
    QVERIFY(isPrivate(book.file()));
    // The entry now equals what the window shows, so there is nothing to add or update.
    QCOMPARE(book.offer(), u"remove Rename"_s);
    QCOMPARE(book.box("txtPwd")->text(), u"abc"_s);
    QCOMPARE(book.box("txtCustomField2")->text(), u"a"_s);
    QCOMPARE(book.failures(), QStringList());
}

void TestAddressBook::namesAndLookUp()
{
    // Four telnet names beside a modem entry: one padded with spaces, two that differ only in
    // case, and one that is blank.
    Book book(
        header + paris + rome + with(rome, "Rome", " athens ") + with(rome, "Rome", "rome") + with(rome, "Rome", " "));
    book.current.connection.sUserID = u"current"_s;
    book.open(Telnet);
    // The names are trimmed and sorted regardless of case, yet "Rome" and "rome" stay two entries.
    // The blank one and Paris, of another kind, are not listed.
    QCOMPARE(book.names(), QStringList({u"athens"_s, u"Rome"_s, u"rome"_s}));
    // While browsing, the user of the current connection is not shown before an entry is chosen.
    QCOMPARE(book.box("txtLoginID")->text(), QString());

    // "Rom" is no entry and could be added; the last letter makes it Rome, whose fields are then
    // filled in.
    QTest::keyClicks(book.name(), u"Rom"_s);
    QCOMPARE(book.offer(), u"add"_s);
    QTest::keyClicks(book.name(), u"e"_s);
    QCOMPARE(book.box("txtServerPwd")->text(), u"abc"_s);
    QCOMPARE(book.box("txtTelnetPortNo")->text(), u"2323"_s);
    QCOMPARE(control<QLabel>(book.window.get(), u"lbEmulation"_s)->text(), u"VT220-7 Bits"_s);

    book.click("optType_4");
    // Another kind drops the 2323 of Rome and puts in the usual port of SSH.
    QCOMPARE(book.box("txtTelnetPortNo")->text(), u"22"_s);
    book.click("optType_0");
    QCOMPARE(book.names(), QStringList{u"Paris"_s});
    QCOMPARE(book.box("txtLoginID")->text(), QString());
    const auto *serial = control<QLabel>(book.window.get(), u"lbPortModem"_s);
    QVERIFY(serial->text().startsWith(u"COM1 : 9600, ")); // of no entry that was passed over
    book.name()->setCurrentIndex(0);
    QCOMPARE(serial->text(), u"COM3 : 1200, 7, e, 2\nFlow: Xon/Xoff, Echo: on"_s);
    QCOMPARE(book.failures(), QStringList());
}

/// Also while the name that is typed is that of another entry, and when that one is to be replaced.
void TestAddressBook::saveAsKeepsTheConnection()
{
    Book book(header + rome);
    book.current.connection = {.sPassword = u"abc"_s, .sPhoneOrHost = u"10.9.9.9"_s, .lgPort = 23};
    book.open(Telnet, frmAddress_book::SaveAs);
    // When saving, a known name offers an update but must not load that entry, or its host would
    // replace 10.9.9.9.
    QTest::keyClicks(book.name(), u"Rome"_s);
    QCOMPARE(book.offer(), u"Update"_s);
    QTest::keyClicks(book.name(), u" Nord"_s);
    QCOMPARE(book.offer(), u"add"_s);
    book.answers.expect(u"Entry Added"_s);
    book.click("cmd_add");
    const QByteArray added = "2,\"10.9.9.9\",\"Rome Nord\",\"\",\"\xF4\xF7\xF6\",0,23,\"\",\"\",\"\",\"\"\r\n";
    QCOMPARE(book.content(), header + rome + added);
    QCOMPARE(book.offer(), u"remove Rename"_s);
    // Nothing has changed since the entry was added, so the window closes without a question.
    book.click("cmd_ok");

    book.open(Telnet, frmAddress_book::SaveAs);
    // Place 0 is Rome, which sorts before "Rome Nord".
    book.name()->setCurrentIndex(0);
    book.answers.expect(u"Do you want to update  \" Rome \""_s, Answer::Yes);
    book.answers.expect(u"replace the existing Bookmark"_s, Answer::Yes);
    book.answers.expect(u"Entry Added"_s);
    book.click("cmd_ok");
    // The replaced entry is taken out and the new one appended, so Rome now stands behind "Rome
    // Nord".
    QCOMPARE(book.content(), header + added + with(added, "Rome Nord", "Rome"));
    QCOMPARE(book.current.connection.sPhoneOrHost, u"10.9.9.9"_s);
    QCOMPARE(book.failures(), QStringList());
}

void TestAddressBook::updateRenameRemove()
{
    // An update writes the other entries anew too. Oslo's empty port is read as 0 and comes back
    // as 0 without quotes.
    const QByteArray others = with(paris, "Paris", "Rome") + with(oslo, "0,\"\",", "0,0,");
    // The modem entry is also called Rome. It must survive everything done to the telnet entry,
    // since kind and name together identify an entry.
    Book book(header + rome + with(paris, "Paris", "Rome") + oslo + with(rome, "Rome", "Bonn"));
    book.open(Telnet);
    book.name()->setEditText(u"Rome"_s);
    book.box("txtLoginID")->setText(u"7"_s);
    // With a changed field, Update takes the place of remove.
    QCOMPARE(book.offer(), u"Update Rename"_s);
    book.answers.expect(u"replace the existing Bookmark"_s, Answer::Yes);
    book.answers.expect(u"Entry Added"_s);
    book.click("cmd_Update");
    const QByteArray updated = with(rome, "2000", "7");
    QCOMPARE(book.content(), header + others + with(rome, "Rome", "Bonn") + updated);

    // Declining to overwrite Bonn leaves both entries alone; the second attempt accepts, and the
    // renamed Rome takes the place of Bonn.
    book.answers.expect(u"Enter new name"_s, u"Bonn"_s);
    book.answers.expect(u"\"Bonn\" already exists"_s, Answer::No);
    book.answers.expect(u"No change made"_s);
    book.click("cmd_Rename");
    book.answers.expect(u"Enter new name"_s, u"Bonn"_s);
    book.answers.expect(u"\"Bonn\" already exists"_s, Answer::Yes);
    book.click("cmd_Rename");
    // Apart from the spaces this is the entry's own name, so no question about an existing one
    // comes. The file keeps the spaces, the window shows the name without them.
    book.answers.expect(u"Enter new name"_s, u" Bonn "_s);
    book.click("cmd_Rename");
    QCOMPARE(book.content(), header + others + with(updated, "Rome", " Bonn "));
    QCOMPARE(book.name()->currentText(), u"Bonn"_s);

    book.answers.expect(u"Zarvello will remove \" Bonn \" "_s);
    book.click("cmd_remove");
    QCOMPARE(book.content(), header + others);
    // The name stays in the box after the removal, so the entry could be added again.
    QCOMPARE(book.offer(), u"add"_s);

    // Called without the window, for an entry that has just been removed.
    book.answers.expect(u"%Bonn% has not been found\rNo change done"_s);
    removeFromBookmarkFile(book.file(), u"Bonn"_s, Telnet);
    QCOMPARE(book.failures(), QStringList());
}

void TestAddressBook::refusals_data()
{
    QTest::addColumn<int>("kind");
    QTest::addColumn<QString>("name");
    QTest::addColumn<QString>("address");
    QTest::addColumn<QString>("password");
    QTest::addColumn<QString>("message");
    const QString some = u"x"_s;
    QTest::newRow("no name") << int{Modem} << QString() << some << some << u"no customer name"_s;
    QTest::newRow("no number") << int{Modem} << some << QString() << some << u"Phone Number is invalid"_s;
    QTest::newRow("no host") << int{Ssh} << some << QString() << some << u"Server Name is not valid"_s;
    QTest::newRow("quote") << int{Ssh} << u"The \"Lab\""_s << some << some << u"Customer Name holds"_s;
    // These letters have no place among the single-byte characters of the file.
    QTest::newRow("other alphabet") << int{Ssh} << some << u"Łódź"_s << some << u"Server Name/IP holds"_s;
    // Passwords are scrambled by XOR with the key, 149 here. The dot is 0xB7, and 0xB7 XOR 0x95 is
    // 0x22, a quote, which would end the field too early.
    QTest::newRow("scrambles to a quote") << int{Ssh} << some << some << u"a·b"_s << u"Password holds"_s;
}

void TestAddressBook::refusals()
{
    QFETCH(int, kind);
    QFETCH(QString, name);
    QFETCH(QString, address);
    QFETCH(QString, password);
    QFETCH(QString, message);
    Book book(header + rome);
    book.open(kind);
    book.name()->setEditText(name);
    // A modem's address goes into the box for the phone number, a host into the one for the
    // server.
    book.box(kind == Modem ? "txtCust_Phone" : "txtServer_IP")->setText(address);
    book.box("txtPwd")->setText(password);
    book.answers.expect(message);
    book.click("cmd_add");
    QCOMPARE(book.content(), header + rome);
    QCOMPARE(book.failures(), QStringList());
}

void TestAddressBook::everyStorableCharacter()
{
    Book book;
    tBookmark entry{.sName = u"All"_s, .connection = {.lgConnType = Telnet}};
    for (QString *field : {&entry.connection.sPassword, &entry.connection.sCustom1}) {
        // What was kept so far is known to be storable, so a fault can only come from the
        // character just added, which is then taken off again. Zero is left out.
        for (int code = 1; code < 256; ++code) {
            *field += fromAnsi(QByteArray(1, static_cast<char>(code)));
            if (!faultOfBookmark(entry).isEmpty())
                field->chop(1);
        }
    }
    QCOMPARE(entry.connection.sCustom1.size(), 255 - 3);
    // The password loses 33 more characters than the plain field, because its scrambled form must
    // be storable too.
    QCOMPARE(entry.connection.sPassword.size(), 255 - 3 - 32 - 1);

    AppendBookmarkEntry(book.file(), entry);
    // Reading back shows that what passes the check also survives the file, the scrambling
    // included.
    const tConnection read = readBookmark(book.file(), Telnet, u"All"_s).connection;
    QCOMPARE(read.sPassword, entry.connection.sPassword);
    QCOMPARE(read.sCustom1, entry.connection.sCustom1);
}

void TestAddressBook::withoutKey()
{
    Book book;
    // XOR with 0 changes nothing, so the password would stand in the file as typed. The entry is
    // refused instead.
    book.store.setText(u"Keys"_s, u"AddressBookKey"_s, u"0"_s);
    // A direct line needs no address, so the missing key is the one thing to complain about.
    book.open(Direct);
    book.name()->setEditText(u"Lab"_s);
    book.box("txtPwd")->setText(u"abc"_s);
    book.answers.expect(u"Error: Enter a value for XOR"_s);
    book.click("cmd_add");
    QCOMPARE(book.content(), header);
    QCOMPARE(book.failures(), QStringList());
}

/// An entry keeps the passwords of its key. The file is the same with and without the change.
void TestAddressBook::otherKey()
{
    // Bonn has neither of the two passwords, so no change of key can concern it.
    const QByteArray plain = with(with(rome, "Rome", "Bonn"), "\xF4\xF7\xF6", "");
    const QByteArray cut = "2,\"host\",\"Cut\",\"2000\"\r\n";
    Book book(header + cut + rome + plain + with(rome, "Rome", "Kiel"));
    const auto useKey = [&](const QString &key) { book.store.setText(u"Keys"_s, u"AddressBookKey"_s, key); };
    const auto choose = [&](const QString &name) {
        // Setting the same text again would not count as a change, so the box is emptied first to
        // make the window look the entry up anew.
        book.name()->setEditText({});
        book.name()->setEditText(name);
        return book.box("txtPwd")->text() + u'/' + book.box("txtServerPwd")->text();
    };
    // The book is opened once under the first key, before the key changes.
    book.open(Telnet);
    book.click("cmd_cancel");

    useKey(u"150"_s);
    book.open(Telnet);
    QCOMPARE(choose(u"Bonn"_s), u"/"_s);
    book.answers.expect(u"The key of the address book has changed since \"Rome\" was stored"_s);
    QCOMPARE(choose(u"Rome"_s), u"/"_s);
    // The emptied password boxes do not count as a change by the user, so no Update is offered.
    QCOMPARE(book.offer(), u"remove Rename"_s);
    book.answers.expect(u"Enter new name"_s, u"Roma"_s);
    // Renaming would store the entry again, and its passwords cannot be read under this key, hence
    // the question.
    book.answers.expect(u"rename \"Rome\" without its passwords"_s, Answer::No);
    book.answers.expect(u"No change made"_s);
    book.click("cmd_Rename");
    book.box("txtServer_IP")->setText(u"10.9.9.9"_s);
    book.answers.expect(u"replace the existing Bookmark without its passwords"_s, Answer::No);
    book.click("cmd_Update");
    // With a new password typed, the entry can be replaced in the usual way. The server's password
    // is stored empty, which gives "new/" below.
    book.box("txtPwd")->setText(u"new"_s);
    book.answers.expect(u"replace the existing Bookmark"_s, Answer::Yes);
    book.answers.expect(u"Entry Added"_s);
    book.click("cmd_Update");
    QCOMPARE(choose(u"Rome"_s), u"new/"_s);

    useKey(u"149"_s);
    // Kiel was not touched, although the update of Rome wrote the file anew, so its passwords are
    // readable again under the first key. Rome now belongs to 150 and is the one that raises the
    // message.
    QCOMPARE(choose(u"Kiel"_s), u"abc/abc"_s);
    book.answers.expect(u"has changed since \"Rome\" was stored"_s);
    QCOMPARE(choose(u"Rome"_s), u"/"_s);
    QCOMPARE(book.failures(), QStringList());
}

void TestAddressBook::firstRloginEntry()
{
    // The book has no entries at all, since the warning belongs to the first of the Rlogin kind.
    Book book;
    book.open(Rlogin);
    book.name()->setEditText(u"Oslo"_s);
    book.box("txtServer_IP")->setText(u"first"_s);
    book.answers.expect(u"Having Rlogin entries"_s, Answer::Cancel);
    // Cancel at the warning stops the entry before anything is written.
    book.click("cmd_add");
    QCOMPARE(book.content(), header);

    book.answers.expect(u"Having Rlogin entries"_s);
    book.answers.expect(u"Entry Added"_s);
    book.click("cmd_add");
    book.box("txtServer_IP")->setText(u"second"_s);
    book.answers.expect(u"replace the existing"_s, Answer::Yes); // and no warning that could lose the entry
    book.answers.expect(u"Entry Added"_s);
    book.click("cmd_Update");
    QCOMPARE(readBookmark(book.file(), Rlogin, u"Oslo"_s).connection.sPhoneOrHost, u"second"_s);
    QCOMPARE(book.failures(), QStringList());
}

void TestAddressBook::leaving_data()
{
    QTest::addColumn<QString>("name");
    QTest::addColumn<QByteArray>("button");
    QTest::addColumn<QStringList>("confirmed");
    QTest::addColumn<QString>("declined");
    QTest::addColumn<QString>("user");
    // The questions under "confirmed" are answered with Yes, the one under "declined" with No.
    // "user" is the user that the connection has once the window is closed.
    const QString save = u"Do you want to save  \" New \"  before exiting ? "_s;
    const QString update = u"Do you want to update  \" Rome \"  before exiting ? "_s;
    const QByteArray ok = "cmd_ok";
    QTest::newRow("saved") << u"New"_s << ok << QStringList{save} << QString() << u"typed"_s;
    // After No, what was typed is dropped, and the connection comes from Rome, the entry that was
    // looked up last.
    QTest::newRow("not saved") << u"New"_s << ok << QStringList() << save << u"2000"_s;
    // An update asks twice: whether to update before leaving, and whether to replace the entry.
    QTest::newRow("updated") << u"Rome"_s << ok << QStringList{update, u"replace"_s} << QString() << u"typed"_s;
    QTest::newRow("not updated") << u"Rome"_s << ok << QStringList() << update << u"2000"_s;
    QTest::newRow("cancelled") << u"Rome"_s << QByteArray("cmd_cancel") << QStringList() << QString() << u"current"_s;
}

void TestAddressBook::leaving()
{
    QFETCH(QString, name);
    QFETCH(QByteArray, button);
    QFETCH(QStringList, confirmed);
    QFETCH(QString, declined);
    Book book(header + rome);
    book.current.connection.sUserID = u"current"_s;
    book.open(Telnet);
    // Rome is looked up first, so that "New" has its host and could be saved without typing one.
    book.name()->setEditText(u"Rome"_s);
    book.name()->setEditText(name);
    book.box("txtLoginID")->setText(u"typed"_s);
    for (const QString &question : confirmed)
        book.answers.expect(question, Answer::Yes);
    // This box ends a successful save, so it comes after all the questions.
    if (!confirmed.isEmpty())
        book.answers.expect(u"Entry Added"_s);
    if (!declined.isEmpty())
        book.answers.expect(declined, Answer::No);
    book.click(button);
    QVERIFY(!book.window.get());
    // Compares with the "user" column of the current row.
    QTEST(book.current.connection.sUserID, "user");
    QCOMPARE(book.failures(), QStringList());
}

/// The window stays, with what was typed.
void TestAddressBook::refusedWhileLeaving()
{
    Book book(header);
    book.open(Telnet);
    book.name()->setEditText(u"New"_s);
    book.box("txtServer_IP")->setText(u"host"_s);
    // The quote is refused only after the user has agreed to save, so both boxes come, in this
    // order.
    book.box("txtPwd")->setText(u"a\"b"_s);
    book.answers.expect(u"Do you want to save"_s, Answer::Yes);
    book.answers.expect(u"Password holds"_s);
    book.click("cmd_ok");
    QVERIFY(book.window.get());
    QCOMPARE(book.box("txtPwd")->text(), u"a\"b"_s);

    book.box("txtPwd")->setText(u"ab"_s);
    // The refused attempt has stored nothing, so leaving raises the same question again.
    book.answers.expect(u"Do you want to save"_s, Answer::Yes);
    book.answers.expect(u"Entry Added"_s);
    book.click("cmd_ok");
    QVERIFY(!book.window.get());
    QCOMPARE(book.current.connection.sPassword, u"ab"_s);
    QCOMPARE(book.failures(), QStringList());
}

void TestAddressBook::serialSettings()
{
    Book book(header + paris);
    book.open(Modem);
    book.name()->setEditText(u"Paris"_s);
    book.click("cmdConfigure");
    auto *speed = control<QComboBox>(book.window.get(), u"cboSpeed"_s);
    // Looks the speed up by its value, not by its text or place in the list.
    speed->setCurrentIndex(speed->findData(19200));
    // The box stands in the window of the serial settings, whose cmdOk is another button than
    // cmd_ok of the address book.
    press(speed->window(), u"cmdOk"_s);
    // A changed serial setting counts as a change of the entry, just like a typed field.
    QCOMPARE(book.offer(), u"Update Rename"_s);

    book.answers.expect(u"replace the existing"_s, Answer::Yes);
    book.answers.expect(u"Entry Added"_s);
    book.click("cmd_Update");
    QCOMPARE(book.content(), header + with(paris, "1200", "19200"));
    QCOMPARE(book.failures(), QStringList());
}

void TestAddressBook::serialSettingsOnlyLookedAt()
{
    Book book(header + paris);
    book.open(Modem);
    book.name()->setEditText(u"Paris"_s);
    // Going to another kind gives up the choice of Paris, so COM3 must give way to the COM1 of the
    // current connection, and OK must hand back that one.
    book.click("optType_1");
    QVERIFY(control<QLabel>(book.window.get(), u"lbPortModem"_s)->text().startsWith(u"COM1 : 9600"));
    book.click("cmd_ok");
    QCOMPARE(book.current.serial.iCommPort, 1);
    QCOMPARE(book.failures(), QStringList());
}

void TestAddressBook::recovery_data()
{
    QTest::addColumn<QByteArray>("content");
    QTest::addColumn<bool>("hasTemplate");
    QTest::addColumn<QString>("message");
    const QString copied = u"will now save a copy of your corrupted file"_s;
    // A null array: the file does not exist, so there is nothing to copy and the message differs.
    QTest::newRow("missing") << QByteArray() << true << u"must reset your address book"_s;
    QTest::newRow("empty") << QByteArray("") << true << copied;
    // One entry of unknown kind behind a good one is enough to count as corrupted.
    QTest::newRow("unknown kind") << header + rome + with(rome, "2,", "7,") << true << copied;
    // The length is given because the text has a zero byte in it, at which it would otherwise end.
    QTest::newRow("foreign") << QByteArray("PK\3\4\r\n\0\1\xFF", 9) << true << copied;
    QTest::newRow("no template") << header + rome + "2,\"10.1" << false << u"You must re-install Zarvello"_s;
}

void TestAddressBook::recovery()
{
    QFETCH(QByteArray, content);
    QFETCH(bool, hasTemplate);
    QFETCH(QString, message);
    Book book(content);
    if (!hasTemplate)
        book.program.paths.glbBookmarkIniPath += u".gone"_s;
    book.answers.expect(message);
    book.open(Telnet);
    // The book starts anew with nothing but the header, even where the template is gone.
    QCOMPARE(book.content(), header);
    QVERIFY(isPrivate(book.file()));

    // Names of copies that went no finer than the minute would clash here, and the first copy
    // would be lost. Choosing another kind makes the window read the file again.
    if (!content.isNull()) { // once more within the minute
        writeWholeFile(book.file(), content);
        book.answers.expect(message);
        book.click("optType_1");
    }
    const QFileInfoList copies = QDir(book.home()).entryInfoList({u"ZVBookmark61_UserBackup_??????????*.cfg"_s});
    // A missing file leaves no copy; otherwise both rounds must have left one, each with the full
    // content.
    QCOMPARE(copies.size(), content.isNull() ? 0 : 2);
    for (const QFileInfo &copy : copies) {
        QCOMPARE(readWholeFile(copy.filePath()), content);
        QVERIFY(isPrivate(copy.filePath()));
    }
    QCOMPARE(book.failures(), QStringList());
}

/// An entry in the header's place, another that is cut short, line feeds alone, and none at the end.
void TestAddressBook::oddFileKeepsItsLines()
{
    const QByteArray cut = "2,\"host\",\"Cut\",\"2000\"\r\n";
    // Without a header, Paris stands in the first line. The carriage returns are removed, and
    // chopped(1) takes off the last line feed.
    Book book(with(paris + cut + rome, "\r", "").chopped(1));
    book.open(Telnet);
    QCOMPARE(book.names(), QStringList({u"Cut"_s, u"Rome"_s}));
    // The short entry is listed by its name, and fails only when it is chosen and its missing
    // fields are read.
    book.answers.expect(Error(Error::ReadPastEnd).description);
    book.name()->setEditText(u"Cut"_s);

    book.name()->setEditText(u"Rome"_s);
    book.answers.expect(u"Enter new name"_s, u"Roma"_s);
    book.click("cmd_Rename");
    // The rename writes the file with full line ends again, and keeps both the first line and the
    // short entry.
    QCOMPARE(book.content(), paris + cut + with(rome, "Rome", "Roma"));
    QCOMPARE(book.failures(), QStringList());
}

void TestAddressBook::readOnlyFile()
{
    // The superuser may write in spite of the permissions, so the removal would succeed.
    if (geteuid() == 0)
        QSKIP("No file is read-only to the superuser");
    Book book(header + rome);
    QFile::setPermissions(book.file(), QFile::ReadOwner);
    book.open(Telnet);
    book.name()->setEditText(u"Rome"_s);
    book.answers.expect(u"Zarvello will remove"_s);
    // The failure shows only after the user has confirmed, and the file must come out of it whole.
    book.answers.expect(u"problem while\rtrying to remove this item"_s);
    book.click("cmd_remove");
    QCOMPARE(book.content(), header + rome);
    QCOMPARE(book.failures(), QStringList());
}

void TestAddressBook::conversion_data()
{
    QTest::addColumn<QByteArray>("old");
    QTest::addColumn<QByteArray>("before");
    QTest::addColumn<QByteArray>("after");
    QTest::addColumn<bool>("fails");
    QTest::addColumn<bool>("isDone");
    // The old format has another version in its header and lacks the last two fields of each
    // record, which the conversion adds as empty ones.
    const QByteArray old = with(header, "6.1", "5.3") + with(paris + rome, ",\"\",\"\"\r", "\r");
    QTest::newRow("converted") << old << header << header + paris + rome << false << true;
    // A book that already has entries takes none of the old ones, yet the conversion counts as
    // done and is not offered again.
    QTest::newRow("book with entries") << old << header + oslo << header + oslo << false << true;
    QTest::newRow("empty") << QByteArray("") << header << header << false << false;
    // The cut goes through the last record, behind its port. Paris is whole but is not taken over
    // either: the old book is converted entirely or not at all.
    QTest::newRow("cut short") << old.chopped(12) << header << header << true << false;
}

void TestAddressBook::conversion()
{
    QFETCH(QByteArray, old);
    QFETCH(QByteArray, before);
    QFETCH(bool, fails);
    Book book(before);
    writeWholeFile(book.program.paths.glbBookmarkPath, old);
    if (fails)
        book.answers.expect(u"ZVBookmark.CFG"_s);
    // Opening the window is what starts the conversion, so the old file and the expected box must
    // be there before.
    book.open(Modem);
    QTEST(book.content(), "after");
    QTEST(book.store.text(u"Bookmark"_s, u"ConvertfromZV60"_s) == u"True", "isDone");
    QCOMPARE(book.failures(), QStringList());
}

void TestAddressBook::availability()
{
    Book book;
    QVERIFY(IsAddressBookAvailable(book.home()));
    // One folder for each reason: a network path, a folder that is not there, and a folder that
    // exists but has no address book in it.
    const std::pair<QString, QString> folders[] = {{u"\\\\server\\books"_s, u"this drive is not valid"_s},
        {book.home() + u"/gone"_s, u"the folder doesn't exist"_s}, {workFile({}), u"the file doesn't exist"_s}};
    for (const auto &[folder, reason] : folders) {
        book.answers.expect(u"ZVBookmark61.CFG is not accessible\rbecause "_s + reason);
        QVERIFY(!IsAddressBookAvailable(folder));
    }
    QCOMPARE(book.failures(), QStringList());
}

// Gives the program a main() with an application object, which the windows need. The .moc file is
// included below because the class with Q_OBJECT is defined in this source file.
QTEST_MAIN(TestAddressBook)
#include "testaddressbook.moc"
