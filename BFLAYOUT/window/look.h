#pragma once

#include <QColor>

class QWidget;

/// The colours of the layout window that mean something.
namespace Look {
inline constexpr QColor Rule(0xcf, 0xd8, 0xe3);
inline constexpr QColor Caption(21, 70, 128);
inline constexpr QColor Value(153, 0, 0);
inline constexpr QColor Good(0, 128, 0);
inline constexpr QColor Bad(255, 0, 0);
}

/// Dresses the controls of a form by their property "role": sheet, rule, caption or value.
void applyLook(QWidget *form);

void setTextColour(QWidget *control, const QColor &colour);
