#include "Vq/Ui/Pregame/Cards/CardModels.h"

#include "Base/Rtl/Math.h"
#include "Engine/Gr/Scene/GrModelTools.h"
#include "Vq/Ui/Controls/Assets.h"
#include "Vq/Ui/Pregame/Cards/Assets.h"
#include "Vq/Ui/Pregame/Cards/UiCardSelect.h"

namespace {

constexpr uint32_t MATERIAL_FLAGS = GR_MATERIAL_NO_HAZE | GR_MATERIAL_DISABLE_CULLING;
constexpr float PICTURE_DEPTH = -0.005f, GLOW_DEPTH = -0.015f;

struct FlatVertex {
    Coord3f position;
    Coord2f uv;
};
constexpr uint32_t FLAT_FORMAT = GR_FVF_POSITION | GR_FVF_TEXCOORDS(1);

// A corner and its direction outwards. Corners are numbered clockwise from the top left.
struct Corner {
    Coord3f position, outward;
};
Corner GetCorner(const RectF& rect, uint32_t index) {
    const bool isRight = index % 4 == 1 || index % 4 == 2, isTop = index % 4 < 2;
    return {{isRight ? rect.x1 : rect.x0, isTop ? rect.y1 : rect.y0, 0},
            {isRight ? 1.0f : -1.0f, isTop ? 1.0f : -1.0f, 0}};
}

// Adds the two triangles between the last two pairs of vertices of a strip.
void JoinLastPairs(size_t vertexCount, TArray<uint16_t>& indices) {
    for (const size_t back : {4, 3, 2, 2, 3, 1}) indices.Add(static_cast<uint16_t>(vertexCount - back));
}

class CFrameMesh {
public:
    void AddSide(const Corner& from, const Corner& to) {
        // Two half-round beads: a narrow one beside the picture, and a broad one outside it.
        constexpr struct { float middle, radius; } BEADS[] = {{-0.001f, 0.004f}, {0.0105f, 0.0085f}};
        constexpr uint32_t STEPS = 6;
        const Coord3f outward = (from.outward + to.outward) * 0.5f;
        for (const auto [middle, radius] : BEADS)
            for (uint32_t step = 0; step <= STEPS; ++step) {
                const float angle = MATH_PI * static_cast<float>(step) / STEPS;
                const float across = -std::cos(angle);
                const Coord3f up = {0, 0, -std::sin(angle)};
                for (const Corner& end : {from, to})
                    m_vertices.Add({end.position + end.outward * (middle + across * radius) + up * radius +
                                        Coord3f{0, 0, PICTURE_DEPTH},
                                    outward * across + up});
                if (step) JoinLastPairs(m_vertices.Count(), m_indices);
            }
    }

    // A pyramid on a square that stands on its corner.
    void AddStud(const Corner& corner) {
        constexpr float RADIUS = 0.027f, HEIGHT = 0.016f, BASE_DEPTH = -0.014f;
        constexpr Coord3f WAYS[] = {{0, 1, 0}, {1, 0, 0}, {0, -1, 0}, {-1, 0, 0}};
        const Coord3f middle = corner.position + corner.outward * 0.006f + Coord3f{0, 0, BASE_DEPTH};
        for (uint32_t facet = 0; facet < 4; ++facet) {
            const Coord3f &first = WAYS[facet], &second = WAYS[(facet + 1) % 4];
            const Coord3f normal = MathNormalize((first + second) * HEIGHT + Coord3f{0, 0, -RADIUS});
            for (const Coord3f& offset : {first * RADIUS, second * RADIUS, Coord3f{0, 0, -HEIGHT}}) {
                m_indices.Add(static_cast<uint16_t>(m_vertices.Count()));
                m_vertices.Add({middle + offset, normal});
            }
        }
    }

    HGrGeoset Finish() const {
        return GrGeosetCreate(GR_FVF_POSITION | GR_FVF_NORMAL, m_vertices, m_indices);
    }

private:
    struct Vertex {
        Coord3f position, normal;
    };
    TArray<Vertex> m_vertices;
    TArray<uint16_t> m_indices;
};

}  // namespace

