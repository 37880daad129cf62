/*
 * Finds out from the reference database which kinds of module a system takes, offers those in a
 * window and hands the chosen counts to the host. Show reads the database and fills the window.
 * The buttons lead to exitForm, which copies the counts into the public fields, checks them and
 * emits KillCustomLayout. The window stays open until the host closes it.
 */
#include "CUSTOMIZELAYOUT/clscustomizelayout.h"

#include "CUSTOMIZELAYOUT/frmcustomlayout.h"
#include "platform/boxes/boxes.h"
#include "platform/database/database.h"
#include "platform/settings/settings.h"
#include "platform/text/text.h"

#include <optional>

using namespace Qt::StringLiterals;
using Form = frmCustomLayout;

namespace {

/// The two digits a generic begins with; "", which no table holds, when it does not.
QString genericVersion(const QString &generic)
{
    // "24B" gives "24", while "4B" and an empty text give "".
    const bool known = generic.size() >= 2 && generic[0].isDigit() && generic[1].isDigit();
    return known ? generic.first(2) : QString();
}

QList<Row> read(const QString &databaseFile, const QString &sql, const QVariantList &values)
{
    return Database(databaseFile, secret(u"DatabasePassword"_s)).query(sql, values);
}

/// The part codes of the modules that a system is built of.
Row readStructure(const QString &databaseFile, const QString &generic, const QString &systemType)
{
    // The lowest rowid wins when several rows fit, so the answer is the same each time.
    const QList<Row> rows = read(databaseFile,
        u"SELECT CORE, CORENET, NETWORK, IPECOP, CAR_WM, MG_EXPSION, MG_EXPDER, MG_CABINET "
        "FROM PABX_Structure WHERE VERSION = ? AND SYSTEM = ? ORDER BY rowid LIMIT 1"_s,
        {genericVersion(generic), systemType});
    if (rows.isEmpty())
        throw Error::own(1, u"Reading generic in System_def table in D\\B"_s);
    return rows.first();
}

/// No value: the system does not take this kind of module.
std::optional<QString> partCode(const Row &structure, const QString &column)
{
    // Null and "X" both mean that the module is not taken. An empty text is still a value, and the
    // module is offered without a code.
    if (structure.isNull(column) || structure.text(column) == u"X")
        return {};
    return structure.text(column);
}

/// A system of 16 loops has one core/network module, a larger one two.
int coreNetModules(const QString &databaseFile, const QString &generic)
{
    const QList<Row> rows = read(databaseFile,
        u"SELECT MAXLOOPS FROM GENERIC WHERE VERSION = ? ORDER BY rowid LIMIT 1"_s, {genericVersion(generic)});
    if (rows.isEmpty())
        throw Error::own(1, u"Reading MaxLoops in Generic table in D\\B"_s);
    // MAXLOOPS is text, hence leadingNumber: 16 gives one module, any other number two.
    return leadingNumber(rows.first().text(u"MAXLOOPS"_s)) == 16 ? 1 : 2;
}

}

clsCustomizeLayout::clsCustomizeLayout() = default;
clsCustomizeLayout::~clsCustomizeLayout() = default;

void clsCustomizeLayout::Show()
{
    // Everything that reads the database comes before openWindow, so an error leaves no new window
    // behind and an open one unchanged.
    const Row structure = readStructure(sDBName, sGeneric, sSystemType);
    const auto core = partCode(structure, u"CORE"_s);
    const auto coreNet = partCode(structure, u"CORENET"_s);
    const int coreNetCount = coreNet ? coreNetModules(sDBName, sGeneric) : 0;
    const bool takesIGS = IsSystemIGSFNF(sGeneric, veSystemModel);
    const double release = leadingNumber(sSystemRelease);

    Form &window = openWindow();
    // openWindow may return a window that is already filled, so the lines of an earlier system are
    // cleared first.
    window.clear();
    // The core line needs a network module beside the core, the call server line a chassis. A
    // system with both gets both lines, with the same part code.
    if (core && partCode(structure, u"NETWORK"_s))
        window.offer(Form::Core, *core, 2);
    if (core && partCode(structure, u"MG_EXPSION"_s))
        window.offer(Form::CallServer, *core);
    if (coreNet)
        window.offer(Form::CoreNet, *coreNet, coreNetCount);
    // This line has no list to choose from: the count is 0 for an FNF system and 1 otherwise.
    if (takesIGS)
        window.offer(Form::Igs, {}, bIsFNF ? 0 : 1);
    // Release 3 is included and 15 is not, so 14.5 still gets the line.
    if (veSystemModel == QN && release >= 3 && release < 15)
        window.offer(Form::Cots);

    // These kinds depend on nothing but their own column.
    const QList<std::pair<Form::Module, QString>> columns = {{Form::Network, u"NETWORK"_s}, {Form::Ipe, u"IPECOP"_s},
        {Form::WallMounted, u"CAR_WM"_s}, {Form::Chassis, u"MG_EXPSION"_s}, {Form::ChassisExpander, u"MG_EXPDER"_s},
        {Form::Cabinet, u"MG_CABINET"_s}};
    for (const auto &[kind, column] : columns)
        if (const auto code = partCode(structure, column))
            window.offer(kind, *code);

    window.show();
}

