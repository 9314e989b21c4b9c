// The terrain's work that waits, and what a frame may spend on it. Tasks that were asked for together have
// one key, their generation. The oldest generation goes first, kind by kind, and each kind in the order of
// asking.
#pragma once

#include <array>
#include <deque>

#include "Engine/Map/Base/CellWindow.h"

enum ETrnTask : uint8_t { TASK_BUILD, TASK_PREDECIMATE, TASK_DECIMATE, TASK_LIGHT, TASK_TEXTURE, TASKS };

struct TrnTask {
    ETrnTask kind;
    uint64_t key;
    Coord2i chunk;      // of no meaning to a decimate task, which is about all
    uint32_t step = 0;  // how far it has come
};

class CTrnTaskMgr {
public:
    // Keys never fall.
    void Queue(ETrnTask kind, uint64_t key, Coord2i chunk = {}) {
        m_queues[kind].push_back({kind, key, chunk});
    }
    // Null when there is none. It stays the next one until it is popped or removed.
    TrnTask* GetNext() {
        TrnTask* best = nullptr;
        for (auto& queue : m_queues)
            if (!queue.empty() && (!best || queue.front().key < best->key)) best = &queue.front();
        return best;
    }
    void Pop(ETrnTask kind) { m_queues[kind].pop_front(); }
    bool IsEmpty() const { return std::ranges::all_of(m_queues, &std::deque<TrnTask>::empty); }

    void RemoveChunksOutside(const RectI& kept) {
        for (auto& queue : m_queues)
            std::erase_if(queue, [&](const TrnTask& task) {
                return task.kind != TASK_DECIMATE && !MathRectContains(kept, task.chunk);
            });
    }

private:
    std::array<std::deque<TrnTask>, TASKS> m_queues;
};

// In work units. Each step has a fixed cost in place of the time that it takes, so that a recording plays
// back as it went.
class CTrnBudget {
public:
    static constexpr int64_t STEP_MAX = 1000;  // with this much left, every step can be taken

    explicit CTrnBudget(int64_t units) : m_left(units) {}

    bool IsSpent() const { return m_left <= 0; }
    // False, with nothing spent, when the step must wait for another frame.
    bool Spend(int64_t cost) {
        if (m_left < std::min(cost, STEP_MAX)) return false;
        m_left -= cost;
        return true;
    }

private:
    int64_t m_left;
};

// What a step says about its task.
enum ETrnStep { TRN_STEP_UNPAID, TRN_STEP_TAKEN, TRN_STEP_LAST };
