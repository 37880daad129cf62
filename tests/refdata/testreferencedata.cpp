#include "platform/database/database.h"
#include "platform/files/files.h"
#include "platform/settings/settings.h"
#include "tests/support/installeddata.h"

#include <QDirIterator>
#include <QSet>
#include <QTest>

using namespace Qt::StringLiterals;

/// Faults that somebody who edits the reference data can make without noticing.
class TestReferenceData : public QObject {
    Q_OBJECT
private Q_SLOTS:
    void initTestCase();
    void rules_data();
    void rules();
    void networkGroupsHavePlaces_data();
    void networkGroupsHavePlaces();
    void configFilesEndLinesWithCrLf();

private:
    void addListItems(const QString &table, const QString &key, const QString &column);
    void addConstants();
    void addTargetReleases();
    void addCards();

    InstalledData m_installed;
    QString m_password = secret(u"DatabasePassword"_s);
    Database m_main{m_installed.paths.glbMainDbPath, m_password};
};

/// The rules below are queries on the main database. What they need of other files goes into tables of this connection.
void TestReferenceData::initTestCase()
{
    m_main.runScript(uR"(
        CREATE TEMP TABLE TARGET (RELEASE TEXT);
        CREATE TEMP TABLE CARD (CODE TEXT);
        CREATE TEMP TABLE CONSTANT (NAME TEXT, VALUE TEXT);
        CREATE TEMP TABLE ITEM (LIST TEXT, OWNER TEXT, ITEM TEXT);
        CREATE TEMP VIEW REGION AS SELECT REGION FROM CTRY_SITE UNION VALUES ('DSN-NA'), ('DSN-INTER');
        CREATE TEMP VIEW SITE AS SELECT SITE FROM CTRY_SITE UNION VALUES ('DSN-NA'), ('DSN-INTER');
        CREATE TEMP VIEW SIZE AS SELECT 'VEL2' AS TYPE UNION SELECT 'LARGE';
        CREATE TEMP VIEW SYSTEM_TYPE AS SELECT VERSION, MODEL, DISPLAY_SW0 AS NAME FROM SYSTEM_DEF
            UNION SELECT VERSION, MODEL, DISPLAY_SW3 FROM SYSTEM_DEF
            UNION SELECT VERSION, MODEL, DISPLAY_SW4 FROM SYSTEM_DEF;
        CREATE TEMP VIEW FIXED_NAME (PKG_NO, MNE) AS VALUES (0, 'BASIC'), (1, 'OPTF'), (68, 'ATVN'), (69, 'ACDR'),
            (106, 'SLP'), (122, 'COMDT'), (131, 'SUPP'), (332, 'CNUMB'), (333, 'CNAME'), (364, 'NMCE'), (370, 'MSMN'),
            (404, 'GRPRIM'), (405, 'GRSEC');
    )"_s);
    addTargetReleases();
    addCards();
    addConstants();
    addListItems(u"PKG_OPTION_EXCEPTION"_s, u"RELEASE || TYPE || SITE"_s, u"OPTION_PKG"_s);
    addListItems(u"PKG_OPTION_EXCEPTION"_s, u"RELEASE || TYPE || SITE"_s, u"EXCEPTION_PKG"_s);
    addListItems(u"CROSSREF_MNE_ENGCODE"_s, u"ZV_MNE"_s, u"Eng_Code"_s);
    addListItems(u"CONSTANT"_s, u"NAME"_s, u"VALUE"_s);
}

void TestReferenceData::addTargetReleases()
{
    m_main.execute(u"INSERT INTO TARGET VALUES ('25.40')"_s);
    const QString targets = u"SELECT Target1 AS T FROM UPG_ROUTES UNION SELECT Target2 FROM UPG_ROUTES"_s;
    Database scripts(m_installed.paths.glbScriptsDbPath, m_password);
    for (const Row &row : scripts.query(u"SELECT T FROM (%1) WHERE T GLOB '[0-9]*'"_s.arg(targets)))
        m_main.execute(u"INSERT INTO TARGET VALUES (?)"_s, row.values());
}

