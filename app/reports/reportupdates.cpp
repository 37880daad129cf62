/*
 * Brings single parts of the working files up to date without writing the reports anew. The line
 * updates build the new lines from the current source and hand them to replaceLines, which finds
 * the old ones by their labels. The switch data is exchanged as a block in front of the end line.
 */
#include "app/reports/reportupdates.h"

#include "app/reports/changinglines.h"
#include "app/reports/logextracts.h"
#include "app/reports/reportfile.h"

namespace {

/// A line is known by the label that it begins with: the same words may stand in a path or a question.
bool replaceLines(Report report, std::initializer_list<LabelledLine> newLines)
{
    return changeReport(report, [&](QStringList &lines) {
        for (const LabelledLine &newLine : newLines) {
            // With an empty value this ends behind the second tab, as in "Aux ID\tab :\tab ", and
            // so matches whatever value stands there. A label that is not found adds no line.
            const QString beginning = Rtf::labelled(newLine.label, {}).code();
            for (QString &line : lines)
                if (line.startsWith(beginning))
                    line = newLine.text().paragraph().code();
        }
    });
}

}

bool updateSummaryZviFileName(const OutputSource &source)
{
    return replaceLines(Report::Summary, {orderFileLine(source)});
}

bool updateSummaryEmailAddress(const OutputSource &source)
{
    return replaceLines(Report::Summary, {emailAddressLine(source)});
}

bool updateSystemId(const OutputSource &source)
{
    if (!replaceLines(Report::Summary, {systemIdLine(source)}))
        return false;
    // The result is dropped, because the detailed report need not have a working file.
    replaceLines(Report::Detailed, {siteLine(source)});
    return true;
}

bool updateSummaryServiceLevel(const OutputSource &source)
{
    return replaceLines(
        Report::Summary, {desiredLevelLine(source), removedFeaturesLine(source), addedFeaturesLine(source)});
}

bool updateSummaryOptionalFeatures(const OutputSource &source)
{
    return replaceLines(Report::Summary, {optionalFeaturesLine(source)});
}

bool updateSummarySwitchData(const OutputSource &source)
{
    return changeReport(Report::Summary, [&](QStringList &lines) {
        const qsizetype end = lines.indexOf(RtfWriter::EndLine);
        if (end < 0)
            return;
        const qsizetype heading = lines.indexOf(Rtf(SwitchDataHeading).paragraph().code());
        RtfWriter section;
        if (source.choices.chkViewRawData)
            writeSwitchData(section, source.load.glbLoad.sLOGFilename);
        // With the heading at 200 and the end line at 260, the 60 lines from 200 on give way to
        // the new section, which may be empty.
        lines = lines.first(heading < 0 ? end : heading) + section.lines() + lines.mid(end);
    });
}
