#pragma once

#include <QVariant>
#include <vector>

namespace script {

using Operation = QVariant (*)(const QVariant &left, const QVariant &right);

struct Operator {
    QStringView sign;
    Operation apply;
};

/// The operators that stand between two values, from those that bind loosest.
const std::vector<std::vector<Operator>> &operatorLevels();

/// Place of the comparisons in operatorLevels().
inline constexpr std::size_t ComparisonLevel = 2;

// Operators before a value work as if they had nothing on their left.
QVariant subtract(const QVariant &left, const QVariant &right);
QVariant invert(const QVariant &nothing, const QVariant &right);

}
