#include "app/terminal/script/listloops.h"

namespace {

using SizeOf = qsizetype (*)(const ExtractionData &);

template <auto list> qsizetype sizeOf(const ExtractionData &extract)
{
    return (extract.*list).size();
}

qsizetype ipeSlotCount(const ExtractionData &extract)
{
    return extract.glbXSystemKind == LargeLater ? extract.glbXIdcForIpe.size() : extract.glbXIpeCabinets.size();
}

struct Loop {
    QStringView word;
    SizeOf size;
    int ListPositions::*position;
    qsizetype lines = 1; ///< that are repeated, the word's own being the last
};

const Loop lineLoops[] = {
    {u"IDCS", sizeOf<&ExtractionData::glbXIpeShelves>, &ListPositions::v_idcs},
    {u"IDCUNCONFIG", sizeOf<&ExtractionData::glbXUnconfiguredUnits>, &ListPositions::v_idc},
    {u"IDCFORIPE", ipeSlotCount, &ListPositions::v_idcipe},
    {u"IDCLOOPS", sizeOf<&ExtractionData::glbXSuperloopCards>, &ListPositions::v_idcloop},
    {u"MISPNO", sizeOf<&ExtractionData::glbXMispCards>, &ListPositions::v_MispNo, 3},
    {u"STATDCHI", sizeOf<&ExtractionData::glbXDchNumbers>, &ListPositions::v_statdchi},
    {u"MAPDCHI", sizeOf<&ExtractionData::glbXDchNumbers>, &ListPositions::v_mapdchi},
    {u"MSDLCARDS", sizeOf<&ExtractionData::glbXMsdlDevices>, &ListPositions::v_idcmsdl},
    {u"TMDICARDS", sizeOf<&ExtractionData::glbXTmdiDevices>, &ListPositions::v_idctmdi},
    {u"TNFORDSPDB", sizeOf<&ExtractionData::glbXTnForDspDb>, &ListPositions::v_tn4dspdb},
};

/// A group runs from two lines above its word to the next "END" or "*". Of several that are open the first is served.
const std::array<Loop, 5> groupLoops = {{
    {u"TNFORMG", sizeOf<&ExtractionData::glbXTnForMg>, &ListPositions::v_tn4mg},
    {u"TNFORDECT", sizeOf<&ExtractionData::glbXTnForDect>, &ListPositions::v_tn4dect},
    {u"CUSTNO", sizeOf<&ExtractionData::glbXCntSets>, &ListPositions::v_CustNo},
    {u"ACDN_CUST", sizeOf<&ExtractionData::glbXAcdnList>, &ListPositions::v_acdn},
    {u"TNFORVDECT", sizeOf<&ExtractionData::glbXTnForVDect>, &ListPositions::v_tn4VDect},
}};

}

ListLoops::ListLoops(const QList<ScriptLine> &script, const ExtractionData &extract)
    : m_script(script)
    , m_extract(extract)
{
}

qsizetype ListLoops::lineAfter(const QString &command, qsizetype line)
{
    const QString word = command.toUpper();
    for (size_t group = 0; group < groupLoops.size(); ++group)
        if (groupLoops[group].word == (word == u"ACDN_DN" ? QStringView(u"ACDN_CUST") : QStringView(word)))
            m_isGroupOpen[group] = true;

    line -= linesToRepeat(word);
    const QString next = m_script.value(line + 1).sCommand;
    return next == u"END" || next == u"*" ? lineAfterGroup(line) : line + 1;
}

qsizetype ListLoops::linesToRepeat(const QString &word) const
{
    for (const Loop &loop : lineLoops)
        if (word == loop.word && positions.*loop.position < loop.size(m_extract))
            return loop.lines;
    return 0;
}

qsizetype ListLoops::lineAfterGroup(qsizetype line)
{
    const auto open = std::ranges::find(m_isGroupOpen, true);
    if (open == m_isGroupOpen.end())
        return line + 1;

    const Loop &group = groupLoops[open - m_isGroupOpen.begin()];
    int &position = positions.*group.position;
    if (position >= group.size(m_extract)) {
        position = 0; // a later group goes through the list again
        *open = false;
        return line + 1;
    }
    for (qsizetype start = line; start >= 0; --start)
        if (m_script[start].sCommand.toUpper() == group.word)
            return start - 2;
    return line + 1;
}
