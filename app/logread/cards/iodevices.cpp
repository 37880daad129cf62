/*
 * Builds the list of I/O devices from the configuration print, either from a section of a LOG file
 * or from the capture of a connected switch. Both readers clear the list and feed a DevicePrint
 * line by line, which appends a device at ADAN and lets the lines below fill in its details. The
 * two differ in how they find the end of the print and in how a few values are taken.
 * CountIoDevices works on the finished list, so it has to run after a reader.
 */
#include "app/logread/cards/iodevices.h"

#include "app/common/logfile.h"
#include "app/common/state/codes.h"
#include "app/common/words.h"
#include "platform/text/text.h"

#include <algorithm>

using namespace Qt::StringLiterals;

namespace {

// Stands for a number that the print doesn't give. label leaves it out of messages.
constexpr int noNumber = 9999;

/// A connected switch and a LOG file print the same, but some values are taken in another way.
enum class Source { LogFile, Capture };

/// Takes the lines of the print: "ADAN TTY 0" begins a device, the lines below it tell its details.
class DevicePrint {
public:
    DevicePrint(const LogFile &log, Source source, int model, QList<tIoDevice> &devices, QStringList &warnings)
        : m_log(log)
        , m_source(source)
        , m_warnsOfGroups(source == Source::Capture || model != QN)
        , m_devices(devices)
        , m_warnings(warnings)
    {
    }

    void readLine(const QString &line)
    {
        // The order of the tests matters. ADAN wins over the other words, and a DES line is
        // dropped before its free text can pass for a detail.
        if (line.contains("ADAN"_L1)) {
            m_inDevice = true;
            readDevice(line);
        } else if (line.contains("DES"_L1)) {
            return;
        } else if (line.contains("CEQU"_L1)) {
            // What follows belongs to the list of loops and is ignored until the next ADAN.
            m_inDevice = false;
        } else if (m_inDevice) {
            readDetail(trimBlanks(line));
        }
    }

private:
    tIoDevice &device() { return m_devices.last(); }

    QString label()
    {
        const int number = device().iDevNumber;
        return device().sDevice + u' ' + (number == noNumber ? QString() : QString::number(number));
    }

    [[noreturn]] void failCorrupt(const QString &cause) const
    {
        m_log.fail(u"Corruption detected in CFN section: "_s + cause);
    }

    void readDevice(QString text)
    {
        // Appended with stand-by values first, since device() and the detail lines below work on
        // the last item. Details that never come leave these values in place.
        m_devices.append({
            .iDevNumber = noNumber,
            .sCard = u"9999"_s,
            .sUser = u"N/A"_s,
            .lgBps = noNumber,
            .sType = u"N/A"_s,
            .iDnum = noNumber,
            .iDchl = noNumber,
            .sGroup = u"N/A"_s,
        });
        takeWord(text);
        QString type = takeWord(text);
        // The device has no name for the message yet, so its count in the list has to do.
        if (type.isEmpty())
            failCorrupt(u"ADAN (x %1) must have a device type"_s.arg(m_devices.size()));
        // Only these two types must have a number. Others without one keep 9999.
        if (text.isEmpty() && (type == u"TTY" || type == u"AML"))
            failCorrupt(u"Device type '%1' should have a device number"_s.arg(type));
        // "PRIM DCH 11" leaves "DCH 11" behind the first word. As that doesn't begin with a digit,
        // its next word joins the type, and 11 remains as the number.
        if (!text.isEmpty() && !beginsWithDigit(text))
            type += u' ' + takeWord(text); // "PRIM DCH 11"
        device().sDevice = type;
        if (!text.isEmpty())
            device().iDevNumber = toInt16(toNumber(text.remove(u' ')));
    }

    /// The first word that fits decides what the line is.
    void readDetail(const QString &line)
    {
        // The order counts, because "MG_CARD" contains "CARD": behind it, the entry for gateway
        // cards would not be reached, and "004 0 02" would shrink to its first number. USER and
        // BPS have to begin the line, as they may turn up elsewhere in it.
        static constexpr struct {
            QLatin1StringView word;
            bool atStart;
            void (DevicePrint::*take)(const QString &value);
        } details[] = {
            {"MG_CARD"_L1, false, &DevicePrint::takeGatewayCard},
            {"CDNO"_L1, false, &DevicePrint::takeCard},
            {"CARD"_L1, false, &DevicePrint::takeCard},
            {"USER"_L1, true, &DevicePrint::takeUser},
            {"BPS"_L1, true, &DevicePrint::takeRate},
            {"TTY_TYPE"_L1, false, &DevicePrint::takeType},
            {"CTYP"_L1, false, &DevicePrint::takeType},
            {"DNUM"_L1, false, &DevicePrint::takeCardNumber},
            {"DCHL"_L1, false, &DevicePrint::takeLoop},
            {"GRP"_L1, false, &DevicePrint::takeGroup},
        };
        const auto detail = std::ranges::find_if(details, [&line](const auto &candidate) {
            return candidate.atStart ? line.startsWith(candidate.word) : line.contains(candidate.word);
        });
        if (detail == std::end(details))
            return;
        QString value = line;
        // Drops the first word of the line, whichever it is, so the value begins at the second
        // word even if the key was found further on.
        takeWord(value);
        (this->*detail->take)(value);
    }

