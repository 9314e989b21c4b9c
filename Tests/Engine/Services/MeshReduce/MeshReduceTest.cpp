#include <gtest/gtest.h>

#include <numeric>

#include "Sandbox/Content/Paint/Noise.h"
#include "Tests/Engine/Services/MeshReduce/Rock.h"

namespace {

MeshAdjacency Adjacency(const TArray<Coord3f>& positions, const TArray<uint16_t>& indices) {
    return MeshReduceBuildAdjacency({GR_FVF_POSITION, std::as_bytes(std::span(positions)), indices}, 0.1f);
}

float Volume(const PlainMesh& mesh) {
    float volume = 0;
    for (size_t i = 0; i < mesh.indices.Count(); i += 3) {
        const auto corner = [&](size_t j) { return mesh.vertices[mesh.indices[i + j]].position; };
        volume += MathDot(corner(0), MathCross(corner(1), corner(2))) / 6;
    }
    return volume;
}

TEST(MeshAdjacency, KnowsNeighboursByIndexAndByPlace) {
    const TArray<Coord3f> quad = {{0, 0, 0}, {5, 0, 0}, {0, 5, 0}, {5, 5, 0}, {5, 0, 0}, {0, 5, 0}};
    const TArray<int32_t> joined = {-1, 1, -1, 0, -1, -1}, apart = {-1, -1, -1, -1, -1, -1};
    EXPECT_EQ(Adjacency(quad, {0, 1, 2, 2, 1, 3}).byIndex, joined);
    const MeshAdjacency split = Adjacency(quad, {0, 1, 2, 5, 4, 3});
    EXPECT_TRUE(split.byIndex == apart && split.byPosition == joined && !split.hasRepeatedEdge);
    EXPECT_EQ(split.groups, (TArray<uint32_t>{2, 4, 1, 2, 5, 2}));
    const MeshAdjacency fin = Adjacency(quad, {0, 1, 2, 0, 1, 3, 1, 0, 5});
    EXPECT_TRUE(fin.hasRepeatedEdge && fin.byIndex[6] == 0);

    const std::tuple<float, float, bool> pairs[] = {
        {0.45f, 0.54f, true}, {0.5f, 0.7f, false}, {1.02f, 0.98f, true}, {0.98f, 1.02f, false}};
    for (const auto& [first, second, welds] : pairs)
        EXPECT_EQ(!Adjacency({{0, 0, first}, {0, 0, second}, {9, 0, 0}}, {0, 1, 2}).groups.IsEmpty(), welds)
            << first;
}

TEST(MeshReduce, OpensNoSeamAndKeepsLockedVertices) {
    const PlainMesh rock = MakeRock(48);
    const MeshAdjacency adjacency = MeshReduceBuildAdjacency(rock.Get(), 0.1f);
    const uint16_t locked[] = {100, 101, 555, 900};
    const auto levels = MeshReduceToError(rock.Get(), adjacency, {locked}, {{2.5f, 0, 0.8f}});
    EXPECT_EQ(levels[1], rock.indices);
    EXPECT_LT(levels[2].Count(), rock.indices.Count() * 2 / 3);
    EXPECT_LT(levels[0].Count(), levels[2].Count() / 2);
    EXPECT_EQ(levels[2], MeshReduceToError(rock.Get(), adjacency, {locked}, {{0.8f}})[0]);

    for (const TArray<uint16_t>& indices : levels) {
        const PlainMesh reduced = {rock.vertices, indices};
        EXPECT_EQ(
            std::ranges::count(MeshReduceBuildAdjacency(reduced.Get(), 0.1f).byPosition, MESH_NO_TRIANGLE),
            0);
        for (const uint16_t vertex : locked) EXPECT_GT(std::ranges::count(indices, vertex), 0);
        EXPECT_NEAR(Volume(reduced) / Volume(rock), 1, 0.1);
        // None reaches across the texture's seam.
        for (size_t i = 0; i < indices.Count(); i += 3)
            EXPECT_LT(std::abs(rock.vertices[indices[i]].uv.x - rock.vertices[indices[i + 1]].uv.x), 0.6f);
    }
}

// Triangles whose corners lie at one place, and edges that many triangles share.
TEST(MeshReduce, LeavesNoDegenerateTriangleOfATangle) {
    for (int32_t seed = 0; seed < 200; ++seed) {
        const auto pick = [&](int32_t i, float count) { return std::floor(NoiseHash(seed, i, 1) * count); };
        PlainMesh tangle;
        for (int32_t i = 0; i < 24; ++i)
            tangle.vertices.Add({{pick(i, 3), pick(-i, 3), 0}, {pick(i + 99, 9), 0}});
        for (int32_t i = 0; i < 60; ++i) tangle.indices.Add(static_cast<uint16_t>(pick(i + 200, 24)));
        const TArray<uint16_t> left =
            MeshReduceToCount(tangle.Get(), MeshReduceBuildAdjacency(tangle.Get(), 0.1f), {}, 14);
        for (size_t i = 0; i < left.Count(); i += 3)
            ASSERT_TRUE(left[i] != left[i + 1] && left[i] != left[i + 2] && left[i + 1] != left[i + 2])
                << seed;
    }
}

TEST(MeshReduce, CountsCollapsesAndHoldsBorders) {
    const PlainMesh sheet = ToPlain(ShapeSurface({8, 8}, [](Coord2f at) {
                                        return Coord3f{80 * at.x, 80 * at.y, 0};
                                    }).Mapped());
    const MeshAdjacency adjacency = MeshReduceBuildAdjacency(sheet.Get(), 0.1f);
    const TArray<uint16_t> half = MeshReduceToCount(sheet.Get(), adjacency, {}, 64);
    EXPECT_TRUE(half.Count() / 3 >= 64 && half.Count() / 3 <= 96) << half.Count() / 3;
    PlainMesh lifted = {sheet.vertices, half};
    for (auto& vertex : lifted.vertices) vertex.position.z = 3;
    EXPECT_FLOAT_EQ(Volume(lifted), 80 * 80);  // of the pyramid under it: so its area

    std::vector<uint16_t> all(sheet.vertices.Count());
    std::iota(all.begin(), all.end(), 0);
    EXPECT_EQ(MeshReduceToCount(sheet.Get(), adjacency, {all}, 1000), sheet.indices);
    EXPECT_TRUE(MeshReduceToCount(sheet.Get(), adjacency, {}, 1000).IsEmpty());
}

}  // namespace
