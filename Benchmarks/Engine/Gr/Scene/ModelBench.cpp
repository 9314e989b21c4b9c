// What the scene does with models before anything is drawn.
#include <cmath>
#include <random>

#include "Base/Rtl/Format.h"
#include "Base/Rtl/Prop.h"
#include "Benchmarks/Bench.h"
#include "Engine/Gr/Ddi/DdiRecorder.h"
#include "Engine/Gr/Scene/GrBuild.h"
#include "Engine/Gr/Scene/GrCombiner.h"
#include "Engine/Gr/Scene/GrTransform.h"
#include "Engine/Gr/Scene/IGrGeoset.h"
#include "Engine/Gr/Scene/IGrRender.h"

namespace {

std::mt19937 s_random(1);
float Random(float low, float high) { return std::uniform_real_distribution<float>(low, high)(s_random); }

void MeasureFrustum() {
    constexpr size_t count = 100'000;
    GrTransformIdentity(GR_TRANSFORM_PROJECTION);
    GrTransformPerspective(GR_TRANSFORM_PROJECTION, 1, 10'000, 1.6f, GR_PERSPECTIVE_VERTICAL);
    GrTransformIdentity(GR_TRANSFORM_VIEW);
    GrTransformLookAt(GR_TRANSFORM_VIEW, {0, 0, -100}, {100, 50, -80}, {0, 0, -1});
    const HGrCamera camera = GrCameraGet();
    const GrFrustum& frustum = GrCameraGetFrustum(camera);
    TArray<GrBound> bounds;
    for (size_t i = 0; i < count; ++i) {
        const Coord3f low = {Random(-10'000, 10'000), Random(-10'000, 10'000), Random(-500, 0)};
        bounds.Add(GrBoundFromBox(low, low + Coord3f{Random(10, 200), Random(10, 200), Random(10, 200)}));
    }
    TArray<float> depths;
    depths.SetCount(count);
    const double together = BenchSeconds([&] {
        GrBoundTestFrustum(bounds, frustum, depths);
        BenchKeep(depths);
    });
    const double single = BenchSeconds([&] {
        for (size_t i = 0; i < count; ++i)
            depths[i] =
                GrBoundTestFrustum(bounds[i], frustum).value_or(std::numeric_limits<float>::infinity());
        BenchKeep(depths);
    });
    BenchReport(StrPrintf("Test %u boxes against a camera", count), together * 1e3, "ms", single / together,
                "times as fast as one by one");
}

void MeasureCombining() {
    constexpr uint32_t count = 10'000;
    const HGrGeoset box = GrBuildBox({-1, -1, -1}, {1, 1, 1});
    TArray<CGrCombiner> combiners;
    for (uint32_t i = 0; i < count; ++i) combiners.Emplace().Build({HandleGetObject(box)});
    const GrMatrix place = GrMatrixFromRows({0, 2, 0, 5}, {-2, 0, 0, 6}, {0, 0, 2, 7});
    const double seconds = BenchSeconds([&] {
        for (CGrCombiner& combiner : combiners) {
            combiner.SetWorldTransform(0, place, 0);
            combiner.Update();
        }
    });
    BenchReport(StrPrintf("Move %u submodels", count), seconds * 1e3, "ms");
}

void MeasureRays() {
    constexpr uint16_t side = 100;
    TArray<Coord3f> vertices;
    TArray<uint16_t> indices;
    for (uint16_t y = 0; y < side; ++y)
        for (uint16_t x = 0; x < side; ++x) {
            vertices.Add({static_cast<float>(x), static_cast<float>(y), Random(-1, 1)});
            const auto a = static_cast<uint16_t>(y * side + x);
            if (x + 1 < side && y + 1 < side)
                for (const int corner : {0, 1, +side, +side, 1, side + 1})
                    indices.Add(static_cast<uint16_t>(a + corner));
        }
    const HGrGeoset ground = GrGeosetCreate(GR_FVF_POSITION, vertices, indices);
    const CGrTransformScope scope(GR_TRANSFORM_WORLD);
    GrTransformIdentity(GR_TRANSFORM_WORLD);
    for (const float radius : {0.0f, 3.0f}) {
        const double seconds = BenchSeconds([&] {
            float distance = 1000;
            GrGeosetIntersectRayEx(ground, {50.3f, 50.4f, -100}, {0, 0, 1}, radius, distance);
            BenchKeep(distance);
        });
        BenchReport(StrPrintf("Find where a %s ray hits one of %u triangles", radius > 0 ? "thick" : "thin",
                              indices.Count() / 3),
                    seconds * 1e6, "us");
    }
}

void MeasureLights() {
    constexpr uint32_t count = 10'000, lightCount = 500;
    CDdiRecorder driver;
    CDdiQueue queue(0, driver);
    for (const bool hasExtent : {false, true}) {
        const HGrLightZone zone = GrLightZoneCreate(true);
        if (hasExtent) GrLightZoneSetExtent(zone, {0, 0, 24'576, 24'576}, 8);
        TArray<HGrLight> lights;
        for (uint32_t i = 0; i < lightCount; ++i) {
            lights.Add(GrLightCreate(GR_LIGHT_OMNI, 0xFFFFFFFF, 1, zone));
            GrLightSetPosition(lights.Top(), {Random(0, 24'576), Random(0, 24'576), 0});
            GrLightSetRange(lights.Top(), 100, 600);
        }
        TArray<GrBound> bounds;
        for (uint32_t i = 0; i < count; ++i) {
            const Coord3f low = {Random(0, 24'576), Random(0, 24'576), 0};
            bounds.Add(GrBoundFromBox(low, low + Coord3f{100, 100, 100}));
        }
        const double seconds = BenchSeconds([&] {
            for (const GrBound& bound : bounds) {
                uint32_t lightMask = 0, usedMask = 0;
                IGrLightGather(queue, zone, bound, lightMask, usedMask);
                BenchKeep(lightMask);
            }
            queue.Flush();
            driver.Clear();
        });
        BenchReport(StrPrintf("Find which of %u lights reach %u submodels%s", lightCount, count,
                              hasExtent ? ", with an extent" : ""),
                    seconds * 1e3, "ms");
    }
}

}  // namespace

int main() {
    PropContext context(true);
    PropContextSetDefault(&context);
    MeasureFrustum();
    MeasureCombining();
    MeasureRays();
    MeasureLights();
}
