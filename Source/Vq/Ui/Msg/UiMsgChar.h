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
inline constexpr TFrameMsg<TUiOfAgent<ECharAttrib>> UI_MSG_ATTRIB_REMOVED;
inline constexpr TFrameMsg<UiAgentValue> UI_MSG_ATTRIB_POINTS;
inline constexpr TFrameMsg<UiAgentValue> UI_MSG_CHAR_ATTRIB_TOTAL;
inline constexpr TFrameMsg<TUiOfAgent<const CharAttrib*>> UI_MSG_ATTRIB_CHANGED;
inline constexpr TFrameMsg<UiAgentValue> UI_MSG_CHAR_PROFESSION_MASK;
inline constexpr TFrameMsg<UiProfessions> UI_MSG_PROFESSIONS_CHANGED;

// Heroes and pets
inline constexpr TFrameMsg<const CharHero*> UI_MSG_CHAR_HERO_ACTIVATED;
inline constexpr TFrameMsg<const CharHeroData*> UI_MSG_CHAR_HERO_DATA_ADDED;
inline constexpr TFrameMsg<const CharHero*> UI_MSG_HERO_AI_MODE;
inline constexpr TFrameMsg<const CharHero*> UI_MSG_HERO_REMOVED;
inline constexpr TFrameMsg<const CharHeroData*> UI_MSG_HERO_DISABLED;
inline constexpr TFrameMsg<const CharHeroData*> UI_MSG_HERO_ENABLED;
inline constexpr TFrameMsg<const CharHeroData*> UI_MSG_HERO_LOOK_CHANGED;
inline constexpr TFrameMsg<const CharHero*> UI_MSG_HERO_TARGET;
inline constexpr TFrameMsg<UiAgentValue> UI_MSG_MORALE_CHANGED;
inline constexpr TFrameMsg<UiAgentValue> UI_MSG_PET_ADDED;  // with its AI mode
inline constexpr TFrameMsg<AgentId> UI_MSG_PET_REMOVED;
inline constexpr TFrameMsg<UiAgentValue> UI_MSG_PET_AI_MODE;
inline constexpr TFrameMsg<UiAgentValue> UI_MSG_PET_TARGET;
inline constexpr TFrameMsg<TUiOfAgent<std::optional<AgentPoint>>> UI_MSG_HERO_FLAG_CHANGED;
inline constexpr TFrameMsg<std::optional<AgentPoint>> UI_MSG_PARTY_FLAG_CHANGED;
inline constexpr TFrameMsg<AgentId> UI_MSG_PET_NAME;

// Buffs. A removed buff is named by its id.
inline constexpr TFrameMsg<TUiOfAgent<const CharBuffTarget*>> UI_MSG_BUFF_TARGET_ADD;
inline constexpr TFrameMsg<TUiOfAgent<const CharBuffTarget*>> UI_MSG_BUFF_TARGET_EXTEND;
inline constexpr TFrameMsg<uint32_t> UI_MSG_BUFF_TARGET_REMOVE;
inline constexpr TFrameMsg<TUiOfAgent<const CharBuffSource*>> UI_MSG_BUFF_SOURCE_ADD;
inline constexpr TFrameMsg<UiAgentValue> UI_MSG_BUFF_SOURCE_REMOVE;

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
inline constexpr TFrameMsg<CharSkillCopy> UI_MSG_SKILL_GAINED;
inline constexpr TFrameMsg<uint32_t> UI_MSG_SKILL_CAPTURED;
// The value is the number of seconds until the gain fades.
inline constexpr TFrameMsg<TUiOfAgent<float>> UI_MSG_SKILL_ADRENALINE_GAIN;
inline constexpr TFrameMsg<AgentId> UI_MSG_SKILL_ADRENALINE;
inline constexpr TFrameMsg<UiSlotState> UI_MSG_SKILL_SLOT_DISABLED;
inline constexpr TFrameMsg<UiSkillState> UI_MSG_SKILL_PENDING;
inline constexpr TFrameMsg<UiSkillState> UI_MSG_SKILL_ACTIVE;
inline constexpr TFrameMsg<UiSkillRecharge> UI_MSG_SKILL_RECHARGE;
inline constexpr TFrameMsg<AgentId> UI_MSG_SKILLBAR_CHANGED;
inline constexpr TFrameMsg<> UI_MSG_SKILLS_RESET;
inline constexpr TFrameMsg<CharSkillCopy> UI_MSG_SKILL_COPY_REMOVED;

// Statistics, titles and scores
struct UiVisibility {
    uint32_t changedBits, bits;
};
inline constexpr TFrameMsg<uint32_t> UI_MSG_TITLE_CHANGED;
inline constexpr TFrameMsg<uint32_t> UI_MSG_CHAR_STAT_CHANGED;
inline constexpr TFrameMsg<> UI_MSG_CHAR_FACTION_MAX[CHAR_FACTIONS];
inline constexpr TFrameMsg<UiVisibility> UI_MSG_VISIBILITY_CHANGED;
inline constexpr TFrameMsg<> UI_MSG_SCORE_HISTORY_RESET;
// The value is the number of slices.
inline constexpr TFrameMsg<uint32_t> UI_MSG_SCORE_HISTORY_SLICE;

// Maps
struct UiMissionUnlock {
    uint32_t mission;
    bool isAnnounced;
};
inline constexpr TFrameMsg<> UI_MSG_EXPLORED_CHANGED;
inline constexpr TFrameMsg<uint32_t> UI_MSG_MARKER_CHANGED;
inline constexpr TFrameMsg<UiMissionUnlock> UI_MSG_CHAR_UNLOCK;
inline constexpr TFrameMsg<> UI_MSG_CHAR_UNLOCKS;

// Quests and objectives
inline constexpr TFrameMsg<const CharQuest*> UI_MSG_CHAR_CHALLENGE_ADD;
inline constexpr TFrameMsg<const CharQuest*> UI_MSG_CHAR_CHALLENGE_DESC;
inline constexpr TFrameMsg<> UI_MSG_CHAR_CHALLENGE_ACTIVE_CLEAR;
inline constexpr TFrameMsg<const CharQuest*> UI_MSG_CHAR_CHALLENGE_ACTIVE_MARKER;
inline constexpr TFrameMsg<uint32_t> UI_MSG_CHAR_CHALLENGE_REMOVE;
inline constexpr TFrameMsg<const CharQuest*> UI_MSG_CHAR_CHALLENGE_ACTIVE;
inline constexpr TFrameMsg<const CharQuest*> UI_MSG_CHAR_CHALLENGE_MARKER;
inline constexpr TFrameMsg<const CharObjective*> UI_MSG_CHAR_MISSION_OBJECTIVE_ADD;
inline constexpr TFrameMsg<uint32_t> UI_MSG_CHAR_MISSION_OBJECTIVE_DONE;
inline constexpr TFrameMsg<uint32_t> UI_MSG_CHAR_MISSION_OBJECTIVE_TEXT;
