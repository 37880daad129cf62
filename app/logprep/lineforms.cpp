/*
 * Recognizes lines of a print by their shape, in which a digit is written as 9 and a capital as A.
 * On this rest the comparisons of two lines, the test against a table of rare lines and the search
 * for the date in a telephone's row. Prompts, page headers and package numbers are told by their
 * first words and characters. The functions keep no state, and the views they return point into
 * the caller's text, which must outlive them.
 */
#include "app/logprep/lineforms.h"

#include "platform/text/text.h"

#include <algorithm>
#include <charconv>

namespace {

/// 9 for a digit, A for a capital.
char formOf(char character)
{
    const bool isDigit = character >= '0' && character <= '9';
    const bool isCapital = character >= 'A' && character <= 'Z';
    return isDigit ? '9' : isCapital ? 'A' : character;
}

/// Whether a text begins with a date of any form, one word more and the place of a telephone:
/// "9 Jan 2001 10   004 0 00 02".
bool hasDateAndPlace(std::string_view text)
{
    constexpr int words = 4;
    text = withoutLeadingBlanks(text);
    if (!hasForm(text, "9"))
        return false;
    // Each round drops one word and the blanks behind it: "9 Jan 2001 10   004 0 00 02" comes down
    // to "004 0 00 02". When the words run out, find gives npos, and the smaller size keeps substr
    // within the text.
    for (int word = 0; word < words; ++word)
        text = withoutLeadingBlanks(text.substr(std::min(text.find(' '), text.size())));
    return hasForm(text, "999 9 99 99");
}

/// Lines that a print has once or in a few rows, so that those around them do not show what they look like: commands,
/// then in the order of an extraction. 9 is a number, A a capital and a blank any gap.
constexpr std::string_view rareLines[] = {">", ">LD 9", "REQ: AAA", "REQ: AAAA", "REQ: ****", "TYPE: AAA", "TYPE: AAAA",
    "TYPE: 9", ".****", ".TTAD", ".IDC", ".IDC 9", ".IDC 9 9 9", ".IDCS 9", ".STAT", ".STAT AA", ".STAT AAA",
    ".STAT AAA 9", ".STAT AAAA 9 FULL", "=> ****", "=> STAT AA", "=> STAT AAAA", "=> PRT SURV", "=> INV PRT CARDS",
    // the switch and its packages
    "ELNK ENABLED", "AAA 9 9 9 9 9 9", "VERSION 9", "RELEASE 9", "ISSUE 9", "ISSUE 9 +", "SYS ID: 9", "AUX ID: 9",
    "SECURITY ID: 9", "BASIC 9", "OPTF 9", "CPU AAAA9AA 9", "Program Store 9 MB", "Primary Flash 9 MB", "DRAM 9",
    "DRAM 9 MB", "Flash Boot ROM version 9", " 9 9 AAAA9AA", " 9 9 AAAA9AA CP CARD", " CMDU 9 AAAA9AA",
    // ports and loops
    "ADAN HIST", "ADAN AAA 9", "ADAN AAAA 9", "ADAN AAAA DCH 9", " USER AAA", " USER AAA AAA", "CEQU", " MPED 9D",
    " SUPL 9", " DNUM 9", " DCHL 9", " DLOP NUM DCH FRM TMDI LCMT YALM TRSH", "N9 PHANTOM", "N9 VIRTUAL",
    "XPEC S0 S1 S2 S3 TEXT DISABLED", "LOOP 9", "CARD9", "CARD9 DCH 9", "CARD9 BRI 9", "SDI 9 PORT ENBL DES: AAAA",
    "DCH 9 : OPER", "MSDL 9: ENBL", "MSDL 9: ENBL GROUP 9", " SDI 9 OPER PORT 9", " STA TTY 9 AAAA PORT 9",
    " AML 9 OPER PORT 9", " DCH 9 OPER PORT 9", " CARDID: AAAA9AA9", " CARD ID: AAAA9AA 9",
    // cards
    "=>", "=> AAAA9AA 9", "=> AAA AAAA9AA 9", "=> AAAA AAAA9AA 9", "=> AAAAA AAAA9AA 9", "9 => AAAA9AA 9",
    "9 => AAAA AAAA9AA 9", "9 => AAAAA AAAA9AA 9", "9 9 9 => AAAA9AA 9", "9 9 9 => AAAA AAAA9AA 9",
    "9 9 9 => AAAAA AAAA9AA 9", "AAA, 9 9, AAAA9AA 9",
    // telephones and units
    "CUST", "CUST 9", "FEAT CUST", "FEAT AAA", "FEAT AAAA", "NACT", "NACT 9", "TN", "TN 9 9", "TN 9 9 9 9",
    "TN 9 9 9 9 KEY 9", "TN 9 9 9 9 AAAA", "TYPE 9 TN 9 9 9 9 AAAA", "TYPE 9 TN 9 9 9 9 PHANTOM", "TYPE AAA", "CDEN AA",
    "CDEN 9A",
    // between them
    "PAGE", "PAGE 9", "PAT 9 INSERTED", "PAT9 INSERTED"};

/// Whether a whole line has a form of this table, where 9 and a blank stand for more than in `hasForm`.
bool isOfRareForm(std::string_view line, std::string_view form)
{
    // Takes a whole run of digits or blanks, and fails when there is not at least one.
    const auto skip = [&line](char first) {
        const size_t before = line.size();
        while (!line.empty() && formOf(line.front()) == first)
            line.remove_prefix(1);
        return line.size() < before;
    };
    // "TN 9 9" fits "TN 004 0" but not "TN 004 0 00 02", where text is left over. An A in a form
    // fits any capital, also within a word such as PAGE.
    for (const char meant : form) {
        if (meant == '9' || meant == ' ') {
            if (!skip(meant))
                return false;
        } else if (!line.empty() && (line.front() == meant || formOf(line.front()) == meant)) {
            line.remove_prefix(1);
        } else {
            return false;
        }
    }
    return line.empty();
}

}

