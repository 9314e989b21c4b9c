// TGA files with colour-mapped, true-colour or grey pixels, which lie in the file as they do in memory,
// plain or in runs. A footer tells newer files, whose pixels may end before further areas.
#include <tmmintrin.h>

#include "Base/Rtl/Str.h"
#include "Engine/Gr/Img/ImageFileFormats.h"
#include "Engine/Gr/Img/ImgPalette.h"

namespace {

#pragma pack(push, 1)
struct TgaHeader {
    uint8_t idSize, mapType, imageType;
    uint16_t mapFirst, mapCount;
    uint8_t mapBits;
    uint16_t originX, originY, width, height;
    uint8_t bits, descriptor;
};
struct Footer {
    uint32_t extensionOffset, developerOffset;
    char signature[18];
};
#pragma pack(pop)
static_assert(sizeof(TgaHeader) == 18 && sizeof(Footer) == 26);

constexpr char FOOTER_SIGNATURE[] = "TRUEVISION-XFILE.";
enum EImageType : uint8_t { TYPE_MAPPED = 1, TYPE_COLOR, TYPE_GREY, TYPE_RUNS = 8 };
enum EDescriptor : uint8_t {
    DESCRIPTOR_ALPHA_BITS = 0x0F,
    DESCRIPTOR_FROM_RIGHT = 0x10,
    DESCRIPTOR_FROM_TOP = 0x20
};
constexpr uint8_t PACKET_REPEATS = 0x80;
constexpr size_t PACKET_PIXELS_MAX = 128;

EGrFormat FindTgaFormat(const TgaHeader& header) {
    const uint32_t type = header.imageType & 7;
    const uint32_t alphaBits = header.descriptor & DESCRIPTOR_ALPHA_BITS;
    const bool mapped = type == TYPE_MAPPED;
    if (mapped ? !(header.mapType & 1) : type != TYPE_COLOR && type != TYPE_GREY) return GR_FORMATS;
    if (type != TYPE_COLOR && header.bits != 8) return GR_FORMATS;
    if (alphaBits > (header.bits == 8 || header.bits == 32 ? 8 : 1)) return GR_FORMATS;
    switch (header.bits) {
        case 8: return mapped ? GR_FORMAT_P8 : alphaBits == 8 ? GR_FORMAT_A8 : GR_FORMAT_L8;
        case 15: return GR_FORMAT_RGB555;
        case 16: return alphaBits ? GR_FORMAT_ARGB1555 : GR_FORMAT_RGB555;
        case 24: return GR_FORMAT_RGB888;
        case 32: return GR_FORMAT_ARGB8888;
        default: return GR_FORMATS;
    }
}

uint32_t ReadMapColor(ByteCursor& map, uint32_t bits) {
    if (bits == 32) return *map.Read<uint32_t>();
    if (bits == 24) {
        const auto color = *map.Read<std::array<std::byte, 3>>();
        return ImageOpaque(color[2], color[1], color[0]);
    }
    const uint32_t color = *map.Read<uint16_t>();
    return ImgFmtConvertPixel(GR_FORMAT_ARGB8888, bits == 16 ? GR_FORMAT_ARGB1555 : GR_FORMAT_RGB555, color);
}

// Where the pixels end: before the footer and the areas that it names. `start` is the least that they need.
Result<uint64_t> FindDataEnd(std::span<const std::byte> file, uint64_t start) {
    if (start > file.size()) return Fail("pixels cut short");
    if (file.size() <= sizeof(Footer)) return file.size();
    const auto footer = *ByteCursor(file.last(sizeof(Footer))).Read<Footer>();
    if (StrCmpI(std::string_view(footer.signature, sizeof(footer.signature)),
                std::string_view(FOOTER_SIGNATURE, sizeof(FOOTER_SIGNATURE))))
        return file.size();
    uint64_t end = file.size() - sizeof(Footer);
    for (const uint64_t area : {footer.extensionOffset, footer.developerOffset}) {
        if (area > file.size()) return Fail("footer points past the end");
        if (area) end = std::min(end, area);
    }
    if (start > end) return Fail("footer points into the pixels");
    return end;
}

// Gives the rows of a stream of packets, which may run on from one row to the next. Most packets are short,
// so plain and repeated pixels take the same way: whole registers are copied, with all bytes from the one
// pixel or each from its own place. What is written too much is written over by the next packet.
template <size_t PIXEL_BYTES>
class CPacketDecoder {
public:
    CPacketDecoder(std::span<const std::byte> packets, size_t rowBytes)
        : m_at(packets.data()), m_end(packets.data() + packets.size()), m_rowBytes(rowBytes) {
        m_buffer.SetCountRaw(rowBytes + REACH);
        for (size_t i = 0; i < REGISTER; ++i) {
            m_shuffles[0][i] = static_cast<uint8_t>(i);
            m_shuffles[1][i] = static_cast<uint8_t>(i % PIXEL_BYTES);
        }
    }

