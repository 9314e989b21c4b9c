#include "Engine/Gr/Img/ImageFileFormats.h"

Result<Coord2u> ImageCheckDims(uint32_t width, uint32_t height) {
    const Coord2u dims{width, height};
    if (!ImgDimsAreValid(dims))
        return Fail("%u x %u pixels, where a side has 1 to %u", width, height, IMG_MAX_DIMENSION);
    if (uint64_t(width) * height > IMG_FILE_MAX_PIXELS)
        return Fail("%u x %u pixels, where a file has at most %u", width, height, IMG_FILE_MAX_PIXELS);
    return dims;
}

Failure ImageFormatFailure(const char* file, EGrFormat format) {
    return Fail("%s files don't hold %s images", file, ImgFmtGetName(format));
}

uint32_t ImageGetRowCount(const ImgConstView& image, uint32_t level) {
    const uint32_t blockRows = ImgFmtGetBlockDims(image.format).y;
    return (ImgCalcLevelDims(image.dims, level).y + blockRows - 1) / blockRows;
}

bool ImageReadLevel(ByteCursor& file, const ImgView& image, uint32_t level) {
    const uint32_t rows = ImageGetRowCount(image, level);
    for (uint32_t i = 0; i < rows; ++i) {
        const auto row = ImageGetRow(image, i, level);
        const auto bytes = file.ReadBytes(row.size());
        if (!bytes) return false;
        std::memcpy(row.data(), bytes->data(), row.size());
    }
    return true;
}

void ImageWriteLevel(ByteWriter& file, const ImgConstView& image, uint32_t level) {
    const uint32_t rows = ImageGetRowCount(image, level);
    for (uint32_t row = 0; row < rows; ++row) file.WriteBytes(ImageGetRow(image, row, level));
}

uint32_t ImageGetFourCC(EGrFormat format) {
    ASSERT(ImgFmtClassify(format) & IMG_FMT_COMPRESSED);
    uint32_t fourCC;
    std::memcpy(&fourCC, ImgFmtGetName(format), sizeof(fourCC));
    return fourCC;
}

EGrFormat ImageFindFourCC(uint32_t fourCC) {
    for (uint8_t id = GR_FORMAT_DXT1; id <= GR_FORMAT_DXTN; ++id)
        if (ImageGetFourCC(static_cast<EGrFormat>(id)) == fourCC) return static_cast<EGrFormat>(id);
    return GR_FORMATS;
}

// Nothing but the pixels, for whoever knows their format and dimensions.
Result<ByteArray> ImgRawWrite(const ImgConstView& image) {
    if (ImgFmtClassify(image.format) & IMG_FMT_PALETTED) return ImageFormatFailure("raw", image.format);
    ByteWriter file;
    ImageWriteLevel(file, image, 0);
    return file.Take();
}
