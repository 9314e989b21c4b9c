// Which groups of the skill lists are open, for the player's character and for each hero. In the deck builder
// the group of an attribute also opens with its first rank, and closes with the loss of its last. Nothing is
// saved. On the interactive thread.
//
//     UiCtlGroupHeaderSetOpen(header, GmCtlSkListContextQuery({user, m_prefType, m_sortMethod, group.code}));
#pragma once

#include <memory>

#include "Engine/Frame/Msg/FrameMsg.h"
#include "Vq/Ui/Game/Skills/List/GmSkGrouping.h"

// Each kind of list has a memory of its own.
enum ESkillListPrefType : uint32_t {
    SKILL_LIST_PREF_CAPTURE,
    SKILL_LIST_PREF_DECK_BUILDER,
    SKILL_LIST_PREF_TOME,
    SKILL_LIST_PREF_TRAINER,
    SKILL_LIST_PREF_UNLOCK,
    GM_CTL_SKILL_LIST_PREF_TYPES,  // also: none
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
inline constexpr TFrameMsg<UiSkillListGroup> UI_MSG_SKILL_LIST_GROUP_EXPANDED{UI_MSG_FIRST + 0x1B8};

// Without a memory, or for anybody but the player's character and heroes, groups stay open.
bool GmCtlSkListContextQuery(const GmSkListGroupKey& key);
void GmCtlSkListContextToggle(const GmSkListGroupKey& key);

// The memory is emptied when the first's object is dropped, and follows the ranks in each view.
[[nodiscard]] std::shared_ptr<void> GmCtlSkListContextCreate();
void GmCtlSkListContextFollowRanks(IGmView& view);
