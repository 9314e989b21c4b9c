#include <gtest/gtest.h>

#include "Base/Rtl/Math.h"
#include "Vq/Ui/Game/Map/GmMapFrontiers.h"

namespace {

// Where the ribbon shows, in the map's units; empty when it doesn't.
RectF GetExtent(const GmMapRibbon& ribbon) {
    RectF extent = MATH_RECT_NONE;
    for (const GmMapRibbonVertex& vertex : ribbon.vertices) {
        EXPECT_TRUE(std::isfinite(vertex.position.x) && std::isfinite(vertex.uv.x));
        if (!(vertex.color >> 24)) continue;
        extent = MathRectUnion(extent, Coord2f{vertex.position.x, -vertex.position.y});
    }
    return extent;
}

TEST(Frontier, RunsInTheMiddleAndEachRibbonOnTheOthersSide) {
    // Both holdings lie on the raster, and so does all of the line.
    const GmMapHolding holdings[] = {{{3000, 2000}, false}, {{3100, 2000}, true}};
    const TArray<GmMapFrontierLine> lines = GmMapTraceFrontiers(holdings);
    const RectF first = GetExtent(GmMapBuildRibbon(lines, false)),
                second = GetExtent(GmMapBuildRibbon(lines, true));
    for (const auto& [extent, x0, x1] : {std::tuple{first, 3050.0f, 3082.0f}, {second, 3018.0f, 3050.0f}}) {
        EXPECT_NEAR(extent.x0, x0, 1);
        EXPECT_NEAR(extent.x1, x1, 1);
        // As far as the nearer place's influence reaches, the same on both sides.
        EXPECT_NEAR(extent.y0 + extent.y1, 4000, 2);
        EXPECT_GT(extent.Height(), 120);
        EXPECT_LT(extent.Height(), 220);
    }
}

TEST(Frontier, HidesWhereOneSideIsFarOrMissing) {
    const TArray<GmMapHolding> nobodyNear[] = {
        {{{3000, 2000}, false}, {{3400, 2000}, true}}, {{{3000, 2000}, true}, {{3100, 2000}, true}}, {}};
    for (const TArray<GmMapHolding>& holdings : nobodyNear)
        for (const bool ofSecond : {false, true})
            EXPECT_TRUE(GmMapBuildRibbon(GmMapTraceFrontiers(holdings), ofSecond).indices.IsEmpty());
}

TEST(Frontier, ClosesAroundAnIsland) {
    TArray<GmMapHolding> holdings = {{{3000, 2000}, true}};
    for (uint32_t i = 0; i < 6; ++i) {
        const float radians = 2 * MATH_PI * float(i) / 6;
        holdings.Add({{3000 + 300 * std::cos(radians), 2000 + 300 * std::sin(radians)}, false});
    }
    const TArray<GmMapFrontierLine> lines = GmMapTraceFrontiers(holdings);
    const auto ring = std::ranges::find_if(lines, [](const GmMapFrontierLine& line) {
        return std::ranges::all_of(line, [](const GmMapFrontierPoint& at) {
            return MathLength(at.point - Coord2f{3000, 2000}) < 150;
        });
    });
    ASSERT_NE(ring, lines.end());
    EXPECT_EQ((*ring)[0].point, ring->Top().point);
    EXPECT_GT(ring->Count(), 5u);
}

}  // namespace
