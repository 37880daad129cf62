/*
 * Collects the slots that begin the lines of the switch's list of unused card slots. One reader
 * takes them from a marked section and hands them to MarkFreeSlots; the other finds the list by
 * its prompts and leaves the slots with the caller. Both rely on slotOf to pass over lines that
 * name no slot.
 */
#include "app/logread/cards/unusedslots.h"

#include "app/common/logfile.h"
#include "app/common/state/codes.h"
#include "app/logread/cards/slotmarks.h"
#include "platform/text/text.h"

using namespace Qt::StringLiterals;

namespace {

/// The slot that a line begins with; empty when it begins with none.
QString slotOf(const QString &line, int systemSize)
{
    // A line shorter than the width names no slot. Only the first three characters must be a
    // number; the rest of "004 0 03" is taken unchecked.
    const int width = systemSize == Large ? 8 : 3;
    const QString slot = trimBlanks(line).left(width);
    return slot.size() == width && isNumeric(slot.left(3)) ? slot : QString();
}

}

void ReadUnusedCardSlots(const QString &logFile, QList<tCabinetSlot> &cabinetSlots)
{
    readLog(logFile, 244, [&](LogFile &log) {
        log.seekSection(u"LUC", u"identify unused card slots");
        QStringList unused;
        while (const auto line = log.nextInSection())
            if (const QString slot = slotOf(*line, Small); !slot.isEmpty())
                unused.append(slot);
        MarkFreeSlots(unused, cabinetSlots);
    });
}

void ReadUnusedCardSlotsLd20(const QString &logFile, int systemSize, QStringList &unusedCardSlots)
{
    unusedCardSlots.clear();
    readLog(logFile, 252, [&](LogFile &log) {
        if (log.atEnd())
            log.fail({});
        if (!log.SeekLogMarkers({u"LD |20"_s}))
            log.fail(u"LD 20 not found - unable to identify unused card slots");
        if (!log.SeekLogMarkers({u"REQ|LUC"_s}))
            log.fail(u"REQ LUC (LD 20) not found - unable to identify unused card slots");

        // The next prompt ends the list, so that numbers in later answers are not taken for slots.
        const auto isNextPrompt = [](const QString &line) {
            return line.contains("REQ"_L1, Qt::CaseInsensitive) || line.contains("TYPE"_L1, Qt::CaseInsensitive);
        };
        for (auto line = log.next(); line && !isNextPrompt(*line); line = log.next())
            if (const QString slot = slotOf(*line, systemSize); !slot.isEmpty())
                unusedCardSlots.append(slot);
    });
}
