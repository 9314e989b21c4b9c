#include "Engine/Gr/Img/ImgDxt.h"

#include <gtest/gtest.h>
#include <squish.h>

#include "Tests/Engine/Gr/Img/ImgTestTools.h"

namespace {

constexpr EGrFormat FORMATS[] = {GR_FORMAT_DXT1, GR_FORMAT_DXT2, GR_FORMAT_DXT3, GR_FORMAT_DXT4,
                                 GR_FORMAT_DXT5, GR_FORMAT_DXTA, GR_FORMAT_DXTL, GR_FORMAT_DXTN};

using Pixels = std::array<uint32_t, 16>;
using Block = std::array<uint8_t, 16>;  // DXT1 and DXTA use the first half

Pixels DecodeOne(EGrFormat format, const Block& block) {
    Pixels pixels;
    ImgDxtDecode(format, pixels.data(), 16, reinterpret_cast<const std::byte*>(block.data()), 1);
    return pixels;
}
Block EncodeOne(EGrFormat format, const Pixels& pixels) {
    Block block{};
    ImgDxtEncode(format, reinterpret_cast<std::byte*>(block.data()), pixels.data(), 16, 1);
    return block;
}
ImgDxtColor GetColor(const Block& block, size_t at) {
    ImgDxtColor color;
    std::memcpy(&color, block.data() + at, sizeof color);
    return color;
}

// One pixel as the format's definition has it, by plain division.
uint32_t DecodeSlowly(EGrFormat format, const uint8_t* block, uint32_t i) {
    const bool twoHalves = format != GR_FORMAT_DXT1 && format != GR_FORMAT_DXTA;
    const uint8_t* half = block + (twoHalves ? 8 : 0);
    const int ends[2] = {half[0] | half[1] << 8, half[2] | half[3] << 8};
    const int index = half[4 + i / 4] >> i % 4 * 2 & 3;
    const bool four = ends[0] > ends[1];
    int channels[4]{};
    for (int c = 0; c < 3; ++c) {
        int e[2];
        for (int k = 0; k < 2; ++k) {
            const int field = ends[k] >> (c == 0 ? 0 : c == 1 ? 5 : 11) & (c == 1 ? 63 : 31);
            e[k] = c == 1 ? field * 4 + field / 16 : field * 8 + field / 4;
        }
        channels[c] = index < 2    ? e[index]
                      : !four      ? (e[0] + e[1] + 1) / 2
                      : index == 2 ? (2 * e[0] + e[1] + 1) / 3
                                   : (e[0] + 2 * e[1] + 1) / 3;
    }
    int alpha = !four && index == 3 ? 0 : 255;
    if (format == GR_FORMAT_DXT2 || format == GR_FORMAT_DXT3) {
        alpha = (block[i / 2] >> i % 2 * 4 & 15) * 17;
    } else if (format != GR_FORMAT_DXT1) {
        uint64_t bits = 0;
        std::memcpy(&bits, block + 2, 6);
        const int k = static_cast<int>(bits >> 3 * i & 7), a0 = block[0], a1 = block[1];
        alpha = k == 0    ? a0
                : k == 1  ? a1
                : a0 > a1 ? ((8 - k) * a0 + (k - 1) * a1 + 3) / 7
                : k == 6  ? 0
                : k == 7  ? 255
                          : ((6 - k) * a0 + (k - 1) * a1 + 2) / 5;
    }
    for (int c = 0; c < 3; ++c) {
        int& v = channels[c];
        if ((format == GR_FORMAT_DXT2 || format == GR_FORMAT_DXT4) && alpha)
            v = std::min(255, (v * 255 + alpha / 2) / alpha);
        if (format == GR_FORMAT_DXTL) v = (v * alpha + 128) / 255;
        if (format == GR_FORMAT_DXTA) v = 255;
    }
    if (format == GR_FORMAT_DXTN) channels[2] = alpha;
    if (format == GR_FORMAT_DXTL || format == GR_FORMAT_DXTN) alpha = 255;
    return uint32_t(alpha) << 24 | uint32_t(channels[2] << 16 | channels[1] << 8 | channels[0]);
}

// One block of DXT1, step by step.
class CSlowEncoder {
public:
    explicit CSlowEncoder(const Pixels& pixels) {
        for (uint32_t i = 0; i < 16; ++i) {
            if (pixels[i] >> 31) m_counting.push_back(i);
            for (uint32_t c = 0; c < 3; ++c) m_colors[i][c] = GetChannel(pixels[i], c);
            m_yuv[i] = ToYuv(m_colors[i]);
        }
    }

