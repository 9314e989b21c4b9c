// A world's clock and its timers. Advancing the clock runs those that are due, by time and then by order key.
//
//     CAgentTimer m_facingSync{[this] { SyncFacing(); }};
//     AgentTimerSet(m_facingSync, AgentGetTime() + 250);
#pragma once

#include <functional>

#include "Base/Rtl/PriQ.h"
#include "Engine/Agent/World/AgentTypes.h"

class CAgentTimerQueue;

// Runs once for each time that it is set, and leaves its queue when it goes. Its function may set, cancel or
// destroy any timer, and so this one as its last act.
class CAgentTimer {
public:
    explicit CAgentTimer(std::function<void()> onTimer, uint32_t orderKey = 0)
        : m_onTimer(std::move(onTimer)), m_orderKey(orderKey) {}

    bool IsLinked() const { return m_entry.IsLinked(); }
    uint32_t GetTargetMs() const { return m_entry.GetPriority().ms; }
    void Cancel();

private:
    friend class CAgentTimerQueue;

    struct Due {
        uint32_t ms;
        uint32_t orderKey;

        bool operator<(const Due& other) const {
            return ms != other.ms ? AgentTimeDiff(ms, other.ms) < 0 : orderKey < other.orderKey;
        }
    };

    const std::function<void()> m_onTimer;
    const uint32_t m_orderKey;
    TPriQEntry<CAgentTimer, Due> m_entry;
    CAgentTimerQueue* m_queue = nullptr;  // while it is linked
    uint32_t m_lastRunMs = 0;
    uint32_t m_repsAtTime = 0;
};

class CAgentTimerQueue {
public:
    uint32_t GetTime() const { return m_time; }
    // UINT32_MAX without a timer.
    uint32_t GetMsToNext() const {
        return m_heap.IsEmpty() ? UINT32_MAX : m_heap.Top()->GetTargetMs() - m_time;
    }
    // A time that has passed counts as now.
    void Schedule(CAgentTimer& timer, uint32_t targetMs);
    // Runs the first timer if it is due by `endMs`, with the clock at its time. Else the clock goes to the
    // end, and this returns false.
    bool RunNext(uint32_t endMs);
    // Moves the clock and all timers alike.
    void Shift(uint32_t ms);

private:
    friend class CAgentTimer;

    TPriQ<CAgentTimer, &CAgentTimer::m_entry> m_heap;
    uint32_t m_time = 0;
};
