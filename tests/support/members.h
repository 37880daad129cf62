#pragma once

#include "tests/fields.h"

#include <concepts>
#include <QDateTime>
#include <QJsonValue>
#include <QList>
#include <QMetaProperty>
#include <QString>

/// A value by its path in the names of the program: "glbLoops[3].sLoopType", "glbLoops.size()".
/// Dates are ISO texts, an invalid one is empty.
struct Fact {
    QString path;
    QJsonValue value;
};

/// Walks through a record down to its plain values. The visitor gets each of them, each property of an object, and each
/// list before its items.
template <class Value> void visitMembers(const QString &path, Value &value, auto &visitor)
{
    using Type = std::remove_const_t<Value>;
    const QString prefix = path.isEmpty() ? path : path + u'.';

    if constexpr (std::is_arithmetic_v<Type> || std::same_as<Type, QString> || std::same_as<Type, QDateTime>) {
        visitor.value(path, value);
    } else if constexpr (requires { value.size(); }) {
        visitor.list(path, value);
        int position = 0;
        for (auto &item : value)
            visitMembers(path + u'[' + QString::number(position++) + u']', item, visitor);
    } else if constexpr (requires { *value; }) {
        visitMembers(path, *value, visitor);
    } else if constexpr (std::derived_from<Type, QObject>) {
        const QMetaObject &meta = Type::staticMetaObject;
        for (int i = meta.propertyOffset(); i < meta.propertyCount(); ++i)
            visitor.property(prefix + QLatin1StringView(meta.property(i).name()), value, meta.property(i));
    } else {
        Fields<Type>::visit(value,
            [&](const char *name, auto &member) { visitMembers(prefix + QLatin1StringView(name), member, visitor); });
    }
}

/// Collects what it visits.
struct FactReader {
    QList<Fact> facts;

    void value(const QString &path, const QDateTime &time) { facts.append({path, time.toString(Qt::ISODate)}); }
    void value(const QString &path, const auto &plain) { facts.append({path, plain}); }
    void property(const QString &path, const QObject &object, const QMetaProperty &property)
    {
        facts.append({path, QJsonValue::fromVariant(property.read(&object))});
    }
    void list(const QString &path, const auto &items)
    {
        facts.append({path + QLatin1StringView(".size()"), int(items.size())});
    }
};

/// Everything that a record holds.
template <class Record> QList<Fact> factsOf(const Record &record)
{
    FactReader reader;
    visitMembers({}, record, reader);
    return reader.facts;
}
