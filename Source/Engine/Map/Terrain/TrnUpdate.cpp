// The scheduler's second half: running the tasks.
#include "Engine/Map/Terrain/TrnUpdate.h"

namespace {

constexpr int32_t WINDOW_SIDE = 2 * MAP_VIS_RADIUS_CHUNKS + 1;
constexpr int64_t THOUSAND = 1000;

// In work units
constexpr int32_t COST_VERTICES = 120, COST_VERTICES_HIGH_DETAIL = 1000;
constexpr int32_t COST_GEOSET = 100, COST_GEOSET_HIGH_DETAIL = 130, COST_ERRORS = 870;
constexpr int32_t COST_PREDECIMATE = 45;
constexpr int32_t COST_EDGE = 5;
constexpr int32_t COST_LIGHT = 1000;

int64_t CountLeaves(const TrnChunk& chunk) { return 1 + 3 * chunk.boxes.Count(); }
int64_t GetTriangulationCost(const TrnChunk& chunk) {
    return std::min((CountLeaves(chunk) * 1433 + 204800) / 1024, CTrnBudget::STEP_MAX);
}
int64_t GetIndexCost(const TrnChunk& chunk) {
    return std::min(CountLeaves(chunk) + 100, CTrnBudget::STEP_MAX);
}

template <class Vertex, size_t COUNT>
std::span<Vertex, COUNT> Allocate(ByteArray& bytes) {
    bytes.SetCountRaw(COUNT * sizeof(Vertex));
    return std::span<Vertex, COUNT>(reinterpret_cast<Vertex*>(bytes.data()), COUNT);
}

}  // namespace

CTrnUpdate::CTrnUpdate(const TrnGround& ground, CTrnTex& tex, const TrnPrefs& prefs)
    : m_ground(ground),
      m_tex(tex),
      m_prefs(prefs),
      m_chunks({std::min(ground.chunkDims.x, WINDOW_SIDE), std::min(ground.chunkDims.y, WINDOW_SIDE)}) {}

void CTrnUpdate::Run() {
    if (!m_isFrozen) Work(THOUSAND * std::max(m_budget, std::exchange(m_catchUp, BUDGET_NORMAL)));
}

void CTrnUpdate::Flush() {
    if (!m_isFrozen) Work(std::numeric_limits<int64_t>::max());
}

const TrnMesh* CTrnUpdate::FinishChunk(Coord2i coord) {
    const TrnChunk* chunk = m_chunks.Find(coord);
    if (!chunk) return nullptr;
    while (!chunk->mesh && !m_tasks.IsEmpty()) Work(THOUSAND * BUDGET_NORMAL);
    return chunk->drawnMesh ? &*chunk->drawnMesh : chunk->mesh ? &*chunk->mesh : nullptr;
}

void CTrnUpdate::Work(int64_t units) {
    for (CTrnBudget budget(units);;) {
        TrnTask* task = m_tasks.GetNext();
        if (!task || task->key != m_keyInHand) {
            if (std::exchange(m_keyInHand, {})) Install();
            if (m_needsEvaluation) Evaluate();
            if (!(task = m_tasks.GetNext())) return;
            m_keyInHand = task->key;
        }
        const ETrnStep step = budget.IsSpent() ? TRN_STEP_UNPAID : Step(*task, budget);
        if (step == TRN_STEP_UNPAID) return;
        if (step == TRN_STEP_LAST) m_tasks.Pop(task->kind);
    }
}

void CTrnUpdate::Install() {
    m_chunks.VisitAll([&](Coord2i, TrnChunk& chunk) { TrnChunkInstall(chunk, m_ground); });
}

ETrnStep CTrnUpdate::Step(TrnTask& task, CTrnBudget& budget) {
    if (task.kind == TASK_DECIMATE) return Decimate(budget);
    // A chunk's tasks go with it, and its first is the one that builds it.
    TrnChunk& chunk = *m_chunks.Find(task.chunk);
    switch (task.kind) {
        case TASK_BUILD: return task.step ? BuildGeoset(chunk, budget) : BuildVertices(task, chunk, budget);
        case TASK_PREDECIMATE: return Predecimate(chunk, budget);
        case TASK_LIGHT:
            if (!budget.Spend(COST_LIGHT)) return TRN_STEP_UNPAID;
            m_tex.Relight(task.chunk);
            return TRN_STEP_LAST;
        case TASK_TEXTURE: return m_tex.Step(task, chunk, budget);
        default: ASSERT_NO_CASE(taskType);
    }
}

