#include "Engine/Gr/Img/ImgAdjust.h"

#include <gtest/gtest.h>

#include "Engine/Gr/Img/ImgBlt.h"
#include "Engine/Gr/Img/ImgUnpack.h"
#include "Tests/Engine/Gr/Img/ImgTestTools.h"

namespace {

uint32_t AdjustOne(uint32_t argb, const ImgAdjMatrix& matrix) {
    CImage image(GR_FORMAT_ARGB8888, {1, 1});
    SetPixel(image, 0, 0, argb);
    ImgAdjust(image, matrix);
    return GetPixel(image, 0, 0);
}

}  // namespace

TEST(ImgAdjust, ChangesColors) {
    ImgAdjMatrix same, grey, white, noRed, colorless, turned, extreme;
    grey.AddBrightnessContrast(0, 0);
    white.AddBrightnessContrast(1, 1);
    noRed.AddScale(1, 1, 0);
    colorless.AddHueSaturation(0, 0, 1);
    turned.AddHueSaturation(2.0943951f, 1, 1);  // a third of the circle
    extreme.AddBrightnessContrast(0, 1e9f);
    EXPECT_EQ(AdjustOne(0x12345678, same), 0x12345678u);
    EXPECT_EQ(AdjustOne(0x12345678, grey), 0x12808080u);
    EXPECT_EQ(AdjustOne(0x12345678, white), 0x12FFFFFFu);
    EXPECT_EQ(AdjustOne(0x12345678, noRed), 0x12005678u);
    EXPECT_EQ(AdjustOne(0xFFC8143C, extreme), 0xFFFF0000u);
    for (uint32_t c = 0; c < 3; ++c) {
        EXPECT_NEAR(GetChannel(AdjustOne(0xFF306090, colorless), c), 0x60, 1);
        // Each channel takes the place of its neighbour.
        EXPECT_NEAR(GetChannel(AdjustOne(0xFF306090, turned), c), GetChannel(0xFF306090, (c + 1) % 3), 2);
    }

    ImgAdjMatrix both;
    both.AddScale(0.5f, 0.5f, 0.5f);
    both.AddBrightnessContrast(0.25f, 1);  // after the scaling
    EXPECT_EQ(AdjustOne(0xFF806040, both), 0xFF807060u);
}

// Block formats move their endpoints; what is seen is what adjusted pixels show, as exactly as the format
// can.
TEST(ImgAdjust, ChangesEveryFormatAlike) {
    CImage picture(GR_FORMAT_ARGB8888, {64, 64}, 1);
    ImgBlt(picture, MakePicture({64, 64}));
    // A negative turns the order of endpoints round.
    ImgAdjMatrix negative;
    negative.AddBrightnessContrast(0, -0.8f);
    for (uint8_t id = 0; id < GR_FORMATS; ++id) {
        const auto format = static_cast<EGrFormat>(id);
        if (!ImgAdjustIsPossible(format)) continue;
        CImage image(format, {64, 64}, 1), shown(GR_FORMAT_ARGB8888, {64, 64}, 1),
            want(GR_FORMAT_ARGB8888, {64, 64}, 1);
        ImgBlt(image, picture);
        ImgBlt(want, image);
        ImgAdjust(want, negative);
        ImgAdjust(image, negative);
        ImgBlt(shown, image);
        const int tolerance =
            ImgFmtClassify(format) & IMG_FMT_COMPRESSED || ImgFmtGetBits(format) == 16 ? 18 : 9;
        for (uint32_t i = 0; i < 64 * 64; ++i)
            for (uint32_t c = 0; c < (format == GR_FORMAT_AL8 ? 3 : 4); ++c)
                ASSERT_NEAR(GetChannel(GetPixel(shown, i % 64, i / 64), c),
                            GetChannel(GetPixel(want, i % 64, i / 64), c), tolerance)
                    << ImgFmtGetName(format) << " " << i;
    }
}

TEST(ImgAdjust, KeepsBlocksOpaque) {
    // All colours become one, which equal endpoints would show with holes.
    CImage image = MakeRandomImage(GR_FORMAT_DXT1, {4, 4}, 1), shown(GR_FORMAT_ARGB8888, {4, 4}, 1);
    const uint64_t fourColors = 0xE4E4E4E4'0000FFFF;
    std::memcpy(image.GetBits().data(), &fourColors, 8);
    ImgAdjMatrix grey;
    grey.AddBrightnessContrast(0, 0);
    ImgAdjust(image, grey);
    ImgBlt(shown, image);
    for (uint32_t i = 0; i < 16; ++i) EXPECT_EQ(GetPixel(shown, i % 4, i / 4) >> 24, 255u);
}

TEST(ImgUnpack, SeparatesMasks) {
    for (const EGrFormat format : {GR_FORMAT_ARGB8888, GR_FORMAT_DXT5}) {
        for (const EImgUnpackKey key : {IMG_UNPACK_UPPER, IMG_UNPACK_LOWER}) {
            CImage pixels(GR_FORMAT_ARGB8888, {8, 4}, 1), image(format, {8, 4}, 1);
            for (uint32_t i = 0; i < 32; ++i) SetPixel(pixels, i % 8, i / 8, (i % 8 < 4 ? 100u : 200u) << 24);
            ImgBlt(image, pixels);
            ImgUnpack(image, key);
            ImgBlt(pixels, image);
            EXPECT_EQ(GetPixel(pixels, 0, 0) >> 24, key == IMG_UNPACK_UPPER ? 0u : 200u);
            EXPECT_EQ(GetPixel(pixels, 7, 3) >> 24, key == IMG_UNPACK_UPPER ? 144u : 255u);
        }
    }
}

TEST(ImgUnpack, SamplesTheRightPixel) {
    // Not a whole number of blocks wide.
    constexpr Coord2u dims{10, 8};
    const CImage image = MakeRandomImage(GR_FORMAT_DXT5, dims, 1);
    CImage pixels(GR_FORMAT_ARGB8888, dims, 1);
    ImgBlt(pixels, image);
    for (uint32_t y = 0; y < dims.y; ++y)
        for (uint32_t x = 0; x < dims.x; ++x) {
            const Coord2f uv{(float(x) + 0.01f) / 9, (float(y) + 0.01f) / 7};
            ASSERT_EQ(ImgSampleDxt5Alpha(image, {std::min(uv.x, 1.0f), std::min(uv.y, 1.0f)}),
                      GetPixel(pixels, x, y) >> 24);
        }
}
