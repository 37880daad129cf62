/*
 * Compares the equipment sections of the order with fixed lines: the layout of modules and cards,
 * the summary of a large QN and the list of servers. A System starts from an emptied survey; a
 * test sets fields of the site, adds rows with change() and runs a builder. Results come through
 * linesOf where the exact columns matter and through words() where the contents are enough.
 * Further tests cover damaged surveys, systems without hardware data and the appending of text
 * files.
 */
#include "app/orderfile/layoutlines.h"
#include "app/orderfile/orderfile.h"
#include "app/orderfile/sections.h"
#include "platform/database/database.h"
#include "platform/settings/settings.h"
#include "tests/orderfile/outputsample.h"
#include "tests/support/answers.h"
#include "tests/support/failureof.h"
#include "tests/support/survey.h"

#include <QTest>

using namespace Qt::StringLiterals;

namespace {

/// A system with an empty survey.
struct System : WindowlessProgram {
    System(eSystemSize size, eSystemModel model, const QString &generic)
        : WindowlessProgram(u"France"_s)
    {
        site.glbSysSize = size;
        site.glbSysModel = model;
        site.glbSysGeneric = generic;
        program.paths.glbLayoutDbPath = workFile(u"survey.mdb"_s);
        // The survey of a capture supplies the tables and their columns. The rows are deleted
        // next, so that a test sees just what it inserts.
        makeSurvey(program.paths.glbLayoutDbPath, sampleSurvey(u"small-older"_s));
        change("DELETE FROM AllModules; DELETE FROM AllUEM; DELETE FROM AllModulesQN; DELETE FROM AllUEMQN;"
               "DELETE FROM AllGroups; DELETE FROM AllSLoops; DELETE FROM NtwkEquipment");
    }

    void change(const char *sql) const
    {
        // The database is open for this one statement, so the changes are finished before a
        // builder reads the survey.
        Database(program.paths.glbLayoutDbPath, secret(u"SurveyPassword"_s)).runScript(QString::fromUtf8(sql));
    }

    /// Each run of blanks as one, and no line ends.
    QStringList words(void (*builder)(TextWriter &, const OutputSource &)) const
    {
        QStringList lines = linesOf(builder, source);
        for (QString &line : lines)
            line = line.simplified();
        return lines;
    }

    /// Its first cabinet has the ten slots, all of them free.
    void addCabinet()
    {
        // Slots are counted from 1, so entry 0 is unused and 51 entries reach up to slot 50.
        site.glbCabinetSlots.resize(51);
        for (int slot = 1; slot <= 10; ++slot)
            site.glbCabinetSlots[slot] = {.sSlotKind = u"FREE"_s,
                .iNotFree = 0,
                .sCardName = u"UNEQUIPPED"_s,
                .sSlotNumber = QString::number(slot)};
    }

    LoadedSite &site = program.site;
    RepackChoices choices;
    // Declared after choices, which it is made from. Changes that a test makes later to the site
    // or the choices still reach the builders through it.
    OutputSource source{program, choices};
};

QStringList lines(const char16_t *text)
{
    return QStringView(text).toString().split(u'\n');
}

}