std::string_view withoutLeadingBlanks(std::string_view line)
{
    // For a line of blanks find_first_not_of gives npos, which substr would answer with an
    // exception; the smaller size makes it an empty view.
    return line.substr(std::min(line.find_first_not_of(' '), line.size()));
}

std::string_view withoutBlanksBehind(std::string_view line)
{
    // With nothing but blanks, npos + 1 wraps around to 0 and the view is empty.
    return line.substr(0, line.find_last_not_of(' ') + 1);
}

std::string_view trimmed(std::string_view line)
{
    return withoutBlanksBehind(withoutLeadingBlanks(line));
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
    // The last three characters must be the number, as in "PAGE 012"; for a bare "PAGE" they are
    // "AGE". The test for "PAGE" above ensures at least four characters, so the subtraction cannot
    // wrap.
    const auto number = header.substr(header.size() - 3);
    return isNumeric(QString::fromLatin1(number.data(), qsizetype(number.size())));
}

char promptOf(std::string_view line)
{
    constexpr std::string_view questions[] = {"REQ:", "TYPE:", "FEAT"};
    constexpr std::string_view characters[] = {".", ">", "=>"};
    const auto isBeginning = [line](std::string_view text) { return line.starts_with(text); };
    if (std::ranges::any_of(questions, isBeginning))
        return ':';
    // A dot with a digit behind it, as in ".5", is no prompt. For "=>" the result is '=', and '\0'
    // means that there is none.
    return std::ranges::any_of(characters, isBeginning) && !hasForm(line, ".9") ? line.front() : '\0';
}

size_t beginBehindPrompt(std::string_view line)
{
    // In "REQ: PRT" the colon is at 3 and the result is 5; with nothing behind the prompt it is
    // the size of the line. A line such as "FEAT CUST" counts as a prompt but has none of these
    // characters, so it gives 0.
    const auto prompt = promptOf(line) ? line.find_first_of(">.:") : line.npos;
    return prompt == line.npos ? 0 : std::min(line.find_first_not_of(' ', prompt + 1), line.size());
}

bool isBarePrompt(std::string_view line)
{
    // LOOP and PAGE are questions only with a blank behind them. An empty line needs its own test
    // below, because there 0 equals the size and would pass for a bare prompt.
    const bool isQuestion = line.ends_with(' ') && (trimmed(line) == "LOOP" || trimmed(line) == "PAGE");
    return isQuestion || (!line.empty() && beginBehindPrompt(line) == line.size());
}

