// What the map answers about rays and altitudes, against a plain test of every triangle.
#include <gtest/gtest.h>

#include "Engine/Gr/Scene/GrModelObject.h"
#include "Engine/Gr/Scene/IGrGeoset.h"
#include "Engine/Map/MapRecord.h"
#include "Engine/Map/Props/PrLayer.h"
#include "Engine/Model/Anim/ModelMatrix.h"
#include "Engine/Model/Data/ModelCache.h"
#include "Engine/Model/ModelObject.h"
#include "Sandbox/Content/Places/Places.h"
#include "Tests/Engine/Map/Fixture/MapStage.h"

namespace {

constexpr float REACH = 9000, TOLERANCE = 0.5f;
// Even without a radius an altitude is that of a small footprint.
constexpr float ALTITUDE_TOLERANCE = 2;
constexpr Coord3f DOWNWARDS = {0, 0, 1};

using Triangle = std::array<Coord3f, 3>;

// To the nearest that faces the ray, or REACH.
float Cast(std::span<const Triangle> triangles, const Coord3f& origin, const Coord3f& direction) {
    float nearest = REACH;
    for (const auto& [a, b, c] : triangles) {
        const Coord3f normal = MathCross(b - a, c - a), aside = MathCross(origin - a, direction);
        const float facing = -MathDot(normal, direction);
        const float u = MathDot(c - a, aside), v = -MathDot(b - a, aside),
                    distance = MathDot(origin - a, normal);
        if (facing > 0 && u >= 0 && v >= 0 && u + v <= facing && distance >= 0)
            nearest = std::min(nearest, distance / facing);
    }
    return nearest;
}

void AddGeoset(TArray<Triangle>& triangles, const CGrGeoset& geoset, std::span<const GrMatrix> matrices) {
    const DdiGeoset& data = geoset.GetData();
    TArray<Coord3f> points;
    for (size_t group = 0; group < geoset.GetGroupVertexCounts().size(); ++group)
        for (uint32_t count = geoset.GetGroupVertexCounts()[group]; count; --count) {
            Coord3f point;
            std::memcpy(&point, &data.vertices[points.Count() * GrVertexSize(data.fvf)], sizeof point);
            points.Add(matrices[group].Point(point));
        }
    for (size_t first = 0; first < data.indices.size(); first += 3)
        triangles.Add(
            {points[data.indices[first]], points[data.indices[first + 1]], points[data.indices[first + 2]]});
}

void AddDrawn(TArray<Triangle>& triangles, const HGrModel& handle) {
    CGrModel& model = *HandleGetObject(handle);
    model.combiner.Update();
    for (uint32_t index = 0; index < model.submodels.Count(); ++index)
        if (model.submodels[index].isVisible && model.GetGeometry(index).GetIdType() == DDI_ID_GEOSET)
            AddGeoset(triangles, static_cast<const CGrGeoset&>(model.GetGeometry(index)),
                      model.combiner.GetMatrices(index));
}

void AddFloors(TArray<Triangle>& triangles, const HModel& handle) {
    const CModel& model = IModelGet(handle);
    const GrMatrix placement = ModelMatrixScale(model.GetPlacement(), model.scale);
    for (uint32_t floor = 0; floor < model.geometry->data.collisionMeshes.Count(); ++floor)
        if (const HGrGeoset geoset = model.geometry->GetCollisionGeoset(floor))
            AddGeoset(triangles, *HandleGetObject(geoset), {&placement, 1});
}

void AddTerrain(TArray<Triangle>& triangles) {
    const TTrnGrid<float>& heights = MapGetTerrainHeights();
    const RectF rect = MapGetRect();
    const auto at = [&](int32_t x, int32_t y) {
        return Coord3f{rect.x0 + x * XY_DIST, rect.y1 - y * XY_DIST, heights[{x, y}]};
    };
    for (int32_t y = 0; y < heights.GetDims().y; ++y)
        for (int32_t x = 0; x < heights.GetDims().x; ++x) {
            triangles.Add({at(x, y), at(x + 1, y), at(x, y + 1)});
            triangles.Add({at(x, y + 1), at(x + 1, y), at(x + 1, y + 1)});
        }
}

struct Picks : testing::TestWithParam<EPlace>, CMapStage {};
INSTANTIATE_TEST_SUITE_P(, Picks, testing::Values(PLACE_TOWN, PLACE_COUNTRY, PLACE_ARENA));

TEST_P(Picks, AndAltitudesEqualATestOfEveryTriangle) {
    constexpr int RAYS = 12;
    const PlaceInfo& place = PLACES[GetParam()];
    MapCreate(place.fileId);
    TArray<Triangle> terrain;
    AddTerrain(terrain);
    CRandom random(1);
    const auto scatter = [&](float reach) { return reach * (2 * random.GetFloat() - 1); };
    int propHits = 0;

    for (const PlaceSpot& spot : place.spots) {
        const Coord3f target = {spot.at.x, spot.at.y, MapGetTerrainAltitude(spot.at)};
        const MapCamera camera = {target + Coord3f{scatter(300), -400, -900}, target};
        for (int frame = 0; frame < 2; ++frame) Frame(camera, 0.5f);
        const PrLayer& props = *IMapGet().props;
        TArray<Triangle> drawnProps, floors;
        for (uint32_t index = 0; index < PrGetCount(props); ++index) {
            const Prop& prop = props.Get(index);
            for (const HGrModel& model : props.GetDrawn(prop)) AddDrawn(drawnProps, model);
            if (prop.model) AddFloors(floors, prop.model);
        }

        const Coord3f above = target - DOWNWARDS * 2000;
        EXPECT_NEAR(MapGetAltitude({spot.at.x, spot.at.y, spot.plane}),
                    above.z + Cast(spot.plane ? floors : terrain, above, DOWNWARDS), ALTITUDE_TOLERANCE)
            << spot.name;
        for (int ray = 0; ray < RAYS; ++ray) {
            const Coord3f direction =
                MathNormalize(target + Coord3f{scatter(350), scatter(350), 0} - camera.position);
            float distance = REACH;
            propHits += MapQueryPropHit(camera.position, direction, distance).has_value();
            EXPECT_NEAR(distance, Cast(drawnProps, camera.position, direction), TOLERANCE) << spot.name;

            const std::optional<MapHit> ground = MapQueryIntersect(camera.position, direction);
            EXPECT_NEAR(
                ground ? MathLength(ground->point - camera.position) : REACH,
                std::min(Cast(terrain, camera.position, direction), Cast(floors, camera.position, direction)),
                TOLERANCE)
                << spot.name;
        }
    }
    EXPECT_TRUE(propHits > 5 || GetParam() == PLACE_ARENA);  // which is all but empty
}

}  // namespace
