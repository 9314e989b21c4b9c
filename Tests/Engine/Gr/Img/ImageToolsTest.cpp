// Image files as independent programs write and read them. What is missing here has a reason:
//  - ImageMagick takes 32-bit BMP files with colour masks for transparent, doesn't open indexed PSD files
//    (also not its own) or DDS files of 15 bits, ignores the masks of DDS files, and takes the fourth
//    channel of a flat PSD file for a spare one. Its BMP files of the oldest kind have no size of pixels,
//    and its PCX files with alpha have four planes; we refuse both.
//  - Pillow pads odd lines of PCX files, which we refuse, writes grey DDS files whose masks say colour,
//    and reads no DDS file of 16 bits and no DCX file of 8.
#include <gtest/gtest.h>

#include <cstdlib>
#include <cstring>
#include <filesystem>
#include <fstream>
#include <sstream>

#include "Engine/Gr/Img/ImageFile.h"
#include "Engine/Gr/Img/ImgBlt.h"

namespace {

constexpr Coord2u DIMS = {37, 21};

// Flat above and busy below, so that both kinds of runs occur, with few enough
// colours for a palette.
CImage MakePicture() {
    CImage picture(GR_FORMAT_ARGB8888, DIMS, 1);
    for (uint32_t i = 0; i < DIMS.x * DIMS.y; ++i) {
        const uint32_t kind = i < 300 ? i / 100 : i * i * 7 % 61;
        const uint32_t color = (kind * 4 + 11) << 24 | kind * 0x31F05 % 0x1000000;
        std::memcpy(&picture.GetBits()[i * 4], &color, 4);
    }
    return picture;
}

// What the picture looks like after a way through the format.
CImage ConvertTo(const ImgConstView& picture, EGrFormat format) {
    CImage converted(format, picture.dims, 1);
    ImgBlt(converted, picture.Sub(0, 1));
    return converted;
}

CImage MakePaletted() {
    CImage picture(GR_FORMAT_P8, DIMS, 1);
    for (uint32_t i = 0; i < 256; ++i) picture.GetPalette()[i] = 0xFF000000 | i * 0x31F05 % 0x1000000;
    for (uint32_t i = 0; i < DIMS.x * DIMS.y; ++i)
        picture.GetBits()[i] = static_cast<std::byte>(i < 300 ? i / 100 : i * i * 7);
    return picture;
}

CImage GetRed(const CImage& picture) {
    CImage red(GR_FORMAT_L8, picture.GetDims(), 1);
    for (size_t i = 0; i < red.GetBits().size(); ++i) red.GetBits()[i] = picture.GetBits()[i * 4 + 2];
    return red;
}

std::vector<std::string> Split(const char* names) {
    std::istringstream list(names);
    return {std::istream_iterator<std::string>(list), {}};
}

int GetLargestByteDifference(std::span<const std::byte> a, std::span<const std::byte> b) {
    if (a.size() != b.size()) return 256;
    int largest = 0;
    for (size_t i = 0; i < a.size(); ++i)
        largest = std::max(largest, std::abs(static_cast<int>(a[i]) - static_cast<int>(b[i])));
    return largest;
}

class ImageTools : public testing::Test {
protected:
    ImageTools() { std::filesystem::create_directories(m_folder); }
    ~ImageTools() override { std::filesystem::remove_all(m_folder); }

    void Write(const std::string& name, std::span<const std::byte> bytes) {
        std::ofstream file(m_folder / name, std::ios::binary);
        file.write(reinterpret_cast<const char*>(bytes.data()), static_cast<std::streamsize>(bytes.size()));
    }
    ByteArray Read(const std::string& name) {
        std::ifstream file(m_folder / name, std::ios::binary);
        const std::string text(std::istreambuf_iterator<char>(file), {});
        return ByteArray(std::as_bytes(std::span(text)));
    }
    void Run(const std::string& script) {
        Write("script", std::as_bytes(std::span(script)));
        ASSERT_EQ(std::system(("cd " + m_folder.string() + " && bash -e script").c_str()), 0);
    }

private:
    // Tests may run at the same time.
    std::filesystem::path m_folder =
        std::filesystem::path(testing::TempDir()) /
        (std::string("tessarine-") + testing::UnitTest::GetInstance()->current_test_info()->name());
};

}  // namespace

