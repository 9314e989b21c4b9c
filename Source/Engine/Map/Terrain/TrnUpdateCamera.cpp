// The scheduler's first half: which chunks the camera wants, and what they need.
#include "Engine/Map/Terrain/TrnUpdate.h"

namespace {

constexpr float HALF_CHUNK = CHUNK_DIMS / 2;
constexpr int32_t RADIUS_MIN = 3;
constexpr float CAMERA_DISTANCE_MAX = 1e8f;  // from the origin

}  // namespace

bool CTrnUpdate::MoveCamera(const Coord3f& camera) {
    if (!(MathLength(camera) < CAMERA_DISTANCE_MAX)) return false;
    const Coord2i cell = MapGetCell(m_ground.mapRect, {camera.x, camera.y}, HALF_CHUNK);
    const Coord2f moved = {camera.x - m_camera.x, camera.y - m_camera.y};
    const bool isJump = !m_cameraCell || MathLengthSq(moved) > HALF_CHUNK * HALF_CHUNK ||
                        m_catchUp == BUDGET_JUMP;  // the last one has found the updates frozen
    m_catchUp = isJump ? BUDGET_JUMP : IsNearChunkWaiting(cell) ? BUDGET_NEAR : BUDGET_NORMAL;
    m_camera = camera;

    if (std::exchange(m_cameraCell, cell) != cell) {
        ++m_generation;
        m_needsEvaluation = true;
    }
    // Settings ask for an evaluation too, and may have changed how far the terrain reaches.
    if (m_needsEvaluation) MoveWindow({cell.x >> 1, cell.y >> 1});
    return isJump;
}

// Whether one of the four chunks around the nearest corner waits for its high-detail form.
bool CTrnUpdate::IsNearChunkWaiting(Coord2i halfChunk) const {
    const Coord2i corner = {(halfChunk.x + 1) >> 1, (halfChunk.y + 1) >> 1};
    bool isWaiting = false;
    MapForEachCell({corner.x - 1, corner.y - 1, corner.x + 1, corner.y + 1}, [&](Coord2i coord) {
        const TrnChunk* chunk = m_chunks.Find(coord);
        isWaiting |= chunk && chunk->wantsHighDetail && (!chunk->isHighDetail || chunk->pendingGeoset);
    });
    return isWaiting;
}

void CTrnUpdate::MoveWindow(Coord2i center) {
    const int64_t range = std::max(MathRoundToInt(m_ground.chunkRange / CHUNK_DIMS), RADIUS_MIN);
    const auto radius =
        static_cast<int32_t>(std::min<int64_t>(range * m_prefs.detailScale, MAP_VIS_RADIUS_CHUNKS));
    const RectI wanted = MathRectIntersect(
        {center.x - radius, center.y - radius, center.x + radius + 1, center.y + radius + 1},
        m_ground.GetChunkRect());
    if (wanted == m_chunks.GetRect()) return;

    m_tasks.RemoveChunksOutside(wanted);
    m_chunks.MoveTo(wanted, [&](Coord2i coord, TrnChunk& chunk) {
        chunk.coord = coord;
        if (m_tex.HasSunMoved()) m_tasks.Queue(TASK_LIGHT, m_generation, coord);
        QueueBuild(chunk);
    });
    m_tasks.Queue(TASK_DECIMATE, m_generation);
}

// New vertices need new triangles and a new material in the same generation, whatever else waits.
void CTrnUpdate::QueueBuild(TrnChunk& chunk) {
    if (chunk.isBuildQueued) return;
    chunk.isBuildQueued = chunk.isPredecimateQueued = chunk.isTextureQueued = true;
    for (const ETrnTask kind : {TASK_BUILD, TASK_PREDECIMATE, TASK_TEXTURE})
        m_tasks.Queue(kind, m_generation, chunk.coord);
}

void CTrnUpdate::QueueOnce(ETrnTask kind, const TrnChunk& chunk, bool& isQueued) {
    if (!std::exchange(isQueued, true)) m_tasks.Queue(kind, m_generation, chunk.coord);
}

void CTrnUpdate::EvaluateBand(TrnChunk& chunk) const {
    const uint32_t quality = m_tex.GetSettings().quality;
    chunk.band = TrnGetBand(m_ground, chunk.coord, m_camera, m_prefs.distanceScale, quality);
    chunk.wantsHighDetail = !chunk.band && quality >= TRN_QUALITY_HIGH_DETAIL;
}

void CTrnUpdate::Evaluate() {
    m_needsEvaluation = false;
    m_chunks.VisitAll([&](Coord2i, TrnChunk& chunk) {
        if (!chunk.isBuilt) return;
        EvaluateBand(chunk);
        if (chunk.wantsHighDetail != chunk.isHighDetail)
            QueueBuild(chunk);
        else if (chunk.band != chunk.texLevel)
            QueueOnce(TASK_TEXTURE, chunk, chunk.isTextureQueued);
        QueueOnce(TASK_PREDECIMATE, chunk, chunk.isPredecimateQueued);
    });
    m_tasks.Queue(TASK_DECIMATE, m_generation);
}

void CTrnUpdate::Requeue(ERequeue what) {
    ++m_generation;
    m_chunks.VisitAll([&](Coord2i coord, TrnChunk& chunk) {
        if (what == REQUEUE_ALL) return QueueBuild(chunk);
        if (what == REQUEUE_LIGHT) m_tasks.Queue(TASK_LIGHT, m_generation, coord);
        // A texture task that waits already would run before the light.
        chunk.isTextureQueued &= what != REQUEUE_LIGHT;
        QueueOnce(TASK_TEXTURE, chunk, chunk.isTextureQueued);
    });
    if (what == REQUEUE_ALL) m_tasks.Queue(TASK_DECIMATE, m_generation);
}
