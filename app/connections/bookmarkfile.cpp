#include "app/connections/bookmarkfile.h"

#include "app/connections/bookmarkkeys.h"
#include "app/terminal/connectionsettings.h"
#include "platform/boxes/boxes.h"
#include "platform/error/error.h"
#include "platform/files/files.h"
#include "platform/settings/settings.h"
#include "platform/text/text.h"

#include <algorithm>
#include <QDateTime>
#include <QDir>
#include <QFileInfo>
#include <QRegularExpression>

using namespace Qt::StringLiterals;

// "ZV Bookmark 6.1"
// 0,"5551234","Paris","2000","PASSWORD",0,1,9600,8,"n",1,1,0,"","CUSTOM 2"
// 2,"10.1.2.3","Rome","2000","PASSWORD",4,23,"service","SERVER PASSWORD","","CUSTOM 2"

namespace {

using namespace ConnType;

/// Places in a record. Those behind the emulation depend on the kind.
enum Place { KindField, Address, Name, User, Password, Emulation };
enum SerialPlace { CommPort = Emulation + 1, Bauds, Databits, Parity, Stopbit, Echo, Flow, SerialCustom };
enum NetworkPlace { Port = Emulation + 1, ServerUser, ServerPassword, NetworkCustom };

const QString defaultHeader = u"\"ZV Bookmark 6.1\""_s;

QString quoted(const QString &text)
{
    return u'"' + text + u'"';
}

/// The fields of a line as they are written, quotes included. So a record that is only copied cannot change.
class Record {
public:
    explicit Record(const QString &line)
    {
        static const QRegularExpression field(u"(?:^|,) *(\"[^\"]*\"|)([^,]*)"_s);
        for (const QRegularExpressionMatch &match : field.globalMatch(line))
            fields.append(match.captured(1) + match.captured(2));
    }

    QString text(int place) const
    {
        if (place >= fields.size())
            throw Error(Error::ReadPastEnd);
        const QString &field = fields[place];
        return field.startsWith(u'"') ? field.section(u'"', 1, 1) : trimBlanks(field);
    }

    double number(int place) const { return text(place).isEmpty() ? 0 : toNumber(text(place)); }
    int whole(int place) const { return toInt32(number(place)); }
    int kind() const { return whole(KindField); }
    QString name() const { return trimBlanks(text(Name)); }
    bool is(int wantedKind, const QString &wanted) const
    {
        return kind() == wantedKind && name() == trimBlanks(wanted);
    }

