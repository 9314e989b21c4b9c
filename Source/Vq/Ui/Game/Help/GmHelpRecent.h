// The missions and skills that the player has met lately, for the links of the help guide. On the interactive
// thread.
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

// Keeps both lists. Only one may exist; without it nothing is remembered.
[[nodiscard]] std::shared_ptr<void> GmHelpRecentCreate();
// Adds the mission of each new game view.
class IGmView;
void GmHelpRecentJoin(IGmView& view);

// The latest entry comes first, and the oldest are dropped.
void GmHelpAddMission(uint32_t mission, EMissionMap map);
void GmHelpAddSkill(uint32_t skill);
TArray<GmHelpMission> GmHelpGetMissions();
TArray<uint32_t> GmHelpGetSkills();
