#include "app/terminal/connectionsettings.h"

#include "app/terminal/modemprofiles.h"
#include "platform/boxes/boxes.h"
#include "platform/error/error.h"
#include "platform/settings/settings.h"
#include "platform/text/text.h"

#include <limits>

using namespace Qt::StringLiterals;

namespace {

const QString properties = u"Properties"_s;

void forgetSerialSettings(Settings &store)
{
    dialogs().ask({.text = u"Zarvello was not able to retrieve your Serial Port settings\r"
                           "Defaults Port settings will be used instead.\r"
                           "Please, review these by selecting <Configure> button"_s,
        .icon = Icon::Exclamation});
    store.remove(
        properties, {u"CommPort"_s, u"Bauds"_s, u"Parity"_s, u"Databits"_s, u"Stopbit"_s, u"Handshaking"_s, u"Echo"_s});
}

tSerialSettings storedSerialSettings()
{
    Settings store(u"Zarvello"_s);
    const auto number = [&](const QString &key, double missing, auto convert) {
        try {
            return convert(toNumber(store.text(properties, key, numberText(missing)).replace(u',', u'.')));
        } catch (const Error &) {
            forgetSerialSettings(store);
            return convert(missing);
        }
    };
    using Limits = std::numeric_limits<qint32>;

    // In this order: the values behind one that cannot be read are forgotten with it.
    tSerialSettings serial;
    serial.iCommPort = number(u"CommPort"_s, 1, toInt16);
    serial.lgBauds = number(u"Bauds"_s, 9600, toInt32);
    serial.sParity = store.text(properties, u"Parity"_s, u"n"_s);
    serial.iDatabits = number(u"Databits"_s, 8, toInt16);
    serial.dStopbit = number(u"Stopbit"_s, 1, [](double value) { return value; });
    serial.lgHandshaking = number(u"Handshaking"_s, 0, toInt32);
    serial.lgEcho = toInt32(std::clamp<double>(store.number(properties, u"Echo"_s, 1), Limits::min(), Limits::max()));
    return serial;
}

}

QStringList emulationNames()
{
    return {u"Auto"_s, u"vTty"_s, u"vt52"_s, u"vt100"_s, u"vt220 7 bits only"_s, u"vt220 8 bits"_s,
        u"vt320 7 bits only"_s, u"vt320 8 bits"_s};
}

void LoadPropertySettings(ConnectionState &line)
{
    line.glbSerial = storedSerialSettings();
    loadProfileInForce(line.glbModem);
}

void saveSerialSettings(const tSerialSettings &serial)
{
    Settings(u"Zarvello"_s)
        .setTexts({
            {properties, u"CommPort"_s, numberText(serial.iCommPort)},
            {properties, u"Bauds"_s, numberText(serial.lgBauds)},
            {properties, u"Parity"_s, serial.sParity},
            {properties, u"Databits"_s, numberText(serial.iDatabits)},
            {properties, u"Stopbit"_s, numberText(serial.dStopbit)},
            {properties, u"Handshaking"_s, numberText(serial.lgHandshaking)},
            {properties, u"Echo"_s, numberText(serial.lgEcho)},
        });
}

void ClearConnectionRecord(tConnection &connection)
{
    connection = {
        .lgEmulation = connection.lgEmulation, .lgPort = connection.lgPort, .lgConnType = connection.lgConnType};
}