    ImgDxtColor Encode() const {
        Candidate best = Evaluate(FindLine());
        const auto count = static_cast<int64_t>(m_counting.size());
        for (int move = 0; move < 6 && best.error >= count << 19;) {
            constexpr int UNITS[] = {1, 32, 2048}, FIELDS[] = {31, 0x7E0, 0xF800};
            const int c = move / 2;
            Ends ends = best.ends;
            int& end = ends[move % 2];
            end = (end & ~FIELDS[c]) | ((end + (best.differences[c] > 0 ? UNITS[c] : -UNITS[c])) & FIELDS[c]);
            const Candidate next = Evaluate(Order(ends));
            if (next.error < best.error)
                best = next;
            else
                ++move;
        }
        return {static_cast<uint16_t>(best.ends[0]), static_cast<uint16_t>(best.ends[1]), best.indices};
    }

private:
    using Color = std::array<int64_t, 3>;  // blue, green, red, or Y, Cb, Cr
    using Ends = std::array<int, 2>;
    struct Candidate {
        Ends ends;
        uint32_t indices = 0;
        int64_t error = 0;
        Color differences{};
    };

    static Color ToYuv(const Color& color) {
        const auto& [b, g, r] = color;
        return {13992 * r + 47053 * g + 4748 * b, 32897 * b - 25356 * g - 7540 * r + 8388480,
                32897 * r - 29881 * g - 3015 * b + 8388480};
    }
    Ends Order(Ends ends) const {
        std::ranges::sort(ends);
        if (m_counting.size() == 16) std::swap(ends[0], ends[1]);
        return ends;
    }

    Ends FindLine() const {
        int64_t lowest[3], highest[3], ranges[3];
        const auto count = static_cast<double>(m_counting.size());
        for (uint32_t c = 0; c < 3; ++c) {
            const auto byChannel = [&](uint32_t a, uint32_t b) { return m_yuv[a][c] < m_yuv[b][c]; };
            const auto [low, high] = std::ranges::minmax_element(m_counting, byChannel);
            lowest[c] = m_yuv[*low][c];
            highest[c] = m_yuv[*high][c];
            ranges[c] = highest[c] - lowest[c];
        }
        const uint32_t main =
            ranges[2] > 2 * ranges[0] && ranges[2] > ranges[1] ? 2 : ranges[1] > 2 * ranges[0];
        double sums[3]{};
        for (const uint32_t i : m_counting)
            for (uint32_t c = 0; c < 3; ++c) sums[c] += static_cast<double>(m_yuv[i][c]);
        Color ends[2];
        for (uint32_t c = 0; c < 3; ++c) {
            double squares = 0, products = 0;
            for (const uint32_t i : m_counting) {
                const double offset = static_cast<double>(m_yuv[i][main]) - sums[main] / count;
                squares += offset * offset;
                products += offset * static_cast<double>(m_yuv[i][c]);
            }
            const double slope = squares < 1 || std::abs(products / squares) > 100 ? 0 : products / squares;
            const double start = (sums[c] - slope * sums[main]) / count;
            for (uint32_t e = 0; e < 2; ++e) {
                const int64_t at = (e ? highest : lowest)[main];
                const double value = slope * static_cast<double>(at) + start;
                ends[e][c] = c == main ? at : static_cast<int64_t>(std::max(value, 0.0));
            }
        }

        Ends packed;
        for (uint32_t e = 0; e < 2; ++e) {
            const auto& [y, u, v] = ends[e];
            const auto narrow = [&](int64_t sum, int64_t most) {
                return static_cast<int>((std::clamp<int64_t>(sum >> 32, 0, 255) * most + (e ? 254 : 0)) /
                                        255);
            };
            packed[e] = narrow(65536 * y + 103197 * v - 865677082624, 31) << 11 |
                        narrow(65536 * y - 12272 * u - 30688 * v + 360378793984, 63) << 5 |
                        narrow(65536 * y + 121613 * u - 1020160638976, 31);
        }
        if (packed[0] == packed[1]) packed[1] % 32 == 31 ? --packed[0] : ++packed[1];
        return Order(packed);
    }

