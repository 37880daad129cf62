/*
 * Checks the contents of the finished databases against each other and against names that the
 * program knows. Most checks are plain data: wrongCells lists conditions that no cell may meet,
 * missingRows lists queries for rows that a table lacks. Rules opens all databases on one
 * connection and first fills temporary tables with licences, fixed package names, constants and
 * the items of semicolon lists, since the queries join with them. Its methods then turn query
 * results into fault texts with file and line. Two checks need code of their own: the module
 * places in NET_GRP_POS, and the site and region names that conditions compare with.
 */
#include "data/makedatabase/rules.h"

#include "app/common/state/licences.h"
#include "app/common/state/softwarepackages.h"
#include "platform/database/database.h"
#include "platform/text/text.h"

#include <algorithm>
#include <QRegularExpression>
#include <QSet>

using namespace Qt::StringLiterals;

namespace {

/// What the rules need beside the tables themselves.
constexpr char16_t Helpers[] = uR"(
    CREATE TEMP TABLE LICENCE (NAME TEXT COLLATE NOCASE);
    CREATE TEMP TABLE FIXED_NAME (PKG_NO INTEGER, MNE TEXT);
    CREATE TEMP TABLE CONSTANT (NAME TEXT, VALUE TEXT);
    CREATE TEMP TABLE ITEM (PLACE INTEGER, LIST TEXT, ITEM TEXT);
    CREATE TEMP VIEW TARGET AS SELECT '25.40' AS RELEASE
        UNION SELECT Target1 FROM UPG_ROUTES WHERE Target1 GLOB '[0-9]*'
        UNION SELECT Target2 FROM UPG_ROUTES WHERE Target2 GLOB '[0-9]*';
    CREATE TEMP VIEW REGION AS SELECT REGION FROM CTRY_SITE UNION VALUES ('DSN-NA'), ('DSN-INTER');
    CREATE TEMP VIEW SITE AS SELECT SITE FROM CTRY_SITE UNION VALUES ('DSN-NA'), ('DSN-INTER');
    CREATE TEMP VIEW SIZE AS SELECT 'VEL2' COLLATE NOCASE UNION VALUES ('LARGE');
    CREATE TEMP VIEW LIMITS AS SELECT 'LARGE' COLLATE NOCASE UNION VALUES ('VELA2C'), ('BG3500B'), ('BG3500TS');
    CREATE TEMP VIEW WIDE_CARD AS SELECT 'VOCALA' COLLATE NOCASE AS CARD, 2 AS SLOTS
        UNION SELECT substr(VALUE, 1, 6), 3 FROM CONSTANT WHERE NAME = 'DigitalLine48CardCode';
    CREATE TEMP VIEW SYSTEM_TYPE AS
        SELECT VERSION, DISPLAY_SW0 AS NAME FROM SYSTEM_DEF
        UNION SELECT VERSION, DISPLAY_SW3 FROM SYSTEM_DEF UNION SELECT VERSION, DISPLAY_SW4 FROM SYSTEM_DEF;
)";

/// The program finds them by their names.
constexpr SoftwarePackage fixedNames[] = {{0, "BASIC"_L1}, {1, "OPTF"_L1}, {122, "COMDT"_L1}, Package::ATVN,
    Package::ACDR, Package::SLP, Package::SUPP, Package::CNUMB, Package::CNAME, Package::NMCE, Package::MSMN,
    Package::GRPRIM, Package::GRSEC};

// Names that the program compares letter by letter.
const QStringList knownSites{u"US"_s, u"Canada"_s, u"U.K. - JW"_s, u"Australia/NewZealand"_s};
// unknownPlaces() accepts these regions even if no row of CTRY_SITE has them. "U.K. - JW" is the
// name of a site as well as of a region.
const QStringList knownRegions{u"NA"_s, u"CALA"_s, u"EUROPE"_s, u"U.K. - JW"_s, u"ASIA-PAC."_s, u"JAPAN"_s};

/// The names as rows of a query.
QString rowsOf(const QStringList &names)
{
    // The names a and b give (VALUES ('a'), ('b')). Nothing is escaped, so a name must not hold a
    // single quotation mark.
    return u"(VALUES ('%1'))"_s.arg(names.join(u"'), ('"));
}

/// Rows that a table lacks: the query gives their cells.
struct MissingRows {
    // The table whose file is named in the fault; the query itself may read several others.
    QString table;
    // Has the form "what is needed EXCEPT what is there", so each row of the result is a lack. All
    // its columns are shown in the fault.
    QString query;
};

// TARGET holds 25.40 and the releases that UPG_ROUTES leads to. Tables listed without a join
// condition give every combination: 3 releases, 2 sizes and 8 regions ask for 48 rows of
// FEATURES_SETS. For FEAT_LEVEL the releases are compared as texts: '25.40' < '26' is true and
// asks for level 7, '26.00' < '26' is false and asks for level 5. Adding 0 turns a text into a
// number, so that 5 and '05' are the same.
const MissingRows missingRows[] = {
    {u"CTRY_SITE"_s, u"SELECT * FROM %1 EXCEPT SELECT SITE FROM CTRY_SITE"_s.arg(rowsOf(knownSites))},
    {u"FEATURES_SETS"_s,
        u"SELECT * FROM TARGET, SIZE, REGION EXCEPT SELECT RELEASE, TYPE, COUNTRY FROM FEATURES_SETS"_s},
    {u"PKG_OPTION_EXCEPTION"_s,
        u"SELECT * FROM TARGET, SIZE, SITE EXCEPT SELECT RELEASE, TYPE, SITE FROM PKG_OPTION_EXCEPTION"_s},
    {u"FEAT_LEVEL"_s, // the last level
        u"SELECT RELEASE, CASE WHEN RELEASE < '26' THEN 7 ELSE 5 END FROM TARGET "
        "EXCEPT SELECT RELEASE, SERVICE FROM FEAT_LEVEL"_s},
    {u"SYSTEM_FEATURES"_s,
        u"SELECT VERSION, TARGET.RELEASE FROM GENERIC, TARGET EXCEPT SELECT VERSION, RELEASE FROM SYSTEM_FEATURES"_s},
    {u"ISM_DEFAULT"_s,
        u"SELECT * FROM TARGET, LIMITS, LICENCE "
        "EXCEPT SELECT TARGET_RELEASE, TARGET_SYSTEM_TYPE, ISM_NAME FROM ISM_DEFAULT"_s},
    {u"ISM_OUTPUT"_s, u"SELECT NAME FROM LICENCE WHERE NAME <> 'TNS' EXCEPT SELECT ISM FROM ISM_OUTPUT"_s},
    {u"FEAT_DESCRIPTION"_s,
        u"SELECT ITEM + 0 FROM ITEM WHERE LIST = 'OPTION_PKG' EXCEPT SELECT FEAT_NUM FROM FEAT_DESCRIPTION"_s},
    {u"PABX_STRUCTURE"_s,
        u"SELECT VERSION + 0, NAME FROM SYSTEM_TYPE WHERE NAME <> 'N/A' "
        "EXCEPT SELECT VERSION + 0, SYSTEM FROM PABX_STRUCTURE"_s},
    {u"IPE_CARDS"_s, u"SELECT CARD FROM WIDE_CARD EXCEPT SELECT CARD_ID FROM IPE_CARDS"_s},
    {u"MSDL_SLOTS"_s,
        u"SELECT CORENET FROM PABX_STRUCTURE WHERE CORENET <> 'X' UNION SELECT NETWORK FROM PABX_STRUCTURE "
        "WHERE NETWORK <> 'X' EXCEPT SELECT ModuleID FROM MSDL_SLOTS"_s},
};

