#include "app/logread/cards/portfigures.h"

#include "app/common/state/codes.h"
#include "app/common/state/slottexts.h"
#include "platform/error/error.h"
#include "platform/text/text.h"

#include <algorithm>
#include <optional>
#include <QHash>

using namespace Qt::StringLiterals;

namespace {

/// What these steps write of a card slot, be it in a cabinet or on a shelf.
struct CardSlot {
    QString *card;
    QString *unusedPorts;
    QString *units;

    void setCardKind(const QString &kind) const
    {
        if (trimBlanks(*card) == trimBlanks(SlotText::Blank))
            *card = kind;
    }
};

/// Finds the slots of TNs: "012 1 07" is slot 7 on the second shelf of superloop 12. On a small system the first number
/// is the slot.
class SlotFinder {
public:
    /// A shelf that no superloop has raises the failure.
    SlotFinder(LoadedSite &site, const Error &unknownShelf)
        : m_site(site)
        , m_isLarge(site.glbSysSize == Large)
        , m_unknownShelf(unknownShelf)
    {
    }

    /// No value: the site has no such slot.
    std::optional<CardSlot> find(const QString &tn)
    {
        if (tn.isEmpty())
            return {};
        return m_isLarge ? onShelf(tn) : inCabinet(loopOf(tn));
    }

    /// The same for telephones and consoles, whose TNs may also lie on loops without slots.
    std::optional<CardSlot> findUnit(const QString &tn)
    {
        if (m_isLarge && !tn.isEmpty() && checkedItem(m_site.glbLoopMap, loopOf(tn)) != u"SUPL")
            return {};
        return find(tn);
    }

private:
    static int loopOf(const QString &tn) { return toInt32(leadingNumber(tn.left(3))); }

    std::optional<CardSlot> inCabinet(int number)
    {
        if (number < 0 || number >= m_site.glbCabinetSlots.size())
            return {};
        tCabinetSlot &slot = m_site.glbCabinetSlots[number];
        return CardSlot{&slot.sCardCode, &slot.sUnusedPorts, &slot.sUnconfiguredUnits};
    }

    std::optional<CardSlot> onShelf(const QString &tn)
    {
        const auto superloop = std::ranges::find(m_site.glbSuperloops, loopOf(tn), &tSuperloop::iSuperloop);
        if (superloop == m_site.glbSuperloops.end())
            return {};
        const QString shelf = tn.mid(4, 1);
        if (shelf != u"0" && shelf != u"1")
            throw m_unknownShelf;
        const QString module = shelf == u"0" ? superloop->sModule0 : superloop->sModule1;
        if (module == u"N/A")
            return {};
        auto &slots = checkedItem(m_site.glbShelves, toInt16(leadingNumber(module))).aSlots;
        tShelfSlot &slot = checkedItem(slots, toInt32(leadingNumber(tn.right(2))));
        return CardSlot{&slot.sCard, &slot.sUnusedPorts, &slot.sUnconfiguredUnits};
    }

    LoadedSite &m_site;
    const bool m_isLarge;
    const Error m_unknownShelf;
};

/// The kind of card that a set needs. Of its type the telephone list keeps four characters: "P771" for "P7714".
QString cardKind(const tTelephone &telephones)
{
    if (telephones.bPhantomSet)
        return u"Phantom "_s;
    static const QHash<QString, QString> kinds = {
        {u"500"_s, u"AnalogLC"_s},
        {u"RX4"_s, u"RX4_LC  "_s},
        {u"TX1"_s, u"RX4_LC  "_s},
        {u"P771"_s, u"Virtual "_s},
    };
    return kinds.value(telephones.sFirstSetType.toUpper(), u"DigitalLC"_s);
}

void addUnits(LoadedSite &site, int errorNumber, const QStringList &tns)
{
    underNumber(errorNumber, [&] {
        SlotFinder finder(site, Error::own(errorNumber));
        for (const QString &tn : tns)
            if (const auto slot = finder.findUnit(tn))
                *slot->units = numberText(leadingNumber(*slot->units) + 1);
    });
}

}

bool needCard(const tTelephone &telephones)
{
    const QString kind = cardKind(telephones);
    return kind != u"Phantom " && kind != u"Virtual ";
}

void AllocateUnusedPorts(LoadedSite &site)
{
    underNumber(287, [&] {
        SlotFinder finder(site, Error::own(287));
        for (const auto &card : std::as_const(site.glbUnusedPortCards)) {
            const auto slot = finder.find(card->SlotNumber);
            if (!slot)
                continue;
            *slot->unusedPorts = card->UnusedPorts;
            slot->setCardKind(card->LUVUSection == u"500" ? u"AnalogLC"_s : u"DigitalLC"_s);
        }
    });
}

void AllocateUnconfiguredUnits(LoadedSite &site)
{
    underNumber(291, [&] {
        SlotFinder finder(site, Error::own(291, u"Error reading Card number with unconfigured units"_s));
        for (const tTelephone &telephones : std::as_const(site.glbTelephoneList)) {
            const auto slot = finder.findUnit(telephones.sCardTn);
            if (!slot)
                continue;
            *slot->units = QString::number(telephones.iCount);
            slot->setCardKind(cardKind(telephones));
        }
    });
}

void AllocateConsoles(LoadedSite &site)
{
    QStringList tns;
    for (const tCodeText &console : std::as_const(site.glbConsoles))
        tns.append(console.sCode);
    addUnits(site, 298, tns);
}

void AllocateConsolePower(LoadedSite &site)
{
    addUnits(site, 299, site.glbConsolePower);
}
