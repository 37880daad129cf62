#include "BFLAYOUT/rules/layoutmatrix.h"

#include "BFLAYOUT/rules/moduletexts.h"
#include "BFLAYOUT/survey/codes.h"

#include <map>
#include <QMap>

using namespace Qt::StringLiterals;

namespace {

constexpr int CellWidth = 12;
constexpr auto LineEnd = "\\par\n"_L1;

struct Cell {
    QString label;
    bool marked = false;

    bool isUsed() const { return marked || !label.isEmpty(); }
};

using Stack = std::array<Cell, Survey::TiersInColumn>;
using Aisle = std::map<int, Stack>; // by Col
using BayFace = std::map<int, Aisle>; // by Row

QString networkLabel(const ModuleZ1 &module, const NetworkGroup &group)
{
    static const QMap<int, QString> words{{eNetType::CoreNet, u"CORENET "_s}, {eNetType::Network, u"NET "_s}};
    const std::optional<int> side = sideInGroup(module, group);
    return side ? words.value(group.NetType) + u"%1,%2"_s.arg(module.GroupID).arg(*side) : QString();
}

QString labelOf(OpenSurvey &survey, const ModuleZ1 &module)
{
    switch (module.Type1) {
    case eModuleKind::Network:
        return networkLabel(module, survey.group(module.GroupID).value_or(NetworkGroup()));
    case eModuleKind::Core:
        return u"CORE #%1"_s.arg(module.Module_No % 2);
    case eModuleKind::Ipe:
        return u"IPE #%1"_s.arg(module.Module_No);
    case eModuleKind::InterGroup:
        return u"IGS"_s;
    default:
        return {};
    }
}

/// Only the rows and columns that have something to show. Of two modules in one place the later one is seen.
std::optional<BayFace> bayFace(OpenSurvey &survey, int markedModuleId)
{
    BayFace face;
    for (const ModuleZ1 &module : survey.rsAllModules()) {
        const auto [row, column, tier] = module.place;
        if (tier >= Survey::TiersInColumn)
            return {};
        face[row][column][tier] = {labelOf(survey, module), module.ModuleID == markedModuleId};
    }
    for (auto &[row, aisle] : face)
        std::erase_if(aisle, [](const auto &column) { return std::ranges::none_of(column.second, &Cell::isUsed); });
    std::erase_if(face, [](const auto &row) { return row.second.empty(); });
    return face;
}

/// The marks around a text take no room.
QString centred(const Cell &cell, qsizetype width = CellWidth, QChar fill = u' ')
{
    const QString label = cell.label.left(width);
    const qsizetype left = (width - label.size()) / 2;
    return QString(left, fill) + (cell.marked ? u"\\b\\cf1 %1\\cf0\\b0 "_s.arg(label) : label)
        + QString(width - label.size() - left, fill);
}

QString lineOfColumns(const BayFace &face, const std::function<Cell(int, const Stack &)> &cellOf)
{
    QString line;
    for (const auto &[row, aisle] : face) {
        line += u'|';
        for (const auto &[column, stack] : aisle)
            line += centred(cellOf(column, stack)) + u'|';
    }
    return line + LineEnd;
}

}

QString BuildLayoutMatrixRTF(OpenSurvey &survey, int markedModuleId)
{
    const std::optional<BayFace> face = bayFace(survey, markedModuleId);
    if (!face)
        return {};

    QString text;
    for (int tier = Survey::TiersInColumn - 1; tier >= 0; --tier)
        text += lineOfColumns(*face, [tier](int, const Stack &stack) { return stack[tier]; });
    text += lineOfColumns(*face, [](int, const Stack &) { return Cell{QString(CellWidth, u'=')}; });
    text += lineOfColumns(*face, [](int column, const Stack &) { return Cell{u"Col-%1"_s.arg(column)}; });
    for (const auto &[row, aisle] : *face)
        text += u'|' + centred({u"Row-%1"_s.arg(row)}, (CellWidth + 1) * std::ssize(aisle) - 1, u'~') + u'|';
    return text;
}

QByteArray layoutMatrixDocument(const QString &body)
{
    return "{\\rtf1\\ansi\\ansicpg1252\\deff0{\\fonttbl{\\f0\\fmodern\\fprq1\\fcharset0 Courier New;}}\n"
           "{\\colortbl ;\\red255\\green0\\blue0;}\n"
           "\\viewkind4\\uc1\\pard\\lang1033\\f0\\fs16\n"
        + body.toLatin1() + "}\n";
}
