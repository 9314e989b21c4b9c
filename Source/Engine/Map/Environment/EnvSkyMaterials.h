// The materials of the sky's domes and of its sun. Each dome shows two skies over each other.
#pragma once

#include "Engine/Map/Environment/EnvBlend.h"

// What a sky lacks is transparent.
struct EnvSkyTextures {
    HGrTexture ramp, panorama, wisps;
};
using EnvSkyLayers = std::array<EnvSkyTextures, ENV_LAYERS_MAX>;

// The dome and the wisps read skyHazeScale, skyBlendWeights0 and 1, and skyCloudScroll1 and 2 respectively.
HGrMaterial EnvSkyMakeDomeMaterial(const EnvSkyLayers& layers);
HGrMaterial EnvSkyMakeWispsMaterial(const EnvSkyLayers& layers);
// Without programs. The model's alpha is the second sky's weight, and its texture transform turns the
// panoramas.
HGrMaterial EnvSkyMakePlainMaterial(const EnvSkyLayers& layers);
HGrMaterial EnvSkyMakeSunMaterial(const HGrTexture& texture);
