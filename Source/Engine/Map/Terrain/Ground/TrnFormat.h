// The records of a map's Terrain chunk, in both its stages, for those who read and write it.
#pragma once

#include "Engine/Map/Base/MsChunk.h"
#include "Engine/Map/Terrain/Ground/TrnGround.h"

constexpr uint32_t TRN_CHUNK_MAGIC = 0x87821134;
constexpr uint32_t TRN_CHUNK_VERSION = 17;

// In the order in which they stand. Intensity is in the Bloated stage alone, and shine may be missing.
enum ETrnTag : uint8_t {
    TRN_TAG_PARAMS = 0,
    TRN_TAG_HEIGHTS = 1,
    TRN_TAG_TILE_IDS = 2,
    TRN_TAG_TILE_TYPES = 4,
    TRN_TAG_TILE_FLAGS = 5,
    TRN_TAG_SAMPLE_CODES = 3,
    TRN_TAG_INTENSITY = 9,
    TRN_TAG_SHADOWS = 7,
    TRN_TAG_SHINE = 3,
    TRN_TAG_END = MS_TAG_END,
};

constexpr int32_t TRN_SAMPLE_CODES_PER_BYTE = 4;  // the first in the lowest two bits
constexpr uint32_t TRN_LIST_WIDTH_BITS = 3;       // of a Stripped list of tiles

struct [[gnu::packed]] TrnStrippedParams {
    static constexpr uint8_t FORMAT = 2;
    static constexpr double RADIANS_PER_ELEVATION = 282.74334716796875 / 45720.0;
    static constexpr double LIGHT_PER_CODE = 2.0 / 255;

    uint8_t rangeChunks : 6;
    uint8_t format : 2;
    uint8_t spacing;
    uint8_t lastChunkY, lastChunkX;
    uint8_t elevation;
    uint16_t tintColor;
    uint8_t ambient, diffuse;
};
static_assert(sizeof(TrnStrippedParams) == 9);

struct [[gnu::packed]] TrnBloatedParams {
    uint32_t dimsX, dimsY;
    float chunkRange;
    float lightElevation;
    uint16_t tintColor;
    float ambient, diffuse;
};
static_assert(sizeof(TrnBloatedParams) == 26);

constexpr size_t TRN_SHINE_BYTES = 1 + sizeof(TrnShine);  // the first is of no use

// Whether a terrain of so many tiles can be loaded, and covers exactly that rectangle.
Result<void> TrnCheckDims(const RectF& mapRect, Coord2u dims);

// The shadows of so many chunks. Both stages hold them in this way.
Result<void> TrnShadowLoad(ByteCursor& cursor, std::span<TrnChunkShadow> shadows);
void TrnShadowSave(ByteWriter& writer, std::span<const TrnChunkShadow> shadows);
