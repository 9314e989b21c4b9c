#include <bit>

#include "Engine/Gr/Effects/ClothObject.h"
#include "Engine/Gr/Effects/ClothVertex.h"
#include "Engine/Gr/Effects/EffectBox.h"
#include "Engine/Gr/Scene/IGrModel.h"

namespace {

constexpr float STEP_SECONDS = 1.0f / 30;
constexpr float SECONDS_MIN = 1e-8f;
constexpr float JUMP_DISTANCE = 40;  // what moves farther in one step was put there, and didn't fly

Coord3f ToCoord3(const Coord4f& v) { return {v.x, v.y, v.z}; }
Coord4f ToCoord4(const Coord3f& v) { return {v.x, v.y, v.z, 0}; }

GrMatrix Between(const GrMatrix& a, const GrMatrix& b, float t) {
    GrMatrix m;
    for (int row = 0; row < 3; ++row)
        for (int column = 0; column < 4; ++column)
            m.m[row][column] = a.m[row][column] + (b.m[row][column] - a.m[row][column]) * t;
    m.flags = a.flags | b.flags;
    return m;
}

// Whether the transform has turned by more than a third of a circle. What does so in one step was turned
// there, and takes its cloth along.
bool HasTurned(const GrMatrix& from, const GrMatrix& to) {
    float sum = 0;
    for (int row = 0; row < 3; ++row)
        for (int column = 0; column < 3; ++column) sum += from.m[row][column] * to.m[row][column];
    return sum < 0;
}

// Within 3 %, which lighting doesn't show.
Coord3f NormalizeRoughly(const Coord3f& v) {
    const float lengthSq = MathLengthSq(v);
    const float root = std::bit_cast<float>((0xBE800000 - std::bit_cast<uint32_t>(lengthSq)) >> 1);
    return v * (root * (1.47f - 0.47f * lengthSq * root * root));
}

}  // namespace

void CGrCloth::Step(float seconds, const HGrModel& model, uint32_t submodel, const GrClothForces& forces) {
    if (!s_isOn || (seconds < SECONDS_MIN && m_hasStepped)) return;
    m_timer -= seconds;
    if (m_timer > 0) return;
    m_timer = std::max(m_timer + STEP_SECONDS, 0.0f);

    const std::span<const GrMatrix> transforms = IGrModelGetSubmodelTransforms(model, submodel);
    ASSERT(transforms.size() == GetGroupCount());
    const bool isReset = Follow(transforms[m_groups[0]]);
    const float mass = forces.mass > 0 ? forces.mass : 1;
    const Coord3f moved = m_anchor.GetTranslation() - m_previousAnchor.GetTranslation();
    // Wind on a cloth without weight is no number.
    const Coord3f wanted = std::isfinite(MathLengthSq(forces.acceleration)) ? forces.acceleration : Coord3f{};
    const Coord3f acceleration = wanted - moved * (1 / (STEP_SECONDS * mass));

    CClothParticles& particles = m_levels[m_level].particles;
    particles.Move(acceleration * (STEP_SECONDS * STEP_SECONDS));
    const std::span<Coord4f> positions = particles.GetPositions();
    static TArray<Coord4f> s_locked;
    static TArray<ClothObstacle> s_obstacles;
    s_locked.Clear();
    for (uint32_t i = 0; i < m_lockedCount; ++i)
        s_locked.Add(ToCoord4(transforms[m_groups[i]].Point(m_restPositions[i])));
    GetObstacles(model, s_obstacles);
    for (uint32_t i = 0; i < forces.rigidness; ++i) {
        particles.Relax();
        particles.Collide(s_obstacles, m_lockedCount);
        std::copy(s_locked.begin(), s_locked.end(), positions.begin());
    }
    if (isReset) std::copy(positions.begin(), positions.end(), particles.GetPrevious().begin());

    UpdateBound();
    std::swap(m_normals, m_previousNormals);
    UpdateNormals();
}

// Takes over where the cloth is now. Returns whether it was put there and has no speed.
bool CGrCloth::Follow(const GrMatrix& anchor) {
    CClothParticles& particles = m_levels[m_level].particles;
    const std::span<Coord4f> positions = particles.GetPositions(), previous = particles.GetPrevious();
    bool isReset = !m_hasStepped;
    if (isReset) {
        for (size_t i = 0; i < positions.size(); ++i)
            positions[i] = previous[i] = ToCoord4(anchor.Point(ToCoord3(positions[i])));
    } else {
        const Coord3f moved = anchor.GetTranslation() - m_anchor.GetTranslation();
        const bool hasTurned = HasTurned(m_anchor, anchor);
        isReset = hasTurned || MathLengthSq(moved) > JUMP_DISTANCE * JUMP_DISTANCE;
        const GrMatrix turn = hasTurned ? anchor * GrMatrixInvert(m_anchor) : GR_MATRIX_IDENTITY;
        if (isReset)
            for (size_t i = 0; i < positions.size(); ++i)
                positions[i] = previous[i] =
                    ToCoord4(hasTurned ? turn.Point(ToCoord3(previous[i])) : ToCoord3(previous[i]) + moved);
    }
    m_hasStepped = true;
    m_previousAnchor = isReset ? anchor : m_anchor;
    m_anchor = anchor;
    for (Level& level : m_levels) level.particles.SetScale(GrMatrixGetMaxScale(anchor));
    return isReset;
}

