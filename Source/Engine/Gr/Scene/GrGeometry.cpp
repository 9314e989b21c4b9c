#include "Engine/Gr/Scene/IGrGeometry.h"

#include <algorithm>

constexpr float BOUND_MAX = 1'000'000;
constexpr uint32_t GROUP_TRANSFORMS_MAX = 4;
constexpr uint32_t TRANSFORMS_MAX = 0x10000;  // a model has a matrix for each, up to the highest index

Result<void> IGrGeometryCheckGroups(std::span<const uint32_t> groupTransformCounts,
                                    std::span<const uint32_t> transformIndices) {
    for (const uint32_t transforms : groupTransformCounts)
        if (!transforms || transforms > GROUP_TRANSFORMS_MAX)
            return Fail("%u transforms move one of its groups", transforms);
    for (const uint32_t transform : transformIndices)
        if (transform >= TRANSFORMS_MAX) return Fail("it is moved by transform %u", transform);
    return {};
}

CGrGeometry::CGrGeometry(EDdiId type, std::span<const uint32_t> groupTransformCounts,
                         std::span<const uint32_t> transformIndices)
    : CGrIdObject(type), m_groupTransformCounts(groupTransformCounts), m_transformIndices(transformIndices) {
    if (m_groupTransformCounts.IsEmpty())
        for (size_t i = 0; i < std::max<size_t>(transformIndices.size(), 1); ++i)
            m_groupTransformCounts.Add(1);
    size_t needed = 0;
    for (const uint32_t count : m_groupTransformCounts) {
        ASSERT(count);
        needed += count;
    }
    if (m_transformIndices.Count() < needed) m_transformIndices.SetCount(needed);
    for (const uint32_t index : m_transformIndices) m_transformCount = std::max(m_transformCount, index + 1);
}

void CGrDynamic::GetGroupBounds(std::span<GrBound> bounds) const {
    std::fill(bounds.begin(), bounds.end(), m_bound);
}

void CGrDynamic::SetBoundBox(const Coord3f& low, const Coord3f& high) {
    const float least = std::min({low.x, low.y, low.z}), most = std::max({high.x, high.y, high.z});
    // What is not a number compares as neither, and ends here too.
    m_bound = least >= -BOUND_MAX && most <= BOUND_MAX ? GrBoundFromBox(low, high) : GrBound{};
}