bool hasForm(std::string_view text, std::string_view form)
{
    const auto fits = [](char meant, char character) { return character == meant || formOf(character) == meant; };
    // Compares only the beginning of the text, and one character of the form stands for exactly
    // one of the text: "99 " fits "15 MAR" but not "5 MAR".
    return text.size() >= form.size() && std::equal(form.begin(), form.end(), text.begin(), fits);
}

bool isAlike(std::string_view first, std::string_view second)
{
    // Both must have the same length; digits may differ from digits and capitals from capitals,
    // but all else must be the same. "TN 004" is like "TN 012" and like "AB 004".
    return std::ranges::equal(first, second, {}, formOf, formOf);
}

bool hasSameLetters(std::string_view first, std::string_view second)
{
    // Stricter than isAlike: only digits may differ, so "TN 004" and "AB 004" do not fit.
    const auto fits = [](char one, char other) { return one == other || (formOf(one) == '9' && formOf(other) == '9'); };
    return std::ranges::equal(first, second, fits);
}

bool hasSameColumns(std::string_view first, std::string_view second)
{
    constexpr size_t widestDifference = 2;
    const auto isNumberOrBlank = [](char character) { return character == ' ' || formOf(character) == '9'; };
    const auto fits = [&](char one, char other) {
        // Numbers of different width still fit, as a digit may stand where the other line has a
        // blank: "LOOP  4" and "LOOP 12".
        return formOf(one) == formOf(other) || (isNumberOrBlank(one) && isNumberOrBlank(other));
    };
    const auto [shorter, longer] =
        std::minmax(first, second, [](auto one, auto other) { return one.size() < other.size(); });
    const auto more = longer.substr(shorter.size());
    // The longer line may have up to two characters more, and only digits or blanks: "AB 1" fits
    // "AB 100", but not "AB 1000" or "AB 1X".
    return more.size() <= widestDifference && std::ranges::all_of(more, isNumberOrBlank)
        && std::equal(shorter.begin(), shorter.end(), longer.begin(), fits);
}

bool isRareLine(std::string_view line)
{
    // Only the blanks behind are dropped, since some of the forms begin with a blank.
    line = withoutBlanksBehind(line);
    return std::ranges::any_of(rareLines, [line](auto form) { return isOfRareForm(line, form); });
}

size_t dateOfTelephone(std::string_view line)
{
    constexpr size_t longestName = 8;
    constexpr std::string_view forms[] = {
        "NO DATE ", "99 AAA 9999 9 ", "99 AAA 9999 99  ", "99 AAA 99 9 ", "99 99 9999 9 "};
    for (size_t place = 1; place <= std::min(longestName + 1, line.size()); ++place) {
        // A date begins behind a blank, or at 8 directly behind a name that fills all its columns,
        // as in "ABCDEFGH15 MAR 2004 7 ". Place 9 is for such a name with a blank behind it.
        if (line[place - 1] != ' ' && place != longestName)
            continue;
        if (std::ranges::any_of(forms, [text = line.substr(place)](auto form) { return hasForm(text, form); }))
            return place;
    }
    // Only a whole row may have a date of any other form.
    return line.size() > longestName && hasDateAndPlace(line.substr(longestName)) ? longestName : line.npos;
}

bool isTelephone(std::string_view line)
{
    return dateOfTelephone(line) != line.npos;
}

int packageNumber(std::string_view line)
{
    line = trimmed(line);
    const auto digits = withoutLeadingBlanks(line.substr(std::min(line.find(' '), line.size())));
    int number = -1;
    const auto end = digits.data() + digits.size();
    // "OPTF 1" gives 1, while "OPTF 1A" stops before the end and gives -1. With no digits, or a
    // number too large for int, from_chars may still reach the end, but it leaves number at -1, so
    // the result is the same.
    const bool isNumber = std::from_chars(digits.data(), end, number).ptr == end;
    return hasForm(line, "A") && isNumber ? number : -1;
}
