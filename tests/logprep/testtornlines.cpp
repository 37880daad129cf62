/*
 * Measures how well WithoutMessages restores a capture when a message falls between or inside its
 * lines. The sample captures are read through CaptureLines, a window of lines is cut out around
 * each tested line, and "DTC001" is put in at several places. Each noisy window goes through the
 * same filter as the untouched one, and any difference counts against a limit. The limits apply to
 * the four samples together, not to each.
 */
#include "app/logprep/lineforms.h"
#include "app/logprep/messages.h"
#include "tests/support/facts.h"

#include <QTest>

using namespace Qt::StringLiterals;

namespace {

using Lines = std::vector<std::string>;

// Feeds lines from memory to the filter. At the end next() returns false and leaves the caller's
// string as it was.
class GivenLines final : public LineSource {
public:
    explicit GivenLines(Lines lines)
        : m_lines(std::move(lines))
    {
    }
    bool next(std::string &line) override
    {
        if (m_next == m_lines.size())
            return false;
        line = m_lines[m_next++];
        return true;
    }

private:
    Lines m_lines;
    size_t m_next = 0;
};

Lines linesOf(LineSource &source)
{
    Lines lines;
    for (std::string line; source.next(line);)
        lines.push_back(line);
    return lines;
}

Lines withoutBlanksAtEnds(Lines lines)
{
    for (std::string &line : lines)
        line = withoutBlanksBehind(line);
    return lines;
}

// Empty lines are dropped and blanks at line ends cut, so a blank line that the filter keeps or
// removes does not count as a difference.
Lines withoutMessages(Lines capture)
{
    GivenLines source(std::move(capture));
    WithoutMessages whole(source);
    Lines lines = withoutBlanksAtEnds(linesOf(whole));
    std::erase(lines, "");
    return lines;
}

}

/// How many lines of the samples come out as they were, wherever a message comes. Which ones may change with the rules.
class TestTornLines : public QObject {
    Q_OBJECT
private Q_SLOTS:
    void tornLines_data();
    void tornLines();
};

void TestTornLines::tornLines_data()
{
    QTest::addColumn<bool>("isSavedByEditor"); // without the blanks at line ends
    QTest::addColumn<int>("mostTorn"); // of 1,000 that a message cuts in two
    QTest::newRow("as the switch prints them") << false << 14;
    QTest::newRow("as many editors save them") << true << 28;
}

void TestTornLines::tornLines()
{
    QFETCH(bool, isSavedByEditor);
    QFETCH(int, mostTorn);
    constexpr size_t around = 120; // more than the rules look at
    constexpr size_t cutsApart = 11;
    int lines = 0;
    int joined = 0; // to the next one, by a message between them
    int cuts = 0;
    int torn = 0;
    for (const auto sample : {"large-later"_L1, "large-older"_L1, "small-later"_L1, "small-older"_L1}) {
        LoadProgress progress;
        CaptureLines capture(testData(u"logs/%1.log"_s.arg(sample)), progress);
        const Lines print = linesOf(capture);
        // Both bounds keep the window inside the print, and a sample too short for one is skipped.
        // Only every seventh line is tested.
        for (size_t number = around; number + around < print.size(); number += 7) {
            const std::string &line = print[number];
            if (isBlank(line)) // a message takes the page header along that may follow
                continue;
            const Lines part(print.begin() + number - around, print.begin() + number + around);
            // For the editor case, blanks are cut after the message went in, so a head such as "LD
            // " also loses the blank at the cut.
            const auto cleaned = [&](const Lines &noisy) {
                return withoutMessages(isSavedByEditor ? withoutBlanksAtEnds(noisy) : noisy);
            };
            // The tested line is at index 120 of the window. Cutting "LD 117" at 3 gives "LD ",
            // "DTC001" and "117"; a cut at the full length puts the message behind the whole line.
            // The expected lines are worked out once per tested line.
            const auto isChanged = [&, expected = cleaned(part)](size_t cut) {
                Lines noisy = part;
                noisy[around].resize(cut);
                noisy.insert(noisy.begin() + around + 1, "DTC001");
                if (cut < line.size())
                    noisy.insert(noisy.begin() + around + 2, line.substr(cut));
                return cleaned(noisy) != expected;
            };
            ++lines;
            joined += isChanged(line.size());
            for (size_t cut = 1 + number % cutsApart; cut < line.size(); cut += cutsApart, ++cuts)
                torn += isChanged(cut);
        }
    }
    qInfo("%d of %d joined, %d of %d torn", joined, lines, torn, cuts);
    // At most 2 of 1,000 lines may be joined to the next one. Multiplying avoids the rounding of
    // an integer division.
    QVERIFY(joined * 500 <= lines);
    QVERIFY(torn * 1000 <= cuts * mostTorn);
}

QTEST_GUILESS_MAIN(TestTornLines)
#include "testtornlines.moc"
