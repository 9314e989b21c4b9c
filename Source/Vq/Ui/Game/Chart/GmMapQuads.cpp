#include "Vq/Ui/Game/Chart/GmMapQuads.h"

#include "Engine/Gr/Scene/GrModelTools.h"

CGmMapQuads::CGmMapQuads(const HGrTexture& texture, uint32_t sortOrder)
    : m_geometry(GrDynasetCreate(GR_FVF_POSITION | GR_FVF_DIFFUSE | GR_FVF_TEXCOORDS(1))) {
    constexpr uint32_t TEX_FLAGS =
        GR_TEXFLAG_MODULATE_ARG | GR_TEXFLAG_DIFFUSE_COLOR | GR_TEXFLAG_DIFFUSE_ALPHA | GR_TEXFLAG_CLAMP;
    m_model = GrBuildModel(m_geometry, GrMaterialCreate({{texture, GR_TEXOP_BLEND, TEX_FLAGS}},
                                                        GR_MATERIAL_INTERFACE, sortOrder));
}

void CGmMapQuads::Set(std::span<const GmMapQuad> quads, float halfSize) const {
    struct Vertex {
        Coord3f position;
        uint32_t color;
        Coord2f uv;
    };
    quads = quads.first(std::min<size_t>(quads.size(), (UINT16_MAX + 1) / 4));
    Coord3f low = {}, high = {};
    if (!quads.empty()) low = high = {quads[0].center.x, quads[0].center.y, 0};
    Vertex* vertex = GrDynasetLockVertices<Vertex>(m_geometry, quads.size() * 4).data();
    for (const auto& [center, color, uv] : quads) {
        const float left = center.x - halfSize, right = center.x + halfSize, bottom = center.y - halfSize,
                    top = center.y + halfSize;
        *vertex++ = {{left, top, 0}, color, {uv.x0, uv.y0}};
        *vertex++ = {{right, top, 0}, color, {uv.x1, uv.y0}};
        *vertex++ = {{left, bottom, 0}, color, {uv.x0, uv.y1}};
        *vertex++ = {{right, bottom, 0}, color, {uv.x1, uv.y1}};
        low = {std::min(low.x, left), std::min(low.y, bottom), 0};
        high = {std::max(high.x, right), std::max(high.y, top), 0};
    }
    GrDynasetUnlockVertices(m_geometry, low, high);

    uint16_t* index = GrDynasetLockIndices(m_geometry, quads.size() * 6).data();
    for (size_t first = 0; first < quads.size() * 4; first += 4)
        for (const uint32_t corner : {0, 1, 2, 2, 1, 3}) *index++ = uint16_t(first + corner);
    GrDynasetUnlockIndices(m_geometry);
}