HGrModel CardBuildPicture(const RectF& rect, const RectF& texRect, const HGrMaterial& material) {
    const FlatVertex vertices[] = {{{rect.x0, rect.y1, PICTURE_DEPTH}, {texRect.x0, texRect.y0}},
                                   {{rect.x1, rect.y1, PICTURE_DEPTH}, {texRect.x1, texRect.y0}},
                                   {{rect.x0, rect.y0, PICTURE_DEPTH}, {texRect.x0, texRect.y1}},
                                   {{rect.x1, rect.y0, PICTURE_DEPTH}, {texRect.x1, texRect.y1}}};
    constexpr uint16_t indices[] = {0, 1, 2, 1, 3, 2};
    return GrBuildModel(GrGeosetCreate(FLAT_FORMAT, vertices, indices), material);
}

HGrModel CardBuildFrame(const RectF& rect) {
    CFrameMesh mesh;
    for (uint32_t i = 0; i < 4; ++i) {
        mesh.AddSide(GetCorner(rect, i), GetCorner(rect, i + 1));
        mesh.AddStud(GetCorner(rect, i));
    }
    // A sphere map makes the metal glint when the card turns.
    const GrLayer brass = {GrTextureCreateFromFile(PICTURE_CARD_METAL), GR_TEXOP_LOAD,
                           GR_TEXFLAG_CLAMP | GR_TEXFLAG_TRANSFORM, GR_TEXARRAY_NORMAL};
    const HGrModel model = GrBuildModel(mesh.Finish(), GrMaterialCreate({brass}, MATERIAL_FLAGS));
    GrModelSetTexMatrix(model, 0, GrMatrixFromRows({0.5f, 0, 0, 0.5f}, {0, -0.5f, 0, 0.5f}, {0, 0, 1, 0}));
    return model;
}

HGrModel CardBuildGlow(const RectF& rect) {
    constexpr float WIDTH = 0.0234375f;
    // Half a texel keeps filtering from mixing in the bright edge of the picture's other half.
    constexpr float HALF_TEXEL = 0.5f / PICTURE_SELECTION_LIGHTS.dims.y;
    TArray<FlatVertex> vertices;
    TArray<uint16_t> indices;
    // The picture's lower half is a steady glow, and its upper half has the lights.
    for (const float v : {0.5f, 0.0f})
        for (uint32_t i = 0; i <= 4; ++i) {
            const auto [position, outward] = GetCorner(rect, i);
            const Coord3f edge = position + Coord3f{0, 0, GLOW_DEPTH};
            const float u = static_cast<float>(i) / 4;
            vertices.Add({edge, {u, v}});
            vertices.Add({edge - outward * WIDTH, {u, v + 0.5f - HALF_TEXEL}});
            if (i) JoinLastPairs(vertices.Count(), indices);
        }
    const GrLayer lights = {GrTextureCreateFromFile(PICTURE_SELECTION_LIGHTS), GR_TEXOP_ADD_ALPHA,
                            GR_TEXFLAG_CLAMP_V | GR_TEXFLAG_TRANSFORM};
    return GrBuildModel(GrGeosetCreate(FLAT_FORMAT, vertices, indices),
                        GrMaterialCreate({lights}, MATERIAL_FLAGS | GR_MATERIAL_NO_DEPTH_WRITE));
}

HGrMaterial UiCardCreateMaterial(const HGrTexture& texture) {
    return GrMaterialCreate({{texture, GR_TEXOP_LOAD, GR_TEXFLAG_CLAMP | GR_TEXFLAG_SHARP}}, MATERIAL_FLAGS);
}

HGrMaterial UiCardCreateMaterial(const FilePath& picture) {
    return UiCardCreateMaterial(GrTextureCreateFromFile(picture, GR_TEXTURE_FULL_DETAIL));
}
