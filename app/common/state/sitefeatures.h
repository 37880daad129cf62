#pragma once

#include <QList>
#include <QStringList>

/// Software packages of the site and the service levels that carry them.
struct SiteFeatures {
    QList<int> glbSystemFeatures = {0}; // package 0 is on every site

    // Packages of the target release.
    QList<int> glbRetiredFeatures;
    QList<int> glbExceptionFeatures;
    QList<int> glbOptionalFeatures;
    QList<int> glbGenericFeatures;

    // Service levels by number. Entry 0 is no level.
    QList<QList<bool>> glbLevelMatrix; // [level][package]
    QStringList glbFeatureMnemonics; // by package; empty when no level carries it
    QStringList glbLevelNames;
    QStringList glbLevelChildren; // numbers of the levels below, each ended by ";": "3;4;"

    // What the repackaging makes of the site's packages.
    QList<int> glbRepackFeatures; // left for the service levels
    QList<int> glbRetiredSystemFeatures;
    QList<int> glbSystemSpecificFeatures;
    QList<int> glbOptionalSystemFeatures;
    QList<int> glbUnsupportedFeatures; // carried by no level
    int glbEquivLevel = 0; // equivalent service level, 0 for none
    QList<int> glbRemovedFeatures; // lost with the desired level
    QList<int> glbAddedFeatures; // that come with it

    // The same by the levels of release 25.40, which the order file names.
    QStringList glbLevelNames2540;
    int glbEquivLevel2540 = 0;
};
