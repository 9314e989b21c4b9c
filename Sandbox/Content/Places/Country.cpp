// The Tessel Downs. The road from the town passes a hamlet under its windmill, crosses the brook that leaves
// the lake, and forks: north to the jetty and up to the Broken Rotunda, east through the wood to the Proving
// Yard.
#include "Sandbox/Content/Places/Layout.h"

namespace {

constexpr Coord2f HAMLET = {-5400, -2600}, MILL = {-4700, -1050}, BRIDGE = {-2500, -2500},
                  CROSSROADS = {-300, -2200};
constexpr Coord2f JETTY = {-600, 800}, CLEARING = {4500, -3300}, RUIN = {5200, 3800},
                  STONE_RING = {-5800, 3600};
constexpr float BRIDGE_LEVEL = 66, JETTY_LEVEL = 22, RUIN_LEVEL = 800;
enum ERoad { WEST_ROAD, EAST_ROAD, RUIN_ROAD, JETTY_LANE, MILL_LANE };

enum : FileId { WHOLE_COLUMN = PROP_COLUMN, BROKEN_COLUMN, FALLEN_COLUMN };

LandRoad Road(float radius, std::initializer_list<Coord2f> points) {
    LandRoad road;
    for (const Coord2f at : points) road.curve.Add({at, radius});
    return road;
}

LandPlan PlanLand() {
    constexpr float EDGE = 4 * CHUNK_DIMS;
    return {
        .rect = {-EDGE, -EDGE, EDGE, EDGE},
        .seed = 7,
        .floorHeight = 200,
        .swellHeight = 130,
        .outcrops = 0.25f,
        .rimWidth = 3500,
        .rimHeight = 2500,
        .snowHeight = 2700,
        .ridges = {{{{RUIN, 2900, 640}, {{7600, 6200}, 2800, 700}}, 0.15f},
                   {{{MILL, 1300, 230}, {{-6600, 200}, 1800, 300}, {STONE_RING, 1900, 280}}},
                   {{{{-6500, -6600}, 2000, 380}, {{-4600, -7600}, 1700, 300}}, 0.1f},
                   {{{{800, -6600}, 2200, 420}, {{4500, -7500}, 2200, 480}}, 0.3f},
                   {{{{-3000, 11800}, 3800, 2600}, {{3500, 11200}, 4400, 4600}, {{11000, 9500}, 4000, 3400}},
                    1}},
        .waters = {{{{{-2900, 3600}, 1400}, {{-800, 3300}, 2300}, {{600, 5400}, 1300}}, 260, 1500},
                   {{{JETTY + Coord2f{0, 640}, 560}, {{-600, 2400}, 560}}, 200, 1100},
                   {{{{-2300, 2500}, 300},
                     {{-3000, 500}, 270},
                     {{-2500, -1200}, 250},
                     {BRIDGE, 230},
                     {{-2500, -3800}, 250},
                     {{-1500, -6000}, 280},
                     {{-2400, -8800}, 280},
                     {{-1800, -EDGE - 600}, 300}},
                    130,
                    1000}},
        .islands = {{{-1300, 4200}, 560, 200}},
        .woods = {{{{2500, -3000}, 1100}, {{3200, -5800}, 2000}, {{6600, -7000}, 1700}},
                  {{{2700, -1500}, 1100}, {{5500, -700}, 1600}, {{7800, -2600}, 1900}, {{8400, 1500}, 1300}},
                  {{{-7800, -6500}, 1500}, {{-4600, -7600}, 1600}},
                  {{{-8200, 1500}, 1100},
                   {{-7600, 6500}, 1600},
                   {{-3000, 7400}, 1600},
                   {{2800, 8000}, 1500},
                   {{7600, 7000}, 1600}},
                  {{{0, -7800}, 1400}, {{500, -5600}, 800}}},
        .plots = {{HAMLET, {330, 300}, 0, 280, LAND_TILE_ROAD},
                  {RUIN, {820, 820}, 0, 820, {}, RUIN_LEVEL},
                  {STONE_RING, {520, 520}, 0, 520, LAND_TILE_MEADOW},
                  {CLEARING, {420, 380}, 0, 380, LAND_TILE_ROAD},
                  {JETTY - Coord2f{0, 110}, {60, 40}, 0, 0, {}, JETTY_LEVEL}},
        .roads = {Road(125, {{-9000, -3350},
                             {-7400, -3200},
                             {-6400, -2600},
                             HAMLET,
                             {-4200, -2750},
                             {-3600, -2500},
                             {-3300, -2500}}),
                  Road(125, {{-1700, -2500},
                             {-1300, -2500},
                             CROSSROADS,
                             {1300, -2550},
                             {2600, -2300},
                             {3600, -3100},
                             CLEARING,
                             {5800, -4000},
                             {6900, -5200},
                             {8600, -5650}}),
                  Road(105, {CROSSROADS,
                             {0, -900},
                             {1300, 200},
                             {2900, 900},
                             {4300, 1700},
                             {3300, 2700},
                             {3700, 3800},
                             RUIN - Coord2f{600, 0}}),
                  Road(75, {{0, -900}, {-600, -100}, JETTY - Coord2f{0, 80}}),
                  Road(70, {HAMLET, {-5500, -1700}, {-5200, -900}, {-5000, 1200}, {-5700, 3100}})}};
}

// Walkways come first, in the order of their planes.
void BuildWalkways(CLayout& downs) {
    downs.BuildBridge(BRIDGE, BRIDGE_LEVEL);
    downs.Put(PROP_JETTY, JETTY, PLACE_NORTH).position.z = -JETTY_LEVEL;
    downs.Put(PROP_BOAT, JETTY + Coord2f{140, 560}, 1.65f).position.z = -1;
    downs.Build(PROP_COTTAGE + 1, JETTY + Coord2f{620, -520}, PLACE_WEST - 0.2f);
    downs.Put(PROP_BARRELS, JETTY + Coord2f{160, -150}, 0);
    downs.PutLantern(JETTY - Coord2f{120, 70});
}

// A fence with a gap in the north.
void FenceIn(CLayout& downs, Coord2f at, Coord2f half) {
    const RectF fence = {at.x - half.x - 70, at.y - half.y - 70, at.x + half.x + 70, at.y + half.y + 70};
    downs.PutFence({{at.x + 120, fence.y1},
                    {fence.x1, fence.y1},
                    {fence.x1, fence.y0},
                    {fence.x0, fence.y0},
                    {fence.x0, fence.y1},
                    {at.x - 120, fence.y1}});
}

void BuildHayfield(CLayout& downs, Coord2f at, Coord2f half) {
    downs.plan.plots.Add({at, half, 0, 60, LAND_TILE_DRY_GRASS});
    FenceIn(downs, at, half);
    for (const Coord2f spot : {Coord2f{-0.6f, 0.3f}, {-0.1f, -0.4f}, {0.55f, 0.1f}})
        downs.Put(PROP_HAYSTACK, at + Coord2f{spot.x * half.x, spot.y * half.y}, spot.x, 1 + spot.y / 3);
}

void BuildHamlet(CLayout& downs) {
    const auto face = [&](FileId model, Coord2f offset) {
        downs.Build(model, HAMLET + offset, LayoutGetRadians(-offset));
    };
    face(PROP_COTTAGE, {430, 470});
    face(PROP_COTTAGE + 1, {-520, 480});
    face(PROP_BARN, {380, -640});
    face(PROP_COTTAGE, {-330, -560});
    downs.Put(PROP_WELL, HAMLET + Coord2f{130, 200}, 2);
    downs.Put(PROP_CART, HAMLET + Coord2f{40, -330}, 0.4f);
    downs.Put(PROP_LOGS, HAMLET + Coord2f{-560, -290}, 1);
    downs.PutLantern(HAMLET + Coord2f{-230, 190});
    downs.Build(PROP_WINDMILL, MILL, PLACE_WEST + 0.6f).flags = PR_FLAG_ALWAYS_DRAWN;
    BuildHayfield(downs, {-6900, -4000}, {560, 380});
    downs.BuildBeds({-5300, -4300}, {4, 5});
    FenceIn(downs, {-5300, -4300}, {600, 360});
    BuildHayfield(downs, {-7000, -1900}, {480, 340});
}

// The charcoal burners' camp.
void BuildCamp(CLayout& downs) {
    downs.Build(PROP_KILN, CLEARING + Coord2f{330, 420}, PLACE_WEST + 0.9f).scale = 0.8f;
    downs.Build(PROP_COTTAGE + 1, CLEARING + Coord2f{-120, -620}, PLACE_NORTH);
    for (const Coord2f at : {Coord2f{-20, 380}, {-130, 350}, {260, -400}})
        downs.Put(PROP_LOGS, CLEARING + at, PLACE_SOUTH + 0.002f * at.x);
    downs.Put(PROP_CART, CLEARING + Coord2f{480, 60}, 2.5f);
    downs.KeepClear(CLEARING, 800);
}

void BuildRuin(CLayout& downs) {
    MapPropDesc& rotunda = downs.Put(PROP_ROTUNDA, RUIN, PLACE_WEST, 1.15f);
    rotunda.flags = PR_FLAG_ALWAYS_DRAWN;
    downs.Put(PROP_ARCH, RUIN + Coord2f{-1150, -40}, PLACE_WEST + 0.1f);
    for (const auto& [model, offset, facing] : {std::tuple(FALLEN_COLUMN, Coord2f{-560, 470}, 0.6f),
                                                {FALLEN_COLUMN, {-230, -290}, 2.3f},
                                                {BROKEN_COLUMN, {-830, 230}, 0},
                                                {WHOLE_COLUMN, {-830, -260}, 1},
                                                {BROKEN_COLUMN, {-1500, 210}, 2},
                                                {FALLEN_COLUMN, {-300, -760}, 1.2f}})
        downs.Put(model, RUIN + offset, facing);
    downs.KeepClear(RUIN, 1000);
}

void BuildWaymarks(CLayout& downs) {
    constexpr int32_t STONES = 9;
    for (int32_t i = 0; i < STONES; ++i)
        downs.Put(PROP_ROCK + 2, STONE_RING + LayoutGetWay(2 * MATH_PI * float(i) / STONES) * 480, float(i),
                  0.8f + 0.12f * float(i % 3));
    downs.Put(PROP_MOSAIC, STONE_RING, PLACE_SOUTH, 0.6f);
    downs.KeepClear(STONE_RING, 1000);
    downs.Put(PROP_DOWNS_SIGNPOST, CROSSROADS + Coord2f{260, 170}, PLACE_SOUTH);
    downs.Put(PROP_BENCH, CROSSROADS + Coord2f{-260, 200}, PLACE_SOUTH + 0.3f);
    downs.Put(PROP_OAK, CROSSROADS + Coord2f{-380, 380}, 0, 1.6f);
    for (const float side : {-1.0f, 1.0f}) {
        downs.PutBanner({-8500, -3300 + 190 * side}, PLACE_EAST, PROP_CLOTH_TOWN);
        downs.PutBanner({8100, -5520 + 190 * side}, PLACE_WEST, side > 0 ? PROP_CLOTH_RED : PROP_CLOTH_BLUE);
        downs.PutLantern(BRIDGE + Coord2f{side * 770, side * 165});
    }
}

void Plant(CLayout& downs) {
    constexpr FileId ORCHARD[] = {PROP_CHERRY};
    downs.PlantWoods(232, 480);
    // Crowns would hide the fight with whoever lies in wait there.
    downs.Fell(PLACES[PLACE_COUNTRY].GetSpot("wood's edge").at, 850);
    for (int32_t i = 0; i < 12; ++i)
        downs.Plant(ORCHARD, {-4300 + 290 * float(i % 3), -3250 - 300 * float(i / 3)}, 40);
    // Trees keep away from the road, so that no crown blocks the camera. At the arrival point, the view is
    // open.
    const Coord2f arrival = PLACES[PLACE_COUNTRY].start.at;
    downs.LineRoad(WEST_ROAD, 420, 270, [&](Coord2f at, float) {
        if (MathLength(at - arrival) > 900) downs.Plant(LAYOUT_OAKS, at, 100);
    });
    for (const auto& [road, spacing] :
         {std::pair(WEST_ROAD, 60.0f), {EAST_ROAD, 160}, {JETTY_LANE, 60}, {MILL_LANE, 60}})
        downs.LineRoad(road, spacing, 90, [&](Coord2f at, float) { downs.Plant(LAYOUT_BUSHES, at, 30); });
    downs.LineRoad(RUIN_ROAD, 900, 90, [&](Coord2f at, float along) {
        if (downs.HasRoom(at, 50)) downs.Put(BROKEN_COLUMN, at, along, 0.75f);
    });
    for (const Coord2f at : {Coord2f{-1500, -700},
                             {1900, 1800},
                             {-3900, 1300},
                             {-1500, -3900},
                             {2300, 4900},
                             {-1300, 4100},
                             {-3600, -5200},
                             {1000, -1000}}) {
        downs.PlantClump(LAYOUT_BIRCHES, at, 420, 6, 70);
        downs.PlantClump(LAYOUT_BUSHES, at, 600, 9, 40);
    }
    for (const Coord2f at : {Coord2f{4300, 2700},
                             {5600, 2300},
                             {3600, 4900},
                             {6500, 3900},
                             {-6500, 400},
                             {-3400, -1300},
                             {1500, 2400},
                             {-1700, 1100}})
        downs.PlantClump(LAYOUT_ROCKS, at, 420, 6, 80);
}

}  // namespace

MapDesc CountryDescribe() {
    CLayout downs(PLACES[PLACE_COUNTRY], PlanLand());
    for (const auto step : {BuildWalkways, BuildHamlet, BuildCamp, BuildRuin, BuildWaymarks}) step(downs);
    downs.MakeLand();
    Plant(downs);

    MapDesc map = downs.Finish(SceneryPlanOf(downs.plan));
    map.mission.previewPosition = {-7600, -4700, -1100};
    map.mission.previewTarget = {-2500, -500, -200};
    return map;
}
