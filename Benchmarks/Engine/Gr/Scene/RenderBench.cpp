#include "Base/Rtl/Format.h"
#include "Base/Rtl/Prop.h"
#include "Benchmarks/Bench.h"
#include "Engine/Gr/Ddi/DdiDriver.h"
#include "Engine/Gr/Device/GrPerf.h"
#include "Engine/Gr/Scene/GrRender.h"
#include "Engine/Gr/Scene/GrTransform.h"

namespace {

// Takes commands and does nothing, so that only the core is measured.
class IdleDriver final : public IDdiDriver {
public:
    EDdiResult Execute(uint32_t, std::span<const DdiCommand>) override { return DDI_RESULT_OK; }
    std::optional<GrAdapterInfo> GetAdapter(uint32_t) override { return GrAdapterInfo{}; }
    std::optional<GrDisplayMode> GetDisplayMode(uint32_t, uint32_t) override { return {}; }
};

// Triangles in a grid before the camera, with 100 materials that come by turns.
TArray<HGrModel> CreateModels(uint32_t count) {
    GrTransformIdentity(GR_TRANSFORM_VIEW);
    GrTransformIdentity(GR_TRANSFORM_PROJECTION);
    GrTransformPerspective(GR_TRANSFORM_PROJECTION, 1, 1000, 1, GR_PERSPECTIVE_VERTICAL);
    TArray<HGrMaterial> materials;
    for (uint32_t i = 0; i < 100; ++i)
        materials.Add(GrMaterialCreate({{.texture = GrTextureCreateEmpty(GR_FORMAT_ARGB8888, {4, 4}),
                                         .flags = GR_TEXFLAG_MODULATE_ARG | GR_TEXFLAG_DIFFUSE_COLOR,
                                         .texArray = GR_TEXARRAY_POSITION}}));
    const std::array<Coord3f, 3> corners = {{{0, 0, 0}, {0, 1, 0}, {1, 0, 0}}};
    const HGrGeoset triangle = GrGeosetCreate(GR_FVF_POSITION, corners, std::array<uint16_t, 3>{0, 1, 2});

    TArray<HGrModel> models;
    for (uint32_t i = 0; i < count; ++i) {
        const CGrTransformScope scope(GR_TRANSFORM_WORLD);
        GrTransformIdentity(GR_TRANSFORM_WORLD);
        const Coord3f cell = {static_cast<float>(i % 20), static_cast<float>(i / 20 % 20),
                              static_cast<float>(i / 400)};
        GrTransformTranslate(GR_TRANSFORM_WORLD, Coord3f{-30, -30, 200} + cell * 3);
        const HGrModel model = GrModelCreate({{.geometry = triangle, .material = materials[i % 100]}});
        GrModelSetTransform(model, 0);
        GrModelSetCamera(model);
        models.Add(model);
    }
    return models;
}

void MeasureRender(uint32_t count, uint32_t callCount) {
    const TArray<HGrModel> models = CreateModels(count);
    const std::span<const HGrModel> all = models;
    const uint32_t callSize = count / callCount;
    GrDeviceEndFrame();
    GrDeviceRenderModels(all);
    ASSERT(GrPerfCounterGet(GR_COUNTER_SUBMODELS_QUEUED, GR_PERIOD_THIS_FRAME) == count);
    const double seconds = BenchSeconds([&] {
        for (uint32_t call = 0; call < callCount; ++call)
            GrDeviceRenderModels(all.subspan(call * callSize, callSize));
        GrDeviceEndSubFrame();
    });
    BenchReport(StrPrintf("Draw %u submodels in %u calls, without a driver", count, callCount), seconds * 1e3,
                "ms");
}

}  // namespace

int main() {
    PropContext context(true);
    PropContextSetDefault(&context);
    const HGrLight sun = GrLightCreate(GR_LIGHT_DIRECTIONAL, 0xFFFFFF, 1);
    IdleDriver driver;
    DdiDriverRegister(GR_INTERFACE_GLES3, &driver);
    const HGrDevice device = GrDeviceCreate();
    MeasureRender(1'000, 1);
    MeasureRender(1'000, 200);
    MeasureRender(10'000, 1);
    MeasureRender(10'000, 500);
}
