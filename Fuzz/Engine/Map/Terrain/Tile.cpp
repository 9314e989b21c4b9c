#include "Engine/Map/Terrain/Make/TrnBlend.h"
#include "Fuzz/Fuzz.h"
#include "Sandbox/Content/Land/TerrainWriter.h"

// A tile's file as it is downloaded or as it is prepared, and a chunk that is covered with it.
void FuzzInput(std::span<const std::byte> input) {
    Result<TrnTileImages> images = TrnTexFileRead(input);
    if (!images) {
        const Result<ByteArray> prepared = TrnTexFileBloat(input);
        if (!prepared) return;
        images = *TrnTexFileRead(*prepared);
    }
    TrnChunkLayers layers;
    for (uint8_t cell = 0; TrnLayers & square : layers)
        square = {{{{0, 2}, {0, uint8_t(cell++ % TRN_CELL_COUNT)}}}, 2};
    const CTrnTileCells cells(images->cells);
    CImage color = TrnBlendCreateImage(TRN_CELL_LEVELS - 1);
    TrnBlendLevel({&cells, 1}, layers, TRN_CELL_LEVELS - 1, color);
    TrnBlendMips(color);
}

std::vector<ByteArray> FuzzSeeds() {
    CImage pixels(GR_FORMAT_ARGB8888, {TRN_TILE_TEXELS, TRN_TILE_TEXELS}, 1);
    for (size_t i = 0; std::byte & value : pixels.GetBits()) value = static_cast<std::byte>(i++ / 4096 * 5);
    const ByteArray file = TerrainWriteTile(pixels);
    return {file, *TrnTexFileBloat(file)};
}
