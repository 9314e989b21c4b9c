#include "Sandbox/Content/Model/ModelLook.h"

#include "Engine/Model/Format/ModelRecords.h"
#include "Sandbox/Content/Model/ModelFiles.h"

namespace {

constexpr uint32_t BY_VERTEX = GR_TEXFLAG_LIT | GR_TEXFLAG_DIFFUSE_ALPHA;
constexpr uint8_t AIRY = MDLEXP_MTL_TWO_SIDED | MDLEXP_MTL_NO_DEPTH_WRITE;

}  // namespace

ModelLook LookPainted(FileId texture) { return {{{texture}}}; }

ModelLook LookCutOut(FileId texture) { return {{{texture, GR_TEXOP_ALPHA_TEST}}, MDLEXP_MTL_TWO_SIDED}; }

ModelLook LookGlow(FileId texture, TModelKeys<uint32_t> colors) {
    return {{{texture, GR_TEXOP_ADD_ALPHA, GR_TEXFLAG_TINTED}}, AIRY, GR_SORT_TRANSLUCENT, std::move(colors)};
}

ModelLook LookSparks(FileId texture, TModelKeys<uint32_t> colors) {
    return {{{texture, GR_TEXOP_ADD_ALPHA, BY_VERTEX}}, AIRY, GR_SORT_TRANSLUCENT, std::move(colors)};
}

ModelLook LookSmoke(FileId texture, TModelKeys<uint32_t> colors) {
    return {{{texture, GR_TEXOP_BLEND, BY_VERTEX}},
            AIRY | MDLEXP_MTL_SORT_FARTHEST,
            GR_SORT_TRANSLUCENT,
            std::move(colors)};
}

ModelLook LookLustre(FileId texture, TModelKeys<Coord4f> glow) {
    return {.layers = {{texture}, {MODEL_FILE_HIGHLIGHT}},
            .materialFile = MODEL_FILE_LUSTRE,
            .constants = {{"mdlGlow", std::move(glow)}}};
}
