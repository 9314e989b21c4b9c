#include "Sandbox/Content/Places/Layout.h"

#include "Engine/Map/Base/CellWindow.h"
#include "Sandbox/Content/Cover/Cover.h"
#include "Sandbox/Content/Paint/NoiseField.h"
#include "Sandbox/Content/Scenery/Contours.h"

namespace {

constexpr float SPOT_ROOM = 150;
constexpr uint32_t LAMPLIGHT = 0xFFB060, FIRELIGHT = 0xFF8030;

Coord2f GetXy(const MapPropDesc& prop) { return {prop.position.x, prop.position.y}; }

// Converts from a prop's frame to the world.
Coord2f GetInWorld(const MapPropDesc& prop, Coord2f point) {
    const Coord2f x = LayoutGetWay(prop.turnRadians), y = {-x.y, x.x};
    return GetXy(prop) + (x * point.x + y * point.y) * prop.scale;
}

// An upright occluder above the line through the prop's centre to `end`.
Occluder GetOccluder(const MapPropDesc& prop, Coord2f end, float top) {
    const auto getCorner = [&](float side, float height) {
        const Coord2f at = GetInWorld(prop, end * side);
        return Coord3f{at.x, at.y, prop.position.z - height * prop.scale};
    };
    // Extends into the ground, since bounding boxes do too.
    constexpr float depth = 150;
    return {getCorner(-1, -depth), getCorner(1, -depth), getCorner(1, top), getCorner(-1, top)};
}

// The walls of a house hide what is behind them, and the ridge what is behind the roof.
void AddHouse(const MapPropDesc& house, const PropOutline& outline, TArray<Occluder>& occluders) {
    const TerrainCaster &walls = outline.casters[0], &roof = outline.casters[1];
    const Coord2f x = {walls.halfSize.x, 0}, y = {0, walls.halfSize.y};
    const bool isRidgeAlongX = roof.turnRadians == 0;
    occluders.Add(GetOccluder(house, x, isRidgeAlongX ? roof.top : walls.top));
    occluders.Add(GetOccluder(house, y, isRidgeAlongX ? walls.top : roof.top));
}

// Closes water that is deeper than the waist. The paths alone would include each tile with a shallow corner.
void CloseDeepWater(MapDesc& map) {
    constexpr float WAIST = 36;
    constexpr size_t SHAPE_POINTS_MAX = 255;
    for (const Contour& edge : ContoursTrace(map.ground, WAIST)) {
        CollShape points;
        const auto add = [&](Coord2f at) {
            const CollPoint point = {MathRoundToInt(at.x), MathRoundToInt(at.y)};
            if (points.IsEmpty() || points.Top().x != point.x || points.Top().y != point.y) points.Add(point);
        };
        // Extends lines beyond the map's edge, so that players can't walk around their ends.
        const auto addBeyond = [&](Coord2f end, Coord2f before) {
            if (!edge.isLoop) add(end + MathNormalize(end - before) * XY_DIST);
        };
        if (edge.points.Count() < 2) continue;
        addBeyond(edge.points[0], edge.points[1]);
        std::ranges::for_each(edge.points, add);
        addBeyond(edge.points.Top(), edge.points[edge.points.Count() - 2]);
        if (edge.isLoop) add(edge.points[0]);
        for (size_t first = 0; first + 1 < points.Count(); first += SHAPE_POINTS_MAX - 1)
            map.collisionLines.Add(CollShape(
                std::span(points).subspan(first, std::min(SHAPE_POINTS_MAX, points.Count() - first))));
    }
}

}  // namespace

CLayout::CLayout(const PlaceInfo& place, LandPlan landPlan) : plan(std::move(landPlan)), m_place(place) {
    KeepClear(place.start.at, SPOT_ROOM);
    for (const PlaceSpot& spot : place.spots) KeepClear(spot.at, SPOT_ROOM);
}

const PropOutline& CLayout::GetOutline(FileId model) {
    if (!m_outlines.contains(model)) m_outlines[model] = PropGetOutline(model);
    return m_outlines[model];
}

MapPropDesc& CLayout::Put(FileId model, Coord2f at, float facingRadians, float scale) {
    KeepClear(at, scale * MathLength(GetOutline(model).halfSize));
    return m_props.Emplace(MapPropDesc{model, {at.x, at.y, 0}, facingRadians - PLACE_NORTH, scale});
}

void CLayout::PutLantern(Coord2f at) { Put(PROP_LANTERN, at, 0).flags = PR_FLAG_NO_SIGHT; }

void CLayout::PutBanner(Coord2f at, float facingRadians, FileId cloth) {
    MapPropDesc& banner = Put(PROP_BANNER, at, facingRadians);
    banner.texture = cloth;
    banner.flags = PR_FLAG_NO_IMPOSTOR | PR_FLAG_NO_SIGHT;
}

