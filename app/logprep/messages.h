#pragma once

#include "app/logprep/linesource.h"

#include <array>
#include <deque>
#include <optional>

/// Takes out what the switch reports of its own accord while it prints ("TIM120 10 45 15"), and joins the halves of a
/// line that such messages have cut in two. Those at the end of the capture have interrupted nothing: they stay.
///
/// A code tells a message, but answers to commands have codes, too, and packages and telephones may be called like one:
/// `isMessage` tells them apart. Whether the lines around a message are halves of one is for `wholeLine` to say. It
/// knows no print, only what lines look like: those nearby, and the few that stand alone.
class WithoutMessages final : public LineSource {
public:
    explicit WithoutMessages(LineSource &source);
    bool next(std::string &line) override;

private:
    const std::string *ahead(size_t count);
    const std::string &given(size_t before) const { return m_given[(m_count - before) % m_given.size()]; }
    const std::string &last() const { return given(0); }
    bool isAtPageEnd();
    bool isOnlyAnswer(size_t count);
    bool isPackage(size_t count);
    bool isMessage(size_t count, bool isFirst);
    bool skipMessages();
    using Comparison = bool (*)(std::string_view, std::string_view);
    bool isRow(std::string_view text, size_t longestEnd, Comparison isLike, bool mayBeHalf = false);
    bool isLine(std::string_view half);
    std::optional<std::string> rowWithGap(std::string_view first, const std::string &second);
    std::optional<std::string> wholeLine();

    LineSource &m_source;
    std::deque<std::string> m_ahead;
    std::array<std::string, 100> m_given; // the last ones
    size_t m_count = 0; // of all given
    bool m_isInterrupted = false; // the last line, by messages that mostly cut one in two
    bool m_atLastMessages = false;
};
