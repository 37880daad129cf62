#pragma once

#include "app/reports/reportfile.h"
#include "platform/database/database.h"
#include "platform/settings/settings.h"
#include "platform/text/text.h"
#include "tests/repackaging/openedsample.h"
#include "tests/reports/reporttext.h"
#include "tests/support/survey.h"

#include <QTest>

/// A sample that is ready for its reports, and all that a test may change before.
struct Site : OpenedSample {
    explicit Site(const char *capture)
        : OpenedSample(QString::fromLatin1(capture))
        , m_capture(QString::fromLatin1(capture))
    {
    }

    /// Makes the sample's survey, and runs these statements on it.
    void survey(const char *sql = "")
    {
        makeSurvey(paths.glbLayoutDbPath, sampleSurvey(m_capture));
        Database(paths.glbLayoutDbPath, secret(QStringLiteral("SurveyPassword"))).runScript(QString::fromUtf8(sql));
    }

    LoadedSite &site = program.site;
    LoadState &load = program.load;
    UserSettings &settings = program.settings;
    DataPaths &paths = program.paths;
    RepackChoices &choices = repackaging.choices;
    const OutputSource &source = repackaging.source;

private:
    QString m_capture;
};

inline QString codeOf(Report report)
{
    return fromAnsi(readWholeFile(workingFile(report)));
}

/// What a report says of a sample with a change.
struct ReportCase {
    const char *name;
    const char *capture;
    void (*change)(Site &);
    QList<const char *> shown; // whole lines; those of one text follow each other
    QList<const char *> absent = {}; // anywhere
    const char *surveyChange = "";

    void check(Report report) const
    {
        const QString text = u'\n' + reportLines(workingFile(report)).join(u'\n') + u'\n';
        for (const char *lines : shown)
            QVERIFY2(text.contains(u'\n' + QString::fromUtf8(lines) + u'\n'), QByteArray(lines) + text.toUtf8());
        for (const char *words : absent)
            QVERIFY2(!text.contains(QString::fromUtf8(words)), words);
    }
};

/// The rows of a test, which fetches "int index".
inline void addRows(const QList<ReportCase> &cases)
{
    QTest::addColumn<int>("index");
    for (int index = 0; index < cases.size(); ++index)
        QTest::newRow(cases[index].name) << index;
}
