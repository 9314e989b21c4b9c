#include "Engine/Gr/Img/ImgBlt.h"

#include <gtest/gtest.h>

#include <cctype>

#include "Engine/Gr/Img/ImgDxt.h"
#include "Engine/Gr/Img/ImgMip.h"
#include "Engine/Gr/Img/ImgPalette.h"
#include "Tests/Engine/Gr/Img/ImgTestTools.h"

namespace {

struct Channels {
    int b, g, r, a;
};

// A packed format by its fields, from the highest bit down.
struct Layout {
    EGrFormat format;
    const char* fields;
};
constexpr Layout LAYOUTS[] = {
    {GR_FORMAT_XRGB8888, "X8R8G8B8"},
    {GR_FORMAT_ARGB4444, "A4R4G4B4"},
    {GR_FORMAT_ARGB1555, "A1R5G5B5"},
    {GR_FORMAT_RGB888, "R8G8B8"},
    {GR_FORMAT_RGB565, "R5G6B5"},
    {GR_FORMAT_RGB555, "X1R5G5B5"},
    {GR_FORMAT_AL88, "A8L8"},
    {GR_FORMAT_AL44, "A4L4"},
    {GR_FORMAT_L8, "L8"},
    {GR_FORMAT_A8, "A8"},
    {GR_FORMAT_ABGR8888, "A8B8G8R8"},
    {GR_FORMAT_BGR888, "B8G8R8"},
};

Channels ReadSlowly(const Layout& layout, uint32_t pixel) {
    Channels channels{255, 255, 255, 255};
    for (int at = int(std::strlen(layout.fields)) - 2, shift = 0; at >= 0; at -= 2) {
        const int width = layout.fields[at + 1] - '0';
        const int field = int(pixel >> shift) & ((1 << width) - 1);
        shift += width;
        const int wide = width == 1   ? field * 255
                         : width == 8 ? field
                                      : field * (1 << (8 - width)) + field / (1 << (2 * width - 8));
        switch (layout.fields[at]) {
            case 'A': channels.a = wide; break;
            case 'R': channels.r = wide; break;
            case 'G': channels.g = wide; break;
            case 'B': channels.b = wide; break;
            case 'L': channels.r = channels.g = channels.b = wide; break;
        }
    }
    return channels;
}

uint32_t WriteSlowly(const Layout& layout, const Channels& c) {
    uint32_t pixel = 0;
    for (const char* field = layout.fields; *field; field += 2) {
        const int width = field[1] - '0', step = 1 << (8 - width);
        const int luminance = (c.r * 14443 + c.g * 46649 + c.b * 4701) / 65536;
        const int wide = *field == 'A'   ? c.a
                         : *field == 'R' ? c.r
                         : *field == 'G' ? c.g
                         : *field == 'B' ? c.b
                         : *field == 'L' ? luminance
                                         : 0;
        const int narrow = width == 8   ? wide
                           : width == 1 ? wide / 128
                                        : (wide - wide / (1 << width) + step / 2) / step;
        pixel = pixel << width | uint32_t(narrow);
    }
    return pixel;
}

Channels FromArgb(uint32_t argb) {
    return {GetChannel(argb, 0), GetChannel(argb, 1), GetChannel(argb, 2), GetChannel(argb, 3)};
}
uint32_t ToArgb(const Channels& c) { return uint32_t(c.a) << 24 | uint32_t(c.r << 16 | c.g << 8 | c.b); }

Channels BlendSlowly(const Channels& s, const Channels& d) {
    const int level = (s.a * 15 + 128) / 255;
    return {BlendChannel(s.b, d.b, level), BlendChannel(s.g, d.g, level), BlendChannel(s.r, d.r, level),
            std::max(s.a, d.a)};
}

std::string GetBytes(const CImage& image, uint32_t level = 0) {
    const auto bits = image.GetBits(level);
    return {reinterpret_cast<const char*>(bits.data()), bits.size()};
}

CImage Convert(const CImage& from, EGrFormat format) {
    CImage to(format, from.GetDims(), from.GetLevels());
    ImgBlt(to, from);
    return to;
}

void SetBlocks(CImage& image, std::initializer_list<uint64_t> halves) {
    std::memcpy(image.GetBits().data(), halves.begin(), halves.size() * 8);
}

constexpr uint64_t FOUR_COLORS = 0xE4E4E4E4'0000FFFF, THREE_COLORS = 0xE4E4E4E4'FFFF0000;
constexpr uint64_t ALL_HOLES = 0xFFFFFFFF'FFFF0000;

}  // namespace

