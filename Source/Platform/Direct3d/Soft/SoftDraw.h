// A draw as the renderer stores it until it is carried out, and its triangles.
#pragma once

#include "Platform/Direct3d/D3dResources.h"
#include "Platform/Direct3d/Soft/SoftShaders.h"

// Comparisons are sets of ESoftOutcome.
struct SoftStates {
    RectI viewport;
    ED3dCull cull;
    bool isWireframe;
    uint32_t depthOutcomes;
    bool writesDepth;
    float depthBias;
    uint32_t stencilOutcomes;
    ED3dStencil stencilPass;
    uint8_t stencilReference;
    ED3dBlend sourceBlend, destBlend;
    uint32_t colorMask;  // the bits of ARGB that are written
};

struct SoftDraw {
    std::shared_ptr<const SoftProgram> vertexProgram;
    std::shared_ptr<const SoftPixelProgram> pixelProgram;
    SoftStates states;
    std::array<SoftSampler, D3D_STAGES> samplers;

    std::shared_ptr<const TArray<D3dVertexElement>> elements;
    std::shared_ptr<const std::byte> vertices;  // begins with the vertex for index 0
    uint32_t stride, vertexCount;
    std::shared_ptr<const uint16_t> indices;  // without indices, vertices are used in order
    uint32_t corners;                         // per primitive: 2 or 3
    uint32_t primitives;

    // The positions of the constants in SoftPass.
    uint32_t vertexUniforms, pixelUniforms, keepUniforms, table;
};

constexpr int32_t SOFT_SUBPIXEL_BITS = 8, SOFT_SUBPIXELS = 1 << SOFT_SUBPIXEL_BITS;
constexpr int32_t SOFT_TILE_SIZE = 64;

struct SoftVertex {
    Coord2i place;  // in subpixels
    float depth, inverseW;
    uint32_t values;  // position of the program's varyings in SoftParcel::values
};

struct SoftTriangle {
    uint32_t vertices[3];  // clockwise
    uint32_t draw : 31;
    uint32_t isFront : 1;
};

struct SoftSlice {
    uint32_t draw, firstPrimitive, primitives;
};

// The visible triangles of some thousand consecutive primitives. One thread prepares a parcel, and sorts the
// triangles by tile.
struct SoftParcel {
    TArray<float> values;
    TArray<SoftVertex> vertices;
    TArray<SoftTriangle> triangles;
    TArray<uint32_t> binned;  // the triangles that touch the first tile, then those of the second, and so on
    TArray<uint32_t> binStarts;  // one more entry than there are tiles
};

struct SoftClear {
    RectI rect;
    std::optional<uint32_t> color;  // in the target's format
    std::optional<float> depth;
    std::optional<uint8_t> stencil;
};

// Clears and draws for the same target, with their data.
struct SoftPass {
    SoftTarget color, depth;
    Coord2u tiles = {};
    TArray<SoftClear> clears;  // come before all draws
    TArray<SoftDraw> draws;
    TArray<float> uniforms;
    TArray<Coord4f> tables;                       // D3D_VERTEX_CONSTANTS each
    TArray<SoftSlice> slices;                     // sorted by parcel
    TArray<uint32_t> parcelStarts;                // indices into `slices`
    TArray<std::unique_ptr<SoftParcel>> parcels;  // exist from the preparation until everything is drawn

    std::span<const SoftSlice> GetSlices(uint32_t parcel) const {
        const std::span<const SoftSlice> rest = std::span(slices).subspan(parcelStarts[parcel]);
        return parcel + 1 < parcelStarts.Count() ? rest.first(parcelStarts[parcel + 1] - parcelStarts[parcel])
                                                 : rest;
    }
};

// The pixels whose centres may be inside the triangle.
inline RectI SoftGetBounds(Coord2i a, Coord2i b, Coord2i c, const RectI& within) {
    const auto first = [](int32_t place) { return (place + SOFT_SUBPIXELS - 1) >> SOFT_SUBPIXEL_BITS; };
    return {std::max(first(std::min(a.x, std::min(b.x, c.x))), within.x0),
            std::max(first(std::min(a.y, std::min(b.y, c.y))), within.y0),
            std::min(first(std::max(a.x, std::max(b.x, c.x))), within.x1),
            std::min(first(std::max(a.y, std::max(b.y, c.y))), within.y1)};
}

// Twice the triangle's area; positive if the corners are clockwise.
inline int64_t SoftGetArea(Coord2i a, Coord2i b, Coord2i c) {
    return int64_t{b.x - a.x} * (c.y - a.y) - int64_t{c.x - a.x} * (b.y - a.y);
}

// An edge of a clockwise triangle. Pixel centres exactly on an edge belong to the triangle if it is a top or
// left edge. So triangles with a common edge neither overlap nor leave a gap.
struct SoftEdge {
    int32_t perX, perY;
    int64_t atOrigin;

    SoftEdge(Coord2i from, Coord2i to) : perX(from.y - to.y), perY(to.x - from.x) {
        const bool isTopOrLeft = perX > 0 || (perX == 0 && perY > 0);
        atOrigin = (-int64_t{perX} * from.x - int64_t{perY} * from.y - !isTopOrLeft) >> SOFT_SUBPIXEL_BITS;
    }
    // Negative outside the triangle.
    int64_t At(int32_t x, int32_t y) const { return atOrigin + int64_t{perX} * x + int64_t{perY} * y; }
};
