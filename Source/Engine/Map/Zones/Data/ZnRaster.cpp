#include "Engine/Map/Zones/Data/ZnRaster.h"

#include "Engine/Map/Base/CellWindow.h"
#include "Engine/Map/Zones/Data/ZnDef.h"

namespace {

constexpr float SQUARE = ZnGetCellSize(1);
constexpr int32_t SQUARES_PER_BYTE = 4;
constexpr size_t BLOCK_BYTES_MAX = 8 << 20;  // eight times the largest map
constexpr int32_t SQUARES_MAX = 1 << 20;     // from the origin

struct Place {
    size_t byte;
    uint32_t shift;
};
Place GetPlace(const ZnRaster& raster, Coord2i square) {
    const size_t index =
        size_t(square.y - raster.rect.y0) * raster.rect.Width() + (square.x - raster.rect.x0);
    return {raster.offset + index / SQUARES_PER_BYTE, uint32_t(6 - 2 * (index % SQUARES_PER_BYTE))};
}

size_t GetByteCount(const RectI& rect) { return size_t(rect.Width() / SQUARES_PER_BYTE) * rect.Height(); }

EZnCoverage Classify(const CZnBsp& polygon, Coord2i square) {
    const Coord2f corner = {SQUARE * float(square.x), SQUARE * float(square.y)};
    const Coord2f east = {SQUARE, 0}, north = {0, SQUARE};
    bool isAllInside = true;
    for (const CZnBsp::Segment& edge : {CZnBsp::Segment{corner, east},
                                        {corner + north, east},
                                        {corner + north, -north},
                                        {corner + north + east, -north}}) {
        const auto [inside, outside] = polygon.ClipSegment(edge);
        if (inside && outside) return ZN_BOUNDARY;
        isAllInside &= inside;
    }
    return isAllInside ? ZN_INSIDE : polygon.ContainsPoint(corner) ? ZN_BOUNDARY : ZN_OUTSIDE;
}

// The smallest cells are halved towards the origin, and not downward. Stored maps are populated by that.
RectI GetSquares(uint32_t level, Coord2i cell) {
    if (level == 0) return {cell.x / 2, cell.y / 2, cell.x / 2 + 1, cell.y / 2 + 1};
    const int32_t side = 1 << (level - 1);
    return {cell.x * side, cell.y * side, (cell.x + 1) * side, (cell.y + 1) * side};
}

}  // namespace

Result<ZnRaster> ZnRaster::Build(const CZnBsp& polygon, const RectF& bounds, ByteArray& block) {
    ZnRaster raster = {uint32_t(block.Count())};
    if (!MathRectIsValid(bounds)) return raster;
    RectI& rect = raster.rect;
    rect = {MathFloorToInt(bounds.x0 / SQUARE), MathFloorToInt(bounds.y0 / SQUARE),
            MathCeilToInt(bounds.x1 / SQUARE), MathCeilToInt(bounds.y1 / SQUARE)};
    rect.x1 = rect.x0 + MathNextMultiplePow2(rect.Width(), SQUARES_PER_BYTE);
    if (block.Count() + GetByteCount(rect) > BLOCK_BYTES_MAX) return Fail("the zones cover too much");

    block.SetCount(block.Count() + GetByteCount(rect));
    MapForEachCell(rect, [&](Coord2i square) {
        const auto [byte, shift] = GetPlace(raster, square);
        block[byte] |= std::byte(Classify(polygon, square) << shift);
    });
    return raster;
}

bool ZnRaster::LiesIn(std::span<const std::byte> block) const {
    const auto isNear = [](int32_t at) { return at > -SQUARES_MAX && at < SQUARES_MAX; };
    return std::ranges::all_of(std::array{rect.x0, rect.y0, rect.x1, rect.y1}, isNear) &&
           MathRectIsValid(rect) && rect.Width() % SQUARES_PER_BYTE == 0 &&
           offset + GetByteCount(rect) <= block.size();
}

EZnCoverage ZnRaster::GetCoverage(std::span<const std::byte> block, uint32_t level, Coord2i cell) const {
    const RectI squares = GetSquares(level, cell), known = MathRectIntersect(squares, rect);
    bool isTouched = false;
    for (int32_t y = known.y0; y < known.y1; ++y)
        for (int32_t x = known.x0; x < known.x1; ++x) {
            const auto [byte, shift] = GetPlace(*this, {x, y});
            const uint32_t value = uint32_t(block[byte]) >> shift & 3;
            if (value == ZN_BOUNDARY) return ZN_BOUNDARY;
            isTouched |= value == ZN_INSIDE;
        }
    return !isTouched ? ZN_OUTSIDE : known == squares ? ZN_INSIDE : ZN_BOUNDARY;
}
