#pragma once

// Numbers that the records, the databases and the scripts share. The records keep them as plain numbers.

enum eSystemSize { UnknownSize = 0, Small = 1, Large = 2 };

enum eSystemModel { UnknownModel = 0, Z1 = 1, QN = 2 };

/// Whether a media gateway is linked to the system.
namespace eGatewayStatus {
enum { Up = 1, Down = 2 };
}

namespace eGatewayType {
enum { NotSet = 0, SSC = 1, MGC = 2, MGX = 3, BG3510 = 4, MGS = 5 };
}

/// What the site survey does with a card slot.
namespace eActionSlot {
enum { None = 1, ToUpdate = 2, MSDLPlaceHolder = 3, Reserved = 4 };
}
