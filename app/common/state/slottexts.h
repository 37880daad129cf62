#pragma once

#include <QString>

/// What a card slot says where it has no card code. Reports and databases compare these texts exactly.
namespace SlotText {
inline constexpr QLatin1StringView Unequipped("UNEQUIPPED");
inline constexpr QLatin1StringView NoSlot("NOSLOT");
inline constexpr QLatin1StringView NoCabinet("NOCAB");
inline constexpr QLatin1StringView Free("FREE");
inline constexpr QLatin1StringView Ipe("IPE");
inline constexpr QLatin1StringView Covered("========"); // by the wide card in front of it
inline constexpr QLatin1StringView Blank("BLANK   "); // shelves keep it trimmed
inline constexpr QLatin1StringView DravonaMail("DMAIL   ");
inline constexpr QLatin1StringView Vocalane("VOCALANE");
inline constexpr QLatin1StringView NoCode("NPR CODE"); // the switch gave no card code
inline constexpr QLatin1StringView Reserved("RESERVED");
inline constexpr QLatin1StringView WiredForAnalogue("W_F_Anal");
inline constexpr QLatin1StringView WiredForDigital("W_F_Digi");
}

/// Also as the user of a survey may have typed it.
inline bool isUnequipped(const QString &card)
{
    return card.compare(SlotText::Unequipped, Qt::CaseInsensitive) == 0;
}
