#include "Engine/Gr/Effects/GrCloth.h"

#include <cstring>

#include "Base/Rtl/Log.h"
#include "Base/Rtl/Prop.h"
#include "Base/Rtl/Result.h"
#include "Engine/Gr/Effects/ClothObject.h"
#include "Engine/Gr/Effects/ClothVertex.h"

namespace {

constexpr size_t VERTICES_MAX = 0xFFFF;  // one less than indices can name

CGrCloth& GetCloth(const HGrCloth& cloth) {
    ASSERT(cloth);
    return *HandleGetObject(cloth);
}

bool AreBelow(std::span<const uint16_t> indices, size_t end) {
    return std::ranges::all_of(indices, [&](uint16_t index) { return index < end; });
}

bool AreTriangles(std::span<const uint16_t> indices, size_t vertexCount) {
    return !indices.empty() && indices.size() % 3 == 0 && AreBelow(indices, vertexCount);
}

Result<void> CheckDesc(const GrClothDesc& desc) {
    const uint32_t texCoordCount = GR_FVF_TEXCOORD_COUNT(desc.fvf);
    if (desc.fvf != (GR_FVF_POSITION | GR_FVF_TEXCOORDS(texCoordCount)) ||
        !ClothVertexGetWriter(texCoordCount, false))
        return Fail("its vertex format is 0x%x", desc.fvf);
    const size_t count = desc.vertices.size() / GrVertexSize(desc.fvf);
    const size_t sides = desc.flags & GR_CLOTH_DOUBLE_SIDED ? 2 : 1;
    if (!count || count * sides > VERTICES_MAX) return Fail("it has %u vertices", count);
    if (desc.lockedCount > count) return Fail("%u of %u vertices are locked", desc.lockedCount, count);
    if (!AreTriangles(desc.indices, count)) return Fail("its triangles need vertices that it lacks");

    const size_t groups = desc.groupTransformCounts.empty()
                              ? std::max<size_t>(desc.transformIndices.size(), 1)
                              : desc.groupTransformCounts.size();
    TRY(IGrGeometryCheckGroups(desc.groupTransformCounts, desc.transformIndices));
    if (desc.vertexGroups.size() > count) return Fail("it has groups for more vertices than there are");
    for (const uint32_t group : desc.vertexGroups)
        if (group >= groups) return Fail("a vertex is in group %u of %u", group, groups);
    return {};
}

Result<void> CheckLod(const CGrCloth& cloth, uint32_t vertexCount, std::span<const uint16_t> indices,
                      std::span<const GrClothBlend> removed) {
    const size_t fullCount = cloth.GetLevelVertexCount(0);
    if (vertexCount < cloth.GetLockedCount() || vertexCount > fullCount ||
        removed.size() != fullCount - vertexCount)
        return Fail("%u of %u vertices, and %u others", vertexCount, fullCount, removed.size());
    if (!AreTriangles(indices, vertexCount)) return Fail("its triangles need vertices that it lacks");
    for (const GrClothBlend& blend : removed)
        if (!AreBelow(blend.vertices, vertexCount))
            return Fail("a removed vertex follows from one that is removed");
    return {};
}

}  // namespace

CGrCloth::CGrCloth(const GrClothDesc& desc)
    : CGrDynamic(desc.transformIndices, desc.groupTransformCounts),
      m_flags(desc.flags),
      m_lockedCount(desc.lockedCount),
      m_texCoordCount(GR_FVF_TEXCOORD_COUNT(desc.fvf)),
      m_groups(desc.vertexGroups) {
    const size_t size = GrVertexSize(desc.fvf), count = desc.vertices.size() / size;
    m_restPositions.SetCount(count);
    m_texCoords.SetCount(count * m_texCoordCount);
    m_groups.SetCount(count);
    for (size_t i = 0; i < count; ++i) {
        const std::byte* vertex = &desc.vertices[i * size];
        std::memcpy(&m_restPositions[i], vertex, sizeof(Coord3f));
        std::memcpy(&m_texCoords[i * m_texCoordCount], vertex + sizeof(Coord3f), size - sizeof(Coord3f));
    }
    InitLevel(m_levels[0], count, desc.indices);
    UpdateNormals();
    m_previousNormals = m_normals;
    UpdateBound();
}

void CGrCloth::InitLevel(Level& level, size_t vertexCount, std::span<const uint16_t> indices) {
    level.vertexCount = vertexCount;
    level.particles.Init(std::span(m_restPositions).first(vertexCount));
    level.indices.Assign(indices);
    if (!(m_flags & GR_CLOTH_DOUBLE_SIDED)) return;
    // The second copy of the vertices, the other way round.
    for (size_t i = 0; i < indices.size(); i += 3)
        for (const size_t corner : {2, 1, 0})
            level.indices.Add(static_cast<uint16_t>(indices[i + corner] + vertexCount));
}

