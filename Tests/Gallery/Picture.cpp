#include "Tests/Gallery/Picture.h"

#define STB_IMAGE_IMPLEMENTATION
#define STBI_ONLY_PNG
#include <stb/stb_image.h>
#define STB_IMAGE_WRITE_IMPLEMENTATION
#include <stb/stb_image_write.h>

#include <filesystem>

#include "Engine/Gr/Img/ImgBlt.h"

Result<CImage> PictureLoad(const std::string& path) {
    int width, height, channels;
    const std::unique_ptr<stbi_uc, decltype(&stbi_image_free)> pixels(
        stbi_load(path.c_str(), &width, &height, &channels, 4), stbi_image_free);
    if (!pixels) return Fail("%s: %s", path, stbi_failure_reason());
    const Coord2u dims = {static_cast<uint32_t>(width), static_cast<uint32_t>(height)};
    CImage image(GR_FORMAT_ARGB8888, dims, 1);
    ImgBlt(image, ImgConstView(GR_FORMAT_ABGR8888, dims, reinterpret_cast<const std::byte*>(pixels.get())));
    return image;
}

Result<void> PictureWrite(const std::string& path, const CImage& image) {
    const Coord2u dims = image.GetDims();
    // Without alpha: a picture shows what the player sees.
    CImage bytes(GR_FORMAT_BGR888, dims, 1);
    ImgBlt(bytes, image);
    std::filesystem::create_directories(std::filesystem::path(path).parent_path());
    const int written = stbi_write_png(path.c_str(), static_cast<int>(dims.x), static_cast<int>(dims.y), 3,
                                       bytes.GetBits().data(), 0);
    if (!written) return Fail("%s can't be written", path);
    return {};
}

double PictureCompare(const CImage& a, const CImage& b) {
    if (a.GetDims() != b.GetDims()) return 1;
    const std::span<const std::byte> bytesA = a.GetBits(), bytesB = b.GetBits();
    size_t different = 0;
    for (size_t pixel = 0; pixel < bytesA.size(); pixel += 4) {
        const auto differs = [&](size_t channel) {
            const int one = static_cast<int>(bytesA[pixel + channel]);
            const int other = static_cast<int>(bytesB[pixel + channel]);
            return std::abs(one - other) > static_cast<int>(PICTURE_CHANNEL_TOLERANCE);
        };
        if (differs(0) || differs(1) || differs(2)) ++different;
    }
    return static_cast<double>(different) / static_cast<double>(bytesA.size() / 4);
}
