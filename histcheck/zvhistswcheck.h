#pragma once

#include "histcheck/export.h"

#include <QWidget>

/// The control that holds the result of comparing a site with its software history. It shows nothing itself, and the
/// program starts no such check.
class HISTCHECK_EXPORT zvHistSwCheck : public QWidget {
    Q_OBJECT
public:
    explicit zvHistSwCheck(QWidget *parent = nullptr);

    static constexpr int NotRun = -1;
    int ResultType = NotRun;

Q_SIGNALS:
    void OnCheckswHistError(const QString &description, qint32 number);
};
