// What the game asks of the map, and what it changes of its props.

#include "Base/Rtl/Log.h"
#include "Engine/Map/MapRecord.h"

namespace {

constexpr float PICK_DISTANCE = 25000;
constexpr uint32_t SURFACE_PLAIN = 4;
constexpr struct {
    EPrSurfaceClass modelClass;
    uint32_t surface;
} PROP_SURFACES[] = {{PR_CLASS_METAL, 28}, {PR_CLASS_WOOD, 40}, {PR_CLASS_STONE, 12}};

bool IsInside(Coord2f point, const RectF& rect) {
    return point.x >= rect.x0 && point.y >= rect.y0 && point.x <= rect.x1 && point.y <= rect.y1;
}

// A unit away from the edge. What is no number lands in a corner.
Coord2f MoveInside(Coord2f point, const RectF& rect) {
    const auto clamp = [](float value, float low, float high) {
        const float inset = std::min(high - low, 1.0f);
        return std::min(high - inset, std::max(low + inset, value));
    };
    return {clamp(point.x, rect.x0, rect.x1), clamp(point.y, rect.y0, rect.y1)};
}

TrnCircle MakeCircle(Coord2f center, float radius) { return {center, radius > 0 ? radius : 0}; }

template <class Change>
void ChangeProp(uint32_t propId, Change&& change) {
    PrLayer& props = *IMapGet().props;
    if (const std::optional<uint32_t> index = PrFindProp(props, propId)) change(props, *index);
}

}  // namespace

std::optional<PrFloor> MapRecord::FindFloor(uint32_t plane) const {
    if (plane == AGENT_PLANE_GROUND) return {};
    const PathProp prop = PathGetProp(*path, plane);
    if (prop.index >= PrGetCount(*props) || prop.layer == PATH_NONE) return {};
    return PrFloor{prop.index, prop.layer};
}

RectF MapGetRect() { return IMapGet().params.rect; }

MapCamera MapGetPreviewCamera() {
    return {IMapGet().mission.previewPosition, IMapGet().mission.previewTarget};
}

size_t MapGetStartPointCount(uint32_t type) { return IMapGet().mission.GetStartPointCount(type); }

const MapStartPoint* MapGetStartPoint(uint32_t type, size_t index) {
    return IMapGet().mission.GetStartPoint(type, index);
}

HGrTexture MapGetCubeMap(const Coord3f& point) { return CubeMapGetNearest(IMapGet().cubeMaps, point); }

HGrTexture MapGetGlobalCubeMap(uint32_t which) {
    return MapIsCreated() && which == MAP_CUBE_MAP_GLOBAL ? CubeMapGetGlobal(IMapGet().cubeMaps) : nullptr;
}

// The ground

std::optional<float> MapQueryAltitude(const AgentPoint& point, float radius, Coord3f* normal) {
    const MapRecord& map = IMapGet();
    if (normal) *normal = TRN_UP;
    if (PeIsLoaded(map.mesh)) return PeQueryAltitude(map.mesh, point);

    const RectF& rect = map.params.rect;
    TrnCircle circle = MakeCircle(point.Xy(), radius);
    if (!IsInside(circle.center, rect)) {
        LogPrintfThrottled(LOG_ERROR,
                           "MapQueryAltitude() invalid params point=(%f,%f,%u) mapRect=(%f,%f,%f,%f)",
                           point.x, point.y, point.plane, rect.x0, rect.y0, rect.x1, rect.y1);
        circle.center = MoveInside(circle.center, rect);
    }
    const std::optional<PrFloor> floor = map.FindFloor(point.plane);
    const std::optional<float> ground = TrnQueryAltitude(map.GetGround(), circle, floor ? nullptr : normal);
    if (!floor) return ground;
    const Coord3f under = {circle.center.x, circle.center.y, ground.value_or(0)};
    const auto z = PrQueryAltitude(*map.props, floor->propIndex, floor->floor, under, circle.radius);
    return z ? std::optional(std::min(*z, under.z)) : std::nullopt;
}

float MapGetAltitude(const AgentPoint& point, float radius) {
    return MapQueryAltitude(point, radius).value_or(0);
}

float MapGetTerrainAltitude(Coord2f point, float radius) {
    const TrnGround& ground = IMapGet().GetGround();
    if (!IsInside(point, ground.mapRect)) point = MoveInside(point, ground.mapRect);
    return TrnQueryAltitude(ground, MakeCircle(point, radius)).value_or(0);
}

Coord3f MapQueryGroundNormal(const AgentPoint& point, float radius) {
    if (point.plane != AGENT_PLANE_GROUND) return TRN_UP;
    return TrnQueryGeoCircle(IMapGet().GetGround(), MakeCircle(point.Xy(), radius));
}

uint32_t MapGetSurfaceType(const AgentPoint& point) {
    const MapRecord& map = IMapGet();
    if (const std::optional<PrFloor> floor = map.FindFloor(point.plane)) {
        const HModel& model = PrPropGetModel(*map.props, floor->propIndex);
        for (const auto& [modelClass, surface] : PROP_SURFACES)
            if (model && ModelGetClassFlags(model) & modelClass) return surface;
        return 0;
    }
    const std::optional<Coord2i> sample = TrnQueryTileCoord(map.GetGround(), point.Xy());
    if (!sample) return 0;
    const uint32_t surface = TrnMapGetTileFlags(map.GetGround(), *sample) & TRN_TILE_SURFACE_MASK;
    return surface ? surface : SURFACE_PLAIN;
}

// Rays