/// Cells that break a rule: a condition on the rows of their table, or a query for the place of the row and the value.
struct WrongCells {
    // Names the file for the fault. It is also the table that is searched, unless the rule brings
    // a whole query of its own.
    QString table;
    QString columns; ///< one, or several that each must keep the rule: CELL stands for it in the condition
    // A text that starts with SELECT is run as it stands, and must give the rowid first and the
    // value second. Any other text becomes the WHERE clause of a query on the table.
    QString faulty;
    QString fault;
    QString comparedWith = {}; ///< the table that has to know this card or name
};

// wrong() splits these lists at each blank and runs the rule once for each name, so exactly one
// blank must stand between two names.
const QString DisplayNames = u"DISPLAY_SW0 DISPLAY_SW3 DISPLAY_SW4"_s;
const QString OrderNames = u"ZVI_SYS_NAME_SW0 ZVI_SYS_NAME_SW3 ZVI_SYS_NAME_SW4"_s;
const QString ModuleCodes =
    u"CORE CORENET NETWORK IPECOP FIB_WM FIB_FM CAR_WM CAR_FM MG_EXPSION MG_EXPDER MG_CABINET"_s;

// 30.00 passes, 30.0 and 9.50 don't. An empty cell passes, and so does a null, as a comparison
// with it is not true.
const QString NoRelease = u"CELL <> '' AND CELL NOT GLOB '[0-9][0-9].[0-9][0-9]'"_s;
const QString NoReleaseFault = u"a release has the form 30.00"_s;
// Looks only at cells of the right form, so a malformed release is not reported a second time as
// an unknown one.
const QString UnknownRelease = u"CELL GLOB '[0-9][0-9].[0-9][0-9]' AND CELL NOT IN (SELECT RELEASE FROM FEAT_LEVEL)"_s;
const QString UnknownReleaseFault = u"FEAT_LEVEL has no such release"_s;
// Compares two characters, so PartCodePrefix must have exactly two; with any other length every
// code would differ from it. If the constant is missing, the comparison gives null and the rule
// finds nothing.
const QString NoPartCode = u"substr(CELL, 1, 2) <> (SELECT VALUE FROM CONSTANT WHERE NAME = 'PartCodePrefix')"_s;
// Alias words are replaced in the order of their rows. With @TOT in row 3 and @TOTAL in row 5,
// @TOTAL would turn into the value of @TOT followed by "AL". Row 5 is reported; with the longer
// word first there is no fault. Only words for the same column are compared.
const QString HoldsOther = u"EXISTS (SELECT * FROM %1 other WHERE other.[COLUMN] = %1.[COLUMN] "
                           "AND other.rowid < %1.rowid AND instr(%1.OLD_WORD, other.OLD_WORD) > 0)"_s;
const QString HoldsOtherFault = u"this word holds one that stands above it and is replaced first"_s;

/// What the user accepts has no effect on the value: it is named neither in full nor by an alias word of this column.
const QString IgnoresAccepted =
    u"ISM IN (SELECT NAME FROM LICENCE) "
    "AND replace(coalesce(CELL, ''), ' ', '') NOT LIKE 'fromPrjData.overwrite(%,%.sOverWrite)' "
    "AND NOT EXISTS (SELECT * FROM ALIAS_OUTPUT_ISM WHERE '[' || [COLUMN] || ']' = 'CELL' "
    "AND NEW_WORD LIKE '%.sOverWrite' AND replace(CELL, ' ', '') LIKE 'fromPrjData.overwrite(%,' || OLD_WORD || ')')"_s;

/// A comma between the numbers, or none at all, would make one of several.
WrongCells wrongNumbers(const QString &table, const QString &column)
{
    // ITEM holds the pieces between the semicolons. "131;248" gives two numbers and passes,
    // "131,248" stays one piece with a comma in it and is found. Blanks around a number are
    // forgiven, blanks inside it are not.
    return {table, column,
        u"SELECT PLACE, ITEM FROM ITEM WHERE LIST = '%1' AND trim(ITEM) GLOB '*[^0-9]*'"_s.arg(column),
        u"numbers stand here, each followed by a semicolon"_s};
}

/// Two numbers without a semicolon between them make one, too.
WrongCells unknownPackages(const QString &table, const QString &column)
{
    // "131248" consists of digits and so passes wrongNumbers(), but is found here unless a package
    // has that number. The packages of all releases count as known.
    return {table, column,
        u"SELECT PLACE, ITEM FROM ITEM WHERE LIST = '%1' AND ITEM + 0 NOT IN (SELECT PKG_NO FROM FEATURES_SETS)"_s.arg(
            column),
        u"there is no such package"_s};
}

WrongCells withoutOrderName(const QString &generation)
{
    // The generation is the end of two column names: SW3 pairs ZVI_SYS_NAME_SW3 with DISPLAY_SW3.
    // Where the display name is N/A, the type doesn't exist in that generation and needs no name
    // for the order.
    return {u"SYSTEM_DEF"_s, u"ZVI_SYS_NAME_"_s + generation,
        u"trim(CELL) = '' AND DISPLAY_%1 <> 'N/A'"_s.arg(generation), u"the order would have no system type"_s};
}

/// The order takes that of the first row, whatever the generic.
WrongCells otherOrderName(const QString &generation)
{
    // Compares each row with the first one that has the same display name and an order name. If
    // rows 2 and 6 show the same type and row 2 orders it as A, then B in row 6 is a fault. Row 2
    // is compared with itself and passes. Empty cells are left to withoutOrderName().
    return {u"SYSTEM_DEF"_s, u"ZVI_SYS_NAME_"_s + generation,
        u"trim(CELL) NOT IN ('', 'N/A') AND DISPLAY_%1 <> 'N/A' AND CELL <> (SELECT first.CELL FROM SYSTEM_DEF first "
        "WHERE first.DISPLAY_%1 = SYSTEM_DEF.DISPLAY_%1 AND trim(first.CELL) <> '' ORDER BY first.rowid LIMIT 1)"_s.arg(
            generation),
        u"a type has one name; the order takes that of the first row with this DISPLAY_%1"_s.arg(generation)};
}

/// Such a name is another one to the program.
WrongCells wrongLetters(const QString &table, const QString &columns, const QStringList &names)
{
    // Finds cells that differ from a known name in nothing but letter case: "europe" is reported,
    // "EUROPE" is not. A name that isn't in the list at all passes too, so this doesn't limit a
    // column to the known names.
    return {table, columns, u"CELL COLLATE NOCASE IN %1 AND CELL COLLATE BINARY NOT IN %1"_s.arg(rowsOf(names)),
        u"letter case counts: the program knows "_s + names.join(u", ")};
}

