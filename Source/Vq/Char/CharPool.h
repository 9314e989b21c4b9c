// A value such as health or energy, which rises or falls steadily between the server's messages. A plain
// value; times are those of AgentGetTime.
//
//     health.SetRate(AgentGetTime(), -4);
//     bar.Show(health.Peek(AgentGetTime()) / health.GetMax());
#pragma once

#include <cstdint>

class CCharPool {
public:
    float GetMax() const { return m_max; }
    float GetRate() const { return m_rate; }  // a second

    // It never rises above the maximum. It falls to 0, or not at all from below that.
    float Peek(uint32_t timeMs) const;
    float Update(uint32_t timeMs);

    void SetValue(uint32_t timeMs, float value);
    // With `clampLow` it falls no further than by its rate.
    float SetValueDelta(uint32_t timeMs, float base, float delta, bool clampLow);
    void SetFraction(uint32_t timeMs, float fraction);

    // Both return whether it changed. With `adjust` the value moves by as much as the maximum. One of 0 is
    // refused.
    bool SetMax(uint32_t timeMs, uint32_t maximum, bool adjust);
    bool SetRate(uint32_t timeMs, float rate);

private:
    float Move(float base, float delta) const;

    float m_value = 1;
    float m_max = 1;
    float m_rate = 0;
    uint32_t m_timeMs = 0;
};
