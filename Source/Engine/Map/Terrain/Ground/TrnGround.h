// The half of the terrain that knows no graphics: its heights, tiles, baked light and shadows. It never
// changes after loading, so any thread may read it. TrnQuery.h answers questions about it, and Terrain.h
// draws it.
//
// Sample (i, j) lies at (mapRect.x0 + 96 i, mapRect.y1 - 96 j). A height is a z, so smaller is higher. Each
// tile is two triangles, cut from its north-east to its south-west corner.
//
//     TRY(TrnBloat(params.rect, stripped, progress, bloated));
//     const TrnGround ground =
//         TRY(TrnDataImport(params.rect, params.flags, bloated.Bytes(), files, progress));
//     const float z = ground.heights[{i, j}];
#pragma once

#include "Base/File/FilePath.h"
#include "Engine/Map/Base/MsProgress.h"
#include "Engine/Map/Terrain/Ground/TrnCodecShadow.h"
#include "Engine/Map/Terrain/Ground/TrnGrid.h"

constexpr size_t MAP_TILE_MAX_COUNT = 63;

constexpr uint32_t TRN_TILE_BARE = 0x2;           // keeps most ground cover off
constexpr uint32_t TRN_TILE_SURFACE_MASK = 0x3C;  // what steps on it sound like
constexpr uint32_t TRN_TILE_FERTILE = 0x40;       // some ground cover grows only here

struct TrnShading {
    float lightElevation = 0.6981317f;  // radians; the sun stands in the west
    uint16_t tintColor = 0;             // RGB 565; what the shade is tinted with
    float ambient = 0.55f;
    float diffuse = 0.7f;
};

// Ground near the water mirrors the sky.
struct TrnShine {
    float normalScale = 1;
    float shineHeight = 0;  // counted upward
    float shineScale = 0;
    float shineStrength = 0;  // 0 switches it off
};

struct TrnHeightRange {
    float min, max;  // z, so the first is the summit
};

struct TrnGround {
    TrnGround() = default;
    // Level at z = 0, without tiles or shadows. The rectangle is whole chunks.
    TrnGround(const RectF& mapRect, uint32_t flags);

    RectF mapRect{};
    uint32_t flags = 0;  // the map's
    Coord2i dims{};      // in tiles
    Coord2i chunkDims{};
    float chunkRange = 25000;  // how far the terrain is drawn
    TrnShading shading;
    TrnShine shine;

    TTrnGrid<float> heights;
    TTrnGrid<uint8_t> tileIds;  // each is an index of both tables below
    TTrnGrid<uint8_t> intensity;
    // Which quadrant of its texture a tile shows; 0 leaves that to chance.
    TTrnGrid<uint8_t> sampleCodes;
    TArray<uint8_t> tileTypes;  // higher ones lie on top; tiles of one type meet without a transition
    TArray<uint8_t> tileFlags;
    TArray<TrnHeightRange> heightRanges;  // of the chunks, row by row
    TArray<TrnChunkShadow> shadows;       // likewise

    TArray<FilePath> tileTextures;  // by tile id; there may be too few
    FilePath shineTexture;          // may be empty

    size_t GetChunkIndex(Coord2i chunk) const { return chunk.y * chunkDims.x + chunk.x; }
    RectI GetChunkRect() const { return {0, 0, chunkDims.x, chunkDims.y}; }
    Coord3f GetPosition(Coord2i sample) const {
        return {mapRect.x0 + XY_DIST * sample.x, mapRect.y1 - XY_DIST * sample.y, heights[sample]};
    }
    void UpdateHeightRanges();
};

// For a map without a terrain: a plain at z = -100. The rectangle grows to whole chunks.
TrnGround TrnGroundCreate(const RectF& mapRect, uint32_t flags);

// Reads the Bloated chunk; `files` is its dependency list. Logs a failure.
Result<TrnGround> TrnDataImport(const RectF& mapRect, uint32_t flags, std::span<const std::byte> bloated,
                                std::span<const FilePath> files, MsProgress& progress);

// Expands the Stripped chunk, and bakes the light. After a failure `bloated` holds a part of it.
Result<void> TrnBloat(const RectF& mapRect, std::span<const std::byte> stripped, MsProgress& progress,
                      ByteWriter& bloated);

// The flags of the tile at a sample, or at the nearest one.
inline uint32_t TrnMapGetTileFlags(const TrnGround& ground, Coord2i sample) {
    return ground.tileFlags[ground.tileIds.GetClamped(sample)];
}
// dims.x by dims.y heights, row by row: without the border.
TArray<float> TrnMapCopyHeights(const TrnGround& ground);
