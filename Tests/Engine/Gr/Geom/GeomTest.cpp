#include <gtest/gtest.h>

#include <cstring>
#include <random>

#include "Base/Rtl/Array.h"
#include "Engine/Gr/Geom/GrBound.h"
#include "Engine/Gr/Geom/GrFvf.h"

namespace {

std::mt19937 s_random(1);
float Random(float low, float high) { return std::uniform_real_distribution<float>(low, high)(s_random); }
Coord3f RandomPoint(float size) { return {Random(-size, size), Random(-size, size), Random(-size, size)}; }

GrMatrix RandomMatrix(const Coord3f& scale) {
    const GrMatrix turn =
        GrMatrixLookAlong({0, 0, 0}, MathNormalize(RandomPoint(1)), MathNormalize(RandomPoint(1)));
    const GrMatrix scaled =
        GrMatrixFromRows({scale.x, 0, 0, Random(-5, 5)}, {0, scale.y, 0, 3}, {0, 0, scale.z, 1});
    return turn * scaled;
}

void ExpectNear(const Coord3f& a, const Coord3f& b, float tolerance) {
    EXPECT_NEAR(a.x, b.x, tolerance);
    EXPECT_NEAR(a.y, b.y, tolerance);
    EXPECT_NEAR(a.z, b.z, tolerance);
}

}  // namespace

TEST(GrMatrix, InversesMapBack) {
    for (int i = 0; i < 100; ++i) {
        const GrMatrix uneven = RandomMatrix({2, 0.5f, 3}), even = RandomMatrix({2, 2, 2});
        const Coord3f p = RandomPoint(10);
        ExpectNear(GrMatrixInvert(uneven).Point(uneven.Point(p)), p, 1e-4f);
        ExpectNear(GrMatrixInvertOrthogonal(even).Point(even.Point(p)), p, 1e-4f);
        ExpectNear(GrMatrixInversePoint(even, even.Point(p)), p, 1e-4f);
        ExpectNear((uneven * even).Point(p), uneven.Point(even.Point(p)), 1e-3f);
        const GrMatrix4 both = GrMatrix4FromAffine(uneven) * GrMatrix4Invert(GrMatrix4FromAffine(uneven));
        for (int k = 0; k < 16; ++k) EXPECT_NEAR(both.m[k / 4][k % 4], k / 4 == k % 4, 1e-4f);
    }
    // A mirror has no inverse here.
    EXPECT_EQ(GrMatrixInvert(GrMatrixFromRows({-1, 0, 0, 0}, {0, 1, 0, 0}, {0, 0, 1, 0})).m[1][1], 0);
}

TEST(GrMatrix, MaxScaleIsNeverTooSmall) {
    for (int i = 0; i < 1000; ++i) {
        const Coord3f scale = {Random(0.1f, 3), Random(0.1f, 3), Random(0.1f, 3)};
        const float largest = std::max({scale.x, scale.y, scale.z});
        const GrMatrix m = RandomMatrix(scale);
        EXPECT_NEAR(GrMatrixGetMaxScale(m), largest, 1e-3f);  // exact for one scale and one rotation
        const GrMatrix sheared = m * RandomMatrix({1, 2, 0.5f});
        const Coord3f d = MathNormalize(RandomPoint(1));
        EXPECT_GE(GrMatrixGetMaxScale(sheared) * 1.00001f, MathLength(sheared.Direction(d)));
    }
}

TEST(GrMatrix, FlagsAndStripping) {
    const auto flags = [](float z) {
        return GrMatrixFromRows({1, 0, 0, 9}, {0, 1, 0, 9}, {0, 0, z, 9}).flags;
    };
    EXPECT_EQ(flags(1.004f), 0u);
    EXPECT_EQ(flags(1.01f), GR_MATRIX_SCALE | GR_MATRIX_NON_UNIFORM_SCALE);
    const uint32_t all = GR_MATRIX_STRIP_TRANSLATION | GR_MATRIX_STRIP_ROTATION | GR_MATRIX_STRIP_SCALE;
    EXPECT_EQ(GrMatrixStrip(RandomMatrix({1, 2, 3}), all), GR_MATRIX_IDENTITY);
    const GrMatrix turned = GrMatrixStrip(RandomMatrix({2, 2, 2}), GR_MATRIX_STRIP_SCALE);
    EXPECT_NEAR(MathLength(turned.Direction({0, 1, 0})), 1, 1e-5f);
}

TEST(GrBound, HoldsItsPointsAndMeetsWhatItShould) {
    TArray<Coord3f> points;
    for (int i = 0; i < 8; ++i) points.Add({float(i & 1), float(i >> 1 & 1), float(i >> 2)});
    const GrBound cube = GrBoundCompute(points.data(), points.Count(), sizeof(Coord3f));
    EXPECT_EQ(cube.extent, (Coord3f{0.5f, 0.5f, 0.5f}));
    EXPECT_FLOAT_EQ(cube.radius, std::sqrt(0.75f));
    EXPECT_EQ(GrBoundCompute(nullptr, 0, 12), GrBound{});
    const GrSphere bad[] = {{{NAN, 0, 0}, 1}, {{INFINITY, 0, 0}, 1}};
    EXPECT_EQ(GrBoundFromSpheres(bad), GrBound{});

    EXPECT_FALSE(GrBoundIntersectsBox(cube, {1, 0, 0}, {2, 1, 1}));  // a shared face
    EXPECT_TRUE(GrBoundIntersectsBox(cube, {0.9f, 0, 0}, {2, 1, 1}));
    EXPECT_TRUE(GrBoundIntersectsBox({{0, 0, 0}, 1, {1, 0, 1}}, {-1, -1, -1}, {1, 1, 1}));  // a flat one
    EXPECT_EQ(GrBoundRayDistance(cube, {0.5f, 0.5f, 0.5f}, {1, 0, 0}), 0);
    EXPECT_EQ(GrBoundRayDistance(cube, {5, 0.5f, 0.5f}, {1, 0, 0}), INFINITY);
    EXPECT_NEAR(GrBoundRayDistance(cube, {5, 0.5f, 0.5f}, {-1, 0, 0}), 4.5f - cube.radius, 1e-5f);
    EXPECT_TRUE(GrBoundIntersectsCone(cube, {-10, 3, 0.5f}, {1, 0, 0}, 0.2f));
    EXPECT_FALSE(GrBoundIntersectsCone(cube, {-10, 5, 0.5f}, {1, 0, 0}, 0.2f));
}

