#include "Engine/Gr/Img/ImgAdjust.h"

#include <cmath>
#include <cstring>
#include <utility>

#include "Engine/Gr/Img/ImgDxt.h"
#include "Engine/Gr/Img/ImgPixel.h"

namespace {

// In 16.16, and small enough that no sum of a pixel's products leaves 32 bits: larger elements would send
// nearly every colour to its end anyway.
struct FixedMatrix {
    static constexpr float FACTOR_LIMIT = 32, OFFSET_LIMIT = 4096;

    int32_t rows[3][4];

    explicit FixedMatrix(const ImgAdjMatrix& matrix) {
        for (uint32_t row = 0; row < 3; ++row) {
            for (uint32_t column = 0; column < 4; ++column) {
                const float limit = column < 3 ? FACTOR_LIMIT : OFFSET_LIMIT;
                const float element = std::fmin(std::fmax(matrix.rows[row][column], -limit), limit);
                rows[row][column] = static_cast<int32_t>(element * 65536);
            }
        }
    }

    // Leaves the alpha.
    SIMD_INLINE uint32_t Apply(uint32_t argb) const {
        uint32_t result = argb & 0xFF000000;
        for (uint32_t c = 0; c < 3; ++c) {
            int32_t sum = rows[c][3];
            for (uint32_t from = 0; from < 3; ++from)
                sum += rows[c][from] * static_cast<int32_t>(argb >> from * 8 & 0xFF);
            sum = sum < 0 ? 0 : sum > 0xFFFFFF ? 0xFFFFFF : sum;
            result |= static_cast<uint32_t>(sum >> 16) << c * 8;
        }
        return result;
    }
};

template <EGrFormat FORMAT>
SIMD_KERNEL void AdjustPixels(std::byte* row, uint32_t width, const FixedMatrix& matrix) {
    const FixedMatrix local = matrix;
    for (size_t x = 0; x < width; ++x) {
        std::byte* pixel = row + x * ImgPixel<FORMAT>::BYTES;
        ImgPixel<FORMAT>::Write(pixel, local.Apply(ImgPixel<FORMAT>::Read(pixel, nullptr)), nullptr);
    }
}

// Only the endpoints change, and the indices follow when these have to trade places.
template <EGrFormat FORMAT>
void AdjustEndpoints(std::byte* row, uint32_t width, const FixedMatrix& matrix) {
    using Pixel = ImgPixel<GR_FORMAT_RGB565>;
    const auto adjust = [&](uint16_t endpoint) {
        std::byte bytes[2];
        std::memcpy(bytes, &endpoint, sizeof bytes);
        Pixel::Write(bytes, matrix.Apply(Pixel::Read(bytes, nullptr)), nullptr);
        std::memcpy(&endpoint, bytes, sizeof bytes);
        return endpoint;
    };
    constexpr uint32_t blockBytes = ImgDxtGetBlockBytes(FORMAT);
    for (uint32_t x = 0; x < width; x += 4, row += blockBytes) {
        ImgDxtColor color;
        std::memcpy(&color, row + blockBytes - 8, sizeof color);
        // Beside an alpha half, blocks always get four colours.
        const bool fourColors = FORMAT != GR_FORMAT_DXT1 || color.HasFourColors();
        uint16_t first = adjust(color.endpoint0), second = adjust(color.endpoint1);
        if (fourColors ? first < second : first > second) {
            std::swap(first, second);
            // 0 and 1 trade places, and of four colours 2 and 3 too.
            color.indices ^= (fourColors ? ~0u : ~(color.indices >> 1)) & 0x55555555;
        }
        if (first == second && fourColors) color.indices = 0;
        color.endpoint0 = first;
        color.endpoint1 = second;
        std::memcpy(row + blockBytes - 8, &color, sizeof color);
    }
}

// Brightness lies apart from the colour, so these blocks have to become pixels.
void AdjustBrightnessBlocks(std::byte* row, uint32_t width, const FixedMatrix& matrix) {
    constexpr uint32_t PART = 64;
    constexpr ptrdiff_t STRIDE = PART * 16;
    uint32_t pixels[4][PART * 4];
    const uint32_t count = (width + 3) / 4;
    for (uint32_t at = 0; at < count; at += PART) {
        const uint32_t part = std::min(count - at, PART);
        std::byte* blocks = row + at * 16;
        ImgDxtDecode(GR_FORMAT_DXTL, pixels[0], STRIDE, blocks, part);
        for (auto& line : pixels)
            AdjustPixels<GR_FORMAT_ARGB8888>(reinterpret_cast<std::byte*>(line), part * 4, matrix);
        ImgDxtEncode(GR_FORMAT_DXTL, blocks, pixels[0], STRIDE, part);
    }
}

struct Adjuster {
    EGrFormat format;
    void (*adjustRow)(std::byte* row, uint32_t width, const FixedMatrix& matrix);
};
constexpr Adjuster s_adjusters[] = {
    {GR_FORMAT_ARGB8888, AdjustPixels<GR_FORMAT_ARGB8888>},
    {GR_FORMAT_XRGB8888, AdjustPixels<GR_FORMAT_ARGB8888>},
    {GR_FORMAT_ARGB4444, AdjustPixels<GR_FORMAT_ARGB4444>},
    {GR_FORMAT_ARGB1555, AdjustPixels<GR_FORMAT_ARGB1555>},
    {GR_FORMAT_RGB888, AdjustPixels<GR_FORMAT_RGB888>},
    {GR_FORMAT_RGB565, AdjustPixels<GR_FORMAT_RGB565>},
    {GR_FORMAT_RGB555, AdjustPixels<GR_FORMAT_RGB555>},
    {GR_FORMAT_AL88, AdjustPixels<GR_FORMAT_AL88>},
    {GR_FORMAT_AL44, AdjustPixels<GR_FORMAT_AL44>},
    {GR_FORMAT_AL8, AdjustPixels<GR_FORMAT_AL8>},
    {GR_FORMAT_L8, AdjustPixels<GR_FORMAT_L8>},
    {GR_FORMAT_DXT1, AdjustEndpoints<GR_FORMAT_DXT1>},
    {GR_FORMAT_DXT2, AdjustEndpoints<GR_FORMAT_DXT2>},
    {GR_FORMAT_DXT3, AdjustEndpoints<GR_FORMAT_DXT3>},
    {GR_FORMAT_DXT4, AdjustEndpoints<GR_FORMAT_DXT4>},
    {GR_FORMAT_DXT5, AdjustEndpoints<GR_FORMAT_DXT5>},
    {GR_FORMAT_DXTL, AdjustBrightnessBlocks},
};

const Adjuster* FindAdjuster(EGrFormat format) {
    for (const Adjuster& adjuster : s_adjusters)
        if (adjuster.format == format) return &adjuster;
    return nullptr;
}

}  // namespace

