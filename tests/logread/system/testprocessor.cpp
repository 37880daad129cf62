/*
 * Checks how processor, memory and system type are worked out from a log, and how gateway modules
 * and licences can change the model. Each test calls a single step and sets by hand the site
 * fields which that step reads, so the steps can be tested in any order. Results are mostly joined
 * into one text, and a failure text takes its place when the step fails. Where a step may ask the
 * user, the answer is prepared before the call.
 */
#include "app/common/state/codes.h"
#include "app/common/state/licences.h"
#include "app/logread/system/processor.h"
#include "app/logread/system/systemtype.h"
#include "tests/support/answers.h"
#include "tests/support/facts.h"
#include "tests/support/failureof.h"
#include "tests/support/installeddata.h"
#include "tests/support/markedlog.h"

#include <QTest>

using namespace Qt::StringLiterals;

/// Processor, memory and type of the system.
class TestProcessor : public QObject {
    Q_OBJECT
private Q_SLOTS:
    void smallMemory_data();
    void smallMemory();
    void unexpectedInventory();
    void largeMemory_data();
    void largeMemory();
    void daughterBoard_data();
    void daughterBoard();
    void systemType_data();
    void systemType();
    void chosenType_data();
    void chosenType();
    void gatewayModules_data();
    void gatewayModules();
    void gatewaySystem_data();
    void gatewaySystem();
    void smallCpu_data();
    void smallCpu();
    void chassisWithoutInventory();

private:
    InstalledData m_data;
    PartCodes m_codes = shippedPartCodes();
};

namespace {

// Puts the whole memory result into one line for the tables. The numbers come as DRAM, primary
// flash and program store, which is not the order in which an inventory prints them.
QString memoryText(const tCpuConfig &cpu)
{
    // The three texts are filled in by one call, so a percent sign inside one of them cannot be
    // taken for a later placeholder. The numbers then fill the lowest placeholder left.
    return u"%1 %2 %3: %4 %5 %6 %7"_s.arg(cpu.sCpu, cpu.sCpuCode, cpu.bCpuKnown ? u"known"_s : u"unknown"_s)
        .arg(cpu.iDram)
        .arg(cpu.iPrimaryFlash)
        .arg(cpu.iProgramStore)
        .arg(cpu.sMemoryUnit);
}

}

void TestProcessor::smallMemory_data()
{
    QTest::addColumn<QString>("generic");
    QTest::addColumn<QString>("release");
    QTest::addColumn<QByteArray>("print");
    QTest::addColumn<QString>("memory");
    // Program Store 32, Primary Flash 8 and DRAM 16 become "16 8 32". The unit behind a number may
    // be left out, and the 12 of the Flash Boot line must not replace the 8.
    QTest::newRow("inventory") << u"21"_s << u"25"_s
                               << "CPU QBSS01AA 01\nProgram Store 32 MB\nPrimary Flash 8\nDRAM 16\nFlash Boot v 12 "_ba
                               << u"N/A QBSS01AA known: 16 8 32 M-Bytes"_s;
    // Each amount has to be found behind its label, not by its line.
    QTest::newRow("on one line") << u"21"_s << u"25"_s
                                 << "CPU QBSS01AA Program Store 32 MB Primary Flash 8 MB DRAM 16 MB"_ba
                                 << u"N/A QBSS01AA known: 16 8 32 M-Bytes"_s;
    // The letter behind the number only selects the unit and nothing is converted: 4M gives 4
    // M-words and 512K gives 512 K-words. Generic 14 is named by its release, Vela 2 at 18 and
    // Vela 2E at 19.
    QTest::newRow("memory type in M") << u"14"_s << u"18"_s << "MTYP 4M"_ba
                                      << u"Vela 2 CPU QBCA14AA known: 4 0 0 M-words"_s;
    QTest::newRow("in K") << u"14"_s << u"19"_s << "MTYP 512K"_ba << u"Vela 2E CPU QBCA14AA known: 512 0 0 K-words"_s;
    // MTYP without a value still gives a unit, K-words, with amount 0. Without MTYP, as in the
    // next row, the unit stays empty too; both still count as known.
    QTest::newRow("without value") << u"14"_s << u"19"_s << "MTYP"_ba << u"Vela 2E CPU QBCA14AA known: 0 0 0 K-words"_s;
    QTest::newRow("not printed") << u"14"_s << u"19"_s << "ADAN"_ba << u"Vela 2E CPU QBCA14AA known: 0 0 0 "_s;
}

