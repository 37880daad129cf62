/*
 * Colours and emboldens the controls of a form by role, through their palettes and fonts; controls
 * without one of these roles stay as they are.
 */
#include "BFLAYOUT/window/look.h"

#include <QWidget>

void applyLook(QWidget *form)
{
    for (QWidget *control : form->findChildren<QWidget *>()) {
        const QString role = control->property("role").toString();
        if (role == u"sheet") {
            control->setBackgroundRole(QPalette::Base);
            control->setAutoFillBackground(true);
        } else if (role == u"rule") {
            setTextColour(control, Look::Rule);
        } else if (role == u"caption" || role == u"value") {
            QFont font = control->font();
            font.setBold(true);
            control->setFont(font);
            setTextColour(control, role == u"caption" ? Look::Caption : Look::Value);
        }
    }
}

void setTextColour(QWidget *control, const QColor &colour)
{
    QPalette palette = control->palette();
    // The disabled group is left out, so a disabled control keeps its own colour. Labels draw with
    // WindowText and line edits with Text, hence both.
    for (const auto group : {QPalette::Active, QPalette::Inactive}) {
        palette.setColor(group, QPalette::WindowText, colour);
        palette.setColor(group, QPalette::Text, colour);
    }
    control->setPalette(palette);
}
