#include "Engine/Model/Impostor/Impostor.h"

#include "Engine/Gr/Scene/GrModelLayers.h"
#include "Engine/Gr/Scene/GrTransform.h"
#include "Engine/Model/Anim/ModelMatrix.h"
#include "Engine/Model/Anim/ModelQuat.h"

namespace {

// Keeps filtering away from the neighbours in the sheet.
constexpr float PICTURE_INSET = 0.006f;

Coord2f GetFacing(const Coord3f& forward) {
    return forward.x == 0 && forward.y == 0 ? Coord2f{0, 1} : MathNormalize(Coord2f{forward.x, forward.y});
}

// About the line of sight, by how far the model's up leans across it.
Coord4f GetRoll(float lean, bool isUpsideDown) {
    const Coord2f parts = MathNormalize(Coord2f{lean * std::abs(lean), -1});
    return isUpsideDown ? Coord4f{0, parts.y, 0, parts.x} : Coord4f{0, parts.x, 0, parts.y};
}

HGrModel CreateQuad(const CImpostorSet& set, const HGrMaterial& material) {
    struct Vertex {
        Coord3f position;
        Coord2f uv;
    };
    const auto [x0, z0, x1, z1] = set.GetQuad();
    const Vertex vertices[] = {
        {{x0, 0, z0}, {1, 1}}, {{x1, 0, z0}, {0, 1}}, {{x0, 0, z1}, {1, 0}}, {{x1, 0, z1}, {0, 0}}};
    constexpr uint16_t indices[] = {0, 2, 1, 1, 2, 3};
    const HGrModel quad =
        GrModelCreate({{GrGeosetCreate(GR_FVF_POSITION | GR_FVF_TEXCOORDS(1), vertices, indices), material}});
    GrModelSetLayer(quad, GR_MODEL_LAYER_PROPS);
    GrModelSetTag(quad, set.GetSubject().tag);
    return quad;
}

}  // namespace

TList<CModelImpostor, &CModelImpostor::m_link> CModelImpostor::s_withQuads;

CModelImpostor::CModelImpostor(const ImpostorSubject& subject, const Coord3f& position,
                               const Coord3f& forward, const Coord3f& up)
    : m_set(CImpostorSet::Acquire(subject, position, GetFacing(forward))) {
    SetPlacement(position, forward, up);
}

void CModelImpostor::SetPlacement(const Coord3f& position, const Coord3f& forward, const Coord3f& up) {
    m_position = position;
    const Coord2f facing = GetFacing(forward), lean = {up.x, up.y};
    m_rollAlongX = GetRoll(MathDot(lean, facing), up.z > 0);
    m_rollAlongY = GetRoll(MathCross(lean, facing), up.z > 0);
    if (ImpostorGetOctant(facing) != m_set->GetOctant())
        m_set = CImpostorSet::Acquire(m_set->GetSubject(), position, facing);
}

void CModelImpostor::StepFade(bool isWanted, int64_t now) {
    const int64_t elapsed = now - std::exchange(m_fadedAt, now);
    m_fade =
        static_cast<int32_t>(std::clamp<int64_t>(m_fade + (isWanted ? elapsed : -elapsed), 0, FADE_TICKS));
}

bool CModelImpostor::Update(const Coord3f& eye, float distanceSq, int64_t now, Wishes wishes) {
    const Coord3f sight = m_position - eye;
    const bool isFar = MathLengthSq(sight) >= distanceSq;
    const uint32_t angle = ImpostorGetOctant({sight.x, sight.y});
    const bool isWanted = isFar && m_set->HasRoom(angle);
    if (m_fade == FADE_UNDECIDED) {
        m_fade = isWanted ? FADE_TICKS : 0;
        m_fadedAt = now;
    }
    if (!wishes.isSecondView) StepFade(isWanted, now);
    if (!isFar && (wishes.isAtOnce || !m_fade)) return false;

    if (!wishes.isSecondView) m_set->CountUse(angle, now);
    const ImpostorPicture* picture = m_set->GetPicture(angle, now);
    if (!picture || !m_fade) return false;
    if (picture->serial != m_shownSerial) Show(*picture);
    return true;
}

void CModelImpostor::Show(const ImpostorPicture& picture) {
    m_shownSerial = picture.serial;
    m_materials = picture.materials;
    if (m_quad) {
        GrModelSetMaterial(m_quad, GetMaterial());
    } else {
        m_quad = CreateQuad(*m_set, GetMaterial());
        s_withQuads.LinkTail(*this);
    }
    const RectF& rect = picture.rect;
    const CGrTransformScope scope(GR_TRANSFORM_TEXTURE);
    GrTransformSet(GR_TRANSFORM_TEXTURE,
                   GrMatrixFromTexRows({rect.Width() - 2 * PICTURE_INSET, 0, rect.x0 + PICTURE_INSET},
                                       {0, 2 * PICTURE_INSET - rect.Height(), 1 - rect.y0 - PICTURE_INSET}));
    GrModelSetTexTransform(m_quad, 0);
}

const HGrModel& CModelImpostor::Place(const GrMatrix& billboard, const Coord3f& eye, float scale) {
    const Coord2f sight = MathNormalize(Coord2f{m_position.x - eye.x, m_position.y - eye.y});
    Coord4f rollAlongY = m_rollAlongY;
    if (sight.y > 0) rollAlongY.y = -rollAlongY.y;
    const GrMatrix turned = billboard * QuatNlerpMatrix(m_rollAlongX, rollAlongY, sight.y * sight.y);
    const GrMatrix world = ModelMatrixScale(ModelMatrixAt(m_position) * turned, scale);
    GrModelSetTransforms(m_quad, {&world, 1});
    return m_quad;
}

uint8_t CModelImpostor::SplitAlpha(uint8_t alpha) {
    const auto own = static_cast<uint8_t>(alpha * m_fade / FADE_TICKS);
    SetAlpha(own);
    return alpha - own;
}

void CModelImpostor::SetAlpha(uint8_t alpha) {
    GrModelSetAlpha(m_quad, alpha);
    const bool isSolid = alpha == UINT8_MAX;
    if (std::exchange(m_isSolid, isSolid) != isSolid) GrModelSetMaterial(m_quad, GetMaterial());
}

void CModelImpostor::ReleaseQuads() {
    for (CModelImpostor& impostor : s_withQuads) {
        impostor.m_quad = nullptr;
        impostor.m_materials = {};
        impostor.m_shownSerial = 0;
    }
    s_withQuads.UnlinkAll();
}
