// Shows a map as the game's view does.
//
//     const auto view = std::make_shared<CMapView>(MAP_FILE_YARD);
//     return {MAP_VIEW_FRAMES, [=] { view->Draw({MapOver({0, -900}, 90), MapOver({0, 0}, 60)}); }};
#pragma once

#include "Engine/Gr/Scene/GrRender.h"
#include "Engine/Map/Map.h"
#include "Engine/Model/Model.h"
#include "Engine/Services/PostProc/PostProc.h"
#include "Sandbox/Content/Model/ModelFiles.h"
#include "Tests/Gallery/Gallery.h"
#include "Tests/Gallery/Stage.h"

// After so many, all is there, and the visibility bitmaps count.
constexpr uint32_t MAP_VIEW_FRAMES = 3;
constexpr float MAP_VIEW_SECONDS = GALLERY_FRAME_MS / 1000.0f;

// So far above the terrain.
inline Coord3f MapOver(Coord2f at, float height) { return {at.x, at.y, MapGetTerrainAltitude(at) - height}; }

// Calls visit(point, direction) at even steps of the way that the map finds through the points.
template <class Visitor>
void MapForEachStep(const TArray<AgentPoint>& stops, float step, Visitor&& visit) {
    AgentPoint from = stops[0];
    float along = 0;
    for (const AgentPoint& stop : std::span(stops).subspan(1)) {
        std::array<AgentPoint, 16> corners;
        for (const AgentPoint& to : std::span(corners).first(MapFindPath(from, stop, 10000, corners))) {
            const Coord2f way = to.Xy() - from.Xy(), direction = MathNormalize(way);
            for (; along < MathLength(way); along += step)
                visit({from.x + direction.x * along, from.y + direction.y * along, from.plane}, direction);
            along -= MathLength(way);
            from = to;
        }
    }
}

class CMapView {
public:
    explicit CMapView(FileId map) {
        ModelEffectsLoad(MODEL_FILE_EFFECTS);
        ModelImpostorsInit();
        MapCreate(map);
        MapSetTerrainBudget(MAP_TERRAIN_BUDGET_ALL);
        GrTextureFinishLoads();
    }
    ~CMapView() {
        agents.Clear();
        MapDestroy();
        ModelImpostorsRelease();
        ModelShutdown();
    }

    static void SetCamera(const MapCamera& camera) {
        GrTransformIdentity(GR_TRANSFORM_PROJECTION);
        GrTransformPerspectiveScreen(GR_TRANSFORM_PROJECTION, 0.8f, FAR, GR_PERSPECTIVE_VERTICAL);
        GrTransformIdentity(GR_TRANSFORM_VIEW);
        GrTransformLookAt(GR_TRANSFORM_VIEW, camera.position, camera.target, camera.up);
    }

    void Draw(const MapCamera& camera, float seconds = MAP_VIEW_SECONDS) const {
        SetCamera(camera);
        ModelUpdate(seconds);
        ModelViewSet(camera.position, MapUpdate(seconds, camera));
        TArray<HGrModel> models, overlays;
        for (const HModel& agent : agents) ModelAnimate(agent, seconds, &models);
        MapSetLightZone(ENV_LIGHT_ZONE_AGENTS);
        GrModelListUseDefaultLightZone(models);
        MapSetLightZone(ENV_LIGHT_ZONE_WORLD);
        MapRenderPrepare(seconds, models);
        const std::optional<uint32_t> clearColor = MapRender(seconds, models, &overlays);
        PostProcRender(models, overlays, clearColor);
    }

    TArray<HModel> agents;

private:
    static constexpr float FAR = 48000;
};
