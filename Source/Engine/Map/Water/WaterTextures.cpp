#include "Engine/Map/Water/WaterTextures.h"

#include "Base/Rtl/Angle.h"
#include "Base/Rtl/Math.h"

namespace {

constexpr uint32_t SIDE = 256;

// Each level is worked out by itself: getTexel(place from 0 to below 1, level).
template <class GetTexel>
HGrTexture MakeTexture(EGrFormat format, Coord2u dims, GetTexel&& getTexel) {
    CImage image(format, dims);
    for (uint32_t level = 0; level < image.GetLevels(); ++level) {
        const Coord2u size = image.GetDims(level);
        std::byte* next = image.GetBits(level).data();
        for (uint32_t y = 0; y < size.y; ++y) {
            for (uint32_t x = 0; x < size.x; ++x) {
                const auto texel = getTexel(Coord2f{float(x) / size.x, float(y) / size.y}, level);
                std::memcpy(next, &texel, sizeof(texel));
                next += sizeof(texel);
            }
        }
    }
    return GrTextureCreate(std::move(image));
}

float ToTheEighth(float value) {
    for (int i = 0; i < 3; ++i) value *= value;
    return value;
}

}  // namespace

HGrTexture WaterMakeFresnel() {
    return MakeTexture(GR_FORMAT_A8, {SIDE, 4},
                       [](Coord2f at, uint32_t) { return uint8_t(255 / ToTheEighth(1 + at.x)); });
}

HGrTexture WaterMakePerturbation() {
    return MakeTexture(GR_FORMAT_VU88, {SIDE, SIDE}, [](Coord2f at, uint32_t level) {
        const float u = at.y - 0.5f, v = at.x - 0.5f;
        const struct {
            float radians, height;
        } waves[] = {
            {(u + v) * 55, 32}, {(0.85f * u - v) * 80, 32}, {(u + v) * 140, 24}, {(0.85f * v - u) * 150, 24}};
        Coord2f sum = {};
        for (const auto& [radians, height] : waves) sum += MathFromHeading(radians) * height;
        // Far ripples are too small to be seen.
        sum *= std::pow(0.75f, float(level));
        return std::array{int8_t(MathRoundToInt(sum.x)), int8_t(MathRoundToInt(sum.y))};
    });
}

HGrTexture WaterMakeSpecular() {
    return MakeTexture(GR_FORMAT_L8, {SIDE, SIDE}, [](Coord2f at, uint32_t) {
        return uint8_t(255 * ToTheEighth(1 - MathLength(at - Coord2f{0.5f, 0.5f}) / 0.6f));
    });
}

Coord2u WaterGetReflectionDims(Coord2u screen, EWaterQuality quality) {
    constexpr Coord2u largest = {1024, 512};
    constexpr uint32_t aspectMax = 8;
    if (screen.x < 2 || screen.y < 2) return {};
    const uint32_t divisor = quality == WATER_QUALITY_HIGH ? 1 : 2;
    const uint32_t width = std::min(std::bit_floor(screen.x), largest.x) / divisor;
    const uint32_t height = std::min(std::min(std::bit_floor(screen.y), largest.y) / divisor, width);
    return {std::min(width, aspectMax * height), height};
}
