// Mesh simplification by edge collapse, with quadric error costs. Only indices change: the result uses some
// of the same vertices, and its triangles stay in their order. Vertices that lie at one place go together, so
// seams don't open. Nothing is kept between calls, and any thread may make them.
//
//     const ReduceMesh mesh = {fvf, vertices, indices};
//     const auto levels = MeshReduceToError(mesh, MeshReduceBuildAdjacency(mesh, 0.1f), {}, {{0.5f, 2.0f}});
#pragma once

#include "Base/Rtl/Array.h"
#include "Engine/Gr/Geom/GrFvf.h"

// Every index has a vertex, and every float is finite.
struct ReduceMesh {
    uint32_t fvf;  // EGrFvf, with a position
    std::span<const std::byte> vertices;
    std::span<const uint16_t> indices;

    size_t VertexCount() const { return vertices.size() / GrVertexSize(fvf); }
    TArray<Coord3f> GetPositions() const;
};

constexpr int32_t MESH_NO_TRIANGLE = -1;
struct MeshAdjacency {
    // For each edge of each triangle, the first triangle that has the edge the other way round: between the
    // same vertices, and between the same places.
    TArray<int32_t> byIndex, byPosition;
    // For each place that has several vertices: their count, and then they, from the highest to the lowest.
    TArray<uint32_t> groups;
    bool hasRepeatedEdge = false;  // between two places, in one direction: the mesh is no manifold there
};
MeshAdjacency MeshReduceBuildAdjacency(const ReduceMesh& mesh, float weldDistance);

struct MeshReduceOptions {
    std::span<const uint16_t> locked = {};  // vertices that stay, and with them all at their places
    // How much more it costs to move off an open border, and off a seam, than off the surface.
    float borderWeight = 100, seamWeight = 100;
};
// The indices for each limit: where the cheapest collapse costs that much. Costs are about the distance by
// which the surface or its texture moves.
TArray<TArray<uint16_t>> MeshReduceToError(const ReduceMesh& mesh, const MeshAdjacency& adjacency,
                                           const MeshReduceOptions& options,
                                           std::span<const float> costLimits);
// Counts two triangles for each collapse. With a target above what the mesh has, it goes on while it can.
TArray<uint16_t> MeshReduceToCount(const ReduceMesh& mesh, const MeshAdjacency& adjacency,
                                   const MeshReduceOptions& options, size_t targetTriangles);
