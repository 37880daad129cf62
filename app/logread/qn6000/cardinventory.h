#pragma once

#include "app/common/state/loadedsite.h"

// What the call server knows of its cards and links.

/// The inventory of cards. A site may have none. Fails with 545.
void ReadInventoryCards(const QString &logFile, QStringList &inventory);

/// Replaces the list by the trimmed lines of a section, none where that is missing. Fails with 545.
void ReadSectionLines(const QString &logFile, QStringView section, QStringList &lines);

/// The code of the last card of a kind that the inventory has for a gateway; empty: it has none.
QString FindInventoryCard(const QStringList &inventory, const tGatewayShelf &gateway, QStringView kind);

/// Gives gateways their utility card and its power supplies.
void AssignGatewayProcessorCards(LoadedSite &site);

/// The addresses of the call server's two sides. Fails with 523.
void ReadCallServerIpAddress(const QString &logFile, std::array<tElnkLine, 2> &links, QStringList &warnings);
