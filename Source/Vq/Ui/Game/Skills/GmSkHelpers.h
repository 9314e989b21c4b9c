// What all panels of skills need: a skill's texts, the rank at which it works, whether it is allowed here,
// and its use on the right target. Each `skill` must be below SKILLS. On the interactive thread.
//
//     CtlTextMlSetCodedText(text, GmSkGetDescriptionAtRank(skill, GmSkGetRank(skill, agent)));
#pragma once

#include "Engine/Agent/World/AgentTypes.h"
#include "Engine/Frame/Msg/FrameMsg.h"
#include "Engine/Text/Text.h"
#include "Vq/Const/ConstSkill.h"

constexpr uint8_t GM_SKILL_WEAPONS_FAR = SKILL_WEAPON_BOW | SKILL_WEAPON_STAFF | SKILL_WEAPON_JAVELIN;
constexpr uint8_t GM_SKILL_WEAPONS_CLOSE = SKILL_WEAPON_ANY & ~GM_SKILL_WEAPONS_FAR;

// Descriptions, with markup. Without a rank they cover all from 0 to the highest usual one. Without
// `isConcise` the player's preference decides.
CodedView GmSkBuildDescription(uint32_t skill, uint32_t rankLow, uint32_t rankHigh, bool isConcise);
CodedView GmSkGetDescription(uint32_t skill);
CodedView GmSkGetDescriptionAtRank(uint32_t skill, uint32_t rank);
CodedView GmSkGetDescriptionInForm(uint32_t skill, bool isConcise);
// At the agent's rank; without an agent for all ranks.
CodedView GmSkGetDescriptionFor(uint32_t skill, AgentId agent);
// Whether the broadcast has changed that description. Broadcasts that can: UI_MSG_PREF_CHANGED,
// UI_MSG_ATTRIB_CHANGED and UI_MSG_TITLE_CHANGED.
bool GmSkChangesDescription(const FrameMsg& msg, uint32_t skill, AgentId agent);

// TEXT_ID_EMPTY for a skill without a type line.
TextId GmSkGetTypeTextId(uint32_t skill, bool plainOnly);
inline CodedView GmSkGetTypeText(uint32_t skill) { return TextEncodeId(GmSkGetTypeTextId(skill, true)); }
CodedView GmSkGetAttributeText(uint32_t skill);
// "1¼" for 1.25. Rounds to quarters.
CodedView GmSkFormatQuarters(float seconds);

// How many blows charge the skill with adrenaline.
constexpr uint32_t GmSkGetStrikes(const SkillData& skill) {
    return (skill.adrenaline + SKILL_ADRENALINE_PER_STRIKE - 1) / SKILL_ADRENALINE_PER_STRIKE;
}
uint32_t GmSkGetRank(uint32_t skill, AgentId agent);
// The skill that a bar stores for this one: some skills only stand for another.
uint32_t GmSkGetStored(uint32_t skill);
// The skill's variant for matches, or the skill itself if it has none.
uint32_t GmSkGetVariant(uint32_t skill);
// The skill that lists show in this map: the variant in matches and guild halls.
uint32_t GmSkGetShown(uint32_t skill);
// Whether the match's seed has dealt the skill.
bool GmSkIsInSealedDeck(uint32_t skill);
bool GmSkIsAllowedInMission(uint32_t skill);

// Uses the skill on a target that suits it. Returns whether the server has been asked.
bool GmSkUseByHotkey(AgentId agent, uint32_t hotKey);
