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
