#include "Engine/Gr/Img/ImgFlip.h"

#include <gtest/gtest.h>

#include "Engine/Gr/Img/ImgBlt.h"
#include "Tests/Engine/Gr/Img/ImgTestTools.h"

// The flipped image shows what the image showed, flipped: in every format, and down to the smallest levels.
TEST(ImgFlip, MirrorsWhatIsSeen) {
    const Coord2u sizes[] = {{16, 8}, {8, 32}, {4, 4}, {2, 2}, {1, 3}, {12, 2}};
    for (uint8_t id = 0; id < GR_FORMATS; ++id) {
        const auto format = static_cast<EGrFormat>(id);
        if (!ImgBltIsPossible(GR_FORMAT_ARGB8888, format) || format == GR_FORMAT_DXTN) continue;
        const bool inBlocks = ImgFmtClassify(format) & IMG_FMT_COMPRESSED;
        for (const Coord2u dims : sizes) {
            for (const uint32_t flags : {1u, 2u, 3u}) {
                CImage image = MakeRandomImage(format, dims), before(GR_FORMAT_ARGB8888, dims);
                if (format == GR_FORMAT_P8)
                    FillRandom(std::as_writable_bytes(std::span(image.GetPalette())), 1);
                ImgBlt(before, image);
                ImgFlip(image, flags);
                CImage after(GR_FORMAT_ARGB8888, dims);
                ImgBlt(after, image);
                for (uint32_t level = 0; level < image.GetLevels(); ++level) {
                    const Coord2u size = image.GetDims(level);
                    // Half a block has to be encoded again.
                    if (inBlocks && ((size.x > 4 && size.x % 4) || (size.y > 4 && size.y % 4))) continue;
                    for (uint32_t y = 0; y < size.y; ++y)
                        for (uint32_t x = 0; x < size.x; ++x)
                            ASSERT_EQ(GetPixel(after, flags & IMG_FLIP_HORIZONTAL ? size.x - 1 - x : x,
                                               flags & IMG_FLIP_VERTICAL ? size.y - 1 - y : y, level),
                                      GetPixel(before, x, y, level))
                                << ImgFmtGetName(format) << " level " << level << " flags " << flags;
                }
            }
        }
    }
}

TEST(ImgFlip, EncodesHalfBlocksAgain) {
    CImage image(GR_FORMAT_DXT1, {6, 4}, 1), pixels(GR_FORMAT_ARGB8888, {6, 4}, 1);
    for (uint32_t i = 0; i < 24; ++i) SetPixel(pixels, i % 6, i / 6, i % 6 < 3 ? 0xFF000000 : 0xFFFFFFFF);
    ImgBlt(image, pixels);
    ImgFlip(image, IMG_FLIP_HORIZONTAL);
    ImgBlt(pixels, image);
    for (uint32_t i = 0; i < 24; ++i)
        EXPECT_EQ(GetPixel(pixels, i % 6, i / 6), i % 6 < 3 ? 0xFFFFFFFF : 0xFF000000);
}

// Atlases have tiles that are turned and moved without a look at their pixels.
TEST(ImgFlip, TurnsAndMovesPartsOfAnImage) {
    for (const EGrFormat format : {GR_FORMAT_DXT3, GR_FORMAT_RGB888}) {
        const CImage atlas = MakeRandomImage(format, {16, 16}, 1);
        CImage changed = MakeRandomImage(format, {16, 16}, 1);
        ImgFlip(changed.GetView().Crop({8, 0, 16, 8}), IMG_FLIP_HORIZONTAL | IMG_FLIP_VERTICAL);
        ImgBlt(changed.GetView().Crop({4, 8, 8, 16}), atlas.GetView().Crop({12, 4, 16, 12}));
        CImage before(GR_FORMAT_ARGB8888, {16, 16}, 1), after(GR_FORMAT_ARGB8888, {16, 16}, 1);
        ImgBlt(before, atlas);
        ImgBlt(after, changed);
        for (uint32_t y = 0; y < 16; ++y) {
            for (uint32_t x = 0; x < 16; ++x) {
                Coord2u from{x, y};
                if (x >= 8 && y < 8) from = {23 - x, 7 - y};
                if (x >= 4 && x < 8 && y >= 8) from = {x + 8, y - 4};
                ASSERT_EQ(GetPixel(after, x, y), GetPixel(before, from.x, from.y)) << x << ", " << y;
            }
        }
    }
}
