/*
 * Shows one module of type ModuleQN and passes the user's edits on as signals, without changing
 * the module itself. setUp adapts the controls once to the section's place on the page. After
 * that, showModule refills them from a module and keeps a copy, which module() and setColorFlag
 * use later.
 */
#include "BFLAYOUT/window/sectionqn.h"
#include "ui_sectionqn.h"

#include "BFLAYOUT/rules/moduletexts.h"
#include "BFLAYOUT/window/coordinatelists.h"

using namespace Qt::StringLiterals;

namespace {

constexpr Place LastPlaceQN{.Row = 50, .Col = 50, .Tier = 50};

// Without an answer both labels disappear. The value text then becomes "No", but it stays hidden.
void showAnswer(QLabel *caption, QLabel *value, std::optional<bool> answer)
{
    caption->setVisible(answer.has_value());
    value->setVisible(answer.has_value());
    value->setText(answer == true ? u"Yes"_s : u"No"_s);
}

}

SectionQN::SectionQN(QWidget *parent)
    : QWidget(parent)
    , ui(std::make_unique<Ui::SectionQN>())
{
    ui->setupUi(this);
    m_coordinates = std::make_unique<CoordinateLists>(std::array{ui->lbRowQN, ui->lbColQN, ui->lbTierQN},
        std::array{ui->cboRowQN, ui->cboColQN, ui->cboTierQN}, LastPlaceQN);
    connect(m_coordinates.get(), &CoordinateLists::chosen, this, &SectionQN::ChangeCoordinatesQN);
    connect(ui->lbIPAddressQNtxt, &ValueLabel::changeWanted, this, &SectionQN::ChangeIPAddress);
    connect(ui->txtModuleDescriptionQN, &QLineEdit::textEdited, this, &SectionQN::ChangeDescription);
}

SectionQN::~SectionQN() = default;

void SectionQN::setUp(int index, bool bEditAll)
{
    // Both sections come from the same form, so the index keeps their names apart: lbRowQN becomes
    // lbRowQN_1 for index 1. Names with "qt_" belong to Qt's own inner widgets and stay as they
    // are.
    for (QWidget *control : findChildren<QWidget *>())
        if (!control->objectName().isEmpty() && !control->objectName().startsWith(u"qt_"))
            control->setObjectName(u"%1_%2"_s.arg(control->objectName()).arg(index));
    if (bEditAll)
        ui->lbIPAddressQNtxt->makeEditable(ValueLabel::DoubleClick);
    if (index != 0) {
        showAnswer(ui->lbSurvivableQN, ui->lbSurvivableQNtxt, {});
        showAnswer(ui->lbPowerSupply2, ui->lbPowerSupply2txt, {});
    }

    // The values stand in one line on every page, whichever captions show.
    ui->identity->setColumnMinimumWidth(0, captionWidth());
    ui->identity->setColumnMinimumWidth(1, fontMetrics().horizontalAdvance(u'0') * 26);
}

void SectionQN::showModule(const ModuleQN &module, const Details &details)
{
    m_module = module;
    ui->lbModuletxtQN->setText(moduleText(module));
    ui->lbTypetxtQN->setText(details.type);
    ui->lbEngCodetxtQN->setText(module.EngCode);
    ui->lbIPAddressQNtxt->setText(module.IPAddress);
    // Setting the same text again would move the cursor to the end while the user types.
    // ChangeDescription hangs on textEdited, which setText does not emit, so refilling the field
    // reports no edit.
    if (ui->txtModuleDescriptionQN->text() != module.Description)
        ui->txtModuleDescriptionQN->setText(module.Description);
    for (QWidget *control : std::initializer_list<QWidget *>{
             ui->lbIPAddressQN, ui->lbIPAddressQNtxt, ui->lbModuleDescriptionQN, ui->txtModuleDescriptionQN})
        control->setVisible(details.addressAndName);
    showAnswer(ui->lbSurvivableQN, ui->lbSurvivableQNtxt, details.survivable);
    showAnswer(ui->lbPowerSupply2, ui->lbPowerSupply2txt, details.redundantPsu);
    m_coordinates->show(module);
}

void SectionQN::setColorFlag()
{
    m_coordinates->setColorFlag(m_module);
}

int SectionQN::captionWidth() const
{
    // The size hint comes from the caption's text, so it holds while the label is hidden, too.
    return ui->lbModuleDescriptionQN->sizeHint().width();
}
