#pragma once

#include "app/common/loadprogress.h"
#include "platform/files/files.h"

#include <optional>
#include <QDeadlineTimer>
#include <QFile>
#include <QStringDecoder>
#include <string>
#include <utility>
#include <vector>

/// Lines that come one after another. The rules of the cleaning are line sources, too, each fed by the one before it.
class LineSource {
public:
    virtual ~LineSource() = default;

    /// Puts the next line, without its end, into `line`. False when there is none, also when asked again.
    virtual bool next(std::string &line) = 0;
};

/// The lines of a text file.
class FileLines final : public LineSource {
public:
    explicit FileLines(const QString &path);
    bool next(std::string &line) override;

    bool isEmpty() const { return m_reader.size() == 0; }

private:
    LineReader m_reader;
};

/// The lines of a raw capture, whatever ends them. Control characters are dropped, characters with a parity bit lose
/// it, and a tab becomes three blanks. A capture that an editor has saved as UTF-8 is read as it was before.
class CaptureLines final : public LineSource {
public:
    /// The bar of the progress follows the reading. It ends with the error UserAbort when the user asks to stop.
    CaptureLines(const QString &path, LoadProgress &progress);
    bool next(std::string &line) override;

private:
    bool readOn();
    int takeLineEnds();

    QFile m_file;
    LoadProgress &m_progress;
    QDeadlineTimer m_nextReport;
    std::vector<char> m_block;
    std::optional<QStringDecoder> m_decoder; // for UTF-8
    QByteArray m_decoded;
    const char *m_next = nullptr;
    const char *m_end = nullptr;
    bool m_isDoubleSpaced = false;
    int m_blankLines = 0; // to come before what stands at m_next
};

/// A source without the lines that a rule refuses. The rule may also change the line: bool keep(std::string &line).
template <class Rule> class LinesKept final : public LineSource {
public:
    LinesKept(LineSource &source, Rule keep)
        : m_source(source)
        , m_keep(std::move(keep))
    {
    }

    bool next(std::string &line) override
    {
        while (m_source.next(line))
            if (m_keep(line))
                return true;
        return false;
    }

private:
    LineSource &m_source;
    Rule m_keep;
};