void TestProcessor::smallMemory()
{
    QFETCH(QString, generic);
    QFETCH(QString, release);
    QFETCH(QByteArray, print);
    // The same text goes into both sections, so a row need not say which one its generic is read
    // from.
    const MarkedLog log({{"CFN", print}, {"CINV", print}});
    LoadedSite site;
    site.glbSysGeneric = generic;
    site.glbReleaseMajor = release;
    ReadSmallSystemMemory(log.path(), m_data.paths, m_codes, site);
    QTEST(memoryText(site.glbCpuConfig), "memory");
    // None of these prints is worth a warning, not even the ones without a value.
    QCOMPARE(site.glbErrors, QStringList());
}

void TestProcessor::unexpectedInventory()
{
    // Three faults in one inventory: no code behind CPU, an amount that is not an expected one,
    // and a label without its amount.
    const MarkedLog log({{"CINV", "CPU\nProgram Store 33\nPrimary Flash"}});
    LoadedSite site;
    site.glbSysGeneric = u"21"_s;
    ReadSmallSystemMemory(log.path(), m_data.paths, m_codes, site);
    // All three are reported in one run, in this order, and the reading goes on after each. The
    // absent amount is reported as 0.
    QCOMPARE(site.glbErrors,
        (QStringList{u"WARNING: Unexpected Engineering Code (PEC) code detected for Vela2C : "_s,
            u"WARNING: Unexpected Program Store value detected : 33"_s,
            u"WARNING: Unexpected Primary Flash value detected : 0"_s}));
    // Without a printed code, one is made from the generic: 21 gives QBCA21AA, as 14 gives
    // QBCA14AA in the table above.
    QCOMPARE(site.glbCpuConfig.sCpuCode, u"QBCA21AA"_s);

    // Warnings are added to the list, so the three from the first call have to go before the
    // second.
    site.glbErrors.clear();
    // When the inventory is known to be incomplete, a single general warning replaces the detailed
    // ones.
    site.glbCinvIncomplete = true;
    ReadSmallSystemMemory(log.path(), m_data.paths, m_codes, site);
    QCOMPARE(site.glbErrors, QStringList{u"WARNING: Memory Configuration is not available"_s});
}

void TestProcessor::largeMemory_data()
{
    QTest::addColumn<QString>("generic");
    QTest::addColumn<QByteArray>("print");
    QTest::addColumn<QString>("memory");
    QTest::addColumn<QList<int>>("values");
    const QList<int> none;
    // The generic decides how many numbers MCFN must have: one for 27, six for 25 and ten for 41.
    QTest::newRow("one value") << u"27"_s << "MCFN 064"_ba << u"TOLKI QBCA27AA known: 64 0 0 M-Bytes"_s << none;
    // Six values are added up, 16 + 16 = 32, and also kept one by one, zeros included.
    QTest::newRow("six values") << u"25"_s << "MCFN 016 016 000 000 000 000"_ba
                                << u"68030 QBCA25AA known: 32 0 0 M-Bytes"_s << QList<int>{16, 16, 0, 0, 0, 0};
    // Only the first eight of ten values are kept, and they are not added up. The last two give
    // the memory: the flash is 16, and DRAM is 64, which is 80 less 16.
    QTest::newRow("ten values") << u"41"_s << "MCFN\n1 2 3 4 5 6 7 8 16 80"_ba
                                << u"68060E QBCA41AA known: 64 16 0 M-Bytes"_s << QList<int>{1, 2, 3, 4, 5, 6, 7, 8};
    // Generic 12 takes its memory from MTYP. Without that line the memory is unknown, where a
    // small system would still count as known.
    QTest::newRow("memory type") << u"12"_s << "MTYP 4M"_ba << u"N/A QBCA12AA known: 4 0 0 M-words"_s << none;
    QTest::newRow("no memory type") << u"12"_s << ""_ba << u"N/A QBCA12AA unknown: 0 0 0 "_s << none;
    // No MCFN at all leaves the memory at 0 but known. One with too few values, as in the next
    // row, makes it unknown.
    QTest::newRow("no configuration") << u"25"_s << ""_ba << u"68030 QBCA25AA known: 0 0 0 M-Bytes"_s << none;
    QTest::newRow("five values") << u"25"_s << "MCFN 016 016 000 000 000"_ba
                                 << u"68030 QBCA25AA unknown: 0 0 0 M-Bytes"_s << none;
    // The last entry ends in the letter O and not in a zero. The count of ten is right, but one
    // entry that is no number spoils the whole line.
    QTest::newRow("no number") << u"41"_s << "MCFN\n1 2 3 4 5 6 7 8 16 8O"_ba
                               << u"68060E QBCA41AA unknown: 0 0 0 M-Bytes"_s << none;
    QTest::newRow("cut value") << u"27"_s << "MCFN"_ba << u"TOLKI QBCA27AA unknown: 0 0 0 M-Bytes"_s << none;
}

