#include "Sandbox/Content/Paint/Photo.h"

#pragma GCC diagnostic ignored "-Wunused-function"
#define STB_IMAGE_STATIC
#define STB_IMAGE_IMPLEMENTATION
#define STBI_ONLY_JPEG
#include <stb/stb_image.h>
#include <stb/stb_image_write.h>  // its bodies are in Png.cpp

#include "Base/Os/DiskFile.h"
#include "Engine/Gr/Img/ImgBlt.h"
#include "Engine/Gr/Img/ImgScale.h"
#include "Sandbox/Content/Paint/StbAppend.h"

Result<void> PhotoWrite(const std::string& path, const CImage& rendering) {
    constexpr int quality = 80;
    CImage halved(GR_FORMAT_ARGB8888, ImgCalcLevelDims(rendering.GetDims(), 1), 1);
    ImgScale(halved, rendering, 0);
    return DiskFileReplace(path, PhotoEncode(halved, quality));
}

Result<void> PhotoWriteCutOut(const std::string& path, const CImage& rendering) {
    const Coord2u dims = rendering.GetDims();
    CImage matted(GR_FORMAT_ARGB8888, dims, 1);
    ImgBlt(matted, rendering);
    constexpr size_t texel = 4, red = 2;
    for (uint32_t y = 0; y < dims.y; ++y) {
        std::byte* const row = &matted.GetBits()[y * dims.x * texel];
        for (uint32_t x = 0; x < dims.x / 2; ++x) {
            std::byte *const onBlack = row + x * texel, *const onWhite = onBlack + dims.x / 2 * texel;
            int showsThrough = 0;
            for (size_t channel = 0; channel <= red; ++channel)
                showsThrough = std::max(showsThrough, int(onWhite[channel]) - int(onBlack[channel]));
            std::fill_n(onWhite, red + 1, std::byte(255 - showsThrough));
        }
    }
    return PhotoWrite(path, matted);
}

ByteArray PhotoEncode(const CImage& image, int quality) {
    constexpr int channels = 3;
    const Coord2u dims = image.GetDims();
    CImage bytes(GR_FORMAT_BGR888, dims, 1);
    ImgBlt(bytes, image);
    ByteArray file;
    stbi_write_jpg_to_func(StbAppend, &file, static_cast<int>(dims.x), static_cast<int>(dims.y), channels,
                           bytes.GetBits().data(), quality);
    return file;
}

Result<CImage> PhotoRead(std::span<const std::byte> file) {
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
    return photo;
}

Result<CImage> PhotoRead(std::span<const std::byte> file, Coord2u dims) {
    CImage photo = TRY(PhotoRead(file));
    const Coord2u ownDims = photo.GetDims();
    if (ownDims == dims) return photo;
    CImage scaled(GR_FORMAT_ARGB8888, dims, 1);
    const Coord2u kept = {std::min(ownDims.x, ownDims.y * dims.x / dims.y),
                          std::min(ownDims.y, ownDims.x * dims.y / dims.x)};
    const Coord2u corner = {(ownDims.x - kept.x) / 2, (ownDims.y - kept.y) / 2};
    ImgScale(scaled, photo.GetView().Crop(TRect<uint32_t>::At(corner, kept)), 0.5f);
    return scaled;
}
