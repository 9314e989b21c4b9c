#include "Base/Spatial/GridWalker.h"

#include <gtest/gtest.h>

#include <cmath>
#include <random>

#include "Base/Spatial/BitArray2d.h"

namespace {

using Cells = std::vector<Coord2i>;

Cells Rest(GridWalker& walker, bool inside) {
    Cells cells;
    for (; inside; inside = walker.Next()) cells.push_back(walker.GetCell());
    return cells;
}

}  // namespace

TEST(GridWalker, EntersStepsAndEnds) {
    const struct {
        Coord2f from, to;
        Cells cells;
    } cases[] = {
        {{1, 1}, {9, 2}, {{0, 2}}},
        {{15, 15}, {15, 15}, {{1, 1}}},
        {{0, 0}, {0, 0}, {{0, 2}}},
        {{40, 15}, {40, 15}, {}},
        {{15, 30}, {15, 30}, {}},
        {{-50, 25}, {15, 25}, {{0, 0}, {1, 0}}},
        {{40, 5}, {25, 5}, {{3, 2}, {2, 2}}},
        {{5, 5}, {15, 15}, {{0, 2}, {0, 1}, {1, 1}}},
        {{25, 5}, {900, 5}, {{2, 2}, {3, 2}}},
        {{-5, 5}, {-1, 50}, {}},
        {{5, 5}, {NAN, 5}, {}},
        {{5, INFINITY}, {5, 5}, {}},
    };
    GridWalker walker({0, 0, 40, 30}, {4, 3});
    for (const auto& c : cases) EXPECT_EQ(Rest(walker, walker.Start(c.from, c.to)), c.cells) << &c - cases;
    EXPECT_EQ(Rest(walker, walker.StartCircle({5, 5}, {0.01f, 0}, {2, 2, 21, 8})),
              (Cells{{0, 2}, {1, 2}, {2, 2}}));
    EXPECT_EQ(Rest(walker, walker.StartCircle({5, 5}, {0, 0}, {2, 2, 21, 8})), (Cells{{0, 2}}));
    EXPECT_FALSE(walker.StartCircle({35, 5}, {-1, 0}, {2, 2, 21, 8}));
}

// Segments between the grid's own points pass through many corners, where rounding decides.
TEST(GridWalker, CoversEverySegmentToItsEnd) {
    std::mt19937 random(1);
    GridWalker walker({-3072, -3072, 3072, 3072}, {64, 64});
    const auto coordinate = [&] { return 96.0f * static_cast<float>(random() % 63) - 2976; };
    for (int i = 0; i < 3000; ++i) {
        const Coord2f from = {coordinate(), coordinate()}, to = {coordinate(), coordinate()};
        double reached = 0;
        for (bool inside = walker.Start(from, to); inside; inside = walker.Next()) {
            ASSERT_EQ(walker.GetEntry(), reached);
            reached = walker.GetExit();
            const RectF rect = walker.GetRect();
            for (const double t : {walker.GetEntry(), reached}) {
                ASSERT_NEAR(from.x + (to.x - from.x) * t, rect.x0 + 48, 48.001);
                ASSERT_NEAR(from.y + (to.y - from.y) * t, rect.y0 + 48, 48.001);
            }
        }
        ASSERT_EQ(reached, 1);
    }
}

TEST(BitArray2d, GrowsAndKeepsNeighboursApart) {
    BitArray2d table;
    table.Set(47, 5, 3);
    table.Set(46, 5, 2);
    table.Set(47, 5, 1);
    EXPECT_EQ(table.Get(47, 5), 1u);
    EXPECT_EQ(table.Get(46, 5), 2u);
    EXPECT_EQ(table.Get(48, 5) + table.Get(47, 6) + table.Get(47, 4) + table.Get(15, 5), 0u);
}
