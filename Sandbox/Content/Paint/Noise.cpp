#include "Sandbox/Content/Paint/Noise.h"

#include <cmath>

namespace {

int32_t Wrap(int32_t value, int32_t period) { return (value % period + period) % period; }
Coord2f Scale(Coord2f at, Coord2i cells) {
    return {at.x * static_cast<float>(cells.x), at.y * static_cast<float>(cells.y)};
}

}  // namespace

float NoiseHash(int32_t x, int32_t y, uint32_t seed) {
    uint32_t hash =
        static_cast<uint32_t>(x) * 0x8DA6B343 ^ static_cast<uint32_t>(y) * 0xD8163841 ^ seed * 0xCB1AB31F;
    hash = (hash ^ hash >> 15) * 0x2C1B3C6D;
    hash = (hash ^ hash >> 12) * 0x297A2D39;
    return static_cast<float>((hash ^ hash >> 15) >> 8) / 0x1000000;
}

float NoiseSmooth(Coord2f at, Coord2i cells, uint32_t seed) {
    at = Scale(at, cells);
    const float left = std::floor(at.x);
    const float top = std::floor(at.y);
    const auto hash = [&](int32_t x, int32_t y) {
        return NoiseHash(Wrap(static_cast<int32_t>(left) + x, cells.x),
                         Wrap(static_cast<int32_t>(top) + y, cells.y), seed);
    };
    const float x = PaintStep(0, 1, at.x - left);
    const float y = PaintStep(0, 1, at.y - top);
    return PaintMix(PaintMix(hash(0, 0), hash(1, 0), x), PaintMix(hash(0, 1), hash(1, 1), x), y);
}

float NoiseLayered(Coord2f at, Coord2i cells, uint32_t seed, int layers) {
    float sum = 0;
    float weights = 0;
    float weight = 1;
    for (int layer = 0; layer < layers; ++layer) {
        sum += NoiseSmooth(at, cells, seed + static_cast<uint32_t>(layer)) * weight;
        weights += weight;
        weight /= 2;
        cells = cells * 2;
    }
    return sum / weights;
}

float NoiseSolid(const Coord3f& at, uint32_t seed, int layers) {
    const Coord3f cell = {std::floor(at.x), std::floor(at.y), std::floor(at.z)};
    const Coord3f t = {PaintStep(0, 1, at.x - cell.x), PaintStep(0, 1, at.y - cell.y),
                       PaintStep(0, 1, at.z - cell.z)};
    const auto slice = [&](int32_t z) {
        const uint32_t sliceSeed = seed * 7919 + static_cast<uint32_t>(static_cast<int32_t>(cell.z) + z);
        const auto hash = [&](int32_t x, int32_t y) {
            return NoiseHash(static_cast<int32_t>(cell.x) + x, static_cast<int32_t>(cell.y) + y, sliceSeed);
        };
        return PaintMix(PaintMix(hash(0, 0), hash(1, 0), t.x), PaintMix(hash(0, 1), hash(1, 1), t.x), t.y);
    };
    const float coarse = PaintMix(slice(0), slice(1), t.z);
    return layers > 1 ? PaintMix(coarse, NoiseSolid(at * 2.03f, seed + 1, layers - 1), 0.4f) : coarse;
}

NoiseStone NoiseStones(Coord2f at, Coord2i cells, uint32_t seed) {
    at = Scale(at, cells);
    const auto left = static_cast<int32_t>(std::floor(at.x));
    const auto top = static_cast<int32_t>(std::floor(at.y));
    float nearest = 9;
    float next = 9;
    float id = 0;
    for (int32_t y = top - 1; y <= top + 1; ++y) {
        for (int32_t x = left - 1; x <= left + 1; ++x) {
            const int32_t wrappedX = Wrap(x, cells.x);
            const int32_t wrappedY = Wrap(y, cells.y);
            const Coord2f middle = {
                static_cast<float>(x) + 0.15f + 0.7f * NoiseHash(wrappedX, wrappedY, seed),
                static_cast<float>(y) + 0.15f + 0.7f * NoiseHash(wrappedX, wrappedY, seed + 1)};
            const float distance = std::hypot(middle.x - at.x, middle.y - at.y);
            if (distance < nearest) {
                next = nearest;
                nearest = distance;
                id = NoiseHash(wrappedX, wrappedY, seed + 2);
            } else if (distance < next) {
                next = distance;
            }
        }
    }
    return {next - nearest, id};
}
