#include "Engine/Map/PathBuild/PathBsp.h"

#include <gtest/gtest.h>

TEST(PathBsp, CutsASegmentWhereItMeetsEarlierOnes) {
    using Line = std::array<double, 4>;
    const struct {
        std::vector<Line> earlier;
        Line line;
        std::vector<Line> pieces;
    } cases[] = {
        {{}, {0, 9, 0, 0}, {{0, 9, 0, 0}}},
        // Covered by one, by two together, at its start, and in its middle.
        {{{0, 9, 0, 0}}, {0, 6, 0, 0}, {}},
        {{{9, 9, 3, 3}, {5, 5, 0, 0}}, {8, 8, 1, 1}, {}},
        {{{9, 0, 3, 0}}, {6, 0, 0, 0}, {{3, 0, 0, 0}}},
        {{{0, 6, 0, 3}}, {0, 9, 0, 0}, {{0, 9, 0, 6}, {0, 3, 0, 0}}},
        {{{0, 3, 0, 1}, {0, 8, 0, 5}, {0, 9, 0, 7}, {4, 5, 0, 5}},
         {0, 9, 0, 0},
         {{0, 5, 0, 3}, {0, 1, 0, 0}}},
        // It crosses one, passes another's end, ends on one, and misses one that lies on its way.
        {{{6, 4, 0, 4}}, {3, 9, 3, 0}, {{3, 9, 3, 4}, {3, 4, 3, 0}}},
        {{{9, 5, 3, 3}}, {0, 6, 6, 0}, {{0, 6, 3, 3}, {3, 3, 6, 0}}},
        {{{9, 3, 0, 3}}, {5, 8, 5, 3}, {{5, 8, 5, 3}}},
        {{{9, 5, 4, 5}, {9, 2, 0, 2}}, {3, 8, 3, 0}, {{3, 8, 3, 2}, {3, 2, 3, 0}}},
        // A crossing of two is one point for the third.
        {{{7, 7, 0, 0}, {0, 5, 9, 2}}, {3.75, 9, 3.75, 0}, {{3.75, 9, 3.75, 3.75}, {3.75, 3.75, 3.75, 0}}},
    };
    for (const auto& [earlier, line, expected] : cases) {
        CPathBsp bsp;
        TArray<PathSegment> pieces;
        const auto insert = [&](const Line& l) {
            return bsp.Insert({{l[0], l[1]}, {l[2], l[3]}, 0}, pieces);
        };
        for (const Line& before : earlier) ASSERT_TRUE(insert(before));
        pieces.Clear();
        ASSERT_TRUE(insert(line));
        std::vector<Line> found;
        for (const auto& [start, end, portal] : pieces) found.push_back({start.x, start.y, end.x, end.y});
        EXPECT_EQ(found, expected);
    }
}
