// The file formats behind ImageFile.h, which alone includes this. A reader opens a file that starts with its
// format's signature: it checks the header against the cap on dimensions and against the length, and says
// what the file holds. Only then is an image made, into which the file decodes itself.
#pragma once

#include <functional>

#include "Base/Rtl/ByteCursor.h"
#include "Engine/Gr/Img/ImageFile.h"

struct ImageSource {
    GrImageInfo info;
    ImgPalette palette;           // of a paletted format
    const char* fileFormat = "";  // for messages; the door fills it in
    // Fills the info's levels. The view has the info's format and dimensions; only cubes have further faces
    // than 0. Borrows the file.
    std::function<Result<void>(const ImgView& image, uint32_t face)> decode;
};

using ImageReader = Result<ImageSource>(std::span<const std::byte> file);
ImageReader ImgHtexOpen, ImgDdsOpen, ImgBmpOpen, ImgDcxOpen, ImgPcxOpen, ImgPsdOpen, ImgTgaOpen;

using ImageWriter = Result<ByteArray>(const ImgConstView& image);
ImageWriter ImgHtexWrite, ImgHttxWrite, ImgDdsWrite, ImgBmpWrite, ImgBmpWriteRle, ImgDcxWrite, ImgPcxWrite,
    ImgPsdWrite, ImgTgaWrite, ImgJpegWrite, ImgRawWrite;

// Every reader passes its header's numbers through here before it computes with them.
Result<Coord2u> ImageCheckDims(uint32_t width, uint32_t height);
Failure ImageFormatFailure(const char* file, EGrFormat format);

// One row of pixels, or of blocks, without padding.
template <class Byte>
std::span<Byte> ImageGetRow(const TImgView<Byte>& image, uint32_t row, uint32_t level = 0) {
    return {image.bits[level] + image.strides[level] * static_cast<ptrdiff_t>(row),
            ImgCalcStride(image.format, ImgCalcLevelDims(image.dims, level).x)};
}
uint32_t ImageGetRowCount(const ImgConstView& image, uint32_t level = 0);
// A whole level: its rows from the top down, without padding. False when the file ends before it.
bool ImageReadLevel(ByteCursor& file, const ImgView& image, uint32_t level);
void ImageWriteLevel(ByteWriter& file, const ImgConstView& image, uint32_t level);

// The four letters by which files know block formats.
uint32_t ImageGetFourCC(EGrFormat format);
EGrFormat ImageFindFourCC(uint32_t fourCC);

constexpr uint32_t ImageOpaque(std::byte red, std::byte green, std::byte blue) {
    return 0xFF000000 | static_cast<uint32_t>(red) << 16 | static_cast<uint32_t>(green) << 8 |
           static_cast<uint32_t>(blue);
}