/// The program tells by these words what is done.
WrongCells wrongOperation(const QString &target, const QString &operation)
{
    // AND binds more tightly than OR, so these are two checks: the spelling of "Upgrade to", and
    // the mention of "QN 6000 Rls" for targets from 26 on. LIKE ignores letter case and GLOB
    // doesn't, which is how "upgrade to" is caught. Targets are compared as texts, where 'LD22' >=
    // '26' would be true; the GLOB for a leading digit keeps such targets out.
    return {u"UPG_ROUTES"_s, operation,
        u"%2 LIKE '%upgrad%' AND %2 NOT GLOB '*Upgrade to*' OR %1 GLOB '[0-9]*' AND %1 >= '26' "
        "AND %2 NOT GLOB '*QN 6000 Rls*'"_s.arg(target, operation),
        u"the program looks for \"Upgrade to\", and from release 26 on for \"QN 6000 Rls\""_s};
}

/// The user reads it as the title of the report. Newer releases have two names: "30.00" and "Rls 7.0".
WrongCells otherRelease(const QString &target, const QString &operation)
{
    // Applies only if the operation holds a number with a dot. For the target 30.00, adding 0
    // gives 30.0, which is found in "30.00", and subtracting 23 gives the 7.0 of "Rls 7.0". For
    // 25.40 the text looked for is 25.4, which is found in "25.40". One of the two names is
    // enough.
    return {u"UPG_ROUTES"_s, operation,
        u"%1 GLOB '[0-9]*' AND %2 GLOB '*[0-9].[0-9]*' AND NOT instr(%2, %1 + 0) AND NOT instr(%2, 'Rls ' || (%1 - 23))"_s
            .arg(target, operation),
        u"%1 is another release; \"QN 6000 Rls 7.0\" stands for 30.00"_s.arg(target)};
}

