// The files that maps load. The chart is painted once, for the chunks. All other pictures are cut from these.
#include "Engine/Gr/Img/ImageFile.h"
#include "Engine/Gr/Img/ImgBlt.h"
#include "Sandbox/Content/Catalog/Catalog.h"
#include "Sandbox/Content/Chart/Chart.h"
#include "Sandbox/Content/Chart/ChartInk.h"
#include "Sandbox/Content/Chart/ChartPlan.h"
#include "Sandbox/Content/Paint/TextureFile.h"

namespace {

constexpr uint32_t CHUNK = CONST_WORLD_CHUNK_SIZE;

// A house in a place is three units wide, which needs more texels for its roof.
uint32_t GetChunkDensity(uint32_t world, const WorldMapRect& chunk) {
    return ChartHasSite(world, chunk) ? 4 : 1;
}

// Reads the level of a chunk's file that has `side` texels per side.
GrImageFile ReadChunk(const CCatalog& catalog, FileId file) {
    return *GrImageLoadFromMemory(*catalog.Read(file));
}
ImgConstView GetLevel(const GrImageFile& chunk, uint32_t side) {
    return chunk.image.GetView().Sub(MathLowBitPos(chunk.image.GetDims().x / side), 1);
}

ByteArray MakeSatellite(const CCatalog& catalog, uint32_t world, const WorldMapRect& rect) {
    constexpr uint32_t SIDE = 64;  // of a chunk
    const Coord2u first = {rect.x0 / CHUNK, rect.y0 / CHUNK},
                  count = {rect.Width() / CHUNK, rect.Height() / CHUNK};
    CImage pixels(GR_FORMAT_ARGB8888, {count.x * SIDE, count.y * SIDE}, 1);
    std::map<FileId, GrImageFile> chunks;
    for (uint32_t i = 0; i < count.x * count.y; ++i) {
        const Coord2u chunk = {first.x + i % count.x, first.y + i / count.x};
        const FileId file = chunk.y < ConstWorldGetData(world).chunks.y
                                ? ConstWorldMapGetChunkFile(world, chunk)
                                : ConstWorldMapGetSeaFile(WORLD_MAP_CHUNKS);
        if (!chunks.contains(file)) chunks.emplace(file, ReadChunk(catalog, file));
        const Coord2u at = {i % count.x * SIDE, i / count.x * SIDE};
        ImgBlt(pixels.GetView().Crop({at.x, at.y, at.x + SIDE, at.y + SIDE}),
               GetLevel(chunks.at(file), SIDE));
    }
    return TextureFileMake(pixels, GR_FORMAT_DXT1);
}

// A place lies within one chunk.
ByteArray MakePlacePicture(const CCatalog& catalog, uint32_t mission) {
    const MissionClientData& data = ConstMissionGetClientData(mission);
    const Coord2u chunk = {data.gameRect.x0 / CHUNK, data.gameRect.y0 / CHUNK};
    const GrImageFile whole = ReadChunk(catalog, ConstWorldMapGetChunkFile(data.world, chunk));
    const Coord2u corner = {data.gameRect.x0 % CHUNK, data.gameRect.y0 % CHUNK};
    CImage picture(GR_FORMAT_DXT1, data.gameRect.Size(), 1);
    ImgBlt(picture, GetLevel(whole, CHUNK)
                        .Crop({corner.x, corner.y, corner.x + data.gameRect.Width(),
                               corner.y + data.gameRect.Height()}));
    return *GrImageWriteMemory("htex", picture);
}

void ListWorld(CCatalog& catalog, uint32_t world) {
    for (const EWorldMapLayer layer : {WORLD_MAP_CHUNKS, WORLD_MAP_PARCHMENT, WORLD_MAP_SATELLITE}) {
        const Coord2u grid = ConstWorldMapGetGrid(world, layer);
        for (uint32_t i = 0; i < grid.x * grid.y; ++i) {
            const Coord2u tile = {i % grid.x, i / grid.x};
            const FileId file = ConstWorldMapGetFile(world, layer, tile);
            if (catalog.Find(file)) continue;
            const WorldMapRect rect = ConstWorldMapGetTileRect(world, layer, tile);
            const char* const names[] = {"Chunk", "Parchment", "Satellite"};
            catalog.Add(file, StrPrintf("Chart/%s%u-%u-%u", names[layer], world, tile.x, tile.y),
                        [=, &catalog] {
                            if (layer == WORLD_MAP_PARCHMENT) return ChartInkTile(world, tile);
                            if (layer == WORLD_MAP_SATELLITE) return MakeSatellite(catalog, world, rect);
                            return TextureFileMake(ChartPaint(world, rect, GetChunkDensity(world, rect)),
                                                   GR_FORMAT_DXT1);
                        });
        }
    }
}

}  // namespace

void ChartListFiles(CCatalog& catalog) {
    for (const ChartPlan& plan : ChartGetPlans()) ListWorld(catalog, plan.world);
    catalog.Add(WORLD_MAP_PICTURE_ARENA, "Chart/Arena",
                [&] { return MakePlacePicture(catalog, MISSION_ARENA); });
    catalog.Add(WORLD_MAP_PICTURE_COUNTRY, "Chart/Country",
                [&] { return MakePlacePicture(catalog, MISSION_RUIN); });
}
