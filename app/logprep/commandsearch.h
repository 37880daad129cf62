#pragma once

#include "app/common/marker.h"

#include <array>
#include <QStringList>
#include <vector>

/// Many searches for commands in one reading of a file. Each looks, from the start of the file, for lines that end with
/// its words, one line after the other: "LD|22", "REQ|ISS".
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

private:
    struct Search {
        std::vector<size_t> words;
        size_t matched = 0;
        Line line = {}; // of the word matched last
    };

    size_t wordNumber(const QString &word);
    void advance(size_t word);

    QStringList m_texts;
    std::vector<Marker> m_words;
    std::array<std::vector<size_t>, 256> m_wordsByEnd; // by their last character
    std::vector<Search> m_searches;
    Line m_line;
};
