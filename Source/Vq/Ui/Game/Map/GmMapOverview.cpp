#include "Vq/Ui/Game/Map/GmMapOverview.h"

#include <bit>

#include "Base/Rtl/Math.h"
#include "Vq/Const/ConstWorldMap.h"
#include "Vq/Ui/Game/Map/GmMapTiles.h"

namespace {

// A cell is one block of DXT3, with four bits of alpha for each texel.
constexpr uint32_t CELL_TEXELS = 4;

uint64_t MakeAlphas(const CGmMapExplored& explored, Coord2u cell) {
    const auto count = [&](uint32_t x, uint32_t y) { return explored.CountAround({cell.x + x, cell.y + y}); };
    const uint32_t northWest = count(0, 0), northEast = count(1, 0), southWest = count(0, 1),
                   southEast = count(1, 1);
    const uint32_t sum = northWest + northEast + southWest + southEast;
    if (sum == 0) return 0;
    if (sum == 16) return ~uint64_t{0};
    uint64_t alphas = 0;
    for (uint32_t texel = 0; texel < CELL_TEXELS * CELL_TEXELS; ++texel) {
        const uint32_t x = texel % CELL_TEXELS, y = texel / CELL_TEXELS;
        // Bilinear, as a sum of up to 64: four cells times sixteen parts.
        const uint32_t value =
            (northWest * (4 - x) + northEast * x) * (4 - y) + (southWest * (4 - x) + southEast * x) * y;
        alphas |= uint64_t{value * 15 / 64} << 4 * texel;
    }
    return alphas;
}

}  // namespace

CGmMapOverview::CGmMapOverview(uint32_t world, const CGmMapExplored& explored)
    : m_explored(explored),
      m_tiles(ConstWorldGetData(world).satellites),
      m_tileCells(ConstWorldGetData(world).chunks.x * MAP_CHUNK_CELLS / m_tiles.x) {
    const uint32_t texels = m_tileCells * CELL_TEXELS;
    TArray<HGrMaterial> materials;
    for (uint32_t i = 0; i < m_tiles.x * m_tiles.y; ++i) {
        const HGrTexture texture =
            GrTextureCreateEmpty(GR_FORMAT_DXT3, {texels, texels}, 1,
                                 GR_TEXTURE_FULL_DETAIL | GR_TEXTURE_NO_MIPS | GR_TEXTURE_FORCE_MIP_LEVELS);
        if (const FileId file = ConstWorldMapGetSatelliteFile(world, {i % m_tiles.x, i / m_tiles.x}))
            GrTextureCopy(texture, {}, GrTextureCreateFromFile(file, GR_TEXTURE_BLIT_SOURCE));
        m_textures.Add(texture);
        materials.Add(GrMaterialCreate({{texture, GR_TEXOP_BLEND, GR_TEXFLAG_TINTED | GR_TEXFLAG_CLAMP}},
                                       MAP_MATERIAL_FLAGS));
    }
    const float width = float(m_tiles.x * m_tileCells * MAP_CELL_SIZE);
    m_model = GmMapBuildTileGrid({0, 0, width, width}, m_tiles, texels, 0, materials);
    UpdateGround({0, 0, m_tiles.x * m_tileCells, m_tiles.y * m_tileCells});
}

void CGmMapOverview::UpdateGround(const TRect<uint32_t>& changedCells) {
    // A cell also changes the corners of its neighbours.
    const TRect<uint32_t> stale = {changedCells.x0 - (changedCells.x0 > 0),
                                   changedCells.y0 - (changedCells.y0 > 0), changedCells.x1 + 1,
                                   changedCells.y1 + 1};
    for (uint32_t tile = 0; tile < m_textures.Count(); ++tile) {
        const Coord2u first = Coord2u{tile % m_tiles.x, tile / m_tiles.x} * m_tileCells;
        const TRect<uint32_t> part =
            MathRectIntersect(stale, {first.x, first.y, first.x + m_tileCells, first.y + m_tileCells});
        if (MathRectIsEmpty(part)) continue;
        // Textures have sides of powers of two, so the part may have to begin further north or west.
        const Coord2u dims = {std::bit_ceil(part.Width()), std::bit_ceil(part.Height())};
        const Coord2u from = {std::min(part.x0 - first.x, m_tileCells - dims.x),
                              std::min(part.y0 - first.y, m_tileCells - dims.y)};
        CImage image(GR_FORMAT_DXT3, dims * CELL_TEXELS, 1);
        struct Block {
            uint64_t alphas, colors;
        };
        const auto blocks = reinterpret_cast<Block*>(image.GetBits().data());
        for (uint32_t i = 0; i < dims.x * dims.y; ++i)
            blocks[i] = {MakeAlphas(m_explored, first + from + Coord2u{i % dims.x, i / dims.x}), 0};
        GrTextureCopy(m_textures[tile], from * CELL_TEXELS,
                      GrTextureCreate(std::move(image), GR_TEXTURE_NO_MIPS | GR_TEXTURE_BLIT_SOURCE),
                      GR_BLT_PRESERVE_DEST_RGB);
    }
}