class TestEquipment : public QObject {
    Q_OBJECT

private Q_SLOTS:
    void coreAndNetworkModules()
    {
        System system(Large, Z1, u"27"_s);
        system.change(
            "INSERT INTO AllModules (ModuleID, Row, Col, Tier, EngCode, Type1, GroupID) VALUES"
            "(0, 1234, 1, 100, 'COR', 2, 99), (1, '', 2, 0, '', 1, 0);"
            "INSERT INTO AllGroups (GroupID, EngCode) VALUES (0, 'NET');"
            "WITH Cards(slot, card) AS (VALUES (10, 'ABCDEFGHIJKLMNOPQRSTUVWXYZ012'), (-2, 'PSU'), (-1, ''), (0, ''), "
            "(1, 'RESERVED'),"
            "(2, 'UNEQUIPPED'), (3, NULL), (4, '========')) "
            "INSERT INTO AllUEM (Module_ID, Slot_No, CardID) SELECT ModuleID, slot, card FROM AllModules, Cards");
        // The row 1234 is cut to 123 and the card name to 27 characters, so the columns behind
        // them keep their places. Slots -2 and -1 appear as PWR and CT. Slots 1 to 3 are left out,
        // as they hold RESERVED, UNEQUIPPED and no card at all.
        QCOMPARE(linesOf(writeLayoutCoreModules, system.source),
            lines(u"1231   100COR                        PWR              PSU                        0XXX X XX\t \n"
                  "1231   100COR                        CT                                          0XXX X XX\t \n"
                  "1231   100COR                        0                N/A                        0XXX X XX\t \n"
                  "1231   100COR                        4                ========                   0XXX X XX\t \n"
                  "1231   100COR                        10               ABCDEFGHIJKLMNOPQRSTUVWXYZ00XXX X XX\t "));
        // Here slots -2 and -1 keep their numbers and an empty card reads N/A. The module has no
        // code of its own, so NET comes from its group, and its empty row appears as 0.
        QCOMPARE(system.words(writeLayoutGroupModules).mid(0, 3),
            lines(u"0 2 0 NET -2 PSU 0XXX X XX\n0 2 0 NET -1 N/A 0XXX X XX\n0 2 0 NET 0 N/A 0XXX X XX"));
    }

    void remoteModulesAreNumbered()
    {
        System system(Large, Z1, u"27"_s);
        system.change(
            "WITH RECURSIVE Modules(n) AS (SELECT 0 UNION SELECT n + 1 FROM Modules WHERE n < 10) "
            "INSERT INTO AllModules (ModuleID, Row, Col, Tier, EngCode, Type1, Type2, SEG0, SEG1) "
            "SELECT n, 0, n, 0, 'IPE', 3, 2 + n % 2, '004', '008' FROM Modules;"
            "UPDATE AllModules SET Type2 = 1 WHERE ModuleID = 1;"
            "INSERT INTO AllSLoops VALUES ('004', 0), ('008', 1), ('008', 0);"
            "WITH Cards(slot, card) AS (VALUES (-2, 'PSU'), (3, 'RESERVED'), (4, 'WIDE'), (5, '========'), (6, "
            "'UNEQUIPPED')) "
            "INSERT INTO AllUEM (Module_ID, Slot_No, CardID) SELECT ModuleID, slot, card FROM AllModules, Cards");
        // Slot 3 is in the first segment, whose loop 004 has 0 and gives N. Slot 4 begins the
        // second, whose loop 008 has a 1 beside its 0 and gives B. RESERVED is written in this
        // section, unlike in the core modules.
        const QStringList written = system.words(writeLayoutIpeModules);
        // Module 1 has Type2 = 1, gets no number and does not use one up: module 0 is 1, module 2
        // is 2, and so on to module 10, which is 10.
        QCOMPARE(written.mid(0, 7),
            lines(u"0 0 0 IPE PWR PSU 0XXX X X1\n0 0 0 IPE 3 RESERVED 0NXX X X1\n0 0 0 IPE 4 WIDE 0BXX X X1\n"
                  "0 1 0 IPE PWR PSU 0XXX X XX\n0 1 0 IPE 3 RESERVED 0NXX X XX\n0 1 0 IPE 4 WIDE 0BXX X XX\n"
                  "0 2 0 IPE PWR PSU 0XXX X X2"));
        QCOMPARE(written.last(), u"0 10 0 IPE 4 WIDE 0BXX X X10"_s);

        system.change("UPDATE AllModules SET Type1 = 9 WHERE ModuleID = 5");
        // This section counts from 1 again, so module 5 gets 1 as the first of its kind.
        QCOMPARE(system.words(writeLayoutIgsModules).first(), u"0 5 0 IPE PWR PSU 0XXX X X1"_s);
    }

    void damagedSurveyFails_data()
    {
        QTest::addColumn<QByteArray>("damage");
        QTest::newRow("tier of four digits") << "UPDATE AllModules SET Tier = 1000"_ba;
        QTest::newRow("no row") << "UPDATE AllModules SET Row = NULL"_ba;
        // Four segments of four slots hold slots 0 to 15, so 16 is the first one behind them.
        QTest::newRow("slot behind the last segment") << "UPDATE AllUEM SET Slot_No = 16"_ba;
        QTest::newRow("table missing") << "DROP TABLE AllUEM"_ba;
    }

