#include "Engine/Services/MeshReduce/MeshReduce.h"

#include <numeric>

#include "Engine/Services/MeshReduce/MeshCostQueue.h"
#include "Engine/Services/MeshReduce/MeshEdgeTable.h"
#include "Engine/Services/MeshReduce/MeshQuadric.h"

namespace {

constexpr uint32_t NONE = ~0u;
constexpr float FOLD_PENALTY = 4;
// Real meshes need a twentieth of this. One whose vertices have thousands of triangles each would take hours.
constexpr size_t STEPS_PER_CORNER_MAX = 500;

struct Vertex {
    Coord3f position;
    Coord2f uv{};
    uint32_t firstCorner = NONE;
    uint16_t nextCopy;  // a ring of the vertices at its place
    bool isLocked = false;
    bool isMerged = false;
    uint32_t edgeToKept = NONE;  // only during a merge
};
struct Corner {
    uint32_t vertex;
    uint32_t next;  // of the same vertex
    uint32_t edge;  // to the triangle's next corner; NONE when the triangle has gone
};
struct Edge {
    uint16_t removed, kept;  // by a collapse
    uint32_t useCount = 0;
    float cost = 0;
    // Most edges change or go before their turn comes, so the test for folds waits until then.
    bool isTested = false;
};

class CReducer {
public:
    CReducer(const ReduceMesh& mesh, const MeshAdjacency& adjacency, const MeshReduceOptions& options,
             float costLimit)
        : m_queue(mesh.indices.size()),
          m_costLimit(costLimit),
          m_stepsLeft(STEPS_PER_CORNER_MAX * mesh.indices.size()) {
        ReadVertices(mesh);
        ReadTriangles(mesh.indices);
        AddSurface();
        AddBorders(adjacency, options);
        JoinCopies(adjacency.groups);
        for (const uint16_t locked : options.locked) {
            ASSERT(locked < m_vertices.size());
            ForCopies(locked, [&](uint32_t copy) { m_vertices[copy].isLocked = true; });
        }
        for (uint32_t edge = 0; edge < m_edges.size(); ++edge) Price(edge);
    }

    // False when no collapse costs less than the limit.
    bool CollapseCheapest(float limit) {
        while (!m_queue.IsEmpty() && m_queue.TopCost() < limit && m_stepsLeft > 0) {
            const uint32_t cheapest = m_queue.Top();
            const float queuedCost = m_queue.TopCost();
            const Edge& edge = m_edges[cheapest];
            float cost = edge.cost;
            if (cost <= queuedCost) {
                FindCopies(edge.removed, edge.kept);
                for (const Copy& copy : m_copies) cost = std::max(cost, GetTestedCost(m_edges[copy.edge]));
            }
            if (cost <= queuedCost) {
                Collapse(edge.removed, edge.kept);
                return true;
            }
            if (cost < m_costLimit)
                m_queue.RaiseTop(cost);
            else
                m_queue.Remove(cheapest);
        }
        return false;
    }

    TArray<uint16_t> GetIndices() const {
        TArray<uint16_t> indices;
        for (const Corner& corner : m_corners)
            if (corner.edge != NONE) indices.Add(static_cast<uint16_t>(corner.vertex));
        return indices;
    }

private:
    // An edge between the same two places as the one that collapses.
    struct Copy {
        uint32_t edge, removed, kept;
    };

    void ReadVertices(const ReduceMesh& mesh) {
        const TArray<Coord3f> positions = mesh.GetPositions();
        // Quadrics lose their precision far from the origin.
        const Coord3f middle =
            std::reduce(positions.begin(), positions.end()) * (1.0f / float(positions.Count()));
        const size_t size = GrVertexSize(mesh.fvf), uvOffset = GrFvfGetOffset(mesh.fvf, GR_FVF_TEXCOORDS(1));
        m_hasTexCoords = mesh.fvf & GR_FVF_TEXCOORDS(1);
        m_vertices.reserve(positions.Count());
        for (size_t i = 0; i < positions.Count(); ++i) {
            m_vertices.push_back({.position = positions[i] - middle, .nextCopy = static_cast<uint16_t>(i)});
            if (m_hasTexCoords)
                std::memcpy(&m_vertices[i].uv, &mesh.vertices[i * size + uvOffset], sizeof(Coord2f));
        }
        m_quadrics.resize(positions.Count());
    }

