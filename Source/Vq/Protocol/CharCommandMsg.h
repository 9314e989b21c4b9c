// Commands for the player's character and companions. Before an action on an agent, the client stops its own
// walk: the server then moves the character, with AgentMsgMoveToAgent.
#pragma once

#include "Vq/Protocol/CharClassMsg.h"
#include "Vq/Protocol/CharHeroMsg.h"
#include "Vq/Protocol/CharMoveMsg.h"
#include "Vq/Protocol/CharSkillMsg.h"

// `isCalled` announces the action to the party.
struct CharMsgAction {
    AgentId target;
    bool isCalled;
};
MSG_TO_SERVER(GAME, 0x26, CharMsgAttack) { CharMsgAction action; };
MSG_TO_SERVER(GAME, 0x39, CharMsgTalk) { CharMsgAction action; };
MSG_TO_SERVER(GAME, 0x3f, CharMsgPickUp) { CharMsgAction action; };
MSG_TO_SERVER(GAME, 0x51, CharMsgUseGadget) { CharMsgAction action; };
MSG_TO_SERVER(GAME, 0x33, CharMsgFollow) { AgentId target; };
MSG_TO_SERVER(GAME, 0x49, CharMsgRequestTrade) { AgentId target; };
MSG_TO_SERVER(GAME, 0x52, CharMsgUseOnGadget) {
    AgentId gadget;
    uint32_t item;  // the tool
};
MSG_TO_SERVER(GAME, 0x28, CharMsgCancelAction){};

// The skill stays pending on the client's bar until the server answers with CharMsgSkillDone or
// CharMsgSkillGivenUp. Each use gets exactly one of them.
struct CharMsgSkillAction {
    CharMsgSkillCopy used;
    AgentId target;
    bool isCalled;
};
MSG_TO_SERVER(GAME, 0x27, CharMsgUseAttackSkill) { CharMsgSkillAction action; };
MSG_TO_SERVER(GAME, 0x46, CharMsgUseSkill) { CharMsgSkillAction action; };
MSG_TO_SERVER(GAME, 0x29, CharMsgDropUpkeep) { uint32_t buffId; };
MSG_TO_SERVER(GAME, 0x41, CharMsgChooseSecondary) {
    AgentId agent;
    GameMsgProfession profession;
};
// The selected target, and the one that the client would select automatically.
MSG_TO_SERVER(GAME, 0xc1, CharMsgTarget) { AgentId target, autoTarget; };
// Only for game masters.
MSG_TO_SERVER(GAME, 0x48, CharMsgTeleport) { CharMsgPoint point; };

// Announcements to the party.
enum ECharCallout : uint8_t {
    CHAR_CALLOUT_DEAD,
    CHAR_CALLOUT_ENERGY,
    CHAR_CALLOUT_EXPERIENCE,
    CHAR_CALLOUT_FOLLOWING,
    CHAR_CALLOUT_MISSION,
    CHAR_CALLOUT_HEALTH,
    CHAR_CALLOUT_COUNTER,
    CHAR_CALLOUT_MORALE,
    CHAR_CALLOUT_CALLED_TARGET,
    CHAR_CALLOUT_SKILL_BAR,
    CHAR_CALLOUT_TARGET,
};
MSG_TO_SERVER(GAME, 0x23, CharMsgCallout) {
    ECharCallout kind;
    AgentId agent;
};
MSG_TO_SERVER(GAME, 0x21, CharMsgCalloutUpkeep) {
    AgentId agent;
    uint32_t buffId;
};
MSG_TO_SERVER(GAME, 0x22, CharMsgCalloutEffect) {
    AgentId agent;
    TGameMsgSkill<uint32_t> skill;
};
MSG_TO_SERVER(GAME, 0x24, CharMsgCalloutSkill) {
    AgentId agent;
    TGameMsgSkill<uint32_t> skill;
};
MSG_TO_SERVER(GAME, 0x25, CharMsgCalloutWeapons) {
    AgentId agent;
    uint32_t weapon, offhand;
};

// Items
MSG_TO_SERVER(GAME, 0x30, CharMsgItemEquip) { uint32_t item; };
MSG_TO_SERVER(GAME, 0x31, CharMsgHeroItemEquip) {
    AgentId agent;
    uint32_t item;
};
struct CharMsgUnequipping {
    TMsgBelow<uint8_t, ITEM_EQUIP_SLOTS, uint32_t> slot;
    uint16_t bag;
    uint8_t place;
};
MSG_TO_SERVER(GAME, 0x4f, CharMsgItemUnequip) { CharMsgUnequipping move; };
MSG_TO_SERVER(GAME, 0x50, CharMsgHeroItemUnequip) {
    AgentId agent;
    CharMsgUnequipping move;
};
MSG_TO_SERVER(GAME, 0x32, CharMsgWeaponSetSwitch) { uint8_t set; };
MSG_TO_SERVER(GAME, 0x2c, CharMsgDropItem) {
    uint32_t item;
    uint8_t quantity;
};
MSG_TO_SERVER(GAME, 0x2f, CharMsgDropGold) { uint32_t gold; };
MSG_TO_SERVER(GAME, 0x2e, CharMsgDropBundle){};

// Heroes and pets
MSG_TO_SERVER(GAME, 0x15, CharMsgHeroChooseAiMode) {
    AgentId agent;
    CharMsgAiMode aiMode;
};
MSG_TO_SERVER(GAME, 0x16, CharMsgHeroLockTarget) { AgentId agent, target; };
MSG_TO_SERVER(GAME, 0x17, CharMsgHeroDropBundle) { AgentId agent; };
MSG_TO_SERVER(GAME, 0x19, CharMsgHeroToggleSkill) {
    AgentId agent;
    TGameMsgHotKey<uint32_t> hotKey;
};
// Infinite coordinates remove the flag.
struct CharMsgFlagPlace {
    MsgFloatOrInfinity x, y;
    uint32_t plane;
};
MSG_TO_SERVER(GAME, 0x1a, CharMsgHeroPlaceFlag) {
    AgentId agent;
    CharMsgFlagPlace place;
};
MSG_TO_SERVER(GAME, 0x1b, CharMsgPartyPlaceFlag) { CharMsgFlagPlace place; };
MSG_TO_SERVER(GAME, 0x1e, CharMsgHeroInvite) { GameMsgHero hero; };
// HEROES dismisses all heroes.
MSG_TO_SERVER(GAME, 0x1f, CharMsgHeroKick) { TMsgBelow<uint16_t, HEROES + 1, uint32_t> hero; };
// Gives a mercenary the character's looks, and the voice `voice` − 1; 0 removes the mercenary.
MSG_TO_SERVER(GAME, 0x56, CharMsgMercenaryChoose) {
    GameMsgHero hero;
    uint32_t voice;
};

// Looks
MSG_TO_SERVER(GAME, 0x55, CharMsgAppearanceChoose) { CharMsgAppearance appearance; };
MSG_TO_SERVER(GAME, 0x57, CharMsgVisibilityChoose) { uint32_t bits, mask; };
MSG_TO_SERVER(GAME, 0x58, CharMsgTitleShow) { TMsgBelow<uint32_t, CHAR_TITLES> title; };
MSG_TO_SERVER(GAME, 0x59, CharMsgTitleHide){};
// Sent while a character is made. Chapter 0 stands for a character for matches. The server answers with
// CharMsgProfessions and the profession's items.
MSG_TO_SERVER(GAME, 0x60, CharMsgCreationProfession) {
    uint8_t chapter;
    GameMsgProfession profession;
};