    void damagedSurveyFails()
    {
        QFETCH(QByteArray, damage);
        System system(Large, Z1, u"27"_s);
        system.change("INSERT INTO AllModules (ModuleID, Row, Col, Tier, EngCode, Type1, SEG0) "
                      "VALUES (0, 0, 0, 0, 'IPE', 3, '004'); INSERT INTO AllSLoops VALUES ('004', 0);"
                      "INSERT INTO AllUEM (Module_ID, Slot_No, CardID) VALUES (0, 0, 'CARD')");
        // The one line written before the damage shows that the survey was in order, so the
        // failure that follows comes from the damage.
        QCOMPARE(system.words(writeLayoutIpeModules).size(), 1);
        system.change(damage.constData());
        QVERIFY(failureOf([&] {
            system.words(writeLayoutIpeModules);
        }).contains(u" Error adding Core Module equipment Loops information"));
    }

    /// A slot may hold a card though its segment has no superloop.
    void cardWithoutSuperloop()
    {
        System system(Large, Z1, u"27"_s);
        system.change("INSERT INTO AllModules (ModuleID, Row, Col, Tier, EngCode, Type1, SEG0, SEG1, SEG2, SEG3) "
                      "VALUES (0, 0, 0, 0, 'IPE', 3, '004', '   ', '008', NULL);"
                      "INSERT INTO AllSLoops VALUES ('004', 1);"
                      "INSERT INTO AllUEM (Module_ID, Slot_No, CardID) VALUES (0, 0, 'A'), (0, 4, 'B'), (0, 8, 'C'), "
                      "(0, 12, 'D')");
        // The slots fall into one segment each. Loop 004 has a 1 and gives B, while a blank
        // segment, a loop without a row and a missing segment all give N, with their cards still
        // written.
        QCOMPARE(system.words(writeLayoutIpeModules),
            lines(u"0 0 0 IPE 0 A 0BXX X XX\n0 0 0 IPE 4 B 0NXX X XX\n0 0 0 IPE 8 C 0NXX X XX\n"
                  "0 0 0 IPE 12 D 0NXX X XX"));
    }

    void largeDravonaNeedsAKnownStructure()
    {
        System system(Large, Z1, u"27"_s);
        system.site.glbSysType = u"Z1 - 8"_s;
        system.site.glbModuleTypes.sCore = u"COR"_s;
        // With an empty survey a known structure gives the start and end markers of five sections
        // and nothing between them.
        QCOMPARE(system.words(writeEquipmentSections).join(u'|'),
            u"SS SUMMARY:|END OF SS SUMMARY:|REMOTES:|END OF REMOTES:|MSDL CONFIG:|END OF MSDL CONFIG:|"
            "LOOP ASSIGNMENT:|END OF LOOP ASSIGNMENT:|LAYOUT:|END OF LAYOUT:"_s);
        // Writing the sections must leave the site's module types as it found them.
        QCOMPARE(system.site.glbModuleTypes.sCore, u"COR"_s);

        // The quotes belong to the name, which has to reach the database as a value. As part of
        // the SQL text it could change the condition and match rows, and the expected failure
        // would not come.
        system.site.glbSysType = u"x' OR 'a' = 'a"_s;
        const QString failure = failureOf([&] { system.words(writeEquipmentSections); });
        QVERIFY(failure.startsWith(u"2007 Error in build_ZVI_LAYOUT_LARGE\r\r"));
        QVERIFY(failure.contains(u"Table PABX_STRUCTURE has no row with VERSION = 27"));
    }