void TestProcessor::largeMemory()
{
    QFETCH(QString, generic);
    QFETCH(QByteArray, print);
    // The MCFN 1 behind OVLY must not be read. If it were, the row without a configuration would
    // find a value and no longer count as known.
    const MarkedLog log({{"CFN", print}, {"CEQU", print + "\nOVLY YES\nMCFN 1"}});
    LoadedSite site;
    site.glbSysGeneric = generic;
    ReadLargeSystemMemory(log.path(), m_data.paths, site);
    QTEST(memoryText(site.glbCpuConfig), "memory");
    QTEST(site.glbCpuConfig.aMemoryValues, "values");

    // The site is used again, now filled from the row, to show that an unknown generic fails
    // whatever was read before.
    site.glbSysGeneric = u"99"_s;
    QCOMPARE(failureOf([&] { ReadLargeSystemMemory(log.path(), m_data.paths, site); }),
        u"237 GENERIC has no row with VERSION = 99"_s);
}

void TestProcessor::daughterBoard_data()
{
    QTest::addColumn<QString>("release");
    QTest::addColumn<int>("programStore");
    QTest::addColumn<int>("primaryFlash");
    QTest::addColumn<bool>("known");
    // Release 23 accepts 48 with 16 but not 24 with 16. Release 25 takes the second pair as well,
    // so the amounts are restricted only for the earlier release.
    QTest::newRow("known memory") << u"23"_s << 48 << 16 << true;
    QTest::newRow("unknown memory") << u"23"_s << 24 << 16 << false;
    QTest::newRow("later release") << u"25"_s << 24 << 16 << true;
}

void TestProcessor::daughterBoard()
{
    QFETCH(QString, release);
    QFETCH(int, programStore);
    QFETCH(int, primaryFlash);
    QFETCH(bool, known);
    LoadedSite site;
    site.glbSysSize = Small;
    site.glbReleaseMajor = release;
    site.glbCpuConfig.iProgramStore = programStore;
    site.glbCpuConfig.iPrimaryFlash = primaryFlash;
    // Known here means that no failure came; which board was chosen is not compared.
    QCOMPARE(failureOf([&] { ResolveDaughterBoard(site); }).isEmpty(), known);

    // An incomplete inventory turns the failure into a warning. The call stands outside failureOf
    // on purpose, as it must get through. The count covers both calls, so the failure before it
    // must not have left a warning of its own.
    site.glbCinvIncomplete = true;
    ResolveDaughterBoard(site);
    QCOMPARE(site.glbErrors.size(), known ? 0 : 1);
}

