#include "Base/Compress/CmpBits.h"
#include "Engine/Gr/Img/ImageFileFormats.h"
#include "Engine/Gr/Img/TextureContainer.h"

namespace {

constexpr uint8_t SKIPPED = 0xFF;  // the symbol of blocks that the pass doesn't consider

// One pass in the making: a symbol for each block.
class CPass {
public:
    CPass(uint32_t valueBits, bool hasTwoBlocks, const HtexCoverage& coverage, EHtexCovered covered)
        : m_valueBits(valueBits), m_hasTwoBlocks(hasTwoBlocks) {
        m_symbols.SetCount(coverage.Count());
        for (size_t i = 0; i < coverage.Count(); ++i) m_symbols[i] = coverage[i] & covered ? SKIPPED : 0;
    }

    bool Considers(size_t block) const { return m_symbols.data()[block] != SKIPPED; }
    void SetSymbol(size_t block, uint8_t symbol) { m_symbols.data()[block] = symbol; }

    // Writes the pass and covers its blocks, unless their raw halves take no more bits than the pass does.
    bool Write(CCmpBitWriter& bits, uint32_t value, HtexCoverage& coverage, EHtexCovered covers) const {
        uint64_t cost = m_valueBits;
        ForEachRun([&](uint32_t length, uint8_t symbol) {
            cost += (length == 1 ? 1 : length == HTEX_RUN_MAX ? 2 : 6) + GetSymbolBits(symbol);
        });
        uint64_t taken = 0;
        for (const uint8_t symbol : m_symbols) taken += symbol && symbol != SKIPPED;
        if (cost >= 64 * taken) return false;

        if (m_valueBits) bits.Write(m_valueBits, value);
        ForEachRun([&](uint32_t length, uint8_t symbol) {
            if (length == 1)
                bits.Write(1, 1);
            else if (length == HTEX_RUN_MAX)
                bits.Write(2, 1);
            else
                bits.Write(6, HTEX_RUN_MAX - 1 - length);
            bits.Write(GetSymbolBits(symbol), symbol && m_hasTwoBlocks ? 1u + symbol : symbol);
        });
        for (size_t i = 0; i < coverage.Count(); ++i)
            if (m_symbols[i] && Considers(i)) coverage[i] |= covers;
        return true;
    }

private:
    uint32_t GetSymbolBits(uint8_t symbol) const { return symbol && m_hasTwoBlocks ? 2 : 1; }
    template <class Function>
    void ForEachRun(Function&& function) const {
        uint32_t length = 0;
        uint8_t current = 0;
        for (const uint8_t symbol : m_symbols) {
            if (symbol == SKIPPED) continue;
            if (length && (symbol != current || length == HTEX_RUN_MAX)) {
                function(length, current);
                length = 0;
            }
            current = symbol;
            ++length;
        }
        if (length) function(length, current);
    }

