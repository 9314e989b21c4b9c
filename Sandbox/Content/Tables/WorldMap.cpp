// The world map: an island laid from tesserae, in a sea of them, and the same drawn in ink on parchment.
#include "Base/Rtl/Math.h"
#include "Sandbox/Content/Paint/Canvas.h"
#include "Sandbox/Content/Paint/Noise.h"
#include "Sandbox/Content/Paint/TextureFile.h"
#include "Sandbox/Content/Tables/TableFiles.h"
#include "Vq/Const/ConstWorldMap.h"

namespace {

constexpr uint32_t TILE_TEXELS = 512;
constexpr float TESSERA = 8;  // in the map's units

// Above 0 is land, which reaches about 1. It is sea well before the edge of what is charted.
float GetElevation(Coord2f at) {
    constexpr WorldMapRect LAND = WORLD_MAP_CHARTED_RECT;
    const Coord2f within = {(at.x - LAND.x0) / (LAND.x1 - LAND.x0), (at.y - LAND.y0) / (LAND.y1 - LAND.y0)};
    const float away = 2 * MathLength(within - Coord2f{0.5f, 0.5f});
    if (away >= 1) return -1;
    const float hills = 2.2f * (NoiseLayered(within, {6, 6}, 41) - 0.5f);
    return PaintMix(0.85f - 1.25f * away + hills * (0.35f + 0.6f * away), -1, PaintStep(0.78f, 1, away));
}

PaintColor GetGroundColor(float elevation) {
    constexpr std::pair<float, uint32_t> BANDS[] = {{-0.7f, 0x1D3F66}, {-0.15f, 0x2F7396}, {-0.01f, 0x62B0B4},
                                                    {0.01f, 0xDCC88E}, {0.1f, 0x8FAE55},   {0.45f, 0x5E9445},
                                                    {0.7f, 0x3F7340},  {0.95f, 0x8E8770}};
    PaintColor color = PaintRgb(BANDS[0].second);
    for (size_t i = 1; i < std::size(BANDS); ++i)
        color = PaintMix(color, PaintRgb(BANDS[i].second),
                         PaintStep(BANDS[i - 1].first, BANDS[i].first, elevation));
    return color;
}

// Each tessera has the colour of its middle, in the light of the slope there.
PaintTexel PaintMosaic(Coord2f at, float unitsPerTexel) {
    const Coord2f cell = {std::floor(at.x / TESSERA), std::floor(at.y / TESSERA)};
    const Coord2f middle = (cell + Coord2f{0.5f, 0.5f}) * TESSERA;
    const float elevation = GetElevation(middle);
    const float slope = elevation > 0 ? elevation - GetElevation(middle - Coord2f{TESSERA, TESSERA}) : 0;
    const float shade = NoiseHash(static_cast<int32_t>(cell.x), static_cast<int32_t>(cell.y), 7) - 0.5f;
    const bool isJoint = unitsPerTexel <= 1 && (at.x - cell.x * TESSERA < 1 || at.y - cell.y * TESSERA < 1);
    return {PaintLit(GetGroundColor(elevation),
                     std::clamp(5 * slope, -0.5f, 0.5f) + 0.16f * shade - 0.3f * isJoint)};
}

// The coast, and fainter lines that follow it out at sea.
PaintTexel PaintParchment(Coord2f at, Coord2f inTile) {
    const float elevation = GetElevation(at);
    PaintTexel texel = {PaintLit(PAINT_PAPER, 0.5f * (NoiseLayered(inTile, {4, 4}, 5, 4) - 0.6f))};
    if (elevation > 0) texel.Cover(PAINT_LEATHER, 0.12f + 0.15f * elevation);
    for (const auto& [level, strength] : {std::pair{0.0f, 0.8f}, {-0.1f, 0.3f}, {-0.22f, 0.15f}})
        texel.Cover(PaintMix(PAINT_INK, PAINT_LEATHER, 0.5f),
                    strength * PaintStep(0.022f, 0.004f, std::abs(elevation - level)));
    return texel;
}

void ListTile(CCatalog& catalog, EWorldMapLayer layer, Coord2u tile) {
    const FileId file = ConstWorldMapGetFile(WORLD_MAP_CHARTED_WORLD, layer, tile);
    if (catalog.Find(file)) return;
    catalog.Add(file, StrPrintf("Tables/WorldMap%u-%u-%u", uint32_t{layer}, tile.x, tile.y), [=] {
        const WorldMapRect rect = ConstWorldMapGetTileRect(WORLD_MAP_CHARTED_WORLD, layer, tile);
        const Coord2f corner = {static_cast<float>(rect.x0), static_cast<float>(rect.y0)};
        const auto size = static_cast<float>(rect.x1 - rect.x0);
        CCanvas canvas({TILE_TEXELS, TILE_TEXELS});
        canvas.Fill([&](Coord2f inTile) {
            const Coord2f at = corner + inTile * size;
            return layer == WORLD_MAP_PARCHMENT ? PaintParchment(at, inTile)
                                                : PaintMosaic(at, size / TILE_TEXELS);
        });
        return TextureFileMake(canvas.Finish(), GR_FORMAT_DXT1);
    });
}

}  // namespace

void WorldMapList(CCatalog& catalog) {
    for (const EWorldMapLayer layer : {WORLD_MAP_CHUNKS, WORLD_MAP_PARCHMENT, WORLD_MAP_SATELLITE}) {
        const Coord2u grid = ConstWorldMapGetGrid(WORLD_MAP_CHARTED_WORLD, layer);
        for (uint32_t i = 0; i < grid.x * grid.y; ++i) ListTile(catalog, layer, {i % grid.x, i / grid.x});
    }
}
