#pragma once

#include "app/common/state/program.h"
#include "app/terminal/script/capture.h"
#include "app/terminal/script/console.h"
#include "app/terminal/transports.h"
#include "platform/windows/windows.h"

#include <memory>

class frmCancelSend;

/// The console to a switch: its display, the line behind it, and the commands that run over that line.
///
/// It never closes under a command that still runs. Asked to, it cancels a running script and stays, or else breaks
/// off all waits and closes when the command has returned. Whoever has loaded it hears of the end by `unloaded`.
class frmTerminal : public FormWindow, public Console {
    Q_OBJECT
public:
    /// The items of the Test menu.
    enum Shortcut { Large, VEL2, QNLarge, QNSmall };
    Q_ENUM(Shortcut)

    explicit frmTerminal(Program &program);
    ~frmTerminal() override;

    void opened() override;

    Transports &lines();
    Capture &capture();

    /// Opens the line of the current connection, or leaves it open, and sets the menus for its kind. The window is not
    /// shown. Telnet and rlogin take up to 20 seconds; SSH goes on by itself.
    /// False: it failed, and the user has been told; or the window was closed meanwhile.
    bool openConnection();

    void clearDisplay();

    /// Loads a section of the script file and runs it. False: it could not be loaded, failed or was cancelled, and
    /// glbExtractInterrupted is set.
    bool runSection(const QString &name);

    /// While it is on, the sections' answers go to glbTempFileNo and to a box of their own, which starts empty.
    void setPreExtraction(bool on);

    /// The first line of the progress window.
    void setProgressText(const QString &text);

    /// Shows what has been received and not been taken, without capturing it.
    void drainToDisplay();

    void DisableAllMenus() override;
    void EnableAllMenus() override;
    void StartTiming() override;
    void StopTiming();

Q_SIGNALS:
    // The menu commands that others carry out. The window has hidden itself before the first.
    void propertiesRequested();
    void addressBookRequested();

    // These are runs: connect them directly. Until the handler returns no other run starts and the window stays.
    void dataExtractionRequested();
    void ld22ExtractionRequested();
    void shortcutRequested(frmTerminal::Shortcut shortcut);

protected:
    bool queryUnload(CloseReason reason) override;

private:
    void showReceived(const QByteArray &bytes) override;
    void setPanel(Panel panel, const QString &text) override;
    void runStarted(const QString &waitingFor, int commandCount) override;
    void commandReached(int number) override;
    void showBuffer(const QByteArray &text) override;
    void runEnded() override;
    void OpenLine() override;
    bool insertsAsciiDelay() const override;
    bool ignoresLineFeed() const override;
    bool isClosing() const override;

    void buildStatusBar();
    void connectCommands();
    void connectRuns();
    void connectLines();
    void connectCapture();
    void loadCustomScripts();
    frmCancelSend &progress();

    /// Keeps the window from closing under the work.
    void carryOut(const std::function<void()> &work);
    /// The same, unless another run is under way.
    void startRun(const std::function<void()> &run);

    bool openLineOfConnection();
    void showSerialPort(bool isOpen);
    void showLink();
    void showLog();
    void tick();
    void closeWithLink();
    void cancelForClosing();
    bool drainSerialPort();
    void tidyUp();

    struct Data;
    std::unique_ptr<Data> d;
};
