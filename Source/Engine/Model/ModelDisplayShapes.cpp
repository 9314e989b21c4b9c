#include "Engine/Model/ModelDisplayShapes.h"

#include <functional>

namespace {

constexpr size_t VERTICES_MAX = 0xFFFF;

template <class Vertex>
class TShape {
public:
    // Convex; as a fan.
    void AddPolygon(std::span<const Vertex> corners) {
        const size_t first = m_vertices.Count();
        if (corners.size() < 3 || first + corners.size() > VERTICES_MAX) return;
        m_vertices.Append(corners);
        for (size_t k = 2; k < corners.size(); ++k)
            for (const size_t index : {first, first + k - 1, first + k})
                m_indices.Add(static_cast<uint16_t>(index));
    }
    HGrGeoset Create(uint32_t fvf) const {
        return m_indices.IsEmpty() ? nullptr : GrGeosetCreate(fvf, m_vertices, m_indices);
    }

private:
    TArray<Vertex> m_vertices;
    TArray<uint16_t> m_indices;
};

TArray<Coord3f> MakeHugeSquare(const Plane& plane) {
    constexpr float reach = 100'000;
    const Coord3f helper = std::abs(plane.normal.z) > 0.95f ? Coord3f{1, 0, 0} : Coord3f{0, 0, -1};
    const Coord3f u = MathNormalize(MathCross(helper, plane.normal)) * reach;
    const Coord3f v = MathNormalize(MathCross(plane.normal, u)) * reach;
    const Coord3f middle = plane.normal * -plane.d;
    return {middle - u - v, middle + u - v, middle + u + v, middle - u + v};
}

// What lies behind the plane.
TArray<Coord3f> Clip(const TArray<Coord3f>& polygon, const Plane& plane) {
    constexpr float on = 1e-8f;
    TArray<Coord3f> kept;
    for (size_t i = 0; i < polygon.Count(); ++i) {
        const Coord3f &from = polygon[i], &to = polygon[(i + 1) % polygon.Count()];
        const float a = plane.Distance(from), b = plane.Distance(to);
        if (a <= on) kept.Add(from);
        if ((a > on && b < -on) || (a < -on && b > on)) kept.Add(from + (to - from) * (a / (a - b)));
    }
    return kept;
}

using Quad = std::array<Coord3f, 4>;

HGrGeoset MakeEdges(std::span<const ModelOutlinePoint> points, bool ofPortals,
                    const std::function<Quad(const Coord3f& start, const Coord3f& end)>& makeQuad) {
    TShape<Coord3f> shape;
    for (size_t i = 0; i + 1 < points.size(); ++i) {
        const bool beginsEdge = !(points[i].flags & (MODEL_FLAG_COLLISION_SINGLE | MODEL_FLAG_COLLISION_END));
        if (beginsEdge && (points[i].portal != 0) == ofPortals)
            shape.AddPolygon(makeQuad(points[i].position, points[i + 1].position));
    }
    return shape.Create(GR_FVF_POSITION);
}

template <class T>
T ReadComponent(const ModelGeoset& geoset, size_t vertex, uint32_t component, T otherwise = {}) {
    if (geoset.fvf & component)
        std::memcpy(
            &otherwise,
            &geoset.vertices[vertex * GrVertexSize(geoset.fvf) + GrFvfGetOffset(geoset.fvf, component)],
            sizeof(T));
    return otherwise;
}

template <class Vertex>
HGrGeoset CreateSkinned(const ModelGeoset& source, uint32_t fvf, const TArray<Vertex>& vertices,
                        const TArray<uint16_t>& indices) {
    return GrGeosetCreate({fvf | GR_FVF_POSITION | GR_FVF_GROUP,
                           ByteArray(std::as_bytes(std::span(vertices))), indices, source.groups.boneCounts,
                           source.groups.bones});
}

}  // namespace

