#include "Sandbox/Content/Places/Places.h"

#include <gtest/gtest.h>

#include "Tests/Engine/Map/Fixture/MapStage.h"

namespace {

// Where a player's clicks lead him: a route is cut to a few points, and asked for again from its end.
AgentPoint Walk(AgentPoint from, const AgentPoint& to) {
    constexpr int32_t ROUTES_MAX = 50;
    constexpr float LENGTH_MAX = 1e5f;
    for (int32_t route = 0; route < ROUTES_MAX; ++route) {
        std::array<AgentPoint, 9> points;
        const size_t count = MapFindPath(from, to, LENGTH_MAX, points);
        if (!count || points[count - 1] == from) break;
        from = points[count - 1];
    }
    return from;
}

AgentPoint GetPoint(const PlaceSpot& spot) { return {spot.at.x, spot.at.y, spot.plane}; }

bool CanWalk(const PlaceSpot& from, const PlaceSpot& to) {
    const AgentPoint end = Walk(GetPoint(from), GetPoint(to));
    return MathLength(end.Xy() - to.at) < 1 && end.plane == to.plane;
}

}  // namespace

TEST(Places, EverySpotIsReachedOnFootAndOnlyThroughTheGates) {
    CMapStage stage;
    const char* const beyondGate[PLACE_COUNT] = {"before the gate", nullptr, "red team", nullptr};
    for (size_t i = 0; i < PLACE_COUNT; ++i) {
        const PlaceInfo& place = PLACES[i];
        SCOPED_TRACE(place.name);
        MapCreate(place.fileId);
        ASSERT_EQ(MapGetStartPointCount(0), 1u);  // or it is the plain that stands in for a broken map
        EXPECT_TRUE(MapPathIsSynced());
        for (const PlaceSpot& spot : place.spots) EXPECT_TRUE(CanWalk(place.start, spot)) << spot.name;

        if (!beyondGate[i]) continue;
        MapPropSetPathEnabled(PLACE_ID_GATE, 0, false);
        EXPECT_FALSE(CanWalk(place.start, place.GetSpot(beyondGate[i])));
    }
}

TEST(Places, AGateBlocksSightOnlyWhileItIsShut) {
    constexpr uint32_t OPEN = 1, SHUT = 2;
    constexpr float EYE_HEIGHT = 60;
    const struct {
        EPlace place;
        EPlacePropId gate;
        Coord2f outside, inside;
    } gates[] = {{PLACE_TOWN, PLACE_ID_GATE, {-1900, 0}, {-1100, 0}},
                 {PLACE_ARENA, PLACE_ID_GATE, {-1750, 0}, {-700, 0}},
                 {PLACE_ARENA, PLACE_ID_SECOND_GATE, {1750, 0}, {700, 0}}};
    const auto getEye = [](Coord2f at) {
        return Coord3f{at.x, at.y, MapGetTerrainAltitude(at) - EYE_HEIGHT};
    };
    CMapStage stage;
    for (const auto& [place, gate, outside, inside] : gates) {
        SCOPED_TRACE(testing::Message() << PLACES[place].name << ", gate " << gate);
        MapCreate(PLACES[place].fileId);
        const Coord3f from = getEye(outside), to = getEye(inside);
        const auto isBlocked = [&] {
            return MapQuerySight(from, to, ST_FLAG_SIGHT | ST_FLAG_TERRAIN).has_value();
        };
        EXPECT_FALSE(isBlocked());
        MapSightSetEnabled(gate, SHUT);
        EXPECT_TRUE(isBlocked());
        MapSightSetEnabled(gate, OPEN);
        EXPECT_FALSE(isBlocked());
    }
}

TEST(Places, TheRiverIsCrossedAtTheFordAndNotBesideIt) {
    constexpr Coord2f ACROSS = {600, 0}, UPSTREAM = {0, 1000};
    CMapStage stage;
    MapCreate(PLACES[PLACE_TOWN].fileId);
    const auto getDetour = [&](Coord2f at) {
        const Coord2f west = at - ACROSS, east = at + ACROSS;
        return MapGetPathLength({west.x, west.y}, {east.x, east.y}, 1e5f, false) / (2 * ACROSS.x);
    };
    const Coord2f ford = PLACES[PLACE_TOWN].GetSpot("ford").at;
    EXPECT_LT(getDetour(ford), 1.1f);
    EXPECT_GT(getDetour(ford + UPSTREAM), 1.4f);
}

TEST(Places, NobodyWadesUntilHeIsUnderWater) {
    constexpr float CHEST = 55, STEP = 607;
    CMapStage stage;
    for (const EPlace place : {PLACE_TOWN, PLACE_COUNTRY}) {
        MapCreate(PLACES[place].fileId);
        const RectF rect = MapGetRect();
        for (float y = rect.y0 + STEP; y < rect.y1; y += STEP)
            for (float x = rect.x0 + STEP; x < rect.x1; x += STEP) {
                if (MapGetTerrainAltitude({x, y}) < CHEST) continue;
                const AgentPoint end = Walk(GetPoint(PLACES[place].start), {x, y});
                if (end.plane != AGENT_PLANE_GROUND) continue;  // the jetty
                EXPECT_LT(MapGetTerrainAltitude(end.Xy()), CHEST)
                    << PLACES[place].name << " " << end.x << " " << end.y;
            }
    }
}
