/*
 * Writes the order report from start to end: identification, header, the sections for the site's
 * size and model, and the events log. The builders share one TextWriter and go through run, which
 * turns an Error into an outcome with the builder's name; that exception ends the report at this
 * point. appendTextFile stands apart, and logs its errors instead of passing them on.
 */
#include "app/orderfile/orderfile.h"

#include "app/common/errors.h"
#include "app/common/outcome.h"
#include "app/orderfile/lines.h"
#include "app/orderfile/sections.h"
#include "app/reports/sitefacts.h"
#include "platform/files/files.h"

#include <QFileInfo>

using namespace Qt::StringLiterals;

namespace {

struct Builder {
    const char *name;
    void (*build)(TextWriter &, const OutputSource &);
};

constexpr Builder Header = {"build_ZVI_HEADER", build_ZVI_HEADER};
constexpr Builder ServerSummary = {"build_ZVI_SS_SUMMARY", build_ZVI_SS_SUMMARY};
constexpr Builder EventsLog = {"build_ZVI_EVENTSLOG", build_ZVI_EVENTSLOG};

// The order of the rows is the order of the sections in the file.
constexpr struct {
    eSystemSize size;
    eSystemModel model;
    Builder builder;
} equipmentSections[] = {
    {Small, Z1, {"build_ZVI_LAYOUT_VEL2", build_ZVI_LAYOUT_VEL2}},
    {Small, QN, {"build_ZVI_LAYOUT_QN6000S", build_ZVI_LAYOUT_QN6000S}},
    {Large, Z1, ServerSummary},
    {Large, Z1, {"build_ZVI_LAYOUT_LARGE", build_ZVI_LAYOUT_LARGE}},
    {Large, QN, {"build_ZVI_ENG_SUMMARY_QN6000E", build_ZVI_ENG_SUMMARY_QN6000E}},
    {Large, QN, ServerSummary},
    {Large, QN, {"build_ZVI_LAYOUT_QN6000E", build_ZVI_LAYOUT_QN6000E}},
};

/// The user is given the builder's name to quote to the support desk, and what stands in its way. Any other cause goes
/// to the program's error output.
void run(const Builder &builder, TextWriter &stream, const OutputSource &source)
{
    try {
        builder.build(stream, source);
    } catch (const Error &failure) {
        // Logged here because the new error carries the builder's name and the obstacle, not the
        // failure itself.
        qWarning("%s: %s", builder.name, failure.what());
        const QString obstacle = obstacleOf(failure, source.load);
        throw Error::own(Outcome::NotWritten,
            u"Error in "_s + QLatin1StringView(builder.name) + (obstacle.isEmpty() ? QString() : u"\r\r"_s + obstacle));
    }
}

void writeIdentification(TextWriter &stream, const QString &version, bool isNonFbp)
{
    // Parts are padded but not cut: 6.2.10 becomes 06.02.10, and a part of three digits stays as
    // it is.
    QStringList numbers = version.split(u'.');
    for (QString &number : numbers)
        number = number.rightJustified(2, u'0');
    writeKey(stream, u"Zarvello Version", numbers.join(u'.'));
    writeKey(stream, u"ZVI file Type", isNonFbp ? u"NONFBP"_s : u"FBP"_s);
    writeKey(stream, u"Edited ZVI file", 0); // by hand
}

}

void createQuorvaneReport(const QString &path, const OutputSource &source)
{
    TextWriter stream(path);
    writeIdentification(stream, source.program.glbVersion, source.load.isUpgrade());
    run(Header, stream, source);
    // Called outside run, so its failure reaches the caller without a builder's name, after
    // identification and header have been written.
    requireSurveyOfSiteKind(source);
    writeEquipmentSections(stream, source);
    run(EventsLog, stream, source);
    stream.close();
}

void writeEquipmentSections(TextWriter &stream, const OutputSource &source)
{
    // The loop goes on after a match, since a large Z1 site has two sections and a large QN site
    // three.
    for (const auto &[size, model, builder] : equipmentSections)
        if (size == source.site.glbSysSize && model == source.site.glbSysModel)
            run(builder, stream, source);
}

void build_ZVI_EVENTSLOG(TextWriter &stream, const OutputSource &source)
{
    writeSection(stream, u"EVENTSLOG"_s, [&] {
        for (const QString &entry : std::as_const(source.site.glbQuestionLog))
            writeEvent(stream, entry);
    });
}

void appendTextFile(const QString &sourcePath, const QString &targetPath)
{
    // A target that does not exist is not created.
    if (trimBlanks(sourcePath).isEmpty() || !QFileInfo::exists(targetPath))
        return;
    try {
        // The source opens first, so one that cannot be opened leaves the target untouched.
        // Closing is inside the try as well, so an error there is also logged.
        LineReader source(sourcePath);
        TextWriter target(targetPath, TextWriter::Append);
        while (!source.atEnd())
            target.WriteLine(source.readLine());
        target.close();
    } catch (const Error &failure) {
        qWarning("appendTextFile: %s", failure.what());
    }
}
