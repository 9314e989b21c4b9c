#include "Engine/Map/Zones/ZnClusters.h"

#include "Engine/Gr/Scene/GrModelLayers.h"
#include "Engine/Model/Model.h"

namespace {

// A block is as large as a cell of this level.
constexpr uint32_t BLOCK_LEVEL = 2;
constexpr int32_t BLOCK_CELLS = 1 << BLOCK_LEVEL;
constexpr float BLOCK_SIZE = ZnGetCellSize(BLOCK_LEVEL);

constexpr float FADE_DISTANCE = 768;
// So far behind the end of their reach they are still faint, and can wait for their turn. There is one in
// each frame; a strip has a dozen, and lasts a runner a second.
constexpr float FAINT_DISTANCE = 2 * XY_DIST;

Coord2f GetCenter(Coord2i block) {
    return Coord2f{float(block.x) + 0.5f, float(block.y) + 0.5f} * BLOCK_SIZE;
}

}  // namespace

CZnClusters::CZnClusters(const ZnData& data, uint32_t mapFlags, uint32_t detail)
    : m_mapRect(data.mapRect),
      m_mapBlocks(ZnGetCells(data.mapRect, BLOCK_LEVEL)),
      m_radius(int32_t(ZnGetReach(ZONE_LEVEL_TUFTS, detail) / BLOCK_SIZE) + 1),
      m_reach(float(m_radius) * BLOCK_SIZE - XY_DIST),
      m_tufts(data, mapFlags),
      m_primers(m_tufts.CreatePrimers()),
      m_window({2 * m_radius, 2 * m_radius}) {}

Coord2i CZnClusters::GetChunk(Coord2i block) const {
    return MapGetCellClamped(m_mapRect, GetCenter(block), CHUNK_DIMS);
}

HGrTexture CZnClusters::GetLightMap(const ZnFrame& frame, Coord2i block) const {
    return TrnTexLightGet(frame.terrain, GetChunk(block) * CHUNK_SIZE).texture;
}

void CZnClusters::FollowCamera(const ZnFrame& frame) {
    const auto [x, y] = frame.cameraCell;
    const Coord2i block = {x / BLOCK_CELLS, y / BLOCK_CELLS};
    if (std::exchange(m_lastBlock, block) == block && !frame.isJump) return;
    const Coord2i center = frame.isJump ? Coord2i{x >> BLOCK_LEVEL, y >> BLOCK_LEVEL} : block;
    m_window.MoveTo(ZnGetWindow(center, m_radius, m_mapBlocks), [](Coord2i, Cluster&) {});
}

void CZnClusters::Build(const ZnFrame& frame, Coord2i block, Cluster& cluster) {
    cluster.isBuilt = true;
    const RectF chunk = MapGetCellRect(m_mapRect, GetChunk(block), CHUNK_DIMS);
    const Coord3f origin = {chunk.x0, chunk.y1, 0};
    const Coord2i first = block * BLOCK_CELLS;
    m_instances.Clear();
    MapForEachCell({first.x, first.y, first.x + BLOCK_CELLS, first.y + BLOCK_CELLS}, [&](Coord2i cell) {
        for (const ZnProp& prop : frame.populator.GetProps(ZONE_LEVEL_TUFTS, cell)) {
            const CZnTufts::Tuft& tuft = m_tufts.Get(prop.choice->model);
            if (!tuft.geoset) continue;
            m_instances.Add({tuft.geoset,
                             ModelPlacementMatrix(prop.position - origin, prop.axes.forward, prop.axes.up),
                             tuft.onSheet});
            cluster.z += prop.position.z;
            cluster.sways |= tuft.sways;
        }
    });
    if (m_instances.IsEmpty()) return;

    cluster.tuftCount = uint32_t(m_instances.Count());
    cluster.z /= float(cluster.tuftCount);
    cluster.lightMap = GetLightMap(frame, block);
    cluster.model = CZnTufts::Bake(m_instances, m_tufts.CreateMaterial(cluster.lightMap, cluster.sways));
    if (!cluster.model) return;
    GrModelSetTransforms(cluster.model, std::array{ModelPlacementMatrix(origin, MODEL_FORWARD, MODEL_UP)});
    GrModelSetLayer(cluster.model, GR_MODEL_LAYER_GROUND_COVER);
}

// The terrain makes a chunk's light map when it has time, and again when the camera comes nearer.
void CZnClusters::Refresh(const ZnFrame& frame, Coord2i block, Cluster& cluster) const {
    if (HGrTexture lightMap = GetLightMap(frame, block); lightMap && lightMap != cluster.lightMap) {
        GrModelSetMaterial(cluster.model, m_tufts.CreateMaterial(lightMap, cluster.sways));
        cluster.lightMap = std::move(lightMap);
    }
    const Coord2f center = GetCenter(block);
    const uint8_t alpha = ZnToAlpha(
        (m_reach - MathLength(Coord3f{center.x, center.y, cluster.z} - frame.camera)) / FADE_DISTANCE);
    if (std::exchange(cluster.alpha, alpha) != alpha) GrModelSetAlpha(cluster.model, alpha);
}

void CZnClusters::Update(const ZnFrame& frame, const CMapVisBits& visible) {
    FollowCamera(frame);
    for (auto& list : m_visible) list.Clear();
    struct {
        Cluster* cluster = nullptr;
        Coord2i block{};
        bool isSeen = false;
    } next;
    m_window.VisitAll([&](Coord2i block, Cluster& cluster) {
        const float inside = m_reach - MathLength(GetCenter(block) - frame.GetCameraXy());
        const uint32_t views = inside > 0 ? ZnGetViews(visible, BLOCK_LEVEL, m_mapBlocks, block) : 0;
        if (!cluster.isBuilt) {
            if (frame.isJump || (views && inside > FAINT_DISTANCE))
                Build(frame, block, cluster);
            else if (!next.cluster || (views && !next.isSeen))
                next = {&cluster, block, views != 0};
        }
        if (!views || !cluster.model) return;
        Refresh(frame, block, cluster);
        for (const EMapVisType view : {MAP_VIS_NORMAL, MAP_VIS_REFLECTION})
            if (cluster.alpha && views & 1 << view) m_visible[view].Add(&cluster);
    });
    if (next.cluster) Build(frame, next.block, *next.cluster);
}

void CZnClusters::Render(EMapVisType view, TArray<HGrModel>& models) {
    for (const Cluster* cluster : m_visible[view]) models.Add(cluster->model);
    if (view == MAP_VIS_NORMAL) models.Append(std::exchange(m_primers, {}));
}

size_t CZnClusters::CountTufts() {
    size_t count = 0;
    m_window.VisitAll([&](Coord2i, const Cluster& cluster) { count += cluster.tuftCount; });
    return count;
}
