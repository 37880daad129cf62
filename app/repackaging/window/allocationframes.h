#pragma once

#include "app/repackaging/allocation.h"

#include <memory>
#include <QWidget>

class QLineEdit;
namespace Ui {
class AllocationFrames;
}

/// The two frames in which the user allocates spare capacity.
class AllocationFrames : public QWidget {
    Q_OBJECT
public:
    explicit AllocationFrames(QWidget *parent = nullptr);
    ~AllocationFrames() override;

    /// Words the frames for a site, and shows the rows that it has.
    void arrange(const Allocation &allocation);

    void showValues(const Allocation &allocation);

    QLineEdit *box(Wired::Box box) const { return m_boxes[box]; }

Q_SIGNALS:
    void edited(Wired::Box box, const QString &text);

protected:
    bool eventFilter(QObject *watched, QEvent *event) override;

private:
    void word(const AllocationRules &rules);
    void arrangeAgents(const AllocationRules &rules);

    std::unique_ptr<Ui::AllocationFrames> m_ui;
    std::array<QLineEdit *, Wired::Count> m_boxes;
};
