#pragma once

#include "app/common/state/program.h"
#include "app/common/state/repackchoices.h"

#include <array>
#include <optional>

// The spare capacity of a site, which the user allocates to licences that are only wired for.

/// The boxes that the user fills, in the order in which a command applies them.
namespace Wired {
enum Box { Analogue, Digital, Class, SplitClass, SplitAnalogue, AcdAgents, Ast, Count };
inline constexpr std::array boxes = {Analogue, Digital, Class, SplitClass, SplitAnalogue, AcdAgents, Ast};
}

/// Whether spare TNs are allocated; else unequipped IPE slots of 16 ports.
bool allocatesTns(const Program &program);

/// Whether the site survey has placeholder cards for the allocated slots.
bool hasWiredForSlots(const Program &program);

/// Whether the quantity to allocate is a share of the calculated licences, which must then be known.
bool quantityFollowsLicences(const Program &program);

/// Cuts the TNs of a site in "CALA" down to what its loops can carry.
void limitTns(Program &program);

/// Which rows a site has, and their bounds.
struct AllocationRules {
    bool countsTns = false;
    bool showsQuantity = false; ///< and the title of the frame
    bool hasEquipment = false; ///< the LOG file shows the hardware
    bool hasRows = false; ///< those of the telephones
    bool hasClassUsers = false;
    bool splitsAnalogue = false; ///< the ports of analogue slots are shared with CLASS users
    QString quantity; ///< spare TNs or slots

    std::optional<int> maxAcdAgents; ///< no value: the site has no such row
    std::optional<int> maxAst;

    /// How far below 0 a box may go, that is how many licences the site can give up. No value: no limit.
    std::array<std::optional<int>, Wired::Count> toGiveUp;

    /// All but the bounds that come from the licences.
    static AllocationRules of(const Program &program);

    /// For a site whose licences are calculated.
    void takeLicenceBounds(const Program &program);
};

/// The texts of the boxes, and what follows from them. Of a text only the whole number at its beginning counts, and
/// that is always within the bounds of its box.
class Allocation {
public:
    Allocation() = default;
    explicit Allocation(const AllocationRules &rules);

    const AllocationRules &rules() const { return m_rules; }

    QString text(Wired::Box box) const { return m_texts[box]; }
    int number(Wired::Box box) const;
    bool isShown(Wired::Box box) const;

    /// The ports of the analogue, digital or CLASS box. Empty until the box is edited, as the next.
    QString total(Wired::Box box) const { return m_totals[box]; }
    QString remainder() const { return m_remainder; }

    /// Whether the total of the analogue slots stands in the panel that goes with the split boxes. It does in release
    /// 23, too, which has no such boxes.
    bool hasSplitLayout() const { return !m_rules.countsTns && m_rules.hasClassUsers; }

    /// Takes what the user has typed, or puts the last value back. Gives what the user is to be told, if anything.
    QString edit(Wired::Box box, const QString &typed);

    /// Tidies the text of a box that the user leaves. True: it has changed, and the licences follow anew.
    bool leave(Wired::Box box);

    /// Whether the number in a box is not the one it was left with.
    bool isPending(Wired::Box box) const;

    /// The first box of the telephones that the user has yet to fill.
    std::optional<Wired::Box> firstEmpty() const;

    void fill(RepackChoices &choices) const;

private:
    int allocated() const;
    bool isTooLarge(Wired::Box box) const;
    void follow(Wired::Box box);

    using Texts = std::array<QString, Wired::Count>;

    AllocationRules m_rules;
    Texts m_texts;
    Texts m_left; ///< what the licences were last calculated for
    Texts m_totals;
    QString m_remainder;
};
