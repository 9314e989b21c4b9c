// A model's materials as data, in the graphics core's values. Layered materials describe themselves; binary
// ones name a material file, and give it textures and constants.
#pragma once

#include <string>

#include "Base/Rtl/Array.h"
#include "Engine/Gr/Ddi/DdiShader.h"
#include "Engine/Gr/Ddi/DdiStage.h"

// Slots in which a model can have textures of its own.
constexpr uint32_t MODEL_NUM_TEX_BLITIDS = 6;
constexpr uint8_t MODEL_BLIT_NONE = MODEL_NUM_TEX_BLITIDS;
constexpr uint8_t MODEL_BLIT_CUBE = 4;  // only takes cube textures

// The sort group of particles, and of what fades and was translucent before.
constexpr uint32_t MODEL_SORT_LATE = 15;

struct ModelTextureRef {
    uint32_t flags = 0;  // EGrTexFlags
    // Among the geometry's texture names. It may lie beyond them in binary materials, and with
    // GR_TEXFLAG_TEXTURE_IDENTITY.
    uint32_t pathIndex = 0;
    bool isCube = false;
    uint8_t blitSlot = MODEL_BLIT_NONE;
    bool hasSecondTexture = false;  // the next name is the slot's second texture; there is such a name

    bool operator==(const ModelTextureRef&) const = default;
};

struct ModelLayer {
    ModelTextureRef texture;
    EGrTexOp op = GR_TEXOP_LOAD;
    int32_t texArray = 0;         // a coordinate set, or EGrTexArray
    uint32_t texAnimationId = 0;  // 0: none

    bool operator==(const ModelLayer&) const = default;
};

enum EModelConstantFlags : uint32_t {
    MODEL_CONSTANT_BY_SEQUENCE = 0x1,  // otherwise its track loops on the global clock
    MODEL_CONSTANT_SCALAR = 0x2,       // a float track; without either flag a vector track
    MODEL_CONSTANT_BYTES = 0x4,        // a colour track; with both flags a byte track
};
struct ModelConstant {
    uint32_t flags = 0;  // EModelConstantFlags
    uint32_t trackId = 0;
    std::string name;

    bool operator==(const ModelConstant&) const = default;
};

constexpr uint32_t MODEL_TEX_TRANSFORM_PROJECTION = 0x1;  // without an animation: this, not the identity
struct ModelTexTransform {
    uint32_t flags = 0;
    uint32_t texAnimationId = 0;  // 0: none

    bool operator==(const ModelTexTransform&) const = default;
};

enum EModelMaterialFlags : uint32_t {
    MODEL_MATERIAL_VERTEX_COLOR = 0x1,  // so its colour track is a ramp over the ages of particles and bolts
    MODEL_MATERIAL_COLOR_BY_SEQUENCE = 0x4,  // otherwise its colour track loops on the global clock
    MODEL_MATERIAL_PARTICLES = 0x8,
};

// With 1 and 2, the upper half of one layer's alpha masks a glow from the other.
constexpr uint32_t MODEL_MAX_PIXEL_SHADER_ID = 2;

struct ModelMaterial {
    uint32_t grFlags = 0;       // EGrMaterialFlags
    uint32_t flags = 0;         // EModelMaterialFlags
    uint32_t colorTrackId = 0;  // 0: none
    bool isBinary = false;

    // For a layered material.
    TArray<ModelLayer> layers = {};  // 1 to 15
    uint32_t sortOrder = GR_SORT_DEFAULT;
    uint32_t pixelShaderId = 0;

    // For a binary material.
    uint32_t fileIndex = 0;                 // among the geometry's material files
    TArray<ModelTextureRef> textures = {};  // at most 15
    TArray<ModelConstant> constants = {};
    TArray<ModelTexTransform> texTransforms = {};

    bool operator==(const ModelMaterial&) const = default;
};

// From the exporter's numbers, which files hold.
EGrTexOp ModelConvertTexOp(uint32_t exporterOp);
uint32_t ModelConvertTexFlags(uint32_t exporterFlags);
uint32_t ModelConvertSortGroup(uint32_t exporterGroup);
constexpr bool ModelIsTexArray(int32_t texArray) {
    return texArray >= GR_TEXARRAY_REFLECTION && texArray < 8;
}
