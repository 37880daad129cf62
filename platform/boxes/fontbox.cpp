/*
 * Lets the user pick a family, size and style, and redraws a sample after each change. The
 * constructor fills the controls from the given font and keeps two names: the one asked for and
 * the one the list shows for it. From these chosen() can tell an untouched family from a changed
 * one. The sample is drawn with chosen() as well, so it shows what the caller will get.
 */
#include "platform/boxes/fontbox.h"

#include <QCheckBox>
#include <QFontComboBox>
#include <QFontInfo>
#include <QFormLayout>
#include <QLabel>
#include <QRegularExpression>

using namespace Qt::StringLiterals;

namespace {

/// "Nimbus Mono PS [urw]" is how Qt tells fonts of one name apart. No other program knows that name.
QString withoutFoundry(QString family)
{
    static const QRegularExpression foundry(u" \\[[^\\]]*\\]$"_s);
    return family.remove(foundry);
}

}

FontBox::FontBox(const QFont &font, int smallest, int largest, QWidget *owner)
    : BoxWindow(u"Font"_s, 0, owner)
    , m_before(font.family())
    , m_family(new QFontComboBox)
    , m_size(new QComboBox)
    , m_bold(new QCheckBox(u"&Bold"_s))
    , m_italic(new QCheckBox(u"&Italic"_s))
    , m_sample(new QLabel(u"AaBbYyZz 0123456789"_s))
{
    m_family->setEditable(false);
    // QFontInfo names the family that is really drawn, so a font missing here appears as its
    // substitute.
    m_family->setCurrentFont(QFont(QFontInfo(font).family()));
    // Read back from the list, because chosen() compares it with the list's own spelling.
    m_shownBefore = m_family->currentText();
    for (int size = smallest; size <= largest; ++size)
        m_size->addItem(QString::number(size), size);
    // The index is the size less the smallest: with limits 8 and 24, size 11 gives index 3, and 30
    // is cut to 24, index 16. A font sized in pixels reports -1 and gets the smallest.
    m_size->setCurrentIndex(qBound(smallest, font.pointSize(), largest) - smallest);
    m_bold->setChecked(font.bold());
    m_italic->setChecked(font.italic());
    m_sample->setFrameStyle(QFrame::StyledPanel | QFrame::Sunken);
    m_sample->setAlignment(Qt::AlignCenter);
    m_sample->setFixedSize(360, 64);

    auto *form = new QFormLayout;
    form->addRow(u"&Font:"_s, m_family);
    form->addRow(u"&Size:"_s, m_size);
    form->addRow(QString(), m_bold);
    form->addRow(QString(), m_italic);
    m_content->setSpacing(12);
    m_content->addLayout(form);
    m_content->addWidget(m_sample);
    addOkAndCancel();

    const auto showSample = [this] { m_sample->setFont(chosen()); };
    connect(m_family, &QFontComboBox::currentFontChanged, this, showSample);
    connect(m_size, &QComboBox::currentIndexChanged, this, showSample);
    connect(m_bold, &QCheckBox::toggled, this, showSample);
    connect(m_italic, &QCheckBox::toggled, this, showSample);
    // The values were set before the signals were connected, so the first sample needs this call.
    showSample();
}

QFont FontBox::chosen() const
{
    const QString family = m_family->currentText();
    QFont font(withoutFoundry(family == m_shownBefore ? m_before : family), m_size->currentData().toInt());
    font.setBold(m_bold->isChecked());
    font.setItalic(m_italic->isChecked());
    return font;
}
