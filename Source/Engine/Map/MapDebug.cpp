// The switches for looking into a map.

#include "Base/Rtl/Log.h"
#include "Engine/Map/MapRecord.h"

namespace {

constexpr uint32_t TEXTURE_SIDE_MIN = 4;
constexpr float BLOCKED_RED = 15;  // of 31
constexpr uint32_t RED_SHIFT = 11;

// Calls visit(tile, share) for the one or two tiles that a pixel covers along an axis.
template <class Visitor>
void ForEachCovered(int32_t pixel, uint32_t pixels, int32_t tiles, Visitor&& visit) {
    const float width = float(tiles) / float(pixels), from = float(pixel) * width;
    const int32_t first = MathFloorToInt(from);
    const float share = std::min((float(first + 1) - from) / width, 1.0f);
    visit(first, share);
    if (first + 1 < tiles) visit(first + 1, 1 - share);
}

// Red where nobody can walk.
HGrTexture MakePathTileTexture(const PathTileMap& map) {
    const uint32_t height = std::max(std::bit_ceil(uint32_t(map.dims.y)), TEXTURE_SIDE_MIN);
    const uint32_t width = std::max(std::bit_ceil(uint32_t(map.dims.x)), height);
    TArray<uint16_t> pixels;
    MapForEachCell({0, 0, int32_t(width), int32_t(height)}, [&](Coord2i pixel) {
        float blocked = 0;
        ForEachCovered(pixel.y, height, map.dims.y, [&](int32_t y, float rowShare) {
            ForEachCovered(pixel.x, width, map.dims.x, [&](int32_t x, float share) {
                if (map.tiles[y * map.dims.x + x]) blocked += rowShare * share;
            });
        });
        pixels.Add(uint16_t(MathRoundToInt(blocked * BLOCKED_RED) << RED_SHIFT));
    });
    return GrTextureCreate(
        ImgConstView(GR_FORMAT_RGB565, {width, height}, std::as_bytes(std::span(pixels)).data()));
}

}  // namespace

void MapPropsCycleVisMode() { PrCycleVisMode(*IMapGet().props); }

void MapPathToggleDebug(uint32_t color) {
    MapRecord& map = IMapGet();
    PathDebugToggle(map.pathDebug, *map.path->data, color,
                    [](Coord2f at) { return MapGetTerrainAltitude(at); });
}

void MapTogglePathTileOverlay() {
    MapRecord& map = IMapGet();
    if (MathRectIsEmpty(map.params.rect)) return;
    map.showsPathTiles = !map.showsPathTiles;
    if (map.showsPathTiles) TrnTexSetOverlay(*map.terrain, MakePathTileTexture(PathBuildTileMap(*map.path)));
    TrnTexShowOverlay(*map.terrain, map.showsPathTiles ? TRN_DISPLAY_OVERLAY : TRN_DISPLAY_NORMAL);
}

void MapToggleTerrainDebug() { TrnTexFileToggleDebug(*IMapGet().terrain); }

void MapOccludersToggleDraw() {
    LogWrite(LOG_DEBUG, "Occlusion plane rendering is only enabled for Dev. build versions.");
}
