/*
 * Follows the extractions in a capture line by line and picks the one to keep. A line with the
 * program's name opens an extraction or ends the latest; other lines matter only while the latest
 * is open, where the telephone list and then the closing command must be seen. Lines have to come
 * in file order, as each is credited to the latest extraction.
 */
#include "app/logprep/extractionsearch.h"

#include <QRegularExpression>

using namespace Qt::StringLiterals;

QString ExtractionSearch::Extraction::time() const
{
    // Takes the text between the last tildes before "Ref: "; empty when the stamp has no such
    // part.
    static const QRegularExpression beforeReference(u"([^~]+)~+Ref: "_s);
    return beforeReference.match(QString::fromStdString(stamp)).captured(1).simplified();
}

void ExtractionSearch::readLine(std::string_view line, qint64 begin, qint64 end)
{
    if (line.find("Zarvello") != line.npos)
        readStamp(line, begin, end);
    else if (!m_extractions.empty() && m_extractions.back().state == Extraction::Open)
        readPrint(line, end);
}

void ExtractionSearch::readStamp(std::string_view line, qint64 begin, qint64 end)
{
    if (m_firstStamp.empty())
        m_firstStamp = line;
    const size_t stamp = line.find("~~~~~~~~~Zarvello"); // cleaning may have joined it to the line before
    if (stamp != line.npos && line.find("Ref: ", stamp) != line.npos)
        m_extractions.push_back({.stamp = std::string(line.substr(stamp)), .begin = begin + qint64(stamp)});
    else if (!m_extractions.empty())
        readEndStamp(m_extractions.back(), end);
}

/// Also a cancelled extraction gets these stamps, and what the user types stands behind them.
void ExtractionSearch::readEndStamp(Extraction &last, qint64 end)
{
    // The command must come before the first end stamp. After a cancelled extraction that stamp is
    // already there, so a command typed later leaves it at Closed.
    if (last.state == Extraction::Closed && !last.hasEndStamp)
        last.state = Extraction::Whole;
    last.hasEndStamp = true;
    last.end = end;
}

void ExtractionSearch::readPrint(std::string_view line, qint64 end)
{
    Extraction &last = m_extractions.back();
    const QByteArrayView bytes(line.data(), qsizetype(line.size()));
    // REQ|END counts only after LD|83.
    if (!last.hasList) {
        last.hasList = m_list.endsLine(bytes);
    } else if (m_lastCommand.endsLine(bytes)) {
        last.state = Extraction::Closed;
        last.end = end;
    }
}

const ExtractionSearch::Extraction *ExtractionSearch::lastWhole() const
{
    const Extraction *found = nullptr;
    for (const Extraction &extraction : m_extractions)
        if (extraction.state != Extraction::Open && (!found || extraction.state >= found->state))
            found = &extraction;
    return found;
}
