#pragma once

#include "app/common/marker.h"

#include <QString>
#include <string>
#include <string_view>
#include <vector>

/// The extractions in a capture. The LOG file stays open after one that was cancelled, so the next one stands behind
/// it, as does all that the user types.
class ExtractionSearch {
public:
    struct Extraction {
        /// "Mon 15 Mar 2004 at 10:22:33"
        QString time() const;

        std::string stamp; // the first line, with the program's version
        qint64 begin = 0;
        qint64 end = 0;
        bool hasList = false; // of telephones, the last print of all
        bool hasEndStamp = false;
        enum { Open, Closed, Whole } state = Open; // closed: the command behind the last print was sent
    };

    /// Takes the next line of the capture, with its place.
    void readLine(std::string_view line, qint64 begin, qint64 end);

    /// The last one that ran to its end. Without any, one that the user cancelled in the last print and closed by hand
    /// counts, too. Null: no extraction came that far.
    const Extraction *lastWhole() const;

    bool foundSeveral() const { return m_extractions.size() > 1; }

    /// The first line with the program's name; empty: there is none.
    const std::string &firstStamp() const { return m_firstStamp; }

private:
    void readStamp(std::string_view line, qint64 begin, qint64 end);
    static void readEndStamp(Extraction &last, qint64 end);
    void readPrint(std::string_view line, qint64 end);

    std::string m_firstStamp;
    std::vector<Extraction> m_extractions;
    const Marker m_list{QStringLiteral("LD|83")};
    const Marker m_lastCommand{QStringLiteral("REQ|END")};
};
