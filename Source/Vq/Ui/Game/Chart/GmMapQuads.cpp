#include "Vq/Ui/Game/Chart/GmMapQuads.h"

#include <cmath>

#include "Engine/Gr/Scene/GrModelTools.h"

CGmMapQuads::CGmMapQuads(const HGrTexture& texture, uint32_t sortOrder, EGrTexOp op)
    : m_geometry(GrDynasetCreate(GR_FVF_POSITION | GR_FVF_DIFFUSE | GR_FVF_TEXCOORDS(1))) {
    constexpr uint32_t TEX_FLAGS =
        GR_TEXFLAG_MODULATE_ARG | GR_TEXFLAG_DIFFUSE_COLOR | GR_TEXFLAG_DIFFUSE_ALPHA | GR_TEXFLAG_CLAMP;
    m_model = GrBuildModel(m_geometry,
                           GrMaterialCreate({{texture, op, TEX_FLAGS}}, GR_MATERIAL_INTERFACE, sortOrder));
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
    for (const auto& [center, color, uv, radians] : quads) {
        // The upper right corner, from the quad's middle. The other corners follow from it.
        const Coord2f corner =
            radians ? Coord2f{std::cos(radians) - std::sin(radians), std::sin(radians) + std::cos(radians)} *
                          halfSize
                    : Coord2f{halfSize, halfSize};
        const auto add = [&](Coord2f at, Coord2f texel) {
            *vertex++ = {{at.x, at.y, 0}, color, texel};
            low = {std::min(low.x, at.x), std::min(low.y, at.y), 0};
            high = {std::max(high.x, at.x), std::max(high.y, at.y), 0};
        };
        const Coord2f next = {-corner.y, corner.x};
        add(center + next, {uv.x0, uv.y0});
        add(center + corner, {uv.x1, uv.y0});
        add(center - corner, {uv.x0, uv.y1});
        add(center - next, {uv.x1, uv.y1});
    }
    GrDynasetUnlockVertices(m_geometry, low, high);

    uint16_t* index = GrDynasetLockIndices(m_geometry, quads.size() * 6).data();
    for (size_t first = 0; first < quads.size() * 4; first += 4)
        for (const uint32_t corner : {0, 1, 2, 2, 1, 3}) *index++ = uint16_t(first + corner);
    GrDynasetUnlockIndices(m_geometry);
}
