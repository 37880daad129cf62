#pragma once

#include "BFLAYOUT/rules/processormove.h"
#include "BFLAYOUT/window/modulepage.h"

class CoordinateLists;
class QCheckBox;
struct PageTextsZ1;

namespace Ui {
class PageZ1;
}

/// A module of the older family: what it is, where it stands among the others, its superloops and its slots.
class PageZ1 : public ModulePage {
    Q_OBJECT
public:
    PageZ1(std::shared_ptr<OpenSurvey> survey, const PageOptions &options);
    ~PageZ1() override;

    void display() override;
    void setColorFlag();

Q_SIGNALS:
    /// Part of the edit: when the receiver throws, the whole move is taken back.
    void processorMoves(const GroupExchange &move);

protected:
    bool eventFilter(QObject *box, QEvent *event) override;

private:
    void arrange();
    void connectEdits();
    void connectQuestions();
    void showIdentity(const PageTextsZ1 &texts);
    void showSegments(const PageTextsZ1 &texts);
    void switchCpu(bool intoGroup);

    std::unique_ptr<Ui::PageZ1> ui;
    std::unique_ptr<CoordinateLists> m_coordinates;
    std::array<QCheckBox *, SegmentCount> chkBlock;
    ModuleZ1 m_module;
};
