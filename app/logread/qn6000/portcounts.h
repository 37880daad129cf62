#pragma once

#include "app/common/state/loadedsite.h"
#include "app/common/state/partcodes.h"

// Ports and telephones by media gateway and card. A unit on a gateway that is not in the table fails its reader.

// Only gateways that are up count.

/// Connections for recorded announcements. Fails with 514.
void CountRanConPerGateway(const QString &logFile, QList<tGatewayShelf> &gateways);

/// Music connections. The switch lists their ports; the used licences are spread over these. Fails with 515.
void CountMusConPerGateway(
    const QString &logFile, int usedLicences, QList<tGatewayShelf> &gateways, QStringList &warnings);

/// Voice gateway units, also by daughterboard. Warns of daughterboards that are out of order. Fails with 516.
void CountDspPerGateway(const QString &logFile, const PartCodes &codes, LoadedSite &site);

/// Tone receivers, and how many more the cards hold. On a large Dravona the shelves get the count. Fails with 524.
void CountDtrPerGateway(const QString &logFile, LoadedSite &site);

// Gateways count whether they are up or not.

/// Fails with 517.
void CountTdmPortsPerGateway(const QString &logFile, QList<tGatewayShelf> &gateways);

/// Fails with 522.
void CountConferencePortsPerGateway(const QString &logFile, QList<tGatewayShelf> &gateways);

/// Wireless telephones. Where the count differs from the used licences, those of type DCS belong to it, too. Fails with
/// 538, also when more than two gateways that are up have any.
void CountDectUnitsPerGateway(const QString &logFile, int usedLicences, QList<tGatewayShelf> &gateways);

/// Adds those of type DCS, if the count then agrees with the licences. Otherwise it fails with 538, unless the missing
/// ones may be on a gateway that is down.
void CountDectUnitsFromDcsPrints(const QString &logFile, int usedLicences, QList<tGatewayShelf> &gateways);

/// Telephones that visitors may use. Fails with 539, also for the two reasons above.
void CountDectVisitorsPerGateway(const QString &logFile, int usedLicences, QList<tGatewayShelf> &gateways);

/// Warns of music connections and wireless telephones that have licences, but no gateway that is up.
void WarnOfUncountedPorts(LoadedSite &site);

/// Virtual telephones of the types 5611 and 5612. Fails with 537.
void ReadVirtualOfficeSets(const QString &logFile, SiteGateways &site);
