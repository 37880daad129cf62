#include "app/logread/qn6000/gateways.h"

#include "app/common/state/codes.h"
#include "app/common/words.h"
#include "platform/text/text.h"

#include <algorithm>

using namespace Qt::StringLiterals;

CardTn::CardTn(QString text)
    : superloop(takeWord(text))
    , shelf(takeWord(text))
    , card(takeWord(text))
{
}

CardTn CardTn::in(const QString &line)
{
    constexpr QLatin1StringView prompt("TN ");
    const auto start = line.indexOf(prompt, 0, Qt::CaseInsensitive);
    return start < 0 ? CardTn() : CardTn(line.mid(start + prompt.size()));
}

bool isUp(const tGatewayShelf &gateway)
{
    return gateway.lgStatus == eGatewayStatus::Up;
}

bool isOutOfReach(const tGatewayShelf &gateway)
{
    return !isUp(gateway) && (isNumeric(gateway.sModuleNo) || beginsWithDigit(gateway.sIpAddress));
}

namespace {

template <class Test> tGatewayShelf *findGatewayIf(QList<tGatewayShelf> &gateways, const CardTn &tn, Test test)
{
    const double superloop = leadingNumber(tn.superloop);
    const double shelf = leadingNumber(tn.shelf);
    const auto gateway = std::ranges::find_if(gateways, [&](const tGatewayShelf &candidate) {
        return leadingNumber(candidate.sSuperloop) == superloop && leadingNumber(candidate.sShelf) == shelf
            && test(candidate);
    });
    return gateway == gateways.end() ? nullptr : &*gateway;
}

}

tGatewayShelf *findGateway(QList<tGatewayShelf> &gateways, const CardTn &tn)
{
    return findGatewayIf(gateways, tn, [](const tGatewayShelf &) { return true; });
}

tGatewayShelf *findGatewayInUse(QList<tGatewayShelf> &gateways, const CardTn &tn)
{
    return findGatewayIf(gateways, tn, isUp);
}

QString slotPosition(const tGatewayShelf &gateway, int slot)
{
    return u"%1 %2 %3"_s.arg(gateway.sSuperloop, gateway.sShelf).arg(slot, 2, 10, QChar(u'0'));
}

tGatewaySlot *findSlot(QList<tGatewayShelf> &gateways, const QString &position)
{
    for (tGatewayShelf &gateway : gateways) {
        if (!position.startsWith(gateway.sSuperloop)) // most are on another, and the texts below take their time
            continue;
        for (int slot = 0; slot < int(gateway.aSlots.size()); ++slot)
            if (slotPosition(gateway, slot) == position)
                return &gateway.aSlots[slot];
    }
    return nullptr;
}

void makeSsc(tGatewayShelf &gateway)
{
    gateway.lgGatewayType = eGatewayType::SSC;
    for (const int slot : {5, 6}) {
        gateway.aSlots[slot].sCard.clear();
        gateway.aSlots[slot].sDescription.clear();
    }
}
