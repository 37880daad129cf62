#include "BFLAYOUT/rules/processormove.h"

#include "BFLAYOUT/survey/codes.h"

std::optional<GroupExchange> exchangeGroups(OpenSurvey &survey, int groupId, bool intoGroup)
{
    const QList<NetworkGroup> groups = survey.rsAllGroups();
    const auto shown = std::ranges::find(groups, groupId, &NetworkGroup::GroupID);
    const auto other = std::ranges::find(groups, intoGroup ? +eHasCPU::Yes : +eHasCPU::No, &NetworkGroup::HasCPU);
    if (shown == groups.end() || other == groups.end() || shown->HasCPU == other->HasCPU)
        return {};

    const auto becomeLike = [&](const NetworkGroup &group, const NetworkGroup &model) {
        survey.updateGroup(
            group.GroupID, {{"NetType", model.NetType}, {"EngCode", model.EngCode}, {"HasCPU", model.HasCPU}});
    };
    becomeLike(*shown, *other);
    becomeLike(*other, *shown);
    return intoGroup ? GroupExchange{.giving = *other, .taking = *shown}
                     : GroupExchange{.giving = *shown, .taking = *other};
}