std::optional<MapHit> MapQueryIntersect(const Coord3f& start, const Coord3f& direction) {
    const MapRecord& map = IMapGet();
    float distance = PICK_DISTANCE;
    const std::optional<PrFloor> floor = PrQueryIntersect(*map.props, start, direction, distance);
    if (const std::optional<float> ground = TrnQueryIntersect(map.GetGround(), start, direction, distance))
        return MapHit{start + direction * *ground, AGENT_PLANE_GROUND};
    if (!floor) return {};
    return MapHit{start + direction * distance, PathFindPropMap(*map.path, floor->propIndex, floor->floor)};
}

std::optional<uint32_t> MapQueryPropHit(const Coord3f& start, const Coord3f& direction, float& distance) {
    const PrLayer& props = *IMapGet().props;
    std::optional<uint32_t> nearest;
    for (uint32_t index = 0; index < PrGetCount(props); ++index)
        if (PrQueryPropBounds(props, index, start, direction, distance) &&
            PrQueryPropGeometry(props, index, start, direction, distance))
            nearest = index;
    return nearest;
}

std::optional<float> MapQueryTerrainIntersect(const Coord3f& start, const Coord3f& direction,
                                              float distance) {
    return TrnQueryIntersect(IMapGet().GetGround(), start, direction, distance);
}

bool MapQueryTerrainLine(Coord2f from, Coord2f to, TArray<Coord3f>& vertices) {
    return TrnQueryLine(*IMapGet().terrain, from, to, vertices);
}

std::optional<float> MapQuerySight(const Coord3f& from, const Coord3f& to, uint32_t flags, float radius) {
    if (from == to) return {};
    const auto hitTerrain = [&from, &to] { return TrnQueryIntersectSimple(IMapGet().GetGround(), from, to); };
    return StQueryWithTerrain(IMapGet().sight, from, to, flags, radius, hitTerrain);
}

void MapSightSetEnabled(uint32_t propId, uint32_t state) { StSetEnabled(IMapGet().sight, propId, state); }

// The terrain's samples

Coord2f MapGetElementSize(EMapElement element) { return TrnGetElementSize(element); }
RectI MapGetTerrainVertexRect() { return TrnGetVertexRect(IMapGet().GetGround()); }

TrnVertices MapQueryTerrainVertices(const RectF& worldRect, uint32_t alignment) {
    return TrnQueryVertices(IMapGet().GetGround(), worldRect, alignment);
}

const TTrnGrid<float>& MapGetTerrainHeights() { return IMapGet().GetGround().heights; }
const TTrnGrid<uint8_t>& MapGetTerrainTileIds() { return IMapGet().GetGround().tileIds; }
std::span<const uint8_t> MapGetTerrainTiles() { return IMapGet().GetGround().tileFlags; }
std::span<const uint16_t> MapGetTerrainTileColors() { return TrnTexGetTileColors(*IMapGet().terrain); }
TrnLightMap MapQueryTerrainLight(Coord2i sample) { return TrnTexLightGet(*IMapGet().terrain, sample); }
const CMapVisBits& MapVisGetBits() { return IMapGet().vis->GetBits(); }

// Paths

size_t MapWalkPath(const AgentPoint& start, Coord2f motion, EPathWalk mode, std::span<AgentPoint> points) {
    return RouteWalk(*IMapGet().path, IMapGet().mesh, start, motion, mode, points);
}

size_t MapFindPath(const AgentPoint& start, const AgentPoint& goal, float maxLength,
                   std::span<AgentPoint> points) {
    return RouteFind(*IMapGet().path, IMapGet().mesh, start, goal, maxLength, points);
}

float MapGetPathLength(const AgentPoint& start, const AgentPoint& goal, float maxLength, bool isStraight) {
    return RouteGetLength(*IMapGet().path, start, goal, maxLength, isStraight);
}

PathContact MapQueryObstacle(Coord2f start, Coord2f motion, float radius, const RectF& sweep) {
    return PathQueryObstacle(*IMapGet().path, start, motion, radius, sweep);
}

bool MapPathValidatePoint(const AgentPoint& point) { return PathValidatePoint(*IMapGet().path, point); }
bool MapPathLocatePoint(AgentPoint& point) { return PathLocatePoint(*IMapGet().path, point); }
bool MapPathIsSynced() { return PathIsSynced(*IMapGet().path); }

// Props

void MapPropSetPathEnabled(uint32_t propId, uint32_t subIndex, bool enable) {
    ChangeProp(propId, [&](PrLayer&, uint32_t index) {
        PathState& path = *IMapGet().path;
        if (const uint32_t plane = PathFindPropMap(path, index, subIndex); plane != AGENT_PLANE_GROUND)
            (enable ? PathMapEnable : PathMapDisable)(path, plane);
    });
}

void MapPropPlaySequence(uint32_t propId, uint32_t sequence, uint32_t flags) {
    ChangeProp(propId,
               [&](PrLayer& props, uint32_t index) { PrPropPlaySequence(props, index, sequence, flags); });
}

void MapPropSetColor(uint32_t propId, const GrColorAdjust& color) {
    if (!std::isfinite(color.brightness + color.contrast + color.hue + color.saturation + color.value))
        return;
    ChangeProp(propId, [&](PrLayer& props, uint32_t index) { PrPropSetColor(props, index, color); });
}

void MapPropSetCallback(uint32_t propId, uint32_t token, PrPainter painter) {
    ChangeProp(propId,
               [&](PrLayer& props, uint32_t index) { PrPropSetCallback(props, index, token, painter); });
}

void MapPropRestoreTexture(uint32_t propId, uint32_t blitSlot) {
    ChangeProp(propId, [&](PrLayer& props, uint32_t index) { PrPropRestoreTexture(props, index, blitSlot); });
}

FilePath MapPropGetModelName(uint32_t propIndex) {
    const PrLayer& props = *IMapGet().props;
    return PrPropGetModel(props, propIndex) ? PrPropGetModelName(props, propIndex) : FilePath();
}
