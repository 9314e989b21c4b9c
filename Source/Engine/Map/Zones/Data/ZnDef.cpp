#include "Engine/Map/Zones/Data/ZnDef.h"

#include "Base/Rtl/Math.h"

RectI ZnGetCells(const RectF& mapRect, uint32_t level) {
    const auto toCells = [&](float at) { return MathRoundToInt(at / ZnGetCellSize(level)); };
    return {toCells(mapRect.x0), toCells(mapRect.y0), toCells(mapRect.x1), toCells(mapRect.y1)};
}

uint32_t ZnGetLevel(float radius) {
    constexpr float RADIUS_LIMITS[ZONE_LEVEL_COUNT - 1] = {9.6f, 19.2f, 38.4f, 76.8f};
    return uint32_t(std::ranges::count_if(RADIUS_LIMITS, [&](float limit) { return radius >= limit; }));
}

uint32_t ZnGetReach(uint32_t level, uint32_t detail) {
    constexpr uint32_t REACHES[ZONE_LEVEL_COUNT] = {1920, 4416, 7296, 12288, 15360};
    return detail * REACHES[level] * (level == ZONE_LEVEL_TUFTS && detail > 1 ? 2 : 1);
}

float ZnLayer::GetFadeStart(uint32_t detail) const {
    const uint32_t margin = fadeClass == ZN_FADE_SHORT ? 500 : fadeClass == ZN_FADE_LONG ? 2000 : 1000;
    const uint32_t reach = ZnGetReach(ZnGetLevel(radius), detail);
    return float(reach - std::min(margin, reach / 2));
}
