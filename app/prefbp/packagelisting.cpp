#include "app/prefbp/packagelisting.h"

#include "app/common/logfile.h"
#include "app/common/words.h"
#include "platform/boxes/boxes.h"
#include "platform/text/text.h"

#include <QRegularExpression>

using namespace Qt::StringLiterals;

namespace {

/// Where the packages of a list go.
struct PackageList {
    SiteFeatures &features;
    PreFbpState &preFbp;
    QStringList &warnings;

    int add(int package) const
    {
        preFbp.packagesInGrid.insert(package);
        features.glbSystemFeatures.append(package);
        return package;
    }
};

/// The number that a line ends with; 0 when there is none. It never begins the line.
int packageNumber(const QString &line)
{
    static const QRegularExpression digits(u"(?<=.)[0-9]+$"_s);
    return digits.match(line).captured().toInt();
}

/// Whether a line only divides the pages of a list. The package PAGEN is none of these.
bool isPageHeader(const QString &line)
{
    return line.startsWith(u"PAGE") && !line.startsWith(u"PAGEN");
}

// Both parsers get the package of the line before and give the one for the next: numbers never go down, except behind a
// line that is no package, which counts as 0.

/// A line of the form "SUPP".
int ParsePackageLine(const QString &line, int previous, const PackageList &list)
{
    static const QRegularExpression others(u"[^A-Za-z0-9 _]"_s);
    static const QStringList noPackages{u"UMG"_s, u"UST"_s, u"COM DT"_s, u"COMDT"_s, u"RVQ"_s};

    const QString name = trimBlanks(QString(line).replace(others, u" "_s));
    if (name.isEmpty() || isPageHeader(name) || noPackages.contains(name))
        return 0;

    const auto package = static_cast<int>(list.preFbp.glbGridPackageNames.indexOf(name));
    if (package >= 0 && package >= previous)
        return list.add(package);
    if (package >= 0)
        dialogs().ask({.text = u"Feature Order appears incorrect - Check LD22 file"_s, .icon = Icon::Exclamation});

    list.warnings.append(name);
    dialogs().ask({.text = u"There is a problem with this 'Load22' file. \n"
                           "Check to ensure releases are compatible.\n\nLine : '%1' is not recognised"_s.arg(name),
        .icon = Icon::Exclamation});
    return previous;
}

/// A line of the form "SUPP    131".
int ParsePackageLineWarn(const QString &line, int previous, const PackageList &list)
{
    if (line.isEmpty() || isPageHeader(line))
        return 0;

    const int package = line == u"COM DT" ? 122 : packageNumber(line);
    if (package >= previous && package < list.preFbp.glbGridPackageNames.size()) {
        if (!list.preFbp.glbGridPackageNames[package].isEmpty())
            return list.add(package);
        if (list.features.glbExceptionFeatures.contains(package) || list.features.glbOptionalFeatures.contains(package))
            return 0;
    }
    warnAbout(list.warnings, u"Feature not recognized "_s + line);
    return previous;
}

bool endsList(const QString &line)
{
    return line.contains(u"REQ") || line.contains(u"ZZZZZ");
}

/// A row of the licence print: "RAN CON    14    LEFT 14    USED 0".
struct LimitRow {
    QString name;
    QString form; // of the name, which differs between the releases
    tLicenceLimit PreFbpState::*limit;
};

void readLimits(const QString &logFile, int errorNumber, PreFbpState &preFbp, QStringList &warnings)
{
    static const LimitRow rows[] = {
        {u"RAN CON"_s, u"RAN CON"_s, &PreFbpState::glbRanLimit},
        {u"MUS CON"_s, u"MUS CON"_s, &PreFbpState::glbMusLimit},
        {u"TNS"_s, u"TNS"_s, &PreFbpState::glbTnsLimit},
        {u"AGNT"_s, u"(?:ACD )?(?:AGNT|AGENT)S?"_s, &PreFbpState::glbAgntLimit},
    };

    readLog(logFile, errorNumber, [&](LogFile &log) {
        if (!log.SeekLogMarkers({u"REQ|SLT"_s}))
            log.fail(u"Unable to read SLT Matrix");
        QString print;
        for (auto line = log.next(); line && !line->contains(u"REQ"); line = log.next())
            print += trimBlanks(*line) + u'\n';

        for (const LimitRow &row : rows) {
            const QRegularExpression form(
                u"^%1 +([0-9]+) +LEFT +([0-9]+) +USED +([0-9]+)"_s.arg(row.form), QRegularExpression::MultilineOption);
            const auto match = form.match(print);
            if (match.hasMatch())
                preFbp.*row.limit = {match.captured(1), match.captured(3), match.captured(2), true};
            else
                warnAbout(warnings, u"License Limits - %1 Not found"_s.arg(row.name));
        }
    });
}

}

void ReadPackageListNonFbp(const QString &logFile, SiteFeatures &features, PreFbpState &preFbp, QStringList &warnings)
{
    features.glbSystemFeatures = {0};
    preFbp.glbLd22FileName = logFile;
    readLog(logFile, 263, [&](LogFile &log) {
        QString line = log.readLine();
        while (!line.startsWith(u"OPTF"))
            line = log.readLine();

        const PackageList list{features, preFbp, warnings};
        const auto parse = packageNumber(trimBlanks(line)) == 1 ? ParsePackageLineWarn : ParsePackageLine;
        int previous = 0;
        for (std::optional next(line); next && !endsList(*next); next = log.next())
            previous = parse(trimBlanks(*next), previous, list);
    });
}

void ReadLicenseLimitsNonFbp(const QString &logFile, PreFbpState &preFbp, QStringList &warnings)
{
    readLimits(logFile, 266, preFbp, warnings);
}

void ReadLicenseLimitsNonFbpOld(const QString &logFile, PreFbpState &preFbp, QStringList &warnings)
{
    readLimits(logFile, 265, preFbp, warnings);
}