frmCustomLayout &clsCustomizeLayout::openWindow()
{
    // The signals are connected only when a window is loaded. Connecting them again for an open
    // one would run exitForm twice for each click.
    if (m_frmMain.get())
        return *m_frmMain.get();
    Form *window = m_frmMain.load(windowInFront());
    connect(window->cmdOK, &QPushButton::clicked, this, [=, this] { exitForm(*window, false); });
    connect(window->cmdCancel, &QPushButton::clicked, this, [=, this] { exitForm(*window, true); });
    connect(window, &FormWindow::unloaded, this, [=, this](CloseReason reason) {
        // Closing by the user counts as cancelling. Closing from code, as closeWindow does,
        // reports nothing, since the host has already decided.
        if (reason == CloseReason::User)
            exitForm(*window, true);
    });
    return *window;
}

bool clsCustomizeLayout::IsSystemIGSFNF(const QString &generic, int model) const
{
    // For QN the answer is no without a query. For other models it is enough that the table lists
    // the version.
    return model != QN
        && !read(
            sDBName, u"SELECT GENERIC_4_Z1_8 FROM GENERIC_4_Z1_8 WHERE GENERIC_4_Z1_8 = ?"_s, {genericVersion(generic)})
                .isEmpty();
}

/// Also a cancelled choice leaves its counts; only a coherent one is confirmed.
void clsCustomizeLayout::exitForm(const frmCustomLayout &window, bool bCancel)
{
    // Must come before incoherence, which reads the counts from the fields and takes from the
    // window only which lines are open.
    takeCounts(window);
    const QString fault = bCancel ? QString() : incoherence(window);
    if (fault.isEmpty())
        Q_EMIT KillCustomLayout(bCancel);
    else
        dialogs().ask({.text = fault, .icon = Icon::Exclamation, .title = u"Incoherent configuration"_s});
}

void clsCustomizeLayout::takeCounts(const frmCustomLayout &window)
{
    iModulesCore = window.count(Form::Core);
    iModulesCoreNet = window.count(Form::CoreNet);
    iModulesNetwork = window.count(Form::Network);
    iModuleIPE = window.count(Form::Ipe);
    iModuleIPE_WM = window.count(Form::WallMounted);
    iModuleIGS = window.count(Form::Igs);
    iModuleCallServer = window.count(Form::CallServer);
    iModuleMGExpansion = window.count(Form::Chassis);
    iModuleMGExpander = window.count(Form::ChassisExpander);
    iModuleMGCabinet = window.count(Form::Cabinet);
    iModuleCOTS = window.count(Form::Cots);
}

/// What is wrong with the counts; "" when they fit together.
QString clsCustomizeLayout::incoherence(const frmCustomLayout &window) const
{
    const bool chassis = window.isOpen(Form::Chassis) || window.isOpen(Form::ChassisExpander);

    // The check applies only where the user can choose the network count; core modules alone are
    // enough to pass it.
    if (window.isOpen(Form::Network) && iModulesCore + iModulesCoreNet + iModulesNetwork == 0)
        return u"Core and Network groups must be selected"_s;
    // Chassis, expanders and cabinets count together, so one cabinet is enough.
    if ((chassis || window.isOpen(Form::Cabinet)) && iModuleMGCabinet + iModuleMGExpansion + iModuleMGExpander == 0)
        return u"At least 1 Media Gateway must be selected"_s;
    // Each expander needs a chassis: 2 and 2 pass, 2 expanders with 1 chassis do not.
    if (chassis && iModuleMGExpander > iModuleMGExpansion)
        return u"Number of chassis expanders can not be greater than the number of chassis"_s;
    return {};
}

void clsCustomizeLayout::closeWindow()
{
    m_frmMain.unload();
}

QWidget *clsCustomizeLayout::UserInterfacehWnd() const
{
    return m_frmMain.get();
}

void registerCustomizeLayoutLibrary()
{
    registerComponent(u"zvCustomizeLayout80.clsCustomizeLayout"_s, [] { return new clsCustomizeLayout; });
}
