/*
 * Cuts a script into tokens. readTokens asks the Scanner for one after another until the end of
 * the text; next skips blanks and a comment, lets skipToken move m_place over the token and find
 * its kind, and then works out its value from the characters passed. A token's text is a view into
 * the script, so the script must outlive the tokens.
 */
#include "platform/script/lexer.h"

#include "platform/error/error.h"
#include "platform/text/text.h"

#include <utility>

using namespace Qt::StringLiterals;

namespace script {

namespace {

/// A name that stands for a value, else nothing.
QVariant constant(QStringView name)
{
    // Compared without regard to case. These words become values, so a script cannot use them as
    // names of variables.
    static const std::pair<QStringView, QVariant> constants[] = {
        {u"True", true},
        {u"False", false},
        {u"vbYesNo", 4},
        {u"vbQuestion", 32},
        {u"vbYes", 6},
        {u"vbTab", u"\t"_s},
    };
    for (const auto &[known, value] : constants)
        if (name.compare(known, Qt::CaseInsensitive) == 0)
            return value;
    return {};
}

bool isInLine(QChar character)
{
    return character != u'\r' && character != u'\n';
}

Error unreadable()
{
    return Error(Error::SyntaxError, u"Syntax error: unknown character or text without end"_s);
}

class Scanner {
public:
    explicit Scanner(QStringView text)
        : m_text(text)
    {
    }

    Token next(int line)
    {
        const bool afterBlank = skipWhile([](QChar character) { return character == u' ' || character == u'\t'; });
        // A comment stops short of the line end, which then becomes the token.
        if (skipOneOf(u"'"))
            skipWhile(isInLine);

        const qsizetype begin = m_place;
        const Token::Kind kind = skipToken();
        Token token{kind, m_text.sliced(begin, m_place - begin), {}, line, afterBlank};
        if (kind == Token::Word) {
            token.value = constant(token.text);
            // Asks whether there is a value, not whether it is true: False is a value as well.
            token.kind = token.value.isValid() ? Token::Value : Token::Word;
        } else if (kind == Token::Value && token.text.startsWith(u'"')) {
            // The outer quotes go and doubled ones become single: "a""b" gives a"b.
            token.text = token.text.sliced(1).chopped(1);
            token.value = token.text.toString().replace(u"\"\""_s, u"\""_s);
        } else if (kind == Token::Value) {
            token.value = token.text.toDouble();
        }
        return token;
    }

private:
    QChar ahead(qsizetype count = 0) const
    {
        // A null character behind the end matches none of the tests, so callers need not check the
        // size.
        return m_place + count < m_text.size() ? m_text[m_place + count] : QChar();
    }

    template <class Test> bool skipWhile(Test test)
    {
        const qsizetype begin = m_place;
        while (m_place < m_text.size() && test(m_text[m_place]))
            ++m_place;
        return m_place > begin;
    }

    bool skipOneOf(QStringView characters)
    {
        const bool found = characters.contains(ahead());
        m_place += found;
        return found;
    }

    Token::Kind skipToken()
    {
        if (m_place == m_text.size())
            return Token::TextEnd;
        if (ahead().isLetter()) {
            skipWhile([](QChar character) { return character.isLetterOrNumber() || character == u'_'; });
            return Token::Word;
        }
        // Numbers come before signs, so that the dot in ".5" is not taken for a sign of its own.
        if (skipNumber() || skipQuoted())
            return Token::Value;
        // CR, LF and the pair of both each make one token, so a line is counted once.
        if (!isInLine(ahead())) {
            skipOneOf(u"\r");
            skipOneOf(u"\n");
            return Token::LineEnd;
        }
        if (skipOneOf(u"<"))
            skipOneOf(u"=>");
        else if (skipOneOf(u">"))
            skipOneOf(u"=");
        else if (!skipOneOf(u"-+*/&=(),."))
            throw unreadable();
        return Token::Sign;
    }

    /// "12", "1.", ".5", "1.5e-3"
    bool skipNumber()
    {
        // A dot alone is no number; a digit has to follow it.
        if (!isDigit(ahead(ahead() == u'.' ? 1 : 0)))
            return false;
        skipWhile(isDigit);
        skipOneOf(u".");
        skipWhile(isDigit);
        // The exponent is taken only if a digit follows: "1.5e-3" is read whole, while "2e" stops
        // before the letter.
        const qsizetype digits = ahead(1) == u'+' || ahead(1) == u'-' ? 2 : 1;
        if (ahead().toLower() == u'e' && isDigit(ahead(digits))) {
            m_place += digits;
            skipWhile(isDigit);
        }
        return true;
    }

    /// A doubled quote ends one piece of the text and begins the next.
    bool skipQuoted()
    {
        const qsizetype begin = m_place;
        while (skipOneOf(u"\"")) {
            skipWhile([](QChar character) { return character != u'"' && isInLine(character); });
            if (!skipOneOf(u"\""))
                throw unreadable();
        }
        return m_place > begin;
    }

    QStringView m_text;
    qsizetype m_place = 0;
};

}

std::vector<Token> readTokens(const QString &text, int &line)
{
    // The caller's variable is counted along, so when the scanner throws it holds the line of the
    // failure. A line end still carries the number of the line that it ends.
    line = 1;
    std::vector<Token> tokens;
    Scanner scanner(text);
    do {
        tokens.push_back(scanner.next(line));
        if (tokens.back().kind == Token::LineEnd)
            ++line;
    } while (tokens.back().kind != Token::TextEnd);
    return tokens;
}

}
