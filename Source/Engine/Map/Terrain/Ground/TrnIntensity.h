// How much of the sun each sample of the ground takes, shadows apart. Any thread.
#pragma once

#include "Engine/Map/Terrain/Ground/TrnGrid.h"

// Fills a rectangle of samples, as far as the grids go. The sun stands in the west.
void TrnTexIntensityBuild(const TTrnGrid<float>& heights, float elevationRadians, const RectI& samples,
                          TTrnGrid<uint8_t>& intensity);
