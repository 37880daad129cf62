/*
 * Builds the stamp lines of an extraction as plain strings from the values passed in, nesting the
 * same frame and version prefix around each text.
 */
#include "app/connections/stamplines.h"

#include <QLocale>

using namespace Qt::StringLiterals;

namespace {

const QString rule = u"~~~~~~~~~"_s;

QString framed(const QString &text)
{
    return u'\r' + rule + text + u'\r';
}

/// The revision stands twice: "v8.0.12.12".
QString stamp(const QString &version, const QString &text)
{
    return framed(u"Zarvello v"_s + version + u'.' + version.section(u'.', -1) + rule + text);
}

QString dateText(const QDateTime &now)
{
    // The C locale keeps day and month names English whatever the user's language is.
    return QLocale::c().toString(now, u"ddd d MMM yyyy 'at'  HH:mm:ss");
}

}

QString headerStamps(const QString &programVersion, const QDateTime &now, const QString &siteLocation)
{
    return stamp(programVersion, dateText(now) + u"~~~~~Ref: "_s + now.toString(u"ddMMyyyyHHmmss"))
        + framed(u"Site Location: "_s + siteLocation);
}

/// The end keeps a load from taking the line for the command.
QString refusalStamps(const QStringList &overlays)
{
    QString stamps;
    for (const QString &overlay : overlays)
        stamps += framed(u"Refused: "_s + overlay + rule);
    return stamps;
}

QString trailerStamps(const QString &programVersion, const QDateTime &now, int seconds, int bauds)
{
    // The duration is written as a time counted from midnight: 3725 seconds give "01:02:05".
    return stamp(programVersion, dateText(now))
        + stamp(programVersion, u"Total extraction duration : "_s + QTime(0, 0).addSecs(seconds).toString(u"HH:mm:ss"))
        + stamp(programVersion, QString(28, u' ') + QString::number(bauds) + u" bauds"_s);
}