void TestProcessor::systemType_data()
{
    QTest::addColumn<QString>("generic");
    QTest::addColumn<QString>("release");
    QTest::addColumn<bool>("isVela8C");
    QTest::addColumn<bool>("server");
    QTest::addColumn<QString>("type");
    // The placeholder is left open for the generic, and model and server are fixed in the text. It
    // fits only rows that run with model Z1 and no server.
    const QString none = u"301 SYSTEM_DEF has no name for VERSION=%1 AND MODEL=1 AND SIGN_SERVER=0\r"
                         "The current system type may not be supported by Zarvello\r"
                         "or LOG file was created with an old version of Zarvello."_s;
    QTest::newRow("plain") << u"21"_s << u"25"_s << false << false << u"Z1 - 2C"_s;
    QTest::newRow("C variant") << u"27"_s << u"25"_s << true << false << u"Z1 - 8C"_s;
    // A server found on the system outweighs the C variant: the flag is set, yet the name is the
    // plain Z1 - 8.
    QTest::newRow("C variant with a server") << u"27"_s << u"25"_s << true << true << u"Z1 - 8"_s;
    QTest::newRow("Vela 2") << u"14"_s << u"18"_s << false << false << u"Vela 2"_s;
    QTest::newRow("Vela 2E") << u"14"_s << u"19"_s << false << false << u"Vela 2E"_s;
    // An empty name without a failure is a valid result here, so callers cannot take an empty type
    // for an error.
    QTest::newRow("settled later") << u"11"_s << u"25"_s << false << false << u""_s;
    // The generic is known from the rows above, but not for this release. It ends in the same
    // failure as a generic that does not exist.
    QTest::newRow("unsupported release") << u"14"_s << u"27"_s << false << false << none.arg(14);
    QTest::newRow("unknown generic") << u"99"_s << u"25"_s << false << false << none.arg(99);
}

void TestProcessor::systemType()
{
    QFETCH(QString, generic);
    QFETCH(QString, release);
    QFETCH(bool, isVela8C);
    QFETCH(bool, server);
    LoadedSite site;
    site.glbSysModel = Z1;
    site.glbSysGeneric = generic;
    site.glbReleaseMajor = release;
    site.glbIsVela8C = isVela8C;
    site.glbIpServersPresent.serverFound = server;
    site.glbGatewaySystem = 0;
    // A failure text would never equal a type name, so showing it in place of the type lets one
    // column serve both outcomes.
    const QString failure = failureOf([&] { ReadSystemTypeDisplay(m_data.paths, site); });
    QTEST(failure.isEmpty() ? site.glbSysType : failure, "type");
}

void TestProcessor::chosenType_data()
{
    QTest::addColumn<QString>("generic");
    QTest::addColumn<QString>("release");
    QTest::addColumn<QString>("choice");
    QTest::addColumn<QString>("type");
    QTest::newRow("first") << u"12"_s << u"25"_s << u"Z1 - 7"_s << u"Z1 - 7"_s;
    // One choice stands for two types, and the release tells which: 17 gives LV and 18 gives LVE.
    QTest::newRow("older one of two") << u"10"_s << u"17"_s << u"RX-4 LV/LVE"_s << u"RX-4 LV"_s;
    QTest::newRow("newer one") << u"10"_s << u"18"_s << u"RX-4 LV/LVE"_s << u"RX-4 LVE"_s;
    // An empty choice stands for a cancelled question. That must end in a failure, and generics 12
    // and 13 word it differently.
    QTest::newRow("none for 12") << u"12"_s << u"25"_s << u""_s
                                 << u"301 The current system type must be selected before the file can be saved"_s;
    QTest::newRow("none for 13") << u"13"_s << u"25"_s << u""_s
                                 << u"301 Zarvello can not save this file unless \ra System Type is selected"_s;
}

void TestProcessor::chosenType()
{
    QFETCH(QString, generic);
    QFETCH(QString, release);
    QFETCH(QString, choice);
    Answers answers;
    // The empty choice has to be prepared as Cancel, since an empty text would be passed on as an
    // answer.
    if (choice.isEmpty())
        answers.expect(u"specify if the system is a"_s, Answer::Cancel);
    else
        answers.expect(u"specify if the system is a"_s, choice);
    LoadedSite site;
    site.glbSysGeneric = generic;
    site.glbReleaseMajor = release;
    const QString failure = failureOf([&] { ReadSystemTypeDisplay(m_data.paths, site); });
    QTEST(failure.isEmpty() ? site.glbSysType : failure, "type");
}

