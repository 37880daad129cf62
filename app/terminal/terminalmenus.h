#pragma once

#include "app/common/state/connectionstate.h"

namespace Ui {
class frmTerminal;
}

// Which of the terminal's menu items are shown and enabled.

/// The Test menu and the LD22 extraction are for maintenance, the second also for two regions.
void showOptionalMenus(Ui::frmTerminal &ui, const QString &region);

void showMenusOfKind(Ui::frmTerminal &ui, const tConnection &connection);

/// One of the two commands for a telnet, rlogin or SSH link.
void showLinkInMenus(Ui::frmTerminal &ui, bool isClosed);

/// Every menu and item, whatever it was before. Hidden ones stay hidden.
void setAllMenusEnabled(Ui::frmTerminal &ui, bool enabled);
