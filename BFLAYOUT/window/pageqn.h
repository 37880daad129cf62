#pragma once

#include "BFLAYOUT/window/modulepage.h"

class QLineEdit;
class SectionQN;

namespace Ui {
class PageQN;
}

/// A gateway, cabinet or call server of the later family, with its expander or duplicate below it.
class PageQN : public ModulePage {
    Q_OBJECT
public:
    PageQN(std::shared_ptr<OpenSurvey> survey, const PageOptions &options);
    ~PageQN() override;

    void display() override;
    void setColorFlagQN(bool bForExpander);

private:
    /// One of the five counts of a dedicated gateway.
    struct Resource {
        QLineEdit *box;
        const char *column;
        int ModuleQN::*count;
    };
    std::array<Resource, 5> resources() const;

    void setUpSection(SectionQN *section, SlotGrid *grid, int index);
    void setUpResources();
    void showGateway();
    void showExpander();
    void showResources();
    void switchExpander(bool exists);
    void changeResource(const Resource &resource, const QString &text);

    std::unique_ptr<Ui::PageQN> ui;
    ModuleQN m_gateway;
    std::optional<ModuleQN> m_expander;
};
