#include "app/common/questions.h"
#include "platform/text/text.h"

using namespace Qt::StringLiterals;

QString askNumber(Input question, int largest)
{
    question.text = u"Your input must be between 0 and %1"_s.arg(largest);
    while (true) {
        const QString answer = dialogs().input(question);
        if (answer.isEmpty() || (isNumeric(answer) && toNumber(answer) >= 0 && toNumber(answer) <= largest))
            return answer;
    }
}
