// Where the player has been lately, and which skills he has met there: the help guide has links for them. On
// the interactive thread.
//
//     panels.whileLoggedIn.Add(GmHelpRecentCreate);
//     GmHelpAddSkill(hit.skill);
#pragma once

#include "Base/Rtl/Array.h"
#include "Vq/Const/ConstMission.h"

struct GmHelpMission {
    uint32_t mission;
    EMissionMap map;

    bool operator==(const GmHelpMission&) const = default;
};

// One at a time. Without it there is nothing to remember.
[[nodiscard]] std::shared_ptr<void> GmHelpRecentCreate();
// Adds the place that a game view is made for.
class IGmView;
void GmHelpRecentJoin(IGmView& view);

// What was added last comes first, and the oldest are forgotten.
void GmHelpAddMission(uint32_t mission, EMissionMap map);
void GmHelpAddSkill(uint32_t skill);
TArray<GmHelpMission> GmHelpGetMissions();
TArray<uint32_t> GmHelpGetSkills();