    QStringList fields;
};

struct Book {
    QString header;
    QList<Record> records;
};

/// Whatever an editor has made of the line ends.
QStringList linesOf(const QString &file)
{
    return withLineBreaks(fromAnsi(readWholeFile(file))).split(u'\n', Qt::SkipEmptyParts);
}

Book readBook(const QString &file)
{
    QStringList lines = linesOf(file);
    if (lines.isEmpty())
        throw Error(Error::ReadPastEnd);
    Book book{.header = lines.takeFirst()};
    for (const QString &line : std::as_const(lines))
        book.records.append(Record(line));
    return book;
}

void writeBook(const QString &file, const Book &book)
{
    QString text = book.header + u"\r\n"_s;
    for (const Record &record : book.records)
        text += record.fields.join(u',') + u"\r\n"_s;
    writeWholeFile(file, toAnsi(text), FileReplacement::OwnerOnly);
}

/// False: there was no such entry.
bool removeRecords(Book &book, int kind, const QString &name)
{
    if (book.records.removeIf([&](const Record &record) { return record.is(kind, name); }) == 0)
        return false;
    for (Record &record : book.records)
        if (record.kind() == Rlogin && record.fields.value(Port) == quoted({}))
            record.fields[Port] = u"0"_s;
    return true;
}

QString addressBookKey()
{
    return secret(u"AddressBookKey"_s);
}

/// Without the texts that its kind of line has no use for.
tConnection storedPartOf(tConnection connection)
{
    if (connection.lgConnType == Direct)
        connection.sPhoneOrHost.clear();
    if (connection.lgConnType != Telnet) {
        connection.sServerUserID.clear();
        connection.sServerPassword.clear();
    }
    return connection;
}

Record recordOf(const tBookmark &entry)
{
    const tConnection connection = storedPartOf(entry.connection);
    const tSerialSettings &serial = entry.serial;
    const auto scrambled = [key = addressBookKey()](const QString &text) { return quoted(XorScrambleText(text, key)); };

    QStringList fields = {numberText(connection.lgConnType), quoted(connection.sPhoneOrHost), quoted(entry.sName),
        quoted(connection.sUserID), scrambled(connection.sPassword), numberText(connection.lgEmulation)};
    if (connection.lgConnType < Telnet)
        fields << numberText(serial.iCommPort) << numberText(serial.lgBauds) << numberText(serial.iDatabits)
               << quoted(serial.sParity) << numberText(serial.dStopbit) << numberText(serial.lgEcho)
               << numberText(serial.lgHandshaking);
    else
        fields << (connection.lgConnType == Rlogin ? quoted({}) : numberText(connection.lgPort))
               << quoted(connection.sServerUserID) << scrambled(connection.sServerPassword);
    fields << quoted(connection.sCustom1) << scrambled(connection.sCustom2);
    return Record(fields.join(u','));
}

tBookmark entryOf(const Record &record)
{
    const auto plain = [&, key = addressBookKey()](int place) { return XorUnscrambleText(record.text(place), key); };
    tBookmark entry{.sName = record.name(),
        .connection = {.sUserID = record.text(User),
            .sPassword = plain(Password),
            .sPhoneOrHost = record.text(Address),
            .lgEmulation = record.whole(Emulation),
            .lgConnType = record.kind()}};
    int custom = NetworkCustom;
    if (record.kind() < Telnet) {
        entry.serial = {.iCommPort = record.whole(CommPort),
            .lgBauds = record.whole(Bauds),
            .iDatabits = record.whole(Databits),
            .sParity = record.text(Parity),
            .dStopbit = record.number(Stopbit),
            .lgHandshaking = record.whole(Flow),
            .lgEcho = record.whole(Echo)};
        custom = SerialCustom;
    } else {
        entry.connection.lgPort = record.whole(Port);
        entry.connection.sServerUserID = record.text(ServerUser);
        entry.connection.sServerPassword = plain(ServerPassword);
    }
    entry.connection.sCustom1 = record.text(custom);
    entry.connection.sCustom2 = plain(custom + 1);
    return entry;
}

/// The scrambled texts of an entry, and whose they are. Empty when it has none, as a line that is no whole entry.
QString passwordsOf(const Record &record)
{
    const int custom = record.kind() < Telnet ? int{SerialCustom} : int{NetworkCustom};
    if (record.fields.size() <= custom + 1)
        return {};
    QString texts = record.text(Password) + record.text(custom + 1);
    if (custom == NetworkCustom)
        texts += record.text(ServerPassword);
    return texts.isEmpty() ? texts : numberText(record.kind()) + record.name() + texts;
}

bool fitsBetweenQuotes(const QString &text)
{
    return !text.contains(u'"') && !text.contains(u'\r') && !text.contains(u'\n') && fromAnsi(toAnsi(text)) == text;
}

/// Earlier versions read the codes 128 to 159 back as other characters.
bool survivesScrambling(const QString &text)
{
    const auto isUnsafe = [](uchar code) { return code >= 128 && code < 160; };
    return fitsBetweenQuotes(text) && std::ranges::none_of(toAnsi(text), isUnsafe)
        && fitsBetweenQuotes(XorScrambleText(text, addressBookKey()));
}

/// Names go down to the minute only, and no copy is ever written over.
void keepDatedCopy(const QString &file)
{
    const QString stem = QFileInfo(file).dir().filePath(
        u"ZVBookmark61_UserBackup_"_s + QDateTime::currentDateTime().toString(u"ddMMyyHHmm"_s));
    QString copy = stem + u".cfg"_s;
    for (int number = 2; QFile::exists(copy); ++number)
        copy = u"%1_%2.cfg"_s.arg(stem, QString::number(number));
    writeWholeFile(copy, readWholeFile(file), FileReplacement::OwnerOnly);
}

Box recoveryBox(bool hasFile, bool hasTemplate)
{
    const QString problem = u"A problem occured while opening your address book.\r"_s;
    if (!hasTemplate)
        return {problem + u"Back-up file is missing from your PC. You must re-install Zarvello"_s, Icon::Exclamation};
    if (!hasFile)
        return {problem + u"Zarvello must reset your address book"_s, Icon::Information};
    return {problem
            + u"Zarvello will now save a copy of your corrupted file and \r"
              "will reset your address book - If you wish to recover your data\r"
              "please contact your local Zarvello support team"_s,
        Icon::Information};
}

QString whyNotAccessible(const QString &folder, const QString &file)
{
    if (!QDir::isAbsolutePath(folder) || folder.startsWith(u"\\\\"))
        return u"because this drive is not valid\r"
               "Please, map the drive correctly or change the path from the System Defaults screen"_s;
    if (!QFileInfo(folder).isDir())
        return u"because the folder doesn't exist\rPlease, change the path from the System Defaults screen"_s;
    if (!QFile::exists(file))
        return u"because the file doesn't exist\r"
               "Copy the file in this folder or change the path from the System Defaults screen"_s;
    return {};
}

}

