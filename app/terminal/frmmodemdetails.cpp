#include "app/terminal/frmmodemdetails.h"

#include "app/terminal/modemprofiles.h"
#include "platform/boxes/boxes.h"
#include "platform/error/error.h"
#include "platform/text/text.h"
#include "platform/text/typed.h"
#include "platform/windows/windows.h"
#include "ui_frmmodemdetails.h"

#include <QButtonGroup>

using namespace Qt::StringLiterals;

namespace {

/// Empty: the text is a guard time.
QString faultOfGuardTime(const QString &text)
{
    if (!isNumeric(text) || typedNumber(text) < std::numeric_limits<qint32>::min())
        return u"Guard Time must contain a numeric value"_s;
    return typedNumber(text) > 10000 ? u"Guard Time can not exceed 10 seconds"_s : QString();
}

class frmModemDetails : public FormWindow, private Ui::frmModemDetails {
public:
    frmModemDetails(tModemProfile &modem, QWidget *owner);

private:
    void LoadModemProfile(int profile);
    void confirm();

    tModemProfile &m_modem;
    QButtonGroup optModemProfile;
};

frmModemDetails::frmModemDetails(tModemProfile &modem, QWidget *owner)
    : FormWindow(owner, Qt::Dialog | Qt::CustomizeWindowHint | Qt::WindowTitleHint)
    , m_modem(modem)
{
    setupUi(this);
    layout()->setSizeConstraint(QLayout::SetFixedSize);
    originate->setFixedHeight(3 * originate->fontMetrics().lineSpacing() + 12);
    optModemProfile.addButton(optModemProfile_0, ModemProfile::Custom);
    optModemProfile.addButton(optModemProfile_1, ModemProfile::V90);
    optModemProfile.addButton(optModemProfile_2, ModemProfile::V92);

    connect(&optModemProfile, &QButtonGroup::idToggled, this, [this](int profile, bool isChosen) {
        if (isChosen)
            LoadModemProfile(profile);
    });
    connect(cmdOK, &QPushButton::clicked, this, &frmModemDetails::confirm);
    connect(cmdCancel, &QPushButton::clicked, this, [this] { unload(); });
    setDefaultButton(cmdOK);
    setCancelButton(cmdCancel);

    const bool isKnown = modem.iProfile >= 0 && modem.iProfile < ModemProfile::Count;
    QAbstractButton *inForce = optModemProfile.button(isKnown ? modem.iProfile : ModemProfile::Custom);
    inForce->setChecked(true);
    inForce->setFocus();
}

void frmModemDetails::LoadModemProfile(int profile)
{
    const tModemProfile stored = storedModemProfile(static_cast<ModemProfile::Kind>(profile));
    dial_pre->setText(stored.sDialPrefix);
    dial_suf->setText(stored.sDialSuffix);
    hangup_pre->setText(stored.sHangupPrefix);
    hangup_suf->setText(stored.sHangupSuffix);
    originate->setPlainText(stored.sInit);
    GuardTime->setText(numberText(stored.lgGuardTime));
    for (QWidget *box :
        std::initializer_list<QWidget *>{dial_pre, dial_suf, hangup_pre, hangup_suf, originate, GuardTime})
        box->setEnabled(profile == ModemProfile::Custom);
}

void frmModemDetails::confirm()
{
    if (const QString fault = faultOfGuardTime(GuardTime->text()); !fault.isEmpty()) {
        dialogs().ask({.text = fault, .icon = Icon::Exclamation});
        GuardTime->setFocus();
        return;
    }
    const tModemProfile chosen{.sDialPrefix = dial_pre->text().toUpper(),
        .sDialSuffix = dial_suf->text().toUpper(),
        .sHangupPrefix = hangup_pre->text().toUpper(),
        .sHangupSuffix = hangup_suf->text().toUpper(),
        .sInit = originate->toPlainText().trimmed().toUpper(),
        .lgGuardTime = toInt32(toNumber(GuardTime->text())),
        .iProfile = optModemProfile.checkedId()};
    try {
        saveModemProfile(chosen);
    } catch (const Error &failure) {
        dialogs().ask({.text = failure.description, .icon = Icon::Exclamation});
        return;
    }
    m_modem = chosen;
    unload();
}

}

void showModemCommands(tModemProfile &glbModem, QWidget *owner)
{
    FormSlot<frmModemDetails> window;
    window.load(glbModem, owner)->showModal();
}
