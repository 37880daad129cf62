#pragma once

#include "app/reports/output/outputwindow.h"
#include "tests/repackaging/openedsample.h"

#include <QTextDocument>

class TextWriter;

/// A sample capture after the choices of its session, with its survey and both reports, and a window's answers as plain
/// values.
class OutputSample : public OpenedSample, public OutputWindow {
public:
    explicit OutputSample(const QString &capture);

    bool wiredForBoxIsEmpty() const override { return hasEmptyBox; }
    void plSystemIDTextChange() override;
    clsOptionalChoices *optionalChoices() override { return features; }
    QString lostFeatures() const override { return lost; }
    bool writeReport(Report report, const QString &path) override;
    void loadReport(Report report) override;
    const QTextDocument &shownReport(Report report) const override { return m_reports[int(report)]; }
    void showStatus(const QString &text) override { statuses.append(text); }
    QString browseFolder(const QString &title, const QString &startPath) override;

    QString shownText(Report report) const { return m_reports[int(report)].toPlainText(); }

    const OutputSource &source = repackaging.source;
    LoadedSite &site = program.site;

    bool hasEmptyBox = false;
    clsOptionalChoices *features = nullptr;
    QString lost;
    QStringList statuses;

private:
    QTextDocument m_reports[2];
};

/// The lines that a builder writes.
QStringList linesOf(void (*builder)(TextWriter &, const OutputSource &), const OutputSource &source);

/// The number of the program's own error that a call ends with, 0 when it ends well.
int outcomeOf(const std::function<void()> &call);
