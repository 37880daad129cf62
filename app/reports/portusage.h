#pragma once

#include "app/common/state/loadedsite.h"
#include "app/common/state/partcodes.h"

// Ports on the network equipment of a large system.

/// Report: "12  (3 card(s))" where cards are counted, and "N/A" when the LOG file lacks the prints.
/// Header, for the order file: "12", and "0".
enum class PortsForm { Report, Header };

QString GetMsdlAvailablePortsText(const LoadedSite &site, const PartCodes &codes, PortsForm form);
QString GetDtrAvailablePortsText(const LoadedSite &site, PortsForm form);
QString GetMispAvailablePortsText(const LoadedSite &site, PortsForm form);
QString GetSdiConfiguredPortsText(const LoadedSite &site, PortsForm form);
QString GetDchiConfiguredPortsText(const LoadedSite &site, PortsForm form);
