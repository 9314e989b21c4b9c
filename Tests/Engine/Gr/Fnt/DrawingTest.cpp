// From a line of glyphs to pages of pixels.
#include <gtest/gtest.h>

#include "Base/Rtl/Log.h"
#include "Engine/Gr/Fnt/FntBand.h"
#include "Engine/Gr/Fnt/FntCanvas.h"
#include "Engine/Gr/Fnt/GrFont.h"

namespace {

constexpr uint32_t WHITE = 0xFFFFFFFF;

// What an effect makes of single pixels of coverage.
std::string Convert(std::initializer_list<Coord2i> covered, uint32_t flags) {
    CFntCanvas canvas({0, 0, 5, 5});
    for (const Coord2i& at : covered) canvas.DrawRule(at.y, at.x, at.x + 1);
    const FntRamp ramp(WHITE, {});
    std::array<FntPixel, 25> pixels;
    FntConvert(pixels.data(), 5, canvas.GetCoverage(0, 0), {5, 5}, flags, ramp);
    std::string text;
    for (const FntPixel pixel : pixels) {
        if (text.size() % 6 == 5) text += "/";
        const uint32_t alpha = pixel >> 12;
        text += !alpha ? "." : pixel & 0xFFF ? "#" : StrPrintf("%x", alpha);
    }
    return text;
}

}  // namespace

TEST(FontDrawing, EffectsLookAroundThem) {
    const struct {
        uint32_t flags;
        const char* expected;
    } cases[] = {
        {0, "...../...../..#../...../....."},
        {GR_FONT_FLAG_ACCEL | GR_FONT_FLAG_UNDERLINE | GR_FONT_FLAG_STRIKE, "...../...../..#../...../....."},
        {GR_FONT_FLAG_BOLD, "...../...../..##./...../....."},
        {GR_FONT_FLAG_INVERSE, "#####/#####/##.##/#####/#####"},
        {GR_FONT_FLAG_OUTLINE, "...../.777./.7#7./.777./....."},
        {GR_FONT_FLAG_SHADOW, "...../...../..#../...e./....."},
        {GR_FONT_FLAG_SHADOW_UP, "...../.e.../..#../...../....."},
        {GR_FONT_FLAG_GLOW, "11111/11111/11#11/11111/11111"},
    };
    for (const auto& [flags, expected] : cases) EXPECT_EQ(Convert({{2, 2}}, flags), expected) << flags;
    // From beyond the edge
    EXPECT_EQ(Convert({{-1, -1}}, GR_FONT_FLAG_SHADOW), "e..../...../...../...../.....");

    std::string log;
    const int sink = LogAddSink([&](ELogSeverity, std::string_view line) { log += line; });
    EXPECT_EQ(Convert({{2, 2}}, GR_FONT_FLAG_SHADOW | GR_FONT_FLAG_OUTLINE), "...../...../..#../...../.....");
    LogRemoveSink(sink);
    EXPECT_NE(log.find("No converter available for effects 0x18"), log.npos);
}

TEST(FontDrawing, RampsFollowTheLevels) {
    const FntRamp even(0x80FF8040, {});
    EXPECT_EQ(even.plain[0], 0x0F84);
    EXPECT_EQ(even.plain[128], 0x4F84);
    EXPECT_EQ(even.plain[255], 0x8F84);
    // Black below shines through as the glyph gets thinner.
    EXPECT_EQ(even.shadowed[0], even.plain);
    EXPECT_EQ(even.shadowed[15][0], 0x7000);
    EXPECT_EQ(even.shadowed[15][255] >> 12, 0xB);

    // Dim up to where it's opaque, then the colour itself, then brighter.
    const FntRamp fitted(0xFF808000, {32, 96, 192, 240});
    EXPECT_EQ(fitted.plain[32], 0x0440);
    EXPECT_EQ(fitted.plain[64], 0x8440);
    EXPECT_EQ(fitted.plain[96], 0xF440);
    EXPECT_EQ(fitted.plain[192], 0xF880);
    EXPECT_EQ(fitted.plain[255], 0xFFF3);
}

TEST(FontDrawing, RampsGoWhenNobodyNeedsThem) {
    CFntRamps ramps;
    ramps.Get(WHITE, {});
    for (int frame = 0; frame < 6000; ++frame) {
        ramps.Get(0xFF000000, {});
        ramps.EndFrame();
    }
    EXPECT_EQ(ramps.GetCount(), 2u);
    ramps.EndFrame();
    EXPECT_EQ(ramps.GetCount(), 1u);
}

TEST(FontDrawing, BandsCoverTheLine) {
    const struct {
        Coord2i dims;
        uint32_t pages;
        Coord2u lastPage;
    } cases[] = {
        {{100, 21}, 1, {128, 32}},   {{300, 21}, 1, {256, 64}},
        {{250, 12}, 1, {256, 32}},  // pages are at most eight times as wide as high
        {{2100, 21}, 2, {64, 32}},   {{0, 0}, 1, {4, 4}},
        {{300, 400}, 2, {256, 256}},  // higher than a page
    };
    for (const auto& [dims, pages, lastPage] : cases) {
        const CFntBands bands({0, 0, dims.x, dims.y});
        EXPECT_EQ(bands.GetPageCount(), pages) << dims.x;
        EXPECT_EQ(bands.GetPage(pages - 1).dims, lastPage) << dims.x;
    }
    for (int32_t width = 1; width < 5000; ++width) {
        const CFntBands bands({7, 2, 7 + width, 20});
        int32_t next = 6;
        uint32_t nextBand = 0;
        for (uint32_t i = 0; i < bands.GetPageCount(); ++i) {
            const FntPage page = bands.GetPage(i);
            ASSERT_EQ(page.firstBand, nextBand);
            for (; nextBand < page.bandsEnd; ++nextBand) {
                const FntBand band = bands.GetBand(nextBand);
                ASSERT_EQ(band.clip.x0, next);
                ASSERT_EQ(static_cast<int32_t>(band.column), band.clip.x0 - 6);
                ASSERT_LE(band.offset.x + static_cast<uint32_t>(band.clip.x1 - band.clip.x0), page.dims.x);
                ASSERT_LE(band.offset.y + 19, page.dims.y);
                next = band.clip.x1 - 1;
            }
        }
        ASSERT_EQ(next, 7 + width);
    }
}

TEST(FontDrawing, RectanglesClipTheLine) {
    // 100 × 20 pixels, drawn from (50, 10) at twice that size
    const auto clip = [](const RectF& rect) { return FntCalcClip({100, 20}, {50, 10}, 40, rect); };
    EXPECT_EQ(clip({0, 0, 300, 100}), (RectI{0, 0, 100, 20}));
    EXPECT_EQ(clip({61, 15, 91, 45}), (RectI{5, 2, 21, 18}));
    const RectF outside[] = {
        {0, 0, 50, 100}, {250, 0, 300, 100}, {0, 50, 300, 100}, {0, 0, 300, 10}, {90, 0, 80, 100}};
    for (const RectF& rect : outside) EXPECT_EQ(clip(rect), RectI{}) << rect.x0;
}
