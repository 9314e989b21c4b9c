// PCX files hold one image of 8 bits a plane in runs. A DCX file is a table of them; here they are the levels
// of one image.
#include "Engine/Gr/Img/ImageFileFormats.h"

namespace {

struct PcxHeader {
    uint8_t manufacturer, version, encoding, bitsPerPlane;
    uint16_t minX, minY, maxX, maxY, resolutionX, resolutionY;
    std::byte palette[48];
    uint8_t reserved, planes;
    uint16_t bytesPerLine, paletteInfo;
    std::byte rest[58];
};
static_assert(sizeof(PcxHeader) == 128);

constexpr std::byte PALETTE_MARKER{12};
constexpr size_t PALETTE_SIZE = 768;
constexpr size_t FOOTER_SIZE = PALETTE_SIZE + 1;
constexpr uint8_t RUN = 0xC0;  // set in a byte that counts
constexpr uint32_t RUN_MAX = 63;

constexpr uint32_t DCX_SIGNATURE = 0x3ADE68B1;
constexpr uint32_t DCX_PAGES_MAX = 1024;

// Every `step`th byte of the row. Missing bytes are zeros.
void DecodePlane(ByteCursor& runs, std::span<std::byte> row, size_t first, size_t step) {
    const auto read = [&] { return runs.Read<uint8_t>(); };
    for (size_t at = first; at < row.size();) {
        const auto byte = read();
        if (!byte) {
            for (; at < row.size(); at += step) row[at] = {};
            return;
        }
        uint32_t count = 1;
        auto value = static_cast<std::byte>(*byte);
        if (*byte >= RUN) {
            count = *byte - RUN;
            value = static_cast<std::byte>(read().value_or(0));
        }
        for (; count && at < row.size(); --count, at += step) row[at] = value;
    }
}

void EncodePlane(ByteWriter& runs, std::span<const std::byte> row, size_t first, size_t step) {
    for (size_t at = first; at < row.size();) {
        const std::byte value = row[at];
        uint8_t count = 0;
        for (; at < row.size() && row[at] == value && count < RUN_MAX; at += step) ++count;
        if (count > 1 || value >= std::byte(RUN)) runs.Write(static_cast<uint8_t>(RUN | count));
        runs.Write(value);
    }
}

// Strictly rising offsets behind the table, which a zero ends unless it is full.
Result<TArray<uint32_t>> ReadPageOffsets(std::span<const std::byte> file) {
    ByteCursor cursor(file);
    cursor.Skip(sizeof(DCX_SIGNATURE));
    TArray<uint32_t> offsets;
    while (offsets.Count() < DCX_PAGES_MAX) {
        const auto offset = cursor.Read<uint32_t>();
        if (!offset) return Fail("page table cut short");
        if (!*offset) break;
        if (!offsets.IsEmpty() && *offset <= offsets.Top()) return Fail("pages out of order");
        offsets.Add(*offset);
    }
    const uint64_t tableEnd = sizeof(DCX_SIGNATURE) + 4 * offsets.Count();
    if (offsets.IsEmpty() || offsets[0] < tableEnd || offsets.Top() > file.size())
        return Fail("pages outside the file");
    return offsets;
}

}  // namespace

Result<ImageSource> ImgPcxOpen(std::span<const std::byte> file) {
    ByteCursor cursor(file);
    const auto header = cursor.Read<PcxHeader>();
    if (!header) return Fail("header cut short");
    if (header->manufacturer != 10 || header->version < 5 || header->encoding != 1 || header->reserved)
        return Fail("unknown version");
    if (header->maxX < header->minX || header->maxY < header->minY) return Fail("no pixels");
    const auto dims = TRY(ImageCheckDims(header->maxX - header->minX + 1u, header->maxY - header->minY + 1u));
    if (header->bitsPerPlane != 8 || (header->planes != 1 && header->planes != 3) ||
        (header->paletteInfo != 1 && header->paletteInfo != 2))
        return Fail("%u planes of %u bits with palette type %u", header->planes, header->bitsPerPlane,
                    header->paletteInfo);
    if (header->bytesPerLine != dims.x) return Fail("padded lines");

    ImageSource source;
    source.info.dims = dims;
    source.info.format = header->planes == 3        ? GR_FORMAT_RGB888
                         : header->paletteInfo == 1 ? GR_FORMAT_P8
                                                    : GR_FORMAT_L8;
    const bool paletted = source.info.format == GR_FORMAT_P8;
    const size_t footer = paletted ? FOOTER_SIZE : 0;
    // Complete lines of runs may be shorter than this, but no writer makes such files.
    if (cursor.Remaining() < uint64_t(header->planes) * dims.y + footer) return Fail("pixels cut short");
    const auto runs = *cursor.ReadBytes(cursor.Remaining() - footer);
    const auto palette = *cursor.ReadBytes(footer);
    if (paletted) {
        if (palette[0] != PALETTE_MARKER) return Fail("no palette");
        for (size_t i = 0; i < source.palette.size(); ++i) {
            const auto color = palette.subspan(1 + i * 3, 3);
            source.palette[i] = ImageOpaque(color[0], color[1], color[2]);
        }
    }
    source.decode = [=](const ImgView& image, uint32_t) -> Result<void> {
        ByteCursor rest(runs);
        const size_t pixelBytes = ImgFmtGetBits(image.format) / 8;
        for (uint32_t y = 0; y < image.dims.y; ++y)
            for (size_t plane = pixelBytes; plane-- > 0;)
                DecodePlane(rest, ImageGetRow(image, y), plane, pixelBytes);
        return {};
    };
    return source;
}

