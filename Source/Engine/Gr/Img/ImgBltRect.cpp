// The rectangle's smaller levels come from the source's own as long as these line up with the destination's;
// what a level covers only in part, and everything once they don't, is made anew from the level above.
#include "Base/Rtl/Math.h"
#include "Engine/Gr/Img/ImgBltKernels.h"
#include "Engine/Gr/Img/ImgMip.h"

namespace {

using RectU = TRect<uint32_t>;

// The rectangle along one axis, in pixels of the first level.
struct Axis {
    uint32_t destStart, destEnd, sourceStart;
    uint32_t destBlock, sourceBlock;

    // In blocks of the destination's level. The covered ones may be covered in part.
    uint32_t GetFirstCovered(uint32_t level) const { return (destStart / destBlock) >> level; }
    uint32_t GetCoveredEnd(uint32_t level) const {
        return (destEnd / destBlock + (1u << level) - 1) >> level;
    }
    uint32_t GetWholeEnd(uint32_t level) const { return (destEnd / destBlock) >> level; }

    // Whether both sides' blocks fall on the same pixels.
    bool IsAligned(uint32_t level) const {
        const uint32_t block = std::min(destBlock, sourceBlock);
        return !((destStart / block ^ sourceStart / block) & ((1u << level) - 1));
    }
    // The first pixel, of an aligned level, from which on both sides have whole blocks.
    struct Start {
        uint32_t dest, source;
    };
    Start GetWholeStart(uint32_t level) const {
        const uint32_t block = std::max(destBlock, sourceBlock);
        const uint32_t larger = destBlock >= sourceBlock ? destStart : sourceStart;
        const uint32_t first = MathNextMultiplePow2(larger, block << level) - larger;
        return {(destStart + first) >> level, (sourceStart + first) >> level};
    }
};

// Makes blocks of a level from the level above. Formats that can't be halved keep what they had there.
void Regenerate(const ImgView& image, uint32_t level, const RectU& blocks) {
    if (MathRectIsEmpty(blocks) || !ImgMipIsPossible(image.format)) return;
    const Coord2u block = ImgFmtGetBlockDims(image.format);
    const Coord2u above = ImgCalcLevelDims(image.dims, level - 1);
    ImgView part = image.Sub(level - 1, 2);
    part.dims = {std::min(blocks.Width() * block.x * 2, above.x),
                 std::min(blocks.Height() * block.y * 2, above.y)};
    for (uint32_t i = 0; i < 2; ++i) {
        const uint32_t scale = 2 - i;
        part.bits[i] = ImgBltGetSide(image, level - 1 + i)
                           .From(blocks.x0 * block.x * scale, blocks.y0 * block.y * scale)
                           .bits;
    }
    ImgMipGenerate(part, 1);
}

}  // namespace

uint32_t ImgBltRect(const ImgView& dest, Coord2u destPos, const ImgConstView& source, const RectU& sourceRect,
                    uint32_t flags) {
    ASSERT(MathIsPow2(dest.dims.x) && MathIsPow2(dest.dims.y));
    ASSERT(MathIsPow2(source.dims.x) && MathIsPow2(source.dims.y));
    ASSERT(destPos.x <= dest.dims.x && destPos.y <= dest.dims.y);
    ASSERT(MathRectIsValid(sourceRect));
    const uint32_t width = std::min(sourceRect.Width(), dest.dims.x - destPos.x);
    const uint32_t height = std::min(sourceRect.Height(), dest.dims.y - destPos.y);
    ASSERT(width && height);
    ASSERT(sourceRect.x0 <= source.dims.x && width <= source.dims.x - sourceRect.x0);
    ASSERT(sourceRect.y0 <= source.dims.y && height <= source.dims.y - sourceRect.y0);

    const Coord2u destBlock = ImgFmtGetBlockDims(dest.format),
                  sourceBlock = ImgFmtGetBlockDims(source.format);
    const auto liesBetweenBlocks = [](Coord2u position, Coord2u block) {
        return !(position.x % block.x || position.y % block.y);
    };
    ASSERT(liesBetweenBlocks(dest.dims, destBlock) && liesBetweenBlocks(source.dims, sourceBlock));
    ASSERT(liesBetweenBlocks(destPos, destBlock) && liesBetweenBlocks({width, height}, destBlock));
    ASSERT(liesBetweenBlocks({sourceRect.x0, sourceRect.y0}, sourceBlock));
    ASSERT(liesBetweenBlocks({sourceRect.x1, sourceRect.y1}, sourceBlock));

    // With nothing around the rectangle, all levels line up, even those smaller than a block.
    if (Coord2u{width, height} == dest.dims && dest.dims == source.dims) {
        const uint32_t passes = ImgBlt(dest, source, flags);
        if (source.levels < dest.levels && ImgMipIsPossible(dest.format)) ImgMipGenerate(dest, source.levels);
        return passes;
    }

    const Axis x{destPos.x, destPos.x + width, sourceRect.x0, destBlock.x, sourceBlock.x};
    const Axis y{destPos.y, destPos.y + height, sourceRect.y0, destBlock.y, sourceBlock.y};
    const ImgBltWay way = ImgBltFindWay(dest, source, flags);
    const ImgBltInverse inverse(dest);
    const uint32_t levels = std::min(dest.levels, source.levels);
    ASSERT(levels);

    uint32_t level = 0;
    for (; level < levels && x.IsAligned(level) && y.IsAligned(level); ++level) {
        const auto startX = x.GetWholeStart(level), startY = y.GetWholeStart(level);
        const uint32_t endX = x.GetWholeEnd(level) * destBlock.x, endY = y.GetWholeEnd(level) * destBlock.y;
        if (startX.dest >= endX || startY.dest >= endY) break;
        way.Run({ImgBltGetSide(dest, level).From(startX.dest, startY.dest),
                 ImgBltGetSide(source, level).From(startX.source, startY.source), endX - startX.dest,
                 endY - startY.dest, flags, inverse.Get()});

        // The frame of blocks that the rectangle covers in part.
        const RectU covered{x.GetFirstCovered(level), y.GetFirstCovered(level), x.GetCoveredEnd(level),
                            y.GetCoveredEnd(level)};
        const RectU whole{startX.dest / destBlock.x, startY.dest / destBlock.y, x.GetWholeEnd(level),
                          y.GetWholeEnd(level)};
        Regenerate(dest, level, {covered.x0, covered.y0, covered.x1, whole.y0});
        Regenerate(dest, level, {covered.x0, whole.y1, covered.x1, covered.y1});
        Regenerate(dest, level, {covered.x0, whole.y0, whole.x0, whole.y1});
        Regenerate(dest, level, {whole.x1, whole.y0, covered.x1, whole.y1});
    }
    ASSERT(level);
    for (; level < dest.levels; ++level)
        Regenerate(dest, level,
                   {x.GetFirstCovered(level), y.GetFirstCovered(level), x.GetCoveredEnd(level),
                    y.GetCoveredEnd(level)});
    return way.passes;
}
