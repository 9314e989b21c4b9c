// PSD files: layered documents, of which only the merged picture counts: grey, indexed or true colour, 8 bits
// a channel, one plane after the other. Numbers have their high byte first.
#include "Engine/Gr/Img/ImageFileFormats.h"

namespace {

enum EColorMode : uint16_t { MODE_GREY = 1, MODE_INDEXED, MODE_RGB };
enum EPsdCompression : uint16_t { PSD_COMP_RAW, PSD_COMP_RLE };

constexpr size_t PSD_PALETTE_SIZE = 768;
constexpr uint16_t CHANNELS_MAX = 56;

template <class T>
std::optional<T> Read(ByteCursor& cursor) {
    const auto bytes = cursor.Read<std::array<uint8_t, sizeof(T)>>();
    if (!bytes) return {};
    T value = 0;
    for (const uint8_t byte : *bytes) value = static_cast<T>(value << 8 | byte);
    return value;
}
template <class T>
void WriteValue(ByteWriter& file, T value) {
    for (size_t i = sizeof(T); i-- > 0;) file.Write(static_cast<uint8_t>(value >> (8 * i)));
}
std::optional<std::span<const std::byte>> ReadBlock(ByteCursor& cursor) {
    const auto size = Read<uint32_t>(cursor);
    return size ? cursor.ReadBytes(*size) : std::nullopt;
}

// Red, green, blue, alpha; the one channel of other formats is byte 0.
size_t GetChannelByte(size_t channel, size_t pixelBytes) {
    return pixelBytes > 1 && channel < 3 ? 2 - channel : channel;
}

EGrFormat FindPsdFormat(uint16_t mode, uint16_t channels) {
    if (mode == MODE_GREY) return GR_FORMAT_L8;
    if (mode == MODE_INDEXED && channels == 1) return GR_FORMAT_P8;
    if (mode == MODE_RGB && channels >= 3) return channels > 3 ? GR_FORMAT_ARGB8888 : GR_FORMAT_RGB888;
    return GR_FORMATS;
}

void CopyPlaneRow(std::span<std::byte> row, std::span<const std::byte> plane, size_t first, size_t step) {
    std::byte* dest = row.data() + first;
    for (const std::byte value : plane) {
        *dest = value;
        dest += step;
    }
}

constexpr std::byte END_OF_ROW{128};  // which some writers add

// The runs and the row must end together.
bool UnpackRow(std::span<const std::byte> runs, std::span<std::byte> row) {
    ByteCursor cursor(runs);
    for (size_t at = 0; at < row.size();) {
        const auto head = cursor.Read<uint8_t>();
        if (!head) return false;
        const bool repeats = *head >= 128;
        const size_t count = repeats ? 257u - *head : *head + 1u;
        const auto bytes = cursor.ReadBytes(repeats ? 1 : count);
        if (!bytes || count > row.size() - at) return false;
        if (repeats)
            std::memset(row.data() + at, static_cast<int>((*bytes)[0]), count);
        else
            std::memcpy(row.data() + at, bytes->data(), count);
        at += count;
    }
    return cursor.IsAtEnd() || (cursor.Remaining() == 1 && runs.back() == END_OF_ROW);
}

Result<void> DecodePlanes(const ImgView& image, ByteCursor data, bool packed, uint16_t channels) {
    const size_t pixelBytes = ImgFmtGetBits(image.format) / 8;
    ByteCursor sizes(*data.ReadBytes(packed ? uint64_t(2) * image.dims.y * channels : 0));
    TArray<std::byte> unpacked;
    unpacked.SetCountRaw(image.dims.x);

    for (size_t channel = 0; channel < pixelBytes; ++channel) {
        for (uint32_t y = 0; y < image.dims.y; ++y) {
            const auto stored = data.ReadBytes(packed ? *Read<uint16_t>(sizes) : image.dims.x);
            if (!stored) return Fail("pixels cut short");
            if (packed && !UnpackRow(*stored, unpacked)) return Fail("row %u doesn't fill its width", y);
            CopyPlaneRow(ImageGetRow(image, y), packed ? unpacked : *stored,
                         GetChannelByte(channel, pixelBytes), pixelBytes);
        }
    }
    return {};
}

}  // namespace

