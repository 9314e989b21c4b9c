// A chunk's baked shadows: a bitmap with 8 x 8 bits for each tile and a border of one tile, kept as the
// lengths of its runs until a light map is made from it. Any thread.
#pragma once

#include <array>

#include "Base/Rtl/Array.h"
#include "Engine/Map/Base/MapParams.h"

constexpr int32_t TRN_SHADOW_BITS_PER_TILE = 8;
constexpr int32_t TRN_SHADOW_ROW_BYTES = CHUNK_SIZE + 2;
constexpr int32_t TRN_SHADOW_SIDE = TRN_SHADOW_ROW_BYTES * TRN_SHADOW_BITS_PER_TILE;

// A set bit is shadow, and the highest bit of a byte is its westmost.
using TrnShadowBits = std::array<std::array<uint8_t, TRN_SHADOW_ROW_BYTES>, TRN_SHADOW_SIDE>;

struct TrnChunkShadow {
    ByteArray stream;
    std::array<std::array<uint8_t, CHUNK_SIZE / 8>, CHUNK_SIZE> mask{};  // the tiles that are wholly dark

    bool IsDark(Coord2i tile) const { return mask[tile.y][tile.x / 8] << tile.x % 8 & 0x80; }
    bool operator==(const TrnChunkShadow&) const = default;
};

// False when a row doesn't add up.
bool TrnCodecShadowDecompress(std::span<const std::byte> stream, TrnShadowBits& bits);
ByteArray TrnCodecShadowCompress(const TrnShadowBits& bits);
// With the mask of the tiles that no filter can find any light for.
TrnChunkShadow TrnShadowCreate(const TrnShadowBits& bits);
