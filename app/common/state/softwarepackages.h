#pragma once

#include <QLatin1StringView>

/// A software package as the switch lists it: "SUPP    131".
struct SoftwarePackage {
    int number;
    QLatin1StringView name = {}; // none: the number tells enough

    bool operator==(const SoftwarePackage &) const = default;
};

/// Packages that tell something about the system.
namespace Package {

// Defence Switched Network software has these three.
inline constexpr SoftwarePackage ATVN{68, QLatin1StringView("ATVN")};
inline constexpr SoftwarePackage ACDR{69, QLatin1StringView("ACDR")};
inline constexpr SoftwarePackage SLP{106, QLatin1StringView("SLP")};

// In region CALA, software without it comes from North America.
inline constexpr SoftwarePackage SUPP{131, QLatin1StringView("SUPP")};

// The largest Dravona has one of the two.
inline constexpr SoftwarePackage Z1_8{298};
inline constexpr SoftwarePackage Z1_8C{299};

// Caller identification: CLASS telephones need one of the two.
inline constexpr SoftwarePackage CNUMB{332, QLatin1StringView("CNUMB")};
inline constexpr SoftwarePackage CNAME{333, QLatin1StringView("CNAME")};

inline constexpr SoftwarePackage NMCE{364, QLatin1StringView("NMCE")}; // Vocalane ports
inline constexpr SoftwarePackage FibreRing{365}; // between network groups
inline constexpr SoftwarePackage MSMN{370, QLatin1StringView("MSMN")};

// The package of media gateways has one of these names.
inline constexpr SoftwarePackage GatewayModules[] = {
    {390, QLatin1StringView("SBO")}, {390, QLatin1StringView("BMG")}, {390, QLatin1StringView("BO")}};

// Two call servers
inline constexpr SoftwarePackage GRPRIM{404, QLatin1StringView("GRPRIM")};
inline constexpr SoftwarePackage GRSEC{405, QLatin1StringView("GRSEC")};
inline constexpr SoftwarePackage HighAvailability{410};

}
