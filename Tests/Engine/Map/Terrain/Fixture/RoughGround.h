// A terrain for tests, with everything that is hard: plains beside cliffs, all tiles meeting all others, and
// shadows of every size.
#pragma once

#include "Engine/Map/Terrain/Ground/TrnGround.h"

// Around the origin, with four of the sandbox's tiles. Its heights have been through the codec.
TrnGround MakeRoughGround(Coord2i chunks, uint32_t flags = 0);

Result<ByteArray> BloatGround(const RectF& mapRect, std::span<const std::byte> stripped);