    void columnsOfALargeQnAreCounted()
    {
        System system(Large, QN, u"40"_s);
        system.program.codes.MGXpecEngCode = u"XPEC"_s;
        system.change("INSERT INTO AllModulesQN (ModuleID, Col, EngCode, Type) VALUES (0, 2, 'CS', 4), (1, 2, 'CS', 4),"
                      "(2, 3, 'MG', 6), (3, 3, 'EXP', 7), (4, 4, 'XPEC', 6), (5, 5, 'CAB', 8), (6, 3, 'MG', 6);"
                      "UPDATE AllModulesQN SET Row = 0, Tier = 0, IsDedicated = 0, ConferencePorts = 32, MUSCON = 2,"
                      "RANCON = 3, DSPAvailable = 1280, DSPDB_1 = 128, DSPDB_2 = 0, DECT = 7, DECTVisitors = 8;"
                      "INSERT INTO AllUEMQN (Module_ID, Slot_No, CardID) SELECT ModuleID, -2, '' FROM AllModulesQN");
        QCOMPARE(
            system.words(writeLayoutCallServersQN), lines(u"0 01 0 CS -2 N/A 0XXX X XX\n0 01 0 CS -2 N/A 0XXX X XX"));
        // The columns are counted, not copied from the survey: EXP shares 01 with the MG before
        // it, CAB goes from 5 to 02, and the second MG gets 03 although it is in column 3 as well.
        // The module with the code XPEC is not listed.
        QCOMPARE(system.words(writeLayoutGatewaysQN),
            lines(u"0 01 0 MG -2 N/A 0XXX X XX\n0 01 0 EXP -2 N/A 0XXX X XX\n0 02 0 CAB -2 N/A 0XXX X XX\n"
                  "0 03 0 MG -2 N/A 0XXX X XX"));
        // In the summary the CS takes 01, so the others move on to 02, 03 and 04, and EXP has no
        // line among them. The 5 is the sum of MUSCON 2 and RANCON 3.
        QCOMPARE(linesOf(build_ZVI_ENG_SUMMARY_QN6000E, system.source).mid(2, 4),
            lines(u"0  01  0  CS                         Main                               0    0    0 128   0   7   "
                  u"8 \t \n"
                  "0  02  0  MG                         Main                           S  32    5 1280 128   0   7   8 "
                  "\t \n"
                  "0  03  0  CAB                        Main                           S  32    5 1280 128   0   7   8 "
                  "\t \n"
                  "0  04  0  MG                         Main                           S  32    5 1280 128   0   7   8 "
                  "\t "));

        // A count is never cut or left out. It takes the blank behind it, if need be.
        system.change("UPDATE AllModulesQN SET ConferencePorts = 1024, MUSCON = 20000, DECT = 1000");
        // 1024, 20000 + 3 = 20003 and 1280 stand here with no blank between them.
        QVERIFY(linesOf(build_ZVI_ENG_SUMMARY_QN6000E, system.source)[3].endsWith(
            "S 1024200031280 128   0 1000  8 \t "_L1));
        // 10000 has one digit more than the 1000 that still found room. Each change overrides the
        // one before, so every failure has a cause of its own.
        for (const char *damage : {"UPDATE AllModulesQN SET DECT = 10000", "UPDATE AllModulesQN SET DECT = NULL",
                 "DELETE FROM AllModulesQN"}) {
            system.change(damage);
            QCOMPARE(failureOf([&] { system.words(writeEquipmentSections); }),
                u"2007 Error in build_ZVI_ENG_SUMMARY_QN6000E"_s);
        }
    }

    void serversKeepTheirColumns()
    {
        System system(Large, QN, u"40"_s);
        system.change("INSERT INTO NtwkEquipment VALUES (0, 1, 7, 3, 1, 'QBTK01AA', 'ABCDEFGHIJKLMNOPQRST', 1,"
                      "'192.168.100.200', '1234567', '40', 'YXXYXXXYX', 'a-host-name-that-is-too-long'),"
                      "(1, 1, 1000, NULL, 0, 'ELEVEN-LONG', NULL, 1, '', '12345678', NULL, NULL, 'b');"
                      "INSERT INTO NtwkEquipment (EQUIPT_ID, TYPE, StatusUP) VALUES (2, 1, 0), (3, 2, 1)");
        // Texts such as the host name are cut, here to 20 characters, but a shortened number would
        // be a wrong one: 1000, ELEVEN-LONG and 12345678 are too long for their columns and leave
        // them blank. Equipment 2 and 3 are not listed, one for its StatusUP of 0 and the other
        // for its TYPE of 2.
        QCOMPARE(linesOf(build_ZVI_SS_SUMMARY, system.source),
            lines(u"SS SUMMARY:\t \n"
                  "007 03 001  QBTK01AA ABCDEFGHIJKLMNOP a-host-name-that-is- 192.168.100.2001234567    40 YXXYXXXYX "
                  "\t \n"
                  "       000                            b                                                           "
                  "\t \n"
                  "END OF SS SUMMARY:\t "));

        system.change("DROP TABLE NtwkEquipment");
        // A survey without this table gives an empty section, whereas a missing AllUEM is an
        // error.
        QCOMPARE(system.words(build_ZVI_SS_SUMMARY), lines(u"SS SUMMARY:\nEND OF SS SUMMARY:"));
    }

