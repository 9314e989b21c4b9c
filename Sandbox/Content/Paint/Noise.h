// Value noise, fractal noise and Voronoi cells that tile: positions from 0 to 1 cover `cells` columns and
// rows, and then repeat.
#pragma once

#include <cstdint>

#include "Sandbox/Content/Paint/Color.h"

// A pseudo-random number from 0 to 1.
float NoiseHash(int32_t x, int32_t y, uint32_t seed);

// Smooth hills, one per cell, from 0 to 1.
float NoiseSmooth(Coord2f at, Coord2i cells, uint32_t seed);
// Fractal noise: smooth noise with finer and finer layers.
float NoiseLayered(Coord2f at, Coord2i cells, uint32_t seed, int layers = 5);

// Fractal noise in space, with one hill per unit, for solid materials. It doesn't tile.
float NoiseSolid(const Coord3f& at, uint32_t seed, int layers = 3);

// Irregular stones, one per cell.
struct NoiseStone {
    float edge;  // how much closer this stone's centre is than the next one's: 0 at the joint
    float id;    // from 0 to 1
};
NoiseStone NoiseStones(Coord2f at, Coord2i cells, uint32_t seed);
