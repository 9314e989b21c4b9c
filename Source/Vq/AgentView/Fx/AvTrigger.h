// The agent views' clock, and its triggers. A trigger is its owner's, and leaves the queue when it goes. Like
// everything of the agent views, on the interactive thread.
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
    // Of the last time that it was set. Negative once that has passed.
    float GetSecondsLeft() const;

protected:
    ~CTrigger() = default;

private:
    friend struct AvTriggerQueue;

    // It has left the queue by now. This may set, cancel or destroy any trigger, and this one too.
    virtual void OnFire() = 0;

    struct Due {
        double seconds;
        uint64_t serial;  // those of one instant fire in the order in which they were set

        auto operator<=>(const Due&) const = default;
    };
    TPriQEntry<CTrigger, Due> m_entry;
};

// Seconds since the views started.
double AvTriggerGetClock();
// In place of any time that it was set to. A delay that is no number counts as none.
void AvTriggerSet(CTrigger& trigger, float delaySeconds);
void AvTriggerCancel(CTrigger& trigger);
// Out of turn.
void AvTriggerFire(CTrigger& trigger);
// Fires all that are due, also those that become so meanwhile.
void AvTriggerAdvance(float seconds);
// Cancels all, and puts the clock back to 0.
void AvTriggerReset();