    Candidate Evaluate(const Ends& ends) const {
        Candidate candidate{ends};
        const auto colors =
            ImgDxtGetColors({static_cast<uint16_t>(ends[0]), static_cast<uint16_t>(ends[1]), 0});
        const uint32_t colorCount = m_counting.size() == 16 ? 4 : 3;
        candidate.indices = ~0u;
        for (const uint32_t i : m_counting) {
            int64_t least = INT64_MAX;
            uint32_t index = 0;
            Color nearest{};
            for (uint32_t k = 0; k < colorCount; ++k) {
                const Color color = {GetChannel(colors[k], 0), GetChannel(colors[k], 1),
                                     GetChannel(colors[k], 2)};
                const Color yuv = ToYuv(color);
                const int64_t distance = 2 * std::abs(m_yuv[i][0] - yuv[0]) + std::abs(m_yuv[i][1] - yuv[1]) +
                                         std::abs(m_yuv[i][2] - yuv[2]);
                if (distance >= least) continue;
                least = distance;
                index = k;
                nearest = color;
            }
            candidate.error += least;
            candidate.indices ^= (3 ^ index) << 2 * i;
            for (uint32_t c = 0; c < 3; ++c) candidate.differences[c] += m_colors[i][c] - nearest[c];
        }
        return candidate;
    }

    std::vector<uint32_t> m_counting;
    Color m_colors[16], m_yuv[16];
};

}  // namespace

TEST(ImgDxt, DecodesToTheBit) {
    for (const EGrFormat format : FORMATS) {
        const uint32_t blockBytes = ImgDxtGetBlockBytes(format);
        for (uint32_t count = 1; count < 300; count += 7) {
            std::vector<uint8_t> blocks(blockBytes * count);
            FillRandom(std::as_writable_bytes(std::span(blocks)), count);
            // Equal endpoints and alphas are rare by chance.
            std::memcpy(&blocks[blockBytes - 8], &blocks[blockBytes - 6], 2);
            blocks[0] = blocks[1];
            std::vector<uint32_t> pixels(count * 16);
            ImgDxtDecode(format, pixels.data(), count * 16, reinterpret_cast<std::byte*>(blocks.data()),
                         count);
            for (uint32_t block = 0; block < count; ++block)
                for (uint32_t i = 0; i < 16; ++i)
                    ASSERT_EQ(pixels[i / 4 * count * 4 + block * 4 + i % 4],
                              DecodeSlowly(format, &blocks[block * blockBytes], i))
                        << ImgFmtGetName(format) << " block " << block << " pixel " << i;
        }
    }
}

TEST(ImgDxt, DecodesLikeSquish) {
    const std::pair<EGrFormat, int> formats[] = {
        {GR_FORMAT_DXT1, squish::kDxt1}, {GR_FORMAT_DXT3, squish::kDxt3}, {GR_FORMAT_DXT5, squish::kDxt5}};
    for (const auto& [format, flag] : formats) {
        for (uint32_t seed = 1; seed < 2000; ++seed) {
            Block block;
            FillRandom(std::as_writable_bytes(std::span(block)), seed);
            // Beside an alpha half, squish has three colours where graphics hardware and we may differ.
            const size_t at = format == GR_FORMAT_DXT1 ? 0 : 8;
            if (at && !GetColor(block, at).HasFourColors()) continue;
            uint8_t theirs[64];
            squish::Decompress(theirs, block.data(), flag);
            const Pixels ours = DecodeOne(format, block);
            for (uint32_t i = 0; i < 16; ++i) {
                const int want[4] = {theirs[i * 4 + 2], theirs[i * 4 + 1], theirs[i * 4], theirs[i * 4 + 3]};
                ASSERT_NEAR(GetChannel(ours[i], 3), want[3], 1);
                // Squish blackens what nobody sees.
                for (uint32_t c = 0; c < 3 && ours[i] >> 24; ++c)
                    ASSERT_NEAR(GetChannel(ours[i], c), want[c], 1);
            }
        }
    }
}