    void ReadTriangles(std::span<const uint16_t> indices) {
        CMeshEdgeTable table(indices.size());
        m_corners.reserve(indices.size());
        m_edges.reserve(indices.size());
        for (uint32_t i = 0; i < indices.size(); ++i) {
            const uint16_t from = indices[i], to = indices[MeshNextCorner(i)],
                           third = indices[MeshPreviousCorner(i)];
            m_corners.push_back({from, NONE, NONE});
            if (from == to || to == third || third == from) continue;
            const uint32_t edge = table.AddUnordered(from, to, static_cast<int32_t>(m_edges.size()));
            if (edge == m_edges.size()) m_edges.push_back({from, to});
            ++m_edges[edge].useCount;
            m_corners[i] = {from, std::exchange(m_vertices[from].firstCorner, i), edge};
        }
    }

    const Vertex& VertexAt(size_t corner) const { return m_vertices[m_corners[corner].vertex]; }
    // As long as twice the area.
    Coord3f GetNormal(size_t corner) const {
        const Coord3f& origin = VertexAt(corner).position;
        return MathCross(VertexAt(MeshNextCorner(corner)).position - origin,
                         VertexAt(MeshPreviousCorner(corner)).position - origin);
    }

    void AddSurface() {
        for (size_t first = 0; first < m_corners.size(); first += 3) {
            const Coord3f normal = GetNormal(first);
            const float length = MathLength(normal);
            if (length == 0) continue;
            const auto plane =
                MeshQuadric::OfPlane(normal * (1 / length), VertexAt(first).position, length / 2);
            for (size_t corner = first; corner < first + 3; ++corner)
                m_quadrics[m_corners[corner].vertex] += plane;
        }
        for (size_t i = 0; m_hasTexCoords && i < m_vertices.size(); ++i)
            m_quadrics[i].SetTexCoord(m_vertices[i].uv);
    }

    // Planes that stand upright on borders and seams hold them in place.
    void AddBorders(const MeshAdjacency& adjacency, const MeshReduceOptions& options) {
        for (size_t corner = 0; corner < m_corners.size(); ++corner) {
            const bool isBorder = adjacency.byPosition[corner] == MESH_NO_TRIANGLE;
            const bool isSeam = adjacency.byPosition[corner] != adjacency.byIndex[corner];
            if (!isBorder && !isSeam) continue;
            const Coord3f normal = GetNormal(corner), &start = VertexAt(corner).position;
            const Coord3f across =
                MathNormalize(MathCross(normal, VertexAt(MeshNextCorner(corner)).position - start));
            const float stiffness = (isBorder ? options.borderWeight : 0) + (isSeam ? options.seamWeight : 0);
            const auto plane = MeshQuadric::OfPlane(across, start, MathLength(normal) / 2, stiffness);
            m_quadrics[m_corners[corner].vertex] += plane;
            m_quadrics[m_corners[MeshNextCorner(corner)].vertex] += plane;
        }
    }

    void JoinCopies(std::span<const uint32_t> groups) {
        while (!groups.empty()) {
            const std::span members = groups.subspan(1, groups[0]);
            MeshQuadric sum{};
            for (const uint32_t member : members) sum += m_quadrics[member];
            for (size_t i = 0; i < members.size(); ++i) {
                m_quadrics[members[i]] = sum;
                m_vertices[members[i]].nextCopy = static_cast<uint16_t>(members[(i + 1) % members.size()]);
            }
            groups = groups.subspan(1 + members.size());
        }
    }

    // The vertex first, then the others at its place that are left.
    template <class Function>
    void ForCopies(uint32_t vertex, Function&& function) {
        uint32_t copy = vertex;
        do {
            --m_stepsLeft;
            if (!m_vertices[copy].isMerged) function(copy);
            copy = m_vertices[copy].nextCopy;
        } while (copy != vertex);
    }
    bool AreCopies(uint32_t a, uint32_t b) {
        bool areCopies = false;
        ForCopies(a, [&](uint32_t copy) { areCopies |= copy == b; });
        return areCopies;
    }
    // Drops the corners of triangles that have gone on its way. Returns the link at the list's end.
    template <class Function>
    uint32_t& ForCorners(uint32_t vertex, Function&& function) {
        uint32_t* link = &m_vertices[vertex].firstCorner;
        for (; *link != NONE; --m_stepsLeft) {
            Corner& corner = m_corners[*link];
            if (corner.edge == NONE) {
                *link = corner.next;
            } else {
                function(*link);
                link = &corner.next;
            }
        }
        return *link;
    }

