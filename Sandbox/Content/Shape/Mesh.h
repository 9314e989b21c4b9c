// A triangle mesh that is being made. It is a value: each step returns a changed copy, and + joins two.
//
//     const Mesh horn = ShapeLoft({{At(3, 0, 60), 2}, {At(8, 0, 63), 1.5f}, {At(9, 2, 70), 0}});
//     const Mesh horns = (horn + horn.Mirrored()).OnBones({HEAD});
//
// Shapes.h makes meshes, Sculpture.h paints them, and a ModelDesc contains them.
#pragma once

#include <array>
#include <functional>

#include "Base/Rtl/Array.h"
#include "Sandbox/Content/Shape/Turn.h"

// One to four bones, which move a vertex with equal weights. A bone that is listed twice counts twice.
struct MeshBones {
    std::array<uint8_t, 4> ids{};
    uint8_t count = 1;

    MeshBones() = default;
    MeshBones(std::initializer_list<uint32_t> bones);
    std::span<const uint8_t> Get() const { return std::span(ids).first(count); }
    auto operator<=>(const MeshBones&) const = default;
};

struct MeshVertex {
    Coord3f position{};
    Coord3f normal{};
    // The position on the surface when it is cut open and laid flat, in the units of positions: x around or
    // across the form, y along it. Grain, weave and stripes use this.
    Coord2f form{};
    uint32_t chart = 0;  // index of the flat piece
    Coord2f uv{};        // in the texture
    MeshBones bones = {};
    uint32_t seam = 0;   // parts of a combined model are joined where this is equal and not 0
    Coord2f secondUv{};  // for a layer whose `texArray` is 1
};

struct MeshTriangle {
    const MeshVertex &a, &b, &c;

    // Interpolates with barycentric weights.
    MeshVertex At(const Coord3f& weights) const;
};

struct MeshBox {
    Coord3f low, high;
};

struct Mesh {
    TArray<MeshVertex> vertices;
    TArray<uint32_t> indices;  // (b − a) × (c − a) points outwards

    void AddTriangle(uint32_t a, uint32_t b, uint32_t c);  // skipped if it has no area
    Coord3f GetFaceNormal(size_t triangle) const;          // its length is twice the triangle's area
    MeshTriangle GetTriangle(size_t triangle) const;
    MeshBox GetBox() const;
    uint32_t GetChartCount() const;
    // For each vertex, the index of the first one with the same position.
    TArray<uint32_t> FindPlaces() const;

    Mesh& operator+=(const Mesh& other);

    Mesh Moved(const Coord3f& by) const;
    Mesh Turned(const Turn& turn) const;  // this and the next two are about the origin
    Mesh Turned(const Coord3f& axis, float radians) const { return Turned(TurnAbout(axis, radians)); }
    Mesh Scaled(const Coord3f& by) const;
    Mesh Scaled(float by) const { return Scaled({by, by, by}); }
    Mesh Mirrored() const { return Scaled({-1, 1, 1}); }
    Mesh InsideOut() const;
    // Returns `count` copies, evenly distributed around the axis.
    Mesh Around(const Coord3f& axis, uint32_t count) const;

    // Applies any change to each vertex. Normals aren't recomputed.
    Mesh Changed(const std::function<void(MeshVertex&)>& change) const;
    // Bends, tapers or dents the mesh. Normals are adapted, and creases are kept.
    Mesh Warped(const std::function<Coord3f(const Coord3f&)>& warp) const;
    // Adds bumps with this width and height.
    Mesh Roughened(float width, float height, uint32_t seed = 1) const;

    // Computes new normals: smooth, except at edges that are sharper than the angle. 0 gives facets.
    Mesh Smoothed(float creaseRadians = MATH_PI) const;
    // Loop subdivision: replaces each triangle by four, and makes the mesh rounder.
    Mesh Subdivided(uint32_t times = 1) const;
    // Divides triangles until no edge is longer. The surface stays the same.
    Mesh Refined(float longestEdge) const;
    // Keeps the triangles for whose centres `keep` returns true.
    Mesh Where(const std::function<bool(const Coord3f&)>& keep) const;
    Mesh GetChart(uint32_t chart) const;

    Mesh OnBones(const MeshBones& bones) const;
    // Sets texture coordinates that stretch each chart over the rectangle.
    Mesh Mapped(const RectF& uv = {0, 0, 1, 1}) const;
    // Sets texture coordinates for a texture that repeats after `size` units.
    Mesh Tiled(float size) const;
};

inline Mesh operator+(Mesh a, const Mesh& b) { return a += b; }

// The range of `form` in each chart.
TArray<RectF> MeshGetChartRects(const Mesh& mesh);
