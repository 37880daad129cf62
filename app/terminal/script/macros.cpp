/*
 * Turns one script line into the text for the switch or modem, and sends it. create_command reads
 * the line, expand tries the connection, password, system and list words in that order and falls
 * back on the line's own text, and confirmed may let the user change or withhold the result. List
 * words take their item at a position in ListPositions, which the caller keeps from line to line
 * and which moves on as items are used. placeInList gives the loops that same position together
 * with the length of the list, so both must agree on which list a word means.
 */
#include "app/terminal/script/macros.h"

#include "app/common/state/generics.h"
#include "app/terminal/script/section.h"
#include "platform/boxes/boxes.h"
#include "platform/error/error.h"
#include "platform/settings/settings.h"
#include "platform/text/text.h"

using namespace Qt::StringLiterals;

namespace {

// Text on its way to the switch. The flag travels with it from the macro to the end: it masks the
// confirmation box, keeps the answer from being converted, and makes create_command return an
// empty string in place of the text.
struct Command {
    QString text;
    bool isSecret = false; ///< no box may show it
};

/// An empty list has one blank item: its command is sent all the same, since a load looks for it. Throws past the end.
template <class List> typename List::value_type itemAt(const List &list, int position)
{
    return position == 0 ? list.value(0) : checkedItem(list, position);
}

template <class List> auto nextItem(const List &list, int &position)
{
    // The position moves on before the item is fetched, so it has changed even when the fetch
    // throws. With an empty list the first call gives the blank item and leaves 1; the second
    // throws.
    return itemAt(list, position++);
}

int releaseMajor(const ExtractionData &extract)
{
    // Only the first two characters count: "25.40" gives 25.
    return static_cast<int>(leadingNumber(extract.mRelease.left(2)));
}

std::optional<Command> connectionMacro(const QString &word, const QString &written, const ConnectionState &line)
{
    // The word is compared in capitals, but LOGI goes out as the script spells it. User ID and
    // password of the switch are sent as stored here, while the modem and server values are
    // trimmed.
    const tConnection &connection = line.glbConnection;
    const tModemProfile &modem = line.glbModem;
    const std::pair<QStringView, Command> macros[] = {
        {u"DIALPREF", {trimBlanks(modem.sDialPrefix) + trimBlanks(connection.sPhoneOrHost)}},
        {u"INITMODEM", {trimBlanks(modem.sInit)}},
        {u"HANGUPPRE", {trimBlanks(modem.sHangupPrefix)}},
        {u"HANGUPSUF", {trimBlanks(modem.sHangupSuffix)}},
        {u"LOGI", {written + u' ' + connection.sUserID}},
        {u"PABXUSER", {connection.sUserID}},
        {u"PABXPWD", {connection.sPassword, true}},
        {u"SERVERUSER", {trimBlanks(connection.sServerUserID)}},
        {u"SERVERPWD", {trimBlanks(connection.sServerPassword), true}},
    };
    for (const auto &[name, command] : macros)
        if (word == name)
            return command;
    return std::nullopt;
}

std::optional<Command> passwordMacro(const QString &word, const tConnection &connection)
{
    // Whatever the box returns is a value, even an empty text: expand then looks no further, and
    // the line is still sent.
    const auto ask = [](const QString &prompt, const QString &title, const QString &offered) {
        return Command{dialogs().input({.prompt = prompt, .title = title, .text = offered, .masked = true}), true};
    };
    const auto askSecondLevel = [&](const QString &warning) {
        return ask(warning + u"Please enter Second level administration password"_s, u"Zarvello - User Input"_s,
            trimBlanks(connection.sPassword));
    };
    const auto askPdt = [&](const QString &prompt) {
        return ask(prompt, u"PDT Access - User Input"_s, secret(u"PdtPassword"_s));
    };
    const QString warning = u"WARNING: First password you entered is not valid\r"
                            "You can retry once - if this attempt fails, this print-out will not be available\r\r"_s;

    if (word == u"PABX_PASSWORD2")
        return askSecondLevel({});
    if (word == u"PABX_PASSWORD2_2NDATTEMPT")
        return askSecondLevel(warning);
    if (word == u"PDT_PASSWORD")
        return askPdt(u"Please enter PDT password"_s);
    if (word == u"PDT_PASSWORD_2NDATTEMPT")
        return askPdt(warning + u"Please enter the PDT password"_s);
    return std::nullopt;
}

/// The one customer that has sets. Empty, which means all, when there is no such one.
QString onlyCustomer(const QList<tCustomerSetCount> &customers)
{
    if (customers.size() <= 1)
        return QString::number(customers.value(0).iCustomer);
    // Set counts of 12, 0 and 0 give the number of the first customer; 12, 5 and 0 give an empty
    // text, as do three zeros. A list with a single customer never gets here, so that one is taken
    // even without sets.
    QList<tCustomerSetCount> withSets = customers;
    withSets.removeIf([](const tCustomerSetCount &customer) { return customer.iSetCount <= 0; });
    return withSets.size() == 1 ? QString::number(withSets.first().iCustomer) : QString();
}

/// Words that stand for what this kind and release of switch understands.
std::optional<QString> systemMacro(const QString &word, const ExtractionData &extract, int &cabinet)
{
    const int release = releaseMajor(extract);
    const auto forCabinet = [&](const QString &command, int number) {
        // Beyond the last cabinet the command becomes empty instead of failing: number 3 gives
        // "LIDL 3" where there are four cabinets and an empty text where there are two.
        const int cabinets = release >= 24 && isVela2C(extract.mGeneric) ? 4 : 2;
        return number <= cabinets ? command + QString::number(number) : QString();
    };

    if (word == u"UNCONFIG")
        return release < 19 ? u"LUU"_s : u"LUVU"_s;
    if (word == u"EQUIPMENT")
        return release < 19 ? u"CFN"_s : u"CEQU"_s;
    if (word == u"LISTSET") {
        // Compares the whole leading number of the release, not just its first two characters as
        // above. If one of the three conditions fails, END goes out in place of LST.
        const bool isNeeded =
            leadingNumber(extract.mRelease) >= 19 && extract.mSetLoopsFound && !isFirstServer(extract.mSoftwareX);
        return isNeeded ? u"LST"_s : u"END"_s;
    }
    if (word == u"VISITORS")
        return extract.glbXMsmnUnrestricted ? u"VSIT"_s : u" "_s;
    if (word == u"IDLE")
        return forCabinet(u"LIDL "_s, cabinet);
    if (word == u"DISABLED")
        return forCabinet(u"LDIS "_s, cabinet);
    // Only BUSY moves on to the next cabinet. IDLE and DISABLED must therefore come before it in
    // the script to ask about the same one.
    if (word == u"BUSY")
        return forCabinet(u"LBSY "_s, cabinet++);
    if (word == u"CUSTOR0")
        return onlyCustomer(extract.glbXCntSets);
    return std::nullopt;
}

QString nextIpeSlotCommand(const ExtractionData &extract, int &position)
{
    // This kind of system has its own list and needs no search. placeInList makes the same choice;
    // if the two differed, the position would be measured against the wrong list.
    if (extract.glbXSystemKind == LargeLater)
        return u"IDC "_s + nextItem(extract.glbXIdcForIpe, position);
    // Skips entries until one lies in an IPE slot, and leaves the position behind it for the next
    // call. With entries 1, 2 and 3, of which only 3 is IPE, the first call returns "IDC 3" and
    // the position is 3. The body runs at least once, so an empty list gives an empty text on the
    // first call.
    do {
        const QString slot = nextItem(extract.glbXIpeCabinets, position);
        // The number at the start of the entry is an index into glbXCabinetSlots, counted from 0;
        // one outside that list throws.
        if (!slot.isEmpty() && checkedItem(extract.glbXCabinetSlots, toInt16(leadingNumber(slot))).sSlotKind == u"IPE")
            return u"IDC "_s + slot;
    } while (position < extract.glbXIpeCabinets.size());
    return {};
}

// One row of the table serves two readers through its member pointers: listMacro fetches the item
// and moves on, placeInList reports position and length. A list of plain texts needs only a row
// here to be both sent and repeated.
struct TextListMacro {
    QStringView word;
    QStringView before;
    QStringList ExtractionData::*list;
    int ListPositions::*position;
    QStringView behind = {};
};

// The item stands between the two fixed parts: device 5 under MSDLCARDS becomes "STAT MSDL 5
// FULL". STATDCHI and MAPDCHI go through the same list, each with a position of its own.
const TextListMacro textListMacros[] = {
    {u"IDCLOOPS", u"IDC ", &ExtractionData::glbXSuperloopCards, &ListPositions::v_idcloop},
    {u"MISPNO", u"", &ExtractionData::glbXMispCards, &ListPositions::v_MispNo},
    {u"STATDCHI", u"STAT DCH ", &ExtractionData::glbXDchNumbers, &ListPositions::v_statdchi},
    {u"MAPDCHI", u"MAP DCH ", &ExtractionData::glbXDchNumbers, &ListPositions::v_mapdchi},
    {u"MSDLCARDS", u"STAT MSDL ", &ExtractionData::glbXMsdlDevices, &ListPositions::v_idcmsdl, u" FULL"},
    {u"TMDICARDS", u"STAT TMDI ", &ExtractionData::glbXTmdiDevices, &ListPositions::v_idctmdi, u" FULL"},
    {u"TNFORMG", u"", &ExtractionData::glbXTnForMg, &ListPositions::v_tn4mg},
    {u"TNFORDECT", u"", &ExtractionData::glbXTnForDect, &ListPositions::v_tn4dect},
    {u"TNFORVDECT", u"", &ExtractionData::glbXTnForVDect, &ListPositions::v_tn4VDect},
    {u"TNFORDSPDB", u"IDC ", &ExtractionData::glbXTnForDspDb, &ListPositions::v_tn4dspdb},
};

std::optional<QString> listMacro(
    const QString &word, const QString &written, const ExtractionData &extract, ListPositions &at)
{
    for (const TextListMacro &macro : textListMacros)
        if (word == macro.word)
            return u"%1%2%3"_s.arg(macro.before, nextItem(extract.*macro.list, at.*macro.position), macro.behind);

    if (word == u"IDCS")
        return written + u' ' + nextItem(extract.glbXIpeShelves, at.v_idcs);
    if (word == u"IDCUNCONFIG")
        return u"IDC "_s + nextItem(extract.glbXUnconfiguredUnits, at.v_idc).sCard;
    if (word == u"IDCFORIPE")
        return nextIpeSlotCommand(extract, at.v_idcipe);
    // The position moves on for an unsuitable port too, and the text is then empty. placeInList
    // does not know this word, so no loop repeats the line: each CDRNO line in the script takes
    // the next port.
    if (word == u"CDRNO") {
        const tSdiCard port = nextItem(extract.glbXSdiPorts, at.v_CDRNo);
        return port.sText == u"SDI" && port.bEnabled ? u"STAT RX4 %1"_s.arg(port.iPortNumber) : QString();
    }
    // Reads without moving on, so that the ACDN_DN that follows takes its number from the same
    // entry. That one then advances for both.
    if (word == u"ACDN_CUST")
        return QString::number(itemAt(extract.glbXAcdnList, at.v_acdn).iCustomer);
    if (word == u"ACDN_DN")
        return QString::number(nextItem(extract.glbXAcdnList, at.v_acdn).lgAcdn);
    if (word == u"CUSTNO")
        return QString::number(nextItem(extract.glbXCntSets, at.v_CustNo).iCustomer);
    return std::nullopt;
}

/// "CTRL+C" becomes the character 3.
QString withControlKeys(QString text)
{
    constexpr QStringView Mark = u"CTRL+";
    // The search goes on behind an inserted character. With a key below "A" the user is told, mark
    // and key are dropped, and the rest of the text still goes out. A mark with nothing behind it
    // throws.
    for (qsizetype at = 0; (at = text.indexOf(Mark, at, Qt::CaseInsensitive)) >= 0;) {
        if (at + Mark.size() == text.size())
            throw Error(Error::InvalidArgument);
        const QChar key = text[at + Mark.size()];
        text.remove(at, Mark.size() + 1);
        if (key >= u'A')
            text.insert(at++, QChar(key.unicode() - u'A' + 1));
        else
            dialogs().ask({.text = u"Can not convert CTRL + "_s + key, .icon = Icon::Exclamation});
    }
    return text;
}

/// Keys are converted in what the script says, never in a value: a password may hold anything.
Command expand(const QString &written, const QString &before, const Program &state, ListPositions &positions)
{
    const QString word = written.toUpper();
    if (const auto command = connectionMacro(word, written, state.line))
        return *command;
    if (const auto command = passwordMacro(word, state.line.glbConnection))
        return *command;
    if (const auto text = systemMacro(word, state.extract, positions.v_CabNo))
        return {*text};
    if (const auto text = listMacro(word, written, state.extract, positions))
        return {*text};
    // The line after LOGI stands for the password, whatever it says, unless it is one of the words
    // above. Its own text is never sent.
    if (before.toUpper() == u"LOGI")
        return {trimBlanks(state.line.glbConnection.sPassword), true};
    return {withControlKeys(written)};
}

/// No value: the user does not want it sent.
std::optional<QString> confirmed(const Command &command, const ScriptLine &line)
{
    if (line.sComment != u"ToBeConfirmed")
        return command.text;
    const QString answer = dialogs().input({.prompt = u"Zarvello is about to send a command requiring your attention\r"
                                                      "Please confirm the command to send to the system"_s,
        .title = u"Command Validation"_s,
        .text = command.text,
        .masked = command.isSecret});
    // An empty answer withholds the whole line, its return included. Without the confirmation an
    // empty command would still send its return.
    if (answer.isEmpty())
        return std::nullopt;
    // Only a text that the user has changed is converted. Left as offered, it may hold a value in
    // which "CTRL+" is meant literally.
    return command.isSecret || answer == command.text ? answer : withControlKeys(answer);
}

}

