/*
 * Builds the label and value of each report line that can change after the report is written,
 * straight from the current state in the output source. Nothing is stored here, so a call after a
 * change gives the new text. Feature lists share one separator and show 0 when empty, and whether
 * a site goes by its serial number or its system ID is decided by one test for both reports.
 */
#include "app/reports/changinglines.h"

#include "app/refdata/predicates.h"
#include "app/reports/sitefacts.h"
#include "platform/text/text.h"

using namespace Qt::StringLiterals;

namespace {

constexpr QStringView FeatureSeparator = u" - ";

// Features of the China group are not listed singly but become one CHINA at the end. With 12 kept,
// 34 given up and one of that group, the line reads 12 - 34 - CHINA, with 34 struck through.
Rtf optionalFeatures(const OutputSource &source)
{
    QStringList items;
    bool china = false;
    for (const clsSwFeature &feature : source.choices.colOptionalDetected) {
        const Rtf number(feature.Number);
        if (isChinaFeature(source.load, feature.Number))
            china = true;
        else
            items.append((feature.Desired ? number : number.struckThrough()).code());
    }
    if (china)
        items.append(u"CHINA"_s);
    // The items are RTF code already. Passed as plain text, the codes for striking through would
    // be escaped and shown.
    return items.isEmpty() ? Rtf(0) : Rtf::fromCode(trimBlanks(items.join(FeatureSeparator)));
}

}

QString featureListText(const QList<int> &features)
{
    QStringList numbers;
    for (const int feature : features)
        numbers.append(QString::number(feature));
    return numbers.isEmpty() ? u"0"_s : numbers.join(FeatureSeparator);
}

LabelledLine emailAddressLine(const OutputSource &source)
{
    return {u"Email Address  ", source.settings.glbUser.sEmailAddress};
}

LabelledLine orderFileLine(const OutputSource &source)
{
    const QString &path = source.site.glbOrderFilePath;
    return {u"ZVI File Name  ", path.isEmpty() ? u"No ZVI file saved"_s : path};
}

LabelledLine systemIdLine(const OutputSource &source)
{
    if (isKnownBySerialNo(source.load))
        return {u"Serial Number", source.site.glbSerialNo};
    return {u"System ID", source.site.glbSiteId};
}

LabelledLine desiredLevelLine(const OutputSource &source)
{
    return {u"Desired Service Level", source.choices.lstService};
}

LabelledLine removedFeaturesLine(const OutputSource &source)
{
    return {u"Features removed (when downgrading)", featureListText(source.site.glbRemovedFeatures)};
}

LabelledLine addedFeaturesLine(const OutputSource &source)
{
    return {u"Addition(s) with Desired Service Level", featureListText(source.site.glbAddedFeatures)};
}

LabelledLine optionalFeaturesLine(const OutputSource &source)
{
    return {u"Optional Features detected", optionalFeatures(source)};
}

LabelledLine siteLine(const OutputSource &source)
{
    LabelledLine id = systemIdLine(source);
    // Only the label is shortened for the detailed report; the value is that of the summary.
    if (isKnownBySerialNo(source.load))
        id.label = u"Serial No.";
    return {u"Site Location  ", Rtf::cells({source.load.glbLoadSite, id.text()})};
}
