// Sights and sounds in the world, apart from fights.
#pragma once

#include "Vq/Protocol/CharEventMsg.h"

// Shown on the agent's name plate. For the player's own characters, CharMsgProfessions decides.
MSG_TO_CLIENT(GAME, 0xa6, CharMsgShownProfessions) {
    CharMsgAgent agent;
    GameMsgProfession primary, secondary;
};
MSG_TO_CLIENT(GAME, 0x48, CharMsgEmblemShown) {
    CharMsgAgent agent;
    bool isShown;
};
// The agent's looks have changed: its view, and panels that show it, are rebuilt.
MSG_TO_CLIENT(GAME, 0xbe, CharMsgRebuild) { CharMsgAgentOrNone agent; };

MSG_TO_CLIENT(GAME, 0xa1, CharMsgGroundEffect) {
    Coord2f position;
    uint16_t plane;
    AgentId source;
    TMsgBelow<uint16_t, EFFECTS, uint32_t> effect;
    uint8_t seconds;  // 0: as long as the effect's sequence
    uint8_t colorId;
};
MSG_TO_CLIENT(GAME, 0xa8, CharMsgSoundAt) {
    Coord2f position;
    uint16_t plane;
    FileId sound;
};
MSG_TO_CLIENT(GAME, 0xa9, CharMsgVoice) {
    CharMsgAgent agent;
    FileId sound;
};
// The file will be needed soon.
MSG_TO_CLIENT(GAME, 0x6a, CharMsgPrefetch) { FileId file; };

MSG_TO_CLIENT(GAME, 0x45, CharMsgShake) {
    float amplitude;
    GameMsgSeconds seconds;
};
// The next two shakes get weaker with the distance.
MSG_TO_CLIENT(GAME, 0x46, CharMsgShakeAtAgent) {
    float amplitude;
    GameMsgSeconds seconds;
    AgentId agent;
};
MSG_TO_CLIENT(GAME, 0x47, CharMsgShakeAtPoint) {
    float amplitude;
    GameMsgSeconds seconds;
    Coord2f position;
    uint16_t plane;
};
constexpr uint32_t CHAR_SCREEN_EFFECTS = 4;
MSG_TO_CLIENT(GAME, 0x6b, CharMsgScreenEffect) {
    uint8_t fifths;  // the effect's strength; 0 ends it
    TMsgBelow<uint32_t, CHAR_SCREEN_EFFECTS> kind;
};

// Statues of players. CharMsgMannequinPlace comes before CharMsgMannequinSet.
constexpr uint32_t CHAR_MANNEQUINS = 64;
using CharMsgMannequin = TMsgBelow<uint8_t, CHAR_MANNEQUINS, uint32_t>;
MSG_TO_CLIENT(GAME, 0x87, CharMsgMannequinSet) {
    CharMsgMannequin slot;
    CharMsgAppearance appearance;
    TMsgBelow<uint32_t, CHAR_LOOK_PARTS + 1> itemCount;
    std::array<uint32_t, CHAR_LOOK_PARTS> composites;
    std::array<uint16_t, CHAR_LOOK_PARTS> colors;
    std::array<uint8_t, CHAR_LOOK_PARTS> materials;
};
MSG_TO_CLIENT(GAME, 0x88, CharMsgMannequinClear) { CharMsgMannequin slot; };
MSG_TO_CLIENT(GAME, 0x89, CharMsgMannequinPlace) {
    CharMsgMannequin slot;
    Coord3f position;
    Coord2f facing;
};

// What an observer's camera follows. The server also answers the player's choices with these messages.
MSG_TO_CLIENT(GAME, 0xac, CharMsgObserveAgent) {
    CharMsgAgentOrNone agent;
    bool makesTarget;
};
MSG_TO_CLIENT(GAME, 0xad, CharMsgObserveMarker) {
    uint32_t marker;
    bool unused;
};
MSG_TO_SERVER(GAME, 0x20, CharMsgObserveAutomatic) { bool isOn; };
MSG_TO_SERVER(GAME, 0x42, CharMsgObserveChooseAgent) { AgentId agent; };
MSG_TO_SERVER(GAME, 0x43, CharMsgObserveChooseMarker) { uint8_t marker; };
MSG_TO_SERVER(GAME, 0x44, CharMsgObserveChoosePlayer) { uint32_t player; };

// Drawings on the compass, in units of the terrain's samples. Further messages with the same id continue a
// stroke.
constexpr float CHAR_KNOT_SAMPLE = 96;
struct CharKnot {
    int16_t x, y;

    bool operator==(const CharKnot&) const = default;
};
constexpr uint32_t CHAR_MAX_DRAW_MINIMAP_KNOT_COUNT = 16;
MSG_TO_SERVER(GAME, 0x2b, CharMsgCompassDraw) {
    uint32_t stroke;
    TMsgList<CharKnot, CHAR_MAX_DRAW_MINIMAP_KNOT_COUNT> knots;
};
MSG_TO_CLIENT(GAME, 0x91, CharMsgCompassStroke) {
    uint16_t player;
    uint32_t stroke;
    TMsgList<CharKnot, CHAR_MAX_DRAW_MINIMAP_KNOT_COUNT> knots;
};
MSG_TO_CLIENT(GAME, 0x92, CharMsgCompassPing) {
    CharKnot at;
    uint32_t color;  // ARGB
};