void TestReferenceData::addCards()
{
    Database descriptions(m_installed.paths.glbEngCodeDbPath, m_password);
    for (const Row &row : descriptions.query(u"SELECT ENG_CODE FROM IPE_CARD_DESCRIPTION"_s))
        m_main.execute(u"INSERT INTO CARD VALUES (?)"_s, row.values());
}

void TestReferenceData::addConstants()
{
    QFile file(installedFile(u"Config/constants.tsv"_s));
    QVERIFY(file.open(QIODevice::ReadOnly));
    const QString content = QString::fromUtf8(file.readAll());
    for (const QString &line : content.split(u'\n', Qt::SkipEmptyParts))
        m_main.execute(u"INSERT INTO CONSTANT VALUES (?, ?)"_s, {line.section(u'\t', 0, 0), line.section(u'\t', 1, 1)});
}

void TestReferenceData::addListItems(const QString &table, const QString &key, const QString &column)
{
    for (const Row &row : m_main.query(u"SELECT %2, %3 FROM %1"_s.arg(table, key, column)))
        for (const QString &item : row.value(1).toString().split(u';', Qt::SkipEmptyParts))
            m_main.execute(u"INSERT INTO ITEM VALUES (?, ?, ?)"_s, {column, row.value(0), item});
}

/// Each query finds the rows that break the rule.
void TestReferenceData::rules_data()
{
    QTest::addColumn<QString>("faults");

    QTest::newRow("packages for each target release, size and region")
        << "SELECT * FROM TARGET, SIZE, REGION EXCEPT SELECT RELEASE, TYPE, COUNTRY FROM FEATURES_SETS";
    QTest::newRow("optional packages for each target release, size and site")
        << "SELECT * FROM TARGET, SIZE, SITE EXCEPT SELECT RELEASE, TYPE, SITE FROM PKG_OPTION_EXCEPTION";
    QTest::newRow("service levels for each target release")
        << "SELECT RELEASE FROM TARGET EXCEPT SELECT RELEASE FROM FEAT_LEVEL";
    QTest::newRow("generic's packages for each target release")
        << "SELECT VERSION, TARGET.RELEASE FROM GENERIC, TARGET EXCEPT SELECT VERSION, RELEASE FROM SYSTEM_FEATURES";

    QTest::newRow("package numbers run from 0 without a gap")
        << "SELECT RELEASE, TYPE, COUNTRY FROM FEATURES_SETS GROUP BY 1, 2, 3 HAVING max(PKG_NO) >= count(*)";
    QTest::newRow("packages fit into the grid")
        << "SELECT RELEASE, PKG_NO FROM FEATURES_SETS WHERE RELEASE IN ('24.00', '25.00') AND PKG_NO >= 400";
    QTest::newRow("a package name stands once")
        << "SELECT RELEASE, MNE FROM FEATURES_SETS GROUP BY RELEASE, TYPE, COUNTRY, MNE HAVING count(*) > 1";
    QTest::newRow("packages that the program knows by name")
        << "SELECT s.PKG_NO, s.MNE FROM FEATURES_SETS s JOIN FIXED_NAME f USING (PKG_NO) WHERE s.MNE <> f.MNE";
    QTest::newRow("names that a package listing would misread")
        << "SELECT s.MNE FROM FEATURES_SETS s, FIXED_NAME f WHERE s.MNE LIKE '%_' || f.MNE OR s.MNE LIKE '%REQ%' "
           "OR s.MNE LIKE '%ZZZZZ%' OR s.MNE LIKE 'PAGE%' OR s.MNE LIKE '% %'";
    QTest::newRow("retired packages in a service level")
        << "SELECT RELEASE, PKG_NO FROM FEATURES_SETS WHERE STATUS = 'RETIRED' "
           "AND 'YES' IN (LEVEL1, LEVEL2, LEVEL3, LEVEL4, LEVEL5, LEVEL6, LEVEL7)";
    QTest::newRow("optional packages are described")
        << "SELECT OWNER, ITEM FROM ITEM WHERE LIST = 'OPTION_PKG' AND ITEM + 0 NOT IN "
           "(SELECT FEAT_NUM FROM FEAT_DESCRIPTION)";
    QTest::newRow("optional packages are no exceptions")
        << "SELECT OWNER, ITEM FROM ITEM WHERE LIST = 'OPTION_PKG' "
           "INTERSECT SELECT OWNER, ITEM FROM ITEM WHERE LIST = 'EXCEPTION_PKG'";
    QTest::newRow("descriptions bear the package's name")
        << "SELECT FEAT_NUM, MNE FROM FEAT_DESCRIPTION "
           "EXCEPT SELECT PKG_NO, MNE FROM FEATURES_SETS WHERE PKG_NO > 0";
    QTest::newRow("other spellings are of known packages")
        << "SELECT PKG_MNE FROM MULTI_MNE_PKG WHERE PKG_NUMBER NOT IN (SELECT PKG_NO FROM FEATURES_SETS)";

    QTest::newRow("sites that the program knows by name")
        << "VALUES ('US'), ('Canada'), ('U.K. - JW'), ('Australia/NewZealand') EXCEPT SELECT SITE FROM CTRY_SITE";
    QTest::newRow("first release with feature packages")
        << "SELECT SITE FROM CTRY_SITE WHERE FBP_TYPE || FBP_TYPE_ISSUE NOT IN ('2400', '2500', '2530', '2600')";

    QTest::newRow("loop limits are numbers or X, small systems have a number")
        << "SELECT VERSION, MAXLOOPS FROM GENERIC JOIN SYSTEM_DEF USING (VERSION) "
           "WHERE MAXLOOPS = '' OR MAXLOOPS GLOB '*[^0-9]*' AND (MAXLOOPS <> 'X' OR SYSTEM_SIZE = 1)";
    QTest::newRow("each type name has its modules")
        << "SELECT VERSION + 0, NAME FROM SYSTEM_TYPE WHERE NAME <> 'N/A' EXCEPT "
           "SELECT VERSION + 0, SYSTEM FROM PABX_STRUCTURE";
    QTest::newRow("network modules have slots for data-link cards")
        << "SELECT CORENET FROM PABX_STRUCTURE WHERE CORENET <> 'X' UNION "
           "SELECT NETWORK FROM PABX_STRUCTURE WHERE NETWORK <> 'X' EXCEPT SELECT ModuleID FROM MSDL_SLOTS";
    QTest::newRow("the largest model is known by its number")
        << "SELECT VERSION, t.NAME FROM SYSTEM_TYPE t, CONSTANT c "
           "WHERE c.NAME = 'LargestModelNumber' AND t.NAME <> 'N/A' AND (instr(t.NAME, VALUE) > 0) "
           "<> (MODEL = 1 AND VERSION IN (SELECT GENERIC_4_Z1_8 FROM GENERIC_4_Z1_8))";
    QTest::newRow("two other models are known by theirs")
        << "SELECT c.NAME FROM CONSTANT c LEFT JOIN SYSTEM_TYPE t ON instr(t.NAME, VALUE) > 0 "
           "WHERE c.NAME IN ('Z1Model7Number', 'Z1Model3Number') GROUP BY 1 HAVING count(DISTINCT t.NAME) <> 1";

    QTest::newRow("form of part codes")
        << "SELECT CODE FROM CARD WHERE substr(CODE, 9) NOT IN ('', '-CS', '-SS') OR CODE NOT GLOB 'QB??????*' "
           "OR CODE LIKE '%PRI%' OR CODE LIKE '%DTI%'";
    QTest::newRow("kinds of port cards")
        << "SELECT CARD_MNE, CARD_TYPE FROM UNUSED_PORT_CARDS "
           "WHERE CARD_TYPE NOT IN ('DIGITAL', 'ANALOG', 'CT2', 'DECT', 'MGATE', 'VQTTRUNK')";
    QTest::newRow("port cards are peripheral cards")
        << "SELECT CARD_MNE FROM UNUSED_PORT_CARDS EXCEPT SELECT CARD_ID FROM IPE_CARDS";
    QTest::newRow("cards offered in the layout window are described")
        << "SELECT ITEM FROM ITEM WHERE LIST = 'Eng_Code' EXCEPT SELECT CODE FROM CARD";

    QTest::newRow("constants name described cards")
        << "SELECT OWNER, ITEM FROM ITEM WHERE LIST = 'VALUE' "
           "AND (OWNER LIKE '%Card%Code%' OR OWNER LIKE '%board%Code%' OR OWNER LIKE '%CpuEngCode') "
           "AND NOT EXISTS (SELECT * FROM CARD WHERE CODE LIKE trim(ITEM) || '%')";
    QTest::newRow("constants that are trunk cards, and one that is none")
        << "SELECT NAME FROM CONSTANT LEFT JOIN UNUSED_PORT_CARDS ON CARD_MNE = substr(VALUE, 1, 6) "
           "WHERE NAME IN ('GatewayCardCode', 'IsdnTrunkCardCode') AND CARD_TYPE IS NOT 'VQTTRUNK' "
           "OR NAME = 'VoxanPlatformCardCode' AND CARD_TYPE IS NOT NULL";
    QTest::newRow("the constant expander is a module")
        << "SELECT VALUE FROM CONSTANT WHERE NAME = 'MGExpanderEngCode' EXCEPT SELECT MG_EXPDER FROM PABX_STRUCTURE";
}

