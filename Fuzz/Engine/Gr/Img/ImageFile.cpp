// Every reader of image files, behind their common door.
#include "Engine/Gr/Img/ImageFile.h"

#include "Fuzz/Fuzz.h"

namespace {

// Larger images take the same ways, only longer.
constexpr uint64_t PIXELS_MAX = 1 << 16;

}  // namespace

void FuzzInput(std::span<const std::byte> input) {
    const auto info = GrImageGetInfo(input);
    if (!info || uint64_t(info->dims.x) * info->dims.y > PIXELS_MAX) return;
    for (const EGrImagePalette palette : {GR_IMAGE_EXPAND_PALETTE, GR_IMAGE_KEEP_PALETTE}) {
        const auto loaded = GrImageLoadFromMemory(input, palette);
        ASSERT(!loaded ||
               (loaded->image.GetDims() == info->dims && loaded->levels <= loaded->image.GetLevels()));
    }
    if (info->isCube) (void)GrImageLoadCubeFromMemory(input);
}

std::vector<ByteArray> FuzzSeeds() {
    std::vector<ByteArray> seeds;
    for (uint8_t format = 0; format < GR_FORMATS; ++format) {
        CImage image(static_cast<EGrFormat>(format), {12, 8}, 2);
        for (uint32_t level = 0; level < 2; ++level) {
            const auto bits = image.GetBits(level);
            for (size_t i = 0; i < bits.size(); ++i)
                bits[i] = static_cast<std::byte>(i % 32 < 20 ? 7 : i * 37);
        }
        if (format == GR_FORMAT_P8) image.GetPalette().fill(0xFF123456);
        for (const char* extension : {"htex", "httx", "dds", "bmp", "rle", "dcx", "pcx", "psd", "tga"})
            for (const uint32_t levels : {1, 2})
                if (auto file = GrImageWriteMemory(extension, image.GetView().Sub(0, levels)))
                    seeds.push_back(*std::move(file));
    }
    return seeds;
}
