// A navigation mesh: a layer of triangles with integer coordinates, on which an agent with a convex shape
// moves. Replaces a path-finding library: it finds positions, heights and collisions. For shortest paths,
// callers get the outlines that the agent's centre can't cross, and search among them.
//
// Owns its data. Any thread may call. Each query examines the whole mesh, as meshes are small.
//
//     const CNavMesh mesh = TRY(CNavMesh::Load(bytes, shape));
//     if (const std::optional<NavMeshLine> wall = mesh.FindFirstCollision(here, there)) ...
#pragma once

#include <array>
#include <optional>

#include "Base/Rtl/Array.h"
#include "Base/Rtl/Coord.h"
#include "Base/Rtl/Result.h"

constexpr int32_t NAV_MESH_NO_CELL = -1;
constexpr size_t NAV_MESH_MAX_TRIANGLES = 4096;
constexpr int32_t NAV_MESH_MAX_COORDINATE = 131000;

// In the file, the magic number and the count of each list come first, with 32 bits each.
struct NavMeshData {
    using Vertex = TCoord3<int32_t>;  // z is the height

    TArray<Vertex> vertices;
    TArray<std::array<uint16_t, 3>> triangles;  // neighbours share vertices
};
ByteArray NavMeshWrite(const NavMeshData& data);
bool NavMeshIsKnownFormat(std::span<const std::byte> bytes);

struct NavMeshPosition {
    Coord2i point;
    int32_t cell;  // the index of its triangle
};

// A line whose right side is blocked.
struct NavMeshLine {
    Coord2i from, to;

    Coord2i Vector() const { return to - from; }
    // Positive on the blocked side: the distance from the line, times the line's length.
    int64_t GetDepth(Coord2i point) const {
        return (int64_t(point.x) - from.x) * Vector().y - (int64_t(point.y) - from.y) * Vector().x;
    }
};

class CNavMesh {
public:
    // An edge of the mesh, and the convex outline of all positions in which the agent's shape would overlap
    // the edge.
    struct Border {
        NavMeshLine edge;
        TArray<NavMeshLine> outline;
    };

    // `shape` is convex, and relative to the agent's centre.
    static Result<CNavMesh> Load(std::span<const std::byte> bytes, std::span<const Coord2i> shape);

    NavMeshPosition Locate(Coord2i point) const;
    float GetHeight(const NavMeshPosition& position) const;  // `position` must be on the mesh
    std::optional<NavMeshLine> FindFirstCollision(Coord2i from, Coord2i to) const;

    std::span<const Border> GetBorders() const { return m_borders; }
    // Points all over the mesh at which the shape fits.
    TArray<Coord2f> FindOpenPoints() const;

private:
    // The mesh is on the left of these edges.
    std::array<NavMeshLine, 3> GetEdges(size_t triangle) const;
    void FindBorders(std::span<const Coord2i> shape);

    NavMeshData m_data;
    TArray<Border> m_borders;
};