Result<ImageSource> ImgPsdOpen(std::span<const std::byte> file) {
    ByteCursor cursor(file);
    cursor.Skip(4);
    const auto version = Read<uint16_t>(cursor);
    cursor.Skip(6);
    const auto channels = Read<uint16_t>(cursor);
    const auto height = Read<uint32_t>(cursor);
    const auto width = Read<uint32_t>(cursor);
    const auto depth = Read<uint16_t>(cursor);
    const auto mode = Read<uint16_t>(cursor);
    if (!mode) return Fail("header cut short");
    if (version != 1 || depth != 8 || !*channels || *channels > CHANNELS_MAX)
        return Fail("version %u with %u channels of %u bits", *version, *channels, *depth);
    const auto dims = TRY(ImageCheckDims(*width, *height));

    ImageSource source;
    source.info.dims = dims;
    source.info.format = FindPsdFormat(*mode, *channels);
    if (source.info.format == GR_FORMATS) return Fail("colour mode %u with %u channels", *mode, *channels);

    const auto colors = ReadBlock(cursor);
    const auto resources = ReadBlock(cursor);
    const auto layers = ReadBlock(cursor);
    const auto compression = Read<uint16_t>(cursor);
    if (!colors || !resources || !layers || !compression) return Fail("cut short before the pixels");
    if (*compression != PSD_COMP_RAW && *compression != PSD_COMP_RLE)
        return Fail("compression %u", *compression);
    if (source.info.format == GR_FORMAT_P8) {
        if (colors->size() != PSD_PALETTE_SIZE) return Fail("palette of %u bytes", colors->size());
        for (size_t i = 0; i < 256; ++i)
            source.palette[i] = ImageOpaque((*colors)[i], (*colors)[256 + i], (*colors)[512 + i]);
    }

    const bool packed = *compression == PSD_COMP_RLE;
    const uint64_t rows = uint64_t(dims.y) * *channels;
    if (rows * (packed ? 2 : dims.x) > cursor.Remaining()) return Fail("pixels cut short");

    source.decode = [=, channels = *channels](const ImgView& image, uint32_t) {
        return DecodePlanes(image, cursor, packed, channels);
    };
    return source;
}

Result<ByteArray> ImgPsdWrite(const ImgConstView& image) {
    EColorMode mode;
    switch (image.format) {
        case GR_FORMAT_ARGB8888:
        case GR_FORMAT_RGB888: mode = MODE_RGB; break;
        case GR_FORMAT_L8: mode = MODE_GREY; break;
        case GR_FORMAT_P8: mode = MODE_INDEXED; break;
        default: return ImageFormatFailure("PSD", image.format);
    }
    const size_t channels = ImgFmtGetBits(image.format) / 8;

    ByteWriter file;
    file.WriteBytes(std::as_bytes(std::span("8BPS", 4)));
    WriteValue<uint16_t>(file, 1);
    file.Write(std::array<uint8_t, 6>{});
    WriteValue(file, static_cast<uint16_t>(channels));
    WriteValue(file, image.dims.y);
    WriteValue(file, image.dims.x);
    WriteValue<uint16_t>(file, 8);
    WriteValue<uint16_t>(file, mode);
    if (mode == MODE_INDEXED) {
        WriteValue<uint32_t>(file, PSD_PALETTE_SIZE);
        for (const int shift : {16, 8, 0})
            for (const uint32_t color : *image.palette) file.Write(static_cast<uint8_t>(color >> shift));
    } else {
        WriteValue<uint32_t>(file, 0);
    }
    WriteValue<uint32_t>(file, 0);  // resources
    WriteValue<uint32_t>(file, 0);  // layers
    WriteValue<uint16_t>(file, PSD_COMP_RAW);

    TArray<std::byte> plane;
    plane.SetCountRaw(image.dims.x);
    for (size_t channel = 0; channel < channels; ++channel) {
        for (uint32_t y = 0; y < image.dims.y; ++y) {
            const std::byte* pixel = ImageGetRow(image, y).data() + GetChannelByte(channel, channels);
            for (std::byte& value : plane) {
                value = *pixel;
                pixel += channels;
            }
            file.WriteBytes(plane);
        }
    }
    return file.Take();
}
