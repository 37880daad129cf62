/*
 * Stands in for the user: each dialog takes the next prepared answer from a queue, so questions
 * must come in the order of the calls to expect. A question that does not fit, or an answer that
 * the dialog could not give, is recorded and thrown as an error. At the end failures() returns
 * these records together with the answers still in the queue.
 */
#include "tests/support/preparedanswers.h"

#include "platform/boxes/messagebox.h"
#include "platform/error/error.h"
#include "platform/text/text.h"

#include <QPrinter>

using namespace Qt::StringLiterals;

namespace {

// The pieces around <*> must occur in this order, each after the end of the one before: "close <*>
// first" fits "Please close a.mdb first". Other text may stand before and after them, and an empty
// part fits every question.
bool holds(const QString &question, const QString &partOfText)
{
    const QString text = withLineBreaks(question);
    qsizetype from = 0;
    for (const QString &piece : withLineBreaks(partOfText).split(u"<*>"_s)) {
        from = text.indexOf(piece, from);
        if (from < 0)
            return false;
        from += piece.size();
    }
    return true;
}

bool canAnswer(const Choice &choice, const QStringList &answer)
{
    // Without lines the choice asks for a number from 0 to the maximum, so exactly one such number
    // is needed.
    if (choice.lines.isEmpty()) {
        bool isNumber = false;
        const int number = answer.value(0).toInt(&isNumber);
        return answer.size() == 1 && isNumber && number >= 0 && number <= choice.maximum;
    }
    const auto isOffered = [&](const QString &line) {
        const qsizetype place = choice.lines.indexOf(line);
        return place >= 0 && !choice.locked.contains(place);
    };
    // Where several lines may be chosen, choosing none is an answer too. Locked lines cannot be
    // chosen.
    return (choice.several || answer.size() == 1) && std::all_of(answer.begin(), answer.end(), isOffered);
}

}

void PreparedAnswers::expect(const QString &partOfText, Answer answer)
{
    m_expected.append({partOfText, answer, {}});
}

void PreparedAnswers::expect(const QString &partOfText, const QString &answer)
{
    m_expected.append({partOfText, std::nullopt, answer});
}

void PreparedAnswers::fail(const QString &failure)
{
    // Recorded as well as thrown, so the failure still counts if the program catches the error.
    m_failures.append(failure);
    throw Error(Error::InvalidArgument, failure);
}

PreparedAnswers::Expected PreparedAnswers::next(const QString &question)
{
    // fail() throws, so the queue is not empty below.
    if (m_expected.isEmpty())
        fail(u"Unexpected question: \"%1\""_s.arg(question));
    if (!holds(question, m_expected.constFirst().partOfText))
        fail(u"Unexpected question: \"%1\"; expected: \"%2\""_s.arg(question, m_expected.constFirst().partOfText));
    return m_expected.takeFirst();
}

Answer PreparedAnswers::ask(const Box &box)
{
    // Added before the check, so shown also holds a box whose question was not expected.
    shown.append(box);
    const Expected expected = next(box.text);
    // Comes before the check of the buttons, which concerns answers that the box itself offers.
    if (expected.answer == Answer::Cancel && box.buttons == Buttons::YesNo)
        leaveWithoutAnswer();
    // An answer prepared as text has no button and fails here as well.
    if (!expected.answer || !answersOf(box.buttons).contains(*expected.answer))
        fail(u"No such button below: \"%1\""_s.arg(box.text));
    return *expected.answer;
}

QString PreparedAnswers::input(const Input &input)
{
    const QString text = next(input.prompt).text;
    // An answer prepared as a button has no text, so it also counts as leaving the input.
    if (text.isEmpty())
        leaveWithoutAnswer();
    return text;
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
    if (expected.answer == Answer::Cancel) {
        leaveWithoutAnswer();
        return std::nullopt;
    }
    // The chosen lines are separated by carriage returns; an empty text chooses none.
    const QStringList answer = expected.text.isEmpty() ? QStringList() : expected.text.split(u'\r');
    if (!canAnswer(choice, answer))
        fail(u"\"%1\" is no answer to: \"%2\""_s.arg(expected.text, choice.question));
    return answer;
}

bool PreparedAnswers::font(QFont &font, int, int)
{
    const Expected expected = next(u"Font"_s);
    // An empty text accepts the font as it stands, and one that fromString cannot read counts as
    // refused.
    return expected.answer != Answer::Cancel && (expected.text.isEmpty() || font.fromString(expected.text));
}

bool PreparedAnswers::printer(QPrinter &printer)
{
    const Expected expected = next(u"Print"_s);
    // The text is the path of a PDF file that receives the output instead of a printer.
    if (!expected.text.isEmpty()) {
        printer.setOutputFormat(QPrinter::PdfFormat);
        printer.setOutputFileName(expected.text);
    }
    return expected.answer != Answer::Cancel;
}

QStringList PreparedAnswers::failures() const
{
    QStringList all = m_failures;
    // What is still queued was never asked for, so this is meaningful only once the program has
    // finished its questions.
    for (const Expected &expected : m_expected)
        all.append(u"Not asked: \"%1\""_s.arg(expected.partOfText));
    return all;
}
