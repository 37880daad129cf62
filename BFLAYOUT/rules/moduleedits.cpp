#include "BFLAYOUT/rules/moduleedits.h"

#include "BFLAYOUT/rules/moduletexts.h"
#include "BFLAYOUT/survey/codes.h"
#include "platform/boxes/boxes.h"
#include "platform/text/text.h"
#include "platform/text/typed.h"

#include <QRegularExpression>

using namespace Qt::StringLiterals;

namespace {

constexpr int LocationLength = 10;
constexpr int LastSuperloop = 256;
const QString NoSuperloop = u"   "_s;

using Superloops = std::array<QString, SegmentCount>;

/// A refused answer comes back in the box. The empty answer always ends the question.
QString askUntilValid(Input question, bool (*isValid)(const QString &))
{
    do
        question.text = dialogs().input(question);
    while (!question.text.isEmpty() && !isValid(question.text));
    return question.text;
}

bool isConnection(const QString &answer)
{
    const double type = leadingNumber(answer);
    return type == +eConnectedAs::Copper || type == +eConnectedAs::Carrier || type == +eConnectedAs::Fiber;
}

/// All four boxes come in any case, and all four again when one answer is refused. An empty one stands for a segment
/// without a superloop.
std::optional<Superloops> askSuperloops(const ModuleZ1 &module)
{
    Superloops answers;
    std::ranges::transform(module.SEG, answers.begin(), segmentText);
    do {
        for (int segment = 0; segment < SegmentCount; ++segment) {
            answers[segment] = dialogs().input(
                {.prompt = u"Enter SuperLoops for Segment %1 of Module %2"_s.arg(segment).arg(moduleText(module)),
                    .title = u"Superloops per segments"_s,
                    .text = answers[segment]});
        }
        if (std::ranges::any_of(answers, &QString::isNull) || std::ranges::all_of(answers, &QString::isEmpty))
            return {};
    } while (!std::ranges::all_of(
        answers, [](const QString &answer) { return answer.isEmpty() || IsValidSuperloop(answer); }));
    return answers;
}

}

bool IsValidSuperloop(const QString &text)
{
    const double number = typedNumber(text);
    return isNumeric(text) && number >= 0 && number <= LastSuperloop && toInt16(number) % 4 == 0;
}

bool IsValidIPAddress(const QString &text)
{
    static const QRegularExpression fourParts(uR"(\A[0-9]{1,3}(\.[0-9]{1,3}){3}\z)"_s);
    return fourParts.match(text).hasMatch();
}

bool ChangeConnectedAs(OpenSurvey &survey, const ModuleZ1 &module)
{
    const QString prompt = u"Enter Type of connection to Module %1\r\rCopper = 1\rCarrier = 2\rFiber = 3"_s;
    const QString answer = askUntilValid({.prompt = prompt.arg(moduleText(module)),
                                             .title = u"Connected as..."_s,
                                             .text = QString::number(connectionOf(module))},
        isConnection);
    if (answer.isEmpty())
        return false;
    survey.updateModule(module.ModuleID, {{"Type2", toInt16(leadingNumber(answer))}});
    return true;
}

bool ChangeLocation(OpenSurvey &survey, const ModuleZ1 &module)
{
    const QString answer = dialogs().input({.prompt = u"Enter Location Name for module "_s + moduleText(module),
        .title = u"Location"_s,
        .text = module.FREENAME});
    if (answer.isEmpty())
        return false;
    survey.updateModule(module.ModuleID, {{"FREENAME", answer.left(LocationLength)}});
    return true;
}

bool ChangeSuperloops(OpenSurvey &survey, const ModuleZ1 &module)
{
    std::optional<Superloops> superloops = askSuperloops(module);
    if (!superloops)
        return false;

    Superloops &now = *superloops;
    for (QString &superloop : now)
        superloop = superloop.isEmpty() ? NoSuperloop : superloopText(toInt16(leadingNumber(superloop)));
    survey.updateModule(module.ModuleID, {{"SEG0", now[0]}, {"SEG1", now[1]}, {"SEG2", now[2]}, {"SEG3", now[3]}});

    // A superloop that is new to the survey takes over the segment's blocking.
    for (int segment = 0; segment < SegmentCount; ++segment) {
        if (now[segment] != NoSuperloop && !survey.isBlocking(now[segment]).has_value()) {
            survey.edit(u"INSERT INTO AllSLoops (SUPL_NO, Blocking) VALUES (?, ?)"_s,
                {now[segment], survey.isBlocking(module.SEG[segment]).value_or(false)});
        }
    }
    return true;
}

bool ChangeIPAddress(OpenSurvey &survey, const ModuleQN &module)
{
    const QString answer = askUntilValid({.prompt = u"Enter IP address for module "_s + moduleText(module),
                                             .title = u"IP Adress"_s,
                                             .text = module.IPAddress},
        IsValidIPAddress);
    if (answer.isEmpty())
        return false;
    survey.updateModule(module.ModuleID, {{"IPAddress", answer}});
    return true;
}

void SwitchBlockingSupl(OpenSurvey &survey, const QString &superloop, bool blocking)
{
    survey.edit(
        u"UPDATE AllSLoops SET Blocking = ? WHERE rowid = (SELECT min(rowid) FROM AllSLoops WHERE SUPL_NO = ?)"_s,
        {blocking, superloop});
}

void ChangeCoordinates(OpenSurvey &survey, int moduleId, const Place &place)
{
    survey.updateModule(
        moduleId, {{"Row", place.Row}, {"Col", place.Col}, {"Tier", place.Tier}, {"CoordinatesStatus", 1}});
}
