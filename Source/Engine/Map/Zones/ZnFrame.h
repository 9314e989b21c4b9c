// What the two halves of the ground cover, its clusters and its props, are told in each frame.
#pragma once

#include "Engine/Map/Base/CellWindow.h"
#include "Engine/Map/Terrain/Terrain.h"
#include "Engine/Map/Zones/Data/ZnPopulator.h"

struct ZnFrame {
    const CTerrain& terrain;
    CZnPopulator& populator;
    Coord3f camera, focus;
    Coord2i cameraCell;  // of the finest level
    bool isJump;         // all that comes into the windows is made at once

    Coord2f GetCameraXy() const { return {camera.x, camera.y}; }
};

// So many cells to each side of a corner, as far as the map goes.
inline RectI ZnGetWindow(Coord2i center, int32_t radius, const RectI& map) {
    return MathRectIntersect(map,
                             {center.x - radius, center.y - radius, center.x + radius, center.y + radius});
}

// The views that see a cell of a level from 1 up, as 1 << view. The bitmaps count from the north.
inline uint32_t ZnGetViews(const CMapVisBits& visible, uint32_t level, const RectI& map, Coord2i cell) {
    return visible.GetMask(level - 1, {cell.x - map.x0, map.y1 - 1 - cell.y});
}

inline uint8_t ZnToAlpha(float opacity) {
    return uint8_t(MathRoundToUnsigned(std::clamp(opacity, 0.0f, 1.0f) * 255));
}
