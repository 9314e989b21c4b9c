#include "Sandbox/Content/Paint/NoiseField.h"

#include <cmath>

namespace {

// Doubles the frequency, and rotates, so that the layers' grids don't coincide.
Coord2f NextLayer(Coord2f at) {
    return {1.6f * at.x - 1.2f * at.y + 17.3f, 1.2f * at.x + 1.6f * at.y - 5.9f};
}

}  // namespace

float NoiseField(Coord2f at, uint32_t seed) {
    constexpr float LONG = 1.39f, SHORT = 0.57f;
    static constexpr Coord2f GRADIENTS[] = {{LONG, SHORT},   {SHORT, LONG},   {-SHORT, LONG}, {-LONG, SHORT},
                                            {-LONG, -SHORT}, {-SHORT, -LONG}, {SHORT, -LONG}, {LONG, -SHORT}};
    const Coord2f corner = {std::floor(at.x), std::floor(at.y)}, inside = at - corner;
    const auto slope = [&](int32_t x, int32_t y) {
        const float pick =
            NoiseHash(static_cast<int32_t>(corner.x) + x, static_cast<int32_t>(corner.y) + y, seed);
        const Coord2f gradient = GRADIENTS[static_cast<int32_t>(pick * std::size(GRADIENTS))];
        return gradient.x * (inside.x - x) + gradient.y * (inside.y - y);
    };
    const auto ease = [](float t) { return t * t * t * (t * (t * 6 - 15) + 10); };
    const float x = ease(inside.x);
    return PaintMix(PaintMix(slope(0, 0), slope(1, 0), x), PaintMix(slope(0, 1), slope(1, 1), x),
                    ease(inside.y));
}

float NoiseFieldLayered(Coord2f at, uint32_t seed, int layers, float roughness) {
    float sum = 0, weight = 1;
    for (int layer = 0; layer < layers; ++layer, at = NextLayer(at), weight *= roughness)
        sum += NoiseField(at, seed + layer) * weight;
    return sum;
}

float NoiseFieldRidged(Coord2f at, uint32_t seed, int layers) {
    float sum = 0, weight = 0.5f, above = 1;
    for (int layer = 0; layer < layers; ++layer, at = NextLayer(at), weight /= 2) {
        const float crest = 1 - std::min(std::abs(NoiseField(at, seed + layer)), 1.0f);
        above = crest * crest * PaintMix(1, above, 0.7f);
        sum += above * weight;
    }
    return sum;
}