    // Empty when the packets end before the row does. Valid until the next call.
    std::span<const std::byte> ReadRow() {
        std::byte* const buffer = m_buffer.data();
        std::memmove(buffer, buffer + m_rowBytes, m_extra);
        size_t filled = m_extra;
        while (filled < m_rowBytes) {
            if (!m_isInTail && m_end - m_at < static_cast<ptrdiff_t>(REACH)) MoveToTail();
            const auto head = static_cast<uint8_t>(*m_at);
            const bool repeats = head & PACKET_REPEATS;
            const size_t bytes = ((head & ~PACKET_REPEATS) + 1u) * PIXEL_BYTES;
            const std::byte* source = m_at + 1;
            m_at = source + (repeats ? PIXEL_BYTES : bytes);
            if (m_at > m_end) return {};

            const __m128i shuffle = _mm_loadu_si128(reinterpret_cast<const __m128i*>(m_shuffles[repeats]));
            const size_t sourceStep = repeats ? 0 : STEP;
            for (size_t at = 0; at < bytes; at += STEP, source += sourceStep) {
                const __m128i pixels = _mm_loadu_si128(reinterpret_cast<const __m128i*>(source));
                _mm_storeu_si128(reinterpret_cast<__m128i*>(buffer + filled + at),
                                 _mm_shuffle_epi8(pixels, shuffle));
            }
            filled += bytes;
        }
        m_extra = filled - m_rowBytes;
        return {buffer, m_rowBytes};
    }

private:
    static constexpr size_t REGISTER = sizeof(__m128i);
    static constexpr size_t STEP = REGISTER / PIXEL_BYTES * PIXEL_BYTES;  // whole pixels
    // How far one packet is read, or written, at most.
    static constexpr size_t REACH = 1 + PACKET_PIXELS_MAX * PIXEL_BYTES + REGISTER;

    // The last packets need readable bytes behind them.
    void MoveToTail() {
        m_end = std::copy(m_at, m_end, m_tail.data());
        m_at = m_tail.data();
        m_isInTail = true;
    }

    const std::byte* m_at;
    const std::byte* m_end;
    size_t m_rowBytes;
    size_t m_extra = 0;  // what the last packet held beyond its row
    uint8_t m_shuffles[2][REGISTER];
    ByteArray m_buffer;
    std::array<std::byte, 2 * REACH> m_tail{};
    bool m_isInTail = false;
};

void CopyTgaRow(std::span<std::byte> dest, std::span<const std::byte> source, size_t pixelBytes,
                bool fromRight) {
    if (!fromRight) {
        std::memcpy(dest.data(), source.data(), dest.size());
        return;
    }
    for (size_t at = 0; at < dest.size(); at += pixelBytes)
        std::memcpy(&dest[dest.size() - pixelBytes - at], &source[at], pixelBytes);
}

template <size_t PIXEL_BYTES>
Result<void> DecodeRows(const ImgView& image, std::span<const std::byte> data, const TgaHeader& header) {
    const size_t rowBytes = image.dims.x * PIXEL_BYTES;
    CPacketDecoder<PIXEL_BYTES> packets(data, rowBytes);
    for (uint32_t i = 0; i < image.dims.y; ++i) {
        const auto row =
            header.imageType & TYPE_RUNS ? packets.ReadRow() : data.subspan(i * rowBytes, rowBytes);
        if (row.empty()) return Fail("pixels cut short");
        const uint32_t y = header.descriptor & DESCRIPTOR_FROM_TOP ? i : image.dims.y - 1 - i;
        CopyTgaRow(ImageGetRow(image, y), row, PIXEL_BYTES, header.descriptor & DESCRIPTOR_FROM_RIGHT);
    }
    return {};
}

// Packets run on from one row to the next.
void EncodePackets(ByteWriter& packets, std::span<const std::byte> pixels, size_t pixelBytes) {
    const auto equal = [&](size_t a, size_t b) { return !std::memcmp(&pixels[a], &pixels[b], pixelBytes); };
    size_t plain = 0;  // where the pixels that aren't written yet start
    const auto flush = [&](size_t end) {
        while (plain < end) {
            const size_t bytes = std::min(end - plain, PACKET_PIXELS_MAX * pixelBytes);
            packets.Write(static_cast<uint8_t>(bytes / pixelBytes - 1));
            packets.WriteBytes(pixels.subspan(plain, bytes));
            plain += bytes;
        }
    };
    for (size_t at = 0; at < pixels.size();) {
        size_t next = at + pixelBytes;
        const size_t limit = std::min(pixels.size(), at + PACKET_PIXELS_MAX * pixelBytes);
        while (next < limit && equal(at, next)) next += pixelBytes;
        const size_t count = (next - at) / pixelBytes;
        if (count > 1) {
            flush(at);
            packets.Write(static_cast<uint8_t>(PACKET_REPEATS | (count - 1)));
            packets.WriteBytes(pixels.subspan(at, pixelBytes));
            plain = next;
        }
        at = next;
    }
    flush(pixels.size());
}

}  // namespace

