// Drives the layers through a frame.

#include <cfloat>

#include "Engine/Gr/Scene/GrRender.h"
#include "Engine/Gr/Scene/GrTransform.h"
#include "Engine/Map/MapRecord.h"
#include "Engine/Map/Vis/MapVisDebug.h"
#include "Engine/Services/PostProc/PostProc.h"
#include "Engine/Sound/Snd.h"

namespace {

constexpr float LISTENER_DISTANCE_MAX = 360;  // behind the camera's target

void RenderCover(MapRecord& map, EMapVisType view, float seconds, TArray<HGrModel>& models) {
    ZnGetRenderModels(*map.zones, view, seconds, map.environment->GetWindStrength(), map.frameCount, models);
}

// The player's setting overrules the map's.
uint32_t GetReflected(const MapRecord& map) {
    const uint32_t flags = map.environment->GetCurrent().water.flags;
    switch (MapGetPref(MAP_PREF_REFLECTIONS)) {
        case 0: return 0;
        case 1: return flags & ENV_WATER_REFLECTS_TERRAIN;
        case 2: return flags;
        default: return ENV_WATER_REFLECTS_ALL;
    }
}

void SetView(const Coord3f& eye, const Coord3f& direction, const Coord3f& up) {
    // Far from the origin, a point only one unit ahead would be rounded into another direction.
    GrTransformIdentity(GR_TRANSFORM_VIEW);
    GrTransformLookAt(GR_TRANSFORM_VIEW, {0, 0, 0}, direction, up);
    GrTransformTranslate(GR_TRANSFORM_VIEW, -eye);
}

// The sky and the water go with the viewer: they are seen from x = y = 0.
void AddBackdrop(MapRecord& map, bool withWater, TArray<HGrModel>& models) {
    const size_t first = models.Count();
    map.environment->Render(map.camera.position, models);
    if (withWater) MapWaterCollectModels(*map.water, models);

    const CGrTransformScope view(GR_TRANSFORM_VIEW);
    GrTransformTranslate(GR_TRANSFORM_VIEW, {map.camera.position.x, map.camera.position.y, 0});
    const auto added = std::span(models).subspan(first);
    GrModelListSetCamera(added);
    GrModelSetLightZone(added, map.environment->GetLightZone(ENV_LIGHT_ZONE_SKY));
}

TrnLight GetLight(const MapRecord& map) {
    const EnvLight& light = map.environment->GetCurrent().light;
    return {light.sunColor, light.sunIntensity, light.ambientColor, light.ambientIntensity,
            light.GetSunDirection()};
}

uint32_t GetClearColor(const MapRecord& map) { return map.environment->GetCurrent().fog.color; }

void SetOccluders(MapRecord& map) {
    map.occluderCorners.Clear();
    OccludersCollect(map.occluders, map.camera.position, map.occluderCorners);
    GrCameraSetOccluders(map.occluderCorners);
}

void PlaceListener(const MapRecord& map) {
    const MapCamera& camera = map.camera;
    const bool isAtCamera =
        map.isCinematic || MathLength(camera.target - camera.position) <= LISTENER_DISTANCE_MAX;
    SndSetListener(isAtCamera ? camera.position : camera.target - map.direction * LISTENER_DISTANCE_MAX,
                   map.direction);
}

void FollowCamera(MapRecord& map, const MapCamera& camera) {
    if (camera == map.camera || !MapIsPlace(camera.position) || !MapIsPlace(camera.target)) return;
    map.camera = camera;
    if (const Coord3f way = camera.target - camera.position; MathLengthSq(way) > FLT_MIN)
        map.direction = MathNormalize(way);
    map.overlays.Invalidate();
}

std::optional<uint32_t> Render(MapRecord& map, float seconds, bool withOverlays, TArray<HGrModel>& models,
                               TArray<HGrModel>* extraModels) {
    const bool showsVis = MapGetPref(MAP_PREF_VIS_DEBUG) == 1;
    PrRender(*map.props, MAP_VIS_NORMAL, seconds, map.frameCount, models, extraModels);
    RenderCover(map, MAP_VIS_NORMAL, seconds, models);
    if (withOverlays) map.overlays.Render(map, seconds, models);
    TrnGetRenderModels(*map.terrain, map.vis->GetBits(), MAP_VIS_NORMAL, models);
    // A map's first frame builds the shaders of all that it has.
    const bool withWater = map.isWaterInView || map.frameCount == 1;
    if (withWater) ShrCollectModels(*map.shore, map.vis->GetBits(), models);
    if (showsVis) models.Add(MapVisDebugGetGeometry(*map.vis, map.camera.position));
    PathDebugAddModel(map.pathDebug, models);
    SetOccluders(map);
    GrModelListSetCamera(models);
    if (extraModels) GrModelListSetCamera(*extraModels);
    AddBackdrop(map, withWater, models);

    if (showsVis) models.Add(MapVisDebugGetModel(*map.vis, TrnTexGetTileColors(*map.terrain)));
    if (!map.isWaterInView) return {};
    return GetClearColor(map);
}

// Sets a camera's view for a scope, and brings the map to it without a frame before.
class CJumpScope {
public:
    CJumpScope(MapRecord& map, const MapCamera& camera) {
        FollowCamera(map, camera);
        SetView(map.camera.position, map.direction, map.camera.up);
        map.isFresh = true;
        MapUpdate(0, camera);
    }

private:
    const CGrTransformScope m_view{GR_TRANSFORM_VIEW};
};

void DrawPreview(MapRecord& map, const HGrTexture& renderTarget) {
    ModelViewPush();
    ModelDisableImpostors(true);
    ModelSuppressMaterialWait(true);
    MapRenderPrepare(0);
    ModelViewSet(map.camera.position, map.direction);
    const std::optional<uint32_t> clearColor = Render(map, 0, false, map.renderModels, nullptr);
    ModelSuppressMaterialWait(false);
    ModelDisableImpostors(false);
    ModelViewPop();

    if (renderTarget) {
        GrDeviceEndSubFrame();
        GrDeviceSetRenderTarget(renderTarget);
        GrDeviceClear(GR_CLEAR_COLOR | GR_CLEAR_DEPTH, GetClearColor(map));
        GrDeviceRenderModels(map.renderModels);
        GrDeviceEndSubFrame();
        GrDeviceSetRenderTarget({});
    } else {
        PostProcRender(map.renderModels, {}, clearColor);
        // What follows changes the terrain that these draws use.
        GrDeviceEndSubFrame();
    }
    map.renderModels.Clear();
}

}  // namespace

