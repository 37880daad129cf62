/*
 * Shows one module of the later family with its expander, slots and resources, and writes back
 * what the user changes. display() reads m_gateway and m_expander from the survey, and the three
 * show methods work from these copies. Edits that may alter other parts of the page go through
 * apply(), which refills it; typed descriptions and counts go through store(), which leaves the
 * boxes and the copies as they are until the next display().
 */
#include "BFLAYOUT/window/pageqn.h"
#include "ui_pageqn.h"

#include "BFLAYOUT/rules/cardedits.h"
#include "BFLAYOUT/rules/gatewayedits.h"
#include "BFLAYOUT/rules/moduleedits.h"
#include "BFLAYOUT/rules/moduletexts.h"
#include "BFLAYOUT/survey/codes.h"
#include "BFLAYOUT/window/look.h"
#include "platform/text/text.h"

using namespace Qt::StringLiterals;

namespace {

constexpr int FirstUtilitySlot = 21;

/// No value: the chassis has no utility card, which holds the power supplies.
std::optional<bool> hasRedundantPsu(const QList<SurveySlot> &slots)
{
    const auto utility = std::ranges::find(slots, FirstUtilitySlot, &SurveySlot::Slot_No);
    return utility == slots.end() ? std::nullopt : std::optional(!utility->MGUPowerSupply2.isEmpty());
}

}

PageQN::PageQN(std::shared_ptr<OpenSurvey> survey, const PageOptions &options)
    : ModulePage(std::move(survey), options)
    , ui(std::make_unique<Ui::PageQN>())
{
    ui->setupUi(this);
    applyLook(this);
    setPager({ui->cmdPreviousQN, ui->lbPageQN, ui->cmdNextQN, u"First item"_s, u"Last item"_s});
    // The order matters: grid(0) must be the grid of the module and grid(1) that of the expander.
    setUpSection(ui->gateway, ui->grdSlotsQNExpsion, 0);
    setUpSection(ui->expander, ui->grdSlotsQNExpder, 1);
    setUpResources();
    ui->fraSlots->setFixedWidth(ui->grdSlotsQNExpsion->sizeHint().width() + 2 * ui->slotRows->contentsMargins().left());
    connect(ui->chkExpderExist, &QCheckBox::clicked, this, &PageQN::switchExpander);
}

PageQN::~PageQN() = default;

std::array<PageQN::Resource, 5> PageQN::resources() const
{
    // Ties a box to the column its number is written to and the member it is read from, so that
    // showing and editing use the same table.
    return {{{ui->txtMGConfPorts, "ConferencePorts", &ModuleQN::ConferencePorts},
        {ui->txtMGMUSCON, "MUSCON", &ModuleQN::MUSCON}, {ui->txtMGRANCON, "RANCON", &ModuleQN::RANCON},
        {ui->txtMGTDMused, "TDMConfigured", &ModuleQN::TDMConfigured},
        {ui->txtMGDSPAvail, "DSPAvailable", &ModuleQN::DSPAvailable}}};
}

void PageQN::setUpSection(SectionQN *section, SlotGrid *grid, int index)
{
    section->setUp(index, options().bEditAll);
    grid->setUp(QN, index, [this](const SurveySlot &slot) { return LoadCardChoicesQN(survey(), slot); });
    addGrid(grid);

    // The section is asked for its module when the signal comes, so after a turn of the page the
    // edit goes to the module then shown.
    connect(section, &SectionQN::ChangeIPAddress, this,
        [this, section] { apply([&] { return ChangeIPAddress(survey(), section->module()); }); });
    connect(section, &SectionQN::ChangeDescription, this, [this, section](const QString &text) {
        store([&] {
            survey().updateModule(section->module().ModuleID, {{"Description", text}});
            return true;
        });
    });
    connect(section, &SectionQN::ChangeCoordinatesQN, this, [this, section](const Place &place) {
        Q_EMIT status({});
        apply([&] {
            ChangeCoordinates(survey(), section->module().ModuleID, place);
            return true;
        });
    });
}

void PageQN::setUpResources()
{
    connect(ui->chkMGDedicated, &QCheckBox::clicked, this, [this] {
        Q_EMIT status({});
        apply([this] {
            SwitchDedicatedMG(survey(), m_gateway);
            return true;
        });
    });
    ui->resources->setColumnMinimumWidth(0, ui->gateway->captionWidth());
    // The array lasts only for this loop, so the slots below take their own copy of the resource.
    for (const Resource &resource : resources()) {
        resource.box->setFixedWidth(fontMetrics().horizontalAdvance(u'0') * 10);
        connect(resource.box, &QLineEdit::textEdited, this,
            [this, resource](const QString &text) { changeResource(resource, text); });
        // A box that is left shows the number that was made of its text.
        connect(resource.box, &QLineEdit::editingFinished, this, [this, resource] {
            // Read anew from the survey, since changeResource() stores without a display() and
            // m_gateway still has the old number.
            resource.box->setText(QString::number(turnTo(survey().rsModulesQN()).*resource.count));
        });
    }
}

