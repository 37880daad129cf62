#pragma once

#include "BFLAYOUT/export.h"
#include "platform/components/components.h"
#include "platform/database/database.h"

#include <optional>

/// General access to one database file, for the library's clients.
///
/// Statements are the caller's own SQL; a text between double quotes in them is a value. Names of tables and columns
/// that come as arguments are made of letters, digits and "_".
class BFLAYOUT_EXPORT clsADO : public Component {
    Q_OBJECT
public:
    enum DBFormat { eJET, eODBC, eFoxPro };
    enum AccessVersion { Access2000, Access97, AccessXP };
    enum eDirection { ePrevious, eNext };

    /// The answer where a query has no row.
    static constexpr int NoRow = -2;

    struct Connection {
        std::optional<Database> database; ///< none while it is closed
    };
    std::optional<Connection> cnn; ///< none before the first OpenDBADO

    // The default database, as GetDBInfo reads it.
    QString DBPath;
    QString DBFileName;

    // The connection. Failures are shown, not thrown.

    /// An empty name becomes that of the default database. Only eJET, the system's own kind of file, can be opened.
    void OpenDBADO(QString &DbName, const QString &sPassword = {}, DBFormat DatabaseEngine = eJET,
        const QString &sSourcePath = {}, bool isExclusive = false);
    void CloseDBADO();

    /// 0, or the number of the failure, which is not shown.
    qint32 ExecuteSQL(const QString &sSQL);

    // The library's own settings.

    /// Notes version, folder and default database, once for each user.
    void SetAppInfo(const QString &DbName);
    void GetDBInfo();

    /// The path of the default database.
    static QString defaultDatabase();

    // Queries. These throw nothing.

    /// The condition may come with or without its WHERE. 0 after a failure.
    int HowManyData(const QString &tblName, const QString &sWhere = {});
    int HowManyDataSQL(const QString &sSQLtoCount);

    /// The first value of the first row, or NoRow. Invalid after a failure, which is shown.
    QVariant GetDataSQL(const QString &sSQL);

    bool isAdmin(const QString &UserName);

    /// From the table USER unless fldName names the column of another one. Empty after a failure, which is shown.
    QString GetUserPassword(
        const QString &UserName, const QString &fldName = {}, const QString &fldPass = {}, const QString &tblName = {});
    static QString GetNoPasswordMessage();

    /// One above the largest value of a column in cAdoLocal's database, 1 for an empty table, 0 after a failure.
    qint32 CreateNextID(const QString &sTbl, const QString &sFld, clsADO &cAdoLocal);

    static bool isTableExist(clsADO &cAdotmp, const QString &sTable);
    static bool isRSEmpty(const QList<Row> &RS) { return RS.isEmpty(); }

    void DropTable(const QString &tblName);

    // These throw.

    /// The value in the first column of the row before or behind that of an ID; at either end the ID itself.
    qint32 GetPreviousNextID(const QString &sSQL, qint32 lCurrentID, eDirection iDirection);

    /// The column names and the rows, each value quoted. Folder and name come back as they were completed.
    void ExportToCSV(QString &sPath, QString &sFileName, const QString &sSQL);

    /// An empty file without a password in the library's folder. Only Access2000 can be made.
    static void CreateDatabase(const QString &DbName, AccessVersion DBVersion);

    /// In a file of the library's folder. Each column is "name|type"; PrimaryKey is a constraint in SQL.
    static void CreateTable(const QString &DbName, const QString &tblName, const QStringList &fldName,
        const QString &PrimaryKey = {}, const QString &sPassword = {});

    /// The lines of "SQL/name.SQL" below the current folder as one. The name becomes that path.
    static QString GetSQL(QString &sqlFileName);

    // Texts.

    /// As a value in a statement, whatever it holds: quotes within it are doubled.
    static QString PutQuotes(const QString &txtToQuote, bool isSQLServer = false);

    /// For a text that the caller puts between single quotes himself.
    static QString DoubleSingleQuote(const QString &sText);

    /// Puts the first character of sByWhat in place of each sSource, which is one character.
    static QString ReplaceCharBy(QString &sText, const QString &sSource, const QString &sByWhat);

private:
    Database &database();
    QList<Row> query(const QString &sql);
};