TEST(ImgBlt, ConvertsAndBlendsPixelsToTheBit) {
    // An odd width, so that what is left after whole registers is tested too.
    constexpr Coord2u dims{61, 9};
    const CImage argb = MakeRandomImage(GR_FORMAT_ARGB8888, dims, 1, 1);
    for (const Layout& layout : LAYOUTS) {
        SCOPED_TRACE(layout.fields);
        const CImage random = MakeRandomImage(layout.format, dims, 1, 2);
        const CImage written = Convert(argb, layout.format);
        const bool reads = ImgBltIsPossible(GR_FORMAT_ARGB8888, layout.format);
        const bool blends = ImgBltIsPossible(layout.format, GR_FORMAT_ARGB8888, GR_BLT_BLEND);
        EXPECT_EQ(reads, layout.format != GR_FORMAT_BGR888);
        EXPECT_EQ(blends, reads && layout.format != GR_FORMAT_ABGR8888);
        const CImage read = reads ? Convert(random, GR_FORMAT_ARGB8888) : CImage();
        CImage blended = MakeRandomImage(layout.format, dims, 1, 2);
        if (blends) ImgBlt(blended, argb, GR_BLT_BLEND);
        for (uint32_t y = 0; y < dims.y; ++y) {
            for (uint32_t x = 0; x < dims.x; ++x) {
                const uint32_t source = GetPixel(argb, x, y), old = GetPixel(random, x, y);
                if (layout.fields[0] != 'X' || layout.format == GR_FORMAT_RGB555) {
                    ASSERT_EQ(GetPixel(written, x, y), WriteSlowly(layout, FromArgb(source)));
                    if (blends) {
                        const Channels want = BlendSlowly(FromArgb(source), ReadSlowly(layout, old));
                        ASSERT_EQ(GetPixel(blended, x, y), WriteSlowly(layout, want));
                    }
                } else {
                    // The unused byte takes part as if it were alpha.
                    ASSERT_EQ(GetPixel(written, x, y), source);
                    ASSERT_EQ(GetPixel(blended, x, y), ToArgb(BlendSlowly(FromArgb(source), FromArgb(old))));
                }
                if (reads) {
                    ASSERT_EQ(GetPixel(read, x, y), ToArgb(ReadSlowly(layout, old)));
                }
            }
        }
        // What can be read comes back the same.
        if (reads && layout.fields[0] != 'X') {
            EXPECT_EQ(GetBytes(Convert(read, layout.format)), GetBytes(random));
        }
    }
}

TEST(ImgBlt, ConvertsUnusualPixels) {
    struct Case {
        EGrFormat to, from;
        uint32_t pixel, want;
    };
    const Case cases[] = {
        {GR_FORMAT_ARGB8888, GR_FORMAT_AL8, 0x40, 0x40404040},
        {GR_FORMAT_AL8, GR_FORMAT_ARGB8888, 0x12FF0000, 56},
        {GR_FORMAT_ARGB8888, GR_FORMAT_VU88, 0x7F80, 0xFF00FFFF},
        {GR_FORMAT_VU88, GR_FORMAT_ARGB8888, 0xFF00FF12, 0x7F80},
        {GR_FORMAT_UV88, GR_FORMAT_VU88, 0x1234, 0x3412},
        {GR_FORMAT_ARGB8888, GR_FORMAT_R32F, 0x3F000000, 0xFF7F7F7F},  // 0.5
        {GR_FORMAT_ARGB8888, GR_FORMAT_R32F, 0x3F800000, 0xFFFFFFFF},  // 1
        {GR_FORMAT_ARGB8888, GR_FORMAT_R32F, 0xBF800000, 0xFF000000},  // −1
        {GR_FORMAT_ARGB8888, GR_FORMAT_R32F, 0x7FC00000, 0xFF000000},  // not a number
        {GR_FORMAT_RGB565, GR_FORMAT_L8, 0xFF, 0xFFFF},
        {GR_FORMAT_BGR888, GR_FORMAT_RGB888, 0x123456, 0x563412},
    };
    for (const Case& c : cases) {
        CImage from(c.from, {1, 1}), to(c.to, {1, 1});
        SetPixel(from, 0, 0, c.pixel);
        ImgBlt(to, from);
        EXPECT_EQ(GetPixel(to, 0, 0), c.want) << ImgFmtGetName(c.to) << " from " << ImgFmtGetName(c.from);
    }
}