TEST(ImgDxt, ChoosesColorsByRule) {
    CRandom random(5);
    for (int round = 0; round < 20000; ++round) {
        // From flat to noise, and with holes.
        const int range = 1 << random.GetRange(0, 9), holes = random.GetRange(0, 3);
        int middle[3], slope[3];
        for (int c = 0; c < 3; ++c) {
            middle[c] = random.GetRange(0, 256);
            slope[c] = random.GetRange(-20, 21);
        }
        Pixels pixels;
        for (int i = 0; i < 16; ++i) {
            uint32_t pixel = random.GetRange(0, 8) < holes ? 0 : 255;
            for (int c = 3; c-- > 0;)
                pixel = pixel << 8 | uint32_t(std::clamp(
                                         middle[c] + i % 4 * slope[c] + random.GetRange(0, range), 0, 255));
            pixels[i] = pixel;
        }
        pixels[0] |= 0xFF000000;
        ASSERT_EQ(GetColor(EncodeOne(GR_FORMAT_DXT1, pixels), 0), CSlowEncoder(pixels).Encode())
            << "round " << round;
    }
}

TEST(ImgDxt, ChoosesAlphasByRule) {
    CRandom random(3);
    for (int round = 0; round < 5000; ++round) {
        // Ranges and amounts of 0 and 255 of all kinds.
        const int low = random.GetRange(0, 255), high = random.GetRange(low, 255),
                  ends = random.GetRange(0, 3);
        Pixels pixels;
        int alphas[16];
        for (int i = 0; i < 16; ++i) {
            const int chance = random.GetRange(0, 5);
            alphas[i] = chance < ends ? chance % 2 * 255 : random.GetRange(low, high);
            pixels[i] = uint32_t(alphas[i]) << 24;
        }
        int least = 255, most = 0, leastInside = 255, mostInside = 0;
        for (const int a : alphas) {
            least = std::min(least, a);
            most = std::max(most, a);
            if (a) leastInside = std::min(leastInside, a);
            if (a < 255) mostInside = std::max(mostInside, a);
        }
        const bool eight = leastInside < mostInside && 7 * (mostInside - leastInside) >= 5 * (most - least);
        const int bottom = eight ? least : std::min(leastInside, 254);
        const int top = eight ? most : std::max(bottom + 1, mostInside);
        uint64_t want = eight ? uint64_t(top | bottom << 8) : uint64_t(bottom | top << 8);
        for (int i = 0; i < 16; ++i) {
            const int a = alphas[i], steps = eight ? 7 : 5;
            constexpr int eightIndices[] = {1, 7, 6, 5, 4, 3, 2, 0}, sixIndices[] = {0, 2, 3, 4, 5, 1};
            uint64_t index = a ? 7 : 6;
            if (eight || (a && a < 255)) {
                const int step = ((top - bottom) / (steps * 2) + a - bottom) * steps / (top - bottom);
                index = uint64_t(eight ? eightIndices[step] : sixIndices[step]);
            }
            want |= index << (16 + 3 * i);
        }
        uint64_t got;
        std::memcpy(&got, EncodeOne(GR_FORMAT_DXTA, pixels).data(), 8);
        ASSERT_EQ(got, want) << "round " << round;
    }
}