QString XorScrambleText(const QString &text, const QString &key)
{
    const int mask = key.toInt();
    if (mask < 128 || mask > 255)
        throw Error(Error::InvalidArgument, u"Error: Enter a value for XOR"_s);
    QByteArray bytes = toAnsi(text);
    for (char &byte : bytes)
        byte = static_cast<char>(byte ^ mask);
    return fromAnsi(bytes);
}

QString XorUnscrambleText(const QString &text, const QString &key)
{
    return XorScrambleText(text, key);
}

QString faultOfBookmark(const tBookmark &entry)
{
    const tConnection connection = storedPartOf(entry.connection);
    const struct {
        QString label;
        const QString &text;
        bool (*canBeStored)(const QString &);
    } texts[] = {
        {u"Customer Name"_s, entry.sName, fitsBetweenQuotes},
        {connection.lgConnType == Modem ? u"PhoneNo"_s : u"Server Name/IP"_s, connection.sPhoneOrHost,
            fitsBetweenQuotes},
        {u"Login ID"_s, connection.sUserID, fitsBetweenQuotes},
        {u"Password"_s, connection.sPassword, survivesScrambling},
        {u"Custom Field 1"_s, connection.sCustom1, fitsBetweenQuotes},
        {u"Custom Field 2"_s, connection.sCustom2, survivesScrambling},
        {u"Server User"_s, connection.sServerUserID, fitsBetweenQuotes},
        {u"Server Pwd"_s, connection.sServerPassword, survivesScrambling},
    };
    try {
        for (const auto &[label, text, canBeStored] : texts)
            if (!canBeStored(text))
                return u"The value entered for %1 holds a character that the address book cannot store,\r"
                       "such as a double quote.\r\rChange it and retry"_s.arg(label);
    } catch (const Error &noKey) {
        return noKey.description;
    }
    return {};
}

QStringList bookmarkNames(const QString &file, int kind)
{
    QStringList names;
    for (const Record &record : readBook(file).records) {
        const QString name = record.name();
        if (record.kind() < Modem || record.kind() > Ssh)
            throw Error(Error::NoSuchItem);
        if (record.kind() == kind && !name.isEmpty())
            names.append(name);
    }
    std::ranges::stable_sort(
        names, [](const QString &one, const QString &other) { return one.compare(other, Qt::CaseInsensitive) < 0; });
    return names;
}

