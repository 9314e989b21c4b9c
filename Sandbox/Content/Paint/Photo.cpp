#include "Sandbox/Content/Paint/Photo.h"

#pragma GCC diagnostic ignored "-Wunused-function"
#define STB_IMAGE_STATIC
#define STB_IMAGE_IMPLEMENTATION
#define STBI_ONLY_JPEG
#include <stb/stb_image.h>
#include <stb/stb_image_write.h>  // its bodies are in Png.cpp

#include "Engine/Gr/Img/ImgBlt.h"
#include "Engine/Gr/Img/ImgScale.h"

Result<void> PhotoWrite(const std::string& path, const CImage& rendering) {
    constexpr int channels = 3, quality = 80;
    const Coord2u dims = ImgCalcLevelDims(rendering.GetDims(), 1);
    CImage halved(GR_FORMAT_ARGB8888, dims, 1), bytes(GR_FORMAT_BGR888, dims, 1);
    ImgScale(halved, rendering, 0);
    ImgBlt(bytes, halved);
    if (!stbi_write_jpg(path.c_str(), static_cast<int>(dims.x), static_cast<int>(dims.y), channels,
                        bytes.GetBits().data(), quality))
        return Fail("%s can't be written", path);
    return {};
}

Result<CImage> PhotoRead(std::span<const std::byte> file, Coord2u dims) {
    int width, height, channels;
    const std::unique_ptr<stbi_uc, decltype(&stbi_image_free)> pixels(
        stbi_load_from_memory(reinterpret_cast<const stbi_uc*>(file.data()), static_cast<int>(file.size()),
                              &width, &height, &channels, STBI_rgb_alpha),
        stbi_image_free);
    if (!pixels) return Fail("The photo is damaged: %s", stbi_failure_reason());
    const Coord2u ownDims = {static_cast<uint32_t>(width), static_cast<uint32_t>(height)};
    CImage photo(GR_FORMAT_ARGB8888, ownDims, 1);
    ImgBlt(photo,
           ImgConstView(GR_FORMAT_ABGR8888, ownDims, reinterpret_cast<const std::byte*>(pixels.get())));
    if (ownDims == dims) return photo;
    CImage scaled(GR_FORMAT_ARGB8888, dims, 1);
    const Coord2u kept = {std::min(ownDims.x, ownDims.y * dims.x / dims.y),
                          std::min(ownDims.y, ownDims.x * dims.y / dims.x)};
    const Coord2u corner = {(ownDims.x - kept.x) / 2, (ownDims.y - kept.y) / 2};
    ImgScale(scaled, photo.GetView().Crop({corner.x, corner.y, corner.x + kept.x, corner.y + kept.y}), 0.5f);
    return scaled;
}
