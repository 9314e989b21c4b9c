#include "Tests/Gallery/Picture.h"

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
