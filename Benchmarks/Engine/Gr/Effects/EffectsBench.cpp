// A frame's worth of effects: they move, sort, and write their vertices.
#include "Base/Rtl/Prop.h"
#include "Benchmarks/Bench.h"
#include "Engine/Gr/Effects/GrCloud.h"
#include "Engine/Gr/Effects/GrStreak.h"
#include "Engine/Gr/Scene/GrTransform.h"
#include "Engine/Gr/Scene/IGrGeometry.h"
#include "Tests/Engine/Gr/Effects/Cape.h"

namespace {

constexpr float FRAME = 1.0f / 30;  // in which every cloth takes a step

// One after the other into the same memory, as a driver does it.
class Writer {
public:
    Writer() {
        m_vertices.SetCount(0x1000000);
        m_indices.SetCount(0x200000);
        GrTransformIdentity(GR_TRANSFORM_PROJECTION);
        GrTransformPerspective(GR_TRANSFORM_PROJECTION, 1, 5000, 1, GR_PERSPECTIVE_VERTICAL);
        GrTransformIdentity(GR_TRANSFORM_VIEW);
        GrTransformLookAt(GR_TRANSFORM_VIEW, {0, -500, 0}, {0, 0, 0}, {0, 0, -1});
        m_camera = GrCameraGet();
    }
    void Begin() { m_vertexEnd = m_indexEnd = 0; }
    void Write(const HGrGeometry& geometry) {
        auto& dynamic = static_cast<CGrDynamic&>(*HandleGetObject(geometry));
        const size_t size = dynamic.GetVertexCount() * GrVertexSize(dynamic.GetFvf());
        dynamic.Output({std::span(m_vertices).subspan(m_vertexEnd, size),
                        std::span(m_indices).subspan(m_indexEnd, dynamic.GetIndexCount()),
                        {&GR_MATRIX_IDENTITY, 1},
                        GrCameraGetFrustum(m_camera),
                        GR_MATERIAL_SORT_CENTER});
        m_vertexEnd += size;
        m_indexEnd += dynamic.GetIndexCount();
    }

private:
    ByteArray m_vertices;
    TArray<uint16_t> m_indices;
    size_t m_vertexEnd = 0, m_indexEnd = 0;
    HGrCamera m_camera;
};

struct Clouds {
    Clouds() {
        for (int i = 0; i < 100; ++i) {
            clouds.Add(GrCloudCreate({.acceleration = {0, 0, 20},
                                      .drag = 0.3f,
                                      .lifetime = {2, 2},
                                      .flags = GR_CLOUD_QUAD_GEOMETRY}));
            GrCloudAddEmitter(clouds.Top(), {.shape = GR_CLOUD_SPHERE,
                                             .period = 2.0f / 500,
                                             .size = {0, 20},
                                             .velocity = {0, 0, -40},
                                             .random = {0, 20}});
            GrCloudSetColorRamp(clouds.Top(), std::array{GrColorKey{0, ~0u}, GrColorKey{2, 0}});
            GrCloudSetScaleRamp(clouds.Top(), std::array{GrScaleKey{0, 1}, GrScaleKey{2, 5}});
        }
        for (int i = 0; i < 100; ++i) Step();
    }
    void Step() {
        for (const HGrCloud& cloud : clouds) GrCloudStep(cloud, FRAME);
    }
    TArray<HGrCloud> clouds;
};

struct Cloths {
    Cloths() {
        const HGrMaterial material =
            GrMaterialCreate({{.texture = GrTextureCreateEmpty(GR_FORMAT_ARGB8888, {4, 4})}});
        for (int i = 0; i < 50; ++i) {
            cloths.Add(Cape{.columns = 11, .rows = 15}.Create());
            GrClothAddCollider(cloths.Top(), {.type = GR_CLOTH_CAPSULE, .axis = {0, 0, 1}, .radius = 8});
            GrClothAddCollider(cloths.Top(), {.type = GR_CLOTH_SPHERE, .radius = 10});
            models.Add(GrModelCreate({{.geometry = cloths.Top(), .material = material}}));
        }
    }
    void Step() {
        for (size_t i = 0; i < cloths.Count(); ++i)
            GrClothStepWithModel(cloths[i], FRAME, models[i], 0,
                                 {.rigidness = 8, .acceleration = {10, 50, 300}});
    }
    TArray<HGrCloth> cloths;
    TArray<HGrModel> models;
};

struct Ribbons {
    Ribbons() {
        for (int i = 0; i < 100; ++i) {
            streaks.Add(GrStreakCreate());
            GrStreakAddEmitter(streaks.Top(), {.lifetime = 0.5f, .dropPeriod = 0.02f});
        }
        for (int i = 0; i < 100; ++i) Step();
    }
    void Step() {
        angle += 0.2f;
        const Coord3f direction = {std::cos(angle), std::sin(angle), 0};
        for (const HGrStreak& streak : streaks) {
            GrStreakMoveEmitter(streak, 0, FRAME, {direction * 10, {}}, {direction * 40, {}});
            GrStreakUpdateBounds(streak);
        }
    }
    TArray<HGrStreak> streaks;
    float angle = 0;
};

}  // namespace

int main() {
    PropContext context(true);
    const CPropScope scope(&context);
    Writer writer;
    Clouds clouds;
    Cloths cloths;
    Ribbons ribbons;

    // Each as a part of whole frames, so that none finds its data in the cache that the others have used.
    double parts[3] = {1, 1, 1};
    const double all = BenchSeconds([&] {
        writer.Begin();
        const auto measure = [](double& best, auto&& function) {
            const auto start = std::chrono::steady_clock::now();
            function();
            const std::chrono::duration<double> passed = std::chrono::steady_clock::now() - start;
            best = std::min(best, passed.count());
        };
        measure(parts[0], [&] {
            clouds.Step();
            for (const HGrCloud& cloud : clouds.clouds) writer.Write(cloud);
        });
        measure(parts[1], [&] {
            cloths.Step();
            for (const HGrCloth& cloth : cloths.cloths) writer.Write(cloth);
        });
        measure(parts[2], [&] {
            ribbons.Step();
            for (const HGrStreak& streak : ribbons.streaks) writer.Write(streak);
        });
    });
    BenchReport("100 clouds with 50,000 particles", parts[0] * 1e3, "ms");
    BenchReport("50 cloths with 165 vertices", parts[1] * 1e3, "ms");
    BenchReport("100 ribbons", parts[2] * 1e3, "ms");
    BenchReport("All effects of a frame", all * 1e3, "ms", 4e-3 / all, "times within 4 ms");
}
