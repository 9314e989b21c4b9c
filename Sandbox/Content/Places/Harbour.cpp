// Grouthaven. A row of houses faces the quay and the open sea, and boats lie at its two jetties. The ship to
// Kilnford leaves from the eastern one.
#include "Sandbox/Content/Places/Layout.h"

namespace {

constexpr float LEVEL = 48, JETTY_LEVEL = 22;
constexpr Coord2f QUAY = {0, 330}, JETTIES[] = {{-480, 920}, {480, 920}};

enum : FileId { GABLED = PROP_HOUSE, OCHRE, TALL_ROSE, STONE_SHOP, BLUE, INN, SMALL, TALL_OCHRE };

LandPlan PlanLand() {
    constexpr float EDGE = 1.5f * CHUNK_DIMS;
    LandPlan plan = {
        .rect = {-EDGE, -EDGE, EDGE, EDGE},
        .seed = 31,
        .floorHeight = 110,
        .swellHeight = 30,
        .outcrops = 0.1f,
        .rimWidth = 1900,
        .rimHeight = 1200,
        .snowHeight = 3400,
        .ridges = {{{{{-2600, -600}, 900, 200}, {{-2900, -2300}, 1100, 330}}, 0.2f},
                   {{{{2700, -300}, 900, 260}, {{2600, -2300}, 1200, 380}}, 0.3f}},
        .waters = {{{{{-EDGE - 600, 3300}, 2250}, {{0, 3300}, 2300}, {{EDGE + 600, 3300}, 2250}}, 260, 900}},
        .woods = {{{{-2400, -1300}, 650}, {{0, -2200}, 800}, {{2400, -1400}, 700}}},
        .plots = {{QUAY, {1250, 250}, 0, 90, LAND_TILE_COBBLES, LEVEL}}};
    for (const Coord2f jetty : JETTIES) {
        plan.plots.Add({jetty - Coord2f{0, 110}, {60, 40}, 0, 0, {}, JETTY_LEVEL});
        plan.roads.Add({{{jetty - Coord2f{0, 420}, 100}, {jetty - Coord2f{0, 80}, 80}}});
    }
    return plan;
}

// Jetties come first, in the order of their planes.
void BuildJetties(CLayout& harbour) {
    for (const Coord2f jetty : JETTIES) harbour.Put(PROP_JETTY, jetty, PLACE_NORTH).position.z = -JETTY_LEVEL;
    for (const auto& [at, facing] : {std::pair(Coord2f{-620, 1480}, 1.65f),
                                     {{-340, 1250}, 1.5f},
                                     {{620, 1500}, 1.5f},
                                     {{350, 1330}, 1.7f},
                                     {{-1350, 1750}, 0.4f},
                                     {{1500, 2150}, 2.6f},
                                     {{-250, 2600}, 0.1f}})
        harbour.Put(PROP_BOAT, at, facing).position.z = -1;
}

void BuildTown(CLayout& harbour) {
    harbour.BuildRow({-1250, 50}, {1250, 50}, {OCHRE, BLUE, INN, TALL_ROSE, STONE_SHOP});
    harbour.Build(PROP_BARN, {-1560, 420}, PLACE_EAST);
    harbour.Build(PROP_COTTAGE, {1580, 330}, PLACE_WEST);
    harbour.Put(PROP_TOWER, {1480, 800}, PLACE_NORTH).flags = PR_FLAG_ALWAYS_DRAWN;
    harbour.Put(PROP_STALL + 1, {-820, 190}, PLACE_NORTH);
    harbour.Put(PROP_STALL + 2, {760, 190}, PLACE_NORTH - 0.1f);
    harbour.Put(PROP_CART, {-1020, 460}, 0.5f);
    harbour.Put(PROP_BENCH, {0, 520}, PLACE_NORTH);
    for (const auto& [model, at] : {std::pair(PROP_CRATES, Coord2f{-620, 530}),
                                    {PROP_BARRELS, {-700, 480}},
                                    {PROP_BARRELS, {640, 540}},
                                    {PROP_CRATES, {900, 500}},
                                    {PROP_POTS, {980, 440}},
                                    {PROP_LOGS, {-1000, 190}}})
        harbour.Put(model, at, 0.003f * at.x);
    for (const float side : {-1.0f, 1.0f}) {
        harbour.PutLantern({side * 190, 540});
        harbour.PutLantern({side * 610, 800});
        harbour.PutLantern({side * 1100, 540});
        harbour.PutBanner({480 + side * 110, 640}, PLACE_NORTH, PROP_CLOTH_TOWN);
    }
    harbour.KeepClear(QUAY, 1300);
}

}  // namespace

MapDesc HarbourDescribe() {
    CLayout harbour(PLACES[PLACE_HARBOUR], PlanLand());
    BuildJetties(harbour);
    BuildTown(harbour);
    harbour.MakeLand();
    harbour.PlantWoods(300, 330);
    for (const Coord2f at : {Coord2f{-2000, 500}, {2050, 500}, {-1300, -800}, {1400, -800}}) {
        harbour.PlantClump(LAYOUT_BIRCHES, at, 300, 4, 70);
        harbour.PlantClump(LAYOUT_BUSHES, at, 420, 6, 40);
        harbour.PlantClump(LAYOUT_ROCKS, at, 420, 4, 80);
    }

    MapDesc map = harbour.Finish(SceneryPlanOf(harbour.plan));
    map.mission.previewPosition = {-1900, 2100, -620};
    map.mission.previewTarget = {150, 300, -150};
    return map;
}
