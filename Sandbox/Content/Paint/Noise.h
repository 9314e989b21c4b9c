// Value noise, fractal noise and Voronoi cells that tile: positions from 0 to 1 cover `cells` columns and
// rows, and then they repeat.
#pragma once

#include <cstdint>

#include "Sandbox/Content/Paint/Color.h"

// From 0 to 1, the same for the same numbers.
float NoiseHash(int32_t x, int32_t y, uint32_t seed);

// Smooth hills, one a cell, from 0 to 1.
float NoiseSmooth(Coord2f at, Coord2i cells, uint32_t seed);
// The same with finer and finer detail added.
float NoiseLayered(Coord2f at, Coord2i cells, uint32_t seed, int layers = 5);

// The same in space, with a hill in each unit, for what is carved from a block. It doesn't tile.
float NoiseSolid(const Coord3f& at, uint32_t seed, int layers = 3);

// Irregular stones, one a cell.
struct NoiseStone {
    float edge;  // how much nearer this stone's middle is than the next one's: 0 on the joint
    float id;    // from 0 to 1
};
NoiseStone NoiseStones(Coord2f at, Coord2i cells, uint32_t seed);
