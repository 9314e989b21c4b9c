// Remembers which groups of the skill lists are open, for the player's character and for each hero. In the
// deck builder an attribute's group also opens with the first rank, and closes when the last is lost. Nothing
// is saved. On the interactive thread.
//
//     UiCtlGroupHeaderSetOpen(header, GmCtlSkListContextQuery({user, m_prefType, m_sortMethod, group.code}));
#pragma once

#include <memory>

#include "Engine/Frame/Msg/FrameMsg.h"
#include "Vq/Ui/Game/Skills/List/GmSkGrouping.h"

// Each type of list is remembered separately.
enum ESkillListPrefType : uint32_t {
    SKILL_LIST_PREF_CAPTURE,
    SKILL_LIST_PREF_DECK_BUILDER,
    SKILL_LIST_PREF_TOME,
    SKILL_LIST_PREF_TRAINER,
    SKILL_LIST_PREF_UNLOCK,
    GM_CTL_SKILL_LIST_PREF_TYPES,  // also stands for a list that isn't remembered
};

class IGmView;

struct GmSkListGroupKey {
    AgentId user;
    ESkillListPrefType prefType;
    ESkillListSort sortMethod;
    uint32_t groupCode;
};
struct UiSkillListGroup {
    GmSkListGroupKey key;
    bool isExpanded;
};
inline constexpr TFrameMsg<UiSkillListGroup> UI_MSG_SKILL_LIST_GROUP_EXPANDED;

// Always true if the list's type isn't remembered, and for anybody but the player's character and heroes.
bool GmCtlSkListContextQuery(const GmSkListGroupKey& key);
void GmCtlSkListContextToggle(const GmSkListGroupKey& key);

// The memory is emptied when the returned object is dropped. GmCtlSkListContextFollowRanks joins each game
// view, to open and close the groups of attributes.
[[nodiscard]] std::shared_ptr<void> GmCtlSkListContextCreate();
void GmCtlSkListContextFollowRanks(IGmView& view);