    void powerSuppliesOfASmallQn()
    {
        System system(Small, QN, u"43"_s);
        system.change("INSERT INTO AllModulesQN (ModuleID, Module_No, ShelfNo, Row, Col, Tier, EngCode, Type) VALUES"
                      "(0, 0, 0, 0, 0, 0, 'CORE', 5), (1, 3, 0, 0, 3, 0, 'MG', 6), (2, 2, 0, 0, 2, 0, 'MG', 6),"
                      "(3, 1, 0, 0, 1, 0, 'MG', 6);"
                      "INSERT INTO AllUEMQN (Module_ID, Slot_No, CardID) VALUES (0, 0, 'A'), (1, 0, 'B'), (1, 1, 'C'),"
                      "(2, 0, 'UNEQUIPPED'), (2, 1, 'D'), (3, 0, 'E'), (3, 1, 'RESERVED'), (3, 2, '')");
        // The modules come in the order of their columns, not of their ModuleID. A card in slot 0
        // of an MG gives the line of the power supply whatever its name, and UNEQUIPPED there
        // gives none. Card A of the CORE is not written.
        QCOMPARE(system.words(writeLayoutSmallQN),
            lines(u"0 1 0 MG PWR Power Supply xx x x\n0 1 0 MG 2 N/A xx x x\n0 2 0 MG 1 D xx x x\n"
                  "0 3 0 MG PWR Power Supply xx x x\n0 3 0 MG 1 C xx x x"));
    }

    void chassisSystem()
    {
        System system(Small, Z1, u"21"_s);
        system.addCabinet();
        system.site.glbChassisSystem = true;
        system.program.codes.MainChassisEngCode = u"MAIN"_s;
        system.program.codes.ExpansionChassisEngCode = u"EXP"_s;
        system.choices.txtAnalogueAllocated = u"2"_s;
        system.choices.txtDigitalAllocated = u"1"_s;
        // A reference, as changes to a copy of the list would not reach the site.
        QList<tCabinetSlot> &table = system.site.glbCabinetSlots;
        table[1].sCardCode = u"========"_s; // takes the power supply and the processor with it
        table[3].iNotFree = 1;
        table[4].sSlotKind = u"NOCAB"_s;
        table[5].sSlotKind = u"IPE"_s;
        table[9].sCardName = u"DravonaMail"_s;
        table[10].sSlotKind = u"NOSLOT"_s;
        // The two analogue cards go to the first free slots, 2 and 6, and the digital one follows
        // in 7. Slots 3 to 5 are passed over for their different reasons, and slot 8 stays free
        // and gets no line. From slot 7 on the lines belong to the expansion chassis, with 1 in
        // the third column.
        QCOMPARE(system.words(build_ZVI_LAYOUT_VEL2),
            lines(u"LAYOUT:\n0 0 0 MAIN 2 W_F_Anal xx x x\n0 0 0 MAIN 3 UNEQUIPPED xx x x\n"
                  "0 0 0 MAIN 5 Not Available xx x x\n0 0 0 MAIN 6 W_F_Anal xx x x\n0 0 1 EXP 7 W_F_Digi xx x x\n"
                  "0 0 1 EXP 9 DravonaMail xx x x\n0 0 1 EXP 10 NOSLOT xx x x\nEND OF LAYOUT:"));
    }

