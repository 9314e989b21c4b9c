// The edges of a mesh by their cost, cheapest first. Unlike TPriQ it holds numbers and costs side by side, in
// a heap with four children for each node, so that a step down reads one cache line.
#pragma once

#include <cstddef>
#include <cstdint>
#include <vector>

class CMeshCostQueue {
public:
    explicit CMeshCostQueue(size_t edgeCount) : m_places(edgeCount, ABSENT) { m_heap.reserve(edgeCount); }

    bool IsEmpty() const { return m_heap.empty(); }
    uint32_t Top() const { return m_heap[0].edge; }
    float TopCost() const { return m_heap[0].cost; }

    // Adds the edge, unless it is there at a lower cost.
    void Lower(uint32_t edge, float cost) {
        if (m_places[edge] == ABSENT) {
            m_heap.push_back({cost, edge});
            MoveUp(m_heap.size() - 1, {cost, edge});
        } else if (cost < m_heap[m_places[edge]].cost) {
            MoveUp(m_places[edge], {cost, edge});
        }
    }
    void RaiseTop(float cost) { MoveDown(0, {cost, Top()}); }
    void Remove(uint32_t edge) {
        const uint32_t place = m_places[edge];
        if (place == ABSENT) return;
        m_places[edge] = ABSENT;
        const Entry last = m_heap.back();
        m_heap.pop_back();
        if (place < m_heap.size() && MoveUp(place, last) == place) MoveDown(place, last);
    }

private:
    static constexpr uint32_t ABSENT = ~0u;
    static constexpr size_t CHILDREN = 4;
    struct Entry {
        float cost;
        uint32_t edge;
    };

    void Put(size_t place, Entry entry) {
        m_heap[place] = entry;
        m_places[entry.edge] = static_cast<uint32_t>(place);
    }
    size_t MoveUp(size_t place, Entry entry) {
        for (size_t parent; place && entry.cost < m_heap[parent = (place - 1) / CHILDREN].cost;
             place = parent)
            Put(place, m_heap[parent]);
        Put(place, entry);
        return place;
    }
    void MoveDown(size_t place, Entry entry) {
        for (size_t first; (first = place * CHILDREN + 1) < m_heap.size();) {
            size_t cheapest = first;
            float cost = m_heap[first].cost;
            for (size_t child = first + 1; child < std::min(first + CHILDREN, m_heap.size()); ++child) {
                const float other = m_heap[child].cost;
                cheapest = other < cost ? child : cheapest;
                cost = other < cost ? other : cost;
            }
            if (!(cost < entry.cost)) break;
            Put(place, m_heap[cheapest]);
            place = cheapest;
        }
        Put(place, entry);
    }

    std::vector<Entry> m_heap;
    std::vector<uint32_t> m_places;
};