HGrGeoset ModelShapeHull(std::span<const Plane> planes) {
    struct Vertex {
        Coord3f position, normal;
        Coord2f uv;
    };
    TShape<Vertex> shape;
    for (const Plane& plane : planes) {
        TArray<Coord3f> face = MakeHugeSquare(plane);
        for (const Plane& other : planes)
            if (&other != &plane) face = Clip(face, other);
        TArray<Vertex> corners;
        for (const Coord3f& corner : face) corners.Add({corner, plane.normal, {}});
        shape.AddPolygon(corners);
    }
    return shape.Create(GR_FVF_POSITION | GR_FVF_NORMAL | GR_FVF_TEXCOORDS(1));
}

HGrGeoset ModelShapeWalls(std::span<const ModelOutlinePoint> points, bool ofPortals) {
    const Coord3f above = {0, 0, ofPortals ? -25.0f : -100.0f}, below = {0, 0, ofPortals ? 0.0f : 100.0f};
    return MakeEdges(points, ofPortals, [&](const Coord3f& start, const Coord3f& end) {
        return Quad{start + above, start + below, end + below, end + above};
    });
}

HGrGeoset ModelShapeStrips(std::span<const ModelOutlinePoint> points, bool ofPortals) {
    return MakeEdges(points, ofPortals, [&](const Coord3f& start, const Coord3f& end) {
        const Coord3f side =
            MathNormalize(Coord3f{start.y - end.y, end.x - start.x, 0}) * (ofPortals ? 5.0f : 10.0f);
        return Quad{start + side, start - side, end - side, end + side};
    });
}

HGrGeoset ModelShapeSinglePoints(std::span<const ModelOutlinePoint> points) {
    constexpr Coord3f x = {20, 0, 0}, y = {0, 20, 0};
    TShape<Coord3f> shape;
    for (const ModelOutlinePoint& point : points) {
        const Coord3f& middle = point.position;
        if (point.flags & MODEL_FLAG_COLLISION_SINGLE)
            shape.AddPolygon(Quad{middle - x - y, middle + x - y, middle + x + y, middle - x + y});
    }
    return shape.Create(GR_FVF_POSITION);
}

HGrGeoset ModelShapeNormals(const ModelGeoset& geoset) {
    constexpr float length = 4;
    constexpr uint32_t directions[] = {GR_FVF_NORMAL, GR_FVF_TANGENT, GR_FVF_BITANGENT};
    struct Vertex {
        Coord3f position;
        uint32_t group;
    };
    TArray<Vertex> vertices;
    TArray<uint16_t> indices;
    for (size_t i = 0; i < geoset.vertexCount && vertices.Count() + std::size(directions) < VERTICES_MAX;
         ++i) {
        const Vertex foot = {ReadComponent<Coord3f>(geoset, i, GR_FVF_POSITION),
                             ReadComponent<uint32_t>(geoset, i, GR_FVF_GROUP)};
        const size_t start = vertices.Add(foot);
        for (const uint32_t component : directions) {
            if (component != GR_FVF_NORMAL && !(geoset.fvf & component)) continue;
            const auto direction = ReadComponent<Coord3f>(geoset, i, component, {0, 0, -1});
            const size_t end = vertices.Add({foot.position + direction * length, foot.group});
            for (const size_t index : {start, end, end}) indices.Add(static_cast<uint16_t>(index));
        }
    }
    return CreateSkinned(geoset, 0, vertices, indices);
}

HGrGeoset ModelShapeSkinWeights(const ModelGeoset& geoset) {
    constexpr uint32_t colors[MAX_TRANSFORM_IDS] = {0xFFFFFFFF, 0xFFFF0000, 0xFF00FF00, 0xFF0000FF};
    struct Vertex {
        Coord3f position;
        uint32_t group, color;
    };
    TArray<Vertex> vertices;
    for (size_t i = 0; i < geoset.vertexCount; ++i) {
        const auto group = ReadComponent<uint32_t>(geoset, i, GR_FVF_GROUP);
        vertices.Add({ReadComponent<Coord3f>(geoset, i, GR_FVF_POSITION), group,
                      colors[geoset.groups.boneCounts[group] - 1]});
    }
    return CreateSkinned(geoset, GR_FVF_DIFFUSE, vertices, geoset.indices[0]);
}
