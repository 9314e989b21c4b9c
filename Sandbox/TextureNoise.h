// Random patterns that tile: positions from 0 to 1 cover `cells` columns and rows, and then they repeat.
#pragma once

#include <cstdint>

#include "Base/Rtl/Coord.h"

// From 0 to 1, the same for the same numbers.
float TextureNoiseHash(int32_t x, int32_t y, uint32_t seed);

// Smooth hills, one a cell, from 0 to 1.
float TextureNoiseSmooth(Coord2f at, Coord2i cells, uint32_t seed);
// The same with finer and finer detail added.
float TextureNoiseLayered(Coord2f at, Coord2i cells, uint32_t seed, int layers = 5);

// Irregular stones, one a cell.
struct TextureStone {
    float edge;  // how much nearer this stone's middle is than the next one's: 0 on the joint
    float id;    // from 0 to 1
};
TextureStone TextureNoiseStones(Coord2f at, Coord2i cells, uint32_t seed);

constexpr float TextureMix(float a, float b, float t) { return a + (b - a) * t; }
inline Coord3f TextureMix(const Coord3f& a, const Coord3f& b, float t) { return a + (b - a) * t; }
// 0 up to `from`, 1 beyond `to`, smooth between.
constexpr float TextureStep(float from, float to, float value) {
    const float t = (value - from) / (to - from);
    return t <= 0 ? 0 : t >= 1 ? 1 : t * t * (3 - 2 * t);
}
