#include "Vq/Ui/Game/Map/GmMapChunks.h"

#include "Base/Rtl/Math.h"
#include "Engine/Gr/Device/GrDevice.h"
#include "Engine/Gr/Scene/GrBuild.h"
#include "Engine/Gr/Scene/GrModelTools.h"
#include "Vq/Const/ConstWorldMap.h"
#include "Vq/Ui/Game/Chart/GmMapChart.h"
#include "Vq/Ui/Game/Map/Assets.h"
#include "Vq/Ui/Game/Map/GmMapTiles.h"

namespace {

constexpr float FADE_SECONDS = 0.25f, EXPIRE_SECONDS = 10;

// The ramp is the land's alpha at the edge of the explored ground.
HGrMaterial MakeMaterial(const HGrTexture& image, const HGrTexture& ramp) {
    const GrPass pass = {GR_TEXOP_BLEND,
                         {{image, DDI_ARG_TEXTURE_COLOR | DDI_ARG_CONSTANT_ALPHA, GR_TEXOP_LOAD,
                           GR_TEXOP_KEEP, GR_TEXFLAG_CLAMP},
                          {ramp, DDI_ARG_TEXTURE_ALPHA | DDI_ARG_BELOW_CONSTANT_ALPHA, GR_TEXOP_LOAD,
                           GR_TEXOP_MODULATE, GR_TEXFLAG_CLAMP, 1}}};
    return GrMaterialCreatePasses({&pass, 1}, MAP_MATERIAL_FLAGS | GR_MATERIAL_WAIT_FOR_TEXTURES);
}

}  // namespace

CGmMapChunks::CGmMapChunks(uint32_t world, const CGmMapExplored& explored)
    : m_world(world),
      m_dims(ConstWorldGetData(world).chunks),
      m_explored(explored),
      m_ramp(GrTextureCreateFromFile(PICTURE_MAP_RAMP.fileId, GR_TEXTURE_FULL_DETAIL)),
      m_canDraw(GrDeviceIsCreated() && GrDeviceValidateMaterial(MakeMaterial(m_ramp, m_ramp))) {}

template <class Function>
void CGmMapChunks::ForEachVisible(Function&& function) const {
    for (uint32_t y = m_visible.y0; y < m_visible.y1; ++y)
        for (uint32_t x = m_visible.x0; x < m_visible.x1; ++x) function(Coord2u{x, y});
}

void CGmMapChunks::SetVisibleArea(const RectF& area) {
    if (!m_canDraw) return;
    constexpr float SIZE = CONST_WORLD_CHUNK_SIZE;
    const auto clip = [](float at, uint32_t limit) { return uint32_t(std::clamp(at, 0.0f, float(limit))); };
    // One chunk more to the south and east than is visible, since the map may be moving there.
    const float x = MathFloor(area.x0 / SIZE), y = MathFloor(area.y0 / SIZE);
    const TRect<uint32_t> visible = {clip(x, m_dims.x), clip(y, m_dims.y),
                                     clip(x + MathCeil(area.Width() / SIZE) + 1, m_dims.x),
                                     clip(y + MathCeil(area.Height() / SIZE) + 1, m_dims.y)};
    if (visible == m_visible) return;
    m_visible = visible;
    const bool isFirst = m_chunks.empty();
    ForEachVisible([&](Coord2u place) {
        Chunk& chunk = m_chunks[GetIndex(place)];
        if (isFirst) Request(place, chunk, true);
    });
}

// Returns whether the chunk has an image.
bool CGmMapChunks::Request(Coord2u place, Chunk& chunk, bool waitsForDisk) const {
    chunk.isRequested = true;
    const FileId file = ConstWorldMapGetChunkFile(m_world, place);
    if (!file) return false;
    const HGrTexture image = GrTextureCreateFromFile(file, GR_TEXTURE_FULL_DETAIL);
    chunk.material = MakeMaterial(image, m_ramp);
    chunk.model = BuildModel(place, chunk.material);
    if (waitsForDisk) {
        GrDevicePreloadTextures(std::array{image, m_ramp});
        chunk.hasCome = GrMaterialIsLoaded(chunk.material);
    }
    return true;
}

