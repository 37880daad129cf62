/*
 * Asks again until faultInOrder() finds nothing, each time offering the cleaned entry for
 * correction.
 */
#include "platform/boxes/orderline.h"

#include "platform/text/typed.h"

using namespace Qt::StringLiterals;

QString askOrderLine(Input question)
{
    const QString prompt = question.prompt;
    QString fault;
    do {
        question.text = withoutControls(dialogs().input(question));
        fault = faultInOrder(question.text);
        // Built from the first prompt, so faults do not pile up.
        question.prompt = prompt + u"\r\r"_s + fault;
    } while (!fault.isEmpty());
    return question.text;
}