// Each entry is run by itself. A plain comparison with null is not true, so a null cell passes it;
// where that would hide a fault, rules use coalesce or IS NOT. "rowid IN (SELECT min(rowid) ...
// GROUP BY ...)" reports a fault of a whole group once, at its first row. "other.rowid <" puts the
// fault on the later of two equal rows. Entries for constants query the temporary table CONSTANT,
// or ITEM with the list 'VALUE', because constants.tsv is not a table of the databases.
const WrongCells wrongCells[] = {
    // Releases
    {u"FEATURES_SETS"_s, u"RELEASE"_s, NoRelease, NoReleaseFault},
    {u"PKG_OPTION_EXCEPTION"_s, u"RELEASE"_s, NoRelease, NoReleaseFault},
    {u"FEAT_LEVEL"_s, u"RELEASE"_s, NoRelease, NoReleaseFault},
    {u"SYSTEM_FEATURES"_s, u"RELEASE"_s, NoRelease, NoReleaseFault},
    {u"ISM_DEFAULT"_s, u"TARGET_RELEASE"_s, NoRelease, NoReleaseFault},
    {u"UPG_ROUTES"_s, u"Target1"_s, NoRelease + u" AND CELL <> 'LD22'"_s, NoReleaseFault},
    {u"UPG_ROUTES"_s, u"Target2"_s, NoRelease + u" AND CELL <> 'LD22' AND CELL NOT LIKE 'subcondition%'"_s,
        NoReleaseFault},
    {u"UPG_ROUTES"_s, u"Target1 Target2"_s, UnknownRelease, UnknownReleaseFault},

    // Packages
    {u"FEATURES_SETS"_s, u"PKG_NO"_s,
        u"PKG_NO <> 0 AND NOT EXISTS (SELECT * FROM FEATURES_SETS last WHERE last.RELEASE = FEATURES_SETS.RELEASE "
        "AND last.TYPE = FEATURES_SETS.TYPE AND last.COUNTRY = FEATURES_SETS.COUNTRY "
        "AND last.PKG_NO = FEATURES_SETS.PKG_NO - 1)"_s,
        u"package numbers run from 0 without a gap"_s},
    {u"FEATURES_SETS"_s, u"PKG_NO"_s, u"RELEASE IN ('24.00', '25.00') AND PKG_NO >= 400"_s,
        u"the package grid of this release ends at 399"_s},
    {u"FEATURES_SETS"_s, u"MNE"_s,
        u"MNE <> '' AND ('YES' IN (LEVEL1, LEVEL2, LEVEL3, LEVEL4, LEVEL5, LEVEL6, LEVEL7) "
        "OR PKG_NO IN (SELECT ITEM + 0 FROM ITEM WHERE LIST IN ('OPTION_PKG', 'FEATURES'))) "
        "AND EXISTS (SELECT * FROM FEATURES_SETS other WHERE other.MNE = FEATURES_SETS.MNE "
        "AND other.RELEASE = FEATURES_SETS.RELEASE AND other.COUNTRY = FEATURES_SETS.COUNTRY "
        "AND other.TYPE = FEATURES_SETS.TYPE AND other.rowid < FEATURES_SETS.rowid)"_s,
        u"another package has this name"_s},
    {u"FEATURES_SETS"_s, u"MNE"_s, u"MNE <> (SELECT f.MNE FROM FIXED_NAME f WHERE f.PKG_NO = FEATURES_SETS.PKG_NO)"_s,
        u"the program knows this package by another name"_s},
    {u"FEATURES_SETS"_s, u"MNE"_s,
        u"EXISTS (SELECT * FROM FIXED_NAME f WHERE FEATURES_SETS.MNE LIKE '%_' || f.MNE) OR MNE LIKE '%REQ%' "
        "OR MNE LIKE '%ZZZZZ%' OR MNE LIKE 'PAGE%' OR MNE LIKE '% %'"_s,
        u"a package listing would be misread"_s},
    {u"FEATURES_SETS"_s, u"STATUS"_s,
        u"STATUS = 'RETIRED' AND 'YES' IN (LEVEL1, LEVEL2, LEVEL3, LEVEL4, LEVEL5, LEVEL6, LEVEL7)"_s,
        u"the package is in a service level"_s},
    {u"FEATURES_SETS"_s, u"STATUS"_s, u"STATUS NOT IN ('RETIRED', '')"_s, u"it says RETIRED or nothing"_s},
    {u"FEATURES_SETS"_s, u"LEVEL1 LEVEL2 LEVEL3 LEVEL4 LEVEL5 LEVEL6 LEVEL7"_s,
        u"trim(upper(CELL)) NOT IN ('YES', 'NO', '')"_s, u"a level says YES, NO or nothing"_s},
    {u"FEAT_LEVEL"_s, u"SERVICE"_s,
        u"SERVICE <> (SELECT count(*) FROM FEAT_LEVEL before "
        "WHERE before.RELEASE = FEAT_LEVEL.RELEASE AND before.rowid <= FEAT_LEVEL.rowid)"_s,
        u"the levels of a release stand in their order, from 1 without a gap"_s},
    {u"FEAT_LEVEL"_s, u"SERVICE_NAME"_s,
        u"SERVICE_NAME = '' OR EXISTS (SELECT * FROM FEAT_LEVEL other WHERE other.RELEASE = FEAT_LEVEL.RELEASE "
        "AND other.SERVICE_NAME = FEAT_LEVEL.SERVICE_NAME AND other.rowid < FEAT_LEVEL.rowid)"_s,
        u"each level of a release has a name of its own"_s},
    wrongNumbers(u"FEAT_LEVEL"_s, u"CHILDREN"_s),
    wrongNumbers(u"PKG_OPTION_EXCEPTION"_s, u"OPTION_PKG"_s),
    wrongNumbers(u"PKG_OPTION_EXCEPTION"_s, u"EXCEPTION_PKG"_s),
    wrongNumbers(u"SYSTEM_FEATURES"_s, u"FEATURES"_s),
    {u"FEAT_LEVEL"_s, u"CHILDREN"_s, u"coalesce(CHILDREN, '') + 0 <> SERVICE"_s, u"the level itself stands first"_s},
    {u"FEAT_LEVEL"_s, u"CHILDREN"_s,
        u"SELECT PLACE, ITEM FROM ITEM JOIN FEAT_LEVEL level ON level.rowid = PLACE WHERE LIST = 'CHILDREN' "
        "AND ITEM + 0 NOT IN (SELECT SERVICE FROM FEAT_LEVEL other WHERE other.RELEASE = level.RELEASE)"_s,
        u"the release has no such level"_s},
    unknownPackages(u"PKG_OPTION_EXCEPTION"_s, u"OPTION_PKG"_s),
    unknownPackages(u"PKG_OPTION_EXCEPTION"_s, u"EXCEPTION_PKG"_s),
    unknownPackages(u"SYSTEM_FEATURES"_s, u"FEATURES"_s),
    {u"PKG_OPTION_EXCEPTION"_s, u"OPTION_PKG"_s,
        u"SELECT PLACE, ITEM FROM ITEM WHERE LIST = 'OPTION_PKG' "
        "INTERSECT SELECT PLACE, ITEM FROM ITEM WHERE LIST = 'EXCEPTION_PKG'"_s,
        u"this package is an exception, too"_s},
    {u"FEAT_DESCRIPTION"_s, u"MNE"_s,
        u"FEAT_NUM = 0 OR FEAT_NUM IN (SELECT ITEM + 0 FROM ITEM WHERE LIST = 'OPTION_PKG') "
        "AND NOT EXISTS (SELECT * FROM FEATURES_SETS s WHERE s.MNE = FEAT_DESCRIPTION.MNE AND s.PKG_NO = FEAT_NUM)"_s,
        u"FEATURES_SETS gives this package another name"_s},
    {u"MULTI_MNE_PKG"_s, u"PKG_NUMBER"_s, u"PKG_NUMBER NOT IN (SELECT PKG_NO FROM FEATURES_SETS)"_s,
        u"there is no such package"_s},
    wrongLetters(u"CTRY_SITE"_s, u"SITE"_s, knownSites),
    wrongLetters(u"PKG_OPTION_EXCEPTION"_s, u"SITE"_s, knownSites),
    wrongLetters(u"CTRY_SITE"_s, u"REGION"_s, knownRegions),
    {u"CTRY_SITE"_s, u"REGION"_s, u"REGION NOT IN (SELECT COUNTRY FROM FEATURES_SETS)"_s,
        u"FEATURES_SETS has no such region"_s},
    {u"CTRY_SITE"_s, u"FBP_TYPE_ISSUE"_s,
        u"trim(FBP_TYPE) || trim(FBP_TYPE_ISSUE) NOT IN ('2400', '2500', '2530', '2600')"_s,
        u"with FBP_TYPE it must be 2400, 2500, 2530 or 2600"_s},

    // Switches
    {u"GENERIC"_s, u"CPU"_s, // that of a Vela 2 is not read
        u"VERSION <> 14 AND CPU <> 'N/A' AND (VERSION IN (SELECT VERSION FROM SYSTEM_DEF WHERE SYSTEM_SIZE = 1) "
        "OR CPU NOT IN ('TOLK', 'TOLKI', 'TOLKV', '68030', '68040', '68060', '68060E'))"_s,
        u"it is N/A, or for a large system TOLK, TOLKI, TOLKV, 68030, 68040, 68060 or 68060E"_s},
    {u"GENERIC"_s, u"PART_NUM"_s, u"CELL NOT IN ('', 'N/A') AND "_s + NoPartCode,
        u"a part code begins with PartCodePrefix of constants.tsv; N/A stands for none"_s},
    {u"GENERIC"_s, u"MAXLOOPS"_s,
        u"MAXLOOPS = '' OR MAXLOOPS GLOB '*[^0-9]*' "
        "AND (MAXLOOPS <> 'X' OR VERSION IN (SELECT VERSION FROM SYSTEM_DEF WHERE SYSTEM_SIZE = 1))"_s,
        u"a number is needed, or X for a large system"_s},
    {u"SYSTEM_DEF"_s, u"MODEL"_s, u"MODEL NOT IN (1, 2)"_s, u"it is 1 (older family) or 2 (later family)"_s},
    {u"SYSTEM_DEF"_s, u"SYSTEM_SIZE"_s,
        u"SYSTEM_SIZE NOT IN (1, 2) OR SYSTEM_SIZE <> (SELECT first.SYSTEM_SIZE FROM SYSTEM_DEF first "
        "WHERE first.VERSION = SYSTEM_DEF.VERSION ORDER BY first.rowid LIMIT 1)"_s,
        u"it is 1 (small) or 2 (large), the same in all rows of a generic"_s},
    {u"SYSTEM_DEF"_s, u"SUB_TYPE"_s,
        u"SUB_TYPE NOT IN (1, 2, 3, 4) OR SUB_TYPE <> (SELECT first.SUB_TYPE FROM SYSTEM_DEF first "
        "WHERE first.VERSION = SYSTEM_DEF.VERSION AND first.MODEL = SYSTEM_DEF.MODEL ORDER BY first.rowid LIMIT 1)"_s,
        u"it is 1 to 4, the same in all rows of a generic and MODEL"_s},
    wrongLetters(u"SYSTEM_DEF"_s, DisplayNames + u' ' + OrderNames, {u"N/A"_s}),
    {u"SYSTEM_DEF"_s, DisplayNames, u"CELL = ''"_s, u"a release that lacks this type has N/A"_s},
    withoutOrderName(u"SW0"_s),
    withoutOrderName(u"SW3"_s),
    withoutOrderName(u"SW4"_s),
    otherOrderName(u"SW0"_s),
    otherOrderName(u"SW3"_s),
    otherOrderName(u"SW4"_s),
    {u"SYSTEM_DEF"_s, DisplayNames,
        u"CELL <> 'N/A' AND (instr(CELL, (SELECT VALUE FROM CONSTANT WHERE NAME = 'LargestModelNumber')) > 0) "
        "<> (MODEL = 1 AND VERSION IN (SELECT GENERIC_4_Z1_8 FROM GENERIC_4_Z1_8))"_s,
        u"LargestModelNumber of constants.tsv stands in the names of the generics of GENERIC_4_Z1_8, and nowhere else"_s},
    wrongLetters(u"PABX_STRUCTURE"_s, ModuleCodes, {u"X"_s}),
    {u"PABX_STRUCTURE"_s, ModuleCodes, u"length(CELL) NOT BETWEEN 1 AND 8"_s,
        u"a module code has 1 to 8 characters; X stands for none"_s},
    {u"PABX_STRUCTURE"_s, ModuleCodes, u"CELL NOT IN ('', 'X') AND "_s + NoPartCode,
        u"a module code begins with PartCodePrefix of constants.tsv; X stands for none"_s},
    wrongNumbers(u"MSDL_SLOTS"_s, u"MSDLSlots"_s),
    {u"MSDL_SLOTS"_s, u"MSDLSlots"_s, u"SELECT PLACE, ITEM FROM ITEM WHERE LIST = 'MSDLSlots' AND ITEM + 0 > 18"_s,
        u"the slots of a module end at 18"_s},
    {u"MSDL_SLOTS"_s, u"MSDLSlots"_s, u"MSDLSlots NOT LIKE '%;'"_s, u"each slot is followed by a semicolon"_s},

    // Cards
    {u"IPE_CARD_DESCRIPTION"_s, u"ENG_CODE"_s,
        u"NOT "_s + NoPartCode + u" AND (length(CELL) < 8 OR CELL LIKE '%PRI%' OR CELL LIKE '%DTI%')"_s,
        u"a part code has 8 characters and holds neither PRI nor DTI"_s},
    {u"UNUSED_PORT_CARDS"_s, u"PORT_CAPACITY"_s, u"PORT_CAPACITY < 1"_s, u"a card has a port at least"_s},
    {u"IPE_CARDS"_s, u"SLOT_USED"_s, u"SLOT_USED < 1"_s, u"a card takes a slot at least"_s},
    {u"IPE_CARDS"_s, u"SLOT_USED"_s, u"SLOT_USED <> (SELECT SLOTS FROM WIDE_CARD WHERE CARD = CARD_ID)"_s,
        u"VOCALA takes two slots, and the 48-port card (DigitalLine48CardCode of constants.tsv) three"_s},
    {u"UNUSED_PORT_CARDS"_s, u"CARD_TYPE"_s,
        u"CARD_TYPE NOT IN ('DIGITAL', 'ANALOG', 'CT2', 'DECT', 'MGATE', 'VQTTRUNK')"_s, u"there is no such type"_s},
    {u"UNUSED_PORT_CARDS"_s, u"CARD_MNE"_s,
        u"CASE WHEN CARD_TYPE = 'VQTTRUNK' AND length(CARD_MNE) = 8 THEN substr(CARD_MNE, 1, 6) ELSE CARD_MNE END "
        "NOT IN (SELECT CARD_ID FROM IPE_CARDS)"_s,
        u"IPE_CARDS has no such card"_s, u"IPE_CARDS"_s},
    {u"UNUSED_PORT_CARDS"_s, u"CARD_MNE"_s,
        u"length(CARD_MNE) = 8 AND substr(CARD_MNE, 1, 6) IN (SELECT CARD_MNE FROM UNUSED_PORT_CARDS)"_s,
        u"the row with its first six characters counts these ports, too"_s},
    {u"UNUSED_PORT_CARDS"_s, u"CARD_MNE"_s, u"CARD_TYPE = 'VQTTRUNK' AND CARD_MNE GLOB '*[a-z]*'"_s,
        u"letter case counts in the code of a trunk card, and switches print capitals"_s},
    {u"UNUSED_PORT_CARDS"_s, u"CARD_MNE"_s,
        u"CARD_TYPE = 'VQTTRUNK' AND length(CARD_MNE) = 8 AND (SELECT count(*) FROM UNUSED_PORT_CARDS other "
        "WHERE substr(other.CARD_MNE, 1, 6) = substr(UNUSED_PORT_CARDS.CARD_MNE, 1, 6)) = 1"_s,
        u"other versions of this card would not be counted; its first six characters stand for all"_s},
    {u"IPE_CARDS"_s, u"CARD_ID"_s, u"length(CARD_ID) <> 6"_s, u"cards stand here with six characters"_s},
    {u"IPE_CARDS"_s, u"CARD_ID"_s, // its other slots would count as spare
        u"SLOT_USED > 1 AND NOT "_s + NoPartCode
            + u" AND CELL NOT IN (SELECT substr(ENG_CODE, 1, 6) FROM IPE_CARD_DESCRIPTION)"_s,
        u"IPE_CARD_DESCRIPTION has no such card"_s, u"IPE_CARD_DESCRIPTION"_s},
    {u"CROSSREF_MNE_ENGCODE"_s, u"Eng_Code"_s, u"Eng_Code NOT LIKE '%;'"_s, u"each code is followed by a semicolon"_s},
    {u"CROSSREF_MNE_ENGCODE"_s, u"Eng_Code"_s,
        u"SELECT PLACE, ITEM FROM ITEM WHERE LIST = 'Eng_Code' "
        "AND ITEM NOT IN (SELECT ENG_CODE FROM IPE_CARD_DESCRIPTION)"_s,
        u"IPE_CARD_DESCRIPTION has no such card"_s, u"IPE_CARD_DESCRIPTION"_s},

    // Constants
    {u"constants"_s, u"value"_s,
        u"SELECT PLACE, ITEM FROM ITEM JOIN CONSTANT c ON c.rowid = PLACE WHERE LIST = 'VALUE' "
        "AND (NAME LIKE '%Card%Code%' OR NAME LIKE '%board%Code%' OR NAME LIKE '%CpuEngCode') "
        "AND NOT EXISTS (SELECT * FROM IPE_CARD_DESCRIPTION WHERE ENG_CODE GLOB trim(ITEM) || '*')"_s,
        u"IPE_CARD_DESCRIPTION has no such card"_s, u"IPE_CARD_DESCRIPTION"_s},
    {u"constants"_s, u"value"_s,
        u"SELECT CONSTANT.rowid, VALUE FROM CONSTANT "
        "LEFT JOIN UNUSED_PORT_CARDS ON CARD_MNE IN (VALUE, substr(VALUE, 1, 6)) "
        "WHERE NAME IN ('GatewayCardCode', 'IsdnTrunkCardCode') AND CARD_TYPE IS NOT 'VQTTRUNK'"_s,
        u"UNUSED_PORT_CARDS must hold it as a trunk card (VQTTRUNK)"_s, u"UNUSED_PORT_CARDS"_s},
    {u"constants"_s, u"value"_s,
        u"SELECT CONSTANT.rowid, VALUE FROM CONSTANT "
        "JOIN UNUSED_PORT_CARDS ON CARD_MNE IN (VALUE, substr(VALUE, 1, 6)) WHERE NAME = 'VoxanPlatformCardCode'"_s,
        u"this card must not stand in UNUSED_PORT_CARDS"_s, u"UNUSED_PORT_CARDS"_s},
    {u"constants"_s, u"value"_s,
        u"SELECT CONSTANT.rowid, VALUE FROM CONSTANT WHERE NAME = 'MGExpanderEngCode' "
        "AND VALUE NOT IN (SELECT MG_EXPDER FROM PABX_STRUCTURE)"_s,
        u"no row of PABX_STRUCTURE has this expander"_s, u"PABX_STRUCTURE"_s},
    {u"constants"_s, u"value"_s,
        u"SELECT c.rowid, VALUE FROM CONSTANT c LEFT JOIN SYSTEM_TYPE t ON instr(t.NAME, VALUE) > 0 "
        "WHERE c.NAME IN ('Z1Model7Number', 'Z1Model3Number') GROUP BY 1 HAVING count(DISTINCT t.NAME) <> 1"_s,
        u"it must stand in one type name of SYSTEM_DEF"_s, u"SYSTEM_DEF"_s},

    // Licences
    {u"ISM_OUTPUT"_s, u"ISM"_s, u"ISM NOT IN (SELECT NAME FROM LICENCE)"_s, u"there is no such licence"_s},
    {u"ISM_OUTPUT"_s, u"Condition"_s,
        u"trim(Condition) <> 'True' COLLATE NOCASE AND Priority = "
        "(SELECT min(Priority) FROM ISM_OUTPUT last WHERE last.ISM = ISM_OUTPUT.ISM)"_s,
        u"the last rule of a licence has the condition True"_s},
    {u"ISM_OUTPUT"_s, u"ZVIOutput_text"_s, u"trim(ZVIOutput_text) = ''"_s,
        u"the licence would stand in the order without its name"_s},
    {u"ISM_OUTPUT"_s, u"ZVIOutput_ref"_s, IgnoresAccepted,
        u"a limit that the user accepts would not be ordered: fromPrjData.overwrite(value, @ACCEPTED)"_s},
    {u"ISM_OUTPUT"_s, u"SummaryOutput_ref1"_s, u"VisibleInSummary AND "_s + IgnoresAccepted,
        u"a limit that the user accepts would not be shown: fromPrjData.overwrite(value, @ACCEPTED)"_s},
    {u"ISM_OUTPUT"_s, u"SummaryOutput_ref1"_s,
        u"VisibleInSummary AND SummaryOutput_ref1 NOT LIKE '%alloc!_%' ESCAPE '!' "
        "AND ISM IN (SELECT ISM FROM ISM_OUTPUT WHERE SummaryOutput_ref1 LIKE '%alloc!_%' ESCAPE '!')"_s,
        u"other rules of this licence name an alloc_ quantity; without it later allocations are never shown"_s},
    {u"ISM_OUTPUT"_s, u"PlainCalculation"_s,
        u"ISM IN ('ACD AGENTS', 'AST') AND coalesce(trim(PlainCalculation), '') = ''"_s,
        u"this licence needs its quantity before any allocation"_s},
    {u"ISM_OUTPUT"_s, u"ISM"_s, // the visitors are shown in the second line of another licence
        u"rowid IN (SELECT min(rowid) FROM ISM_OUTPUT WHERE ISM <> 'BRAND' GROUP BY ISM "
        "HAVING max(coalesce(VisibleInSummary, 0)) = 0) AND NOT EXISTS (SELECT * FROM ISM_OUTPUT other "
        "WHERE other.VisibleInSummary AND instr(other.SummaryOutput_ref2, CASE ISM_OUTPUT.ISM "
        "WHEN 'WIRELESS VISITORS' THEN 'SLTIndexForWirelessVisitors' "
        "WHEN 'DECT VISITOR USER' THEN 'SLTIndexForDECTVisitors' END))"_s,
        u"the licence is ordered and never shown: it lacks a rule with VisibleInSummary 1, "
        "usually with the condition @PRINTED"_s},
    {u"ALIAS_OUTPUT_ISM"_s, u"COLUMN"_s,
        u"[COLUMN] NOT IN ('Condition', 'ZVIOutput_ref', 'SummaryOutput_ref1', 'SummaryOutput_ref2')"_s,
        u"no words are replaced in a column of this name"_s},
    {u"ALIAS_OUTPUT_ISM"_s, u"OLD_WORD"_s, HoldsOther.arg(u"ALIAS_OUTPUT_ISM"_s), HoldsOtherFault},
    {u"ISM_DEFAULT"_s, u"MAX_LIMIT"_s,
        u"MAX_LIMIT <> 'N/A' AND (MAX_LIMIT = '' OR MAX_LIMIT GLOB '*[^0-9]*' OR MAX_LIMIT + 0 > 32767)"_s,
        u"a number up to 32767 is needed, or N/A"_s},
    {u"ISM_DEFAULT"_s, u"MAX_LIMIT"_s,
        u"rowid IN (SELECT min(rowid) FROM ISM_DEFAULT "
        "WHERE ISM_NAME IN (SELECT NAME FROM LICENCE) AND TARGET_SYSTEM_TYPE IN (SELECT * FROM LIMITS) "
        "GROUP BY TARGET_SYSTEM_TYPE, ISM_NAME HAVING max(CAST(MAX_LIMIT AS INTEGER)) = 0)"_s,
        u"at least one release must give this licence a number"_s},

    // Routes
    {u"UPG_ROUTES"_s, u"Priority"_s,
        u"Condition LIKE 'subcondition%' AND Priority >= "
        "(SELECT min(Priority) FROM UPG_ROUTES WHERE Condition NOT LIKE 'subcondition%')"_s,
        u"second questions have the lowest priorities"_s},
    {u"UPG_ROUTES"_s, u"Target2"_s,
        u"Target2 LIKE 'subcondition%' AND Target2 NOT IN (SELECT Condition FROM UPG_ROUTES)"_s,
        u"there is no row with this second question"_s},
    {u"UPG_ROUTES"_s, u"Question"_s,
        u"(coalesce(Question, '') = '') <> (coalesce(Target1, '') = '' OR coalesce(Target2, '') = '')"_s,
        u"a question has two targets, and two targets need a question"_s},
    wrongOperation(u"Target1"_s, u"Operation1"_s),
    wrongOperation(u"Target2"_s, u"Operation2"_s),
    otherRelease(u"Target1"_s, u"Operation1"_s),
    otherRelease(u"Target2"_s, u"Operation2"_s),
    {u"UPG_ROUTES"_s, u"Condition"_s,
        u"Condition LIKE 'subcondition%' AND EXISTS (SELECT * FROM ALIAS_UPGRADE_ROUTES "
        "WHERE [COLUMN] = 'Condition' AND instr(UPG_ROUTES.Condition, OLD_WORD) > 0)"_s,
        u"the key of a second question holds no alias word"_s},
    {u"ALIAS_UPGRADE_ROUTES"_s, u"NEW_WORD"_s, // a spreadsheet takes the marks off
        u"[COLUMN] = 'Question' AND NEW_WORD LIKE '%fromPrj%' "
        "AND NOT (substr(NEW_WORD, 1, 1) = char(34) AND substr(NEW_WORD, -1) = char(34))"_s,
        u"it stands between quotation marks, which close the text of the question and open it again"_s},
    {u"ALIAS_UPGRADE_ROUTES"_s, u"COLUMN"_s, u"[COLUMN] NOT IN ('Condition', 'Question')"_s,
        u"no words are replaced in a column of this name"_s},
    {u"ALIAS_UPGRADE_ROUTES"_s, u"OLD_WORD"_s, HoldsOther.arg(u"ALIAS_UPGRADE_ROUTES"_s), HoldsOtherFault},
};

