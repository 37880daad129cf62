/*
 * Reads script values as text, number or flag, and converts them to the type that a member
 * declares. What is neither text, flag nor nothing goes through numberOf, so a type refused there,
 * such as an object, is refused as text and flag, too.
 */
#include "platform/script/values.h"

#include "platform/error/error.h"
#include "platform/text/text.h"

using namespace Qt::StringLiterals;

namespace script {

QString textOf(const QVariant &value)
{
    switch (value.typeId()) {
    case QMetaType::UnknownType:
        return {};
    case QMetaType::QString:
        return value.toString();
    case QMetaType::Bool:
        return value.toBool() ? u"True"_s : u"False"_s;
    default:
        return numberText(numberOf(value));
    }
}

double numberOf(const QVariant &value)
{
    switch (value.typeId()) {
    case QMetaType::UnknownType:
        return 0;
    case QMetaType::QString:
        return toNumber(value.toString());
    case QMetaType::Bool:
        // True + 1 is therefore 0.
        return value.toBool() ? -1 : 0;
    case QMetaType::Short:
    case QMetaType::Int:
    case QMetaType::LongLong:
    case QMetaType::Double:
        return value.toDouble();
    default:
        throw Error(Error::TypeMismatch);
    }
}

bool flagOf(const QVariant &value)
{
    // The words count in any letter case, other texts as numbers: "0" is False, "2" is True, and
    // "yes" throws TypeMismatch.
    if (value.typeId() == QMetaType::QString) {
        for (const bool flag : {true, false})
            if (value.toString().compare(textOf(flag), Qt::CaseInsensitive) == 0)
                return flag;
    }
    return numberOf(value) != 0;
}

QVariant convertedTo(QMetaType type, const QVariant &value)
{
    switch (type.id()) {
    case QMetaType::QVariant:
        return value;
    case QMetaType::QString:
        return textOf(value);
    case QMetaType::Bool:
        return flagOf(value);
    case QMetaType::Double:
        return numberOf(value);
    case QMetaType::Int:
        return toInt32(numberOf(value));
    case QMetaType::Short:
        // The value must be stored as exactly this type, because a called function reads it
        // straight from its address.
        return QVariant::fromValue(static_cast<qint16>(toInt16(numberOf(value))));
    default:
        // Nothing is converted here: even a pointer to a derived class does not pass as a pointer
        // to its base.
        if (value.metaType() != type)
            throw Error(Error::TypeMismatch);
        return value;
    }
}

}
