#include "app/sitesurvey/frame.h"

#include "app/common/errors.h"
#include "app/common/referencedata.h"
#include "app/common/words.h"
#include "app/sitesurvey/sitesurvey.h"
#include "platform/boxes/boxes.h"

#include <optional>
#include <QFile>

using namespace Qt::StringLiterals;

namespace {

struct CodeColumn {
    QString tModuleTypeCodes::*kind;
    QLatin1StringView name;
};

constexpr CodeColumn codeColumns[] = {
    {&tModuleTypeCodes::sCore, "CORE"_L1},
    {&tModuleTypeCodes::sCoreNet, "CORENET"_L1},
    {&tModuleTypeCodes::sNetwork, "NETWORK"_L1},
    {&tModuleTypeCodes::sIpeCop, "IPECOP"_L1},
    {&tModuleTypeCodes::sFibWm, "FIB_WM"_L1},
    {&tModuleTypeCodes::sFibFm, "FIB_FM"_L1},
    {&tModuleTypeCodes::sCarWm, "CAR_WM"_L1},
    {&tModuleTypeCodes::sCarFm, "CAR_FM"_L1},
    {&tModuleTypeCodes::sMgExpsion, "MG_EXPSION"_L1},
    {&tModuleTypeCodes::sMgExpder, "MG_EXPDER"_L1},
    {&tModuleTypeCodes::sMgCabinet, "MG_CABINET"_L1},
};

void readModuleTypes(LoadedSite &site, const DataPaths &paths, ModuleKinds kinds)
{
    const auto rows = requiredRows(referenceDatabase(paths.glbMainDbPath), u"*"_s,
        {u"PABX_STRUCTURE"_s, {{u"VERSION"_s, site.glbSysGeneric}, {u"SYSTEM"_s, site.glbSysType}}});
    for (const auto kind : kinds) {
        const QString column = std::ranges::find(codeColumns, kind, &CodeColumn::kind)->name;
        if (rows.first().isNull(column))
            throw Error::ofTable(u"PABX_STRUCTURE"_s, u"has no value for "_s + column);
        site.glbModuleTypes.*kind = rows.first().text(column);
    }
}

/// Window, reports and order file would take half a survey, or an earlier site's, for all that this site has. An empty
/// file is none to them.
bool discardSurvey(const QString &path)
{
    try {
        Database::release(path);
    } catch (const Error &) {
        return false; // in the midst of a transaction
    }
    return !QFile::exists(path) || QFile::remove(path) || QFile::resize(path, 0);
}

ComponentPtr<clsLayout> layoutAfterRepair()
{
    try {
        return createComponent<clsLayout>(LayoutClassId);
    } catch (const Error &) {
        dialogs().ask({.text = u"An error occured while creating reference to System Layout object.\r"
                               "Zarvello will now attempt to register this module on your PC"_s,
            .icon = Icon::Information});
        registerLayoutLibrary();
        return createComponent<clsLayout>(LayoutClassId);
    }
}

void fill(clsLayout &layout, QStringList &warnings, const SurveyRows &writeRows)
{
    Database database = surveyDatabase(layout);
    Transaction transaction(database);
    QStringList faults;
    SurveyWriter writer(layout, faults);
    writeRows(writer);
    transaction.commit();

    if (faults.isEmpty())
        return;
    warnings += faults;
    // The summary of the load's warnings has been shown by now.
    constexpr int MostLines = 10;
    dialogs().ask({.text = faults.mid(0, MostLines).join(u'\r'), .icon = Icon::Exclamation, .title = u"Site Survey"_s});
}

/// Gives back the failure, if any.
std::optional<Error> build(
    Program &program, const std::function<ComponentPtr<clsLayout>()> &prepare, const SurveyRows &writeRows)
{
    try {
        const ComponentPtr<clsLayout> layout = prepare();
        pointAtSurvey(*layout, program.paths);
        layout->CreateDB();
        fill(*layout, program.site.glbErrors, writeRows);
        return {};
    } catch (const Error &failure) {
        if (!discardSurvey(program.paths.glbLayoutDbPath))
            program.paths.glbLayoutDbPath.clear();
        return failure;
    }
}

}

SurveyWriter::SurveyWriter(clsLayout &layout, QStringList &warnings)
    : m_layout(layout)
    , m_warnings(warnings)
{
}

void SurveyWriter::insert(const QString &table, const QStringList &items)
{
    if (!m_layout.InsertRecord(m_layout.DBFileName(), table, items))
        warn(u"The Site Survey lacks this row of %1: %2"_s.arg(table, items.join(u' ')));
}

void SurveyWriter::warn(const QString &text)
{
    warnAbout(m_warnings, text);
}

bool buildSurvey(Program &program, ModuleKinds kinds, const SurveyRows &writeRows)
{
    const auto prepare = [&] {
        readModuleTypes(program.site, program.paths, kinds);
        return layoutAfterRepair();
    };
    const auto failure = build(program, prepare, writeRows);
    if (failure)
        dialogs().ask({.text = u"Zarvello is unable to generate a Details Report for this System.\r"_s
                + reasonOrAdvice(*failure, program.load),
            .icon = Icon::Exclamation});
    return !failure;
}

void buildSurveySilently(Program &program, const SurveyRows &writeRows)
{
    const auto prepare = [] { return createComponent<clsLayout>(LayoutClassId); };
    build(program, prepare, writeRows);
}

Database surveyDatabase(const clsLayout &objLayout)
{
    return Database(objLayout.DBFileName(), objLayout.DBPassword);
}
