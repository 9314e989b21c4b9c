// The lines along which waves break, the chunk that holds them, and the strips that show them. No graphics;
// any thread.
#pragma once

#include "Base/Rtl/Result.h"
#include "Engine/Gr/Effects/EffectVertex.h"

constexpr uint32_t SHORE_MAGIC = 0x53484F52;
constexpr uint32_t SHORE_VERSION = 3;
constexpr uint32_t SHORE_FLAG_LOOP = 0x1;

// In the chunk, the counted points and the texture's number follow.
struct ShoreChainHeader {
    uint32_t flags;
    float z;
    float opacity;    // 0 to 1
    float frequency;  // waves a second; at 0 they stand still
};

// The water lies on its left.
struct ShoreChain : ShoreChainHeader {
    TArray<Coord2f> points;  // at least two
    uint32_t texture;        // among the chunk's files

    bool IsLoop() const { return flags & SHORE_FLAG_LOOP; }
};

Result<TArray<ShoreChain>> ShrReadChains(std::span<const std::byte> data, size_t fileCount);

// Pairs of vertices: one out on the water, where it has faded, and one on the line.
struct ShoreStrip {
    TArray<EffectVertex> vertices;
    TArray<uint16_t> indices;
};

// Takes the segments that begin in the rectangle. The texture's size decides the strip's.
ShoreStrip ShrBuildStrip(const ShoreChain& chain, const RectF& rect, Coord2u textureDims);

// A wave runs in during the first half of its cycle, and fades as it draws back.
struct ShoreWave {
    float offset;  // of the texture, across the strip
    uint8_t alpha;
};
ShoreWave ShrGetWave(float phase);
