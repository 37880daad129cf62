#pragma once

#include "app/terminal/script/dialogue.h"

#include <optional>

/// How far a run has got in each of the extraction's lists.
struct ListPositions {
    int v_idcs = 0;
    int v_idc = 0;
    int v_idcipe = 0;
    int v_CabNo = 1; ///< a cabinet's number
    int v_idcloop = 0;
    int v_MispNo = 0;
    int v_statdchi = 0;
    int v_mapdchi = 0;
    int v_idcmsdl = 0;
    int v_idctmdi = 0;
    int v_tn4mg = 0;
    int v_tn4dect = 0;
    int v_tn4dspdb = 0;
    int v_tn4VDect = 0;
    int v_CustNo = 0;
    int v_CDRNo = 0;
    int v_acdn = 0;
};

struct ListPlace {
    int &position;
    qsizetype size;

    bool isAtEnd() const { return position >= size; }
};

/// How far a run has got in the list that a macro word, in capitals, goes through. No value: it goes through none.
std::optional<ListPlace> placeInList(QStringView word, const ExtractionData &extract, ListPositions &positions);

/// Sends a line of the loaded script: puts the value in place of a macro word, moves on in the list that it comes
/// from, and asks the user where the line says so. Gives what was sent, unless it is a password.
/// Throws for a "CTRL+" without a key and for a list that is used up.
QString create_command(const Dialogue &dialogue, qsizetype index, ListPositions &positions);