TEST(ImgDxt, KeepsHolesAndFlatBlocks) {
    Pixels pixels;
    pixels.fill(0xFF102030);
    for (const uint32_t color : {0xFF000000u, 0xFFFFFFFFu, 0xFF102030u, 0xFF8400FFu}) {
        pixels.fill(color);
        for (const EGrFormat format : {GR_FORMAT_DXT1, GR_FORMAT_DXT5}) {
            const Block block = EncodeOne(format, pixels);
            // Opaque blocks have four colours: blends rely on telling them so.
            EXPECT_TRUE(GetColor(block, format == GR_FORMAT_DXT1 ? 0 : 8).HasFourColors());
            for (const uint32_t pixel : DecodeOne(format, block))
                for (uint32_t c = 0; c < 4; ++c) EXPECT_NEAR(GetChannel(pixel, c), GetChannel(color, c), 2);
        }
    }

    // Half black, half white, with some pixels cut out.
    for (uint32_t i = 0; i < 16; ++i) pixels[i] = (i % 3 ? 0xFF000000 : 0x7F000000) | (i % 2 ? 0xFFFFFF : 0);
    Pixels decoded = DecodeOne(GR_FORMAT_DXT1, EncodeOne(GR_FORMAT_DXT1, pixels));
    for (uint32_t i = 0; i < 16; ++i) {
        EXPECT_EQ(decoded[i] >> 24, i % 3 ? 255u : 0u);
        if (i % 3) {
            EXPECT_EQ(decoded[i], pixels[i]);
        }
    }

    pixels.fill(0x00E31C1C);  // nothing to see
    EXPECT_EQ(GetColor(EncodeOne(GR_FORMAT_DXT1, pixels), 0), (ImgDxtColor{0xE0E3, 0xE0E4, 0xFFFFFFFF}));
}

TEST(ImgDxt, PutsColorsWhereTheFormatHasThem) {
    Pixels pixels;
    for (uint32_t i = 0; i < 16; ++i) pixels[i] = (64 + i * 12) << 24 | 0x643200;
    for (const EGrFormat format : {GR_FORMAT_DXT2, GR_FORMAT_DXT3, GR_FORMAT_DXT4, GR_FORMAT_DXT5}) {
        const Pixels decoded = DecodeOne(format, EncodeOne(format, pixels));
        for (uint32_t i = 0; i < 16; ++i) {
            EXPECT_NEAR(GetChannel(decoded[i], 3), GetChannel(pixels[i], 3), 13);
            // Where little is seen, premultiplied colours are coarse.
            const int tolerance = 13 * 255 / GetChannel(pixels[i], 3);
            for (uint32_t c = 0; c < 3; ++c)
                EXPECT_NEAR(GetChannel(decoded[i], c), GetChannel(pixels[i], c), tolerance)
                    << ImgFmtGetName(format);
        }
    }
    // Brightness lies apart: 100 for this colour, which the colour half holds at full strength.
    pixels.fill(0xFF643200);
    const Block bright = EncodeOne(GR_FORMAT_DXTL, pixels);
    EXPECT_EQ(bright[0], 100);
    EXPECT_EQ(bright[1], 101);
    for (const uint32_t pixel : DecodeOne(GR_FORMAT_DXTL, bright))
        for (uint32_t c = 0; c < 4; ++c) EXPECT_NEAR(GetChannel(pixel, c), GetChannel(pixels[0], c), 1);
    // Normal maps keep red where it is most exact.
    pixels.fill(0x0AC81E28);
    const Pixels stored = DecodeOne(GR_FORMAT_DXT5, EncodeOne(GR_FORMAT_DXTN, pixels));
    EXPECT_EQ(stored[0] >> 24, 200u);
    EXPECT_NEAR(GetChannel(stored[0], 2), 128, 4);
}

TEST(ImgDxt, ShowsFlatColors) {
    struct Case {
        uint32_t color;
        bool allowThree;
        ImgDxtColor want;
    };
    const Case cases[] = {
        {0xFFFFFF, false, {0xFFFF, 0xFFFE, 0}},
        {0x000000, false, {1, 0, 0x55555555}},
        {0x000000, true, {0, 0, 0xAAAAAAAA}},
        {0x000002, false, {1, 0, 0xFFFFFFFF}},
    };
    for (const Case& c : cases) EXPECT_EQ(ImgDxtEncodeColor(c.color, c.allowThree), c.want);
    CRandom random(1);
    for (int i = 0; i < 20000; ++i) {
        const uint32_t color = random.GetUnsigned() & 0xFFFFFF;
        for (const bool allowThree : {false, true}) {
            const ImgDxtColor block = ImgDxtEncodeColor(color, allowThree);
            const uint32_t shown = ImgDxtGetColors(block)[block.indices & 3];
            ASSERT_EQ(shown >> 24, 255u);
            for (uint32_t c = 0; c < 3; ++c) ASSERT_NEAR(GetChannel(shown, c), GetChannel(color, c), 3);
        }
    }
}
