#include "Base/Compress/CmpBits.h"
#include "Base/Rtl/Simd.h"
#include "Engine/Gr/Img/ImageFileFormats.h"
#include "Engine/Gr/Img/TextureContainer.h"

namespace {

constexpr uint32_t PAYLOAD_BLOCKS_PER_BYTE = 8 * HTEX_RUN_MAX / 3;

uint32_t ReadRunLength(CCmpBitReader& bits) {
    const uint32_t code = bits.Peek() >> 26;
    bits.Skip(code >> 5 ? 1 : code >> 4 ? 2 : 6);
    return code >> 5 ? 1 : code >> 4 ? HTEX_RUN_MAX : HTEX_RUN_MAX - 1 - code;
}
uint32_t ReadSymbol(CCmpBitReader& bits, bool hasTwoBlocks) {
    const uint32_t symbol = bits.Read(1);
    return symbol && hasTwoBlocks ? 1 + bits.Read(1) : symbol;
}

// Covers what takes one of the pass's blocks, and calls `apply`(block, symbol) for it.
template <class Apply>
void ReadPass(CCmpBitReader& bits, std::span<uint8_t> coverage, EHtexCovered half, bool hasTwoBlocks,
              Apply apply) {
    uint32_t run = 0;
    uint32_t symbol = 0;
    for (size_t block = 0; block < coverage.size(); ++block) {
        if (coverage[block] & half) continue;
        if (!run) {
            run = ReadRunLength(bits);
            symbol = ReadSymbol(bits, hasTwoBlocks);
        }
        --run;
        if (!symbol) continue;
        apply(block, symbol);
        coverage[block] |= half;
    }
}

// The blocks' layout is copied wherever it is used in a loop, so that it stays in registers.
void ReadPasses(CCmpBitReader& bits, uint32_t passes, EGrFormat format, const CHtexBlocks& blocks,
                std::span<uint8_t> coverage) {
    const auto setColor = [&](const ImgDxtColor& color) {
        return [blocks, color](size_t block, uint32_t) { blocks.SetColor(block, color); };
    };
    const auto setAlpha = [&](uint64_t alpha) {
        return [blocks, alpha](size_t block, uint32_t symbol) {
            blocks.SetAlpha(block, symbol == 1 ? 0 : alpha);
        };
    };
    if (passes & HTEX_LEVEL_TRANSPARENT)
        ReadPass(bits, coverage, HTEX_COVERED_COLOR, false, setColor(HTEX_TRANSPARENT_BLOCK));
    if (passes & HTEX_LEVEL_SOLID_ALPHA4) {
        const uint64_t alpha = bits.Read(4) * 0x1111111111111111u;
        ReadPass(bits, coverage, HTEX_COVERED_ALPHA, true, setAlpha(alpha));
    }
    if (passes & HTEX_LEVEL_SOLID_ALPHA8) {
        const uint64_t alpha = bits.Read(8) * 0x0101;
        ReadPass(bits, coverage, HTEX_COVERED_ALPHA, true, setAlpha(alpha));
    }
    if (passes & HTEX_LEVEL_SOLID_COLOR) {
        const ImgDxtColor color = ImgDxtEncodeColor(bits.Read(24), format == GR_FORMAT_DXT1);
        ReadPass(bits, coverage, HTEX_COVERED_COLOR, false, setColor(color));
    }
}

SIMD_KERNEL uint32_t CountOpen(std::span<const uint8_t> coverage, uint8_t half) {
    uint32_t count = 0;
    for (const uint8_t covered : coverage) count += !(covered & half);
    return count;
}

template <class T>
T Take(const std::byte*& at) {
    T value;
    std::memcpy(&value, at, sizeof(T));
    at += sizeof(T);
    return value;
}

// What no pass covers. Words past the end are zeros.
void ReadRaw(std::span<const std::byte> raw, CHtexBlocks blocks, std::span<const uint8_t> coverage) {
    const auto without = static_cast<uint8_t>((blocks.HasAlpha() ? 0 : HTEX_COVERED_ALPHA) |
                                              (blocks.HasColor() ? 0 : HTEX_COVERED_COLOR));
    const size_t alphaCount = blocks.HasAlpha() ? CountOpen(coverage, HTEX_COVERED_ALPHA) : 0;
    const size_t colorCount = blocks.HasColor() ? CountOpen(coverage, HTEX_COVERED_COLOR) : 0;
    const size_t size = 8 * (alphaCount + colorCount);
    ByteArray padded;
    if (raw.size() < size) {
        padded.Assign(raw.first(raw.size() / 4 * 4));
        padded.SetCount(size);
        raw = padded;
    }

    const std::byte* alphas = raw.data();
    const std::byte* endpoints = alphas + 8 * alphaCount;
    const std::byte* indices = endpoints + 4 * colorCount;
    for (size_t block = 0; block < coverage.size(); ++block) {
        const uint8_t covered = coverage[block] | without;
        if (!(covered & HTEX_COVERED_ALPHA)) blocks.SetAlpha(block, Take<uint64_t>(alphas));
        if (!(covered & HTEX_COVERED_COLOR))
            blocks.SetColorWords(block, Take<uint32_t>(endpoints), Take<uint32_t>(indices));
    }
}

void ReadLevel(std::span<const std::byte> payload, uint32_t flags, EGrFormat format, Coord2u dims,
               std::byte* bytes) {
    const CHtexBlocks blocks(format, dims, bytes);
    HtexCoverage coverage;
    coverage.SetCountRaw(blocks.Count());
    std::ranges::fill(coverage, uint8_t(0));

    const uint32_t passes = flags & HtexGetPasses(format);
    const bool hasBorders = passes & HTEX_LEVEL_TERRAIN_BORDERS && dims == HTEX_TERRAIN_DIMS;
    if (hasBorders) HtexCoverBorders(coverage);
    CCmpBitReader bits(payload);
    ReadPasses(bits, passes, format, blocks, coverage);
    ReadRaw(payload.subspan(bits.GetEndPosition()), blocks, coverage);
    if (hasBorders) HtexRebuildBorders(blocks);
}

}  // namespace