TEST(ImgBlt, FindsPaletteEntries) {
    CImage image(GR_FORMAT_P8, {4, 1}, 1), colors(GR_FORMAT_ARGB8888, {4, 1}, 1);
    ImgPalette& palette = image.GetPalette();
    palette.fill(0x20FFFFFF);
    palette[3] = palette[9] = 0xFFFF0000;
    palette[5] = 0xFF00FF00;
    palette[7] = 0x10000000;
    const uint32_t wanted[4][2] = {{0xFFF80800, 3}, {0xFF00F000, 5}, {0x80108020, 5}, {0x7FFF0000, 7}};
    for (uint32_t x = 0; x < 4; ++x) SetPixel(colors, x, 0, wanted[x][0]);
    EXPECT_EQ(ImgBlt(image, colors), 1u);
    for (uint32_t x = 0; x < 4; ++x) EXPECT_EQ(GetPixel(image, x, 0), wanted[x][1]);
    EXPECT_TRUE(ImgPalHasAlpha(palette));

    // The same colours in another order have other indices; in the same order they are copied.
    CImage other(GR_FORMAT_P8, {4, 1}, 1);
    other.GetPalette() = palette;
    EXPECT_EQ(ImgBlt(other, image), 1u);
    EXPECT_EQ(GetBytes(other), GetBytes(image));
    std::reverse(other.GetPalette().begin(), other.GetPalette().end());
    EXPECT_EQ(ImgBlt(other, image), 2u);
    EXPECT_EQ(Convert(other, GR_FORMAT_ARGB8888).GetBits().size(), 16u);
    EXPECT_EQ(GetBytes(Convert(other, GR_FORMAT_ARGB8888)), GetBytes(Convert(image, GR_FORMAT_ARGB8888)));

    // Formats without a palette don't care for the one that a view happens to have.
    const CImage blocks = MakeRandomImage(GR_FORMAT_DXT1, {4, 4}, 1);
    CImage copy(GR_FORMAT_DXT1, {4, 4}, 1);
    ImgView withPalette = copy;
    withPalette.palette = &palette;
    ImgBlt(withPalette, blocks);
    EXPECT_EQ(GetBytes(copy), GetBytes(blocks));
}

TEST(ImgBlt, CutsBlocksAtTheEdge) {
    CImage blocks = MakeRandomImage(GR_FORMAT_DXT5, {8, 8}, 1);
    const CImage whole = Convert(blocks, GR_FORMAT_ARGB8888);
    // A part of 6 × 5 pixels inside a larger image leaves the others.
    CImage part = MakeRandomImage(GR_FORMAT_ARGB8888, {8, 8}, 1);
    const std::string before = GetBytes(part);
    ImgBlt(part.GetView().Crop({0, 0, 6, 5}), blocks.GetView().Crop({0, 0, 6, 5}));
    for (uint32_t y = 0; y < 8; ++y)
        for (uint32_t x = 0; x < 8; ++x) {
            uint32_t old;
            std::memcpy(&old, before.data() + y * 32 + x * 4, 4);
            EXPECT_EQ(GetPixel(part, x, y), x < 6 && y < 5 ? GetPixel(whole, x, y) : old);
        }

    // Pixels outside repeat the last one before them.
    CImage small(GR_FORMAT_ARGB8888, {2, 2}, 1), block(GR_FORMAT_DXT1, {2, 2}, 1);
    const uint32_t corners[4] = {0xFFFFFFFF, 0xFF000000, 0x00000000, 0xFF000000};
    for (uint32_t i = 0; i < 4; ++i) SetPixel(small, i % 2, i / 2, corners[i]);
    ImgBlt(block, small);
    uint32_t pixels[16];
    ImgDxtDecode(GR_FORMAT_DXT1, pixels, 16, block.GetBits().data(), 1);
    for (uint32_t i = 0; i < 16; ++i) {
        const uint32_t want = i / 4 > 1 ? 3 : i / 4 * 2 + std::min(i % 4, 1u);
        EXPECT_EQ(pixels[i] >> 24, corners[want] >> 24);
        if (want != 2) {
            EXPECT_EQ(pixels[i], corners[want]);
        }
    }
}

