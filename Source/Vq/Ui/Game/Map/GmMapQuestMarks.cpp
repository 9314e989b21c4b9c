#include "Vq/Ui/Game/Map/GmMapQuestMarks.h"

#include "Base/Rtl/Math.h"
#include "Engine/Gr/Scene/GrRender.h"
#include "Engine/Gr/Scene/GrTransform.h"
#include "Vq/Ui/Game/Chart/Assets.h"
#include "Vq/Ui/Game/Chart/GmMapChart.h"
#include "Vq/Ui/Game/Map/GmMapTiles.h"

CGmMapQuestMarks::CGmMapQuestMarks() {
    const HGrTexture texture = GrTextureCreateFromFile(PICTURE_MAP_QUEST, GR_TEXTURE_FULL_DETAIL);
    const HGrMaterial material = GrMaterialCreate(
        {{texture, GR_TEXOP_BLEND, GR_TEXFLAG_TINTED | GR_TEXFLAG_CLAMP}}, MAP_MATERIAL_FLAGS);
    constexpr RectF AREA = {-0.5f, -0.5f, 0.5f, 0.5f};
    m_star.model = GmMapBuildQuad(AREA, material, {0, 0, 0.5f, 1});
    m_pointer.model = GmMapBuildQuad(AREA, material, {0.5f, 0, 1, 1});
}

void CGmMapQuestMarks::SetMap(const WorldMapRect& rect) {
    m_map = rect;
    Aim();
}

void CGmMapQuestMarks::SetPlayer(Coord2f point) {
    // Turns the pointer only for the first position, so that it doesn't move with each step.
    const bool isFirst = m_player == Coord2f{};
    m_player = point;
    if (isFirst) Aim();
}

void CGmMapQuestMarks::SetPoints(std::optional<Coord2f> wayOut, std::optional<Coord2f> goal) {
    m_pointer.point = wayOut;
    m_star.point = goal;
    Aim();
}

void CGmMapQuestMarks::Aim() {
    m_pointer.radians = 0;
    if (!m_pointer.point || MathRectIsEmpty(m_map)) return;
    const Coord2f middle = {float(m_map.x0 + m_map.x1) / 2, float(m_map.y0 + m_map.y1) / 2};
    const Coord2f fromMiddle = *m_pointer.point - middle, fromPlayer = *m_pointer.point - m_player;
    const Coord2f way = MathDot(fromMiddle, fromPlayer) < 0 ? fromPlayer : fromMiddle;
    m_pointer.radians = std::atan2(-way.y, way.x);
}

void CGmMapQuestMarks::Update(float seconds) {
    constexpr float TURNS_A_SECOND = 1 / 16.0f;
    m_star.radians = std::fmod(m_star.radians - seconds * TURNS_A_SECOND * 2 * MATH_PI, 2 * MATH_PI);
}

void CGmMapQuestMarks::Render(float detail, float opacity) const {
    constexpr float SIZE = 24, NEAR = 36;
    const bool inDetail = detail == 1;
    const Mark& mark = inDetail && m_pointer.point ? m_pointer : m_star;
    if (!mark.point) return;
    if (inDetail)
        opacity *= std::min(1.0f, MathLength(*mark.point - m_player) / NEAR);
    else if (m_pointer.point)
        opacity *= 1 - detail;  // the star makes way for the pointer
    {
        const CGrTransformScope scope(GR_TRANSFORM_WORLD);
        GrTransformIdentity(GR_TRANSFORM_WORLD);
        GrTransformTranslate(GR_TRANSFORM_WORLD, GmMapToModel(*mark.point));
        GrTransformScaleUniform(GR_TRANSFORM_WORLD, SIZE * m_scale);
        GrTransformRotate(GR_TRANSFORM_WORLD, mark.radians, {0, 0, -1});
        GrModelSetTransform(mark.model, 0);
    }
    GrModelSetAlpha(mark.model, uint8_t(opacity * 255));
    GrModelSetCamera(mark.model);
    GrDeviceRenderModels({&mark.model, 1});
}