MapPropDesc& CLayout::Build(FileId model, Coord2f at, float facingRadians, std::optional<ELandTile> tile) {
    plan.plots.Add({.at = at,
                    .halfSize = GetOutline(model).halfSize,
                    .turnRadians = facingRadians - PLACE_NORTH,
                    .tile = tile});
    return Put(model, at, facingRadians);
}

void CLayout::BuildRow(Coord2f from, Coord2f to, std::initializer_list<FileId> models) {
    const Coord2f along = MathNormalize(to - from), left = {-along.y, along.x};
    float spare = MathLength(to - from);
    for (const FileId model : models) spare -= 2 * GetOutline(model).halfSize.x;
    ASSERT(spare >= 0);
    // A gap that is too narrow for a player and the camera isn't a passage.
    constexpr float PASSAGE = 110, CRACK = 17;
    const float even = spare / float(models.size()), gap = even < PASSAGE ? std::min(even, CRACK) : even;
    for (float way = (spare - gap * float(models.size() - 1)) / 2; const FileId model : models) {
        const Coord2f half = GetOutline(model).halfSize;
        Build(model, from + along * (way + half.x) - left * (half.y + 12 + Vary(12)),
              LayoutGetRadians(left) + Vary(0.03f));
        way += 2 * half.x + gap;
    }
}

void CLayout::BuildBeds(Coord2f at, Coord2i count) {
    constexpr Coord2f BED = {PROP_CROP_LENGTH, 130};
    const Coord2f half = {BED.x * float(count.x) / 2, BED.y * float(count.y) / 2};
    plan.plots.Add({.at = at, .halfSize = half, .tile = LAND_TILE_EARTH});
    MapForEachCell({0, 0, count.x, count.y}, [&](Coord2i bed) {
        const Coord2f middle = {BED.x * (float(bed.x) + 0.5f), BED.y * (float(bed.y) + 0.5f)};
        Put(PROP_CROP + (2 * bed.y >= count.y), at - half + middle, bed.x % 2 ? PLACE_NORTH : PLACE_SOUTH);
    });
}

void CLayout::BuildBridge(Coord2f at, float height) {
    constexpr float LANDING = 70;
    for (const float side : {-1.0f, 1.0f})
        plan.plots.Add({.at = at + Coord2f{side * (PROP_BRIDGE_LENGTH / 2 + LANDING), 0},
                        .halfSize = {LANDING, 130},
                        .height = height});
    MapPropDesc& bridge = Put(PROP_BRIDGE, at, PLACE_EAST);
    bridge.position.z = -height;
    bridge.id = PLACE_ID_BRIDGE;
}

void CLayout::PutLine(FileId model, float pieceLength, Coord2f from, Coord2f to) {
    const int32_t count = std::max(MathRoundToInt(MathLength(to - from) / pieceLength), 1);
    const Coord2f step = (to - from) * (1 / float(count));
    for (int32_t i = 0; i < count; ++i)
        Put(model, from + step * (float(i) + 0.5f), LayoutGetRadians(step) + MATH_PI / 2,
            MathLength(step) / pieceLength);
}

void CLayout::PutFence(std::initializer_list<Coord2f> corners) {
    for (const Coord2f* to = corners.begin() + 1; to != corners.end(); ++to)
        PutLine(PROP_FENCE, PROP_FENCE_LENGTH, to[-1], *to);
}

void CLayout::MakeLand() { m_land = LandMake(plan); }

bool CLayout::HasRoom(Coord2f at, float radius) const {
    constexpr float SLOPE_MAX = 0.6f, DRY_HEIGHT = 28;
    if (m_land.Sample(m_land.roadDistance, at) < radius || m_land.Sample(m_land.plotDistance, at) < radius ||
        m_land.Sample(m_land.slope, at) > SLOPE_MAX || m_land.GetHeight(at) < DRY_HEIGHT)
        return false;
    return std::ranges::none_of(m_taken, [&](const LandKnot& taken) {
        return MathLengthSq(taken.at - at) < (taken.radius + radius) * (taken.radius + radius);
    });
}

void CLayout::Plant(std::span<const FileId> models, Coord2f at, float room) {
    if (!HasRoom(at, room)) return;
    const FileId model = models[m_random.GetRange(0, int32_t(models.size()) - 1)];
    const float facingRadians = Vary(MATH_PI);
    MapPropDesc& prop = Put(model, at, facingRadians, 1.05f + Vary(0.25f));
    prop.up = {Vary(0.05f), Vary(0.05f), -1};
}

void CLayout::PlantClump(std::span<const FileId> models, Coord2f at, float radius, uint32_t tries,
                         float room) {
    for (uint32_t i = 0; i < tries; ++i) {
        const Coord2f way = LayoutGetWay(2.4f * float(i) + Vary(0.7f));
        Plant(models, at + way * (radius * std::sqrt(float(i) / float(tries))), room);
    }
}