void TestProcessor::gatewayModules_data()
{
    QTest::addColumn<QByteArray>("package");
    QTest::addColumn<bool>("printMissing");
    QTest::addColumn<Answer>("answer");
    QTest::addColumn<bool>("modules");
    QTest::addColumn<int>("model");
    const Answer none = {};
    // Without package 390 nothing is asked, although the ports were not printed.
    QTest::newRow("none") << "OPTF 1"_ba << true << none << false << int(Z1);
    // BMG settles the matter by its name, so no question is needed and the model stays.
    QTest::newRow("known") << "BMG 390"_ba << false << none << true << int(Z1);
    // Under the name SBO, modules are present whatever the answer. The answer decides only the
    // model: yes changes Z1 to QN, no leaves it.
    QTest::newRow("media gateways") << "SBO 390"_ba << true << Answer::Yes << true << int(QN);
    QTest::newRow("cabinets") << "SBO 390"_ba << true << Answer::No << true << int(Z1);
}

void TestProcessor::gatewayModules()
{
    QFETCH(QByteArray, package);
    QFETCH(bool, printMissing);
    QFETCH(Answer, answer);
    Answers answers;
    if (answer != Answer())
        answers.expect(u"Does the system have Media Gateway module(s)"_s, answer);
    const MarkedLog log({{"PKG", "TYPE PKG\n" + package}});
    LoadedSite site;
    site.glbSysModel = Z1;
    site.glbMispPortsMissing = printMissing;
    AskGatewayModuleType(log.path(), site);
    QTEST(site.glbGatewayModules, "modules");
    QTEST(site.glbSysModel, "model");
}

void TestProcessor::gatewaySystem_data()
{
    QTest::addColumn<int>("size");
    QTest::addColumn<QString>("suffix");
    QTest::addColumn<int>("licence");
    QTest::addColumn<QString>("total");
    QTest::addColumn<int>("result");
    // Three internet telephones still make a gateway system and four do not, so the limit lies
    // between these two rows.
    QTest::newRow("three internet telephones")
        << int(Small) << u"21"_s << int(Licence::InternetTelephones) << u"3"_s << 1;
    QTest::newRow("four") << int(Small) << u"21"_s << int(Licence::InternetTelephones) << u"4"_s << 0;
    // A single digital telephone is enough to rule a gateway system out.
    QTest::newRow("telephones of its own") << int(Small) << u"21"_s << int(Licence::DigitalTelephones) << u"1"_s << 0;
    // Licences that are not for telephones do not count, even a thousand of them.
    QTest::newRow("other licences") << int(Small) << u"21"_s << int(Licence::Tns) << u"1000"_s << 1;
    // Only a small system with the right suffix is considered. This row changes the suffix and the
    // next one the size, and both give 0.
    QTest::newRow("another product") << int(Small) << u"11"_s << int(Licence::Tns) << u"N/A"_s << 0;
    QTest::newRow("large") << int(Large) << u"21"_s << int(Licence::Tns) << u"N/A"_s << 0;
}

void TestProcessor::gatewaySystem()
{
    QFETCH(int, size);
    QFETCH(QString, suffix);
    QFETCH(int, licence);
    QFETCH(QString, total);
    QFETCH(int, result);
    LoadedSite site;
    site.glbSysSize = size;
    site.glbSysModel = Z1;
    site.glbGenericSuffix = suffix;
    site.glbISMs = makeLicences(m_codes);
    // Only this entry is changed. The others stay as makeLicences leaves them, so the result
    // depends on one licence.
    site.glbISMs[licence]->sTotal = total;
    DetectGatewaySystemFromIsm(site);
    QCOMPARE(site.glbGatewaySystem, result);
    // Result and model change together: a detected gateway system becomes QN, and otherwise Z1
    // must be left alone.
    QCOMPARE(site.glbSysModel, result ? QN : Z1);
}

