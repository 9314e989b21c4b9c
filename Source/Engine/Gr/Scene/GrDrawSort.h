// Puts the draws of a render call into the order in which they are drawn.
#pragma once

#include "Engine/Gr/Scene/IGrRender.h"

enum EGrSortRule : uint8_t {
    // Shader after shader, and within each material after material, beginning with what has the nearest draw:
    // for opaque things, which hide each other in any order.
    GR_SORT_RULE_NEAREST_FIRST,
    GR_SORT_RULE_STATE,  // by shader, material and camera
    GR_SORT_RULE_FARTHEST_FIRST,
};
EGrSortRule GrSortGetRule(uint32_t group);

class CGrDrawSorter {
public:
    // Sorts each group; equal draws keep their order. Fills the draws' materialDepth.
    void Sort(GrSortGroups& groups, bool anyOrder);

private:
    // The smallest depth for each id of a kind. Entries of earlier calls don't count and needn't be reset,
    // since a frame may have hundreds of small calls.
    class CDepths {
    public:
        void Begin() { ++m_call; }
        void Lower(uint32_t id, float depth) {
            if (id >= m_entries.Count()) m_entries.SetCount(id + id / 2 + 1);
            Entry& entry = m_entries[id];
            if (entry.call != m_call || depth < entry.depth) entry = {m_call, depth};
        }
        float Get(uint32_t id) const {
            return id < m_entries.Count() && m_entries[id].call == m_call ? m_entries[id].depth : 0;
        }

    private:
        struct Entry {
            uint32_t call;
            float depth;
        };

        TArray<Entry> m_entries;
        uint32_t m_call = 0;
    };

    // Compared word by word.
    using Key = std::array<uint32_t, 5>;

    Key GetKey(const DdiDraw& draw, EGrSortRule rule) const;
    void SortGroup(TArray<GrQueuedDraw>& draws, EGrSortRule rule);
    void SortByRadix();

    CDepths m_shaderDepths, m_materialDepths;
    TArray<Key> m_keys;
    TArray<uint32_t> m_order, m_otherOrder;  // indices into the keys
    TArray<GrQueuedDraw> m_unsorted;
};
