#pragma once

#include "platform/components/components.h"
#include "platform/windows/windows.h"
#include "PORTSETTINGS/export.h"

class QButtonGroup;
class QComboBox;
class QVariant;

/// Lets the user choose the settings of a serial link. The window opens without blocking its caller.
///
/// Codes: parity "n", "e", "o", "m" or "s"; flow control 0 none, 1 Xon/Xoff, 2 RTS, 3 both; echo 0 on, 1 off.
class PORTSETTINGS_EXPORT clsPort : public Component {
    Q_OBJECT
public:
    clsPort();
    ~clsPort() override;

    /// The settings that the window starts with.
    void Initialize(int PortNo, int Bauds, int Databits, const QString &Parity, double StopBit, int Flow, int Echo,
        bool bForce7Bits);
    void Show();
    void closeWindow() override;

    /// nullptr: no window is open.
    QWidget *UserInterfacehWnd() const;

    QString Caption;
    QString CallingApplicationName; ///< application whose preferred settings "Reset to Defaults" takes

    // What the window shows.
    bool IsVisiblePortNo = false;
    bool IsVisibleCommonSet = false; ///< rate, data bits, parity and stop bits
    bool IsVisibleFlow = false;
    bool IsVisibleEcho = false;
    bool IsVisibleForce7Bit = false;
    bool IsVisibleResetButton = false;

    bool bChangedOccured = false; ///< an OK changed a setting; stays true from then on

Q_SIGNALS:
    /// OK was pressed; the window closes next.
    void UpdatePortSettings(int PortNo, int Bauds, int Databits, const QString &Parity, double StopBit, int Flow,
        int Echo, bool bForce7Bits);
    void ExitingPortSettings(CloseReason UnloadMode);

private:
    struct Link {
        int PortNo = 0;
        int Bauds = 0;
        int Databits = 0;
        QString Parity;
        double StopBit = 0;
        int Flow = 0;
        int Echo = 0;
        bool operator==(const Link &) const = default;
    };
    struct Window;

    void openWindow();
    void showGroups();
    void showEntry(QComboBox *list, const QVariant &setting, const QString &name);
    void showOption(const QButtonGroup *options, int Link::*setting, const QString &name);
    void warnAbout(const QString &name) const;
    void accept();
    void resetToPreferred();

    std::unique_ptr<Window> m_window;
    Link m_link;
    bool m_bForce7Bits = false;
};

/// Makes the class known as "zvPortSetting80.clsPort".
PORTSETTINGS_EXPORT void registerPortSettingsLibrary();