tBookmark readBookmark(const QString &file, int kind, const QString &name)
{
    for (const Record &record : readBook(file).records) {
        if (!record.is(kind, name))
            continue;
        tBookmark entry = entryOf(record);
        entry.hasLostPasswords = BookmarkKeys(file, addressBookKey()).isOfOtherKey(passwordsOf(record));
        if (entry.hasLostPasswords)
            entry.connection.sPassword = entry.connection.sServerPassword = entry.connection.sCustom2 = QString();
        return entry;
    }
    throw Error(Error::ReadPastEnd);
}

void noteBookmarkKeys(const QString &file)
{
    try {
        const QString key = addressBookKey();
        XorScrambleText({}, key); // fails without a key
        QStringList passwords;
        for (const Record &record : readBook(file).records)
            passwords.append(passwordsOf(record));
        passwords.removeAll(QString());
        BookmarkKeys(file, key).note(passwords);
    } catch (const Error &failure) { // the passwords can be read all the same
        qWarning("noteBookmarkKeys: %s", failure.what());
    }
}

bool BookmarkFileHasRloginEntry(const QString &file)
{
    return std::ranges::any_of(readBook(file).records, [](const Record &record) { return record.kind() == Rlogin; });
}

void AppendBookmarkEntry(const QString &file, const tBookmark &entry, const QStringList &replacedNames)
{
    if (const QString fault = faultOfBookmark(entry); !fault.isEmpty())
        throw Error(Error::InvalidArgument, fault);
    Book book = readBook(file);
    for (const QString &name : replacedNames)
        removeRecords(book, entry.connection.lgConnType, name);
    book.records.append(recordOf(entry));
    writeBook(file, book);
}

void removeFromBookmarkFile(const QString &file, const QString &name, int kind)
{
    Book book = readBook(file);
    if (removeRecords(book, kind, name))
        writeBook(file, book);
    else
        dialogs().ask({.text = u'%' + name + u"% has not been found\rNo change done"_s, .icon = Icon::Exclamation});
}

void resetBookmarkFile(const QString &file, const QString &templateFile)
{
    const bool hasTemplate = QFile::exists(templateFile) && !linesOf(templateFile).isEmpty();
    writeBook(file, hasTemplate ? readBook(templateFile) : Book{.header = defaultHeader});
}

bool RecoverBookmarkFile(const QString &file, const QString &templateFile)
{
    const bool hasFile = QFile::exists(file);
    dialogs().ask(recoveryBox(hasFile, QFile::exists(templateFile)));
    try {
        if (hasFile)
            keepDatedCopy(file);
        resetBookmarkFile(file, templateFile);
        return true;
    } catch (const Error &failure) {
        dialogs().ask({.text = u"An error has occured while resetting the address book file\r"_s
                + (failure.number == Error::FileAlreadyOpen ? u"Ensure all the files are closed and repeat action"_s
                                                            : u"Please, contact your local Zarvello support team"_s),
            .icon = Icon::Exclamation});
        return false;
    }
}

bool ConvertOldBookmarkFile(const QString &oldFile, const QString &newFile)
{
    if (linesOf(oldFile).isEmpty())
        return false;
    if (QFile::exists(newFile) && linesOf(newFile).size() > 1)
        return true;

    Book book = readBook(oldFile);
    book.header.replace(u"5.3"_s, u"6.1"_s);
    for (Record &record : book.records) {
        // The older records end in front of the two custom fields.
        if (record.fields.size() != (record.kind() == Telnet ? int{NetworkCustom} : int{SerialCustom}))
            throw Error::ofFile(Error::ReadPastEnd, oldFile);
        record.fields << quoted({}) << quoted({});
    }
    writeBook(newFile, book);
    return true;
}

bool IsAddressBookAvailable(const QString &folder)
{
    const QString file = folder + QDir::separator() + BookmarkFileName.toString();
    const QString reason = whyNotAccessible(folder, file);
    if (!reason.isEmpty())
        dialogs().ask(
            {.text = u"Your address book "_s + file + u" is not accessible\r"_s + reason, .icon = Icon::Exclamation});
    return reason.isEmpty();
}
