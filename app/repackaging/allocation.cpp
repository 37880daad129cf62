/*
 * Works out how much spare capacity a site has and keeps what the user allocates within it.
 * AllocationRules::of settles the rows and the quantity, and takeLicenceBounds adds the limits
 * that need calculated licences. Both must be done before an Allocation is built, because it
 * copies the rules. Then edit checks each entry and lets follow update what depends on it, while
 * leave tells whether the licences have to be calculated again. At the end fill hands the texts
 * over to the repackaging choices.
 */
#include "app/repackaging/allocation.h"

#include "app/common/state/regions.h"
#include "app/logread/system/licencechecks.h"
#include "app/refdata/licencescripts.h"
#include "app/refdata/predicates.h"
#include "platform/error/error.h"
#include "platform/text/text.h"
#include "scripting/ismoutput.h"

#include <QRegularExpression>

using namespace Qt::StringLiterals;
using enum Wired::Box;

namespace {

constexpr int PortsPerSlot = 16;

clsISM &licence(const Program &program, Licence::Position position)
{
    return *checkedItem(program.site.glbISMs, position);
}

int used(const Program &program, Licence::Position position)
{
    return toInt32(leadingNumber(licence(program, position).sUsed));
}

bool isType21(const Program &program)
{
    return IsType21OnGeneric10_15_20(program.site.glbSysType, program.site.glbSysGeneric, program.codes);
}

bool hasClassUsers(const Program &program)
{
    const LoadedSite &site = program.site;
    // "N/A" in place of a number does not tell whether the licence is in use, so the count of
    // CLASS sets decides then.
    const bool inUse = used(program, Licence::ClassTelephones) > 0
        || (licence(program, Licence::ClassTelephones).sUsed == u"N/A" && site.glbClassSets > 0);
    return (program.load.glbLoadRegion == u"NA" || program.settings.glbSiteRegion == u"CALA")
        && site.glbCallerIdPackages && inUse && leadingNumber(site.glbReleaseMajor) >= 23;
}

QString quantityToAllocate(const Program &program)
{
    if (quantityFollowsLicences(program)) {
        const int telephones = licence(program, Licence::AnalogueTelephones).lgCalculated
            + licence(program, Licence::DigitalTelephones).lgCalculated;
        // A fifth of the telephones is made a whole number first and then raised to a multiple of
        // 8: 60 analogue and 40 digital ones give 20, hence 24.
        return RoundUpToMultiple(QString::number(toInt32(telephones / 5.0)), u"8"_s);
    }
    if (allocatesTns(program))
        return numberText(leadingNumber(licence(program, Licence::Tns).sLeft));
    return QString::number(program.site.glbSpareIpeSlots);
}

/// Before release 24.22 voice-mail ports count as agents, and cannot be given up.
std::optional<int> agentsToGiveUp(const Program &program)
{
    const QString &region = program.settings.glbSiteRegion;
    // No value means no limit, so edit lets the agents of other regions go below 0 freely.
    if (!isAmericanRegion(region))
        return {};
    const int agents =
        region == u"CALA" ? used(program, Licence::AcdAgents) : licence(program, Licence::AcdAgents).lgCalculated;
    const int mailPorts = toInt32(leadingNumber(program.site.glbSetCounts[SetRow::Vma].sCount10));
    return program.site.releaseNumber() < 24.22 ? agents - mailPorts : agents;
}

/// The whole number that a text begins with, whatever its blanks; 0 for none. No value: it is beyond 16 bits.
std::optional<int> typedQuantity(QString text)
{
    static const QRegularExpression beginning(u"^[-+]?[0-9]+"_s);
    // Blanks go first, so "1 200x" counts as 1200. A number such as 40000 does not fit into a
    // short and gives no value, which edit takes as a refusal.
    const QString digits = beginning.match(text.remove(u' ')).captured();
    bool fits = true;
    const int number = digits.isEmpty() ? 0 : digits.toShort(&fits);
    return fits ? std::optional(number) : std::nullopt;
}

bool isTelephones(Wired::Box box)
{
    return box == Analogue || box == Digital || box == Class;
}

bool isSplit(Wired::Box box)
{
    return box == SplitAnalogue || box == SplitClass;
}

Wired::Box otherSplit(Wired::Box box)
{
    return box == SplitAnalogue ? SplitClass : SplitAnalogue;
}

}

bool allocatesTns(const Program &program)
{
    return allocatesTns(program.site, program.load, program.codes);
}

bool hasWiredForSlots(const Program &program)
{
    return program.site.isLarge(Z1) && !allocatesTns(program);
}

bool quantityFollowsLicences(const Program &program)
{
    return isType21(program) && (program.load.glbLoadSite == u"Canada" || program.load.glbLoadRegion == u"CALA");
}

