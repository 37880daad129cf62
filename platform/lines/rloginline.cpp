#include "platform/lines/rloginline.h"

#include "platform/settings/settings.h"
#include "platform/text/text.h"

using namespace Qt::StringLiterals;

void RloginLine::open(const QString &host, const QString &user, const QString &terminal)
{
    close();
    const QByteArray name = toAnsi(user);
    m_greeting = '\0' + name + '\0' + name + '\0' + nameOrDefault(terminal) + "/9600" + '\0'; // RFC 1282
    const int port = Settings(u"Zarvello"_s).text(u"Properties"_s, u"RloginPort"_s, u"513"_s).toInt();
    connectTo(host, port, ClientPort::Reserved);
}

/// The host's urgent bytes are hints for a terminal driver, none of which needs an answer.
void RloginLine::begin()
{
    write(m_greeting);
}

void RloginLine::send(const QByteArray &bytes)
{
    if (state() == Open)
        write(bytes);
}

/// The host accepts with a NUL. Anything else is a refusal, with its reason behind it.
void RloginLine::decode(const QByteArray &bytes)
{
    if (state() == Open)
        return arrived(bytes);
    if (bytes.front() != '\0')
        return fail(LoginRefused, u"The host refused the connection. "_s + fromAnsi(bytes.mid(1, 200)).simplified());
    setOpen();
    arrived(bytes.sliced(1));
}