void CLayout::PlantWoods(float spacing, float firHeight) {
    constexpr float EDGE = 260;
    for (float y = plan.rect.y0; y < plan.rect.y1; y += spacing)
        for (float x = plan.rect.x0; x < plan.rect.x1; x += spacing) {
            const Coord2f at = {x + Vary(0.4f * spacing), y + Vary(0.4f * spacing)};
            const float outside = m_land.Sample(m_land.woodDistance, at),
                        stand = NoiseField(at * (1.0f / 1500), plan.seed);
            if (outside > EDGE) continue;
            if (outside > 0)
                Plant(LAYOUT_BUSHES, at, 50);
            else if (Vary(1) > 0.88f)
                Plant(LAYOUT_ROCKS, at, 150);
            else if (m_land.GetHeight(at) + 350 * stand > firHeight)
                Plant(LAYOUT_FIRS, at, 130);
            else
                Plant(outside + 600 * stand > -0.5f * EDGE ? LAYOUT_BIRCHES : LAYOUT_OAKS, at, 110);
        }
}

void CLayout::Fell(Coord2f at, float radius) {
    m_props.RemoveIf([&](const MapPropDesc& prop) {
        const bool isTree = std::ranges::any_of(
            std::initializer_list<std::span<const FileId>>{LAYOUT_OAKS, LAYOUT_BIRCHES, LAYOUT_FIRS},
            [&](std::span<const FileId> models) { return std::ranges::count(models, prop.model) > 0; });
        return isTree && MathLength(Coord2f{prop.position.x, prop.position.y} - at) < radius;
    });
}

void CLayout::LineRoad(size_t road, float spacing, float verge,
                       const std::function<void(Coord2f, float)>& put) {
    const LandCurve& course = m_land.roadCourses[road];
    float way = spacing / 2, side = 1;
    for (size_t i = 1; i < course.Count(); ++i) {
        const Coord2f step = course[i].at - course[i - 1].at, along = MathNormalize(step);
        if ((way += MathLength(step)) < spacing) continue;
        way = 0, side = -side;
        put(course[i].at + Coord2f{-along.y, along.x} * (side * (course[i].radius + verge)),
            LayoutGetRadians(along));
    }
}

TArray<TerrainCaster> CLayout::GetCasters() {
    TArray<TerrainCaster> casters;
    for (const MapPropDesc& prop : m_props)
        for (const TerrainCaster& own : GetOutline(prop.model).casters)
            casters.Add({own.shape, GetInWorld(prop, own.at), own.halfSize * prop.scale,
                         own.bottom * prop.scale, own.top * prop.scale, own.turnRadians + prop.turnRadians});
    return casters;
}

MapDesc CLayout::Finish(const SceneryPlan& scenery) {
    MapDesc map = {
        .fileId = m_place.fileId, .ground = m_land.ground, .props = m_props, .coverHeight = COVER_HEIGHT};
    CoverPlan coverPlan = {.clearings = m_taken};
    for (MapPropDesc& prop : map.props) {
        const Coord2f at = GetXy(prop);
        if (prop.position.z == 0) prop.position = map.OnGround(at);
        if (prop.model == PROP_LANTERN)
            map.lights.Add({map.OnGround(at, PROP_LANTERN_HEIGHT), LAMPLIGHT, 0.5f, 40, 260});
        if (prop.model == PROP_FORGE)
            map.lights.Add({map.OnGround(GetInWorld(prop, {0, 60}), 80), FIRELIGHT, 1, 60, 300});
        if (prop.model == PROP_WALL)
            map.occluders.Add(GetOccluder(prop, {PROP_WALL_LENGTH / 2, 0}, PROP_WALL_HEIGHT));
        if (prop.model >= PROP_HOUSE && prop.model <= PROP_HALL)
            AddHouse(prop, GetOutline(prop.model), map.occluders);
        if (prop.model == PROP_MOSAIC || prop.model == PROP_ROTUNDA)
            coverPlan.bare.Add({at, prop.scale * GetOutline(prop.model).halfSize.x + 50});
    }
    const Cover cover = CoverMake(m_land, coverPlan);
    TArray<TerrainCaster> casters = GetCasters();
    casters.Append(cover.casters);
    TerrainCastShadows(map.ground, casters);
    if (!cover.chunk.IsEmpty()) map.chunks.Add({MAP_CHUNK_ZONES, cover.chunk, cover.files});
    SceneryAdd(map, scenery);
    CloseDeepWater(map);

    map.mission.startPoints[0] = {{m_place.start.at, m_place.start.facingRadians}};
    map.cubeMaps = {map.OnGround(m_place.start.at, 200)};
    for (const PlaceSpot& spot : m_place.spots) {
        map.spots.Add({std::string(spot.name), {spot.at.x, spot.at.y, spot.plane}});
        if (spot.name.starts_with("exit")) map.locations[0].Add({spot.at, SPOT_ROOM, spot.facingRadians});
    }
    return map;
}
