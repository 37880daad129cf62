#pragma once

#include "tests/support/preparedanswers.h"

#include <QTest>

/// Prepared answers that the program gets as long as this object lives. Then the test fails unless all were asked for,
/// and nothing else was.
class Answers : public PreparedAnswers {
public:
    Answers() { setDialogs(this); }

    ~Answers() override
    {
        setDialogs(nullptr);
        QCOMPARE(failures(), QStringList());
    }

    Q_DISABLE_COPY_MOVE(Answers)
};
