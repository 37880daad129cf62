#include "app/common/questions.h"
#include "platform/text/text.h"
#include "platform/text/typed.h"

#include <cmath>

using namespace Qt::StringLiterals;

bool askAndLog(const QString &question, QStringList &questionLog, Box box)
{
    if (box.text.isEmpty())
        box.text = question;
    box.icon = Icon::Question;
    box.buttons = Buttons::YesNo;
    const bool yes = dialogs().ask(box) == Answer::Yes;
    questionLog << question << (yes ? u"=> YES"_s : u"=> NO"_s);
    return yes;
}

QString PasswordInputBox(const QString &prompt, const QString &title)
{
    return dialogs().input({.prompt = prompt, .title = title, .masked = true});
}

bool isCount(const QString &text, int largest)
{
    if (!isNumeric(text))
        return false;
    const double number = typedNumber(text);
    return number >= 0 && number <= largest && number == std::floor(number);
}

QString askNumber(Input question, int largest)
{
    question.text = u"Your input must be between 0 and %1"_s.arg(largest);
    QString answer;
    do
        answer = dialogs().input(question);
    while (!isCount(answer, largest));
    return answer;
}
