// The emblems that guilds can choose: each combines one of a few charges with one of a few settings. Other
// pictures without words use the charges too.
#pragma once

#include "Sandbox/Content/Paint/Sdf.h"

// The first emblems are the charges alone.
enum EEmblem : uint32_t {
    EMBLEM_SUN,
    EMBLEM_MOON,
    EMBLEM_STAR,
    EMBLEM_TOWER,
    EMBLEM_BELL,
    EMBLEM_KEY,
    EMBLEM_HAMMERS,
    EMBLEM_SWORD,
    EMBLEM_ANCHOR,
    EMBLEM_WAVES,
    EMBLEM_FLAME,
    EMBLEM_CORN,
    EMBLEM_BLOSSOM,
    EMBLEM_WHEEL,
    EMBLEM_CROWN,
    EMBLEM_EYE,
    EMBLEM_FISH,
    EMBLEM_SWALLOW,
    EMBLEM_TREE,
    EMBLEM_BOLT,
    EMBLEM_TILES,
    EMBLEM_PAW,
    EMBLEM_CHARGES
};

// Upright, with y pointing down, and inside a radius of 1.
Sdf EmblemGetShape(uint32_t index);
