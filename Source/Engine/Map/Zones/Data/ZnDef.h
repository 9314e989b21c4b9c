// What grows in a zone of ground cover. Plain values; any thread.
//
// A definition is a list of layers. A layer's radius decides its level, and the level the size of the cells
// in which it is placed and how far it is seen. A cell has five slots, which the layers fill in their order.
#pragma once

#include "Base/Rtl/Array.h"
#include "Engine/Map/Base/MapParams.h"

constexpr uint32_t ZONE_LEVEL_COUNT = 5;
constexpr uint32_t ZONE_LEVEL_TUFTS = 0;  // these are merged into clusters; all others are models

constexpr float ZnGetCellSize(uint32_t level) { return XY_DIST * float(1 << level); }
// The map in cells of a level. Cells count from the world's origin, and their rows go with y.
RectI ZnGetCells(const RectF& mapRect, uint32_t level);
uint32_t ZnGetLevel(float radius);
// How far from the camera a level is drawn. The detail scale is 1 or more.
uint32_t ZnGetReach(uint32_t level, uint32_t detail);

// How likely a slot is filled.
enum EZnPattern : uint8_t {
    ZN_PATTERN_SCATTERED,     // half the density, everywhere
    ZN_PATTERN_DRIFTS,        // by two octaves of noise, with gaps where it is high
    ZN_PATTERN_PATCHES,       // by one
    ZN_PATTERN_RARE_PATCHES,  // with wider gaps
    ZN_PATTERN_ROWS,          // the full density, and always at the same place of a slot
    ZN_PATTERNS,
};

// Where a model may stand, and how. Without any it stands upright on ground above its zone's altitude.
enum EZnPlaceFlags : uint32_t {
    ZN_PLACE_ANY_HEIGHT = 0x1,
    ZN_PLACE_NO_OBSTACLE = 0x2,  // paths and sight don't hear of it
    ZN_PLACE_ALONG_SLOPE = 0x4,
    ZN_PLACE_ON_CLIFFS = 0x8,  // steeper than 60 degrees, and facing away from them
    ZN_PLACE_ON_FLATS = 0x10,  // flatter than 30 degrees
    ZN_PLACE_LEANING = 0x20,   // a third of the way with the slope
    ZN_PLACE_AFLOAT = 0x40,    // at its zone's altitude, over ground that is lower
    ZN_PLACE_SUNKEN = 0x80,    // on ground that is lower than that
    ZN_PLACE_DEEP = 0x100,     // or much lower
    ZN_PLACE_ON_BARE_TILES = 0x200,
    ZN_PLACE_ONLY_FERTILE = 0x400,
    ZN_PLACE_NEVER_LARGER = 0x800,
};

// Before the end of its level's reach a layer fades over this margin. Other values count as the middle one.
enum EZnFadeClass : uint32_t { ZN_FADE_SHORT, ZN_FADE_MEDIUM, ZN_FADE_LONG };

struct ZnChoice {
    uint32_t model;    // among the chunk's
    float cumulative;  // the chance of this and the choices before it
    uint32_t flags;    // EZnPlaceFlags
};

struct ZnLayer {
    static constexpr float SCALE_MAX = 0.5f;

    float radius;  // that it keeps clear round itself
    float density;
    float scale = 0;  // by how much sizes vary
    EZnPattern pattern = ZN_PATTERN_SCATTERED;
    uint32_t fadeClass = ZN_FADE_MEDIUM;
    TArray<ZnChoice> choices = {};

    // Up to this distance from the camera it is opaque.
    float GetFadeStart(uint32_t detail) const;
};
