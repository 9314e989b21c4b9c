// Broadcasts of the character client about players, other characters and the scene. Records and texts are
// borrowed. Colours are ARGB.
#pragma once

#include "Vq/Ui/Msg/UiMsgChar.h"

struct CharAcctData;

// The player's character is ready, or the mission starts again: the game view can be made.
inline constexpr TFrameMsg<> UI_MSG_AGENT_INIT_REPORTING{UI_MSG_FIRST + 0x13};
inline constexpr TFrameMsg<uint32_t> UI_MSG_LOCAL_PLAYER_CHANGED{UI_MSG_FIRST + 0x21};
// The client has stopped walking for the player.
inline constexpr TFrameMsg<> UI_MSG_WALK_STOPPED{UI_MSG_FIRST + 0x4F};

// Characters
inline constexpr TFrameMsg<TUiOfAgent<CodedView>> UI_MSG_CHAR_NAME{UI_MSG_FIRST + 0x1E};
inline constexpr TFrameMsg<UiAgentValue> UI_MSG_SKILL_USED{UI_MSG_FIRST + 0x25};
inline constexpr TFrameMsg<UiAgentValue> UI_MSG_CHAR_BUNDLE_TAKEN{UI_MSG_FIRST + 0x31};
inline constexpr TFrameMsg<AgentId> UI_MSG_CHAR_BUNDLE_DROPPED{UI_MSG_FIRST + 0x32};
inline constexpr TFrameMsg<AgentId> UI_MSG_CHAR_HENCHMAN_AVAILABLE{UI_MSG_FIRST + 0x36};
inline constexpr TFrameMsg<AgentId> UI_MSG_CHAR_HENCHMAN_UNAVAILABLE{UI_MSG_FIRST + 0x37};
inline constexpr TFrameMsg<UiAgentValue> UI_MSG_COUNTER_CHANGED{UI_MSG_FIRST + 0x46};

// Players
struct UiPlayerTitle {
    uint32_t player, tier;
};
struct UiPlayerBadges {
    uint32_t player, clearedBits, bits;
};
// The player has another leader, or his party another size.
inline constexpr TFrameMsg<uint32_t> UI_MSG_PLAYER_PARTY_CHANGED{UI_MSG_FIRST + 0x48};
inline constexpr TFrameMsg<UiPlayerTitle> UI_MSG_CHAR_DISPLAYED_TITLE{UI_MSG_FIRST + 0x64};
inline constexpr TFrameMsg<UiPlayerBadges> UI_MSG_CHAR_BADGES{UI_MSG_FIRST + 0x67};

// The account and the present game
struct CharFoeCount {
    uint32_t left = 0, slain = 0;
};
inline constexpr TFrameMsg<const CharAcctData*> UI_MSG_CHAR_ACCT_DATA{UI_MSG_FIRST + 0x2A};
inline constexpr TFrameMsg<const CharAcctData*> UI_MSG_CHAR_ACCT_NAME{UI_MSG_FIRST + 0x2B};
inline constexpr TFrameMsg<const CharAcctData*> UI_MSG_CHAR_ACCT_VALUES{UI_MSG_FIRST + 0x2C};
inline constexpr TFrameMsg<bool> UI_MSG_CHAR_PARTY_MODE_CHOICE{UI_MSG_FIRST + 0x35};
inline constexpr TFrameMsg<uint32_t> UI_MSG_SEALED_DECK{UI_MSG_FIRST + 0x61};  // the deck's seed
inline constexpr TFrameMsg<CharFoeCount> UI_MSG_CHAR_COUNTERS_CHANGED{UI_MSG_FIRST + 0x6D};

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
inline constexpr TFrameMsg<UiScreenEffect> UI_MSG_SCREEN_EFFECT{UI_MSG_FIRST + 0x34};
inline constexpr TFrameMsg<UiShakeAtPoint> UI_MSG_CAMERA_SHAKE_AT_POINT{UI_MSG_FIRST + 0x74};
inline constexpr TFrameMsg<UiCompassStroke> UI_MSG_COMPASS_STROKE{UI_MSG_FIRST + 0x9E};
inline constexpr TFrameMsg<UiCompassPing> UI_MSG_COMPASS_PING{UI_MSG_FIRST + 0x9F};
// The teams' tokens. The team with the most action where the observer looks comes first.
inline constexpr TFrameMsg<std::span<const uint32_t>> UI_MSG_OBSERVER_TEAMS{UI_MSG_FIRST + 0x10E};