void ImgAdjMatrix::Add(const ImgAdjMatrix& next) {
    ImgAdjMatrix result;
    for (uint32_t row = 0; row < 3; ++row) {
        for (uint32_t column = 0; column < 4; ++column) {
            float sum = column == 3 ? next.rows[row][3] : 0;
            for (uint32_t k = 0; k < 3; ++k) sum += next.rows[row][k] * rows[k][column];
            result.rows[row][column] = sum;
        }
    }
    *this = result;
}

void ImgAdjMatrix::AddScale(float blue, float green, float red) {
    Add({{{blue, 0, 0, 0}, {0, green, 0, 0}, {0, 0, red, 0}}});
}

void ImgAdjMatrix::AddBrightnessContrast(float blue, float green, float red, float contrast) {
    const auto offset = [&](float brightness) { return (brightness * 2 + 1 - contrast) * 128; };
    Add({{{contrast, 0, 0, offset(blue)}, {0, contrast, 0, offset(green)}, {0, 0, contrast, offset(red)}}});
}

void ImgAdjMatrix::AddHueSaturation(float hueRadians, float saturation, float value) {
    // Into axes of which the last is grey, and back.
    constexpr float half = 0.707107f, sixth = 0.408248f, third = 0.57735f;
    Add({{{half, 0, -half, 0}, {-sixth, 0.816497f, -sixth, 0}, {third, third, third, 0}}});
    const float cosine = saturation * std::cos(hueRadians), sine = saturation * std::sin(hueRadians);
    Add({{{cosine, sine, 0, 0}, {-sine, cosine, 0, 0}, {0, 0, value, 0}}});
    Add({{{half, -sixth, third, 0}, {0, 0.816497f, third, 0}, {-half, -sixth, third, 0}}});
}

bool ImgAdjustIsPossible(EGrFormat format) { return FindAdjuster(format) != nullptr; }

void ImgAdjust(const ImgView& image, const ImgAdjMatrix& matrix) {
    ASSERT(image.levels);
    const Adjuster* adjuster = FindAdjuster(image.format);
    ASSERT(adjuster);
    const FixedMatrix fixed(matrix);
    const uint32_t blockHeight = ImgFmtGetBlockDims(image.format).y;
    for (uint32_t level = 0; level < image.levels; ++level) {
        const Coord2u dims = ImgCalcLevelDims(image.dims, level);
        for (uint32_t y = 0; y < dims.y; y += blockHeight)
            adjuster->adjustRow(
                image.bits[level] + static_cast<ptrdiff_t>(y / blockHeight) * image.strides[level], dims.x,
                fixed);
    }
}