TEST_F(ImageTools, WriteWhatWeRead) {
    const CImage picture = MakePicture();
    Write("picture", picture.GetBits());
    Run(R"(
        im() { /usr/bin/convert -size 37x21 -depth 8 bgra:picture -orient TopLeft "$@"; }
        im im32.bmp
        im im32.tga
        im -compress RLE im32rle.tga
        im im32.psd
        im -compress RLE im32rle.psd
        im -define dds:compression=none im32.dds
        im -alpha off im24.bmp
        im -alpha off BMP3:im24v3.bmp
        im -alpha off -define bmp:subtype=RGB565 im565.bmp
        im -alpha off -define bmp:subtype=RGB555 im555.bmp
        im -alpha off -type Palette im8.bmp
        im -alpha off -type Palette -compress RLE im8rle.bmp
        im -alpha off im24.tga
        im -alpha off -type Palette im8.tga
        im -alpha off im24.pcx
        im -alpha off -type Palette im8.pcx
        im -alpha off im24.psd
        im -alpha off -define dds:compression=none im24.dds
        im -alpha off \( +clone -resize 18x10! \) im24.dcx
        im -channel R -separate grey.tga
        im -channel R -separate grey.psd
        im -alpha off picture.ppm

        ppmtobmp picture.ppm >net8.bmp
        pamtotga -rgb picture.ppm >net24rle.tga
        pamtotga -cmap picture.ppm >net8rle.tga
        ppmtopcx picture.ppm >net8.pcx

        /usr/bin/python3 -c '
from PIL import Image
picture = Image.frombytes("RGBA", (37, 21), open("picture", "rb").read(), "raw", "BGRA")
picture.save("pil32.tga")
picture.save("pil32rle.tga", compression="tga_rle")
picture.save("pil32.dds")
picture = picture.convert("RGB")
picture.save("pil24.bmp")
picture.save("pil24rle.tga", compression="tga_rle")
picture.save("pil24.dds")
picture.quantize(256).save("pil8.bmp")
picture.quantize(256).save("pil8.tga")'
    )");

    const struct {
        const char* names;
        EGrFormat format;
        int tolerance;
    } cases[] = {
        {"im32.bmp im32.tga im32rle.tga im32.psd im32rle.psd im32.dds pil32.tga "
         "pil32rle.tga pil32.dds",
         GR_FORMAT_ARGB8888, 0},
        {"im24.bmp im24v3.bmp im24.tga im24.pcx im24.psd im24.dds im24.dcx "
         "net24rle.tga pil24.bmp pil24rle.tga "
         "pil24.dds",
         GR_FORMAT_RGB888, 0},
        {"im8.bmp im8rle.bmp im8.tga im8.pcx net8.bmp net8rle.tga net8.pcx "
         "pil8.bmp pil8.tga",
         GR_FORMAT_P8, 0},
        {"grey.tga grey.psd", GR_FORMAT_L8, 0},
        {"im565.bmp", GR_FORMAT_RGB565, 8},
        {"im555.bmp", GR_FORMAT_RGB555, 8},
    };
    const CImage opaque = ConvertTo(ConvertTo(picture, GR_FORMAT_RGB888), GR_FORMAT_ARGB8888);
    const CImage grey = ConvertTo(GetRed(picture), GR_FORMAT_ARGB8888);
    for (const auto& [names, format, tolerance] : cases) {
        const CImage& expected = format == GR_FORMAT_ARGB8888 ? picture
                                 : format == GR_FORMAT_L8     ? grey
                                                              : opaque;
        for (const std::string& name : Split(names)) {
            const ByteArray file = Read(name);
            const auto info = GrImageGetInfo(file, GR_IMAGE_KEEP_PALETTE);
            const auto loaded = GrImageLoadFromMemory(file);
            if (!info || !loaded) {
                ADD_FAILURE() << name << ": " << loaded.Error();
                continue;
            }
            EXPECT_EQ(info->format, format) << name;
            const CImage pixels = ConvertTo(loaded->image, GR_FORMAT_ARGB8888);
            EXPECT_LE(GetLargestByteDifference(pixels.GetBits(), expected.GetBits()), tolerance) << name;
        }
    }
}

