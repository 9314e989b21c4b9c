// Paints a cape in layers: the cloth, a pattern, the trim, and the emblem.
#include "Base/Rtl/Log.h"
#include "Vq/Composite/CpsCache.h"
#include "Vq/Composite/CpsTex.h"
#include "Vq/Composite/CpsUi.h"
#include "Vq/Const/ConstColor.h"

namespace {

// Indexed by style, from 1.
constexpr GrColorAdjust TRIMS[] = {
    {0.15f, 0.6f, 0, 0, 1},        {0.15f, 1, 0.8f, 0.65f, 1},   {0.15f, 1, 0.6f, 0.9f, 0.4f},
    {0.15f, 0.9f, 0, 0.9f, 0.35f}, {0.15f, 1, 3.8f, 0.8f, 0.5f}, {0.15f, 0.8f, 2.2f, 0.6f, 0.7f},
    {0.15f, 0.5f, 5, 1, 0.2f},     {0.15f, 1, 0.5f, 0.8f, 0.7f}, {0.15f, 0, 0, 0, 0},
    {0.3f, 0.8f, 0, 0, 1},         {0.15f, 1, 5.8f, 0.7f, 0.6f}, {0.3f, 1, 0, 0, 1},
    {0.9f, 1, 2.8f, 0.9f, 1}};
constexpr float TEAM_PATTERN_DARKER = 0.25f;
constexpr uint32_t EMBLEM_HALF_SIZE = 64, DXT_BLOCK = 4;

GrColorAdjust GetGuildColor(uint32_t packed) {
    return ConstColorGuildPackedToAdjust(packed % (COLOR_COUNT_GUILD * COLOR_COUNT_GUILD_BRIGHTNESS));
}

// The upper half of an ornament's alpha range is added to the cape's outline; the lower half masks the
// ornament.
void AddOrnament(const HGrTexture& cape, Coord2u at, const HGrTexture& picture, const GrColorAdjust& color) {
    const HGrTexture ornament = GrTextureDuplicate(picture);
    GrTextureCopy(cape, at, ornament, GR_BLT_BLEND | GR_BLT_PRESERVE_DEST_RGB);
    GrTextureAdjust(ornament, color);
    GrTextureUnpack(ornament, IMG_UNPACK_LOWER);
    GrTextureCopy(cape, at, ornament, CPS_BLT_BLEND_COLOR);
}

}  // namespace

HGrTexture CpsCreateTabardTexture(ECpsResolution resolution) {
    return CpsTexCreateBlitTexture(COMPOSITE_BLIT_CAPE, resolution);
}

void CpsBlitTeamColors(const HGrTexture& texture, ECpsResolution resolution, uint32_t teamColorId,
                       const GuildTabard* tabard) {
    ASSERT(teamColorId || tabard);
    const auto load = [=](FileId file) {
        return CpsCacheGetTexture(file, resolution == CPS_RESOLUTION_HALF ? uint32_t{CPS_CACHE_HALVED} : 0)
            .texture;
    };
    const GuildTabardShape shape = ConstGuildGetTabardShape(tabard ? tabard->shape : 0);
    const HGrTexture cloth = load(shape.cloth);
    GrColorAdjust color =
        teamColorId ? ConstColorGetAgentColorRecord(teamColorId) : GetGuildColor(tabard->backgroundColor);
    GrTextureCopy(texture, {0, 0}, cloth);
    GrTextureAdjust(texture, color);
    if (!tabard) return;

    if (const FileId pattern = ConstGuildGetTabardPattern(tabard->pattern)) {
        const HGrTexture patterned = GrTextureDuplicate(cloth);
        GrTextureCopy(patterned, {0, 0}, load(pattern), GR_BLT_PRESERVE_DEST_RGB);
        color.brightness -= TEAM_PATTERN_DARKER;
        GrTextureAdjust(patterned, teamColorId ? color : GetGuildColor(tabard->patternColor));
        GrTextureCopy(texture, {0, 0}, patterned, CPS_BLT_BLEND_COLOR);
    }
    if (tabard->style > std::size(TRIMS))
        LogPrintfThrottled(LOG_ERROR, "Composite: no tabard style %u", tabard->style);
    else if (tabard->style)
        AddOrnament(texture, {0, 0}, load(shape.trim), TRIMS[tabard->style - 1]);
    if (const FileId emblem = ConstGuildGetEmblem(tabard->emblem)) {
        const uint32_t middle =
            ConstCompositeGetBlitDims(COMPOSITE_BLIT_CAPE).x * 2 / 3 / DXT_BLOCK * DXT_BLOCK;
        AddOrnament(texture, {(middle - EMBLEM_HALF_SIZE) / CpsTexGetDivisor(resolution), 0}, load(emblem),
                    GetGuildColor(tabard->emblemColor));
    }
}
