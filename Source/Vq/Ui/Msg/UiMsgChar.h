// Broadcasts of the character client. Each comes after the change, so receivers may ask for more. Records are
// borrowed.
#pragma once

#include <optional>

#include "Engine/Agent/World/AgentTypes.h"
#include "Engine/Frame/Msg/FrameMsg.h"
#include "Engine/Text/CodedString.h"
#include "Vq/Const/ConstAttrib.h"

struct CharAttrib;
struct CharBuffSource;
struct CharBuffTarget;
struct CharHero;
struct CharHeroData;
struct CharObjective;
struct CharQuest;

// An agent's record or number.
template <class T>
struct TUiOfAgent {
    AgentId agent;
    T value;
};
using UiAgentValue = TUiOfAgent<uint32_t>;

// Professions and attributes
struct UiProfessions {
    AgentId agent;
    ECharProfession primary, secondary;
};
inline constexpr TFrameMsg<TUiOfAgent<ECharAttrib>> UI_MSG_ATTRIB_REMOVED{UI_MSG_FIRST + 0x2D};
inline constexpr TFrameMsg<UiAgentValue> UI_MSG_ATTRIB_POINTS{UI_MSG_FIRST + 0x2E};
inline constexpr TFrameMsg<UiAgentValue> UI_MSG_CHAR_ATTRIB_TOTAL{UI_MSG_FIRST + 0x2F};
inline constexpr TFrameMsg<TUiOfAgent<const CharAttrib*>> UI_MSG_ATTRIB_CHANGED{UI_MSG_FIRST + 0x30};
inline constexpr TFrameMsg<UiAgentValue> UI_MSG_CHAR_PROFESSION_MASK{UI_MSG_FIRST + 0x4D};
inline constexpr TFrameMsg<UiProfessions> UI_MSG_PROFESSIONS_CHANGED{UI_MSG_FIRST + 0x4E};

// Heroes and pets
inline constexpr TFrameMsg<const CharHero*> UI_MSG_CHAR_HERO_ACTIVATED{UI_MSG_FIRST + 0x38};
inline constexpr TFrameMsg<const CharHeroData*> UI_MSG_CHAR_HERO_DATA_ADDED{UI_MSG_FIRST + 0x39};
inline constexpr TFrameMsg<const CharHero*> UI_MSG_HERO_AI_MODE{UI_MSG_FIRST + 0x3A};
inline constexpr TFrameMsg<const CharHero*> UI_MSG_HERO_REMOVED{UI_MSG_FIRST + 0x3B};
inline constexpr TFrameMsg<const CharHeroData*> UI_MSG_HERO_DISABLED{UI_MSG_FIRST + 0x3C};
inline constexpr TFrameMsg<const CharHeroData*> UI_MSG_HERO_ENABLED{UI_MSG_FIRST + 0x3D};
inline constexpr TFrameMsg<const CharHeroData*> UI_MSG_HERO_LOOK_CHANGED{UI_MSG_FIRST + 0x3E};
inline constexpr TFrameMsg<const CharHero*> UI_MSG_HERO_TARGET{UI_MSG_FIRST + 0x3F};
inline constexpr TFrameMsg<UiAgentValue> UI_MSG_MORALE_CHANGED{UI_MSG_FIRST + 0x47};
inline constexpr TFrameMsg<UiAgentValue> UI_MSG_PET_ADDED{UI_MSG_FIRST + 0x49};  // with its AI mode
inline constexpr TFrameMsg<AgentId> UI_MSG_PET_REMOVED{UI_MSG_FIRST + 0x4A};
inline constexpr TFrameMsg<UiAgentValue> UI_MSG_PET_AI_MODE{UI_MSG_FIRST + 0x4B};
inline constexpr TFrameMsg<UiAgentValue> UI_MSG_PET_TARGET{UI_MSG_FIRST + 0x4C};
inline constexpr TFrameMsg<TUiOfAgent<std::optional<AgentPoint>>> UI_MSG_HERO_FLAG_CHANGED{UI_MSG_FIRST +
                                                                                           0xA0};
inline constexpr TFrameMsg<std::optional<AgentPoint>> UI_MSG_PARTY_FLAG_CHANGED{UI_MSG_FIRST + 0xA1};
inline constexpr TFrameMsg<AgentId> UI_MSG_PET_NAME{UI_MSG_FIRST + 0xAD};

// Buffs. A removed buff is named by its id.
inline constexpr TFrameMsg<TUiOfAgent<const CharBuffTarget*>> UI_MSG_BUFF_TARGET_ADD{UI_MSG_FIRST + 0x55};
inline constexpr TFrameMsg<TUiOfAgent<const CharBuffTarget*>> UI_MSG_BUFF_TARGET_EXTEND{UI_MSG_FIRST + 0x56};
inline constexpr TFrameMsg<uint32_t> UI_MSG_BUFF_TARGET_REMOVE{UI_MSG_FIRST + 0x57};
inline constexpr TFrameMsg<TUiOfAgent<const CharBuffSource*>> UI_MSG_BUFF_SOURCE_ADD{UI_MSG_FIRST + 0x62};
inline constexpr TFrameMsg<UiAgentValue> UI_MSG_BUFF_SOURCE_REMOVE{UI_MSG_FIRST + 0x63};

// Skills
struct CharSkillCopy {
    uint32_t skill = 0, copy = 0;

