#include "platform/script/lexer.h"

#include "platform/error/error.h"

#include <QHash>
#include <QRegularExpression>

using namespace Qt::StringLiterals;

namespace script {

namespace {

enum Group { Blanks = 1, LineBreak, Text, Number, Name, Operator };

const QRegularExpression &tokenPattern()
{
    static const QRegularExpression pattern(uR"re(
        ( [ \t]*+ ) (?: '[^\r\n]*+ )?
        (?: ( \r\n | \r | \n | \z )
          | " ( (?: [^"\r\n]++ | "" )*+ ) "
          | ( (?: \d++ (?: \.\d*+ )? | \.\d++ ) (?: [eE][+-]?\d++ )? )
          | ( \pL [\pL\pN_]*+ )
          | ( <= | >= | <> | [-+*/&=<>(),.] ) )
        )re"_s,
        QRegularExpression::ExtendedPatternSyntaxOption);
    return pattern;
}

/// A name that stands for a value, else nothing.
QVariant constant(const QString &name)
{
    static const QHash<QString, QVariant> constants{
        {u"true"_s, true},
        {u"false"_s, false},
        {u"vbyesno"_s, 4},
        {u"vbquestion"_s, 32},
        {u"vbyes"_s, 6},
        {u"vbtab"_s, u"\t"_s},
    };
    return constants.value(name.toLower());
}

Token readToken(const QRegularExpressionMatch &match, int line)
{
    const auto group = match.lastCapturedIndex();
    const QString text = match.captured(group);
    Token token{Token::Value, text, {}, line, match.capturedLength(Blanks) > 0};
    switch (group) {
    case LineBreak:
        token.kind = text.isEmpty() ? Token::TextEnd : Token::LineEnd;
        break;
    case Text:
        token.value = QString(text).replace(u"\"\""_s, u"\""_s);
        break;
    case Number:
        token.value = text.toDouble();
        break;
    case Name:
        token.value = constant(text);
        token.kind = token.value.isValid() ? Token::Value : Token::Word;
        break;
    default:
        token.kind = Token::Sign;
    }
    return token;
}

}

std::vector<Token> readTokens(const QString &text, int &line)
{
    line = 1;
    std::vector<Token> tokens;
    auto matches = tokenPattern().globalMatch(
        text, 0, QRegularExpression::NormalMatch, QRegularExpression::AnchorAtOffsetMatchOption);
    while (matches.hasNext()) {
        tokens.push_back(readToken(matches.next(), line));
        if (tokens.back().kind == Token::TextEnd)
            return tokens;
        if (tokens.back().kind == Token::LineEnd)
            ++line;
    }
    throw Error(Error::SyntaxError, u"Syntax error: unknown character or text without end"_s);
}

}
