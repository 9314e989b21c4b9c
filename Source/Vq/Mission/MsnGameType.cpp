#include "Vq/Mission/MsnGameType.h"

namespace {

constexpr uint8_t NONE = GAME_TYPES;

struct GameTypes {
    uint8_t outpost, gameMap;
};
// Indexed by mission type.
constexpr GameTypes TYPES[MISSION_TYPES] = {
    {5, 6},    {5, 6},       {NONE, 1}, {NONE, 10}, {2, NONE},  {3, 4},       {5, 6},    {5, 6},
    {3, 4},    {3, 4},       {3, NONE}, {3, 4},     {7, 8},     {0, NONE},    {NONE, 1}, {5, NONE},
    {NONE, 6}, {NONE, NONE}, {NONE, 1}, {15, NONE}, {NONE, 16}, {NONE, NONE},
};

}  // namespace

uint32_t MsnGetGameType(uint32_t mission, bool isGameMap) {
    const GameTypes types = TYPES[ConstMissionGetClientData(mission).type];
    return isGameMap ? types.gameMap : types.outpost;
}

bool MsnHasOnlyGameMap(uint32_t mission) {
    const EMissionType type = ConstMissionGetClientData(mission).type;
    return type == MISSION_TYPE_COUNTRY || type == MISSION_TYPE_FRONTIER || type == MISSION_TYPE_DUNGEON;
}
