#pragma once

#include "app/common/marker.h"

#include <array>
#include <optional>
#include <QStringList>
#include <vector>

/// Many searches for commands in one reading of a file. Each looks, from the start of the file, for lines that end with
/// its words, one line after the other: "LD|22", "REQ|ISS". An overlay that is loaded again before it has had a
/// command, as after "OVERLAY CONFLICT", counts as loaded once.
class CommandSearch {
public:
    /// A line by its byte positions, counted from 1.
    struct Line {
        qint64 begin = 0;
        qint64 next = 0; // where the following line begins

        explicit operator bool() const { return begin > 0; }
    };

    /// Gives the number of the search.
    size_t add(const QStringList &words);

    void run(const QString &path);

    /// The line with the last word of a search; none when one of the words is missing.
    Line found(size_t search) const;

    Line lastLine() const { return m_line; }

    /// The overlays of which the switch refused a load and did not grant the next: "LD 48". It has them, but another
    /// user was in the way, or this one lacks the right. Those refused before the main section have stamps.
    const QStringList &refusedOverlays() const { return m_refusedOverlays; }

private:
    struct Search {
        std::vector<size_t> words;
        size_t matched = 0;
        Line line = {}; // of the word matched last
    };

    /// Loads of one overlay in a row, with no command since the first.
    struct Attempts {
        size_t word;
        Line last;
        std::vector<Search> before; // as they stood at the first
        bool isLastRefused = false;
    };

    size_t wordNumber(const QString &word);
    void readLine(QByteArrayView line);
    void noteLoad(size_t word);
    void countLastAttemptOnly();
    void endAttempts();
    void noteRefusal(const QString &overlay);
    void advance(size_t word, Line line);

    QStringList m_texts;
    std::vector<Marker> m_words;
    std::array<std::vector<size_t>, 256> m_wordsByEnd; // by their last character
    std::vector<Search> m_searches;
    std::optional<Attempts> m_attempts;
    QStringList m_refusedOverlays;
    Line m_line;
};
