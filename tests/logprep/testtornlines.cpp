#include "app/logprep/lineforms.h"
#include "app/logprep/messages.h"
#include "platform/files/files.h"
#include "tests/support/facts.h"

#include <QTest>

using namespace Qt::StringLiterals;

namespace {

using Lines = std::vector<std::string>;

class GivenLines final : public LineSource {
public:
    explicit GivenLines(const Lines &lines)
        : m_lines(lines)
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
    const Lines &m_lines;
    size_t m_next = 0;
};

Lines cleaned(Lines lines, bool withBlanksAtEnds)
{
    if (!withBlanksAtEnds)
        for (std::string &line : lines)
            line = withoutBlanksBehind(line);
    GivenLines source(lines);
    WithoutMessages whole(source);
    Lines result;
    for (std::string line; whole.next(line);)
        if (!isBlank(line))
            result.emplace_back(withoutBlanksBehind(line));
    return result;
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
    QTest::addColumn<bool>("withBlanksAtEnds");
    QTest::addColumn<int>("mostTorn"); // of 1,000 that a message cuts in two
    QTest::newRow("as the switch prints them") << true << 15;
    QTest::newRow("without the blanks at line ends") << false << 60;
}

void TestTornLines::tornLines()
{
    QFETCH(bool, withBlanksAtEnds);
    QFETCH(int, mostTorn);
    constexpr size_t Around = 120; // more than the rules look at
    int lines = 0;
    int joined = 0; // to the next one, by a message between them
    int cuts = 0;
    int torn = 0;
    for (const char *sample : {"large-later", "large-older", "small-later", "small-older"}) {
        Lines print;
        for (const QByteArray &line :
            readWholeFile(testData(u"logs/%1.log"_s.arg(QLatin1StringView(sample)))).replace("\r", "").split('\n'))
            print.push_back(line.toStdString());
        for (size_t number = Around; number + Around < print.size(); number += 7) {
            const std::string line = print[number];
            if (isBlank(line)) // a message takes the page header along that may follow
                continue;
            const Lines part(print.begin() + number - Around, print.begin() + number + Around);
            const Lines expected = cleaned(part, withBlanksAtEnds);
            const auto isChanged = [&](size_t cut) {
                Lines noisy = part;
                noisy[Around] = line.substr(0, cut);
                noisy.insert(noisy.begin() + Around + 1, "DTC001");
                if (cut < line.size())
                    noisy.insert(noisy.begin() + Around + 2, line.substr(cut));
                return cleaned(noisy, withBlanksAtEnds) != expected;
            };
            ++lines;
            joined += isChanged(line.size());
            for (size_t cut = 1; cut < line.size() && number % 8 == 0; ++cut, ++cuts)
                torn += isChanged(cut);
        }
    }
    const QString found = u"%1 of %2 joined, %3 of %4 torn"_s.arg(joined).arg(lines).arg(torn).arg(cuts);
    QVERIFY2(joined * 500 <= lines, qPrintable(found));
    QVERIFY2(torn * 1000 <= cuts * mostTorn, qPrintable(found));
}

QTEST_GUILESS_MAIN(TestTornLines)
#include "testtornlines.moc"