Result<ImageSource> ImgTgaOpen(std::span<const std::byte> file) {
    ByteCursor cursor(file);
    const auto header = cursor.Read<TgaHeader>();
    if (!header) return Fail("header cut short");
    ImageSource source;
    source.info.format = FindTgaFormat(*header);
    if (source.info.format == GR_FORMATS)
        return Fail("image type %u with %u bits", header->imageType, header->bits);
    const auto dims = TRY(ImageCheckDims(header->width, header->height));
    source.info.dims = dims;

    const bool hasMap = header->mapType & 1;
    const uint32_t mapBits = header->mapBits;
    if (hasMap && (!header->mapCount || header->mapFirst + header->mapCount > 256 ||
                   (mapBits != 15 && mapBits != 16 && mapBits != 24 && mapBits != 32)))
        return Fail("colour map of %u entries of %u bits", +header->mapCount, mapBits);
    const uint32_t mapSize = hasMap ? header->mapCount * ((mapBits + 7) / 8) : 0;
    const auto map = cursor.Skip(header->idSize) ? cursor.ReadBytes(mapSize) : std::nullopt;
    if (!map) return Fail("colour map cut short");
    if (source.info.format == GR_FORMAT_P8) {
        source.palette.fill(0xFF000000);
        ByteCursor colors(*map);
        // As with pixels, the 16th bit is alpha only when the descriptor says that there is any.
        const uint32_t colorBits =
            mapBits == 16 && !(header->descriptor & DESCRIPTOR_ALPHA_BITS) ? 15 : mapBits;
        for (size_t i = 0; i < header->mapCount; ++i)
            source.palette[header->mapFirst + i] = ReadMapColor(colors, colorBits);
    }

    const uint64_t pixels = uint64_t(dims.x) * dims.y;
    const uint32_t pixelBytes = ImgFmtGetBits(source.info.format) / 8;
    const uint64_t least = header->imageType & TYPE_RUNS
                               ? (pixels + PACKET_PIXELS_MAX - 1) / PACKET_PIXELS_MAX * (1 + pixelBytes)
                               : pixels * pixelBytes;
    const auto end = TRY(FindDataEnd(file, cursor.Position() + least));
    const auto data = *cursor.ReadBytes(end - cursor.Position());

    source.decode = [=, header = *header](const ImgView& image, uint32_t) -> Result<void> {
        switch (pixelBytes) {
            case 1: return DecodeRows<1>(image, data, header);
            case 2: return DecodeRows<2>(image, data, header);
            case 3: return DecodeRows<3>(image, data, header);
            default: return DecodeRows<4>(image, data, header);
        }
    };
    return source;
}

Result<ByteArray> ImgTgaWrite(const ImgConstView& image) {
    TgaHeader header{};
    switch (image.format) {
        case GR_FORMAT_ARGB8888:
        case GR_FORMAT_ARGB1555:
        case GR_FORMAT_RGB888:
        case GR_FORMAT_RGB555: header.imageType = TYPE_COLOR; break;
        case GR_FORMAT_L8:
        case GR_FORMAT_A8: header.imageType = TYPE_GREY; break;
        case GR_FORMAT_P8: header.imageType = TYPE_MAPPED; break;
        default: return ImageFormatFailure("TGA", image.format);
    }
    header.width = static_cast<uint16_t>(image.dims.x);
    header.height = static_cast<uint16_t>(image.dims.y);
    header.bits = static_cast<uint8_t>(ImgFmtGetBits(image.format));
    header.descriptor = static_cast<uint8_t>(ImgFmtGetAlphaBits(image.format));

    ByteWriter map;
    if (image.format == GR_FORMAT_P8) {
        const bool hasAlpha = ImgPalHasAlpha(*image.palette);
        header.mapType = 1;
        header.mapCount = 256;
        header.mapBits = hasAlpha ? 32 : 24;
        header.descriptor = 8;
        for (const uint32_t color : *image.palette)
            map.WriteBytes(std::as_bytes(std::span(&color, 1)).first(hasAlpha ? 4 : 3));
    }

    ByteWriter rows, packets;
    for (uint32_t y = image.dims.y; y-- > 0;) rows.WriteBytes(ImageGetRow(image, y));
    EncodePackets(packets, rows.Bytes(), header.bits / 8);
    const bool useRuns = packets.Position() < rows.Position();
    if (useRuns) header.imageType |= TYPE_RUNS;

    Footer footer{};
    std::ranges::copy(FOOTER_SIGNATURE, footer.signature);
    ByteWriter file;
    file.Write(header);
    file.WriteBytes(map.Bytes());
    file.WriteBytes(useRuns ? packets.Bytes() : rows.Bytes());
    file.Write(footer);
    return file.Take();
}
