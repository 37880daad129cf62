/*
 * Reads the table of signalling servers and similar equipment that STAT SS prints in LD 117.
 * readPrint finds the command and the two title lines, readEntries groups the lines below into one
 * Entry for each component, and ComponentReader turns an Entry into a clsIPNetworkComponent.
 * Values are taken from the columns under their titles or, where the layout lacks these, from
 * labelled detail lines. Both public readers share this path and differ in how they judge a print
 * without a table; the one for marked files also adjusts some names afterwards.
 */
#include "app/logread/qn6000/ipcomponents.h"

#include "app/common/logfile.h"
#include "app/common/outoforder.h"
#include "app/common/state/codes.h"
#include "app/common/words.h"
#include "platform/text/text.h"

#include <algorithm>

using namespace Qt::StringLiterals;

namespace {

using Components = QList<std::shared_ptr<clsIPNetworkComponent>>;

constexpr QStringView noSection =
    u"***LOGEXTRACT##SIGSERVER*** section not found - Unable to read signalling server component";

/// The two lines above the table. The second one says of the link to the switch either its state and date or, on later
/// releases, nothing that could be read.
struct Header {
    QString first;
    QString second;
    bool hasLinkState = true;
};

/// What the print says of one component: a line of the table, lines that go on with it, and lines like "TYPE: TOLK".
struct Entry {
    QStringList rows;
    QStringList details;
};

QString needed(const std::optional<QString> &value, const QString &failure)
{
    // Turns a missing value into error 504, so that the readers below can use what they get
    // without a test.
    if (!value)
        throw Error::own(504, failure);
    return *value;
}

QString neededData(const std::optional<QString> &value, QStringView name)
{
    return needed(value, u"LD 117-STAT SS data not found - unable to read %1 data"_s.arg(name));
}

std::optional<QString> either(const std::optional<QString> &first, const std::optional<QString> &second)
{
    // Presence decides, not content: an empty first value still wins over the second.
    return first ? first : second;
}

class ComponentReader {
public:
    // The header is kept by reference and must outlive the reader. The entry is copied, since
    // readHardware rewrites its details.
    ComponentReader(const Header &header, const Entry &entry)
        : m_header(header)
        , m_entry(entry)
    {
    }

    std::shared_ptr<clsIPNetworkComponent> read()
    {
        // A column that is missing leaves its field empty. LDR is the exception, as isLeader
        // refuses an empty text.
        m_component->NODEID = column(u"NODE"_s).value_or(QString());
        m_component->HOSTNAME = column(u"HOSTNAME"_s).value_or(QString());
        m_component->ELANIP = column(u"ELANIP"_s).value_or(QString());
        m_component->LDR = isLeader(column(u"LDR"_s).value_or(QString()));
        m_component->SVR = column(u"SRV"_s).value_or(QString());
        readApplications();
        readLink();
        m_component->CONNECTID = neededData(either(column(u"CONNECTID"_s), detail(u"CONNECTID"_s)), u"CONNECTID");
        readHardware();
        return m_component;
    }

private:
    std::optional<QString> column(const QString &title) const
    {
        return GetWordAfterKeyword(m_header.first, m_entry.rows.first(), title);
    }

    std::optional<QString> linkColumn(const QString &title) const
    {
        return GetWordAfterKeyword(m_header.second, m_entry.rows.first(), title);
    }

    std::optional<QString> detail(const QString &label) const { return FindValueAfterLabel(m_entry.details, label); }

    static bool isLeader(const QString &text)
    {
        // N/A is a valid answer and means no leader; any other word than these three fails the
        // whole read.
        if (text != u"YES" && text != u"NO" && text != u"N/A")
            throw Error::own(504, u"Invalid LDR information in 'STAT SS' print"_s);
        return text == u"YES";
    }

    void readApplications()
    {
        const auto first = column(u"APPS"_s);
        if (!first) {
            // Without an APPS column the applications stand in one detail line, separated by
            // blanks: "APPS: A B" gives A and B.
            m_component->APPS = neededData(detail(u"APPS"_s), u"APPS").split(u' ', Qt::SkipEmptyParts);
            return;
        }
        m_component->APPS.append(*first);
        // With the column, each further row of the entry can add one application under the same
        // title. The first row has already given its own.
        for (const QString &row : m_entry.rows.mid(1))
            if (const auto next = GetWordAfterKeyword(m_header.first, row, u"APPS"_s); !next->isEmpty())
                m_component->APPS.append(*next);
    }

