#include "Engine/Gr/Scene/GrDrawSort.h"

#include <bit>
#include <numeric>

EGrSortRule GrSortGetRule(uint32_t group) {
    switch (group) {
        case 1:
        case GR_SORT_OPAQUE:
        case 3: return GR_SORT_RULE_NEAREST_FIRST;
        case GR_SORT_STENCIL_INCREMENT:
        case GR_SORT_STENCIL_DECREMENT:
        case GR_SORT_STENCIL_TEST: return GR_SORT_RULE_FARTHEST_FIRST;
        default: return GR_SORT_RULE_STATE;
    }
}

void CGrDrawSorter::Sort(GrSortGroups& groups, bool anyOrder) {
    m_shaderDepths.Begin();
    m_materialDepths.Begin();
    if (!anyOrder) {
        for (const TArray<GrQueuedDraw>& draws : groups) {
            for (const GrQueuedDraw& queued : draws) {
                m_shaderDepths.Lower(queued.draw->shaderId, queued.draw->depth);
                m_materialDepths.Lower(queued.draw->materialId, queued.draw->depth);
            }
        }
    }
    for (uint32_t group = 1; group < GR_SORTS; ++group) {
        for (const GrQueuedDraw& queued : groups[group])
            queued.draw->materialDepth = m_materialDepths.Get(queued.draw->materialId);
        if (groups[group].Count() > 1) SortGroup(groups[group], GrSortGetRule(group));
    }
}

CGrDrawSorter::Key CGrDrawSorter::GetKey(const DdiDraw& draw, EGrSortRule rule) const {
    // Depths aren't negative, so their bits are in the order of their values.
    switch (rule) {
        case GR_SORT_RULE_NEAREST_FIRST:
            return {std::bit_cast<uint32_t>(m_shaderDepths.Get(draw.shaderId)), draw.shaderId,
                    std::bit_cast<uint32_t>(draw.materialDepth), draw.materialId, draw.cameraId};
        case GR_SORT_RULE_STATE: return {draw.shaderId, draw.materialId, draw.cameraId};
        case GR_SORT_RULE_FARTHEST_FIRST:
            return {~std::bit_cast<uint32_t>(draw.depth), draw.shaderId, draw.materialId, draw.cameraId};
    }
    ASSERT_NO_CASE(rule);
}

void CGrDrawSorter::SortGroup(TArray<GrQueuedDraw>& draws, EGrSortRule rule) {
    m_keys.Clear();
    for (const GrQueuedDraw& queued : draws) m_keys.Add(GetKey(*queued.draw, rule));
    if (std::ranges::is_sorted(m_keys)) return;

    m_order.SetCountRaw(draws.Count());
    std::iota(m_order.begin(), m_order.end(), 0);
    constexpr size_t RADIX_MIN = 200;
    if (draws.Count() >= RADIX_MIN) {
        SortByRadix();
    } else {
        const std::span<const Key> keys = m_keys;
        std::ranges::sort(m_order, [keys](uint32_t a, uint32_t b) {
            return keys[a] != keys[b] ? keys[a] < keys[b] : a < b;
        });
    }

    std::swap(draws, m_unsorted);
    draws.Clear();
    for (const uint32_t index : m_order) draws.Add(m_unsorted[index]);
}

// Byte after byte from the last one up. Most bytes are the same in all keys, and are left out.
void CGrDrawSorter::SortByRadix() {
    const std::span<const Key> keys = m_keys;
    m_otherOrder.SetCountRaw(keys.size());
    for (size_t word = std::tuple_size_v<Key>; word-- > 0;) {
        uint32_t differences = 0;
        for (const Key& key : keys) differences |= key[word] ^ keys[0][word];
        for (uint32_t shift = 0; shift < 32; shift += 8) {
            if (!(differences >> shift & 0xFF)) continue;
            std::array<uint32_t, 257> starts{};
            for (const Key& key : keys) ++starts[(key[word] >> shift & 0xFF) + 1];
            std::partial_sum(starts.begin(), starts.end(), starts.begin());
            uint32_t* const sorted = m_otherOrder.data();
            for (const uint32_t index : m_order) sorted[starts[keys[index][word] >> shift & 0xFF]++] = index;
            std::swap(m_order, m_otherOrder);
        }
    }
}
