/*
 * Checks how a captured LOG file is cleaned: line ends and stray bytes are put right, messages of
 * the switch, page headers and typed names go, and one extraction is picked out of several. Data
 * rows give a capture and what must come of it. The tests share one fixture file, which is
 * rewritten before use, cleaned in place and read back. Its folder also serves as the work folder,
 * so files left over there show up. A cleaning that fails or is stopped must leave the capture as
 * it was.
 */
#include "app/logprep/cleanlogfile.h"
#include "platform/error/error.h"
#include "platform/files/files.h"
#include "tests/support/failureof.h"
#include "tests/support/fixturefile.h"

#include <QDir>
#include <QFileInfo>
#include <QTest>

using namespace Qt::StringLiterals;

namespace {

const QByteArray endLine = "~~~~~~~~~~~~~~~~~~~ Last line of the extraction ~~~~~~~~~~~~~~~~~~~\r\n";

/// A run of the data extraction; the rest stands behind its header.
QByteArray extraction(const QByteArray &hour, const QByteArray &rest, const QByteArray &version = "8.0.12.12")
{
    return "~~~~~~~~~Zarvello v" + version + "~~~~~~~~~Mon 15 Mar 2004 at  " + hour
        + ":00:00~~~~~Ref: 15032004000000\r\n>LD 32\r\n" + rest;
}

const QByteArray lastPrint = ">LD 83\r\nREQ: LST\r\n";
const QByteArray lastCommand = "REQ: END\r\n";
const QByteArray endStamps = "~~~~~~~~~Zarvello v8.0.12.12~~~~~~~~~Mon 15 Mar 2004 at  12:00:00\r\n"
                             "~~~~~~~~~Zarvello v8.0.12.12~~~~~~~~~Total extraction duration : 00:48:39\r\n";
// The order makes an extraction whole: last print, its closing command, then the end stamps. With
// the stamps ahead of the command, as in endedByHand below, the run counts as cancelled.
const QByteArray toTheEnd = lastPrint + lastCommand + endStamps;
// What someone typed outside an extraction. Its REQ: END stands behind LD 22, not LD 83, and must
// not pass for the end of an extraction.
const QByteArray byHand = ">LD 32\r\n.IDC 011\r\n.****\r\n>LD 22\r\nREQ: END\r\n";

/// The two halves of a telephone behind its name.
const QByteArray telephone[] = {"22 FEB 2003 0    004 ", "0 01 00  2000 MAIN KEY 00\r\n"};

}

class TestCleaning : public QObject {
    Q_OBJECT

private:
    /// What lies in the work folder besides the capture.
    QStringList leftFiles() const
    {
        QStringList files = QDir(m_folder).entryList(QDir::Files);
        files.removeOne(QFileInfo(m_file.path()).fileName());
        return files;
    }

    const FixtureFile m_file{{}};
    // Declared behind m_file, since members are initialised in order and this one needs its path.
    const QString m_folder = QFileInfo(m_file.path()).path();

private Q_SLOTS:
    // Makes the folder of the capture the work folder, too, without which leftFiles() would look
    // in the wrong place.
    void initTestCase() { setFolders({}, m_folder); }
    void cleaned_data();
    void cleaned();
    void longCapture();
    void extractions_data();
    void extractions();
    void refused_data();
    void refused();
    void stopped();
    void pageHeaders();
    void patchInformation();
};

