#pragma once

#include <QVariant>

// One value read as another type: texts by their strict number, flags as -1 and 0, nothing as "" and 0. What cannot be
// read throws TypeMismatch or Overflow.
namespace script {

QString textOf(const QVariant &value);
double numberOf(const QVariant &value);
bool flagOf(const QVariant &value);

/// The value as a member of this type takes it.
QVariant convertedTo(QMetaType type, const QVariant &value);

}
