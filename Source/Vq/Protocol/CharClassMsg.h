// Identities and looks of characters. An agent of VQ_AGENTDEF_CHAR has a class id as its `defData`, which
// names a player or a class of non-player characters. A server brings a character into a game in this order:
//
//     CharMsgTeamToken                              once, before the player's own agent
//     CharMsgPlayerSet, or CharMsgClassSet          an agent whose class is unknown gets no view
//     CharMsgStatusInit, level, maxima              see CharEventMsg.h; before or after the agent
//     AgentMsgCreate
//     CharMsgEquipment                              after the agent, and after the items themselves
//     AgentMsgValue with both CHAR_CONTROL_ bits    for the player's own: this opens the game view
//
// The character leaves for good with AgentMsgRemove, and then CharMsgLeave or CharMsgPlayerRemove.
#pragma once

#include "Vq/Char/CharData.h"
#include "Vq/Const/ConstItemDefs.h"
#include "Vq/Protocol/GameFields.h"

constexpr uint32_t CHAR_CLASS_BASE_MASK = 0xF000'0000;
constexpr uint32_t CHAR_CLASS_MONSTER_BASE = 0x2000'0000, CHAR_CLASS_PLAYER_BASE = 0x3000'0000;
constexpr bool CharClassIsPlayer(uint32_t classId) {
    return (classId & CHAR_CLASS_BASE_MASK) == CHAR_CLASS_PLAYER_BASE;
}
constexpr bool CharClassIsMonster(uint32_t classId) {
    return (classId & CHAR_CLASS_BASE_MASK) == CHAR_CLASS_MONSTER_BASE;
}
// The player's id, or the class's number.
constexpr uint32_t CharClassGetIndex(uint32_t classId) { return classId & ~CHAR_CLASS_BASE_MASK; }

// Bits of the AgentMsgValue for a player's character.
enum ECharControl : uint32_t { CHAR_CONTROL_TAKE = 0x1, CHAR_CONTROL_NEW_PLAYER = 0x2 };

enum ECharClassFlags : uint32_t {
    CHAR_CLASS_FLAG_COMPOSITE = 0x4,  // built from the parts of CharMsgClassComposites
    CHAR_CLASS_FLAG_CORPSE = 0x8,     // can be a target when dead
    CHAR_CLASS_FLAG_HENCHMAN = 0x10,
    CHAR_CLASS_FLAG_HERO = 0x20,
    CHAR_CLASS_FLAG_SECOND_MARKER = 0x40,  // decides the size of its marker
    CHAR_CLASS_FLAG_THIRD_MARKER = 0x80,
    CHAR_CLASS_FLAG_MINION = 0x100,
    CHAR_CLASS_FLAG_TOWNSFOLK = 0x200,  // players can talk to it
    CHAR_CLASS_FLAG_IN_ROSTER = 0x400,
    CHAR_CLASS_FLAG_PVP = 0x800,  // a player's character that is made for matches
    CHAR_CLASS_FLAG_NO_TURN = 0x1000,
    CHAR_CLASS_FLAG_HAS_PROFESSION = 0x2000,
    CHAR_CLASS_FLAG_SPIRIT = 0x4000,
    CHAR_CLASS_FLAG_RESTLESS = 0x8000,
    CHAR_CLASS_FLAG_UNTARGETABLE = 0x10000,
};

// A character's relation to the player, from its team and its class.
enum ECharAllegiance : uint32_t {
    CHAR_ALLEGIANCE_PARTY = 1,  // players, henchmen and heroes of the player's team
    CHAR_ALLEGIANCE_NEUTRAL,    // the team CHAR_TEAM_ANIMAL
    CHAR_ALLEGIANCE_FOE,        // of any other team
    CHAR_ALLEGIANCE_ALLY,       // others of the player's team, except minions
    CHAR_ALLEGIANCE_MINION,
    CHAR_ALLEGIANCE_TOWNSFOLK,  // also all whose team is a ConstCharIsNonPlayerTag
    CHAR_ALLEGIANCE_NONE,
};
MSG_TO_CLIENT(GAME, 0xf2, CharMsgTeamToken) { uint32_t teamToken; };

// A model's tint and size: signed shifts of hue, saturation and value in the low bytes, and per cent on top.
constexpr uint32_t CharModelValue(uint8_t scalePercent = 100) { return uint32_t{scalePercent} << 24; }

constexpr uint32_t CHAR_PLAYERS_MAX = 0x1'0000, CHAR_CLASSES_MAX = 0x1'0000;
constexpr uint32_t MONSTER_COMPOSITE_MAX_DWORDS = 8;
using CharMsgPlayer = TMsgBelow<uint32_t, CHAR_PLAYERS_MAX>;
using CharMsgClass = TMsgBelow<uint32_t, CHAR_CLASSES_MAX>;

constexpr bool CharMsgIsAgent(AgentId agent) { return agent && agent <= AGENT_MAX_ID; }
using CharMsgAgent = TMsgChecked<AgentId, CharMsgIsAgent>;
using CharMsgAgentOrNone = TMsgBelow<AgentId, AGENT_MAX_ID + 1>;

