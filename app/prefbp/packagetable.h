#pragma once

#include "platform/windows/grid.h"

/// All packages of a release, column after column. Those that the system has are white on black. It scrolls where the
/// screen has no room for all of them.
class PackageTable : public Grid {
public:
    explicit PackageTable(QWidget *parent);

    void showNames(const QStringList &names);
    void showPackages(const QSet<int> &packages);

    void setRoom(const QSize &room);
    QSize sizeHint() const override;

protected:
    void paintEvent(QPaintEvent *event) override;

private:
    QSize m_room = maximumSize();
};
