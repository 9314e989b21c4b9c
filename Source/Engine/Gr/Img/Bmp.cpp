// BMP files, with RLE8: 8, 16, 24 and 32 bits a pixel, the pixels plain or described by masks, and 8 bits in
// runs. Rows stand from the bottom up.
#include "Base/Rtl/Math.h"
#include "Engine/Gr/Img/ImageFileFormats.h"

namespace {

struct BmpHeader {  // after the signature
    uint32_t fileSize, reserved, dataOffset;
    uint32_t infoSize;  // of what follows, with this field
    uint32_t width, height;
    uint16_t planes, bits;
};
// What info headers of 40 bytes and more go on with. The masks may lie behind a header of 40 bytes.
struct Details {
    uint32_t compression, imageSize, resolution[2], colorsUsed, colorsImportant;
};
static_assert(sizeof(BmpHeader) == 28 && sizeof(Details) == 24);

constexpr uint32_t BMP_SIGNATURE_SIZE = 2;
constexpr uint32_t FILE_HEADER_SIZE = 14;
constexpr uint32_t INFO_SIZE = 40;
constexpr uint32_t MASKS_SIZE = 12;
constexpr uint32_t COLOR_TABLE_SIZE = 1024;
enum ECompression : uint32_t { COMPRESSION_NONE, COMPRESSION_RLE8, COMPRESSION_MASKS = 3 };

uint32_t CalcStride(uint32_t bits, uint32_t width) { return MathNextMultiplePow2(bits / 8 * width, 4u); }

// The format that the masks behind `cursor` describe.
EGrFormat ReadMasks(ByteCursor cursor, const BmpHeader& header, const Details& details) {
    const auto colors = cursor.Read<std::array<uint32_t, 3>>();
    if (!colors) return GR_FORMATS;
    const auto [red, green, blue] = *colors;
    const uint32_t alpha = header.infoSize >= INFO_SIZE + 16 ? cursor.Read<uint32_t>().value_or(0) : 0;
    if (header.bits == 8 && details.colorsUsed && !(red | green | blue | alpha)) return GR_FORMAT_P8;
    const EGrFormat format = ImgFmtFindByMasks({blue, green, red, alpha}, false);
    return format != GR_FORMATS && ImgFmtGetBits(format) <= header.bits ? format : GR_FORMATS;
}

ImgPalette ReadPalette(std::span<const std::byte> table) {
    ImgPalette palette;
    palette.fill(0xFF000000);
    const size_t count = std::min(table.size() / 4, palette.size());
    for (size_t i = 0; i < count; ++i)
        palette[i] = ImageOpaque(table[i * 4 + 2], table[i * 4 + 1], table[i * 4]);
    return palette;
}

// The first bytes of each pixel, where the file's are larger than the image's.
void CopyRow(std::span<std::byte> dest, const std::byte* source, size_t destBytes, size_t sourceBytes) {
    if (destBytes == sourceBytes) {
        std::memcpy(dest.data(), source, dest.size());
        return;
    }
    const size_t width = dest.size() / destBytes;
    for (size_t x = 0; x < width; ++x)
        for (size_t i = 0; i < destBytes; ++i) dest[x * destBytes + i] = source[x * sourceBytes + i];
}

// Runs fill the rows from the bottom up. A position counts the pixels in this order.
class CRunDecoder {
public:
    CRunDecoder(const ImgView& image, std::span<const std::byte> runs)
        : m_image(image), m_runs(runs), m_width(image.dims.x), m_end(uint64_t(image.dims.x) * image.dims.y) {}

    void Decode() {
        while (m_at < m_end) {
            const uint32_t count = ReadByte();
            const uint32_t value = ReadByte();
            if (count)
                Fill(std::min(m_at + count, LineEnd()), value);
            else if (value == 0)
                EndLine();
            else if (value == 1)
                Fill(m_end, UNTOUCHED);
            else if (value == 2)
                Skip();
            else
                Copy(value);
        }
    }

private:
    static constexpr uint32_t UNTOUCHED = 0xFF;

    uint32_t ReadByte() {
        // Missing bytes are zeros, which end the remaining lines.
        return static_cast<uint32_t>(m_runs.Read<std::byte>().value_or(std::byte(0)));
    }
    uint64_t LineEnd() const { return m_line + m_width; }

