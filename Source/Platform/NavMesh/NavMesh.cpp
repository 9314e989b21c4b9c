#include "Platform/NavMesh/NavMesh.h"

#include <cmath>
#include <set>

#include "Base/Rtl/ByteCursor.h"

namespace {

constexpr uint32_t MAGIC = 0x56414E54;  // "TNAV"

struct Header {
    uint32_t magic, vertexCount, triangleCount;
};

bool IsInRange(const NavMeshData::Vertex& vertex) {
    return std::min({vertex.x, vertex.y, vertex.z}) >= -NAV_MESH_MAX_COORDINATE &&
           std::max({vertex.x, vertex.y, vertex.z}) <= NAV_MESH_MAX_COORDINATE;
}

// The convex hull, clockwise: the upper part from left to right, then the lower part back.
TArray<NavMeshLine> GetHull(TArray<Coord2i> points) {
    std::ranges::sort(points, {}, [](Coord2i point) { return std::pair(point.x, point.y); });
    TArray<NavMeshLine> hull;
    for (int half = 0; half < 2; ++half, std::ranges::reverse(points)) {
        TArray<Coord2i> chain;
        for (const Coord2i point : points) {
            while (chain.Count() > 1 &&
                   NavMeshLine{chain[chain.Count() - 2], chain.Top()}.GetDepth(point) <= 0)
                chain.Pop();
            chain.Add(point);
        }
        for (size_t i = 0; i + 1 < chain.Count(); ++i) hull.Add({chain[i], chain[i + 1]});
    }
    return hull;
}

struct Collision {
    double fraction;
    NavMeshLine line;
};

// A collision enters the outline. Moving along it or touching a corner isn't one.
std::optional<Collision> Enter(std::span<const NavMeshLine> outline, Coord2i from, Coord2i to) {
    std::optional<Collision> entry;
    double exit = 1;
    for (const NavMeshLine& line : outline) {
        double before = double(line.GetDepth(from));
        const double after = double(line.GetDepth(to));
        // Rounding to integers may have put the agent slightly inside.
        if (before > 0 && before < after && before <= std::hypot(line.Vector().x, line.Vector().y))
            before = 0;
        if (before <= 0 && after <= 0) return {};
        if (before > 0 && after > 0) continue;
        const double fraction = before / (before - after);
        if (before > 0)
            exit = std::min(exit, fraction);
        else if (!entry || fraction > entry->fraction)
            entry = {fraction, line};
    }
    return entry && entry->fraction < exit ? entry : std::nullopt;
}

// For an agent that starts too close to an edge: it may move, but not across the edge.
std::optional<Collision> Cross(const NavMeshLine& edge, Coord2i from, Coord2i to) {
    const double before = double(edge.GetDepth(from)), after = double(edge.GetDepth(to));
    const NavMeshLine motion = {from, to};
    if (before > 0 || after <= 0 || motion.GetDepth(edge.from) < 0 || motion.GetDepth(edge.to) > 0) return {};
    return Collision{before / (before - after), edge};
}

}  // namespace

ByteArray NavMeshWrite(const NavMeshData& data) {
    ByteWriter writer;
    writer.Write(Header{MAGIC, uint32_t(data.vertices.Count()), uint32_t(data.triangles.Count())});
    writer.WriteBytes(std::as_bytes(std::span(data.vertices)));
    writer.WriteBytes(std::as_bytes(std::span(data.triangles)));
    return writer.Take();
}

bool NavMeshIsKnownFormat(std::span<const std::byte> bytes) {
    return ByteCursor(bytes).Read<uint32_t>() == MAGIC;
}

