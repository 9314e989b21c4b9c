// Paints a part's picture into its component's rectangles of a texture that the whole figure shares.
#pragma once

#include "Vq/Composite/CpsApi.h"

HGrTexture CpsTexCreateBlitTexture(ECompositeBlit blit, ECpsResolution resolution);

// The figure whose textures are painted.
struct CpsCanvas {
    HModel model;
    uint32_t profession;
    ECharSex sex;
    ECpsResolution resolution;
};

// The tint applies where the mask's alpha allows it, and without a mask everywhere.
struct CpsPicture {
    HGrTexture texture, mask;
    std::optional<GrColorAdjust> tint;
    uint32_t bltFlags;
};
void CpsTexBlit(const CpsCanvas& canvas, ECompositeBlit blit, ECompositeComponent component,
                const CpsPicture& picture);

// Dyes a texture that is a single picture, in place.
void CpsTexDye(const HGrTexture& texture, const HGrTexture& mask, const GrColorAdjust& dye);

constexpr uint32_t CPS_BLT_BLEND_COLOR = GR_BLT_BLEND | GR_BLT_PRESERVE_DEST_ALPHA;
constexpr uint32_t CpsTexGetDivisor(ECpsResolution resolution) {
    return resolution == CPS_RESOLUTION_HALF ? 2 : 1;
}
