#include "Sandbox/Content/Paint/Png.h"

// The client compiles stb_image separately, for its splash.
#pragma GCC diagnostic ignored "-Wunused-function"
#define STB_IMAGE_STATIC
#define STB_IMAGE_IMPLEMENTATION
#define STBI_ONLY_PNG
#include <stb/stb_image.h>
#define STB_IMAGE_WRITE_IMPLEMENTATION
#include <stb/stb_image_write.h>

#include <filesystem>

#include "Base/Os/DiskFile.h"
#include "Engine/Gr/Img/ImgBlt.h"
#include "Sandbox/Content/Paint/StbAppend.h"

Result<CImage> PngLoad(const std::string& path) {
    int width, height, channels;
    const std::unique_ptr<stbi_uc, decltype(&stbi_image_free)> pixels(
        stbi_load(path.c_str(), &width, &height, &channels, 4), stbi_image_free);
    if (!pixels) return Fail("%s: %s", path, stbi_failure_reason());
    const Coord2u dims = {static_cast<uint32_t>(width), static_cast<uint32_t>(height)};
    CImage image(GR_FORMAT_ARGB8888, dims, 1);
    ImgBlt(image, ImgConstView(GR_FORMAT_ABGR8888, dims, reinterpret_cast<const std::byte*>(pixels.get())));
    return image;
}

ByteArray PngEncode(const CImage& image, EPngAlpha alpha) {
    const Coord2u dims = image.GetDims();
    const int channels = alpha == PNG_WITH_ALPHA ? 4 : 3;
    CImage bytes(alpha == PNG_WITH_ALPHA ? GR_FORMAT_ABGR8888 : GR_FORMAT_BGR888, dims, 1);
    ImgBlt(bytes, image);
    ByteArray file;
    stbi_write_png_to_func(StbAppend, &file, static_cast<int>(dims.x), static_cast<int>(dims.y), channels,
                           bytes.GetBits().data(), 0);
    return file;
}

Result<void> PngWrite(const std::string& path, const CImage& image, EPngAlpha alpha) {
    std::filesystem::create_directories(std::filesystem::path(path).parent_path());
    return DiskFileReplace(path, PngEncode(image, alpha));
}
