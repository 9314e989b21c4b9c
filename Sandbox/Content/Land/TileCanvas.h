// Paints the four quadrants of a terrain tile, so that any two of them join, even if one is rotated by 180
// degrees. Each is a square that wraps around. Everything that touches its edge is identical in all four, and
// point-symmetric; the insides differ.
//
//     CTileCanvas canvas(seed);
//     canvas.Fill([](const CTileCanvas::Spot& spot) { return PaintTexel{SOIL * spot.Noise(6, 1)}; });
//     canvas.Scatter({.shape = TILE_DAB_STONE, .count = 20, .length = {2, 4}, .colors = {GREY, BROWN}});
//     return canvas.Finish({});
#pragma once

#include "Sandbox/Content/Paint/Canvas.h"

enum ETileDab { TILE_DAB_BLADE, TILE_DAB_STONE, TILE_DAB_LEAF, TILE_DAB_FLOWER };

// Small objects that are scattered on the ground. Sizes are in texels, of which about 40 make a metre.
struct TileDabs {
    ETileDab shape;
    int32_t count;       // per square
    Coord2f length;      // from, to
    float width = 0.8f;  // relative to the length; for blades, in texels
    std::array<PaintColor, 2> colors;
    int32_t bunch = 1;       // number of objects that grow from one spot
    bool avoidsRim = false;  // for striking objects, which shouldn't repeat
};

struct TileFinish {
    float relief = 0.1f;       // strength of the sunlight on the heights
    float occlusion = 0.1f;    // darkness of hollows
    float raggedness = 0.12f;  // how much heights shift the transition to other tiles, in squares
    float softness = 0.1f;     // width of the transition
    int32_t grain = 2;         // in texels: coarser structures that all quadrants share are evened out
};

class CTileCanvas {
public:
    // The side of a square. Near terrain shows this part of a quadrant, between the centres of the outermost
    // texels.
    static constexpr int32_t SIDE = 111;

    struct Spot {
        Coord2f at;  // from 0 to 1
        uint32_t seed, quadrant;

        // Noise around 0.5, with `cells` features per side.
        float Noise(int32_t cells, uint32_t which, int layers = 3) const;
    };

    // Stones that fill the square, with `cells` per side.
    struct Slab {
        float edge;          // distance to the nearest joint, in texels
        Coord2f fromMiddle;  // in texels
        float id;            // from 0 to 1; near 0.5 at the edge
    };
    static Slab GetSlab(const Spot& spot, int32_t cells, float wobble);

    explicit CTileCanvas(uint32_t seed) : m_seed(seed) {}

    // Heights are in texels.
    void Fill(const std::function<PaintTexel(const Spot&)>& paint);
    void Scatter(const TileDabs& dabs);
    // Adds soft light and dark patches, which prevent a uniform look at a distance.
    void Mottle(int32_t cells, float strength);
    // Returns the lit picture, with the transition as its alpha.
    CImage Finish(const TileFinish& finish) const;

private:
    std::array<CCanvas, 4> m_squares = {CreateSquare(), CreateSquare(), CreateSquare(), CreateSquare()};
    uint32_t m_seed;

    static CCanvas CreateSquare() { return CCanvas({SIDE, SIDE}); }
};
