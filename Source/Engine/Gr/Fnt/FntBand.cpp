#include "Engine/Gr/Fnt/FntBand.h"

#include <algorithm>
#include <bit>

#include "Base/Rtl/Math.h"

namespace {

constexpr uint32_t STEP = FNT_PAGE_SIDE - 1;  // columns from band to band
constexpr uint32_t SIDE_MIN = 4;
constexpr uint32_t ASPECT_MAX = 8;

constexpr uint32_t RoundUp(uint32_t side) { return std::max(std::bit_ceil(side), SIDE_MIN); }

}  // namespace

CFntBands::CFntBands(const RectI& clip) : m_clip(clip) {
    m_clip.y1 = std::min<int32_t>(clip.y1, clip.y0 + STEP);
    m_height = RoundUp(static_cast<uint32_t>(m_clip.Height()) + 1);
    m_count = static_cast<uint32_t>(m_clip.Width()) / STEP + 1;
    m_perPage = FNT_PAGE_SIDE / m_height;
}

FntPage CFntBands::GetPage(uint32_t page) const {
    ASSERT(page < GetPageCount());
    const uint32_t first = page * m_perPage, end = std::min(first + m_perPage, m_count);
    if (end < m_count) return {{FNT_PAGE_SIDE, FNT_PAGE_SIDE}, first, end};
    Coord2u dims = {FNT_PAGE_SIDE, RoundUp((end - first) * m_height)};
    if (end - first == 1) {
        const RectI last = GetBand(first).clip;
        dims.x = std::max(RoundUp(static_cast<uint32_t>(last.Width())), m_height);
    }
    dims.y = std::max(dims.y, dims.x / ASPECT_MAX);
    return {dims, first, end};
}

FntBand CFntBands::GetBand(uint32_t band) const {
    ASSERT(band < m_count);
    const uint32_t column = band * STEP;
    const int32_t x0 = m_clip.x0 + static_cast<int32_t>(column) - 1;
    const int32_t x1 = std::min<int32_t>(x0 + FNT_PAGE_SIDE, m_clip.x1 + 1);
    return {{x0, m_clip.y0, x1, m_clip.y1}, {0, band % m_perPage * m_height}, column};
}

RectI FntCalcClip(Coord2u dims, Coord2f position, float height, const RectF& rect) {
    const auto columns = static_cast<float>(dims.x), rows = static_cast<float>(dims.y);
    const float width = height * columns / rows;
    RectI clip = {0, 0, static_cast<int32_t>(dims.x), static_cast<int32_t>(dims.y)};
    if (!(width > 0)) return {};
    if (position.x < rect.x0) clip.x0 = MathFloorToInt((rect.x0 - position.x) * columns / width);
    if (rect.x1 < position.x + width)
        clip.x1 = MathCeilToInt(columns * std::max(rect.x1 - position.x, 0.0f) / width);
    if (position.y < rect.y0)
        clip.y1 = static_cast<int32_t>(dims.y) - MathFloorToInt(rows * (rect.y0 - position.y) / height);
    if (rect.y1 < position.y + height)
        clip.y0 = MathFloorToInt((position.y + height - rect.y1) * rows / height);
    return MathRectIsEmpty(clip) ? RectI{} : clip;
}
