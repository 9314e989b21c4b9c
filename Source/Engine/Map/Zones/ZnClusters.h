// The tufts round the camera. Those of 4 x 4 cells are baked into one graphics model, a cluster, which fades
// as a whole. On the interactive thread.
#pragma once

#include "Engine/Map/Zones/ZnFrame.h"
#include "Engine/Map/Zones/ZnTufts.h"

class CZnClusters {
public:
    // The data stays the caller's.
    CZnClusters(const ZnData& data, uint32_t mapFlags, uint32_t detail);

    void Update(const ZnFrame& frame, const CMapVisBits& visible);
    void Render(EMapVisType view, TArray<HGrModel>& models);
    size_t CountTufts();

private:
    struct Cluster {
        bool isBuilt = false;
        HGrModel model;  // null when nothing grows there
        uint32_t tuftCount = 0;
        float z = 0;  // their mean
        bool sways = false;
        HGrTexture lightMap;
        uint8_t alpha = 255;
    };

    void FollowCamera(const ZnFrame& frame);
    void Build(const ZnFrame& frame, Coord2i block, Cluster& cluster);
    void Refresh(const ZnFrame& frame, Coord2i block, Cluster& cluster) const;
    Coord2i GetChunk(Coord2i block) const;
    HGrTexture GetLightMap(const ZnFrame& frame, Coord2i block) const;

    const RectF m_mapRect;
    const RectI m_mapBlocks;
    const int32_t m_radius;  // of the window, in blocks
    const float m_reach;
    const CZnTufts m_tufts;
    TArray<HGrModel> m_primers;  // until they have been drawn

    TCellWindow<Cluster> m_window;
    Coord2i m_lastBlock{};
    std::array<TArray<const Cluster*>, MAP_VIS_TYPES> m_visible;
    TArray<GrModelInstance> m_instances;  // kept for its room
};
