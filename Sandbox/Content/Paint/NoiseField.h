// Gradient noise without repetition. Its features are about one unit wide, and unlike those of value noise
// they aren't aligned with the axes.
#pragma once

#include "Sandbox/Content/Paint/Noise.h"

// From about -1 to 1.
float NoiseField(Coord2f at, uint32_t seed);
// Fractal noise: each finer layer is `roughness` times as strong as the one before.
float NoiseFieldLayered(Coord2f at, uint32_t seed, int layers, float roughness = 0.5f);
// Sharp ridges, with the most detail near them. From 0 to 1.
float NoiseFieldRidged(Coord2f at, uint32_t seed, int layers);
