#pragma once

#include <QVariant>
#include <vector>

namespace script {

struct Token {
    enum Kind { LineEnd, Value, Word, Sign, TextEnd };
    Kind kind;
    QStringView text; ///< of words and signs, as written
    QVariant value;
    int line;
    bool afterBlank;
};

/// The whole text cut up; the last token is TextEnd. On a SyntaxError `line` is the line that cannot be read.
std::vector<Token> readTokens(const QString &text, int &line);

}
