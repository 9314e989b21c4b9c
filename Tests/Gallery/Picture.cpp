#include "Tests/Gallery/Picture.h"

#include "Sandbox/Content/Paint/Photo.h"

namespace {

constexpr uint32_t PIXEL_BYTES = 4, CHANNELS = 3;

// Whether a pixel of `a` lies among the colours that `b` has so near to it.
bool IsAmong(const CImage& a, const CImage& b, Coord2u at, uint32_t reach) {
    const auto [width, height] = a.GetDims();
    const auto read = [width](const CImage& image, uint32_t x, uint32_t y, uint32_t channel) {
        return static_cast<uint32_t>(image.GetBits()[(size_t{y} * width + x) * PIXEL_BYTES + channel]);
    };
    for (uint32_t channel = 0; channel < CHANNELS; ++channel) {
        uint32_t low = UINT8_MAX, high = 0;
        for (uint32_t y = at.y - std::min(at.y, reach); y <= std::min(at.y + reach, height - 1); ++y) {
            for (uint32_t x = at.x - std::min(at.x, reach); x <= std::min(at.x + reach, width - 1); ++x) {
                low = std::min(low, read(b, x, y, channel));
                high = std::max(high, read(b, x, y, channel));
            }
        }
        const uint32_t value = read(a, at.x, at.y, channel);
        if (value + PICTURE_CHANNEL_TOLERANCE < low || value > high + PICTURE_CHANNEL_TOLERANCE) return false;
    }
    return true;
}

}  // namespace

ByteArray PictureEncode(const CImage& rendering) {
    constexpr int quality = 90;
    return PhotoEncode(rendering, quality);
}

Result<double> PictureCompare(const CImage& rendering, std::span<const std::byte> file) {
    const CImage stored = TRY(PhotoRead(file)), lossy = TRY(PhotoRead(PictureEncode(rendering)));
    const auto [width, height] = rendering.GetDims();
    if (stored.GetDims() != rendering.GetDims()) return 1.0;
    double different = 0;
    for (uint32_t y = 0; y < height; ++y)
        for (uint32_t x = 0; x < width; ++x)
            different += !IsAmong(rendering, stored, {x, y}, 0) && !IsAmong(lossy, stored, {x, y}, 0);
    return different / (width * height);
}

PictureDifference PictureSubtract(const CImage& a, const CImage& b) {
    constexpr uint32_t BLACK = 0xFF000000, YELLOW = 0xFF908020, RED = 0xFFFF2020;
    const auto [width, height] = a.GetDims();
    PictureDifference difference = {0, 0, CImage(GR_FORMAT_ARGB8888, a.GetDims(), 1)};
    std::ranges::copy(a.GetBits(), difference.picture.GetBits().begin());
    auto* pixel = reinterpret_cast<uint32_t*>(difference.picture.GetBits().data());
    for (uint32_t y = 0; y < height; ++y) {
        for (uint32_t x = 0; x < width; ++x, ++pixel) {
            *pixel = BLACK | (*pixel >> 2 & 0x3F3F3F);
            if (IsAmong(a, b, {x, y}, 0)) continue;
            const bool isExplained = IsAmong(a, b, {x, y}, 1) && IsAmong(b, a, {x, y}, 1);
            *pixel = isExplained ? YELLOW : RED;
            ++difference.different;
            difference.unexplained += !isExplained;
        }
    }
    difference.different /= width * height;
    difference.unexplained /= width * height;
    return difference;
}
