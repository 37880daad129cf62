#pragma once

#include "platform/text/text.h"

#include <QStringView>

// What the software of a switch says about the system. VERSION 2511 is generic "25" with the suffix "11".

/// Vela 2 and Vela 2E.
inline bool isVela2(const QString &generic)
{
    return leadingNumber(generic) == 14;
}

/// Vela 2C. Some small systems of the later family have this generic, too.
inline bool isVela2C(const QString &generic)
{
    return leadingNumber(generic) == 21;
}

/// Whether the system tells which cards its modules hold.
inline bool listsEquipment(const QString &generic)
{
    return generic != u"10";
}

/// Whether the system tells which controllers its media gateways have.
inline bool listsGatewayControllers(const QString &generic)
{
    return leadingNumber(generic) >= 40;
}

/// The first server product of the later family. Its suffix stands behind several generics.
inline bool isFirstServer(QStringView suffix)
{
    return suffix == u"21";
}
