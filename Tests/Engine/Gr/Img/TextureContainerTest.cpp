#include <gtest/gtest.h>

#include "Base/Compress/CmpBits.h"
#include "Base/Rtl/ByteCursor.h"
#include "Base/Rtl/Random.h"
#include "Engine/Gr/Img/ImageFile.h"
#include "Engine/Gr/Img/ImgDxt.h"
#include "Engine/Gr/Img/TextureCompletion.h"

namespace {

constexpr EGrFormat CONTAINER_FORMATS[] = {GR_FORMAT_DXT1, GR_FORMAT_DXT2, GR_FORMAT_DXT3, GR_FORMAT_DXT4,
                                           GR_FORMAT_DXT5, GR_FORMAT_DXTA, GR_FORMAT_DXTL, GR_FORMAT_DXTN};

// Busy blocks between runs of flat ones, some of them transparent.
CImage MakeTexture(EGrFormat format, Coord2u dims) {
    CImage texture(format, dims);
    CRandom random(3);
    const size_t halves = ImgDxtGetBlockBytes(format) / 8;
    constexpr uint64_t FLAT_HALVES[] = {0, 0x1111111111111111, 0xFFFF, 0xFFFFFFFFF800F800, 0x07E0, 0x90A0};
    for (uint32_t level = 0; level < texture.GetLevels(); ++level) {
        const auto bits = texture.GetBits(level);
        for (size_t at = 0, kind = 0; at < bits.size(); at += 8) {
            if (!random.GetRange(0, 5)) kind = static_cast<size_t>(random.GetRange(0, 7));
            uint64_t half = static_cast<uint64_t>(random.GetUnsigned()) << 33 | random.GetUnsigned();
            if (kind < std::size(FLAT_HALVES))
                half = FLAT_HALVES[(kind + at / 8 % halves) % std::size(FLAT_HALVES)];
            std::memcpy(&bits[at], &half, 8);
        }
    }
    return texture;
}

TArray<uint32_t> Decode(const CImage& texture, uint32_t level = 0) {
    const Coord2u dims = texture.GetDims(level);
    const uint32_t columns = (dims.x + 3) / 4;
    const uint32_t rows = (dims.y + 3) / 4;
    const size_t blockBytes = ImgDxtGetBlockBytes(texture.GetFormat());
    TArray<uint32_t> pixels;
    pixels.SetCount(size_t(16) * columns * rows);
    for (uint32_t row = 0; row < rows; ++row)
        ImgDxtDecode(texture.GetFormat(), &pixels[size_t(16) * columns * row], ptrdiff_t(16) * columns,
                     &texture.GetBits(level)[columns * row * blockBytes], columns);
    // What nobody sees may have any colour.
    if (texture.GetFormat() == GR_FORMAT_DXT1)
        for (uint32_t& pixel : pixels) pixel = pixel >> 24 ? pixel : 0;
    return pixels;
}

int GetLargestDifference(const TArray<uint32_t>& a, const TArray<uint32_t>& b) {
    int largest = 0;
    for (size_t i = 0; i < a.Count(); ++i)
        for (const int shift : {0, 8, 16, 24})
            largest = std::max(largest, std::abs(static_cast<int>(a[i] >> shift & 0xFF) -
                                                 static_cast<int>(b[i] >> shift & 0xFF)));
    return largest;
}

ByteArray WriteTexture(const char* extension, const ImgConstView& texture) {
    auto file = GrImageWriteMemory(extension, texture);
    EXPECT_TRUE(file) << file.Error();
    return file ? *std::move(file) : ByteArray();
}

}  // namespace

TEST(TextureContainer, KeepsWhatTexturesShow) {
    for (const EGrFormat format : CONTAINER_FORMATS) {
        SCOPED_TRACE(ImgFmtGetName(format));
        const CImage texture = MakeTexture(format, {132, 52});
        const ByteArray file = WriteTexture("htex", texture);
        size_t rawSize = 12;
        for (uint32_t level = 0; level < texture.GetLevels(); ++level)
            rawSize += 8 + texture.GetBits(level).size();
        EXPECT_LT(file.Count(), rawSize);

        const auto loaded = GrImageLoadFromMemory(file);
        ASSERT_TRUE(loaded) << loaded.Error();
        EXPECT_EQ(loaded->image.GetFormat(), format);
        EXPECT_EQ(loaded->levels, texture.GetLevels());
        // Flat blocks may move to the nearest colour that a flat block has.
        for (uint32_t level = 0; level < loaded->levels; ++level)
            EXPECT_LE(GetLargestDifference(Decode(loaded->image, level), Decode(texture, level)), 3) << level;
        EXPECT_EQ(WriteTexture("htex", loaded->image), file) << "but only once";
    }
}

