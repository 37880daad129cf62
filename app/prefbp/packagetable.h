#pragma once

#include "platform/windows/grid.h"

/// All packages of a release, column after column. Those that the system has are white on black.
class PackageTable : public Grid {
public:
    explicit PackageTable(QWidget *parent);

    void showNames(const QStringList &names);
    void showPackages(const QSet<int> &packages);

    QSize sizeHint() const override;

protected:
    void paintEvent(QPaintEvent *event) override;
};