// Must run before the quantity is worked out, because quantityToAllocate reads the sLeft that is
// cut here.
void limitTns(Program &program)
{
    // Large systems of the later family have no loops to count.
    if (!isLateCala(program.load.glbLoadRegion, program.site.releaseNumber()) || program.site.glbMaxLoops == 0)
        return;
    // Each 32 loops carry 2000 TNs, so 16 loops allow 1000: a total of 1500 with 900 used becomes
    // 1000 with 100 left. The divisor is a double because whole division would turn fewer than 32
    // loops into 0.
    const double limit = program.site.glbMaxLoops / 32.0 * 2000;
    clsISM &tns = licence(program, Licence::Tns);
    if (limit < leadingNumber(tns.sTotal)) {
        tns.sTotal = numberText(limit);
        tns.sLeft = numberText(limit - leadingNumber(tns.sUsed));
    }
}

AllocationRules AllocationRules::of(const Program &program)
{
    const LoadState &load = program.load;
    AllocationRules rules;
    rules.countsTns = allocatesTns(program);
    // Hidden in one case alone: TNs are counted in an American region and the load is no upgrade.
    rules.showsQuantity = !rules.countsTns || !isAmericanRegion(load.glbLoadRegion) || load.isUpgrade();
    rules.hasEquipment = HasEquipmentSections(program.site);
    rules.hasRows = rules.hasEquipment && IsWiredForLicenseShown(program.site, load);
    // Inside the struct the plain name would find the field, so the qualifier is needed to reach
    // the function.
    rules.hasClassUsers = ::hasClassUsers(program);
    rules.splitsAnalogue = rules.hasClassUsers && !rules.countsTns && leadingNumber(program.site.glbReleaseMajor) > 23;
    rules.quantity = quantityToAllocate(program);
    return rules;
}

void AllocationRules::takeLicenceBounds(const Program &program)
{
    toGiveUp[Analogue] = licence(program, Licence::AnalogueTelephonesTotal).lgCalculated;
    toGiveUp[Digital] = licence(program, Licence::DigitalTelephonesTotal).lgCalculated;
    toGiveUp[Class] = licence(program, Licence::ClassTelephonesTotal).lgCalculated;
    toGiveUp[AcdAgents] = agentsToGiveUp(program);
    toGiveUp[Ast] = used(program, Licence::Ast);

    // The maxima below are worked out from this shared data, so the site, the load and the
    // licences have to be in it before they are asked for.
    clsISMOutput output;
    clsSharedData &data = output.SharedData;
    shareSite(program.site, program.load, data);
    data.b_GotoFbp = program.load.glbGotoFbp;
    for (const auto &each : program.site.glbISMs)
        data.colSystemISMs.append(each.get());
    // If this gives false the bound stays without a value and isShown hides the row. A maximum of
    // 0 is different: the row is shown, and the constructor of Allocation puts a 0 into it.
    if (qint32 maximum = 0; data.getMaxACDAgentWiredFor(maximum))
        maxAcdAgents = maximum;
    if (qint32 maximum = 0; data.getMaxASTWiredFor(maximum))
        maxAst = maximum;
}

/// A box starts empty where the user has a choice to make.
Allocation::Allocation(const AllocationRules &rules)
    : m_rules(rules)
{
    const QString zero = u"0"_s;
    // With a 0 in place, firstEmpty does not ask the user for these boxes.
    if (leadingNumber(rules.quantity) == 0)
        m_texts[Analogue] = m_texts[Digital] = m_texts[Class] = m_remainder = zero;
    if (!rules.hasClassUsers)
        m_texts[Class] = zero;
    if (rules.maxAcdAgents.value_or(0) == 0)
        m_texts[AcdAgents] = zero;
    if (rules.maxAst.value_or(0) == 0)
        m_texts[Ast] = zero;
    if (!rules.hasEquipment)
        m_rules.quantity = m_totals[Analogue] = m_totals[Digital] = m_totals[Class] = u"N/A"_s;
    // The zeros filled in above count as calculated: leaving such a box untouched reports no
    // change. Leaving an empty agents box turns it into 0, which does differ from the empty text
    // kept here.
    m_left = m_texts;
}

int Allocation::number(Wired::Box box) const
{
    return typedQuantity(m_texts[box]).value_or(0);
}

bool Allocation::isShown(Wired::Box box) const
{
    if (box == AcdAgents)
        return m_rules.maxAcdAgents.has_value();
    if (box == Ast)
        return m_rules.maxAst.has_value();
    if (isSplit(box))
        return m_rules.splitsAnalogue && number(Analogue) > 0;
    // CLASS users have a row of their own only where TNs are counted. With slots they can only get
    // ports of the analogue ones, through the split boxes.
    return m_rules.hasRows && (box != Class || (m_rules.countsTns && m_rules.hasClassUsers));
}

/// Licences that are given up free no capacity.
int Allocation::allocated() const
{
    return std::max(number(Analogue), 0) + std::max(number(Digital), 0) + std::max(number(Class), 0);
}

bool Allocation::isTooLarge(Wired::Box box) const
{
    // The three telephone boxes draw on one quantity, so they are checked as a sum: of 10 slots
    // with 6 analogue, digital can take 4.
    if (isTelephones(box))
        return allocated() > leadingNumber(m_rules.quantity);
    // Two analogue slots have 32 ports, so neither split box can hold more than 32.
    if (isSplit(box))
        return number(box) > PortsPerSlot * number(Analogue);
    return number(box) > (box == Ast ? m_rules.maxAst : m_rules.maxAcdAgents).value_or(0);
}

