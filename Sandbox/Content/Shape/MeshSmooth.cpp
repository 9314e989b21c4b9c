// The operations that need to know which triangles are adjacent.
#include <map>

#include "Engine/Services/MeshReduce/MeshEdgeTable.h"
#include "Sandbox/Content/Shape/Mesh.h"

Mesh Mesh::Smoothed(float creaseRadians) const {
    struct Face {
        Coord3f normal;
        float angle;  // at the corner, so that the result doesn't depend on the triangulation
    };
    const TArray<uint32_t> places = FindPlaces();
    std::vector<TArray<Face>> facesAt(vertices.Count());
    for (size_t corner = 0; corner < indices.Count(); ++corner) {
        const auto side = [&](size_t other) {
            return vertices[indices[other]].position - vertices[indices[corner]].position;
        };
        const Coord3f a = side(MeshNextCorner(corner)), b = side(MeshPreviousCorner(corner)),
                      normal = MathCross(a, b);
        facesAt[places[indices[corner]]].Add(
            {MathNormalize(normal), std::atan2(MathLength(normal), MathDot(a, b))});
    }

    const float leastCosine = std::cos(creaseRadians) - 1e-4f;
    Mesh mesh;
    std::vector<TArray<uint32_t>> copies(vertices.Count());
    for (size_t corner = 0; corner < indices.Count(); ++corner) {
        const Coord3f own = MathNormalize(GetFaceNormal(corner / 3));
        Coord3f sum{};
        for (const Face& face : facesAt[places[indices[corner]]])
            if (MathDot(face.normal, own) >= leastCosine) sum += face.normal * face.angle;
        MeshVertex vertex = vertices[indices[corner]];
        vertex.position = vertices[places[indices[corner]]].position;
        vertex.normal = MathNormalize(sum);

        TArray<uint32_t>& known = copies[indices[corner]];
        const auto same = std::ranges::find_if(
            known, [&](uint32_t i) { return MathDot(mesh.vertices[i].normal, vertex.normal) > 0.999f; });
        mesh.indices.Add(
            same != known.end() ? *same : known[known.Add(static_cast<uint32_t>(mesh.vertices.Add(vertex)))]);
    }
    return mesh;
}

namespace {

using Edge = std::pair<uint32_t, uint32_t>;
// For each edge, the positions of the opposite corners. An edge with only one is on the border.
using Wings = std::map<Edge, TArray<Coord3f>>;

TArray<Coord3f> RelaxCorners(const Mesh& mesh, const Wings& wings) {
    struct Ring {
        Coord3f sum{}, borderSum{};
        float count = 0, borderCount = 0;
    };
    std::vector<Ring> rings(mesh.vertices.Count());
    for (const auto& [edge, across] : wings)
        for (const auto& [from, to] : {edge, Edge(edge.second, edge.first)}) {
            Ring& ring = rings[from];
            (across.Count() == 2 ? ring.sum : ring.borderSum) += mesh.vertices[to].position;
            ++(across.Count() == 2 ? ring.count : ring.borderCount);
        }
    TArray<Coord3f> positions;
    for (size_t i = 0; i < rings.size(); ++i) {
        const Ring& ring = rings[i];
        const Coord3f& own = mesh.vertices[i].position;
        const float pull = ring.count == 3 ? 9.0f / 16 : 3.0f / 8;
        positions.Add(ring.borderCount ? own * 0.75f + ring.borderSum * (0.25f / ring.borderCount)
                                       : own * (1 - pull) + ring.sum * (pull / std::max(ring.count, 1.0f)));
    }
    return positions;
}

// Combines both with equal weights, as well as four bones allow.
MeshBones Between(const MeshBones& a, const MeshBones& b) {
    if (a == b) return a;
    if (a.count == 1 && b.count == 1) return {a.ids[0], b.ids[0]};
    return {a.Get().front(), a.Get().back(), b.Get().front(), b.Get().back()};
}

Mesh SubdivideOnce(const Mesh& mesh) {
    const TArray<uint32_t> places = mesh.FindPlaces();
    Wings wings;
    for (size_t corner = 0; corner < mesh.indices.Count(); ++corner)
        wings[std::minmax(places[mesh.indices[corner]], places[mesh.indices[MeshNextCorner(corner)]])].Add(
            mesh.vertices[mesh.indices[MeshPreviousCorner(corner)]].position);

    Mesh finer = {mesh.vertices, {}};
    const TArray<Coord3f> relaxed = RelaxCorners(mesh, wings);
    for (size_t i = 0; i < places.Count(); ++i) finer.vertices[i].position = relaxed[places[i]];

    std::map<Edge, uint32_t> middles;
    const auto middle = [&](uint32_t first, uint32_t second) {
        const auto [entry, isNew] = middles.emplace(std::minmax(first, second), finer.vertices.Count());
        if (!isNew) return entry->second;
        const MeshVertex &a = mesh.vertices[first], &b = mesh.vertices[second];
        const TArray<Coord3f>& across = wings[std::minmax(places[first], places[second])];
        Coord3f position = (a.position + b.position) * 0.5f;
        if (across.Count() == 2) position = position * 0.75f + (across[0] + across[1]) * 0.125f;
        finer.vertices.Add({position, a.normal, (a.form + b.form) * 0.5f, a.chart, (a.uv + b.uv) * 0.5f,
                            Between(a.bones, b.bones)});
        return entry->second;
    };
    for (size_t first = 0; first < mesh.indices.Count(); first += 3) {
        const uint32_t a = mesh.indices[first], b = mesh.indices[first + 1], c = mesh.indices[first + 2];
        const uint32_t ab = middle(a, b), bc = middle(b, c), ca = middle(c, a);
        finer.indices.Append({{a, ab, ca, ab, b, bc, ca, bc, c, ab, bc, ca}});
    }
    return finer;
}

}  // namespace

Mesh Mesh::Subdivided(uint32_t times) const {
    return times ? SubdivideOnce(*this).Subdivided(times - 1) : Smoothed();
}
