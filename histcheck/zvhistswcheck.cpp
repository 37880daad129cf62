#include "histcheck/zvhistswcheck.h"

zvHistSwCheck::zvHistSwCheck(QWidget *parent)
    : QWidget(parent)
{
    hide();
}
