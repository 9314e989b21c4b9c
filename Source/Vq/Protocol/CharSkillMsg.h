// Skill bars, and the skills that the player owns. A skill can be owned more than once, so a slot is
// identified by its skill and the number of the copy.
#pragma once

#include "Vq/Protocol/GameFields.h"

constexpr uint32_t CHAR_SKILL_COPIES_MAX = 255;
using CharMsgCopy = TMsgBelow<uint32_t, CHAR_SKILL_COPIES_MAX>;
using CharMsgCopies = TMsgBelow<uint32_t, CHAR_SKILL_COPIES_MAX + 1>;

struct CharMsgSlot {
    AgentId agent;
    TGameMsgSkill<> skill;
    CharMsgCopy copy;
};

// `isFresh` creates a bar if there is none. Otherwise, skills that stay on the bar keep their adrenaline and
// recharge.
MSG_TO_CLIENT(GAME, 0xda, CharMsgSkillBar) {
    AgentId agent;
    TMsgList<TGameMsgSkill<uint32_t>, CHAR_SKILL_HOTKEYS> skills;
    TMsgList<CharMsgCopy, CHAR_SKILL_HOTKEYS> copies;
    bool isFresh;
};
MSG_TO_CLIENT(GAME, 0xd9, CharMsgSkillSlot) {
    AgentId agent;
    TGameMsgHotKey<> hotKey;
    TGameMsgSkill<> skill;
    CharMsgCopy copy;
};
MSG_TO_CLIENT(GAME, 0x64, CharMsgSkillSlotDisable) {
    AgentId agent;
    TGameMsgHotKey<> hotKey;
    bool isDisabled;
};
MSG_TO_CLIENT(GAME, 0x65, CharMsgSkillSlotsDisable) {
    AgentId agent;
    uint8_t disabledMask;
};
MSG_TO_CLIENT(GAME, 0x68, CharMsgSkillActive) { CharMsgSlot slot; };
MSG_TO_CLIENT(GAME, 0x69, CharMsgSkillInactive) { AgentId agent; };

MSG_TO_CLIENT(GAME, 0xcf, CharMsgAdrenalineGain) {
    AgentId agent;
    uint32_t amount;
};
MSG_TO_CLIENT(GAME, 0xd0, CharMsgAdrenalineClear) { AgentId agent; };
MSG_TO_CLIENT(GAME, 0xd1, CharMsgAdrenalineSet) {
    CharMsgSlot slot;
    uint32_t amount;
};
MSG_TO_CLIENT(GAME, 0xd2, CharMsgAdrenalineSpend) { CharMsgSlot slot; };

// A use is pending from the player's command until it is done or given up.
MSG_TO_CLIENT(GAME, 0xe2, CharMsgSkillGivenUp) { CharMsgSlot slot; };
MSG_TO_CLIENT(GAME, 0xe3, CharMsgSkillDone) { CharMsgSlot slot; };
MSG_TO_CLIENT(GAME, 0xe4, CharMsgSkillPending) { CharMsgSlot slot; };

MSG_TO_CLIENT(GAME, 0xe5, CharMsgRecharge) {
    CharMsgSlot slot;
    TMsgBelow<uint32_t, 1'000'000> seconds;
};
MSG_TO_CLIENT(GAME, 0xe6, CharMsgRecharged) { CharMsgSlot slot; };
MSG_TO_CLIENT(GAME, 0xe7, CharMsgRechargeNever) { CharMsgSlot slot; };
MSG_TO_CLIENT(GAME, 0xe8, CharMsgRechargeRest) {
    CharMsgSlot slot;
    uint32_t totalSeconds;
    GameMsgSeconds secondsLeft;
};

// A bit for each skill. CharMsgSkillsLearnable has the skills that trainers may offer.
MSG_TO_CLIENT(GAME, 0xd3, CharMsgSkillsLearnable) { TMsgList<uint32_t, 128> words; };
MSG_TO_CLIENT(GAME, 0xdb, CharMsgSkillsOwned) { TMsgList<uint32_t, 128> words; };
MSG_TO_CLIENT(GAME, 0xdc, CharMsgSkillGain) {
    TGameMsgSkill<> skill;
    CharMsgCopies copies;

    bool IsValid() const { return skill && copies; }
};
// Sets the number without notifying the player.
MSG_TO_CLIENT(GAME, 0xdd, CharMsgSkillCopies) {
    TGameMsgSkill<> skill;
    CharMsgCopies copies;
};
MSG_TO_CLIENT(GAME, 0xde, CharMsgSkillLose) { TGameMsgSkill<> skill; };
// Turns a copy of one skill into another skill, also on the bar.
MSG_TO_CLIENT(GAME, 0xd6, CharMsgSkillReplace) {
    TGameMsgSkill<> skill, sourceSkill;
    CharMsgCopy sourceCopy;

    bool IsValid() const { return skill && skill != sourceSkill; }
};

struct CharMsgSkillCopy {
    TGameMsgSkill<uint32_t> skill;
    CharMsgCopy copy;
};
MSG_TO_SERVER(GAME, 0x1c, CharMsgHeroSkillUse) {
    AgentId agent;
    CharMsgSkillCopy used;
    AgentId target;
};
MSG_TO_SERVER(GAME, 0x1d, CharMsgHeroSkillRelease) {
    AgentId agent;
    CharMsgSkillCopy released;
};
MSG_TO_SERVER(GAME, 0x5c, CharMsgSkillPlace) {
    AgentId agent;
    TGameMsgHotKey<uint32_t> hotKey;
    CharMsgSkillCopy placed;
};
MSG_TO_SERVER(GAME, 0x5d, CharMsgSkillBarLoad) {
    AgentId agent;
    TMsgList<TGameMsgSkill<uint32_t>, CHAR_SKILL_HOTKEYS> skills;
};
MSG_TO_SERVER(GAME, 0x5e, CharMsgSkillSwap) {
    AgentId agent;
    CharMsgSkillCopy first, second;
};
// Moves a skill to an empty slot.
MSG_TO_SERVER(GAME, 0x5f, CharMsgSkillMove) {
    AgentId agent;
    CharMsgSkillCopy moved;
    TGameMsgHotKey<uint32_t> hotKey;
};
