#include "platform/text/typed.h"

#include <QRegularExpression>

using namespace Qt::StringLiterals;

QString withoutControls(const QString &text)
{
    static const QRegularExpression atEnds(uR"(\A\p{Cc}+|\p{Cc}+\z)"_s);
    static const QRegularExpression within(uR"(\p{Cc}+)"_s);
    return QString(text).remove(atEnds).replace(within, u" "_s);
}
