#pragma once

#include "app/common/logfile.h"
#include "app/common/state/loadedsite.h"

#include <array>
#include <QList>

// The switch prints the status of cards with serial links one by one:
//
//     .STAT MSDL 3 FULL
//     MSDL 3: ENBL  GROUP 0
//       DCH 10 OPER  PORT 1
//       CARDID: QBDC01AA000789

/// A card that the switch identified.
struct CardStatus {
    struct Port {
        int use = 0;
        int number = 0;
        bool operational = false;
    };

    QString card; // as the command names it: "3", or "012 1 07"
    QString group;
    QString id; // eight characters
    std::array<Port, 4> ports;

    template <class Type> std::array<Type, 4> portsAs() const
    {
        const auto port = [this](int i) { return Type{ports[i].use, ports[i].number, ports[i].operational}; };
        return {port(0), port(1), port(2), port(3)};
    }
};

/// What differs between kinds of cards.
struct CardKind {
    struct PortUse {
        QString words; // a port line begins with them
        int use;
    };

    QString name;
    int errorNumber;
    bool hasGroups; // network groups
    QList<PortUse> portUses;
    QString (*findCard)(const QStringList &command); // from the words behind "STAT MSDL"; empty: not named
};

/// Reads the section of a kind of cards. Warns of those that are out of order.
QList<CardStatus> readCardStatus(LogFile &log, const CardKind &kind, LoadedSite &site);

/// The frame of these readers. Failures that are not their own are put down to the print.
template <class Read> void readCardLog(const QString &logFile, const CardKind &kind, Read read)
{
    readLog(logFile, kind.errorNumber, [&](LogFile &log) {
        try {
            read(log);
        } catch (const Error &failure) {
            if (failure.ownNumber() == kind.errorNumber)
                throw;
            log.fail(QStringLiteral("An error has occured while reading %1 cards.\r"
                                    "LOG file may be corrupted in the LD 48 section.\r%2")
                         .arg(kind.name, failure.description));
        }
    });
}
