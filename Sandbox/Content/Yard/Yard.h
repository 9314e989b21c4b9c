// A small map for tests, with 2 × 2 chunks and one example of everything that the map module supports: a
// bridge over a brook, a gate in a wall, huts, trees, a tower behind a hill, a banner and a reflecting ball.
#pragma once

#include "Sandbox/Content/Map/MapDesc.h"

enum : FileId {
    MAP_FILE_YARD = 0x310000,
    MAP_FILE_YARD_WITH_MESH,  // only the land, with a navigation mesh instead of paths

    YARD_FILE_HUT = 0x22FF00,
    YARD_FILE_TREE,
    YARD_FILE_TOWER,
    YARD_FILE_WALL,
    YARD_FILE_BRIDGE,
    YARD_FILE_GATE,
    YARD_FILE_BANNER,
    YARD_FILE_BALL,
    YARD_FILE_TEXTURES = 0x22FF40,  // one texture for each of the above
};

enum EYardPropId : uint16_t { YARD_ID_BRIDGE = 1, YARD_ID_GATE, YARD_ID_BANNER, YARD_ID_TREE, YARD_ID_TOWER };
enum EYardPlane : uint32_t { YARD_PLANE_BRIDGE = 1, YARD_PLANE_GATE };
enum EYardGateSequence : uint32_t { YARD_GATE_SHUT = 1, YARD_GATE_OPEN };

// Players cross the bridge and the gate along y.
constexpr float YARD_BRIDGE_LENGTH = 1300, YARD_BRIDGE_WIDTH = 200, YARD_BRIDGE_RISE = 170;
constexpr float YARD_LEVEL = 40;  // the height of the square, the gate and the bridge's ends
constexpr Coord2f YARD_SQUARE = {0, -400}, YARD_BRIDGE = {0, 800}, YARD_GATE = {0, -1200};
constexpr Coord2f YARD_TREE = {-520, -100}, YARD_TOWER = {1900, -500};

MapDesc YardDescribe();
void YardListProps(CCatalog& catalog);
