#include "Engine/Gr/Img/ImageFile.h"

#include "Base/File/File.h"
#include "Base/Os/Path.h"
#include "Base/Rtl/Str.h"
#include "Engine/Gr/Img/ImageFileFormats.h"
#include "Engine/Gr/Img/ImgBlt.h"
#include "Engine/Gr/Img/ImgPalette.h"

namespace {

// In the order in which they are tried.
struct Reader {
    const char* name;
    std::string_view signature;
    ImageReader* open;
};
constexpr Reader READERS[] = {
    {"texture container", "HTEX", ImgHtexOpen},
    {"texture container", "HTTX", ImgHtexOpen},
    {"DDS", "DDS ", ImgDdsOpen},
    {"BMP", "BM", ImgBmpOpen},
    {"DCX", "\xB1\x68\xDE\x3A", ImgDcxOpen},
    {"PCX", "\x0A", ImgPcxOpen},
    {"PSD", "8BPS", ImgPsdOpen},
    {"TGA", "", ImgTgaOpen},
};

struct Writer {
    std::string_view extension;
    ImageWriter* write;
    uint32_t levelsMax;
};
constexpr Writer WRITERS[] = {
    {"htex", ImgHtexWrite, IMG_MAX_LEVELS},
    {"httx", ImgHttxWrite, IMG_MAX_LEVELS},
    {"bmp", ImgBmpWrite, 1},
    {"dcx", ImgDcxWrite, IMG_MAX_LEVELS},
    {"dds", ImgDdsWrite, IMG_MAX_LEVELS},
    {"jpg", ImgJpegWrite, 1},
    {"pcx", ImgPcxWrite, 1},
    {"psd", ImgPsdWrite, 1},
    {"raw", ImgRawWrite, 1},
    {"rle", ImgBmpWriteRle, 1},
    {"tga", ImgTgaWrite, 1},
};

bool IsPaletted(EGrFormat format) { return ImgFmtClassify(format) & IMG_FMT_PALETTED; }

EGrFormat GetExpandedFormat(const ImageSource& source) {
    if (!IsPaletted(source.info.format)) return source.info.format;
    return ImgPalHasAlpha(source.palette) ? GR_FORMAT_ARGB8888 : GR_FORMAT_RGB888;
}

Result<ImageSource> Open(std::span<const std::byte> file) {
    const std::string_view text(reinterpret_cast<const char*>(file.data()), file.size());
    std::optional<Failure> failure;
    for (const Reader& reader : READERS) {
        if (!text.starts_with(reader.signature)) continue;
        auto source = reader.open(file);
        if (source) {
            source->fileFormat = reader.name;
            return source;
        }
        if (!failure) failure = Fail("%s: %s", reader.name, source.Error());
    }
    return *failure;
}

Result<CImage> DecodeFaces(const ImageSource& source, uint32_t faces) {
    CImage image(source.info.format, source.info.dims, 0, faces);
    if (IsPaletted(source.info.format)) image.GetPalette() = source.palette;
    for (uint32_t face = 0; face < faces; ++face)
        if (const auto decoded = source.decode(image.GetView(face), face); !decoded)
            return Fail("%s: %s", source.fileFormat, decoded.Error());
    return image;
}

}  // namespace

Result<GrImageInfo> GrImageGetInfo(std::span<const std::byte> file, EGrImagePalette palette) {
    const auto source = TRY(Open(file));
    GrImageInfo info = source.info;
    if (palette == GR_IMAGE_EXPAND_PALETTE) info.format = GetExpandedFormat(source);
    return info;
}

Result<GrImageFile> GrImageLoadFromMemory(std::span<const std::byte> file, EGrImagePalette palette) {
    const auto source = TRY(Open(file));
    auto image = TRY(DecodeFaces(source, 1));
    const GrImageInfo& info = source.info;
    if (palette == GR_IMAGE_KEEP_PALETTE || !IsPaletted(info.format))
        return GrImageFile{std::move(image), info.levels};

    CImage expanded(GetExpandedFormat(source), info.dims);
    ImgBlt(expanded.GetView().Sub(0, info.levels), image.GetView().Sub(0, info.levels));
    return GrImageFile{std::move(expanded), info.levels};
}

Result<GrImageFile> GrImageLoadFromFile(const FilePath& path, EGrImagePalette palette) {
    const HFile file = FileOpen(path);
    if (!file) return Fail("%s: no such file", path.GetDisplayName());
    auto image = GrImageLoadFromMemory(FileLockData(file), palette);
    if (!image) return Fail("%s: %s", path.GetDisplayName(), image.Error());
    return image;
}

Result<GrImageFile> GrImageLoadCubeFromMemory(std::span<const std::byte> file) {
    const auto source = TRY(Open(file));
    if (!source.info.isCube) return Fail("not a cube");
    auto image = TRY(DecodeFaces(source, 6));
    return GrImageFile{std::move(image), source.info.levels};
}

Result<ByteArray> GrImageWriteMemory(std::string_view name, const ImgConstView& image) {
    ASSERT(image.levels && (image.palette || !IsPaletted(image.format)));
    std::string_view extension = PathGetExtension(name);
    if (extension.empty()) extension = name;
    if (extension.starts_with('.')) extension.remove_prefix(1);
    for (const Writer& writer : WRITERS) {
        if (StrCmpI(writer.extension, extension)) continue;
        if (image.levels > writer.levelsMax)
            return Fail("%s files hold one level, not %u", writer.extension, image.levels);
        return writer.write(image);
    }
    return Fail("no image format has the extension \"%s\"", extension);
}

Result<void> GrImageWriteFile(const std::string& path, const ImgConstView& image) {
    const auto file = GrImageWriteMemory(path, image);
    if (!file) return Fail("%s: %s", path, file.Error());
    return FileWrite(FilePath::FromDisk(path), *file);
}