/// The user could choose it, and it would have no region.
const WrongCells siteWithoutRegion{u"PKG_OPTION_EXCEPTION"_s, u"SITE"_s,
    u"rowid IN (SELECT min(rowid) FROM PKG_OPTION_EXCEPTION GROUP BY SITE) AND SITE NOT IN (SELECT SITE FROM SITE)"_s,
    u"CTRY_SITE has no such site"_s};

QStringList textsOf(const Row &row)
{
    QStringList texts;
    // A null becomes an empty text here, so in a fault it shows as "".
    for (const QVariant &value : row.values())
        texts.append(value.toString());
    return texts;
}

// Owns the connection on which all rules run, together with the temporary tables that belong to
// it. The sources are kept by reference and must outlive the object.
class Rules {
public:
    Rules(const Sources &sources, const QList<DatabaseSource> &databases, const QString &folder);

    QStringList missing(const MissingRows &rule);
    QStringList wrong(const WrongCells &rule);
    QStringList groupsWithoutPlace();
    QStringList unknownPlaces(const QString &table, const QString &column);

private:
    void addLicences();
    void addPackages();
    void addConstants();
    void addItems(const QString &table, const QString &column);
    SourceFile fileOf(const QString &table) const;
    bool haveOwnPlaces(int groups, bool coreModules);
    QStringList textsIn(const QString &table, const QString &column);

