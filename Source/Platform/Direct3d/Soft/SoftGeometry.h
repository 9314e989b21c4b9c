// The first stage of drawing: shades a parcel's vertices, clips and culls its primitives, and sorts the
// remaining triangles by the tiles that they touch. Each thread has its own object.
#pragma once

#include "Platform/Direct3d/Soft/SoftDraw.h"

class CSoftGeometry {
public:
    void Prepare(const SoftPass& pass, std::span<const SoftSlice> slices, SoftParcel& parcel);

private:
    // A shaded vertex of the slice. Only those that triangles need are copied to the parcel.
    struct Shaded {
        SoftVertex vertex;  // its values in m_values begin with the position
        uint32_t outside;   // a bit for each plane whose outer side contains it
        uint32_t kept;      // its index in the parcel, or NOT_KEPT
    };
    struct Touch {
        uint32_t tile, triangle;
    };
    struct Distance {
        float nearest;
        Touch touch;
    };

    void PrepareSlice(const SoftPass& pass, const SoftSlice& slice);
    void SortByDepth(std::span<Touch> touches);
    void FindVertices(const SoftSlice& slice);
    void ShadeVertices(const SoftPass& pass);
    Shaded Project(uint32_t values) const;
    float GetDistance(uint32_t vertex, uint32_t plane) const;
    uint32_t Cut(uint32_t inside, uint32_t outside, uint32_t plane);
    void ClipLine(uint32_t from, uint32_t to);
    void ClipTriangle(uint32_t a, uint32_t b, uint32_t c);
    void AddLine(uint32_t from, uint32_t to);
    void AddFace(uint32_t a, uint32_t b, uint32_t c);
    void AddTriangle(uint32_t a, uint32_t b, uint32_t c, bool isClockwise);
    uint32_t Keep(uint32_t vertex);
    void CopyKept();
    void SortByTiles();

    SoftParcel* m_parcel = nullptr;
    const SoftDraw* m_draw = nullptr;
    uint32_t m_drawIndex = 0;
    Coord2u m_tiles = {};
    Coord2f m_middle = {}, m_halfSize = {};  // of the viewport, in subpixels
    Coord2f m_guardBand = {};                // in half sizes of the viewport

    CSoftRegisters m_registers;
    TArray<uint32_t> m_sources;  // the buffer's vertices that the slice uses, without duplicates
    TArray<uint32_t> m_seen;     // for each index, its possible position in m_sources
    TArray<float> m_values;
    TArray<Shaded> m_vertices;
    TArray<uint32_t> m_corners;  // of the slice's primitives, as indices into m_vertices
    TArray<uint32_t> m_kept;     // indices into m_vertices
    TArray<Touch> m_touches;
    TArray<Distance> m_distances;
};
