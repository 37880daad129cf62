#pragma once

#include "BFLAYOUT/survey/opensurvey.h"

#include <QWidget>

class QLabel;
class QPushButton;
class SlotGrid;

/// What the host has settled for the pages.
struct PageOptions {
    bool bEditAll = false;
    QString MGXpecEngCode;
    QString MGExpanderEngCode;
};

/// What the pages of both families share: one module at a time, turning to the next, and the course of an edit.
/// Controls report only what the user does, so filling them is never an edit.
class ModulePage : public QWidget {
    Q_OBJECT
public:
    ModulePage(std::shared_ptr<OpenSurvey> survey, PageOptions options);

    /// Fills every control from the survey.
    virtual void display() = 0;

    /// Takes in a card that is still being typed.
    void validateEditors();

    /// 0 for the module of the page, 1 for its expander.
    SlotGrid &grid(int index) const { return *m_grids.at(index); }

    /// Where the focus is at the start.
    void focusPageButton();

Q_SIGNALS:
    void edited();
    void status(const QString &text);
    void ClickGridCell();

protected:
    struct Pager {
        QPushButton *previous;
        QLabel *label;
        QPushButton *next;
        QString firstText;
        QString lastText;
    };
    void setPager(const Pager &pager);
    void addGrid(SlotGrid *grid);

    /// The module that has the page; shows its position among them all.
    template <class Module> Module turnTo(const QList<Module> &modules)
    {
        showPosition(int(modules.size()));
        return modules[m_position];
    }

    /// Makes an edit whole or, with a message, not at all. The function gives false when there is none after all: what
    /// it has changed is taken back.
    bool store(const std::function<bool()> &edit);

    /// The same, and the page then shows what the survey holds.
    bool apply(const std::function<bool()> &edit);

    OpenSurvey &survey() const { return *m_survey; }
    const PageOptions &options() const { return m_options; }

private:
    void turn(int step);
    void showPosition(int count);

    std::shared_ptr<OpenSurvey> m_survey;
    PageOptions m_options;
    Pager m_pager{};
    QList<SlotGrid *> m_grids;
    int m_position = 0;
};
