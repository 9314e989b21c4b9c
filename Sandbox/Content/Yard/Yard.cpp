#include "Sandbox/Content/Yard/Yard.h"

#include "Base/Rtl/Random.h"
#include "Sandbox/Content/Catalog/Catalog.h"
#include "Sandbox/Content/Land/Land.h"
#include "Sandbox/Content/Scenery/Scenery.h"

namespace {

constexpr Coord2f FAR_BANK = {0, 1650};

Land MakeLand() {
    const auto level = [](Coord2f at, Coord2f halfSize, std::optional<ELandTile> tile = {}) {
        return LandPlot{
            .at = at, .halfSize = halfSize, .cornerRadius = 120, .tile = tile, .height = YARD_LEVEL};
    };
    return LandMake(
        {.rect = {-CHUNK_DIMS, -CHUNK_DIMS, CHUNK_DIMS, CHUNK_DIMS},
         .floorHeight = YARD_LEVEL,
         .swellHeight = 20,
         .rimWidth = 1100,
         .rimHeight = 700,
         .ridges = {{{{{1300, -900}, 520, 330}, {{1300, -150}, 520, 330}}}},
         .waters = {{{{{-3200, 1100}, 150}, {{0, 950}, 130}, {{3200, 1200}, 150}}, 60, 250}},
         .plots = {level({0, -650}, {780, 900}), level(YARD_SQUARE, {260, 260}, LAND_TILE_COBBLES),
                   level(FAR_BANK, {240, 240})},
         .roads = {{{{{0, -1800}, 90}, {{0, 150}, 90}}}}});
}

void PlaceBuildings(MapDesc& map) {
    const auto place = [&](FileId model, Coord2f at, float turnRadians = 0) -> MapPropDesc& {
        return map.props.Emplace(MapPropDesc{model, map.OnGround(at), turnRadians});
    };
    map.props.Add({.model = YARD_FILE_BRIDGE,
                   .position = {YARD_BRIDGE.x, YARD_BRIDGE.y, -YARD_LEVEL},
                   .id = YARD_ID_BRIDGE});
    place(YARD_FILE_GATE, YARD_GATE).id = YARD_ID_GATE;
    place(YARD_FILE_BANNER, {230, -1020}).id = YARD_ID_BANNER;
    place(YARD_FILE_TREE, YARD_TREE).id = YARD_ID_TREE;
    place(YARD_FILE_TOWER, YARD_TOWER).id = YARD_ID_TOWER;
    place(YARD_FILE_HUT, {-520, -620}, -1.4f);
    place(YARD_FILE_HUT, {540, -500}, 1.8f).scale = 1.15f;
    for (const float x : {-490.0f, 490.0f}) place(YARD_FILE_WALL, YARD_GATE + Coord2f{x, 0});

    MapPropDesc& ball = place(YARD_FILE_BALL, {260, -120});
    ball.flags = PR_FLAG_MIRRORS;
    ball.outline = {{220, -160}, {300, -160}, {300, -80}, {220, -80}};
}

void PlaceTrees(MapDesc& map, const Land& land) {
    CRandom random(1);
    const auto pick = [&](float reach) { return reach * (2 * random.GetFloat() - 1); };
    for (size_t count = 0; count < 40;) {
        const Coord2f at = {pick(2400), pick(2400)};
        if (land.Sample(land.plotDistance, at) < 250 || land.Sample(land.waterDistance, at) < 450 ||
            land.Sample(land.slope, at) > 0.5f || std::abs(at.x) < 400 || MathLength(at - YARD_TOWER) < 300)
            continue;
        map.props.Add({YARD_FILE_TREE,
                       map.OnGround(at),
                       pick(MATH_PI),
                       1 + pick(0.3f),
                       {pick(0.08f), pick(0.08f), -1}});
        ++count;
    }
}

MapDesc DescribeWithMesh() {
    const Land land = MakeLand();
    MapDesc map = {MAP_FILE_YARD_WITH_MESH, land.ground};
    map.mission.startPoints[0] = {{YARD_SQUARE}};
    const auto isOpen = [&](Coord2f at) {
        return land.Sample(land.slope, at) < 0.4f && land.GetHeight(at) > 0;
    };
    const auto getAltitude = [&](Coord2f at) { return -land.GetHeight(at); };
    map.chunks.Add(
        {MAP_CHUNK_PATH_ENGINE, PathContentWriteMesh({-1920, -1920, 1920, 1920}, isOpen, getAltitude)});
    SceneryAdd(map, {});
    return map;
}

}  // namespace

MapDesc YardDescribe() {
    const Land land = MakeLand();
    MapDesc map = {MAP_FILE_YARD, land.ground};
    PlaceBuildings(map);
    PlaceTrees(map, land);

    map.mission = {{{{{YARD_SQUARE}, {FAR_BANK}}, {}, {}}}, {-900, 1700, -700}, {100, -300, -100}};
    map.spots = {{"the bridge", {YARD_BRIDGE.x, YARD_BRIDGE.y, YARD_PLANE_BRIDGE}},
                 {"the road before the gate", {0, -1500}}};
    // The gate is the only way through the wall.
    for (const int32_t side : {-1, 1})
        map.collisionLines.Add({{side * 700, int32_t(YARD_GATE.y)}, {side * 3000, int32_t(YARD_GATE.y)}});
    map.locations[0] = {{YARD_SQUARE, 300}};
    map.lights = {{map.OnGround({0, -1050}, 150), 0xFFB060, 1, 60, 320}};
    const auto inWall = [](float x, float height) { return Coord3f{x, YARD_GATE.y, -YARD_LEVEL - height}; };
    map.occluders = {{inWall(130, 0), inWall(720, 0), inWall(720, 190), inWall(130, 190)}};
    map.cubeMaps = {map.OnGround(YARD_SQUARE, 100), map.OnGround(FAR_BANK, 100)};
    SceneryAdd(map, {});
    return map;
}

void YardListFiles(CCatalog& catalog) {
    YardListProps(catalog);
    catalog.Add(MAP_FILE_YARD, "Map/Yard",
                [&] { return *MapWrite(YardDescribe(), MapModelsOfCatalog(catalog)); });
    catalog.Add(MAP_FILE_YARD_WITH_MESH, "Map/YardWithMesh",
                [&] { return *MapWrite(DescribeWithMesh(), MapModelsOfCatalog(catalog)); });
}
