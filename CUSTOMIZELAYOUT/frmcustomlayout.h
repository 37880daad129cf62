#pragma once

#include "platform/windows/windows.h"
#include "ui_frmcustomlayout.h"

/// One count for each kind of module. Kinds that the system does not take stay at 0.
class frmCustomLayout : public FormWindow, public Ui::frmCustomLayout {
public:
    enum Module { Core, CoreNet, Network, Ipe, WallMounted, Igs, CallServer, Chassis, ChassisExpander, Cabinet, Cots };

    explicit frmCustomLayout(QWidget *owner);

    /// Back to a window that offers nothing.
    void clear();

    /// Marks a kind as offered. Its count is the user's to change, except for core, core/network and IGS modules.
    void offer(Module kind, const QString &partCode = {}, int proposed = 0);

    bool isOpen(Module kind) const; ///< the user can change its count
    int count(Module kind) const; ///< 0 for an empty box

private:
    struct Line {
        QLabel *label;
        QString caption;
        QLineEdit *count;
        QComboBox *list; ///< nullptr: the count is fixed
    };
    void showLine(const Line &line, bool offered, const QString &partCode, int proposed);

    QList<Line> m_lines; ///< by Module
};
