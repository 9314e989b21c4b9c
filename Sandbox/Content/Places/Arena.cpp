// The Proving Yard: a ring of sand inside a low wall, with stands in the north and south. Each team has its
// own court, behind a gate that the server opens when the match begins.
#include "Sandbox/Content/Places/Layout.h"

namespace {

constexpr float LEVEL = 135, RADIUS = 1250, COURT = 1800;
constexpr float BANNER_RADIANS[PLACE_TEAM_BANNERS / 2] = {0.38f, 0.68f, 1.1f};  // to either side of a gate

LandPlan PlanLand() {
    constexpr float EDGE = 1.5f * CHUNK_DIMS;
    return {.rect = {-EDGE, -EDGE, EDGE, EDGE},
            .seed = 11,
            .floorHeight = 130,
            .swellHeight = 0,
            .rimWidth = 1900,
            .rimHeight = 1150,
            .snowHeight = 3400,
            .woods = {{{{-2300, 1900}, 600},
                       {{0, 2700}, 650},
                       {{2500, 1900}, 700},
                       {{2900, 0}, 400},
                       {{2500, -1900}, 700},
                       {{0, -2700}, 650},
                       {{-2300, -1900}, 600}}},
            .plots = {{{}, {RADIUS, RADIUS}, 0, RADIUS, LAND_TILE_ROAD, LEVEL},
                      {{-COURT + 150, 0}, {480, 300}, 0, 120, LAND_TILE_COBBLES, LEVEL},
                      {{COURT - 150, 0}, {480, 300}, 0, 120, LAND_TILE_COBBLES, LEVEL}},
            .roads = {{{{{-2700, -100}, 110}, {{-COURT, 0}, 110}}}}};
}

// The half of the ring from one gate anticlockwise to the other.
void BuildHalf(CLayout& yard, float gateRadians, EPlacePropId gateId, FileId bannerModel, uint16_t bannerId) {
    constexpr int32_t WALLS = 8;
    constexpr float GATE_RADIANS = (PROP_GATE_WIDTH / 2 - 20) / RADIUS;
    const Coord2f out = LayoutGetWay(gateRadians), aside = {-out.y, out.x};
    MapPropDesc& gate = yard.Put(PROP_GATE, out * (RADIUS - 40), gateRadians + MATH_PI);
    gate.id = gateId;
    gate.flags = PR_FLAG_ALLOW_IMPOSTOR;

    const auto getRadians = [&](float wall) {
        return gateRadians + PaintMix(GATE_RADIANS, MATH_PI - GATE_RADIANS, wall / WALLS);
    };
    for (int32_t wall = 0; wall < WALLS; ++wall) {
        const float from = getRadians(float(wall)), middle = getRadians(float(wall) + 0.5f);
        yard.PutLine(PROP_LOW_WALL, PROP_WALL_LENGTH, LayoutGetWay(from) * RADIUS,
                     LayoutGetWay(getRadians(float(wall + 1))) * RADIUS);
        if (wall >= 2 && wall < WALLS - 2)
            yard.Build(PROP_STAND, LayoutGetWay(middle) * (RADIUS + 160), middle + MATH_PI);
        if (wall == 1 || wall == WALLS - 2)
            yard.Put(PROP_CHERRY, LayoutGetWay(middle) * (RADIUS + 220), middle, 1.2f);
    }
    for (const float side : {-1.0f, 1.0f}) {
        for (const float fromGate : BANNER_RADIANS) {
            const float radians = gateRadians + side * fromGate;
            MapPropDesc& banner =
                yard.Put(bannerModel, LayoutGetWay(radians) * (RADIUS - 90), radians + MATH_PI);
            banner.id = bannerId++;
            banner.flags = PR_FLAG_NO_IMPOSTOR | PR_FLAG_NO_SIGHT;
        }
        yard.Put(PROP_COLUMN + (side > 0), out * 480 + aside * (side * 480), side);
        yard.Put(PROP_DUMMY, out * COURT + aside * (side * 230), LayoutGetRadians(aside * -side));
        yard.Put(side > 0 ? PROP_CRATES : PROP_BARRELS, out * (COURT - 300) + aside * (side * 250), side);
        yard.PutLantern(out * (COURT + 280) + aside * (side * 190));
    }
    yard.Put(PROP_COLUMN + 2, aside * 800 + out * 120, gateRadians + 1.3f);
}

}  // namespace

MapDesc ArenaDescribe() {
    const PlaceInfo& place = PLACES[PLACE_ARENA];
    CLayout yard(place, PlanLand());
    BuildHalf(yard, PLACE_WEST, PLACE_ID_GATE, PROP_RED_BANNER, PLACE_ID_RED_BANNERS);
    BuildHalf(yard, PLACE_EAST, PLACE_ID_SECOND_GATE, PROP_BLUE_BANNER, PLACE_ID_BLUE_BANNERS);
    yard.Put(PROP_MOSAIC, {}, PLACE_WEST, 1.3f);
    yard.MakeLand();
    yard.PlantWoods(320, 190);

    SceneryPlan scenery = SceneryPlanOf(yard.plan);
    scenery.sounds.Add({AMBIENCE_STREET, {}, RADIUS, COURT});
    MapDesc map = yard.Finish(scenery);
    for (uint32_t team = 0; const char* name : {"red team", "blue team"})
        map.mission.startPoints[1].Add({place.GetSpot(name).at, place.GetSpot(name).facingRadians, team++});
    // Blocks the way around the outside into the other team's court.
    for (const int32_t side : {-1, 1})
        map.collisionLines.Add(
            {{0, side * int32_t(RADIUS)}, {0, side * int32_t(yard.plan.rect.y1 - XY_DIST)}});
    map.mission.previewPosition = {-1500, -1500, -950};
    map.mission.previewTarget = {100, 100, -100};
    return map;
}