TEST_F(ImageTools, ReadWhatWeWrite) {
    const struct {
        const char* imageMagick;
        const char* pillow;
        EGrFormat format;
    } cases[] = {
        // Pillow wants the packets of TGA files to end with their row.
        {"tga dds", "dds psd", GR_FORMAT_ARGB8888},
        {"bmp dcx dds pcx psd tga", "bmp dcx dds pcx psd", GR_FORMAT_RGB888},
        {"", "bmp", GR_FORMAT_XRGB8888},
        {"bmp", "bmp", GR_FORMAT_BGR888},
        {"", "dds", GR_FORMAT_ABGR8888},
        {"bmp dds", "bmp", GR_FORMAT_RGB565},
        {"bmp tga", "bmp", GR_FORMAT_RGB555},
        {"tga dds", "", GR_FORMAT_ARGB1555},
        {"dcx dds pcx psd tga", "dds pcx psd", GR_FORMAT_L8},
        {"bmp rle dcx pcx tga", "bmp rle pcx psd", GR_FORMAT_P8},
    };
    struct Expected {
        std::string name;
        ByteArray pixels;
        int tolerance;
    };
    std::vector<Expected> written;
    const CImage picture = MakePicture();
    for (const auto& [imageMagick, pillow, format] : cases) {
        const CImage image = format == GR_FORMAT_P8 ? MakePaletted() : ConvertTo(picture, format);
        // Nothing converts from BGR 888.
        const CImage pixels = format == GR_FORMAT_BGR888
                                  ? ConvertTo(ConvertTo(picture, GR_FORMAT_RGB888), GR_FORMAT_ARGB8888)
                                  : ConvertTo(image, GR_FORMAT_ARGB8888);
        for (const auto& [tool, extensions] : {std::pair("im", imageMagick), std::pair("pil", pillow)}) {
            for (const std::string& extension : Split(extensions)) {
                const auto file = GrImageWriteMemory(extension, image);
                ASSERT_TRUE(file) << file.Error();
                const std::string name = std::string(tool) + std::to_string(format) + extension + "." +
                                         (extension == "rle" ? "bmp" : extension);
                Write(name, *file);
                // Programs differ in how they widen 5 and 6 bits.
                const int tolerance = ImgFmtGetBits(format) == 16 ? 1 : 0;
                written.push_back({name, ByteArray(pixels.GetBits()), tolerance});
            }
        }
    }
    Run(R"(
        for file in im*.*; do /usr/bin/convert "$file" -auto-orient -depth 8 "bgra:$file.raw"; done
        /usr/bin/python3 -c '
import glob
from PIL import Image
for name in glob.glob("pil*.*"):
    pixels = Image.open(name).convert("RGBA").tobytes("raw", "BGRA")
    open(name + ".raw", "wb").write(pixels)'
    )");
    for (const auto& [name, pixels, tolerance] : written)
        EXPECT_LE(GetLargestByteDifference(Read(name + ".raw"), pixels), tolerance) << name;
}

TEST_F(ImageTools, ReadPhotographs) {
    CImage gradient(GR_FORMAT_XRGB8888, {64, 48}, 1);
    for (uint32_t i = 0; i < 64 * 48; ++i) {
        const uint32_t color = 0xFF000000 | i % 64 * 0x30000 | i / 64 * 0x500 | (200 - i / 48);
        std::memcpy(&gradient.GetBits()[i * 4], &color, 4);
    }
    const auto file = GrImageWriteMemory("jpg", gradient);
    ASSERT_TRUE(file) << file.Error();
    Write("photograph.jpg", *file);
    Run(R"sh(
        /usr/bin/convert photograph.jpg -depth 8 bgra:pixels
        [ "$(/usr/bin/identify -format %Q photograph.jpg)" = 95 ]
    )sh");
    EXPECT_LE(GetLargestByteDifference(Read("pixels"), gradient.GetBits()), 4);
}
