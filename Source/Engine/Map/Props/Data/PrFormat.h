// The records of a map's Props chunk, in both its stages, for those who read and write it.
#pragma once

#include "Base/Rtl/Math.h"
#include "Engine/Map/Base/MsChunk.h"

constexpr uint32_t PR_CHUNK_MAGIC = 0x39583392;
constexpr uint8_t PR_CHUNK_VERSION = 17, PR_CHUNK_VERSION_ALIKE = 18;

// In their order. The three that the path builder needs are in the Bloated stage alone.
enum EPrTag : uint8_t {
    PR_TAG_PROPS = 0,
    PR_TAG_COLLISION_POINTS = 1,
    PR_TAG_PLANE_PROPS = 2,
    PR_TAG_PORTAL_POINTS = 3,
    PR_TAG_IDS = 4,
    PR_TAG_TEXTURES = 6,  // may be missing
};

// Each prop is the 16-bit place of its model's file in the dependency list, a pose, a byte of EPrFlags, and
// an outline of at most 255 points: Stripped as offsets, and Bloated as places in the world.
struct PrStrippedPose {
    static constexpr float ANGLE_STEP = 2 * MATH_PI / 256;
    static constexpr float SCALE_MIN = 1.0f / 128, SCALE_STEP = 1.9921875f / 256;

    Coord3f position;
    std::array<uint8_t, 3> angles;
    uint8_t scale;
};
using PrOutlineOffset = TCoord2<int16_t>;

struct PrPose {
    Coord3f position, up, forward;  // as ModelSetPosition takes them
    float scale;
    float radius;  // of what is drawn; 0 when it isn't known
};
static_assert(sizeof(PrStrippedPose) == 16 && sizeof(PrPose) == 44);

struct PrIdRecord {
    uint16_t id, prop;
};
struct PrTextureRecord {
    uint16_t prop, file;
};

// Without its radius.
PrPose PrPoseExpand(const PrStrippedPose& stripped);

Result<void> PrReadSignature(ByteCursor& cursor);
// An absent sub-chunk gives nothing.
Result<std::optional<TArray<PrTextureRecord>>> PrReadTextures(EMapStage stage, ByteCursor& cursor);
void PrWriteTextures(EMapStage stage, ByteWriter& writer, std::span<const PrTextureRecord> textures);
