#include "Engine/Map/Terrain/Make/TrnTexFile.h"

#include "Base/Rtl/Log.h"
#include "Base/Services/Riff.h"
#include "Engine/Gr/Img/ImageFile.h"
#include "Engine/Gr/Img/ImgBlt.h"
#include "Engine/Gr/Img/ImgFlip.h"
#include "Engine/Gr/Img/ImgMip.h"
#include "Engine/Map/Terrain/Make/TrnTileLayers.h"

namespace {

constexpr uint32_t CHUNK_CELLS = 1, CHUNK_COLOR = 2;
constexpr uint32_t CELL_IMAGE_TEXELS = 4 * TRN_CELL_TEXELS;
constexpr uint32_t CELL_SOURCE_LEVEL = 2;  // where a quadrant is as large as a cell
constexpr uint32_t OPAQUE = 0xFF000000;

struct Trailer {
    uint32_t textureSize;
    uint32_t zero = 0;
    uint32_t code = 'H' << 24 | 'T' << 16 | 'T' << 8 | 'X';
};

std::optional<Trailer> FindTrailer(std::span<const std::byte> file) {
    if (file.size() < sizeof(Trailer)) return {};
    const Trailer trailer = *ByteCursor(file.last(sizeof(Trailer))).Read<Trailer>();
    if (trailer.zero || trailer.code != Trailer{}.code) return {};
    return trailer;
}

std::span<uint32_t> GetPixels(CImage& image, uint32_t level = 0) {
    return {reinterpret_cast<uint32_t*>(image.GetBits(level).data()), image.GetBits(level).size() / 4};
}

CImage Decode(const ImgConstView& image) {
    CImage pixels(GR_FORMAT_ARGB8888, image.dims, 1);
    ImgBlt(pixels, image);
    return pixels;
}

// A DXT3 square, with the levels that the file lacks.
Result<CImage> ReadImage(std::span<const std::byte> bytes, uint32_t side, uint32_t levels) {
    const GrImageInfo info = TRY(GrImageGetInfo(bytes));
    if (info.format != GR_FORMAT_DXT3 || info.dims != Coord2u{side, side})
        return Fail("a tile's image isn't DXT3 of %u x %u", side, side);
    GrImageFile file = TRY(GrImageLoadFromMemory(bytes));
    if (file.levels < levels) {
        const CImage made = TrnTexTileEncode(Decode(file), levels);
        ImgBlt(file.image.GetView().Sub(file.levels), made.GetView().Sub(file.levels));
    }
    return std::move(file.image);
}

Result<CImage> ReadTexture(std::span<const std::byte> bytes) {
    return ReadImage(bytes, TRN_TILE_TEXELS, std::bit_width(TRN_TILE_TEXELS));
}

TRect<uint32_t> GetCellRect(uint32_t index, uint32_t columns) {
    const Coord2u origin = Coord2u{index % columns, index / columns} * TRN_CELL_TEXELS;
    return {origin.x, origin.y, origin.x + TRN_CELL_TEXELS, origin.y + TRN_CELL_TEXELS};
}

CImage MakeCells(const CImage& texture) {
    CImage cells(GR_FORMAT_ARGB8888, {CELL_IMAGE_TEXELS, CELL_IMAGE_TEXELS}, 1);
    const ImgConstView source = texture.GetView().Sub(CELL_SOURCE_LEVEL, 1);
    const auto draw = [&](uint32_t cell, TrnQuadrant quadrant, uint32_t flags) {
        CImage pixels = Decode(source.Crop(GetCellRect(quadrant.index, 2)));
        if (quadrant.isTurned) ImgFlip(pixels, IMG_FLIP_HORIZONTAL | IMG_FLIP_VERTICAL);
        ImgBlt(cells.GetView().Crop(GetCellRect(cell, 4)), pixels, flags);
    };
    for (uint32_t cell = 0; cell < TRN_CELL_COUNT; ++cell) {
        draw(cell, TRN_CELLS[cell].first, 0);
        if (TRN_CELLS[cell].second) draw(cell, *TRN_CELLS[cell].second, GR_BLT_BLEND);
    }
    CImage encoded = TrnTexTileEncode(cells, TRN_CELL_LEVELS);
    // Where one quadrant is all, its blocks are taken as they are.
    for (uint32_t cell = 0; cell < TRN_CELL_COUNT; ++cell) {
        const auto& [quadrant, second] = TRN_CELLS[cell];
        if (second) continue;
        const ImgView blocks = encoded.GetView().Sub(0, 1).Crop(GetCellRect(cell, 4));
        ImgBlt(blocks, source.Crop(GetCellRect(quadrant.index, 2)));
        if (quadrant.isTurned) ImgFlip(blocks, IMG_FLIP_HORIZONTAL | IMG_FLIP_VERTICAL);
    }
    return encoded;
}

uint16_t GetColor(const CImage& texture) {
    CImage smallest = Decode(texture.GetView().Sub(texture.GetLevels() - 1));
    return static_cast<uint16_t>(
        ImgFmtConvertPixel(GR_FORMAT_RGB565, GR_FORMAT_ARGB8888, GetPixels(smallest)[0]));
}

CImage MakeWhite(uint32_t side, uint32_t levels) {
    CImage image(GR_FORMAT_DXT3, {side, side}, levels);
    TrnTexTileFill(image, true, 0xFFFF);
    return image;
}

Result<TrnTileImages> Load(const FilePath& path, std::span<const std::byte> bytes) {
    if (bytes.empty() || FindTrailer(bytes)) return TrnTexFileRead(bytes);
    LogPrintf(LOG_PERF, "Bloating terrain texture: '%s'", path.GetDisplayName());
    const ByteArray prepared = TRY(TrnTexFileBloat(bytes));
    // Unstored, it only has to be prepared again next time.
    if (const Result<void> stored = FileWrite(path, prepared); !stored) LogWrite(LOG_PERF, stored.Error());
    return TrnTexFileRead(prepared);
}

}  // namespace

