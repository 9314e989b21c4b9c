// The splash's picture comes from a server, so stb_image is limited to the formats and sizes needed.
#pragma GCC diagnostic ignored "-Wunused-function"
#define STB_IMAGE_STATIC
#define STB_IMAGE_IMPLEMENTATION
#define STBI_NO_STDIO
#define STBI_ONLY_PNG
#define STBI_ONLY_JPEG
#define STBI_MAX_DIMENSIONS 2048
#include <stb/stb_image.h>

#include "Engine/Gr/Img/ImgBlt.h"
#include "Vq/Download/Splash.h"

Result<CImage> SplashDecodePicture(std::span<const std::byte> file) {
    constexpr size_t FILE_BYTES_MAX = 16 << 20;
    if (file.size() > FILE_BYTES_MAX) return Fail("its file is too large");
    int width, height, channels;
    const std::unique_ptr<stbi_uc, decltype(&stbi_image_free)> pixels(
        stbi_load_from_memory(reinterpret_cast<const stbi_uc*>(file.data()), static_cast<int>(file.size()),
                              &width, &height, &channels, STBI_rgb_alpha),
        stbi_image_free);
    if (!pixels || width <= 0 || height <= 0)
        return Fail("its file is no PNG or JPEG image of a usable size");
    const Coord2u dims = {static_cast<uint32_t>(width), static_cast<uint32_t>(height)};
    CImage image(GR_FORMAT_ARGB8888, dims, 1);
    ImgBlt(image, ImgConstView(GR_FORMAT_ABGR8888, dims, reinterpret_cast<const std::byte*>(pixels.get())));
    return image;
}
