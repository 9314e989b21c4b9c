// Reading image files beside stb_image, on a picture with the detail of a photograph and one with the flat
// areas of a drawing.
#include <cmath>
#include <cstring>

#define STB_IMAGE_IMPLEMENTATION
#define STB_IMAGE_STATIC
#define STBI_NO_STDIO
#define STBI_ONLY_BMP
#define STBI_ONLY_TGA
#pragma GCC diagnostic push
#pragma GCC diagnostic ignored "-Wunused-function"
#pragma GCC diagnostic ignored "-Wsign-compare"
#pragma GCC diagnostic ignored "-Wmissing-field-initializers"
#include <stb/stb_image.h>
#pragma GCC diagnostic pop

#include "Base/Rtl/Random.h"
#include "Benchmarks/Bench.h"
#include "Engine/Gr/Img/ImageFile.h"
#include "Engine/Gr/Img/ImgBlt.h"
#include "Engine/Gr/Img/ImgMip.h"

namespace {

constexpr Coord2u DIMS = {2048, 2048};
constexpr double MEGAPIXELS = DIMS.x * DIMS.y / 1e6;

// Waves with a little noise. `steps` shades a channel leave flat areas, as drawings have them.
CImage MakePicture(EGrFormat format, uint32_t steps) {
    CImage picture(format, DIMS, 1);
    CRandom random(1);
    const size_t pixelBytes = ImgFmtGetBits(format) / 8;
    for (uint32_t y = 0; y < DIMS.y; ++y) {
        for (uint32_t x = 0; x < DIMS.x; ++x) {
            for (size_t channel = 0; channel < pixelBytes; ++channel) {
                const double wave =
                    std::sin(x * 0.004 * static_cast<double>(channel + 1)) * std::cos(y * 0.006);
                const double noise = steps > 100 ? random.GetRange(-6, 6) : 0;
                const double shade = std::clamp(128 + 120 * wave + noise, 0.0, 255.0);
                picture.GetBits()[(size_t(y) * DIMS.x + x) * pixelBytes + channel] =
                    static_cast<std::byte>(std::floor(shade * steps / 256) * 255 / (steps - 1));
            }
        }
    }
    return picture;
}

// stb_image refuses bitmaps with a gap before the pixels.
ByteArray CloseGap(ByteArray bitmap) {
    const auto size = static_cast<uint32_t>(bitmap.Count() - 2);
    std::memcpy(&bitmap[2], &size, 4);
    bitmap[10] = std::byte(54);
    bitmap.RemoveAt(54, 2);
    return bitmap;
}

void Compare(const char* name, const ByteArray& file) {
    const double ours = BenchSeconds([&] { BenchKeep(GrImageLoadFromMemory(file)->image.GetBits().data()); });
    const double other = BenchSeconds([&] {
        int width, height, channels;
        stbi_uc* pixels =
            stbi_load_from_memory(reinterpret_cast<const stbi_uc*>(file.data()),
                                  static_cast<int>(file.Count()), &width, &height, &channels, 0);
        BenchKeep(pixels[0]);
        stbi_image_free(pixels);
    });
    BenchReport(name, MEGAPIXELS / ours, "Mpixel/s", other / ours, "times stb_image");
}

// The picture as a texture with its whole chain, beside the same blocks as plain data.
void CompareContainer(const char* name, EGrFormat format, const CImage& picture) {
    CImage pixels(GR_FORMAT_ARGB8888, {1024, 1024});
    ImgBltRect(pixels.GetView().Sub(0, 1), {0, 0}, picture, {0, 0, 1024, 1024});
    ImgMipGenerate(pixels, 1);
    CImage texture(format, pixels.GetDims());
    ImgBlt(texture, pixels);
    const auto load = [](const ByteArray& file) {
        return BenchSeconds([&] { BenchKeep(GrImageLoadFromMemory(file)->image.GetBits().data()); });
    };
    const ByteArray file = *GrImageWriteMemory("htex", texture);
    const ByteArray plain = *GrImageWriteMemory("dds", texture);
    const double ours = load(file);
    BenchReport(name, 1.048576 / ours, "Mpixel/s", load(plain) / ours, "times a plain DDS file");
    BenchReport("  its size", static_cast<double>(file.Count()) / 1024, "KiB",
                static_cast<double>(file.Count()) / static_cast<double>(plain.Count()), "of the DDS file's");
}

}  // namespace

int main() {
    const CImage photograph = MakePicture(GR_FORMAT_RGB888, 256);
    const CImage drawing = MakePicture(GR_FORMAT_RGB888, 16);
    const CImage icons = MakePicture(GR_FORMAT_ARGB8888, 16);
    Compare("Read a BMP file, 24 bits", CloseGap(*GrImageWriteMemory("bmp", photograph)));
    Compare("Read a TGA file, 24 bits, plain", *GrImageWriteMemory("tga", photograph));
    Compare("Read a TGA file, 24 bits, run-length", *GrImageWriteMemory("tga", drawing));
    Compare("Read a TGA file, 32 bits, run-length", *GrImageWriteMemory("tga", icons));
    CompareContainer("Read a texture container, DXT1", GR_FORMAT_DXT1, photograph);
    CompareContainer("Read a texture container, DXT5, opaque", GR_FORMAT_DXT5, photograph);
}
