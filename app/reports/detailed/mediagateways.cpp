/*
 * Writes the equipment sections for call servers and media gateways: totals per card first, then a
 * table of slots. The slot rows come from the later family's survey tables, while the DSP
 * daughterboard table reads the gateway shelves held in the site state. Both public functions ask
 * listsEquipment about the site's generic and write a "not defined" note in place of the lists it
 * refuses. Gateway details match two queries by a text key of superloop and shelf, so placeOf must
 * give the same text for rows of either query.
 */
#include "app/common/state/generics.h"
#include "app/common/state/slottexts.h"
#include "app/reports/detailed/equipment.h"
#include "app/reports/detailed/sections.h"
#include "BFLAYOUT/survey/codes.h"
#include "platform/text/text.h"

#include <QHash>
#include <utility>

using namespace Qt::StringLiterals;

namespace {

constexpr char16_t NoGatewayUp[] = u"There is no Media Gateway with Status = Up";

// The three placeholders take the three values of GatewayKinds in order, so a kind added to one
// needs its counterpart in the other. The modules' table must be called m in whichever query this
// goes into.
const QString IsGateway = u"m.Type IN (?, ?, ?)"_s;
const QVariantList GatewayKinds = {eModuleKindQN::Gateway, eModuleKindQN::Expander, eModuleKindQN::Cabinet};

QString addressAndName(const Row &module)
{
    const QString name = module.text(u"Description"_s);
    // An empty text gives "not set", while Null takes the quoted form and prints as "".
    const bool isUnset = name.isEmpty() && !module.isNull(u"Description"_s);
    return u": IP = %1, Name = %2"_s.arg(module.text(u"IPAddress"_s), isUnset ? u"not set"_s : u'"' + name + u'"');
}

void writeSlotsHead(RtfWriter &rtf, const Rtf &title, const RtfWriter::TabStops &stops, const QList<Rtf> &columns)
{
    rtf.format(RtfWriter::BoldBody);
    rtf.line(title);
    rtf.tabStops(stops);
    rtf.row(columns);
    // The same stops go along with the body format, so that the rows the caller writes next line
    // up under the titles.
    rtf.format(RtfWriter::Body, stops);
}

void writeCallServerDetails(RtfWriter &rtf, const QList<Row> &cardSlots)
{
    // Indexed by slot number: 0 is SU, 1 is CPU, 2 is MMDU. value() gives an empty text for other
    // slots, where operator[] would run past the list.
    static const QStringList slotTypes = {u"SU"_s, u"CPU"_s, u"MMDU"_s};
    for (const int shelf : {0, 1}) {
        QList<Row> own = cardSlots;
        own.removeIf([&](const Row &slot) { return numberIn(slot, u"ShelfNo"_s) != shelf; });
        if (!own.isEmpty())
            writeSlotsHead(rtf, u"Module#%1"_s.arg(shelf) + addressAndName(own.first()), {2120, 3656, 4524},
                {u"Module", u"Type", u"Slot", u"Code"});
        for (const Row &slot : own) {
            const int number = numberIn(slot, u"Slot_No"_s);
            rtf.row({shelf, slotTypes.value(number), number, slot.text(u"CardID"_s)});
        }
        rtf.line();
    }
    rtf.line();
}

void writeGatewayTotals(RtfWriter &rtf, const OutputSource &source)
{
    QList<CardCount> cards = countCards(slotsOfLaterFamily(source.paths, IsGateway, GatewayKinds), SlotText::Covered);
    // Bound by reference, so the halving changes the list that writeTotals gets: a count of 2
    // becomes 1, and 1 becomes 0.5.
    for (auto &[code, count] : cards)
        if (code.startsWith(source.codes.MGXpecEngCode, Qt::CaseInsensitive))
            count /= 2; // it serves two shelves, and stands in the survey with each
    if (cards.isEmpty())
        rtf.line(NoGatewayUp);
    writeTotals(rtf, source, cards, CodeField::WithServerSuffix);
}

/// "004 0": superloop and shelf.
QString placeOf(const Row &module)
{
    return zeroFilled(module.text(u"SuperLoop"_s), 3) + u' ' + module.text(u"ShelfNo"_s);
}

/// "(MUSCON:4)DSP:32 (/QBDB32AA)"
QString portsAndBoard(const Row &slot)
{
    // numberIn gives 0 for Null, so a kind without a value is left out like one without ports.
    // MUSCONPort 4 and DECT 2 read "(MUSCON:4 DECT:2)".
    static const std::pair<QString, QString> kinds[] = {{u"RANCONPort"_s, u"RANCON:"_s},
        {u"MUSCONPort"_s, u"MUSCON:"_s}, {u"TDMPort"_s, u"TDM Agt:"_s}, {u"DECT"_s, u"DECT:"_s},
        {u"DECTVisitors"_s, u"VDECT:"_s}};
    QStringList ports;
    for (const auto &[column, label] : kinds)
        if (numberIn(slot, column) > 0)
            ports.append(label + slot.text(column));

    QString text = ports.isEmpty() ? QString() : u'(' + ports.join(u' ') + u')';
    if (const int dsp = numberIn(slot, u"DSPPort"_s); dsp > 0)
        text += u"DSP:%1 "_s.arg(dsp);
    if (const QString board = slot.text(u"DaughterBoard"_s); !board.isEmpty())
        text += u"(/%1)"_s.arg(trimBlanks(board));
    return text;
}

/// The slots of a gateway, then those of its expander.
void writeGateway(RtfWriter &rtf, const QList<Row> &cardSlots)
{
    // The list must not be empty: its first slot supplies the module's number, address and name
    // for the heading. A module without a number is named by its place, as "Media Gateway #004 0".
    const Row &module = cardSlots.first();
    const QString number = trimBlanks(module.text(u"Module_No"_s));
    writeSlotsHead(rtf,
        u"Media Gateway #%1 %2"_s.arg(
            number.isEmpty() ? placeOf(module) : zeroFilled(number, 3), addressAndName(module)),
        {2120, 2848, 4400}, {u"MG#", u"Slot", u"Code", u"Unused Ports"});

    int kind = numberIn(module, u"Type"_s);
    for (const Row &slot : cardSlots) {
        // Stores the new type and compares it with the old one in a single step, so a blank line
        // falls only where the type changes. Starting from the first row's type keeps a blank line
        // off the top.
        if (const int next = numberIn(slot, u"Type"_s); std::exchange(kind, next) != next)
            rtf.line();
        const int slotNumber = numberIn(slot, u"Slot_No"_s);
        rtf.row({slotNumber == 0 ? placeOf(slot) : QString(), slotNumber, cardField(slot), slot.text(u"UnusedPort"_s),
            portsAndBoard(slot)});
    }
}

void writeGatewayDetails(RtfWriter &rtf, const OutputSource &source)
{
    // The values follow the placeholders: the kinds for the IN list, then the code to leave out.
    // DISTINCT folds modules that share superloop and shelf into one row, so a place is written
    // once.
    const QList<Row> gateways = querySurvey(source.paths,
        u"SELECT DISTINCT SuperLoop, ShelfNo FROM AllModulesQN m WHERE %1 AND EngCode <> ? "
        "ORDER BY SuperLoop, ShelfNo"_s.arg(IsGateway),
        GatewayKinds + QVariantList{source.codes.MGXpecEngCode});
    if (gateways.isEmpty()) {
        rtf.format(RtfWriter::BoldBody);
        rtf.line(u"Media Gateway # : IP = , Name = ");
        rtf.format(RtfWriter::Body);
        rtf.line(NoGatewayUp);
        return;
    }

    // Groups the slots by place in one pass and keeps the query's order within a list. The gateway
    // rows above carry just SuperLoop and ShelfNo, which is all that placeOf reads.
    QHash<QString, QList<Row>> slotsByPlace;
    for (const Row &slot : slotsOfLaterFamily(source.paths, IsGateway, GatewayKinds))
        slotsByPlace[placeOf(slot)].append(slot);
    for (const Row &gateway : gateways) {
        if (const QList<Row> cardSlots = slotsByPlace.value(placeOf(gateway)); !cardSlots.isEmpty())
            writeGateway(rtf, cardSlots);
        rtf.line();
    }
    rtf.line();
}

void writeDspDaughterboards(RtfWriter &rtf, const QList<tGatewayShelf> &gateways)
{
    rtf.tableHead({1200, 2800, 4000}, {{u"MG#", u"Code", u"Port No.", u"DSPs"}}, {1200, 3000, 4000});
    for (const tGatewayShelf &gateway : gateways) {
        if (gateway.lgStatus != eGatewayStatus::Up || gateway.lgGatewayType == eGatewayType::MGX)
            continue;
        // Superloop 4, shelf 0 and port 5 print as "004 0" and "05".
        for (const tGatewayDaughterboard &board : gateway.aDaughterboards)
            if (board.iDspCount > 0)
                rtf.row({zeroFilled(gateway.sSuperloop, 3) + u' ' + gateway.sShelf, board.sCard,
                    zeroFilled(QString::number(board.iPort), 2), board.iDspCount});
    }
    rtf.line();
}

}

