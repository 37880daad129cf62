/*
 * Picks the cards of one type, MSDL or TMDI, from the I/O devices, provided that a device on them
 * has one of the listed uses, and returns them in the order of their first appearance.
 */
#include "app/logread/cards/devicelists.h"

#include "app/common/state/extractiondata.h"

using namespace Qt::StringLiterals;

namespace {

QStringList devicesOnCards(QStringView cardType, int systemKind, const QList<tIoDevice> &devices)
{
    static const QStringList uses = {u"DCH"_s, u"DPNSS DCH"_s, u"PRIM DCH"_s, u"BKUP DCH"_s, u"TTY"_s, u"AML"_s};

    QStringList numbers;
    for (const tIoDevice &device : devices) {
        if (device.sType != cardType || !uses.contains(device.sDevice))
            continue;
        const QString number = systemKind == LargeOlder ? QString::number(device.iDnum) : device.sCard;
        // Two D-channels on card 3 give a single "3". A device without a card text adds nothing.
        if (!number.isEmpty() && !numbers.contains(number))
            numbers.append(number);
    }
    return numbers;
}

}

QStringList ListMsdlDevices(int systemKind, const QList<tIoDevice> &devices)
{
    return devicesOnCards(u"MSDL", systemKind, devices);
}

QStringList ListTmdiDevices(int systemKind, const QList<tIoDevice> &devices)
{
    return devicesOnCards(u"TMDI", systemKind, devices);
}
