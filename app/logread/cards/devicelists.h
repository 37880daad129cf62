#pragma once

#include "app/common/state/sitecards.h"

// Cards with D-channels, terminals or AML links, each once. The data extraction asks the switch for the full status of
// each: a large Dravona knows them by their device numbers, the other kinds by their places.

QStringList ListMsdlDevices(int systemKind, const QList<tIoDevice> &devices);

QStringList ListTmdiDevices(int systemKind, const QList<tIoDevice> &devices);
