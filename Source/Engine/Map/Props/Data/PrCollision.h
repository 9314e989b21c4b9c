// Puts the props' outlines into the world, and numbers their planes and portals through the whole map.
#pragma once

#include "Engine/Map/Props/Data/PrData.h"
#include "Engine/Model/Format/ModelInfo.h"

// Without the points that lie nearly on a line between their neighbours.
TArray<ModelOutlinePoint> PrCollisionThin(std::span<const ModelOutlinePoint> outlines);

class CPrCollision {
public:
    // An outline that the map drew on the ground.
    void AddOutline(std::span<const Coord2f> outline);
    // Thinned outlines of a model. Fails when the map has more planes or portals than can be counted.
    Result<void> AddModel(uint16_t propIndex, const PrPose& pose,
                          std::span<const ModelOutlinePoint> outlines);
    PrBuildData Finish() const;

private:
    TArray<PathPoint> m_ground, m_surfaces;
    TArray<uint16_t> m_planeProps = {0};
    uint32_t m_portalCount = 0;
};
