#pragma once

#include "platform/boxes/boxwindow.h"

class QCheckBox;
class QComboBox;
class QFontComboBox;
class QLabel;

/// Asks for a font that exists here, its size within limits, bold and italic. One that is missing here keeps its name
/// unless the user chooses another.
class FontBox : public BoxWindow {
public:
    FontBox(const QFont &font, int smallest, int largest, QWidget *owner);

    QFont chosen() const;

private:
    QString m_before;
    QString m_shownBefore; ///< the font that stands in for it
    QFontComboBox *m_family;
    QComboBox *m_size;
    QCheckBox *m_bold;
    QCheckBox *m_italic;
    QLabel *m_sample;
};
