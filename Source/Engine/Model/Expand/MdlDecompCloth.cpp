#include <numeric>

#include "Base/Rtl/Log.h"
#include "Engine/Model/Expand/IMdlDecomp.h"
#include "Engine/Services/MeshReduce/MeshEdgeTable.h"
#include "Engine/Services/MeshReduce/MeshReduce.h"

namespace {

// Finding the transitions takes the product of both. What can be simulated in a frame is far below it.
constexpr size_t VERTICES_TIMES_TRIANGLES_MAX = 1 << 24;

struct Cloth {
    uint32_t fvf;
    size_t lockedCount;
    TArray<uint32_t> vertexGroups;
    ByteArray vertices;
    TArray<uint16_t> indices, reducedIndices;
    TArray<ModelCompactSoftLock> softLocks;

    ReduceMesh GetMesh() const { return {fvf, vertices, indices}; }
    ReduceMesh GetReducedMesh() const { return {fvf, vertices, reducedIndices}; }
};

struct Springs {
    TArray<TCoord2<uint16_t>> ends;
    TArray<float> lengths;
};

struct Transitions {
    TArray<Coord3f> weights;
    TArray<uint16_t> corners;
};

// The locked vertices stay first; those of the reduced level follow. False when one isn't used at all.
bool IMdlDecompClothReorder(Cloth& cloth) {
    constexpr uint16_t UNSEEN = UINT16_MAX;
    const size_t count = cloth.GetMesh().VertexCount(), size = GrVertexSize(cloth.fvf);
    std::vector<uint16_t> numbers(count, UNSEEN);
    std::iota(numbers.begin(), numbers.begin() + cloth.lockedCount, 0);
    size_t next = cloth.lockedCount;
    for (TArray<uint16_t>* indices : {&cloth.reducedIndices, &cloth.indices})
        for (uint16_t& index : *indices) {
            if (numbers[index] == UNSEEN) numbers[index] = static_cast<uint16_t>(next++);
            index = numbers[index];
        }
    if (next != count) return false;

    const ByteArray vertices = cloth.vertices;
    const TArray<uint32_t> groups = cloth.vertexGroups;
    for (size_t i = 0; i < count; ++i)
        std::memcpy(&cloth.vertices[numbers[i] * size], &vertices[i * size], size);
    for (size_t i = 0; i < groups.Count(); ++i) cloth.vertexGroups[numbers[i]] = groups[i];
    for (ModelCompactSoftLock& lock : cloth.softLocks) lock.vertex = numbers[lock.vertex];
    return true;
}

// For each vertex that the reduced level lacks, the barycentric weights that come nearest to it.
Transitions IMdlDecompClothTransitions(const ReduceMesh& reduced, size_t reducedVertexCount) {
    const TArray<Coord3f> positions = reduced.GetPositions();
    Transitions transitions;
    for (const Coord3f& p : std::span(positions).subspan(reducedVertexCount)) {
        const auto area = [&](const Coord3f& a, const Coord3f& b) {
            return MathLength(MathCross(a - p, b - p)) / 2;
        };
        float nearest = INFINITY;
        size_t best = 0;
        Coord3f bestWeights = {1, 0, 0};
        for (size_t first = 0; first < reduced.indices.size(); first += 3) {
            const Coord3f &a = positions[reduced.indices[first]], &b = positions[reduced.indices[first + 1]],
                          &c = positions[reduced.indices[first + 2]];
            const Coord3f areas = {area(b, c), area(c, a), area(a, b)};
            const Coord3f weights = areas * (1 / (areas.x + areas.y + areas.z));
            const float distance = MathLengthSq(a * weights.x + b * weights.y + c * weights.z - p);
            if (distance < nearest)
                std::tie(nearest, best, bestWeights) = std::tuple(distance, first, weights);
        }
        transitions.weights.Add(bestWeights);
        transitions.corners.Append(reduced.indices.subspan(best, 3));
    }
    return transitions;
}

// The corner of the triangle across an edge that isn't on that edge.
uint16_t FindCornerAcross(std::span<const uint16_t> triangle, uint16_t from, uint16_t to) {
    const auto found =
        std::ranges::find_if(triangle, [&](uint16_t corner) { return corner != from && corner != to; });
    return found == triangle.end() ? from : *found;
}

// Along every edge, and against bending across every edge that two triangles share. Nothing when two ends lie
// at one place, which gives a spring no direction.
std::optional<Springs> IMdlDecompClothSprings(const ReduceMesh& mesh, size_t lockedCount,
                                              bool resistsBending) {
    constexpr float SHORTEST = 1e-3f;
    const std::span indices = mesh.indices;
    const TArray<Coord3f> positions = mesh.GetPositions();
    const TArray<int32_t> neighbours = MeshReduceBuildAdjacency(mesh, MDL_WELD_DISTANCE).byIndex;
    CMeshEdgeTable seen(2 * indices.size());
    Springs springs;
    const auto add = [&](uint16_t a, uint16_t b) {
        const auto number = static_cast<int32_t>(springs.ends.Count());
        if (std::max(a, b) < lockedCount || seen.AddUnordered(a, b, number) != number) return;
        springs.ends.Add({std::min(a, b), std::max(a, b)});
        springs.lengths.Add(MathLength(positions[a] - positions[b]));
    };
    for (size_t first = 0; first < indices.size(); first += 3) {
        for (size_t edge = first; edge < first + 3; ++edge) add(indices[edge], indices[MeshNextCorner(edge)]);
        for (size_t edge = first; edge < first + 3 && resistsBending; ++edge) {
            if (neighbours[edge] == MESH_NO_TRIANGLE) continue;
            const uint16_t own = indices[MeshPreviousCorner(edge)];
            const uint16_t across = FindCornerAcross(indices.subspan(3 * size_t(neighbours[edge]), 3),
                                                     indices[edge], indices[MeshNextCorner(edge)]);
            if (own != across) add(own, across);
        }
    }
    const bool isSound = springs.ends.Count() <= UINT16_MAX &&
                         std::ranges::all_of(springs.lengths, [](float length) { return length > SHORTEST; });
    return isSound ? std::optional(std::move(springs)) : std::nullopt;
}

struct ReducedLevel {
    size_t vertexCount = 0;
    Springs springs = {};
    Transitions transitions = {};
};

// Leaves the cloth without reduced indices where they are of no use.
ReducedLevel IMdlDecompClothLod(CModelCursor& in, Cloth& cloth, bool resistsBending) {
    const ReduceMesh mesh = cloth.GetMesh();
    if (mesh.VertexCount() * (mesh.indices.size() / 3) > VERTICES_TIMES_TRIANGLES_MAX) return {};
    std::vector<uint16_t> locked(cloth.lockedCount);
    std::iota(locked.begin(), locked.end(), 0);
    cloth.reducedIndices = MeshReduceToCount(mesh, MeshReduceBuildAdjacency(mesh, MDL_WELD_DISTANCE),
                                             {locked}, mesh.indices.size() / 6);
    if (!in.Require(IMdlDecompClothReorder(cloth)) || cloth.reducedIndices.IsEmpty()) return {};

    const size_t vertexCount = std::ranges::max(cloth.reducedIndices) + 1;
    const auto springs = IMdlDecompClothSprings(cloth.GetReducedMesh(), cloth.lockedCount, resistsBending);
    if (springs && MdlClothValidate(vertexCount, cloth.reducedIndices, cloth.lockedCount))
        return {vertexCount, *springs, IMdlDecompClothTransitions(cloth.GetReducedMesh(), vertexCount)};
    cloth.reducedIndices.Clear();
    return {vertexCount};
}

TArray<float> SpreadSoftLocks(const Cloth& cloth) {
    TArray<float> weights;
    if (!cloth.softLocks.IsEmpty()) weights.SetCount(cloth.GetMesh().VertexCount() - cloth.lockedCount);
    for (const ModelCompactSoftLock& lock : cloth.softLocks)
        weights[lock.vertex - cloth.lockedCount] = float(lock.weight) / UINT8_MAX;
    return weights;
}

}  // namespace

