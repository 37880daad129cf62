#pragma once

#include <array>
#include <QString>

/// Contact details of the program's user.
class clsUser {
public:
    /// Asks for the three details. False when the e-mail address is still not valid after six attempts.
    bool UpdateDetails();

    bool IsEmailValid() const;

    QString sName;
    QString sCompanyName;
    QString sEmailAddress;
};

/// Font of reports and listings.
struct tPrinterFont {
    QString sFontName = QStringLiteral("Courier");
    bool bFontBold = false;
    bool bFontItalic = false;
    int iFontSize = 8;
};

/// Places in glbDefaultPaths.
namespace DefaultPath {
enum Position { LogFiles, OrderFiles, SummaryReports, DetailedReports, AddressBook, Count };
}

/// The system defaults.
struct UserSettings {
    clsUser glbUser;
    std::array<QString, DefaultPath::Count> glbDefaultPaths; // by DefaultPath::Position
    QString glbLogExtension = QStringLiteral("LOG");
    int glbMaxBuffer = 1000; // of the telnet reader
    tPrinterFont glbPrinterFont;
    QString glbSiteLocation;
    int glbFbpReference = 0; // packaging reference of the site, 0 to 3
    QString glbSiteRegion;
    bool glbUkJwSite = false; // the site location is "U.K. - JW"
};