void PageQN::display()
{
    m_gateway = turnTo(survey().rsModulesQN());
    m_expander = expanderOf(survey(), m_gateway);
    showGateway();
    showExpander();
    showResources();
}

void PageQN::setColorFlagQN(bool bForExpander)
{
    (bForExpander ? ui->expander : ui->gateway)->setColorFlag();
}

void PageQN::showGateway()
{
    const QList<SurveySlot> slots = gatewaySlots(survey(), m_gateway);
    // Survivable has no value for a call server, and redundantPsu none while there is an expander
    // or when the utility slot is not in the list.
    ui->gateway->showModule(m_gateway,
        {.type = typeText(m_gateway, options().MGXpecEngCode),
            .addressAndName = survey().iSystemSize() == Large,
            .survivable = isCallServer(m_gateway) ? std::nullopt : std::optional(m_gateway.IsSurvivable),
            .redundantPsu = m_expander ? std::nullopt : hasRedundantPsu(slots)});

    const bool xpec = isXpec(m_gateway, options().MGXpecEngCode);
    ui->lblXPECNote1->setVisible(xpec);
    ui->lblXPECNote2->setVisible(xpec);
    ui->grdSlotsQNExpsion->setVisible(!xpec);
    ui->grdSlotsQNExpsion->showSlots(slots);
}

void PageQN::showExpander()
{
    const bool xpec = isXpec(m_gateway, options().MGXpecEngCode);
    ui->chkExpderExist->setVisible(!xpec && m_gateway.Type != eModuleKindQN::Cabinet);
    ui->chkExpderExist->setText(isCallServer(m_gateway) ? u"Duplicate Call Server"_s : u"Expander exists"_s);
    ui->chkExpderExist->setChecked(m_expander.has_value());

    const bool shown = m_expander && !xpec;
    for (QWidget *part : std::initializer_list<QWidget *>{ui->Line3QN_0, ui->expander, ui->grdSlotsQNExpder})
        part->setVisible(shown);
    if (!shown) {
        // Emptied as well as hidden, so that the grid does not keep the slots of the module shown
        // before.
        ui->grdSlotsQNExpder->showSlots({});
        return;
    }
    ui->expander->showModule(*m_expander,
        {.type = typeText(*m_expander, options().MGXpecEngCode),
            .addressAndName = m_gateway.Type == eModuleKindQN::CallServer && survey().iSystemSize() == Large});
    ui->grdSlotsQNExpder->showSlots(survey().slotsOf(m_expander->ModuleID));
}

void PageQN::showResources()
{
    // The check box needs a large system and a module that is no call server; one that is already
    // dedicated shows its counts even without the box.
    const bool offered = survey().iSystemSize() == Large && !isCallServer(m_gateway);
    const bool dedicated = m_gateway.IsDedicated == 1;
    ui->Line3QN_1->setVisible(offered || dedicated);
    ui->chkMGDedicated->setVisible(offered);
    ui->chkMGDedicated->setChecked(m_gateway.IsDedicated != 0);
    ui->chkMGDedicated->setEnabled(m_gateway.DedicatedUpdatable);
    ui->fraResources->setVisible(dedicated);
    for (const Resource &resource : resources()) {
        const int count = m_gateway.*resource.count;
        // setText() would move the cursor to the end and clear the undo history, so it is spared
        // when nothing changes.
        if (const QString text = QString::number(count); resource.box->text() != text)
            resource.box->setText(text);
        // The MUSCON box stays open while its count is above 0, even where DedicatedUpdatable
        // closes the others.
        resource.box->setEnabled(m_gateway.DedicatedUpdatable || (resource.box == ui->txtMGMUSCON && count > 0));
    }
}

void PageQN::switchExpander(bool exists)
{
    Q_EMIT status({});
    apply([&] {
        // Gives false when the page already has what the click asks for; apply() still sets the
        // tick anew. Past this line, an exists of false also means that m_expander holds a value.
        if (exists == m_expander.has_value())
            return false;
        if (exists)
            insertExpander(survey(), m_gateway, options().MGExpanderEngCode);
        else
            deleteExpander(survey(), *m_expander);
        return true;
    });
}

void PageQN::changeResource(const Resource &resource, const QString &text)
{
    // Two tests, since a text may yield a count and still not be numeric: it is then stored with a
    // warning. Without a count nothing is stored, the earlier number stays, and the box shows it
    // again when left.
    const std::optional<int> count = typedCount(text);
    const bool music = resource.box == ui->txtMGMUSCON;
    QStringList notes;
    if (!count || !isNumeric(text))
        notes.append(u"Warning: Value must be numeric"_s);
    if (count && music)
        notes.append(u"Value split across cards in module"_s);
    Q_EMIT status(notes.join(u" - "_s));
    if (!count)
        return;

    // Not apply(): a refill at each keystroke could replace the text being typed by the number
    // made of it.
    store([&] {
        if (music)
            ChangeMUSCONValue(survey(), m_gateway, *count);
        else
            survey().updateModule(m_gateway.ModuleID, {{resource.column, *count}});
        return true;
    });
}
