#pragma once

#include "app/common/state/partcodes.h"
#include "app/common/state/sitegateways.h"

/// Whether a gateway serves trunks, music and the like.
bool IsGatewayDedicated(const PartCodes &codes, const tGatewayShelf &gateway);

/// Whether the user may change that, since neither cards nor ports tell for certain.
bool IsGatewayDedicatedUpdatable(const PartCodes &codes, const tGatewayShelf &gateway);

/// Whether the card in some slot contains one of these texts.
bool GatewayHasAnyCard(const tGatewayShelf &gateway, const QStringList &cards);