TEST(ImgBlt, MovesBlocksWithoutLoss) {
    constexpr Coord2u dims{4, 4};
    CImage dxt1(GR_FORMAT_DXT1, dims), dxt3(GR_FORMAT_DXT3, dims), dxt5(GR_FORMAT_DXT5, dims);
    for (const uint64_t color : {FOUR_COLORS, THREE_COLORS}) {
        SetBlocks(dxt1, {color});
        for (const EGrFormat format : {GR_FORMAT_DXT3, GR_FORMAT_DXT5}) {
            const CImage moved = Convert(dxt1, format);
            EXPECT_EQ(GetBytes(Convert(moved, GR_FORMAT_ARGB8888)),
                      GetBytes(Convert(dxt1, GR_FORMAT_ARGB8888)));
            EXPECT_EQ(GetBytes(moved).substr(8), GetBytes(dxt1));
        }
        // Opaque blocks stay opaque where the last index could mean a hole.
        SetBlocks(dxt3, {~0ull, color});
        EXPECT_EQ(GetBytes(Convert(Convert(dxt3, GR_FORMAT_DXT1), GR_FORMAT_ARGB8888)),
                  GetBytes(Convert(dxt3, GR_FORMAT_ARGB8888)));
    }
    // White with the alpha of the block.
    CImage alpha = MakeRandomImage(GR_FORMAT_DXTA, dims);
    EXPECT_EQ(GetBytes(Convert(Convert(alpha, GR_FORMAT_DXT5), GR_FORMAT_ARGB8888)),
              GetBytes(Convert(alpha, GR_FORMAT_ARGB8888)));

    // Preserved colours and alphas stay to the byte.
    const CImage pixels = MakeRandomImage(GR_FORMAT_ARGB8888, dims);
    for (const EGrFormat format : {GR_FORMAT_DXT3, GR_FORMAT_DXT5}) {
        CImage image = MakeRandomImage(format, dims, 1, 9);
        const std::string before = GetBytes(image);
        ImgBlt(image, pixels, GR_BLT_PRESERVE_DEST_RGB);
        EXPECT_EQ(GetBytes(image).substr(8), before.substr(8));
        EXPECT_NE(GetBytes(image), before);
        const std::string alphas = GetBytes(image).substr(0, 8);
        ImgBlt(image, pixels, GR_BLT_BLEND | GR_BLT_PRESERVE_DEST_ALPHA);
        EXPECT_EQ(GetBytes(image).substr(0, 8), alphas);
        EXPECT_NE(GetBytes(image).substr(8), before.substr(8));
    }
}

