#include "app/common/questions.h"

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
