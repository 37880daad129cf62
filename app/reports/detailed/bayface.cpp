/*
 * Draws the modules of the saved survey as a text grid, each bay column being a stack of tiers.
 * The survey's rows are read into a sorted map, split into parts that fit across a page, and each
 * part is turned into lines of equal cells. The bars line up only in a fixed-pitch font, which the
 * section therefore sets before it writes the grid. A failed read leaves the grid empty, and the
 * notes below it are still written.
 */
#include "app/reports/detailed/equipment.h"
#include "app/reports/detailed/sections.h"
#include "BFLAYOUT/survey/codes.h"
#include "platform/error/error.h"

#include <algorithm>
#include <array>
#include <map>

using namespace Qt::StringLiterals;

namespace {

// In characters, without the bar. Seven columns of one row take 7 × 13 + 1 = 92 characters; each
// further row in the same part adds one bar.
constexpr int CellWidth = 12;
constexpr int ColumnsAcrossPage = 7;

struct Cell {
    QString text;
    bool highlighted = false;
};

struct Column {
    int number = 0;
    // Index 0 is the lowest tier. Tiers without a module keep an empty cell and so still take
    // their width in the grid.
    std::array<Cell, Survey::TiersInColumn> tiers;
};

/// The occupied columns of each row, as one sees them from the front: 1, 0, 2, 3 ...
using Bays = std::map<int, QList<Column>>;

// Keeps state from one module to the next, so one object must label all modules of a survey, in
// the order of the query.
class ModuleLabels {
public:
    QString of(const Row &module)
    {
        switch (numberIn(module, u"Type1"_s)) {
        case eModuleKind::Network:
            return ofNetworkModule(module);
        case eModuleKind::Core:
            // Module numbers 2 and 3 become CORE #0 and CORE #1.
            return u"CORE #%1"_s.arg(numberIn(module, u"Module_No"_s) % 2);
        case eModuleKind::Ipe:
            return u"IPE #"_s + module.text(u"Module_No"_s);
        case eModuleKind::InterGroup:
            return u"IGS"_s;
        default:
            // An empty label counts as no module when readBays() looks for occupied columns.
            return {};
        }
    }

private:
    QString ofNetworkModule(const Row &module)
    {
        // The outer join leaves this null when the module's group is missing. Other kinds of
        // module need no group and do not come here.
        if (module.isNull(u"KnownGroup"_s))
            throw Error(Error::NoSuchItem);
        if (const int type = numberIn(module, u"NetType"_s); type == eNetType::CoreNet || type == eNetType::Network)
            m_network = type == eNetType::CoreNet ? u"CORENET "_s : u"NET "_s;
        // The side is the one whose ModuleID0 or ModuleID1 names this module: group 4 on side 1
        // gives NET 4,1.
        for (const int side : {0, 1})
            if (module.value(u"ModuleID"_s) == module.value(u"ModuleID%1"_s.arg(side)))
                return m_network + u"%1,%2"_s.arg(module.text(u"GroupID"_s)).arg(side);
        return {};
    }

