// What every panel of skills needs: a skill's words, the rank at which it works, whether it is allowed here,
// and using it on the right target. Skills are below SKILLS. On the interactive thread.
//
//     CtlTextMlSetCodedText(text, GmSkGetDescriptionAtRank(skill, GmSkGetRank(skill, agent)));
#pragma once

#include "Engine/Agent/World/AgentTypes.h"
#include "Engine/Frame/Msg/FrameMsg.h"
#include "Engine/Text/Text.h"
#include "Vq/Const/ConstSkill.h"

constexpr uint8_t GM_SKILL_WEAPONS_FAR = SKILL_WEAPON_BOW | SKILL_WEAPON_STAFF | SKILL_WEAPON_JAVELIN;
constexpr uint8_t GM_SKILL_WEAPONS_CLOSE = SKILL_WEAPON_ANY & ~GM_SKILL_WEAPONS_FAR;

// Descriptions have markup. Those without a rank go from 0 to the highest that is usual, and those without a
// form are as concise as the player wants them.
CodedView GmSkBuildDescription(uint32_t skill, uint32_t rankLow, uint32_t rankHigh, bool isConcise);
CodedView GmSkGetDescription(uint32_t skill);
CodedView GmSkGetDescriptionAtRank(uint32_t skill, uint32_t rank);
CodedView GmSkGetDescriptionInForm(uint32_t skill, bool isConcise);
// At the agent's rank; without one, over all ranks.
CodedView GmSkGetDescriptionFor(uint32_t skill, AgentId agent);
// Whether that is another after the broadcast: UI_MSG_PREF_CHANGED, UI_MSG_ATTRIB_CHANGED or
// UI_MSG_TITLE_CHANGED.
bool GmSkChangesDescription(const FrameMsg& msg, uint32_t skill, AgentId agent);

// TEXT_ID_EMPTY for a skill without a type line.
TextId GmSkGetTypeTextId(uint32_t skill, bool plainOnly);
inline CodedView GmSkGetTypeText(uint32_t skill) { return TextEncodeId(GmSkGetTypeTextId(skill, true)); }
CodedView GmSkGetAttributeText(uint32_t skill);
// "1¼"
CodedView GmSkFormatQuarters(float seconds);

// How many blows charge it.
constexpr uint32_t GmSkGetStrikes(const SkillData& skill) {
    return (skill.adrenaline + SKILL_ADRENALINE_PER_STRIKE - 1) / SKILL_ADRENALINE_PER_STRIKE;
}
uint32_t GmSkGetRank(uint32_t skill, AgentId agent);
// The skill that a bar holds when this one is put there: some only stand for another.
uint32_t GmSkGetStored(uint32_t skill);
// As it is in matches, if that differs.
uint32_t GmSkGetVariant(uint32_t skill);
// The one that lists show for it: in matches and guild halls, the variant.
uint32_t GmSkGetShown(uint32_t skill);
// Whether the seed of the match has dealt it.
bool GmSkIsInSealedDeck(uint32_t skill);
bool GmSkIsAllowedInMission(uint32_t skill);

// For the controlled character. Returns whether the server has been asked.
bool GmSkUseByHotkey(AgentId agent, uint32_t hotKey);
