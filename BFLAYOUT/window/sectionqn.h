#pragma once

#include "BFLAYOUT/survey/rows.h"

#include <memory>
#include <optional>
#include <QWidget>

class CoordinateLists;

namespace Ui {
class SectionQN;
}

/// What the later family's page says about one module: the gateway above, or its expander below.
class SectionQN : public QWidget {
    Q_OBJECT
public:
    explicit SectionQN(QWidget *parent = nullptr);
    ~SectionQN() override;

    /// The index, 0 or 1, goes into the names of the controls.
    void setUp(int index, bool bEditAll);

    /// What has no value is not shown.
    struct Details {
        QString type;
        bool addressAndName = false;
        std::optional<bool> survivable;
        std::optional<bool> redundantPsu;
    };
    void showModule(const ModuleQN &module, const Details &details);

    const ModuleQN &module() const { return m_module; }
    void setColorFlag();

    /// Of the widest caption.
    int captionWidth() const;

Q_SIGNALS:
    void ChangeIPAddress();
    void ChangeDescription(const QString &text);
    void ChangeCoordinatesQN(const Place &place);

private:
    std::unique_ptr<Ui::SectionQN> ui;
    std::unique_ptr<CoordinateLists> m_coordinates;
    ModuleQN m_module;
};
