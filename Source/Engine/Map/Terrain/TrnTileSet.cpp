#include "Engine/Map/Terrain/TrnTileSet.h"

#include <map>

namespace {

// In a smaller one the margins would be less than half a texel, and tiles would bleed into each other.
constexpr uint32_t ATLAS_LEVELS = 5;
// Anisotropic filtering reaches past the margins, where a dull colour does the least harm.
constexpr uint16_t BLANK_COLOR = 0x7BCA;

size_t CountTiles(const TrnGround& ground) {
    return std::max(ground.tileTextures.Count(), ground.tileTypes.Count());
}

void CopyToAtlas(CImage& atlas, Coord2u origin, const CImage& tile) {
    for (uint32_t level = 0; level < atlas.GetLevels(); ++level) {
        const Coord2u from = {origin.x >> level, origin.y >> level}, to = from + tile.GetDims(level);
        ImgBlt(atlas.GetView().Sub(level).Crop({from.x, from.y, to.x, to.y}), tile.GetView().Sub(level, 1));
    }
}

}  // namespace

CTrnTileSet::CTrnTileSet(const TrnGround& ground) : m_layout(CountTiles(ground)) {
    // All files are on their way before the first is waited for, and each is read once.
    std::map<FilePath, HFile> files;
    for (const FilePath& path : ground.tileTextures)
        if (!files.contains(path.ToLower())) files[path.ToLower()] = FileOpen(path);
    std::map<FilePath, TrnTileImages> loaded;

    CImage atlas(GR_FORMAT_DXT3, m_layout.GetDims(), ATLAS_LEVELS);
    TrnTexTileFill(atlas, false, BLANK_COLOR);
    for (uint32_t tile = 0; tile < CountTiles(ground); ++tile) {
        const FilePath path = tile < ground.tileTextures.Count() ? ground.tileTextures[tile] : FilePath();
        TrnTileImages& images = loaded[path.ToLower()];
        if (!images.texture)
            images = path.IsEmpty() ? TrnTexTileCreateSolid() : TrnTexTileCreate(path, files[path.ToLower()]);
        CopyToAtlas(atlas, m_layout.GetOrigin(tile + 1), images.texture);
        m_cells.Emplace(images.cells);
        m_colors.Add(images.color);
    }
    m_atlas = GrTextureCreate(std::move(atlas),
                              GR_TEXTURE_FULL_DETAIL | GR_TEXTURE_FORCE_MIP_LEVELS | GR_TEXTURE_PRELOAD);
}
