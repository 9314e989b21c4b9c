#include "Vq/AgentView/Fx/AvTrigger.h"

#include <cmath>

struct AvTriggerQueue {
    void Set(CTrigger& trigger, float delaySeconds) {
        Cancel(trigger);
        heap.Add(trigger, {clock + (std::isnan(delaySeconds) ? 0 : delaySeconds), ++lastSerial});
    }
    void Cancel(CTrigger& trigger) {
        if (trigger.IsPending()) heap.Remove(trigger);
    }
    void Fire(CTrigger& trigger) {
        Cancel(trigger);
        trigger.OnFire();
    }
    void Advance(float seconds) {
        clock += seconds;
        while (!heap.IsEmpty() && heap.Top()->m_entry.GetPriority().seconds <= clock) Fire(*heap.Top());
    }

    double clock = 0;
    uint64_t lastSerial = 0;
    TPriQ<CTrigger, &CTrigger::m_entry> heap;
};

static AvTriggerQueue s_queue;

float CTrigger::GetSecondsLeft() const { return float(m_entry.GetPriority().seconds - s_queue.clock); }

double AvTriggerGetClock() { return s_queue.clock; }
void AvTriggerSet(CTrigger& trigger, float delaySeconds) { s_queue.Set(trigger, delaySeconds); }
void AvTriggerCancel(CTrigger& trigger) { s_queue.Cancel(trigger); }
void AvTriggerFire(CTrigger& trigger) { s_queue.Fire(trigger); }
void AvTriggerAdvance(float seconds) { s_queue.Advance(seconds); }

void AvTriggerReset() {
    s_queue.heap.Clear();
    s_queue.clock = 0;
}