ETrnStep CTrnUpdate::BuildVertices(TrnTask& task, TrnChunk& chunk, CTrnBudget& budget) {
    if (!chunk.isBuilt) EvaluateBand(chunk);
    if (!budget.Spend(chunk.wantsHighDetail ? COST_VERTICES_HIGH_DETAIL : COST_VERTICES))
        return TRN_STEP_UNPAID;
    chunk.isBuilt = true;
    chunk.isBuildQueued = false;
    chunk.isHighDetail = chunk.wantsHighDetail;
    if (chunk.isHighDetail)
        TrnGeoBuildHighDetail(m_ground, chunk.coord, m_tex.GetTiles().GetLayout(),
                              Allocate<TrnHighDetailVertex, TRN_HIGH_DETAIL_VERTICES>(m_vertices));
    else
        TrnGeoBuildVertices(m_ground, chunk.coord, Allocate<TrnVertex, TRN_CHUNK_VERTICES>(m_vertices));
    ++task.step;
    return TRN_STEP_TAKEN;
}

ETrnStep CTrnUpdate::BuildGeoset(TrnChunk& chunk, CTrnBudget& budget) {
    if (!budget.Spend((chunk.isHighDetail ? COST_GEOSET_HIGH_DETAIL : COST_GEOSET) +
                      (chunk.errors ? 0 : COST_ERRORS)))
        return TRN_STEP_UNPAID;
    if (!chunk.errors) chunk.errors = TrnGeoErrorField(m_ground, chunk.coord);
    chunk.pendingGeoset = GrGeosetCreate({
        .fvf = TrnGetFvf(chunk.isHighDetail),
        .vertices = std::exchange(m_vertices, {}),
        .indices = chunk.isHighDetail ? TrnGeoBuildHighDetailIndices() : TArray<uint16_t>(),
        .groupTransformCounts = {},
        .transformIndices = {},
    });
    chunk.awaitsTriangulation = chunk.awaitsIndices = true;
    return TRN_STEP_LAST;
}

ETrnStep CTrnUpdate::Predecimate(TrnChunk& chunk, CTrnBudget& budget) {
    if (!budget.Spend(COST_PREDECIMATE)) return TRN_STEP_UNPAID;
    chunk.isPredecimateQueued = false;
    // The high-detail form has every triangle, also while it waits to be replaced.
    const TrnSampleSet boxes =
        !chunk.band || chunk.isHighDetail
            ? TrnGetAllBoxes()
            : TrnSelectBoxes(m_ground, chunk.coord, *chunk.errors, m_camera, m_prefs.distanceScale);
    chunk.awaitsTriangulation |= std::exchange(chunk.boxes, boxes) != boxes;
    return TRN_STEP_LAST;
}

// Three passes over all chunks. Each finds its place again by what the chunks still wait for.
ETrnStep CTrnUpdate::Decimate(CTrnBudget& budget) {
    bool isPaid = true;
    m_chunks.VisitAll([&](Coord2i, TrnChunk& chunk) {
        if (!chunk.awaitsTriangulation || !(isPaid = isPaid && budget.Spend(GetTriangulationCost(chunk))))
            return;
        chunk.ownMesh = TrnMesh(chunk.boxes);
        chunk.awaitsTriangulation = false;
        ++m_unstitchedCount;
    });
    if (!isPaid || !budget.Spend(std::min<int64_t>(4 * COST_EDGE * m_unstitchedCount, CTrnBudget::STEP_MAX)))
        return TRN_STEP_UNPAID;
    if (std::exchange(m_unstitchedCount, 0)) Stitch();

    m_chunks.VisitAll([&](Coord2i, TrnChunk& chunk) {
        if (!chunk.awaitsIndices || !(isPaid = isPaid && budget.Spend(GetIndexCost(chunk)))) return;
        if (!chunk.isHighDetail) chunk.pendingIndices = TrnMeshBuildIndices(*chunk.mesh);
        chunk.awaitsIndices = false;
    });
    return isPaid ? TRN_STEP_LAST : TRN_STEP_UNPAID;
}

// From the chunks' own meshes, so that vertices go again when no neighbour needs them any more.
void CTrnUpdate::Stitch() {
    const RectI& rect = m_chunks.GetRect();
    m_stitched.SetCount(rect.Width() * rect.Height());
    m_stitchedGrid.Clear();
    m_chunks.VisitAll([&](Coord2i, const TrnChunk& chunk) {
        m_stitchedGrid.Add(chunk.ownMesh ? &(m_stitched[m_stitchedGrid.Count()] = *chunk.ownMesh) : nullptr);
    });
    TrnMeshStitch(m_stitchedGrid, rect.Width());

    auto stitched = m_stitchedGrid.begin();
    m_chunks.VisitAll([&](Coord2i, TrnChunk& chunk) {
        const TrnMesh* mesh = *stitched++;
        if (!mesh || chunk.mesh == *mesh) return;
        chunk.mesh = *mesh;
        chunk.awaitsIndices = true;
    });
}
