// The materials of a ModelDesc, with functions for the most common kinds.
#pragma once

#include <string>

#include "Base/File/FilePath.h"
#include "Base/Rtl/Coord.h"
#include "Engine/Model/Format/ModelMaterial.h"

// Keys must be sorted by time. A single key is a constant value.
template <class T>
struct TModelKey {
    float seconds;
    T value;

    bool operator==(const TModelKey&) const = default;
};
template <class T>
using TModelKeys = TArray<TModelKey<T>>;

// Samples a function of the phase, from 0 to 1, in `steps` equal steps.
template <class Function>
auto ModelKeysOf(float seconds, uint32_t steps, Function&& function) {
    TModelKeys<decltype(function(0.0f))> keys;
    for (uint32_t i = 0; i <= steps; ++i)
        keys.Add({seconds * float(i) / float(steps), function(float(i) / float(steps))});
    return keys;
}

struct ModelLayerDesc {
    FileId texture;
    EGrTexOp op = GR_TEXOP_LOAD;
    uint32_t flags = GR_TEXFLAG_LIT;  // EGrTexFlags
    int8_t texArray = 0;              // or EGrTexArray
    uint8_t blitSlot = MODEL_BLIT_NONE;
    FileId mask = 0;  // the slot's second texture
    bool isCube = false;
    uint32_t texAnimationId = 0;

    bool operator==(const ModelLayerDesc&) const = default;
};

struct ModelConstantDesc {
    std::string name;
    TModelKeys<Coord4f> values;  // the keys loop

    bool operator==(const ModelConstantDesc&) const = default;
};

struct ModelLook {
    TArray<ModelLayerDesc> layers = {};  // for a binary material: its textures
    uint8_t bits = 0;                    // EModelMaterialBits
    uint32_t sortOrder = GR_SORT_DEFAULT;
    TModelKeys<uint32_t> colors = {};  // ARGB 8888; they loop, unless MDLEXP_MTL_COLOR_BY_SEQUENCE is set
    uint8_t pixelShaderId = 0;
    FileId materialFile = 0;  // makes it a binary material
    TArray<ModelConstantDesc> constants = {};

    bool operator==(const ModelLook&) const = default;
};

// Opaque and lit.
ModelLook LookPainted(FileId texture);
// Lit from both sides, with holes where the alpha is low: for leaves, hair and nets.
ModelLook LookCutOut(FileId texture);
// Adds its light to the background, tinted by `colors`: for glowing meshes.
ModelLook LookGlow(FileId texture, TModelKeys<uint32_t> colors = {{0, 0xFFFFFFFF}});
// For particles, lightning and streaks. Sparks add light, and smoke covers the background.
ModelLook LookSparks(FileId texture, TModelKeys<uint32_t> colors);
ModelLook LookSmoke(FileId texture, TModelKeys<uint32_t> colors);
// Opaque, with a moving highlight where the texture's alpha is high. `glow` is added in the same places.
ModelLook LookLustre(FileId texture, TModelKeys<Coord4f> glow = {{0, {0, 0, 0, 0}}});
