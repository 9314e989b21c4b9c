#include "Base/Rtl/Math.h"
#include "Engine/Services/MeshReduce/MeshEdgeTable.h"
#include "Engine/Services/MeshReduce/MeshReduce.h"

TArray<Coord3f> ReduceMesh::GetPositions() const {
    TArray<Coord3f> positions;
    positions.SetCountRaw(VertexCount());
    const size_t size = GrVertexSize(fvf);
    for (size_t i = 0; i < positions.Count(); ++i)
        std::memcpy(&positions[i], &vertices[i * size], sizeof(Coord3f));
    return positions;
}

namespace {

constexpr int32_t NO_PLACE = CMeshEdgeTable::NONE;

// The places that vertices lie at, in a hashed grid.
class CPlaces {
public:
    CPlaces(size_t vertexCount, float weldDistance)
        : m_distance(weldDistance),
          m_cellSize(10 * weldDistance),
          m_buckets(std::bit_ceil(2 * vertexCount + 1), NO_PLACE) {}

    size_t Count() const { return m_places.Count(); }

    uint16_t FindOrAdd(const Coord3f& position) {
        const float slab = std::trunc((position.x + position.y + position.z) / m_cellSize);
        const int32_t found = Find(position, slab);
        if (found != NO_PLACE) return static_cast<uint16_t>(found);
        int32_t& first = m_buckets[Bucket(CellOf(position))];
        first = static_cast<int32_t>(m_places.Add({position, slab, first}));
        return static_cast<uint16_t>(first);
    }

private:
    using Cell = TCoord3<int64_t>;
    struct Place {
        Coord3f position;
        float slab;  // along the diagonal
        int32_t next;
    };

    // Round coordinates lie in the middle of a cell, where no neighbour needs to be searched.
    Cell CellOf(const Coord3f& p) const {
        const auto along = [&](float value) {
            return static_cast<int64_t>(std::floor(value / m_cellSize + 0.5f));
        };
        return {along(p.x), along(p.y), along(p.z)};
    }
    size_t Bucket(const Cell& cell) const {
        return static_cast<size_t>(cell.x * 73856093 ^ cell.y * 19349663 ^ cell.z * 83492791) &
               (m_buckets.size() - 1);
    }

    // A vertex joins no place of a lower slab. Of the others it takes the first in the lowest.
    int32_t Find(const Coord3f& position, float slab) const {
        const Coord3f reach = {m_distance, m_distance, m_distance};
        const Cell low = CellOf(position - reach), high = CellOf(position + reach);
        std::pair<float, int32_t> best = {INFINITY, NO_PLACE};
        for (int64_t z = low.z; z <= high.z; ++z)
            for (int64_t y = low.y; y <= high.y; ++y)
                for (int64_t x = low.x; x <= high.x; ++x)
                    for (int32_t i = m_buckets[Bucket({x, y, z})]; i != NO_PLACE; i = m_places[i].next) {
                        const Place& place = m_places[i];
                        if (place.slab >= slab &&
                            MathLengthSq(place.position - position) <= m_distance * m_distance)
                            best = std::min(best, {place.slab, i});
                    }
        return best.second;
    }

    float m_distance, m_cellSize;
    std::vector<int32_t> m_buckets;
    TArray<Place> m_places;
};

// For each edge, the first that runs the other way.
TArray<int32_t> FindOpposites(std::span<const uint16_t> corners, bool& hasRepeatedEdge) {
    CMeshEdgeTable edges(corners.size());
    for (int32_t i = 0; i < std::ssize(corners); ++i)
        hasRepeatedEdge |= edges.Add(corners[i], corners[MeshNextCorner(i)], i) != i;
    TArray<int32_t> opposites;
    opposites.SetCountRaw(corners.size());
    for (size_t i = 0; i < corners.size(); ++i)
        opposites[i] = edges.Find(corners[MeshNextCorner(i)], corners[i]);
    return opposites;
}

// Where no edge repeats, only the one that is opposite by position can be so by index.
TArray<int32_t> KeepOppositesByIndex(TArray<int32_t> opposites, std::span<const uint16_t> corners) {
    for (size_t i = 0; i < corners.size(); ++i) {
        int32_t& other = opposites[i];
        if (other != NO_PLACE &&
            (corners[other] != corners[MeshNextCorner(i)] || corners[MeshNextCorner(other)] != corners[i]))
            other = NO_PLACE;
    }
    return opposites;
}

TArray<uint32_t> ListGroups(std::span<const uint16_t> placeOf, size_t placeCount) {
    std::vector<int32_t> highest(placeCount, NO_PLACE), lower(placeOf.size());
    for (int32_t vertex = 0; vertex < std::ssize(placeOf); ++vertex)
        lower[vertex] = std::exchange(highest[placeOf[vertex]], vertex);
    TArray<uint32_t> groups;
    for (const int32_t first : highest) {
        if (lower[first] == NO_PLACE) continue;
        const size_t count = groups.Add(0);
        for (int32_t vertex = first; vertex != NO_PLACE; vertex = lower[vertex], ++groups[count])
            groups.Add(vertex);
    }
    return groups;
}

}  // namespace

MeshAdjacency MeshReduceBuildAdjacency(const ReduceMesh& mesh, float weldDistance) {
    ASSERT(mesh.fvf & GR_FVF_POSITION && mesh.indices.size() % 3 == 0 && weldDistance > 0);
    ASSERT(mesh.VertexCount() <= UINT16_MAX + 1);
    CPlaces places(mesh.VertexCount(), weldDistance);
    TArray<uint16_t> placeOf, welded;
    for (const Coord3f& position : mesh.GetPositions()) placeOf.Add(places.FindOrAdd(position));
    for (const uint16_t vertex : mesh.indices) welded.Add(placeOf[vertex]);

    MeshAdjacency adjacency;
    adjacency.groups = ListGroups(placeOf, places.Count());
    adjacency.byPosition = FindOpposites(welded, adjacency.hasRepeatedEdge);
    adjacency.byIndex = adjacency.hasRepeatedEdge ? FindOpposites(mesh.indices, adjacency.hasRepeatedEdge)
                                                  : KeepOppositesByIndex(adjacency.byPosition, mesh.indices);
    for (TArray<int32_t>* edges : {&adjacency.byPosition, &adjacency.byIndex})
        for (int32_t& edge : *edges) edge = edge == NO_PLACE ? MESH_NO_TRIANGLE : edge / 3;
    return adjacency;
}
