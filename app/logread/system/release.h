#pragma once

#include "app/common/state/siteidentity.h"

// The switch's software: VERSION 2511 is generic 25 with the suffix 11, RELEASE 25 with ISSUE 40 is release 25.40.

/// Generic and suffix from the marked file. Fails with 208.
void ReadGenericNumber(const QString &logFile, SiteIdentity &site);

/// The release in all its forms, and whether it is a special issue. Needs the suffix. Fails with 207.
void ReadSoftwareRelease(const QString &logFile, SiteIdentity &site);

// The same from files without section markers.

/// Fails with 262.
void GetGenericFromFile(const QString &file, SiteIdentity &site);

/// Release, its number and the release as the switch names it. A package list (LogKind) gives the bare number. Needs
/// the suffix, where there is one. Fails with 258.
void GetReleaseFromFile(const QString &file, int logKind, SiteIdentity &site);
