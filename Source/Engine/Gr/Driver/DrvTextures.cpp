#include "Engine/Gr/Driver/DrvTextures.h"

#include "Engine/Gr/Img/Image.h"

uint32_t DrvGetSkippedLevels(const DdiTextureInfo& info, uint32_t setting) {
    const bool isTiny = info.dims.x <= 4 && info.dims.y <= 4;
    if (isTiny || info.flags & (DDI_TEXTURE_RENDER_TARGET | GR_TEXTURE_FULL_DETAIL)) return 0;
    if (setting && info.flags & GR_TEXTURE_HIGH_DETAIL) --setting;
    return std::min(setting, info.levels - 1);
}

uint64_t DrvGetTextureBytes(const DdiTextureInfo& info, uint32_t skippedLevels) {
    const Coord2u dims = ImgCalcLevelDims(info.dims, skippedLevels);
    const uint64_t levelBytes = uint64_t{dims.x} * dims.y * ImgFmtGetBits(info.format) / 8;
    return info.levels < 2 ? levelBytes : levelBytes * 4 / 3;
}

std::optional<TRect<uint32_t>> DrvGetLevelRect(const TRect<uint32_t>& rect, Coord2u dims, uint32_t level) {
    if (rect.x0 >= rect.x1 || rect.y0 >= rect.y1) return {};
    dims = ImgCalcLevelDims(dims, level);
    const uint32_t x0 = rect.x0 >> level, y0 = rect.y0 >> level;
    const auto end = [level](uint32_t start, uint32_t v, uint32_t limit) {
        return std::min(std::max((v + (1u << level) - 1) >> level, start + 1), limit);
    };
    const uint32_t x1 = end(x0, rect.x1, dims.x), y1 = end(y0, rect.y1, dims.y);
    if (x0 >= x1 || y0 >= y1) return {};
    return TRect<uint32_t>{x0, y0, x1, y1};
}