    void readLink()
    {
        // A header that shows no link state counts as a link that is up, and no date is asked for.
        // With a state, anything but "LINK UP" is down, also a missing value.
        m_component->PBXLINK_STATEUP = !m_header.hasLinkState || linkColumn(u"STATE"_s) == u"LINK UP"_s;
        if (!m_header.hasLinkState)
            return;
        const QString date = neededData(either(linkColumn(u"DATE"_s), detail(u"PBXLINK DATE"_s)), u"PBXLINK DATE");
        const QString time = neededData(either(linkColumn(u"TIME"_s), detail(u"PBXLINK TIME"_s)), u"PBXLINK TIME");
        m_component->PBXLINK_DATE = QDateTime::fromString(date + u' ' + time, u"dd/MM/yyyy hh:mm:ss"_s);

        // A link that never was up has a date like 00/00/0000.
        const bool isDate =
            isNumeric(columns(date, 1, 2)) && isNumeric(columns(date, 4, 2)) && isNumeric(columns(date, 7, 4));
        // 00/00/0000 gives no valid QDateTime but has digits in columns 1-2, 4-5 and 7-10, so it
        // passes and the component keeps an invalid date. Text without digits in these places
        // fails.
        if (!m_component->PBXLINK_DATE.isValid() && !isDate)
            throw Error::own(504, u"Invalid Date information in 'STAT SS' print"_s);
    }

    /// Only servers on cards of their own have these details.
    void readHardware()
    {
        // The TYPE line decides: without it the hardware fields stay untouched, with it each of
        // the details below is required.
        const auto type = detail(u"TYPE"_s);
        if (!type)
            return;
        const auto part = [this](const QString &label, QStringView name) {
            return needed(detail(label), u"Invalid %1 information in 'STAT SS' print"_s.arg(name));
        };
        m_component->HW_Type = *type;
        m_component->HW_Location = part(u"LOCATION"_s, u"Location");
        m_component->HW_EngCode = part(u"Product Eng.Code"_s, u"Eng. Code").left(8);
        m_component->HW_SerialNo = part(u"Serial Number"_s, u"Serial Number");
        QString memory = part(u"Memory Size"_s, u"Memory");
        // takeWord cuts the first word off its argument, hence the local copy: "512 MB" gives 512.
        m_component->HW_Memory = takeWord(memory); // without its unit
        // Has to come before the lookup, which needs a label with a colon. "Disk Size 40 GB"
        // becomes "Disk Size: 40 GB", while a line that has its colon does not match and stays.
        m_entry.details.replaceInStrings(u"Disk Size "_s, u"Disk Size: "_s); // some releases leave the colon out
        m_component->HW_Disk = part(u"Disk Size"_s, u"Disk Size");
    }

