// The materials of the water's techniques. All take their texture coordinates from the position in view
// space.
#pragma once

#include "Engine/Map/Water/MapWater.h"

// The model's texture transforms.
enum EWaterSlot : int32_t { WATER_SLOT_PATTERN, WATER_SLOT_REFLECTION, WATER_SLOT_RIPPLES, WATER_SLOTS };

struct WaterTextures {
    HGrTexture reflection, absorption, pattern, perturbation, fresnel, specular;
    std::array<HGrTexture, WATER_NOISE_LAYERS> noise;
};

// One material for each noise layer of WATER_MIRROR, else a single one. The last two techniques have the
// same, which reads the constants waterAbsorption, waterPattern, waterFresnel, waterSpecularColor, waterSun
// (the way to it, and the inverse of its highlight's size) and waterDistortion.
TArray<HGrMaterial> WaterMakeMaterials(EWaterTechnique technique, const WaterTextures& textures);
