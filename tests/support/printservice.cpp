/*
 * Speaks just enough HTTP and IPP on a local socket to pass for a CUPS server, in a thread of its
 * own. The constructor points CUPS at the socket through the environment and returns only once the
 * thread listens. Connections are served one after another, one request each: contentOf() gathers
 * the body, answer() picks a status by the operation, and reply() builds the rest, which is the
 * same for all. The two threads talk through atomics: refusesJobs goes in, printed comes out, and
 * m_ends stops the loop.
 */
#include "tests/support/printservice.h"

#include <QDir>
#include <QFile>
#include <QLocalServer>
#include <QLocalSocket>
#include <QtEndian>

using namespace Qt::StringLiterals;

namespace {

// The few words of the Internet Printing Protocol that are spoken here.
enum Operation : quint16 { CreateJob = 0x0005, SendDocument = 0x0006 };
enum Status : quint16 { Successful = 0x0000, NotAcceptingJobs = 0x0506 };
enum Group : char { Operations = 1, Job = 2, End = 3, Printer = 4 };
enum Type : char { Integer = 0x21, Name = 0x42, Uri = 0x45, Charset = 0x47, Language = 0x48 };

QByteArray bytesOf(quint16 number)
{
    // High byte first, as IPP sends its numbers: 0x0506 becomes 05 06.
    QByteArray bytes(2, '\0');
    qToBigEndian(number, bytes.data());
    return bytes;
}

QByteArray attribute(Type type, const QByteArray &name, const QByteArray &value)
{
    // Tag, then name and value, each behind its length: "job-id" gives 21, 00 06, the name, 00 04
    // and the four bytes of the number.
    return char(type) + bytesOf(name.size()) + name + bytesOf(value.size()) + value;
}

/// It fits every question: who asks takes what it needs.
QByteArray reply(Status status, const QByteArray &requestId)
{
    return QByteArray("\x02\x01") + bytesOf(status) + requestId + char(Operations)
        + attribute(Charset, "attributes-charset", "utf-8") + attribute(Language, "attributes-natural-language", "en")
        + char(Job) + attribute(Integer, "job-id", QByteArray("\0\0\0\1", 4)) + char(Printer)
        + attribute(Name, "printer-name", "Office")
        + attribute(Uri, "printer-uri-supported", "ipp://localhost/printers/Office") + char(End);
}

/// The content of an HTTP request: so many bytes, or pieces with their lengths between them.
QByteArray contentOf(QLocalSocket &client)
{
    // Stays -1 when no Content-Length comes; the body is then read as chunks.
    qsizetype length = -1;
    for (QByteArray line; line != "\r\n";) {
        if (!client.canReadLine() && !client.waitForReadyRead())
            return {};
        // Half a line counts as empty, not as the blank line that ends the headers, so the loop
        // waits for the rest.
        line = client.canReadLine() ? client.readLine().toLower() : QByteArray();
        if (line.startsWith("content-length:"))
            length = line.sliced(line.indexOf(':') + 1).trimmed().toInt();
    }
    // A client that announced "Expect: 100-continue" holds its body back until it gets this.
    client.write("HTTP/1.1 100 Continue\r\n\r\n");
    client.flush();

    QByteArray content = client.readAll();
    // A chunk of length 0 ends a chunked body.
    const auto isWhole = [&] { return length < 0 ? content.endsWith("\r\n0\r\n\r\n") : content.size() >= length; };
    while (!isWhole() && client.waitForReadyRead())
        content += client.readAll();
    // Takes off only the first chunk's length line. Later ones stay in, which does not matter to
    // answer(): it reads just the first eight bytes.
    return length < 0 ? content.sliced(content.indexOf('\n') + 1) : content;
}

}

PrintService::PrintService()
{
    // CUPS looks for the printer's description beside the settings of a service on the same machine.
    QDir(m_folder.path()).mkdir(u"ppd"_s);
    QFile description(m_folder.filePath(u"ppd/Office.ppd"_s));
    if (!description.open(QIODevice::WriteOnly) || description.write("*PPD-Adobe: \"4.3\"\n") < 0)
        qFatal("The printer cannot be described");
    const QString socket = m_folder.filePath(u"socket"_s);
    qputenv("CUPS_SERVERROOT", m_folder.path().toLocal8Bit());
    qputenv("CUPS_SERVER", socket.toLocal8Bit());

    m_thread.reset(QThread::create([=, this] { serve(socket); }));
    m_thread->start();
    // Blocks while the flag is false, and returns at once if serve() was quicker.
    m_listens.wait(false);
}

PrintService::~PrintService()
{
    // serve() looks at the flag at least every 50 ms while no client comes, so the wait is short.
    m_ends = true;
    m_thread->wait();
}

void PrintService::serve(const QString &socket)
{
    // Made here, not in the constructor, because Qt's sockets belong to the thread that creates
    // them.
    QLocalServer server;
    if (!server.listen(socket))
        qFatal("The print service cannot listen");
    m_listens = true;
    m_listens.notify_one();
    while (!m_ends)
        if (server.waitForNewConnection(50))
            answer(*server.nextPendingConnection());
}

void PrintService::answer(QLocalSocket &client)
{
    const QByteArray request = contentOf(client);
    // Version, operation and request number take 2, 2 and 4 bytes; with less there is nothing to
    // answer.
    if (request.size() < 8)
        return;
    const auto operation = qFromBigEndian<quint16>(request.constData() + 2);
    const QByteArray content =
        reply(operation == CreateJob && refusesJobs ? NotAcceptingJobs : Successful, request.sliced(4, 4));
    if (operation == SendDocument)
        ++printed;
    client.write("HTTP/1.1 200 OK\r\nConnection: close\r\nContent-Type: application/ipp\r\nContent-Length: "
        + QByteArray::number(content.size()) + "\r\n\r\n" + content);
    client.flush();
    client.disconnectFromServer();
}