void TrnTexTileFill(CImage& image, bool isOpaque, uint16_t color) {
    const TrnDxt3Block block = {isOpaque ? ~uint64_t{0} : 0, {color, 0, 0}};
    for (uint32_t level = 0; level < image.GetLevels(); ++level)
        for (auto bits = image.GetBits(level); !bits.empty(); bits = bits.subspan(sizeof(block)))
            std::memcpy(bits.data(), &block, sizeof(block));
}

CImage TrnTexTileEncode(const ImgConstView& pixels, uint32_t levels) {
    CImage colors(GR_FORMAT_ARGB8888, pixels.dims, levels), alphas(GR_FORMAT_ARGB8888, pixels.dims, levels);
    ImgBlt(colors, pixels.Sub(0, 1));
    ImgBlt(alphas, pixels.Sub(0, 1));
    for (uint32_t& pixel : GetPixels(colors)) pixel |= OPAQUE;
    ImgMipGenerate(colors, 1);
    ImgMipGenerate(alphas, 1);

    CImage image(GR_FORMAT_DXT3, pixels.dims, levels);
    ImgBlt(image, colors);
    ImgBlt(image, alphas, GR_BLT_PRESERVE_DEST_RGB);
    return image;
}

Result<ByteArray> TrnTexFileBloat(std::span<const std::byte> bytes) {
    const CImage texture = TRY(ReadTexture(bytes));
    const uint16_t color = GetColor(texture);
    CRiffWriter riff(RIFF_TYPE_TERRAIN_TEXTURE);
    riff.Set(CHUNK_CELLS, TRY(GrImageWriteMemory("dds", MakeCells(texture))));
    riff.Set(CHUNK_COLOR, ByteArray(std::as_bytes(std::span(&color, 1))));

    ByteWriter writer;
    writer.WriteBytes(TRY(GrImageWriteMemory("httx", texture)));
    const Trailer trailer = {static_cast<uint32_t>(writer.Position())};
    writer.WriteBytes(riff.Save());
    writer.Write(trailer);
    return writer.Take();
}

Result<TrnTileImages> TrnTexFileRead(std::span<const std::byte> prepared) {
    const Trailer trailer = TRY_OR(FindTrailer(prepared), "the tile isn't prepared");
    prepared = prepared.first(prepared.size() - sizeof(Trailer));
    if (trailer.textureSize > prepared.size()) return Fail("the tile is cut short");
    const CRiffReader riff = TRY(CRiffReader::Open(prepared.subspan(trailer.textureSize)));
    const auto color = riff.Find(CHUNK_COLOR);
    if (color.size() != sizeof(uint16_t)) return Fail("the tile has no colour");

    CImage texture = TRY(ReadTexture(prepared.first(trailer.textureSize)));
    CImage cells = TRY(ReadImage(riff.Find(CHUNK_CELLS), CELL_IMAGE_TEXELS, TRN_CELL_LEVELS));
    return TrnTileImages{std::move(texture), std::move(cells), *ByteCursor(color).Read<uint16_t>()};
}

TrnTileImages TrnTexTileCreate(const FilePath& path, const HFile& file) {
    if (Result<TrnTileImages> images = Load(path, FileLockData(file))) return *std::move(images);
    LogPrintf(LOG_ERROR, "Terrain texture '%s' failed to load.Solid texture substituted.",
              path.GetDisplayName());
    return TrnTexTileCreateSolid();
}

TrnTileImages TrnTexTileCreateSolid() {
    return {MakeWhite(TRN_TILE_TEXELS, 0), MakeWhite(CELL_IMAGE_TEXELS, TRN_CELL_LEVELS), 0xFFFF};
}