void CGrCloth::GetObstacles(const HGrModel& model, TArray<ClothObstacle>& obstacles) const {
    obstacles.Clear();
    for (const GrClothCollider& collider : m_colliders) {
        if (collider.transformIndex >= IGrModelGetTransformCount(model)) continue;
        const GrMatrix& transform = IGrModelGetWorldTransform(model, collider.transformIndex);
        const Coord3f axis =
            collider.type == GR_CLOTH_SPHERE ? Coord3f{} : MathNormalize(transform.Direction(collider.axis));
        obstacles.Add({collider.type == GR_CLOTH_PLANE, transform.Point(collider.point), axis,
                       collider.radius * GrMatrixGetMaxScale(transform)});
    }
}

// The model wants it in the anchor's space.
void CGrCloth::UpdateBound() {
    EffectBox box;
    for (const Coord4f& position : m_levels[m_level].particles.GetPositions()) box.Add(ToCoord3(position));
    const GrMatrix inverse = GrMatrixInvert(m_anchor);
    const Coord3f center = inverse.Point((box.low + box.high) * 0.5f), half = (box.high - box.low) * 0.5f;
    const auto getExtent = [&](int row) {
        const auto& m = inverse.m[row];
        return std::abs(m[0]) * half.x + std::abs(m[1]) * half.y + std::abs(m[2]) * half.z;
    };
    const Coord3f extent = {getExtent(0), getExtent(1), getExtent(2)};
    SetBoundBox(center - extent, center + extent);
}

void CGrCloth::UpdateNormals() {
    Level& level = m_levels[m_level];
    const Coord4f* const positions = level.particles.GetPositions().data();
    m_normals.Clear();
    m_normals.SetCount(level.vertexCount);
    const size_t end = m_flags & GR_CLOTH_DOUBLE_SIDED ? level.indices.Count() / 2 : level.indices.Count();
    for (size_t i = 0; i < end; i += 3) {
        const uint16_t* const corners = level.indices.data() + i;
        const Coord3f a = ToCoord3(positions[corners[0]]);
        const Coord3f normal =
            MathCross(ToCoord3(positions[corners[1]]) - a, ToCoord3(positions[corners[2]]) - a);
        for (int corner = 0; corner < 3; ++corner) m_normals.data()[corners[corner]] += normal;
    }
    if (m_flags & GR_CLOTH_NORMALIZE)
        for (Coord3f& normal : m_normals) normal = NormalizeRoughly(normal);
}

uint32_t CGrCloth::GetFvf() const {
    return GR_FVF_POSITION | GR_FVF_NORMAL | GR_FVF_TEXCOORDS(m_texCoordCount);
}

uint32_t CGrCloth::GetVertexCount() const {
    const uint32_t sides = m_flags & GR_CLOTH_DOUBLE_SIDED ? 2 : 1;
    return s_isOn ? static_cast<uint32_t>(m_levels[m_level].vertexCount) * sides : 0;
}

uint32_t CGrCloth::GetIndexCount() const {
    return s_isOn ? static_cast<uint32_t>(m_levels[m_level].indices.Count()) : 0;
}

bool CGrCloth::Output(const DdiDynamicOutput& output) {
    // The time between the last two steps, which it shows one step late.
    const float t = 1 - m_timer / STEP_SECONDS;
    const std::span<const GrMatrix> transforms = output.transforms;
    const GrMatrix correction =
        transforms[m_groups[0]] * GrMatrixInvert(Between(m_previousAnchor, m_anchor, t));

    static TArray<Coord3f> s_positions, s_normals;
    Level& level = m_levels[m_level];
    const size_t count = level.vertexCount;
    s_positions.SetCountRaw(count);
    s_normals.SetCountRaw(count);
    const auto getFollowing = [&](size_t i) { return transforms[m_groups[i]].Point(m_restPositions[i]); };
    for (size_t i = 0; i < m_lockedCount; ++i) s_positions[i] = getFollowing(i);
    const std::span<const Coord4f> positions = level.particles.GetPositions(),
                                   previous = level.particles.GetPrevious();
    for (size_t i = m_lockedCount; i < count; ++i) {
        const Coord3f from = ToCoord3(previous[i]), to = ToCoord3(positions[i]);
        Coord3f& place = s_positions[i];
        place = correction.Point(from + (to - from) * t);
        if (!m_softLock.IsEmpty()) place += (getFollowing(i) - place) * m_softLock[i - m_lockedCount];
    }
    for (size_t i = 0; i < count; ++i) {
        const Coord3f &from = m_previousNormals[i], &to = m_normals[i];
        s_normals[i] = correction.Direction(m_level == 0 ? from + (to - from) * t : to);
    }

    ASSERT(output.vertices.size() == GetVertexCount() * GrVertexSize(GetFvf()));
    ASSERT(output.indices.size() == level.indices.Count());
    std::byte* const front = output.vertices.data();
    ClothVertexGetWriter(m_texCoordCount, false)(front, s_positions.data(), s_normals.data(),
                                                 m_texCoords.data(), count);
    if (m_flags & GR_CLOTH_DOUBLE_SIDED)
        ClothVertexGetWriter(m_texCoordCount, true)(front + count * GrVertexSize(GetFvf()),
                                                    s_positions.data(), s_normals.data(), m_texCoords.data(),
                                                    count);
    std::copy(level.indices.begin(), level.indices.end(), output.indices.begin());
    return true;
}