    auto operator<=>(const CharSkillCopy&) const = default;
};
struct UiSkillState {
    AgentId agent;
    CharSkillCopy skill;
    bool isOn;
};
struct UiSlotState {
    AgentId agent;
    uint32_t hotKey;
    bool isOn;
};
struct UiSkillRecharge {
    AgentId agent;
    CharSkillCopy skill;
    float totalSeconds, secondsLeft;  // infinite for a skill that never recharges
};
inline constexpr TFrameMsg<CharSkillCopy> UI_MSG_SKILL_GAINED{UI_MSG_FIRST + 0x51};
inline constexpr TFrameMsg<uint32_t> UI_MSG_SKILL_CAPTURED{UI_MSG_FIRST + 0x54};
// The value is the number of seconds until the gain fades.
inline constexpr TFrameMsg<TUiOfAgent<float>> UI_MSG_SKILL_ADRENALINE_GAIN{UI_MSG_FIRST + 0x58};
inline constexpr TFrameMsg<AgentId> UI_MSG_SKILL_ADRENALINE{UI_MSG_FIRST + 0x59};
inline constexpr TFrameMsg<UiSlotState> UI_MSG_SKILL_SLOT_DISABLED{UI_MSG_FIRST + 0x5A};
inline constexpr TFrameMsg<UiSkillState> UI_MSG_SKILL_PENDING{UI_MSG_FIRST + 0x5B};
inline constexpr TFrameMsg<UiSkillState> UI_MSG_SKILL_ACTIVE{UI_MSG_FIRST + 0x5C};
inline constexpr TFrameMsg<UiSkillRecharge> UI_MSG_SKILL_RECHARGE{UI_MSG_FIRST + 0x5D};
inline constexpr TFrameMsg<AgentId> UI_MSG_SKILLBAR_CHANGED{UI_MSG_FIRST + 0x5E};
inline constexpr TFrameMsg<> UI_MSG_SKILLS_RESET{UI_MSG_FIRST + 0x5F};
inline constexpr TFrameMsg<CharSkillCopy> UI_MSG_SKILL_COPY_REMOVED{UI_MSG_FIRST + 0x60};

// Statistics, titles and scores
struct UiVisibility {
    uint32_t changedBits, bits;
};
inline constexpr TFrameMsg<uint32_t> UI_MSG_TITLE_CHANGED{UI_MSG_FIRST + 0x65};
inline constexpr TFrameMsg<uint32_t> UI_MSG_CHAR_STAT_CHANGED{UI_MSG_FIRST + 0x66};
inline constexpr TFrameMsg<> UI_MSG_CHAR_FACTION_MAX[CHAR_FACTIONS] = {
    {UI_MSG_FIRST + 0x68}, {UI_MSG_FIRST + 0x69}, {UI_MSG_FIRST + 0x6A}, {UI_MSG_FIRST + 0x6B}};
inline constexpr TFrameMsg<UiVisibility> UI_MSG_VISIBILITY_CHANGED{UI_MSG_FIRST + 0x6C};
inline constexpr TFrameMsg<> UI_MSG_SCORE_HISTORY_RESET{UI_MSG_FIRST + 0x15E};
// The value is the number of slices.
inline constexpr TFrameMsg<uint32_t> UI_MSG_SCORE_HISTORY_SLICE{UI_MSG_FIRST + 0x15F};

// Maps
struct UiMissionUnlock {
    uint32_t mission;
    bool isAnnounced;
};
inline constexpr TFrameMsg<> UI_MSG_EXPLORED_CHANGED{UI_MSG_FIRST + 0x90};
inline constexpr TFrameMsg<uint32_t> UI_MSG_MARKER_CHANGED{UI_MSG_FIRST + 0x91};
inline constexpr TFrameMsg<UiMissionUnlock> UI_MSG_CHAR_UNLOCK{UI_MSG_FIRST + 0xC2};
inline constexpr TFrameMsg<> UI_MSG_CHAR_UNLOCKS{UI_MSG_FIRST + 0xC7};

// Quests and objectives
inline constexpr TFrameMsg<const CharQuest*> UI_MSG_CHAR_CHALLENGE_ADD{UI_MSG_FIRST + 0x14E};
inline constexpr TFrameMsg<const CharQuest*> UI_MSG_CHAR_CHALLENGE_DESC{UI_MSG_FIRST + 0x14F};
inline constexpr TFrameMsg<> UI_MSG_CHAR_CHALLENGE_ACTIVE_CLEAR{UI_MSG_FIRST + 0x150};
inline constexpr TFrameMsg<const CharQuest*> UI_MSG_CHAR_CHALLENGE_ACTIVE_MARKER{UI_MSG_FIRST + 0x151};
inline constexpr TFrameMsg<uint32_t> UI_MSG_CHAR_CHALLENGE_REMOVE{UI_MSG_FIRST + 0x152};
inline constexpr TFrameMsg<const CharQuest*> UI_MSG_CHAR_CHALLENGE_ACTIVE{UI_MSG_FIRST + 0x153};
inline constexpr TFrameMsg<const CharQuest*> UI_MSG_CHAR_CHALLENGE_MARKER{UI_MSG_FIRST + 0x154};
inline constexpr TFrameMsg<const CharObjective*> UI_MSG_CHAR_MISSION_OBJECTIVE_ADD{UI_MSG_FIRST + 0x15A};
inline constexpr TFrameMsg<uint32_t> UI_MSG_CHAR_MISSION_OBJECTIVE_DONE{UI_MSG_FIRST + 0x15B};
inline constexpr TFrameMsg<uint32_t> UI_MSG_CHAR_MISSION_OBJECTIVE_TEXT{UI_MSG_FIRST + 0x15C};
