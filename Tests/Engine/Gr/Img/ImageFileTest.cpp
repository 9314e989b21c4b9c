#include "Engine/Gr/Img/ImageFile.h"

#include <gtest/gtest.h>

#include <cstdio>
#include <cstring>

#include "Base/Rtl/ByteCursor.h"
#include "Base/Rtl/Random.h"

namespace {

constexpr const char* EXTENSIONS[] = {"htex", "httx", "bmp", "dcx", "dds", "jpg",
                                      "pcx",  "psd",  "raw", "rle", "tga"};

// Any bytes are pixels of any format; long runs and busy parts alternate.
CImage MakeImage(EGrFormat format, Coord2u dims, uint32_t levels = 1) {
    CImage image(format, dims, levels);
    CRandom random(7);
    for (uint32_t level = 0; level < image.GetLevels(); ++level) {
        std::byte value{};
        size_t left = 0;
        for (std::byte& byte : image.GetBits(level)) {
            if (!left--) {
                value = static_cast<std::byte>(random.GetUnsigned());
                left = random.GetRange(0, 1) ? 0 : static_cast<size_t>(random.GetRange(3, 300));
            }
            byte = value;
        }
    }
    if (format == GR_FORMAT_P8)
        for (uint32_t& color : image.GetPalette()) color = 0xFF000000 | random.GetUnsigned();
    return image;
}

ByteArray Write(const char* extension, const ImgConstView& image) {
    auto file = GrImageWriteMemory(extension, image);
    EXPECT_TRUE(file) << file.Error();
    return file ? *std::move(file) : ByteArray();
}

template <class T>
ByteArray Patch(ByteArray file, size_t offset, T value) {
    std::memcpy(&file[offset], &value, sizeof(value));
    return file;
}

void ExpectLevels(const CImage& image, const CImage& expected, uint32_t levels) {
    for (uint32_t level = 0; level < levels; ++level)
        EXPECT_TRUE(std::ranges::equal(image.GetBits(level), expected.GetBits(level))) << "level " << level;
}

// The indices of an 8-bit image, as text.
std::string GetIndices(std::span<const std::byte> file) {
    const auto loaded = GrImageLoadFromMemory(file, GR_IMAGE_KEEP_PALETTE);
    if (!loaded) return loaded.Error();
    const auto bits = loaded->image.GetBits();
    return std::string(reinterpret_cast<const char*>(bits.data()), bits.size());
}

ByteArray ToBytes(std::string_view text) { return ByteArray(std::as_bytes(std::span(text))); }

}  // namespace

TEST(ImageFile, ComesBackAsItWasWritten) {
    for (uint8_t id = 0; id < GR_FORMATS; ++id) {
        const auto format = static_cast<EGrFormat>(id);
        // Solid blocks of containers may change a little; they have tests of their own.
        const bool compressed = ImgFmtClassify(format) & IMG_FMT_COMPRESSED;
        for (const std::string_view extension : EXTENSIONS) {
            const bool hasLevels = extension == "dds" || extension == "dcx";
            const CImage image = MakeImage(format, {36, 19}, hasLevels ? 3 : 1);
            const auto file = GrImageWriteMemory(extension, image);
            if (!file || extension == "jpg" || extension == "raw" || extension == "htex" ||
                extension == "httx")
                continue;
            SCOPED_TRACE(std::string(extension) + " of " + ImgFmtGetName(format));
            const auto loaded = GrImageLoadFromMemory(*file, GR_IMAGE_KEEP_PALETTE);
            if (format == GR_FORMAT_BGR888) {
                // Nothing reads this format: a bitmap becomes RGB 888.
                EXPECT_EQ(loaded ? loaded->image.GetFormat() : GR_FORMATS,
                          extension == "dds" ? GR_FORMATS : GR_FORMAT_RGB888);
                continue;
            }
            ASSERT_TRUE(loaded) << loaded.Error();
            EXPECT_EQ(loaded->image.GetFormat(), format);
            EXPECT_EQ(loaded->image.GetDims(), image.GetDims());
            EXPECT_EQ(loaded->levels, image.GetLevels());
            ExpectLevels(loaded->image, image, image.GetLevels());
            if (format == GR_FORMAT_P8) {
                EXPECT_EQ(loaded->image.GetPalette(), image.GetPalette());
            }
        }
        EXPECT_EQ(static_cast<bool>(GrImageWriteMemory("htex", MakeImage(format, {8, 8}))), compressed);
    }
}

