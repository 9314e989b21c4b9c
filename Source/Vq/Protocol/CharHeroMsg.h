// The player's companions: heroes that can be taken along, active heroes, and pets.
#pragma once

#include "Vq/Protocol/GameFields.h"

enum ECharAiMode : uint32_t { CHAR_AI_FIGHT, CHAR_AI_GUARD, CHAR_AI_AVOID, CHAR_AI_MODES };
using CharMsgAiMode = TMsgBelow<uint32_t, CHAR_AI_MODES>;

struct CharMsgHeroData {
    GameMsgHero hero;
    uint8_t level;
    GameMsgProfession primary, secondary;
    std::array<uint32_t, 2> composites;  // for a hero that doesn't look like a player
    bool isFemale, isDisabled;
};
// A mercenary's looks: for each of five parts a composite id with its dye's material, and the dye.
struct CharHeroLook {
    uint32_t appearance;
    std::array<uint32_t, 5> models, colors;
};

MSG_TO_CLIENT(GAME, 0x72, CharMsgHeroActivate) {
    GameMsgHero hero;
    AgentId agent;
    uint32_t inventory;
    CharMsgAiMode aiMode;
};
MSG_TO_CLIENT(GAME, 0x73, CharMsgHeroAdd) { CharMsgHeroData data; };
MSG_TO_CLIENT(GAME, 0x74, CharMsgMercenaryAdd) {
    CharMsgHeroData data;
    CharHeroLook look;
    TMsgText<32> name;
};
MSG_TO_CLIENT(GAME, 0x75, CharMsgHeroDeactivate) { AgentId agent; };
MSG_TO_CLIENT(GAME, 0x76, CharMsgHeroDisable) { GameMsgHero hero; };
MSG_TO_CLIENT(GAME, 0x77, CharMsgHeroEnable) { GameMsgHero hero; };
// Replaces the second of the hero's composites.
MSG_TO_CLIENT(GAME, 0x79, CharMsgHeroComposite) {
    GameMsgHero hero;
    uint32_t composite;
};
MSG_TO_CLIENT(GAME, 0x66, CharMsgHeroFlag) {
    AgentId agent;
    GameMsgPlace place;
};
MSG_TO_CLIENT(GAME, 0x67, CharMsgPartyFlag) { GameMsgPlace place; };

// For heroes and pets.
MSG_TO_CLIENT(GAME, 0x62, CharMsgAiModeSet) {
    AgentId agent;
    CharMsgAiMode aiMode;
};
MSG_TO_CLIENT(GAME, 0x63, CharMsgAiTarget) { AgentId agent, target; };

MSG_TO_CLIENT(GAME, 0xb2, CharMsgPetAdd) {
    AgentId pet, owner;
    TGameMsgCoded<32> name;
    std::array<uint32_t, 2> composites;
    CharMsgAiMode aiMode;
};
MSG_TO_CLIENT(GAME, 0xb3, CharMsgPetRemove) { AgentId pet; };
MSG_TO_CLIENT(GAME, 0xb4, CharMsgPetRename) {
    AgentId pet;
    TGameMsgCoded<32> name;
};

// 100 is neutral.
MSG_TO_CLIENT(GAME, 0x9c, CharMsgMorale) {
    AgentId agent;
    uint32_t morale;
};
// Makes the client forget everything about the agent except its looks.
MSG_TO_CLIENT(GAME, 0xf8, CharMsgForget) { AgentId agent; };
