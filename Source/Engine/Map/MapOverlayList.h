// The overlays of one map, and what each consists of. They belong to their handles.
#pragma once

#include "Base/Rtl/List.h"
#include "Engine/Map/MapOverlay.h"
#include "Engine/Map/Terrain/Terrain.h"

struct MapRecord;

class CMapOverlay final : public CHandleObject {
public:
    struct Layer : MapOverlayLayer {
        std::array<float, MAP_OVERLAY_PARAMS> params = {0.5f, 0, 0.5f, 0.1f, 0, 2, MATH_PI / 4};
    };

    TArray<Layer> layers;
    HGrMaterial material;
    MapOverlayColor color = {255, 255, 255, 255};
    bool isHidden = false;

    AgentPoint position = AGENT_INVALID_POSITION;
    Coord2f direction = {0, 1};
    RectF extent{};
    bool isRound = false;  // only the circle within its square needs ground
    float scale = 1;

    bool isStale = true;         // the mesh may no longer be the one under it
    HGrGeometry mesh;            // one of these two, or null where there is nothing to lie on
    HGrDynaset groundMesh;       // written anew at each step of somebody who walks
    HGrGeoset floorMesh;         // on a prop
    TArray<Coord3f> ground;      // what the first shows
    uint32_t floorChecksum = 0;  // of the second
    HGrModel model;              // of the mesh
    TLink<CMapOverlay> link;

    float GetRadius() const {
        return (isRound ? extent.Width() : std::hypot(extent.Width(), extent.Height())) / 2;
    }
};

class CMapOverlayList {
public:
    void Add(CMapOverlay& overlay);
    // The ground's triangles may have changed.
    void Invalidate();
    // With the camera's view.
    void Render(MapRecord& map, float seconds, TArray<HGrModel>& models);

private:
    TList<CMapOverlay, &CMapOverlay::link> m_list;
    double m_seconds = 0;  // since there was none
};