void TestCleaning::cleaned_data()
{
    QTest::addColumn<QByteArray>("capture");
    QTest::addColumn<QByteArray>("lines"); // without the end line

    // LF, CR and CRLF each end a line, empty lines vanish and the last line gets the end it lacks.
    QTest::newRow("line ends") << QByteArray("ABC\nDEF\rGHI\r\n\r\r\nJKL")
                               << QByteArray("ABC\r\nDEF\r\nGHI\r\nJKL\r\n");
    // The 8D 8A pair is CR LF with the top bit set. The _ba literals keep their length, so the
    // zero byte in the third does not end it. Whatever the line end, TN 0 and 04 0 grow together
    // to TN 004 0.
    for (const QByteArray &end : {"\r\n"_ba, "\r\r\n"_ba, "\r\0\n"_ba, "\x8D\x8A"_ba, "\n\r"_ba, "\n"_ba, "\r"_ba})
        QTest::addRow("message and blank line, %s", end.toHex().data())
            << QByteArray("TN 0\r\nTIM120\r\n04 0\r\n\r\nTIM120\r\nTN 8\r\n").replace("\r\n", end)
            << QByteArray("TN 004 0\r\nTN 8\r\n");
    // The top bit is dropped: 89 becomes a tab and then three blanks, C1 becomes A, 80 becomes a
    // zero byte and goes. 1B goes as well, 08 and 7F stay. The literals are split so that c and d
    // are not read as hex digits.
    QTest::newRow("single bytes") << QByteArray("a\tb\x89"
                                                "c\xC1\x80\x1B\x08"
                                                "d\x7F\r\n")
                                  << QByteArray("a   b   cA\x08"
                                                "d\x7F\r\n");
    // C3 89 is decoded to the single character C9 before the top bit goes, which leaves 49, the
    // letter I. Treated as two bytes it would become C and a tab, and the columns would shift.
    QTest::newRow("saved as UTF-8") << QByteArray("\xEF\xBB\xBF"
                                                  "01 004 \xC3\x89TAGE 1 NO\r\n")
                                    << QByteArray("01 004 ITAGE 1 NO\r\n");
    // The cut has lost the blank between TN and 008. The row with 13 is uncut and shows the form
    // that the other two must get back.
    QTest::newRow("without the blanks at line ends")
        << QByteArray("TYPE 2000 TN\r\nTIM120 10 45\r\n008 0 07 11 UNEQ\r\nTYPE 2000 TN\r\nTIM120 10 45\r\n008 0 07 12 "
                      "UNEQ\r\nTYPE 2000 TN 008 0 07 13 UNEQ\r\n")
        << QByteArray(
               "TYPE 2000 TN 008 0 07 11 UNEQ\r\nTYPE 2000 TN 008 0 07 12 UNEQ\r\nTYPE 2000 TN 008 0 07 13 UNEQ\r\n");
    // The neighbours have six blanks before the number. Three stand in front of 41, so three must
    // be put back behind BST.
    QTest::newRow("without them, cut within a gap")
        << QByteArray("AST      32  LEFT 20\r\nBST\r\nDTC001\r\n   41  LEFT 11\r\nCST      52  LEFT 21\r\n")
        << QByteArray("AST      32  LEFT 20\r\nBST      41  LEFT 11\r\nCST      52  LEFT 21\r\n");
    QTest::newRow("with a blank line behind each")
        << QByteArray("TN 0\r\nTIM120\r\n04 0\r\n\r\nTIM120\r\nTN 8\r\n").replace("\r\n", "\r\n\r\n")
        << QByteArray("TN 004 0\r\nTN 8\r\n");
    // Two or three digits make a page header here; PAGE with one, four or no digits is ordinary
    // text.
    QTest::newRow("page headers, blank lines, idle display")
        << QByteArray("a\r\n\r\nPAGE 001\r\n  \r\n PAGE  12 \r\nPAGE 1\r\nPAGE 0001\r\nPAGE\r\nIDLE_SET_DISPLAY x\r\n")
        << QByteArray("a\r\nPAGE 1\r\nPAGE 0001\r\nPAGE\r\n");

    QTest::newRow("maintenance message inside a line")
        << QByteArray("TN 004 \r\nTIM120 10 45\r\n0 07 11\r\nTIM050 x\r\n")
        << QByteArray("TN 004 0 07 11\r\nTIM050 x\r\n");
    QTest::newRow("several of them") << QByteArray(
        "TN 004 \r\nTIM120 15 MAR 2004 10:18\r\n\r\nDTC104\r\n0 07 \r\nIOD300 x\r\nBUG4004 : 0A1B2C3D #\r\n11\r\n")
                                     << QByteArray("TN 004 0 07 11\r\n");
    QTest::newRow("messages between lines and inside a row")
        << QByteArray(".IDC 25\r\nTIM000 10:00 15/3/2004 CPU 0\r\n=> XDLC\r\n.IDC 26\r\nNPR0011\r\nAUD000\r\n"
                      "TYPE 500 TN 004 0\r\nERR4001 004 0\r\n 03 08 UNEQ\r\nTYPE 500 TN 004 0 03 09 UNEQ\r\n")
        << QByteArray(".IDC 25\r\n=> XDLC\r\n.IDC 26\r\nNPR0011\r\n"
                      "TYPE 500 TN 004 0 03 08 UNEQ\r\nTYPE 500 TN 004 0 03 09 UNEQ\r\n");
    // The form of a word does not settle it: ABC123 and NPR327 are answers and stay, XMI0002 is a
    // message and goes.
    QTest::newRow("answers that look like messages")
        << QByteArray(".IDC 25\r\nABC123\r\n.IDC 26\r\nXMI0002 008 0 UP\r\n=> XDLC\r\nXPEC\r\nNPR327\r\n")
        << QByteArray(".IDC 25\r\nABC123\r\n.IDC 26\r\n=> XDLC\r\nXPEC\r\nNPR327\r\n");
    for (const QByteArray answer : {"MSDL022 4\r\n", "OVL429 OVERLAY CONFLICT\r\nREQ DENIED\r\n"})
        QTest::addRow("answer between blank lines: %s", answer.left(7).data())
            << ">LD 48\r\n\r\n" + answer + "\r\n>LD 48\r\n"
            << ">LD 48\r\n" + answer + ">LD 48\r\n";
    // Each line already has the form of a full row, so taking the message out must not join its
    // neighbours.
    QTest::newRow("between rows that no message has cut")
        << QByteArray("TN 004 0 01\r\nTIM120 10 45\r\nTN 004 0 02\r\nTIM120 10 45\r\nTN 004 0 03\r\n")
        << QByteArray("TN 004 0 01\r\nTN 004 0 02\r\nTN 004 0 03\r\n");
    QTest::newRow("between lines that are like no others")
        << QByteArray("TYPE: PKG\r\nTIM120 10 45\r\nBASIC   0\r\nCARD1 DCH 11\r\nTIM120 10 45\r\nCARD2\r\n"
                      ".IDC 30\r\nTIM120 10 45\r\n=>\r\n=> \r\nTIM000 10:00\r\n=> STAT SS\r\n")
        << QByteArray("TYPE: PKG\r\nBASIC   0\r\nCARD1 DCH 11\r\nCARD2\r\n.IDC 30\r\n=>\r\n=> \r\n=> STAT SS\r\n");
    QTest::newRow("between the lines of a switch's only tone receiver")
        << QByteArray("TN   004 0 15 00\r\nTYPE DTR\r\nTIM120 10 45\r\nCDEN 8D\r\nNACT\r\n")
        << QByteArray("TN   004 0 15 00\r\nTYPE DTR\r\nCDEN 8D\r\nNACT\r\n");
    QTest::newRow("between a switch's only console and the end of its print")
        << QByteArray("TYPE: ATT\r\nTN\r\nTN   004 0 01 13\r\nTIM120 10 45\r\nNACT\r\n")
        << QByteArray("TYPE: ATT\r\nTN\r\nTN   004 0 01 13\r\nNACT\r\n");
    // Both CONN lines are cut at the same place, so no whole one exists to compare with, yet CO
    // and NN 004 must become CONN 004.
    QTest::newRow("inside the only two lines of their kind")
        << QByteArray("TYPE RAN\r\nCO\r\nTIM120 10 45\r\nNN 004\r\nTYPE RAN\r\nCO\r\nTIM120 10 45\r\nNN 012\r\n")
        << QByteArray("TYPE RAN\r\nCONN 004\r\nTYPE RAN\r\nCONN 012\r\n");
    QTest::newRow("inside a command and a card that are like no others")
        << QByteArray(
               "TYPE: C\r\nTIM000 10:00\r\nINV\r\n019 => XFALC QBAL\r\nTIM000 10:00\r\n16AA 101077\r\n.IDC 020\r\n")
        << QByteArray("TYPE: CINV\r\n019 => XFALC QBAL16AA 101077\r\n.IDC 020\r\n");
    // The message starts right behind the prompt, and what was typed after it moves up: a point
    // and IDC 4 give .IDC 4.
    QTest::newRow("behind prompts") << QByteArray(".TIM000 10:00\r\nIDC 4\r\nTYPE: DTC001\r\nCINV\r\n")
                                    << QByteArray(".IDC 4\r\nTYPE: CINV\r\n");
    for (const QByteArray message :
        {"BUG4004 : 0A1B2C3D 0A1B2C3D\r\n", "\r\nTIM000 10:00\r\n\r\n", "\r\nPAGE 002\r\n\r\nBUG4004 + 0A1B2C3D\r\n"})
        QTest::addRow("while the switch waits: %s", message.trimmed().left(7).data()) << "TYPE: \r\n" + message
                + "4170\r\nREQ: \r\n" << QByteArray("TYPE: 4170\r\nREQ: \r\n");
    // A number may go on behind the message: 4 and 111 give VERSION 4111, 2 and 6 give RELEASE 26.
    QTest::newRow("inside lines that stand alone")
        << QByteArray("VERSION 4\r\nTIM000 10:00\r\n111\r\nRELEASE 2\r\nERR4001 004\r\n6\r\nISSUE 00 +\r\n")
        << QByteArray("VERSION 4111\r\nRELEASE 26\r\nISSUE 00 +\r\n");
    QTest::newRow("between lines that end in blanks")
        << QByteArray("RELEASE 25 \r\nTIM000 10:00\r\nISSUE 40 +\r\nSDI 0 PORT ENBL DES: \r\nTIM000 10:00\r\n"
                      "SDI 2 PORT ENBL DES: \r\n")
        << QByteArray("RELEASE 25 \r\nISSUE 40 +\r\nSDI 0 PORT ENBL DES:\r\nSDI 2 PORT ENBL DES:\r\n");
    QTest::newRow("where all lines end in blanks")
        << QByteArray("ACTIVE ELNK : 1 \r\nTIM000 10:00\r\nINACTIVE ELNK : 22 \r\nSerial Number: 1 \r\n")
        << QByteArray("ACTIVE ELNK : 1 \r\nINACTIVE ELNK : 22 \r\nSerial Number: 1 \r\n");
    QTest::newRow("behind a command without its number")
        << QByteArray(".IDC 4\r\nBUG40040 : 0A1B2C3D\r\n=> XDLC\r\n.IDC \r\nTIM000 10:00\r\nNPR0011\r\n.****\r\n")
        << QByteArray(".IDC 4\r\n=> XDLC\r\n.IDC \r\nNPR0011\r\n.*****\r\n");
    QTest::newRow("answers of controllers, with more behind them")
        << QByteArray(".IDC 004\r\nSANE\r\nNPR327 4\r\nXMI101 028\r\nX\r\n.IDC 8\r\nISR003 2 1\r\n\r\nPAGE 003\r\n"
                      "\r\n.IDC 12\r\n")
        << QByteArray(".IDC 004\r\nSANE\r\nNPR327 4\r\nXMI101 028\r\nX\r\n.IDC 8\r\nISR003 2 1\r\n.IDC 12\r\n");
    // BSD101 goes at the start but stays further down, where just another message and the end
    // follow.
    QTest::newRow("on the first and the last line")
        << QByteArray("BSD101\r\nREQ\r\nBSD101\r\nTIM120\r\n") << QByteArray("REQ\r\nBSD101\r\nTIM120\r\n");
    QTest::newRow("behind a page header")
        << QByteArray("TN 0\r\n\r\nPAGE 001\r\n\r\nTIM120\r\n04\r\n\r\nPAGE 002\r\n\r\n\r\nTIM120\r\nTN 008\r\n")
        << QByteArray("TN 004\r\nTN 008\r\n");
    // Even a header or a notice can be cut: PAGE 0 and 01 make PAGE 001, INS and ERTED004 make a
    // notice with 004 left over, which belongs to TN.
    QTest::newRow("inside page headers and notices") << QByteArray(
        "a\r\n\r\nPAGE 0\r\nTIM120\r\n01\r\n\r\nTN \r\nPAT 1 INS\r\nTIM120\r\nERTED004\r\n"
        "\r\nPAGE 01\r\nTIM120\r\n6\r\n\r\nb\r\n") << QByteArray("a\r\nTN 004\r\nb\r\n");

    QTest::newRow("beside stamps")
        << QByteArray("\r~~~~~Site Location: France\r\r\nTIM120\r\n>LD 117\r\nREQ: END\r\nTIM120\r\nBUG4004\r\n"
                      "\r~~~~~Total\r\r\nSANE\r\nTIM120\r\n~~~~~Site\r\n")
        << QByteArray("~~~~~Site Location: France\r\n>LD 117\r\nREQ: END\r\n~~~~~Total\r\nSANE\r\n~~~~~Site\r\n");

    QTest::newRow("behind a software error or a notice") << QByteArray(
        "TN 0\r\nBUG4004 : 0A1B2C3D #\r\nTIM120\r\nTN 4\r\nBUG4004 + 0A1B2C3D\r\nTIM120\r\nTN 8\r\n"
        "PAT0012 INSERTED\r\nTIM120\r\nTN 12\r\n") << QByteArray("TN 0\r\nTN 4\r\nTN 8\r\nTN 12\r\n");

    // One blank goes with the error text and the rest of the line stays. Two blanks stood before
    // 072, so one is left.
    QTest::newRow("software errors") << QByteArray(
        "BUG4004 + 0A1B2C3D 0A1B2C3D TN 004 0 00 05\r\nBUG4004 : 0A1B2C3D 0A1B2C3D #\r\nBUG4004\r\n"
        "BUG4004: 0A1B2C3D 00001100 0401 #\r\nBUG4004 + 0A1B2C 0A1B2C AST 32\r\nBUG4004 + 0A1B2C3D 0A1B2C3D\r\n"
        "BUGS x\r\nBUG4004 + 0A1B2C3D  072  CONNECTID: 0x1f\r\n")
                                     << QByteArray("TN 004 0 00 05\r\nAST 32\r\nBUGS x\r\n 072  CONNECTID: 0x1f\r\n");
    // Line ends around a notice go when it cut a line: LOOP 0, 04 and N come from three lines.
    // Inside CARD PAT 4 INSERTED 5 the blanks on both sides stay.
    QTest::newRow("patch notices") << QByteArray("PAT 1 INSERTED\r\nLOOP 0\r\nPAT 2 INSERTED04\r\nPAT 3 REMOVED N\r\n"
                                                 "CARD PAT 4 INSERTED 5\r\nPATIO 6 PAT0005 INSERTED\r\nPATIO 7\r\n")
                                   << QByteArray("LOOP 004 N\r\nCARD  5\r\nPATIO 6 \r\nPATIO 7\r\n");
    // Each group of three becomes four: 4 gives 5, 6 gives 8, and 2 stays.
    QTest::newRow("asterisks") << QByteArray("***LOGEXTRACT##ISS***\r\n**\r\n****\r\n******\r\n")
                               << QByteArray("****LOGEXTRACT##ISS****\r\n**\r\n*****\r\n********\r\n");
    // The unit goes on after its description, so the next line that counts is joined to it, even
    // across a page header.
    QTest::newRow("described units") << QByteArray("TYPE 2000 DES NONE\r\n\r\nPAGE 018\r\nTN 004 0 11 06 UNEQ\r\n")
                                     << QByteArray("TYPE 2000 TN 004 0 11 06 UNEQ\r\n");

    // What customers have typed may be any word of the switch.
    for (const QByteArray name : {"TIM101", "BUG123", "PAT 1", "NACT", "DES", "PAGE 1", "TIM10112"})
        QTest::addRow("telephone %s", name.data()) << name.leftJustified(8) + telephone[0] + "\r\nTIM120 10 45\r\n"
                + telephone[1] << "NO DES  " + telephone[0] + telephone[1];
    QTest::newRow("dates in digits, and none")
        << QByteArray("NO DES  09 01 2001 0    004 0 01 00\r\nSETS 00 CNT 0750 0261 0012\r\n")
        << QByteArray("NO DES  09 01 2001 0    004 0 01 00\r\nSETS 00 CNT 0750 0261 0012\r\n");
    // The name column is replaced over its eight characters, so the date behind it does not move:
    // EXT201 and lab1 both become NO DES.
    QTest::newRow("dates in other forms, names in small letters")
        << QByteArray("EXT201   9 Jan 2001 10   004 0 01 00  2000 MAIN KEY 00\r\nTIM120 10:22\r\n"
                      "lab1     9 Jan 2001 10   004 0 01 01  2000 MAIN KEY 00\r\n")
        << QByteArray("NO DES   9 Jan 2001 10   004 0 01 00  2000 MAIN KEY 00\r\n"
                      "NO DES   9 Jan 2001 10   004 0 01 01  2000 MAIN KEY 00\r\n");
    QTest::newRow("packages") << QByteArray(
        "PK004   4\r\nDES     5\r\nABC123  6\r\nTIM000 10:00\r\nPK007   7\r\nREQ:\r\n")
                              << QByteArray("PK004   4\r\nDES     5\r\nABC123  6\r\nPK007   7\r\nREQ:\r\n");
    QTest::newRow("units and ports")
        << QByteArray("  DES  WEEKEND\r\nDES  LD 22\r\nTYPE 2000 DES TN 1\r\nTN 004 0 11 06 UNEQ\r\n"
                      "SDI 0 PORT ENBL DES: VENDOR *NO.1*\r\n")
        << QByteArray("  DES \r\nDES \r\nTYPE 2000 TN 004 0 11 06 UNEQ\r\nSDI 0 PORT ENBL DES:\r\n");
    QTest::newRow("call server") << QByteArray("ACTIVE ELNK   : \"VERSION\" \"10.10.1.1\"\r\n")
                                 << QByteArray("ACTIVE ELNK   : \"-------\" \"10.10.1.1\"\r\n");
    QTest::newRow("modules and servers stay")
        << QByteArray("01 004 004 004 004 ***DES: NO\r\n276   DES   10.10.2.5  YES\r\n")
        << QByteArray("01 004 004 004 004 ***DES: NO\r\n276   DES   10.10.2.5  YES\r\n");

    // 7.2 is just high enough, and 10.1 shows that versions are not compared as text. The second
    // line has no tildes, so its v1.0 does not count.
    for (const QByteArray version : {"7.2", "7.9", "8.0.12.12", "10.1"}) {
        const QByteArray stamp = "~~~~~~~~~Zarvello v" + version + "~~~\r\nZarvello v1.0\r\n";
        QTest::addRow("version %s", version.data()) << stamp << stamp;
    }
}