    const Header &m_header;
    Entry m_entry;
    // Made once for each reader, and readApplications appends to it, so read() is meant for a
    // single call.
    std::shared_ptr<clsIPNetworkComponent> m_component = std::make_shared<clsIPNetworkComponent>();
};

std::shared_ptr<clsIPNetworkComponent> ReadIpNetworkComponent(const Header &header, const Entry &entry)
{
    return ComponentReader(header, entry).read();
}

/// Whether the switch refused the command since it has no such equipment.
bool isCommandRefused(LogFile &log)
{
    // The search for the status command has moved on, so the refusal is looked for from the start,
    // between LD 117 and the next prompt.
    log.rewind();
    if (!log.SeekLogMarkers({u"LD|117"_s}))
        return false;
    for (auto line = log.next(); line && !line->contains(u'>'); line = log.next())
        if (line->contains("OVL003"_L1) || line->contains("OVL309"_L1) || line->contains("OVL014"_L1))
            return true;
    return false;
}

Header readHeader(LogFile &log, const QString &first)
{
    while (const auto line = log.next()) {
        const QString titles = line->toUpper();
        const auto id = titles.indexOf("ID"_L1);
        if (id < 0)
            continue;
        // Both words are searched from ID onwards, so that a match further left does not pass for
        // the second title line.
        const bool hasLinkState = titles.indexOf("STATE"_L1, id) >= 0;
        if (hasLinkState || titles.indexOf("REG/UNRE"_L1, id) >= 0)
            return {first, *line, hasLinkState};
    }
    log.fail(u"LD 117 header not found - unable to read IP Network equipment Information");
}

bool beginsEntry(const QString &line)
{
    constexpr int shortestRow = 95;
    // The width is measured on the line as printed. Together with the leading digits it tells a
    // new component from a shorter row that goes on with the last one.
    return line.size() >= shortestRow && isNumeric(trimBlanks(line).left(3));
}

QList<Entry> readEntries(LogFile &log)
{
    QList<Entry> entries;
    for (auto line = log.next(); line && !log.atEnd() && !line->contains("=>"_L1); line = log.next()) {
        const QString text = trimBlanks(*line);
        if (text.isEmpty() || text.startsWith("***"_L1))
            continue;
        // Once an entry has a detail, all lines up to the next component are details, even without
        // a colon; this is how "Disk Size 40 GB" gets there. Rows keep their blanks, because their
        // values are found by position.
        if (beginsEntry(*line))
            entries.append({{*line}, {}});
        else if (entries.isEmpty())
            continue;
        else if (text.contains(u':') || !entries.last().details.isEmpty())
            entries.last().details.append(text);
        else
            entries.last().rows.append(*line);
    }
    return entries;
}

// Refused means that there is no such equipment, and the list stays empty without a failure.
// WithoutTable leaves open whether there is any, and each caller decides that for itself.
enum class Print { Refused, WithoutTable, Complete };

/// Reads the components from the first status command on.
Print readPrint(LogFile &log, Components &components)
{
    if (!log.SeekLogMarkers({u"STAT|SS"_s})) {
        if (isCommandRefused(log))
            return Print::Refused;
        log.fail(u"LD 117-STAT SS command not found - unable to read IP Network equipment Information");
    }
    // The title line itself is needed, as the positions of its words locate the columns.
    const auto titles = log.SeekLogMarkersKeepLine({u"NODE|HOSTNAME"_s});
    if (!titles)
        return Print::WithoutTable;
    const Header header = readHeader(log, *titles);
    for (const Entry &entry : readEntries(log))
        components.append(ReadIpNetworkComponent(header, entry));
    for (const auto &component : std::as_const(components))
        if (trimBlanks(component->HW_Type).isEmpty())
            component->HW_Type = u"HRB2700"_s;
    return Print::Complete;
}

/// Whether the first status command of the section is refused. A switch with media gateways has servers, so that
/// silence is a refusal, too. Without the overlay there is no such equipment.
bool isStatusRefused(LogFile &log, bool hasGateways)
{
    // readPrint has gone past the answer, so the section is entered again. The answer may take
    // several lines and is joined into one up to the next prompt.
    log.findSection(u"SIGSERVER");
    log.SeekLogMarkers({u"STAT|SS"_s});
    QString answer;
    for (auto line = log.nextInSection(); line && !line->contains(u'>'); line = log.nextInSection())
        answer = (answer + u' ' + *line).simplified();
    return answer.isEmpty() ? hasGateways : isRefusal(answer) && !answer.contains("OVL"_L1);
}

bool hasServer(const Components &components)
{
    return std::ranges::any_of(components, [](const auto &component) { return !trimBlanks(component->SVR).isEmpty(); });
}

}

bool ReadSignallingServersLd117(const QString &captureFile, bool hasGateways, Components &components)
{
    components.clear();
    return readLog(captureFile, 504, [&](LogFile &log) {
        if (!log.SeekLogMarkers({u"LD|117"_s}))
            log.fail(noSection);
        // A refused command leaves the list empty, so hasServer gives false for it.
        return readPrint(log, components) == Print::WithoutTable ? hasGateways : hasServer(components);
    });
}

void ReadSignallingServers(const QString &logFile, LoadedSite &site)
{
    site.glbIpComponents.clear();
    // Set ahead of the read, so that a failure does not leave the results of an earlier file.
    site.glbIpServersPresent = {.serverFound = false, .tablePresent = true};
    readLog(logFile, 504, [&](LogFile &log) {
        site.glbSigServerMissing = !log.findSection(u"SIGSERVER");
        if (site.glbSigServerMissing)
            log.fail(noSection);
        site.glbIpServersPresent.tablePresent = readPrint(log, site.glbIpComponents) != Print::WithoutTable;
        if (!site.glbIpServersPresent.tablePresent && isStatusRefused(log, site.glbSysModel == QN))
            warnOfUnknown(site.glbErrors, u"LD 117 / STAT SS"_s, u"which signalling servers there are");
        site.glbIpServersPresent.serverFound = hasServer(site.glbIpComponents);
    });
    // SS is replaced by a hardware name, and TOLK gets a suffix on its engineering code. The
    // reader for captures leaves both as printed.
    for (const auto &component : std::as_const(site.glbIpComponents)) {
        if (trimBlanks(component->SVR) == u"SS")
            component->SVR = u"HRB2700"_s;
        else if (component->SVR == u"TOLK")
            component->HW_EngCode += u"-SS"_s;
    }
}
