#include "Vq/Composite/CpsTex.h"

#include <bit>

#include "Base/Rtl/Log.h"

namespace {

using Rect = TRect<uint32_t>;

// If there is a mask, the result takes its alpha from it, since the picture's format may have none.
HGrTexture MakeTinted(const CpsPicture& picture, Coord2u dims) {
    HGrTexture tinted;
    if (picture.mask) {
        const uint32_t height = std::bit_ceil(dims.y);
        tinted = GrTextureCreateEmpty(GR_FORMAT_DXT5, {std::max(std::bit_ceil(dims.x), height), height}, 0,
                                      GR_TEXTURE_ENABLE_MODIFICATION);
        GrTextureCopy(tinted, {0, 0}, picture.texture);
        GrTextureCopy(tinted, {0, 0}, picture.mask, GR_BLT_PRESERVE_DEST_RGB);
    } else {
        tinted = GrTextureDuplicate(picture.texture);
    }
    GrTextureAdjust(tinted, *picture.tint);
    return tinted;
}

}  // namespace

HGrTexture CpsTexCreateBlitTexture(ECompositeBlit blit, ECpsResolution resolution) {
    const Coord2u dims = ConstCompositeGetBlitDims(blit);
    const uint32_t divisor = CpsTexGetDivisor(resolution);
    // A texture of half resolution isn't halved again by the setting for texture detail.
    const uint32_t detail = resolution == CPS_RESOLUTION_HALF ? uint32_t{GR_TEXTURE_HIGH_DETAIL} : 0;
    return GrTextureCreateEmpty(ConstCompositeGetBlitFormat(blit), {dims.x / divisor, dims.y / divisor}, 0,
                                GR_TEXTURE_ENABLE_MODIFICATION | detail);
}

void CpsTexBlit(const CpsCanvas& canvas, ECompositeBlit blit, ECompositeComponent component,
                const CpsPicture& picture) {
    const HGrTexture target = ModelGetTexture(canvas.model, blit).texture;
    if (!target && picture.tint)
        LogPrintf(LOG_ERROR, "Composite::ITextureBlit(): ModelGetTexture() with blit id %u failed",
                  uint32_t{blit});
    const std::span<const Rect> rects =
        ConstCompositeGetBlitComponents(canvas.profession, canvas.sex, blit, component);
    if (!target || rects.empty()) return;

    const uint32_t divisor = CpsTexGetDivisor(canvas.resolution);
    const auto scaled = [=](const Rect& rect) {
        return Rect{rect.x0 / divisor, rect.y0 / divisor, rect.x1 / divisor, rect.y1 / divisor};
    };
    const Rect box = scaled(ConstCompositeGetBounds(rects));
    const auto paint = [&](const HGrTexture& source, uint32_t bltFlags) {
        for (const Rect& whole : rects) {
            const auto [x0, y0, x1, y1] = scaled(whole);
            GrTextureBlt(target, {x0, y0}, source, {x0 - box.x0, y0 - box.y0, x1 - box.x0, y1 - box.y0}, 0,
                         bltFlags);
        }
    };
    if (!picture.tint || picture.mask) paint(picture.texture, picture.bltFlags);
    if (picture.tint)
        paint(MakeTinted(picture, box.Size()), picture.mask ? CPS_BLT_BLEND_COLOR : picture.bltFlags);
}

void CpsTexDye(const HGrTexture& texture, const HGrTexture& mask, const GrColorAdjust& dye) {
    if (!mask) return GrTextureAdjust(texture, dye);
    const HGrTexture dyed = GrTextureDuplicate(texture);
    GrTextureAdjust(dyed, dye);
    GrTextureCopy(dyed, {0, 0}, mask, GR_BLT_PRESERVE_DEST_RGB);
    GrTextureCopy(texture, {0, 0}, dyed, CPS_BLT_BLEND_COLOR);
}
