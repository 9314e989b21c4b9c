// DDS files, surfaces as a GPU has them: any pixel format that masks or four letters describe, whole mip
// chains, and cubes. Pixels are copied, never converted.
#include "Engine/Gr/Img/ImageFileFormats.h"

namespace {

struct PixelFormat {
    uint32_t size, flags, fourCC, bits, red, green, blue, alpha;  // luminance stands in `red`
};
struct DdsHeader {  // after the signature
    uint32_t size, flags, height, width, pitchOrSize, depth, mipCount, reserved[11];
    PixelFormat pixels;
    uint32_t caps, caps2, reserved2[3];
};
static_assert(sizeof(PixelFormat) == 32 && sizeof(DdsHeader) == 124);

constexpr uint32_t SIGNATURE_SIZE = 4;
constexpr uint32_t OLD_HEADER_SIZE = 120;
constexpr uint32_t CUBE_FACES = 6;

enum EHeaderFlags : uint32_t {
    HAS_CAPS = 0x1,
    HAS_DIMS = 0x6,
    HAS_PITCH = 0x8,
    HAS_PIXEL_FORMAT = 0x1000,
    HAS_MIP_COUNT = 0x20000,
    HAS_LINEAR_SIZE = 0x80000,
};
enum EPixelFlags : uint32_t {
    PIXELS_ALPHA = 0x1,
    PIXELS_ALPHA_ONLY = 0x2,
    PIXELS_FOURCC = 0x4,
    PIXELS_RGB = 0x40,
    PIXELS_LUMINANCE = 0x20000,
    PIXELS_BUMP = 0x80000,
};
enum ECaps : uint32_t {
    CAPS_TEXTURE = 0x1000,
    CAPS_MIPS = 0x400008,
    CAPS2_CUBE = 0x200,
    CAPS2_CUBE_FACES = 0xFC00,
    CAPS2_VOLUME = 0x200000,
};

EGrFormat FindDdsFormat(const PixelFormat& pixels) {
    if (pixels.flags & PIXELS_FOURCC) return ImageFindFourCC(pixels.fourCC);
    if (pixels.flags & PIXELS_BUMP)
        return pixels.bits == 16 && pixels.red == 0xFF && pixels.green == 0xFF00 ? GR_FORMAT_VU88
                                                                                 : GR_FORMATS;
    const bool luminance = pixels.flags & PIXELS_LUMINANCE;
    const bool hasRed = !(pixels.flags & PIXELS_ALPHA_ONLY);
    const bool hasColor = hasRed && !luminance;
    const bool hasAlpha = pixels.flags & (PIXELS_ALPHA | PIXELS_ALPHA_ONLY);
    return ImgFmtFindByMasks({hasColor ? pixels.blue : 0, hasColor ? pixels.green : 0,
                              hasRed ? pixels.red : 0, hasAlpha ? pixels.alpha : 0},
                             luminance, pixels.bits);
}

uint64_t CalcChainSize(const GrImageInfo& info, uint32_t levels) {
    uint64_t size = 0;
    for (uint32_t level = 0; level < levels; ++level) size += ImgCalcLevelSize(info.format, info.dims, level);
    return size;
}

// How the header names the format; size 0 when it can't.
PixelFormat DescribeFormat(EGrFormat format) {
    const uint32_t flags = ImgFmtClassify(format);
    PixelFormat pixels{sizeof(PixelFormat), 0, 0, 0, 0, 0, 0, 0};
    if (flags & IMG_FMT_COMPRESSED) {
        pixels.flags = PIXELS_FOURCC;
        pixels.fourCC = ImageGetFourCC(format);
        return pixels;
    }
    if (format == GR_FORMAT_VU88) {
        pixels.flags = PIXELS_BUMP;
    } else {
        if (!(flags & (IMG_FMT_PACKED_COLOR | IMG_FMT_PACKED_LUMINANCE))) return {};
        if (flags & IMG_FMT_LUMINANCE) pixels.flags |= PIXELS_LUMINANCE;
        if (flags & IMG_FMT_COLOR) pixels.flags |= PIXELS_RGB;
        if (flags & IMG_FMT_ALPHA) pixels.flags |= pixels.flags ? PIXELS_ALPHA : PIXELS_ALPHA_ONLY;
    }
    const ImgFmtMasks masks = ImgFmtGetMasks(format);
    pixels.bits = ImgFmtGetBits(format);
    pixels.red = masks.red;
    pixels.green = masks.green;
    pixels.blue = masks.blue;
    pixels.alpha = masks.alpha;
    return pixels;
}

}  // namespace