void TestReferenceData::rules()
{
    QFETCH(QString, faults);
    QStringList lines;
    for (const Row &row : m_main.query(faults)) {
        QStringList cells;
        for (const QVariant &value : row.values())
            cells.append(value.toString());
        lines.append(cells.join(u' '));
    }
    QVERIFY2(lines.isEmpty(), qPrintable(lines.mid(0, 10).join(u'\n')));
}

void TestReferenceData::networkGroupsHavePlaces_data()
{
    QTest::addColumn<int>("groups");
    QTest::addColumn<bool>("coreModules");
    for (int groups = 1; groups <= 8; ++groups) {
        QTest::addRow("%d groups, core modules", groups) << groups << true;
        QTest::addRow("%d groups", groups) << groups << false;
    }
}

/// Modules stand four to a column. In the smallest system with so many groups, each module must have a place of its
/// own: the core modules, or those of group 0 in their stead, the others two to a group, and one between the groups.
void TestReferenceData::networkGroupsHavePlaces()
{
    QFETCH(int, groups);
    QFETCH(bool, coreModules);
    const int firstGroup = coreModules ? 0 : 1;
    const int modules = 2 + 2 * (groups - firstGroup) + 1;
    const int columns = (modules + 3) / 4;

    using Place = std::pair<int, int>;
    QList<Place> places = {{0, 0}, modules > 4 ? Place(1, 0) : Place(0, 1), {0, 3}};
    for (int group = firstGroup; group < groups; ++group) {
        const auto rows = m_main.query(
            u"SELECT Row, Col, Tier FROM NET_GRP_POS WHERE GroupNo = ? AND HasCORE = ?"_s, {group, coreModules});
        QCOMPARE(rows.size(), 1);
        QCOMPARE(rows[0].value(u"Row"_s).toInt(), 0);
        const Place place(rows[0].value(u"Col"_s).toInt(), rows[0].value(u"Tier"_s).toInt());
        places << place << Place(place.first, place.second + 1);
    }
    for (const auto &[column, tier] : places)
        QVERIFY2(column < columns && tier < 4, qPrintable(u"column %1, tier %2"_s.arg(column).arg(tier)));
    QCOMPARE(QSet<Place>(places.begin(), places.end()).size(), places.size());
}

/// The program takes no lone line feed as the end of a line.
void TestReferenceData::configFilesEndLinesWithCrLf()
{
    QDirIterator files(installedFile(u"Config"_s), QDir::Files, QDirIterator::Subdirectories);
    while (files.hasNext()) {
        QFile file(files.next());
        QVERIFY(file.open(QIODevice::ReadOnly));
        const QByteArray content = file.readAll();
        if (!file.fileName().endsWith(u".tsv"))
            QVERIFY2(
                content.count('\n') == content.count("\r\n") && content.endsWith("\r\n"), qPrintable(files.filePath()));
    }
}

QTEST_GUILESS_MAIN(TestReferenceData)
#include "testreferencedata.moc"
