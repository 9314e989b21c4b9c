// The records of the model-effects file, byte for byte. What an offset leads to is named beside it.
#pragma once

#include <cstdint>

using HmetOffset = int32_t;  // counted from where it stands

constexpr uint32_t HMET_SIGNATURE = 0x54454D48;  // "HMET"
constexpr uint32_t HMET_VERSION = 1;
constexpr uint32_t HMET_USES_FILE_IDS = 0x1;

// A file is a word: its id, or the offset of its path in UTF-16.
struct HmetHeader {
    uint32_t signature, version;
    uint32_t dataStart;
    uint32_t flags;
    uint32_t effectCount;
    HmetOffset effectKeys;  // ascending
    uint32_t reserved0;
    HmetOffset layerRecords;  // for each effect, the offset of an HmetLayerRecord
    uint32_t materialCount;
    HmetOffset materials;     // files, ascending
    HmetOffset replacements;  // for each effect, the offset of an HmetReplacementRecord for each material
    uint32_t reserved1;
    HmetOffset constantNames;  // offsets of 8-bit texts
    uint32_t textureCount;
    HmetOffset textures;  // files
    uint32_t colorCount;
    HmetOffset colors;
    uint32_t reserved2;
    HmetOffset vectors;  // four floats each
};
static_assert(sizeof(HmetHeader) == 76);

enum EHmetEffectFlags : uint32_t {
    HMET_EFFECT_COLOR = 0x1,       // takes the model's colour
    HMET_EFFECT_PROJECTION = 0x2,  // its layers go through the projection texture transform
};
enum EHmetTextureType : uint32_t {
    HMET_TEXTURE_COLOR,  // only in layers
    HMET_TEXTURE_FILE,
    HMET_TEXTURE_OWN,  // one of the replaced material's; in a layer: no texture
};
// Each offset leads to a word for each layer. Ops and flags have the exporter's numbers.
struct HmetLayerRecord {
    uint32_t flags;
    uint32_t layerCount;
    HmetOffset ops, textureTypes, textureIndices, textureFlags, texArrays;
};

enum EHmetBinding : uint32_t {
    HMET_BINDING_SET = 3,      // the named constant gets the vector with that index
    HMET_BINDING_ANIMATE = 4,  // the replaced material's constant with that index stays animated
};
struct HmetReplacementRecord {
    uint32_t material;  // a file
    uint32_t textureCount;
    HmetOffset textureTypes, textureIndices;
    uint32_t bindingCount;
    HmetOffset nameIndices, bindingKinds, bindingIndices;
};