// A quad for each cell with explored ground. The texture coordinate of the ramp is how much is explored
// around a corner.
HGrModel CGmMapChunks::BuildModel(Coord2u chunk, const HGrMaterial& material) const {
    struct Vertex {
        Coord3f position;
        Coord2f image, ramp;
    };
    constexpr uint32_t SIDE = MAP_CHUNK_CELLS + 1;
    std::array<Vertex, SIDE * SIDE> vertices;
    for (uint32_t i = 0; i < vertices.size(); ++i) {
        const Coord2u corner = {i % SIDE, i / SIDE}, cell = chunk * MAP_CHUNK_CELLS + corner;
        const float explored = float(m_explored.CountAround(cell)) / 4;
        vertices[i] = {GmMapToModel(Coord2f{float(cell.x * MAP_CELL_SIZE), float(cell.y * MAP_CELL_SIZE)}),
                       {float(corner.x) / MAP_CHUNK_CELLS, float(corner.y) / MAP_CHUNK_CELLS},
                       {explored, explored}};
    }
    TArray<uint16_t> indices;
    indices.Reserve(6 * MAP_CHUNK_CELLS * MAP_CHUNK_CELLS);
    for (uint32_t i = 0; i < MAP_CHUNK_CELLS * MAP_CHUNK_CELLS; ++i) {
        const uint32_t corner = i / MAP_CHUNK_CELLS * SIDE + i % MAP_CHUNK_CELLS;
        const auto isExplored = [&](uint32_t step) { return vertices[corner + step].ramp.x > 0; };
        if (isExplored(0) || isExplored(1) || isExplored(SIDE) || isExplored(SIDE + 1))
            for (const uint32_t step : {0u, SIDE + 1, SIDE, 0u, 1u, SIDE + 1})
                indices.Add(uint16_t(corner + step));
    }
    if (indices.IsEmpty()) return {};
    return GrBuildModel(GrGeosetCreate(GR_FVF_POSITION | GR_FVF_TEXCOORDS(2), vertices, indices), material);
}

void CGmMapChunks::Update(float seconds) {
    for (auto& [index, chunk] : m_chunks) {
        chunk.secondsUnseen += seconds;
        chunk.secondsToFade = std::max(0.0f, chunk.secondsToFade - seconds);
        if (chunk.hasCome || !chunk.material || !GrMaterialIsLoaded(chunk.material)) continue;
        chunk.hasCome = true;
        chunk.secondsToFade = FADE_SECONDS;
    }
    // Each request may decode an image that is on the disk at once, and large ones take their time, so a
    // short frame begins with one.
    constexpr float REQUESTS_A_SECOND = 60;
    float requests = std::max(1.0f, seconds * REQUESTS_A_SECOND);
    ForEachVisible([&](Coord2u place) {
        Chunk& chunk = m_chunks.at(GetIndex(place));
        chunk.secondsUnseen = 0;
        if (!chunk.isRequested && requests >= 1 && Request(place, chunk, false)) --requests;
    });
    std::erase_if(m_chunks, [](const auto& entry) { return entry.second.secondsUnseen >= EXPIRE_SECONDS; });
}

void CGmMapChunks::UpdateGround(const TRect<uint32_t>& cells) {
    for (auto& [index, chunk] : m_chunks) {
        const Coord2u place = {index % m_dims.x, index / m_dims.x}, first = place * MAP_CHUNK_CELLS;
        // A cell also changes its corners, which may lie on the edge of the next chunk.
        const bool isTouched = cells.x0 <= first.x + MAP_CHUNK_CELLS && cells.x1 >= first.x &&
                               cells.y0 <= first.y + MAP_CHUNK_CELLS && cells.y1 >= first.y;
        if (chunk.material && isTouched) chunk.model = BuildModel(place, chunk.material);
    }
}

void CGmMapChunks::Collect(float opacity, TArray<HGrModel>& models) const {
    ForEachVisible([&](Coord2u place) {
        const Chunk& chunk = m_chunks.at(GetIndex(place));
        if (!chunk.hasCome || !chunk.model) return;
        GrModelSetAlpha(chunk.model, uint8_t(opacity * (1 - chunk.secondsToFade / FADE_SECONDS) * 255));
        models.Add(chunk.model);
    });
}
