// The door through which everyone loads and writes images. Loading knows a file's format by its contents:
// texture containers, DDS, BMP, DCX, PCX, PSD and TGA. Writing goes by the extension of a name: htex, httx,
// bmp, rle, dcx, dds, jpg, pcx, psd, raw and tga. Nothing is kept between calls, and any thread may call.
//
//     const GrImageFile picture = TRY(GrImageLoadFromFile(path));
//     ImgBlt(texture, picture);                             // the levels that the file has
//     ImgMipGenerate(picture.image, picture.levels);        // the levels that the file doesn't have
#pragma once

#include <string>
#include <string_view>

#include "Base/File/FilePath.h"
#include "Base/Rtl/Array.h"
#include "Base/Rtl/Result.h"
#include "Engine/Gr/Img/Image.h"

// A few bytes can hold a large image of one colour, so that some small files could take all memory. This is
// several times what the largest textures and maps have.
constexpr uint32_t IMG_FILE_MAX_PIXELS = 4096 * 4096;

struct GrImageInfo {
    EGrFormat format = GR_FORMATS;
    Coord2u dims{};
    uint32_t levels = 1;  // that the file holds, from the largest down
    bool isCube = false;  // has all six faces
};

// The chain has room for all its levels; the file filled the first ones, which this is a view of by itself.
struct GrImageFile {
    CImage image;
    uint32_t levels;

    operator ImgConstView() const { return image.GetView().Sub(0, levels); }
};

// What becomes of images with a palette: true colour, with alpha when some entry isn't opaque, or P 8.
enum EGrImagePalette : uint8_t { GR_IMAGE_EXPAND_PALETTE, GR_IMAGE_KEEP_PALETTE };

// What loading would give, without decoding any pixel.
Result<GrImageInfo> GrImageGetInfo(std::span<const std::byte> file,
                                   EGrImagePalette palette = GR_IMAGE_EXPAND_PALETTE);
Result<GrImageFile> GrImageLoadFromMemory(std::span<const std::byte> file,
                                          EGrImagePalette palette = GR_IMAGE_EXPAND_PALETTE);
// Waits until the file is read.
Result<GrImageFile> GrImageLoadFromFile(const FilePath& path,
                                        EGrImagePalette palette = GR_IMAGE_EXPAND_PALETTE);
// Only a DDS file can hold a cube; the image has six faces.
Result<GrImageFile> GrImageLoadCubeFromMemory(std::span<const std::byte> file);

// The name is a path or a bare extension. Writes all levels of the view; formats that hold only one refuse
// more, so pass `view.Sub(0, 1)` to them.
Result<ByteArray> GrImageWriteMemory(std::string_view name, const ImgConstView& image);
Result<void> GrImageWriteFile(const std::string& path, const ImgConstView& image);