void TestProcessor::smallCpu_data()
{
    QTest::addColumn<QString>("code");
    QTest::addColumn<int>("model");
    QTest::addColumn<bool>("modules");
    QTest::addColumn<QString>("result");
    // The code tells the housing: QBMS gives MSC and a chassis, QBSS gives SSC and a cabinet.
    // Without gateway modules the housing is added to the type and the kind stays 0.
    QTest::newRow("chassis") << u"QBMS01AA"_s << int(Z1) << false << u"MSC Z1 - 2C Chassis 0"_s;
    QTest::newRow("cabinet") << u"QBSS01AA"_s << int(Z1) << false << u"SSC Z1 - 2C Cabinet 0"_s;
    // With gateway modules the type keeps its name and the kind tells the housing instead, 2 for
    // the chassis and 1 for the cabinet.
    QTest::newRow("chassis with gateways") << u"QBMS01AA"_s << int(Z1) << true << u"MSC Z1 - 2C 2"_s;
    QTest::newRow("cabinet with gateways") << u"QBSS01AA"_s << int(Z1) << true << u"SSC Z1 - 2C 1"_s;
    // For QN the kind is 3, although the same code gives 1 with Z1.
    QTest::newRow("later family") << u"QBSS01AA"_s << int(QN) << true << u"SSC Z1 - 2C 3"_s;
    // This is the code that ReadSmallSystemMemory puts in when the inventory prints none. It tells
    // no housing, so it has to fail here.
    QTest::newRow("unknown") << u"QBCA21AA"_s << int(Z1) << false << u"241 CPU Code detected is not recognized"_s;
}

void TestProcessor::smallCpu()
{
    QFETCH(QString, code);
    QFETCH(int, model);
    QFETCH(bool, modules);
    // The section holds no card, so nothing but the processor code can tell the housing.
    const MarkedLog log({{"IDC2", "LD 32"}});
    LoadedSite site;
    site.glbSysModel = model;
    site.glbSysType = u"Z1 - 2C"_s;
    site.glbGatewayModules = modules;
    site.glbCpuConfig.sCpu = u"N/A"_s;
    site.glbCpuConfig.sCpuCode = code;
    // Makes 51 empty slots, index 0 to 50, so that slots can be reached by their number.
    site.glbCabinetSlots.resize(51);
    const QString failure = failureOf([&] { ResolveSmallCpuType(log.path(), m_codes, {}, site); });
    const QString found = u"%1 %2 %3"_s.arg(site.glbCpuConfig.sCpu, site.glbSysType).arg(site.glbSmallSystemKind);
    QTEST(failure.isEmpty() ? found : failure, "result");
}

/// The 48-port card tells the chassis, and nothing the processor.
void TestProcessor::chassisWithoutInventory()
{
    // The card is printed under IDC 4, which has to agree with the slot set up below. The AA
    // completes the code, as the part codes hold it without that ending.
    const MarkedLog log({{"IDC2", "IDC 4\n=> " + m_codes.DigitalLineCard48Code().toLatin1() + "AA"}});
    LoadedSite site;
    site.glbSysModel = Z1;
    site.glbSysType = u"Z1 - 2C"_s;
    // No processor code is set either. With a complete inventory that would be an unrecognized
    // code; here the cards are looked at instead.
    site.glbCinvIncomplete = true;
    site.glbCpuConfig.sCpu = u"N/A"_s;
    site.glbCabinetSlots.resize(51);
    site.glbCabinetSlots[4].sSlotKind = u"IPE"_s;
    ResolveSmallCpuType(log.path(), m_codes, {}, site);
    QCOMPARE(site.glbSysType, u"Z1 - 2C Chassis"_s);
    QCOMPARE(site.glbCpuConfig.sCpu, u"N/A"_s);
}

QTEST_GUILESS_MAIN(TestProcessor)
#include "testprocessor.moc"