    void Price(uint32_t number) {
        Edge& edge = m_edges[number];
        const Vertex &first = m_vertices[edge.removed], &second = m_vertices[edge.kept];
        const MeshQuadric both = m_quadrics[edge.removed] + m_quadrics[edge.kept];
        auto [withoutSecond, withoutFirst] =
            both.GetCosts(first.position, first.uv, second.position, second.uv);
        withoutFirst = first.isLocked ? INFINITY : withoutFirst;
        withoutSecond = second.isLocked ? INFINITY : withoutSecond;
        // Without a branch, which would be guessed wrong half the time.
        const auto exchange =
            static_cast<uint16_t>((edge.removed ^ edge.kept) * (withoutSecond <= withoutFirst));
        edge.removed ^= exchange;
        edge.kept ^= exchange;
        edge.cost = std::min(withoutFirst, withoutSecond);
        edge.isTested = false;
        // An edge that has become dearer keeps its place until its turn comes. Most go before then.
        if (edge.cost < m_costLimit) m_queue.Lower(number, edge.cost);
    }

    // Whether moving the vertex turns a triangle over or flattens it, or loses much of the texture's area.
    bool Folds(uint32_t vertex, uint32_t onto) {
        constexpr float TINY = 0.001f, TEXTURE_AREA_KEPT_MIN = 0.6f;
        const Vertex &from = m_vertices[vertex], &to = m_vertices[onto];
        float size = 0, textureBefore = 0, textureAfter = 0;
        bool folds = false;
        ForCorners(vertex, [&](uint32_t corner) {
            const Vertex &b = VertexAt(MeshNextCorner(corner)), &c = VertexAt(MeshPreviousCorner(corner));
            const Coord3f before = MathCross(c.position - b.position, from.position - b.position);
            size += MathLength(before);
            textureBefore += std::abs(MathCross(c.uv - b.uv, from.uv - b.uv));
            if (&b == &to || &c == &to) return;
            const Coord3f after = MathCross(c.position - b.position, to.position - b.position);
            folds |= (MathLengthSq(after) < TINY * TINY && size >= TINY) || MathDot(before, after) < TINY;
            textureAfter += std::abs(MathCross(c.uv - b.uv, to.uv - b.uv));
        });
        return folds || TEXTURE_AREA_KEPT_MIN * textureBefore > textureAfter;
    }

    float GetTestedCost(Edge& edge) {
        if (std::exchange(edge.isTested, true)) return edge.cost;
        bool folds = false;
        ForCopies(edge.removed, [&](uint32_t copy) { folds = folds || Folds(copy, edge.kept); });
        return folds ? edge.cost *= FOLD_PENALTY : edge.cost;
    }

    // Visits both edges that meet in each corner of the vertex, so most of them twice.
    template <class Function>
    uint32_t& ForEdges(uint32_t vertex, Function&& function) {
        return ForCorners(vertex, [&](uint32_t corner) {
            const size_t previous = MeshPreviousCorner(corner);
            function(m_corners[corner].edge, m_corners[MeshNextCorner(corner)].vertex);
            function(m_corners[previous].edge, m_corners[previous].vertex);
        });
    }

    void FindCopies(uint32_t removed, uint32_t kept) {
        m_copies.assign({{m_queue.Top(), removed, kept}});
        const bool areAlone = m_vertices[removed].nextCopy == removed && m_vertices[kept].nextCopy == kept;
        if (areAlone || AreCopies(removed, kept)) return;
        ForCopies(removed, [&](uint32_t copy) {
            ForEdges(copy, [&](uint32_t edge, uint32_t other) {
                if (AreCopies(kept, other) &&
                    std::ranges::find(m_copies, edge, &Copy::edge) == m_copies.end())
                    m_copies.push_back({edge, copy, other});
            });
        });
    }

    void ReleaseEdge(uint32_t edge) {
        if (!--m_edges[edge].useCount) m_queue.Remove(edge);
    }