    QString m_network; // a group of another type goes by the name of the one before
};

Bays readBays(const DataPaths &paths, int highlightedId)
{
    std::map<std::pair<int, int>, Column> columns; // by row and place in it
    ModuleLabels labels;
    for (const Row &module : querySurvey(paths,
             u"SELECT m.*, g.GroupID AS KnownGroup, ModuleID0, ModuleID1, NetType FROM AllModules m "
             "LEFT JOIN AllGroups g ON g.GroupID = m.GroupID ORDER BY ModuleID"_s)) {
        const int row = numberIn(module, u"Row"_s);
        const int number = numberIn(module, u"Col"_s);
        if (row < 0 || number < 0)
            throw Error(Error::NoSuchItem);
        // Columns 0 and 1 change places in the key, and the map's sorting then yields 1, 0, 2, 3.
        // The column keeps its real number for its caption.
        Column &column = columns[{row, number < 2 ? 1 - number : number}];
        column.number = number;
        checkedItem(column.tiers, numberIn(module, u"Tier"_s)) = {
            labels.of(module), numberIn(module, u"ModuleID"_s) == highlightedId};
    }

    Bays bays;
    for (const auto &[place, column] : columns)
        if (std::ranges::any_of(column.tiers, [](const Cell &cell) { return !cell.text.isEmpty(); }))
            bays[place.first].append(column);
    return bays;
}

Rtf centred(const Cell &cell, qsizetype width, QChar fill = u' ')
{
    // CORE #1 has 7 characters, which leaves 5 blanks: 2 before and 3 after. Text longer than the
    // cell is not cut, and pushes the rest of its line to the right.
    const qsizetype room = std::max<qsizetype>(width - cell.text.size(), 0);
    const Rtf text(cell.text);
    return QString(room / 2, fill) + (cell.highlighted ? text.highlighted() : text) + QString(room - room / 2, fill);
}

/// The rows stand side by side.
Rtf lineOfCells(const Bays &bays, const std::function<Cell(const Column &)> &cellOf)
{
    Rtf line;
    for (const auto &[row, columns] : bays) {
        line = line + u"|";
        for (const Column &column : columns)
            line = line + centred(cellOf(column), CellWidth) + u"|";
    }
    return line.paragraph();
}

/// A line of a printed page takes only so many columns. A row that is broken is named in each of its parts.
QList<Bays> partsAcrossPage(const Bays &bays)
{
    QList<Bays> parts;
    int count = 0;
    for (const auto &[row, columns] : bays) {
        for (const Column &column : columns) {
            // The count runs on across rows. With 5 columns in one row and 4 in the next, the
            // first part takes 5 and 2, and the second takes the last 2 under the same row number.
            if (count++ % ColumnsAcrossPage == 0)
                parts.emplaceBack();
            parts.last()[row].append(column);
        }
    }
    return parts;
}

QString gridOf(const Bays &bays)
{
    QStringList lines;
    for (int tier = Survey::TiersInColumn - 1; tier >= 0; --tier)
        lines << lineOfCells(bays, [&](const Column &column) { return column.tiers[tier]; }).code();
    lines << lineOfCells(bays, [](const Column &) { return Cell{QString(CellWidth, u'=')}; }).code();
    lines << lineOfCells(bays, [](const Column &column) { return Cell{u"Col-%1"_s.arg(column.number)}; }).code();

    Rtf rows;
    for (const auto &[row, columns] : bays)
        rows = rows + u"|" + centred({u"Row-%1"_s.arg(row)}, (CellWidth + 1) * columns.size() - 1, u'~') + u"|";
    // This last line does not end its paragraph, unlike those above; BuildModuleGridRtf() puts the
    // breaks between parts.
    return (lines << rows.code()).join(u'\n');
}

}

QString BuildModuleGridRtf(const DataPaths &paths, int moduleId)
{
    Bays bays;
    // The result is assigned only when the whole read succeeds, so one bad module gives an empty
    // grid and not half of one.
    untilFailure([&] { bays = readBays(paths, moduleId); });
    QStringList grids;
    for (const Bays &part : partsAcrossPage(bays))
        grids << gridOf(part);
    return grids.join(u"\\par\n\\par\n"_s);
}

void writeBayface(RtfWriter &rtf, const DataPaths &paths)
{
    rtf.heading(u"Bayface Layout");
    rtf.format(RtfWriter::FixedPitch);
    rtf.WriteLine(BuildModuleGridRtf(paths, Survey::NoModule));
    rtf.line();
    rtf.line();

    rtf.format(RtfWriter::Body);
    rtf.line(u"- The detailed network report shows how the equipment is configured in software, and does not "
             "necessarily give a true definition of hardware e.g. PRI2 could be an ENET card connected to the older "
             "dual width PRI2, or could be a DPRI.");
    rtf.line(u"- Where spare loops are shown, the capability of these loops may be limited by configuration of "
             "adjacent loops.");
    rtf.line(u"- SDI/DCH/MSDL are not included on the report as their location and card type cannot be determined in "
             "all cases.");
    rtf.line(u"- Virtual Loops are shown as Phantom Loops");
    rtf.line(u"- Phantom loops are only shown when they are configured within the actual system equipment.");
}