// Expects the word in capitals. The position is a reference into positions, so ListLoops can set
// it back to 0 for a later group. No value means that the word has no list to repeat, as for
// ACDN_DN, whose list is reported under ACDN_CUST.
std::optional<ListPlace> placeInList(QStringView word, const ExtractionData &extract, ListPositions &positions)
{
    for (const TextListMacro &macro : textListMacros)
        if (word == macro.word)
            return ListPlace{positions.*macro.position, (extract.*macro.list).size()};

    if (word == u"IDCS")
        return ListPlace{positions.v_idcs, extract.glbXIpeShelves.size()};
    if (word == u"IDCUNCONFIG")
        return ListPlace{positions.v_idc, extract.glbXUnconfiguredUnits.size()};
    if (word == u"IDCFORIPE")
        return ListPlace{positions.v_idcipe,
            extract.glbXSystemKind == LargeLater ? extract.glbXIdcForIpe.size() : extract.glbXIpeCabinets.size()};
    if (word == u"ACDN_CUST")
        return ListPlace{positions.v_acdn, extract.glbXAcdnList.size()};
    if (word == u"CUSTNO")
        return ListPlace{positions.v_CustNo, extract.glbXCntSets.size()};
    return std::nullopt;
}

QString create_command(const Dialogue &dialogue, qsizetype index, ListPositions &positions)
{
    const ConnectionState &connection = dialogue.state.line;
    const ScriptLine line = connection.script.value(index);
    // A marker sends nothing and uses up no list item.
    if (isMarker(line))
        return {};

    Sender &sender = dialogue.sender;
    const QString word = line.sCommand.toUpper();
    const bool escapesToModem = word == u"HANGUPPRE"; // it counts only with silence before and after
    if (word == u"DIALPREF")
        sender.Pause(100);
    if (escapesToModem)
        sender.Pause(connection.glbModem.lgGuardTime);

    // For the first line the index is -1, for which value() gives a blank line instead of failing.
    const QString before = connection.script.value(index - 1).sCommand;
    // From here on the item is used up, even if the switch then refuses the command. To send the
    // same one again the caller must put back a copy of the positions, as Run does for a retry.
    const Command command = expand(line.sCommand, before, dialogue.state, positions);
    const auto text = confirmed(command, line);
    if (text) {
        // A return after the modem's escape would break the silence that has to follow it.
        const bool needsReturn = line.sCommandEnd == u"vbcr" && !escapesToModem;
        sender.SendToSwitch(needsReturn ? *text + u'\r' : *text, dialogue.console.insertsAsciiDelay());
    }

    if (escapesToModem)
        sender.Pause(connection.glbModem.lgGuardTime);
    else if (text && text->contains(u"LD 39"))
        sender.Pause(3000);
    // The caller passes this to the prompt wait as the text that was sent. It is empty for a
    // secret and for a withheld line alike.
    return command.isSecret ? QString() : text.value_or(QString());
}
