#pragma once

#include "platform/boxes/boxwindow.h"

class QCheckBox;
class QComboBox;
class QFontComboBox;
class QLabel;

/// Asks for a font that exists here, its size within limits, bold and italic.
class FontBox : public BoxWindow {
public:
    FontBox(const QFont &font, int smallest, int largest, QWidget *owner);

    QFont chosen() const;

private:
    QFontComboBox *m_family;
    QComboBox *m_size;
    QCheckBox *m_bold;
    QCheckBox *m_italic;
    QLabel *m_sample;
};
