#pragma once

#include "scripting/ismoutputdetails.h"
#include "scripting/ruletables.h"

#include <functional>
#include <QHash>
#include <QList>
#include <QStringList>

class clsSharedData;

// What the generators for licences share.

/// The rules of all licences, by the licence's name in capitals. Read once for a calculation.
using LicenceRules = QHash<QString, QList<clsISMOutputDetails>>;

/// Gives the rules of a licence, the first to be tried first, in place of those in the list. False: it has none.
bool readLicenceRules(
    const clsSharedData &data, const QString &licence, LicenceRules &all, QList<clsISMOutputDetails> &rules);

/// The alias words read so far, by database and column. They are the same for all licences of a calculation.
using LicenceAliases = QHash<std::pair<QString, QString>, QList<AliasWord>>;

/// Puts the words of the script language and the places of the licences in the rules. False: the licence is unknown.
bool replaceLicenceAliases(const clsSharedData &data, LicenceAliases &aliases, QList<clsISMOutputDetails> &rules);

using RuleLines = std::function<QStringList(const clsISMOutputDetails &rule)>;

/// A procedure that does the lines of the first rule whose condition holds; "" without rules.
QString licenceScript(
    const QString &prefix, const QList<clsISMOutputDetails> &rules, const RuleLines &linesOf, const QString &message);

/// Code that begins with a member of the licence at a place: "sReported = ".
QString licenceLine(int vindex, const QString &code);

/// Takes the quantity over into the licence.
QString reportLine(int vindex, const QString &quantity);