    const Sources &m_sources;
    Database m_tables;
};

/// One connection sees the tables of all databases.
Rules::Rules(const Sources &sources, const QList<DatabaseSource> &databases, const QString &folder)
    : m_sources(sources)
    , m_tables(folder + u'/' + databases.first().name + u".mdb"_s, databases.first().password)
{
    // The first database is already open as the main one. Once the others are attached, a rule can
    // join their tables by plain name. That needs table names that differ between the databases:
    // SQLite looks for a plain name among the temporary tables, then in the main database, then in
    // the attached ones. Each database brings its own password.
    for (const DatabaseSource &database : databases.sliced(1))
        m_tables.execute(u"ATTACH ? AS [%1] KEY ?"_s.arg(database.name),
            {QString(folder + u'/' + database.name + u".mdb"_s), database.password});
    // Temporary tables and views belong to this connection and vanish with it, so the database
    // files don't change. Only temporary views may refer to tables of several databases. The
    // methods below insert into these tables, so the script comes first.
    m_tables.runScript(QString::fromUtf16(Helpers));
    addLicences();
    addPackages();
    addConstants();
    addItems(u"PKG_OPTION_EXCEPTION"_s, u"OPTION_PKG"_s);
    addItems(u"PKG_OPTION_EXCEPTION"_s, u"EXCEPTION_PKG"_s);
    addItems(u"FEAT_LEVEL"_s, u"CHILDREN"_s);
    addItems(u"SYSTEM_FEATURES"_s, u"FEATURES"_s);
    addItems(u"MSDL_SLOTS"_s, u"MSDLSlots"_s);
    addItems(u"CROSSREF_MNE_ENGCODE"_s, u"Eng_Code"_s);
    // Reads the temporary table that addConstants() fills, so it must come after that call. With
    // the order reversed, no constant would have items and the rules on them would find nothing.
    addItems(u"CONSTANT"_s, u"VALUE"_s);
}

