#include "Engine/Map/MapRecord.h"
#include "Sandbox/Content/Land/TerrainWriter.h"
#include "Tests/Engine/Gr/Gles3/Gles3Test.h"
#include "Tests/Engine/Map/Fixture/MapStage.h"

namespace {

constexpr Coord2u SIZE = {192, 108};

MapDesc DescribeHills() {
    MapDesc map = MapDescribePlain(6);
    MapForEachCell(TrnGetVertexRect(map.ground), [&](Coord2i sample) {
        map.ground.heights[sample] = -600 - 550 * std::sin(sample.x / 9.0f) * std::sin(sample.y / 11.0f);
    });
    TerrainRoundHeights(map.ground);
    CRandom random(1);
    const auto pick = [&](float reach) { return reach * (2 * random.GetFloat() - 1); };
    while (map.props.Count() < 300)
        map.props.Add({map.props.Count() % 4 ? YARD_FILE_HUT : YARD_FILE_TOWER,
                       map.OnGround({pick(9000), pick(9000)}), pick(3)});
    return map;
}

class Flight : public Gles3 {
protected:
    ~Flight() override {
        MapDestroy();
        ModelShutdown();
    }

    static CImage Draw(size_t& modelCount) {
        TArray<HGrModel> models;
        MapRender(0, models);
        modelCount += models.Count();
        GrDeviceClear(GR_CLEAR_COLOR | GR_CLEAR_DEPTH, BLUE);
        GrDeviceRenderModels(models);
        CImage image = ReadBack(SIZE);
        GrDeviceEndFrame();
        return image;
    }

    const CContentArchive m_content;
};

TEST_F(Flight, WhatIsLeftOutWouldNotHaveShown) {
    SetSize(SIZE);
    MapCreate(CMapStage::Store(DescribeHills()));
    MapSetTerrainBudget(MAP_TERRAIN_BUDGET_ALL);
    GrTextureFinishLoads();
    MapRecord& map = IMapGet();
    size_t some = 0, all = 0;
    for (float radians = 0; radians < 6; radians += 0.4f) {
        const Coord2f at = {6000 * std::cos(radians), 5000 * std::sin(radians)};
        const Coord3f eye = {at.x, at.y, MapGetTerrainAltitude(at) - 200};
        const MapCamera camera = {
            eye, eye + Coord3f{-std::cos(radians + 0.5f), -std::sin(radians + 0.5f), 0} * 10};
        CMapStage::SetCamera(camera);
        for (int frame = 0; frame < 2; ++frame) ModelViewSet(eye, MapUpdate(0, camera));
        const CImage culled = Draw(some);
        map.vis->SetAllVisible();
        PrUpdate(*map.props, eye, camera.target, INFINITY, map.vis->GetBits());
        const CImage whole = Draw(all);
        EXPECT_TRUE(std::ranges::equal(culled.GetBits(), whole.GetBits())) << radians;
    }
    EXPECT_LT(some, all / 2);
}

}  // namespace
