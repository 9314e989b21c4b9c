// For models that code builds and places by itself, without going through the current transforms. On the
// interactive thread.
#pragma once

#include "Engine/Gr/Scene/GrModel.h"

// Sets its first world transform to a translation.
void GrModelPlace(const HGrModel& model, const Coord3f& position);
void GrModelSetTexMatrix(const HGrModel& model, uint32_t slot, const GrMatrix& matrix);

// At the origin.
HGrModel GrBuildModel(const HGrGeometry& geometry, const HGrMaterial& material, uint32_t layer = 0);

// Shows nothing, and is in every camera's view. Drawing it has the driver build the shader for this material
// and vertex format, so that the first real draw needn't wait for it.
HGrModel GrBuildBlankModel(uint32_t fvf, const HGrMaterial& material);

// Discs and domes are rings of vertices, of which the last lies on the first: a texture can run all round.
constexpr uint32_t GR_RING_VERTICES = 24;
Coord2f GrRingGetDirection(uint32_t vertex);
// Joins each ring to the next. When they grow outward, the triangles face up.
TArray<uint16_t> GrRingMakeIndices(uint32_t ringCount);

// Whether materials with programs of their own are drawn: the device can, and the player wants them.
bool GrDeviceRunsPrograms();
