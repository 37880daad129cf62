#include "app/terminal/script/capture.h"

#include "app/terminal/script/logrewriter.h"
#include "platform/boxes/boxes.h"
#include "platform/error/error.h"
#include "platform/files/files.h"
#include "platform/windows/windows.h"

#include <QDir>
#include <QFileInfo>

using namespace Qt::StringLiterals;

namespace {

constexpr qsizetype LongestPreExtractionText = 16000;
constexpr qsizetype PreExtractionCut = 4096;
constexpr qint64 RewriteBlock = 256 * 1024;

Error failureOf(const QFile &file)
{
    return Error::ofFile(Error::PermissionDenied, file.fileName(), file.errorString());
}

QString numberAndText(const Error &failure)
{
    return u"%1\r%2"_s.arg(QString::number(failure.number), failure.description);
}

QByteArray withBackspacesApplied(const QByteArray &text)
{
    QByteArray rest;
    for (const char character : text) {
        if (character == '\b')
            rest.chop(1);
        else
            rest += character;
    }
    return rest;
}

}

Capture::Capture(ConnectionState &line, const UserSettings &settings)
    : m_line(line)
    , m_settings(settings)
{
}

void Capture::openAnotherLog()
{
    if (isOpen()) {
        const QString path = QDir::toNativeSeparators(m_line.glbLogFileNo.fileName());
        if (dialogs().ask({.text = u"File already opened\rDo you want to close %1 first"_s.arg(path),
                .icon = Icon::Question,
                .buttons = Buttons::YesNo})
            != Answer::Yes)
            return;
        CloseCaptureLog();
    }
    OpenCaptureLog();
}

QString Capture::askForPath() const
{
    for (;;) {
        const QString path = QDir::toNativeSeparators(dialogs().saveFile({.title = u"Open Communications Log File"_s,
            .filter =
                u"%1 Files (*.%1)|*.%1|All files (*.*)|*.*|Text Files (*.TXT)|*.txt"_s.arg(m_settings.glbLogExtension),
            .folder = m_settings.glbDefaultPaths[DefaultPath::LogFiles]}));
        if (mayWriteOver(path))
            return path;
    }
}

void Capture::OpenCaptureLog()
{
    const QString path = askForPath();
    if (path.isEmpty())
        return;

    // Unbuffered: a failure shows at once, and what has come is in the file whatever becomes of the program.
    QFile &log = m_line.glbLogFileNo;
    log.close();
    log.setFileName(path);
    if (!log.open(QIODevice::WriteOnly | QIODevice::Unbuffered)) {
        dialogs().ask({.text = u"Error opening the file: "_s + numberAndText(failureOf(log)),
            .title = QCoreApplication::applicationName()});
        return;
    }
    m_line.glbLogFileName = path;
    Q_EMIT logChanged();
}

void Capture::CloseCaptureLog()
{
    try {
        if (!isOpen())
            throw Error::own(200, u"Can not close LOG file. File is already close"_s);
        m_line.glbLogFileNo.close();
        const QFileInfo log(m_line.glbLogFileNo.fileName());
        if (log.exists() && log.size() == 0)
            dialogs().ask({.text = u"File is empty"_s, .icon = Icon::Information});
        else
            rewrite(log.filePath());
    } catch (const Error &failure) {
        dialogs().ask({.text = u"Error:"_s + numberAndText(failure), .icon = Icon::Exclamation});
    }
    closeWithoutRewrite();
}

void Capture::closeWithoutRewrite()
{
    m_line.glbLogFileNo.close();
    m_line.glbLogFileName.clear();
    Q_EMIT logChanged();
}

/// The capture stays as it is until the new text is whole.
void Capture::rewrite(const QString &path)
{
    const Pointer hourglass;
    QFile raw(path);
    if (!raw.open(QIODevice::ReadOnly))
        throw failureOf(raw);
    FileReplacement replacement(path);
    QFile clean(replacement.path());
    if (!clean.open(QIODevice::WriteOnly))
        throw failureOf(clean);

    LogRewriter rewriter;
    while (!raw.atEnd()) {
        Q_EMIT rewriting(static_cast<int>(raw.pos() * 100 / raw.size()));
        const QByteArray block = raw.read(RewriteBlock);
        if (block.isEmpty())
            throw failureOf(raw);
        writeAll(clean, rewriter.rewrite(block));
    }
    writeAll(clean, rewriter.finish());
    raw.close();
    clean.close();
    replacement.commit();
}

/// The carriage return alone says where a line ends. Some lines send another one, or a NUL, in front of the line feed.
void Capture::renewLineEnds(QByteArray &text)
{
    text.removeIf([this](char character) {
        const bool isRepeated = character == '\r' && m_isAfterReturn;
        if (character != '\0')
            m_isAfterReturn = character == '\r';
        return isRepeated || character == '\n' || character == '\0';
    });
    text.replace("\r", "\r\n");
}

void Capture::WriteReceivedTextToLog(QByteArray &text)
{
    text.removeIf([](char character) { return character == '\b'; });
    renewLineEnds(text);
    print_TelnetExtract(text);
}

/// Some hosts send UTF-16, which loses its NULs here and is plain text again. To read each piece that holds a NUL as
/// UTF-16 would ruin those where it only pads a line end.
void Capture::WriteTelnetTextToLog(QByteArray &text)
{
    WriteReceivedTextToLog(text);
}

void Capture::print_TelnetExtract(const QByteArray &bytes)
{
    QFile &log = m_line.glbLogFileNo;
    for (qint64 done = 0; isOpen() && done < bytes.size();) {
        if (const qint64 written = log.write(bytes.constData() + done, bytes.size() - done); written > 0) {
            done += written;
            continue;
        }
        const Answer answer =
            dialogs().ask({.text = u"Error Writing data to file\r\rERR: "_s + numberAndText(failureOf(log)),
                .icon = Icon::Exclamation,
                .buttons = Buttons::AbortRetryIgnore,
                .preset = Answer::Ignore});
        if (answer == Answer::Retry)
            continue;

        ++m_losses;
        if (answer == Answer::Abort) {
            m_line.glbCancelSend = true; // a run that goes on would have nowhere to write
            dialogs().ask({.text = u"Zarvello will now close the LOG file"_s, .icon = Icon::Exclamation});
            CloseCaptureLog();
        }
        return;
    }
}

void Capture::CaptureToPreExtraction(QByteArray &text)
{
    text = withBackspacesApplied(text);
    renewLineEnds(text);

    while (m_preExtractionText.size() > LongestPreExtractionText)
        m_preExtractionText.remove(0, PreExtractionCut);
    m_preExtractionText += text;
    Q_EMIT preExtractionTextChanged();

    if (!m_line.glbTempFileNo.isOpen()) {
        dialogs().ask({.text = u"No information stored as temporary file is not opened"_s,
            .title = QCoreApplication::applicationName()});
        return;
    }
    try {
        writeAll(m_line.glbTempFileNo, text);
    } catch (const Error &failure) {
        dialogs().ask({.text = u"Error Writing data to temporary file\rZarvello must stop the extraction\r\rERR: "_s
                + numberAndText(failure),
            .icon = Icon::Critical});
        throw;
    }
}

bool Capture::cutBack(qint64 place)
{
    QFile &file = scriptFile();
    return !file.isOpen() || (file.resize(place) && file.seek(place));
}

void Capture::clearPreExtractionText()
{
    m_preExtractionText.clear();
    Q_EMIT preExtractionTextChanged();
}
