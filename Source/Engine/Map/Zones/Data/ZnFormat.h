// The records of a map's Zones chunk, in both its stages, for those who read and write it.
#pragma once

#include "Base/Rtl/Coord.h"
#include "Engine/Map/Base/MsChunk.h"

constexpr uint32_t ZN_CHUNK_MAGIC = 0x59220320;
constexpr uint8_t ZN_CHUNK_VERSION = 10;  // a byte in the Stripped stage, and four in the Bloated one

// In the order in which they stand. The tufts' list and the end have a length in both stages, and the rasters
// are in the Bloated one alone.
enum EZnTag : uint8_t { ZN_TAG_DEFS = 1, ZN_TAG_TUFTS, ZN_TAG_ZONES, ZN_TAG_RASTERS };

constexpr size_t ZN_CORNERS_MAX = 100;

// An array follows for each field of the layers, then for each of the choices. The choices' models are the
// chunk's files, one after the other.
struct ZnDefCounts {
    uint32_t layers, choices;

    uint64_t GetArrayBytes() const { return uint64_t(layers) * 25 + uint64_t(choices) * 8; }
};

// The zone's corners follow as a list, and in the Bloated stage its raster.
template <class Altitude>
struct [[gnu::packed]] TZnZoneHead {
    uint32_t defId;
    uint8_t seed;
    Altitude altitude;
};
using ZnStrippedZone = TZnZoneHead<uint16_t>;
using ZnBloatedZone = TZnZoneHead<float>;

constexpr uint16_t ZN_ALTITUDE_CODE_ZERO = 0x8000;
constexpr float ZnDecodeAltitude(uint16_t code) { return float(code * (50000.0 / 65536) - 25000); }

// Textures are square, or twice as wide as high, from 8 x 8 up. Each class has twice the area of the last.
constexpr Coord2u ZnGetClassDims(uint32_t sizeClass) {
    return {8u << (sizeClass + 1) / 2, 8u << sizeClass / 2};
}