TEST(ImageFile, IsWrittenByItsExtension) {
    const CImage image = MakeImage(GR_FORMAT_RGB888, {4, 2}, 0);
    const ImgConstView first = image.GetView().Sub(0, 1);
    EXPECT_EQ(Write("some.folder/Picture.BMP", first), Write("bmp", first));
    EXPECT_EQ(Write(".tga", first), Write("tga", first));
    EXPECT_EQ(Write("raw", first), ByteArray(image.GetBits()));
    EXPECT_FALSE(GrImageWriteMemory("picture.png", first));
    EXPECT_FALSE(GrImageWriteMemory("bmp", image)) << "holds one level";
    // Rows may lie in any order.
    const ImgConstView flipped(GR_FORMAT_RGB888, {4, 2}, first.bits[0] + 12, -12);
    EXPECT_EQ(Write("raw", flipped)[0], image.GetBits()[12]);
}

TEST(ImageFile, GoesToDiskAndBack) {
    const CImage image = MakeImage(GR_FORMAT_RGB888, {4, 2});
    const std::string path = testing::TempDir() + "ImageFileTest.TGA";
    ASSERT_TRUE(GrImageWriteFile(path, image));
    const auto loaded = GrImageLoadFromFile(FilePath::FromDisk(path));
    ASSERT_TRUE(loaded) << loaded.Error();
    ExpectLevels(loaded->image, image, 1);
    std::remove(path.c_str());
    EXPECT_FALSE(GrImageLoadFromFile(FilePath::FromDisk(path)));
    EXPECT_FALSE(GrImageWriteFile("/no/such/folder/picture.tga", image));
}

TEST(ImageFile, ExpandsPalettesUnlessAsked) {
    CImage image = MakeImage(GR_FORMAT_P8, {5, 5});
    EXPECT_EQ(GrImageGetInfo(Write("pcx", image))->format, GR_FORMAT_RGB888);
    image.GetPalette()[200] = 0x12345678;
    const ByteArray file = Write("tga", image);
    EXPECT_EQ(GrImageGetInfo(file)->format, GR_FORMAT_ARGB8888);
    EXPECT_EQ(GrImageGetInfo(file, GR_IMAGE_KEEP_PALETTE)->format, GR_FORMAT_P8);

    image.GetBits()[3] = std::byte(200);
    const auto expanded = GrImageLoadFromMemory(Write("tga", image));
    ASSERT_TRUE(expanded) << expanded.Error();
    uint32_t color;
    std::memcpy(&color, &expanded->image.GetBits()[12], 4);
    EXPECT_EQ(color, 0x12345678u);
}

TEST(ImageFile, IsRefusedWithAReason) {
    const ByteArray bmp = Write("bmp", MakeImage(GR_FORMAT_RGB888, {4, 4}));
    const ByteArray dds = Write("dds", MakeImage(GR_FORMAT_DXT1, {8, 8}));
    const ByteArray tga = Write("tga", MakeImage(GR_FORMAT_RGB888, {4, 4}));
    const ByteArray pcx = Write("pcx", MakeImage(GR_FORMAT_RGB888, {4, 4}));
    const ByteArray psd = Write("psd", MakeImage(GR_FORMAT_RGB888, {4, 4}));
    const ByteArray htex = Write("htex", MakeImage(GR_FORMAT_DXT1, {4, 4}));
    const struct {
        ByteArray file;
        const char* reason;
    } cases[] = {
        {{}, "TGA: header cut short"},
        {Patch(bmp, 2, 1u), "BMP: 1 bytes announced"},
        {Patch(bmp, 18, 0), "BMP: 0 x 4 pixels"},
        {Patch(bmp, 18, 1 << 30), "BMP: 1073741824 x 4 pixels"},
        {Patch(bmp, 22, 1000), "BMP: pixels cut short"},
        {Patch(dds, 12, 0), "DDS: 8 x 0 pixels"},
        {Patch(dds, 4, 0xFFFFFFFF), "DDS: header cut short"},
        {Patch(Patch(dds, 8, 0x21007), 28, 0), "DDS: no levels"},
        {Patch(tga, tga.Count() - 26, 0x10000), "TGA: footer points past the end"},
        {Patch(pcx, 66, uint16_t(6)), "PCX: padded lines"},
        {Patch(psd, 34, 0x100000), "PSD: cut short before the pixels"},
        {Patch(htex, 8, 0xFFFFFFFF), "texture container: 65535 x 65535 pixels"},
        {Patch(htex, 8, 0x40004000), "texture container: 16384 x 16384 pixels, where a file has"},
        {Patch(htex, 8, 0x10001000), "texture container: level 0 is smaller than its blocks can be"},
        {Patch(htex, 12, 8), "texture container: level 0 of 8 bytes"},
    };
    for (const auto& [file, reason] : cases) {
        const auto loaded = GrImageLoadFromMemory(file);
        EXPECT_FALSE(loaded) << reason;
        EXPECT_TRUE(loaded.Error().starts_with(reason)) << loaded.Error();
    }
}

