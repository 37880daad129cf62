/*
 * Writes the memory section from the processor settings handed in, without a query. memoryOf picks
 * the processor's name, kind of memory and sizes by the processor code, and writeMemoryAllocation
 * lays them out as two labelled rows.
 */
#include "app/reports/detailed/sections.h"

#include <QHash>

using namespace Qt::StringLiterals;

namespace {

struct Memory {
    QString processor;
    QString kind;
    QString size;
    QString flash;
};

/// "16 + 16 + 32"
QString singleBanks(const QList<int> &values)
{
    QStringList banks;
    for (const int value : values)
        banks.append(QString::number(value));
    return banks.isEmpty() ? u"0"_s : banks.join(u" + ");
}

/// The later processors print two values for each bank.
QString pairedBanks(const QList<int> &values)
{
    QStringList banks;
    // Each step adds two neighbours, so 16, 16, 32, 32 comes out as "32 + 64".
    for (qsizetype i = 0; i < values.size(); i += 2)
        banks.append(i + 1 < values.size() ? QString::number(values[i] + values[i + 1]) : QString());
    return banks.join(u" + ");
}

Memory memoryOf(const tCpuConfig &cpu)
{
    static const QHash<QString, QString> withFlash = {
        {u"68040"_s, u"CP 2"_s}, {u"68060"_s, u"CP 3"_s}, {u"68060E"_s, u"CP 4"_s}};
    // Replaces the sizes alone: the processor's name and kind of memory are printed even when
    // bCpuKnown is false.
    const auto ifKnown = [&](const QString &size) { return cpu.bCpuKnown ? size : u"indeterminate"_s; };
    const QString noFlash = u"Not Applicable"_s;

    if (cpu.sCpu == u"68030")
        return {u"CP 1"_s, u"DRAM"_s, ifKnown(singleBanks(cpu.aMemoryValues)), noFlash};
    if (withFlash.contains(cpu.sCpu))
        return {withFlash[cpu.sCpu], u"DRAM"_s, ifKnown(pairedBanks(cpu.aMemoryValues)),
            ifKnown(QString::number(cpu.iPrimaryFlash))};
    if (cpu.sCpu == u"TOLKI" || cpu.sCpu == u"TOLKV" || cpu.sCpu == u"TOLK")
        return {u"CPP (note this is SDRAM)"_s, u"SDRAM"_s, ifKnown(QString::number(cpu.iDram)), noFlash};
    return {u"CP unknown - Unexpected result"_s, u"DRAM"_s, u"not available"_s, u"Not available"_s};
}

}

void writeMemoryAllocation(RtfWriter &rtf, const tCpuConfig &cpu)
{
    const Rtf regular = Rtf::fromCode(uR"(\plain\f0\fs20 )"_s);
    // \plain clears bold, so each run states its whole format: the second label has to turn bold
    // on again after the regular value before it.
    const Rtf bold = Rtf::fromCode(uR"(\plain\b1\f0\fs20 )"_s);
    const Memory memory = memoryOf(cpu);

    rtf.heading(u"System Memory Allocation");
    rtf.format(RtfWriter::BoldBody, {1200});
    rtf.line(memory.processor);
    rtf.row({memory.kind + u": "_s, regular + memory.size});
    rtf.row({bold + u"Flash: ", regular + memory.flash});
    rtf.line();
}
