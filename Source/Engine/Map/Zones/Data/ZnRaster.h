// A coarse picture of a zone, two bits for each square of 2 x 2 tiles. It spares most cells the questions to
// the zone's BSP tree. A plain value; any thread.
#pragma once

#include "Base/Rtl/Result.h"
#include "Engine/Map/Zones/Data/ZnBsp.h"

enum EZnCoverage : uint8_t { ZN_OUTSIDE = 0, ZN_BOUNDARY = 1, ZN_INSIDE = 3 };

// As a chunk holds it. The rasters of all zones share one block of bytes.
struct ZnRaster {
    uint32_t offset = 0;
    RectI rect{};  // in its squares, from the world's origin; a row is whole bytes

    // Appends the raster to the block. `bounds` is the part of the zone's box that lies on the map.
    static Result<ZnRaster> Build(const CZnBsp& polygon, const RectF& bounds, ByteArray& block);

    bool LiesIn(std::span<const std::byte> block) const;
    // How the zone covers a cell of a level. The raster must lie in the block.
    EZnCoverage GetCoverage(std::span<const std::byte> block, uint32_t level, Coord2i cell) const;
};
static_assert(sizeof(ZnRaster) == 20);