// Under the sanitizers this shows what a reader trusts.
TEST(ImageFile, SurvivesAnyDamage) {
    for (const EGrFormat format :
         {GR_FORMAT_RGB888, GR_FORMAT_ARGB8888, GR_FORMAT_P8, GR_FORMAT_L8, GR_FORMAT_DXT1, GR_FORMAT_DXT5}) {
        const CImage image = MakeImage(format, {9, 6});
        for (const char* extension : EXTENSIONS) {
            const auto file = GrImageWriteMemory(extension, image);
            if (!file) continue;
            for (size_t size = 0; size < file->Count(); ++size)
                (void)GrImageLoadFromMemory(std::span<const std::byte>(*file).first(size));
            for (size_t at = 0; at < std::min<size_t>(file->Count(), 160); ++at)
                for (const int value : {0, 1, 0x7F, 0x80, 0xFF})
                    (void)GrImageLoadFromMemory(Patch(*file, at, static_cast<std::byte>(value)));
        }
    }
}

TEST(ImageFile, DdsGivesTheLevelsThatAreThere) {
    const CImage image = MakeImage(GR_FORMAT_L8, {256, 128}, 0);
    const ByteArray whole = Write("dds", image);
    const size_t fiveLevels = 128 + 128 * (256 + 64 + 16 + 4 + 1);
    const struct {
        uint32_t announced;
        size_t size;
        uint32_t levels;
    } cases[] = {
        {9, whole.Count(), 9}, {4'000'000'000, whole.Count(), 9}, {9, fiveLevels, 5}, {3, fiveLevels, 3}};
    for (const auto& [announced, size, levels] : cases) {
        ByteArray file = Patch(whole, 28, announced);
        file.SetCount(size);
        const auto loaded = GrImageLoadFromMemory(file);
        ASSERT_TRUE(loaded) << loaded.Error();
        EXPECT_EQ(loaded->levels, levels);
        ExpectLevels(loaded->image, image, levels);
        EXPECT_EQ(Write("dds", *loaded), Write("dds", image.GetView().Sub(0, levels)));
    }
}

TEST(ImageFile, DdsCubesHaveSixWholeFaces) {
    const CImage face = MakeImage(GR_FORMAT_RGB565, {8, 8}, 2);
    ByteArray file = Write("dds", face);
    EXPECT_FALSE(GrImageLoadCubeFromMemory(file)) << "one face is no cube";
    file = Patch(file, 112, 0xFE00u);
    const size_t faceSize = file.Count() - 128;
    for (uint32_t i = 1; i < 6; ++i) {
        EXPECT_FALSE(GrImageLoadCubeFromMemory(file)) << i << " faces";
        file.SetCount(128 + faceSize * (i + 1));
        file[128 + faceSize * i] = static_cast<std::byte>(i);
    }
    const auto cube = GrImageLoadCubeFromMemory(file);
    ASSERT_TRUE(cube) << cube.Error();
    EXPECT_EQ(cube->levels, 2u);
    ExpectLevels(cube->image, face, 2);
    for (uint32_t i = 1; i < 6; ++i) EXPECT_EQ(cube->image.GetBits(0, i)[0], static_cast<std::byte>(i));
    EXPECT_TRUE(GrImageGetInfo(file)->isCube);
    EXPECT_FALSE(GrImageLoadCubeFromMemory(Patch(file, 112, 0x7E00u))) << "a face bit is missing";
}

TEST(ImageFile, BmpRunsFollowTheirCodes) {
    const CImage flat(GR_FORMAT_P8, {4, 3}, 1);
    const auto withRuns = [&](std::string_view runs) {
        // The smallest file that says RLE8: 1078 bytes of headers.
        CImage image(GR_FORMAT_P8, {16, 3}, 1);
        std::ranges::fill(image.GetBits(), std::byte('a'));
        ByteArray file = Write("rle", image);
        file.SetCount(1078);
        file.Append(ToBytes(runs));
        file = Patch(file, 2, static_cast<uint32_t>(file.Count()));
        return Patch(Patch(file, 18, 4), 34, 0);
    };
    using namespace std::literals;
    const struct {
        std::string_view runs, rows;  // the rows from the top down
    } cases[] = {
        {"\4a\0\0\4b\0\0\4c\0\1"sv, "ccccbbbbaaaa"},
        {"\2a\0\0\0\3xyz\0\0\0\0\0"sv,
         "\xFF\xFF\xFF\xFFxyz\xFF"
         "aa\xFF\xFF"},
        {"\x9z\0\0\4b\0\0\4c"sv, "ccccbbbbzzzz"},
        {"\1a\0\2\1\1\2b\0\1"sv, "\xFF\xFF\xFF\xFF\0\0bba\0\0\0"sv},
        {"\0\2\xFF\xFF\4a"sv, "\0\0\0\0\0\0\0\0\0\0\0\0"sv},
        {"\4a\0\5vwxyz\0\0\0\4b"sv,
         "\xFF\xFF\xFF\xFF"
         "bbbbaaaa"},
    };
    for (const auto& [runs, rows] : cases) EXPECT_EQ(GetIndices(withRuns(runs)), rows);
}

TEST(ImageFile, TgaPacketsRunOnAndRowsGoBothWays) {
    using namespace std::literals;
    // 4 × 3 grey pixels: a repeat of 5, 3 plain ones, a repeat of 4.
    const auto file = [](char descriptor) {
        std::string text = "\0\0\x0B\0\0\0\0\0\0\0\0\0\4\0\3\0\x08"s + descriptor + "\x84z\2abc\x83y"s;
        return ToBytes(text);
    };
    EXPECT_EQ(GetIndices(file(0x20)), "zzzzzabcyyyy");
    EXPECT_EQ(GetIndices(file(0x00)), "yyyyzabczzzz");
    EXPECT_EQ(GetIndices(file(0x30)), "zzzzcbazyyyy");
    ByteArray cut = file(0);
    cut.Pop();
    EXPECT_EQ(GetIndices(cut), "TGA: pixels cut short");
}

TEST(ImageFile, ATgaMapHasAlphaOnlyWhenTheDescriptorSaysSo) {
    using namespace std::literals;
    // One pixel, and a map of one blue entry whose top bit is clear.
    const auto getColor = [](char alphaBits) {
        const auto file = ToBytes("\0\1\1\0\0\1\0\x10\0\0\0\0\1\0\1\0\x08"s + alphaBits + "\x1F\0\0"s);
        return (*GrImageLoadFromMemory(file, GR_IMAGE_KEEP_PALETTE)->image.GetView().palette)[0];
    };
    EXPECT_EQ(getColor(0), 0xFF0000FF);
    EXPECT_EQ(getColor(1), 0x000000FFu);
}

TEST(ImageFile, PsdRowsAreChecked) {
    using namespace std::literals;
    const auto file = [](std::string_view rows) {
        return ToBytes("8BPS\0\1\0\0\0\0\0\0\0\1\0\0\0\2\0\0\0\4\0\x08\0\1\0\0\0\0\0\0\0\0\0\0\0\0\0\1"s +
                       std::string(rows));
    };
    EXPECT_EQ(GetIndices(file("\0\5\0\2\3abcd\xFDz"sv)), "abcdzzzz");
    EXPECT_EQ(GetIndices(file("\0\6\0\3\3abcd\x80\xFDz\x80"sv)), "abcdzzzz") << "some writers end rows so";
    EXPECT_EQ(GetIndices(file("\0\5\0\2\4abcd\xFDz"sv)), "PSD: row 0 doesn't fill its width");
    EXPECT_EQ(GetIndices(file("\0\5\0\2\3abcd\xFCz"sv)), "PSD: row 1 doesn't fill its width");
    EXPECT_EQ(GetIndices(file("\0\5\0\3\3abcd\xFDz"sv)), "PSD: pixels cut short");
}

TEST(ImageFile, DcxPagesAreLevels) {
    const CImage image = MakeImage(GR_FORMAT_L8, {2, 1}, 0);
    const ByteArray file = Write("dcx", image);
    EXPECT_FALSE(GrImageLoadFromMemory(Patch(file, 4, 5u))) << "a page inside the table";

    // A full table has no zero at its end. Its pages go on behind the last level.
    ByteWriter full;
    full.Write(0x3ADE68B1u);
    const ByteArray pages[] = {Write("pcx", image.GetView().Sub(0, 1)),
                               Write("pcx", image.GetView().Sub(1, 1))};
    for (uint32_t i = 0, offset = 4 + 4096; i < 1024; offset += static_cast<uint32_t>(pages[i++ > 0].Count()))
        full.Write(offset);
    for (uint32_t i = 0; i < 1024; ++i) full.WriteBytes(pages[i > 0]);
    const auto loaded = GrImageLoadFromMemory(full.Bytes());
    ASSERT_TRUE(loaded) << loaded.Error();
    EXPECT_EQ(loaded->levels, 2u);
    ExpectLevels(loaded->image, image, 2);
}
