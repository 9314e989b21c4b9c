// A value such as health or energy, which changes at a constant rate between the server's messages. Times are
// those of AgentGetTime.
//
//     health.SetRate(AgentGetTime(), -4);
//     bar.Show(health.Peek(AgentGetTime()) / health.GetMax());
#pragma once

#include <cstdint>

class CCharPool {
public:
    float GetMax() const { return m_max; }
    float GetRate() const { return m_rate; }  // per second

    // The value stays between 0 and the maximum; if it was below 0, it doesn't fall further.
    float Peek(uint32_t timeMs) const;
    float Update(uint32_t timeMs);

    void SetValue(uint32_t timeMs, float value);
    // With `clampLow`, the delta can't lead below 0.
    float SetValueDelta(uint32_t timeMs, float base, float delta, bool clampLow);
    void SetFraction(uint32_t timeMs, float fraction);

    // Both return whether anything has changed. With `adjust` the value changes by the same amount as the
    // maximum. A maximum of 0 is ignored.
    bool SetMax(uint32_t timeMs, uint32_t maximum, bool adjust);
    bool SetRate(uint32_t timeMs, float rate);

private:
    float Move(float base, float delta) const;

    float m_value = 1;
    float m_max = 1;
    float m_rate = 0;
    uint32_t m_timeMs = 0;
};
