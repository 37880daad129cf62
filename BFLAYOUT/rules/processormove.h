#pragma once

#include "BFLAYOUT/survey/opensurvey.h"

/// The two groups as they were before the move.
struct GroupExchange {
    NetworkGroup giving;
    NetworkGroup taking;
};

/// Brings the processor into a group, or out of it into the first group that has none. The two exchange their kind and
/// engineering code; their slots are the host's business. No value: there is no such pair, and nothing has changed.
std::optional<GroupExchange> exchangeGroups(OpenSurvey &survey, int groupId, bool intoGroup);
