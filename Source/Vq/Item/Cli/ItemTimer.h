// Any number of one-shot timers on the agents' clock, which share one agent timer.
//
//     CItemTimer m_timer{[this](uint32_t id, uint32_t data) { Expire(); }};
//     m_timer.Set(0, 2500);
#pragma once

#include "Base/Rtl/Array.h"
#include "Engine/Agent/World/AgentTimer.h"

class CItemTimer {
public:
    // `onTimer` may destroy the CItemTimer as the last thing it does. `onCancel` is called for timers that
    // end early.
    using Function = std::function<void(uint32_t id, uint32_t data)>;
    explicit CItemTimer(Function onTimer, Function onCancel = {})
        : m_onTimer(std::move(onTimer)), m_onCancel(std::move(onCancel)) {}
    ~CItemTimer();

    // Without a delay, `onTimer` is called at once. Of timers for the same time, the newest comes first.
    void Set(uint32_t id, uint32_t delayMs, uint32_t data = 0);
    // Cancels the first timer with the id, if there is one.
    void Cancel(uint32_t id);

private:
    struct Pending {
        uint32_t dueMs, id, data;
    };
    Pending Take(size_t index);
    void Fire();

    Function m_onTimer, m_onCancel;
    TArray<Pending> m_pending;  // sorted by time
    CAgentTimer m_timer{[this] { Fire(); }};
};
