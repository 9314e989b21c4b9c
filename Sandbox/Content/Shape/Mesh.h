// A triangle mesh in the making. It is a value: each step gives a changed copy, and + joins two.
//
//     const Mesh horn = ShapeLoft({{At(3, 0, 60), 2}, {At(8, 0, 63), 1.5f}, {At(9, 2, 70), 0}});
//     const Mesh horns = (horn + horn.Mirrored()).OnBones({HEAD});
//
// Shapes.h makes meshes, Sculpture.h paints them, and a ModelDesc takes them.
#pragma once

#include <array>
#include <functional>

#include "Base/Rtl/Array.h"
#include "Sandbox/Content/Shape/Turn.h"

// One to four bones, which move a vertex in equal parts. One that is named twice counts twice.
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
    // Where it lies on the surface when that is cut open and laid flat, in the units of positions: x round or
    // across the form, y along it. Grain, weave and stripes follow this.
    Coord2f form{};
    uint32_t chart = 0;  // which of the flat pieces that is
    Coord2f uv{};        // in the texture
    MeshBones bones = {};
    uint32_t seam = 0;   // parts of a combined model are welded where this is equal and not 0
    Coord2f secondUv{};  // for a layer whose `texArray` is 1
};

struct MeshTriangle {
    const MeshVertex &a, &b, &c;

    // By barycentric weights.
    MeshVertex At(const Coord3f& weights) const;
};

struct MeshBox {
    Coord3f low, high;
};

struct Mesh {
    TArray<MeshVertex> vertices;
    TArray<uint32_t> indices;  // (b − a) × (c − a) points outwards

    void AddTriangle(uint32_t a, uint32_t b, uint32_t c);  // unless it has no area
    Coord3f GetFaceNormal(size_t triangle) const;          // as long as twice its area
    MeshTriangle GetTriangle(size_t triangle) const;
    MeshBox GetBox() const;
    uint32_t GetChartCount() const;
    // For each vertex, the first one at its place.
    TArray<uint32_t> FindPlaces() const;

    Mesh& operator+=(const Mesh& other);

    Mesh Moved(const Coord3f& by) const;
    Mesh Turned(const Turn& turn) const;  // these three about the origin
    Mesh Turned(const Coord3f& axis, float radians) const { return Turned(TurnAbout(axis, radians)); }
    Mesh Scaled(const Coord3f& by) const;
    Mesh Scaled(float by) const { return Scaled({by, by, by}); }
    Mesh Mirrored() const { return Scaled({-1, 1, 1}); }
    Mesh InsideOut() const;
    // So many, evenly round the axis.
    Mesh Around(const Coord3f& axis, uint32_t count) const;

    // Any change to each vertex. Normals stay as the function leaves them.
    Mesh Changed(const std::function<void(MeshVertex&)>& change) const;
    // Bent, tapered or dented. The normals follow, and creases stay.
    Mesh Warped(const std::function<Coord3f(const Coord3f&)>& warp) const;
    // Lumps of about that width, which rise and sink by the height.
    Mesh Roughened(float width, float height, uint32_t seed = 1) const;

    // New normals: smooth, but for edges that are sharper than the angle. 0 gives facets.
    Mesh Smoothed(float creaseRadians = MATH_PI) const;
    // Loop subdivision: four triangles for each, and rounder.
    Mesh Subdivided(uint32_t times = 1) const;
    // The same surface, cut up until no edge is longer.
    Mesh Refined(float longestEdge) const;
    // Only the triangles whose middles the function likes.
    Mesh Where(const std::function<bool(const Coord3f&)>& keep) const;
    Mesh GetChart(uint32_t chart) const;

    Mesh OnBones(const MeshBones& bones) const;
    // Stretches each chart over the rectangle of the texture.
    Mesh Mapped(const RectF& uv = {0, 0, 1, 1}) const;
    // For a texture that repeats after so many units.
    Mesh Tiled(float size) const;
};

inline Mesh operator+(Mesh a, const Mesh& b) { return a += b; }

// What each chart covers of `form`.
TArray<RectF> MeshGetChartRects(const Mesh& mesh);