    void RemoveTrianglesAlong(uint32_t removed, uint32_t kept) {
        ForCorners(removed, [&](uint32_t corner) {
            const size_t next = MeshNextCorner(corner), previous = MeshPreviousCorner(corner);
            if (m_corners[next].vertex != kept && m_corners[previous].vertex != kept) return;
            for (const size_t each : {size_t{corner}, next, previous})
                ReleaseEdge(std::exchange(m_corners[each].edge, NONE));
        });
    }

    void Merge(uint32_t removed, uint32_t kept) {
        RemoveTrianglesAlong(removed, kept);
        m_around.clear();
        const auto remember = [&](uint32_t edge, uint32_t other) {
            if (std::exchange(m_vertices[other].edgeToKept, edge) == NONE) m_around.push_back(other);
        };
        uint32_t& end = ForEdges(kept, remember);
        ForEdges(removed, [&](uint32_t& edge, uint32_t other) {
            const uint32_t existing = m_vertices[other].edgeToKept;
            if (existing == NONE) {
                remember(edge, other);
            } else if (existing != edge) {
                ++m_edges[existing].useCount;
                ReleaseEdge(std::exchange(edge, existing));
            }
        });
        end = std::exchange(m_vertices[removed].firstCorner, NONE);
        for (uint32_t corner = end; corner != NONE; corner = m_corners[corner].next)
            m_corners[corner].vertex = kept;
        m_vertices[removed].isMerged = true;
        m_quadrics[kept] += m_quadrics[removed];

        for (const uint32_t other : m_around) {
            const uint32_t edge = std::exchange(m_vertices[other].edgeToKept, NONE);
            m_edges[edge].removed = static_cast<uint16_t>(kept);
            m_edges[edge].kept = static_cast<uint16_t>(other);
            Price(edge);
        }
    }

    uint32_t NearestInTexture(uint32_t vertex, uint32_t place) {
        const auto distance = [&](uint32_t other) {
            return MathLengthSq(m_vertices[other].uv - m_vertices[vertex].uv);
        };
        uint32_t nearest = place;
        ForCopies(place,
                  [&](uint32_t copy) { nearest = distance(copy) < distance(nearest) ? copy : nearest; });
        return nearest;
    }

    void Collapse(uint32_t removed, uint32_t kept) {
        const bool isOnePlace = AreCopies(removed, kept);
        // A vertex may have edges to several copies, and merges with only one of them.
        for (const Copy& copy : std::span(m_copies).subspan(1)) RemoveTrianglesAlong(copy.removed, copy.kept);
        for (const Copy& copy : m_copies)
            if (!m_vertices[copy.removed].isMerged) Merge(copy.removed, copy.kept);
        if (!isOnePlace)
            ForCopies(removed, [&](uint32_t copy) { Merge(copy, NearestInTexture(copy, kept)); });
    }

    // The inner loops can't afford checked indices.
    std::vector<Vertex> m_vertices;
    std::vector<MeshQuadric> m_quadrics;
    std::vector<Corner> m_corners;
    std::vector<Edge> m_edges;
    std::vector<Copy> m_copies;
    std::vector<uint32_t> m_around;
    CMeshCostQueue m_queue;
    float m_costLimit;
    int64_t m_stepsLeft;
    bool m_hasTexCoords = false;
};

}  // namespace

TArray<TArray<uint16_t>> MeshReduceToError(const ReduceMesh& mesh, const MeshAdjacency& adjacency,
                                           const MeshReduceOptions& options,
                                           std::span<const float> costLimits) {
    ASSERT(!costLimits.empty());
    std::vector<size_t> order(costLimits.size());
    std::iota(order.begin(), order.end(), 0);
    std::ranges::sort(order, {}, [&](size_t level) { return costLimits[level]; });

    CReducer reducer(mesh, adjacency, options, costLimits[order.back()]);
    TArray<TArray<uint16_t>> levels;
    levels.SetCount(costLimits.size());
    for (const size_t level : order) {
        while (reducer.CollapseCheapest(costLimits[level])) {
        }
        levels[level] = reducer.GetIndices();
    }
    return levels;
}

TArray<uint16_t> MeshReduceToCount(const ReduceMesh& mesh, const MeshAdjacency& adjacency,
                                   const MeshReduceOptions& options, size_t targetTriangles) {
    CReducer reducer(mesh, adjacency, options, INFINITY);
    for (size_t left = (mesh.indices.size() / 3 - targetTriangles) / 2;
         left && reducer.CollapseCheapest(INFINITY);)
        --left;
    return reducer.GetIndices();
}
