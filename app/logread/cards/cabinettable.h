#pragma once

#include "app/common/state/loadedsite.h"

// The card slots of a small system: up to five cabinets of ten slots. A slot's number is also that of its card, and of
// its loop when the card is one.

/// Lays the slots out as far as the kind of system tells. The later family has a main cabinet only with media gateways.
void InitCabinetTable(int model, int gatewaySystem, bool gatewayModules, std::array<tCabinet, 5> &cabinets,
    QList<tCabinetSlot> &cabinetSlots);

/// Makes the ten slots of a cabinet usable; the later family lacks two of them. NoSuchItem for a fifth cabinet.
void openCabinet(int cabinet, int model, QList<tCabinetSlot> &cabinetSlots);

/// Warns of a cabinet that the switch has, but that does not answer.
void warnOfSilentCabinet(int cabinet, QStringList &warnings);

/// Opens the expansion cabinets with cards in them, and counts all cabinets. Fails with 242.
void ReadCabinetCount(const QString &logFile, LoadedSite &site);

/// The same from the capture of a connected switch. Fails with 251.
void CountCabinetsLd32(const QString &captureFile, QList<tCabinetSlot> &cabinetSlots, int &cabinetCount);

/// Places the loops that are cards of their own, but for those in silent cabinets. Trunk loops become "DTI" loops.
/// Fails with 245.
void ReadCabinetLoops(QList<tLoop> &loops, QList<tCabinetSlot> &cabinetSlots, QStringList &warnings);

/// Marks the slots of cards with serial ports or D-channels. Fails with 246.
void MarkSdiDchSlots(const QList<tIoDevice> &devices, QList<tCabinetSlot> &cabinetSlots);

/// Numbers of the slots for IPE cards. The data extraction has the switch identify each of them.
QStringList ListIpeCabinets(const QList<tCabinetSlot> &cabinetSlots);