TEST(ImgBlt, BlendsBlocks) {
    constexpr Coord2u dims{4, 4};
    constexpr uint32_t blendColor = GR_BLT_BLEND | GR_BLT_PRESERVE_DEST_ALPHA;
    constexpr uint64_t zeros = 0, allLast = ~0ull, indexOne = 0x2492492492490000;
    const uint64_t old[2] = {0x123456789ABC40C0, THREE_COLORS};
    struct Case {
        EGrFormat format;
        uint32_t flags;
        uint64_t alpha;
        // Which halves the source replaces, byte for byte.
        bool takesAlpha, takesColor;
    };
    const Case cases[] = {
        {GR_FORMAT_DXT3, GR_BLT_BLEND, allLast, true, true},
        {GR_FORMAT_DXT3, blendColor, allLast, false, true},
        {GR_FORMAT_DXT3, GR_BLT_BLEND, zeros, false, false},
        {GR_FORMAT_DXT5, GR_BLT_BLEND, 0x00FF, true, true},  // 255, all indices 0
        {GR_FORMAT_DXT5, blendColor, allLast, false, true},
        {GR_FORMAT_DXT5, GR_BLT_BLEND | GR_BLT_PRESERVE_DEST_RGB, allLast, true, false},
        {GR_FORMAT_DXT5, GR_BLT_BLEND, zeros, false, false},
        {GR_FORMAT_DXT5, GR_BLT_BLEND, indexOne | 0x00FF, false, false},
        {GR_FORMAT_DXT5, GR_BLT_BLEND, 0xDB6DB6DB6DB6FFFE, false, false},  // as the encoder writes it
    };
    for (const Case& c : cases) {
        CImage source(c.format, dims, 1), dest(c.format, dims, 1), want(c.format, dims, 1);
        SetBlocks(source, {c.alpha, FOUR_COLORS});
        SetBlocks(dest, {old[0], old[1]});
        SetBlocks(want, {c.takesAlpha ? c.alpha : old[0], c.takesColor ? FOUR_COLORS : old[1]});
        ImgBlt(dest, source, c.flags);
        EXPECT_EQ(GetBytes(dest), GetBytes(want)) << ImgFmtGetName(c.format) << " " << &c - cases;
    }

    // DXT1: holes show what was there.
    CImage source(GR_FORMAT_DXT1, dims, 1), dest(GR_FORMAT_DXT1, dims, 1);
    SetBlocks(dest, {0x00000000'001FF800});  // red
    SetBlocks(source, {ALL_HOLES});
    ImgBlt(dest, source, GR_BLT_BLEND);
    EXPECT_EQ(GetPixel(Convert(dest, GR_FORMAT_ARGB8888), 1, 1), 0xFFFF0000);
    SetBlocks(source, {0xFF00FF00'07E007E0});  // green in every other row
    ImgBlt(dest, source, GR_BLT_BLEND);
    const CImage seen = Convert(dest, GR_FORMAT_ARGB8888);
    for (uint32_t y = 0; y < 4; ++y) EXPECT_EQ(GetPixel(seen, 2, y), y % 2 ? 0xFFFF0000 : 0xFF00FF00);

    // Half of a premultiplied block over a straight one, and the same from pixels, agree.
    CImage pixels(GR_FORMAT_ARGB8888, dims, 1);
    for (uint32_t i = 0; i < 16; ++i) SetPixel(pixels, i % 4, i / 4, 0x88C04020);
    for (const EGrFormat format : {GR_FORMAT_DXT2, GR_FORMAT_DXT4}) {
        CImage over(format, dims, 1), under = Convert(seen, format), fromPixels = Convert(seen, format);
        ImgBlt(over, pixels);
        ImgBlt(under, over, GR_BLT_BLEND);
        ImgBlt(fromPixels, pixels, GR_BLT_BLEND);
        const CImage a = Convert(under, GR_FORMAT_ARGB8888), b = Convert(fromPixels, GR_FORMAT_ARGB8888);
        for (uint32_t c = 0; c < 4; ++c)
            EXPECT_NEAR(GetChannel(GetPixel(a, 1, 1), c), GetChannel(GetPixel(b, 1, 1), c), 12);
    }
}

TEST(ImgBltRect, KeepsTheChainWhole) {
    struct Case {
        Coord2u destPos;
        RectI source;
        uint32_t copiedLevels;  // those whose pixels come from the source's own levels
    };
    const Case cases[] = {{{4, 4}, {4, 4, 8, 8}, 3},
                          {{2, 2}, {4, 4, 8, 8}, 2},
                          {{8, 0}, {0, 8, 16, 16}, 4},
                          {{3, 5}, {4, 4, 8, 8}, 1}};
    for (const Case& c : cases) {
        CImage dest = MakeRandomImage(GR_FORMAT_ARGB8888, {16, 16}, 4, 1);
        const CImage old = MakeRandomImage(GR_FORMAT_ARGB8888, {16, 16}, 4, 1);
        const CImage source = MakeRandomImage(GR_FORMAT_ARGB8888, {16, 16}, 4, 50);
        const TRect<uint32_t> rect{uint32_t(c.source.x0), uint32_t(c.source.y0), uint32_t(c.source.x1),
                                   uint32_t(c.source.y1)};
        ImgBltRect(dest, c.destPos, source, rect);
        const uint32_t right = std::min(c.destPos.x + rect.x1 - rect.x0, 16u),
                       bottom = std::min(c.destPos.y + rect.y1 - rect.y0, 16u);
        for (uint32_t level = 0; level < 4; ++level) {
            CImage regenerated = MakeRandomImage(GR_FORMAT_ARGB8888, {16, 16}, 4, 1);
            if (level) {
                std::memcpy(regenerated.GetBits(level - 1).data(), dest.GetBits(level - 1).data(),
                            dest.GetBits(level - 1).size());
                ImgMipGenerate(regenerated.GetView().Sub(level - 1, 2), 1);
            }
            const uint32_t size = 16 >> level, scale = 1 << level;
            for (uint32_t y = 0; y < size; ++y) {
                for (uint32_t x = 0; x < size; ++x) {
                    // The part of the first level that this pixel stands for.
                    const uint32_t x0 = x * scale, y0 = y * scale, x1 = x0 + scale, y1 = y0 + scale;
                    const bool touched = x1 > c.destPos.x && y1 > c.destPos.y && x0 < right && y0 < bottom;
                    const bool inside = x0 >= c.destPos.x && y0 >= c.destPos.y && x1 <= right && y1 <= bottom;
                    uint32_t want = GetPixel(old, x, y, level);
                    if (touched) want = GetPixel(regenerated, x, y, level);
                    if (inside && level < c.copiedLevels)
                        want = GetPixel(source, (x0 + rect.x0 - c.destPos.x) / scale,
                                        (y0 + rect.y0 - c.destPos.y) / scale, level);
                    ASSERT_EQ(GetPixel(dest, x, y, level), want)
                        << "case " << &c - cases << " level " << level << ": " << x << ", " << y;
                }
            }
        }
    }
}

TEST(ImgBltRect, LinesBlocksUpWithPixels) {
    // The source's blocks and the destination's pixels, and the other way round, down to levels below one
    // block.
    const CImage pixels = MakeRandomImage(GR_FORMAT_ARGB8888, {32, 32});
    const CImage blocks = Convert(pixels, GR_FORMAT_DXT1);
    CImage toPixels = MakeRandomImage(GR_FORMAT_ARGB8888, {64, 64}, 0, 9);
    ImgBltRect(toPixels, {32, 32}, blocks, {0, 0, 32, 32});
    const CImage decoded = Convert(blocks, GR_FORMAT_ARGB8888);
    CImage toBlocks = Convert(MakeRandomImage(GR_FORMAT_ARGB8888, {64, 64}, 0, 9), GR_FORMAT_DXT1);
    ImgBltRect(toBlocks, {32, 32}, pixels, {0, 0, 32, 32});
    const CImage encoded = Convert(toBlocks, GR_FORMAT_ARGB8888);
    for (uint32_t level = 0; level < 4; ++level) {
        const uint32_t size = 32 >> level;
        for (uint32_t i = 0; i < size * size; ++i) {
            const uint32_t x = i % size, y = i / size;
            ASSERT_EQ(GetPixel(toPixels, size + x, size + y, level), GetPixel(decoded, x, y, level)) << level;
            ASSERT_EQ(GetPixel(encoded, size + x, size + y, level), GetPixel(decoded, x, y, level)) << level;
        }
    }
}

TEST(ImgBltRect, CopiesWhatCannotBeHalved) {
    const CImage source = MakeRandomImage(GR_FORMAT_DXTN, {16, 16});
    CImage dest = MakeRandomImage(GR_FORMAT_DXTN, {16, 16}, 0, 9),
           part = MakeRandomImage(GR_FORMAT_DXTN, {16, 16}, 0, 9);
    const std::string last = GetBytes(part, 4);
    ImgBltRect(dest, {0, 0}, source, {0, 0, 16, 16});
    for (uint32_t level = 0; level < 5; ++level) EXPECT_EQ(GetBytes(dest, level), GetBytes(source, level));
    ImgBltRect(part, {4, 4}, source, {4, 4, 8, 8});
    EXPECT_EQ(GetBytes(part, 4), last);
}

TEST(ImgBlt, HandlesTheLargestChains) {
    // Narrow, since the number of levels is what matters.
    CImage from(GR_FORMAT_RGB565, {IMG_MAX_DIMENSION, 1}), to(GR_FORMAT_RGB555, {IMG_MAX_DIMENSION, 1});
    ASSERT_EQ(from.GetLevels(), IMG_MAX_LEVELS);
    for (uint32_t level = 0; level < from.GetLevels(); ++level)
        std::memset(from.GetBits(level).data(), 0xFF, from.GetBits(level).size());
    EXPECT_EQ(ImgBlt(to, from), 2u);
    EXPECT_EQ(GetPixel(to, 0, 0, IMG_MAX_LEVELS - 1), 0x7FFFu);
    EXPECT_EQ(GetPixel(to, IMG_MAX_DIMENSION - 1, 0), 0x7FFFu);
    EXPECT_EQ(ImgBltRect(to, {0, 0}, from, {0, 0, IMG_MAX_DIMENSION, 1}), 2u);
}