Result<CNavMesh> CNavMesh::Load(std::span<const std::byte> bytes, std::span<const Coord2i> shape) {
    ByteCursor cursor(bytes);
    const Header header = TRY_OR(cursor.Read<Header>(), "header cut short");
    if (header.magic != MAGIC) return Fail("wrong magic number");
    if (header.triangleCount > NAV_MESH_MAX_TRIANGLES) return Fail("too many triangles");
    CNavMesh mesh;
    NavMeshData& data = mesh.m_data;
    data.vertices = TRY_OR(cursor.ReadArray<NavMeshData::Vertex>(header.vertexCount), "vertices cut short");
    data.triangles =
        TRY_OR((cursor.ReadArray<std::array<uint16_t, 3>>(header.triangleCount)), "triangles cut short");
    if (!std::ranges::all_of(data.vertices, IsInRange)) return Fail("a vertex is out of range");
    for (size_t index = 0; index < data.triangles.Count(); ++index) {
        std::array<uint16_t, 3>& triangle = data.triangles[index];
        if (std::ranges::max(triangle) >= data.vertices.Count())
            return Fail("triangle %u has no such vertex", index);
        const std::array<NavMeshLine, 3> edges = mesh.GetEdges(index);
        const int64_t depth = edges[0].GetDepth(edges[1].to);
        if (!depth) return Fail("triangle %u has no area", index);
        if (depth > 0) std::swap(triangle[1], triangle[2]);
    }
    mesh.FindBorders(shape);
    return mesh;
}

std::array<NavMeshLine, 3> CNavMesh::GetEdges(size_t triangle) const {
    const auto getCorner = [&](size_t corner) {
        const NavMeshData::Vertex& vertex = m_data.vertices[m_data.triangles[triangle][corner]];
        return Coord2i{vertex.x, vertex.y};
    };
    const Coord2i a = getCorner(0), b = getCorner(1), c = getCorner(2);
    return {{{a, b}, {b, c}, {c, a}}};
}

void CNavMesh::FindBorders(std::span<const Coord2i> shape) {
    std::set<std::pair<uint16_t, uint16_t>> edges;
    for (const auto& triangle : m_data.triangles)
        for (size_t i = 0; i < 3; ++i) edges.emplace(triangle[i], triangle[(i + 1) % 3]);
    for (const auto& [from, to] : edges) {
        if (edges.contains({to, from})) continue;
        const NavMeshData::Vertex &a = m_data.vertices[from], &b = m_data.vertices[to];
        const NavMeshLine edge = {{a.x, a.y}, {b.x, b.y}};
        TArray<Coord2i> places;
        for (const Coord2i corner : shape) places.Append(std::array{edge.from - corner, edge.to - corner});
        m_borders.Add({edge, GetHull(std::move(places))});
    }
}

NavMeshPosition CNavMesh::Locate(Coord2i point) const {
    for (size_t triangle = 0; triangle < m_data.triangles.Count(); ++triangle)
        if (std::ranges::all_of(GetEdges(triangle),
                                [&](const NavMeshLine& edge) { return edge.GetDepth(point) <= 0; }))
            return {point, int32_t(triangle)};
    return {point, NAV_MESH_NO_CELL};
}

float CNavMesh::GetHeight(const NavMeshPosition& position) const {
    const std::array<NavMeshLine, 3> edges = GetEdges(position.cell);
    double sum = 0, weights = 0;
    for (size_t corner = 0; corner < 3; ++corner) {
        const double weight = double(edges[(corner + 1) % 3].GetDepth(position.point));
        sum += weight * m_data.vertices[m_data.triangles[position.cell][corner]].z;
        weights += weight;
    }
    return float(sum / weights);
}

std::optional<NavMeshLine> CNavMesh::FindFirstCollision(Coord2i from, Coord2i to) const {
    std::optional<Collision> first;
    for (const Border& border : m_borders)
        for (const std::optional<Collision>& collision :
             {Enter(border.outline, from, to), Cross(border.edge, from, to)})
            if (collision && (!first || collision->fraction < first->fraction)) first = collision;
    return first ? std::optional(first->line) : std::nullopt;
}

TArray<Coord2f> CNavMesh::FindOpenPoints() const {
    TArray<Coord2f> points;
    for (size_t triangle = 0; triangle < m_data.triangles.Count(); ++triangle) {
        const std::array<NavMeshLine, 3> edges = GetEdges(triangle);
        const Coord2i sum = edges[0].from + edges[1].from + edges[2].from, middle = {sum.x / 3, sum.y / 3};
        const auto overlaps = [&](const Border& border) {
            return std::ranges::all_of(border.outline,
                                       [&](const NavMeshLine& line) { return line.GetDepth(middle) >= 0; });
        };
        if (std::ranges::none_of(m_borders, overlaps)) points.Add({float(middle.x), float(middle.y)});
    }
    return points;
}