void TestCleaning::cleaned()
{
    QFETCH(QByteArray, capture);
    QFETCH(QByteArray, lines);
    m_file.write(capture);
    LoadProgress progress;
    CleanLogFile(m_file.path(), progress);
    QCOMPARE(m_file.content(), lines + endLine);
    QCOMPARE(leftFiles(), QStringList());
}

/// Lines and line ends that lie across the blocks in which the capture is read.
void TestCleaning::longCapture()
{
    QByteArray capture;
    // The numbers grow from one digit to several, so line lengths vary and block borders can fall
    // inside a line as well as inside a line end.
    for (int number = 0; capture.size() < 1'000'000; ++number)
        capture += "LINE " + QByteArray::number(number) + "\r\n";
    m_file.write(capture);
    LoadProgress progress;
    CleanLogFile(m_file.path(), progress);
    QVERIFY(m_file.content() == capture + endLine);
}

void TestCleaning::extractions_data()
{
    QTest::addColumn<QByteArray>("before");
    QTest::addColumn<QByteArray>("read"); // what stays
    QTest::addColumn<QByteArray>("behind");
    // What CleanLogFile() returns: the start of the chosen extraction if there was a choice to
    // make, otherwise empty.
    QTest::addColumn<QString>("time");
    const QByteArray whole = extraction("10", toTheEnd);
    const QByteArray cancelled = extraction("11", endStamps) + ">****\r\n";
    const QByteArray endedByHand = extraction("12", lastPrint + endStamps + lastCommand);
    const QString ten = u"Mon 15 Mar 2004 at 10:00:00"_s;
    const QByteArray none;

    QTest::newRow("alone") << none << whole << none << QString();
    QTest::newRow("between what was typed") << byHand << whole << ">LOGO\r\n" + byHand << QString();
    QTest::newRow("cancelled before and behind") << cancelled + byHand << whole << byHand + cancelled << ten;
    QTest::newRow("the last of two") << extraction("09", toTheEnd) << whole << none << ten;
    QTest::newRow("cancelled in the last print") << none << whole << endedByHand << ten;
    // The end stamps are missing, but the last command is there, and that is enough.
    QTest::newRow("cut off behind its last command")
        << cancelled << extraction("10", lastPrint + lastCommand) << none << ten;
    QTest::newRow("header behind a switch message") << cancelled + "TIM120 10 45\r\n" << whole << none << ten;
    // With no whole run, the later one that reached the last print is taken, and what was typed
    // behind it goes.
    QTest::newRow("both cancelled, the second in the last print")
        << cancelled << endedByHand << byHand << u"Mon 15 Mar 2004 at 12:00:00"_s;
    // If no run gets as far as the last print, nothing is thrown away, not even what was typed.
    QTest::newRow("none whole") << none << cancelled + byHand + cancelled << none << QString();
    // The old version in the dropped run does not matter; refused_data() has it in the last run,
    // where it does.
    QTest::newRow("an older program before") << extraction("09", toTheEnd, "7.1") << whole << none << ten;

    const QByteArray longPrint = QByteArray("CARD 00 => QBDL01AA\r\n").repeated(50'000); // more than a buffer holds
    QTest::newRow("long") << extraction("09", "x\r\n" + longPrint) << extraction("10", longPrint + toTheEnd) << byHand
                          << ten;
}

void TestCleaning::extractions()
{
    QFETCH(QByteArray, before);
    QFETCH(QByteArray, read);
    QFETCH(QByteArray, behind);
    m_file.write(before + read + behind);
    LoadProgress progress;
    QTEST(CleanLogFile(m_file.path(), progress), "time");
    // The chosen part keeps its text except that four asterisks become five, as the asterisks row
    // of cleaned_data() shows.
    QVERIFY(m_file.content() == read.replace("****", "*****") + endLine);
    QCOMPARE(leftFiles(), QStringList());
}

void TestCleaning::refused_data()
{
    QTest::addColumn<QByteArray>("capture");
    QTest::addColumn<QString>("description");
    const QString tooOld = u"The log file must be from a version of Zarvello 7.2 or higher"_s;
    const QString pastEnd = Error(Error::ReadPastEnd).description;

    QTest::newRow("version 7.1") << QByteArray("~~~Zarvello v7.1~~~\r\n") << tooOld;
    QTest::newRow("version 6.9") << QByteArray("~~~Zarvello v6.9~~~\r\n") << tooOld;
    QTest::newRow("version of the last") << extraction("09", toTheEnd) + extraction("10", toTheEnd, "7.1") << tooOld;
    QTest::newRow("no version") << QByteArray("~~~Zarvello vX~~~\r\n") << Error(Error::TypeMismatch).description;
    QTest::newRow("empty") << QByteArray() << pastEnd;
    // There are lines, but cleaning leaves none of them, which fails like an empty file.
    QTest::newRow("nothing left") << QByteArray("PAGE 001\r\n\r\nIDLE_SET_DISPLAY\r\n") << pastEnd;
    // A described unit needs the line behind it, and here the capture ends first.
    QTest::newRow("cut off in a described unit") << QByteArray("REQ: LUVU\r\nTYPE 2000 DES NONE\r\n") << pastEnd;
}

void TestCleaning::refused()
{
    QFETCH(QByteArray, capture);
    QFETCH(QString, description);
    m_file.write(capture);
    LoadProgress progress;
    QCOMPARE(failureOf([&] { CleanLogFile(m_file.path(), progress); }), u"200 "_s + description);
    QCOMPARE(m_file.content(), capture);
    QCOMPARE(leftFiles(), QStringList());
}

void TestCleaning::stopped()
{
    struct EscPressed : LoadProgress {
        bool aborted() override { return true; }
    } progress;
    m_file.write("LD 2\nTTAD");
    QVERIFY(failureOf([&] { CleanLogFile(m_file.path(), progress); }).startsWith(u"1 "));
    // The bare LF and the missing line end show that nothing was written back.
    QCOMPARE(m_file.content(), "LD 2\nTTAD");
}

void TestCleaning::pageHeaders()
{
    // On its own this step leaves tab and asterisks alone; it takes the header out and completes
    // the last line.
    m_file.write("a\r\n\r\nPAGE 001\r\n***\tb");
    RemovePageHeaders(m_file.path());
    QCOMPARE(m_file.content(), "a\r\n***\tb\r\n");

    m_file.write("\r\nPAGE 001\r\n"); // the switch had nothing to say
    RemovePageHeaders(m_file.path());
    QCOMPARE(m_file.content(), "");
    // The file is empty from the step before, and another run on it fails instead of doing
    // nothing.
    QCOMPARE(failureOf([&] { RemovePageHeaders(m_file.path()); }), u"200 "_s + Error(Error::ReadPastEnd).description);
}

void TestCleaning::patchInformation()
{
    // The second notice goes and 04 moves up to LOOP 0; the line end that stood between them lands
    // behind it, as the empty line.
    m_file.write("PAT 1 INSERTED\r\nLOOP 0\r\nPAT 2 REMOVED04\r\nend\r\n");
    QVERIFY(RemovePatchInformation(m_file.path()));
    QCOMPARE(m_file.content(), "\r\nLOOP 004\r\n\r\nend\r\n");
    QVERIFY(!RemovePatchInformation(m_file.path()));

    const QString missing = m_folder + u"/missing"_s;
    const QString failure = failureOf([&] { RemovePatchInformation(missing); });
    QVERIFY(
        failure.startsWith(u"295 An error occured while removing Patch information from the LOG file\r"_s + missing));
}

QTEST_GUILESS_MAIN(TestCleaning)
#include "testcleaning.moc"