TEST(TextureContainer, WritesRunsBitForBit) {
    // 20 blocks: 17 with an alpha of 200, 3 with none, all of them red.
    CImage texture(GR_FORMAT_DXT5, {80, 4}, 1);
    for (size_t block = 0; block < 20; ++block) {
        const uint64_t halves[] = {block < 17 ? 0xC8C8u : 0u, 0xF800F800};
        std::memcpy(&texture.GetBits()[block * 16], halves, 16);
    }
    CCmpBitWriter bits;
    const uint32_t codes[][2] = {{8, 200},       {6, 0b000000}, {2, 0b11}, {6, 0b001110}, {2, 0b10},
                                 {24, 0xFF0000}, {2, 0b01},     {1, 1},    {6, 0b001111}, {1, 1}};
    for (const auto& [count, value] : codes) bits.Write(count, value);
    ByteWriter expected;
    expected.WriteBytes(std::as_bytes(std::span("HTEXDXT5P\0\4", 12)));
    expected.Write(std::array{16u, 0x0Cu});
    expected.WriteBytes(std::as_bytes(std::span<const uint32_t>(bits.Finish())));
    EXPECT_EQ(WriteTexture("htex", texture), ByteArray(expected.Bytes()));

    // 19 transparent blocks are a run of 18 and one of 1; the last block stays raw.
    texture = CImage(GR_FORMAT_DXT1, {80, 4}, 1);
    for (size_t block = 0; block < 20; ++block) {
        const uint32_t words[] = {0xFFFF0000, block < 19 ? 0xFFFFFFFF : 0x12345678};
        std::memcpy(&texture.GetBits()[block * 8], words, 8);
    }
    expected = {};
    expected.WriteBytes(std::as_bytes(std::span("HTEXDXT1P\0\4", 12)));
    expected.Write(std::array{20u, 0x01u, 0b011'11'10u << 25, 0xFFFF0000, 0x12345678u});
    EXPECT_EQ(WriteTexture("htex", texture), ByteArray(expected.Bytes()));
}

TEST(TextureContainer, RebuildsTerrainBorders) {
    CImage texture(GR_FORMAT_DXT3, {256, 256}, 1);
    CRandom random(5);
    for (std::byte& byte : texture.GetBits()) byte = static_cast<std::byte>(random.GetUnsigned());
    const size_t blocks = 64 * 64;
    EXPECT_EQ(WriteTexture("htex", texture).Count(), 20 + 16 * blocks);
    const ByteArray file = WriteTexture("httx", texture);
    EXPECT_EQ(file.Count(), 20 + 16 * (blocks - 960));

    const auto loaded = GrImageLoadFromMemory(file);
    ASSERT_TRUE(loaded) << loaded.Error();
    const TArray<uint32_t> before = Decode(texture);
    const TArray<uint32_t> after = Decode(loaded->image);
    const auto mirror = [](uint32_t at) {
        const uint32_t inTile = at % 128;
        return inTile < 8 ? at - inTile + 15 - inTile : inTile >= 120 ? at - inTile + 239 - inTile : at;
    };
    size_t wrong = 0;
    for (uint32_t y = 0; y < 256; ++y)
        for (uint32_t x = 0; x < 256; ++x) wrong += after[y * 256 + x] != before[mirror(y) * 256 + mirror(x)];
    EXPECT_EQ(wrong, 0u);
}

TEST(TextureContainer, IsCompletedLevelByLevel) {
    CImage texture(GR_FORMAT_DXT5, {256, 256}, 1);
    for (size_t at = 0; at < texture.GetBits().size(); at += 16) {
        const uint64_t halves[] = {0xFFFF, at / 16 % 2 ? 0xFFFF : 0x555555550000FFFFull};
        std::memcpy(&texture.GetBits()[at], halves, 16);
    }
    const ByteArray file = WriteTexture("htex", texture);
    CTextureCompletion completion(file);
    int steps = 1;
    while (completion.Step()) ++steps;
    EXPECT_EQ(steps, 1 + 1 + 8 + 8 + 1);
    const auto whole = completion.TakeFile();
    ASSERT_TRUE(whole) << whole.Error();
    const auto loaded = GrImageLoadFromMemory(*whole);
    ASSERT_TRUE(loaded) << loaded.Error();
    EXPECT_EQ(loaded->levels, 9u);
    EXPECT_LE(GetLargestDifference(Decode(loaded->image), Decode(texture)), 3);
    // Black and white blocks make grey.
    const uint32_t last = Decode(loaded->image, 8)[0];
    EXPECT_NEAR(last & 0xFF, 127, 8);
    EXPECT_EQ(last >> 24, 0xFFu);

    for (const EGrFormat format : CONTAINER_FORMATS) {
        const ByteArray first = WriteTexture("htex", MakeTexture(format, {24, 12}).GetView().Sub(0, 1));
        CTextureCompletion other(first);
        while (other.Step()) {
        }
        const auto completed = other.TakeFile();
        EXPECT_EQ(completed ? GrImageGetInfo(*completed)->levels : 0, 5u) << ImgFmtGetName(format);
    }

    EXPECT_FALSE(TextureCompletionIsFor(WriteTexture("httx", texture)));
    EXPECT_FALSE(TextureCompletionIsFor(std::span<const std::byte>(file).first(3)));
    CTextureCompletion broken(std::span<const std::byte>(file).first(30));
    EXPECT_FALSE(broken.Step());
    EXPECT_FALSE(broken.TakeFile());
}