    // Moves on to the position, which may lie behind already.
    void Fill(uint64_t to, uint32_t value) {
        while (m_at < to) {
            const uint64_t x = m_at % m_width;
            const uint64_t count = std::min(to - m_at, m_width - x);
            const auto row = ImageGetRow(m_image, m_image.dims.y - 1 - static_cast<uint32_t>(m_at / m_width));
            std::memset(row.data() + x, static_cast<int>(value), count);
            m_at += count;
        }
    }
    void EndLine() {
        if (m_at % m_width || m_at == m_line) Fill(m_at - m_at % m_width + m_width, UNTOUCHED);
        m_line = m_at;
    }
    void Skip() {
        const uint64_t right = ReadByte();
        const uint64_t lines = ReadByte();
        m_line += lines * m_width;
        Fill(std::min(m_at + lines * m_width + right, m_end), 0);
    }
    void Copy(uint32_t count) {
        for (uint32_t i = 0; i < count; ++i) {
            const uint32_t value = ReadByte();
            if (m_at < LineEnd()) Fill(m_at + 1, value);
        }
        if (count % 2) ReadByte();
    }

    const ImgView& m_image;
    ByteCursor m_runs;
    uint64_t m_width;
    uint64_t m_end;
    uint64_t m_at = 0;
    uint64_t m_line = 0;  // where the line that runs may fill starts
};

ByteArray EncodeRuns(const ImgConstView& image) {
    ByteWriter runs;
    const auto write = [&](size_t first, std::byte second) {
        runs.Write(static_cast<uint8_t>(first));
        runs.Write(second);
    };
    for (uint32_t y = image.dims.y; y-- > 0;) {
        const auto row = ImageGetRow(image, y);
        size_t literal = 0;  // where what isn't written yet starts
        const auto flush = [&](size_t end) {
            const size_t count = end - literal;
            if (count > 2) {
                write(0, static_cast<std::byte>(count));
                runs.WriteBytes(row.subspan(literal, count));
                if (count % 2) runs.Write(uint8_t(0));
            } else {
                for (; literal < end; ++literal) write(1, row[literal]);
            }
            literal = end;
        };
        for (size_t x = 0; x < row.size();) {
            size_t run = 1;
            while (x + run < row.size() && run < 255 && row[x + run] == row[x]) ++run;
            if (run < 4) {
                if (++x - literal == 254) flush(x);
                continue;
            }
            flush(x);
            write(run, row[x]);
            literal = x += run;
        }
        flush(row.size());
        write(0, std::byte(y == 0));
    }
    return runs.Take();
}

void WriteRow(ByteWriter& file, std::span<const std::byte> row, EGrFormat format) {
    if (format != GR_FORMAT_BGR888) return file.WriteBytes(row);
    // The file's 24 bits are always blue, green, red.
    for (size_t x = 0; x < row.size(); x += 3) file.Write(std::array{row[x + 2], row[x + 1], row[x]});
}

Result<ByteArray> WriteBmp(const ImgConstView& image, bool runLengths) {
    const uint32_t flags = ImgFmtClassify(image.format);
    const bool paletted = flags & IMG_FMT_PALETTED;
    if (!paletted && (!(flags & IMG_FMT_PACKED_COLOR) || flags & IMG_FMT_ALPHA))
        return ImageFormatFailure("BMP", image.format);

    const uint32_t bits = ImgFmtGetBits(image.format);
    const bool masked = !paletted && bits != 24 && image.format != GR_FORMAT_RGB555;
    const uint32_t stride = CalcStride(bits, image.dims.x);
    const uint64_t headerSize =
        FILE_HEADER_SIZE + INFO_SIZE + (masked ? MASKS_SIZE : 0) + (paletted ? COLOR_TABLE_SIZE : 0);
    const uint64_t plainOffset = MathNextMultiplePow2<uint64_t>(headerSize, 4);
    const uint64_t plainSize = plainOffset + uint64_t(stride) * image.dims.y;

    ByteArray runs;
    if (runLengths && paletted) runs = EncodeRuns(image);
    const bool useRuns = !runs.IsEmpty() && headerSize + runs.Count() < plainSize;
    const uint64_t dataOffset = useRuns ? headerSize : plainOffset;
    const uint64_t fileSize = useRuns ? headerSize + runs.Count() : plainSize;

    ByteWriter file;
    file.WriteBytes(std::as_bytes(std::span("BM", BMP_SIGNATURE_SIZE)));
    file.Write(BmpHeader{static_cast<uint32_t>(fileSize), 0, static_cast<uint32_t>(dataOffset), INFO_SIZE,
                         image.dims.x, image.dims.y, 1, static_cast<uint16_t>(bits)});
    const uint32_t colors = paletted ? 256 : 0;
    const ECompression compression = useRuns  ? COMPRESSION_RLE8
                                     : masked ? COMPRESSION_MASKS
                                              : COMPRESSION_NONE;
    file.Write(Details{compression, static_cast<uint32_t>(fileSize - dataOffset), {}, colors, colors});
    if (masked) {
        const ImgFmtMasks masks = ImgFmtGetMasks(image.format);
        file.Write(std::array{masks.red, masks.green, masks.blue});
    }
    if (paletted)
        for (const uint32_t color : *image.palette) file.Write(color & 0xFFFFFF);
    if (useRuns) {
        file.WriteBytes(runs);
        return file.Take();
    }

    const std::array<std::byte, 4> zeros{};
    file.WriteBytes(std::span(zeros).first(plainOffset - headerSize));
    for (uint32_t y = image.dims.y; y-- > 0;) {
        const auto row = ImageGetRow(image, y);
        WriteRow(file, row, image.format);
        file.WriteBytes(std::span(zeros).first(stride - row.size()));
    }
    return file.Take();
}

}  // namespace

