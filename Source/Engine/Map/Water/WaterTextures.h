// The textures that water makes by rule.
#pragma once

#include "Engine/Map/Water/MapWater.h"

// How much is mirrored, by the cosine between the view and the surface's normal.
HGrTexture WaterMakeFresnel();
// Four trains of waves, as slopes.
HGrTexture WaterMakePerturbation();
// A spot of light in the middle.
HGrTexture WaterMakeSpecular();

// Zero for a screen that is too small to show anything.
Coord2u WaterGetReflectionDims(Coord2u screen, EWaterQuality quality);
