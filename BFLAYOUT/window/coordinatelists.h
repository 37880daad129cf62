#pragma once

#include "BFLAYOUT/survey/rows.h"

#include <QObject>

class QComboBox;
class QLabel;

/// The three lists in which the place of a module is chosen, and their captions.
class CoordinateLists : public QObject {
    Q_OBJECT
public:
    /// Row, column and tier. Each list is filled from 0 to its last number.
    CoordinateLists(std::array<QLabel *, 3> captions, std::array<QComboBox *, 3> lists, const Place &last);

    /// A list that lacks its number shows none.
    void show(const SurveyModule &module);

    /// The captions are green once the user has set the place.
    void setColorFlag(const SurveyModule &module);

Q_SIGNALS:
    /// Also when the same number is chosen again.
    void chosen(const Place &place);

protected:
    bool eventFilter(QObject *list, QEvent *event) override;

private:
    Place place() const;

    std::array<QLabel *, 3> m_captions;
    std::array<QComboBox *, 3> m_lists;
    Place m_stored;
};
