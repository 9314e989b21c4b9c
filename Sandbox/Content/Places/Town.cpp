// Kilnford. Players come from the west, over the bridge and through the gate. The high street leads to the
// square, the terrace and the bell tower. Lanes go north to a garden, and south to the kilns.
#include "Sandbox/Content/Places/Layout.h"

namespace {

constexpr float LEVEL = 135, BRIDGE_LEVEL = 102;
constexpr Coord2f SQUARE = {700, 0}, GATE = {-1500, 0}, BRIDGE = {-2900, 0}, TERRACE = {1350, 0};
constexpr Coord2f FORD = {-2950, -2500}, GARDEN = {700, 1750}, KILN_YARD = {700, -1680}, MILL = {-1650, 3100};
// Clockwise from the gate, with a tower at each corner.
constexpr Coord2f WALL_CORNERS[] = {{-1500, 1540}, {-650, 2390},  {1750, 2390},  {2880, 1260},
                                    {2880, -1140}, {1750, -2270}, {-650, -2270}, {-1500, -1420}};

enum : FileId { GABLED = PROP_HOUSE, OCHRE, TALL_ROSE, STONE_SHOP, BLUE, INN, SMALL, TALL_OCHRE };

LandPlan PlanLand() {
    constexpr float EDGE = 2 * CHUNK_DIMS, BANK = 760;
    const auto lane = [](LandCurve curve) { return LandRoad{std::move(curve), LAND_TILE_COBBLES}; };
    return {
        .rect = {-EDGE, -EDGE, EDGE, EDGE},
        .seed = 5,
        .floorHeight = 130,
        .swellHeight = 0,
        .rimWidth = 2100,
        .rimHeight = 1350,
        .snowHeight = 3400,
        .ridges = {{{{MILL, 900, 150}, {{-1200, 4300}, 1200, 300}}},
                   {{{{600, -4000}, 1300, 220}, {{3300, -3500}, 1200, 300}}, 0.2f}},
        // The river is deep except at the ford, between its two parts.
        .waters = {{{{{-2300, EDGE + 500}, 260},
                     {{-3300, 3600}, 280},
                     {{-2900, 1300}, 270},
                     {BRIDGE, 230},
                     {{-2900, -1200}, 270},
                     {{-2950, -2050}, 270}},
                    130,
                    BANK},
                   {{{{-2950, -2050}, 310}, {{-2950, -2950}, 310}}, 20, 2 * BANK},
                   {{{{-2950, -2950}, 270}, {{-2300, -4200}, 280}, {{-2600, -EDGE - 500}, 260}}, 130, BANK}},
        .woods = {{{{-400, 3700}, 650}, {{2300, 3500}, 750}, {{3800, 1800}, 600}, {{3900, -1200}, 550}},
                  {{{-900, -3900}, 600}, {{2600, -3500}, 750}},
                  {{{-4150, 900}, 420}, {{-4300, 2600}, 420}}},
        .plots = {{SQUARE + Coord2f{150, 0}, {930, 680}, 0, 60, LAND_TILE_COBBLES, LEVEL},
                  {GATE, {260, 330}, 0, 0, {}, LEVEL},
                  {KILN_YARD, {640, 340}, 0, 150, LAND_TILE_ROAD, LEVEL},
                  {GARDEN, {200, 200}, 0, 200, LAND_TILE_COBBLES, LEVEL}},
        .roads = {lane({{{-2090, 0}, 130}, {GATE, 130}, {{-1200, 0}, 210}, {SQUARE, 210}}),
                  {{{{-3700, 0}, 120}, {{-4000, -100}, 120}, {{-4050, -700}, 120}, {{-4250, -1400}, 120}}},
                  lane({{{700, -1400}, 150}, {GARDEN, 150}}),
                  lane({{{100, -1600}, 100},
                        {{-720, -1550}, 120},
                        {{-720, -900}, 175},
                        {{-720, 900}, 175},
                        {{-720, 1650}, 120},
                        {GARDEN, 100}}),
                  {{{{-1890, 240}, 70}, {{-2000, 1500}, 70}, {{-1750, 2800}, 70}}},
                  {{{{-1890, -240}, 70}, {{-1950, -1900}, 70}, {{-2280, -2470}, 80}}},
                  {{{{-3560, -2500}, 80}, {{-4000, -1900}, 70}, {{-4100, -900}, 70}}}}};
}

// Walkways come first, in the order of their planes.
void BuildWalkways(CLayout& town) {
    town.BuildBridge(BRIDGE, BRIDGE_LEVEL);
    town.Put(PROP_GATE, GATE, PLACE_WEST).id = PLACE_ID_GATE;
    town.Put(PROP_TERRACE, TERRACE, PLACE_EAST);
}

void BuildWalls(CLayout& town) {
    const Coord2f gateEnd = {0, PROP_GATE_WIDTH / 2 - 20};
    Coord2f from = GATE + gateEnd;
    for (const Coord2f corner : WALL_CORNERS) {
        town.PutLine(PROP_WALL, PROP_WALL_LENGTH, std::exchange(from, corner), corner);
        town.Put(PROP_TOWER, corner, PLACE_WEST);
    }
    town.PutLine(PROP_WALL, PROP_WALL_LENGTH, from, GATE - gateEnd);
}

void BuildHouses(CLayout& town) {
    // The high street. The first house has no sign, which would hang before those who talk to the herald.
    town.BuildRow({20, 200}, {-600, 200}, {TALL_ROSE, BLUE});
    town.BuildRow({-850, 200}, {-1320, 200}, {OCHRE});
    town.BuildRow({-1320, -200}, {-850, -200}, {STONE_SHOP});
    town.BuildRow({-590, -200}, {-20, -200}, {INN});
    // The square.
    town.BuildRow({560, 680}, {-100, 680}, {TALL_ROSE, GABLED});
    town.BuildRow({1720, 680}, {850, 680}, {BLUE, INN});
    town.BuildRow({-180, -680}, {560, -680}, {OCHRE, TALL_OCHRE});
    town.BuildRow({850, -680}, {1800, -680}, {GABLED, TALL_ROSE, BLUE});
    town.BuildRow({1950, 165}, {1950, 800}, {PROP_HALL});
    town.BuildRow({1950, -830}, {1950, -165}, {TALL_OCHRE, GABLED});
    MapPropDesc& tower =
        town.Build(PROP_BELL_TOWER, TERRACE + Coord2f{PROP_TERRACE_DEPTH + 150, 0}, PLACE_WEST);
    tower.flags = PR_FLAG_ALWAYS_DRAWN;
    tower.id = PLACE_ID_BELL_TOWER;
    // The lanes.
    town.BuildRow({540, 1500}, {540, 1080}, {STONE_SHOP});
    town.BuildRow({860, 1080}, {860, 1520}, {OCHRE});
    town.BuildRow({-860, 1500}, {-860, 580}, {SMALL, INN});
    town.BuildRow({-580, 620}, {-580, 1400}, {GABLED, OCHRE});
    town.BuildRow({-860, -560}, {-860, -1350}, {BLUE, OCHRE});
    town.BuildRow({-580, -1330}, {-580, -600}, {SMALL, TALL_ROSE});
    town.BuildRow({300, 1840}, {-620, 1800}, {STONE_SHOP, GABLED});
    town.BuildRow({1750, 1500}, {1130, 1980}, {SMALL, BLUE});
    town.BuildRow({2400, 900}, {1800, 1450}, {STONE_SHOP});
    town.BuildRow({1500, -1850}, {2220, -1130}, {SMALL, OCHRE});
    town.BuildRow({-620, -1792}, {0, -1832}, {SMALL, BLUE});
}

void FurnishSquare(CLayout& town) {
    town.Put(PROP_MOSAIC, SQUARE, PLACE_WEST).flags = PR_FLAG_NO_OUTLINE;
    town.Put(PROP_STATUE, SQUARE, PLACE_WEST).flags = PR_FLAG_MIRRORS;
    town.Put(PROP_WELL, {250, -450}, 2.2f);
    town.Put(PROP_STALL, {300, 500}, PLACE_SOUTH + 0.1f);
    town.Put(PROP_STALL + 1, {1120, 490}, PLACE_SOUTH - 0.45f);
    town.Put(PROP_STALL + 2, {1120, -490}, PLACE_NORTH + 0.45f);
    town.Put(PROP_GLOBE, {950, -540}, 0).flags = PR_FLAG_BENDS_PICTURE | PR_FLAG_NO_SUN;
    town.Put(PROP_CART, {90, 520}, 0.9f);
    town.Put(PROP_POTS, {440, 560}, 0);
    town.Put(PROP_CRATES, {970, 590}, 1);
    town.Put(PROP_BARRELS, {30, -600}, 2);
    town.Put(PROP_CRATES, {185, -610}, 0.2f);
    // Banners behind the factions' envoys.
    town.PutBanner({690, -385}, PLACE_NORTH + 0.5f, PROP_CLOTH_BLUE);
    town.PutBanner({940, 620}, PLACE_WEST + 0.7f, PROP_CLOTH_RED);
    town.Put(PROP_DUMMY, {-180, 150}, PLACE_SOUTH);
    for (const float side : {-1.0f, 1.0f}) {
        town.Put(PROP_CHERRY, {1450, side * 530}, side);
        town.Put(PROP_BENCH, {1490, side * 290}, PLACE_WEST);
        town.PutBanner({1400, side * 215}, PLACE_WEST, PROP_CLOTH_TOWN);
        town.PutBanner({-1760, side * 190}, PLACE_WEST, PROP_CLOTH_TOWN);
        for (const Coord2f at : {Coord2f{40, 250},
                                 {530, 620},
                                 {1270, 260},
                                 {-560, 170},
                                 {-1280, 170},
                                 {-2130, 160},
                                 {-3670, 160},
                                 {830, 1300}})
            town.PutLantern({at.x, side * at.y});
    }
    for (const Coord2f at : {Coord2f{-610, 1440}, {-840, -500}, {-610, -1380}}) town.PutLantern(at);
    town.Put(PROP_BARRELS, {-120, -160}, 0);
    town.Put(PROP_CRATES, {-950, 165}, 0.2f);
    town.Put(PROP_POTS, {-1220, -160}, 1);
}

void FurnishYards(CLayout& town) {
    town.Build(PROP_KILN, KILN_YARD + Coord2f{-60, -300}, PLACE_NORTH + 0.2f);
    town.Build(PROP_KILN, KILN_YARD + Coord2f{430, -130}, PLACE_NORTH + 1).scale = 1.2f;
    town.Build(PROP_FORGE, {280, -1340}, PLACE_SOUTH).flags = PR_FLAG_BENDS_PICTURE;
    town.Build(SMALL, {1150, -1290}, PLACE_WEST);
    for (const Coord2f at : {Coord2f{880, -2010}, {330, -1900}}) town.Put(PROP_LOGS, at, PLACE_NORTH + 0.3f);
    for (const Coord2f at : {Coord2f{930, -1500}, {1020, -1530}, {420, -1800}}) town.Put(PROP_POTS, at, at.x);
    town.Put(PROP_CART, {1330, -1560}, PLACE_WEST);

    town.BuildBeds({1500, 1250}, {1, 2});
    town.BuildBeds({-1150, -1620}, {1, 1});
    town.Put(PROP_WELL, GARDEN + Coord2f{0, 60}, PLACE_SOUTH);
    for (const Coord2f at : {Coord2f{-260, 300}, {60, 400}, {330, 220}})
        town.Put(PROP_CHERRY, GARDEN + at, at.x);
    town.Put(PROP_BENCH, GARDEN + Coord2f{200, 0}, PLACE_WEST);
}

void BuildOutskirts(CLayout& town) {
    town.Build(PROP_WINDMILL, MILL, PLACE_WEST + 0.7f).flags = PR_FLAG_ALWAYS_DRAWN;
    town.BuildBeds({-500, -2900}, {4, 4});
    town.Build(PROP_COTTAGE, {-1550, -2650}, PLACE_WEST - 0.6f);
    town.PutFence({{-1200, -2550}, {240, -2550}, {240, -3250}, {-1200, -3250}});
    town.Put(PROP_HAYSTACK, {-1400, -3050}, 0);
    town.Put(PROP_SIGNPOST, {-3850, -330}, PLACE_EAST);
    // The way to the downs.
    for (const float side : {-1.0f, 1.0f})
        town.PutBanner({-4150 + 190 * side, -1100 - 50 * side}, PLACE_NORTH, PROP_CLOTH_TOWN);
    // Stones mark the ford.
    for (int32_t stone = 0; stone < 10; ++stone)
        town.Put(PROP_ROCK, FORD + Coord2f{62 * float(stone) - 280, stone % 2 ? 170.0f : -170.0f},
                 float(stone), 0.75f);
    town.Put(PROP_BOAT, {-2800, 900}, 1.4f).position.z = -1;
}

void Plant(CLayout& town) {
    town.PlantWoods(330, 210);
    for (const Coord2f at : {Coord2f{1320, 1450},
                             {2450, -500},
                             {2550, 300},
                             {80, 1300},
                             {-1150, 1620},
                             {1650, -1200},
                             {-3750, 520},
                             {-1780, -1000},
                             {-3750, -1500}}) {
        town.Plant(LAYOUT_OAKS, at, 30);
        town.PlantClump(LAYOUT_BUSHES, at, 260, 5, 30);
    }
    for (const Coord2f at :
         {Coord2f{-2350, 850}, {-2330, -1200}, {-2450, 2200}, {-3500, -800}, {-3500, 1500}}) {
        town.PlantClump(LAYOUT_BIRCHES, at, 260, 3, 50);
        town.PlantClump(LAYOUT_ROCKS, at, 380, 3, 90);
    }
    for (const float y : {-1250.0f, -620.0f, 560.0f, 1100.0f})
        town.PlantClump(LAYOUT_BUSHES, {-1680, y}, 130, 4, 10);
}

}  // namespace

MapDesc TownDescribe() {
    CLayout town(PLACES[PLACE_TOWN], PlanLand());
    for (const auto step :
         {BuildWalkways, BuildWalls, BuildHouses, FurnishSquare, FurnishYards, BuildOutskirts})
        step(town);
    town.MakeLand();
    Plant(town);
    town.KeepClear(SQUARE, 2400);

    SceneryPlan scenery = SceneryPlanOf(town.plan);
    for (const ScenerySound& sound : {ScenerySound{AMBIENCE_TUNE, SQUARE, 900, 2600},
                                      {AMBIENCE_STREET, SQUARE, 2000, 2500},
                                      {AMBIENCE_VAULT, GATE, 130, 330}})
        scenery.sounds.Add(sound);
    MapDesc map = town.Finish(scenery);
    map.mission.previewPosition = {-4300, -1700, -1150};
    map.mission.previewTarget = {-600, 0, -200};
    return map;
}
