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

// What the water mirrors.
enum EReflects : uint32_t { REFLECTS_AGENTS = 0x1, REFLECTS_PROPS = 0x2, REFLECTS_TERRAIN = 0x4 };

// What the other layers need to know of the environment.
struct Surroundings {
    float waterZ = 0;
    float viewDistance = MAP_VIS_RADIUS_CHUNKS * CHUNK_DIMS;
    TrnLight light = {0xFFFFDC96, 0.8f, 0xFFB4CDFF, 0.34f, {0.9f, 0, 0.43f}};
    uint32_t clearColor = 0xFFC4D8E8;
    bool isWaterReflective = false;
    uint32_t reflects = 0;  // EReflects
};
Surroundings GetSurroundings(const MapRecord&) { return {}; }

// The player's setting overrules the map's.
uint32_t GetReflected(const Surroundings& surroundings) {
    switch (MapGetPref(MAP_PREF_REFLECTIONS)) {
        case 0: return 0;
        case 1: return surroundings.reflects & REFLECTS_TERRAIN;
        case 2: return surroundings.reflects;
        default: return REFLECTS_AGENTS | REFLECTS_PROPS | REFLECTS_TERRAIN;
    }
}

void SetView(const Coord3f& eye, const Coord3f& direction, const Coord3f& up) {
    // Far from the origin, a point only one unit ahead would be rounded into another direction.
    GrTransformIdentity(GR_TRANSFORM_VIEW);
    GrTransformLookAt(GR_TRANSFORM_VIEW, {0, 0, 0}, direction, up);
    GrTransformTranslate(GR_TRANSFORM_VIEW, -eye);
}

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
    if (withOverlays) map.overlays.Render(map, seconds, models);
    TrnGetRenderModels(*map.terrain, map.vis->GetBits(), MAP_VIS_NORMAL, models);
    if (showsVis) models.Add(MapVisDebugGetGeometry(*map.vis, map.camera.position));
    PathDebugAddModel(map.pathDebug, models);
    SetOccluders(map);
    GrModelListSetCamera(models);
    if (extraModels) GrModelListSetCamera(*extraModels);

    if (showsVis) models.Add(MapVisDebugGetModel(*map.vis, TrnTexGetTileColors(*map.terrain)));
    if (!map.isWaterInView) return {};
    return GetSurroundings(map).clearColor;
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
        GrDeviceClear(GR_CLEAR_COLOR | GR_CLEAR_DEPTH, GetSurroundings(map).clearColor);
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
    (void)seconds;
    const Surroundings surroundings = GetSurroundings(map);

    map.vis->UseData(IMapUsesVisData());
    const bool hasWalked = map.vis->Update(eye, surroundings.waterZ);
    map.isWaterInView = map.vis->GetBits().IsAnyVisible(MAP_VIS_REFLECTION);
    if (map.isFresh) map.vis->SetAllVisible();

    // The triangles under the overlays change as long as the terrain works.
    if (TrnIsBusy(*map.terrain)) map.overlays.Invalidate();
    TrnTexSetLightConstants(*map.terrain, surroundings.light);
    // A frame has time for the horizon or for the terrain's work, not for both.
    TrnUpdateFrame(*map.terrain, eye, map.isFresh || !hasWalked);
    PrUpdate(*map.props, eye, target, surroundings.viewDistance, map.vis->GetBits());

    PlaceListener(map);
    map.isFresh = false;
    return map.direction;
}

void MapRenderPrepare(float seconds, std::span<const HGrModel> agentModels) {
    MapRecord& map = IMapGet();
    const Surroundings surroundings = GetSurroundings(map);
    if (!map.isWaterInView || !surroundings.isWaterReflective) return;

    const CGrTransformScope view(GR_TRANSFORM_VIEW);
    const Coord3f& real = map.camera.position;
    const Coord3f eye = {real.x, real.y, 2 * surroundings.waterZ - real.z};
    const Coord3f direction = {map.direction.x, map.direction.y, -map.direction.z};
    SetView(eye, direction, MODEL_UP);
    ModelViewPush();
    ModelViewSet(eye, direction);

    TArray<HGrModel>& models = map.renderModels;
    ASSERT(models.IsEmpty());
    const uint32_t reflected = GetReflected(surroundings);
    if (reflected & REFLECTS_AGENTS) models.Append(agentModels);
    if (reflected & REFLECTS_PROPS) PrRender(*map.props, MAP_VIS_REFLECTION, seconds, map.frameCount, models);
    if (reflected & REFLECTS_TERRAIN)
        TrnGetRenderModels(*map.terrain, map.vis->GetBits(), MAP_VIS_REFLECTION, models);
    SetOccluders(map);
    GrModelListSetCamera(models);

    models.Clear();
    ModelViewPop();
}

std::optional<uint32_t> MapRender(float seconds, TArray<HGrModel>& models, TArray<HGrModel>* extraModels) {
    return Render(IMapGet(), seconds, true, models, extraModels);
}

void MapRenderPreview(const MapCamera& camera, const HGrTexture& renderTarget) {
    MapRecord& map = IMapGet();
    const MapCamera before = map.camera;
    {
        const CJumpScope preview(map, camera);
        DrawPreview(map, renderTarget);
    }
    const CJumpScope back(map, before);
}
