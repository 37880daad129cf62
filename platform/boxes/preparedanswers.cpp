/*
 * Answers questions from a queue instead of opening windows. expect() fills the queue, and the
 * methods that ask pass their text to next(), which accepts only the entry in front. A question
 * that does not fit throws, and failures() later lists it together with the entries that were
 * never used.
 */
#include "platform/boxes/boxes.h"

#include "platform/error/error.h"

using namespace Qt::StringLiterals;

void PreparedAnswers::expect(const QString &partOfText, Answer answer)
{
    m_expected.append({partOfText, answer, {}});
}

void PreparedAnswers::expect(const QString &partOfText, const QString &answer)
{
    // Without an Answer, ask() takes this entry for Cancel, and font() and printer() return false.
    m_expected.append({partOfText, std::nullopt, answer});
}

PreparedAnswers::Expected PreparedAnswers::next(const QString &question)
{
    // Later entries are not tried even if they would fit. After a mismatch the front entry stays
    // in the queue.
    if (!m_expected.isEmpty() && question.contains(m_expected.constFirst().partOfText))
        return m_expected.takeFirst();

    QString failure = u"Unexpected question: \"%1\""_s.arg(question);
    if (!m_expected.isEmpty())
        failure += u", expected: \"%1\""_s.arg(m_expected.constFirst().partOfText);
    // Recorded before the throw, so it is still reported when a caller catches the error.
    m_unexpected.append(failure);
    throw Error(Error::InvalidArgument, failure);
}

Answer PreparedAnswers::ask(const Box &box)
{
    shown.append(box);
    return next(box.text).answer.value_or(Answer::Cancel);
}

QString PreparedAnswers::input(const Input &input)
{
    return next(input.prompt).text;
}

QString PreparedAnswers::openFile(const FileChoice &choice)
{
    return next(choice.title).text;
}

QString PreparedAnswers::saveFile(const FileChoice &choice)
{
    return next(choice.title).text;
}

QString PreparedAnswers::folder(const FileChoice &choice)
{
    return next(choice.title).text;
}

std::optional<QStringList> PreparedAnswers::choose(const Choice &choice)
{
    const Expected expected = next(choice.question);
    if (expected.answer == Answer::Cancel)
        return std::nullopt;
    // "a\rb" gives two items. Splitting an empty text would give one empty item instead of none.
    return expected.text.isEmpty() ? QStringList() : expected.text.split(u'\r');
}

bool PreparedAnswers::font(QFont &, int, int)
{
    return next(u"Font"_s).answer == Answer::Ok;
}

bool PreparedAnswers::printer(QPrinter &)
{
    return next(u"Print"_s).answer == Answer::Ok;
}

QStringList PreparedAnswers::failures() const
{
    QStringList all = m_unexpected;
    for (const Expected &expected : m_expected)
        all.append(u"Not asked: \"%1\""_s.arg(expected.partOfText));
    return all;
}
