// The camp below the Broken Rotunda, for those who want to clear the ruin. The road from the downs ends among
// its carts and lanterns. The ruin is on the hill above.
#include "Sandbox/Content/Places/Layout.h"

namespace {

constexpr Coord2f CAMP = {0, 0}, RUIN = {2600, 650};
constexpr float LEVEL = 190, RUIN_LEVEL = 430;

LandPlan PlanLand() {
    constexpr float EDGE = 1.5f * CHUNK_DIMS;
    return {.rect = {-EDGE, -EDGE, EDGE, EDGE},
            .seed = 23,
            .floorHeight = 170,
            .swellHeight = 60,
            .outcrops = 0.15f,
            .rimWidth = 1700,
            .rimHeight = 1300,
            .snowHeight = 3400,
            .ridges = {{{{RUIN, 1400, 270}, {{3500, 2100}, 1300, 560}}, 0.2f},
                       {{{{-700, -2900}, 900, 260}, {{1300, -3000}, 900, 300}}, 0.3f}},
            .waters = {{{{{-900, 1700}, 420}, {{-500, 2100}, 380}}, 170, 700}},
            .woods = {{{{-2600, 1500}, 600}, {{-2500, 3000}, 700}, {{300, 3300}, 600}},
                      {{{-2400, -1700}, 650}, {{0, -2500}, 700}, {{2400, -2200}, 800}, {{3300, -600}, 600}}},
            .plots = {{CAMP, {620, 520}, 0, 480, LAND_TILE_ROAD, LEVEL},
                      {RUIN, {760, 760}, 0, 760, {}, RUIN_LEVEL}},
            .roads = {{{{{-3050, -150}, 110}, {{-1800, 60}, 110}, {{-600, 0}, 110}}},
                      {{{{600, 60}, 90}, {{1100, 200}, 90}, {{2050, 500}, 85}}}}};
}

void BuildRuin(CLayout& camp) {
    camp.Put(PROP_ROTUNDA, RUIN, PLACE_WEST + 0.2f, 1.1f).flags = PR_FLAG_ALWAYS_DRAWN;
    camp.Put(PROP_ARCH, {1150, 220}, PLACE_WEST + 0.3f);
    for (const auto& [form, at, facing] : {std::tuple(1, Coord2f{880, -120}, 0.4f),
                                           {2, {2150, 120}, 2.1f},
                                           {0, {760, 420}, 1},
                                           {2, {1900, 700}, 0.8f},
                                           {1, {1650, 820}, 2}})
        camp.Put(PROP_COLUMN + form, at, facing);
    camp.KeepClear(RUIN, 950);
}

void BuildCamp(CLayout& camp) {
    camp.Build(PROP_COTTAGE + 1, {-180, 760}, PLACE_SOUTH);
    camp.Build(PROP_BARN, {-300, -880}, PLACE_NORTH + 0.1f);
    camp.Put(PROP_MOSAIC, CAMP, PLACE_WEST, 0.5f).flags = PR_FLAG_NO_OUTLINE;
    camp.Put(PROP_WELL, {-360, 330}, 1);
    camp.Put(PROP_CART, {330, -380}, 2.4f);
    camp.Put(PROP_CART, {470, -250}, 2.9f);
    camp.Put(PROP_STALL + 1, {60, 450}, PLACE_SOUTH + 0.2f);
    for (const auto& [model, at] : {std::pair(PROP_CRATES, Coord2f{210, -450}),
                                    {PROP_BARRELS, {90, -490}},
                                    {PROP_LOGS, {-480, -290}},
                                    {PROP_POTS, {200, 430}}})
        camp.Put(model, at, 0.003f * at.x);
    for (const float side : {-1.0f, 1.0f}) {
        camp.Put(PROP_BENCH, {-20, 240 * side}, -side * MATH_PI / 2);
        camp.PutBanner({520, 90 + 170 * side}, PLACE_WEST, side > 0 ? PROP_CLOTH_BLUE : PROP_CLOTH_RED);
        camp.PutBanner({-2600, -110 + 190 * side}, PLACE_EAST, PROP_CLOTH_TOWN);
        camp.PutLantern({-620, 170 * side});
        camp.PutLantern({380, 90 + 250 * side});
    }
    camp.Put(PROP_SIGNPOST, {-700, -170}, PLACE_EAST);
    camp.Put(PROP_DUMMY, {-500, -420}, PLACE_NORTH + 0.5f);
    camp.KeepClear(CAMP, 1100);
}

}  // namespace

MapDesc CampDescribe() {
    CLayout camp(PLACES[PLACE_CAMP], PlanLand());
    BuildRuin(camp);
    BuildCamp(camp);
    camp.MakeLand();
    camp.PlantWoods(300, 330);
    for (const Coord2f at : {Coord2f{-1500, 700}, {-1400, -700}, {900, -1200}, {-100, 1350}}) {
        camp.PlantClump(LAYOUT_BIRCHES, at, 340, 5, 70);
        camp.PlantClump(LAYOUT_BUSHES, at, 460, 7, 40);
        camp.PlantClump(LAYOUT_ROCKS, at, 420, 3, 80);
    }

    MapDesc map = camp.Finish(SceneryPlanOf(camp.plan));
    map.mission.previewPosition = {-1500, -900, -800};
    map.mission.previewTarget = {1500, 600, -350};
    return map;
}
