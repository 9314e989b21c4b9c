// The agent views' clock, and its triggers. A trigger belongs to its owner, and leaves the queue when it is
// destroyed. On the interactive thread.
//
//     struct CBlink final : CTrigger {
//         void OnFire() override { ... }
//     };
//     AvTriggerSet(m_blink, 0.15f);
#pragma once

#include "Base/Rtl/PriQ.h"

class CTrigger {
public:
    bool IsPending() const { return m_entry.IsLinked(); }
    // Until the time for which it was last set; negative afterwards.
    float GetSecondsLeft() const;

protected:
    ~CTrigger() = default;

private:
    friend struct AvTriggerQueue;

    // The trigger has already left the queue. OnFire may set, cancel or destroy any trigger, including this
    // one.
    virtual void OnFire() = 0;

    struct Due {
        double seconds;
        uint64_t serial;  // triggers of the same time fire in the order in which they were set

        auto operator<=>(const Due&) const = default;
    };
    TPriQEntry<CTrigger, Due> m_entry;
};

// Seconds since the views started.
double AvTriggerGetClock();
// Replaces the trigger's earlier time. A delay of NaN counts as 0.
void AvTriggerSet(CTrigger& trigger, float delaySeconds);
void AvTriggerCancel(CTrigger& trigger);
// Fires the trigger at once.
void AvTriggerFire(CTrigger& trigger);
// Fires all due triggers, including those that become due meanwhile.
void AvTriggerAdvance(float seconds);
// Cancels all triggers, and resets the clock to 0.
void AvTriggerReset();
