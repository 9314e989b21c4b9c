#include "Vq/Ui/Game/Chart/GmMapFade.h"

#include "Engine/Gr/Scene/GrModelTools.h"

namespace {

constexpr uint32_t GRADIENT_SIDE = 32;

// From white in the first row to black in the last.
HGrTexture MakeGradient() {
    CImage image(GR_FORMAT_L8, {GRADIENT_SIDE, GRADIENT_SIDE}, 1);
    std::byte* texel = image.GetBits().data();
    for (uint32_t row = 0; row < GRADIENT_SIDE; ++row)
        texel = std::fill_n(texel, GRADIENT_SIDE, std::byte(255 - row * 255 / (GRADIENT_SIDE - 1)));
    return GrTextureCreate(std::move(image), GR_TEXTURE_NO_MIPS);
}

HGrGeoset MakeGeoset(const RectF& inner, float band, const RectF& outer) {
    struct Vertex {
        Coord3f position;
        Coord2f uv;
    };
    constexpr float DARK = 0.5f / GRADIENT_SIDE, CLEAR = 1 - DARK;
    const auto [x0, y0, x1, y1] = inner;
    const auto dark = [](float x, float y) { return Vertex{{x, y, 0}, {DARK, DARK}}; };
    const auto clear = [](float x, float y) { return Vertex{{x, y, 0}, {CLEAR, CLEAR}}; };
    const Vertex vertices[] = {// The bands at the left and the right,
                               dark(x0, y1), clear(x0 + band, y1), dark(x0, y0), clear(x0 + band, y0),  //
                               clear(x1 - band, y1), dark(x1, y1), clear(x1 - band, y0), dark(x1, y0),
                               // the inner edges of those at the top and the bottom, and the outer corners.
                               clear(x0, y1 - band), clear(x1, y1 - band), clear(x0, y0 + band),
                               clear(x1, y0 + band),  //
                               dark(outer.x0, outer.y1), dark(outer.x1, outer.y1), dark(outer.x0, outer.y0),
                               dark(outer.x1, outer.y0)};
    constexpr uint16_t indices[] = {0, 1, 3,  0,  3,  2,  4, 5,  7,  4, 7,  6,  0,  5,  9,  0,
                                    9, 8, 10, 11, 7,  10, 7, 2,  12, 0, 2,  12, 2,  14, 13, 15,
                                    5, 5, 15, 7,  12, 13, 5, 12, 5,  0, 14, 2,  15, 2,  7,  15};
    return GrGeosetCreate(GR_FVF_POSITION | GR_FVF_TEXCOORDS(1), vertices, indices);
}

}  // namespace

HGrModel GmMapCreateFadeFrameModel(const RectF& inner, float band, const RectF& outer) {
    const HGrMaterial material = GrMaterialCreate(
        {{MakeGradient(), GR_TEXOP_DARKEN, GR_TEXFLAG_TINTED | GR_TEXFLAG_CLAMP}}, GR_MATERIAL_INTERFACE, 15);
    return GrBuildModel(MakeGeoset(inner, band, outer), material);
}

void GmMapUpdateFadeFrameModel(const HGrModel& model, const RectF& inner, float band, const RectF& outer) {
    GrModelSetSubmodelGeometry(model, 0, MakeGeoset(inner, band, outer));
}
