#include "app/logread/cards/sdiports.h"

#include "app/common/words.h"
#include "platform/text/text.h"

using namespace Qt::StringLiterals;

bool endsPortPrint(const QString &line)
{
    return line.contains(u'.') && (line.contains(u'*') || line.contains("END"_L1));
}

std::optional<QString> nextPortLine(LogFile &log)
{
    const auto line = log.nextInSection();
    return line && !endsPortPrint(*line) ? std::optional(trimBlanks(*line)) : std::nullopt;
}

tSdiCard readPort(const LogFile &log, QStringView overlay, const QString &kind, QString text)
{
    const QString number = takeWord(text);
    if (!isNumeric(number))
        log.fail(u"%1 / CDR port number invalid for port type = %2"_s.arg(overlay, kind));
    tSdiCard port{.sText = kind, .iPortNumber = toInt16(toNumber(number))};

    takeWord(text);
    const QString state = takeWord(text);
    if (state != u"ENBL" && state != u"DSBL")
        log.fail(u"%1 / CDR port status invalid for port = %2 %3"_s.arg(overlay, kind).arg(port.iPortNumber));
    port.bEnabled = state == u"ENBL";
    return port;
}

void ReadSdiPorts(const QString &logFile, QList<tSdiCard> &ports)
{
    ports.clear();
    readLog(logFile, 526, [&](LogFile &log) {
        log.seekSection(u"CDR", u"read SDI Ports");
        std::optional<QString> line;
        do {
            line = log.nextInSection();
            if (!line)
                log.fail(u"LD 42 / STAT command not found - unable to read SDI Ports");
        } while (!line->contains("STAT"_L1, Qt::CaseInsensitive));

        while ((line = nextPortLine(log))) {
            QString text = line->left(line->indexOf("DES:"_L1)); // a description may hold anything
            if (!text.contains("ENBL"_L1) && !text.contains("DSBL"_L1))
                continue;
            const bool isEsdi = text.startsWith("ESDI"_L1); // its number follows at once: "ESDI4 PORT ENBL"
            const QString kind = isEsdi ? u"ESDI"_s : takeWord(text);
            ports.append(readPort(log, u"LD 42", kind, isEsdi ? text.mid(4) : text));
        }
    });
}
