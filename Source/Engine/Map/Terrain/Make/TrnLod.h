// A chunk's level of detail: how finely it is cut into boxes, by how far it is and how rough. Any thread.
#pragma once

#include "Engine/Map/Terrain/Ground/TrnGround.h"
#include "Engine/Map/Terrain/Make/TrnMesh.h"

// How badly each box's two triangles show the ground under them.
using TrnErrorField = std::array<uint8_t, TRN_SPLITTABLE_BOXES>;
TrnErrorField TrnGeoErrorField(const TrnGround& ground, Coord2i chunk);

// The boxes to split. Distances from the camera count `distanceScale` times.
TrnSampleSet TrnSelectBoxes(const TrnGround& ground, Coord2i chunk, const TrnErrorField& errors,
                            const Coord3f& camera, float distanceScale);

// Bands go from 0, the nearest, to TRN_BANDS - 1. Each has textures of half the side of the one before.
constexpr uint32_t TRN_BANDS = 4;
constexpr uint32_t TRN_QUALITY_HIGH_DETAIL = 2;  // from here on, band 0 is drawn straight from the tiles
uint32_t TrnGetBand(const TrnGround& ground, Coord2i chunk, const Coord3f& camera, float distanceScale,
                    uint32_t texQuality);
