#include "Engine/Map/Vis/MapVis.h"

#include "Engine/Gr/Scene/GrCull.h"
#include "Engine/Gr/Scene/GrTransform.h"

namespace {

constexpr int32_t BLOCKS = MAP_VIS_BLOCKS_PER_CHUNK, SIDE = CMapHorizon::SIDE;
constexpr int32_t WINDOW_CHUNKS = SIDE / BLOCKS;
constexpr float CELL_SIZE = MapVisGetCellSize(0);
constexpr float EYE_LIFT = 50;  // so that the camera may rise a little without another walk

// The bits of the columns from `first` up to `end` that the word holds.
uint32_t GetColumnMask(int32_t word, int32_t first, int32_t end) {
    const auto below = [&](int32_t column) { return MathBitMaskCreate(std::max(column - 32 * word, 0)); };
    return below(end) & ~below(first);
}

}  // namespace

CMapVis::CMapVis(const TrnGround& ground, MapVisData data)
    : m_ground(ground),
      m_data(std::move(data)),
      m_chunks({std::min(ground.chunkDims.x, WINDOW_CHUNKS), std::min(ground.chunkDims.y, WINDOW_CHUNKS)}) {}

void CMapVis::UseData(bool use) {
    if (std::exchange(m_usesData, use) != use) m_chunks.MoveTo({}, [](Coord2i, Chunk&) {});
}

Coord2i CMapVis::GetOrigin() const {
    return (m_bits.GetCameraChunk() - Coord2i{MAP_VIS_RADIUS_CHUNKS, MAP_VIS_RADIUS_CHUNKS}) * BLOCKS;
}

bool CMapVis::Update(const Coord3f& camera, float waterZ) {
    const Coord2i block = MapGetCellClamped(m_ground.mapRect, {camera.x, camera.y}, CELL_SIZE);
    const Coord2i chunk = {block.x / BLOCKS, block.y / BLOCKS};
    const bool isNewWindow = chunk != m_bits.GetCameraChunk() || MathRectIsEmpty(m_chunks.GetRect());
    if (isNewWindow) {
        m_bits.SetCameraChunk(chunk);
        BuildWindow();
    }
    const Coord2i cell = block - GetOrigin();
    const bool walks = isNewWindow || cell != m_cameraCell || camera.z < m_eyeZ || waterZ != m_waterZ;
    if (walks) {
        m_cameraCell = cell;
        m_eyeZ = camera.z - EYE_LIFT;
        m_waterZ = waterZ;
        m_horizon.Walk(cell, m_eyeZ, waterZ);
    }
    MaskByFrustum();
    return walks;
}

void CMapVis::Measure(Coord2i at, Chunk& chunk) const {
    constexpr int32_t TILES = MAP_VIS_TILES_PER_BIT_XY;
    const MapVisTops tops = m_data.GetTops(m_ground.GetChunkIndex(at));
    chunk.peakZ = INFINITY;
    MapForEachCell({0, 0, BLOCKS, BLOCKS}, [&](Coord2i block) {
        const Coord2i first = at * CHUNK_SIZE + block * TILES;
        float top = INFINITY, bottom = -INFINITY;
        for (int32_t y = first.y; y <= first.y + TILES; ++y) {
            for (const float z : m_ground.heights.GetRow(y).subspan(first.x, TILES + 1)) {
                top = std::min(top, z);
                bottom = std::max(bottom, z);
            }
        }
        // Ground under the water counts as its surface.
        const size_t index = block.y * BLOCKS + block.x;
        top = std::min(top, 0.0f) - (m_usesData ? m_data.margin : MAP_VIS_DEFAULT_MARGIN);
        if (m_usesData) top = std::min(top, tops[index]);
        chunk.blocks[index] = {top, std::min(bottom, 0.0f)};
        chunk.peakZ = std::min(chunk.peakZ, top);
    });
}

void CMapVis::BuildWindow() {
    const Coord2i first = m_bits.GetCameraChunk() - Coord2i{MAP_VIS_RADIUS_CHUNKS, MAP_VIS_RADIUS_CHUNKS};
    const RectI window = {first.x, first.y, first.x + WINDOW_CHUNKS, first.y + WINDOW_CHUNKS};
    m_chunks.MoveTo(MathRectIntersect(window, m_ground.GetChunkRect()),
                    [&](Coord2i at, Chunk& chunk) { Measure(at, chunk); });
    float peakZ = INFINITY;
    MapForEachCell(window, [&](Coord2i at) {
        const Chunk* chunk = m_chunks.Find(at);
        const Coord2i cell = (at - first) * BLOCKS;
        for (int32_t row = 0; row < BLOCKS; ++row) {
            MapVisBlock* const blocks = &m_horizon.GetRow(cell.y + row)[cell.x];
            if (chunk)
                std::copy_n(&chunk->blocks[row * BLOCKS], BLOCKS, blocks);
            else
                std::fill_n(blocks, BLOCKS, CMapHorizon::WALL);
        }
        if (chunk) peakZ = std::min(peakZ, chunk->peakZ);
    });
    m_horizon.Close(peakZ);
}

void CMapVis::MaskByFrustum() {
    constexpr int32_t WORDS = CMapHorizon::ROW_WORDS;
    const RectF corner = MapGetCellRect(m_ground.mapRect, GetOrigin(), CELL_SIZE);
    const int32_t west = MathRoundToInt(corner.x0 / CELL_SIZE), north = MathRoundToInt(corner.y1 / CELL_SIZE);
    std::array<GrCullSpan, SIDE> spans;  // from the south
    GrCullGrid({CELL_SIZE, CELL_SIZE}, north - SIDE, spans);
    const auto getColumn = [&](int32_t column) { return std::clamp(column, west, west + SIDE) - west; };

    for (const EMapVisType type : {MAP_VIS_NORMAL, MAP_VIS_REFLECTION}) {
        const std::span<const uint32_t> seen = m_horizon.GetSeen(type);
        const std::span<uint32_t> bits = m_bits.GetLevel(type, 0);
        std::ranges::fill(bits, 0);
        for (int32_t row = 0; row < SIDE; ++row) {
            const GrCullSpan span = spans[SIDE - 1 - row];
            const int32_t first = getColumn(span.first), end = getColumn(span.end);
            for (int32_t word = first / 32; 32 * word < end; ++word)
                bits[row * WORDS + word] = seen[row * WORDS + word] & GetColumnMask(word, first, end);
        }
    }
    m_bits.BuildCoarseLevels();
}

bool CMapVis::IsWaterInView() const {
    return std::ranges::any_of(m_bits.GetLevel(MAP_VIS_REFLECTION, MAP_VIS_LEVEL_CHUNKS),
                               [](uint32_t word) { return word != 0; });
}