inline bool CharMsgIsAppearance(uint32_t word) {
    return CharDataAppearanceGet(CHAR_APPEARANCE_PROFESSION, word) < CHAR_PROFESSIONS;
}
using CharMsgAppearance = TMsgChecked<uint32_t, CharMsgIsAppearance>;

MSG_TO_CLIENT(GAME, 0x56, CharMsgClassSet) {
    CharMsgClass index;
    FileId modelFile, skinFile;
    uint32_t modelValue;
    uint32_t appearance;
    uint32_t flags;
    GameMsgProfession profession;
    uint8_t level;
    TGameMsgCoded<8> name;
};
// Comes after CharMsgClassSet, which empties the list.
MSG_TO_CLIENT(GAME, 0x57, CharMsgClassComposites) {
    CharMsgClass index;
    TMsgList<FileId, MONSTER_COMPOSITE_MAX_DWORDS> composites;
};

// The name of a player who has no character here. Players' names are plain text.
MSG_TO_CLIENT(GAME, 0x58, CharMsgPlayerName) {
    CharMsgPlayer player;
    TMsgText<32> name;
};
MSG_TO_CLIENT(GAME, 0x59, CharMsgPlayerSet) {
    CharMsgPlayer player;
    CharMsgAgentOrNone agent;
    CharMsgAppearance appearance;  // including the first profession
    GameMsgProfession secondary;
    uint32_t flags;
    uint32_t unused;
    TMsgText<32> name;
};
// The client keeps the player's name.
MSG_TO_CLIENT(GAME, 0x5a, CharMsgPlayerRemove) { CharMsgPlayer player; };
// For the rules that a player keeps to.
enum ECharBadges : uint32_t { CHAR_BADGE_FIRST_RULE = 0x1, CHAR_BADGE_SECOND_RULE = 0x2 };
MSG_TO_CLIENT(GAME, 0x3c, CharMsgPlayerBadges) {
    uint16_t player;
    uint32_t setBits, clearBits;
};
// The tier of the title that is shown under the name; 0 for none.
MSG_TO_CLIENT(GAME, 0xf4, CharMsgPlayerTitle) {
    uint16_t player;
    uint32_t tier;
};
// In outposts, who goes with whom: each player points at the leader of their party.
MSG_TO_CLIENT(GAME, 0xb0, CharMsgPlayerPartySize) {
    uint16_t leader;
    uint8_t size;
};
MSG_TO_CLIENT(GAME, 0xb1, CharMsgPlayerLeader) { uint16_t player, leader; };
// The target that a member of the party calls.
MSG_TO_CLIENT(GAME, 0x34, CharMsgPlayerTarget) {
    uint16_t player;
    AgentId target;
};
// Replaces the player's own name.
MSG_TO_CLIENT(GAME, 0xaf, CharMsgOwnName) { TGameMsgCoded<32> name; };

// CharMsgModelValue and CharMsgName replace the class's values for one agent.
MSG_TO_CLIENT(GAME, 0x9a, CharMsgModelValue) {
    CharMsgAgent agent;
    uint32_t modelValue;
};
MSG_TO_CLIENT(GAME, 0x9b, CharMsgName) {
    CharMsgAgent agent;
    TGameMsgCoded<32> name;
};
// The agent looks like this class; 0 restores its own look.
MSG_TO_CLIENT(GAME, 0xae, CharMsgTransform) {
    CharMsgAgent agent;
    CharMsgClass index;
};

// A non-player character in the list of the team's party, whether in sight or not. Comes before its agent.
MSG_TO_CLIENT(GAME, 0xaa, CharMsgAllyAdd) {
    CharMsgAgent agent;
    uint32_t teamToken, classId;
};
// A henchman that can be hired here.
MSG_TO_CLIENT(GAME, 0x71, CharMsgHenchmanOffer) { CharMsgAgent agent; };
// Ends CharMsgAllyAdd and CharMsgHenchmanOffer, and everything that was set for the agent's looks.
MSG_TO_CLIENT(GAME, 0x3e, CharMsgLeave) { CharMsgAgent agent; };

// Equipped items, by id; 0 for none. The messages have their own order of slots, which this table converts.
constexpr EItemEquipSlot CHAR_MSG_EQUIP_SLOTS[ITEM_EQUIP_SLOTS] = {
    ITEM_EQUIP_PRIMARY_HAND, ITEM_EQUIP_SECONDARY_HAND, ITEM_EQUIP_CHEST,
    ITEM_EQUIP_BOOTS,        ITEM_EQUIP_LEGS,           ITEM_EQUIP_GLOVES,
    ITEM_EQUIP_HELM,         ITEM_EQUIP_COSTUME,        ITEM_EQUIP_COSTUME_HAT};
MSG_TO_CLIENT(GAME, 0x6d, CharMsgWeapons) {
    CharMsgAgent agent;
    std::array<uint32_t, 2> items;
};
MSG_TO_CLIENT(GAME, 0x6e, CharMsgEquipment) {
    CharMsgAgent agent;
    std::array<uint32_t, ITEM_EQUIP_SLOTS> items;
};
MSG_TO_CLIENT(GAME, 0x6f, CharMsgEquipSlot) {
    CharMsgAgent agent;
    TMsgBelow<uint32_t, ITEM_EQUIP_SLOTS> slot;
    uint32_t item;
};
