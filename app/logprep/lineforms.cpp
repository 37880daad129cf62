#include "app/logprep/lineforms.h"

#include "platform/text/text.h"

#include <algorithm>

namespace {

/// 9 for a digit, A for a capital.
char formOf(char character)
{
    const bool isDigit = character >= '0' && character <= '9';
    const bool isCapital = character >= 'A' && character <= 'Z';
    return isDigit ? '9' : isCapital ? 'A' : character;
}

}

std::string_view withoutLeadingBlanks(std::string_view line)
{
    return line.substr(std::min(line.find_first_not_of(' '), line.size()));
}

std::string_view trimmed(std::string_view line)
{
    line = withoutLeadingBlanks(line);
    return line.substr(0, line.find_last_not_of(' ') + 1);
}

bool isBlank(std::string_view line)
{
    return withoutLeadingBlanks(line).empty();
}

bool isPageHeader(std::string_view line)
{
    constexpr size_t longest = 8;
    const auto header = trimmed(line);
    if (!header.starts_with("PAGE") || header.size() > longest)
        return false;
    const auto number = header.substr(header.size() - 3);
    return isNumeric(QString::fromLatin1(number.data(), qsizetype(number.size())));
}

bool hasForm(std::string_view text, std::string_view form)
{
    const auto fits = [](char meant, char character) { return character == meant || formOf(character) == meant; };
    return text.size() >= form.size() && std::equal(form.begin(), form.end(), text.begin(), fits);
}

bool isAlike(std::string_view first, std::string_view second)
{
    return std::ranges::equal(first, second, {}, formOf, formOf);
}

bool hasSameColumns(std::string_view first, std::string_view second)
{
    constexpr size_t widestDifference = 2;
    const auto isNumberOrBlank = [](char character) { return character == ' ' || formOf(character) == '9'; };
    const auto fits = [&](char one, char other) {
        return formOf(one) == formOf(other) || (isNumberOrBlank(one) && isNumberOrBlank(other));
    };
    const auto [shorter, longer] =
        std::minmax(first, second, [](auto one, auto other) { return one.size() < other.size(); });
    const auto more = longer.substr(shorter.size());
    return more.size() <= widestDifference && std::ranges::all_of(more, isNumberOrBlank)
        && std::equal(shorter.begin(), shorter.end(), longer.begin(), fits);
}

size_t dateOfTelephone(std::string_view line)
{
    constexpr size_t longestName = 8;
    constexpr std::string_view forms[] = {"NO DATE ", "99 AAA 9999 9 ", "99 AAA 99 9 ", "99 99 9999 9 "};
    for (size_t place = 1; place <= std::min(longestName + 1, line.size()); ++place) {
        if (line[place - 1] != ' ' && place != longestName)
            continue;
        if (std::ranges::any_of(forms, [text = line.substr(place)](auto form) { return hasForm(text, form); }))
            return place;
    }
    return line.npos;
}

bool isTelephone(std::string_view line)
{
    return dateOfTelephone(line) != line.npos;
}
