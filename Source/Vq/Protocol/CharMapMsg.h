// The player's progress on maps: markers, explored ground and completed missions.
#pragma once

#include "Vq/Protocol/GameFields.h"

// The explored ground has a bit for each cell of the world map. CharMsgExploredBegin announces its size, and
// then pieces bring it in bands of 16 rows. A band consists of a 16-bit count of bytes, and runs of
// unexplored and explored cells in turn. A run's length is the sum of its bytes, of which all but the last
// are 255; all runs but the band's first are one cell longer.
constexpr uint32_t CHAR_EXPLORED_CELL_TILES = 32;  // a cell's side
constexpr uint32_t CHAR_EXPLORED_SIDE_MAX = 1024, CHAR_EXPLORED_BAND_ROWS = 16;
MSG_TO_CLIENT(GAME, 0x8b, CharMsgExploredBegin) {
    TMsgBelow<uint32_t, CHAR_EXPLORED_SIDE_MAX + 1> width, height;
    TMsgBelow<uint32_t, 2 * CHAR_EXPLORED_SIDE_MAX * CHAR_EXPLORED_SIDE_MAX> byteCount;

    bool IsValid() const { return width % 32 == 0; }
};
MSG_TO_CLIENT(GAME, 0x8a, CharMsgExploredPiece) { TMsgList<uint32_t, 64> words; };
// Explores the cell and its eight neighbours.
MSG_TO_CLIENT(GAME, 0x8c, CharMsgExplore) { Coord2u cell; };

enum ECharMarkerFlags : uint32_t { CHAR_MARKER_ON_UNEXPLORED = 0x1, CHAR_MARKER_ON_COMPASS = 0x2 };
MSG_TO_CLIENT(GAME, 0x8d, CharMsgMarkerSet) {
    uint32_t marker;
    AgentMsgPoint point;
    uint8_t colorId;  // 0 keeps the icon's colours
    uint32_t flags;
    FileId icon;
    TGameMsgCoded<8> name;

    bool IsValid() const { return marker; }
};
MSG_TO_CLIENT(GAME, 0x8e, CharMsgMarkerRemove) { uint32_t marker; };
MSG_TO_CLIENT(GAME, 0x8f, CharMsgMarkerColor) {
    uint32_t marker;
    uint8_t colorId;
};
MSG_TO_CLIENT(GAME, 0x90, CharMsgMarkerIcon) {
    uint32_t marker;
    FileId icon;
};

// Sets with a bit for each mission. Each mission has two goals, and can be played in two modes.
enum ECharMissionSet : uint32_t {
    CHAR_MISSIONS_FIRST_GOAL,
    CHAR_MISSIONS_SECOND_GOAL,
    CHAR_MISSIONS_HARD_FIRST_GOAL,
    CHAR_MISSIONS_HARD_SECOND_GOAL,
    CHAR_MISSIONS_UNLOCKED,
    CHAR_MISSION_SETS,
};
MSG_TO_CLIENT(GAME, 0x94, CharMsgMissionSets) { std::array<TMsgList<uint32_t, 32>, CHAR_MISSION_SETS> sets; };
MSG_TO_CLIENT(GAME, 0x95, CharMsgMissionGoals) {
    static constexpr uint32_t FIRST_GOAL = 0x1, SECOND_GOAL = 0x2, IN_HARD_MODE = 0x4;

    GameMsgMission mission;
    uint32_t flags;
};
MSG_TO_CLIENT(GAME, 0x99, CharMsgMissionUnlock) {
    GameMsgMission mission;
    bool isAnnounced;
};

// Clearing a map of all foes: the numbers so far, a bit for each cleared mission, and a newly cleared mission
// with its reward.
MSG_TO_CLIENT(GAME, 0xfc, CharMsgFoeCount) { uint32_t left, slain; };
MSG_TO_CLIENT(GAME, 0xfa, CharMsgMissionsCleared) { TMsgList<uint32_t, 32> words; };
MSG_TO_CLIENT(GAME, 0xfb, CharMsgMissionCleared) {
    GameMsgMission mission;
    uint32_t experience, skillPoints;
};
