#include <gtest/gtest.h>

#include "Base/Rtl/Prop.h"
#include "Engine/Gr/Ddi/DdiDriver.h"
#include "Engine/Gr/Device/GrPerf.h"
#include "Engine/Gr/Scene/GrRender.h"
#include "Engine/Gr/Scene/GrTransform.h"
#include "Tests/Allocations.h"

// Counts for the whole program, which works as before. Where only one half of a pair is inlined, the compiler
// takes the other for the standard one.
#pragma GCC diagnostic ignored "-Wmismatched-new-delete"

namespace {

class IdleDriver final : public IDdiDriver {
public:
    EDdiResult Execute(uint32_t, std::span<const DdiCommand>) override { return DDI_RESULT_OK; }
    std::optional<GrAdapterInfo> GetAdapter(uint32_t) override { return {}; }
    std::optional<GrDisplayMode> GetDisplayMode(uint32_t, uint32_t) override { return {}; }
};

}  // namespace

TEST(Frame, OneThatRepeatsTheLastAllocatesNothing) {
    PropContext context(true);
    PropContextSetDefault(&context);
    IdleDriver driver;
    DdiDriverRegister(GR_INTERFACE_GLES3, &driver);
    const HGrDevice device = GrDeviceCreate(GR_INTERFACE_GLES3);

    GrTransformIdentity(GR_TRANSFORM_PROJECTION);
    GrTransformIdentity(GR_TRANSFORM_VIEW);
    GrTransformIdentity(GR_TRANSFORM_WORLD);
    GrTransformOrthoRect(GR_TRANSFORM_PROJECTION, {-1, -1, 1, 1}, 10);
    struct Vertex {
        Coord3f position, normal;
    };
    const std::array<Vertex, 3> vertices = {{{{0, 0, 1}, {}}, {{0, 1, 1}, {}}, {{1, 0, 1}, {}}}};
    const HGrGeoset triangle =
        GrGeosetCreate(GR_FVF_POSITION | GR_FVF_NORMAL, vertices, std::array<uint16_t, 3>{0, 1, 2});
    const HGrLight light = GrLightCreate(GR_LIGHT_DIRECTIONAL, 0xFFFFFF, 1);
    TArray<HGrModel> models;
    for (uint32_t i = 0; i < 500; ++i) {
        const HGrTexture texture = GrTextureCreateEmpty(GR_FORMAT_ARGB8888, {4, 4});
        const HGrMaterial material =
            GrMaterialCreate({{.texture = texture,
                               .flags = GR_TEXFLAG_MODULATE_ARG | GR_TEXFLAG_DIFFUSE_COLOR,
                               .texArray = GR_TEXARRAY_POSITION}});
        models.Add(GrModelCreate({{.geometry = triangle, .material = material}}));
        GrModelSetTransform(models.Top(), 0);
        GrModelSetCamera(models.Top());
    }

    const auto drawFrame = [&] {
        const size_t before = AllocationsGetCount();
        const uint32_t drawn = GrPerfCounterGet(GR_COUNTER_SUBMODELS_QUEUED, GR_PERIOD_THIS_FRAME);
        GrDeviceClear(GR_CLEAR_COLOR);
        GrDeviceRenderModels(models);
        for (const HGrModel& model : models) GrDeviceRenderModels({&model, 1});
        EXPECT_EQ(GrPerfCounterGet(GR_COUNTER_SUBMODELS_QUEUED, GR_PERIOD_THIS_FRAME) - drawn, 1000u);
        GrDeviceEndFrame();
        return AllocationsGetCount() - before;
    };
    EXPECT_GT(drawFrame(), 0u);
    drawFrame();
    EXPECT_EQ(drawFrame(), 0u);
    EXPECT_EQ(drawFrame(), 0u);
}
