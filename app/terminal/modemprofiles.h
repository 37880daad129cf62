#pragma once

#include "app/common/state/connectionstate.h"

/// The values of tModemProfile::iProfile.
namespace ModemProfile {
enum Kind { Custom, V90, V92, Count };
}

/// What the settings store holds for a profile, or its defaults. A guard time that is no number counts as missing.
tModemProfile storedModemProfile(ModemProfile::Kind kind);

/// The profile that was saved last. Of one that does not exist only the number is taken.
void loadProfileInForce(tModemProfile &modem);

/// Also makes it the one in force. Throws PermissionDenied.
void saveModemProfile(const tModemProfile &modem);
