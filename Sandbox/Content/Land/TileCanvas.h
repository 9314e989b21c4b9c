// Paints the four quadrants of a terrain's tile so that any two join, also when one is turned half round.
// Each is a square that wraps around. Whatever touches its rim is the same in all four, and the same when
// turned; inside they differ.
//
//     CTileCanvas canvas(seed);
//     canvas.Fill([](const CTileCanvas::Spot& spot) { return PaintTexel{SOIL * spot.Noise(6, 1)}; });
//     canvas.Scatter({.shape = TILE_DAB_STONE, .count = 20, .length = {2, 4}, .colors = {GREY, BROWN}});
//     return canvas.Finish({});
#pragma once

#include "Sandbox/Content/Paint/Canvas.h"

enum ETileDab { TILE_DAB_BLADE, TILE_DAB_STONE, TILE_DAB_LEAF, TILE_DAB_FLOWER };

// Small things that lie about. Sizes are in texels, of which some 40 make a metre.
struct TileDabs {
    ETileDab shape;
    int32_t count;       // on a square
    Coord2f length;      // from, to
    float width = 0.8f;  // as a share of the length; of blades, in texels
    std::array<PaintColor, 2> colors;
    int32_t bunch = 1;       // so many grow from one spot
    bool avoidsRim = false;  // for what would strike the eye when it repeats
};

struct TileFinish {
    float relief = 0.1f;       // how strongly the sun shows the heights
    float occlusion = 0.1f;    // and how dark hollows are
    float raggedness = 0.12f;  // how far the heights push a transition, in squares
    float softness = 0.1f;     // and how wide it is
    int32_t grain = 2;         // texels: what is coarser and the same in all quadrants is evened out
};

class CTileCanvas {
public:
    // A square's side. The near form of the terrain shows this much of a quadrant, from the middle of one
    // texel to the middle of another.
    static constexpr int32_t SIDE = 111;

    struct Spot {
        Coord2f at;  // from 0 to 1
        uint32_t seed, quadrant;

        // Around 0.5, with so many features to a side.
        float Noise(int32_t cells, uint32_t which, int layers = 3) const;
    };

    // Stones that fill the square, so many to a side.
    struct Slab {
        float edge;          // texels to the nearest joint
        Coord2f fromMiddle;  // in texels
        float id;            // from 0 to 1; near 0.5 on the rim
    };
    static Slab GetSlab(const Spot& spot, int32_t cells, float wobble);

    explicit CTileCanvas(uint32_t seed) : m_seed(seed) {}

    // Heights are in texels.
    void Fill(const std::function<PaintTexel(const Spot&)>& paint);
    void Scatter(const TileDabs& dabs);
    // Soft patches of light and shade over all that is there, which keep it alive at a distance.
    void Mottle(int32_t cells, float strength);
    // Lit, with the transitions as its alpha.
    CImage Finish(const TileFinish& finish) const;

private:
    std::array<CCanvas, 4> m_squares = {CreateSquare(), CreateSquare(), CreateSquare(), CreateSquare()};
    uint32_t m_seed;

    static CCanvas CreateSquare() { return CCanvas({SIDE, SIDE}); }
};