    TArray<uint8_t> m_symbols;
    uint32_t m_valueBits;
    bool m_hasTwoBlocks;
};

bool WriteTransparent(CCmpBitWriter& bits, const CHtexBlocks& blocks, HtexCoverage& coverage) {
    CPass pass(0, false, coverage, HTEX_COVERED_COLOR);
    for (size_t i = 0; i < blocks.Count(); ++i) {
        const ImgDxtColor color = blocks.GetColor(i);
        if (pass.Considers(i) && !color.HasFourColors() && color.indices == 0xFFFFFFFF) pass.SetSymbol(i, 1);
    }
    return pass.Write(bits, 0, coverage, HTEX_COVERED_BOTH);
}

// The alpha that a half has everywhere, or none.
std::optional<uint32_t> GetSolidAlpha4(uint64_t half) {
    const uint32_t alpha = half & 0xF;
    return half == alpha * 0x1111111111111111u ? std::optional(alpha) : std::nullopt;
}
std::optional<uint32_t> GetSolidAlpha8(uint64_t half) {
    const uint32_t index = half >> 16 & 7;
    if (half >> 16 != index * 01111111111111111ull) return {};
    return ImgDxtGetAlphas(static_cast<uint8_t>(half), static_cast<uint8_t>(half >> 8))[index];
}

template <class GetSolidAlpha>
bool WriteSolidAlpha(CCmpBitWriter& bits, uint32_t valueBits, const CHtexBlocks& blocks,
                     HtexCoverage& coverage, GetSolidAlpha&& getSolidAlpha) {
    CPass pass(valueBits, true, coverage, HTEX_COVERED_ALPHA);
    std::array<uint32_t, 256> counts{};
    uint32_t best = 0;  // the most frequent value but 0
    const auto forEachSolid = [&](auto&& function) {
        for (size_t i = 0; i < blocks.Count(); ++i)
            if (pass.Considers(i))
                if (const auto alpha = getSolidAlpha(blocks.GetAlpha(i))) function(i, *alpha);
    };
    forEachSolid([&](size_t, uint32_t alpha) {
        if (alpha && ++counts[alpha] > counts[best]) best = alpha;
    });
    forEachSolid([&](size_t i, uint32_t alpha) {
        if (!alpha || alpha == best) pass.SetSymbol(i, alpha ? 2 : 1);
    });
    return pass.Write(bits, best, coverage, HTEX_COVERED_ALPHA);
}

std::optional<uint32_t> GetSolidColor(const ImgDxtColor& half) {
    const uint32_t index = half.indices & 3;
    if (half.indices != index * 0x55555555) return {};
    const uint32_t color = ImgDxtGetColors(half)[index];
    return color >> 24 ? std::optional(color) : std::nullopt;
}

// The smallest of the most frequent colours.
uint32_t FindMode(TArray<uint32_t> colors) {
    std::ranges::sort(colors);
    uint32_t mode = 0;
    size_t modeCount = 0;
    for (size_t i = 0; i < colors.Count();) {
        size_t end = i;
        while (end < colors.Count() && colors[end] == colors[i]) ++end;
        if (end - i > modeCount) {
            mode = colors[i];
            modeCount = end - i;
        }
        i = end;
    }
    return mode;
}

// The colour whose block shows exactly it, so that writing a file again changes nothing more.
uint32_t SettleColor(uint32_t color, bool allowThreeColors) {
    for (;;) {
        const ImgDxtColor block = ImgDxtEncodeColor(color, allowThreeColors);
        const uint32_t shown = ImgDxtGetColors(block)[block.indices & 3];
        if (shown == color) return color & 0xFFFFFF;
        color = shown;
    }
}

bool WriteSolidColor(CCmpBitWriter& bits, const CHtexBlocks& blocks, HtexCoverage& coverage, bool dxt1) {
    CPass pass(24, false, coverage, HTEX_COVERED_COLOR);
    TArray<uint32_t> colors;
    for (size_t i = 0; i < blocks.Count(); ++i)
        if (pass.Considers(i))
            if (const auto color = GetSolidColor(blocks.GetColor(i))) colors.Add(*color);
    if (colors.IsEmpty()) return false;
    const uint32_t mode = FindMode(std::move(colors));
    for (size_t i = 0; i < blocks.Count(); ++i)
        if (pass.Considers(i) && GetSolidColor(blocks.GetColor(i)) == mode) pass.SetSymbol(i, 1);
    return pass.Write(bits, SettleColor(mode, dxt1), coverage, HTEX_COVERED_COLOR);
}

void WriteLevel(ByteWriter& file, EGrFormat format, Coord2u dims, std::byte* bytes, bool terrainBorders) {
    const CHtexBlocks blocks(format, dims, bytes);
    HtexCoverage coverage;
    coverage.SetCount(blocks.Count());

    const uint32_t passes = HtexGetPasses(format);
    uint32_t flags = 0;
    CCmpBitWriter bits;
    if (terrainBorders && passes & HTEX_LEVEL_TERRAIN_BORDERS && dims == HTEX_TERRAIN_DIMS) {
        HtexCoverBorders(coverage);
        flags |= HTEX_LEVEL_TERRAIN_BORDERS;
    }
    if (passes & HTEX_LEVEL_TRANSPARENT && WriteTransparent(bits, blocks, coverage))
        flags |= HTEX_LEVEL_TRANSPARENT;
    if (passes & HTEX_LEVEL_SOLID_ALPHA4 && WriteSolidAlpha(bits, 4, blocks, coverage, GetSolidAlpha4))
        flags |= HTEX_LEVEL_SOLID_ALPHA4;
    if (passes & HTEX_LEVEL_SOLID_ALPHA8 && WriteSolidAlpha(bits, 8, blocks, coverage, GetSolidAlpha8))
        flags |= HTEX_LEVEL_SOLID_ALPHA8;
    if (passes & HTEX_LEVEL_SOLID_COLOR && WriteSolidColor(bits, blocks, coverage, format == GR_FORMAT_DXT1))
        flags |= HTEX_LEVEL_SOLID_COLOR;

    const size_t start = file.Position();
    file.Write(HtexLevel{0, flags});
    file.WriteBytes(std::as_bytes(std::span<const uint32_t>(bits.Finish())));
    for (size_t i = 0; blocks.HasAlpha() && i < blocks.Count(); ++i)
        if (!(coverage[i] & HTEX_COVERED_ALPHA)) file.Write(blocks.GetAlpha(i));
    for (size_t word = 0; blocks.HasColor() && word < 2; ++word)
        for (size_t i = 0; i < blocks.Count(); ++i)
            if (!(coverage[i] & HTEX_COVERED_COLOR)) file.Write(blocks.GetColorWord(i, word));
    file.Patch(start, static_cast<uint32_t>(file.Position() - start));
}

Result<ByteArray> WriteContainer(const ImgConstView& image, uint32_t signature) {
    if (!(ImgFmtClassify(image.format) & IMG_FMT_COMPRESSED))
        return ImageFormatFailure("texture container", image.format);
    ByteWriter file;
    file.Write(HtexHeader{signature, ImageGetFourCC(image.format), static_cast<uint16_t>(image.dims.x),
                          static_cast<uint16_t>(image.dims.y)});
    const uint32_t levels = std::min(image.levels, HtexGetLevelsMax(image.dims));
    for (uint32_t level = 0; level < levels; ++level) {
        ByteWriter blocks;
        ImageWriteLevel(blocks, image, level);
        WriteLevel(file, image.format, ImgCalcLevelDims(image.dims, level), blocks.Take().data(),
                   level == 0 && signature == HTEX_SIGNATURE_TERRAIN);
    }
    return file.Take();
}

}  // namespace

Result<ByteArray> ImgHtexWrite(const ImgConstView& image) { return WriteContainer(image, HTEX_SIGNATURE); }
Result<ByteArray> ImgHttxWrite(const ImgConstView& image) {
    return WriteContainer(image, HTEX_SIGNATURE_TERRAIN);
}
