#pragma once

#include "platform/boxes/boxes.h"

/// Answers given in this order. Any other question, and an answer that the real box could not give, fails
/// the test: it throws, and failures() names it. In the part of a text, <*> stands for any text, and all line breaks
/// are alike. Cancel and the empty text leave a question as Esc does.
class PreparedAnswers : public Dialogs {
public:
    void expect(const QString &partOfText, Answer answer = Answer::Ok);
    /// For input, file and folder boxes, for choices (the lines, separated by CR, or the number) and for the font
    /// ("Courier,8"), which asks "Font". The printer asks "Print", and takes the path of a PDF file to print into.
    void expect(const QString &partOfText, const QString &answer);

    Answer ask(const Box &box) override;
    QString input(const Input &input) override;
    QString openFile(const FileChoice &choice) override;
    QString saveFile(const FileChoice &choice) override;
    QString folder(const FileChoice &choice) override;
    std::optional<QStringList> choose(const Choice &choice) override;
    bool font(QFont &font, int smallest, int largest) override;
    bool printer(QPrinter &printer) override;

    /// Questions that were not expected, and expected ones that were not asked.
    QStringList failures() const;

    QList<Box> shown;

private:
    struct Expected {
        QString partOfText;
        std::optional<Answer> answer;
        QString text;
    };
    Expected next(const QString &question);
    [[noreturn]] void fail(const QString &failure);

    QList<Expected> m_expected;
    QStringList m_failures;
};
