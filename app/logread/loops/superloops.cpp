/*
 * Reads superloops and IPE modules from the log and ties them together by number. ReadSuperloops
 * has to come before ReadXpecControllers, which checks the superloop of each segment against that
 * list. Modules are stored at the index of their own number, so the list can have gaps, and the
 * joins look modules up by index. The joins copy codes between lists that must be filled by then.
 */
#include "app/logread/loops/superloops.h"

#include "app/common/logfile.h"
#include "app/common/state/slottexts.h"
#include "app/common/words.h"
#include "platform/text/text.h"

#include <algorithm>
#include <span>

using namespace Qt::StringLiterals;

namespace {

const QString noController = u"N/A"_s;

/// A controller column holds a module number, or a hyphen for none.
bool isModule(const QString &word)
{
    return std::ranges::all_of(word, [](QChar c) { return c == u'-' || isDigit(c); });
}

/// Takes the next character that is no blank.
QString takeCharacter(QString &text)
{
    text = trimBlanks(text);
    const QString character = text.left(1);
    text.remove(0, 1);
    return character;
}

/// Takes the first and the last of the segments that a module has on the superloop: "0 3" are four.
int takeSegments(QString &text, const QString &module)
{
    const QString first = takeCharacter(text);
    const QString last = takeCharacter(text);
    return module == noController ? 0 : toInt16(toNumber(last) - toNumber(first) + 1);
}

// A hyphen or any text with other characters becomes the "N/A" that takeSegments and later steps
// test for.
QString moduleIn(const QString &column)
{
    return column.contains(u'-') || !isModule(column) ? noController : column;
}

/// Reads a line without the mark in front of its number: "004  LEFT  01 0 3  -", "012  CARR  LEFT  04 0 1  05 0 1".
tSuperloop readSuperloop(LogFile &log, QString line)
{
    tSuperloop superloop;
    superloop.iSuperloop = toInt16(toNumber(line.left(3)));
    line.remove(0, 3);

    superloop.sShelfKind = u"STD"_s;
    QString side = takeWord(line);
    // The kind is optional. A first word that is no side must be the kind, and the side follows
    // it: "CARR  LEFT" gives kind CARR and side L. RIGHT and RGHT both end up as R.
    if (!QStringList{u"LEFT"_s, u"RIGHT"_s, u"RGHT"_s}.contains(side, Qt::CaseInsensitive)) {
        superloop.sShelfKind = side;
        side = takeWord(line);
    }
    superloop.sSide = side.left(1);

    const QString first = takeWord(line);
    // The segments must still follow the controller, so a line that ends here fails just like a
    // word that is no module number.
    if (line.isEmpty() || !isModule(first))
        log.fail(u"LD 32 XPEC - Controller number missing for Superloop %1"_s.arg(superloop.iSuperloop));
    superloop.sModule0 = moduleIn(first);
    superloop.iSegments0 = takeSegments(line, superloop.sModule0);

    superloop.sModule1 = moduleIn(takeWord(line));
    superloop.iSegments1 = takeSegments(line, superloop.sModule1);
    // The second example above gives modules 04 and 05 with 2 segments each, 4 in all. The takes
    // before this must keep the order of the columns, as each one shortens the line.
    superloop.iSegments = superloop.iSegments0 + superloop.iSegments1;
    return superloop;
}

/// Fills the slots of a segment. True: a superloop serves them.
bool readSegment(int segment, const QString &superloop, tShelf &module)
{
    const bool served = isNumeric(superloop);
    // Blanks stand for a segment without a superloop, so that later comparisons by number don't
    // take it for a served one.
    module.segSuperloop(segment) = served ? superloop : u"   "_s;
    // Segment 2 covers slots 8 to 11. Served slots start empty with state 0, ready for cards; the
    // others get state 1, so that counts of free slots leave them out.
    for (tShelfSlot &slot : std::span(module.aSlots).subspan(4 * segment, 4)) {
        slot.sCard = served ? SlotText::Unequipped : SlotText::NoSlot;
        slot.iSlotState = served ? 0 : 1;
    }
    return served;
}

/// Fills what a line says of a module. True: a superloop serves it.
bool readModule(LogFile &log, const QString &line, const QList<tSuperloop> &superloops, tShelf &module)
{
    bool assigned = false;
    for (int segment = 0; segment < 4; ++segment) {
        // The four superloop numbers stand at columns 3, 7, 11 and 15, three characters each.
        const QString superloop = line.mid(3 + 4 * segment, 3);
        if (!readSegment(segment, superloop, module))
            continue;
        assigned = true;
        const double number = toNumber(superloop);
        // Number 0 passes without a check. Any other must be among the superloops read before, or
        // the two prints don't belong together.
        if (number != 0 && std::ranges::find(superloops, number, &tSuperloop::iSuperloop) == superloops.end())
            log.fail(u"Segment does not match Superloop");
    }

    module.sModuleText = line.mid(19, 7).replace(u'\\', u' ');
    if (trimBlanks(module.sModuleText).isEmpty())
        module.sModuleText = u"UNKNOWN"_s;

    const bool disabled = line.mid(27, 3) == u"YES";
    if (!disabled && line.mid(27, 2) != u"NO")
        log.fail(u"Controller (XPEC) should have YES or NO in the column describing its Enable/Disable status");
    // A module counts only if at least one segment is served and its controller is not disabled.
    // The caller gets the first of these alone, to tell the two reasons for a warning apart.
    module.bInCalculation = assigned && !disabled;
    return assigned;
}

// A module that is both disabled and without a superloop is reported as having no superloop.
void warnOfModule(int number, bool assigned, QStringList &warnings)
{
    warnAbout(warnings,
        u"IPE Module #%1 %2\rThe module will be excluded from Zarvello calculations as it’s contents cannot be "
        "identified."_s.arg(number)
            .arg(assigned ? u"is disabled."_s : u"has no Superloop assigned to it."_s));
}

}

