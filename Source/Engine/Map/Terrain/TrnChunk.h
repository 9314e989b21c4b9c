// What the terrain keeps for each chunk around the camera. The scheduler fills it step by step; what is
// pending waits until all chunks of its generation can change in the same frame.
#pragma once

#include "Engine/Map/Terrain/Make/TrnLod.h"
#include "Engine/Map/Terrain/Terrain.h"

struct TrnChunk {
    Coord2i coord{};

    // What the camera's distance asks for
    uint32_t band = 0;
    bool wantsHighDetail = false;

    // What has been made last. The form is settled when the vertices are built, and all that follows keeps to
    // it.
    bool isBuilt = false;
    bool isHighDetail = false;
    std::optional<TrnErrorField> errors;
    TrnSampleSet boxes;
    std::optional<TrnMesh> ownMesh;  // of these boxes, without regard to the neighbours
    std::optional<TrnMesh> mesh;     // stitched to them
    uint32_t texLevel = 0;           // the band of the textures that were begun last
    TrnLightMap lightMap;

    bool isBuildQueued = false;
    bool isPredecimateQueued = false;
    bool isTextureQueued = false;
    bool awaitsTriangulation = false;
    bool awaitsIndices = false;

    HGrGeoset pendingGeoset;
    TArray<uint16_t> pendingIndices;
    HGrMaterial pendingMaterial;

    // What is drawn
    std::optional<TrnMesh> drawnMesh;
    HGrGeoset geoset;
    HGrModel model;
    HGrModel debugModel;
};

// Shows what is pending.
void TrnChunkInstall(TrnChunk& chunk, const TrnGround& ground);
// Fences along the chunk's north and west edges. Near the map's edge a second one runs through its middle.
HGrModel TrnGeoDebugModel(const TrnGround& ground, Coord2i chunk);