Result<ImageSource> ImgBmpOpen(std::span<const std::byte> file) {
    ByteCursor cursor(file);
    const auto header = cursor.Skip(BMP_SIGNATURE_SIZE) ? cursor.Read<BmpHeader>() : std::nullopt;
    if (!header) return Fail("header cut short");
    if (header->fileSize != file.size())
        return Fail("%u bytes announced, %u there", header->fileSize, file.size());
    if (header->reserved) return Fail("unknown header");
    const uint64_t headersEnd = uint64_t(FILE_HEADER_SIZE) + header->infoSize;
    if (header->infoSize < 16 || headersEnd > header->dataOffset || header->dataOffset > file.size())
        return Fail("headers overlap the pixels");
    if (header->planes != 1 || header->bits % 8 || !header->bits || header->bits > 32)
        return Fail("%u planes of %u bits", header->planes, header->bits);
    const auto dims = TRY(ImageCheckDims(header->width, header->height));

    Details details{};
    if (header->infoSize >= INFO_SIZE) details = cursor.Read<Details>().value_or(details);
    const bool runLengths = details.compression == COMPRESSION_RLE8;
    const bool masked = details.compression == COMPRESSION_MASKS;
    if ((details.compression && !runLengths && !masked) || (runLengths && header->bits != 8))
        return Fail("compression %u with %u bits", details.compression, header->bits);

    ImageSource source;
    source.info.dims = dims;
    source.info.format = masked               ? ReadMasks(cursor, *header, details)
                         : header->bits == 8  ? GR_FORMAT_P8
                         : header->bits == 16 ? GR_FORMAT_RGB555
                                              : GR_FORMAT_RGB888;
    if (source.info.format == GR_FORMATS) return Fail("no format has its colour masks");

    const uint64_t tableStart = headersEnd + (masked && header->infoSize == INFO_SIZE ? MASKS_SIZE : 0);
    if (source.info.format == GR_FORMAT_P8) {
        if (header->infoSize < INFO_SIZE || tableStart + 4ull * details.colorsUsed > header->dataOffset)
            return Fail("colour table cut short");
        source.palette = ReadPalette(file.subspan(tableStart, header->dataOffset - tableStart));
    }

    const auto data = file.subspan(header->dataOffset);
    const uint32_t stride = CalcStride(header->bits, dims.x);
    const uint64_t least = runLengths ? 0 : uint64_t(stride) * dims.y;
    if (std::max<uint64_t>(details.imageSize, least) > data.size() ||
        (details.imageSize && details.imageSize < least))
        return Fail("pixels cut short");

    source.decode = [=, pixelBytes = header->bits / 8u](const ImgView& image, uint32_t) -> Result<void> {
        if (runLengths) {
            CRunDecoder(image, data).Decode();
            return {};
        }
        for (uint32_t y = 0; y < image.dims.y; ++y) {
            CopyRow(ImageGetRow(image, y), data.data() + size_t(stride) * (image.dims.y - 1 - y),
                    ImgFmtGetBits(image.format) / 8, pixelBytes);
        }
        return {};
    };
    return source;
}

Result<ByteArray> ImgBmpWrite(const ImgConstView& image) { return WriteBmp(image, false); }
Result<ByteArray> ImgBmpWriteRle(const ImgConstView& image) { return WriteBmp(image, true); }
