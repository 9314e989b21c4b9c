#include "Engine/Map/Terrain/Ground/TrnCodecShadow.h"

#include "Engine/Map/Base/CellWindow.h"

namespace {

// A byte is a run, after which the colour changes; but this one is the longest run, and the colour stays.
constexpr int32_t RUN_GOES_ON = 255;
constexpr int32_t RUN_MAX = 254;

using Row = TrnShadowBits::value_type;

void SetBits(Row& row, int32_t from, int32_t to) {
    while (from < to) {
        const int32_t count = std::min(to - from, 8 - from % 8);
        row[from / 8] |= (0xFF00 >> count & 0xFF) >> from % 8;
        from += count;
    }
}

// The first bit from `at` on that has the other colour, or the row's end.
int32_t FindRunEnd(const Row& row, int32_t at, bool isShadow) {
    for (; at < TRN_SHADOW_SIDE; at += 8 - at % 8) {
        const auto others = static_cast<uint8_t>((isShadow ? ~row[at / 8] : row[at / 8]) << at % 8);
        if (others) return at + std::countl_zero(others);
    }
    return TRN_SHADOW_SIDE;
}

// Filters reach up to two bits beyond the tile.
bool IsDarkAround(const TrnShadowBits& bits, Coord2i tile) {
    const int32_t top = (tile.y + 1) * TRN_SHADOW_BITS_PER_TILE;
    for (int32_t y = top - 2; y < top + TRN_SHADOW_BITS_PER_TILE + 2; ++y) {
        const uint8_t* west = &bits[y][tile.x];
        if ((west[0] & 0x03) != 0x03 || west[1] != 0xFF || (west[2] & 0xC0) != 0xC0) return false;
    }
    return true;
}

}  // namespace

bool TrnCodecShadowDecompress(std::span<const std::byte> stream, TrnShadowBits& bits) {
    auto next = stream.begin();
    for (Row& row : bits) {
        row = {};
        bool isShadow = false;
        for (int32_t at = 0; at < TRN_SHADOW_SIDE;) {
            if (next == stream.end()) return false;
            const auto run = static_cast<int32_t>(*next++);
            const int32_t end = at + std::min(run, RUN_MAX);
            if (end > TRN_SHADOW_SIDE) return false;
            if (isShadow) SetBits(row, at, end);
            at = end;
            isShadow ^= run != RUN_GOES_ON;
        }
    }
    return true;
}

ByteArray TrnCodecShadowCompress(const TrnShadowBits& bits) {
    ByteArray stream;
    for (const Row& row : bits) {
        bool isShadow = false;
        for (int32_t at = 0; at < TRN_SHADOW_SIDE; isShadow = !isShadow) {
            const int32_t end = FindRunEnd(row, at, isShadow);
            for (; end - at > RUN_MAX; at += RUN_MAX) stream.Add(std::byte{RUN_GOES_ON});
            stream.Add(static_cast<std::byte>(end - at));
            at = end;
        }
    }
    return stream;
}

TrnChunkShadow TrnShadowCreate(const TrnShadowBits& bits) {
    TrnChunkShadow shadow = {.stream = TrnCodecShadowCompress(bits)};
    MapForEachCell({0, 0, CHUNK_SIZE, CHUNK_SIZE}, [&](Coord2i tile) {
        if (IsDarkAround(bits, tile)) shadow.mask[tile.y][tile.x / 8] |= 0x80 >> tile.x % 8;
    });
    return shadow;
}