Coord3f MapUpdate(float seconds, const MapCamera& camera) {
    MapRecord& map = IMapGet();
    // What the last map left in the driver is of no more use.
    if (!map.frameCount++) GrDeviceReset();
    FollowCamera(map, camera);
    const Coord3f &eye = map.camera.position, &target = map.camera.target;
    map.sound.Update({target.x, target.y});
    CEnvironment& environment = *map.environment;
    environment.Update(seconds, target, map.direction);
    ShrUpdateVisible(*map.shore, seconds, MapWaterGetLevel(*map.water), eye);
    ShrUpdate(*map.shore, GetLight(map));

    map.vis->UseData(IMapUsesVisData());
    const bool hasWalked = map.vis->Update(eye, -environment.GetCurrent().water.height);
    SetOccluders(map);
    map.isWaterInView = map.vis->IsWaterInView();
    if (map.isFresh) map.vis->SetAllVisible();

    // The triangles under the overlays change as long as the terrain works.
    if (TrnIsBusy(*map.terrain)) map.overlays.Invalidate();
    TrnTexSetLightConstants(*map.terrain, GetLight(map));
    // A frame has time for the horizon or for the terrain's work, not for both.
    TrnUpdateFrame(*map.terrain, eye, map.isFresh || !hasWalked);
    PrUpdate(*map.props, eye, target, environment.GetViewDistance(), map.vis->GetBits());
    ZnUpdate(*map.zones, eye, target, map.vis->GetBits());

    PlaceListener(map);
    map.isFresh = false;
    return map.direction;
}

void MapRenderPrepare(float seconds, std::span<const HGrModel> agentModels) {
    MapRecord& map = IMapGet();
    if (!map.isWaterInView || !map.environment->WantsReflection()) return;

    const CGrTransformScope view(GR_TRANSFORM_VIEW);
    const Coord3f& real = map.camera.position;
    const Coord3f eye = {real.x, real.y, 2 * MapWaterGetLevel(*map.water) - real.z};
    const Coord3f direction = {map.direction.x, map.direction.y, -map.direction.z};
    SetView(eye, direction, MODEL_UP);
    ModelViewPush();
    ModelViewSet(eye, direction);

    TArray<HGrModel>& models = map.renderModels;
    ASSERT(models.IsEmpty());
    const uint32_t reflected = GetReflected(map);
    if (reflected & ENV_WATER_REFLECTS_AGENTS) models.Append(agentModels);
    if (reflected & ENV_WATER_REFLECTS_PROPS) {
        PrRender(*map.props, MAP_VIS_REFLECTION, seconds, map.frameCount, models);
        RenderCover(map, MAP_VIS_REFLECTION, seconds, models);
    }
    if (reflected & ENV_WATER_REFLECTS_TERRAIN)
        TrnGetRenderModels(*map.terrain, map.vis->GetBits(), MAP_VIS_REFLECTION, models);
    SetOccluders(map);
    GrModelListSetCamera(models);
    AddBackdrop(map, false, models);
    MapWaterRenderPrepare(*map.water, models);

    models.Clear();
    ModelViewPop();
}

std::optional<uint32_t> MapRender(float seconds, TArray<HGrModel>& models, TArray<HGrModel>* extraModels) {
    return Render(IMapGet(), seconds, true, models, extraModels);
}

void MapRenderPreview(const MapCamera& camera, const HGrTexture& renderTarget) {
    MapRecord& map = IMapGet();
    const bool isNew = !map.frameCount;
    const MapCamera before = map.camera;
    {
        const CJumpScope preview(map, camera);
        DrawPreview(map, renderTarget);
    }
    // A new map has no place to go back to. It stays ready for what the picture shows.
    if (!isNew) CJumpScope(map, before);
}