void Rules::addLicences()
{
    // The names come from makeLicences(), as in the trial of the licence rules, so the tables are
    // compared with what the program knows and not just with one another.
    for (const auto &licence : makeLicences({}))
        m_tables.execute(u"INSERT INTO LICENCE VALUES (?)"_s, {licence->sName});
}

void Rules::addPackages()
{
    // A package whose number is in this table must have exactly this name in FEATURES_SETS. For
    // any other number the rule's subquery gives null, and each name passes.
    for (const auto &[number, name] : fixedNames)
        m_tables.execute(u"INSERT INTO FIXED_NAME VALUES (?, ?)"_s, {number, QString(name)});
}

void Rules::addConstants()
{
    // The rows go into an empty table in the order of the file, so rowid n is line n + 1, as with
    // the real tables, and wrong() can work out the line in the same way. value() gives an empty
    // text if a row is too short.
    for (const QStringList &row : readTable(m_sources[u"constants.tsv"_s]).rows)
        m_tables.execute(u"INSERT INTO CONSTANT VALUES (?, ?)"_s, {row.value(0), row.value(1)});
}

/// The items of a list like "131;248;".
void Rules::addItems(const QString &table, const QString &column)
{
    // "131;248;" in row 4 of OPTION_PKG gives the rows (4, OPTION_PKG, 131) and (4, OPTION_PKG,
    // 248); the empty piece after the last semicolon is dropped. PLACE leads a fault back to its
    // row. The column name alone tells the lists apart, so no two lists may come from columns of
    // the same name.
    for (const Row &row : m_tables.query(u"SELECT rowid, %2 FROM %1"_s.arg(table, column)))
        for (const QString &item : row.value(1).toString().split(u';', Qt::SkipEmptyParts))
            m_tables.execute(u"INSERT INTO ITEM VALUES (?, ?, ?)"_s, {row.value(0), column, item});
}

SourceFile Rules::fileOf(const QString &table) const
{
    const QString name = table + u".tsv"_s;
    // Files in folders have keys like "folder/IPE_CARDS.tsv", while constants.tsv stands without a
    // folder; hence the two comparisons. The slash keeps a longer name that merely ends in the one
    // looked for from being taken.
    for (auto file = m_sources.begin(); file != m_sources.end(); ++file)
        if (file.key() == name || file.key().endsWith(u'/' + name))
            return *file;
    // wrong() comes here with an empty name for each rule that compares with no other table.
    return {};
}

QStringList Rules::missing(const MissingRows &rule)
{
    QStringList faults;
    // There is no line to point at, so the fault names the file and the cells that a new row would
    // need, such as "25.40", "VEL2", "EUROPE" for FEATURES_SETS.
    for (const Row &row : m_tables.query(rule.query))
        faults.append(
            u"%1: there is no row for \"%2\""_s.arg(fileOf(rule.table).shown, textsOf(row).join(u"\", \""_s)));
    return faults;
}

QStringList Rules::wrong(const WrongCells &rule)
{
    const SourceFile table = fileOf(rule.table);
    // If two tables disagree, either may be the wrong one, so blamed() gets both files and tells
    // which one the fault is reported for.
    const SourceFile file = blamed(table, fileOf(rule.comparedWith));
    // Needed only when the fault is reported for another file than that of the rule's table: it
    // then says where the owner's own value would have to go.
    const QString advice = file.shown == table.shown
        ? u""_s
        : u"; if yours is another, copy that file to %1 and name it there"_s.arg(table.shown);
    QStringList faults;
    for (const QString &column : rule.columns.split(u' ')) {
        const QString cell = u'[' + column + u']';
        // CELL is replaced wherever it stands, even between quotation marks. IgnoresAccepted makes
        // use of that: its comparison with 'CELL' becomes one with '[ZVIOutput_ref]', which picks
        // the alias words of this column. Capitals matter, and no other word in a condition may
        // contain CELL.
        const QString query = rule.faulty.startsWith(u"SELECT")
            ? rule.faulty
            : u"SELECT rowid, %1 FROM %2 WHERE %3"_s.arg(cell, rule.table, replaceAll(rule.faulty, u"CELL"_s, cell));
        // Sorts by the first column whatever its name, as the queries call it rowid or PLACE, so
        // the faults follow the lines of the file.
        for (const Row &row : m_tables.query(query + u" ORDER BY 1"_s)) {
            // A null is shown in the way the file writes it, which tells it from an empty cell.
            const QString value = row.value(1).isValid() ? row.value(1).toString() : u"\\N"_s;
            faults.append(cellFault(file, row.value(0).toInt() + 1, column, value, rule.fault + advice));
        }
    }
    return faults;
}

