// Finds which parts of a map the camera can see: those that aren't behind hills, and lie in its frustum. The
// horizon is walked only when the camera has moved far enough. On the interactive thread.
//
//     CMapVis vis(TrnGetGround(*terrain), visData);
//     vis.Update(eye, waterZ);                          // each frame, with the camera's projection and view
//     TrnGetRenderModels(*terrain, vis.GetBits(), MAP_VIS_NORMAL, models);
#pragma once

#include "Engine/Map/Terrain/Ground/TrnGround.h"
#include "Engine/Map/Vis/MapHorizon.h"
#include "Engine/Map/Vis/MapVisData.h"

class CMapVis {
public:
    // The ground stays the caller's.
    CMapVis(const TrnGround& ground, MapVisData data);

    // True when the horizon was walked.
    bool Update(const Coord3f& camera, float waterZ);
    // Until the next update.
    void SetAllVisible() { m_bits.SetAllVisible(); }
    // Without the data only the terrain and a common margin count.
    void UseData(bool use);

    const CMapVisBits& GetBits() const { return m_bits; }
    // Whether a line of sight comes down to the water, as of the last update.
    bool IsWaterInView() const;

    // For the debug view. Cells are those of the window.
    const TrnGround& GetGround() const { return m_ground; }
    const CMapHorizon& GetHorizon() const { return m_horizon; }
    Coord2i GetCameraCell() const { return m_cameraCell; }
    Coord2i GetOrigin() const;  // the window's first cell, counted in the map
    float GetWaterZ() const { return m_waterZ; }

private:
    struct Chunk {
        std::array<MapVisBlock, std::tuple_size_v<MapVisTops>> blocks;
        float peakZ;
    };

    void Measure(Coord2i at, Chunk& chunk) const;
    void BuildWindow();
    void MaskByFrustum();

    const TrnGround& m_ground;
    const MapVisData m_data;
    bool m_usesData = true;
    TCellWindow<Chunk> m_chunks;  // empty until the first update
    CMapHorizon m_horizon;
    CMapVisBits m_bits;

    // As of the last walk.
    Coord2i m_cameraCell{};
    float m_eyeZ = 0, m_waterZ = 0;
};