void writeCallServers(RtfWriter &rtf, const OutputSource &source)
{
    const QList<Row> cardSlots = slotsOfLaterFamily(source.paths, u"m.Type = ?"_s, {eModuleKindQN::CallServer});
    const QList<CardCount> cards = countCards(cardSlots, SlotText::Unequipped);
    if (cards.isEmpty())
        return;

    const QString list = u"Call Server equipment list"_s;
    writeTotalsHead(rtf, u"Call Server Equipment Totals");
    if (listsEquipment(source.site.glbSysGeneric))
        writeTotals(rtf, source, cards);
    else
        writeNotDefined(rtf, list);

    rtf.heading(u"Call Servers Details");
    if (listsEquipment(source.site.glbSysGeneric))
        writeCallServerDetails(rtf, cardSlots);
    else
        writeNotDefined(rtf, list);
}

void writeMediaGateways(RtfWriter &rtf, const OutputSource &source)
{
    const QString details = u"Media Gateway equipment details"_s;
    writeTotalsHead(rtf, u"Peripheral Equipment Totals", CodeField::WithServerSuffix);
    if (listsEquipment(source.site.glbSysGeneric))
        writeGatewayTotals(rtf, source);
    else
        writeNotDefined(rtf, details);

    rtf.format(RtfWriter::Heading);
    rtf.line(u"Peripheral Equipment Details");
    if (!listsEquipment(source.site.glbSysGeneric)) {
        writeNotDefined(rtf, details);
        return;
    }
    // The slot rows may fail part-way. The guard confines that to this table, so the notes and the
    // DSP table below still follow; the totals above have no such guard.
    untilFailure([&] { writeGatewayDetails(rtf, source); });
    rtf.line();
    rtf.line(u"MUS CON are calculated by splitting consumed licenses across the configured ports on the system");
    writeNoteOnUnlistedEquipment(rtf);

    if (leadingNumber(source.site.glbReleaseMajor) >= 28) {
        rtf.format(RtfWriter::Heading);
        rtf.line(Rtf(u"DSP Daughter Boards Details").paragraph());
        writeDspDaughterboards(rtf, source.site.glbGatewayShelves);
    }
}