    void wiredForCardsByRegion_data()
    {
        QTest::addColumn<QString>("location");
        QTest::addColumn<QString>("region");
        QTest::addColumn<QString>("release");
        QTest::addColumn<bool>("placed");
        // The rows lie on both sides of a release bound that depends on the region: 25.30 is too
        // late for Canada but still early enough for CALA. The US gets no such card even with
        // 22.00, and 25.40B has a letter that must not upset the comparison.
        QTest::newRow("US") << u"US"_s << u"NA"_s << u"22.00"_s << false;
        QTest::newRow("Canada, early") << u"Canada"_s << u"NA"_s << u"25.15"_s << true;
        QTest::newRow("Canada") << u"Canada"_s << u"NA"_s << u"25.30"_s << false;
        QTest::newRow("CALA, early") << u"Brazil"_s << u"CALA"_s << u"25.30"_s << true;
        QTest::newRow("CALA") << u"Brazil"_s << u"CALA"_s << u"25.40B"_s << false;
        QTest::newRow("elsewhere") << u"France"_s << u"EUROPE"_s << u"26.00"_s << true;
    }

    void wiredForCardsByRegion()
    {
        QFETCH(QString, location);
        QFETCH(QString, region);
        QFETCH(QString, release);
        System system(Small, Z1, u"21"_s);
        system.addCabinet();
        system.program.load.glbLoadSite = location;
        system.program.load.glbLoadRegion = region;
        system.site.glbRelease = release;
        system.choices.txtDigitalAllocated = u"1"_s;
        QTEST(system.words(build_ZVI_LAYOUT_VEL2).join(u' ').contains(u"W_F_Digi"), "placed");
    }

    void withoutHardware_data()
    {
        QTest::addColumn<int>("size");
        QTest::addColumn<int>("model");
        QTest::addColumn<QString>("message");
        // A section has two markers, its start and its end, so 10 stands for five sections and 12
        // for six. An unknown model writes none and shows no message.
        QTest::addColumn<int>("markers");
        const QString small = u"not available\rSite-Survey section will be empty"_s;
        const QString large = u"not available\rSite-Survey section in ZVI file will be empty\r\r"
                              "Please ensure the LOG file was created with Zarvello %1 or greater"_s;
        QTest::newRow("small Dravona") << 1 << 1 << small << 2;
        QTest::newRow("small QN") << 1 << 2 << small << 2;
        QTest::newRow("large Dravona") << 2 << 1 << large.arg(u"6.2") << 10;
        QTest::newRow("large QN") << 2 << 2 << large.arg(u"6.3") << 12;
        QTest::newRow("unknown") << 2 << 0 << QString() << 0;
    }

    void withoutHardware()
    {
        QFETCH(int, size);
        QFETCH(int, model);
        QFETCH(QString, message);
        QFETCH(int, markers);
        System system(eSystemSize(size), eSystemModel(model), u"27"_s);
        system.addCabinet();
        system.site.glbCequMissing = true;
        // The test does not make this file, so the sections have to come out without a survey to
        // read.
        system.program.paths.glbLayoutDbPath = workFile(u"none.mdb"_s);
        Answers answers;
        if (!message.isEmpty())
            answers.expect(message);
        const QStringList written = linesOf(writeEquipmentSections, system.source);
        QCOMPARE(written.size(), markers);
        // Together with the count above this shows that the markers are the only lines.
        QCOMPARE(written.filter(u":\t "_s).size(), markers);
    }

    void appendsATextFile()
    {
        const InstalledData folders;
        const QString source = workFile(u"source"_s);
        const QString target = workFile(u"target"_s);
        // Has a lone carriage return, no line end at the close and a byte beyond ASCII, which has
        // to pass unchanged.
        writeWholeFile(source, "b\rc\xE9");
        appendTextFile(source, target);
        // Text is appended to an existing target; a missing one is not created.
        QVERIFY(!QFile::exists(target));

        writeWholeFile(target, "a\r\n");
        // The blank path and the missing file add nothing. The source adds two lines, each ended
        // with a carriage return and a line feed.
        for (const QString &path : {u"  "_s, workFile(u"missing"_s), source})
            appendTextFile(path, target);
        QCOMPARE(readWholeFile(target), "a\r\nb\r\nc\xE9\r\n"_ba);
    }
};

QTEST_MAIN(TestEquipment)
#include "testequipment.moc"
