#pragma once

#include "app/common/state/connectionstate.h"

/// The lines of the first section whose heading begins with the name, in any letter case.
/// Throws for a missing file or section, for a line with fewer than four fields, and for line ends that are no CR LF.
QList<ScriptLine> readSection(const QString &path, const QString &name, bool ignoreLineFeed);

/// Loads a section of the installed script file. False: it cannot, the user has been told, and the script is empty.
bool read_CommandPrompt(const QString &strOption, bool ignoreLineFeed, QList<ScriptLine> &script);

/// The comment of a custom script's line that holds a custom field. It is no marker, whatever the field says.
inline constexpr QStringView HoldsCustomField = u"HoldsCustomField";

/// "or1..." and "end or1": these lines only frame what is run when a second prompt comes.
bool isMarker(const ScriptLine &line);
/// "or1...": its prompt is the second one of the line above.
bool namesOtherPrompt(const ScriptLine &line);
