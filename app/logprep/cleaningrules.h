#pragma once

#include "app/logprep/linesource.h"

// What the switch prints between and into the lines of a print, and how it is taken out again.

/// What the switch shows when nobody is logged in.
bool isIdleDisplay(std::string_view line);

/// Of "BUG4004 + 0A1B2C3D 0A1B2C3D TN 004 0 00 05", a software error in front of a print line, only the print line is
/// left. One with a line of its own stays.
void cutSoftwareError(std::string &line);

/// Takes out what a customer has typed and no reader needs: the names of telephones, units, ports and call servers.
/// They may hold any word that the readers look for.
void cutNames(std::string &line);

/// Makes every "***" a "****": three asterisks are for the marker lines of the marked file. Only rows of tables may
/// have them.
void lengthenAsterisks(std::string &line);

/// Refuses a capture whose stamp names a program version that did not yet extract all we need.
void testVersion(std::string_view stamp);

/// Takes patch notices out ("PAT 0001 INSERTED"). What stands behind a notice that begins its line joins the line
/// before it, and an empty line stays in its place.
class WithoutPatchNotices final : public LineSource {
public:
    explicit WithoutPatchNotices(LineSource &source);
    bool next(std::string &line) override;

    bool anyFound() const;

private:
    bool readAhead();

    LineSource &m_source;
    std::string m_ahead;
    bool m_more = false;
    bool m_started = false;
    bool m_found = false;
    int m_emptied = 0; // empty lines to come before the one ahead
};

/// Joins the two lines on which the switch prints a described unit: "TYPE 2000 DES NONE", "TN 004 0 11 06 UNEQ".
class WithJoinedUnits final : public LineSource {
public:
    explicit WithJoinedUnits(LineSource &source);
    bool next(std::string &line) override;

private:
    LineSource &m_source;
    std::string m_second;
};