QString Allocation::edit(Wired::Box box, const QString &typed)
{
    // Kept as a number, so a refused entry in an empty box leaves 0 there and not an empty text.
    const QString previous = QString::number(number(box));
    const bool fits = typedQuantity(typed).has_value();
    // Stored before it is checked, because isTooLarge adds up the boxes from m_texts. A refused
    // value is replaced again below.
    if (fits)
        m_texts[box] = typed;

    QString notice;
    const int value = number(box);
    // Without a limit, -value takes its place: an entry of -5 gives 5, which the last check lets
    // pass. A limit below 0, as when mail ports outnumber agents, counts as 0.
    const int toGiveUp = std::max(m_rules.toGiveUp[box].value_or(-value), 0);
    if (!fits || isTooLarge(box) || (isSplit(box) && value < 0)) {
        m_texts[box] = previous;
    } else if (isTelephones(box) && !m_rules.countsTns && value < 0) {
        // Slots cannot be given up, so a negative entry becomes 0 without a notice.
        m_texts[box] = u"0"_s;
    } else if (value < -toGiveUp) {
        // With 4 licences to give up, -6 is refused and the notice names -4, while -4 itself is
        // accepted.
        notice = u"Minimum accepted value = -%1"_s.arg(toGiveUp);
        m_texts[box] = previous;
    }
    // Comes last, so that totals, remainder and the other split box follow the value that was
    // kept, not the one that was typed.
    follow(box);
    return notice;
}

void Allocation::follow(Wired::Box box)
{
    if (isTelephones(box)) {
        // Three slots make 48 ports, whereas a TN counts as one.
        m_totals[box] = QString::number(number(box) * (m_rules.countsTns ? 1 : PortsPerSlot));
        m_remainder = numberText(leadingNumber(m_rules.quantity) - allocated());
    } else if (isSplit(box)) {
        // The two split boxes together hold all ports of the analogue slots: with 2 slots, 20 in
        // one puts 12 into the other. As edit keeps a split between 0 and that total, the other
        // cannot become negative.
        m_texts[otherSplit(box)] = QString::number(PortsPerSlot * number(Analogue) - number(box));
    }
}

bool Allocation::leave(Wired::Box box)
{
    // Two zeros would drop the ports from the order: a split that is not made yet stays to be made.
    if (isSplit(box) && m_texts[otherSplit(box)].isEmpty())
        return false;
    m_texts[box] = QString::number(number(box));
    if (m_texts[box] == m_left[box])
        return false;

    m_left[box] = m_texts[box];
    // An edit of one split box has changed the other as well. Marking both spares a second
    // calculation when the user passes through the other one.
    if (isSplit(box))
        m_left[otherSplit(box)] = m_texts[otherSplit(box)];
    // The old split no longer adds up once the number of analogue slots is different. Emptying
    // both boxes makes firstEmpty ask for them again.
    if (box == Analogue)
        for (const Wired::Box split : {SplitAnalogue, SplitClass})
            m_left[split] = m_texts[split] = QString();
    return true;
}

bool Allocation::isPending(Wired::Box box) const
{
    // Compares numbers, not texts: "07" typed over 7 is no change.
    return number(box) != leadingNumber(m_left[box]);
}

std::optional<Wired::Box> Allocation::firstEmpty() const
{
    for (const Wired::Box box : {SplitClass, SplitAnalogue, Class, Analogue, Digital})
        if (isShown(box) && m_texts[box].trimmed().isEmpty())
            return box;
    return {};
}

void Allocation::fill(RepackChoices &choices) const
{
    // An empty box has to stay empty in the choices, but number would make it 0.
    const auto tidy = [this](
                          Wired::Box box) { return m_texts[box].isEmpty() ? QString() : QString::number(number(box)); };
    // While the split is shown, its two boxes carry the analogue ports, so the total is left
    // empty.
    choices.plAnalogueAllocatedTotal = isShown(SplitAnalogue) ? QString() : m_totals[Analogue];
    choices.plDigitalAllocatedTotal = m_totals[Digital];
    choices.plCLASSAllocatedTotal = m_totals[Class];
    choices.txtSplitForAnalog = tidy(SplitAnalogue);
    choices.txtSplitForCLASS = tidy(SplitClass);
    choices.txtAcdAgentAllocated = tidy(AcdAgents);
    choices.txtASTAllocated = tidy(Ast);
    choices.txtAnalogueAllocated = tidy(Analogue);
    choices.txtDigitalAllocated = tidy(Digital);
    choices.txtCLASSAllocated = tidy(Class);
    choices.bCLASSBoxVisible = isShown(Class) || isShown(SplitClass);
    choices.mb_IsWiredForACDAgentVisible = isShown(AcdAgents);
    choices.mb_IsWiredForASTVisible = isShown(Ast);
}