/// Modules stand four to a column. In the smallest system with so many groups, each module must have a place of its
/// own: the core modules, or those of group 0 in their stead, the others two to a group, and one between the groups.
bool Rules::haveOwnPlaces(int groups, bool coreModules)
{
    // Without core modules, group 0 takes the two places that are fixed below, so the loop over
    // the groups starts at 1.
    const int firstGroup = coreModules ? 0 : 1;
    // Three groups give 2 + 2 * 3 + 1 = 9 modules with core modules, and 2 + 2 * 2 + 1 = 7
    // without.
    const int modules = 2 + 2 * (groups - firstGroup) + 1;
    // Rounds up: 9 modules need (9 + 3) / 4 = 3 columns, 8 need 11 / 4 = 2.
    const int columns = (modules + 3) / 4;

    using Place = std::pair<int, int>;
    // Places are pairs of column and tier, both counted from 0. The first two modules stand side
    // by side at the foot of columns 0 and 1, or in tiers 0 and 1 of column 0 if there is just one
    // column. The module between the groups has tier 3 of column 0. No position in the table may
    // fall on one of these.
    QList<Place> places = {{0, 0}, modules > 4 ? Place(1, 0) : Place(0, 1), {0, 3}};
    for (int group = firstGroup; group < groups; ++group) {
        const auto rows = m_tables.query(
            u"SELECT Col, Tier FROM NET_GRP_POS WHERE GroupNo = ? AND HasCORE = ? AND Row = 0"_s, {group, coreModules});
        // A group without a position is a fault in itself, and rows[0] below needs a row.
        if (rows.isEmpty())
            return false;
        const Place place(rows[0].value(0).toInt(), rows[0].value(1).toInt());
        // The table gives the place of a group's first module; the second has the next tier of the
        // same column. A group at tier 3 would therefore need tier 4 and fail the check below.
        places << place << Place(place.first, place.second + 1);
    }
    // The set drops doubles, so it is as large as the list only if no two modules share a place.
    // In a system with 2 columns, the columns 0 and 1 and the tiers 0 to 3 are allowed.
    return QSet<Place>(places.begin(), places.end()).size() == places.size()
        && std::ranges::all_of(places, [&](const Place &place) { return place.first < columns && place.second < 4; });
}

QStringList Rules::groupsWithoutPlace()
{
    QStringList faults;
    // Each number of groups is tried, and not just the largest, because the columns grow with it:
    // a place in column 2 exists with 9 modules but not with 7. With one group and no core modules
    // nothing is read from the table, as the fixed places are enough.
    for (const bool coreModules : {true, false})
        for (int groups = 1; groups <= 8; ++groups)
            if (!haveOwnPlaces(groups, coreModules))
                faults.append(u"%1: with %2 groups and HasCORE %3 not every module has a place of its own"_s.arg(
                    fileOf(u"NET_GRP_POS"_s).shown, QString::number(groups), QString::number(coreModules)));
    return faults;
}

QStringList Rules::textsIn(const QString &table, const QString &column)
{
    QStringList texts;
    // The order by rowid makes the index usable as a place: text i stands in line i + 2 of the
    // file.
    for (const Row &row : m_tables.query(u"SELECT [%1] FROM %2 ORDER BY rowid"_s.arg(column, table)))
        texts.append(row.value(0).toString());
    return texts;
}

/// Where a site or region is written otherwise, no switch is found to be there, and another rule is ordered. The
/// examples may name some that the owner has no use for.
QStringList Rules::unknownPlaces(const QString &table, const QString &column)
{
    // Looks for a word, then = or <>, then a name in quotation marks: @SITE = "France" captures
    // @SITE and France. One text may hold several comparisons, and each is checked.
    static const QRegularExpression comparison(u"(@SITE|sSiteLocation|@REGION|sRegion)\\s*(?:=|<>)\\s*\"([^\"]*)\""_s,
        QRegularExpression::CaseInsensitiveOption);
    const SourceFile file = fileOf(table);
    if (!file.isOwn)
        return {};
    // A site counts as known if PKG_OPTION_EXCEPTION has it, the table that the user's choice of
    // sites comes from.
    const QStringList sites = textsIn(u"PKG_OPTION_EXCEPTION"_s, u"SITE"_s);
    // The program's own regions are added, so that a condition may name one in which CTRY_SITE has
    // no site.
    const QStringList regions = knownRegions + textsIn(u"CTRY_SITE"_s, u"REGION"_s);
    const QStringList texts = textsIn(table, column);
    QStringList faults;
    for (qsizetype i = 0; i < texts.size(); ++i)
        for (const auto &found : comparison.globalMatch(texts[i])) {
            // Of the four words that can be captured, @SITE and sSiteLocation contain "site" when
            // case is ignored; @REGION and sRegion don't.
            const bool isSite = found.captured(1).contains(u"SITE", Qt::CaseInsensitive);
            // Letter case counts here: if the table has France, a comparison with "france" is
            // reported.
            if (!(isSite ? sites : regions).contains(found.captured(2)))
                faults.append(cellFault(file, i + 2, column, texts[i],
                    u"there is no %1 \"%2\""_s.arg(isSite ? u"site"_s : u"region"_s, found.captured(2))));
        }
    return faults;
}

}

BrokenRules brokenRules(const Sources &sources, const QList<DatabaseSource> &databases, const QString &folder)
{
    // Opens and reads the databases, so makeDatabase() must have made them all before.
    Rules rules(sources, databases, folder);
    BrokenRules broken;
    // Each rule adds one list, even an empty one, so the faults stay grouped by kind for the
    // caller.
    for (const WrongCells &rule : wrongCells)
        broken.cells.append(rules.wrong(rule));
    broken.cells.append(rules.groupsWithoutPlace());
    for (const QString &table : {u"ISM_OUTPUT"_s, u"UPG_ROUTES"_s})
        broken.cells.append(rules.unknownPlaces(table, u"Condition"_s));
    // A comparison may also stand in the text that replaces an alias word, where the condition
    // itself doesn't show it.
    for (const QString &table : {u"ALIAS_OUTPUT_ISM"_s, u"ALIAS_UPGRADE_ROUTES"_s})
        broken.cells.append(rules.unknownPlaces(table, u"NEW_WORD"_s));

    for (const MissingRows &rule : missingRows)
        broken.lackingRows.append(rules.missing(rule));
    // Written as a rule on cells, but reported with the lacking rows, since what is missing is a
    // row in CTRY_SITE.
    broken.lackingRows.append(rules.wrong(siteWithoutRegion));
    return broken;
}
