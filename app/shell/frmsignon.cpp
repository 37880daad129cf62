#include "app/shell/frmsignon.h"

#include "platform/settings/settings.h"

using namespace Qt::StringLiterals;

frmSignOn::frmSignOn(const QString &version, Use use, QWidget *owner)
    : FormWindow(owner, (use == About ? Qt::Dialog : Qt::SplashScreen) | Qt::FramelessWindowHint)
{
    setupUi(this);
    lbZVVersion->setText(u">Zarvello Ver."_s + version);
    const QString patch = u"Patch"_s + QString(version).remove(u'.');
    lbPatch->setText(Settings(u"Zarvello"_s).text(u"Install"_s, patch)); // written by the installation
    lbPatch->setVisible(!lbPatch->text().isEmpty());

    cmd_OK->setVisible(use == About);
    setDefaultButton(cmd_OK);
    setCancelButton(cmd_OK);
    layout()->setSizeConstraint(QLayout::SetFixedSize);
    connect(cmd_OK, &QPushButton::clicked, this, [this] { unload(); });
}
