/*
 * Turns the words of the command line into a checked list, and that list into start-up state and
 * stored serial settings. SplitCommandLine has to come first, since the checks expect a file name
 * as one item. ValidateCommandLine stops at the first fault and may change the list.
 * ApplyCommandLine checks nothing itself: it indexes the items and the argument table as they
 * come, so it may only be given a list that has passed.
 */
#include "app/common/commandline.h"

#include "platform/boxes/boxes.h"
#include "platform/settings/settings.h"
#include "platform/text/text.h"
#include "platform/text/typed.h"

#include <algorithm>
#include <array>
#include <QFileInfo>

using namespace Qt::StringLiterals;

namespace {

constexpr int MaximumItems = 20;

const QString loadSwitch = u"/l"_s;
const QString extractSwitch = u"/x"_s;

/// One argument of "/x".
struct SerialArgument {
    QString key; // in the settings store
    QString name; // of a number; it has to lie between the two
    double least;
    double most;
    QStringList choices; // of all others
    QString fault;
};

// The order is that of the arguments behind "/x": argument i is checked against entry i and stored
// under its key, so moving an entry changes the syntax.
const std::array<SerialArgument, 5> serialArguments = {{
    {u"CommPort"_s, u"COM port"_s, 1, 20, {}, u"COM port must be in the range 1-20"_s},
    {u"Bauds"_s, {}, 0, 0, {u"300"_s, u"600"_s, u"1200"_s, u"2400"_s, u"4800"_s, u"9600"_s, u"19200"_s},
        u"Invalid Baud rate"_s},
    {u"Databits"_s, u"Data bit"_s, 5, 8, {}, u"Data bit must be 5, 6, 7 or 8"_s},
    {u"Parity"_s, {}, 0, 0, {u"n"_s, u"o"_s, u"e"_s, u"m"_s, u"s"_s},
        u"Invalid Parity - Parity must be n,o,e,m or s"_s},
    {u"Stopbit"_s, {}, 0, 0, {u"1"_s, u"1.5"_s, u"2"_s}, u"Invalid Stop bit - Stop bit must be 1, 1.5 or 2"_s},
}};

bool isSwitch(const QString &item)
{
    return item == loadSwitch || item == extractSwitch || item == u"/dvpt";
}

/// The items between a switch and the next one.
QStringList argumentsOf(const QStringList &items, qsizetype place)
{
    // Any item with a leading "/" ends the arguments, known switch or not. For a switch in last
    // place the result is empty.
    qsizetype end = place + 1;
    while (end < items.size() && !items[end].startsWith(u'/'))
        ++end;
    return items.sliced(place + 1, end - place - 1);
}

/// What is wrong with a text in the place of this argument; empty: nothing.
QString serialFault(const SerialArgument &argument, const QString &text)
{
    // Choices are compared as text, so "1.5" passes as a stop bit and "1.50" does not.
    if (!argument.choices.isEmpty())
        return argument.choices.contains(text) ? QString() : argument.fault;
    if (!isNumeric(text))
        return argument.name + u" must be a numeric value"_s;
    const double value = typedNumber(text);
    return value >= argument.least && value <= argument.most ? QString() : argument.fault;
}

QString extractFault(QStringList &items, qsizetype place)
{
    const auto count = argumentsOf(items, place).size();
    if (count == 0)
        return items[place] + u" must have an argument"_s;
    // Port alone, port and rate, or all five: data bits, parity and stop bits come together or not
    // at all.
    if (count != 1 && count != 2 && count != 5)
        return items[place] + u" has an incorrect number of arguments"_s;
    // Has to happen before the loop, as the parity choices are small letters and the comparison is
    // exact. The list itself is changed, so ApplyCommandLine stores "n" for a typed "N".
    if (count == 5)
        items[place + 4] = items[place + 4].toLower();
    for (qsizetype i = 0; i < count; ++i)
        if (const QString fault = serialFault(serialArguments[i], items[place + 1 + i]); !fault.isEmpty())
            return fault;
    return {};
}

QString loadFault(const QStringList &items, qsizetype place)
{
    // Only a known switch counts as a missing file name, so that a path such as "/data/a.log" is
    // accepted.
    if (place + 1 == items.size() || isSwitch(items[place + 1]))
        return items[place] + u" must have an argument"_s;
    if (!argumentsOf(items, place + 1).isEmpty())
        return items[place] + u" must have only one argument"_s;
    return QFileInfo::exists(items[place + 1]) ? QString() : items[place + 1] + u" does not exist"_s;
}

QString firstFault(QStringList &items)
{
    // A plain word is a fault only in first place; further on it is an argument that the check of
    // its switch has already covered.
    for (qsizetype place = 0; place < items.size(); ++place) {
        QString fault;
        // Steps over the file name as well, which would be reported as a wrong switch if it began
        // with "/".
        if (items[place] == loadSwitch)
            fault = loadFault(items, place++);
        else if (items[place] == extractSwitch)
            fault = extractFault(items, place);
        else if (!isSwitch(items[place]) && (place == 0 || items[place].startsWith(u'/')))
            fault = items[place] + u" is not a valid switch"_s;
        if (!fault.isEmpty())
            return fault;
    }
    return {};
}

}

QStringList SplitCommandLine(const QStringList &given)
{
    QStringList items;
    bool inFile = false;
    for (const QString &word : given) {
        // The words "/l", "My", "Site.log", "/x", "3" become "/l", "My Site.log", "/x", "3": the
        // file takes in further words until one begins with "/".
        const bool beginsFile = !items.isEmpty() && items.constLast() == loadSwitch && !inFile && !isSwitch(word);
        if (inFile && !word.startsWith(u'/')) {
            items.last() += u' ' + word;
            continue;
        }
        items.append(word);
        inFile = beginsFile;
    }
    // Cut only after the joining, so a file name of many words counts as one item.
    return items.first(std::min<qsizetype>(items.size(), MaximumItems));
}

bool ValidateCommandLine(QStringList &items)
{
    const QString fault = firstFault(items);
    if (fault.isEmpty())
        return true;
    dialogs().ask({.text = u"Command Line Error:\r"_s + fault
            + u"\r\rValid commands are: \rZarvello.exe [/l Filename]\r"
              "Zarvello.exe [/x COMPORT] [RATE] [DATABIT PARITY STOPBIT]\r"_s,
        .icon = Icon::Critical});
    return false;
}

void ApplyCommandLine(const QStringList &items, ProgramState &program)
{
    // 0 stands for no switch, 1 for a file to load, 2 for an extraction.
    program.glbCmdLineAction = 0;
    for (qsizetype place = 0; place < items.size(); ++place) {
        if (items[place] == loadSwitch) {
            program.glbCmdLineFile = items[++place];
            program.glbCmdLineAction = 1;
        } else if (items[place] == extractSwitch) {
            const QStringList arguments = argumentsOf(items, place);
            QList<Setting> settings;
            for (qsizetype i = 0; i < arguments.size(); ++i)
                settings.append({u"Properties"_s, serialArguments[i].key, arguments[i]});
            // Arguments that were left out are not in the list: "/x 3" hands over the port alone.
            Settings(u"Zarvello"_s).setTexts(settings);
            program.glbCmdLineAction = 2;
        }
    }
}