bool MdlClothValidate(size_t vertexCount, std::span<const uint16_t> indices, size_t lockedCount) {
    for (size_t locked = 0; locked < lockedCount; ++locked)
        if (std::ranges::find(indices, locked) == indices.end()) return false;

    // Pieces that hang together, each named by its lowest vertex.
    std::vector<uint16_t> pieces(vertexCount);
    std::iota(pieces.begin(), pieces.end(), 0);
    const auto pieceOf = [&](uint16_t vertex) {
        while (pieces[vertex] != vertex) vertex = pieces[vertex] = pieces[pieces[vertex]];
        return vertex;
    };
    for (size_t edge = 0; edge < indices.size(); ++edge) {
        const uint16_t a = pieceOf(indices[edge]), b = pieceOf(indices[MeshNextCorner(edge)]);
        pieces[std::max(a, b)] = std::min(a, b);
    }
    for (size_t edge = 0; edge < indices.size(); ++edge) {
        const auto [low, high] = std::minmax(indices[edge], indices[MeshNextCorner(edge)]);
        if (pieceOf(low) < lockedCount) continue;
        LogPrintf(LOG_ERROR, "Cloth edge (%u, %u) is not connected to a locked vertex.", low, high);
        return false;
    }
    return true;
}

void IMdlDecompCloth(CModelCursor& in, ByteWriter& out) {
    const auto compact = in.Read<ModelCompactClothHeader>();
    const size_t count = compact.vertexCount, lockedCount = compact.lockedCount;
    // A reduced level keeps what hangs from locked vertices.
    in.Require(lockedCount || compact.flags & MODEL_CLOTH_NO_REDUCED_LEVEL);
    if (!in.Require(lockedCount <= count && compact.texCoordCount <= GR_FVF_TEXCOORDS_MAX)) return;
    const uint32_t fvf = GR_FVF_POSITION | GR_FVF_TEXCOORDS(compact.texCoordCount);
    const auto groups = in.ReadArray<uint32_t>(uint64_t{compact.groupCount} + compact.groupBoneCount);
    Cloth cloth = {fvf,
                   lockedCount,
                   in.ReadArray<uint32_t>(compact.flags & MODEL_CLOTH_SOFT_LOCKED ? count : lockedCount),
                   in.ReadArray<std::byte>(count * GrVertexSize(fvf)),
                   in.ReadArray<uint16_t>(compact.indexCount),
                   {},
                   {}};
    const auto colliders = in.ReadArray<GrClothCollider>(compact.colliderCount);
    cloth.softLocks = in.ReadArray<ModelCompactSoftLock>(compact.softLockCount);
    for (const ModelCompactSoftLock& lock : cloth.softLocks)
        in.Require(lock.vertex >= lockedCount && lock.vertex < count);
    in.RequireFinite(cloth.vertices);
    if (!in.Require(compact.indexCount && ModelAreTriangles(cloth.indices, count))) return;

    const bool isReduced = !(compact.flags & MODEL_CLOTH_NO_REDUCED_LEVEL) && lockedCount < count;
    const ReducedLevel reduced =
        isReduced ? IMdlDecompClothLod(in, cloth, compact.hasBendingSprings) : ReducedLevel();
    const auto springs = IMdlDecompClothSprings(cloth.GetMesh(), lockedCount, compact.hasBendingSprings);
    if (!in.Require(springs.has_value())) return;
    const TArray<float> softWeights = SpreadSoftLocks(cloth);

    ModelClothHeader header = {compact,
                               compact.lockedCount,
                               compact.colliderCount,
                               uint16_t(softWeights.Count()),
                               uint16_t(springs->ends.Count()),
                               uint16_t(reduced.springs.ends.Count()),
                               uint16_t(reduced.vertexCount),
                               uint32_t(cloth.reducedIndices.Count())};
    if (cloth.reducedIndices.IsEmpty()) header.flags |= MODEL_CLOTH_NO_REDUCED_LEVEL;
    out.Write(header);
    ModelWriteArrays(out, groups, cloth.vertexGroups, cloth.vertices, cloth.indices, colliders, softWeights);
    ModelWriteArrays(out, springs->ends, springs->lengths, reduced.springs.ends, reduced.springs.lengths);
    ModelWriteArrays(out, cloth.reducedIndices, reduced.transitions.weights, reduced.transitions.corners);
}