Result<ImageSource> ImgDdsOpen(std::span<const std::byte> file) {
    ByteCursor cursor(file);
    const auto header = cursor.Skip(SIGNATURE_SIZE) ? cursor.Read<DdsHeader>() : std::nullopt;
    if (!header) return Fail("header cut short");
    const uint32_t needed = HAS_DIMS | HAS_PIXEL_FORMAT;
    if ((header->size != OLD_HEADER_SIZE && header->size < sizeof(DdsHeader)) ||
        (header->flags & needed) != needed || header->pixels.size != sizeof(PixelFormat) ||
        !(header->pixels.flags & PIXELS_FOURCC) != !header->pixels.fourCC)
        return Fail("unknown header");
    const auto dims = TRY(ImageCheckDims(header->width, header->height));

    ImageSource source;
    GrImageInfo& info = source.info;
    info.dims = dims;
    info.format = FindDdsFormat(header->pixels);
    if (info.format == GR_FORMATS) return Fail("unknown pixel format");
    info.isCube = header->caps2 & CAPS2_CUBE;
    if (info.isCube && (header->caps2 & CAPS2_CUBE_FACES) != CAPS2_CUBE_FACES)
        return Fail("cube without all its faces");

    const uint32_t announced = header->flags & HAS_MIP_COUNT ? header->mipCount : 1;
    if (!announced) return Fail("no levels");
    info.levels = std::min(announced, ImgCalcLevelCount(info.dims));
    // The second level of a volume stands behind all slices of the first.
    if (header->caps2 & CAPS2_VOLUME) info.levels = 1;
    const uint64_t dataStart = uint64_t(SIGNATURE_SIZE) + header->size;
    if (!cursor.Seek(dataStart)) return Fail("header cut short");
    if (info.isCube) {
        // One missing level would shift all further faces.
        if (announced > info.levels || CUBE_FACES * CalcChainSize(info, info.levels) > cursor.Remaining())
            return Fail("cube cut short");
    } else {
        while (info.levels && CalcChainSize(info, info.levels) > cursor.Remaining()) --info.levels;
        if (!info.levels) return Fail("pixels cut short");
    }

    source.decode = [cursor, info](const ImgView& image, uint32_t face) -> Result<void> {
        ByteCursor data = cursor;
        data.Skip(face * CalcChainSize(info, info.levels));
        for (uint32_t level = 0; level < info.levels; ++level)
            if (!ImageReadLevel(data, image, level)) return Fail("pixels cut short");
        return {};
    };
    return source;
}

Result<ByteArray> ImgDdsWrite(const ImgConstView& image) {
    DdsHeader header{};
    header.size = sizeof(header);
    header.flags = HAS_CAPS | HAS_DIMS | HAS_PIXEL_FORMAT;
    header.height = image.dims.y;
    header.width = image.dims.x;
    header.pixels = DescribeFormat(image.format);
    header.caps = CAPS_TEXTURE;
    if (!header.pixels.size) return ImageFormatFailure("DDS", image.format);
    if (header.pixels.flags & PIXELS_FOURCC) {
        header.flags |= HAS_LINEAR_SIZE;
        header.pitchOrSize = static_cast<uint32_t>(ImgCalcLevelSize(image.format, image.dims, 0));
    } else {
        header.flags |= HAS_PITCH;
        header.pitchOrSize = ImgCalcStride(image.format, image.dims.x);
    }
    if (image.levels > 1) {
        header.flags |= HAS_MIP_COUNT;
        header.mipCount = image.levels;
        header.caps |= CAPS_MIPS;
    }

    ByteWriter file;
    file.WriteBytes(std::as_bytes(std::span("DDS ", SIGNATURE_SIZE)));
    file.Write(header);
    for (uint32_t level = 0; level < image.levels; ++level) ImageWriteLevel(file, image, level);
    return file.Take();
}
