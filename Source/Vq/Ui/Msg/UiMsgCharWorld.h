// Broadcasts of the character client about players, other characters and the scene. Records and texts are
// borrowed. Colours are ARGB.
#pragma once

#include "Vq/Ui/Msg/UiMsgChar.h"

struct CharAcctData;

// The player's character is ready, or the mission starts again: the game view can be made.
inline constexpr TFrameMsg<> UI_MSG_AGENT_INIT_REPORTING;
inline constexpr TFrameMsg<uint32_t> UI_MSG_LOCAL_PLAYER_CHANGED;
// The client has stopped walking for the player.
inline constexpr TFrameMsg<> UI_MSG_WALK_STOPPED;

// Characters
inline constexpr TFrameMsg<TUiOfAgent<CodedView>> UI_MSG_CHAR_NAME;
inline constexpr TFrameMsg<UiAgentValue> UI_MSG_SKILL_USED;
inline constexpr TFrameMsg<UiAgentValue> UI_MSG_CHAR_BUNDLE_TAKEN;
inline constexpr TFrameMsg<AgentId> UI_MSG_CHAR_BUNDLE_DROPPED;
inline constexpr TFrameMsg<AgentId> UI_MSG_CHAR_HENCHMAN_AVAILABLE;
inline constexpr TFrameMsg<AgentId> UI_MSG_CHAR_HENCHMAN_UNAVAILABLE;
inline constexpr TFrameMsg<UiAgentValue> UI_MSG_COUNTER_CHANGED;

// Players
struct UiPlayerTitle {
    uint32_t player, tier;
};
struct UiPlayerBadges {
    uint32_t player, clearedBits, bits;
};
// The player has another leader, or his party another size.
inline constexpr TFrameMsg<uint32_t> UI_MSG_PLAYER_PARTY_CHANGED;
inline constexpr TFrameMsg<UiPlayerTitle> UI_MSG_CHAR_DISPLAYED_TITLE;
inline constexpr TFrameMsg<UiPlayerBadges> UI_MSG_CHAR_BADGES;

// The account and the present game
struct CharFoeCount {
    uint32_t left = 0, slain = 0;
};
inline constexpr TFrameMsg<const CharAcctData*> UI_MSG_CHAR_ACCT_DATA;
inline constexpr TFrameMsg<const CharAcctData*> UI_MSG_CHAR_ACCT_NAME;
inline constexpr TFrameMsg<const CharAcctData*> UI_MSG_CHAR_ACCT_VALUES;
inline constexpr TFrameMsg<bool> UI_MSG_CHAR_PARTY_MODE_CHOICE;
inline constexpr TFrameMsg<uint32_t> UI_MSG_SEALED_DECK;  // the deck's seed
inline constexpr TFrameMsg<CharFoeCount> UI_MSG_CHAR_COUNTERS_CHANGED;

// The scene
struct UiScreenEffect {
    uint32_t kind;
    float strength;  // 0 ends the effect
};
struct UiShakeAtPoint {
    float amplitude, seconds;
    Coord2f position;
};
struct UiCompassStroke {
    uint32_t player, stroke;
    std::span<const Coord2i> knots;  // in the terrain's samples
};
struct UiCompassPing {
    Coord2i at;
    uint32_t color;
};
inline constexpr TFrameMsg<UiScreenEffect> UI_MSG_SCREEN_EFFECT;
inline constexpr TFrameMsg<UiShakeAtPoint> UI_MSG_CAMERA_SHAKE_AT_POINT;
inline constexpr TFrameMsg<UiCompassStroke> UI_MSG_COMPASS_STROKE;
inline constexpr TFrameMsg<UiCompassPing> UI_MSG_COMPASS_PING;
// The teams' tokens. The team with the most action where the observer looks comes first.
inline constexpr TFrameMsg<std::span<const uint32_t>> UI_MSG_OBSERVER_TEAMS;
