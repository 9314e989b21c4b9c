// What a map needs of a model without loading it: its size, the outlines that walkers can't cross, and the
// solids that block sight. Both read the bytes of MODEL_STREAM_INFO, and leave out what is damaged.
//
//     const ModelInfo info = ModelReadInfo(FileLockData(file));
#pragma once

#include "Engine/Model/Format/ModelRecords.h"

struct ModelInfo {
    uint32_t geometryClassFlags = 0, skeletonClassFlags = 0;
    TArray<ModelOutlinePoint> outlines;
    TArray<ModelCylinderRecord> cylinders;
};
ModelInfo ModelReadInfo(std::span<const std::byte> bytes);

// Convex: what lies behind all of its planes.
struct ModelSightSolid {
    uint32_t flags;
    TArray<Plane> planes;
};
TArray<ModelSightSolid> ModelReadSightSolids(std::span<const std::byte> bytes);
