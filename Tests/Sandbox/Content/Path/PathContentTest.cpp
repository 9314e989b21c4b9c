#include <gtest/gtest.h>

#include "Sandbox/Content/Path/PathChunks.h"
#include "Tests/Engine/Map/PathFixture/PathTown.h"

TEST(PathContent, WritesAMapInSyncOnWhichAllSpotsAreReached) {
    PathScene town = PathMakeTown();
    TArray<PathContentSpot> spots = {
        {"terrace", TOWN_ON_TERRACE}, {"jetty", TOWN_ON_JETTY}, {"exit", TOWN_BEFORE_GATE}};
    const auto write = [&] { return PathContentWriteChunk(town.GetInputs(), town.startPoints, spots); };
    const ByteArray stripped = *write();
    MsProgress converting, loading;
    ByteWriter bloated;
    ASSERT_TRUE(PathBloat(town.GetInputs(), stripped, converting, bloated));
    EXPECT_TRUE(PathIsSynced(*PathLoad(town.params, bloated.Bytes(), loading)));

    town.startPoints.Add({-480, -620});  // in a house
    EXPECT_EQ(write().Error(), "No way leads between start point 0 and start point 2 (-480, -620)");
    town.startPoints.Pop();
    spots.Add({"oak", {150, -420}});
    EXPECT_EQ(write().Error(), "Nobody can stand at oak (150, -420)");
}

TEST(PathContent, FloorsAreCoveredByTrianglesThatFaceUp) {
    const std::pair<CPathShape, float> cases[] = {
        {PathContentMakeBridge(900, 200, 150), 900 * 200},
        {PathContentMakeTerrace(300, 100, {500, 400}, 150), 300 * 100 + 456 * 356 + 100 * 22},
        {PathContentMakeJetty(400, 100, 20), 400 * 100}};
    for (const auto& [shape, expectedArea] : cases) {
        float area = 0;
        for (const auto& [indices, positions] : shape.GetMeshes())
            for (size_t i = 0; i < indices.Count(); i += 3) {
                const Coord3f normal = MathCross(positions[indices[i + 1]] - positions[indices[i]],
                                                 positions[indices[i + 2]] - positions[indices[i]]);
                EXPECT_LT(MathNormalize(normal).z, -0.8f);
                area -= normal.z / 2;
            }
        EXPECT_NEAR(area, expectedArea, 1);
        EXPECT_TRUE(std::ranges::is_sorted(shape.GetOutlines(), {}, &ModelOutlinePoint::layer));
    }
}