    void takeGatewayCard(const QString &value)
    {
        // Superloop, shelf and card, as in "004 0 02". Further words are dropped, while fewer than
        // three or one that is no number make the print corrupt.
        const QStringList place = value.split(u' ', Qt::SkipEmptyParts).mid(0, 3);
        if (place.size() < 3 || !std::ranges::all_of(place, isNumeric))
            failCorrupt(u"Card in %1 section doesn't have a valid card position"_s.arg(label()));
        device().sCard = place.join(u' ');
    }

    void takeCard(const QString &value)
    {
        if (value.isEmpty())
            failCorrupt(u"Card in %1 section should have a number"_s.arg(label()));
        // "3" stays "3" from a LOG file and becomes "03" from a capture. Text behind the digits is
        // dropped.
        device().sCard = (m_source == Source::Capture ? u"0"_s : QString()) + leadingDigits(value);
    }

    void takeUser(const QString &value) { device().sUser = valueOr(u"NO USER"_s, value, u"USER"); }
    void takeType(const QString &value) { device().sType = valueOr(u"NO CTYP"_s, value, u"CTYP"); }

    QString valueOr(const QString &missing, const QString &value, QStringView name)
    {
        if (!value.isEmpty())
            return value;
        // A missing user or type is only warned of, and the device keeps a text that says so. A
        // missing number fails in number() instead.
        warnOfMissing(name);
        return missing;
    }

    void warnOfMissing(QStringView name)
    {
        warnAbout(m_warnings, u"No %1 has been identified for %2"_s.arg(name, label()));
    }

    void takeRate(const QString &value) { device().lgBps = toInt32(number(value, u"Baud rate")); }
    void takeCardNumber(const QString &value) { device().iDnum = toInt16(number(value, u"DNUM")); }
    void takeLoop(const QString &value) { device().iDchl = toInt16(number(value, u"DCHL")); }

    double number(const QString &value, QStringView name)
    {
        if (value.isEmpty())
            failCorrupt(u"%1 in %2 section should have a value"_s.arg(name, label()));
        // A value that is there but is no number doesn't fail. It counts as not given.
        return isNumeric(value) ? toNumber(value) : noNumber;
    }

    void takeGroup(const QString &value)
    {
        if (value.isEmpty() && m_warnsOfGroups)
            warnOfMissing(u"GRP Number");
        // A capture may name a group with any text, a LOG file only with a number. Text in a LOG
        // file becomes "N/A" without a warning, because the value wasn't empty.
        const bool isGroup = m_source == Source::Capture ? !value.isEmpty() : isNumeric(value);
        device().sGroup = isGroup ? value : u"N/A"_s;
    }

    const LogFile &m_log;
    Source m_source;
    bool m_warnsOfGroups;
    QList<tIoDevice> &m_devices;
    QStringList &m_warnings;
    bool m_inDevice = false;
};

/// The next line of the print. The list of loops may stand inside it, with a section marker of its own.
std::optional<QString> nextInPrint(LogFile &log, bool cequInCfn)
{
    const auto line = log.nextInSection();
    // The marker of the loops would end the section here. Reading past it lets devices behind the
    // loops be found, but only if the site says that the loops stand inside this print.
    return !line && cequInCfn && log.line().contains("***LOGEXTRACT##CEQU"_L1) ? log.next() : line;
}

}

void ReadIoDevices(const QString &logFile, LoadedSite &site)
{
    site.glbIoDevices.clear();
    readLog(logFile, 224, [&](LogFile &log) {
        log.seekSection(u"CFN", u"read I/O devices data");
        DevicePrint print(log, Source::LogFile, site.glbSysModel, site.glbIoDevices, site.glbErrors);
        while (const auto line = nextInPrint(log, site.glbCequInCfn))
            print.readLine(*line);
    });
}

void ReadIoDevicesForScript(const QString &captureFile, QList<tIoDevice> &devices, QStringList &warnings)
{
    devices.clear();
    readLog(captureFile, 224, [&](LogFile &log) {
        if (!log.SeekLogMarkers({u"LD 22"_s, u"CFN"_s}))
            log.fail(u"CFN command not found - unable to read I/O devices data");
        DevicePrint print(log, Source::Capture, UnknownModel, devices, warnings);
        // REQ is the prompt that follows the print. A DES line may carry the same letters in its
        // text and doesn't end it.
        const auto endsPrint = [](const QString &line) { return line.contains("REQ"_L1) && !line.contains("DES"_L1); };
        // The last line of a capture may be cut short.
        for (auto line = log.next(); line && !log.atEnd() && !endsPrint(*line); line = log.next())
            print.readLine(*line);
    });
}

void CountIoDevices(int majorRelease, SiteCards &cards)
{
    const auto count = [&cards](auto test) { return int(std::ranges::count_if(cards.glbIoDevices, test)); };
    cards.glbMaxAppCount =
        count([](const tIoDevice &device) { return device.sDevice == u"TTY" && device.sUser == u"HSL"; });
    // The link is an AML device from release 18 on, and before that a TTY whose user is CMS. The
    // rate must be above 9600: 19200 counts, 9600 itself doesn't.
    cards.glbLinkCcrAppCount = count([majorRelease](const tIoDevice &device) {
        const bool isLink =
            majorRelease >= 18 ? device.sDevice == u"AML" : device.sDevice == u"TTY" && device.sUser == u"CMS";
        return isLink && device.lgBps > 9600;
    });
}
