#include "Engine/Map/MapOverlayList.h"

#include <numbers>

#include "Engine/Gr/Scene/GrTransform.h"
#include "Engine/Map/MapRecord.h"

namespace {

constexpr Coord3f LIFT = {0, 0, -0.5f};

TrnQuad GetCorners(const CMapOverlay& overlay) {
    const Coord2f ahead = overlay.direction, right = {ahead.y, -ahead.x};
    const auto place = [&](float x, float y) { return overlay.position.Xy() + right * x + ahead * y; };
    const auto [x0, y0, x1, y1] = overlay.extent;
    return {place(x0, y0), place(x0, y1), place(x1, y1), place(x1, y0)};
}

void ShowTriangles(const HGrDynaset& dynaset, const TArray<Coord3f>& triangles) {
    std::ranges::copy(triangles, GrDynasetLockVertices<Coord3f>(dynaset, triangles.Count()).begin());
    const GrBound bound = GrBoundCompute(triangles.data(), triangles.Count(), sizeof(Coord3f));
    GrDynasetUnlockVertices(dynaset, bound.center - bound.extent, bound.center + bound.extent);
}

HGrGeometry FindGroundMesh(CTerrain& terrain, CMapOverlay& overlay) {
    const bool isNew =
        overlay.isRound
            ? TrnQueryGeoMeshCircle(terrain, {overlay.position.Xy(), overlay.GetRadius()}, overlay.ground)
            : TrnQueryGeoMeshQuad(terrain, GetCorners(overlay), overlay.ground);
    if (overlay.ground.IsEmpty()) return nullptr;
    if (!overlay.groundMesh) overlay.groundMesh = GrDynasetCreate(GR_FVF_POSITION);
    if (isNew) ShowTriangles(overlay.groundMesh, overlay.ground);
    return overlay.groundMesh;
}

HGrGeometry FindMesh(MapRecord& map, CMapOverlay& overlay) {
    const std::optional<PrFloor> floor = map.FindFloor(overlay.position.plane);
    if (!floor) return FindGroundMesh(*map.terrain, overlay);

    const HModel& prop = PrPropGetModel(*map.props, floor->propIndex);
    overlay.isStale = !prop;  // until it has been seen
    if (!prop) return overlay.mesh;
    const TrnQuad corners = GetCorners(overlay);
    const Coord2f middle = (corners[0] + corners[2]) * 0.5f;
    ModelQueryCollision(prop, {middle.x, middle.y, MapGetTerrainAltitude(middle)}, floor->floor + 1,
                        overlay.GetRadius(), overlay.floorMesh, overlay.floorChecksum);
    return overlay.floorMesh;
}

void Rebuild(MapRecord& map, CMapOverlay& overlay) {
    overlay.isStale = false;
    const HGrGeometry mesh = FindMesh(map, overlay);
    if (mesh == overlay.mesh) return;
    overlay.mesh = mesh;
    overlay.model = mesh ? GrModelCreate({{mesh, overlay.material}}) : nullptr;
    if (!overlay.model) return;
    const CGrTransformScope world(GR_TRANSFORM_WORLD);
    GrTransformIdentity(GR_TRANSFORM_WORLD);
    GrTransformTranslate(GR_TRANSFORM_WORLD, LIFT);
    GrModelSetTransform(overlay.model, 0);
}

// What a pulse leaves of something: from 1 down to 1 − depth. Its three parameters follow each other.
float GetPulse(const CMapOverlay::Layer& layer, EMapOverlayParam first, double seconds) {
    const float depth = layer.params[first], phase = layer.params[first + 1],
                frequency = layer.params[first + 2];
    return 1 - float(std::sin((seconds + phase) * frequency * 2 * std::numbers::pi) + 1) * depth / 2;
}

// From a place in the view to the layer's texture.
void SetTexTransform(const CMapOverlay& overlay, const CMapOverlay::Layer& layer, double seconds) {
    constexpr float SCALE_MIN = 1e-3f;
    Coord2f ahead = overlay.direction;
    if (layer.flags & MAP_OVERLAY_ROTATES) {
        const double radians = seconds * layer.params[MAP_OVERLAY_RADIANS_PER_SECOND];
        ahead = {float(std::sin(radians)), float(std::cos(radians))};
    }
    float scale = overlay.scale;
    if (layer.flags & MAP_OVERLAY_SCALE_PULSE) scale *= GetPulse(layer, MAP_OVERLAY_SCALE_DEPTH, seconds);
    scale = std::max(SCALE_MIN, scale);
    const Coord2f size = {overlay.extent.Width() * scale, overlay.extent.Height() * scale};
    const TrnQuad corners = GetCorners(overlay);
    const Coord2f middle = (corners[0] + corners[2]) * 0.5f;

    GrTransformIdentity(GR_TRANSFORM_TEXTURE);
    GrTransformScaleAt(GR_TRANSFORM_TEXTURE, {1 / size.x, (overlay.isRound ? 1 : -1) / size.y, 1},
                       {0.5f, 0.5f, 0});
    GrTransformMultiply(GR_TRANSFORM_TEXTURE, {ahead.y, -ahead.x, 0, 0}, {ahead.x, ahead.y, 0, 0},
                        {0, 0, 1, 0});
    GrTransformTranslate(GR_TRANSFORM_TEXTURE, {-middle.x, -middle.y, 0});
    GrTransformApplyInverseView(GR_TRANSFORM_TEXTURE);
}

void Animate(const CMapOverlay& overlay, double seconds) {
    const auto [r, g, b, a] = overlay.color;
    uint32_t alpha = a;
    for (uint32_t i = 0; i < overlay.layers.Count(); ++i) {
        const CMapOverlay::Layer& layer = overlay.layers[i];
        if (layer.flags & MAP_OVERLAY_ALPHA_PULSE)
            alpha = MathRoundToInt(a * GetPulse(layer, MAP_OVERLAY_ALPHA_DEPTH, seconds));
        SetTexTransform(overlay, layer, seconds);
        GrModelSetTexTransform(overlay.model, i);
    }
    GrModelSetColor(overlay.model, alpha << 24 | r << 16 | g << 8 | b);
}

bool IsShown(const CMapOverlay& overlay) {
    return !overlay.isHidden && overlay.color.a && MapIsPlace({overlay.position.x, overlay.position.y, 0}) &&
           overlay.extent.Width() > 0 && overlay.extent.Height() > 0 && std::isfinite(overlay.GetRadius());
}

}  // namespace

void CMapOverlayList::Add(CMapOverlay& overlay) {
    if (m_list.IsEmpty()) m_seconds = 0;
    m_list.LinkTail(overlay);
}

void CMapOverlayList::Invalidate() {
    for (CMapOverlay& overlay : m_list) overlay.isStale = true;
}

void CMapOverlayList::Render(MapRecord& map, float seconds, TArray<HGrModel>& models) {
    m_seconds += seconds;
    const CGrTransformScope texture(GR_TRANSFORM_TEXTURE);
    for (CMapOverlay& overlay : m_list) {
        if (!IsShown(overlay)) continue;
        if (overlay.isStale) Rebuild(map, overlay);
        if (!overlay.model) continue;
        Animate(overlay, m_seconds);
        models.Add(overlay.model);
    }
}
