#include "BFLAYOUT/clsado.h"

#include "BFLAYOUT/survey/records.h"
#include "platform/boxes/boxes.h"
#include "platform/files/files.h"
#include "platform/settings/settings.h"
#include "platform/text/text.h"

#include <algorithm>
#include <QCoreApplication>
#include <QDate>
#include <QDir>
#include <QRegularExpression>

using namespace Qt::StringLiterals;

namespace {

constexpr auto LibraryTitle = "zvLayout80"_L1;

constexpr qint32 NoProvider = -2147467259;
constexpr qint32 NoCurrentRow = 3021;
constexpr qint32 FileExists = 58;

Error noProvider()
{
    return Error(NoProvider,
        u"Connection problem with SQL Server. The server may be down, check with the network administrator"_s);
}

void tell(const QString &text, Icon icon = Icon::None)
{
    dialogs().ask({.text = text, .icon = icon, .title = QCoreApplication::applicationName()});
}

void ShowADOError(const Error &failure)
{
    if (isLockedByAnother(failure))
        tell(u"Cannont access the table, probably locked or open in design monde"_s);
}

/// Where the library may write.
QString libraryFolder()
{
    return QFileInfo(workFile(LibraryTitle)).absolutePath();
}

QString bracketed(const QString &name)
{
    if (!isPlainName(name))
        throw Error(Error::InvalidArgument, u"Not the name of a table or column: "_s + name);
    return u'[' + name + u']';
}

QString quoted(const QString &text, QChar quote)
{
    return quote + replaceAll(text, quote, QString(2, quote)) + quote;
}

/// The database takes no double quote in a statement, so each text that has one is bound.
RecordStatement withTextsBound(const QString &sql)
{
    static const QRegularExpression texts(uR"('(?:[^']++|'')*+'|"(?:[^"]++|"")*+"|\[[^\]]*+\])"_s);
    RecordStatement statement;
    qsizetype done = 0;
    for (const QRegularExpressionMatch &match : texts.globalMatch(sql)) {
        const QString text = match.captured();
        const QChar quote = text.front();
        if (quote == u'[' || !text.contains(u'"'))
            continue;
        statement.sql += sql.sliced(done, match.capturedStart() - done) + u'?';
        statement.values.append(replaceAll(text.sliced(1, text.size() - 2), QString(2, quote), quote));
        done = match.capturedEnd();
    }
    statement.sql += sql.sliced(done);
    return statement;
}

QString SplitFieldSpec(const QString &spec)
{
    const qsizetype bar = spec.indexOf(u'|');
    if (bar < 0)
        throw Error(Error::InvalidArgument, u"No bar between column and type: "_s + spec);
    return bracketed(spec.first(bar)) + u' ' + spec.sliced(bar + 1);
}

QString csvLine(QStringList cells)
{
    for (QString &cell : cells)
        cell = quoted(cell, u'"');
    return cells.join(u',') + "\r\n"_L1;
}

QString textOf(const QVariant &value)
{
    return value.typeId() == QMetaType::Double ? numberText(value.toDouble()) : value.toString();
}

qint32 idOf(const Row &row)
{
    return toInt32(toNumber(textOf(row.value(0))));
}

}

void clsADO::OpenDBADO(QString &DbName, const QString &sPassword, DBFormat DatabaseEngine, const QString &, bool)
{
    cnn.emplace(Connection());
    if (DbName.isEmpty()) {
        GetDBInfo();
        DbName = defaultDatabase();
    }
    if (DatabaseEngine != eJET)
        return tell(noProvider().description, Icon::Critical);
    try {
        cnn->database.emplace(DbName, sPassword);
    } catch (const Error &failure) {
        tell(u"%1 - %2"_s.arg(QString::number(failure.number), failure.description));
    }
}

void clsADO::CloseDBADO()
{
    if (cnn)
        cnn->database.reset();
}

qint32 clsADO::ExecuteSQL(const QString &sSQL)
{
    try {
        const auto [sql, values] = withTextsBound(sSQL);
        database().execute(sql, values);
        return 0;
    } catch (const Error &failure) {
        return failure.number;
    }
}

void clsADO::SetAppInfo(const QString &DbName)
{
    Settings settings(LibraryTitle);
    if (!settings.text(u"Control"_s, u"Title"_s).isEmpty())
        return;
    settings.setTexts({
        {u"Control"_s, u"Title"_s, LibraryTitle},
        {u"Control"_s, u"Version"_s, QStringLiteral(ZARVELLO_VERSION)},
        {u"Install"_s, u"Date"_s, QDate::currentDate().toString(u"dd/MM/yyyy")},
        {u"Install"_s, u"AppPath"_s, libraryFolder()},
        {u"Install"_s, u"Copyright"_s, {}}, // the library carries no notice
        {u"Data"_s, u"DBName"_s, DbName},
        {u"Data"_s, u"DBPath"_s, libraryFolder() + "/Data"_L1},
    });
}

void clsADO::GetDBInfo()
{
    const Settings settings(LibraryTitle);
    DBPath = settings.text(u"Data"_s, u"DBPath"_s);
    DBFileName = settings.text(u"Data"_s, u"DBName"_s);
}

QString clsADO::defaultDatabase()
{
    clsADO access;
    access.GetDBInfo();
    return access.DBPath + u'/' + access.DBFileName;
}

int clsADO::HowManyData(const QString &tblName, const QString &sWhere)
{
    if (!isPlainName(tblName))
        return 0;
    const bool lacksKeyword = !sWhere.isEmpty() && !sWhere.contains(u"WHERE", Qt::CaseInsensitive);
    return HowManyDataSQL(u"SELECT * FROM "_s + bracketed(tblName) + (lacksKeyword ? " WHERE "_L1 : " "_L1) + sWhere);
}

int clsADO::HowManyDataSQL(const QString &sSQLtoCount)
{
    try {
        return int(query(sSQLtoCount).size());
    } catch (const Error &failure) {
        ShowADOError(failure);
        return 0;
    }
}

QVariant clsADO::GetDataSQL(const QString &sSQL)
{
    try {
        const auto rows = query(sSQL);
        return isRSEmpty(rows) ? NoRow : rows.first().value(0);
    } catch (const Error &failure) {
        tell(failure.description);
        ShowADOError(failure);
        return {};
    }
}

bool clsADO::isAdmin(const QString &UserName)
{
    const QVariant right = GetDataSQL(u"Select [ADM_Right] FROM [User] WHERE [Usr_UserName]="_s + PutQuotes(UserName));
    return right == -1 || right == 1; // true, as clients write it and as the database does
}

QString clsADO::GetUserPassword(
    const QString &UserName, const QString &fldName, const QString &fldPass, const QString &tblName)
{
    try {
        const QString select = fldName.isEmpty()
            ? u"SELECT [Usr_Password] FROM [USER] WHERE [Usr_UserName] = ?"_s
            : u"SELECT %1 FROM %2 WHERE %3 = ?"_s.arg(bracketed(fldPass), bracketed(tblName), bracketed(fldName));
        const auto rows = database().query(select, {UserName});
        return isRSEmpty(rows) ? GetNoPasswordMessage() : textOf(rows.first().value(0));
    } catch (const Error &failure) {
        tell(QString::number(failure.number) + "\r\n"_L1 + failure.description);
        return {};
    }
}

QString clsADO::GetNoPasswordMessage()
{
    return u"-No password found-"_s;
}

qint32 clsADO::CreateNextID(const QString &sTbl, const QString &sFld, clsADO &cAdoLocal)
{
    if (!cnn) {
        tell(u"Aucune connection n'a été établi!"_s);
        return 0;
    }
    try {
        const auto rows =
            cAdoLocal.query(u"SELECT %1 FROM %2 ORDER BY %1 DESC LIMIT 1"_s.arg(bracketed(sFld), bracketed(sTbl)));
        return isRSEmpty(rows) ? 1 : toInt32(idOf(rows.first()) + 1.0);
    } catch (const Error &) {
        return 0;
    }
}

bool clsADO::isTableExist(clsADO &cAdotmp, const QString &sTable)
{
    return isPlainName(sTable) && cAdotmp.ExecuteSQL(u"SELECT * FROM %1 LIMIT 1"_s.arg(bracketed(sTable))) == 0;
}

void clsADO::DropTable(const QString &tblName)
{
    if (isPlainName(tblName))
        ExecuteSQL(u"DROP TABLE "_s + bracketed(tblName));
}

qint32 clsADO::GetPreviousNextID(const QString &sSQL, qint32 lCurrentID, eDirection iDirection)
{
    const auto rows = query(sSQL);
    if (isRSEmpty(rows))
        return NoRow;
    if (iDirection != ePrevious && iDirection != eNext)
        return 0;

    // An unknown ID stands behind the last row.
    const auto current = std::ranges::find(rows, lCurrentID, idOf) - rows.begin();
    const auto neighbour = iDirection == ePrevious ? current - 1 : current + 1;
    return neighbour >= 0 && neighbour < rows.size() ? idOf(rows[neighbour]) : lCurrentID;
}

void clsADO::ExportToCSV(QString &sPath, QString &sFileName, const QString &sSQL)
{
    const auto [sql, values] = withTextsBound(sSQL);
    const auto rows = database().query(sql, values);
    if (!sPath.endsWith(u'/') && !sPath.endsWith(QDir::separator()))
        sPath += u'/';
    if (!sFileName.contains(u".csv", Qt::CaseInsensitive))
        sFileName += u".csv";

    QString text = csvLine(database().columnsOfQuery(sql, values));
    for (const Row &row : rows) {
        QStringList cells;
        std::ranges::transform(row.values(), std::back_inserter(cells), textOf);
        text += csvLine(cells);
    }
    writeWholeFile(sPath + sFileName, toAnsi(text));
    if (isRSEmpty(rows))
        throw Error(NoCurrentRow, u"No current record"_s);
}

void clsADO::CreateDatabase(const QString &DbName, AccessVersion DBVersion)
{
    if (DBVersion != Access2000)
        throw noProvider();
    const QString file = libraryFolder() + u'/' + DbName;
    if (QFile::exists(file))
        throw Error::ofFile(FileExists, file, u"Database already exists"_s);
    Database::create(file, {});
}

void clsADO::CreateTable(const QString &DbName, const QString &tblName, const QStringList &fldName,
    const QString &PrimaryKey, const QString &sPassword)
{
    QStringList parts;
    std::ranges::transform(fldName, std::back_inserter(parts), SplitFieldSpec);
    if (!PrimaryKey.isEmpty())
        parts.append(PrimaryKey);
    const QString statement = u"CREATE TABLE %1 (%2)"_s.arg(bracketed(tblName), parts.join(u','));

    QString file = libraryFolder() + u'/' + DbName;
    clsADO access;
    access.OpenDBADO(file, sPassword);
    access.ExecuteSQL(statement);
}

QString clsADO::GetSQL(QString &sqlFileName)
{
    sqlFileName = u"SQL/%1.SQL"_s.arg(sqlFileName);
    QString statement;
    for (LineReader file(sqlFileName); !file.atEnd();)
        statement += u' ' + file.readLine();
    return trimBlanks(statement);
}

QString clsADO::PutQuotes(const QString &txtToQuote, bool isSQLServer)
{
    return quoted(txtToQuote, isSQLServer ? u'\'' : u'"');
}

QString clsADO::DoubleSingleQuote(const QString &sText)
{
    return replaceAll(sText, u"'"_s, u"''"_s);
}

QString clsADO::ReplaceCharBy(QString &sText, const QString &sSource, const QString &sByWhat)
{
    if (sSource.size() == 1 && !sByWhat.isEmpty())
        sText.replace(sSource.front(), sByWhat.front());
    return sText;
}

Database &clsADO::database()
{
    if (!cnn || !cnn->database)
        throw Error(Error::ObjectNotSet, u"The connection is not open"_s);
    return *cnn->database;
}

QList<Row> clsADO::query(const QString &sql)
{
    const RecordStatement statement = withTextsBound(sql);
    return database().query(statement.sql, statement.values);
}
