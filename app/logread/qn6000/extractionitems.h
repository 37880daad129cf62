#pragma once

#include "app/common/state/sitegateways.h"

// What the data extraction asks a large QN 6000 about, one command for each item: gateways as "004 0", their cards as
// "004 0 07". Lists for prints that the switch need not make hold the one item "abord".

/// Cards that are still to be identified: those in no other list.
QStringList BuildIdcForIpeList(const QList<tGatewayShelf> &gateways, const QStringList &msdlDevices,
    const QStringList &tmdiDevices, const QStringList &mispCards);

QStringList BuildTnForMgList(const QList<tGatewayShelf> &gateways);

/// Gateways that may have DECT units.
QStringList BuildTnForDectList(const QList<tGatewayShelf> &gateways, bool hasWirelessSets);

/// Phantom gateways, which hold the visitors among the DECT units.
QStringList BuildTnForVDectList(const QList<tGatewayShelf> &gateways, bool hasWirelessSets);

/// Controllers that may have daughterboards, each followed by its ports.
QStringList BuildTnForDspDbList(const QList<tGatewayShelf> &gateways);
