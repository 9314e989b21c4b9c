// Turns the layers of a model's material into a material of the graphics core: as it is, with effects,
// fading, or for the alpha of an impostor's picture. On the interactive thread.
//
//     const ModelRecipeInput input = {layers, material.grFlags, buildFlags, material.sortOrder, 0};
//     const HGrMaterial fading = IModelMtlBuildFade(input);
//
// Layers come from files. Where they make no sense, the result is the fallback material, and never null.
#pragma once

#include "Engine/Model/Recipe/ModelEffects.h"

// For maps whose lights are half as bright: lit layers count twice. It holds for materials made from now on.
void IModelMtlSetModulate2x(bool isOn);
bool IModelMtlGetModulate2x();

HGrMaterial IModelMtlCreateLayers(std::span<const GrLayer> layers, uint32_t flags, uint32_t sortOrder);

struct ModelRecipeInput {
    std::span<const GrLayer> layers;  // at least one
    uint32_t flags = 0;               // the material's own
    uint32_t buildFlags = 0;          // those that the model adds
    uint32_t sortOrder = GR_SORT_DEFAULT;
    uint32_t pixelShaderId = 0;
};
HGrMaterial IModelMtlBuild(const ModelRecipeInput& input);
// With the effects of a key that isn't 0. If it takes them, their EHmetEffectFlags are added to
// `effectFlags`.
HGrMaterial IModelMtlBuildWithEffects(const ModelRecipeInput& input, const CModelEffects& effects,
                                      uint32_t key, uint32_t projectionSlot, uint32_t& effectFlags);
// Drawn with the model's alpha.
HGrMaterial IModelMtlBuildFade(const ModelRecipeInput& input);
// Writes only alpha.
HGrMaterial IModelMtlBuildAlphaPass(const ModelRecipeInput& input);
