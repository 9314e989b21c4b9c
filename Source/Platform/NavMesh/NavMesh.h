// A navigation mesh: one sheet of triangles with whole coordinates, on which an agent of a convex shape
// moves. It stands where a path-finding library would, and answers for places, heights and collisions. For
// shortest paths it gives the outlines that the agent's centre can't cross to whoever can search among them.
//
// It owns what it has read, and any thread may ask it. Meshes are small: each query looks at all of one.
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

// In the file, the magic number and each list's count come first, in 32 bits.
struct NavMeshData {
    using Vertex = TCoord3<int32_t>;  // z is the height, which grows upward

    TArray<Vertex> vertices;
    TArray<std::array<uint16_t, 3>> triangles;  // neighbours share their vertices
};
ByteArray NavMeshWrite(const NavMeshData& data);
bool NavMeshIsKnownFormat(std::span<const std::byte> bytes);

struct NavMeshPosition {
    Coord2i point;
    int32_t cell;  // its triangle
};

// Its blocked side is on its right.
struct NavMeshLine {
    Coord2i from, to;

    Coord2i Vector() const { return to - from; }
    // Above 0 on the blocked side: the distance times the line's length.
    int64_t GetDepth(Coord2i point) const {
        return (int64_t(point.x) - from.x) * Vector().y - (int64_t(point.y) - from.y) * Vector().x;
    }
};

class CNavMesh {
public:
    // An edge of the mesh, and the convex outline of all places from which the shape would overlap it.
    struct Border {
        NavMeshLine edge;
        TArray<NavMeshLine> outline;
    };

    // The shape is convex, about the agent's centre.
    static Result<CNavMesh> Load(std::span<const std::byte> bytes, std::span<const Coord2i> shape);

    NavMeshPosition Locate(Coord2i point) const;
    float GetHeight(const NavMeshPosition& position) const;  // which is on the mesh
    std::optional<NavMeshLine> FindFirstCollision(Coord2i from, Coord2i to) const;

    std::span<const Border> GetBorders() const { return m_borders; }
    // Points all over the mesh where the shape has room.
    TArray<Coord2f> FindOpenPoints() const;

private:
    // The mesh lies on their left.
    std::array<NavMeshLine, 3> GetEdges(size_t triangle) const;
    void FindBorders(std::span<const Coord2i> shape);

    NavMeshData m_data;
    TArray<Border> m_borders;
};
