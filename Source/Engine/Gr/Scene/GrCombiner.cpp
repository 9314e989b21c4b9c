#include "Engine/Gr/Scene/GrCombiner.h"

#include <cmath>
#include <numeric>

#include "Base/Rtl/Float4.h"
#include "Base/Rtl/Log.h"

namespace {

constexpr float TRANSLATION_END = 1'000'000;
constexpr int REPORTS_MAX = 8;

bool IsUsable(const GrMatrix& m) {
    if (m.flags & GR_MATRIX_SHEAR) return false;
    for (const auto& row : m.m) {
        const float length = row[0] * row[0] + row[1] * row[1] + row[2] * row[2];
        if (!std::isfinite(length) || !(std::abs(row[3]) < TRANSLATION_END)) return false;
    }
    return true;
}

GrMatrix Blend(std::span<const GrMatrix> world, std::span<const uint32_t> inputs) {
    GrMatrix result = world[inputs[0]];
    if (inputs.size() == 1) return result;
    Float4 rows[3] = {};
    for (const uint32_t input : inputs) {
        for (int i = 0; i < 3; ++i) rows[i] += Load4(world[input].m[i]);
        result.flags |= world[input].flags;
    }
    const float scale = 1 / static_cast<float>(inputs.size());
    for (int i = 0; i < 3; ++i) Store4(result.m[i], rows[i] * scale);
    return result;
}

}  // namespace

void CGrCombiner::Build(TArray<const CGrGeometry*> geometry) {
    m_geometry = std::move(geometry);
    m_firstGroups = {0};
    m_inputCounts.Clear();
    m_inputs.Clear();
    m_hasDynamic = false;
    uint32_t transformCount = 0;
    for (const CGrGeometry* piece : m_geometry) {
        const std::span<const uint32_t> counts = piece->GetGroupTransformCounts();
        m_inputCounts.Append(counts);
        // What no group uses may follow: places that something else is to read.
        m_inputs.Append(
            piece->GetTransformIndices().first(std::accumulate(counts.begin(), counts.end(), 0u)));
        m_firstGroups.Add(static_cast<uint32_t>(m_inputCounts.Count()));
        transformCount = std::max(transformCount, piece->GetTransformCount());
        m_hasDynamic = m_hasDynamic || piece->GetIdType() == DDI_ID_DYNAMIC;
    }
    while (m_world.Count() > transformCount) m_world.Pop();
    while (m_world.Count() < transformCount) m_world.Add(GR_MATRIX_IDENTITY);
    const size_t groupCount = m_inputCounts.Count();
    m_combined.SetCount(groupCount);
    m_spheres.SetCount(groupCount);
    m_groupBounds.SetCount(groupCount);
    for (uint32_t i = 0; i < m_geometry.Count(); ++i)
        m_geometry[i]->GetGroupBounds(std::span(m_groupBounds).subspan(m_firstGroups[i], GetGroupCount(i)));
    m_bounds.SetCount(m_geometry.Count());
    m_isStale = true;
}

void CGrCombiner::SetWorldTransform(uint32_t index, const GrMatrix& transform, uint32_t modelTag) {
    ASSERT(index < m_world.Count());
    m_isStale = true;
    if (IsUsable(transform)) {
        m_world[index] = transform;
        return;
    }
    m_world[index] = GR_MATRIX_IDENTITY;
    static int s_reports = 0;
    if (s_reports++ >= REPORTS_MAX) return;
    const auto& [r0, r1, r2] = transform.m;
    const auto squaredLength = [](const float(&r)[4]) { return r[0] * r[0] + r[1] * r[1] + r[2] * r[2]; };
    LogPrintf(LOG_ERROR, "Bad transform (index %d) set on model 0x%x. (%f, %f, %f)", index, modelTag,
              squaredLength(r0), squaredLength(r1), squaredLength(r2));
    for (const auto& r : transform.m) LogPrintf(LOG_ERROR, "(%f, %f, %f, %f)", r[0], r[1], r[2], r[3]);
}

void CGrCombiner::Combine() {
    const uint32_t* inputs = m_inputs.data();
    for (size_t i = 0; i < m_combined.Count(); ++i) {
        m_combined[i] = Blend(m_world, {inputs, m_inputCounts[i]});
        inputs += m_inputCounts[i];
    }
}

void CGrCombiner::Compute() {
    if (std::exchange(m_isStale, false)) Combine();
    for (uint32_t i = 0; i < m_geometry.Count(); ++i) {
        const uint32_t first = m_firstGroups[i], count = GetGroupCount(i);
        if (m_geometry[i]->GetIdType() == DDI_ID_DYNAMIC)
            m_geometry[i]->GetGroupBounds(std::span(m_groupBounds).subspan(first, count));
        for (uint32_t k = first; k < first + count; ++k)
            m_spheres[k] = {m_combined[k].Point(m_groupBounds[k].center),
                            m_groupBounds[k].radius * GrMatrixGetMaxScale(m_combined[k])};
        const bool isPlaced =
            count == 1 && !(m_combined[first].flags & (GR_MATRIX_ROTATION | GR_MATRIX_SCALE));
        if (isPlaced) {
            m_bounds[i] = m_groupBounds[first];
            m_bounds[i].center = m_spheres[first].center;
        } else {
            m_bounds[i] = GrBoundFromSpheres(std::span(m_spheres).subspan(first, count));
        }
    }
}
