#include "Base/Rtl/Prop.h"
#include "Engine/Map/Terrain/Terrain.h"
#include "Fuzz/Fuzz.h"
#include "Sandbox/Content/Land/TerrainWriter.h"
#include "Tests/Engine/Map/Terrain/Fixture/RoughGround.h"

constexpr RectF MAP = {0, 0, CHUNK_DIMS, CHUNK_DIMS};

// A Terrain chunk in either stage, and a frame near and far with all queries.
void FuzzInput(std::span<const std::byte> input) {
    static PropContext s_context(true);
    const CPropScope scope(&s_context);
    const Result<ByteArray> bloated = BloatGround(MAP, input);
    MsProgress progress;
    const Result<TerrainPtr> loaded =
        TrnLoad(MAP, MAP_FLAG_GROUND_FLOOR, bloated ? *bloated : input, {}, progress);
    if (!loaded) return;

    CTerrain& terrain = **loaded;
    TArray<Coord3f> line;
    TArray<Coord3f> triangles;
    for (const float x : {1000.0f, 10000.0f}) {
        TrnUpdateFrame(terrain, {x, 1000, -500}, true);
        TrnQueryLine(terrain, {-5, 10}, {3000, 3100}, line);
        TrnQueryGeoMeshCircle(terrain, {{100, 3000}, 300}, triangles);
        TrnQueryLightColor(terrain, {3071, 0});
    }
    Coord3f normal;
    TrnQueryAltitude(TrnGetGround(terrain), {{100, 3000}, 300}, &normal);
    TrnQueryIntersectSimple(TrnGetGround(terrain), {0, 3072, -900}, {3072, 0, 900});
}

std::vector<ByteArray> FuzzSeeds() {
    const ByteArray stripped = TerrainWriteStripped(MakeRoughGround({1, 1}));
    return {stripped, *BloatGround(MAP, stripped)};
}
