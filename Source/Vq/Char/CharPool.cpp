#include "Vq/Char/CharPool.h"

#include <algorithm>

float CCharPool::Move(float base, float delta) const {
    return std::min(std::max(base + delta, std::min(base, 0.0f)), m_max);
}

float CCharPool::Peek(uint32_t timeMs) const {
    return Move(m_value, m_rate * (static_cast<float>(timeMs - m_timeMs) * 0.001f));
}

float CCharPool::Update(uint32_t timeMs) {
    SetValue(timeMs, Peek(timeMs));
    return m_value;
}

void CCharPool::SetValue(uint32_t timeMs, float value) {
    m_value = std::min(value, m_max);
    m_timeMs = timeMs;
}

float CCharPool::SetValueDelta(uint32_t timeMs, float base, float delta, bool clampLow) {
    SetValue(timeMs, clampLow ? Move(base, delta) : base + delta);
    return m_value;
}

void CCharPool::SetFraction(uint32_t timeMs, float fraction) { SetValue(timeMs, fraction * m_max); }

bool CCharPool::SetMax(uint32_t timeMs, uint32_t maximum, bool adjust) {
    const float growth = static_cast<float>(maximum) - m_max;
    if (!maximum || growth == 0) return false;
    Update(timeMs);
    m_max = static_cast<float>(maximum);
    if (adjust) SetValue(timeMs, m_value + growth);
    return true;
}

bool CCharPool::SetRate(uint32_t timeMs, float rate) {
    if (rate == m_rate) return false;
    Update(timeMs);
    m_rate = rate;
    return true;
}
