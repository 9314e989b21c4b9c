#include "Engine/Gr/Img/Image.h"

#include <gtest/gtest.h>

#include "Tests/Engine/Gr/Img/ImgTestTools.h"

TEST(ImgFormat, IsFoundByItsMasks) {
    struct Case {
        ImgFmtMasks masks;  // blue, green, red, alpha
        bool luminance;
        uint32_t bits;
        EGrFormat format;
    };
    const Case cases[] = {
        {{0xFF, 0xFF00, 0xFF0000, 0xFF000000}, false, 32, GR_FORMAT_ARGB8888},
        {{0xFF, 0xFF00, 0xFF0000, 0}, false, 0, GR_FORMAT_XRGB8888},
        {{0xFF, 0xFF00, 0xFF0000, 0}, false, 24, GR_FORMAT_RGB888},
        {{0x1F, 0x7E0, 0xF800, 0}, false, 16, GR_FORMAT_RGB565},
        {{0x1F, 0x3E0, 0x7C00, 0x8000}, false, 16, GR_FORMAT_ARGB1555},
        {{0, 0, 0, 0xFF}, false, 8, GR_FORMAT_A8},
        {{0, 0, 0xFF, 0}, true, 8, GR_FORMAT_L8},
        {{0, 0, 0xFF, 0xFF00}, true, 16, GR_FORMAT_AL88},
        // Red and blue the other way round mean another format, or none that can be read.
        {{0xFF0000, 0xFF00, 0xFF, 0xFF000000}, false, 32, GR_FORMAT_ABGR8888},
        {{0xFF0000, 0xFF00, 0xFF, 0}, false, 24, GR_FORMATS},
        {{0xFF, 0xFF00, 0xFF0000, 0}, false, 16, GR_FORMATS},
    };
    for (const Case& c : cases) EXPECT_EQ(ImgFmtFindByMasks(c.masks, c.luminance, c.bits), c.format);
}

TEST(ImgFormat, ConvertsOnePixel) {
    struct Case {
        EGrFormat to, from;
        uint32_t pixel, want;
    };
    const Case cases[] = {
        {GR_FORMAT_ARGB4444, GR_FORMAT_ARGB8888, 0x80FF8000, 0x8F80},
        {GR_FORMAT_L8, GR_FORMAT_ARGB8888, 0x80FF8000, 0x7F},
        {GR_FORMAT_ARGB8888, GR_FORMAT_RGB565, 0xF800, 0xFFFF0000},
        {GR_FORMAT_ARGB1555, GR_FORMAT_ARGB8888, 0x7FFFFFFF, 0x7FFF},
        {GR_FORMAT_ARGB8888, GR_FORMAT_A8, 0x40, 0x40FFFFFF},
        {GR_FORMAT_A8, GR_FORMAT_ARGB8888, 0x40123456, 0x40},
        {GR_FORMAT_ARGB8888, GR_FORMAT_AL8, 0x40, 0x40404040},
        {GR_FORMAT_AL8, GR_FORMAT_ARGB8888, 0xFF404040, 0x40},
        {GR_FORMAT_ABGR8888, GR_FORMAT_ARGB8888, 0x11223344, 0x11443322},
    };
    for (const Case& c : cases) EXPECT_EQ(ImgFmtConvertPixel(c.to, c.from, c.pixel), c.want);
}

TEST(Image, KnowsItsLevels) {
    EXPECT_EQ(ImgCalcLevelCount({1, 1}), 1u);
    EXPECT_EQ(ImgCalcLevelCount({256, 64}), 9u);
    EXPECT_EQ(ImgCalcLevelCount({300, 1}), 9u);
    EXPECT_EQ(ImgCalcLevelCount({384, 1}), 10u);
    EXPECT_EQ(ImgCalcLevelCount({3, 1}), 3u);
    EXPECT_EQ(ImgCalcLevelCount({IMG_MAX_DIMENSION, 1}), IMG_MAX_LEVELS);

    EXPECT_EQ(ImgCalcLevelSize(GR_FORMAT_DXT1, {1, 1}, 0), 8u);
    EXPECT_EQ(ImgCalcLevelSize(GR_FORMAT_DXT5, {5, 4}, 0), 32u);
    EXPECT_EQ(ImgCalcLevelSize(GR_FORMAT_RGB888, {3, 5}, 0), 45u);
    EXPECT_EQ(ImgCalcLevelSize(GR_FORMAT_ARGB8888, {256, 256}, 10), 4u);
    // What a file of a few bytes can claim.
    EXPECT_EQ(ImgCalcLevelSize(GR_FORMAT_ARGB8888, {65535, 65535}, 0), 65535ull * 65535 * 4);
    EXPECT_FALSE(ImgDimsAreValid({65535, 65535}) || ImgDimsAreValid({0, 4}));
}

TEST(Image, GainsAndLosesItsLargestLevels) {
    CImage image = MakeRandomImage(GR_FORMAT_DXT1, {64, 32});
    const ByteArray first(image.GetBits(0)), last(image.GetBits(6));
    image.SetLevels({256, 128});
    ASSERT_EQ(image.GetLevels(), 9u);
    FillRandom(image.GetBits(0), 5);
    FillRandom(image.GetBits(1), 6);
    EXPECT_EQ(ByteArray(image.GetBits(2)), first);
    EXPECT_EQ(ByteArray(image.GetBits(8)), last);
    image.SetLevels({64, 32});
    EXPECT_EQ(ByteArray(image.GetBits(0)), first);
    EXPECT_EQ(ByteArray(image.GetBits(6)), last);
}

TEST(Image, KeepsFacesApart) {
    CImage cube(GR_FORMAT_DXT1, {8, 8}, 0, 6);
    for (uint32_t face = 0; face < 6; ++face)
        for (uint32_t level = 0; level < 4; ++level)
            std::memset(cube.GetView(face).bits[level], int(face * 4 + level),
                        cube.GetBits(level, face).size());
    for (uint32_t face = 0; face < 6; ++face)
        for (uint32_t level = 0; level < 4; ++level)
            for (const std::byte byte : cube.GetBits(level, face))
                ASSERT_EQ(static_cast<uint32_t>(byte), face * 4 + level);
}