TEST(GrFvf, PacksVectorsAsDriversReadThem) {
    EXPECT_EQ(GrFvfPackVector({-1, 0, 1}), 0x0080FFu);
    EXPECT_EQ(GrFvfPackVector({-0.5f, 0.5f, 0}), 0x40BF80u);
}

// Each conversion against one component at a time, read and written by hand.
TEST(GrFvf, ConvertsEveryFormat) {
    const uint32_t order[] = {GR_FVF_POSITION,  GR_FVF_GROUP, GR_FVF_NORMAL, GR_FVF_DIFFUSE, GR_FVF_TANGENT,
                              GR_FVF_BITANGENT, 0x100,        0x200,         0x400,          0x800};
    const GrMatrix matrices[3] = {RandomMatrix({1, 1, 1}), RandomMatrix({2, 1, 1}), RandomMatrix({1, 1, 3})};
    constexpr size_t count = 7;
    for (int round = 0; round < 3000; ++round) {
        const auto anyFormat = [&] {
            return GR_FVF_POSITION | (s_random() & (GR_FVF_GROUP | GR_FVF_NORMAL | GR_FVF_DIFFUSE)) |
                   (s_random() % 3 ? 0 : GR_FVF_TANGENT | GR_FVF_BITANGENT) |
                   GR_FVF_TEXCOORDS(s_random() % 5);
        };
        const uint32_t sourceFvf = anyFormat();
        const bool moves = s_random() % 2;
        const uint32_t destFvf = anyFormat() & ~(moves ? GR_FVF_GROUP : 0u);
        const bool transforms = moves || (sourceFvf & GR_FVF_GROUP && !(destFvf & GR_FVF_GROUP));
        ByteArray source, dest;
        source.SetCount(count * GrVertexSize(sourceFvf));
        dest.SetCount(count * GrVertexSize(destFvf));
        for (size_t i = 0; i < source.Count(); i += 4) {
            const float value = Random(-10, 10);
            std::memcpy(&source[i], &value, 4);
        }
        if (sourceFvf & GR_FVF_GROUP)
            for (uint32_t v = 0; v < count; ++v) {
                const uint32_t group = v / 3;
                std::memcpy(&source[v * GrVertexSize(sourceFvf) + GrFvfGetOffset(sourceFvf, GR_FVF_GROUP)],
                            &group, 4);
            }
        GrFvfConvert(dest.data(), destFvf, source.data(), sourceFvf, count,
                     transforms ? std::span(matrices) : std::span<const GrMatrix>());

        for (uint32_t v = 0; v < count; ++v) {
            const GrMatrix& m = matrices[sourceFvf & GR_FVF_GROUP ? v / 3 : 0];
            for (const uint32_t component : order) {
                if (!(destFvf & component)) continue;
                const size_t size = GrVertexSize(component);
                std::byte want[12] = {};
                if (sourceFvf & component)
                    std::memcpy(want,
                                &source[v * GrVertexSize(sourceFvf) + GrFvfGetOffset(sourceFvf, component)],
                                size);
                const std::byte* got = &dest[v * GrVertexSize(destFvf) + GrFvfGetOffset(destFvf, component)];
                if (transforms && size == 12 && sourceFvf & component) {
                    Coord3f vector, result;
                    std::memcpy(&vector, want, 12);
                    std::memcpy(&result, got, 12);
                    ExpectNear(result, component == GR_FVF_POSITION ? m.Point(vector) : m.Direction(vector),
                               1e-4f);
                } else {
                    ASSERT_EQ(std::memcmp(got, want, size), 0)
                        << std::hex << sourceFvf << " to " << destFvf << " at " << component;
                }
            }
        }
    }
}

TEST(GrFvf, MakesTangentFrames) {
    struct {
        Coord3f position, normal, tangent, bitangent;
    } const vertex = {{1, 2, 3}, {0, 0, 1}, {1, 0, 0}, {0, 1, 0}};
    struct {
        Coord3f position;
        uint32_t frame[3];
    } framed;
    constexpr uint32_t all = GR_FVF_POSITION | GR_FVF_NORMAL | GR_FVF_TANGENT | GR_FVF_BITANGENT;
    GrFvfConvert(reinterpret_cast<std::byte*>(&framed), GR_FVF_POSITION | GR_FVF_TANGENT_FRAME,
                 reinterpret_cast<const std::byte*>(&vertex), all, 1);
    EXPECT_EQ(framed.frame[0], 0x8080FFu);
    EXPECT_EQ(framed.frame[1], 0xFF8080u);
    EXPECT_EQ(framed.frame[2], 0x80FF80u);
}
