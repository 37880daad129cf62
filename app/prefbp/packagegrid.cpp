/*
 * Keeps the state behind the package grid: the names by package number and the set of numbers that
 * are marked. LoadReleaseFeatures() reads the names of a release, BuildPackageGrid() copies them
 * into the grid state and drops the marks, and the marking functions then work on the set. Marks
 * made before BuildPackageGrid() are lost.
 */
#include "app/prefbp/packagegrid.h"

#include "app/refdata/releases.h"
#include "platform/error/error.h"
#include "platform/text/text.h"

#include <numeric>

using namespace Qt::StringLiterals;

namespace {

/// The column of a release in the release database, down to "END".
QStringList packageNames(const DataPaths &paths, const QString &release)
{
    if (!release.contains(u'.'))
        throw Error(0, u"Incorrect Release Format : "_s + release);

    const QString column = releaseColumn(release);
    Database database(paths.glbReleaseDbPath, {});
    QStringList names;
    // A release without a column ends in the same error as one without names. The check also comes
    // before the column name goes into the SQL text.
    if (database.columns(u"ALL_RELEASES"_s).contains(column)) {
        for (const Row &row : database.query(u"SELECT [%1] FROM ALL_RELEASES ORDER BY rowid"_s.arg(column))) {
            const QString name = trimBlanks(row.text(column));
            if (name == u"END")
                break;
            // A blank name is kept too, because the place in the list is the package number;
            // leaving it out would shift those behind it.
            names.append(name);
        }
    }
    if (names.isEmpty())
        throw Error::ofTable(u"ALL_RELEASES"_s, u"has no packages in "_s + column);
    return names;
}

}

void ResetLoadState(PreFbpState &preFbp, ProgramState &program, SiteMessages &messages)
{
    preFbp = {};
    program.glbSaveState = {};
    messages.glbErrFileName.clear();
}

void LoadReleaseFeatures(
    const DataPaths &paths, const UserSettings &settings, const QString &release, QStringList &mnemonics)
{
    constexpr int SiteDependent = 190; // this package has its name at one site only
    mnemonics = underNumber(259, [&] { return packageNames(paths, release); });
    // The size check keeps the index within the list; a shorter list has no such package and stays
    // as it is. At other sites the name becomes empty, as for a number without a package.
    if (mnemonics.size() > SiteDependent)
        mnemonics[SiteDependent] = settings.glbUkJwSite ? u"UK"_s : QString();
}

void BuildPackageGrid(const SiteFeatures &features, PreFbpState &preFbp)
{
    // The grid has 25 rows by 16 columns, so 400 names fit and 401 fail.
    if (features.glbFeatureMnemonics.size() > GridRows * GridColumns)
        throw Error::own(260, u"The release has more packages than the grid has cells"_s);
    preFbp.glbGridPackageNames.clear();
    for (const QString &name : features.glbFeatureMnemonics)
        preFbp.glbGridPackageNames.append(trimBlanks(name));
    // The marks are numbers into the former names and would mean other packages now.
    preFbp.packagesInGrid.clear();
}

void MarkBasicPackages(PreFbpState &preFbp)
{
    preFbp.packagesInGrid << 0 << 1;
}

void MarkSystemTypePackage(const QString &number, const QString &action, PreFbpState &preFbp)
{
    // Other actions leave before the number is converted, so an unreadable number does not matter
    // to them.
    if (action != u"A" && action != u"D")
        return;
    const int package = underNumber(268, [&] { return toInt16(toNumber(number)); });
    if (action == u"A")
        preFbp.packagesInGrid.insert(package);
    else
        preFbp.packagesInGrid.remove(package);
}

void MarkPackagesInGrid(PreFbpState &preFbp)
{
    preFbp.packagesInGrid.insert(0);
    // The sum starts from the value already in glbPackagesPresent: from 0, packages 0, 1 and 5
    // make 6.
    preFbp.glbPackagesPresent =
        std::accumulate(preFbp.packagesInGrid.cbegin(), preFbp.packagesInGrid.cend(), preFbp.glbPackagesPresent);
}
