#include "app/common/referencedata.h"
#include "app/common/rounding.h"
#include "app/sitesurvey/frame.h"
#include "app/sitesurvey/sitesurvey.h"
#include "BFLAYOUT/survey/codes.h"

#include <QMap>
#include <set>

using namespace Qt::StringLiterals;

namespace {

struct Place {
    int row = 0;
    int col = 0;
    int tier = 0;
};

/// The columns of a system, with the places that are taken.
class Floor {
public:
    explicit Floor(int moduleCount)
        : m_columns(static_cast<int>(RoundToDecimals(double(moduleCount) / Survey::TiersInColumn, 1)))
    {
    }

    int columns() const { return m_columns; }

    /// Whether the place is free is not asked. One beyond the last column adds columns.
    void put(int moduleId, Place place)
    {
        m_places.insert(moduleId, place);
        m_taken.insert({place.col, place.tier});
        m_columns = std::max(m_columns, place.col + 1);
    }

    /// Into the free places, column by column from the foot up. Those that find none are left out.
    void fillUp(QList<int> moduleIds)
    {
        for (int col = 0; col < m_columns; ++col)
            for (int tier = 0; tier < Survey::TiersInColumn && !moduleIds.isEmpty(); ++tier)
                if (!m_taken.contains({col, tier}))
                    put(moduleIds.takeFirst(), {0, col, tier});
    }

    const QMap<int, Place> &places() const { return m_places; }

private:
    int m_columns;
    std::set<std::pair<int, int>> m_taken;
    QMap<int, Place> m_places;
};

/// The modules of a survey by what they are, each list in the order of placing.
struct Modules {
    int count = 0;
    QList<int> cores;
    QList<int> coreNets;
    QMap<int, QList<int>> networkGroups; // by group number
    QList<int> interGroup;
    QList<int> ipe;
};

QList<int> modulesOfKind(Database &survey, int kind)
{
    QList<int> ids;
    for (const Row &row :
        survey.query(u"SELECT ModuleID FROM AllModules WHERE Type1 = ? ORDER BY Module_No, ModuleID"_s, {kind}))
        ids.append(row.value(0).toInt());
    return ids;
}

Modules readModules(Database &survey)
{
    Modules modules{.count = survey.query(u"SELECT count(*) FROM AllModules"_s).first().value(0).toInt(),
        .cores = modulesOfKind(survey, eModuleKind::Core),
        .interGroup = modulesOfKind(survey, eModuleKind::InterGroup),
        .ipe = modulesOfKind(survey, eModuleKind::Ipe)};
    if (!modules.interGroup.isEmpty())
        modules.count = modules.interGroup.first() + 1;

    const auto grouped =
        survey.query(u"SELECT ModuleID, NetType, GroupNo FROM AllGroups JOIN AllModules USING (GroupID) "
                     "ORDER BY GroupID, ModuleID"_s);
    for (const Row &row : grouped) {
        const int id = row.value(0).toInt();
        if (row.value(1) == eNetType::CoreNet)
            modules.coreNets.append(id);
        else if (row.value(1) == eNetType::Network)
            modules.networkGroups[row.value(2).toInt()].append(id);
    }
    return modules;
}

/// Where the first module of a network group stands.
std::optional<Place> placeOfGroup(int groupNo, bool hasCoreModules, const DataPaths &paths)
{
    const auto rows =
        referenceDatabase(paths.glbMainDbPath)
            .query(u"SELECT Row, Col, Tier FROM NET_GRP_POS WHERE GroupNo = ? AND HasCORE = ? ORDER BY rowid"_s,
                {groupNo, hasCoreModules});
    if (rows.isEmpty())
        return {};
    const Row &row = rows.first();
    return Place{row.value(0).toInt(), row.value(1).toInt(), row.value(2).toInt()};
}

/// Ends early where the system is not built as any that is known.
void arrange(const Modules &modules, Floor &floor, const DataPaths &paths)
{
    const bool hasCoreModules = !modules.cores.isEmpty();
    const QList<int> &processors = hasCoreModules ? modules.cores : modules.coreNets;
    if (hasCoreModules ? processors.size() != 2 : processors.isEmpty())
        return;
    floor.put(processors[0], {0, 0, 0});
    if (processors.size() > 1)
        floor.put(processors[1], floor.columns() > 1 ? Place{0, 1, 0} : Place{0, 0, 1});

    for (const auto &[groupNo, ids] : modules.networkGroups.asKeyValueRange()) {
        auto place = placeOfGroup(groupNo, hasCoreModules, paths);
        if (!place)
            return;
        for (const int id : ids) {
            floor.put(id, *place);
            ++place->tier;
        }
    }

    if (!modules.interGroup.isEmpty())
        floor.put(modules.interGroup.first(), {0, 0, Survey::TiersInColumn - 1});
    floor.fillUp(modules.ipe);
}

void position(clsLayout &objLayout, const DataPaths &paths)
{
    Database survey = surveyDatabase(objLayout);
    const Modules modules = readModules(survey);
    Floor floor(modules.count);
    arrange(modules, floor, paths);

    Transaction transaction(survey);
    for (const auto &[id, place] : floor.places().asKeyValueRange())
        objLayout.UpdateRecord(objLayout.DBFileName(), u"AllModules"_s,
            recordItems({{"Row", place.row}, {"Col", place.col}, {"Tier", place.tier}}), u"ModuleID = %1"_s.arg(id));
    transaction.commit();
}

}

void positionLargeModules(clsLayout &objLayout, const DataPaths &paths)
{
    try {
        position(objLayout, paths);
    } catch (const Error &) {
        // Every module has a place already, and the user can choose a better one in the layout window.
    }
}
