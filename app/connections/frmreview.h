#pragma once

#include "platform/windows/windows.h"
#include "ui_frmreview.h"

/// A plain editor for a pre-extraction.
class frmReview : public FormWindow, private Ui::frmReview {
    Q_OBJECT
public:
    frmReview(const QString &file, QWidget *owner);

private:
    void save();

    QString m_file;
};

/// Lets the user edit a file, with the program of the setting "Editor" or else in a window of ours, and returns when
/// that has closed.
void reviewFile(const QString &file, QWidget *owner);