void CGrCloth::SetConstraints(uint32_t level, TArray<GrClothConstraint> constraints) {
    m_levels[level].particles.SetConstraints(std::move(constraints));
}

void CGrCloth::AddLod(uint32_t vertexCount, std::span<const uint16_t> indices,
                      std::span<const GrClothBlend> removed) {
    InitLevel(m_levels[1], vertexCount, indices);
    m_removed.Assign(removed);
    m_levelCount = 2;
}

void CGrCloth::SetLod(uint32_t wanted) {
    const uint32_t level = std::min(wanted, m_levelCount - 1);
    if (level == m_level) return;
    Level &from = m_levels[m_level], &to = m_levels[level];
    const size_t kept = std::min(from.vertexCount, to.vertexCount);
    const std::span<Coord4f> positions = to.particles.GetPositions(), previous = to.particles.GetPrevious();
    std::copy_n(from.particles.GetPositions().begin(), kept, positions.begin());
    std::copy_n(from.particles.GetPrevious().begin(), kept, previous.begin());
    for (size_t i = kept; i < to.vertexCount; ++i) {
        const GrClothBlend& blend = m_removed[i - kept];
        Coord3f place{};
        for (int k = 0; k < 3; ++k) {
            const Coord4f& p = positions[blend.vertices[k]];
            place += Coord3f{p.x, p.y, p.z} * blend.weights[k];
        }
        positions[i] = previous[i] = {place.x, place.y, place.z, 0};
    }
    m_level = level;
    m_timer = 0;  // the next step comes at once
    // Vertices that are new here have no normals yet.
    UpdateNormals();
    m_previousNormals = m_normals;
}

HGrCloth GrClothCreate(const GrClothDesc& desc) {
    ASSERT(PropIsInteractive());
    if (const auto checked = CheckDesc(desc); !checked) {
        LogPrintf(LOG_ERROR, "Cloth can't be made: %s", checked.Error());
        return nullptr;
    }
    return HandleCreate<CGrCloth>(desc);
}

void GrClothSetConstraints(const HGrCloth& cloth, uint32_t level,
                           std::span<const GrClothConstraint> constraints) {
    CGrCloth& object = GetCloth(cloth);
    if (level >= object.GetLevelCount()) return;
    TArray<GrClothConstraint> usable(constraints);
    usable.RemoveIf([&](const GrClothConstraint& constraint) {
        return !AreBelow(constraint.vertices, object.GetLevelVertexCount(level));
    });
    if (usable.Count() < constraints.size())
        LogPrintf(LOG_ERROR, "%u constraints of a cloth are for vertices that it lacks",
                  constraints.size() - usable.Count());
    object.SetConstraints(level, std::move(usable));
}

void GrClothAddLod(const HGrCloth& cloth, uint32_t vertexCount, std::span<const uint16_t> indices,
                   std::span<const GrClothBlend> removed) {
    ASSERT(GetCloth(cloth).GetLevelCount() == 1);
    if (const auto checked = CheckLod(GetCloth(cloth), vertexCount, indices, removed); !checked)
        LogPrintf(LOG_ERROR, "A cloth has no simpler level: %s", checked.Error());
    else
        GetCloth(cloth).AddLod(vertexCount, indices, removed);
}

void GrClothAddCollider(const HGrCloth& cloth, const GrClothCollider& collider) {
    if (collider.type > GR_CLOTH_SPHERE)
        LogPrintf(LOG_ERROR, "A cloth has a collider of the unknown type %u", uint32_t{collider.type});
    else
        GetCloth(cloth).AddCollider(collider);
}

void GrClothSetSoftLock(const HGrCloth& cloth, std::span<const float> weights) {
    const size_t needed = GetCloth(cloth).GetLevelVertexCount(0) - GetCloth(cloth).GetLockedCount();
    if (weights.size() != needed)
        LogPrintf(LOG_ERROR, "A cloth has %u soft locks for %u vertices", weights.size(), needed);
    else
        GetCloth(cloth).SetSoftLock(weights);
}

void GrClothStepWithModel(const HGrCloth& cloth, float seconds, const HGrModel& model, uint32_t submodel,
                          const GrClothForces& forces) {
    GetCloth(cloth).Step(seconds, model, submodel, forces);
}

void GrClothSetLod(const HGrCloth& cloth, uint32_t level) { GetCloth(cloth).SetLod(level); }

void GrClothSetDetail(bool isOn) { CGrCloth::s_isOn = isOn; }