Result<ImageSource> ImgHtexOpen(std::span<const std::byte> file) {
    ByteCursor cursor(file);
    const auto header = cursor.Read<HtexHeader>();
    if (!header) return Fail("header cut short");
    ImageSource source;
    GrImageInfo& info = source.info;
    info.format = ImageFindFourCC(header->fourCC);
    if (info.format == GR_FORMATS) return Fail("unknown block format");
    const auto dims = TRY(ImageCheckDims(header->width, header->height));
    info.dims = dims;

    struct Level {
        uint32_t flags;
        std::span<const std::byte> payload;
    };
    TArray<Level> levels;
    while (levels.Count() < HtexGetLevelsMax(info.dims) && !(cursor.IsAtEnd() && !levels.IsEmpty())) {
        const auto record = cursor.Read<HtexLevel>();
        if (!record) return Fail("level %u cut short", levels.Count());
        const auto payload = cursor.ReadBytes(record->bytes - uint64_t(sizeof(HtexLevel)));
        if (record->bytes <= sizeof(HtexLevel) || !payload || record->flags >= HTEX_LEVEL_FLAGS)
            return Fail("level %u of %u bytes with the flags %#x", levels.Count(), record->bytes,
                        record->flags);
        // No run of any pass covers more, so a few bytes can't claim a huge image.
        const Coord2u size = ImgCalcLevelDims(info.dims, static_cast<uint32_t>(levels.Count()));
        if (CHtexBlocks(info.format, size, nullptr).Count() / PAYLOAD_BLOCKS_PER_BYTE > payload->size())
            return Fail("level %u is smaller than its blocks can be", levels.Count());
        levels.Add({record->flags, *payload});
    }
    info.levels = static_cast<uint32_t>(levels.Count());

    source.decode = [levels = std::move(levels)](const ImgView& image, uint32_t) -> Result<void> {
        for (uint32_t level = 0; level < levels.Count(); ++level)
            ReadLevel(levels[level].payload, levels[level].flags, image.format,
                      ImgCalcLevelDims(image.dims, level), image.bits[level]);
        return {};
    };
    return source;
}
