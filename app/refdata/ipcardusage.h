#pragma once

#include "app/common/state/datapaths.h"
#include "app/common/state/loadedsite.h"
#include "app/common/state/partcodes.h"

/// A card that carries VQT ISDN trunks.
struct TrunkCardType {
    QString code;
    int portCapacity = 0;

    /// A code of six characters stands for all variants of a card.
    bool matches(const QString &card) const;
};

/// In table order.
QList<TrunkCardType> readTrunkCardTypes(const DataPaths &paths);

/// IP-line cards may serve as VQT ISDN trunks, which the switch does not tell: asks which of them do, if there are any,
/// and puts trunk cards in their place. For small systems and large Dravonas. Shows its own failures.
void AskIpCardUsage(const DataPaths &paths, const PartCodes &codes, LoadedSite &site);
