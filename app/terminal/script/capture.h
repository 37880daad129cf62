#pragma once

#include "app/common/state/connectionstate.h"
#include "app/common/state/usersettings.h"

#include <QObject>

/// Keeps what a switch sends: in the LOG file, glbLogFileNo, or during a pre-extraction in glbTempFileNo.
/// It reports its failures itself.
class Capture : public QObject {
    Q_OBJECT
public:
    Capture(ConnectionState &line, const UserSettings &settings);

    bool isOpen() const { return m_line.glbLogFileNo.isOpen(); }

    /// The command "Open File": offers to close a file that is open, then asks for the new one.
    void openAnotherLog();
    void OpenCaptureLog();

    /// Closes the file and rewrites it without control codes and escape sequences.
    void CloseCaptureLog();
    /// Closes it as it is. Does nothing when none is open.
    void closeWithoutRewrite();

    // These three write nothing without a LOG file. The first two leave the text as it belongs there: every line end
    // CR LF, no backspace, no NUL.

    void WriteReceivedTextToLog(QByteArray &text);
    void WriteTelnetTextToLog(QByteArray &text);
    /// The bytes as they are.
    void print_TelnetExtract(const QByteArray &bytes);

    /// How often text has failed to reach the LOG file.
    int losses() const { return m_losses; }

    /// Leaves the text as it has written it. Throws, after its report, when the file cannot be written.
    void CaptureToPreExtraction(QByteArray &text);
    /// Up to where a script has filled its file.
    qint64 place() const { return scriptFile().pos(); }
    /// Drops what has come since. False: it is still there.
    bool cutBack(qint64 place);

    /// The last of what the pre-extraction has received, to be shown.
    const QByteArray &preExtractionText() const { return m_preExtractionText; }
    void clearPreExtractionText();

Q_SIGNALS:
    /// The LOG file was opened or closed; glbLogFileName is its path, or empty.
    void logChanged();
    /// Events do not run between these, nor until logChanged.
    void rewriting(int percent);
    void preExtractionTextChanged();

private:
    QFile &scriptFile() const { return m_line.glbTempFileNo.isOpen() ? m_line.glbTempFileNo : m_line.glbLogFileNo; }
    QString askForPath() const;
    void rewrite(const QString &path);
    void renewLineEnds(QByteArray &text);

    ConnectionState &m_line;
    const UserSettings &m_settings;
    QByteArray m_preExtractionText;
    int m_losses = 0;
    bool m_isAfterReturn = false; // the text received last ended there
};
