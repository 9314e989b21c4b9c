// The files of the terrain's tiles. A tile arrives as a DXT3 texture of 256 x 256. Its prepared form has two
// things appended: the sixteen cells that far chunks are put together from, and one colour that stands for
// it. Any thread.
#pragma once

#include "Base/File/File.h"
#include "Engine/Gr/Img/Image.h"
#include "Engine/Gr/Img/ImgDxt.h"

constexpr uint32_t TRN_CELL_TEXELS = 32;  // a side; the cell image has four by four of them
constexpr uint32_t TRN_CELL_LEVELS = 4;

struct TrnDxt3Block {
    uint64_t alpha;
    ImgDxtColor color;
};

struct TrnTileImages {
    CImage texture;  // DXT3, with all levels
    CImage cells;    // DXT3
    uint16_t color;  // RGB 565
};

// Makes the prepared form.
Result<ByteArray> TrnTexFileBloat(std::span<const std::byte> texture);
// Reads the prepared form.
Result<TrnTileImages> TrnTexFileRead(std::span<const std::byte> prepared);

// Waits for the file, and prepares and stores it when nobody has yet. One that is of no use is logged, and
// gives the solid tile.
TrnTileImages TrnTexTileCreate(const FilePath& path, const HFile& file);
// Opaque white.
TrnTileImages TrnTexTileCreateSolid();

// All levels of a DXT3 image in one colour, RGB 565.
void TrnTexTileFill(CImage& image, bool isOpaque, uint16_t color);
// DXT3 from the first level of an ARGB 8888 image; 0 levels are all. Unlike other textures a tile keeps its
// colour where it is transparent, since that shows when it is the base.
CImage TrnTexTileEncode(const ImgConstView& pixels, uint32_t levels = 0);
