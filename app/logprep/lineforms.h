#pragma once

#include <string_view>

// What the lines of a capture look like.

std::string_view withoutLeadingBlanks(std::string_view line);
std::string_view withoutBlanksBehind(std::string_view line);
std::string_view trimmed(std::string_view line);
bool isBlank(std::string_view line);

/// "PAGE 001"
bool isPageHeader(std::string_view line);

/// What the switch waits with for a command: ">", ".", "=>", "REQ:". No character: the line has no prompt.
char promptOf(std::string_view line);

/// Where the text behind the prompt of a line begins, at its end if there is none. At the start: the line has no
/// prompt.
size_t beginBehindPrompt(std::string_view line);

/// Whether the switch waits for a command at the end of the line.
bool isBarePrompt(std::string_view line);

/// Whether a text begins in a form where 9 is any digit and A any capital.
bool hasForm(std::string_view text, std::string_view form);

/// Whether two texts have digits, capitals and all else at the same places, as the rows of a table do.
bool isAlike(std::string_view first, std::string_view second);

/// The same for rows whose numbers may have other widths: "LEFT 2        USED 48", "LEFT 27       USED 273".
bool hasSameColumns(std::string_view first, std::string_view second);

/// Whether two texts differ in their digits only.
bool hasSameLetters(std::string_view first, std::string_view second);

/// Whether a line is one of those that a print has once or in a few rows: "RELEASE 25", "CARD1 DCH 11".
bool isRareLine(std::string_view line);

/// Where the date stands in a row of the telephone list, behind a name of up to eight characters:
/// "TIM101  22 FEB 2003 0 ...", "NO DES  NO DATE     0 ...". The longest names leave no blank. Nowhere: the line is no
/// such row.
size_t dateOfTelephone(std::string_view line);
bool isTelephone(std::string_view line);

/// The number in a line like those of packages, a name and a number: "PK005   5". Negative: the line is no such one.
int packageNumber(std::string_view line);
