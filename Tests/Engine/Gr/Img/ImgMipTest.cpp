#include "Engine/Gr/Img/ImgMip.h"

#include <gtest/gtest.h>

#include "Engine/Gr/Img/ImgBlt.h"
#include "Tests/Engine/Gr/Img/ImgTestTools.h"

namespace {

struct Filter {
    EGrFormat format;
    int widths[4];   // of the stored channels from the lowest bit up
    int alpha = -1;  // the channel that weights the others
};
constexpr Filter FILTERS[] = {
    {GR_FORMAT_ARGB8888, {8, 8, 8, 8}, 3}, {GR_FORMAT_ABGR8888, {8, 8, 8, 8}, 3},
    {GR_FORMAT_XRGB8888, {8, 8, 8, 8}, 3}, {GR_FORMAT_ARGB4444, {4, 4, 4, 4}, 3},
    {GR_FORMAT_ARGB1555, {5, 5, 5, 1}, 3}, {GR_FORMAT_AL88, {8, 8, 0, 0}, 1},
    {GR_FORMAT_AL44, {4, 4, 0, 0}, 1},     {GR_FORMAT_RGB888, {8, 8, 8, 0}},
    {GR_FORMAT_BGR888, {8, 8, 8, 0}},      {GR_FORMAT_RGB565, {5, 6, 5, 0}},
    {GR_FORMAT_RGB555, {5, 5, 5, 0}},      {GR_FORMAT_AL8, {8, 0, 0, 0}},
    {GR_FORMAT_L8, {8, 0, 0, 0}},          {GR_FORMAT_A8, {8, 0, 0, 0}},
};

uint32_t CombineSlowly(const Filter& filter, const std::vector<uint32_t>& pixels) {
    const int count = int(pixels.size());
    int channels[4][4], sums[4]{}, weighted[4]{};
    for (int i = 0; i < count; ++i)
        for (int c = 0, shift = 0; c < 4; shift += filter.widths[c++]) {
            channels[c][i] = int(pixels[size_t(i)] >> shift) & ((1 << filter.widths[c]) - 1);
            sums[c] += channels[c][i];
        }
    const int* alphas = filter.alpha < 0 ? nullptr : channels[filter.alpha];
    const bool mixed = alphas && std::count(alphas, alphas + count, alphas[0]) != count;
    uint32_t result = 0;
    for (int c = 0, shift = 0; c < 4; shift += filter.widths[c++]) {
        for (int i = 0; alphas && i < count; ++i) weighted[c] += channels[c][i] * alphas[i];
        int value = (sums[c] + count / 2) / count;
        if (mixed) value = c == filter.alpha ? sums[c] / count : weighted[c] / sums[filter.alpha];
        // One bit of alpha stays where at least half of the pixels have it.
        if (mixed && c == filter.alpha && filter.widths[c] == 1) value = sums[c] * 2 >= count;
        result |= uint32_t(value) << shift;
    }
    return result;
}

}  // namespace

TEST(ImgMip, HalvesPixelsToTheBit) {
    for (const Filter& filter : FILTERS) {
        for (const Coord2u dims : {Coord2u{74, 6}, Coord2u{32, 1}, Coord2u{1, 32}, Coord2u{2, 2}}) {
            CImage image = MakeRandomImage(filter.format, dims, 2);
            // Half of the rows have one alpha all over.
            if (filter.alpha >= 0)
                for (uint32_t y = 0; y < dims.y; ++y)
                    for (uint32_t x = 0; y / 2 % 2 == 0 && x < dims.x; ++x)
                        SetPixel(image, x, y,
                                 GetPixel(image, x, y) | ~0u << (ImgFmtGetBits(filter.format) / 2));
            ImgMipGenerate(image, 1);
            const Coord2u half = image.GetDims(1);
            for (uint32_t y = 0; y < half.y; ++y) {
                for (uint32_t x = 0; x < half.x; ++x) {
                    std::vector<uint32_t> pixels;
                    for (uint32_t i = 0; i < dims.y / half.y; ++i)
                        for (uint32_t j = 0; j < dims.x / half.x; ++j)
                            pixels.push_back(
                                GetPixel(image, x * (dims.x / half.x) + j, y * (dims.y / half.y) + i));
                    ASSERT_EQ(GetPixel(image, x, y, 1), CombineSlowly(filter, pixels))
                        << ImgFmtGetName(filter.format) << " " << dims.x << " x " << dims.y << ": " << x
                        << ", " << y;
                }
            }
        }
    }
}

TEST(ImgMip, KeepsColorsFreeOfWhatIsTransparent) {
    CImage image(GR_FORMAT_ARGB8888, {2, 2});
    const uint32_t pixels[4] = {0x00FFFFFF, 0x0000FF00, 0x00123456, 0xFF804020};
    for (uint32_t i = 0; i < 4; ++i) SetPixel(image, i % 2, i / 2, pixels[i]);
    ImgMipGenerate(image, 1);
    EXPECT_EQ(GetPixel(image, 0, 0, 1), 0x3F804020u);
}

// What the blocks show after halving is what halving their pixels gives, but for the loss of encoding.
TEST(ImgMip, HalvesBlocksLikeTheirPixels) {
    CImage picture(GR_FORMAT_ARGB8888, {64, 32});
    ImgBlt(picture.GetView().Sub(0, 1), MakePicture({64, 32}));
    for (uint32_t y = 0; y < 32; ++y)
        for (uint32_t x = 40; x < 64; ++x) SetPixel(picture, x, y, GetPixel(picture, x, y) & 0xFFFFFF);
    for (const EGrFormat format : {GR_FORMAT_DXT1, GR_FORMAT_DXT2, GR_FORMAT_DXT3, GR_FORMAT_DXT4,
                                   GR_FORMAT_DXT5, GR_FORMAT_DXTA, GR_FORMAT_DXTL}) {
        CImage blocks(format, {64, 32}), shown(GR_FORMAT_ARGB8888, {64, 32});
        ImgBlt(blocks, picture);
        ImgMipGenerate(blocks, 1);
        ImgBlt(shown, blocks);
        CImage want(GR_FORMAT_ARGB8888, {64, 32});
        ImgBlt(want, shown);
        for (uint32_t level = 1; level < blocks.GetLevels(); ++level) {
            ImgMipGenerate(want.GetView().Sub(level - 1, 2), 1);
            const Coord2u dims = blocks.GetDims(level);
            double error = 0;
            for (uint32_t i = 0; i < dims.x * dims.y; ++i) {
                const uint32_t a = GetPixel(shown, i % dims.x, i / dims.x, level);
                const uint32_t b = GetPixel(want, i % dims.x, i / dims.x, level);
                for (uint32_t c = 0; c < 4; ++c)
                    if (c == 3 || b >> 24) error += std::abs(GetChannel(a, c) - GetChannel(b, c));
            }
            // The last blocks have more colours than one line between two endpoints can go through.
            const double limit = dims.x * dims.y >= 32 ? 32 : 80;
            EXPECT_LT(error / (dims.x * dims.y), limit) << ImgFmtGetName(format) << " level " << level;
            std::memcpy(want.GetBits(level).data(), shown.GetBits(level).data(), want.GetBits(level).size());
        }
    }
}
