// Gradient noise without end, for what doesn't tile. Its features are about one unit wide, and unlike those
// of value noise they don't line up with the axes.
#pragma once

#include "Sandbox/Content/Paint/Noise.h"

// From about -1 to 1.
float NoiseField(Coord2f at, uint32_t seed);
// The same with finer and finer detail added, each layer `roughness` times as strong as the one before.
float NoiseFieldLayered(Coord2f at, uint32_t seed, int layers, float roughness = 0.5f);
// Sharp crests, with most detail near them. From 0 to 1.
float NoiseFieldRidged(Coord2f at, uint32_t seed, int layers);