void ReadSuperloops(const QString &logFile, QList<tSuperloop> &superloops)
{
    superloops.clear();
    readLog(logFile, 226, [&](LogFile &log) {
        log.seekSection(u"SUP", u"read Superloop Information");
        while (const auto printed = log.nextInSection()) {
            QString line = trimBlanks(*printed);
            // One letter may stand before the number. It has to go, as the number is read from the
            // first three characters.
            if (line.startsWith(u'C') || line.startsWith(u'P') || line.startsWith(u'N'))
                line = trimBlanks(line.mid(1));
            if (isNumeric(line.left(3)) && !line.contains("VIRTUAL"_L1) && !line.contains("PHANTOM"_L1))
                superloops.append(readSuperloop(log, line));
            if (line.contains("REQ"_L1))
                break;
        }
    });
}

void ReadXpecControllers(const QString &logFile, LoadedSite &site)
{
    site.glbShelves.clear();
    readLog(logFile, 227, [&](LogFile &log) {
        log.seekSection(u"XPE", u"read Conrollers informations");
        while (const auto printed = log.nextInSection()) {
            const QString line = trimBlanks(*printed);
            if (isNumeric(line.left(2))) {
                tShelf module;
                const bool assigned = readModule(log, line, site.glbSuperloops, module);
                const int number = int(leadingNumber(u'0' + line.left(2))); // never negative
                if (!module.bInCalculation)
                    warnOfModule(number, assigned, site.glbErrors);
                // The list only grows: module 5 in an empty list makes 6 entries, and a lower
                // number that comes later doesn't cut it. A number printed twice keeps the later
                // line.
                site.glbShelves.resize(std::max(site.glbShelves.size(), qsizetype(number) + 1));
                site.glbShelves[number] = module;
            } else if (line.contains("REQ"_L1)) { // the text of a module may hold the word, too
                break;
            }
        }
        // Gaps get these values, too. They are the starting point for the later steps, which
        // change only modules of another kind and wall cabinets.
        for (tShelf &module : site.glbShelves) {
            module.sShelfKind = u"STD"_s;
            module.sMounting = u"F"_s;
        }
    });
}

void JoinSuperloopControllers(SiteLoops &loops)
{
    for (tSuperloop &superloop : loops.glbSuperloops) {
        // The first loop with the same number wins. A superloop without one keeps the code it has.
        const auto loop = std::ranges::find_if(loops.glbLoops,
            [&](const tLoop &candidate) { return leadingNumber(candidate.sLoopNumber) == superloop.iSuperloop; });
        if (loop != loops.glbLoops.end())
            superloop.sCardCode = loop->sCardCode;
    }
}

void JoinShelfData(SiteLoops &loops)
{
    // Starts at 1, so module 0 gets no code from here.
    for (qsizetype module = 1; module < loops.glbShelves.size(); ++module) {
        for (const tSuperloop &superloop : std::as_const(loops.glbSuperloops)) {
            const bool isFirst = leadingNumber(superloop.sModule0) == module;
            if (isFirst || leadingNumber(superloop.sModule1) == module) {
                // The column that names the module decides which code it gets: module 5 in the
                // second column of a superloop takes sXpec1Code. The search ends at the first
                // superloop that names it.
                loops.glbShelves[module].sXpecCode = isFirst ? superloop.sXpec0Code : superloop.sXpec1Code;
                break;
            }
        }
    }
}
