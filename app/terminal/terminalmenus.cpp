#include "app/terminal/terminalmenus.h"

#include "app/common/state/regions.h"
#include "app/terminal/connectionsettings.h"
#include "platform/boxes/boxes.h"
#include "platform/settings/settings.h"
#include "platform/text/text.h"
#include "ui_frmterminal.h"

using namespace Qt::StringLiterals;

namespace {

bool isMaintenance()
{
    const QString setting = Settings(u"Zarvello"_s).text(u"Environment"_s, u"ViewPreExtraction"_s, u"0"_s);
    if (isNumeric(setting))
        return toNumber(setting) == 1;
    dialogs().ask({.text = u"Error while loading Terminal Windows"_s, .icon = Icon::Exclamation});
    return true;
}

void setItemsEnabled(const QWidget &menu, bool enabled)
{
    for (QAction *item : menu.actions()) {
        item->setEnabled(enabled);
        if (const QMenu *submenu = item->menu())
            setItemsEnabled(*submenu, enabled);
    }
}

}

void showOptionalMenus(Ui::frmTerminal &ui, const QString &region)
{
    ui.mnuTest->menuAction()->setVisible(isMaintenance());
    const bool offersListing = isMaintenance() || isEuropeanRegion(region);
    ui.mnuLD22Extract->setVisible(offersListing);
    ui.mnuLD22Extract->setEnabled(offersListing);
}

void showMenusOfKind(Ui::frmTerminal &ui, const tConnection &connection)
{
    const bool isSerial = isSerialKind(connection);
    for (QAction *item : {ui.mnuDialtomodem, ui.mnuOpenLine, ui.mnuCloseLine, ui.mmnuDfltCommand})
        item->setVisible(isSerial);
    for (QAction *item : {ui.mnuserverlogon, ui.mnuConnectIP, ui.mnuDisconnectIP})
        item->setVisible(!isSerial);

    ui.mnuDialtomodem->setEnabled(connection.lgConnType == ConnType::Modem);
    ui.mnuserverlogon->setEnabled(!connection.sServerUserID.isEmpty() && !connection.sServerPassword.isEmpty());
}

void showLinkInMenus(Ui::frmTerminal &ui, bool isClosed)
{
    ui.mnuConnectIP->setEnabled(isClosed);
    ui.mnuDisconnectIP->setEnabled(!isClosed);
}

void setAllMenusEnabled(Ui::frmTerminal &ui, bool enabled)
{
    setItemsEnabled(*ui.menuBar, enabled);
}
