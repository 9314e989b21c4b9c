#include <gtest/gtest.h>

#include "Sandbox/Content/Shape/Finishes.h"
#include "Sandbox/Content/Shape/Occlusion.h"
#include "Sandbox/Content/Shape/Shapes.h"

namespace {

// Only a closed mesh that faces outwards has its volume wherever it stands.
TEST(Shapes, AreClosedAndFaceOutwards) {
    const Outline hook = {{0, 0}, {3, 0}, {3, 1}, {1, 1}, {1, 3}, {0, 3}};
    const std::tuple<const char*, Mesh, float> cases[] = {
        {"box", ShapeBox({2, 3, 4}), 24},
        {"bevelled", ShapeBox({2, 3, 4}, 0.1f), 23.8f},
        {"extrusion", ShapeExtrude(hook, 2).Mirrored(), 10},
        {"lathe", ShapeLathe({{0, 0}, {2, 0}, {0, 3}}, 64), 4 * MATH_PI},
        {"ball", ShapeBall({1, 2, 3}, 64).Roughened(1, 0.01f), 8 * MATH_PI},
        {"torus", ShapeTorus(3, 1, 64, 32), 6 * MATH_PI * MATH_PI},
        {"loft", ShapeLoft({{{0, 0, 0}, 1}, {{4, 0, 0}, 1}}, {.section = hook, .steps = 3}), 20},
        {"subdivided", ShapeBall({2, 2, 2}, 48).Subdivided(), 32 * MATH_PI / 3},
    };
    for (const auto& [name, shape, expected] : cases) {
        const Mesh mesh = shape.Moved({9, 8, 7});
        float volume = 0;
        for (size_t triangle = 0; triangle < mesh.indices.Count() / 3; ++triangle) {
            const MeshVertex& corner = mesh.vertices[mesh.indices[3 * triangle]];
            volume += MathDot(corner.position, mesh.GetFaceNormal(triangle)) / 6;
            ASSERT_GT(MathDot(corner.normal, MathNormalize(mesh.GetFaceNormal(triangle))), 0.7f) << name;
        }
        EXPECT_NEAR(volume / expected, 1, 0.02) << name;
    }
}

TEST(Sculpture, GivesEachPlaceItsOwnTexelAndShadesCorners) {
    CSculpture sculpture({128, 64});
    sculpture.Add(ShapeBox({40, 40, 2}), FinishPlain(PAINT_WHITE))
        .Add(ShapeBox({10, 10, 30}), FinishPlain(PAINT_WHITE), 2);
    const Mesh mesh = sculpture.GetMesh();
    std::vector<uint32_t> chartAt(128 * 64, ~0u);
    for (size_t first = 0; first < mesh.indices.Count(); first += 3) {
        const auto texel = [&](size_t i) {
            return Coord2f{128 * mesh.vertices[mesh.indices[first + i]].uv.x,
                           64 * mesh.vertices[mesh.indices[first + i]].uv.y};
        };
        const uint32_t chart = mesh.vertices[mesh.indices[first]].chart;
        RasterTriangle(texel(0), texel(1), texel(2), {128, 64}, [&](size_t index, const Coord3f&) {
            EXPECT_TRUE(chartAt[index] == ~0u || chartAt[index] == chart);
            chartAt[index] = chart;
        });
    }
    EXPECT_LT(std::ranges::count(chartAt, ~0u), 128 * 64 * 0.6);

    const COcclusion occlusion(mesh, {});
    EXPECT_EQ(occlusion.GetOpenness(At(0, 0, 30), AXIS_UP), 1);
    EXPECT_NEAR(occlusion.GetOpenness(At(5.2f, 0, 2), AXIS_UP), 0.55, 0.1);
}

}  // namespace