Result<ByteArray> ImgPcxWrite(const ImgConstView& image) {
    const EGrFormat format = image.format;
    if (format != GR_FORMAT_RGB888 && format != GR_FORMAT_L8 && format != GR_FORMAT_P8)
        return ImageFormatFailure("PCX", format);

    const auto pixelBytes = static_cast<uint8_t>(ImgFmtGetBits(format) / 8);
    const auto width = static_cast<uint16_t>(image.dims.x);
    PcxHeader header{};
    header.manufacturer = 10;
    header.version = 5;
    header.encoding = 1;
    header.bitsPerPlane = 8;
    header.maxX = static_cast<uint16_t>(width - 1);
    header.maxY = static_cast<uint16_t>(image.dims.y - 1);
    header.resolutionX = header.resolutionY = 72;
    header.planes = pixelBytes;
    header.bytesPerLine = width;
    header.paletteInfo = format == GR_FORMAT_L8 ? 2 : 1;

    ByteWriter footer;
    if (pixelBytes == 1) {
        footer.Write(PALETTE_MARKER);
        for (uint32_t i = 0; i < 256; ++i) {
            const uint32_t color = format == GR_FORMAT_P8 ? (*image.palette)[i] : i * 0x10101;
            footer.Write(std::array{static_cast<uint8_t>(color >> 16), static_cast<uint8_t>(color >> 8),
                                    static_cast<uint8_t>(color)});
        }
        std::ranges::copy(footer.Bytes().last(sizeof(header.palette)), header.palette);
    }

    ByteWriter file;
    file.Write(header);
    for (uint32_t y = 0; y < image.dims.y; ++y)
        for (size_t plane = pixelBytes; plane-- > 0;)
            EncodePlane(file, ImageGetRow(image, y), plane, pixelBytes);
    file.WriteBytes(footer.Bytes());
    return file.Take();
}

Result<ImageSource> ImgDcxOpen(std::span<const std::byte> file) {
    const auto offsets = TRY(ReadPageOffsets(file));

    ImageSource source;
    TArray<ImageSource> pages;
    for (size_t i = 0; i < offsets.Count(); ++i) {
        const size_t end = i + 1 < offsets.Count() ? (offsets)[i + 1] : file.size();
        auto page = ImgPcxOpen(file.subspan((offsets)[i], end - (offsets)[i]));
        if (!page) return Fail("page %u: %s", i + 1, page.Error());
        if (!i) source = *page;
        if (page->info.format != source.info.format ||
            page->info.dims != ImgCalcLevelDims(source.info.dims, static_cast<uint32_t>(i)))
            return Fail("page %u isn't half as large as the one before", i + 1);
        pages.Add(*std::move(page));
    }
    // Pages below a full chain could only repeat its last pixel.
    const auto levels =
        static_cast<uint32_t>(std::min<size_t>(pages.Count(), ImgCalcLevelCount(source.info.dims)));
    source.info.levels = levels;
    source.decode = [=](const ImgView& image, uint32_t) -> Result<void> {
        for (uint32_t level = 0; level < levels; ++level) TRY(pages[level].decode(image.Sub(level, 1), 0));
        return {};
    };
    return source;
}

Result<ByteArray> ImgDcxWrite(const ImgConstView& image) {
    ByteWriter file;
    file.Write(DCX_SIGNATURE);
    const size_t table = file.Position();
    for (uint32_t i = 0; i <= image.levels; ++i) file.Write(uint32_t(0));
    for (uint32_t level = 0; level < image.levels; ++level) {
        const auto page = TRY(ImgPcxWrite(image.Sub(level, 1)));
        file.Patch(table + 4 * level, static_cast<uint32_t>(file.Position()));
        file.WriteBytes(page);
    }
    return file.Take();
}
