#pragma once

#include "app/common/state/codes.h"
#include "BFLAYOUT/survey/rows.h"
#include "BFLAYOUT/window/cardeditors.h"
#include "platform/windows/grid.h"

#include <functional>
#include <optional>

/// The slots of one module, a row for each, with an editor over the card of the slot that the user has entered.
class SlotGrid : public Grid {
    Q_OBJECT
public:
    explicit SlotGrid(QWidget *parent = nullptr);

    using CardChoices = std::function<QStringList(const SurveySlot &)>;
    void setUp(eSystemModel family, int editorIndex, const CardChoices &choices);

    enum Content { Cards, JunctionBoards };

    /// The current row stays, as far as there is one; at first it is the top one. So does the editor, if its slot is
    /// still there as it knows it.
    void showSlots(const QList<SurveySlot> &slots, Content content = Cards);

    /// Opens the editor that the current slot takes.
    void enterSlot();
    void validateEditor() { m_editors.validate(); }
    void hideEditor();

    /// With the heading.
    int heightFor(int slots) const;
    QSize sizeHint() const override;
    QSize minimumSizeHint() const override;

Q_SIGNALS:
    void editorOpened();
    void cardEntered(int slotId, const QString &card);
    void status(const QString &text);

protected:
    void focusInEvent(QFocusEvent *event) override;
    void focusOutEvent(QFocusEvent *event) override;
    void keyPressEvent(QKeyEvent *event) override;
    void paintEvent(QPaintEvent *event) override;
    void resizeEvent(QResizeEvent *event) override;

private:
    void showHeading();
    void showSlot(int row, const SurveySlot &slot);
    std::optional<SurveySlot> currentSlot() const;
    void openEditorIfNone();
    void enterClickedSlot(int row);

    eSystemModel m_family = Z1;
    CardChoices m_choices;
    CardEditors m_editors;
    QList<SurveySlot> m_slots;
    Content m_content = Cards;
    SurveySlot m_edited; ///< good while an editor is open
    bool bRefreshing = false;
};
